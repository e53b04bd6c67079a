#include "platform/app/Clock.h"
#include "standin/Battle.h"
#include "standin/Feature.h"

// Weekday dungeons and the trial for a hero's next rank.
namespace {

constexpr int kNoMoreToday = 20813, kNoHero = 10000;

Value stageOf(const Player& player, const Value& params)
{
    const Value entry = player.tables()["cycle_pve"][params["pid"]]["battle"][params["index"]];
    return player.tables()["combat"][entry[0]];
}

Value startDungeon(Player& player, const Value& params)
{
    const int most = player.tables()["cycle_pve"][params["pid"]]["max_count"].toInt();
    if (player.attrs()["cycle_pve_count"][params["pid"]].toInt() >= most)
        throw Refusal { kNoMoreToday };
    const int seed = newSeed(player);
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
        const double restMs = player.constant("delay_time").toNumber(0) * 1000;
        rests.set(params["pid"], Value::record({ { "time", Value::date(Clock::now() + restMs) } }));
    }
    return Value::record(
        { { "cycle_pve_count", counts }, { "cycle_pve_t", rests }, { "syn_data", player.syn() } });
}

Value startTrial(Player& player, const Value&)
{
    return Value::record(
        { { "rewards", Value::record() }, { "seed", newSeed(player) }, { "syn_data", player.syn() } });
}

Value rankUp(Player& player, const Value& params)
{
    const String id = params["aid"].toText();
    const Value hero = player.hero(id);
    if (hero.isNone())
        throw Refusal { kNoHero, "队伍里没有这位英雄。" };
    if (!params.has("sign") || params["sign"] == kWin) {
        hero.set("rank", std::min(hero["rank"].toInt() + 1, player.constant("rank_max").toInt()));
        player.heroChanged(id);
    }
    return Value::record({ { "syn_data", player.syn() } });
}

const Feature kDungeon { {
                             { "user.pk_combat_cycle_init", startDungeon },
                             { "user.pk_combat_cycle", settleDungeon },
                             { "user.pk_rank_init", startTrial },
                             { "user.rank_up", rankUp },
                         },
    [](Player& player) {
        player.attrs().set("cycle_pve_count", Value::record());
        player.attrs().set("cycle_pve_t", Value::record());
    } };

}
