#pragma once

#include "platform/native/web/WebChannel.h"

#include <gtk/gtk.h>

// Turns what the player does in the game into events of the offscreen window.
class PageInput final {
public:
    explicit PageInput(GtkWidget* window)
        : m_window(window)
    {
    }

    void setPage(GtkWidget* page); // The one that gets the player's input.
    void press(double x, double y);
    void move(double x, double y);
    void release(double x, double y);
    void scroll(double x, double y, double right, double down);
    void key(guint key, bool isPressed, int modifiers);

private:
    GdkEvent* event(GdkEventType type) const;
    void button(GdkEventType type, double x, double y);

    GtkWidget* m_window;
    GtkWidget* m_page = nullptr;
    guint m_state = 0; // Held buttons.
    gint64 m_lastPressMs = 0;
    double m_lastX = 0, m_lastY = 0;
    int m_presses = 0; // In quick succession, at one place.
};
