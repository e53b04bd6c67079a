#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

// Reads the relics, which strengthen every hero of the player.
class ModelHorcrux final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelHorcrux";
    // The entries of a row's "unlock_lv": player levels from which the relic counts, and its wash.
    enum class Gate : uint8_t { Relic, Wash };

    // While a level-up or wash plays; the relic screens and the top bar wait for it.
    bool isEffecting = false;

    Value getTitleArr(); // The table's rows in the order of the tabs, each with its "id".
    // Stat to bonus. What washing adds stands under the label followed by the stat.
    Value getAttributesById(const String& id, const String& washLabel = {}) const;
    Value getTotalAttributes() const; // All relics together.

    static Value stateOf(const Value& id); // The player's {lv, lv_luck, wash_add, wash_save}.
    static void setState(const Value& id, const Value& state); // What is no relic's record is left out.
    static int levelOf(const Value& id);
    static int levelLimit();
    static bool isOpen(const Value& row, Gate gate);
    static double scaled(double base, int lv); // A stat of the table at a level.

private:
    Value m_tabs;
};
