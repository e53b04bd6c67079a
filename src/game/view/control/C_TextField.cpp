/*
 * Wraps a text field in a component whose reported size stays fixed, with a shadow or glow and an
 * invisible area for taps. The text field is made in the constructor but joins the tree in init(),
 * so effects asked for earlier are remembered and applied there. A tap on the area goes up the
 * tree as an event with its global position.
 */
#include "game/view/control/C_TextField.h"

#include "game/utils/Tools.h"
#include "platform/display/Quad.h"
#include "platform/value/TextUnits.h"

namespace {

constexpr uint32_t kAreaColor = 0x00FF00; // Never seen.
constexpr double kItalicSkew = 3.14159265358979323846 / 12;

}

// A negative size asks for an estimate: 8 text units at size 25 give a width of 8 * 25 + 10 = 210,
// and each line counts 25 + 10 = 35 in height. The text field is built from m_width and m_height,
// so these must stay declared before it.
C_TextField::C_TextField(const String& text, double w, double h, int size, uint32_t color,
    std::string_view hAlign, std::string_view vAlign, bool isLinkText)
    : m_width(w < 0 ? textUnits(text) * size + 10 : w)
    , m_height(h < 0 ? (size + 10) * (Tools::searchString(text, { "\n" }) + 1) : h)
    , m_textField(make<TextField>(m_width, m_height, text, kAppFont, size, color))
{
    m_textField->setHAlign(hAlign);
    m_textField->setVAlign(vAlign);
    m_textField->setLinkMode(isLinkText);
}

// Defined here, where Quad is a complete type; the header only declares it.
C_TextField::~C_TextField() = default;

void C_TextField::setTextIsFlatten(const String& text, bool) { setText(text); }

void C_TextField::setItalic(bool isItalic)
{
    // The text leans as a whole, so that its box does too. With slanted glyphs it would lean twice.
    m_textField->setSkewX(isItalic ? kItalicSkew : 0);
}

void C_TextField::setTouchable(bool isTouchable) { m_textField->setTouchable(isTouchable); }

Rect C_TextField::textBounds() const { return m_textField->parent() ? m_textField->textBounds() : Rect(); }

void C_TextField::shadowFilter(
    uint32_t color, double distance, double angle, double alpha, double blurX, double blurY, double strength)
{
    // Remembered even when it is applied at once, since init() reads it again.
    m_shadow = { color, distance, angle, alpha, blurX, blurY, strength };
    if (m_textField->parent())
        m_textField->setShadow(*m_shadow);
}

void C_TextField::filterColor(uint32_t color, double alpha, double blurX, double blurY, double strength)
{
    m_glowColor = color;
    if (m_textField->parent())
        m_textField->setGlow({ color, alpha, blurX, blurY, strength });
}

void C_TextField::filterClear()
{
    m_shadow.reset();
    m_glowColor.reset();
    m_textField->clearEffect();
}

void C_TextField::addClickRect(double w, double h)
{
    // A second call replaces the earlier area, so there is never more than one and m_quad refers
    // to it.
    clearClickRect();
    m_quad = Tools::getQuad(
        static_cast<int>(w), static_cast<int>(h), kAreaColor, width() / 2, height() / 2, 0, true);
    m_quad->setTouchable(true);
    m_quad->on(TouchEvent::kType, this, &C_TextField::onClickRect);
    addChild(m_quad);
}

void C_TextField::clearClickRect()
{
    if (const Ref<Quad> quad = std::exchange(m_quad, nullptr))
        quad->removeFromParent(Disposal::Dispose);
}

void C_TextField::onClickRect(Event& event)
{
    // A touch that was broken off also reaches the ended phase, so it is sorted out below and
    // raises nothing.
    const auto touch = m_quad ? static_cast<TouchEvent&>(event).touch(*m_quad, TouchPhase::Ended) : nullptr;
    if (touch && !touch->isBrokenOff)
        raiseBubbling("triggered", Value::record({ { "x", touch->global.x }, { "y", touch->global.y } }));
}

void C_TextField::init()
{
    // Index 0 puts the text beneath a click rectangle that was added before init().
    addChildAt(m_textField, 0);
    if (m_shadow)
        m_textField->setShadow(*m_shadow);
    else if (m_glowColor)
        m_textField->setGlow({ .color = *m_glowColor });
}

void C_TextField::clear()
{
    Component::clear();
    // Only the click rectangle is let go. The text field is a const member and stays, so the
    // getters and setters that use it still work afterwards.
    m_quad = nullptr;
}
