#pragma once

#include "game/base/PanelBase.h"
#include "game/manager/BusListeners.h"
#include "game/view/panel/openaward/Drawn.h"

class C_DisplayAndParticle;
class C_IconText;
class ItemReward;
class PanelTopIcon;

// Reveals the last draw card by card and credits each; a hero has a show of their own in between. At the end
// it offers to draw again.
class panelGetReward final : public PanelBase {
public:
    panelGetReward();
    ~panelGetReward() override;

    std::string_view type() const override { return PANEL_THREE; }
    void init() override;
    void clear() override;

    static int checkIsFree(const String& kind);
    void setTopiconTouch(bool isTouchable = true);

private:
    void addBackdrop();
    void showEquipEffect();
    void justInit(const Value& data = {});
    void later(double seconds, Callback<void()> step); // Unless another batch has begun by then.

    void checkAward();
    void showAward(const Drawn& drawn);
    Point nextPlace(const Node& cell) const;
    void showLight(const char* effect, Point place);
    void checkCycle();
    void showRandomReward();
    void OPENAWARD_SHOW_AVATAR_GOON(const Value& data);

    Ref<ItemReward> addCell(const Drawn& card);
    void addFlash(Point place);
    void pop(Node& node, Callback<void()> then = {});
    void update_data(const Drawn& card);

    void addBtn();
    void addPrice(Point buttonMiddle);
    void showPrice(); // Or that the next draw is free.
    void again_touch();
    void sure_touch();
    void timeBegin(int seconds);

    Value kindRow() const;
    bool isSingle() const { return m_times == 1; }

    BusListeners m_listeners;
    Ref<PanelTopIcon> m_bar;
    Ref<C_DisplayAndParticle> m_flyers;
    int m_flights = 0;

    // Of the batch on show
    Ref<Container> m_cards; // With all that goes with them.
    Ref<C_IconText> m_price;
    Ref<C_TextField> m_free;
    String m_kind;
    int m_times = 1;
    Value m_delta;
    Value m_bonus; // Of a cycle's period.
    std::vector<Drawn> _rewardId; // As they were drawn.
    std::vector<Drawn> _rewardArr; // With fragments for the heroes owned before.
    std::vector<Drawn> _buyArr; // The bonus of a cycle.
    int _index = 0; // Cards placed so far.
    double _yy = 0; // Below the last of them.
    bool _isAvatar = false; // Waits for the end of a hero's show.
};
