/*
 * Draws a stretched frame picture and centres a native text field over it. The field hangs on the
 * native layer's root instead of under this component, so its corner is converted to global units
 * once in init(), and clear() has to take it off separately.
 */
#include "game/view/control/C_InputBox.h"

#include "game/utils/Config.h"
#include "game/view/control/Place.h"
#include "platform/native/NativeLayer.h"

namespace {

constexpr int kLongestName = 8;
constexpr std::string_view kNameCharacters = "\u4E00-\u9FA50-9a-zA-Z";

}

C_InputBox::C_InputBox(const Rect& frame, Point fieldSize, int fontSize)
    : m_frame(frame)
    , m_fieldSize(fieldSize)
    , m_fontSize(fontSize)
{
}

void C_InputBox::init()
{
    Place::stretched(*this, "ui_bg_effect_0000", m_frame);
    // Half the spare room goes on each side: a frame at x 20, 300 wide, with a field 260 wide
    // gives 20 + 40 / 2 = 40.
    const Point corner = toGlobal({ m_frame.x + (m_frame.width - m_fieldSize.x) / 2,
        m_frame.y + (m_frame.height - m_fieldSize.y) / 2 });
    m_field = make<C_NativeText>(
        m_fieldSize.x, m_fieldSize.y, m_fontSize, corner.x, corner.y, Config::COLOR_WHITE);
    m_field->setAlign("center");
    NativeLayer::instance().root().addChild(m_field);
}

void C_InputBox::clear()
{
    if (m_field)
        m_field->removeFromParent(Disposal::Dispose);
    Component::clear();
}

void C_InputBox::allowNamesOnly()
{
    // Uses the field directly, so init() must have run.
    m_field->setRestrict(kNameCharacters);
    m_field->setMaxChars(kLongestName);
}
