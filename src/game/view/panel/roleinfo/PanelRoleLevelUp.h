#pragma once

#include "game/view/panel/roleinfo/PanelRoleTab.h"

class C_Bar;

// The hero's experience, and the items that add to it.
class PanelRoleLevelUp final : public PanelRoleTab {
public:
    PanelRoleLevelUp();
    ~PanelRoleLevelUp() override;

    void init() override;
    void clear() override;

private:
    void moveBar(int laps);
    void resetRow(int index); // To what the bag holds.
    void ROLE_EXPUSE_COMPLETE(const Value& data);
    void ROLE_UPDATELEVELUP(const Value& data);

    Value m_rows; // See ItemRoleLevelUp.
    Ref<C_Bar> m_bar;
    double m_share = 0; // Where the bar is heading.
};
