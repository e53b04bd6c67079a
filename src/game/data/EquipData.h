#pragma once

#include "game/data/EquipConfig.h"

// A stack of one item. The id tells the item's kind.
class EquipData final : public Object {
public:
    String id;
    int count = 0;
    Ref<EquipConfig> config; // Null for heroes, monsters, currencies and ids without a row.
    Value tag; // Tells the item cell what a tap does: "bag", "role", "show_description" and others.
    static constexpr int kWorn = 0, kCanBeMade = 1, kLacksMaterials = 2;
    int state = -1; // Of an equipment slot.
    int index = -1;

    explicit EquipData(const Value& record); // {id, count}
    EquipData(String itemId, int itemCount);

    static int getType(std::string_view id); // One of the kinds of EquipConfig.
    static Value getRow(const String& id); // None when no table lists it.
    static Ref<EquipConfig> getConfig(const String& id);
    static constexpr int kLineLength = 4; // An equipment id is its line, then the tier in two digits.
    static int tierOf(std::string_view equipId);

    int type() const { return getType(id); }
    int quality() const; // As displayed.
    int effQuality() const; // Grade of the light when the item is revealed.
    int order() const; // First key of the bag's sort.

    String getEquipId() const;
    String getEquipNextId() const;
    String getEquipBeforeId() const;
    Value getFragmentId() const; // Materials of equipment, else none.
    String getEquipDragonEffect() const; // Glow of a worn piece, or "".
    Ref<EquipData> clone() const;
};
