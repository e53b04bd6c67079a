#pragma once

#include <functional>
#include <gtk/gtk.h>
#include <string>
#include <vector>

// A question of the page (its alert boxes and drop-down lists), drawn over it in the same picture:
// windows of their own would open on the player's desktop.
class PagePrompt final {
public:
    struct Choice {
        std::string label;
        bool isEnabled = true;
    };
    static constexpr int kNone = -1;

    explicit PagePrompt(GtkOverlay* overlay);

    void setScale(double scale); // Pixels for each of the page's own lengths.

    bool isOpen() const { return m_panel; }
    // The answer is the index of the choice; kNone, when the player presses beside a prompt that can be left.
    void open(const std::string& text, const std::vector<Choice>& choices, bool canBeLeft,
        std::function<void(int)> answer);
    void close(); // Without an answer.

    void release(double x, double y);
    void scroll(double down);

private:
    bool isIn(GtkWidget* widget, double x, double y) const;
    void finish(int choice);

    GtkOverlay* m_overlay;
    GtkCssProvider* m_style = gtk_css_provider_new();
    GtkWidget* m_panel = nullptr;
    GtkWidget* m_list = nullptr;
    std::vector<GtkWidget*> m_buttons;
    bool m_canBeLeft = false;
    std::function<void(int)> m_answer;
};
