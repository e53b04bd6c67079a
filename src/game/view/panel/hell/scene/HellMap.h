#pragma once

#include "platform/value/Value.h"

#include <array>

class ModelHellScene;

// What a room looks like. The client makes it up; the server only keeps it, as a text like "503#201#1,0,3,2".
struct HellMap {
    String initPosition = "504"; // The corner at which the player comes in.
    String currentRoad = "400";
    std::array<int, 4> currentOrnament {}; // The kind in each slot; 0 is none.

    static HellMap read(const String& text); // Whatever the text, the entry lies on the road.
    // Of the room after the run's current one, which is left by that corner; 0 when the run begins.
    static HellMap makeNext(const ModelHellScene& run, int leftBy);

    String getWriteMapData() const;
    int entry() const; // The corner's number.
    bool isEntryAtLeft() const { return entry() == 1 || entry() == 4; }
};
