#pragma once

#include "game/manager/EffectManager.h"
#include "game/manager/ViewManager.h"
#include "platform/app/TestApp.h"
#include "platform/display/Image.h"

// What many journeys read off the screen.

inline String lastToast() { return EffectManager::instance().lastText(); }

// Of the message box that came last; empty without one.
inline String alertText()
{
    const auto& alerts = ViewManager::instance().alerts();
    return alerts.empty() ? "" : alerts.back().content;
}

// Neither it nor anything that holds it is hidden.
inline bool isShown(const Node* node)
{
    const Node* part = node;
    while (part && part->visible())
        part = part->parent();
    return node && !part;
}

inline bool showsText(const TestApp& app, const String& text) { return isShown(app.findText(text)); }

// By its class; a part of the city, too.
inline Ref<PanelBase> panelOf(const TestApp& app, std::string_view name)
{
    for (const auto& panel : app.findAll<PanelBase>())
        if (panel->className() == name)
            return panel;
    return nullptr;
}

// What is read on it, each text in one line.
inline std::vector<String> textsOn(const TestApp& app, std::string_view panel)
{
    std::vector<String> texts;
    const Ref<PanelBase> screen = panelOf(app, panel);
    app.walk([&](const Node& node) {
        String text = node.shownText();
        std::erase(text, '\n');
        if (!text.empty() && screen && screen->contains(node) && isShown(&node))
            texts.push_back(std::move(text));
    });
    return texts;
}

inline int countPictures(const TestApp& app, std::string_view panel, std::string_view texture)
{
    int count = 0;
    const Ref<PanelBase> screen = panelOf(app, panel);
    app.walk([&](const Node& node) {
        count += node.shownTexture() == texture && screen && screen->contains(node) && isShown(&node);
    });
    return count;
}

// The red one, on the icon or row with that name.
inline bool hasDot(const TestApp& app, std::string_view name)
{
    Node* const node = app.findName(name);
    return node && node->asContainer() && isShown(node->asContainer()->childByName("mirel_tag"));
}

// On the stage, of the node with that name.
inline Point middleOfName(const TestApp& app, std::string_view name)
{
    const Node* const node = app.findName(name);
    const Rect box = node->bounds(node->stage());
    return { box.x + box.width / 2, box.y + box.height / 2 };
}

// On the stage, without the empty border that the picture may have.
inline Rect drawnBox(const Image& image)
{
    const Texture& texture = *image.texture();
    const Point from = texture.storedOffset();
    const Point corner = image.toGlobal(from);
    const Point end = image.toGlobal({ from.x + texture.storedWidth(), from.y + texture.storedHeight() });
    return { corner.x, corner.y, end.x - corner.x, end.y - corner.y };
}
