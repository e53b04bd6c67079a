#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

// The battle that is chosen or under way: its mode, its stage, and the seats of its line-up; what the
// campaign's screens show when they come back from it; and how far the player has come. A frontier is the
// first stage that is not passed yet. Spellings are given.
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

    // What the last battle did, for the screens that come back after it
    Value m_selectBattle; // Record of the chapter on screen.
    bool isCombatFirst = true; // The stage was not passed before.
    bool m_playStarMc = false; // New stars of a big stage appear.
    bool m_isPlayMc = false; // The frontier moves on.
    bool m_backFromBattle = false;
    bool m_changeToMap = false; // A chapter has opened.
    Value sweepReward = Value::list(); // For each sweep {item id: count}.
    Value expReward = Value::record();

    // Arena
    Value pvpList = Value::list(); // Rivals to choose from.
    Value pvpFight; // The chosen one: {rank, ruid, myteam}
    Value pvpTeam = Value::list(); // The line-up that the team pop-up shows,
    double pvpPower = -1; // and its power; -1 is none.
    int pvpRank = 0; // The rival's; after the battle the player's own.
    String pvpRuid;
    int pvpOldRank = 0;
    bool pvpUp = false; // The player's best rank so far.
    int pvpMark = 0, pvpCoin = 0; // Won.

    void clear() override;

    // Progress; the mode is NORMAL or ADVANCED.
    Value getUserBattleId(int mode) const; // {battle_ID, battle_Index, combat_Index, combat_ID}
    bool checkBattleIsOpen(const String& battleId) const; // Exists, and the player's level suffices.
    bool checkCombatIdIsPass(const String& combatId, int mode) const;
    // The chapter, with the player's stars and tries by stage if a mode is given. None for an unknown one.
    Value getBattleInfoByID(const String& battleId, int includeUserData = -1) const;
    Value getBattleIDByCombatIdIndex(const String& combatId) const; // {battle_id, index}, or none.
    static String getPreBattleId(const String& battleId); // The first one stays.
    // Position among the chapter's big stages; 0 for any other stage.
    int getStarIndexByBattleId(const String& battleId, const String& combatId) const;

    static int battleId2Int(std::string_view battleId); // "B12" is chapter 12.
    static bool isCombat_B(
        std::string_view combatId); // Big stages carry stars, elite tries and listed drops.
};
