/*
 * Declares the tab with the hero's texts and stats, whose labels are made once in init() and kept
 * as members for later refreshes.
 */
#pragma once

#include "game/view/panel/roleinfo/PanelRoleTab.h"

class C_TextField;

// The hero's story and its stats.
class PanelRoleDetail final : public PanelRoleTab {
public:
    PanelRoleDetail();
    ~PanelRoleDetail() override;

    void init() override;

private:
    static void addBand(Container& sheet, int title, double top);
    void showTexts();
    void showStats();
    void ROLE_UPDAEINFO(const Value& data);

    Ref<C_TextField> m_line, m_story, m_stats;
};
