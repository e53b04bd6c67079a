#pragma once

#include "game/base/Component.h"

class WebView;

// A web page above the display tree. It loads at once and shows when the first page has loaded. Its owner
// keeps it, never adds it to the tree, and calls clear(). A page that fails closes the screen that shows it.
class C_NativeWebView final : public Component {
public:
    // The rectangle is in the tree's units.
    C_NativeWebView(const String& address, const Rect& rect, Callback<void()> complete = {},
        Callback<void()> locationChange = {});
    ~C_NativeWebView() override;

    String location() const; // "" after clear().
    bool needsBrowser() const; // There is no engine, so it only offers the page in the system's browser.
    void setViewPort(const Rect& rect);
    static void placeAll(); // Anew, after the tree's viewport has changed.
    void refresh(); // Shows it again and calls the completion callback.
    void clear() override;

private:
    void onCompleted(Event& event);
    void onLocation(Event& event);
    void onFailed(Event& event);

    Rect m_rect;
    Callback<void()> m_complete, m_locationChange;
    bool m_isLoaded = false;
    Ref<WebView> m_view;
};
