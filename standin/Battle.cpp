/*
 * Turns a player's records into the description of a battle, and draws its rewards. describeBattle
 * builds both sides through describeUnit, so own heroes and rivals get the same fields and differ
 * only in where their stats come from. Chance rests on the seed alone: the same chances and seed
 * give the same rewards.
 */
#include "standin/Battle.h"

#include "standin/Stats.h"

#include <random>

namespace {

constexpr const char* kFightingStats[] { "hp0", "hp1", "hp2", "mp0", "mp1", "mp2", "mp3", "cure", "ap0",
    "ap1", "dp0", "dp1", "cp1", "cp2", "cp3", "cp4", "cp5", "anti0", "anti1", "suck0", "suck1", "idp0",
    "idp1" };

// Without levels of its own, each skill is at the unit's level.
Value describeUnit(const Player& player, const String& id, const Value& unit, const Value& stats)
{
    const Value row = unitRow(player, id), skills = Value::list();
    // The last entry of the row's skills gets no level here. For the others the stat is added on
    // top: level 10 with an sk0 of 2 gives 12.
    for (int skill = 0; skill < row["skills"].size() - 1; ++skill) {
        const Value level = unit.has("skills") ? unit["skills"][skill] : unit["lv"];
        skills.push(level.toInt() + stats["sk" + std::to_string(skill)].toInt());
    }
    const Value record = Value::record({ { "id", id }, { "res", row["res"].toText(id) }, { "skills", skills },
        { "god", 0 }, { "hpp", 1000 }, { "mpp", 0 } });
    for (const char* key : { "lv", "star", "rank", "boss" })
        record.set(key, unit[key].toInt());
    for (const char* stat : kFightingStats)
        record.set(stat, stats[stat].toNumber(0));
    return record;
}

Value ownUnits(const Player& player, const Value& ids)
{
    const Value units = Value::list();
    for (const Value& hero : ids.items()) {
        const String id = hero.toText();
        // Heroes the player does not own are left out, so the team can be shorter than the list of
        // ids.
        if (!player.hero(id))
            continue;
        const Value unit = describeUnit(player, id, player.hero(id), statsOfHero(player, id));
        // The highest level among the unit's artifacts counts, not their sum: 1, 3 and 2 give 3.
        for (const Value& artifact : unitRow(player, id)["gods"].items())
            unit.set("god", std::max(unit["god"].toInt(), player.attrs()["god"][artifact].toInt()));
        units.push(unit);
    }
    return units;
}

// The last of a bench steps in first.
Value reversed(const Value& units)
{
    const Value turned = Value::list();
    // The index is lowered after the test, so an empty bench runs no step. Units a, b, c become c,
    // b, a.
    for (int index = units.size(); index-- > 0;)
        turned.push(units[index]);
    return turned;
}

}

int newSeed(Player& player)
{
    // The count is kept in the player's notes, so seeds follow one another: after 4 battles the
    // next seed is 1005.
    const int battles = player.notes["battles"].toInt() + 1;
    player.notes.set("battles", battles);
    return 1000 + battles;
}

Value drawRewards(const Value& chances, int seed)
{
    std::mt19937 generator(static_cast<unsigned>(seed));
    const Value rewards = Value::record();
    for (const Value& entry : chances.items()) {
        // The 32-bit number is scaled to at least 0 and below 1, so a chance of 1 always hits and
        // 0 never does. Each entry uses up one number, hit or not, so changing one chance leaves
        // the draws of the others alone.
        if (generator() * 0x1p-32 >= entry[1].toNumber(0))
            continue;
        for (const auto& [id, count] : entry[0].entries())
            rewards.set(id, rewards[id].toInt() + count.toInt());
    }
    return rewards;
}

Value describeBattle(
    const Player& player, int mode, const char* map, const Value& myTeam, const Value& rivals, int seed)
{
    const Value enemies = Value::list();
    for (const Value& rival : rivals.items()) {
        const Value enemy = describeUnit(player, rival["id"].toText(), rival, statsOfRival(player, rival));
        // One time in three the last to fall is blown off the screen.
        enemy.set("blowDead", 1);
        enemy.set("blowRondom", 666);
        enemies.push(enemy);
    }
    // The first list of myTeam fights and the second waits on the bench. Rivals all stand in the
    // team, so their bench is empty.
    const Value line = Value::record({ { "map", map }, { "team1", ownUnits(player, myTeam[0]) },
        { "bench1", reversed(ownUnits(player, myTeam[1])) }, { "team2", enemies },
        { "bench2", Value::list() } });
    return Value::record({ { "id", player.constant("pvp_config")["cid"] }, { "type", mode }, { "auto", 1 },
        { "name", "" }, { "name1", player.record()["name"] }, { "name2", "" }, { "seed", seed },
        { "scene", Value::list({ Value::record({ { "line", Value::list({ line }) } }) }) } });
}
