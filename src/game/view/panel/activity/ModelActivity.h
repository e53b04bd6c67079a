#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

// The rules of the timed activities. Every answer follows from the settings, the player's records and the
// server's clock. Instants are in ms.
class ModelActivity final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelAvtivity";

    // Kinds with rules of their own; any other is only announced.
    static constexpr const char* kLogin = "amass_login";
    static constexpr const char* kSpendGift = "spend_gift"; // A gift for each so much recharged.
    static constexpr const char* kRecharge = "amass_buy";
    static constexpr const char* kSpending = "amass_cost";
    static constexpr const char* kRanking = "consume_cost";
    static constexpr const char* kChess = "chess";

    static constexpr int kClaimed = 0, kNotMet = 1, kMet = 2; // Types of tier rows.
    static constexpr double kDayMs = 86'400'000;

    String _showGiftId; // The kind whose tiers the pop-up lists.

    // Windows: ModelActivity.cpp
    static Value settingsOf(const String& type);
    static String dateKey(const String& type); // Names the period, "2015-03-01"; empty without a start.
    static double endOf(const String& type); // Not a number without one.
    double getOverTime(const String& type) const; // When it ends; negative once it is over.
    bool checkIsInActivity(const String& type) const;
    bool checkIsColse(const String& type) const; // It has left the hub.
    bool checkIsStart(const String& type) const; // Or is announced already.
    bool checkIsAddTime(const String& type) const; // It is short enough for its times to be told.
    bool checkIsAllOver() const;

    // Red dots: ModelActivity.cpp
    bool checkIsTag(const String& type) const; // True is none.
    bool checkAllTag() const; // Of the hub's icon.
    void checkChessTag() const; // Tells the hub's tabs while the board has one.
    bool checkSpendGiftTag() const;
    bool checkAmassBuyCostTag(const String& type) const;
    bool checkAmassLoginTag() const;
    bool checkIsGuide() const; // The first day's gift waits.

    // Rewards, from here on: ModelActivityRewards.cpp
    Value getGift(const String& type) const; // The next one.
    int getNextNum(const String& type) const; // Its goal, in coins or days.
    Value getGiftAll(const String& type) const; // [{index, gift, type}]
    bool checkIsGetAll(const String& type) const;

    // The gift for each recharge
    double getSpendGiftCost() const; // Money.
    bool checkIsCanGetReward() const; // The record is of this period.
    bool checkSpendGiftIsGet() const; // None is left to claim.
    int GetSpendGiftNum() const;

    // Tiers of recharge and of spending
    bool checkAmassBuyCostIsCanGetReward(const String& type) const; // The record is of this period.
    std::vector<int> getAmassBuyCostPriceArr(const String& type) const;
    int getAmassBuyIndex(const String& type) const; // From 0; of the first one to claim. Not called here.
    bool checkAmassBuyGiftCanGet(const String& type) const;
    int getAmassBuyCostMeet(const String& type) const; // How many are reached.
    int getAmassBuyNextIndex(const String& type, bool isSelectId = false) const; // From 1, or its threshold.
    Value getAmassBuyGift(const String& type) const;
    static std::vector<int> thresholdsOf(const Value& tiers); // Rising.

    // Days of logging in
    int getLoginIndex() const; // The day after the last claimed one.
    bool checkLoginGift(int index) const;
    int checkLoginNextIndex(int index) const;
    bool checkLoginIsCanGet(int index) const;
    bool checkLoginGiftIsGet() const; // Every gift for the days so far.

private:
    int nextGoal(const String& type) const; // Key of the next tier.
};
