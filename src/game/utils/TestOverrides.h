#pragma once

#include "platform/value/Value.h"

// What the developers' console puts in the place of table rows and texts. It counts in test mode only, which
// Alt+T switches in every build, and lasts until the application ends.
namespace TestOverrides {

enum Mode { Effects, Skills, Guide, Fights, FightConfig, Maps, Texts };
constexpr int kModes = 7;
constexpr int kSlots = 3; // Boxes of the console.

int shownSlots(int mode); // Only these count.
void set(int mode, int slot, const Value& entry); // A record of one key, or none.
Value find(int mode, const Value& key); // None without an override.

}
