#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

// Tomb mining: the player's own mine, and the robbery of others.
class ModelGraveOre final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelGraveOre";

    static constexpr const char* FROM_FIGHT = "from_fight";
    static constexpr const char* FROM_GRAVEORE = "from_graveore";
    static constexpr std::string_view GRAVEORE_TAG = "graveore_tag";

    String currentId; // Chosen duration, in minutes.
    int teamIndex = 0; // Of the target's teams, the one to attack.
    bool robSuccess = false; // Of the last robbery.
    String openPanelFrom;
    bool openFindingPanelBtnStatus = false; // The mine has just begun.

    bool findIsFinish() const; // The mine's time is up.
    String getCurrentFindType() const; // "grave_find_start", "grave_find_ing" or "grave_find_end"
    bool checkSearchTeamIsOver() const; // The target was not attacked in time.
    bool checkBattleTimeIsOver() const; // The robbery has begun, and its time is up.
    void checkTag() const; // Tells the menu whether there is something to see.
};
