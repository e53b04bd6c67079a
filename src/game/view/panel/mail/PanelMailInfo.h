#pragma once

#include "game/base/PanelBase.h"

// The mail that was tapped last: its text, and its attachments to claim.
class PanelMailInfo final : public PanelBase {
public:
    PanelMailInfo() { setType(PANEL_THREE); }

    void init() override;

private:
    void showText(const Value& mail, double top);
    void showAward(const Value& mail, double y);

    // Each adds to the page, at the height given, and answers where it ends.
    double addTitle(const String& title);
    double addBody(const String& text, bool isMarkup, double y);
    double addSender(const Value& mail, double y);
    double addCurrencies(const Value& gifts, double y);
    double addTiles(const std::vector<String>& ids, const Value& gifts, double y);

    Ref<Container> m_page; // What scrolls.
};
