#pragma once

#include "game/base/PanelBase.h"
#include "game/manager/BusListeners.h"

// The hall's tab with the current step of each artifact's quest.
class PanelGodTask final : public PanelBase {
public:
    std::string_view type() const override { return PANEL_NODE; }
    void init() override;
    void clear() override;
    void bind(const Value& list); // Of {god_id, data}.

private:
    void claimed(const Value& update);
    void catchUp(const Value&);
    void showPlayersQuests();
    void showNothing();

    Value m_rows; // Shared with the list.
    Ref<Node> m_nothing;
    BusListeners m_listeners;
};
