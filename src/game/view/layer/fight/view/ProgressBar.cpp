/*
 * Draws a bar by clipping its pictures to a part of the slot, in one of two ways. With no layers
 * refresh sets or sweeps the clip itself and lets a glow mark the change. With layers refresh
 * normally just stores the aim; autoRefresh then approaches it frame by frame, and refreshMult
 * draws the top layer, the full one below and a trailing glow.
 */
#include "game/view/layer/fight/view/ProgressBar.h"

#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/layer/fight/PanelFight.h"
#include "platform/display/Image.h"

namespace {

constexpr int kSweeps = 1; // Of tweenType.
constexpr double kThinnestGlow = 2;
constexpr double kCloseEnough = 0.002; // Of a layer.
constexpr double kTrailLag = 0.8;
constexpr int kMostLayers = 1000;

// Limits to 0 to 1. The comparison is false for NaN, which therefore becomes 0.
double held(double fraction) { return fraction > 0 ? std::min(fraction, 1.0) : 0; }

}

ProgressBar::ProgressBar(const ProgressLook& look)
    : multNum(std::clamp(look.mult, 0, kMostLayers))
    , m_current(held(look.per))
    , m_aim(m_current)
    , m_trail(m_current)
{
    setTouchable(false);
    if (!look.bid.empty())
        addPart(look.bid);
    // The order of the parts is the order of drawing: background, fill, glow, and the top layer
    // last.
    m_fill = addPart(look.mid);
    if (!look.gid.empty())
        m_glow = addPart(look.gid);
    if (multNum > 0) {
        m_top = addPart(look.mid);
        on("frame", this, &ProgressBar::autoRefresh);
    }
    // Measured before anything is clipped, and through Container, because the bar's own
    // boundsThrough already relies on m_box.
    m_box = Container::boundsThrough(Matrix());
    const Rect fill = m_fill->measure();
    // The slot leaves out the ends of the fill. With a width of 200, sl 0.1 and sr 0.2 it starts
    // 20 in and is 140 wide.
    m_slot = { fill.x + look.sl * fill.width, fill.y, fill.width * (1 - look.sl - look.sr), fill.height };
    // Forced, because m_current already holds this value and refresh would otherwise return
    // without drawing.
    refresh(m_current, true);
    on("removed", this, &ProgressBar::remove);
}

ProgressBar::~ProgressBar() = default;

Ref<Container> ProgressBar::addPart(const String& texture)
{
    const auto part = Place::group(*this);
    Place::picture(*part, texture, {});
    return part;
}

// It keeps its size, however little of it is filled.
Rect ProgressBar::measure() const { return m_box; }

Rect ProgressBar::boundsThrough(const Matrix& matrix) const { return matrix.applyToBounds(m_box); }

Ref<ClipRect> ProgressBar::span(double from, double width) const
{
    return make<ClipRect>(m_slot.x + from, m_slot.y, width, m_slot.height);
}

void ProgressBar::refresh(double fraction, bool force)
{
    fraction = held(fraction);
    if (m_top) {
        m_aim = fraction;
        if (force) {
            m_current = m_trail = fraction;
            refreshMult(fraction);
        }
        return;
    }
    if (fraction == m_current && !force)
        return;

    // The exchange stores the new fraction and hands back the old. In a slot of 140, a fall from
    // 0.8 to 0.5 gives the ends 112 and 70.
    const double oldEnd = std::exchange(m_current, fraction) * m_slot.width, newEnd = fraction * m_slot.width;
    const bool jumps = force || PanelFight::isFastest();
    if (m_glow && jumps)
        m_glow->setVisible(false);
    else if (m_glow)
        showGlow(oldEnd, newEnd);

    const bool sweeps = tweenType == kSweeps && !jumps;
    m_fill->setClip(span(0, sweeps ? oldEnd : newEnd));
    if (sweeps)
        PanelFight::addTween(*m_fill->clip(), TWEEN_TIME, { { "width", newEnd } }, { .easing = "easeOut" });
    m_fill->flatten();
}

void ProgressBar::showGlow(double oldEnd, double newEnd)
{
    // A fade still running from the last change would dim the new glow.
    PanelFight::scheduler().removeTarget(*m_glow);
    const bool isLoss = oldEnd > newEnd;
    // The stretch starts at the new end. A loss from 112 to 70 gives 42, reaching right to the old
    // end; a gain from 70 to 112 gives -42, reaching left. Small changes still get a width of 2.
    const double width
        = isLoss ? std::max(kThinnestGlow, oldEnd - newEnd) : std::min(-kThinnestGlow, oldEnd - newEnd);
    m_glow->setBlend(isLoss ? "normal" : Tools::getBlendMode({}, 0.3, 1.3, 1.3));
    m_glow->setClip(tweenType == kSweeps ? span(oldEnd, 0) : span(newEnd, width));
    m_glow->setVisible(true);
    m_glow->setAlpha(1);
    m_glow->flatten();
    if (tweenType == kSweeps)
        PanelFight::addTween(*m_glow->clip(), TWEEN_TIME, { { "x", m_slot.x + newEnd }, { "width", width } },
            { .easing = "easeOut" });
    // The fade takes twice as long as the sweep, so the glow outlasts it.
    PanelFight::addTween(*m_glow, 2 * TWEEN_TIME, { { "alpha", 0 } }, { .easing = "easeIn" });
}

// Layers

void ProgressBar::autoRefresh(Event&)
{
    if (m_current == m_aim)
        return;
    // The lerp alone would only creep closer. Snapping makes the two equal, so the check above can
    // end the work. With 5 layers the limit is 0.0004 of the whole bar.
    if (std::abs(m_aim - m_current) < kCloseEnough / multNum)
        m_current = m_trail = m_aim;
    refreshMult(std::lerp(m_current, m_aim, AUTO_AIM_RATE));
}

void ProgressBar::refreshMult(double value)
{
    // Clips a part to the unfinished layer and returns how many full ones lie below. 0.5 of 5
    // layers is 2.5, which gives half the slot and returns 2.
    const auto showTopOf = [this](Container& part, double fraction) {
        const int layer = static_cast<int>(fraction * multNum);
        part.setClip(span(0, (fraction * multNum - layer) * m_slot.width));
        part.flatten();
        return layer;
    };
    const int full = showTopOf(*m_top, value);
    m_top->setBlend(getBarBlendMode(full));
    m_fill->setVisible(full >= 1);
    if (full >= 1)
        m_fill->setBlend(getBarBlendMode(full - 1));
    if (m_glow) {
        // The glow shows only while the trail is ahead of the value, so after a loss and not after
        // a gain.
        m_glow->setVisible(value < m_trail);
        if (value < m_trail)
            m_glow->setBlend(
                Tools::mixedBlendMode(getBarBlendMode(showTopOf(*m_glow, m_trail)), 1.5, 0.5, 0.5, 0.5));
    }
    // The trail must be worked out before m_current is overwritten. It keeps 0.8 of its lead: with
    // 0.4 and 0.5 it moves to 0.48.
    m_trail = std::lerp(m_current, m_trail, kTrailLag);
    m_current = value;
}

String ProgressBar::getBarBlendMode(int layer)
{
    // Three tints repeat, and rise grows by 0.2 a layer up to 1, so repeats differ. Layer 0 ends
    // in 0.2 and layer 3 in 0.8.
    const double rise = std::min(1.0, layer / 5.0), grey = 0.9 + rise / 3;
    switch (layer % 3) {
    case 0:
        return Tools::getBlendMode({}, 1, 0.2, 0.2 + rise);
    case 1:
        return Tools::getBlendMode({}, 0.4, 0.3 + rise, 1);
    default:
        return Tools::getBlendMode({}, grey, grey, grey);
    }
}

void ProgressBar::remove(Event&)
{
    if (m_glow)
        m_glow->setVisible(false);
}

void ProgressBar::clear() { dispose(); }
