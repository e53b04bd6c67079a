/*
 * Keeps the console's entries by mode and slot. A lookup goes through the slots in order, so the
 * lowest one that holds the key wins.
 */
#include "game/utils/TestOverrides.h"

#include "game/base/Shorthand.h"
#include "game/view/layer/game/ModelGame.h"

namespace {
std::array<std::array<Value, TestOverrides::kSlots>, TestOverrides::kModes> entries;
}

int TestOverrides::shownSlots(int mode)
{
    switch (mode) {
    case Effects:
    case Texts:
        return 3;
    case Skills:
        return 2;
    default:
        return 1;
    }
}

// at() throws for a mode or slot out of range, whereas find answers none for such a mode.
void TestOverrides::set(int mode, int slot, const Value& entry) { entries.at(mode).at(slot) = entry; }

Value TestOverrides::find(int mode, const Value& key)
{
    const auto game = findModel<ModelGame>();
    if (!game || !game->isTest || !key || mode < 0 || mode >= kModes)
        return {};
    // Slots past the limit keep their entry but are skipped.
    for (int slot = 0; slot < shownSlots(mode); ++slot) {
        if (const Value found = entries[mode][slot][key]; !found.isNone())
            return found;
    }
    return {};
}
