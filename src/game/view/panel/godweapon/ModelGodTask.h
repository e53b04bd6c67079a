#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

// The quests of the artifacts: for each a chain of steps, of which the player has [step, progress]. The list
// shows rows {god_id, data, cfg_data, god_own, god_get}.
class ModelGodTask final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelGodTask";
    static constexpr std::string_view kOwn = "avatar_num", kRank = "avatar_rank", kStar = "avatar_star";

    Value checkGodTaskCanUse(const Value& state) const; // As a list of {god_id, data}.
    Value getGodTaskByGodId(const String& gid) const; // Its steps; none without any.
    Value handleGodTaskArr(const Value& list) const; // The rows of open chains, those to claim first.
    Value getGodTaskStepCfgByGid(const Value& update) const; // Of {god_id, newData}; none beyond the chain.
    Value getreward(const String& gid, int step) const;

    static int needOf(const Value& step); // So many heroes.
    bool checkTaskCanGet(const Value& row) const;
    bool checkShowGodTaskTag() const; // Something can be claimed.
    bool checkTaskByGidCanGet(const String& gid) const; // The current step can be claimed.
    bool checkTaskByGidIsFinish(const String& gid) const; // The first step was.

private:
    Value rowOf(const String& gid, const Value& state) const;
};
