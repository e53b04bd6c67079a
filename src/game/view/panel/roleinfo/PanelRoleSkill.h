#pragma once

#include "game/view/panel/roleinfo/PanelRoleTab.h"

class C_Button;
class C_TextField;
class SkillData;

// The hero's skills under the player's gold and skill points. While there is no point it counts down to the
// next one.
class PanelRoleSkill final : public PanelRoleTab {
public:
    PanelRoleSkill();
    ~PanelRoleSkill() override;

    void init() override;
    void clear() override;

    // The data is {index, up}: the selected row, and 1 when its skill was just raised. Without isBind the
    // list stays and only its rows are refreshed.
    void bind(const Value& data, bool isBind = true);

private:
    void fillList(int selected, ListFill fill);
    void bindAgain();
    void refreshRows(int selected);
    void ROLESKILL_LVUP(int row);
    void ROLE_SKILLINFO_COMPLETE(const Value& data);
    void ROLE_UPDATESKILL(const Value& data);
    void ROLE_SKILLCLICK(const Value& data);

    void startCountdown();
    void time_Tick(int seconds);
    void check_Tick(int seconds);
    void updateCount();
    void updateGold();
    void buy_Click();

    std::vector<Ref<SkillData>> m_skills;
    int m_secondsLeft = 0; // To the next point.
    Ref<C_TextField> m_gold, m_points;
    Ref<C_Button> m_buy;
};
