#pragma once

#include "game/view/control/C_Button.h"
#include "game/view/control/C_TextField.h"
#include "platform/display/Image.h"
#include "platform/display/Slices.h"

struct LabelStyle {
    int size = 25;
    uint32_t color = 0xFFFFFF;
    std::string_view align = "left";
    std::string_view vAlign = "center";
    bool isMarkup = false;
    bool isBold = false;
    bool isOutlined = false;
};

// Each makes a part of a screen and puts it on top of a parent that is on the stage.
class Place final {
public:
    Place() = delete;

    static Ref<Container> group(Container& parent, Point place = {});
    static Ref<C_TextField> label(
        Container& parent, const String& text, const Rect& box, const LabelStyle& style = {});
    // On one line: what does not fit gives way to an ellipsis.
    static Ref<C_TextField> shortLabel(
        Container& parent, const String& text, const Rect& box, const LabelStyle& style = {});
    static Ref<Image> picture(Container& parent, const String& texture, Point middle, double scale = 1);
    static Ref<Image> stretched(Container& parent, const String& texture, const Rect& box);
    static Ref<NineSlice> plate(Container& parent, const String& texture, const Rect& box);
    // Without a text the skin is a picture, which keeps its size in the middle of the box.
    static Ref<C_Button> button(
        Container& parent, const String& text, const String& skin, const Rect& box, Callback<void()> onPress);
    // Not seen. A touch counts that ends inside it, near its beginning, and has scrolled nothing.
    static Ref<Node> tapArea(Container& parent, const Rect& box, Callback<void()> onTap);
    // The slowly turning light behind good news.
    static Ref<Image> glow(Container& parent, Point middle);
    // An item's cell or a unit's portrait that shows no count and takes no touches.
    static Ref<Node> emblem(Container& parent, const String& id, Point corner);
    // Of a row of the effect table, at a place that the screen knows; null without a row. The changes are
    // further keys of the record.
    static Ref<Node> effect(Container& parent, const String& id, Point place, const Value& changes = {});
    // The same where the row tells the place, which counts from the origin.
    static Ref<Node> effectFrom(
        Container& parent, const String& id, Point origin = {}, const Value& changes = {});
    // Of the library "ui", which needs no row.
    static Ref<Node> uiEffect(Container& parent, const String& id, Point place, const Value& changes = {});
};

// Texts and icons side by side, each as wide as it shows. The group's y is the middle of the line.
class PlacedLine final {
public:
    PlacedLine(Container& parent, Point start);

    PlacedLine& text(const String& text, const LabelStyle& style = {});
    PlacedLine& icon(const String& texture, double scale = 1);
    // Of a currency or an item; of anything else a question mark.
    PlacedLine& iconOf(const String& id, double scale = 1);
    PlacedLine& gap(double width);
    // Moves it so that its start becomes its middle, or its end.
    PlacedLine& centre();
    PlacedLine& alignRight();

    const Ref<Container>& node() const { return m_group; }
    double width() const { return m_width; }

private:
    const Ref<Container> m_group;
    double m_width = 0;
};
