/*
 * Turns the game's presses, moves, scrolling and keys into GDK events made by hand and feeds them
 * to GTK as if they came from a mouse and keyboard. Pointer events go straight to the page's
 * window, while keys go to the toplevel window and reach the page through the focus that setPage()
 * gives it. m_state carries the held button from press() to release(), so moves in between count
 * as dragging.
 */
#include "platform/native/web/helper/PageInput.h"

#include <cmath>

namespace {

constexpr gint64 kDoublePressMs = 400;
constexpr double kDoublePressReach = 8;

// Event times have 32 bits, so this wraps around after about 49.7 days.
guint32 timeMs() { return guint32(g_get_monotonic_time() / 1000); }

// Takes ownership: the event is handled before this returns and is gone afterwards.
void deliver(GdkEvent* event)
{
    gtk_main_do_event(event);
    gdk_event_free(event);
}

}

GdkEvent* PageInput::event(GdkEventType type) const
{
    GdkEvent* event = gdk_event_new(type);
    const bool isKey = type == GDK_KEY_PRESS || type == GDK_KEY_RELEASE;
    GdkWindow* target = gtk_widget_get_window(!isKey && m_page ? m_page : m_window);
    // gdk_event_free() drops a reference to the window, so the event needs one of its own.
    event->any.window = GDK_WINDOW(g_object_ref(target));
    event->any.send_event = TRUE;
    GdkSeat* seat = gdk_display_get_default_seat(gtk_widget_get_display(m_window));
    gdk_event_set_device(event, isKey ? gdk_seat_get_keyboard(seat) : gdk_seat_get_pointer(seat));
    return event;
}

void PageInput::setPage(GtkWidget* page)
{
    m_page = page;
    gtk_widget_grab_focus(page);

    // Pages show their caret only when focused. The window itself is not told, as it would ask the display
    // server for the pointer, and that server knows no offscreen windows.
    GdkEvent* focus = gdk_event_new(GDK_FOCUS_CHANGE);
    focus->focus_change.window = GDK_WINDOW(g_object_ref(gtk_widget_get_window(page)));
    focus->focus_change.send_event = TRUE;
    focus->focus_change.in = TRUE;
    gtk_widget_send_focus_change(page, focus);
    gdk_event_free(focus);
}

void PageInput::button(GdkEventType type, double x, double y)
{
    GdkEvent* press = event(type);
    press->button.time = timeMs();
    press->button.x = press->button.x_root = x;
    press->button.y = press->button.y_root = y;
    // GDK gives the state from just before the event: a press goes out without the button's bit
    // and a release with it. press() and release() therefore change m_state only after sending.
    press->button.state = m_state;
    press->button.button = GDK_BUTTON_PRIMARY;
    deliver(press);
}

void PageInput::press(double x, double y)
{
    const gint64 now = g_get_monotonic_time() / 1000;
    const bool isNear = std::hypot(x - m_lastX, y - m_lastY) <= kDoublePressReach;
    // Time and distance are measured from the previous press. Presses on one spot at 0, 300 and
    // 600 ms count 1, 2, 3; a fourth at 900 ms counts 4 and goes out as a plain press.
    m_presses = isNear && now - m_lastPressMs <= kDoublePressMs ? m_presses + 1 : 1;
    m_lastPressMs = now;
    m_lastX = x;
    m_lastY = y;

    move(x, y); // The page learns what lies under the finger before it is pressed.
    button(GDK_BUTTON_PRESS, x, y);
    // As with a real mouse, the double or triple press comes in addition to the plain one, after
    // it.
    if (m_presses == 2)
        button(GDK_2BUTTON_PRESS, x, y);
    if (m_presses == 3)
        button(GDK_3BUTTON_PRESS, x, y);
    m_state |= GDK_BUTTON1_MASK;
}

void PageInput::move(double x, double y)
{
    GdkEvent* motion = event(GDK_MOTION_NOTIFY);
    motion->motion.time = timeMs();
    motion->motion.x = motion->motion.x_root = x;
    motion->motion.y = motion->motion.y_root = y;
    motion->motion.state = m_state;
    deliver(motion);
}

void PageInput::release(double x, double y)
{
    button(GDK_BUTTON_RELEASE, x, y);
    m_state &= ~guint(GDK_BUTTON1_MASK);
}

void PageInput::scroll(double x, double y, double right, double down)
{
    GdkEvent* scroll = event(GDK_SCROLL);
    scroll->scroll.time = timeMs();
    scroll->scroll.x = scroll->scroll.x_root = x;
    scroll->scroll.y = scroll->scroll.y_root = y;
    scroll->scroll.state = m_state;
    // The deltas count only with this direction, and they allow fractions of a notch.
    scroll->scroll.direction = GDK_SCROLL_SMOOTH;
    scroll->scroll.delta_x = right;
    scroll->scroll.delta_y = down;
    deliver(scroll);
}

void PageInput::key(guint key, bool isPressed, int modifiers)
{
    GdkEvent* stroke = event(isPressed ? GDK_KEY_PRESS : GDK_KEY_RELEASE);
    stroke->key.time = timeMs();
    stroke->key.keyval = key;
    stroke->key.state
        = (modifiers & kWebShift ? GDK_SHIFT_MASK : 0) | (modifiers & kWebControl ? GDK_CONTROL_MASK : 0);

    GdkKeymapKey* keys = nullptr;
    gint count = 0;
    GdkKeymap* keymap = gdk_keymap_get_for_display(gtk_widget_get_display(m_window));
    // The key code comes from the first place the keymap has for this key. If there is none, it
    // stays 0 and the stroke carries only the key value.
    if (gdk_keymap_get_entries_for_keyval(keymap, key, &keys, &count) && count > 0) {
        stroke->key.hardware_keycode = guint16(keys[0].keycode);
        stroke->key.group = guint8(keys[0].group);
    }
    g_free(keys);
    deliver(stroke);
}
