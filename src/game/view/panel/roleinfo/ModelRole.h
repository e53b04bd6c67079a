#pragma once

#include "game/base/ModelBase.h"
#include "game/data/AvatarData.h"

// Which hero the hero screens show, and what their tabs hand each other. Spellings are given.
class ModelRole final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelRole";

    Ref<AvatarData> select;
    Ref<AvatarData> selectOld; // Before the last change.
    int index = 0; // Of `select` in the list.
    std::vector<Ref<AvatarData>> list; // What the arrows walk through.
    std::vector<Ref<AvatarData>> lock; // Not recruited, with fragments in the bag.
    String type; // Tab of the next opening; empty is the equipment.
    int clickIndex = 0; // Equipment slot tapped last.
    bool dressRank = false; // The rank-up animation is due.
    std::vector<int> dressId; // Slots whose put-on animation is due.

    void clear() override
    {
        dressId.clear();
        dressRank = false;
    }
    void initRoleList();
    int getIndex(std::string_view id) const; // -1 when missing.
};
