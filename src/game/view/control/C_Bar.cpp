/*
 * Animates a progress bar by changing the width of a clip over the fill, so progress doesn't
 * stretch the picture. queue() splits the value of update() into steps, either runs or instant
 * jumps between empty and full, and next() works them off: each tween calls next() again on
 * completion, until the queue is empty and finish() schedules the callback. An update during an
 * animation adds its steps behind those still waiting.
 */
#include "game/view/control/C_Bar.h"

#include "game/utils/Tools.h"
#include "game/view/control/C_HtmlText.h"
#include "platform/display/Image.h"
#include "platform/display/Slices.h"

namespace {

constexpr double kJustAboveEmpty = 0.001; // Where a lap down ends.
constexpr int kMostLaps = 1000;
constexpr double kLabelHeight = 30, kLabelY = 5;

// Each step takes this much less time for each step that is queued, until nothing is left. From then on ...
constexpr double kFaster = 0.1;
// The count includes the step about to start. On a new, empty bar with 0.5 s, update(2.3) queues
// five steps; 0.5 - 5 * 0.1 leaves nothing, so the first run takes 0.07 s.
double shortStep(int queued)
{
    return queued < 5 ? 0.015 : queued <= 20 ? 0.07 : queued <= 50 ? 0.05 : queued <= 100 ? 0.03 : 0.015;
}

}

C_Bar::C_Bar(const String& bg1, const String& bg2, std::optional<Rect> rect1, std::optional<Rect> rect2,
    double time, bool isCheckToEmpty)
    : m_backName(bg1)
    , m_fillName(bg2)
    , m_backRect(rect1)
    , m_fillRect(rect2)
    , m_isEmptiedWhenFull(isCheckToEmpty)
    , m_clip(make<ClipRect>(0, 0, 0, 0))
    , m_stepSeconds(time)
{
}

Ref<Node> C_Bar::makePart(const String& source, const std::optional<Rect>& rect)
{
    if (!rect)
        return Tools::getImage(source);
    const auto part = Tools::getThreeSliceImage(source, rect->x, rect->y);
    if (rect->width)
        part->setWidth(rect->width);
    return part;
}

void C_Bar::init()
{
    m_back = makePart(m_backName, m_backRect);
    m_fill = makePart(m_fillName, m_fillRect);
    m_fillHolder = make<Container>();
    m_fillHolder->addChild(m_fill);
    m_fullWidth = m_fill->width();
    m_clip->height = m_fill->height();
    m_fillHolder->setClip(m_clip);
    m_text = make<C_HtmlText>("", m_fullWidth, kLabelHeight, 25, 0x030205, "center");
    m_text->setY(kLabelY);
    addChild(m_back);
    addChild(m_fillHolder);
    addChild(m_text);
    // A value set before this point was multiplied by a full width of 0, so it has to be shown
    // again.
    show(m_lastValue);
}

void C_Bar::clear()
{
    removeTweensOf(*m_clip);
    removeTweensOf(*this);
    m_steps.clear();
    m_isAnimating = false;
    m_fun = {};
    Component::clear();
    m_back = m_fill = nullptr;
    m_fillHolder = nullptr;
    m_text = nullptr;
}

// Animation

void C_Bar::update(double percent, Callback<void()> fun, double delayTime)
{
    m_fun = std::move(fun);
    m_delaySeconds = delayTime;
    // NaN and infinity queue nothing, yet fun still comes. 5000.25 becomes 1000.25: fewer laps,
    // the same end.
    if (std::isfinite(percent))
        queue(std::abs(percent) > kMostLaps ? std::fmod(percent, 1) + std::copysign(kMostLaps, percent)
                                            : percent);
    if (!m_isAnimating)
        next();
}

void C_Bar::queue(double percent)
{
    const auto run = [this](double value) {
        m_steps.push_back({ value, false });
        m_lastValue = value;
    };
    const auto jump = [this](double value) { m_steps.push_back({ value, true }); };

    for (; percent >= 1; --percent) {
        if (m_lastValue == 1)
            jump(0);
        run(1);
        if (percent == 1) {
            if (m_isEmptiedWhenFull) {
                jump(0);
                m_lastValue = 0;
            }
            return;
        }
    }
    for (; percent <= -1; ++percent) {
        run(kJustAboveEmpty);
        jump(1);
        m_lastValue = 1;
    }
    if (percent < 0) {
        // A target above the last value can be reached downwards only by passing empty and coming
        // in again from full.
        if (std::abs(m_lastValue) < -percent) {
            run(kJustAboveEmpty);
            jump(1);
        }
        run(-percent);
        return;
    }
    // A positive target below the last value counts as a new lap: from 0.8 to 0.3 the bar fills,
    // jumps to empty and runs to 0.3. A target of 0 is run to directly.
    if (percent > 0 && m_lastValue == 1) {
        jump(0);
    } else if (percent > 0 && m_lastValue != 0 && m_lastValue > percent) {
        run(1);
        jump(0);
    }
    run(percent);
}

void C_Bar::next()
{
    m_isAnimating = false;
    while (!m_steps.empty()) {
        m_stepSeconds -= kFaster * static_cast<double>(m_steps.size());
        // Repeated subtraction may leave a tiny remainder instead of 0, which this bound catches.
        if (m_stepSeconds < 1e-9)
            m_stepSeconds = shortStep(static_cast<int>(m_steps.size()));
        const Step step = m_steps.front();
        m_steps.pop_front();
        if (step.isInstant) {
            show(step.value); // The last value already tells where the whole way ends.
            continue;
        }
        m_isAnimating = true;
        m_tween = Tween::to(*m_clip, m_stepSeconds, { { "width", step.value * m_fullWidth } },
            { .onComplete = { this, &C_Bar::next } }, &Tools::getScheduler());
        return;
    }
    if (!m_waitingSkin.empty())
        applySkin(std::exchange(m_waitingSkin, {}));
    finish();
}

void C_Bar::finish()
{
    if (m_fun)
        delayedCall(m_delaySeconds, m_fun, { .owner = this });
}

// With isCheck, an animation under way is cut short and its callback still follows after the
// delay; a bar at rest calls nothing.
void C_Bar::percent(double value, bool isCheck)
{
    m_lastValue = value;
    show(value);
    const bool wasAnimating = std::exchange(m_isAnimating, false);
    if (!isCheck || (!wasAnimating && m_steps.empty()))
        return;
    if (m_tween)
        m_tween->cancel();
    m_steps.clear();
    finish();
}

void C_Bar::show(double value) { m_clip->width = value * m_fullWidth; }

double C_Bar::shownPercent() const { return m_fullWidth ? m_clip->width / m_fullWidth : 0; }

// Looks

void C_Bar::setSkin(const String& source)
{
    if (m_isAnimating) {
        m_waitingSkin = source;
        return;
    }
    m_waitingSkin.clear();
    applySkin(source);
}

void C_Bar::applySkin(const String& source)
{
    // The name is kept so that a later init() builds the same fill. The new texture goes into the
    // existing node, cut as before or at its old size, so m_fullWidth stays valid.
    m_fillName = source;
    if (const auto slices = dynamic_cast<ThreeSlice*>(m_fill.get()))
        slices->setTextures(Tools::getThreeSliceImage(source, m_fillRect->x, m_fillRect->y)->textures());
    else if (m_fill)
        static_cast<Image&>(*m_fill).setTexture(Tools::getTexture(source), ImageSize::Kept);
}

void C_Bar::setText(const String& markup)
{
    if (m_text)
        m_text->setText(markup);
}

void C_Bar::offset(double x, double y)
{
    if (m_fillHolder)
        m_fillHolder->setPosition(x, y);
}

void C_Bar::offsetText(double x, double y)
{
    if (m_text)
        m_text->setPosition(x, y);
}

void C_Bar::setBarScale(double scale)
{
    if (!m_back)
        return;
    m_back->setScale(scale);
    m_fillHolder->setScale(scale);
}
