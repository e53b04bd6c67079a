/*
 * Copies what an offscreen GTK window shows into memory shared with the game and announces each
 * picture over the channel. The memory has two halves used in turn, so the next picture never
 * overwrites the one announced last. damaged() gathers changes, an idle callback runs draw(), and
 * after sending a picture draw() holds back until taken() or a resize. Nothing is drawn before
 * resize() has brought the memory.
 */
#include "platform/native/web/helper/PageCanvas.h"

#include <sys/mman.h>
#include <sys/stat.h>

PageCanvas::PageCanvas(WebChannel& channel)
    : m_channel(channel)
    , m_window(gtk_offscreen_window_new())
{
    g_signal_connect(m_window, "damage-event", G_CALLBACK(damaged), this);
}

void PageCanvas::resize(int number, int width, int height, WebDescriptor file)
{
    const std::size_t size = webCanvasBytes(width, height);
    // Touching a mapping beyond the end of its file raises SIGBUS, so a file too short for both
    // halves is turned down and the old canvas stays in use.
    struct stat status { };
    if (width < 1 || height < 1 || !file || ::fstat(file.number(), &status) != 0
        || status.st_size < off_t(size))
        return;
    void* memory = ::mmap(nullptr, size, PROT_READ | PROT_WRITE, MAP_SHARED, file.number(), 0);
    if (memory == MAP_FAILED)
        return;
    if (m_memory)
        ::munmap(m_memory, webCanvasBytes(m_width, m_height));
    m_memory = static_cast<std::uint8_t*>(memory);
    m_number = number;
    m_width = width;
    m_height = height;
    m_half = 0;
    m_isWaiting = false;
    // Neither half holds anything of this size yet: the first picture covers the whole, and as
    // m_lastChange it makes the second one do so too.
    m_damage = m_lastChange = { 0, 0, width, height };

    gtk_widget_set_size_request(m_window, width, height);
    gtk_window_resize(GTK_WINDOW(m_window), width, height);
    gtk_widget_queue_draw(m_window);
}

void PageCanvas::taken()
{
    m_isWaiting = false;
    drawSoon();
}

gboolean PageCanvas::damaged(GtkWidget*, GdkEventExpose* event, PageCanvas* canvas)
{
    // An empty rectangle would count as a point at 0,0 and stretch the union to that corner.
    if (canvas->m_damage.width > 0)
        gdk_rectangle_union(&canvas->m_damage, &event->area, &canvas->m_damage);
    else
        canvas->m_damage = event->area;
    canvas->drawSoon();
    return FALSE;
}

void PageCanvas::drawSoon()
{
    if (!m_idle && !m_isWaiting && m_damage.width > 0)
        m_idle = g_idle_add_full(GDK_PRIORITY_REDRAW + 10, drawWhenIdle, this, nullptr);
}

gboolean PageCanvas::drawWhenIdle(gpointer data)
{
    auto* canvas = static_cast<PageCanvas*>(data);
    // Cleared first, because this source is removed on return and draw() may give up early; later
    // damage must be able to schedule a new one.
    canvas->m_idle = 0;
    canvas->draw();
    return G_SOURCE_REMOVE;
}

void PageCanvas::draw()
{
    // A new size reaches the window a little later than the memory; its own damage then brings us back.
    if (!m_memory || m_isWaiting || gtk_widget_get_allocated_width(m_window) != m_width
        || gtk_widget_get_allocated_height(m_window) != m_height)
        return;
    cairo_surface_t* surface = gtk_offscreen_window_get_surface(GTK_OFFSCREEN_WINDOW(m_window));
    if (!surface)
        return;

    const GdkRectangle whole { 0, 0, m_width, m_height };
    GdkRectangle change = m_damage, area;
    if (!gdk_rectangle_intersect(&change, &whole, &change))
        return;
    // This half was last written two pictures ago. If the previous picture changed 0,0 10x10 and
    // this one changes 20,0 10x10, the copy covers 0,0 30x10, while the message names only the
    // newer rectangle.
    gdk_rectangle_union(&change, &m_lastChange, &area);
    cairo_surface_t* image = cairo_surface_map_to_image(surface, nullptr);
    if (cairo_surface_status(image) == CAIRO_STATUS_SUCCESS && cairo_image_surface_get_width(image) >= m_width
        && cairo_image_surface_get_height(image) >= m_height) {
        copy(image, area);
        m_channel.send({ WebMessageKind::Picture,
            { m_number, m_half, change.x, change.y, change.width, change.height } });
        m_half = 1 - m_half;
        m_lastChange = change;
        m_damage = {};
        m_isWaiting = true;
    }
    cairo_surface_unmap_image(surface, image);
}

void PageCanvas::copy(cairo_surface_t* image, const GdkRectangle& area)
{
    std::uint8_t* const target = m_memory + std::size_t(m_half) * webCanvasBytes(m_width, m_height) / 2;
    const std::uint8_t* const source = cairo_image_surface_get_data(image);
    const std::size_t stride = std::size_t(cairo_image_surface_get_stride(image));
    for (int y = area.y; y < area.y + area.height; ++y) {
        const auto* from = reinterpret_cast<const std::uint32_t*>(source + std::size_t(y) * stride) + area.x;
        auto* to = reinterpret_cast<std::uint32_t*>(target) + std::size_t(y) * std::size_t(m_width) + area.x;
        for (int x = 0; x < area.width; ++x) {
            const std::uint32_t pixel
                = from[x]; // 0xAARRGGBB; the game wants the bytes red, green, blue, alpha.
            // Written for little-endian memory: 0xff112233 becomes 0xff332211, which lies there as
            // 11 22 33 ff. Alpha is forced to opaque.
            to[x] = 0xff000000 | (pixel & 0x0000ff00) | (pixel & 0xff) << 16 | (pixel >> 16 & 0xff);
        }
    }
}
