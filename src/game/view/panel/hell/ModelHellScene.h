#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

// The player's run through the hell tower, as the server last told it.
class ModelHellScene final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelHellScene";

    int currentFloor = 0; // 0: no run has begun.
    int currentEventIndex = 0; // Of the room, among the floor's events.
    bool eventIsComplete = false;
    String currentMapStr;
    Value eventsArr = Value::list();
    Value avatars; // Hero id to {hpp, mpp}, carried from room to room.
    Value battle; // Of the floor.
    bool isFightFail = false; // The last battle was lost, and nobody has seen to that yet.
    Value fightRewards; // Of the last battle: item id to count.
    Value hell_avatars; // The heroes' state after the last battle.

    // Takes what a reply says of the run; also into the player's own record of it.
    void updateData(const Value& data, bool isUpdateSyn = true);
};
