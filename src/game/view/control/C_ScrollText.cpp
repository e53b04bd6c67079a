/*
 * Puts one markup text inside a scroller that moves only vertically. The markup and its style are
 * stored here as well as passed to a live text, so they can be set before init(). text() builds
 * the text at once when the scroller exists; otherwise init() does so from what was stored.
 */
#include "game/view/control/C_ScrollText.h"

#include "game/utils/Tools.h"
#include "game/view/control/C_HtmlText.h"
#include "platform/ui/ScrollContainer.h"

C_ScrollText::C_ScrollText(int w, int h)
    : m_width(w)
    , m_height(h)
{
}

void C_ScrollText::init()
{
    m_scroll = make<ScrollContainer>(m_width, m_height);
    m_scroll->setElasticEdges(false);
    m_scroll->setSnapsToUnits(true);
    m_scroll->setHorizontalPolicy(ScrollPolicy::Off);
    addChild(m_scroll);
    if (!m_markup.empty())
        addText();
}

void C_ScrollText::clear()
{
    // Markup and style are kept, so a later init() would build the same text again.
    Tools::clearDisplayObject(std::exchange(m_text, nullptr), std::exchange(m_scroll, nullptr));
    Component::clear();
}

void C_ScrollText::text(const String& value, double h)
{
    // An empty value counts here too: with a scroller present it replaces the old text, whereas
    // init() builds nothing for it.
    m_markup = value;
    m_textHeight = h;
    if (m_scroll)
        addText();
}

void C_ScrollText::addText()
{
    // The old text has to leave first, or both would lie in the scroller at once.
    Tools::clearDisplayObject(std::exchange(m_text, nullptr));
    m_text = make<C_HtmlText>(m_markup, m_width, m_textHeight, m_size, m_color, m_hAlign, m_vAlign);
    m_text->setTouchable(true); // A drag on it scrolls the box.
    m_scroll->addChild(m_text);
}

void C_ScrollText::setFontColor(uint32_t rgb)
{
    m_color = rgb;
    if (m_text)
        m_text->setFontColor(rgb);
}

void C_ScrollText::setFontSize(int size)
{
    m_size = size;
    if (m_text)
        m_text->setFontSize(size);
}

void C_ScrollText::setHAlign(const String& align)
{
    m_hAlign = align;
    if (m_text)
        m_text->setHAlign(align);
}

void C_ScrollText::setVAlign(const String& align)
{
    m_vAlign = align;
    if (m_text)
        m_text->setVAlign(align);
}
