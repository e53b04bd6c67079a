#pragma once

#include "game/data/Attributes.h"
#include "game/data/BaseConfig.h"

// Any item of the bag: equipment, fragments, consumables.
class EquipConfig final : public BaseConfig {
public:
    static constexpr int UNDEFINE = -2, AVATAR = -1, EQUIP = 0, EQUIP_FRAGMENT = 1, AVATAR_FRAGMENT = 2,
                         CONSUMABLES = 3;

    int quality = 0; // The tier of equipment, the grade of other items.
    String need_cid; // Stage where the item is found.
    int gold = 0;
    Value need; // Materials: item id to count, or none.
    Value effect; // [kind, amount] of using the item.
    Value equip;
    Value attrs;
    String avatarId; // Hero of a hero fragment.
    Attributes attributes;

    explicit EquipConfig(const Value& row);

    String getAttrsBag() const;
    String getAttrsRole() const;
    std::vector<String> getAttrs() const;
};
