#pragma once

#include "game/base/PanelBase.h"
#include "game/manager/BusListeners.h"

// The reports of robberies, the newest first. Opening it marks them as seen.
class PanelBattleInfo final : public PanelBase {
public:
    void init() override;
    void clear() override;
    std::string_view type() const override { return PANEL_THREE; }

private:
    void reportsCame(const Value& data);

    BusListeners m_listeners;
};
