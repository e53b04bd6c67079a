/*
 * Sets an icon and a text of markup side by side. Names, text, colour, size and font are kept in
 * fields, so their setters also work before init(), which builds both children from them. Later
 * the setters change or replace the child in place, and layout() follows where icon, text or font
 * size has changed.
 */
#include "game/view/control/C_IconText.h"

#include "game/utils/Tools.h"
#include "game/view/control/C_HtmlText.h"
#include "platform/display/Image.h"

namespace {

constexpr double kGap = 5;

}

C_IconText::C_IconText(const String& icon, const String& text, double scaleIcon, std::string_view direction)
    : m_iconName(icon)
    , m_textMarkup(text)
    , m_iconScale(scaleIcon)
    , m_isIconFirst(direction == kIconFirst)
    , m_fontName(kAppFont)
{
}

void C_IconText::init()
{
    makeIcon();
    makeText();
    layout();
}

void C_IconText::clear()
{
    Component::clear();
    // With both null the setters go back to just storing, and another init() can build from the
    // fields.
    m_icon = nullptr;
    m_text = nullptr;
}

void C_IconText::makeIcon()
{
    Tools::clearDisplayObject(std::exchange(m_icon, nullptr));
    if (m_iconName.empty())
        return;
    m_icon = Tools::getImage(m_iconName);
    m_icon->setScale(m_iconScale);
    addChildAt(m_icon, 0);
}

void C_IconText::makeText()
{
    Tools::clearDisplayObject(std::exchange(m_text, nullptr));
    // Made from the kept fields, so colour, size and font outlive a change of text.
    m_text = make<C_HtmlText>(
        m_textMarkup, C_TextField::kEstimated, C_TextField::kEstimated, m_fontSize, m_fontColor);
    m_text->setFontName(m_fontName);
    addChild(m_text);
}

void C_IconText::layout()
{
    const Rect text = m_text->textBounds();
    if (!m_icon) {
        m_text->setPosition(0, 0);
        return;
    }
    // With the text first, 60 wide and 30 high, and an icon 40 high, the icon goes to x 65 and the
    // text to y 5.
    m_icon->setPosition(m_isIconFirst ? 0 : text.width + kGap, 0);
    m_text->setPosition(
        m_isIconFirst ? m_icon->width() + kGap : 0, std::trunc(std::abs(text.height - m_icon->height()) / 2));
}

void C_IconText::setIcon(const String& icon)
{
    m_iconName = icon;
    // The text tells whether init() has run; the icon can't, since it may rightly be absent.
    if (!m_text)
        return;
    makeIcon();
    layout();
}

void C_IconText::setText(const String& text)
{
    m_textMarkup = text;
    if (!m_text)
        return;
    makeText();
    layout();
}

void C_IconText::textOffset(double x, double y)
{
    if (m_text)
        m_text->setPosition(m_text->x() + x, m_text->y() + y);
}

void C_IconText::iconOffset(double x, double y)
{
    if (m_icon)
        m_icon->setPosition(m_icon->x() + x, m_icon->y() + y);
}

void C_IconText::setFontColor(uint32_t rgb)
{
    m_fontColor = rgb;
    if (m_text)
        m_text->setFontColor(rgb);
}

void C_IconText::setFontSize(int size)
{
    m_fontSize = size;
    if (!m_text)
        return;
    m_text->setFontSize(size);
    layout();
}

void C_IconText::setFontName(const String& font)
{
    m_fontName = font;
    if (m_text)
        m_text->setFontName(font);
}

void C_IconText::shadowFilter(
    uint32_t color, double distance, double angle, double alpha, double blurX, double blurY, double strength)
{
    // Not kept in a field: before init() the call has no effect.
    if (m_text)
        m_text->shadowFilter(color, distance, angle, alpha, blurX, blurY, strength);
}

void C_IconText::filterColor(uint32_t color, double alpha, double blurX, double blurY, double strength)
{
    if (m_text)
        m_text->filterColor(color, alpha, blurX, blurY, strength);
}

double C_IconText::width() const
{
    // A text of 60 and an icon of 40 give 100, though together they reach over 105.
    return (m_text ? m_text->textBounds().width : 0) + (m_icon ? m_icon->width() : 0);
}
