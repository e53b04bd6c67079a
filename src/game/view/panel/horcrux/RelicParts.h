#pragma once

#include "game/view/control/Buttons.h"
#include "platform/display/Geometry.h"
#include "platform/value/Callback.h"
#include "platform/value/Value.h"

class ModelGuide;

// What the relic screen and its pop-ups share.
namespace relic {

constexpr int kAtLimitText = 22528;
constexpr uint32_t kGreen = 0xA4EC28, kYellow = 0xFFCC5E, kLevelColor = 0xFFCC10;

String statLabel(const Value& stat);
String pictureOf(const Value& row);
bool refuseWhileEffecting(); // True when it has told the player to wait.
ModelGuide* runningGuide(); // Null unless the tutorial of the relics runs.
void releaseGuide();

// The id before or after one, round the ring. None when there is no other, or the ring lacks it.
Value neighbour(const Value& ids, const Value& id, int direction);

// At both sides of a panel.
PagingArrows addArrows(Container& panel, double y, const Callback<void(int direction)>& onTurn);
void greyArrowsIfAlone(const PagingArrows& arrows, const Value& ids);

}
