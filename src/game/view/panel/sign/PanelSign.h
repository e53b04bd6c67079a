/*
 * Shows the days as a list under a count; init must run before the count is set.
 */
#pragma once

#include "game/base/PanelBase.h"

// The month's check-in calendar.
class PanelSign final : public PanelBase {
public:
    std::string_view type() const override { return PANEL_THREE; }
    void init() override;

    void bind(const Value& days);
    void update_sign_day(int count);

private:
    Ref<C_TextField> m_header;
};
