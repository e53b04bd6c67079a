#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

// What the zone chooser shows. Groups count from 0, the lowest zones first.
class ModelServiceList final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelServerChoose";

    int zoneIndex = 0; // The group that was shown last.
    int bigIndex = 0; // The selected row: 0 is the player's own zones, 1 the last group, and so on.
    Value myService; // The last answer with the player's own zones; none before.

    String getBigService(int group) const; // "11 - 20", by its place.
    void clear() override { zoneIndex = bigIndex = 0; }
};
