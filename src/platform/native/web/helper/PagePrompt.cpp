/*
 * Shows one question at a time as a panel in a GtkOverlay and reports the index of the chosen
 * button to a callback. open() builds the widgets and keeps the callback, release() finds by
 * overlay coordinates what was hit, and finish() takes the panel down before it answers. release()
 * and scroll() use the panel without asking whether there is one, so they need isOpen() to be
 * true.
 */
#include "platform/native/web/helper/PagePrompt.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int kMargin = 24;
constexpr double kFontSize = 18;
constexpr double kScrollStep = 60;

constexpr const char* kStyle = R"(
.prompt { background: #fbf5e6; border: 2px solid #a8843c; border-radius: 10px; padding: 14px; }
.prompt label { color: #030205; }
.prompt button { background: #f0e2bd; border: 1px solid #a8843c; border-radius: 6px; box-shadow: none;
    padding: 8px 16px; margin: 3px 0; }
.prompt button:disabled { background: transparent; border-color: transparent; }
.prompt button:disabled label { color: #7a6a4a; }
)";

}

PagePrompt::PagePrompt(GtkOverlay* overlay)
    : m_overlay(overlay)
{
    gtk_style_context_add_provider_for_screen(
        gdk_screen_get_default(), GTK_STYLE_PROVIDER(m_style), GTK_STYLE_PROVIDER_PRIORITY_APPLICATION);
    setScale(1);
}

void PagePrompt::setScale(double scale)
{
    const std::string size = ".prompt label { font-size: " + std::to_string(int(kFontSize * scale)) + "px; }";
    // Loading replaces all that the provider held before, so the fixed style goes along with each
    // new size. The size is cut to whole pixels: a scale of 1.25 gives 22.5 and thus 22px.
    gtk_css_provider_load_from_data(m_style, (kStyle + size).c_str(), -1, nullptr);
}

void PagePrompt::open(const std::string& text, const std::vector<Choice>& choices, bool canBeLeft,
    std::function<void(int)> answer)
{
    // An open prompt is answered with kNone first; once m_answer is set below, this would call the
    // new callback instead.
    finish(kNone);
    m_canBeLeft = canBeLeft;
    m_answer = std::move(answer);

    m_panel = gtk_box_new(GTK_ORIENTATION_VERTICAL, 10);
    gtk_style_context_add_class(gtk_widget_get_style_context(m_panel), "prompt");
    gtk_widget_set_halign(m_panel, GTK_ALIGN_CENTER);
    gtk_widget_set_valign(m_panel, GTK_ALIGN_CENTER);
    g_object_set(m_panel, "margin", kMargin, nullptr);

    GtkWidget* content = gtk_box_new(GTK_ORIENTATION_VERTICAL, 0);
    if (!text.empty()) {
        GtkWidget* label = gtk_label_new(text.c_str());
        gtk_label_set_line_wrap(GTK_LABEL(label), TRUE);
        gtk_label_set_line_wrap_mode(GTK_LABEL(label), PANGO_WRAP_WORD_CHAR);
        gtk_label_set_max_width_chars(GTK_LABEL(label), 40);
        gtk_widget_set_margin_bottom(label, 12);
        gtk_container_add(GTK_CONTAINER(content), label);
    }
    for (const Choice& choice : choices) {
        GtkWidget* button = gtk_button_new_with_label(choice.label.c_str());
        gtk_widget_set_sensitive(button, choice.isEnabled);
        gtk_container_add(GTK_CONTAINER(content), button);
        m_buttons.push_back(button);
    }

    m_list = gtk_scrolled_window_new(nullptr, nullptr);
    gtk_scrolled_window_set_policy(GTK_SCROLLED_WINDOW(m_list), GTK_POLICY_NEVER, GTK_POLICY_AUTOMATIC);
    // Without the natural sizes the scrolled window would stay at its small minimum instead of
    // growing with its content.
    gtk_scrolled_window_set_propagate_natural_height(GTK_SCROLLED_WINDOW(m_list), TRUE);
    gtk_scrolled_window_set_propagate_natural_width(GTK_SCROLLED_WINDOW(m_list), TRUE);
    gtk_container_add(GTK_CONTAINER(m_list), content);
    gtk_container_add(GTK_CONTAINER(m_panel), m_list);
    gtk_overlay_add_overlay(m_overlay, m_panel);
    gtk_widget_show_all(m_panel);
}

void PagePrompt::close()
{
    m_answer = nullptr;
    finish(kNone);
}

void PagePrompt::finish(int choice)
{
    if (!m_panel)
        return;
    gtk_widget_destroy(std::exchange(m_panel, nullptr));
    m_list = nullptr;
    m_buttons.clear();
    // The panel is gone and the callback has left m_answer by now, so the callback may itself open
    // the next prompt.
    if (const auto answer = std::exchange(m_answer, nullptr))
        answer(choice);
}

bool PagePrompt::isIn(GtkWidget* widget, double x, double y) const
{
    int left = 0, top = 0;
    return gtk_widget_translate_coordinates(GTK_WIDGET(m_overlay), widget, int(x), int(y), &left, &top)
        && left >= 0 && top >= 0 && left < gtk_widget_get_allocated_width(widget)
        && top < gtk_widget_get_allocated_height(widget);
}

void PagePrompt::release(double x, double y)
{
    if (!isIn(m_panel, x, y)) {
        if (m_canBeLeft)
            finish(kNone);
        return;
    }
    // A button scrolled out of view still has its place above or below the list, where it must not
    // be hit.
    if (!isIn(m_list, x, y))
        return;
    // Disabled buttons are passed over but keep their index: with the first of three disabled, the
    // second still answers 1.
    const auto button = std::find_if(m_buttons.begin(), m_buttons.end(),
        [&](GtkWidget* each) { return gtk_widget_get_sensitive(each) && isIn(each, x, y); });
    if (button != m_buttons.end())
        finish(int(button - m_buttons.begin()));
}

void PagePrompt::scroll(double down)
{
    GtkAdjustment* position = gtk_scrolled_window_get_vadjustment(GTK_SCROLLED_WINDOW(m_list));
    gtk_adjustment_set_value(position, gtk_adjustment_get_value(position) + down * kScrollStep);
}
