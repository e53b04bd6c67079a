/*
 * Follows one finger from the press to the release. onTouch passes its point to touchBegan,
 * touchMoved or touchEnded, which share the gesture in dragObj, the carried hero in src and the
 * target in aimWarrior. A press looks for a fighter by its body rectangle or for a bench slot by
 * its x; the release reads src and aimWarrior before it clears them. The icons of the bench are
 * put in place here too, and clearScene ends drops, drag and rage together.
 */
#include "game/view/layer/fight/view/FightDrag.h"

#include "game/base/Shorthand.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Drop.h"
#include "game/view/control/C_TextField.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/fight/view/FightParts.h"
#include "game/view/layer/fight/view/ProgressBar.h"
#include "game/view/layer/fight/view/WarriorSprite.h"
#include "platform/app/Clock.h"
#include "platform/display/Quad.h"

namespace {

constexpr int kHeroLockedText = 41002;
constexpr int kTopBand = 100; // Strokes that begin in it don't count.
constexpr int kShortestStep = 10;
constexpr int kLongestSlowStep = 20; // A longer one is a stroke.

double slotMiddle(int slot) { return (slot + 0.5) * ModelFight::BOTTOM_BENCH_WIDTH + ModelFight::FIGHT_SIDE; }

void placeIcon(Container& layer, Warrior& unit, double x)
{
    layer.addChildAt(&unit.getWarriorIcon(), 0);
    unit.initIcon(i32(x), ModelFight::ICON_Y, 0);
}

double distanceTo(Point point, const Rect& body, FightDrag::Pick pick)
{
    const double dx = point.x - (body.x + body.width / 2), dy = point.y - (body.y + body.height / 2);
    // A point 30 beside and 40 below the middle is 30 away for Column and 50 for Body.
    return pick == FightDrag::Pick::Column ? std::abs(dx) : std::hypot(dx, dy);
}

std::vector<Ref<C_Drop>> dropsOn(const Container& layer)
{
    // Gathered before use, because a drop that leaves the layer while it is handled would disturb
    // a walk over the children. The references also keep each drop alive until its turn.
    std::vector<Ref<C_Drop>> drops;
    for (const Ref<Node>& child : layer.childrenView())
        if (const auto drop = refCast<C_Drop>(child))
            drops.push_back(drop);
    return drops;
}

}

FightDrag::FightDrag(PanelFight& screen)
    : m_screen(screen)
{
}

FightDrag::~FightDrag() = default;

void FightDrag::init()
{
    discard(m_area);
    // Covers the whole screen, so that touches between the icons land in dragSpr as well.
    m_area = Tools::getQuad(ModelFight::SCREEN_WIDTH, ModelFight::SCREEN_HEIGHT, 0, 0, 0, 0);
    m_area->setTouchable(true);
    m_screen.dragSpr->addChild(m_area);
    m_screen.dragSpr->on(TouchEvent::kType, this, &FightDrag::onTouch);
}

void FightDrag::addWarriorIcon()
{
    const CommandFight* const fight = CommandFight::instance;
    if (!fight || !CommandFight::showIcon())
        return;
    for (int slot = 0; slot < std::ssize(fight->bench1List); ++slot) {
        Warrior& unit = *fight->bench1List[slot];
        if (!unit.turn || unit.turn.has("scene")) // The others get theirs when their time has come.
            placeIcon(*m_screen.dragSpr, unit, slotMiddle(slot));
    }
    // The other bench is mirrored: its slot 0 lies as far from the end of FIGHT_WIDTH as slot 0 of
    // the first bench lies from 0.
    if (CommandFight::isPVP())
        for (int slot = 0; slot < std::ssize(fight->bench2List); ++slot)
            placeIcon(
                *m_screen.dragSpr, *fight->bench2List[slot], ModelFight::FIGHT_WIDTH - slotMiddle(slot));
}

// Touches

Ref<Touch> FightDrag::followedTouch(const TouchEvent& event)
{
    const auto& touches = event.touches();
    auto found = std::ranges::find_if(touches, [this](const Ref<Touch>& touch) {
        return touch->id == m_touchId && touch->phase != TouchPhase::Hover;
    });
    // A new finger is taken only if the followed one isn't in the event, so a second finger can't
    // take over while both are reported.
    const Ref<Touch> touch
        = found != touches.end() ? *found : event.touch(*m_screen.dragSpr, TouchPhase::Began);
    if (!touch)
        return nullptr;
    m_touchId = touch->id;
    return touch;
}

void FightDrag::onTouch(Event& event)
{
    const Ref<Touch> touch = followedTouch(static_cast<TouchEvent&>(event));
    if (!touch || !CommandFight::instance)
        return;
    const Point point = touch->position(*m_screen.dragSpr);
    if (touch->phase == TouchPhase::Began)
        touchBegan(i32(point.x), i32(point.y));
    else if (touch->phase == TouchPhase::Moved)
        touchMoved(i32(point.x), i32(point.y));
    else if (touch->phase == TouchPhase::Ended)
        touchEnded(*touch);
}

void FightDrag::touchBegan(int x, int y)
{
    clearDragObj();
    // Without dragObj the moves of this touch are ignored and no bench drag can start, but a tap
    // on a fighter still counts.
    if (y > kTopBand)
        dragObj = Gesture { x, y, x, y };
    if (!CommandFight::instance->canTouchDrag())
        return;
    // Higher up is the field; the strip of one bench width above ICON_Y is the bench. The side
    // margins and all that lies lower do nothing.
    if (y <= ModelFight::ICON_Y - ModelFight::BOTTOM_BENCH_WIDTH)
        touchField({ static_cast<double>(x), static_cast<double>(y) });
    else if (y < ModelFight::ICON_Y && x >= ModelFight::FIGHT_SIDE
        && x <= ModelFight::SCREEN_WIDTH - ModelFight::FIGHT_SIDE)
        pressBench(x);
}

void FightDrag::touchField(Point point)
{
    const Warriors fighters
        = CommandFight::instance->getLineList(CommandFight::kAll, CommandFight::kAll, CommandFight::kLiving);
    // The hit test reads stored rectangles, and the fighters may have moved since these were last
    // set.
    updateBodyRect(fighters);
    const Ref<Warrior> unit = checkHitWarrior(point, fighters);
    if (unit && unit->team == 1)
        unit->checkSuperSkill();
    else if (unit)
        unit->checkRage();
}

void FightDrag::pressBench(int x)
{
    const WarriorList& bench = CommandFight::instance->bench1List;
    // With a margin of 10 and a width of 100, x 250 gives slot 2. touchBegan has ruled out an x
    // left of the margin, so the slot can't be negative.
    const int slot = (x - ModelFight::FIGHT_SIDE) / ModelFight::BOTTOM_BENCH_WIDTH;
    if (slot >= std::ssize(bench) || !bench[slot]->icon || !dragObj)
        return;
    // Just 0 frees a hero; a negative rest blocks the drag like a positive one.
    if (bench[slot]->swapCDMS() == 0) {
        src = bench[slot];
        startDrag();
    } else if (bench[slot]->iconLock) {
        toast(kHeroLockedText);
    }
}

void FightDrag::touchMoved(int x, int y)
{
    // A newer move replaces the one that is held, so at most one waits.
    if (m_heldMove)
        m_heldMove->cancel();
    if (!dragObj)
        return;
    // An aim set at 1000 leaves a move at 1120 waiting for another 180 milliseconds.
    const double heldMs = aimTime ? *aimTime + AIM_DELAY_MS - Clock::sinceStart() : 0;
    if (heldMs > 0) { // A finger that comes to rest meanwhile moves no more, so its last place counts then.
        m_heldMove = delayedCall(
            heldMs / 1000, { this, [this, x, y] { touchMoved(x, y); } }, { .owner = m_area.get() });
        return;
    }
    const int dx = x - dragObj->x2, dy = y - dragObj->y2;
    // Measured from the last sampled point and not from the last event, so slow movement adds up:
    // with events 3 pixels apart in a straight line, the fourth is sampled at 12.
    const int step = i32(std::hypot(dx, dy));
    if (step < kShortestStep)
        return;
    dragObj->sx = dx;
    dragObj->sy = dy;
    dragObj->x2 = x;
    dragObj->y2 = y;
    if (step > kLongestSlowStep)
        injuredRageWarrior(std::atan2(dy, dx));
    // dragObj is tested once more in case the stroke has ended the gesture.
    if (src && dragObj)
        dragTo(x, y);
}

void FightDrag::touchEnded(const Touch& touch)
{
    // Holds the fight until the end, whatever the calls below set off.
    const Ref<CommandFight> fight(CommandFight::instance);
    m_touchId.reset();
    // A touch that was broken off loses its aim first, so it asks for no swap.
    if (touch.isBrokenOff)
        setAim(nullptr);
    if (src && aimWarrior)
        fight->addSwapWarrior(*src, *aimWarrior);
    clearDragObj();
    // The rage game isn't ended in mid-stroke but here, once the finger is lifted.
    if (fight->rageWarrior && fight->rageWarrior->hp <= 1)
        fight->removeRage();
}

// Who is touched

void FightDrag::updateBodyRect(const Warriors& list)
{
    for (const Ref<Warrior>& unit : list)
        if (WarriorSprite* const sprite = unit->warriorSpr())
            sprite->updateBodyRect();
}

Ref<Warrior> FightDrag::checkHitWarrior(Point point, const Warriors& teamList, Pick pick)
{
    Ref<Warrior> best;
    // For LowHp the limit is LOW_HP, so only units below that rate can be picked and the result
    // may be null. At equal measures the earlier unit stays.
    double least = pick == Pick::LowHp ? ModelFight::LOW_HP : std::numeric_limits<double>::infinity();
    for (const Ref<Warrior>& unit : teamList) {
        if (pick != Pick::LowHp && !checkHitWarriorOnly(point, *unit, pick))
            continue;
        // The rectangle can be read here because checkHitWarriorOnly has turned away units without
        // a sprite or a rectangle.
        const double measure
            = pick == Pick::LowHp ? unit->hpRate() : distanceTo(point, *unit->warriorSpr()->bodyRect, pick);
        if (measure < least) {
            least = measure;
            best = unit;
        }
    }
    return best;
}

bool FightDrag::checkHitWarriorOnly(Point point, Warrior& warrior, Pick pick)
{
    const WarriorSprite* const sprite = warrior.warriorSpr();
    if (warrior.isInvincible() || !sprite || !sprite->bodyRect)
        return false;
    const Rect& body = *sprite->bodyRect;
    return pick == Pick::Column ? point.x >= body.x && point.x <= body.right() : body.contains(point);
}

// Ends

void FightDrag::getAllDrop()
{
    for (const Ref<C_Drop>& drop : dropsOn(*m_screen.dragSpr))
        drop->toAim();
}

void FightDrag::clearAllDrop()
{
    for (const Ref<C_Drop>& drop : dropsOn(*m_screen.dragSpr))
        drop->clear();
}

void FightDrag::clearScene()
{
    clearAllDrop();
    clearDragObj();
    clearRage();
}

void FightDrag::clear() { clearScene(); }
