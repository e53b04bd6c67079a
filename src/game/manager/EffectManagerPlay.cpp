/*
 * Plays effect records: sound and quake first, then a node that is put on its parent, moved by
 * tweens and cleared at its end. addEffects spreads copies of a record over place and time and
 * hands them to addEffectOne, which starts the life, the appearing, swinging and disappearing and
 * the flight along a curve. The "isg" flag is settled first and picks the scheduler that sound,
 * delays and tweens of an effect share. Tweens measure from the state the node has when they are
 * made, so the order of these calls matters.
 */
#include "game/manager/EffectManager.h"

#include "game/manager/SoundManager.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/effect/MaskSprite.h"
#include "game/view/layer/effect/MirrorSprite.h"
#include "game/view/layer/effect/ParticleSprite.h"
#include "game/view/layer/effect/SkeletonSprite.h"
#include "game/view/layer/fight/PanelFight.h"
#include "platform/app/Random.h"
#include "platform/display/Tween.h"

#include <numbers>

namespace {

constexpr double kQuakeStep = 0.08, kQuakeAmplitude = 6, kQuakeSideways = 0.3;
constexpr int kLongestQuake = 200; // Steps.
constexpr int kMostCopies = 200;
constexpr double kTweenSeconds = 0.5;

Scheduler& schedulerOf(const Value& attrs) { return Tools::getScheduler(attrs["isg"].toInt()); }

// Tweens without a flag run on the global scheduler.
Scheduler& tweenSchedulerOf(const Value& attrs)
{
    return attrs["isg"].isNone() ? Scheduler::global() : schedulerOf(attrs);
}

// A tween of an effect's record, with the effect's flag.
Value withFlagOf(const Value& effect, const char* key)
{
    // A plain value such as "ap": 1 becomes an empty record, so that the defaults apply; a record
    // is copied, so that the flag stays out of it.
    const Value tween = effect[key].isRecord() ? effect[key].copyValues() : Value::record();
    tween.set("isg", effect["isg"]);
    return tween;
}

struct Factors {
    double x, y;
};

Factors scaleFactors(const Value& attrs)
{
    const double both = attrs["sc"].toNumber(1);
    return { attrs["scx"].toNumber(both), attrs["scy"].toNumber(both) };
}

// Where a disappearing or swinging effect goes.
Tween::Goals farState(const Node& node, const Value& attrs)
{
    // Only what changes gets a goal, which leaves the other properties to other tweens of the
    // node. Places and angles are added to the present ones, scales multiplied: "x" 30 at 100 goes
    // to 130, "sc" 2 at 0.5 to 1.
    Tween::Goals goals;
    if (attrs["x"])
        goals.emplace_back("x", node.x() + attrs["x"].toNumber(0));
    if (attrs["y"])
        goals.emplace_back("y", node.y() + attrs["y"].toNumber(0));
    // Alpha is a final value, not an offset; without "a" the node fades to 0.
    if (const double alpha = attrs["a"].toNumber(0); alpha != node.alpha())
        goals.emplace_back("alpha", alpha);
    const Factors factors = scaleFactors(attrs);
    if (factors.x != 1)
        goals.emplace_back("scaleX", node.scaleX() * factors.x);
    if (factors.y != 1)
        goals.emplace_back("scaleY", node.scaleY() * factors.y);
    if (attrs["rota"])
        goals.emplace_back("rotation", node.rotation() + attrs["rota"].toNumber(0));
    if (attrs["skx"])
        goals.emplace_back("skewX", node.skewX() + attrs["skx"].toNumber(0));
    if (attrs["sky"])
        goals.emplace_back("skewY", node.skewY() + attrs["sky"].toNumber(0));
    return goals;
}

}

// Effects

Ref<Node> EffectManager::addEffectOne(const Value& _attrs)
{
    if (!_attrs.isRecord())
        return nullptr;
    autoIsGlobal(_attrs);
    Scheduler& scheduler = schedulerOf(_attrs);
    // Before the node is made, so that a record without one is still heard and felt.
    addSound(_attrs["s"], scheduler);
    if (_attrs["q"])
        screenQuake(nullptr, _attrs["q"]);
    const Ref<Node> node = newDisplayObject(_attrs);
    if (!node)
        return nullptr;

    // The fade is the last 0.2 s of the life: with "t" at 1 it starts at 0.8. The life counts from
    // this call, so a delay "d" takes its time from it.
    if (const double life = _attrs["t"].toNumber(0); life > 0)
        Tween::to(*node, 2 * FADE_TIME, { { "alpha", 0 } },
            { .delay = life - 2 * FADE_TIME,
                .easing = "easeIn",
                .onComplete = { this, [this, node = node.get()] { clearEffect(node); } } },
            &scheduler);

    const Weak<Container> parent(_attrs["par"].as<Container>());
    const int place = _attrs["i"].toInt();
    if (const double delay = _attrs["d"].toNumber(0); delay > 0)
        // Goes with the effect's tweens, so that one that has ended meanwhile stays away.
        delayedCall(delay, [node, parent, place] { Tools::addDisplay(node, parent.get(), place); },
            { .owner = node.get(), .scheduler = &scheduler });
    else
        Tools::addDisplay(node, parent.get(), place);

    // These two read the node's resting state for their goals and must come before tweenAppear,
    // which moves the node to where it comes from; later they would count from there.
    if (_attrs["dap"])
        tweenDisappear(node.get(), withFlagOf(_attrs, "dap"));
    if (_attrs["sw"])
        tweenSwing(node.get(), withFlagOf(_attrs, "sw"));
    if (_attrs["ap"])
        tweenAppear(node.get(), withFlagOf(_attrs, "ap"));
    if (_attrs["curve"])
        tweenCurve(*node, _attrs);
    return node;
}

void EffectManager::addEffects(const Value& _attrs)
{
    if (!_attrs.isRecord() || PanelFight::isFastest() || !PanelFight::isStart)
        return;
    autoIsGlobal(_attrs);
    Scheduler& scheduler = schedulerOf(_attrs);
    if (!_attrs["id"] && !_attrs["effs"]) {
        addEffectOne(_attrs);
        return;
    }
    // A missing "n" is 1; 0 or less plays nothing.
    const int count = std::min(_attrs["n"].isNone() ? 1 : _attrs["n"].toInt(), kMostCopies);
    const double interval = _attrs["nt"].toNumber(0);
    const int offset = _attrs["o"].toInt();
    formatAttrs(_attrs);
    for (int i = 0; i < count; ++i) {
        // Each copy is shifted from the same place; on the shared record the shifts would add up.
        // With "o" at 10 an "x1" of 50 lands between 40 and 60.
        const Value copy = _attrs.copyValues();
        if (offset) {
            copy.set("x1", copy["x1"].toNumber(0) + (2 * randomUnit() - 1) * offset);
            copy.set("y1", copy["y1"].toNumber(0) + (2 * randomUnit() - 1) * offset);
        }
        if (i == 0 || interval <= 0)
            addEffectOne(copy);
        else
            delayedCall(i * interval, [this, copy] { addEffectOne(copy); }, { .scheduler = &scheduler });
    }
}

void EffectManager::addSound(const Value& sound, Scheduler& scheduler)
{
    const Value id = sound.isRecord() ? sound["id"] : sound;
    if (!id)
        return;
    const double volume = sound["v"].toNumber(1);
    const auto play = [name = id.toText(), volume] { SoundManager::instance().playSound(name, volume); };
    if (const double delay = sound["d"].toNumber(0); delay > 0)
        delayedCall(delay, play, { .scheduler = &scheduler });
    else
        play();
}

void EffectManager::screenQuake(Node* _displayObj, const Value& _attrs)
{
    if (!_attrs)
        return;
    const double seconds = _attrs.isRecord() ? _attrs["t"].toNumber(0) : _attrs.toNumber(0);
    const double amplitude = std::trunc(_attrs["dis"].toNumber(kQuakeAmplitude));
    // 0.5 s are 6.25 steps, taken as 6; the limit of 200 ends the shaking after 16 s.
    const int steps = std::clamp(numberToInt(seconds / kQuakeStep), 0, kLongestQuake);
    if (!_displayObj) {
        _displayObj = ViewManager::instance().root();
        if (!_displayObj)
            return;
        // A quake that is cut off by the next one may have left the root beside its place, and x
        // and y below would take that for its rest.
        _displayObj->setPosition(0, 0);
    }
    Node& node = *_displayObj;
    Tools::removeTweens(&node);
    const double x = node.x(), y = node.y();
    for (int i = 0; i < steps; ++i) {
        // The swing dies down with the cube of what is left: of 6 steps with amplitude 6, the
        // first goes 6 down and the fourth 0.75 up. Sideways it is random, at most 0.15 of the
        // reach.
        const double reach = amplitude * std::pow(static_cast<double>(steps - i) / steps, 3);
        const double sideways = (randomUnit() * reach - reach / 2) * kQuakeSideways;
        Tween::to(node, kQuakeStep, { { "x", x + sideways }, { "y", i % 2 == 0 ? y + reach : y - reach } },
            { .delay = i * kQuakeStep, .easing = "easeOut" });
    }
    Tween::to(
        node, kQuakeStep, { { "x", x }, { "y", y } }, { .delay = steps * kQuakeStep, .easing = "easeOut" });
}

// Tweens

void EffectManager::tweenAppear(Node* _do, const Value& _attrs)
{
    if (!_do)
        return;
    // Taken before the node is moved: this is where it ends, so it must already stand at its final
    // place when this is called.
    Tween::Goals goals { { "x", _do->x() }, { "y", _do->y() }, { "alpha", _do->alpha() },
        { "rotation", _do->rotation() } };
    _do->setAlpha(_attrs["a"].toNumber(0));
    _do->setPosition(_do->x() + _attrs["x"].toNumber(0), _do->y() + _attrs["y"].toNumber(0));
    _do->setRotation(_attrs["rota"].toNumber(0));
    _do->setSkewX(_attrs["skx"].toNumber(0));
    _do->setSkewY(_attrs["sky"].toNumber(0));
    if (_attrs["skx"])
        goals.emplace_back("skewX", 0);
    if (_attrs["sky"])
        goals.emplace_back("skewY", 0);
    if (_attrs["sc"] || _attrs["scx"] || _attrs["scy"]) {
        const Factors factors = scaleFactors(_attrs);
        // With "sc" 0.5 a node of scale 2 starts at 1 and grows back to 2.
        goals.emplace_back("scaleX", _do->scaleX());
        goals.emplace_back("scaleY", _do->scaleY());
        _do->setScaleX(_do->scaleX() * factors.x);
        _do->setScaleY(_do->scaleY() * factors.y);
    }
    // The start state is set at once, so during the delay the node waits in it.
    Tween::to(*_do, _attrs["t"].toNumber(kTweenSeconds), std::move(goals),
        { .delay = _attrs["d"].toNumber(0), .easing = "easeOut" }, &tweenSchedulerOf(_attrs));
}

void EffectManager::tweenDisappear(Node* _do, const Value& _attrs)
{
    if (!_do)
        return;
    Tween::to(*_do, _attrs["t"].toNumber(kTweenSeconds), farState(*_do, _attrs),
        { .delay = _attrs["d"].toNumber(0),
            .easing = "easeInOut",
            .onComplete = { this, [this, _do] { clearEffect(_do); } } },
        &tweenSchedulerOf(_attrs));
}

void EffectManager::tweenSwing(Node* _do, const Value& _attrs)
{
    if (!_do)
        return;
    const String easing = _attrs["ease"].toText();
    TweenOptions options { .delay = _attrs["d"].toNumber(0),
        .easing = hasEasing(easing) ? std::string_view(easing) : "easeInOut",
        .repeatCount = std::max(_attrs["count"].toInt(), 0),
        .reverses = true };
    if (_attrs["m"])
        options.onUpdate = { _do, [_do, from = _do->blend(), to = _attrs["m"].toText()](double progress) {
                                _do->setBlend(Tools::mergeBlendMode(from, to, progress));
                            } };
    Tween::to(*_do, _attrs["t"].toNumber(kTweenSeconds), farState(*_do, _attrs), std::move(options),
        &tweenSchedulerOf(_attrs));
}

// Flights

namespace {

// One segment: from the start over a bend to the target, which may move.
struct Flight final : Object {
    Weak<Container> space;
    Point start, bend, end;
    // Tells a target that has gone from one that never was, since the weak reference is empty in
    // both cases.
    bool hasTarget = false;
    Weak<Node> target;
    Point targetOffset;

    Point toSpace(const Node& node, Point local) const
    {
        const Point global = node.toGlobal(local);
        return space ? space->toLocal(global) : global;
    }
    void findEnd()
    {
        // A living target is followed; after it has gone the last end stays. Without one the
        // offset itself is the end, in units of the space.
        if (target)
            end = toSpace(*target.get(), targetOffset);
        else if (!hasTarget)
            end = targetOffset;
    }
    Point at(double way) const
    {
        // A quadratic Bezier curve: the weights add up to 1 and are 0.25, 0.5 and 0.25 half way,
        // so the bend pulls the path without lying on it.
        const double a = (1 - way) * (1 - way), b = 2 * way * (1 - way), c = way * way;
        return { a * start.x + b * bend.x + c * end.x, a * start.y + b * bend.y + c * end.y };
    }
};

Value takeFirst(const Value& list)
{
    // Shortens the caller's list, so that the next segment finds its own entry at the front.
    const Value first = list[0];
    list.erase(0);
    return first;
}

void fly(Node& node, Point place)
{
    if (const auto particles = dynamic_cast<Particles*>(&node)) {
        particles->setEmitterX(place.x);
        particles->setEmitterY(place.y);
    } else {
        node.setPosition(place.x, place.y);
    }
}

}

void EffectManager::tweenCurve(Node& display, const Value& attrs, int index)
{
    // The fade at the end of a segment leaves alpha at 0, which the next one has to undo.
    display.setAlpha(1);
    const Value segment = attrs["curve"][index];
    const Value source = takeFirst(attrs["source"]), target = takeFirst(attrs["target"]);

    const auto flight = make<Flight>();
    flight->space = attrs["par"].as<Container>();
    const Point startOffset { segment["sox"].toNumber(0), segment["soy"].toNumber(0) };
    if (const auto node = source.as<Node>())
        flight->start = flight->toSpace(*node, startOffset);
    else
        flight->start = { source["x"].toNumber(0) + startOffset.x, source["y"].toNumber(0) + startOffset.y };
    flight->target = target.as<Node>();
    flight->hasTarget = static_cast<bool>(flight->target);
    flight->targetOffset = { segment["tox"].toNumber(0), segment["toy"].toNumber(0) };
    flight->findEnd();

    // With "agl" 30 and "ragl" 20 the angle is between 30 and 50 degrees, to either side with
    // equal chance.
    double angle
        = (segment["agl"].toNumber(0) + randomUnit() * segment["ragl"].toNumber(0)) * std::numbers::pi / 180;
    if (randomUnit() < 0.5)
        angle = -angle;
    const Point half { (flight->end.x - flight->start.x) / 2, (flight->end.y - flight->start.y) / 2 };
    const double longer = std::numbers::sqrt2;
    // Half the way, turned and made longer by the root of 2: from (0, 0) to (200, 0) at 45 degrees
    // the bend is at (100, 100), level with the middle. It stays there when the target moves.
    flight->bend = { flight->start.x + (half.x * std::cos(angle) - half.y * std::sin(angle)) * longer,
        flight->start.y + (half.x * std::sin(angle) + half.y * std::cos(angle)) * longer };

    fly(display, flight->start);
    Scheduler& scheduler = schedulerOf(attrs);
    const auto update = [node = &display, flight](double way) {
        flight->findEnd();
        fly(*node, flight->at(way));
    };
    const auto next = [this, node = &display, attrs, index] {
        // After the last segment a node that handles Clear itself is left to do so; others are
        // cleared here.
        if (index + 1 < attrs["curve"].size())
            tweenCurve(*node, attrs, index + 1);
        else if (!node->perform(NodeAction::Clear))
            clearEffect(node);
    };
    const auto arrive = [node = &display, &scheduler, next, seconds = segment["dt"].toNumber(0)] {
        Tween::to(*node, seconds, { { "alpha", 0 } }, { .onComplete = next }, &scheduler);
    };
    // There are no goals: the tween only gives its progress to update. The fourth power starts
    // slowly; at half the time 0.0625 of the way is done.
    Tween::to(display, segment["t"].toNumber(1), {},
        { .delay = segment["d"].toNumber(0),
            .onUpdate = update,
            .onComplete = arrive,
            .ownEasing = [](double way) { return way * way * way * way; } },
        &scheduler);
}

// The end

void EffectManager::clearEffect(Node* effect)
{
    if (!effect)
        return;
    // Keeps the node alive until the end of the call, as taking away its tweens and parent may
    // drop the last other references.
    const Ref<Node> node(effect);
    Tools::removeTweens(effect);
    // These four kinds have an end of their own; the rest goes at once.
    if (const auto particles = dynamic_cast<ParticleSprite*>(effect))
        particles->clearTween();
    else if (const auto skeleton = dynamic_cast<SkeletonSprite*>(effect))
        skeleton->clearTween();
    else if (const auto mirror = dynamic_cast<MirrorSprite*>(effect))
        mirror->clear();
    else if (const auto masked = dynamic_cast<MaskSprite*>(effect))
        masked->clear();
    else {
        effect->removeFromParent();
        effect->dispose();
    }
}

void EffectManager::clearEffect(Event& event) { clearEffect(dynamic_cast<Node*>(event.currentTarget.get())); }
