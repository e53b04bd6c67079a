/*
 * Decides from configuration, player data and server time which kinds of draws are shown, which
 * type each has and when one is free. listKinds() gathers these answers into the rows that the
 * cards read, while order() and cycleOrder() work out the parameters afresh when a button is
 * pressed. owe() and settle() hold back the player data of a reply, so that it is applied once.
 */
#include "game/view/panel/openaward/ModelOpenAward.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"

namespace {

constexpr int kSummoning = 2; // Function
constexpr double kDayMs = 86'400'000;
constexpr double kLongestSeconds = 1e9;

Value rowOf(const String& id) { return gameModel().cfg_WagerNormal[id]; }
int maxCount(const String& id) { return rowOf(id)["max_free_count"].toInt(); }
double wholeSeconds(double ms) { return std::trunc(ms / 1000); }
// The configured interval is in minutes: 10 becomes 600 seconds.
double interval(const String& id) { return std::trunc(rowOf(id)["free_interval"].toNumber(0) * 60); }
// Clamped first, so that a huge or odd configured value cannot overflow the int.
int toSeconds(double value) { return numberToInt(std::clamp(value, -kLongestSeconds, kLongestSeconds)); }

// Negative while the free draw is still to come. Without a start it never is due.
int secondsDue(const String& id)
{
    const double start = userModel().attrs["wager_free_ts"][id].toNumber();
    // Shows the full interval as the wait. The minimum of 1 keeps the result negative even without
    // an interval.
    if (std::isnan(start))
        return toSeconds(-std::max(interval(id), 1.0));
    // With a start at second 1000, an interval of 600 and a server time of 1500 the result is
    // -100: a hundred seconds to go.
    return toSeconds(wholeSeconds(gameModel().serverTime) - interval(id) - wholeSeconds(start));
}

// The second kind waits until the tutorial's first hero was drawn.
int get_time(const String& id)
{
    const Value awaited = systemConstant("wager_guide")["w1"];
    if (id == "w2" && !awaited.isEmpty() && !userModel().avatars[Tools::getRandomElement(awaited)])
        return toSeconds(-systemConstant("wager_guide_time").toNumber(0) * 60);
    return secondsDue(id);
}

int typeOf(const String& id)
{
    const ModelGame& game = gameModel();
    const bool hasCycle = game.cfg_WagerCycle[id].toBool();
    const Value windows = game.cfg_WagerFestival[id];
    if (!windows)
        return hasCycle ? ModelOpenAward::kCycle : ModelOpenAward::kNormal;

    const double now = wholeSeconds(game.serverTime);
    const auto moment = [](const Value& date) { return wholeSeconds(Tools::instantOf(date)); };
    int type = ModelOpenAward::kNormal;
    for (const Value& window : windows.items()) {
        // Both ends are exclusive, so the very second of the start is not yet part of the
        // festival.
        if (moment(window["start_time"]) < now && now < moment(window["end_time"]))
            type = ModelOpenAward::kFestival;
        else if (hasCycle)
            type = ModelOpenAward::kCycle;
    }
    return type;
}

Value orderOf(const String& id, int times, int free)
{
    const Value row = rowOf(id);
    // A free draw skips the check of the purse. For a paid one the price must match the number of
    // draws.
    if (!free
        && !userModel().checkCurrency(row["price"][times == 1 ? 0 : 1].toInt(), row["pay_type"].toText()))
        return {};
    return Value::record({ { "wager_id", id }, { "times", times }, { "free", free } });
}

}

int ModelOpenAward::usedCount(const String& id) { return userModel().attrs["wager_free_count"][id].toInt(); }

bool ModelOpenAward::hasFreeDraws(const String& id)
{
    const bool hasTimer = !std::isnan(userModel().attrs["wager_free_ts"][id].toNumber());
    return hasTimer && (maxCount(id) > 0 || interval(id) > 0);
}

int ModelOpenAward::checkIsFree(const String& id)
{
    // A maximum, where there is one, decides alone: with 2 of 2 used nothing is free, however long
    // the interval has passed. Without one, an interval is enough.
    const bool hasOneLeft = maxCount(id) > 0 ? usedCount(id) < maxCount(id) : interval(id) > 0;
    return hasOneLeft && secondsDue(id) > 0 ? 1 : 0;
}

// The third kind always names its price, unless it has a number of free draws.
bool ModelOpenAward::isShownFree(const String& id)
{
    return (id != "w3" || maxCount(id) > 0) && checkIsFree(id) != 0;
}

bool ModelOpenAward::checkAllTag() const
{
    const auto isDue = [](const String& id) {
        const int used = usedCount(id);
        return (used == 0 || used < maxCount(id)) && id != "w3" && id != "w4"
            && userModel().vip_Lv >= rowOf(id)["vip_lv"].toInt() && secondsDue(id) >= 0;
    };
    return userModel().getUnlock(kSummoning)
        && std::ranges::any_of(gameModel().cfg_WagerNormal.keys(), isDue);
}

Value ModelOpenAward::listKinds()
{
    const int vip = userModel().vip_Lv;
    std::vector<Value> kinds;
    for (const String& id : gameModel().cfg_WagerNormal.keys()) {
        const Value row = rowOf(id);
        if (!row.isRecord() || row["vip_show"].toInt() > vip)
            continue;
        const int time = get_time(id);
        // Written into the configuration row itself, so whoever reads that row later sees these
        // values. They are a snapshot and need another call to become current.
        row.set("id", id);
        row.set("type", typeOf(id));
        row.set("time", time);
        // vip_show hides a kind, vip_lv only locks it. With 3 and 5, a player at level 4 sees the
        // card but cannot draw.
        row.set("iscan", row["vip_lv"].toInt() <= vip);
        // The time is tested as well, because the tutorial's wait for w2 can hold back a draw that
        // is otherwise free.
        row.set("isfree", time >= 0 && isShownFree(id));
        kinds.push_back(row);
    }
    std::ranges::stable_sort(kinds, {}, [](const Value& row) { return row["index"].toNumber(0); });
    return Value::list(std::move(kinds));
}

Value ModelOpenAward::cycleBonus(const String& id)
{
    const Value cycle = gameModel().cfg_WagerCycle[id], periods = cycle["wager"];
    const int length = cycle["cycle_days"].toInt();
    // Guards the division and the remainder below against zero.
    if (periods.isEmpty() || length <= 0)
        return {};
    const int days = numberToInt((gameModel().serverTime - Tools::instantOf(cycle["start_time"])) / kDayMs);
    // The periods repeat. With 3 days each and two periods, day 7 gives 7 / 3 = 2 and 2 % 2 = 0,
    // the first period again.
    return periods[days / length % periods.size()];
}

Value ModelOpenAward::order(const String& id, int times)
{
    return times == 1 ? orderOf(id, 1, checkIsFree(id)) : orderOf(id, 10, 0);
}

Value ModelOpenAward::cycleOrder(const String& id) { return orderOf(id, 1, 0); }

void ModelOpenAward::owe(const Value& delta)
{
    // An earlier draw whose reveal has not finished is credited first; overwriting it would lose
    // its delta.
    settle();
    m_owed = delta;
}

void ModelOpenAward::settle()
{
    // Emptied before it is applied, so a repeated call credits nothing twice.
    const Value delta = std::exchange(m_owed, {});
    if (!delta.isRecord() || !findModel<ModelUser>())
        return;
    userModel().setData(delta);
    announce(MainEvent::UPDATE_HEAD);
}
