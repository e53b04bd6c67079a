#pragma once

#include "game/view/control/C_TextField.h"

// A label whose text is markup, as the text functions of Tools make it. What players have written goes
// through escapeMarkup() of Markup.h before it enters one.
class C_HtmlText : public C_TextField {
public:
    C_HtmlText(const String& text, double w = kEstimated, double h = kEstimated, int size = 25,
        uint32_t color = 0x030205, std::string_view hAlign = "left", std::string_view vAlign = "top",
        bool isLinkText = false);
};
