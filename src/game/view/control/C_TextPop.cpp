/*
 * Builds a speech bubble from a stretched skin, an optional tail and a text, and lets it grow
 * inside a clip rectangle. The skin exists from init to clear, and show and setText do nothing
 * without it. A show sizes the skin by the line breaks of the text, opens clip and alpha together,
 * waits, closes them and ends in reset, which calls the callback. Clip and bubble carry separate
 * tweens, so a new show or a reset has to stop both.
 */
#include "game/view/control/C_TextPop.h"

#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_HtmlText.h"
#include "platform/display/Image.h"
#include "platform/display/Slices.h"

namespace {

constexpr double kHiddenAlpha = 0.2;
constexpr double kOpenSeconds = 0.3, kCloseSeconds = 0.5;
constexpr double kQuarterTurn = 3.14159265358979323846 / 2;

// The chat skin and its tail
constexpr Rect kChatCentre { 33, 35, 140, 15 };
constexpr double kBesideTail = 18, kTailY = 25, kTailOverlap = 15, kTopTailX = 55;
constexpr double kChatHeight = 50, kLineHeight = 35, kAround = 30;

constexpr Rect kGuideCentre { 52, 31, 50, 97 };
constexpr double kGuideHeight = 120, kGuideTextX = 25, kGuideTextLower = 15;

// The text in the skin
constexpr double kLeastHeight = 70;
constexpr double kTextX = 40, kTextXRight = 20, kTextY = 17, kSingleTextY = 25, kTextMargins = 30;
constexpr double kPlainLineHeight = 25;

int breaksIn(const String& text) { return Tools::searchString(text, { "\n" }); }

}

C_TextPop::C_TextPop(double w, std::string_view direction, std::string_view type)
    : m_baseWidth(w)
    , m_direction(direction)
    , m_isGuide(type == TEXTPOP_2)
    , m_clip(make<ClipRect>(0, 0, 0, 0))
{
    setTouchable(false);
    setAlpha(kHiddenAlpha);
}

void C_TextPop::init()
{
    if (m_isGuide)
        initGuide();
    else
        initChat();
    setAlpha(kHiddenAlpha);
    setClip(m_clip);
}

void C_TextPop::initChat()
{
    m_skin = Tools::getNineSliceImage(Config::UI_BG_CHAT, kChatCentre);
    m_skin->setWidth(m_baseWidth);
    m_tail = Tools::getImage(Config::UI_BG_CHATBAR);
    if (m_direction == TEXTPOP_RIGHT) {
        // Flipped, the tail reaches left from its x. With a width of 200 and a tail of 30 it is
        // put at 215 and covers 185 to 215, so it overlaps the skin by 15.
        m_tail->setPosition(m_baseWidth + m_tail->width() - kTailOverlap, kTailY);
        m_tail->setScaleX(-1);
        m_skin->setScaleX(-1);
        m_skin->setX(m_baseWidth);
    } else {
        m_skin->setX(kBesideTail);
        m_tail->setPosition(0, kTailY);
        if (m_direction == TEXTPOP_TOP) {
            m_tail->setX(kTopTailX);
            m_tail->setRotation(-kQuarterTurn);
        }
    }
    addChild(m_skin);
    addChild(m_tail);
}

void C_TextPop::initGuide()
{
    m_skin = Tools::getNineSliceImage(Config::UI_BG_GUIDE_POP, kGuideCentre);
    m_skin->setWidth(m_baseWidth);
    if (m_direction == TEXTPOP_LEFT) {
        m_skin->setScaleX(-1);
        m_skin->setX(m_baseWidth);
    }
    addChild(m_skin);
}

void C_TextPop::clear()
{
    removeTweens();
    m_isPlaying = false;
    m_fun = {};
    Component::clear();
    m_skin = nullptr;
    m_tail = nullptr;
    m_text = nullptr;
}

void C_TextPop::show(const String& text, int time, Callback<void()> fun)
{
    removeTweens();
    setAlpha(kHiddenAlpha);
    if (!m_skin)
        return;
    m_fun = std::move(fun);
    m_isPlaying = true;
    m_holdSeconds = time;

    const int breaks = breaksIn(text);
    m_skin->setHeight(m_isGuide ? kGuideHeight : kChatHeight + kLineHeight * breaks);
    placeText(text, kLineHeight * (breaks + 1));
    // Worked out after placeText, which may have raised the skin. The clip needs room for the tail
    // beside or below the skin, or it would cut the tail off.
    const double around = m_tail ? m_tail->unscaledWidth() + kAround : 0;
    m_width = m_skin->width() + around;
    m_height = m_skin->height() + around;

    m_clip->width = m_clip->height = 0;
    // Without a clip the whole bubble is seen at once. No close is scheduled, so isPlaying stays
    // true and the callback stays waiting.
    if (time == 0) {
        setAlpha(1);
        setClip(nullptr);
        return;
    }
    setClip(m_clip);
    Tween::to(*this, kOpenSeconds, { { "alpha", 1 } });
    Tween::to(*m_clip, kOpenSeconds, { { "width", m_width }, { "height", m_height } });
    // With a time of 5, closing starts after 5.3 seconds and reset follows 0.5 seconds later.
    delayedCall(kOpenSeconds + m_holdSeconds, { this, &C_TextPop::close }, { .owner = this });
}

void C_TextPop::close()
{
    Tween::to(*m_clip, kCloseSeconds, { { "width", 0 }, { "height", 0 } });
    Tween::to(*this, kCloseSeconds, { { "alpha", 0 } }, { .onComplete = { this, &C_TextPop::reset } });
}

void C_TextPop::reset()
{
    removeTweens();
    setAlpha(kHiddenAlpha);
    m_clip->width = m_clip->height = 0;
    setClip(m_clip);
    m_isPlaying = false;
    // Emptied before the call, so a callback that starts the next show does not lose the callback
    // it passes there, and a second reset does not call this one again.
    std::exchange(m_fun, {})();
}

void C_TextPop::removeTweens()
{
    removeTweensOf(*m_clip);
    removeTweensOf(*this);
}

void C_TextPop::placeText(const String& markup, double boxHeight)
{
    Tools::clearDisplayObject(std::exchange(m_text, nullptr));
    m_text = make<C_HtmlText>(markup, m_baseWidth - kTextMargins, boxHeight);
    addChild(m_text);
    const bool isLow = m_skin->height() < kLeastHeight;
    // One line gives a chat skin of 50, which is raised to 70 with the text centred in it; one
    // break gives 85, and the text starts at 17.
    if (isLow)
        m_skin->setHeight(kLeastHeight);
    m_text->setPosition(kTextX, isLow ? (kLeastHeight - m_text->textBounds().height) / 2 : kTextY);
    if (m_isGuide) {
        m_text->setPosition(kGuideTextX, m_text->y() + kGuideTextLower);
        return;
    }
    if (m_direction == TEXTPOP_RIGHT)
        m_text->setX(kTextXRight);
    else if (m_direction == TEXTPOP_TOP)
        m_tail->setY(m_skin->y() + m_skin->height() + m_tail->height() - kTailOverlap);
}

void C_TextPop::setText(const String& markup)
{
    if (!m_skin)
        return;
    const int lines = breaksIn(markup) + 1;
    const double boxHeight = kPlainLineHeight * lines;
    Tools::clearDisplayObject(std::exchange(m_text, nullptr));
    m_text = make<C_HtmlText>(markup, m_baseWidth - kTextMargins, boxHeight);
    addChild(m_text);
    double y = lines > 1 ? kTextY : kSingleTextY;
    // placeText leaves no skin lower than 70, so this raises one that no show has sized yet. One
    // line then starts at (70 - 25) / 2 = 22.5.
    if (m_skin->height() < kLeastHeight) {
        m_skin->setHeight(kLeastHeight);
        y = (kLeastHeight - boxHeight) / 2;
    }
    m_text->setPosition(m_direction == TEXTPOP_RIGHT ? kTextXRight : kTextX, y);
}

void C_TextPop::setFontColor(uint32_t rgb)
{
    // Reaches the present text; the next show or setText builds a new one that has not been given
    // this colour.
    if (m_text)
        m_text->setFontColor(rgb);
}

void C_TextPop::setFontSize(int size)
{
    if (m_text)
        m_text->setFontSize(size);
}
