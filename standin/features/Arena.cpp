#include "platform/app/Clock.h"
#include "standin/Battle.h"
#include "standin/Feature.h"

// Arena battles; the rivals are as strong as their rank is high.
namespace {

constexpr int kArena = 5, kLastRank = 100, kNoMoreToday = 10059;

Value start(Player& player, const Value& params)
{
    if (player.attrs()["pvp_count"].toInt() >= player.constant("pvp_config")["pvp_count"].toInt())
        throw Refusal { kNoMoreToday };
    const int seed = newSeed(player);
    const int lv = std::max(1, 40 - params["rank"].toInt() * 40 / kLastRank);
    const Value battle
        = describeBattle(player, kArena, "M10", params["myteam"], { { "A001", "A002", "A004" }, lv }, seed);
    return Value::record({ { "init_data", battle }, { "seed", seed } });
}

Value settle(Player& player, const Value& params)
{
    const Value attrs = player.attrs();
    const int before = player.record()["current_rank"].toInt();
    int rank = before;
    if (params["sign"] == kWin && params["rank"].toInt() > 0)
        rank = std::min(rank, params["rank"].toInt());
    player.gain("mark", player.constant("pvp_config")["mark"].toInt());
    const int best = std::min(rank, player.record()["pvp_rank"].toInt());
    player.record().set("current_rank", rank);
    player.record().set("pvp_rank", best);
    attrs.set("current_rank", rank);
    attrs.set("pvp_rank", best);
    attrs.set("pvp_count", attrs["pvp_count"].toInt() + 1);
    attrs.set("pvp_cd_time", Value::date(Clock::now()));
    return Value::record({ { "pvp_rank", best }, { "current_rank", rank },
        { "pvp_cd_time", attrs["pvp_cd_time"] }, { "pvp_count", attrs["pvp_count"] },
        { "highest_rank", before - rank }, { "syn_data", player.syn() } });
}

Value saveTeam(Player& player, const Value& params)
{
    player.attrs().set("pvp_team", params["myteam"]);
    return {};
}

const Feature kArenaBattles { {
                                  { "user.pk_combat_pvp_init", start },
                                  { "user.pk_combat_pvp", settle },
                                  { "user.pvp_change_team", saveTeam },
                              },
    [](Player& player) {
        player.record().set("current_rank", kLastRank);
        player.record().set("pvp_rank", kLastRank);
        player.attrs().set("pvp_count", 0);
    } };

}
