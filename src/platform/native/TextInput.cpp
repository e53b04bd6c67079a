/*
 * Shows and edits a text in a box over the display tree. m_edit holds the text and selection;
 * m_field is a picture of them that updateField() rebuilds, with any composition put in, so a
 * change to m_edit has to be followed by it. Keys, typed text and the clipboard go through
 * edited(), which rebuilds the field and then raises kChange if the text changed. place() turns
 * design units into pixels, and drawOnTop() draws the field clipped to the box and shifted by
 * m_scroll.
 */
#include "platform/native/TextInput.h"

#include "platform/app/Clock.h"
#include "platform/display/Painter.h"
#include "platform/display/Stage.h"

namespace {

constexpr std::string_view kMask = "•";
constexpr double kBlinkMs = 530;
constexpr double kDoubleClickMs = 400;
constexpr uint32_t kSelectionColor = 0x4F8FD8;
constexpr double kSelectionAlpha = 0.45;
constexpr double kFar = 1e9;

std::vector<TextInput*>& liveInputs()
{
    // Left allocated on purpose: an input destroyed during exit can still take itself off the
    // list.
    static auto& inputs = *new std::vector<TextInput*>;
    return inputs;
}

bool isOnLayer(const Node& node)
{
    // Two null stages would be equal, so a node without a stage is sorted out first.
    return node.stage() && node.stage() == NativeLayer::instance().root().stage();
}

}

TextInput::TextInput(
    double width, double height, double fontSize, double x, double y, uint32_t color, Lines lines)
    : m_designX(x)
    , m_designY(y)
    , m_designWidth(width)
    , m_designHeight(height)
    , m_fontSize(fontSize)
    , m_lines(lines)
    , m_field(make<TextField>(width, height, "", kAppFont, fontSize, color))
{
    m_edit.setTakesLines(lines == Lines::Several);
    m_field->setWraps(lines == Lines::Several);
    m_field->setVAlign(lines == Lines::Several ? VAlign::Top : VAlign::Center);
    liveInputs().push_back(this);
    on("added", this, &TextInput::added);
    on("removed", this, &TextInput::removed);
    // Comes last because it lays the field out, which needs the wrapping and alignment set above.
    place();
}

TextInput::~TextInput() { std::erase(liveInputs(), this); }

// placeAll() skips inputs that are off the layer, so the viewport may have changed since the last
// placing.
void TextInput::added(Event&) { place(); }

void TextInput::removed(Event&) { giveUpFocus(); }

// Place and looks

void TextInput::place()
{
    const Stage* const stage = Stage::current();
    // Without a viewport design units serve as pixels. Otherwise, with a scale of 1.5 and a corner
    // at 20, x = 100 becomes 170.
    const bool hasTree = stage && !stage->viewport().isEmpty();
    const double scale = hasTree ? stage->contentScale() : 1;
    const Point corner = hasTree ? Point { stage->viewport().x, stage->viewport().y } : Point {};
    // The input's own setX() would store the pixels as design units and call place() again.
    Node::setX(m_designX * scale + corner.x);
    Node::setY(m_designY * scale + corner.y);
    m_pixelWidth = m_designWidth * scale;
    m_pixelHeight = m_designHeight * scale;
    // Whole pixels, rounded down: 25 at a scale of 1.5 gives 37.
    m_field->setSize(std::max(1.0, std::trunc(m_fontSize * scale)));
    updateField();
}

void TextInput::setX(double x)
{
    m_designX = x;
    place();
}

void TextInput::setY(double y)
{
    m_designY = y;
    place();
}

void TextInput::setWidth(double width)
{
    m_designWidth = width;
    place();
}

void TextInput::setHeight(double height)
{
    m_designHeight = height;
    place();
}

void TextInput::setFontSize(double size)
{
    m_fontSize = size;
    place();
}

void TextInput::setFont(std::string_view alias)
{
    m_field->setFont(alias);
    updateField();
}

void TextInput::setBold(bool isBold)
{
    m_field->setBold(isBold);
    updateField();
}

void TextInput::setAlign(HAlign align)
{
    m_field->setHAlign(align);
    updateField();
}

void TextInput::setMasked(bool isMasked)
{
    m_isMasked = isMasked;
    updateField();
}

void TextInput::setEditable(bool isEditable)
{
    m_isEditable = isEditable;
    m_composition.clear();
    updateField();
}

void TextInput::setVisible(bool isVisible)
{
    FocusNode::setVisible(isVisible);
    if (!isVisible)
        giveUpFocus();
}

void TextInput::setText(std::string_view text)
{
    m_edit.setText(text);
    m_composition.clear();
    updateField();
}

void TextInput::select(int from, int to)
{
    m_edit.select(from, to);
    updateField();
}

std::vector<Ref<TextInput>> TextInput::shown()
{
    // The references keep the inputs alive while the caller goes through them. Hiding one can
    // raise focus events, whose listeners may remove or create others without disturbing this
    // copy.
    std::vector<Ref<TextInput>> found;
    for (TextInput* const input : liveInputs())
        if (isOnLayer(*input))
            found.emplace_back(input);
    return found;
}

void TextInput::setAllVisible(bool isVisible)
{
    for (const Ref<TextInput>& input : shown())
        input->setVisible(isVisible);
}

void TextInput::placeAll()
{
    for (const Ref<TextInput>& input : shown())
        input->place();
}

String TextInput::shownText() const
{
    if (!m_isMasked)
        return m_edit.text();
    String masked;
    // One sign for each UTF-16 unit, not for each character, so that positions in m_edit also hold
    // in the field. A surrogate pair therefore shows two.
    for (int unit = 0; unit < m_edit.length(); ++unit)
        masked += kMask;
    return masked;
}

// The field holds what is shown: the text, and in place of the selection what an input method is composing.
void TextInput::updateField()
{
    String text = shownText();
    // m_edit stays as it is while composing: "abcd" with 1 to 3 selected and "xy" composed shows
    // "axyd", and cancelling brings "bc" back.
    if (!m_composition.empty())
        text = cutUnits(text, 0, m_edit.selectionBegin()) + m_composition
            + cutUnits(text, m_edit.selectionEnd());
    m_field->setText(text);

    // As large as the text needs, at least as the input; the rest scrolls.
    m_field->setWidth(m_pixelWidth);
    // Back to the box's size before measuring, so that the field shrinks again after text was
    // erased.
    m_field->setHeight(m_pixelHeight);
    if (m_lines == Lines::One) {
        // Alignment shifts both carets alike, so their distance is the text's width. The caret's
        // own width is added to give it room behind the last character.
        const double left = m_field->caretRect(0).x, right = m_field->caretRect(textUnits(text)).x;
        m_field->setWidth(std::max(m_pixelWidth, right - left + caretWidth()));
    } else {
        m_field->setHeight(std::max(m_pixelHeight, m_field->textBounds().height));
    }
    m_caretSinceMs = Clock::sinceStart();
    keepCaretInView();
}

double TextInput::caretWidth() const { return std::max(1.0, std::round(m_field->size() / 16)); }

Rect TextInput::caretInField() const
{
    // While composing, the field's positions count the composed text, which begins where the
    // selection did.
    const int position
        = m_composition.empty() ? m_edit.caret() : m_edit.selectionBegin() + m_compositionCaret;
    Rect caret = m_field->caretRect(position);
    caret.width = caretWidth();
    caret.x = std::clamp(caret.x, 0.0, std::max(0.0, m_field->measure().width - caret.width));
    return caret;
}

void TextInput::keepCaretInView()
{
    const Rect caret = caretInField(), field = m_field->measure();
    const auto follow = [](double scroll, double from, double to, double view, double content) {
        // Scrolls no further than needed. With a view of 100, a caret from 148 to 150 moves scroll
        // 0 to 50; a caret at 20 then moves it back to 20. Where the caret is larger than the
        // view, its beginning wins.
        scroll = std::min(std::max(scroll, to - view), from);
        return std::clamp(scroll, 0.0, std::max(0.0, content - view));
    };
    if (hasFocus())
        m_scroll = { std::round(follow(m_scroll.x, caret.x, caret.right(), m_pixelWidth, field.width)),
            std::round(follow(m_scroll.y, caret.y, caret.bottom(), m_pixelHeight, field.height)) };
    else // A text that nobody edits shows its beginning.
        m_scroll = { 0, std::clamp(m_scroll.y, 0.0, std::max(0.0, field.height - m_pixelHeight)) };
}

void TextInput::drawOnTop(Painter& painter)
{
    painter.save();
    painter.setMatrix(Matrix { 1, 0, 0, 1, Node::x(), Node::y() }.then(painter.state().matrix));
    painter.applyAlpha(alpha());
    // The clip is set before the scroll is applied, so it stays with the box while the field moves
    // beneath it.
    if (painter.clip(measure())) {
        painter.setMatrix(Matrix { 1, 0, 0, 1, -m_scroll.x, -m_scroll.y }.then(painter.state().matrix));
        // During composition the selection's positions no longer match the text in the field.
        if (hasFocus() && m_composition.empty())
            drawSelection(painter);
        painter.drawNode(*m_field);
        if (!m_composition.empty())
            drawCompositionLine(painter);
        const double sinceEdit = Clock::sinceStart() - m_caretSinceMs;
        // Shown for the first 530 ms after an update, hidden for the next 530, and so on.
        if (hasFocus() && m_isEditable && std::fmod(sinceEdit, 2 * kBlinkMs) < kBlinkMs)
            painter.rect(caretInField(), Tint::rgb(m_field->color()));
    }
    painter.restore();
}

// Calls back with the piece of each line between the two positions.
template <class Draw> void TextInput::walkLines(int from, int to, const Draw& draw) const
{
    while (from < to) {
        const Rect begin = m_field->caretRect(from);
        const double middle = begin.y + begin.height / 2;
        // A point far to the right gives the last position of the line that `from` is on.
        const int lineEnd = m_field->positionAt({ kFar, middle });
        const Rect end = m_field->caretRect(std::min(lineEnd, to));
        // The end of a wrapped line is also the beginning of the next one.
        const bool isWrapped = end.y > begin.y;
        const Rect text = m_field->textBounds();
        draw(Rect { begin.x, begin.y, (isWrapped ? text.right() : end.x) - begin.x, begin.height });
        // A wrapped line's end is where the next line begins, while a line break takes one unit
        // that has to be skipped: in "ab\ncd" the first line ends at 2 and the next starts at 3.
        // The minimum of from + 1 keeps the loop moving when a line yields no progress.
        from = std::max(isWrapped ? lineEnd : lineEnd + 1, from + 1);
    }
}

void TextInput::drawSelection(Painter& painter) const
{
    walkLines(m_edit.selectionBegin(), m_edit.selectionEnd(),
        [&](const Rect& piece) { painter.rect(piece, Tint::rgb(kSelectionColor, kSelectionAlpha)); });
}

void TextInput::drawCompositionLine(Painter& painter) const
{
    const int begin = m_edit.selectionBegin();
    walkLines(begin, begin + textUnits(m_composition), [&](const Rect& piece) {
        painter.rect({ piece.x, piece.bottom() - caretWidth() - 1, piece.width, caretWidth() },
            Tint::rgb(m_field->color()));
    });
}

// Focus and pointer

void TextInput::focusChanged(bool hasFocus)
{
    // Text still being composed is dropped with the change of focus. The field is rebuilt before
    // the event, so listeners find it up to date, and without focus it scrolls sideways to its
    // beginning.
    m_composition.clear();
    updateField();
    raise(hasFocus ? kFocusIn : kFocusOut);
}

std::optional<Rect> TextInput::caret() const
{
    if (!m_isEditable)
        return {};
    // From the field to the window: the scroll is taken off and the box's place added.
    // positionAt() goes the opposite way.
    Rect caret = caretInField();
    caret.x += Node::x() - m_scroll.x;
    caret.y += Node::y() - m_scroll.y;
    return caret;
}

int TextInput::positionAt(Point point) const
{
    return m_field->positionAt({ point.x - Node::x() + m_scroll.x, point.y - Node::y() + m_scroll.y });
}

void TextInput::pointed(TouchPhase phase, Point point)
{
    if (!m_composition.empty() || (phase != TouchPhase::Began && phase != TouchPhase::Moved))
        return;
    const int position = positionAt(point);
    if (phase == TouchPhase::Moved) {
        if (m_pressedPosition >= 0)
            select(m_pressedPosition, position);
        return;
    }
    const bool isDouble = position == m_edit.caret()
        && Clock::sinceStart() - std::exchange(m_pressedMs, Clock::sinceStart()) < kDoubleClickMs;
    // -1 keeps a drag after a double click from replacing what it selected.
    m_pressedPosition = isDouble ? -1 : position;
    // In a masked text the extent of a word would tell something about its content, so everything
    // is selected.
    if (isDouble && !m_isMasked)
        m_edit.selectWordAt(position);
    else if (isDouble)
        m_edit.select(0, m_edit.length());
    else
        m_edit.select(position, position);
    updateField();
}

bool TextInput::scrolled(Point, double, double notchesDown)
{
    const double most = std::max(0.0, m_field->measure().height - m_pixelHeight);
    const double line = m_field->caretRect(0).height;
    m_scroll.y = std::clamp(m_scroll.y + std::round(notchesDown * 3 * line), 0.0, most);
    return true;
}

// Keys

void TextInput::key(KeyEvent& event)
{
    KeyEvent own(event.type == Application::kKeyDown ? kKeyDown : kKeyUp, event.code);
    own.control = event.control;
    own.alt = event.alt;
    own.shift = event.shift;
    // Listeners hear the key first and may cancel it or move the focus, which is why hasFocus() is
    // asked afterwards.
    const bool isCancelled = raise(own);
    // What is being composed belongs to the input method, its keys too.
    if (own.type == kKeyUp || isCancelled || !hasFocus() || !m_composition.empty())
        return;
    if (own.control && !own.alt && (own.code == 'C' || own.code == 'X' || own.code == 'V'))
        useClipboard(own.code);
    else
        edit(own);
}

void TextInput::useClipboard(int code)
{
    // Masked text can't be copied, and cutting it does nothing at all rather than erase what
    // wasn't copied. In an input that isn't editable, cutting merely copies.
    const bool copies = code != 'V' && m_edit.hasSelection() && !m_isMasked;
    if (copies)
        Application::instance().setClipboard(m_edit.selectedText());
    if (!m_isEditable)
        return;
    if (code == 'V')
        edited(m_edit.insert(Application::instance().clipboard()));
    else if (code == 'X' && copies)
        edited(m_edit.erase());
}

void TextInput::edit(const KeyEvent& key)
{
    // Word steps would give away where the words of a masked text end.
    const auto step = key.control && !m_isMasked ? TextEdit::Step::Word : TextEdit::Step::Character;
    const int caret = m_edit.caret();
    // With Shift the anchor stays and the selection grows or shrinks; without it both ends meet at
    // the new position.
    const auto moveTo = [&](int position) { select(key.shift ? m_edit.anchor() : position, position); };
    switch (key.code) {
    case KeyCode::Left:
        // Without Shift a selection collapses to its near edge instead of moving one step from the
        // caret.
        return moveTo(
            m_edit.hasSelection() && !key.shift ? m_edit.selectionBegin() : m_edit.before(caret, step));
    case KeyCode::Right:
        return moveTo(
            m_edit.hasSelection() && !key.shift ? m_edit.selectionEnd() : m_edit.behind(caret, step));
    case KeyCode::Up:
        return moveTo(lineAway(-1));
    case KeyCode::Down:
        return moveTo(lineAway(1));
    case KeyCode::Home:
        return moveTo(key.control ? 0 : lineEdge(-kFar));
    case KeyCode::End:
        return moveTo(key.control ? m_edit.length() : lineEdge(kFar));
    case 'A':
        // Without Control the key does nothing here; the letter itself arrives through typed().
        return key.control ? select(0, m_edit.length()) : void();
    }
    if (!m_isEditable)
        return;
    if (key.code == KeyCode::Backspace)
        edited(m_edit.eraseTo(m_edit.before(caret, step)));
    else if (key.code == KeyCode::Delete)
        edited(m_edit.eraseTo(m_edit.behind(caret, step)));
    else if (key.code == KeyCode::Enter)
        edited(m_edit.insert("\n"));
}

// Home and End look far to the left or right at half the caret's height, which stays within its
// line. On a wrapped line End stops one character early, so pressing it again doesn't slip to the
// next line.
int TextInput::lineEdge(double x) const
{
    const Rect caret = caretInField();
    const int edge = m_field->positionAt({ x, caret.y + caret.height / 2 });
    // Behind the last character of a wrapped line stands the next one's first.
    return edge > m_edit.caret() && m_field->caretRect(edge).y > caret.y
        ? m_edit.before(edge, TextEdit::Step::Character)
        : edge;
}

// Where the caret goes up or down from here; beyond the first and the last line to the text's ends.
int TextInput::lineAway(int lines) const
{
    const Rect caret = caretInField();
    // Aims at the middle of the line next to it: a caret at 30 with a height of 30 gives 15 going
    // up and 75 going down. The column is taken from the caret each time, so a short line on the
    // way shortens it for good.
    const double y = caret.y + caret.height * (0.5 + lines);
    const double top = m_field->caretRect(0).y;
    if (y < top)
        return 0;
    if (y > m_field->caretRect(m_edit.length()).bottom())
        return m_edit.length();
    return m_field->positionAt({ caret.x, y });
}

void TextInput::typed(const String& text)
{
    // The typed text takes the place of what was composed. Even if insert() refuses it, edited()
    // rebuilds the field without the composition.
    m_composition.clear();
    edited(m_isEditable && m_edit.insert(text));
}

void TextInput::composing(const String& text, int caret)
{
    if (!m_isEditable)
        return;
    m_composition = validUtf8(text);
    size_t position = 0;
    // The caret comes in characters and is kept in UTF-16 units: in "a", U+1F600, "b" a caret of 2
    // becomes 3. A negative one stays at the beginning, one too large stops at the end.
    while (caret-- > 0 && position < m_composition.size())
        nextCharacter(m_composition, position);
    m_compositionCaret = textUnits(std::string_view(m_composition).substr(0, position));
    updateField();
}

void TextInput::edited(bool isChanged)
{
    // Runs for refused input too, which makes the caret visible again, and before the event, so
    // that a listener sees the new text in place.
    updateField();
    if (isChanged)
        raise(kChange);
}
