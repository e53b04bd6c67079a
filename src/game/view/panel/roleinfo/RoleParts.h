#pragma once

#include "game/manager/BusListeners.h"
#include "platform/display/Geometry.h"

class AvatarData;
class C_Button;
class C_HtmlText;
class Container;
class EquipData;
class Image;
class ItemEquip;
class ItemIcon;
class Node;

// What the hero screens are put together from.
namespace role {

struct TextLook {
    int size = 20;
    uint32_t color = 0xFFFFFF;
    std::string_view align = "left";
    bool isBold = false;
    bool hasOutline = false;
    bool isAtTop = false; // Of its box; otherwise in the middle.
};

String numbered(std::string_view prefix, int number); // With four digits.

Ref<C_HtmlText> addText(Container& parent, const String& markup, const Rect& box, const TextLook& look = {});
Ref<Image> addPicture(Container& parent, const String& name, Point middle, double scale = 1);
Ref<Image> addStrip(Container& parent, const String& name, const Rect& box); // Stretched to the box.
Ref<Node> addPlate(Container& parent, const String& name, const Rect& box); // With its corners kept.
Ref<C_Button> addButton(Container& parent, const String& text, const char* skin, const Rect& box);
Ref<ItemEquip> addItemCell(Container& parent, const Ref<EquipData>& item, Point corner); // Without the count.
Ref<ItemIcon> addHeroCell(
    Container& parent, const Ref<AvatarData>& hero, Point corner); // With stars and level.

// Of the effect table, and of the library "ui". Null when there is no such effect.
constexpr int kOnce = 0, kForEver = -1;
Ref<Node> addEffect(Container& parent, const String& id, Point place, std::optional<int> loop = {});
Ref<Node> addUiEffect(
    Container& parent, const String& id, Point place, int loop, const String& blend = "normal");

// One mark for each level; they rise one after the other and fade.
void addLevelMarks(Container& parent, int count, Point start, double rise);

String fragmentOf(const AvatarData& hero); // The item's id.
double expShare(const AvatarData& hero); // Of what its level needs, from 0 to 1.
bool isFullyGrown(const AvatarData& hero); // At the level cap, with a full bar.

bool isNear(Point finger, Point pressedAt); // Still a tap.
void advanceGuide(); // If a tutorial runs.

}
