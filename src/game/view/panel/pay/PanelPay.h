#pragma once

#include "game/base/PanelBase.h"

class C_HeadSayPop;

// Sells coins for money. Under the player's VIP standing it has two faces: the products, and a page of
// privileges for each VIP level.
class PanelPay final : public PanelBase {
public:
    PanelPay();
    ~PanelPay() override;

    std::string_view type() const override { return PANEL_THREE; }
    void init() override;
    void clear() override;

    void bind(const Value& products);
    void info();
    void update(); // The VIP standing.
    void showPop(); // The keeper thanks for a purchase.

private:
    enum class Face : uint8_t { Products, Privileges };

    double faceTop() const;
    void turnTo(Face face);
    void toggle();
    void infoAsked(const Value&) { info(); }
    void addProgress();
    void addNextStep();
    void addFirstGift();
    void showPage(int level);

    Face m_face = Face::Products;
    int m_pageLevel = 1;
    Ref<Container> m_header, m_body, m_page;
    Ref<C_Button> m_toggle, m_previous, m_next;
    Ref<C_HeadSayPop> m_keeper;
};
