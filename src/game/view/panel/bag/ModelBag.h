#pragma once

#include "game/base/ModelBase.h"
#include "game/data/EquipData.h"
#include "platform/display/Geometry.h"
#include "platform/value/Value.h"

// Through it the item screens hand each other the item on show. Whoever opens a screen sets its fields right
// before; nothing clears them.
class ModelBag final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelBag";

    int type = 0; // Where the item was tapped: 0 in the bag, 1 in a hero's slot. Nothing here reads it.
    Ref<EquipData> select;
    Ref<EquipData> roleEquip_Select; // The slot whose pop-up was opened last.
    String framentId; // Item whose sources are shown.
    Value description; // What the tooltip describes: a record of an item, hero, unit or skill, or a table
                       // with "id".
    Point descPoint; // Where the press began that opened the tooltip, on the stage.
    Value selectItem; // The marked cell of the bag.
    int batchSize = 0; // Items fed to heroes and not sent yet. CommandBag keeps it; the hero cells read it.
};
