#pragma once

#include "platform/display/Container.h"

class PanelBase;

// What the screens of the campaign and of the weekday dungeons are put together from.
namespace StageParts {

constexpr uint32_t kCream = 0xFFE9BE; // Of texts on dark wood.

void placeBackButton(PanelBase& panel, Point place); // Above all other children.

// Items for show, {id, count 1} with their description on a press, the plainest first.
Value previewItems(const std::vector<String>& ids);

// The tutorial of the elite campaign begins on its screens.
void startEliteGuideIfDue();

}
