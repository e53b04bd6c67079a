#pragma once

#include "platform/native/NativeLayer.h"

// A question or a notice above the whole game, which takes no input until a button is pressed.
class Alert final : public Container {
public:
    struct Button {
        String label;
        Callback<void()> pressed; // Called by the loop, after the alert has gone.
    };

    // The title may be empty; one or two buttons. In tests it is written down instead of shown.
    static void show(String title, String text, std::vector<Button> buttons);

    Alert(String title, String text, std::vector<Button> buttons);
    void open(); // Shows it, in tests too.

    std::string_view typeName() const override { return "alert"; }

private:
    void fit(Event&);
    void build();
    void addButtons(Container& panel, double y, double scale);
    void press(int index);

    const String m_title, m_text;
    std::vector<Button> m_buttons;
    Point m_builtFor; // The window's size.
};
