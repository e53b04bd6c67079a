/*
 * Builds and keeps the small picture that stands for a unit on the bench. getWarriorIcon makes the
 * node tree on first use and initIcon places it. dropIcon only slides it out, so returnIcon can
 * show the same nodes again until clearIcon drops them. The portrait lies in iconFlatten, while
 * the shade, the bar and the lock hang on the outer icon. iconLock is taken out of its member
 * before it is ended, so no path ends the same lock twice.
 */
#include "game/view/layer/fight/unit/Warrior.h"

#include "game/manager/EffectManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/layer/effect/SkeletonSprite.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/view/FightDrag.h"
#include "game/view/layer/fight/view/WarriorBar.h"
#include "game/view/layer/fight/view/WarriorSprite.h"

namespace {

constexpr double kHeadY = -65;
constexpr int kBarWidth = 85;
constexpr double kBarY = -22, kBarScale = 0.75;
constexpr double kBelowScreen = 50;
constexpr double kSlideTime = 0.5;
constexpr double kWaitingAlpha = 0.3, kShadeAlpha = 0.5;
constexpr double kGrey = 0.4;

}

FightDrag* Warrior::touchLayer()
{
    // Null without a battle screen and also when the screen has no fightDrag, so callers test the
    // result.
    return PanelFight::instance ? PanelFight::instance->fightDrag.get() : nullptr;
}

Container& Warrior::getWarriorIcon()
{
    if (icon)
        return *icon;
    icon = make<Container>();
    iconFlatten = Place::group(*icon);
    iconHead = Place::picture(*iconFlatten, res(), { 0, kHeadY });
    iconHead->setTouchable(true);
    Place::picture(*iconFlatten, "ui_bg_role_0000", { 0, kHeadY });
    // For units that get no shade cdSpr stays null, which refreshSwapCD and greyIcon test for.
    if (team == 1 && !isWatched())
        addShade();

    warriorBar = make<WarriorBar>(*this, kBarWidth);
    warriorBar->setY(kBarY);
    // The negative x scale mirrors the bar: team 2 gets -0.75 across and still 0.75 in height.
    warriorBar->setScaleX(team == 2 ? -kBarScale : kBarScale);
    warriorBar->setScaleY(kBarScale);
    icon->addChild(warriorBar);
    if (!turn["scene"].isNone() && !isWatched())
        iconLock = showOnIcon("fight_swap_lock");
    return *icon;
}

void Warrior::addShade()
{
    cdSpr = Place::group(*icon, { 0, kHeadY });
    cdSpr->setVisible(false);
    const auto shade = Place::picture(*cdSpr, Config::UI_BG_DSKILL_BOTTOM_, {});
    shade->setColor(0);
    shade->setAlpha(kShadeAlpha);
}

Ref<Node> Warrior::showOnIcon(const String& effect, double seconds)
{
    const Value attrs = icon ? EffectManager::instance().getAttrs(effect) : Value();
    attrs.set("par", icon);
    attrs.set("y", kHeadY);
    if (seconds > 0)
        attrs.set("t", seconds);
    return EffectManager::instance().addEffectOne(attrs);
}

void Warrior::initIcon(double atX, double atY, double time)
{
    getWarriorIcon();
    iconFlatten->flatten();
    // A slide that still runs on this node would go on pulling y and alpha away from the values
    // set below.
    Tools::removeTweens(icon.get());
    icon->setX(atX);
    if (time > 0) {
        icon->setY(ModelFight::SCREEN_HEIGHT + kBelowScreen);
        icon->setAlpha(0);
        Tween::to(*icon, kSlideTime, { { "y", atY }, { "alpha", 1 } }, { .easing = "easeOutBack" });
    } else {
        icon->setY(atY);
        // Without a slide the icon waits at 0.3; refreshSwapCD raises one that has a shade to 1.
        icon->setAlpha(isWatched() ? 1 : kWaitingAlpha);
    }
}

// It leaves the bench.
void Warrior::dropIcon()
{
    Tools::clearEffect(std::exchange(iconLock, nullptr).get());
    if (icon) {
        Tools::removeTweens(icon.get());
        PanelFight::addTween(
            *icon, kSlideTime, { { "y", ModelFight::SCREEN_HEIGHT + kBelowScreen }, { "alpha", 0 } });
    }
    // A drag that started from this unit has to end, or it would go on with an icon that is
    // sliding away.
    if (FightDrag* const drag = touchLayer(); drag && drag->src == this)
        drag->clearDragObj();
}

// It comes back, or its lock opens.
void Warrior::returnIcon()
{
    // A unit that still has its lock is already in its slot, so opening the lock is all there is
    // to do and the placing further down is skipped.
    if (const Ref<Node> lock = std::exchange(iconLock, nullptr)) {
        if (const auto skeleton = refCast<SkeletonSprite>(lock)) {
            skeleton->attrs.erase("loop"); // It ends with this animation.
            skeleton->playAnimation(WarriorSprite::DEAD);
        } else {
            EffectManager::instance().tweenDisappear(lock.get(), Value::record({ { "sc", 1.5 } }));
        }
        showOnIcon("fight_swap_unlock");
        return;
    }
    const WarriorList& bench = CommandFight::instance->bench1List;
    const auto slot = std::ranges::find(bench, Ref(this));
    if (slot == bench.end() || !CommandFight::showIcon())
        return;
    PanelFight::instance->dragSpr->addChildAt(&getWarriorIcon(), 0);
    // The middle of the slot: index 2 lies 2.5 bench widths from the side margin.
    initIcon(i32((slot - bench.begin() + 0.5) * ModelFight::BOTTOM_BENCH_WIDTH + ModelFight::FIGHT_SIDE),
        ModelFight::ICON_Y);
    refreshHp(Refresh::AtOnce);
    refreshMp(Refresh::AtOnce);
}

void Warrior::leaveDragTargets()
{
    // madeSprite and not warriorSpr, so that no sprite is made just to be unmarked.
    if (WarriorSprite* const sprite = madeSprite())
        sprite->clearDragTarget();
    if (FightDrag* const drag = touchLayer(); drag && drag->aimWarrior == this)
        drag->setAim(nullptr);
}

void Warrior::greyIcon()
{
    if (!icon)
        return;
    icon->setBlend(Tools::getBlendMode({}, kGrey, kGrey, kGrey));
    // Drops each entry of this unit, so that a swap already requested for it is no longer waiting
    // in the list.
    std::erase(CommandFight::instance->swapWarriorList, Ref(this));
    if (cdSpr)
        cdSpr->setVisible(false);
    iconFlatten->flatten();
}

void Warrior::clearIcon()
{
    // The lock and the bar go while the icon that holds them still exists. The other members point
    // into the icon and are only set to null, after which getWarriorIcon would build everything
    // anew.
    Tools::clearEffect(std::exchange(iconLock, nullptr).get());
    if (warriorBar)
        std::exchange(warriorBar, nullptr)->clear();
    Tools::clearDisplayObject(std::exchange(icon, nullptr));
    iconFlatten = cdSpr = nullptr;
    iconHead = nullptr;
}

// The swap cooldown

void Warrior::refreshSwapCD()
{
    if (!cdSpr)
        return;
    icon->setAlpha(1);
    const int left = swapCDMS();
    cdSpr->setVisible(left != 0);
    // A negative rest shades the whole icon, and so does one above SWAP_CD_MS. With half of the
    // time left the share is 0.5: the clip keeps its top edge and covers the upper half, so the
    // shade shrinks upwards.
    const double share = left < 0 ? 1 : std::min(1.0, static_cast<double>(left) / ModelFight::SWAP_CD_MS);
    if (left != 0)
        cdSpr->setClip(
            make<ClipRect>(-ICON_WIDTH / 2, -ICON_HEIGHT / 2, ICON_WIDTH, std::ceil(share * ICON_HEIGHT)));
}

// Takes one ACT_MS off and stops at 0: a smaller rest is first lifted to ACT_MS, which leaves 0. A
// negative value becomes 0 in the same way.
void Warrior::refreshSwapCD2() { setSwapCDMS(std::max(swapCDMS(), ModelFight::ACT_MS) - ModelFight::ACT_MS); }
