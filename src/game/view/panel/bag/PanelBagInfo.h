#pragma once

#include "game/base/PanelBase.h"

class EquipData;

// Under the bag: what the selected item is, and what can be done with it.
class PanelBagInfo final : public PanelBase {
public:
    std::string_view type() const override { return PANEL_NODE; }
    void init() override;
    void clear() override;

private:
    void redraw(const Value& = {});
    void addHeader(const EquipData& item);
    void addDescription(const EquipData& item);
    void addButtons(const EquipData& item);
    void showSources();

    Ref<Container> m_content;
};
