#pragma once

#include "game/view/control/ItemCell.h"

// The icon of a skill. Its data is a SkillData.
class ItemSkill : public ItemCell {
public:
    void init() override;
    std::string_view typeName() const override { return "skill"; }

private:
    void onTouch(Event& event);
};
