#pragma once

#include "game/base/Component.h"

// A piece of loot: jumps out, bounces, waits and flies to its place with a trail behind it. Speeds are units
// a frame.
class C_Drop final : public Component {
public:
    explicit C_Drop(const Value& attrs); // The loot's effect record, with keys of the drop's own.

    void toAim(); // Starts the flight; a second call does nothing.
    void toAimComplete();

    void init() override;
    void clear() override;
    std::string_view typeName() const override { return "drop"; }

    double speedX = 0, speedY = 0, accY = 0;
    double maxY = 0; // The floor.
    double aimX = 0, aimY = 0;
    double aimDelay = 0; // Seconds from the landing to the flight.
    double aimTime = 0; // Seconds of the flight; -1 once it has begun.
    Value aimFun; // Called when it has arrived.
    Ref<Node> displayObject; // Null: the record shows nothing, and the drop stays where it is.

private:
    void ENTER_FRAME(Event& event);
    void flyLater();
};
