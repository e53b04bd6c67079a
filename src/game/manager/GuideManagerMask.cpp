/*
 * Draws the mask of a tutorial step and decides which taps get through. addMask first lets
 * aimAtUnits move the mask to a unit in battle, then either cuts a hole at the mask's place and
 * plays the hands there, or covers the whole stage. With free set, a tap on the step itself leads
 * on; otherwise four invisible quads leave only the hole open. Timers may end the step too. What
 * is drawn goes into m_step and disappears with it, except the extra effects, which go to the
 * effect layer.
 */
#include "game/manager/GuideManager.h"

#include "game/base/Shorthand.h"
#include "game/manager/EffectManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/GuideBattle.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "platform/display/Canvas.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"
#include "platform/display/Tween.h"

namespace {

constexpr uint32_t kDimColor = 0x111111;
constexpr double kDimAlpha = 0.6;
constexpr double kCoarseness = 4; // The mask is drawn small and shown large, which softens the hole's edge.
constexpr double kDeafHeight = 100; // Taps at the top belong to the developers' buttons.
constexpr double kUnitRadius = 0.2; // Of a body's width and height together.
// The distance at which the arrow keeps its own length.
constexpr double kSwapArrowLength = 480;

Point centreOf(const Value& mask) { return { mask["x"].toNumber(0), mask["y"].toNumber(0) }; }
Point centreOf(const Rect& rect) { return { rect.x + rect.width / 2, rect.y + rect.height / 2 }; }

void place(const Value& record, Point point)
{
    record.set("x", point.x);
    record.set("y", point.y);
}

// Those that the mask names under the key, and under the key with 1, 2 and so on, up to the first gap.
std::vector<Value> effectsOf(const Value& mask, const String& key)
{
    std::vector<Value> records;
    // The number of records found doubles as the next suffix: after the first one, hand is
    // followed by hand1. A name without a record ends the search just as a gap does.
    for (Value id = mask[key]; id; id = mask[key + std::to_string(records.size())]) {
        const Value record = EffectManager::instance().getAttrs(id.toText());
        if (!record.isRecord())
            break;
        place(record, centreOf(mask));
        records.push_back(record);
    }
    return records;
}

void play(const Value& record, Container& parent)
{
    record.set("par", &parent);
    // Effects only point at things, so they must not catch the tap meant for what lies beneath.
    if (const auto effect = EffectManager::instance().addEffectOne(record))
        effect->setTouchable(false);
}

// Its parts: the arrow, a ring, the hand that drags, another ring.
void aimSwapArrow(const Value& parts, Point from, Point to)
{
    const double length = std::trunc(std::hypot(to.x - from.x, to.y - from.y));
    const double angle = std::atan2(to.y - from.y, to.x - from.x);
    for (const Value& part : parts.items())
        place(part, from);
    parts[0].set("rota", angle);
    parts[0].set("scx", length / kSwapArrowLength);
    parts[0]["ap"].set("rota", angle);
    // An offset from the start, not a place on the stage: 300, 400 in the same example.
    place(parts[2]["sw"], { std::cos(angle) * length, std::sin(angle) * length });
}

}

Ref<Quad> GuideManager::makeCover(double alpha)
{
    return make<Quad>(gameModel().stageWidth, gameModel().stageHeight, kDimColor, alpha);
}

void GuideManager::addMask(const Value& attrs)
{
    // A step without a mask becomes one that any tap moves on.
    if (!attrs["mask"].isRecord())
        attrs.set("mask", Value::record({ { "free", 1 } }));
    const Value mask = attrs["mask"];
    if (!mask["keep"])
        GuideBattle::pause(); // Again, as a tutorial that ended with the drag has let the battle go on.
    // Before x is read, as it may fill in x, y and r.
    aimAtUnits(attrs);

    const double alpha = mask["a"].toNumber(kDimAlpha);
    // An x of 0 counts as no place, and the step is then handled as one without a hole.
    if (mask["x"]) {
        if (mask["w"] || mask["r"])
            addHole(mask, alpha);
        // Only an absent hand gets the default, so a record can set it to 0 to have none.
        if (mask["hand"].isNone())
            mask.set("hand", "hand");
        for (const Value& hand : effectsOf(mask, "hand"))
            play(hand, *m_step);
    } else {
        if (mask["free"].isNone())
            mask.set("free", 1);
        // With free at 0 and no a, no cover is made and the stage stays open to taps.
        if (mask["free"] || mask["a"])
            m_step->addChildAt(makeCover(alpha), 0);
    }
    if (mask["free"])
        m_step->on(TouchEvent::kType, this, &GuideManager::stepTouched);
    startTimers(mask);
    EffectManager& effects = EffectManager::instance();
    // Not children of m_step, so clearLast does not remove them along with the step.
    for (const Value& extra : effectsOf(mask, "eff"))
        effects.addEffectOne(effects.bindStage(extra));
}

// Changes the mask only while a battle is on. A swap draws an arrow from the mask's centre to the
// named unit, whereas wr moves the mask itself onto a unit.
void GuideManager::aimAtUnits(const Value& attrs)
{
    const Value mask = attrs["mask"];
    if (!GuideBattle::isOn())
        return;
    if (mask["swap"]) {
        const Value arrow = EffectManager::instance().getAttrs("fight_guide_swap");
        if (!arrow.isRecord())
            return;
        if (const auto body = GuideBattle::bodyOf(mask["swap"].toText(), GuideBattle::kOwnSide))
            aimSwapArrow(arrow["effs"], centreOf(mask), centreOf(*body));
        play(arrow, *m_step);
    } else if (const Value unit = mask["wr"]) {
        // An id of "key" stands for the unit named by the step's key, or by the mask's if the step
        // has none.
        const Value key = attrs["key"] ? attrs["key"] : mask["key"];
        const String id = Tools::formatWarriorId((unit["id"] == "key" ? key : unit["id"]).toText());
        const int side = unit["team"] ? unit["team"].toInt() : GuideBattle::kOwnSide;
        GuideBattle::animate(id, side);
        // Without a body the mask keeps the place it came with. A body of 100 by 150 gives a
        // radius of 50.
        if (const auto body = GuideBattle::bodyOf(id, side)) {
            place(mask, centreOf(*body));
            mask.set("r", (body->width + body->height) * kUnitRadius);
        }
    }
}

// With w the hole is a rectangle of w by h whose corners are rounded by r. Without it the hole is
// a circle: r 50 at 200, 300 gives a square of 100 at 150, 250 with corners of 50.
void GuideManager::addHole(const Value& mask, double alpha)
{
    const Point centre = centreOf(mask);
    const double radius = mask["r"].toNumber(0);
    const double w = mask["w"] ? mask["w"].toNumber(0) : 2 * radius;
    const double h = mask["w"] ? mask["h"].toNumber(0) : 2 * radius;
    const Rect hole { std::trunc(centre.x - w / 2), std::trunc(centre.y - h / 2), w, h };

    const auto canvas
        = make<Canvas>(gameModel().stageWidth / kCoarseness, gameModel().stageHeight / kCoarseness);
    canvas->fill({ kDimColor, alpha });
    // Never more than half a side: r 50 in a hole of 200 by 60 is cut to 30, which is 7.5 on the
    // small canvas.
    const double corner = std::min({ radius, w / 2, h / 2 }) / kCoarseness;
    canvas->eraseRoundedRect(
        { hole.x / kCoarseness, hole.y / kCoarseness, w / kCoarseness, h / kCoarseness }, corner, corner);
    const auto image = make<Image>(canvas->texture());
    image->setScale(kCoarseness);
    // A free mask takes the taps itself, which brings them to stepTouched. Otherwise the picture
    // lets them through, and the frame does the blocking.
    image->setTouchable(mask["free"].toBool());
    m_step->addChildAt(image, 0);
    if (!mask["free"])
        addFrame(hole);
}

// The side pieces have the full height, the upper and lower ones just the hole's width, so the
// four meet without overlapping.
void GuideManager::addFrame(const Rect& hole)
{
    const double w = gameModel().stageWidth, h = gameModel().stageHeight;
    const Rect sides[] = { { 0, 0, hole.x, h }, { hole.right(), 0, w - hole.right(), h },
        { hole.x, 0, hole.width, hole.y }, { hole.x, hole.bottom(), hole.width, h - hole.bottom() } };
    for (const Rect& side : sides) {
        const auto quad = make<Quad>(side.width, side.height, kDimColor, 0);
        quad->setPosition(side.x, side.y);
        m_step->addChild(quad);
    }
}

// If both are set, end wins and the tutorial finishes instead of moving on. The timers go with the
// step.
void GuideManager::startTimers(const Value& mask)
{
    if (mask["end"])
        m_stepTimers.own(delayedCall(mask["end"].toNumber(0), [] { model<ModelGuide>().finishGuide(); }));
    else if (mask["t"])
        m_stepTimers.own(delayedCall(mask["t"].toNumber(0), [] { model<ModelGuide>().nextGuide(); }));
}

void GuideManager::stepTouched(Event& event)
{
    // Reacts to the release, not the press, and ignores a touch that was broken off.
    const auto touch = static_cast<TouchEvent&>(event).touch(*m_step, TouchPhase::Ended);
    if (touch && !touch->isBrokenOff && touch->global.y > kDeafHeight)
        model<ModelGuide>().nextGuide();
}
