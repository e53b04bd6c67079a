#pragma once

#include "platform/native/web/WebChannel.h"

#include <gtk/gtk.h>

// The offscreen window that holds the page, and its way into the memory that the game shows.
class PageCanvas final {
public:
    explicit PageCanvas(WebChannel& channel);

    GtkWidget* window() const { return m_window; }

    void resize(int number, int width, int height, WebDescriptor file);
    void taken(); // The game shows the newest picture.

private:
    static gboolean damaged(GtkWidget* window, GdkEventExpose* event, PageCanvas* canvas);
    static gboolean drawWhenIdle(gpointer canvas);
    void drawSoon();
    void draw();
    void copy(cairo_surface_t* image, const GdkRectangle& area);

    WebChannel& m_channel;
    GtkWidget* m_window;

    int m_number = 0, m_width = 0, m_height = 0;
    std::uint8_t* m_memory = nullptr;
    int m_half = 0; // Where the next picture goes.
    GdkRectangle m_damage {};
    GdkRectangle m_lastChange {}; // The half to draw on next lacks it still.
    bool m_isWaiting = false; // For the game to take a picture.
    guint m_idle = 0;
};
