#pragma once

#include "platform/display/Geometry.h"
#include "platform/value/Value.h"

class Container;

// What the row and the detail of a dragon's slot both show.
namespace dragon {

constexpr int kPriceText = 30224, kUnlockText = 30223;
constexpr uint32_t kGreen = 0x499600, kYellow = 0xFFCC5E;

inline bool isUnlocked(const Value& slot) { return slot["is_unlock"].toInt() != 0; }
String statText(const Value& name, const Value& amount);
void addSlotIcon(Container& parent, const Value& slot, Point middle); // In its frame.

}
