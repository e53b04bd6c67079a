/*
 * Turns touches and values set by code into a number within a range, and puts the thumb where that
 * number lies. Touches, range changes and the tweenable property all end in setValue(), which
 * holds the value, places the parts and raises "change" if the value differs from the last one
 * told.
 */
#include "platform/ui/Slider.h"

Slider::Slider(double width, double height, Ref<Node> track, Ref<Node> thumb, SliderRange range)
    : m_width(width)
    , m_height(height)
    , m_track(std::move(track))
    , m_thumb(std::move(thumb))
    , m_range(range)
    , m_value(range.least)
    , m_toldValue(range.least)
{
    on(TouchEvent::kType, this, &Slider::onTouch);
    for (const Ref<Node>& part : { m_track, m_thumb })
        if (part)
            addChild(part);
    place();
}

// Its own hearing survives when all listeners are dropped.
void Slider::listeningChanged(std::string_view type, bool isListening)
{
    Container::listeningChanged(type, isListening);
    if (type == TouchEvent::kType && !isListening)
        on(type, this, &Slider::onTouch);
}

void Slider::dispose()
{
    m_track = m_thumb = nullptr;
    m_touch = nullptr;
    Container::dispose();
}

double Slider::held(double value) const
{
    // std::clamp needs ordered bounds; a greatest below least leaves least as the only value.
    const double greatest = std::max(m_range.least, m_range.greatest);
    // Steps count from least, and the clamp comes last: with 0 to 10 and step 4, 10 rounds to 12
    // and is held to 10.
    if (m_range.step > 0)
        value = m_range.least + std::round((value - m_range.least) / m_range.step) * m_range.step;
    return std::clamp(value, m_range.least, greatest);
}

void Slider::setValue(double value)
{
    if (!std::isfinite(value))
        return;
    m_value = held(value);
    place();
    // During a drag without live values m_toldValue stays, so the release compares with the value
    // told before the drag.
    if ((m_touch && !m_isLive) || m_value == m_toldValue)
        return;
    m_toldValue = m_value;
    raise(kChange);
}

void Slider::setRange(SliderRange range)
{
    m_range = range;
    // Holds the old value to the new range, which may raise "change".
    setValue(m_value);
}

void Slider::setMargin(double margin)
{
    m_margin = margin;
    place();
}

void Slider::setBox(double width, double height)
{
    m_width = width;
    m_height = height;
    place();
}

void Slider::place()
{
    if (m_track) {
        m_track->setWidth(m_width);
        m_track->setPosition(0, (m_height - m_track->height()) / 2);
    }
    if (!m_thumb)
        return;
    const double span = m_range.greatest - m_range.least;
    // With width 200 and margin 10, half the range puts the thumb's centre at 10 + 180 * 0.5 =
    // 100.
    const double ratio = span > 0 ? (m_value - m_range.least) / span : 0;
    m_thumb->setPosition(m_margin + (m_width - 2 * m_margin) * ratio - m_thumb->width() / 2,
        (m_height - m_thumb->height()) / 2);
}

Node* Slider::hit(Point local)
{
    if (!m_visible || !m_touchable)
        return nullptr;
    // Answers with the slider itself, also where a child sticks out of the box.
    return measure().contains(local) || Container::hit(local) ? this : nullptr;
}

// The thumb comes to the finger, wherever on the track that is.
void Slider::onTouch(Event& event)
{
    // A "change" handler may let go of the slider during the loop.
    const Ref<Slider> self(this);
    for (const Ref<Touch>& touch : static_cast<TouchEvent&>(event).touches()) {
        if (!touch->isOn(*this))
            continue;
        // The first finger keeps the slider until it ends; others are ignored meanwhile.
        if (touch->phase == TouchPhase::Began && (!m_touch || m_touch->phase == TouchPhase::Ended))
            m_touch = touch;
        if (touch != m_touch || touch->phase == TouchPhase::Hover || touch->phase == TouchPhase::Stationary)
            continue;
        const double way = m_width - 2 * m_margin;
        const double ratio = way > 0 ? (touch->position(*this).x - m_margin) / way : 0;
        // Cleared before setValue(), which otherwise would hold back the last "change" without
        // live values.
        if (touch->phase == TouchPhase::Ended)
            m_touch = nullptr;
        // A broken off touch keeps the value reached so far.
        setValue(touch->isBrokenOff
                ? m_value
                : m_range.least + std::clamp(ratio, 0.0, 1.0) * (m_range.greatest - m_range.least));
    }
}

const NumberProperty* Slider::numberProperty(std::string_view name) const
{
    static constexpr NumberProperty kValue { [](const Object& object) {
                                                return static_cast<const Slider&>(object).value();
                                            },
        [](Object& object, double value) { static_cast<Slider&>(object).setValue(value); } };
    return name == "value" ? &kValue : Container::numberProperty(name);
}
