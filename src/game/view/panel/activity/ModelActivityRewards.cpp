/*
 * Works out which rewards are due, claimed or next, from the gift settings and the player's
 * records. tiersOf and claimedOf hide that login days and amount tiers are stored differently, and
 * thresholdsOf turns gift keys into the sorted goals that the searches rely on. nextGoal then
 * picks one goal, which getGift turns into a reward and getNextNum into a number. Records can
 * outlive their period, so the amount-based counts first compare the record's stamp with the
 * current start.
 */
#include "game/view/panel/activity/ModelActivity.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"

namespace {

constexpr double kMinuteMs = 60'000;

Value recordOf(const String& type) { return userModel().attrs[type]; }
bool hasAmountTiers(const String& type)
{
    return type == ModelActivity::kRecharge || type == ModelActivity::kSpending;
}

// What a dated kind gives in this period.
Value periodGifts(const String& type)
{
    const String key = ModelActivity::dateKey(type);
    const Value settings = ModelActivity::settingsOf(type);
    if (key.empty())
        return {};
    // Gifts are keyed by the start date, such as "2015-03-01"; a period without an entry of its
    // own falls back to error_gift.
    return settings["gift"][key] ? settings["gift"][key] : settings["error_gift"];
}

Value loginGifts() { return ModelActivity::settingsOf(ModelActivity::kLogin)["gift"]; }
int loginDays() { return recordOf(ModelActivity::kLogin)[0].toInt(); }
Value claimedOf(const String& type)
{
    // The login record is a list with the day count at 0 and the claimed days at 1. Amount tiers
    // keep their claimed thresholds in "r", while the spend gift keeps a plain count there, so it
    // must not come through here.
    return type == ModelActivity::kLogin ? recordOf(type)[1] : recordOf(type)["r"];
}
Value tiersOf(const String& type) { return type == ModelActivity::kLogin ? loginGifts() : periodGifts(type); }

// Position of the first tier that is reached and not claimed; -1 without one.
int firstDue(const String& type)
{
    const auto thresholds = ModelActivity::thresholdsOf(periodGifts(type));
    const auto due = std::ranges::find_if(thresholds, [&](int threshold) {
        return threshold <= recordOf(type)["n"].toNumber() && !claimedOf(type).holds(threshold);
    });
    return due == thresholds.end() ? -1 : static_cast<int>(due - thresholds.begin());
}

double spendGiftsLeft(double cost)
{
    const Value record = recordOf(ModelActivity::kSpendGift);
    // With 250 recharged, a cost of 100 and one gift taken, floor(2.5) - 1 leaves 1. A cost of
    // zero gives 0 instead of a division by zero.
    return cost > 0 ? std::floor(record["n"].toNumber(0) / cost) - record["r"].toNumber(0) : 0;
}

}

std::vector<int> ModelActivity::thresholdsOf(const Value& tiers)
{
    std::vector<int> thresholds;
    for (const auto& [key, gift] : tiers.entries()) {
        // Entries without a gift or with a key that is no number are not tiers, so they must not
        // count as goals.
        if (gift && !std::isnan(key.toNumber()))
            thresholds.push_back(key.toInt());
    }
    // The callers take the front as the lowest goal and run upper_bound on the result; both need
    // this order.
    std::ranges::sort(thresholds);
    return thresholds;
}

int ModelActivity::nextGoal(const String& type) const
{
    if (type == kLogin) {
        const int day = getLoginIndex();
        // With gifts on days 1, 3 and 7 and day 1 claimed, getLoginIndex gives 2, which has no
        // gift, so the goal moves on to 3.
        return checkLoginGift(day) ? day : checkLoginNextIndex(day);
    }
    const auto thresholds = getAmassBuyCostPriceArr(type);
    // A record from another period says nothing about this one, so the player starts again at the
    // lowest tier.
    if (!thresholds.empty() && !checkAmassBuyCostIsCanGetReward(type))
        return thresholds.front();
    return getAmassBuyNextIndex(type, /*isSelectId*/ true);
}

Value ModelActivity::getGift(const String& type) const
{
    if (type == kSpendGift)
        return periodGifts(type)[1];
    return type == kLogin || hasAmountTiers(type) ? tiersOf(type)[nextGoal(type)] : Value();
}

int ModelActivity::getNextNum(const String& type) const
{
    if (type == kSpendGift)
        return gameModel().getMoney(getSpendGiftCost());
    if (type == kRecharge)
        return gameModel().getMoney(nextGoal(type));
    return type == kLogin || type == kSpending ? nextGoal(type) : 0;
}

Value ModelActivity::getGiftAll(const String& type) const
{
    const Value rows = Value::list();
    if (!settingsOf(type)["gift"] || (type != kLogin && !hasAmountTiers(type)))
        return rows;
    const Value tiers = tiersOf(type);
    const auto goals = thresholdsOf(tiers);
    int met = getAmassBuyCostMeet(type), claimed = claimedOf(type).size();
    if (type == kLogin) {
        // Goals 1, 3 and 7 with five days logged in give met = 2, as upper_bound lands on 7.
        met = static_cast<int>(std::ranges::upper_bound(goals, loginDays()) - goals.begin());
        claimed = std::min(claimed, met);
    } else if (!checkAmassBuyCostIsCanGetReward(type)) {
        // getAmassBuyCostMeet has already given 0 for such a record, so every row comes out as not
        // met.
        claimed = 0;
    }
    // Claims take the lowest tier, so the claimed ones are the first.
    for (const int goal : goals) {
        // rows.size() is the position of the row being added. With claimed = 1 and met = 3, four
        // tiers become claimed, met, met and not met.
        const int state = rows.size() < claimed ? kClaimed : rows.size() < met ? kMet : kNotMet;
        rows.push(Value::record({ { "index", goal }, { "gift", tiers[goal] }, { "type", state } }));
    }
    return rows;
}

bool ModelActivity::checkIsGetAll(const String& type) const
{
    // Only the counts are compared, so a kind with no tiers counts as fully claimed.
    return (type == kLogin || hasAmountTiers(type)) && claimedOf(type).size() >= getGiftAll(type).size();
}

// The gift for each recharge

double ModelActivity::getSpendGiftCost() const { return periodGifts(kSpendGift)[0].toNumber(0); }

bool ModelActivity::checkIsCanGetReward() const { return checkAmassBuyCostIsCanGetReward(kSpendGift); }

bool ModelActivity::checkSpendGiftIsGet() const
{
    return settingsOf(kSpendGift)["cost"] && spendGiftsLeft(getSpendGiftCost()) <= 0;
}

int ModelActivity::GetSpendGiftNum() const
{
    if (!settingsOf(kSpendGift)["cost"] || !checkIsCanGetReward())
        return 0;
    // More gifts taken than the amount now covers would give a negative rest; it is reported as 0.
    return std::max(numberToInt(spendGiftsLeft(getSpendGiftCost())), 0);
}

// Tiers of recharge and of spending

bool ModelActivity::checkAmassBuyCostIsCanGetReward(const String& type) const
{
    const Value stamp = recordOf(type)["t"];
    const double start = Tools::instantOf(settingsOf(type)["start_time"]);
    // Both instants are cut to whole minutes, so for a start at 00:00:00 a stamp of 00:00:42
    // matches and one of 00:01:00 does not. A record without a stamp counts as current.
    return stamp.isNone() || std::floor(stamp.dateMs() / kMinuteMs) == std::floor(start / kMinuteMs);
}

std::vector<int> ModelActivity::getAmassBuyCostPriceArr(const String& type) const
{
    return thresholdsOf(periodGifts(type));
}

// Position 0 is also the answer when nothing is due; checkAmassBuyGiftCanGet tells the two apart.
int ModelActivity::getAmassBuyIndex(const String& type) const { return std::max(firstDue(type), 0); }

bool ModelActivity::checkAmassBuyGiftCanGet(const String& type) const { return firstDue(type) >= 0; }

int ModelActivity::getAmassBuyCostMeet(const String& type) const
{
    const double amount = recordOf(type)["n"].toNumber(0);
    if (amount <= 0 || !checkAmassBuyCostIsCanGetReward(type))
        return 0;
    return static_cast<int>(std::ranges::count_if(
        getAmassBuyCostPriceArr(type), [=](int threshold) { return threshold <= amount; }));
}

int ModelActivity::getAmassBuyNextIndex(const String& type, bool isSelectId) const
{
    const auto thresholds = getAmassBuyCostPriceArr(type);
    if (thresholds.empty())
        return 0;
    const Value claimed = claimedOf(type);
    auto next = thresholds.end() - 1;
    if (claimed.size() < std::ssize(thresholds)) {
        // The search stops before the last tier, which is thus the answer when no earlier one
        // fits. With tiers 100, 500 and 1000, an amount of 600 and 100 claimed, it stops at 500,
        // the second tier.
        next = std::find_if(thresholds.begin(), next, [&](int threshold) {
            return recordOf(type)["n"].toNumber(0) < threshold || !claimed.holds(threshold);
        });
    }
    return isSelectId ? *next : static_cast<int>(next - thresholds.begin()) + 1;
}

Value ModelActivity::getAmassBuyGift(const String& type) const { return periodGifts(type)[nextGoal(type)]; }

// Days of logging in

int ModelActivity::getLoginIndex() const
{
    if (recordOf(kLogin).isNone())
        return 0;
    const Value claimed = claimedOf(kLogin);
    if (claimed.isEmpty())
        return 1;
    // Takes the last entry as the latest claim, so the list must be in the order of claiming.
    // Adding in double keeps the sum from overflowing an int.
    const int last = claimed[claimed.size() - 1].toInt(), next = numberToInt(last + 1.0);
    // Once every gift is claimed and the next day has none, the index stays on the last day
    // instead of running past the end.
    return !checkLoginGift(next) && claimed.size() >= std::ssize(thresholdsOf(loginGifts())) ? last : next;
}

bool ModelActivity::checkLoginGift(int index) const { return loginGifts()[index].toBool(); }

int ModelActivity::checkLoginNextIndex(int index) const
{
    const auto days = thresholdsOf(loginGifts());
    // Ending the search one short keeps the result valid: with days 1, 3 and 7, an index of 9
    // gives 7.
    return days.empty() ? 0 : *std::upper_bound(days.begin(), days.end() - 1, index);
}

bool ModelActivity::checkLoginIsCanGet(int index) const { return loginDays() >= index; }

bool ModelActivity::checkLoginGiftIsGet() const
{
    const Value claimed = claimedOf(kLogin);
    // Gifts for days still ahead do not count: after five days with gifts on 1, 3 and 7, claiming
    // 1 and 3 is enough.
    return loginDays() != 0 && !claimed.isEmpty()
        && std::ranges::all_of(
            thresholdsOf(loginGifts()), [&](int day) { return day > loginDays() || claimed.holds(day); });
}
