#pragma once

#include "platform/display/Container.h"

class C_Button;
class C_TextField;
class NineSlice;
class PanelBase;

// What the screens of the campaign and of the weekday dungeons are put together from.
namespace StageParts {

constexpr uint32_t kInk = 0x030205, kBrown = 0x5D2800, kRed = 0xB31806;
constexpr uint32_t kWhite = 0xFFFFFF, kYellow = 0xFFFF00, kCream = 0xFFE9BE;

String numbered(std::string_view picture, int number); // With four digits.

Ref<NineSlice> addPlate(Container& parent, const String& picture, const Rect& box);
// In the middle of the box's height.
Ref<C_TextField> addLabel(Container& parent, const String& text, const Rect& box, int size, uint32_t color,
    std::string_view align = "left");
Ref<C_Button> addButton(
    Container& parent, int text, const String& skin, const Rect& box, Callback<void()> onTap);
// Of the effect table, at the place plus the record's own offset. Null for an unknown one.
Ref<Node> addEffect(Container& parent, const String& id, Point place = {}, double scale = 1);
void placeBackButton(PanelBase& panel, Point place); // Above all other children.

// Up and back, once in two seconds, without end.
void bob(
    Object& target, const char* property, double from, double lift, std::string_view easing = "easeInOut");

// Items for show, {id, count 1} with their description on a press, the plainest first.
Value previewItems(const std::vector<String>& ids);

// The tutorial of the elite campaign begins on its screens.
void startEliteGuideIfDue();

}
