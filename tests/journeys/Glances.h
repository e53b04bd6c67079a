#pragma once

#include "game/manager/EffectManager.h"
#include "game/manager/ViewManager.h"
#include "platform/app/TestApp.h"

// What many journeys read off the screen.

inline String lastToast() { return EffectManager::instance().lastText(); }

// Of the message box that came last; empty without one.
inline String alertText()
{
    const auto& alerts = ViewManager::instance().alerts();
    return alerts.empty() ? "" : alerts.back().content;
}

// The text is there, and neither it nor anything that holds it is hidden.
inline bool showsText(const TestApp& app, const String& text)
{
    const Node* const found = app.findText(text);
    for (const Node* node = found; node; node = node->parent())
        if (!node->visible())
            return false;
    return found != nullptr;
}

// On the stage, of the node with that name.
inline Point middleOfName(const TestApp& app, std::string_view name)
{
    const Node* const node = app.findName(name);
    const Rect box = node->bounds(node->stage());
    return { box.x + box.width / 2, box.y + box.height / 2 };
}
