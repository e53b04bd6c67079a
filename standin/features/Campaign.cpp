#include "standin/Battle.h"
#include "standin/Feature.h"

// The campaign in its two modes: battles, star chests, more elite attempts, sweeps. A frontier is [chapter,
// position in its stage list].
namespace {

constexpr int kNormal = 0, kElite = 1;
constexpr int kNotYet = 10000, kNoMoreToday = 20813;
constexpr const char* kSweepTicket = "I4200";
constexpr const char* kFrontiers[] { "combat", "combat_advanced" };
constexpr const char* kChests[] { "perfect_general", "perfect_hard" };

bool isBig(const Value& stage) { return stage.textView().starts_with("C1"); }

int bigStages(const Value& stages, int end)
{
    int count = 0;
    for (int index = 0; index < end; ++index)
        count += isBig(stages[index]);
    return count;
}

Value newChapter(const Player& player, const String& chapter)
{
    const Value stages = player.tables()["battle"][chapter]["combat"];
    const auto zeros = [count = bigStages(stages, stages.size())] {
        return Value::list(std::vector<Value>(static_cast<size_t>(count), Value(0)));
    };
    return Value::record({ { "0", Value::record({ { "score", zeros() } }) },
        { "1", Value::record({ { "score", zeros() }, { "count", zeros() } }) } });
}

struct Stage {
    Stage(Player& player, const Value& params, int mode)
        : mode(mode)
        , chapter(params["bid"].toText())
        , index(params["index"].toInt())
        , stages(player.tables()["battle"][chapter]["combat"])
        , row(player.tables()["combat"][stages[index]])
        , star(bigStages(stages, index))
        , info(player.attrs()["combat_info"][chapter][mode])
        , frontier(player.attrs()[kFrontiers[mode]])
    {
        const String reached = frontier[0].toText();
        const bool isOpen = chapter < reached || (chapter == reached && index <= frontier[1].toInt());
        if (row.isNone() || info.isNone() || !isOpen || (mode == kElite && !isBig(stages[index])))
            throw Refusal { kNotYet, "这一关还没有开放。" };
    }

    bool isFrontier() const { return frontier[0] == chapter && frontier[1] == index; }
    double factor(const Player& player, int entry) const
    {
        return mode == kElite ? player.constant("combat_advanced")[entry].toNumber(1) : 1;
    }
    int energy(const Player& player) const { return numberToInt(row["energy"].toInt() * factor(player, 3)); }
    Value drops(int seed) const
    {
        if (mode == kElite)
            return drawRewards(row["advanced_reward"], seed);
        const Value chances
            = row["random_reward"].isList() ? row["random_reward"].copyValues() : Value::list();
        for (const Value& id : row["show_reward"].items())
            chances.push(Value::list({ Value::record({ { id.textView(), 1 } }), 0.6 }));
        return drawRewards(chances, seed);
    }
    void useAttempt(const Player& player, int times) const
    {
        if (mode != kElite)
            return;
        const int used = info["count"][star].toInt() + times;
        if (used > player.constant("combat_advanced")[0].toInt())
            throw Refusal { kNoMoreToday };
        info["count"].set(star, used);
    }

    int mode;
    String chapter;
    int index;
    Value stages, row;
    int star; // Position among the chapter's big stages.
    Value info, frontier;
};

template <int mode> Value start(Player& player, const Value& params)
{
    const Stage stage(player, params, mode);
    if (player.energy() < stage.energy(player))
        player.spendEnergy(stage.energy(player)); // Refuses.
    const int seed = newSeed(player);
    player.notes.set("drops", stage.drops(seed));
    player.notes.set("team", params["myteam"]);
    return Value::record(
        { { "rewards", player.notes["drops"] }, { "seed", seed }, { "syn_data", player.syn() } });
}

void reward(Player& player, const Stage& stage, int times)
{
    player.spendEnergy(stage.energy(player) * times);
    player.gain("gold", stage.row["gold"].toInt() * times);
    player.gain("exp", stage.row["exp"].toInt() * times);
}

// Moves the frontier on; gives the chapter that opens, or "".
String advance(Player& player, const Stage& stage)
{
    int next = stage.index + 1;
    while (stage.mode == kElite && next < stage.stages.size() && !isBig(stage.stages[next]))
        ++next;
    stage.frontier.set(1, next);
    if (next < stage.stages.size())
        return {};
    auto chapters = player.tables()["battle"].keys();
    std::ranges::sort(chapters);
    const auto following = std::ranges::upper_bound(chapters, stage.chapter);
    if (following == chapters.end())
        return {};
    const Value stages = player.tables()["battle"][*following]["combat"];
    int first = 0;
    while (stage.mode == kElite && first < stages.size() && !isBig(stages[first]))
        ++first;
    stage.frontier.set(0, *following);
    stage.frontier.set(1, first);
    if (!player.attrs()["combat_info"].has(*following))
        player.attrs()["combat_info"].set(*following, newChapter(player, *following));
    return *following;
}

template <int mode> Value settle(Player& player, const Value& params)
{
    const Stage stage(player, params, mode);
    String opened;
    if (params["sign"] == kWin) {
        stage.useAttempt(player, 1);
        reward(player, stage, 1);
        player.gain(player.notes["drops"]);
        player.trainTeam(
            player.notes["team"], numberToInt(stage.row["avatar_exp"].toInt() * stage.factor(player, 5)));
        if (isBig(stage.stages[stage.index])) {
            const int best = std::max(stage.info["score"][stage.star].toInt(), params["score"].toInt());
            stage.info["score"].set(stage.star, best);
        }
        if (stage.isFrontier())
            opened = advance(player, stage);
    }
    player.notes.erase("drops");
    const Value reply = Value::record({ { kFrontiers[mode], stage.frontier }, { "syn_data", player.syn() } });
    if (mode == kElite) {
        reply.set("combat_info", stage.info);
        return reply;
    }
    reply.set("combat_info_score", stage.info["score"]);
    if (!opened.empty()) {
        reply.set("combat_info_nbid", opened);
        reply.set("combat_info_ninfo", player.attrs()["combat_info"][opened]);
    }
    return reply;
}

Value openChest(Player& player, const Value& params)
{
    const int mode = params["type"] == kElite ? kElite : kNormal;
    const String chapter = params["bid"].toText();
    const Value claimed = player.attrs()["combat_star_reward"][mode];
    const Value scores = player.attrs()["combat_info"][chapter][mode]["score"];
    bool isPerfect = !scores.isEmpty();
    for (const Value& score : scores.items())
        isPerfect = isPerfect && score.toInt() >= 3;
    if (!isPerfect || claimed.holds(chapter))
        throw Refusal { 20894 };
    player.gain(player.tables()["battle"][chapter][kChests[mode]]);
    claimed.push(chapter);
    return Value::record(
        { { "syn_data", player.syn() }, { "combat_star_reward", player.attrs()["combat_star_reward"] } });
}

Value buyAttempts(Player& player, const Value& params)
{
    const Stage stage(player, params, kElite);
    const Value config = player.constant("combat_advanced");
    const int bought = player.attrs()["combat_advanced_count"].toInt();
    player.pay("coin", config[1].toInt() * bought + config[2].toInt());
    stage.info["count"].set(stage.star, 0);
    player.attrs().set("combat_advanced_count", bought + 1);
    return Value::record({ { "syn_data", player.syn() }, { "combat_advanced_count", bought + 1 },
        { "combat_info_count", stage.info["count"] } });
}

Value sweep(Player& player, const Value& params)
{
    const Stage stage(player, params, params["type"] == kElite ? kElite : kNormal);
    const int times = std::clamp(params["num"].toInt(), 1, 10);
    const int tickets = std::min(times, player.count(kSweepTicket));
    const Value price = player.constant("combat_sweep");
    if (player.energy() < stage.energy(player) * times)
        player.spendEnergy(stage.energy(player) * times); // Refuses.
    if (tickets < times && !params["is_coin"])
        player.pay(kSweepTicket, times); // Refuses.
    player.pay(price[0].toText(), price[1].toInt() * (times - tickets));
    player.pay(kSweepTicket, tickets);
    stage.useAttempt(player, times);
    reward(player, stage, times);
    const Value rewards = Value::list();
    for (int round = 0; round < times; ++round) {
        const Value drops = Value::list();
        for (const auto& [id, count] : stage.drops(newSeed(player)).entries()) {
            player.gain(id.toText(), count.toInt());
            drops.push(Value::record({ { id.textView(), count } }));
        }
        rewards.push(drops);
    }
    player.gain("I4001", times); // In place of the heroes' experience.
    const Value reply = Value::record({ { "syn_data", player.syn() }, { "rewards", rewards },
        { "exp_items", Value::record({ { "I4001", times } }) } });
    if (stage.mode == kElite)
        reply.set("combat_info_count", stage.info["count"]);
    return reply;
}

const Feature kCampaign { {
                              { "user.pk_combat_main_init", start<kNormal> },
                              { "user.pk_combat_main", settle<kNormal> },
                              { "user.pk_combat_advanced_init", start<kElite> },
                              { "user.pk_combat_advanced", settle<kElite> },
                              { "user.pk_combat_out", [](Player&, const Value&) { return Value(); } },
                              { "user.combat_star_reward", openChest },
                              { "user.combat_advanced_buy", buyAttempts },
                              { "user.combat_sweep", sweep },
                          },
    [](Player& player) {
        constexpr int kFirstBigStage = 2;
        player.attrs().set("combat", Value::list({ "B01", 0 }));
        player.attrs().set("combat_advanced", Value::list({ "B01", kFirstBigStage }));
        player.attrs().set("combat_info", Value::record({ { "B01", newChapter(player, "B01") } }));
        player.attrs().set("combat_star_reward", Value::list({ Value::list(), Value::list() }));
        player.attrs().set("combat_advanced_count", 0);
    } };

}
