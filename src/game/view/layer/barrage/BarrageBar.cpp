/*
 * Builds the comment bar and reports what the player does in it to the layer. The layer answers
 * through showColor() and showSwitch(), so the bar keeps no choice of its own, only whether the
 * knob is being dragged. The text field is apart from the rest: it stands on the native layer, is
 * added when the bar has arrived and must be removed before the bar moves or goes.
 */
#include "game/view/layer/barrage/BarrageBar.h"

#include "game/base/Shorthand.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/control/TalkField.h"
#include "game/view/layer/barrage/BarrageLayer.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/display/Touch.h"

namespace {

constexpr int kHintText = 21663, kSendText = 21664, kOnText = 21665, kOffText = 21666, kSwitchCaption = 21667,
              kColorCaption = 21668;
constexpr int kColors = 4;

// The parts leave room for the button at the edge of the screen.
constexpr double kPartsLeftX = 72, kPartsRightX = 7;
constexpr Rect kField { 0, 14, 440, 60 }, kFieldGrid { 30, 30, 100, 80 };
constexpr Rect kInput { 10, 29, 310, 40 };
constexpr Rect kSend { 332, 22, 96, 44 };
constexpr Rect kSwitchCaptionBox { 10, 86, 104, 46 }, kTrack { 114, 86, 110, 46 };
constexpr Rect kColorCaptionBox { 232, 86, 104, 46 }, kColorBox { 336, 86, 96, 46 };
constexpr Point kKnobOn { 123, 88 };
// The list has one entry per step, and the inset makes its plate narrower than the entries.
constexpr double kColorStep = 50, kColorListInset = 18;
constexpr int kSwitchSize = 22;
constexpr uint32_t kDimmed = 0x4A4A4A;

String colorSkin(int index) { return numbered(Config::UI_BG_BARRAGE_COLOR_, index); }

}

BarrageBar::BarrageBar(BarrageLayer& layer, Side side)
    : m_layer(layer)
    , m_side(side)
{
}

BarrageBar::~BarrageBar() = default;

void BarrageBar::init()
{
    const auto back = Tools::getImage(Config::UI_BG_BARRAGE);
    back->setTouchable(true);
    addChild(back);
    if (m_side == Side::Right) {
        // Mirroring turns the picture about its left edge, so it is first moved right by its width
        // to cover the same area. The parts are in a group of their own and stay unmirrored.
        back->setX(back->width());
        back->setScaleX(-1);
    }
    m_parts = Place::group(*this, { m_side == Side::Left ? kPartsLeftX : kPartsRightX, 0 });
    const auto field = Tools::getNineSliceImage("ui_bg_0002", kFieldGrid, kField.x, kField.y);
    field->setWidth(kField.width);
    field->setHeight(kField.height);
    m_parts->addChild(field);
    Place::button(*m_parts, msg(kSendText), Config::UI_BG_BARRAGE_SEND, kSend,
        { &m_layer, &BarrageLayer::sendClickHandler })
        ->name
        = "send_comment";
    for (const auto& [text, box] :
        { std::pair(kSwitchCaption, kSwitchCaptionBox), std::pair(kColorCaption, kColorCaptionBox) })
        Place::label(*m_parts, msg(text), box, { .isBold = true })->shadowFilter(0);
    addSwitch();
    // After the send button and the switch, because the open list reaches up over the send button
    // and has to lie on top of it.
    addColors();
}

void BarrageBar::clear()
{
    // The field is no child of the bar, so clearing the bar's children would not reach it.
    removeInput();
    Component::clear();
}

// The field

void BarrageBar::addInput()
{
    // Worked out once, in the stage's units. The field does not follow the bar afterwards.
    const Point corner = m_parts->toGlobal({ kInput.x, kInput.y });
    m_input = make<TalkField>(Rect { corner.x, corner.y, kInput.width, kInput.height },
        gameModel().cfg_barrage["barrage_max_word"].toInt(), msg(kHintText));
    m_input->field().on(TextInput::kFocusIn, { this, [this](Event&) { showColorList(false); } });
}

void BarrageBar::removeInput() { m_input = nullptr; }

String BarrageBar::typedText() const
{
    // There is no field while the bar slides in or out, which counts as nothing typed.
    return !m_input || m_input->isBlank() || m_input->showsHint() ? String() : m_input->field().text();
}

// The colour

void BarrageBar::addColors()
{
    // The skin after the last colour, index 4, serves as the empty box; the button of the chosen
    // colour is put on it by showColor().
    Place::stretched(*m_parts, colorSkin(kColors), kColorBox);
    m_colorList = Place::group(*m_parts);
    // The list stands on top of the box: four steps of 50 above 86 start at -114, and the last
    // entry, at 36, ends at 82. The plate runs from -123 to 86 and so meets the box.
    const double top = kColorBox.y - kColors * kColorStep;
    Place::plate(*m_colorList, "ui_bg_0004",
        { kColorBox.x + kColorListInset / 2, top - kColorListInset / 2, kColorBox.width - kColorListInset,
            kColors * kColorStep + kColorListInset / 2 })
        ->setTouchable(true);
    for (int index = 0; index < kColors; ++index) {
        const Rect box { kColorBox.x, top + index * kColorStep, kColorBox.width, kColorBox.height };
        Place::button(*m_colorList, "", colorSkin(index), box,
            { this, [this, index] { m_layer.setSelectColor(index); } })
            ->name
            = "color_" + numberToText(index);
    }
    showColorList(false);
}

void BarrageBar::showColor(int index)
{
    // The button is replaced as a whole, since its skin is given when it is made. The entries of
    // the list are other buttons, so the one just pressed is not disposed of here.
    if (m_color)
        m_color->removeFromParent(Disposal::Dispose);
    m_color = Place::button(*m_parts, "", colorSkin(index), kColorBox,
        { this, [this] { showColorList(!m_colorList->visible()); } });
    m_color->name = "color";
    showColorList(false);
}

void BarrageBar::showColorList(bool isShown) { m_colorList->setVisible(isShown); }

// The switch

void BarrageBar::addSwitch()
{
    Place::stretched(*m_parts, colorSkin(kColors), kTrack);
    // Added before the knob, which lies above it and handles its own touches.
    Place::tapArea(*m_parts, kTrack, { this, [this] { m_layer.setIconIsOpen(!m_layer.iconIsOpen()); } });
    m_knob = Tools::getButton("", Config::UI_BG_BARRAGE_ONOFF);
    m_parts->addChild(m_knob);
    m_knob->name = "knob";
    m_knob->on(TouchEvent::kType, this, &BarrageBar::knobTouched);
    const Point place = knobPlace(m_layer.iconIsOpen());
    m_knob->setPosition(place.x, place.y);

    // Both labels hold the same words with the two colours swapped, so a switch only shows one and
    // hides the other.
    const auto label = [this](const ColorSet& colors) {
        const String words
            = Tools::formatColor(msg(kOnText) + "    (" + msg(kOffText) + ")", colors, kSwitchSize);
        const auto text = Place::label(*m_parts, words, kTrack,
            { .size = kSwitchSize, .align = "center", .isMarkup = true, .isBold = true });
        text->shadowFilter(0, 5);
        return text;
    };
    m_onLabel = label({ Config::COLOR_WHITE, kDimmed });
    m_offLabel = label({ kDimmed, Config::COLOR_WHITE });
    showSwitch(m_layer.iconIsOpen());
}

Node& BarrageBar::knob() const { return *m_knob; }

// On is the left end, x 123; off is the right end, x 173.
Point BarrageBar::knobPlace(bool isOn) const { return { kKnobOn.x + (isOn ? 0 : kKnobWay), kKnobOn.y }; }

void BarrageBar::showSwitch(bool isOn)
{
    m_onLabel->setVisible(isOn);
    m_offLabel->setVisible(!isOn);
}

void BarrageBar::knobTouched(Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*m_knob);
    if (!touch)
        return;
    // A Moved phase without a change of place is no drag, so that touch still ends as a tap.
    if (touch->phase == TouchPhase::Moved && touch->global != touch->previousGlobal) {
        m_isKnobDragged = true;
        m_knob->setX(std::clamp(
            m_knob->x() + touch->global.x - touch->previousGlobal.x, kKnobOn.x, kKnobOn.x + kKnobWay));
    } else if (touch->phase == TouchPhase::Ended) {
        // The flag is taken first, so that it is reset even for a touch that was broken off. After
        // a drag the nearer end wins: at 140 the knob is 17 from the left, within 25, and switches
        // on; at 150 it is 27 away and switches off. A plain tap flips the switch.
        const bool snaps = std::exchange(m_isKnobDragged, false) || touch->isBrokenOff;
        m_layer.setIconIsOpen(snaps ? m_knob->x() - kKnobOn.x <= kKnobWay / 2 : !m_layer.iconIsOpen());
    }
}
