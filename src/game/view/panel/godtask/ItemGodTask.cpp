/*
 * Draws one step of an artifact's quest: reward, title, task and, until the reward is taken,
 * progress and the heroes concerned. A tap on the row announces the claim, which CommandGodTask
 * sends to the server. The row reads its record through data(): "cfg_data" holds the step's
 * settings, and "data" holds the step number followed by the progress.
 */
#include "game/view/panel/godtask/ItemGodTask.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/TouchArea.h"
#include "game/view/panel/godtask/ItemGodAvtIcon.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "game/view/panel/godweapon/ModelGodTask.h"
#include "game/view/panel/godweapon/godToolsClass/GodParts.h"

namespace {

constexpr Rect kRow { 0, 0, 600, 115 };
constexpr Point kReward { 12, 12 };
constexpr Point kRewardSign { 38, 38 };
constexpr double kSignScale = 0.8;
constexpr Rect kTitlePlate { 112, 10, 240, 32 }, kTitle { 122, 10, 300, 32 };
constexpr Rect kShortText { 118, 45, 230, 60 }, kLongText { 118, 45, 420, 60 };
constexpr Rect kProgress { 400, 8, 184, 30 };
constexpr Point kStamp { 535, 57 }, kHeroes { 350, 40 };
constexpr double kHeroStep = 79;
constexpr LabelStyle kStyle { .size = 20, .isOutlined = true };
constexpr int kNotYetText = 22113, kProgressText = 35161;

}

double ItemGodTask::width() const { return kRow.width; }

double ItemGodTask::height() const { return kRow.height; }

void ItemGodTask::init()
{
    const Value step = data()["cfg_data"];
    Place::plate(*this, "ui_bg_0010", kRow);
    // Placed before the heroes, so their icons lie above it and take their own taps.
    placeTouchArea(*this, kRow, { this, &ItemGodTask::claim })->name
        = "god_quest_" + data()["god_id"].toText();
    addReward();
    Place::stretched(*this, Config::UI_BG_LINELEFT, kTitlePlate);
    Place::label(*this, msg(step["name"]), kTitle, kStyle);
    // A claimed step gets the stamp in place of progress and heroes, which leaves room for the
    // wider text.
    if (data()["god_get"]) {
        Place::label(*this, getTaskInfo(), kLongText, kStyle);
        Place::picture(*this, "ui_bg_get_0001", kStamp);
        return;
    }
    Place::label(*this, getTaskInfo(), kShortText, kStyle);
    Place::label(*this, msg(kProgressText, { data()["data"][1].toInt(), ModelGodTask::needOf(step) }),
        kProgress, { .size = 20, .color = GodParts::kGold, .align = "right", .isOutlined = true });
    createAvatarById();
}

String ItemGodTask::getTaskInfo() const
{
    const Value step = data()["cfg_data"];
    const Value level = step["need"][0];
    const int count = ModelGodTask::needOf(step);
    if (step["type"] == ModelGodTask::kOwn)
        return msg(step["info"], { count });
    // For a step that isn't about rank, the level goes into the text as a plain number.
    if (step["type"] != ModelGodTask::kRank)
        return msg(step["info"], { count, level });
    const Value rank = systemConstant("rank_name")[level]; // A message id, or the name itself.
    return msg(step["info"], { count, std::isnan(rank.toNumber()) ? rank.toText() : msg(rank) });
}

void ItemGodTask::addReward()
{
    // Amounts of all the gift's entries are added up under one icon, whatever their keys: 5 and 10
    // show as 15.
    double sum = 0;
    for (const auto& [key, amount] : data()["cfg_data"]["gift"].entries())
        sum += amount.toNumber(0);
    if (const auto cell
        = Tools::getIcon(*this, "god_wash", numberToInt(sum), /*isSmall*/ false, /*isTouch*/ true))
        cell->setPosition(kReward.x, kReward.y);
    Place::picture(*this, "ui_bg_signtitle_0003", kRewardSign, kSignScale);
}

// Tells whether the hero already meets the step. Owning is enough for kOwn; otherwise rank or star
// must reach the first number of "need", so a hero with 3 stars fails a need of 4. A hero the
// player lacks never passes.
bool ItemGodTask::checkChangeGrayByAId(const String& hero) const
{
    const Value own = userModel().avatars[hero], step = data()["cfg_data"];
    if (!own || step["type"] == ModelGodTask::kOwn)
        return own.toBool();
    return own[step["type"] == ModelGodTask::kRank ? "rank" : "star"].toInt() >= step["need"][0].toInt();
}

void ItemGodTask::createAvatarById()
{
    const String gid = data()["god_id"].toText();
    std::vector<String> heroes;
    for (const Value& id : model<ModelGodMain>().getGodAvtByGId(gid).items())
        heroes.push_back(ModelGodMain::shownHero(id.toText()));
    if (heroes.empty())
        Tools::debug({ gid + "没有配置" });
    // Heroes who meet the step come first; within both halves the configured order stays.
    std::ranges::stable_partition(heroes, [this](const String& hero) { return checkChangeGrayByAId(hero); });

    double left = kHeroes.x;
    for (const String& hero : heroes) {
        const auto icon = make<ItemGodAvtIcon>(hero, data());
        // Icons stand at 350, 429, 508 and so on: the old value is used while left moves on.
        icon->setPosition(std::exchange(left, left + kHeroStep), kHeroes.y);
        addChild(icon);
        // A hero who meets the step is marked and takes no taps, as there is nothing left to offer
        // for that hero.
        if (checkChangeGrayByAId(hero)) {
            icon->showSelect(true);
            icon->setTouchable(false);
        }
    }
}

void ItemGodTask::claim()
{
    // The touch area works in every state of the row, so the model decides here whether there is a
    // reward to claim.
    if (!model<ModelGodTask>().checkTaskCanGet(data())) {
        toast(kNotYetText);
        return;
    }
    // The step number travels with the claim, and CommandGodTask reads it back from the reply to
    // find the reward to show.
    announce(MainEvent::GOD_GETAWARD,
        Value::record({ { "gid", data()["god_id"] }, { "step", data()["data"][0].toInt() } }));
}
