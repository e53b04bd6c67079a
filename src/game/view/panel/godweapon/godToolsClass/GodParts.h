#pragma once

#include "game/view/control/Place.h"

class ItemIcon;

// What the artifacts' screens have in common.
namespace GodParts {

constexpr Point kHall { 640, 700 };
constexpr Point kButton { 155, 70 };
constexpr double kButtonTop = kHall.y - 20 - kButton.y;
constexpr uint32_t kWhite = 0xFFFFFF, kGold = 0xFFCC5E;
constexpr LabelStyle kText { .size = 23, .isMarkup = true, .isOutlined = true };
constexpr const char* kStoneIcon = "ui_bg_icon_0009";
constexpr int kSummonText = 22019, kStarText = 22016, kRecastText = 22015;
constexpr int kNoOtherText = 22018;
constexpr std::string_view kSummonLesson = "GODWEAPON1", kQuestLesson = "GODWEAPON2",
                           kStarLesson = "GODWEAPON3";

Ref<C_Button> button(
    Container& parent, int text, const char* name, const Rect& box, Callback<void()> onPress);
// Named by its id, and taking no touches; null without a record.
Ref<Node> effect(Container& parent, const String& id, Point origin = {});
// Without the job badge. It takes no touches.
Ref<ItemIcon> portrait(Container& parent, const String& hero, Point corner, double scale);
void offerSummoning(); // For a hero whom the player lacks.

void continueLesson(std::string_view group); // Releases that tutorial, and goes to its next step.

}
