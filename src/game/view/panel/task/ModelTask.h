#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

// The rules of the main and daily quests: what can be claimed now, and progress between two replies.
class ModelTask final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelTask";
    static constexpr std::string_view TAG_TASK = "tag_task";
    static constexpr std::string_view TAG_EVERYDAYTASK = "tag_everydaytask";

    // Kinds of main quests
    static constexpr const char* BATTLE_MAIN = "battle_main";
    static constexpr const char* COMBAT_MAIN = "combat_main";
    static constexpr const char* COMBAT_MIAN_TIMES = "combat_main_times";
    static constexpr const char* BATTLE_MAIN_ADVANCED = "battle_main_advanced";
    static constexpr const char* COMBAT_MAIN_ADVANCED = "combat_main_advanced";
    static constexpr const char* COMBAT_MAIN_TIMES_ADVANCED = "combat_main_times_advanced";
    static constexpr const char* LEVEL_UP = "level_up";
    static constexpr const char* WAGER_USE_ = "wager_use";
    static constexpr const char* RANK_UP_USE = "rank_up_use";
    static constexpr const char* AVATAR_NUM = "avatar_num";
    static constexpr const char* AVATAR_NUM_RANK = "avatar_num_rank";
    static constexpr const char* AVATAR_UNLOCK = "avatar_unlock";
    static constexpr const char* LEVEL_UP_V = "level_up_v";

    // Kinds of daily quests
    static constexpr const char* COMBAT = "combat";
    static constexpr const char* COMBAT_ADVANCED = "combat_advanced";
    static constexpr const char* SKILL_UP = "skill_up";
    static constexpr const char* WAGER_USE = "wager_use";
    static constexpr const char* PVE_CYCLE = "pve_cycle";
    static constexpr const char* PVP = "pvp";
    static constexpr const char* GOLD_BUY = "gold_buy";
    static constexpr const char* HORCRUX = "horcrux_exp";
    static constexpr const char* UNIVERSE = "universe_use";
    static constexpr const char* HELL = "hell";
    static constexpr const char* GRAVE = "grave";
    static constexpr const char* VIP_SWEEP = "vip_sweep";
    static constexpr const char* MON_CARD = "mon_card";
    static constexpr const char* LUNCH = "lunch";
    static constexpr const char* SUPPER = "supper";
    static constexpr const char* MIDNIGHT_FOOD = "midnight_food";

    static constexpr int kQuests = 12, kDailyQuests = 15; // Functions of the unlock table.
    static constexpr int kStep = 0, kProgress = 1, kIsOpen = 2; // Of a main quest's record,
    static constexpr int kCounter = 0, kIsClaimed = 1; // and of a daily one's.
    static constexpr int kMainTab = 0, kDailyTab = 1;

    // What the pop-up shows
    Value task = Value::list(), everytask = Value::list(); // Rows.
    int tableIndex = kMainTab;
    // The row claimed last, and its kind. Nothing goes by them, nor by the rows' `selectindex`: a reply finds
    // its row by the kind that it echoes.
    int taskdoneindex = 0;
    String taskdonetype;
    Value times = Value::list(); // Meals: [first hour, end hour, kind].

    bool getTaskIsComplete(const String& kind) const;
    bool getEverydayTaskIsComplete(const String& kind) const;
    bool checkTaskIsComplete() const; // Any main quest.
    bool checkEverytaskIsComplete() const; // Any daily quest.
    void checkAllTag() const; // Tells the menu whether anything can be claimed.

    // Progress until the server's next count
    static void addDaily(std::string_view kind, int times = 1); // If the player has that daily quest.
    // Won battles that count for the current step. The stage is its chapter and its place there.
    void updateTask(const String& type, int index, int times = 1) const;
    void updateCombatmainadvance(const String& id, int index, int times = 1) const;
    void updateCombatmaintimesadvance(const String& id, int index, int times = 1) const;

    // Rows of the lists: ModelTaskRows.cpp
    static Value mainRow(const String& kind); // Of its current step; none while that is not on offer.
    static Value mainRows();
    Value dailyRows();
    Value nextMealRow(); // The one being served or the next one; none after the last.
    static bool isDailyRowClaimable(const Value& row);
    static bool isServed(const Value& hours); // Now, by the device's time zone.
    static int dailyAmount(const String& kind, const Value& amount); // Some gifts grow with the VIP level.
    static void renumber(const Value& rows);
    static int placeOf(const Value& rows, const Value& kind); // -1 when it has no row.

private:
    bool isOpen(const String& kind) const;
    static void addProgress(const String& kind, const String& battleId, int index, int times);
};
