#pragma once

#include "platform/display/Container.h"
#include "platform/text/TextField.h"

#include <array>

// A button with a look for each of its states. Looks are any nodes and are stretched to its size; one of them
// shows, and the label stands above it. What looks disabled still takes taps. Event: "triggered", when it is
// tapped.
class ToggleButton final : public Container {
public:
    static constexpr std::string_view kTriggered = "triggered";
    enum class Look : uint8_t { Normal, Selected, Disabled, SelectedDisabled };

    ToggleButton(double width, double height);

    // A missing look falls back: selected-disabled to disabled, and each to normal. One node may serve for
    // several.
    const Ref<Node>& look(Look look) const { return m_looks[static_cast<size_t>(look)]; }
    void setLook(Look look, Ref<Node> node);

    bool isSelected() const { return m_isSelected; }
    void setSelected(bool isSelected);
    bool looksDisabled() const { return m_looksDisabled; }
    void setLooksDisabled(bool looksDisabled);

    const Ref<TextField>& label() const { return m_label; } // Null without one.
    void setLabel(Ref<TextField> label); // Takes the size of the button.

    void dispose() override;
    Node* hit(Point local) override;
    Rect measure() const override { return { 0, 0, m_width, m_height }; }
    std::string_view typeName() const override { return "toggle"; }
    String shownText() const override { return m_label ? m_label->shownText() : String(); }

protected:
    bool hasBox() const override { return true; }
    void setBox(double width, double height) override;
    void listeningChanged(std::string_view type, bool isListening) override;

private:
    void onTouch(Event& event);
    void showLook();
    void fit(Node& node) const;

    double m_width, m_height;
    std::array<Ref<Node>, 4> m_looks;
    Ref<Node> m_shown;
    Ref<TextField> m_label;
    bool m_isSelected = false;
    bool m_looksDisabled = false;
};
