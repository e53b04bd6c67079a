/*
 * Draws a button from a skin, with an optional label, light and touch area, and turns touches into
 * a "triggered" event. build() makes skin and label and init() adds them to the button; clear()
 * drops them, and setSkin with a text goes through all three again. m_normal is the skin at rest
 * and gives the button its size, m_over is the pressed one, made when first needed, and m_look
 * remembers what m_normal wears while enabled. this_OnTouch follows the press in m_isDown and
 * calls trigger() if the finger lifts without the press being lost.
 */
#include "game/view/control/C_Button.h"

#include "game/manager/EffectManager.h"
#include "game/manager/SoundManager.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_HtmlText.h"
#include "game/view/control/Tap.h"
#include "platform/app/Clock.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"
#include "platform/display/Slices.h"
#include "platform/display/Stage.h"
#include "platform/ui/ScrollContainer.h"

namespace {

// How a skin stretches. A row in three parts gives their first and middle size as x and y.
enum class Cut { InThree, InNine };
struct Skin {
    std::string_view source;
    Cut cut;
    Rect rect;
};

// A source that isn't listed here becomes a plain image in makeSkin.
constexpr Skin kSkins[] {
    { C_Button::SMALL2, Cut::InNine, { 20, 18, 50, 10 } },
    { C_Button::SMALL, Cut::InNine, { 35, 20, 20, 20 } },
    { C_Button::SMALL1, Cut::InNine, { 35, 20, 20, 20 } },
    { C_Button::NORMAL1, Cut::InNine, { 35, 20, 20, 20 } },
    { C_Button::NORMAL2, Cut::InNine, { 35, 20, 20, 20 } },
    { C_Button::HELL_CLEAN, Cut::InNine, { 30, 30, 60, 30 } },
    { C_Button::NORMAL, Cut::InThree, { 40, 30 } },
    { C_Button::NORMAL3, Cut::InThree, { 40, 30 } },
    { C_Button::NORMAL4, Cut::InThree, { 30, 30 } },
    { "ui_bg_normal0_0001", Cut::InThree, { 30, 30 } },
    { "ui_bg_normal0_0003", Cut::InThree, { 30, 30 } },
};

constexpr Rect kNewSkinCentre { 30, 20, 20, 20 };

// Buttons that show another texture while they are pressed; all others are their own.
struct PressedSkin {
    std::string_view source;
    Skin pressed;
};
// Each pressed skin must be cut the same way as its source is in kSkins, because setEnabled puts
// the pressed look on the normal node. With different cuts std::get in setLook would throw
// std::bad_variant_access.
constexpr PressedSkin kPressedSkins[] {
    { C_Button::NORMAL, { C_Button::NORMAL3, Cut::InThree, { 40, 30 } } },
    { C_Button::NORMAL1, { "ui_bg_normal0_0001", Cut::InNine, { 30, 20, 20, 20 } } },
    { C_Button::NORMAL2, { "ui_bg_normal0_0003", Cut::InNine, { 30, 20, 20, 20 } } },
};

constexpr std::string_view kBright = "normal|2,2,2";
constexpr int kLabelSize = 20;
constexpr uint32_t kGoldEdge = 0x5D2800; // Around white letters on the golden skin.
constexpr double kGuardMs = 500;
constexpr uint32_t kAreaColor = 0x00FF00; // Never seen.

// The light around the button
constexpr double kGlowWidthFactor = 1.7, kGlowMoreWidth = 70, kGlowMoreHeight = 60;

Ref<Node> cutSkin(const Skin& skin)
{
    const String source(skin.source);
    if (skin.cut == Cut::InThree)
        return Tools::getThreeSliceImage(source, skin.rect.x, skin.rect.y);
    return Tools::getNineSliceImage(source, skin.rect);
}

}

C_Button::C_Button(const String& text, const String& source, bool overShow)
    : m_text(text)
    , m_source(source)
    , m_overShow(overShow)
{
    build();
}

C_Button::~C_Button() = default;

// Skins

Ref<Node> C_Button::makeSkin(const String& source)
{
    const auto found = std::find_if(
        std::begin(kSkins), std::end(kSkins), [&](const Skin& skin) { return skin.source == source; });
    const Ref<Node> node = found != std::end(kSkins) ? cutSkin(*found) : Ref<Node>(Tools::getImage(source));
    node->setTouchable(true);
    return node;
}

// The kind of node decides which alternative the variant holds, so a look fits only a node of the
// same kind. Whatever isn't a slice is taken for an Image without a check.
C_Button::Look C_Button::lookOf(const Node& skin)
{
    if (const auto three = dynamic_cast<const ThreeSlice*>(&skin))
        return three->textures();
    if (const auto nine = dynamic_cast<const NineSlice*>(&skin))
        return nine->textures();
    return static_cast<const Image&>(skin).texture();
}

void C_Button::setLook(Node& skin, const Look& look)
{
    if (const auto three = dynamic_cast<ThreeSlice*>(&skin))
        three->setTextures(std::get<Ref<ThreeSliceTextures>>(look));
    else if (const auto nine = dynamic_cast<NineSlice*>(&skin))
        nine->setTextures(std::get<Ref<NineSliceTextures>>(look));
    else
        static_cast<Image&>(skin).setTexture(std::get<Ref<Texture>>(look));
}

// Made once and then kept until clear(). For a source without a pressed skin m_over is m_normal
// itself, which setHover relies on to tell the two cases apart. A separate node starts hidden, at
// the current size, and joins the button only in setHover.
Node& C_Button::pressedSkin()
{
    if (m_over)
        return *m_over;
    const auto found = std::find_if(std::begin(kPressedSkins), std::end(kPressedSkins),
        [this](const PressedSkin& skin) { return skin.source == m_source; });
    if (found == std::end(kPressedSkins)) {
        m_over = m_normal;
        return *m_over;
    }
    m_over = cutSkin(found->pressed);
    m_over->setWidth(m_normal->width());
    m_over->setHeight(m_normal->height());
    m_over->setVisible(false);
    return *m_over;
}

void C_Button::setSkin(Ref<Texture> texture)
{
    if (const auto image = dynamic_cast<Image*>(m_normal.get()))
        image->setTexture(std::move(texture));
}

void C_Button::skinNineSlice(const String& name) { skinNineSliceRect(name, kNewSkinCentre); }

void C_Button::skinNineSliceRect(const String& name, const Rect& rect)
{
    if (!dynamic_cast<NineSlice*>(m_normal.get()))
        return;
    // m_look has to change too, since setEnabled(true) puts back whatever it holds.
    m_look = make<NineSliceTextures>(Tools::getTexture(name), rect);
    setLook(*m_normal, m_look);
}

void C_Button::setSkin(const String& text, const String& source, bool overShow)
{
    // The old nodes go before the new source is built. A width or height set earlier goes with
    // them, so the button returns to the size of its new skin.
    clear();
    m_text = text;
    m_source = source;
    m_overShow = overShow;
    build();
    init();
}

// Building

void C_Button::build()
{
    // The skin comes first: makeLabel takes the label's size from width() and height(), which ask
    // m_normal.
    m_normal = makeSkin(m_source);
    m_look = lookOf(*m_normal);
    if (!m_text.empty())
        makeLabel();
}

void C_Button::makeLabel()
{
    m_textField = make<C_HtmlText>(m_text, width(), height(), kLabelSize, 0xFFFFFF, "center", "center");
    if (m_source == NORMAL3)
        m_textField->filterColor(kGoldEdge);
}

void C_Button::init()
{
    addChildAt(m_normal, 0);
    if (m_textField)
        addChild(m_textField);
    resize();
    on(TouchEvent::kType, this, &C_Button::this_OnTouch);
}

// Afterwards width() and height() give 0 and the size setters do nothing, until build() makes a
// new skin.
void C_Button::clear()
{
    Component::clear();
    m_isDown = false;
    m_normal = m_over = m_light = nullptr;
    m_textField = nullptr;
    m_quad = nullptr;
}

// The label

String C_Button::text() const { return m_textField ? m_textField->text() : String(); }

void C_Button::setText(const String& text)
{
    m_text = text;
    if (m_textField) {
        m_textField->setText(text);
    } else if (!text.empty() && m_normal) {
        // A button made without a text gets its label here. Before init() the skin has no parent
        // yet, and init() adds the label itself; later it goes directly above the skin.
        makeLabel();
        if (m_normal->parent())
            addChildAt(m_textField, childIndex(*m_normal) + 1);
    }
    resize();
}

void C_Button::setFontColor(uint32_t rgb)
{
    if (!m_textField)
        return;
    m_textField->setFontColor(rgb);
    if (m_source == NORMAL3)
        m_textField->filterClear(); // A dark label stands out by itself.
}

void C_Button::setFontSize(int size)
{
    if (m_textField)
        m_textField->setFontSize(size);
    resize();
}

void C_Button::setFontBold(bool isBold)
{
    if (m_textField)
        m_textField->setFontBold(isBold);
}

void C_Button::setHAlign(const String& align)
{
    if (m_textField)
        m_textField->setHAlign(align);
}

void C_Button::setVAlign(const String& align)
{
    if (m_textField)
        m_textField->setVAlign(align);
}

void C_Button::textOffset(double x, double y)
{
    // Cuts to whole units towards zero: 3.7 becomes 3 and -3.7 becomes -3.
    if (m_textField)
        m_textField->setPosition(std::trunc(x), std::trunc(y));
}

// Puts the label back at the corner. setText, setFontSize and each change of size end here, so a
// textOffset has to be set after them.
void C_Button::resize() { textOffset(0, 0); }

// Size

double C_Button::width() const { return m_normal ? m_normal->width() : 0; }
double C_Button::height() const { return m_normal ? m_normal->height() : 0; }

void C_Button::setWidth(double width)
{
    if (!m_normal)
        return;
    m_normal->setWidth(width);
    if (m_over)
        m_over->setWidth(width);
    if (m_textField)
        m_textField->setWidth(width);
    sizeChanged();
}

void C_Button::setHeight(double height)
{
    if (!m_normal)
        return;
    m_normal->setHeight(height);
    if (m_over)
        m_over->setHeight(height);
    if (m_textField)
        m_textField->setHeight(height);
    sizeChanged();
}

void C_Button::sizeChanged()
{
    // From here on the light is 70 wider than the button, whatever factor and gap showGlow began
    // with: a button 100 wide has a light of 170.
    if (m_light) {
        m_light->setWidth(width() + kGlowMoreWidth);
        m_light->setHeight(height() + kGlowMoreHeight);
        m_light->setPosition(width() / 2, height() / 2);
    }
    resize();
}

// Looks

void C_Button::setHover(bool isPressed)
{
    // A release without an earlier pressed skin has nothing to undo, and none is made for it.
    if (!m_overShow || !m_normal || (!isPressed && !m_over))
        return;
    Node& over = pressedSkin();
    addChildAt(&over, 0);
    // If m_over is m_normal, the same node was brightened and needs its blend back. A separate
    // pressed skin may keep its blend, as it is hidden below. NORMAL swaps its texture without
    // brightening.
    if (!isPressed)
        m_normal->setBlend("auto");
    else if (m_source != NORMAL)
        over.setBlend(kBright);
    if (m_over != m_normal) {
        over.setVisible(isPressed);
        m_normal->setVisible(!isPressed);
    }
}

// A disabled button turns grey, or with isUseOver wears its pressed look instead. Whether it can
// be touched depends on isTouch alone: this_OnTouch doesn't ask m_isEnabled, so a grey button that
// takes touches still triggers.
void C_Button::setEnabled(bool value, bool isUseOver, bool isTouch)
{
    m_isEnabled = value;
    Tools::setGrayColorMatrixFilter(*this, !value && !isUseOver);
    setTouchable(isTouch);
    if (!m_normal)
        return;
    if (value)
        setLook(*m_normal, m_look);
    else if (isUseOver && m_overShow)
        setLook(*m_normal, lookOf(pressedSkin()));
}

void C_Button::showGlow(const String& value, double gap)
{
    // One light at a time: a second call changes nothing until clearGlow().
    if (m_light || !m_normal)
        return;
    m_light = EffectManager::instance().addEffectOne(
        Value::record({ { "id", value }, { "rid", "ui" }, { "par", this }, { "x", 200 } }));
    if (!m_light)
        return;
    // A button of 100 by 50 with a gap of 20 gets a light of 100 * 1.7 - 20 = 150 by 50 + 60 =
    // 110.
    m_light->setWidth(width() * kGlowWidthFactor - gap);
    m_light->setHeight(height() + kGlowMoreHeight);
    m_light->setPosition(width() / 2, height() / 2);
    if (m_textField && m_textField->parent() == this)
        addChild(m_textField); // The light stays behind the label.
}

void C_Button::clearGlow() { Tools::clearDisplayObject(std::exchange(m_light, nullptr)); }

// Touches

void C_Button::addClickRect(double w, double h)
{
    // A new area replaces the old one instead of adding to it.
    clearClickRect();
    m_quad = Tools::getQuad(
        static_cast<int>(w), static_cast<int>(h), kAreaColor, width() / 2, height() / 2, 0, true);
    m_quad->setTouchable(true); // Its touches bubble up to the button.
    addChild(m_quad);
}

void C_Button::clearClickRect()
{
    if (const Ref<Quad> quad = std::exchange(m_quad, nullptr))
        quad->removeFromParent(Disposal::Dispose);
}

void C_Button::rest(double ms)
{
    // The later end wins, so a short rest can't cut a longer one: with 1500 already set, rest(200)
    // at 1000 leaves 1500.
    m_restsUntilMs = std::max(m_restsUntilMs, Clock::sinceStart() + ms);
    if (std::exchange(m_isDown, false)) // It won't hear the finger lift.
        setHover(false);
}

void C_Button::this_OnTouch(Event& event)
{
    const Ref<Touch> touch = static_cast<TouchEvent&>(event).touch(*this);
    if (!touch || Clock::sinceStart() < m_restsUntilMs)
        return;
    if (touch->phase == TouchPhase::Began) {
        m_isDown = true;
        m_pressedAt = touch->global;
        setHover(true);
        return;
    }
    // Without a press that began here the finger came from elsewhere, or the press was already
    // lost; neither may trigger.
    if (!m_isDown || (touch->phase != TouchPhase::Moved && touch->phase != TouchPhase::Ended))
        return;
    const bool hasEnded = touch->phase == TouchPhase::Ended;
    // A list moves its buttons along with the finger.
    const bool isScrolled
        = ScrollContainer::isScrollingAround(*this) && !isWithinTap(touch->global, m_pressedAt);
    // Leaving the button is checked while the finger moves, not when it lifts. A lost press stays
    // lost, even if the finger comes back, since m_isDown is cleared below.
    const bool isLost
        = touch->isBrokenOff || isScrolled || (!hasEnded && !bounds(stage()).contains(touch->global));
    if (!hasEnded && !isLost)
        return;
    // The press is over before trigger() runs, so listeners find the button in its normal look and
    // rest() has nothing left to release.
    m_isDown = false;
    setHover(false);
    if (!isLost)
        trigger(touch->global);
}

void C_Button::trigger(Point global)
{
    // The rest starts before the listeners run, so a second tap within 500 ms is ignored, counted
    // from the lift and not from the end of their work.
    rest(kGuardMs);
    raise("triggered", Value::record({ { "x", global.x }, { "y", global.y } }));
    SoundManager::instance().playSound("btn1");
}
