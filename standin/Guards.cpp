/*
 * Makes up opposing teams and sets up battles in which both sides keep the wounds of earlier ones.
 * describeAssault() lets describeBattle() build the battle, then writes the stored hpp and mpp
 * over it and takes out the fallen. noteHeroes() and noteWounds() store what a result tells, for
 * the next assault to read.
 */
#include "standin/Guards.h"

#include "standin/Stats.h"

namespace {

constexpr int kFront = 3, kBench = 2;

Value findUnit(const Value& units, const Value& id)
{
    for (const Value& unit : units.items())
        if (unit["id"] == id)
            return unit;
    return {};
}

// False for one that has fallen.
bool carry(const Value& unit, const Value& state)
{
    // A unit without a stored state has not fought yet and keeps the values that the battle gave
    // it.
    if (state) {
        unit.set("hpp", state["hpp"]);
        unit.set("mpp", state["mpp"]);
    }
    return unit["hpp"].toInt() > 0;
}

}

String drawName(Player& player)
{
    static constexpr const char* kNames[] { "桥头卖伞的", "三更不睡", "半盏灯", "河西阿满", "纸鸢",
        "老槐树下", "听雨客" };
    // With 7 names and 2 drawn last, chance(6) adds 0 to 5 to 3, which gives 3, 4, 5, 6, 0 or 1.
    constexpr int kCount = std::ssize(kNames);
    // Never the one drawn before.
    const int drawn = (player.notes["name"].toInt() + 1 + player.chance(kCount - 1)) % kCount;
    player.notes.set("name", drawn);
    return kNames[drawn];
}

std::vector<String> allHeroes(const Player& player) { return player.tables()["avatar"].keys(); }

Value drawTeam(Player& player, int lv, std::vector<String>& heroes)
{
    // The list must hold at least five ids; each one drawn is erased, so no hero appears twice in
    // a team.
    const Value team = Value::list({ Value::list(), Value::list() });
    for (int seat = 0; seat < kFront + kBench; ++seat) {
        const auto drawn = heroes.begin() + player.chance(static_cast<int>(heroes.size()));
        team[seat < kFront ? 0 : 1].push(Value::record({ { "id", *drawn }, { "lv", lv },
            { "star", std::min(1 + lv / 20, 5) }, { "rank", usualRank(lv) } }));
        heroes.erase(drawn);
    }
    return team;
}

Value describeAssault(Player& player, int mode, const char* map, const Value& myTeam, const Value& heroes,
    const Value& guards, const Value& wounds)
{
    const Value rivals = Value::list();
    for (const Value& row : guards.items())
        for (const Value& guard : row.items())
            rivals.push(guard);
    const Value battle = describeBattle(player, mode, map, myTeam, rivals, newSeed(player));

    // Changes to line show in the battle that is returned, as the values are shared.
    const Value line = battle["scene"][0]["line"][0], front = Value::list(), bench = Value::list();
    for (const Value& unit : line["team2"].items()) {
        // The front fills first, so when a front guard has fallen, the first one of the bench
        // moves up. The player's heroes below keep their rows instead.
        if (carry(unit, findUnit(wounds, unit["id"])))
            (front.size() < kFront ? front : bench).push(unit);
    }
    line.set("team2", front);
    line.set("bench2", bench);
    for (const char* row : { "team1", "bench1" })
        for (const Value& unit : line[row].items())
            if (!carry(unit, heroes[unit["id"]]))
                line[row].erase(line[row].indexOf(unit));
    return battle;
}

// An hpp of 0 is stored as well, and that is what keeps a fallen hero out of the next assault.
void noteHeroes(const Value& heroes, const Value& told)
{
    for (const Value& unit : told.items())
        heroes.set(
            unit["id"], Value::record({ { "hpp", unit["hpp"].toInt() }, { "mpp", unit["mpp"].toInt() } }));
}

void noteWounds(const Value& wounds, const Value& told)
{
    for (const Value& unit : told.items()) {
        // findUnit() returns the first match, so an old entry has to go before the new one is
        // added.
        if (const Value known = findUnit(wounds, unit["id"]))
            wounds.erase(wounds.indexOf(known));
        wounds.push(unit);
    }
}
