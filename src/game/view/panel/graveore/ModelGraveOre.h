#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

// Tomb mining: the player's own mine, and the robbery of others. The server pays; the amounts here are
// estimates from the player's state.
class ModelGraveOre final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelGraveOre";

    static constexpr const char* FROM_FIGHT = "from_fight";
    static constexpr const char* FROM_GRAVEORE = "from_graveore";
    static constexpr std::string_view GRAVEORE_TAG = "graveore_tag";

    // States
    static constexpr const char* GRAVE_FIND_START = "grave_find_start";
    static constexpr const char* GRAVE_FIND_ING = "grave_find_ing";
    static constexpr const char* GRAVE_FIND_END = "grave_find_end";
    static constexpr const char* GRAVE_ROBBERY_START = "grave_robbery_start";
    static constexpr const char* GRAVE_ROBBERY_ING = "grave_robbery_ing";

    struct Amount {
        String type; // A currency or an item.
        int num;
        bool operator==(const Amount&) const = default;
    };
    using Amounts = std::vector<Amount>;

    String currentId; // Chosen duration, in minutes.
    int teamIndex = 0; // Of the target's teams, the one to attack.
    bool robSuccess = false; // Of the last robbery.
    String openPanelFrom;
    bool openFindingPanelBtnStatus = false; // The mine has just begun.
    int beRobberyNum = 0; // Robberies that the mine has suffered.
    bool playFindMc = false; // A search is due or running.
    String robberyType; // What the robbery arrow shows.

    const String& progressType() const { return m_progressType; } // What the mining arrow shows.
    void setProgressType(const String& state);

    Value getGraveCfg() const;
    void checkTag() const; // Tells the menu whether there is something to see.
    bool hasNewReports() const;

    // The player's mine
    String getCurrentFindType() const;
    bool findIsFinish() const; // Its time is up.
    int hours() const; // Whole ones, of its duration.
    double secondsLeft() const; // Not a number without a beginning.
    String getLastTimeNum() const;
    double getCreateTimeRate() const; // The elapsed share.
    Amounts getCurGet() const; // So far, less what was robbed.
    Amounts getExtraGet() const;
    Amounts getCreateSpeed() const; // Per hour.
    bool getUserIsCanBackFromFind() const; // It may be given up.
    int getFindGetDouble(const String& modeKey) const; // 2 or 1
    bool checkHaveDouble() const;

    // Robbery
    Value target() const; // Empty without one.
    Amounts loot() const; // What robbing it takes.
    static Value sortObject(const Value& map); // Copies of the teams as a list, each with its key as "index".
    int getCanBattleIndex() const; // The key of the team to attack, or -1.
    bool checkIsSuccess() const { return getCanBattleIndex() == -1; }
    String getCurrentRobberyType() const
    {
        return checkIsSuccess() ? GRAVE_ROBBERY_START : GRAVE_ROBBERY_ING;
    }
    bool checkRequireServer() const { return checkIsSuccess(); } // A new search is needed.
    bool checkIsInBattle() const { return !target()["battle_t"].isNone(); }
    bool checkSearchTeamIsOver() const; // The target was not attacked in time.
    bool checkBattleTimeIsOver() const; // The robbery has begun, and its time is up.
    bool isTargetLive() const
    {
        return !checkIsSuccess() && !checkSearchTeamIsOver() && !checkBattleTimeIsOver();
    }
    int battlesInAll() const;
    int battlesLeft() const;
    bool checkCanRobbery() const { return battlesLeft() <= 0; } // True when it can NOT.
    int getRobberyPayNum() const; // Gold for the next search.

private:
    String m_progressType;
};
