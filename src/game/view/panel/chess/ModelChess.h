#pragma once

#include "game/base/ModelBase.h"
#include "platform/display/Geometry.h"
#include "platform/value/Value.h"

// The rules of the dice board.
class ModelChess final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelChess";

    struct Way {
        double length, angle;
    };

    static Value cells(); // Each is "" or {item id: count}.
    static int walked(); // By the player's record; at most all cells.
    bool checkHasGift(int index) const;
    Value giftsOfFirst(int count) const; // [{id, count}], equal ones added up.

    bool checkIsCD() const;
    double getCDTime() const; // Seconds; negative once it has passed.
    Way getAngleAndLength(Point p1, Point p2) const;
};
