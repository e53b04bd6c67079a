#pragma once

#include "game/base/PanelBase.h"

class C_HeadSayPop;

// A shop: its keeper, its goods, and when they renew. Its argument is the shop's {type}.
class PanelShop final : public PanelBase {
public:
    explicit PanelShop(const Value& args);
    ~PanelShop() override;

    std::string_view type() const override { return PANEL_TWO; }
    void init() override;
    void clear() override;

    void bind(const Value& goods);
    void renew(); // Asks for the stock of the next hour.
    void updateCost();
    void showRefreshHour();
    C_HeadSayPop& say() const { return *m_keeper; }

    // Of a merchant with a limited stay.
    void updateRandomShopState(); // The time line's colour, which it has from the start.
    void updateRandomShopTimer(const String& time);
    void randomShopTimeEnd();

private:
    void addFoot();
    void offerSale();
    void openSale();
    void unblock();
    void tick(int seconds);

    const String m_type;
    Ref<C_HeadSayPop> m_keeper;
    Ref<C_Button> m_refresh;
    Ref<C_TextField> m_timeLine;
    Ref<Container> m_purse; // Null where refreshes cost what the top bar shows.
    Ref<Node> m_block; // Takes all touches until the offer to sell has opened.
    bool m_hasOffered = false;
};
