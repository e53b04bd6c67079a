#pragma once

#include "game/base/Component.h"

class C_HtmlText;
class Image;

// An icon beside a text of markup, 5 units apart: an amount with its currency.
class C_IconText final : public Component {
public:
    static constexpr std::string_view kIconFirst = "left", kTextFirst = "right";

    C_IconText(const String& icon, const String& text, double scaleIcon = 1,
        std::string_view direction = kTextFirst);

    void setIcon(const String& icon); // "" is none.
    void setText(const String& text); // A shadow, a glow and offsets of the old text are gone.
    // From where it stands; the next layout puts it back.
    void textOffset(double x, double y);
    void iconOffset(double x, double y);
    void setFontColor(uint32_t rgb);
    void setFontSize(int size);
    void setFontName(const String& font);
    void shadowFilter(uint32_t color = 0x030205, double distance = 2, double angle = 45, double alpha = 1,
        double blurX = 4, double blurY = 4, double strength = 1);
    void filterColor(
        uint32_t color = 0x030205, double alpha = 1, double blurX = 6, double blurY = 6, double strength = 5);

    double width() const override; // Icon and text without the gap; 0 before it is on the stage.

    void init() override;
    void clear() override;

private:
    void makeIcon();
    void makeText();
    void layout();

    String m_iconName, m_textMarkup;
    const double m_iconScale;
    const bool m_isIconFirst;
    uint32_t m_fontColor = 0x030205;
    int m_fontSize = 25;
    String m_fontName;
    Ref<Image> m_icon;
    Ref<C_HtmlText> m_text;
};
