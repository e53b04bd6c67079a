#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

#include <optional>

class Container;

// The rules of the spending ranking, and the player's place in it while the hub is open.
class ModelRank final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelRank";

    static constexpr const char* RANK_CONSUME_COST = "consume_cost";
    static constexpr const char* RANK_COMBAT_MAIN = "combat_main";
    static constexpr const char* RANK_USER_LV = "user_lv";
    static constexpr int kRewardsTab = 0, kRankingTab = 1;
    static constexpr int kNoPlace = -1;

    int currentSelect = kRewardsTab;
    Value currentRankData;
    int currentRank = kNoPlace;
    int currentScore = 0;

    void clear() override;

    Value getRankGift(int place) const; // None for a place without one.
    Value placeRewards() const; // [{reward, index}], up to the first place without one.
    std::optional<std::vector<int>> getConsumeCostArr() const; // Thresholds, rising.
    Value getConsumeCostGift() const; // By threshold.
    bool checkIsGet(int threshold) const;
    bool checkTag() const; // A tier can be claimed.

    // Pictures and digits, from their zero to the right; y 0 is their middle.
    Ref<Container> getMyRank() const;
    static Ref<Container> placeTitle(int place);
};
