#pragma once

#include "game/view/panel/read/kit/ComponentBase.h"
#include "platform/value/Scope.h"

#include <limits>

class NativeClip;
class RadioButtonGroup;

// Follows one pointer from its press to its release, wherever that is. Places are window pixels.
class PointerTrack final {
public:
    using Listener = Callback<void(PointerEvent&)>;

    void begin(const PointerEvent& press, Listener moved, Listener released);
    void end() { m_listening.cancelAll(); }
    Point start() const { return m_start; }

private:
    Scope m_listening;
    Point m_start;
};

// Shows the frame of its state and tells taps from drags. Events: "buttonDown", "triggered".
class ThreeStateButton : public ComponentBase {
public:
    static constexpr int UP_STATE = 1, OVER_STATE = 2, DOWN_STAGE = 2, SELECT_STAGE = 2;

    ThreeStateButton();

    void setSkin(Ref<Node> skin) override;
    NativeClip* button() const;
    int currState() const { return m_state; }
    void setCurrState(int state);
    void destroy() override;

    double limitTime = std::numeric_limits<double>::max(); // A tap takes fewer milliseconds.
    bool isStopPropagation = false;

protected:
    // From a press on it to the release, which may be anywhere.
    virtual void pressed(PointerEvent&) { }
    virtual void moved(PointerEvent& event);
    virtual void released(PointerEvent&) { }
    virtual int restingState() const { return UP_STATE; }
    Point pressPosition() const { return m_track.start(); }
    void send(std::string_view type);

private:
    void pressedHere(Event& event);
    void releasedHere(Event& event);
    void endPress(PointerEvent& event);
    bool isTap(const PointerEvent& release) const;
    Rect boundsOnStage();

    int m_state = UP_STATE;
    std::optional<double> m_pressedMs; // While it is held.
    PointerTrack m_track;
};

// Adds repeating while held, a selected look and a grey disabled one. Event: "selectChange".
class ButtonBase : public ThreeStateButton {
public:
    ButtonBase();

    bool autoRepeat() const { return m_repeats; }
    void setAutoRepeat(bool repeats);
    bool selected() const { return m_isSelected; }
    virtual void setSelected(bool isSelected);
    void setEnabled(bool isEnabled) override;
    void destroy() override;

protected:
    void pressed(PointerEvent& event) override;
    void released(PointerEvent& event) override;

private:
    void startRepeating();

    bool m_repeats = false;
    bool m_isSelected = false;
    Scope m_repeatTimers;
};

// Selects itself on a tap.
class RadioButton final : public ButtonBase {
public:
    RadioButton();

    RadioButtonGroup* group() const { return m_group.get(); }
    void setGroup(RadioButtonGroup* group);
    void setSelected(bool isSelected) override;
    void destroy() override;

private:
    void moved(PointerEvent& event) override;
    int restingState() const override { return selected() ? SELECT_STAGE : UP_STATE; }

    Weak<RadioButtonGroup> m_group;
};

// Keeps one of its members selected. Event: "change".
class RadioButtonGroup final : public ReleaseEventDispatcher {
public:
    static constexpr std::string_view CHANGE = "change";

    explicit RadioButtonGroup(String name = "group");

    RadioButton& addRadioButton(RadioButton& button);
    RadioButton& removeRadioButton(RadioButton& button);
    RadioButton* getRadioButtonAt(int index) const;
    int getRadioButtonIndex(const RadioButton* button) const; // -1 for a stranger.
    int numRadioButtons() const { return static_cast<int>(m_members.size()); }
    RadioButton* selection() const { return m_selection.get(); }
    void setSelection(RadioButton* button);

    String name;

private:
    std::vector<Ref<RadioButton>> m_members;
    Ref<RadioButton> m_selection;
};
