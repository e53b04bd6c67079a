#pragma once

#include "platform/value/Value.h"

#include <vector>

// Opens and closes every screen, pop-up and message box.
class ViewManager {
public:
    static ViewManager& instance();

    // What a message box shows. Each button is {text, fun, args}; an empty record stands for the default
    // label.
    struct Alert {
        String title;
        String content;
        Value buttons;
        Value fun; // Called after any close.
        bool isSys; // Above everything, and not part of a tutorial.
        int lineMax; // Characters a line.
    };

    // Takes the place of the message boxes that are open; none of their callbacks run.
    void showAlert(const String& title, const String& content, const Value& buttons = {},
        const Value& fun = {}, bool isSys = false, int lineMax = 15);
    const std::vector<Alert>& alerts() const { return m_alerts; }

private:
    std::vector<Alert> m_alerts;
};
