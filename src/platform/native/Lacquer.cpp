/*
 * Draws the lacquer and brass look of the native controls: panel, button, text and dividing rule.
 * Sizes are in design units times the caller's scale, apart from widths, heights and text sizes,
 * which arrive scaled already. Children are added from back to front, so the order of the calls
 * decides what covers what.
 */
#include "platform/native/Lacquer.h"

#include "platform/display/Filter.h"

namespace {

constexpr uint32_t kBrassLight = 0xF4D68E, kBrassDark = 0x8A5822;
constexpr uint32_t kLacquerLight = 0x4A211A, kLacquerDark = 0x1C0C0A;
constexpr uint32_t kRuleColor = 0xE3BE72, kTextColor = 0xF3E4C4, kTitleColor = 0xFFE2A0;

void addShape(Container& parent, Ref<NativeShape> shape, double x, double y)
{
    shape->setPosition(x, y);
    parent.addChild(shape);
}

Ref<NativeShape> brassShape(double width, double height, double radius)
{
    const auto shape = make<NativeShape>(width, height, radius);
    shape->setFill(kBrassLight, kBrassDark);
    return shape;
}

}

LacquerPanel::LacquerPanel(double width, double height, double scale)
{
    const double radius = 18 * scale, inset = 9 * scale, stud = 9 * scale;
    const auto shadow = make<NativeShape>(width, height, radius, 0x000000);
    shadow->setFilter(make<ShadowFilter>(0x000000, 8 * scale, 90, 0.8, 26 * scale, 26 * scale, 1));
    // The shadow shape lies under the whole panel and is only for show, so it must not catch the
    // pointer.
    shadow->setTouchable(false);
    addShape(*this, shadow, 0, 0);

    const auto body = make<NativeShape>(width, height, radius);
    body->setFill(kLacquerLight, kLacquerDark);
    body->setOutline(3.5 * scale);
    body->setOutlineShade(kBrassLight, kBrassDark);
    addShape(*this, body, 0, 0);

    const auto line = make<NativeShape>(width - 2 * inset, height - 2 * inset, radius - inset / 2, 0, 0);
    // Below a scale of about 0.77 the line would get thinner than one unit, so it is held there.
    line->setOutline(std::max(1.0, 1.3 * scale), 0, 0.5);
    line->setOutlineShade(kBrassLight, kBrassDark);
    addShape(*this, line, inset, inset);

    // The far positions subtract the stud's own size, so that all four corners match. At scale 1
    // and a width of 520, near is 15 and farX 496; that stud ends at 505, again 15 from the edge.
    const double near = inset + 6 * scale, farX = width - near - stud, farY = height - near - stud;
    for (const double x : { near, farX })
        for (const double y : { near, farY })
            addShape(*this, brassShape(stud, stud, stud / 2), x, y);
}

LacquerButton::LacquerButton(
    std::string_view label, Kind kind, double width, double height, double scale, Callback<void()> pressed)
    : m_label(label)
    , m_pressed(std::move(pressed))
{
    const auto body = make<NativeShape>(width, height, 12 * scale);
    kind == Kind::Main ? body->setFill(0xD8482F, 0x8C1B14) : body->setFill(0x3E7480, 0x1E4048);
    body->setOutline(2.5 * scale);
    body->setOutlineShade(kBrassLight, kBrassDark);
    addChild(body);
    // Narrower by twice its offset, which leaves 6 units free on each side: 174 of 186 at scale 1.
    const auto gleam = make<NativeShape>(width - 12 * scale, height * 0.4, 8 * scale, 0xFFFFFF, 0.12);
    addShape(*this, gleam, 6 * scale, 5 * scale);

    const double size = std::floor(26 * scale);
    const auto text = make<NativeText>(width, height, label, kAppFont, size, 0xFFFFFF);
    text->setHAlign(HAlign::Center);
    text->setVAlign(VAlign::Center);
    text->setBold(true);
    text->setGlow({ .color = 0x2A0A06, .blurX = 4 * scale, .blurY = 4 * scale, .strength = 4 });
    addChild(text);

    // The button itself has to receive the pointer events handled below, not the shapes and the
    // text that cover it.
    setChildrenTakeInput(false);
    showsHandCursor = true;
    on(PointerEvent::kPress, this, &LacquerButton::showPressed);
    // Leaving counts like releasing; otherwise a button pressed and then left would stay dark.
    on(PointerEvent::kLeave, this, &LacquerButton::showFree);
    on(PointerEvent::kRelease, this, &LacquerButton::showFree);
    on(PointerEvent::kClick, this, &LacquerButton::click);
}

void LacquerButton::showPressed(Event&) { setBlend("normal|0.7,0.7,0.7"); }

void LacquerButton::showFree(Event&) { setBlend("auto"); }

void LacquerButton::click(Event&) { m_pressed(); }

// The field starts with no height and grows with its text through TextFit::Down, so callers can
// lay out by height() afterwards. The size is rounded down; the leading is a fifth of the size
// given, so 25 gets 5.
Ref<NativeText> makeLacquerText(std::string_view text, double width, double size, bool isTitle)
{
    const auto field = make<NativeText>(
        width, 0, text, kAppFont, std::floor(size), isTitle ? kTitleColor : kTextColor, TextFit::Down);
    field->setHAlign(HAlign::Center);
    field->setBold(isTitle);
    field->setLeading(isTitle ? 0 : std::floor(size * 0.2));
    field->setTouchable(false);
    return field;
}

// Narrows a text of several lines as far as its line count allows, so that the last line isn't
// left much shorter than the others. The width changes, so the caller has to place the text after
// this, as Alert::build() does.
void balanceLines(NativeText& text)
{
    const double width = text.width(), step = text.size() / 2;
    const int lines = text.lineCount();
    double narrowed = width;
    // Goes down by half a letter size, to about half the width at most. With size 20 and width
    // 444, if 364 still gives two lines and 354 gives three, the loop ends at 354 and the step
    // back below restores 364.
    while (lines > 1 && narrowed > width / 2 && text.lineCount() == lines)
        text.setWidth(narrowed -= step);
    if (text.lineCount() != lines)
        text.setWidth(narrowed + step);
}

void addLacquerRule(Container& panel, double middle, double y, double scale)
{
    // At scale 1 and middle 260 the lines run from 96 to 246 and from 274 to 424, with the stone
    // in the gap of 28 between them.
    const double length = 150 * scale, gap = 14 * scale, stone = 9 * scale;
    for (const double x : { middle - gap - length, middle + gap }) {
        const auto line = make<NativeShape>(length, std::max(1.0, 1.5 * scale), 0, kRuleColor, 0.7);
        addShape(panel, line, x, std::round(y));
    }
    const auto gem = make<NativeShape>(stone, stone, 0, kBrassLight);
    // With the pivot at its centre the stone turns in place, and its position below means the
    // centre, not a corner. An eighth of a turn sets the square on its tip.
    gem->setPivot(stone / 2, stone / 2);
    gem->setRotation(0.785398);
    addShape(panel, gem, middle, std::round(y));
}
