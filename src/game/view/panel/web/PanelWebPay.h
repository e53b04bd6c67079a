#pragma once

#include "game/base/PanelBase.h"

class C_NativeWebView;

// The server's payment page. The site leads back to the game, paid or not; the server knows which.
class PanelWebPay final : public PanelBase {
public:
    PanelWebPay();
    ~PanelWebPay() override;

    std::string_view type() const override { return PANEL_THREE; }
    void init() override;
    void clear() override;

private:
    void loaded();
    void locationChanged();
    void comeBack();

    Ref<C_NativeWebView> m_view;
    Ref<C_Button> m_wayBack; // For a page that never shows, or that the system's browser shows.
    bool m_isBack = false;
};
