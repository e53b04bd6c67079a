#pragma once

#include "game/view/panel/roleinfo/PanelRoleTab.h"

// The hero's story and its stats.
class PanelRoleDetail final : public PanelRoleTab {
public:
    PanelRoleDetail();
    ~PanelRoleDetail() override;

    void init() override;

private:
    void fill();
    double addBand(int title, double top); // Both answer where they end.
    double addParagraph(const String& text, uint32_t color, double top, double leastHeight);
    void ROLE_UPDAEINFO(const Value& data);

    Ref<Container> m_sheet;
};
