#pragma once

#include "platform/native/NativeLayer.h"

// Dark lacquer with brass edges: the look of what the layer shows by itself. Lengths are window pixels;
// `scale` is how many a design unit takes.

class LacquerPanel final : public NativeSprite {
public:
    LacquerPanel(double width, double height, double scale);
};

class LacquerButton final : public NativeSprite {
public:
    enum class Kind { Main, Other };
    LacquerButton(std::string_view label, Kind kind, double width, double height, double scale,
        Callback<void()> pressed);

    String shownText() const override { return m_label; }

private:
    void showPressed(Event& event);
    void showFree(Event& event);
    void click(Event& event);

    String m_label;
    Callback<void()> m_pressed;
};

Ref<NativeText> makeLacquerText(std::string_view text, double width, double size, bool isTitle);

// As narrow as it stays without a further line, so that no line holds just a word.
void balanceLines(NativeText& text);

// A brass line with a stone in its middle, below a title.
void addLacquerRule(Container& panel, double middle, double y, double scale);
