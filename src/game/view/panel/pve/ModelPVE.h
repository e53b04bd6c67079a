#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

// The battle that is chosen or under way: its mode, its stage, and the seats of its line-up. Spellings are
// given.
class ModelPVE final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelPVE";

    // Battle modes
    static constexpr int GUIDE = -2; // The first tutorial battle.
    static constexpr int FIGHT = -1; // A test battle.
    static constexpr int NORMAL = 0; // Campaign.
    static constexpr int ADVANCED = 1; // Elite campaign.
    static constexpr int GRAVE = 2; // Weekday dungeon.
    static constexpr int GRAVEORE = 3; // Tomb mine. Sub-mode 0: three teams on guard; 1: a robbery.
    static constexpr int DEVIL = 4; // Rank-up trial of one hero.
    static constexpr int PVP = 5; // Arena. Sub-mode 0: attack; 1: defence.
    static constexpr int HELL = 6;

    static constexpr int kAnySex = 2;

    int type = NORMAL;
    int signType = 0; // Sub-mode.
    Value select; // The stage to fight; its "id" is read.
    String battleId; // Chapter on screen.
    Value teamDisn = Value::list({ 3, 2 }); // Seats: [front, bench].
    Value cycleSel; // Row of the chosen weekday dungeon.
    int sex = kAnySex; // Heroes that may take part.
    String aid; // Hero of the rank-up trial.

    void clear() override;

    static int battleId2Int(std::string_view battleId); // "B12" is chapter 12.
    static bool isCombat_B(
        std::string_view combatId); // Big stages carry stars, elite tries and listed drops.
};
