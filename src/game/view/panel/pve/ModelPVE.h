#pragma once

#include "game/base/ModelBase.h"
#include "platform/display/Geometry.h"
#include "platform/value/Value.h"

// The battle that is chosen or under way: its mode, its stage, and the seats of its line-up; what the
// campaign's screens show when they come back from it; and how far the player has come. A frontier is the
// first stage that is not passed yet. Progress is read from the player at each call.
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

    // Where the player came from
    static constexpr const char* FROM_PVE = "from_pve"; // The city's gate.
    static constexpr const char* FROM_TASK = "from_task";
    static constexpr const char* FROM_DROP = "from_drop"; // The sources of an item.
    static constexpr const char* FROM_NULL = "from_null"; // Of a stage record that tells none.
    static constexpr const char* FROM_CYCLE = "from_cycle";

    static constexpr int kAnySex = 2;
    static constexpr int kAllStars = 3;
    static constexpr const char* kNewStars = "new_stars"; // In a stage record: they have still to be seen.
    static constexpr int kDaysOfAWeek = 7;

    int type = NORMAL;
    int signType = 0; // Sub-mode.
    Value select; // The stage to fight; its "id" is read.
    String battleId; // Chapter on screen.
    Value teamDisn = Value::list({ 3, 2 }); // Seats: [front, bench].
    Value currentItem; // The line-up as getCurrentTeamIds last read it.
    Value cycleSel; // Row of the chosen weekday dungeon.
    Value cycleArr = Value::list(); // Rows of the dungeon list while it shows. Nothing here reads it.
    int sex = kAnySex; // Heroes that may take part.
    String aid; // Hero of the rank-up trial.

    // World map
    String pveFrom = FROM_PVE;
    int m_pre_select_type = NORMAL; // The last tab.
    bool m_map_mc = true; // The next change of tab scrolls, and does not jump.
    bool m_scrollIsScrolling = false;
    int m_max_x = 0, m_current_x = 0; // Of the rightmost marker, and of the frontier's.

    // Stage strip and card
    String combatId; // Stage on the card,
    int m_combat_selectIndex = 0; // and its slot.
    Value m_showCombatArr = Value::list(); // Stage ids that the chapter lists,
    Value m_CombatData = Value::list(); // and those of them that have an icon.
    String m_drop_combat; // Stage chosen among an item's sources, for others to read.
    bool m_isMoved = false; // Cards are sliding.
    bool m_change_type = false; // Into another chapter.
    bool m_equipSpr_isMoved = false; // This touch moves the drops, not the card.
    bool m_sweep_one = false;

    // What the last battle did, for the screens that come back after it
    Value m_selectBattle; // Record of the chapter on screen.
    Value m_preSelect; // The stage that was fought.
    bool isCombatFirst = true; // The stage was not passed before.
    bool m_playStarMc = false; // New stars of a big stage appear.
    bool m_isPlayMc = false; // The frontier moves on.
    bool m_backFromBattle = false;
    bool m_changeToMap = false; // A chapter has opened.
    Value sweepReward = Value::list(); // For each sweep a list of {item id: count}, one of them, or none.
    Value expReward = Value::record();

    // Arena
    Value pvpConfig;
    int pvpMax = 0; // Battles a day.
    double pvpTime = 0; // Seconds of cool-down left.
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
    void resetValue(); // The origin, and whatever waits to be animated.

    bool isCampaign() const { return type == NORMAL || type == ADVANCED; }
    bool isAnimating() const { return m_isMoved || m_playStarMc; } // Strip and card take no input meanwhile.
    Value getCurrentTeamIds(bool isUpdate = false);

    // Chapters and stages: ModelPVE.cpp
    static int battleId2Int(std::string_view battleId); // "B12" is chapter 12.
    // Big stages carry stars, elite tries and listed drops.
    static bool isCombat_B(std::string_view combatId);
    static String getPreBattleId(const String& battleId); // The first one stays.
    String getAfterBattleId(const String& battleId) const; // The last one stays.
    String getMaxBattleId() const;
    String getMaxBattleIdByLv() const; // Empty when the level reaches none.
    Value sortCfgBattleId() const; // [{index, battle_id}]
    Value getBattleInfoFromCfg() const; // Rows with their index and battleId, in order.
    Point getBattleCfgPosByBattleId(const String& battleId) const;
    Value getBattleIDByCombatIdIndex(const String& combatId) const; // {battle_id, index}, or none.
    String getCombatIdByBattleAndIndex(const String& battleId, int index) const;
    // Position among the chapter's big stages; for any other stage the first gives 0, the second -1.
    int getStarIndexByBattleId(const String& battleId, const String& combatId) const;
    int getIndexByBigCombat(const String& combatId, const String& battleId = {}) const;
    bool checkBattleIdIsFirst(const String& battleId) const;
    bool checkBattleIdIsEnd(const String& battleId) const;
    bool checkBattleIdIsMaxAtAll(const String& battleId) const; // Beyond the last chapter.
    bool checkBattleIdIsMax(const String& battleId) const; // The level reaches no later one.
    bool checkBattleIdIsOpenByLv(const String& battleId) const; // Exists, and the player's level suffices.
    bool checkBattleIsOpen(const String& battleId) const { return checkBattleIdIsOpenByLv(battleId); }

    // Progress; the mode is NORMAL or ADVANCED: ModelPVEProgress.cpp
    Value getUserBattleId(int mode) const; // {battle_ID, battle_Index, combat_Index, combat_ID}
    bool checkBattleIdIsFinished(const String& battleId, int mode) const;
    bool checkBattleCanChange(const String& battleId, int mode) const; // The strip may enter it.
    bool checkCombatIdIsPass(const String& combatId, int mode) const;
    bool checkCombatIsPassByCombatId(const String& combatId, int mode) const; // Or is the frontier.
    bool checkCombatIdIsOpen(const String& combatId, int mode) const; // The same, and the mode is open.
    bool isFrontier(const String& combatId) const; // Of the current mode.
    // The chapter, with the player's stars and tries by stage if a mode is given. None for an unknown one.
    Value getBattleInfoByID(const String& battleId, int includeUserData = -1) const;
    Value getCombatInfoByID(const String& combatId, int mode) const; // None for an unknown one.
    Value getDefaultSelectCombatData(const String& battleId) const;
    Value getCombatStarAndCount(const String& combatId, int mode) const; // {star, advanced_count}
    int getLastCount(const String& combatId, int mode) const; // Elite tries left today.
    bool checkFullStarPass(const String& battleId, int mode) const;
    bool checkHadGetGift(const String& battleId, int mode) const;
    bool checkCombatIsInActivity(const String& combatId, int mode, std::string_view key) const;
    double getActivityCount(std::string_view id, std::string_view key) const; // A factor.

    // Weekday dungeons and arena: ModelPVEModes.cpp
    static Value getCycleIds(); // Of both groups.
    static int getWeekday(); // Of the server's clock; 0 is Sunday.
    double getCDTime() const; // Milliseconds of the chosen dungeon's cool-down; -1 is none.
    String getOPenTime() const; // Empty when it is open today, or never.
    int getOPenTimeInt() const; // Days until it opens; a week if it never does.
    bool checkGraveTag() const; // A dungeon can be entered now.
    bool isPvpBuy() const; // No battle is left today.
    Value getRankGift(int rank) const;
    int getRankGiftMark(int rank) const;
};
