/*
 * Wraps a native text field that shows a hint in a colour of its own until it is focused. Whether
 * the hint is showing is read back from that colour, so showHint() and focused() must set text and
 * colour together.
 */
#include "game/view/control/TalkField.h"

#include "game/utils/Config.h"
#include "platform/native/NativeLayer.h"

namespace {

constexpr int kFontSize = 25;
constexpr uint32_t kHintColor = 0xFFFFFE; // Only the colour tells the hint from a typed text.
// Single characters and ranges; brackets and bars are characters like any other.
constexpr std::string_view kAllowed = "[一-龥]|[0-9a-zA-Z]|[,.#@，。!！$%~？?-— —、《》*()：:]";

}

TalkField::TalkField(const Rect& box, int maxChars, String hint)
    : m_field(make<C_NativeText>(box.width, box.height, kFontSize, box.x, box.y))
    , m_hint(std::move(hint))
{
    m_field->setMaxChars(maxChars);
    m_field->setRestrict(kAllowed);
    m_field->on(TextInput::kFocusIn, this, &TalkField::focused);
    showHint();
    NativeLayer::instance().root().addChild(m_field);
}

// The field hangs on the native root and not on this object, so it has to be taken off here.
TalkField::~TalkField() { m_field->removeFromParent(Disposal::Dispose); }

void TalkField::moveTo(const Rect& box)
{
    m_field->setPosition(box.x, box.y);
    m_field->setWidth(box.width);
}

void TalkField::showHint()
{
    m_field->setText(m_hint);
    m_field->setColor(kHintColor);
}

bool TalkField::showsHint() const { return m_field->color() == kHintColor; }

// An empty text is blank too; of the characters, only spaces count as such.
bool TalkField::isBlank() const { return m_field->text().find_first_not_of(' ') == String::npos; }

void TalkField::takeFocusBack()
{
    // Read before the focus is taken, because focused() then empties the field.
    const String text = isBlank() ? String() : m_field->text();
    m_field->takeFocus();
    m_field->setText(text);
}

void TalkField::focused(Event&)
{
    m_field->setText("");
    m_field->setColor(Config::COLOR_WHITE);
}
