#pragma once

#include "game/data/SkillConfig.h"

// A unit's skill at its level, as the screens show it.
class SkillData final : public Object {
public:
    String id;
    int lv = 0;
    bool isLock = true;
    int index = 0; // Place among the unit's skills; 1 follows the basic attack.
    bool isMax = false; // The unit's own level stands in the way.
    Value tag;
    int select = 0;
    Ref<SkillConfig> config; // Null for an id without a row.

    explicit SkillData(String skillId, int level = 0);

    static Ref<SkillConfig> getConfig(const String& id);

    int getRange() const;
    String getRankName() const; // Of the rank that unlocks the skill.
    int getUpCost() const; // Gold of the next level; -1 when there is none.
    int getLvShow() const;
    String getDesc() const;
};
