#pragma once

#include "game/data/SkillConfig.h"
#include "game/view/layer/fight/unit/BaseUnit.h"

class Skill;

// Where a running skill stands.
struct SkillStep {
    Ref<Skill> skill;
    int index = 0; // Of the step that fires next ...
    double leftMs = 0; // ... and the time until then.
};

// One skill of one unit: its cooldown, its steps at its level, and its passive part. A step is a pair of a
// delay in seconds and the attributes of the projectiles that it fires.
class Skill final : public BaseDisplayModule {
public:
    static constexpr int kNoSlot = -1;

    using Comparator = int (Warrior::*)(const Warrior&, const Warrior&) const;
    enum class Lists { Current, Initial };
    struct AimList {
        WarriorList units;
        int team = 0; // -1 is both.
    };

    // By its id, or by a row given in place. Null for an id without a row.
    static Ref<Skill> create(const Value& idOrRow, Warrior& owner, int slot, int level = 1);
    Skill(Ref<SkillConfig> config, Warrior& owner, int slot, int level);

    Warrior* warrior; // Null once the skill is cleared, which its owner sees to.
    const int lv;
    int cd = 0; // Milliseconds; usable from 0 down.
    const int movement; // The family of its animations.
    Value finalStepList;
    Value finalPassive;

    const SkillConfig& skillConfig() const { return static_cast<const SkillConfig&>(*m_config); }
    String movementId() const; // The wind-up ...
    String castId() const; // ... and what follows it at the first step.
    bool isCommon() const { return skillConfig().type == SkillConfig::kBasic; }
    bool isSkill() const { return skillConfig().type == SkillConfig::kActive; }
    bool isSuper() const { return skillConfig().type == SkillConfig::kUltimate; }
    int stepCount() const { return finalStepList.size(); }

    void resetWarmup() { cd = skillConfig().warmup; }
    void resetCooldown() { cd = getCooldown(); }
    int getCooldown() const { return skillConfig().cooldown; }
    void cooldown();

    bool canEvent() const; // Usable now.
    bool checkUse(); // Starts it if it is.
    SkillStep getInitStep(int index); // Step 0 shows the effects before the cast.
    // A step finds its targets itself; nobody names one.
    void doStep(int index, BaseUnit* target = nullptr);
    void useStep(const Value& attrs, BaseUnit* target = nullptr);

    void usePassive();
    void updatePassiveBuffs(bool isAdd, Warrior* newcomer = nullptr);

    AimList getAimList(int aim, Lists lists) const;
    static Comparator getSortFun(int sort); // Null keeps the order of the list.
    static int sortOnPri(const Ref<Skill>& a, const Ref<Skill>& b);
    static void fireBullet(Warrior& owner, BaseUnit& target, const Value& attrs);
    static void fireBullet(Warrior& owner, double reach, const Value& attrs); // At a point ahead.

    void clear() override;

private:
    void showPreEffects() const;
};
