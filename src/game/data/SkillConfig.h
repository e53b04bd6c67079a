#pragma once

#include "game/data/BaseConfig.h"

// Whoever casts a skill in battle.
class SkillCaster {
public:
    virtual int getInitKey(std::string_view stat) const = 0; // The stat before passives and buffs.

protected:
    ~SkillCaster() = default;
};

// A skill of the skill table, and what it does at a level.
class SkillConfig final : public BaseConfig {
public:
    static constexpr int kBasic = 0, kActive = 1, kUltimate = 2, kDragon = 3;

    int warmup = 0, cooldown = 0; // Milliseconds.
    int range = 0; // 0 and less need no enemy in reach.
    int air = 0;
    double hpRate = 0; // Usable from this share of hit points on, or up to it when negative.
    int type = kBasic;
    int quietTime = 0; // Milliseconds; ultimates and dragon skills.
    int priority = 0; // The highest is tried first.
    int cost = 0;
    int ball = 0;
    Value global; // Shared by all steps.
    Value up; // Added by the power of the level, the level, and the caster's stats.
    Value lvup;
    Value wrup;

    explicit SkillConfig(const Value& rowOrSteps);

    // New tables on every call; none when the skill has no such part.
    Value getFinalUp(int lv) const;
    Value getFinalLvUp(int lv) const;
    Value getFinalWarriorUp(const SkillCaster* caster) const;
    Value getFinalPassive(int lv) const;
    Value getFinalStepList(
        int lv, const SkillCaster* caster = nullptr) const; // [[delay in seconds, attributes or null]]

    std::vector<String> getJobs() const; // Kinds of damage: "ap0" to "ap3".
    String getFinalDesc(int lv) const;

private:
    Value stepList;
    Value passive;
};
