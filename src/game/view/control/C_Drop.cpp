/*
 * Takes a piece of loot through a fall, a wait and a flight. The constructor reads the numbers
 * from the record and makes two effects with the drop as their parent; init() starts the fall,
 * frame by frame, or goes straight to the wait if there is neither speed nor gravity. After the
 * wait toAim() moves the drop to its target with tweens, and at the end the callback runs and the
 * drop removes itself.
 */
#include "game/view/control/C_Drop.h"

#include "game/manager/EffectManager.h"
#include "game/utils/Tools.h"
#include "platform/app/Random.h"
#include "platform/display/Tween.h"

namespace {

constexpr double kLeftWall = 20, kRightWall = 620;
constexpr double kFloorBelow = 90; // The place where it starts.
constexpr double kJump = -20, kGravity = 3, kSideways = 4;
constexpr double kBounce = -0.4, kSlide = 0.8; // What a bounce leaves of the speeds.
constexpr double kWaitSeconds = 3, kFlySeconds = 1;
constexpr double kFadeFrom = 0.7; // Of the flight.

}

C_Drop::C_Drop(const Value& attrs)
{
    if (!attrs.isRecord())
        return;
    setTouchable(false);
    setPosition(attrs["x1"].toNumber(0), attrs["y1"].toNumber(0));
    // Without "sx" the drop goes left or right at random: a randomUnit() of 0.25 gives a speed of
    // -2.
    speedX = attrs["sx"].isNone() ? (2 * randomUnit() - 1) * kSideways : attrs["sx"].toNumber(0);
    speedY = attrs["sy"].toNumber(kJump);
    accY = attrs["ay"].toNumber(kGravity);
    maxY = attrs["maxy"] ? attrs["maxy"].toNumber(0) : y() + kFloorBelow;
    aimX = attrs["x2"].toNumber(0);
    aimY = attrs["y2"].toNumber(0);
    aimDelay = attrs["d"].toNumber(kWaitSeconds);
    aimTime = attrs["t"] ? attrs["t"].toNumber(kFlySeconds) : kFlySeconds;
    aimFun = attrs["fun"];

    EffectManager& effects = EffectManager::instance();
    effects.addEffectOne(Value::record(
        { { "id", "p03" }, { "xml", "px09" }, { "sc", 1 }, { "m", "screen" }, { "rate", 0.4 }, { "a", 0.6 },
            { "y", -15 }, { "st", 1 }, { "ep", Value::record({ { "maxp", 15 } }) }, { "par", this } }));

    const Value parent = attrs["par"];
    // The effect is made inside the drop, so the record names the drop as parent for that one call
    // and gets its own parent back below. The start place already went to the drop itself and is
    // taken out.
    attrs.set("par", this);
    attrs.erase("x1");
    attrs.erase("y1");
    attrs.set("ap", Value::record({ { "sc", 0.3 }, { "a", 0.8 }, { "t", 0.3 } }));
    displayObject = effects.addEffectOne(attrs);
    attrs.set("par", parent);
}

void C_Drop::init()
{
    if (!displayObject)
        return;
    if (speedY != 0 || accY != 0)
        on("frame", this, &C_Drop::ENTER_FRAME);
    else
        flyLater();
}

void C_Drop::ENTER_FRAME(Event&)
{
    if (x() < kLeftWall || x() > kRightWall)
        speedX = -speedX;
    speedY += accY;
    setPosition(x() + speedX, y() + speedY);
    if (y() < maxY)
        return;
    setY(maxY);
    // Landing faster than one frame's gravity it bounces: 10 down becomes 4 up, and 0.8 of the
    // sideways speed stays. With the usual gravity, 3 or less ends the fall.
    if (speedY > accY) {
        speedY *= kBounce;
        speedX *= kSlide;
    } else {
        off("frame", this, &C_Drop::ENTER_FRAME);
        flyLater();
    }
}

void C_Drop::flyLater() { delayedCall(aimDelay, { this, &C_Drop::toAim }, { .owner = this }); }

void C_Drop::toAim()
{
    if (aimTime < 0)
        return;
    off("frame", this, &C_Drop::ENTER_FRAME);
    Tools::removeTweens(this);
    Tween::to(*this, aimTime, { { "x", aimX }, { "y", aimY } },
        { .easing = "easeInOut", .onComplete = { this, &C_Drop::toAimComplete } });
    // Fades in the last part, so both tweens end together: in a flight of 1 second it waits 0.7
    // and takes 0.3.
    Tween::to(*this, aimTime * (1 - kFadeFrom), { { "alpha", 0 }, { "scaleX", 0.5 }, { "scaleY", 0.5 } },
        { .delay = aimTime * kFadeFrom, .easing = "easeIn" });
    aimTime = -1;
}

void C_Drop::toAimComplete()
{
    // Keeps the drop alive should the callback let go of the last reference. The callback is taken
    // out of its field before the call, so it can't run twice.
    const Ref<Node> self(this);
    std::exchange(aimFun, {}).call();
    clear();
}

void C_Drop::clear()
{
    const Ref<Node> self(this);
    aimFun = {};
    Tools::removeTweens(this);
    Component::clear();
    displayObject = nullptr;
    removeFromParent(Disposal::Dispose);
}
