#pragma once

#include "game/base/PanelBase.h"
#include "game/manager/BusListeners.h"

class C_ScrollContainer;
class ItemOpenAward;

// The summon screen: a card for each kind of draw.
class PanelOpenAward final : public PanelBase {
public:
    PanelOpenAward();
    ~PanelOpenAward() override;

    std::string_view type() const override { return PANEL_ONE; }
    void init() override;
    void clear() override;

    void bindList(const Value& list); // The cards stay while their number does.
    int slotOf(const String& kind) const; // -1 when it has no card.
    void update(int slot, const Value& record);
    void show_award();

private:
    void goBack();
    void tick(int seconds);
    void showList(const Value& data = {});
    void viewsChanged(const Value& data);

    BusListeners m_listeners;
    Ref<C_Button> m_back;
    Ref<C_ScrollContainer> m_scroll;
    std::vector<Ref<ItemOpenAward>> m_cards;
};
