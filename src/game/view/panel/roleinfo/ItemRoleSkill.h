#pragma once

#include "game/base/ItemBase.h"
#include "game/view/panel/roleinfo/RoleParts.h"

class C_TextField;
class SkillData;

// A skill of the selected hero, with the cost of its next level. Its data is a SkillData.
class ItemRoleSkill final : public ItemBase {
public:
    ItemRoleSkill();
    ~ItemRoleSkill() override;

    void init() override;
    void clear() override;
    double width() const override;
    double height() const override;

private:
    SkillData& skill() const;
    static bool checkSkillLevel(); // The player may raise skills.
    void addPurchase();
    void enter_Click(Event& event);
    void bg_Touch(Event& event);
    void UPDATE_USER_GOLD(const Value& data);

    Ref<C_TextField> m_cost;
    BusListeners m_listeners;
};
