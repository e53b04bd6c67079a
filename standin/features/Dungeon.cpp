/*
 * Runs a dungeon in two requests. startDungeon checks the weekday, level, daily count, rest and
 * energy, then draws the rewards and keeps them in the player's notes with the team. settleDungeon
 * pays them out after a victory, takes the energy, raises the count and starts the rest. The
 * trial's start just hands out a seed.
 */
#include "platform/app/Clock.h"
#include "standin/Battle.h"
#include "standin/Feature.h"

// Weekday dungeons and the trial for a hero's next rank.
namespace {

constexpr double kRestMs = 5 * 60'000; // After a victory.
constexpr int kResting = 20632, kNoMoreToday = 20813;

// A "battle" entry holds the combat's id first and the lowest player level second; startDungeon
// checks the latter.
Value stageOf(const Player& player, const Value& params)
{
    const Value entry = player.tables()["cycle_pve"][params["pid"]]["battle"][params["index"]];
    return player.tables()["combat"][entry[0]];
}

Value startDungeon(Player& player, const Value& params)
{
    const Value dungeon = player.tables()["cycle_pve"][params["pid"]],
                step = dungeon["battle"][params["index"]];
    if (!step || player.lv() < step[1].toInt() || !dungeon["week_day"][Clock::calendar(Clock::now()).weekday])
        throw Refusal { kOwnText, "这处秘境现在进不去。" };
    if (player.attrs()["cycle_pve_count"][params["pid"]].toInt() >= dungeon["max_count"].toInt())
        throw Refusal { kNoMoreToday };
    // Less than a second of rest left is let through: 400 ms pass, 1000 ms don't. A dungeon not
    // yet won today has no time and counts as rested.
    if (player.attrs()["cycle_pve_t"][params["pid"]]["time"].toNumber(0) - Clock::now() >= 1000)
        throw Refusal { kResting };
    // The energy is just compared here. It is taken in settleDungeon after a victory, so a defeat
    // costs none.
    if (const int cost = stageOf(player, params)["energy"].toInt(); player.energy() < cost)
        player.spendEnergy(cost); // Refuses.
    const int seed = newSeed(player);
    // Drawn now because the reply already shows them; settleDungeon must pay these same drops and
    // not draw again.
    player.notes.set("drops", drawRewards(stageOf(player, params)["random_reward"], seed));
    player.notes.set("team", params["myteam"]);
    return Value::record(
        { { "rewards", player.notes["drops"] }, { "seed", seed }, { "syn_data", player.syn() } });
}

Value settleDungeon(Player& player, const Value& params)
{
    const Value counts = player.attrs()["cycle_pve_count"], rests = player.attrs()["cycle_pve_t"];
    if (params["sign"] == kWin) {
        const Value stage = stageOf(player, params);
        player.spendEnergy(stage["energy"].toInt());
        player.gain("gold", stage["gold"].toInt());
        player.gain("exp", stage["exp"].toInt());
        player.gain(player.notes["drops"]);
        player.trainTeam(player.notes["team"], stage["avatar_exp"].toInt());
        counts.set(params["pid"], counts[params["pid"]].toInt() + 1);
        rests.set(params["pid"], Value::record({ { "time", Value::date(Clock::now() + kRestMs) } }));
    }
    // Erased after a defeat too, so one start can't pay its drops at two settlements.
    player.notes.erase("drops");
    return Value::record(
        { { "cycle_pve_count", counts }, { "cycle_pve_t", rests }, { "syn_data", player.syn() } });
}

Value startTrial(Player& player, const Value&)
{
    return Value::record(
        { { "rewards", Value::record() }, { "seed", newSeed(player) }, { "syn_data", player.syn() } });
}

// Serves both as begin and as newDay, so a rest still running at the turn of the day ends with it.
void forgetRuns(Player& player)
{
    player.attrs().set("cycle_pve_count", Value::record());
    player.attrs().set("cycle_pve_t", Value::record());
}

const Feature kDungeon { {
                             { "user.pk_combat_cycle_init", startDungeon },
                             { "user.pk_combat_cycle", settleDungeon },
                             { "user.pk_rank_init", startTrial },
                         },
    { .begin = forgetRuns, .newDay = forgetRuns } };

}
