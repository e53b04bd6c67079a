/*
 * Follows a finger from an icon of the bench to a unit on the field. startDrag puts the markers on
 * the drag layer, dragTo picks a unit for each finger position, setAim stores it and refreshAim
 * sends line and marker there. dragObj holds the start of the line (x1, y1) and its free end (x2,
 * y2), used while no figure is aimed at. clearDragObj ends the drag: it empties the state first
 * and only then lets judgeDrop measure the aim against the tutorial.
 */
#include "game/view/layer/fight/view/FightDrag.h"

#include "game/base/Shorthand.h"
#include "game/manager/EffectManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/fight/view/FightParts.h"
#include "game/view/layer/fight/view/FightUi.h"
#include "game/view/layer/fight/view/ProgressBar.h"
#include "game/view/layer/fight/view/WarriorSprite.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "platform/app/Clock.h"

#include <numbers>

namespace {

constexpr int kNoTargetText = 41000, kWrongTargetText = 41001;
constexpr int kHeadAboveIcon = 65;
constexpr int kFreePointAboveHead = 90;
constexpr int kStripHeight = 117; // For a finger that drags.
constexpr double kLineLength = 310; // Of its picture.
constexpr double kFirstLineScale = 0.05, kAimedMarkerScale = 0.5;
constexpr double kFollowSeconds = 0.2;

// Blend mode, place and parent go into the record before the node is made from it. The result may
// be null, so callers test it.
Ref<Node> addMarker(const char* id, Container& layer, Point place)
{
    EffectManager& effects = EffectManager::instance();
    const Value record = effects.getAttrs(id);
    record.set("m", FightDrag::getDragBlendMode());
    record.set("x", place.x);
    record.set("y", place.y);
    record.set("par", &layer);
    const Ref<Node> marker = effects.addEffectOne(record);
    if (marker)
        marker->setTouchable(false);
    return marker;
}

}

String FightDrag::getDragBlendMode() { return Tools::getBlendMode({}, 1.4, 1.1, 0.6); }

FightDrag::Warriors FightDrag::getSrcAimList() const
{
    if (!src || !CommandFight::instance)
        return {};
    return CommandFight::instance->getLineList(1, CommandFight::kAll, CommandFight::kLiving, false, false);
}

// Only the height counts: a finger exactly 117 above ICON_Y has left the strip, one at 116 has
// not.
bool FightDrag::checkOverSrc(int, int y) const { return src && y > ModelFight::ICON_Y - kStripHeight; }

Node* FightDrag::getSrcIcon() const { return src ? src->icon.get() : nullptr; }

void FightDrag::startDrag()
{
    startDragObj();
    model<ModelGuide>().nextGuide();
    if (!src || !dragObj) // The next step has paused the battle.
        return;
    // addMarkers reads dragObj without a test, so it has to stay behind the check above.
    addMarkers();
    if (Node* const icon = getSrcIcon())
        m_screen.dragSpr->setFirst(*icon);
    // Null always passes the early return of setAim, so this lays the line towards the free end at
    // once.
    setAim(nullptr);
}

void FightDrag::startDragObj()
{
    const Node* const icon = getSrcIcon();
    if (!dragObj || !icon)
        return;
    dragObj->x1 = i32(icon->x());
    dragObj->y1 = ModelFight::ICON_Y - kHeadAboveIcon; // The icon may still be sliding in.
    cancelDragObj();
}

// Puts the free end 90 straight above the start. refreshAim then gets dx 0 and dy -90, so a scale
// of 90 / 310 = 0.29 and a quarter turn upwards.
void FightDrag::cancelDragObj()
{
    if (!dragObj)
        return;
    dragObj->x2 = dragObj->x1;
    dragObj->y2 = dragObj->y1 - kFreePointAboveHead;
}

// Makes only the markers that are still null, so a repeated call adds no second set.
void FightDrag::addMarkers()
{
    const Point anchor { static_cast<double>(dragObj->x1), static_cast<double>(dragObj->y1) };
    // The line starts as a stub that already points up, and the tween of refreshAim stretches it
    // from there.
    if (!lineSpr && (lineSpr = addMarker("line_warrior", *m_screen.dragSpr, anchor))) {
        lineSpr->setPivotX(lineSpr->measure().x);
        lineSpr->setScaleX(kFirstLineScale);
        lineSpr->setRotation(-std::numbers::pi / 2);
    }
    if (!srcSpr && (srcSpr = addMarker("fight_ball_ring", *m_screen.dragSpr, anchor)))
        srcSpr->setVisible(false);
    if (!aimSpr)
        aimSpr = addMarker("fire_warrior", *m_screen.dragSpr, anchor);
}

void FightDrag::dragTo(int x, int y)
{
    // Back over the strip the aim is dropped and the line returns to its free end.
    if (checkOverSrc(x, y)) {
        cancelDragObj();
        setAim(nullptr);
        return;
    }
    // The exchange yields the old value, so this is true only for the move that finds dragObj->out
    // still unset. A miss then falls back on Pick::LowHp, on later moves on Pick::Column.
    const bool isFirstLeave = !std::exchange(dragObj->out, true);
    const Point point { static_cast<double>(x), static_cast<double>(y) };
    const Warriors targets = getSrcAimList();
    updateBodyRect(targets);
    Ref<Warrior> aim = checkHitWarrior(point, targets);
    if (!aim)
        aim = checkHitWarrior(point, targets, isFirstLeave ? Pick::LowHp : Pick::Column);
    setAim(aim.get());
}

// The same unit again changes nothing, while null always goes on, so that the line follows a free
// end. The old figure gets its blend mode back before the new one replaces it. aimTime is stamped
// only for a unit. Without a dragObj, clearAim drops even the unit just stored.
void FightDrag::setAim(Warrior* unit)
{
    if (unit && aimWarrior == unit)
        return;
    if (WarriorSprite* const last = aimWarrior ? aimWarrior->warriorSpr() : nullptr)
        last->refreshBlendMode();
    aimWarrior = unit;
    if (unit)
        aimTime = Clock::sinceStart();
    if (dragObj)
        refreshAim();
    else
        clearAim();
}

// Moves the markers to the stored aim. It needs the line and the aim marker, while srcSpr may be
// missing. A unit without a figure counts as no aim, and the free end is used.
void FightDrag::refreshAim()
{
    if (!lineSpr || !aimSpr || !src || !dragObj || !CommandFight::instance)
        return;
    m_screen.fightUi->showBtns(false);
    CommandFight::instance->refreshDragTargets(1, true);
    if (srcSpr)
        srcSpr->setVisible(true);

    const WarriorSprite* const figure = aimWarrior ? aimWarrior->warriorSpr() : nullptr;
    const Point feet = figure ? figure->toGlobal({}) : Point();
    const double x = figure ? i32(feet.x) : dragObj->x2;
    // The limit keeps dy at -1 or less, so the line is never without length. From (200, 800) to
    // feet at (500, 400), dx is 300 and dy -400: length 500, scale 500 / 310 = 1.61, rotation
    // about -0.93.
    const double y = std::min(figure ? i32(feet.y) : dragObj->y2, dragObj->y1 - 1); // It never points down.
    const double dx = x - dragObj->x1, dy = y - dragObj->y1;
    Tween::to(*lineSpr, kFollowSeconds,
        { { "scaleX", std::trunc(std::hypot(dx, dy)) / kLineLength }, { "rotation", std::atan2(dy, dx) } });
    Tween::to(
        *aimSpr, kFollowSeconds, { { "x", x }, { "y", y }, { "scale", figure ? kAimedMarkerScale : 1 } });
}

void FightDrag::clearDragObj()
{
    if (m_heldMove)
        m_heldMove->cancel();
    dragObj.reset();
    // Emptying src here makes a nested call find no drag, so one drop is judged once.
    const bool wasDragging = std::exchange(src, nullptr) != nullptr;
    // Kept in a local reference, because clearAim empties aimWarrior before the drop is judged.
    const Ref<Warrior> aim = aimWarrior;
    clearAim();
    // Last, as the next step may pause the battle and so come back here. A new tutorial pauses it before it
    // stands (see ModelGuide::startGuide), so it judges no drag that it ends.
    if (wasDragging)
        judgeDrop(aim.get());
}

// Without a running tutorial nothing is judged. An empty wanted id accepts whichever unit was hit;
// otherwise the ids must match. A miss shows a text and sends the tutorial one step back.
void FightDrag::judgeDrop(const Warrior* aim)
{
    ModelGuide& tutorial = model<ModelGuide>();
    if (!tutorial.guide)
        return;
    const String wanted = Tools::formatWarriorId(tutorial.getGuideAttrs(*tutorial.guide)["key"].toText());
    if (aim && (wanted.empty() || wanted == aim->id())) {
        tutorial.nextGuide();
        return;
    }
    toast(aim ? kWrongTargetText : kNoTargetText);
    tutorial.prevGuide();
}

// Empties aimWarrior first, then resets the figure and removes the three markers. It can run with
// nothing aimed at.
void FightDrag::clearAim()
{
    const Ref<Warrior> last = std::exchange(aimWarrior, nullptr);
    if (WarriorSprite* const figure = last ? last->warriorSpr() : nullptr) {
        figure->refreshBlendMode();
        figure->refreshDragTarget(false);
    }
    discard(aimSpr);
    discard(srcSpr);
    discard(lineSpr);
    if (CommandFight::instance)
        CommandFight::instance->clearDragTargets();
    // While the rage bar stands, the buttons stay hidden; clearRage shows them again.
    if (!rageBar)
        m_screen.fightUi->showBtns(true);
}
