#pragma once

#include "game/base/PanelBase.h"

class C_CheckBox;
class C_NativeWebView;

// A page of the game server: the agreement, which is left by accepting it, the notice, and rules of features.
class PanelWeb final : public PanelBase {
public:
    PanelWeb();
    ~PanelWeb() override;

    std::string_view type() const override { return PANEL_TOP; }
    void init() override;
    void clear() override;

private:
    enum class Page : uint8_t { Rules, Notice, Agreement };
    static Page pageOf(const String& address);

    void addFrame();
    void addNoticeLines();
    void addControls(bool isAccepted);
    void addPage(double top, double bottom);
    void ticked(Event& event);
    void linkTapped(Event& event);
    void confirmed(Event& event);

    Page m_page = Page::Rules;
    Ref<C_CheckBox> m_tick;
    Ref<C_Button> m_confirm;
    Ref<C_NativeWebView> m_view;
};
