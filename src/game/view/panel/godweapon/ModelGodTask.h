#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

// The quests of the artifacts: for each a chain of steps, of which the player has [step, progress].
class ModelGodTask final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelGodTask";

    bool checkTaskByGidCanGet(const String& gid) const; // The current step can be claimed.
    bool checkTaskByGidIsFinish(const String& gid) const; // The first step was.
};
