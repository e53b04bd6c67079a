#pragma once

#include "game/base/Component.h"

class C_HtmlText;
class ScrollContainer;

// A long text of markup that scrolls up and down in its box.
class C_ScrollText final : public Component {
public:
    C_ScrollText(int w, int h);

    void text(const String& value, double h); // With the height of the whole text.
    void setFontColor(uint32_t rgb);
    void setFontSize(int size);
    void setHAlign(const String& align);
    void setVAlign(const String& align);

    void init() override;
    void clear() override;

private:
    void addText();

    const int m_width, m_height;
    String m_markup;
    double m_textHeight = 0;
    uint32_t m_color = 0x030205;
    int m_size = 25;
    String m_hAlign = "left", m_vAlign = "top";
    Ref<ScrollContainer> m_scroll;
    Ref<C_HtmlText> m_text;
};
