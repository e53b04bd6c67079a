#pragma once

#include "game/view/panel/roleinfo/PanelRoleResult.h"

class SkillData;

// After a rank-up: the new rank, the hit points, and the skill that it has unlocked.
class PanelRoleRankUp final : public PanelRoleResult {
public:
    void init() override;

private:
    void addSkill(const Ref<SkillData>& skill);
};
