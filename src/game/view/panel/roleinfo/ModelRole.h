#pragma once

#include "game/base/ModelBase.h"
#include "game/data/AvatarData.h"

// Which hero the hero screens show, and what their tabs hand each other.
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
    static constexpr int kStarUp = 0, kRankUp = 1;
    int upType = kStarUp; // What the confirmation asks for.
    bool dressRank = false; // The rank-up animation is due.
    std::vector<int> dressId; // Slots whose put-on animation is due.
    bool isSkinComplete = false; // While the portrait changes; the arrows wait for it.
    int expSelectindex = 0; // Row of the experience item that was used last.
    int addExp = 0; // Experience that `select` shows, but the server has not confirmed.
    int lvupNum = 0; // Levels that the last reply added beyond those shown.

    void clear() override
    {
        dressId.clear();
        dressRank = false;
    }
    void initRoleList();
    int getIndex(std::string_view id) const; // -1 when missing.
    bool checkSkillTag(const String& aid) const; // The red dot: a skill of this hero should be raised.
    void reselect(); // Keeps `select` as the old one and reads the hero anew from the player.
    void dropPreview(); // Forgets `addExp`, and what `select` shows of it.
};
