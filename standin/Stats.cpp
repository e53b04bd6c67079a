/*
 * Adds up what each source gives to a unit's stats and weighs the result into a power number.
 * statsOfHero() and statsOfRival() both start from bareStats() and add to the record that it
 * returns. Rank, gear and dragon shares pass through withTalents(), which turns talents into stats
 * by the unit's job. add() and addAll() change the record they are given, even through a const
 * Value. Sources are rounded before they are added, so moving a rounding step can change the
 * totals.
 */
#include "standin/Stats.h"

#include <cmath>

namespace {

constexpr const char* kTalents[] { "p1", "p2", "p3" };

// 110.00000000000001 is 110.
double whole(double number) { return std::ceil(std::round(number * 100) / 100); }

// Works in place and returns the same record. Rounding to hundredths comes first, so 12.004 gives
// 12 while 12.01 gives 13.
Value roundedUp(const Value& stats)
{
    for (const String& stat : stats.keys())
        stats.set(stat, whole(stats[stat].toNumber(0)));
    return stats;
}

// A stat that the sum lacks counts as 0, so a sum can start as an empty record.
void add(const Value& sum, const Value& stat, double amount)
{
    sum.set(stat, sum[stat].toNumber(0) + amount);
}

void addAll(const Value& sum, const Value& stats, double factor = 1)
{
    for (const auto& [stat, amount] : stats.entries())
        if (amount.isNumeric())
            add(sum, stat, amount.toNumber() * factor);
}

// With what the talents among them give to the unit's job.
Value withTalents(const Player& player, const Value& row, const Value& stats)
{
    // A new record, because the stats passed in can belong to the tables and must not change.
    const Value sum = Value::record();
    addAll(sum, stats);
    // With 10 of "p1" and a job that gives 2 of some stat for it, that stat rises by 20. The
    // talents themselves stay in the sum.
    for (const char* talent : kTalents)
        addAll(sum, player.constant("job")[row["tl"][1]][talent], stats[talent].toNumber(0));
    return roundedUp(sum);
}

// Of level, star and rank.
Value bareStats(const Player& player, const Value& row, const Value& unit)
{
    const double growth = player.constant("star_fragment")[unit["star"].toInt()][1].toNumber(1);
    const Value talents = Value::record();
    // Each talent is rounded up by itself: base 2.6, growth 1.2 and level 9 make 28.08, which
    // becomes 29.
    for (const char* talent : kTalents)
        talents.set(talent, whole(row[talent].toNumber(0) * growth * unit["lv"].toInt()));
    const Value stats = withTalents(player, row, talents);
    const Value rank = player.tables()["rank"][row["ranks"]][unit["rank"].toInt()];
    // The rank's attributes are converted and rounded apart from the talents of level and star,
    // then added.
    addAll(stats, withTalents(player, row, rank["attrs"]));
    return stats;
}

// The caller decides the tier of each slot: one tier for all slots of a rival, the hero's own
// "s_rank" entry otherwise. The pieces are summed first, so their talents are converted and
// rounded once.
Value gearStats(const Player& player, const Value& row, const std::function<int(int slot)>& tierOf)
{
    const Value sum = Value::record();
    for (const auto& [slot, line] : row["equip"].entries())
        addAll(sum, player.tables()["equip"][line][tierOf(slot.toInt())]["attrs"]);
    return withTalents(player, row, sum);
}

Value artifactStats(const Player& player, const Value& row, const Value& bare)
{
    // Shares of one stat are added before they are applied: 0.05 and 0.1 of a bare 200 give 30.
    // Only artifacts that the player has an entry for count.
    const Value shares = Value::record(), bonus = Value::record();
    for (const Value& id : row["gods"].items())
        if (const Value star = player.attrs()["god"][id]; !star.isNone())
            addAll(
                shares, player.tables()["god"][id]["attr"], player.constant("god")["attr"][star].toNumber(0));
    for (const auto& [stat, share] : shares.entries())
        bonus.set(stat, bare[stat].toNumber(0) * share.toNumber());
    return roundedUp(bonus);
}

// A slot's level does not raise the talents that it gives.
Value dragonStats(const Player& player, const Value& row)
{
    const Value sum = Value::record();
    for (const auto& [id, slots] : player.attrs()["dragon"].entries()) {
        const Value dragon = player.tables()["dragon"][id];
        for (const auto& [index, slot] : slots.entries()) {
            // A dragon helps only units of the job that its "add_index" names, and only through
            // unlocked slots.
            if (dragon["add_index"] != row["tl"][1] || !slot["is_unlock"])
                continue;
            const double factor = player.constant("dragon")["attr_up"][slot["lv"]].toNumber(1);
            // With a factor of 1.5, an amount of 4 becomes 6, but under a stat that begins with
            // 'p' it stays 4.
            for (const auto& [stat, amount] : dragon["attr"][index].entries())
                if (amount.isNumeric())
                    add(sum, stat, amount.toNumber() * (stat.textView().starts_with('p') ? 1 : factor));
        }
    }
    return withTalents(player, row, sum);
}

// Takes no unit, since relics give the same to whoever fights for the player.
Value relicStats(const Player& player)
{
    const Value sum = Value::record();
    for (const auto& [id, state] : player.attrs()["horcrux"].entries()) {
        const Value row = player.tables()["horcrux"][id];
        // Levels count from 1 and the list from 0, so level 1 reads entry 0.
        const double factor = player.constant("hor")["lv_attr"][state["lv"].toInt() - 1].toNumber(0);
        for (const auto& [stat, base] : row["attrs"].entries()) {
            const double own = std::ceil(base.toNumber() * factor);
            if (player.lv() >= row["unlock_lv"][0].toInt())
                add(sum, stat, own);
            // The second unlock level adds the washed amount, but no more than the relic's own:
            // with 12 of its own and 20 washed, 12 are added, 24 in all.
            if (player.lv() >= row["unlock_lv"][1].toInt())
                add(sum, stat, std::min(state["wash_add"][stat].toNumber(0), own));
        }
    }
    return sum;
}

// From the stats, and from the levels of all skills but the strike.
int powerOf(const Player& player, const Value& row, const Value& stats, const Value& levels)
{
    const Value weights = player.constant("power");
    double power = 0;
    for (const auto& [stat, amount] : stats.entries())
        power += amount.toNumber(0) * weights[stat].toNumber(0);
    // The last skill of the row is left out. With sk_a 1, sk_b 2 and sk_c 3, a skill of level 4
    // adds 16 + 8 + 3 = 27.
    for (int skill = 0; skill < row["skills"].size() - 1; ++skill) {
        const double lv = levels[skill].toInt();
        power += whole(weights["sk_a"].toNumber(0) * lv * lv + weights["sk_b"].toNumber(0) * lv
            + weights["sk_c"].toNumber(0));
    }
    return numberToInt(std::ceil(power));
}

// A rival has the skills of the rank, at the unit's level.
Value skillsOfRival(const Player& player, const Value& unit)
{
    // One level for each unlock rank reached: with unlock ranks 0, 1, 2 and 4, a unit of rank 2
    // gets three.
    const Value levels = Value::list();
    for (const Value& rank : player.constant("skill_unlock_rank").items())
        if (unit["rank"].toInt() >= rank.toInt())
            levels.push(unit["lv"]);
    return levels;
}

}

Value unitRow(const Player& player, const String& id)
{
    return player.tables()[id.starts_with('W') ? "warrior" : "avatar"][id];
}

// Integer division: level 30 gives rank 4, and from level 63 on the rank stays 9.
int usualRank(int lv) { return std::min(lv / 7, 9); }

Value statsOfRival(const Player& player, const Value& unit)
{
    const Value row = unitRow(player, unit["id"].toText()), stats = bareStats(player, row, unit);
    addAll(stats, gearStats(player, row, [&](int) { return unit["rank"].toInt() + 1; }));
    const Value boss = player.tables()["boss"][unit["boss"].toInt()];
    // Factors come before the fixed additions, which are thus not multiplied: 100 times 2 plus 50
    // is 250.
    for (const auto& [stat, factor] : boss["mul"].entries())
        stats.set(stat, stats[stat].toNumber(0) * factor.toNumber());
    addAll(stats, boss["add"]);
    return roundedUp(stats);
}

Value statsOfHero(const Player& player, const String& id)
{
    const Value row = unitRow(player, id), hero = player.hero(id), stats = bareStats(player, row, hero);
    // Must come first, while the stats are still bare; after the gear, the artifacts' shares would
    // be taken from a larger amount.
    addAll(stats, artifactStats(player, row, stats));
    addAll(stats, gearStats(player, row, [&](int slot) { return hero["s_rank"][slot].toInt(); }));
    addAll(stats, dragonStats(player, row));
    addAll(stats, relicStats(player));
    return roundedUp(stats);
}

int powerOfRivals(const Player& player, const Value& team)
{
    int power = 0;
    for (const Value& row : team.items())
        for (const Value& unit : row.items())
            power += powerOf(player, unitRow(player, unit["id"].toText()), statsOfRival(player, unit),
                skillsOfRival(player, unit));
    return power;
}

int powerOfHeroes(const Player& player, const Value& team)
{
    int power = 0;
    for (const Value& row : team.items())
        for (const Value& id : row.items())
            if (const Value hero = player.hero(id.toText()))
                power += powerOf(
                    player, unitRow(player, id.toText()), statsOfHero(player, id.toText()), hero["skills"]);
    return power;
}
