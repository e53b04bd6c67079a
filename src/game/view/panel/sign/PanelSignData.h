#pragma once

#include "game/base/PanelBase.h"

// Describes the reward in ModelSign::current_giftData. A tap anywhere closes it.
class PanelSignData final : public PanelBase {
public:
    // The tag of a cell whose tap opens this pop-up. No cell has it today.
    static constexpr std::string_view SHOW_SIGN_DESCRIPTION = "show_sign_description";

    std::string_view type() const override { return PANEL_THREE; }
    void init() override;

private:
    void describeCurrency(const String& id);
    void describeHero(const String& id);
    void describeItem(const String& id);
    double addHead(const String& id); // Gives where the name ends.
    void addDescription(const String& text, const Rect& box);
};
