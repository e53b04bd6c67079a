/*
 * Draws a rival's card in the arena and starts what its two touch areas offer. The stand, where
 * the strongest unit is shown, opens the rival's team, and the button below leads to a battle.
 * Before that, challenge looks at the cool-down and the challenges left in ModelPVE, which
 * PanelPVP and CommandPVP keep up to date. The card changes nothing itself: it announces main
 * events.
 */
#include "game/view/panel/pvp/ItemPVPFight.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/data/WarriorData.h"
#include "game/event/MainEvent.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/ItemAvatar.h"
#include "game/view/control/Place.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/pvp/ArenaParts.h"
#include "game/view/panel/pvp/PanelTeamInfo.h"
#include "platform/ui/ScrollContainer.h"

namespace {

constexpr int kHintText = 21545, kRankText = 30212, kRestQuestion = 30170;

constexpr Rect kCard { 0, 0, 190, 356 };
constexpr Rect kName { 8, 10, 174, 34 };
constexpr Rect kStand { 10, 50, 170, 172 };
constexpr Point kLevel { 52, 68 }, kFeet { 95, 188 };
constexpr double kFigureScale = 0.7;
constexpr Rect kHint { 10, 192, 170, 26 };
constexpr Point kRank { 95, 244 };
constexpr Rect kPower { 0, 262, 190, 28 }, kButton { 0, 292, 190, 54 };
constexpr int kSmallName = 16, kHintSize = 16, kRankSize = 20;

}

double ItemPVPFight::width() const { return kCard.width; }

double ItemPVPFight::height() const { return kCard.height; }

void ItemPVPFight::init()
{
    Place::plate(*this, "ui_bg_0001", kCard);
    Place::plate(*this, "ui_bg_0010", kStand);
    addFigure();
    ArenaParts::addName(*this, data(), kName, kSmallName);
    ArenaParts::addLevel(*this, data(), kLevel);
    Place::label(*this, msg(kHintText), kHint, { .size = kHintSize, .align = "center" })
        ->shadowFilter(Config::COLOR_BLACK);
    // Laid over the stand after the figure, which takes no touches itself, so a tap on the unit
    // shows the team.
    Place::tapArea(*this, kStand, { this, [this] { showTeam(); } })->name = "rival";

    PlacedLine rank(*this, kRank);
    rank.text(msg(kRankText), { .size = kRankSize, .color = Config::COLOR_BLACK });
    ArenaParts::addNumber(rank, data()["rank"].toInt(), Config::COLOR_ffcc10);
    // Centred only once both the words and the number are in the line.
    rank.centre();
    ArenaParts::addPower(*this, data(), kPower, "center");
    Place::button(*this, "", Config::UI_BG_DARE, kButton, { this, [this] { challenge(); } })->name
        = "challenge";
}

// Of the strongest unit.
void ItemPVPFight::addFigure()
{
    // Stays null until a unit with a config is found.
    Ref<WarriorData> strongest;
    for (const int row : { 0, 1 }) {
        for (const Value& record : data()["team"][row].items()) {
            const auto unit = make<WarriorData>(record);
            // Units without a config are passed over. The comparison is strict, so with powers
            // 900, 1200 and 1200 the second unit stays.
            if (unit->config() && (!strongest || unit->power() > strongest->power()))
                strongest = unit;
        }
    }
    // An empty team, or one of unknown units only, leaves the stand without a figure.
    if (!strongest)
        return;
    const auto figure = Tools::getWarrior(strongest->id, kFeet.x, kFeet.y);
    figure->setScale(kFigureScale);
    figure->setTouchable(false);
    addChild(figure);
}

void ItemPVPFight::showTeam() const
{
    announce(MainEvent::SHOW_TEAMINFO,
        Value::record({ { "type", PanelTeamInfo::TEAM_TYPE_PVP }, { "name", data()["name"] },
            { "team", data()["team"] }, { "power", data()["power"] }, { "uid", data()["uid"] } }));
}

void ItemPVPFight::challenge() const
{
    // Lifting the finger after dragging the list must not count as a challenge.
    if (ScrollContainer::isScrollingAround(*this))
        return;
    const ModelPVE& pve = model<ModelPVE>();
    // The order matters: a running cool-down is dealt with first, then a lack of challenges, and
    // only then does the line-up open.
    if (pve.pvpTime != 0) {
        const int price = pve.pvpConfig["cd_coin"].toInt();
        // The question comes only if the price can be paid. Its callback captures nothing, so it
        // does not depend on this card still being there.
        if (userModel().checkCurrency(price, "coin"))
            showQuestion(
                msg(kRestQuestion, { price }), [] { announce(MainEvent::PVP_RESET_TIME, Value::record()); });
    } else if (pve.isPvpBuy()) {
        ArenaParts::askToBuy([] { announce(MainEvent::PVP_BUY_COUNT); });
    } else {
        // The rival's rank, uid and whole record travel with the event under "pvpFight", next to
        // the seats to fill.
        const Value fight
            = Value::record({ { "rank", data()["rank"] }, { "ruid", data()["uid"] }, { "data", data() } });
        announce(MainEvent::SHOW_EMBATTLE,
            Value::record({ { "type", ModelPVE::PVP }, { "tag", 0 }, { "team", ArenaParts::seats() },
                { "pvpFight", fight } }));
    }
}
