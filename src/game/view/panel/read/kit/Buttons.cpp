/*
 * Turns raw pointer events into presses, taps, repeats and selection. A press on a button sends
 * "buttonDown", shows the down frame and starts a PointerTrack, which follows that pointer at the
 * root of the native layer; the press ends in endPress, which clears it and shows the resting
 * frame. Subclasses hook in through pressed, moved, released and restingState. A radio button and
 * its group call each other on a change, and early returns end the exchange once both agree.
 */
#include "game/view/panel/read/kit/Buttons.h"

#include "game/manager/SoundManager.h"
#include "platform/app/Clock.h"
#include "platform/app/Loop.h"
#include "platform/display/Filter.h"
#include "platform/native/NativeClip.h"
#include "platform/native/NativeLayer.h"

namespace {

constexpr double kTapDistance = 20, kEdge = 5;
constexpr double kRepeatDelayMs = 500, kRepeatIntervalMs = 35;
constexpr ColorMatrixFilter::Values kGrey { 0.3086, 0.694, 0.082, 0, 0, 0.3086, 0.694, 0.082, 0, 0, 0.3086,
    0.694, 0.082, 0, 0, 0, 0, 0, 1, 0 };

}

void PointerTrack::begin(const PointerEvent& press, Listener moved, Listener released)
{
    end();
    m_start = press.position;
    const EventCallback follow = [this, id = press.id, moved, released](Event& event) {
        auto& pointer = static_cast<PointerEvent&>(event);
        if (pointer.id != id)
            return;
        // A release under an alert of the system is never told; the next move shows that it has been.
        if (pointer.isPressed)
            return moved(pointer);
        // Listening stops before the callback runs, so a track begun from inside it is not
        // cancelled.
        end();
        released(pointer);
    };
    for (const std::string_view type : { PointerEvent::kMove, PointerEvent::kRelease })
        m_listening.listen(NativeLayer::instance().root(), type, follow);
}

// ThreeStateButton

ThreeStateButton::ThreeStateButton()
{
    declareAccessor({ "currState", "int", [this] { return currState(); },
        [this](const Value& to) { setCurrState(to.toInt()); } });
}

void ThreeStateButton::setSkin(Ref<Node> skin)
{
    ComponentBase::setSkin(std::move(skin));
    setChildrenTakeInput(false);
    // Without a clip setCurrState only stores the number, so a state set before the skin came is
    // shown here.
    setCurrState(m_state);
    addEventListener(PointerEvent::kPress, { this, &ThreeStateButton::pressedHere });
    addEventListener(PointerEvent::kRelease, { this, &ThreeStateButton::releasedHere });
}

NativeClip* ThreeStateButton::button() const { return dynamic_cast<NativeClip*>(getSkin()); }

void ThreeStateButton::setCurrState(int state)
{
    m_state = state;
    if (NativeClip* const clip = button())
        clip->stopAt(state);
}

void ThreeStateButton::send(std::string_view type)
{
    ComponentEvent event(type, data());
    raise(event);
}

Rect ThreeStateButton::boundsOnStage() { return bounds(&topmost()); }

void ThreeStateButton::pressedHere(Event& event)
{
    auto& press = static_cast<PointerEvent&>(event);
    if (isStopPropagation)
        event.stop();
    send(ComponentEvent::BUTTON_DOWN);
    // A listener of "buttonDown" may have destroyed the button; a track begun now would run on
    // after destroy has ended it.
    if (destroyed())
        return;
    setCurrState(DOWN_STAGE);
    m_pressedMs = Clock::sinceStart();
    m_track.begin(press, { this, &ThreeStateButton::moved }, { this, &ThreeStateButton::endPress });
    pressed(press);
}

// Gives up the down frame once the pointer leaves the box drawn in by 5 pixels a side: for a
// button from x 0 to 100, that is beyond 5 or 95. Coming back does not restore it, so such a press
// ends without a tap.
void ThreeStateButton::moved(PointerEvent& event)
{
    const Rect box = boundsOnStage();
    const Rect inner { box.x + kEdge, box.y + kEdge, box.width - 2 * kEdge, box.height - 2 * kEdge };
    if (m_state == DOWN_STAGE && !inner.contains(event.position))
        setCurrState(UP_STATE);
}

// The press must still be held, in the down frame, for less than limitTime and less than 20 pixels
// from its start. A release 12 across and 16 down is exactly 20 away and is no tap.
bool ThreeStateButton::isTap(const PointerEvent& release) const
{
    const Point from = pressPosition(), to = release.position;
    return m_pressedMs && m_state == DOWN_STAGE && Clock::sinceStart() - *m_pressedMs < limitTime
        && std::hypot(to.x - from.x, to.y - from.y) < kTapDistance;
}

void ThreeStateButton::releasedHere(Event& event)
{
    auto& release = static_cast<PointerEvent&>(event);
    // The tap is judged and raised while the press time and the down frame still stand, as
    // endPress clears both.
    if (isTap(release) && boundsOnStage().contains(release.position)) {
        ComponentEvent tap(ComponentEvent::TRIGGERED, data());
        tap.release = &release;
        raise(tap);
        SoundManager::instance().clickSound();
    }
    if (!isStopPropagation)
        return;
    event.stop();
    // A listener of the tap that destroyed the button has emptied m_pressedMs, and then there is
    // no press left to end.
    if (m_pressedMs) { // The root of the layer will not hear of it.
        m_track.end();
        endPress(release);
    }
}

void ThreeStateButton::endPress(PointerEvent& event)
{
    m_pressedMs.reset();
    setCurrState(restingState());
    // Comes last, so that a subclass finds the press over and the resting frame shown.
    released(event);
}

void ThreeStateButton::destroy()
{
    // The track listens at the root of the layer, not on the button, so it has to be ended by
    // hand.
    m_track.end();
    m_pressedMs.reset();
    ComponentBase::destroy();
}

// ButtonBase

ButtonBase::ButtonBase()
{
    showsHandCursor = true;
    declareAccessor({ "autoRepeat", "bool", [this] { return autoRepeat(); },
        [this](const Value& to) { setAutoRepeat(to.toBool()); } });
    declareAccessor({ "selected", "bool", [this] { return selected(); },
        [this](const Value& to) { setSelected(to.toBool()); } });
}

// A change during a press stops its repeating; switching it on takes effect with the next press.
void ButtonBase::setAutoRepeat(bool repeats)
{
    m_repeats = repeats;
    m_repeatTimers.cancelAll();
}

void ButtonBase::pressed(PointerEvent&)
{
    m_repeatTimers.cancelAll();
    // The press itself has sent the first "buttonDown". After 500 ms more follow, 35 ms apart,
    // until the release. Listeners are looked for only now, so one added during the press starts
    // no repeating.
    if (m_repeats && listensTo(ComponentEvent::BUTTON_DOWN))
        m_repeatTimers.own(Timer::once(kRepeatDelayMs, { this, &ButtonBase::startRepeating }));
}

void ButtonBase::startRepeating()
{
    m_repeatTimers.own(
        Timer::repeating(kRepeatIntervalMs, { this, [this] { send(ComponentEvent::BUTTON_DOWN); } }));
}

void ButtonBase::released(PointerEvent&) { m_repeatTimers.cancelAll(); }

void ButtonBase::setSelected(bool isSelected)
{
    if (m_isSelected == isSelected)
        return;
    // Goes out before the field changes: a listener that asks selected() still gets the old
    // answer.
    send(ComponentEvent::SELECT_CHANGE);
    m_isSelected = isSelected;
    setCurrState(isSelected ? SELECT_STAGE : UP_STATE);
}

void ButtonBase::setEnabled(bool isEnabled)
{
    if (isEnabled == enabled())
        return;
    ComponentBase::setEnabled(isEnabled);
    setFilter(isEnabled ? nullptr : make<ColorMatrixFilter>(kGrey));
}

void ButtonBase::destroy()
{
    m_repeatTimers.cancelAll();
    ThreeStateButton::destroy();
}

// RadioButton

RadioButton::RadioButton()
{
    // The tap comes before endPress, so restingState already finds the button selected and keeps
    // its frame.
    addEventListener(ComponentEvent::TRIGGERED, { this, [this](Event&) { setSelected(true); } });
}

// Works from either side: this adds the button to the group, addRadioButton calls back here, and
// the check at the top ends it. The old link is emptied before the old group is told, so that
// removeRadioButton does not call back. The group's reference may be the last one, hence self.
void RadioButton::setGroup(RadioButtonGroup* group)
{
    if (group == m_group.get())
        return;
    const Ref<RadioButton> self(this);
    if (const auto old = std::exchange(m_group, nullptr).lock())
        old->removeRadioButton(*this);
    m_group = group;
    if (group)
        group->addRadioButton(*this);
}

void RadioButton::setSelected(bool isSelected)
{
    ButtonBase::setSelected(isSelected);
    if (const auto group = m_group.lock(); group && isSelected)
        group->setSelection(this);
}

void RadioButton::moved(PointerEvent& event)
{
    // The selected frame is the down frame, so the base would take a pointer leaving a selected
    // button for a press given up and show it as up.
    if (!selected())
        ButtonBase::moved(event);
}

void RadioButton::destroy()
{
    const Ref<RadioButton> self(this);
    setGroup(nullptr);
    ButtonBase::destroy();
}

// RadioButtonGroup

RadioButtonGroup::RadioButtonGroup(String name)
    : name(std::move(name))
{
}

RadioButton& RadioButtonGroup::addRadioButton(RadioButton& button)
{
    if (getRadioButtonIndex(&button) >= 0)
        return button;
    // The button joins the list before setGroup, whose call back here then finds it and stops.
    m_members.emplace_back(&button);
    button.setGroup(this);
    if (button.selected())
        setSelection(&button);
    return button;
}

RadioButton& RadioButtonGroup::removeRadioButton(RadioButton& button)
{
    const Ref<RadioButton> member(&button);
    std::erase(m_members, member);
    if (m_selection == member)
        m_selection = nullptr;
    if (button.group() == this)
        button.setGroup(nullptr);
    return button;
}

RadioButton* RadioButtonGroup::getRadioButtonAt(int index) const
{
    return index >= 0 && index < numRadioButtons() ? m_members[index].get() : nullptr;
}

int RadioButtonGroup::getRadioButtonIndex(const RadioButton* button) const
{
    const auto place = std::ranges::find(m_members, button, &Ref<RadioButton>::get);
    return place == m_members.end() ? -1 : static_cast<int>(place - m_members.begin());
}

// The new selection is stored first, so the call back from button->setSelected finds it in place
// and stops. With A selected and B given, A is deselected, B is selected and one "change" follows.
// Null and strangers are ignored, so this cannot clear the selection.
void RadioButtonGroup::setSelection(RadioButton* button)
{
    if (button == selection() || getRadioButtonIndex(button) < 0)
        return;
    if (const Ref<RadioButton> previous = std::exchange(m_selection, button))
        previous->setSelected(false);
    button->setSelected(true);
    raise(CHANGE);
}
