/*
 * Works out the player's energy, skill points and purchase limits, and decides whether a function
 * is open or a currency suffices. Energy and skill points are not ticked up by a timer: each call
 * derives them from a stored time and the current serverTime. Config intervals are in minutes,
 * stored times in milliseconds and waiting times in seconds. checkCurrency relies on getUnlock
 * before it offers an exchange, and setSkillPointsMax starts the skill point count afresh from
 * what the getters give.
 */
#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/utils/Amount.h"
#include "game/view/layer/game/ModelGame.h"

namespace {

constexpr double kMinuteMs = 60'000;

// Entries of "energy_config"
constexpr int kCap = 0, kCapPerLevel = 1, kMinutesPerPoint = 2, kAbsoluteCap = 3, kPurchases = 4,
              kExtraCap = 6;

constexpr int kRecharge = 31, kGoldExchange = 38; // Functions of the unlock table.
constexpr int kFirstSwitch = 105, kLastSwitch = 107; // Open or closed, whatever the level.

// Where the player is sent for more of a currency, or what the toast says.
struct Shortage {
    std::string_view type;
    int toast;
    // With 0 here there is nowhere to send the player, and the toast is the only answer.
    int gate = 0;
    int offer = 0;
    std::string_view event = {};
};
constexpr Shortage kShortages[] {
    { "gold", 20256, kGoldExchange, 20589, MainEvent::BREAK_GOLD },
    { "coin", 20257, kRecharge, 20482, MainEvent::BREAK_PAY },
    { "mark", 10143 },
    { "soul", 20748 },
    { "hell_token", 21128 },
    { "I4201", 20918 },
};

// Of the points above the regenerating cap, those that count.
int countedExtra(const Value& points)
{
    return std::min(std::max(points.toInt(), 0), systemConstant("energy_config")[kExtraCap].toInt());
}

void offerExchange(const Shortage& shortage)
{
    showQuestion(msg(shortage.offer), [event = shortage.event] { announce(event); });
}

}

// This is the cap for regeneration alone. Extra points come on top of it, up to the absolute cap
// that energyAt applies.
int ModelUser::getEnergyMax() const
{
    const Value config = systemConstant("energy_config");
    return numberToInt(config[kCap].toNumber(0) + lv * config[kCapPerLevel].toNumber(0));
}

// The reference is the time at which regeneration would have stood at 0, so a later one means
// fewer points. With 6 minutes per point, a reference 60 minutes back gives 10. The level's cap
// applies before the extra points are added, the absolute cap after.
int ModelUser::energyAt(double reference, const Value& extra) const
{
    const Value config = systemConstant("energy_config");
    const double period = config[kMinutesPerPoint].toNumber(0) * kMinuteMs;
    const int regenerated
        = std::min(numberToInt((gameModel().serverTime - reference) / period), getEnergyMax());
    const double points = static_cast<double>(regenerated) + countedExtra(extra);
    return numberToInt(std::min(points, config[kAbsoluteCap].toNumber(0)));
}

int ModelUser::getEnergyExt() const { return countedExtra(attrs["energy_extra"]); }

int ModelUser::getEnergy() const { return energyAt(energy, attrs["energy_extra"]); }

int ModelUser::getEnergyDisTime() const
{
    return numberToInt(systemConstant("energy_config")[kMinutesPerPoint].toNumber(0) * 60);
}

// Seconds until the next point, or until the cap with toMax. With 5 minutes per point, 3 points
// missing and 2 minutes of the current period gone, the next point takes 180 seconds and the cap 3
// * 5 - 2 = 13 minutes, or 780. Extra points count as held, so enough of them give 0.
int ModelUser::getEnergyRegain(bool toMax) const
{
    const double missing = static_cast<double>(getEnergyMax()) - getEnergy();
    if (missing <= 0)
        return 0;
    const double period = systemConstant("energy_config")[kMinutesPerPoint].toNumber(0) * kMinuteMs;
    const double begun = std::fmod(gameModel().serverTime - energy, period);
    return numberToInt(((toMax ? missing : 1) * period - begun) / 1000);
}

int ModelUser::getEnergyBuyMax() const
{
    const int more = vip_Lv > 0 ? gameModel().cfg_Vip[vip_Lv]["energy_buy"].toInt() : 0;
    return systemConstant("energy_config")[kPurchases].toInt() + more;
}

int ModelUser::getHellResetCount() const
{
    return gameModel().cfg_Hell["reset_count"].toInt() + gameModel().cfg_Vip[vip_Lv]["hell_rest"].toInt()
        - std::max(attrs["hell_reset"].toInt(), 0);
}

bool ModelUser::getUnlock(int function, bool addMeg) const
{
    // The size of the entry is the level needed, and 0 closes the function altogether. A negative
    // entry opens at its level too: -30 opens at level 30, but shows a different toast below it.
    // For the switches the sign alone decides, without a toast.
    const int gate = systemConstant("unlock")[function][0].toInt();
    if (gate == 0)
        return false;
    if (function >= kFirstSwitch && function <= kLastSwitch)
        return gate > 0;
    if (lv >= std::abs(gate))
        return true;
    if (addMeg) {
        constexpr int kHidden = 20333, kLocked = 30141;
        toast(msg(gate < 0 ? kHidden : kLocked, { gate }));
    }
    return false;
}

Value ModelUser::getBorder() const { return attrs["border"]; }

void ModelUser::setBorder(const String& value) { attrs.set("border", value); }

bool ModelUser::checkCurrency(int cnt, const String& type, bool isGuideCharge) const
{
    const auto shortage = std::ranges::find(kShortages, type, &Shortage::type);
    // A currency that is not in kShortages is not checked here and counts as sufficient.
    if (shortage == std::end(kShortages))
        return true;
    const int held = type.starts_with('I') ? getItemCountById(type) : getMoneyByType(type);
    if (held >= cnt)
        return true;
    // Even when an exchange is offered the result stays false, because the question is answered
    // later and nothing has been gained yet.
    if (isGuideCharge && shortage->gate && getUnlock(shortage->gate))
        offerExchange(*shortage);
    else
        toast(shortage->toast);
    return false;
}

int ModelUser::getVipPointsMax(int vipLv) const
{
    return systemConstant("skill_point")["max"].toInt()
        + gameModel().cfg_Vip[vipLv]["skill_point_add"].toInt();
}

int ModelUser::getSkillPoints() const
{
    const Value stored = attrs["skill_point_add"];
    const int points = stored["n"].toInt();
    const int cap = getVipPointsMax(vip_Lv);
    if (points >= cap) // Those above the cap stay.
        return points;
    const double period = systemConstant("skill_point")["add_interval"].toNumber(0) * kMinuteMs;
    const int grown
        = numberToInt((gameModel().serverTime - stored["t"].toNumber(gameModel().serverTime)) / period);
    // Growth stops at the cap and cannot be negative if the stored time lies ahead. With 5 points
    // stored, a cap of 10 and an interval of 5 minutes, 17 minutes bring 3 points and the result
    // is 8.
    return points + std::clamp(grown, 0, cap - points);
}

int ModelUser::getSkillPointsMax(int count) const
{
    const Value config = systemConstant("skill_point");
    const int grant = config["lv_add"].toInt(), limit = config["lv_add_max"].toInt();
    // The limit is tested before each grant, so the last one may go beyond it. With grants of 5, a
    // limit of 12 and three levels, 4 points become 9, then 14, and the third grant is not given.
    const auto granted = [&](int points) {
        // The first grant is given for no level gained, too.
        for (int level = 0; level < std::max(count, 1) && points < limit; ++level)
            points += grant;
        return points;
    };
    // The stored count decides. Those that time has brought since are kept, as their count starts afresh.
    return std::max(granted(attrs["skill_point_add"]["n"].toInt()), granted(getSkillPoints()));
}

void ModelUser::setSkillPointsMax(int count)
{
    // Both getters read "n" and "t", so they have to run before these are overwritten below.
    // Setting "t" to now also restarts the current interval.
    skillPoints = getSkillPoints();
    const int points = getSkillPointsMax(count);
    if (!attrs["skill_point_add"].isRecord())
        attrs.set("skill_point_add", Value::record());
    attrs["skill_point_add"].set("n", points);
    attrs["skill_point_add"].set("t", gameModel().serverTime);
}

int ModelUser::getVipNeed(int vipLv) const
{
    int nearest = 0;
    Value need;
    // Not each level has a need of its own, so the nearest one at or below vipLv is taken,
    // whatever the order of the entries. With needs at 1, 2 and 4, level 3 uses that of 2.
    for (const auto& [key, row] : gameModel().cfg_Vip.entries())
        if (const int level = key.toInt(); level <= vipLv && level >= nearest && row["need_exp"]) {
            nearest = level;
            need = row["need_exp"];
        }
    return vipLv > 0 ? gameModel().getMoney(need) : 0;
}

bool ModelUser::firstPayIsReset() const
{
    const Value taken = attrs["pay_first"];
    const Value offered = gameModel().cfg_Zone[zone][3];
    // The gift can be had again when the marker the player stored differs from the one the zone
    // offers now. Without either marker there is nothing to reset.
    return systemConstant("is_fist_pay_gift") && taken && offered && offered != taken;
}

bool ModelUser::isFirstPayOffered() const
{
    return gameModel().getIsFirstPayGift() && (!attrs["pay_first"] || firstPayIsReset());
}

// A preview on a newly made hero. At level 3 with 40 of 100 exp and 200 added, 60 complete the
// level and 140 are left; if level 4 needs 150, the hero ends there with 140. Exactly reaching the
// need does not raise the level. The 64-bit remainder keeps the sum from overflowing.
Ref<AvatarData> ModelUser::getAvatarByExp(const String& aid, int added) const
{
    const auto hero = getAvatarById(aid);
    if (!hero)
        return nullptr;
    const int cap = hero->getLvMax();
    int64_t left = added;
    // A level without a need ends the table; beyond the cap nothing is gained.
    for (int need = hero->getExpMax(); need > 0 && hero->lv <= cap && hero->exp + left > need;
         need = hero->getExpMax()) {
        left -= need - hero->exp;
        ++hero->lv;
        hero->exp = 0;
    }
    if (left > 0)
        hero->exp = amountToInt(hero->exp + left);
    // The loop may step one level past the cap. The hero is then put back on it with a full bar,
    // and initAttributes runs last so that it sees the final level.
    if (hero->lv > cap) {
        hero->lv = cap;
        hero->exp = hero->getExpMax();
    }
    hero->initAttributes();
    return hero;
}
