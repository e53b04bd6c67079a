/*
 * Lays out the end of a won campaign battle and times its animations. pveWinEnd() picks the head
 * of the panel, then adds experience, heroes and drops in that order, which is also their order
 * from top to bottom. One delay, the length of the head's animation, is handed to each part, which
 * adds its own offset. The experience bar runs a chain of its own: arrival, filling, announcement
 * of a new level, release of the return button. Delayed steps check m_playMc, so that nothing
 * plays once the player has left.
 */
#include "game/view/panel/fight/PanelFightEnd.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/EquipData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Bar.h"
#include "game/view/control/Place.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/panel/fight/ItemFightEndGiftSprite.h"
#include "game/view/panel/fight/ItemIconExp.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/pve/StageRules.h"
#include "platform/display/Quad.h"
#include "platform/display/Tween.h"
#include "platform/ui/ScrollContainer.h"

namespace {

constexpr int kGainText = 30144, kRatingText = 20940, kFullText = 20147, kTeamFullText = 20951;
constexpr int kMostLevels = 100; // Laps of the bar.

// Seconds. The groups count from the end of the banner or the rating.
constexpr double kBannerSeconds = 0.5, kRatingSeconds = 1;
constexpr double kHeroesDelay = 0.5, kHeroGainsDelay = 0.9, kGiftsDelay = 1, kFirstBoxDelay = 1.4;
constexpr double kBoxSeconds = 0.2, kStarDelay = 0.3, kStarSeconds = 0.5, kShakeSeconds = 0.04;

constexpr double kRatingHeight = 268, kStarsY = 50, kRatingBannerY = 156;
constexpr Rect kRatingCaption { 0, 228, 640, 32 };
constexpr double kStarFrom = 3, kStarScale = 0.8, kStarGap = 10, kTwoStarsGap = 30, kShake = 10;
constexpr double kHeroesTop = 60; // The level-up marks reach above the heroes, up to the gain.
constexpr Rect kBarText { 265, 19, 320, 26 };
constexpr Point kStrip { 530, 150 };
constexpr double kStripTop = 8, kBoxY = 48, kBoxPitch = ItemFightEndGiftSprite::kWidth + 8;
constexpr int kBoxesInView = 5;

// To the left and back twice, then to the right.
void shake(Container& block)
{
    // The second tween waits 0.08 s, two passes of 0.04 s. Each tween puts x back to 0 when it
    // ends, so the block rests in its place whatever position the tween started from.
    double delay = 0;
    for (const double x : { -kShake, kShake }) {
        Tween::to(block, kShakeSeconds, { { "x", x } },
            { .delay = delay,
                .easing = "easeInOutBack",
                .repeatCount = 4,
                .reverses = true,
                .onComplete = { &block, [&block] { block.setX(0); } } });
        delay += 2 * kShakeSeconds;
    }
}

void flyIn(Container& block, int index, int count, double middle)
{
    const auto star = Place::picture(block, Config::UI_BG_STARBIG, {});
    const double place = index - (count - 1) / 2.0, width = star->width();
    star->setPosition(middle + place * kStarFrom * width, kStarsY);
    star->setScale(kStarFrom);
    star->setAlpha(0);
    // The gap is scaled with the star: two stars end 24 apart, any other count 8.
    const double pitch = (width + (count == 2 ? kTwoStarsGap : kStarGap)) * kStarScale;
    const auto land = [&block, star = star.get(), x = middle + place * pitch] {
        star->setAlpha(0.2);
        Tween::to(*star, kStarSeconds,
            { { "alpha", 1 }, { "scaleX", kStarScale }, { "scaleY", kStarScale }, { "x", x } },
            { .easing = "easeOutElastic" });
        shake(block);
    };
    // Stars follow each other by 0.3 s. The third starts at 0.9 s, just before the groups below
    // begin at kRatingSeconds.
    delayedCall(kStarDelay * (index + 1), land, { .owner = star.get() });
}

// The best ones last.
std::vector<Ref<EquipData>> droppedItems()
{
    std::vector<Ref<EquipData>> items;
    for (const auto& [id, count] : model<ModelFight>().rewards.entries()) {
        items.push_back(make<EquipData>(id.toText(), count.toInt()));
        items.back()->tag = "show_description";
    }
    // Boxes open in list order, so rising quality keeps the best for the end. Items of equal
    // quality stay in the order of the rewards.
    std::ranges::stable_sort(items, {}, [](const Ref<EquipData>& item) { return item->quality(); });
    return items;
}

void openBox(ScrollContainer& strip, ItemFightEndGiftSprite& box, int index, int count)
{
    // The flag may have dropped between the scheduling of this call and its time.
    if (!PanelFightEnd::m_playMc)
        return;
    // Keeps the opening box as the last of the five in view: index 5 scrolls by one pitch, index 6
    // by two.
    if (index >= kBoxesInView)
        strip.scrollTo(kBoxPitch * (index - kBoxesInView + 1), 0, kBoxSeconds);
    box.playBoxOpenMC();
    // The strip can't be dragged until the last box is open, or the player's hand would work
    // against the scrolling above.
    if (index == count - 1)
        strip.setHorizontalPolicy(ScrollPolicy::Auto);
}

}

void PanelFightEnd::pveWinEnd()
{
    const ModelPVE& campaign = model<ModelPVE>();
    // Grave battles and normal stages that aren't of the B kind get the plain banner; everything
    // else is rated with stars.
    const bool isPlain = campaign.type == ModelPVE::GRAVE
        || (campaign.type == ModelPVE::NORMAL && !ModelPVE::isCombat_B(campaign.select["id"].toText()));
    isPlain ? addBanner() : addRating();
    // With a rating, experience starts at 1 s, heroes at 1.5 s, their gains at 1.9 s, drops at 2 s
    // and the first box at 2.4 s. With the plain banner each comes half a second earlier.
    const double delay = isPlain ? kBannerSeconds : kRatingSeconds;
    createExpSprite_PVE(delay);
    createTeamSprite_PVE(delay);
    createGiftSprite_PVE(delay);
}

void PanelFightEnd::addRating()
{
    // The count becomes part of a picture's name, so it is held within the known range. Zero has a
    // picture of its own and no flying stars.
    const int stars = std::clamp(model<ModelFight>().star, 0, ModelPVE::kAllStars);
    Place::glow(*m_content, { kMiddle, kRatingBannerY });
    const auto block = Place::group(*m_content);
    Place::picture(*block, stars ? Config::UI_START_BG + std::to_string(stars) : "ui_bg_iswin_0000",
        { kMiddle, kRatingBannerY });
    Place::label(*block, msg(kRatingText), kRatingCaption,
        { .size = 23, .color = Config::COLOR_YELLOW, .align = "center", .isOutlined = true });
    for (int star = 0; star < stars; ++star)
        flyIn(*block, star, stars, kMiddle);
    endBanner(kRatingHeight);
}

// The player's experience

void PanelFightEnd::createExpSprite_PVE(double delay)
{
    const int gain = model<ModelFight>().roleExp;
    // Without a gain the bar just stands full under a text. m_playerBar stays unset here, so this
    // group must not get fillPlayerBar() as its arrival callback.
    if (gain <= 0) {
        const auto group = addGroup(kExpHeight, From::Right, delay);
        addPlayerExp(*group, msg(kTeamFullText))->percent(1);
        Place::label(*group, msg(kFullText), kBarText, { .size = 18, .align = "center", .isOutlined = true });
        return;
    }
    const auto group = addGroup(kExpHeight, From::Right, delay, { this, &PanelFightEnd::fillPlayerBar });
    m_playerBar = addPlayerExp(*group, msg(kGainText, { gain }));
    m_playerBar->percent(playerShare(userModel().expOld));
}

// Runs when the experience group has arrived. By then pveWinEnd() has also built the drops group,
// whose addReturn() provides the m_return used here.
void PanelFightEnd::fillPlayerBar()
{
    const ModelUser& user = userModel();
    double target = playerShare(user.exp);
    if (user.isUp) {
        // Each level gained adds a whole lap to the target: from level 9 to 11 with a share of 0.4
        // gives 2.4. The clamp keeps a wrong old level from running the bar backwards or for too
        // long.
        target += std::clamp<double>(static_cast<double>(user.lv) - user.lvOld, 0, kMostLevels);
        // The player can't leave while the bar is on its way to a new level; UPDATE_LVUP_CLOSE()
        // enables the button again.
        m_return->setEnabled(false, /*isUseOver*/ false, /*isTouch*/ false);
    }
    m_playerBar->update(target, { this, &PanelFightEnd::levelUp_Complete });
}

void PanelFightEnd::levelUp_Complete()
{
    // Reading the flag also clears it, so the level is announced once.
    if (!std::exchange(userModel().isUp, false)) {
        UPDATE_LVUP_CLOSE(); // Somebody else may have announced the level meanwhile.
        return;
    }
    // The panel is locked before the announcement, so a listener that closes the level-up at once
    // still finds the lock to undo.
    setTouchable(false);
    announce(MainEvent::UPDATE_LVUP);
}

void PanelFightEnd::UPDATE_LVUP_CLOSE(const Value&)
{
    // Lifts both locks: the one on the panel from levelUp_Complete() and the one on the button
    // from fillPlayerBar(). Harmless if neither was set.
    setTouchable(true);
    m_return->setEnabled(true);
}

// Heroes

void PanelFightEnd::createTeamSprite_PVE(double delay)
{
    const Value exps = model<ModelFight>().exps;
    const double height = exps.isEmpty() ? 0 : kHeroesTop + kHeroesHeight;
    const auto group = addGroup(height, From::Left, delay + kHeroesDelay);
    if (exps.isEmpty())
        return;
    // Every hero shows this same award, taken from the stage and not from the hero's own entry.
    const int award
        = StageRules::scaledIfElite(model<ModelPVE>().select["avatar_exp"], StageRules::Elite::Exp);
    addGain(*Place::group(*group, { 0, 4 }), kLeft, Config::UI_BG_EXP_ICON, msg(kGainText, { award }));

    for (const auto& [index, gain] : exps.entries()) {
        // The first empty entry ends the list, while a hero the player doesn't have is only
        // skipped. Places follow the index in the list, so a skipped hero leaves a gap.
        if (!gain)
            break;
        const auto hero = userModel().getAvatarById(gain["id"].toText());
        if (!hero)
            continue;
        // The extra keys go into a copy, which leaves the entry in the model as it was.
        const Value data = gain.copyValues();
        data.set("data", Value::owning(hero));
        data.set("addExp", award);
        data.set("isdelay", true);
        data.set("isPve", true);
        const auto cell = make<ItemIconExp>();
        group->addChild(cell);
        cell->setData(data);
        cell->isShow(false);
        placeHero(*cell, index.toInt(), exps.size(), kHeroesTop);
        const auto play = [cell = cell.get()] {
            if (m_playMc)
                cell->playUpLV();
        };
        delayedCall(delay + kHeroGainsDelay, play, { .owner = cell.get() });
    }
    addRule(*group, height);
}

// Gold and drops

void PanelFightEnd::createGiftSprite_PVE(double delay)
{
    const std::vector<Ref<EquipData>> items = droppedItems();
    const int count = static_cast<int>(items.size());
    // The return button moves up when nothing dropped: it stands at 54 below the line of gold
    // alone, at 158 below the strip.
    const double returnTop = kStripTop + (items.empty() ? kGainsHeight : kStrip.y);
    const auto group = addGroup(returnTop + kReturnHeight, From::Right, delay + kGiftsDelay);

    const auto strip = make<ScrollContainer>(kStrip.x, kStrip.y);
    strip->setElasticEdges(false);
    strip->setVerticalPolicy(ScrollPolicy::Off);
    strip->setHorizontalPolicy(ScrollPolicy::Off);
    strip->setPosition(kLeft, kStripTop);
    group->addChild(strip);
    // An invisible quad gives the strip its full scrolling width.
    strip->addChild(make<Quad>(kBoxPitch * count, kStrip.y, 0, 0)); // The last box has its gap too.
    for (int i = 0; i < count; ++i) {
        const auto box = make<ItemFightEndGiftSprite>(items[i]);
        box->setPosition(kBoxPitch * i + ItemFightEndGiftSprite::kWidth, kBoxY);
        strip->addChild(box);
        delayedCall(delay + kFirstBoxDelay + kBoxSeconds * i,
            [strip = strip.get(), box = box.get(), i, count] { openBox(*strip, *box, i, count); },
            { .owner = box.get() });
    }

    if (const int gold = model<ModelFight>().money; gold > 0)
        addGain(
            *Place::group(*group, { 0, 4 }), kLeft, Tools::getCostTypeRes("gold"), msg(kGainText, { gold }));
    addReturn(*group, returnTop);
}
