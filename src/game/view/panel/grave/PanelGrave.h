/*
 * Declares the pop-up that lists the weekday dungeons and holds on to their items, so that one
 * timer can drive them.
 */
#pragma once

#include "game/base/PanelBase.h"

class ItemGrave;

// The list of weekday dungeons.
class PanelGrave final : public PanelBase {
public:
    // Both are defined in the source file, where ItemGrave is a complete type; here it is only
    // declared.
    PanelGrave();
    ~PanelGrave() override;

    void init() override;
    void clear() override;
    std::string_view type() const override { return PANEL_ONE; }

    void bind(const Value& rows);

private:
    void tick(int);

    std::vector<Ref<ItemGrave>> m_items;
};
