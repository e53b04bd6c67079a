/*
 * Works out the state of the mine and of the robbery on demand from the user's attributes, the
 * "grave" constants and the server time. For the mine, elapsed time against duration gives the
 * state and the share dug, and the share gives the yield. For the robbery, the target's teams and
 * two time limits tell whether it can still be attacked. Times that are missing become
 * not-a-number and fail the comparisons, so a mine or target without one does not count as run
 * out.
 */
#include "game/view/panel/graveore/ModelGraveOre.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"

#include <cmath>

namespace {

using Amounts = ModelGraveOre::Amounts;

// Positions in limit_time, whose entries are minutes.
constexpr int kSearchLimit = 0, kBattleLimit = 1;
constexpr double kMinuteMs = 60'000;

Value mine() { return userModel().attrs["grave"]; }
// mode is the duration in minutes: 240 gives 14,400,000 ms.
double durationMs() { return mine()["mode"].toInt() * kMinuteMs; }
// Not a number without a beginning, so that no comparison holds.
double elapsedMs() { return gameModel().serverTime - mine()["t"].toNumber(); }

// Never without a beginning.
bool hasRunOut(const Value& since, int limit)
{
    const double minutes = systemConstant("grave")["limit_time"][limit].toNumber(0);
    return gameModel().serverTime >= since.toNumber() + minutes * kMinuteMs;
}

// 100 × 0.07 is a little more than 7.
int roundUp(double amount) { return numberToInt(std::ceil(roundTo(amount, 6))); }

void putFirst(Amounts& amounts, std::string_view type)
{
    // The partition is stable, so the other types keep their order; a type that is absent changes
    // nothing.
    std::ranges::stable_partition(amounts, [type](const auto& amount) { return amount.type == type; });
}

// Of each output that grows with time, gold first.
Amounts scaledOutput(const std::function<int(double whole)>& scale)
{
    // Types named in output_extra_base are skipped here, because getExtraGet lists them unscaled.
    const Value extras = systemConstant("grave")["output_extra_base"];
    Amounts amounts;
    for (const auto& [type, whole] : mine()["output"].entries())
        if (!extras.has(type))
            amounts.push_back({ type.toText(), scale(whole.toNumber(0)) });
    putFirst(amounts, "gold");
    return amounts;
}

}

void ModelGraveOre::setProgressType(const String& state)
{
    m_progressType = state;
    if (state == GRAVE_FIND_END)
        checkTag();
}

Value ModelGraveOre::getGraveCfg() const { return systemConstant("grave"); }

void ModelGraveOre::checkTag() const { announceTag(GRAVEORE_TAG, findIsFinish() || hasNewReports()); }

bool ModelGraveOre::hasNewReports() const
{
    // Either sign is enough; PanelBattleInfo resets both when it opens.
    const ModelUser& user = userModel();
    return user.graveTimeOld != user.graveTime || user.graveTag;
}

// The player's mine

String ModelGraveOre::getCurrentFindType() const
{
    // The empty mine has to be caught first. Without a beginning findIsFinish is false, and it
    // would pass for a running one.
    if (mine().isEmpty())
        return GRAVE_FIND_START;
    return findIsFinish() ? GRAVE_FIND_END : GRAVE_FIND_ING;
}

bool ModelGraveOre::findIsFinish() const { return elapsedMs() >= durationMs(); }

// Rounded down: 90 minutes give 1, and 30 give 0.
int ModelGraveOre::hours() const { return mine()["mode"].toInt() / 60; }

// Negative once the time is up; getLastTimeNum shows that as 0.
double ModelGraveOre::secondsLeft() const { return (durationMs() - elapsedMs()) / 1000; }

String ModelGraveOre::getLastTimeNum() const
{
    if (const double left = secondsLeft(); !std::isnan(left))
        return Tools::formatTime(std::max(left, 0.0));
    Tools::debug({ "the mine has no time of beginning" });
    return {};
}

double ModelGraveOre::getCreateTimeRate() const
{
    // Handling the finished mine first keeps the share from passing 1 and a duration of 0 from
    // being divided by. 60 of 240 minutes give 0.25; a beginning that is missing or still ahead
    // gives 0.
    if (findIsFinish())
        return 1;
    return elapsedMs() > 0 ? roundTo(elapsedMs() / durationMs(), 3) : 0;
}

Amounts ModelGraveOre::getCurGet() const
{
    // A robbery costs a fraction of the whole yield, not of the part dug so far, and a robbed mine
    // keeps a minimum. Say the whole is 1000, fail 0.1, fail_min_base 0.3 and half the time is
    // gone: two robberies leave 500 - 200 = 300, while four leave 100, which is raised to 300. An
    // unrobbed mine gets no minimum.
    const double share = getCreateTimeRate(), lost = getGraveCfg()["fail"].toNumber(0) * beRobberyNum;
    const double kept = getGraveCfg()["fail_min_base"].toNumber(0);
    return scaledOutput([&](double whole) {
        const int amount = roundUp(whole * share - whole * lost);
        return beRobberyNum > 0 ? std::max(amount, roundUp(whole * kept)) : amount;
    });
}

Amounts ModelGraveOre::getExtraGet() const
{
    const Value output = mine()["output"];
    Amounts amounts;
    // Extras are listed in full from the beginning, untouched by time or robberies.
    for (const String& type : getGraveCfg()["output_extra_base"].keys())
        if (output.has(type))
            amounts.push_back({ type, output[type].toInt() });
    putFirst(amounts, "coin");
    return amounts;
}

Amounts ModelGraveOre::getCreateSpeed() const
{
    // A mine shorter than an hour shows 0, as it would otherwise divide by zero. 1000 over 3 hours
    // gives 333.
    return scaledOutput([this](double whole) { return hours() > 0 ? numberToInt(whole) / hours() : 0; });
}

bool ModelGraveOre::getUserIsCanBackFromFind() const
{
    // The mine is locked just after it begins, up to and including the bound set for its duration.
    // With a bound of 10, a mine 5 minutes old cannot be given up and one 11 minutes old can.
    const double boundMs = getGraveCfg()["detail"][mine()["mode"]][0].toNumber(0) * kMinuteMs;
    return !(elapsedMs() > 0 && elapsedMs() <= boundMs);
}

int ModelGraveOre::getFindGetDouble(const String& modeKey) const
{
    // With output_double at 1, a duration not used yet gives 2 and one used once gives 1. A
    // setting of 0 turns doubling off.
    const int doubled = getGraveCfg()["output_double"].toInt();
    return doubled != 0 && userModel().attrs["grave_use_count"][modeKey].toInt() < doubled ? 2 : 1;
}

bool ModelGraveOre::checkHaveDouble() const
{
    return std::ranges::any_of(
        getGraveCfg()["detail"].keys(), [this](const String& key) { return getFindGetDouble(key) > 1; });
}

// Robbery

Value ModelGraveOre::target() const { return userModel().attrs["grave_battle"]; }

Amounts ModelGraveOre::loot() const
{
    Amounts amounts;
    for (const auto& [type, amount] : target()["rob_output"].entries())
        amounts.push_back({ type.toText(), amount.toInt() });
    putFirst(amounts, "coin");
    // Moved last and so placed first: the order is gold, coin, then the rest.
    putFirst(amounts, "gold");
    return amounts;
}

Value ModelGraveOre::sortObject(const Value& map)
{
    std::vector<Value> teams;
    for (const auto& [key, team] : map.entries()) {
        if (!team.isRecord())
            continue;
        // The copy keeps "index" out of the player's stored target.
        teams.push_back(team.copyValues());
        teams.back().set("index", key.toInt());
    }
    std::ranges::stable_sort(teams, {}, [](const Value& team) { return team["index"].toInt(); });
    return Value::list(std::move(teams));
}

int ModelGraveOre::getCanBattleIndex() const
{
    // Teams are tried from the lowest key up. No target means no teams and therefore -1, so
    // checkIsSuccess is also true when nothing has been searched for.
    for (const Value& team : sortObject(target()["team"]).items())
        if (team["p"].toNumber(0) != 0 && !team["o"])
            return team["index"].toInt();
    return -1;
}

bool ModelGraveOre::checkSearchTeamIsOver() const
{
    // Once the battle has begun, the search limit no longer counts and only the battle limit
    // applies.
    return !checkIsInBattle() && hasRunOut(target()["search_t"], kSearchLimit);
}

bool ModelGraveOre::checkBattleTimeIsOver() const { return hasRunOut(target()["battle_t"], kBattleLimit); }

int ModelGraveOre::battlesInAll() const
{
    const int vip = userModel().vip_Lv;
    const double extra = vip > 0 ? gameModel().cfg_Vip[vip]["grave_battle_count"].toNumber(0) : 0;
    return numberToInt(getGraveCfg()["rob_times_base"].toNumber(0) + extra);
}

int ModelGraveOre::battlesLeft() const
{
    return numberToInt(std::max(battlesInAll() - userModel().attrs["grave_battle_count"].toNumber(0), 0.0));
}

int ModelGraveOre::getRobberyPayNum() const
{
    const Value costs = getGraveCfg()["search_cost"];
    // The last cost holds for all further searches: with three entries, counts of 2 and 7 both
    // read position 2.
    return costs[std::min(userModel().attrs["grave_search_count"].toInt(), costs.size() - 1)].toInt();
}
