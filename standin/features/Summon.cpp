/*
 * Answers draws from the summoning pools. draw checks the pool, the number of draws and the VIP
 * level, takes the price or a free draw, has drawAll roll the rewards and then gives them, with a
 * bonus on top for a pool that runs in cycles. Three attributes keyed by kind steer this: whether
 * the first draw was had, when the last free one was taken, and how many were used. begin fills
 * all three, and newDay resets the number used.
 */
#include "platform/app/Clock.h"
#include "standin/Feature.h"
#include "standin/World.h"

// Summoning.

namespace {

constexpr double kMinuteMs = 60'000, kDayMs = 86'400'000;
constexpr int kTen = 10, kMaterials = 36;

struct Odds {
    std::string_view kind;
    int hero, fragments; // Of a hundred draws; the rest are goods.
    int bestMaterial;
};
constexpr Odds kOdds[] {
    { "w1", 4, 24, 18 },
    { "w2", 10, 35, kMaterials },
    { "w3", 20, 40, kMaterials },
    { "w4", 5, 60, kMaterials },
};

Value one(const String& id, int count) { return Value::record({ { id, count } }); }

String anyHero(Player& player, const Value& row)
{
    std::vector<String> heroes;
    // Ids that the hero table lacks are left out. At least one must remain for the pick that
    // follows.
    for (const Value& id : row["show_pool"].items())
        if (player.tables()["avatar"].has(id))
            heroes.push_back(id.toText());
    return heroes.at(static_cast<size_t>(player.chance(static_cast<int>(heroes.size()))));
}

Value anyGoods(Player& player, const Odds& odds)
{
    constexpr const char* kGoods[] { "I4001", "I4002", "I4003", "I4200", "I4401" };
    // One time in three the goods come from the fixed list, otherwise they are a material; either
    // way 1 to 3 pieces.
    if (player.chance(3) == 0) {
        const char* const id = kGoods[player.chance(std::size(kGoods))];
        return one(id, 1 + player.chance(3));
    }
    const auto materials = player.tables()["equip_material"].keys();
    // Draws from the first keys of the table, 18 for w1 and 36 for the others, so their order
    // matters and there must be that many.
    const String id = materials.at(static_cast<size_t>(player.chance(odds.bestMaterial)));
    return one(id, 1 + player.chance(3));
}

Value drawOne(Player& player, const Value& row, const Odds& odds)
{
    // For w1, a roll of 0 to 3 is a hero, 4 to 27 are fragments and 28 to 99 are goods.
    const int roll = player.chance(100);
    if (roll < odds.hero)
        return one(anyHero(player, row), 1);
    if (roll >= odds.hero + odds.fragments)
        return anyGoods(player, odds);
    const String fragment = player.tables()["avatar"][anyHero(player, row)]["starNeed"].toText();
    return one(fragment, 1 + player.chance(4));
}

// The one whom the tutorial waits for; if that one has come another way, the next of the pool who has not.
String firstHero(const Player& player, const Value& row, const String& promised)
{
    if (!player.hero(promised))
        return promised;
    for (const Value& id : row["show_pool"].items())
        if (player.tables()["avatar"].has(id) && !player.hero(id.toText()))
            return id.toText();
    return promised;
}

// The first draw of a kind brings a hero, and ten draws bring at least one.
Value drawAll(Player& player, const Value& row, const Odds& odds, int times)
{
    const Value rewards = Value::list();
    bool hasHero = false;
    for (int i = 0; i < times; ++i) {
        rewards.push(drawOne(player, row, odds));
        // A reward is a record with a single id, and an A at its start marks a hero.
        hasHero |= rewards[i].keys()[0].starts_with('A');
    }
    const Value promised = player.constant("wager_guide")[odds.kind];
    // The promised hero takes the first place and so also satisfies the rule for ten draws, which
    // is why the other case is an else. Nothing has been given yet, so a reward can still be
    // replaced here.
    if (!player.attrs()["wager_had_first"][odds.kind] && !promised.isEmpty()) {
        rewards.set(0, one(firstHero(player, row, promised.keys()[0]), 1));
    } else if (times == kTen && !hasHero) {
        const int place = player.chance(kTen);
        rewards.set(place, one(anyHero(player, row), 1));
    }
    return rewards;
}

bool takeFreeDraw(Player& player, const Value& row, std::string_view kind)
{
    const Value starts = player.attrs()["wager_free_ts"], counts = player.attrs()["wager_free_count"];
    const double interval = row["free_interval"].toInt() * kMinuteMs;
    const int max = row["max_free_count"].toInt(), used = counts[kind].toInt();
    // With a daily limit the number used decides. Without one, an interval of 0 means that the
    // kind has no free draws.
    if (max > 0 ? used >= max : interval <= 0)
        return false;
    // With an interval of 10 minutes, a free draw at 12:00 allows the next from 12:10 on.
    if (Clock::now() - interval < starts[kind].dateMs())
        return false;
    starts.set(kind, Value::date(Clock::now()));
    if (max > 0) // Without a limit there is nothing to count.
        counts.set(kind, used + 1);
    return true;
}

Value cycleBonus(const Value& cycle)
{
    const int days = numberToInt((Clock::now() - World::instantOf(cycle["start_time"])) / kDayMs);
    // If a turn lasts 7 days and there are 3 bonuses, day 15 gives index 2 and day 21 begins again
    // at 0. Before the start the days are negative and count as 0.
    return cycle["wager"][std::max(days, 0) / cycle["cycle_days"].toInt() % cycle["wager"].size()];
}

Value draw(Player& player, const Value& params)
{
    const String kind = params["wager_id"].toText();
    const Value row = player.tables()["wager_normal"][kind], cycle = player.tables()["wager_cycle"][kind];
    const auto odds = std::ranges::find(kOdds, kind, &Odds::kind);
    const int times = params["times"].toInt();
    // Ten draws at once are refused for a kind with a cycle. The check on the odds must stay ahead
    // of drawAll, where the iterator is dereferenced.
    if (!row || odds == std::end(kOdds) || (times != 1 && (times != kTen || cycle)))
        throw Refusal { kOwnText, "没有这样的招贤。" };
    if (player.record()["vip_lv"].toInt() < row["vip_lv"].toInt())
        throw Refusal { kOwnText, "贵宾等级还不够。" };
    if (!params["free"])
        player.pay(row["pay_type"].toText(), row["price"][times == kTen ? 1 : 0].toInt());
    else if (times != 1 || !takeFreeDraw(player, row, kind))
        throw Refusal { kOwnText, "免费的招贤还没到时候" };

    const Value data = Value::record({ { "reward", drawAll(player, row, *odds, times) } });
    if (cycle) {
        data.set("wager_cycle_reward", cycleBonus(cycle));
        player.gain(data["wager_cycle_reward"]);
    }
    for (const Value& reward : data["reward"].items())
        player.gain(reward);
    // Set only after drawAll, which reads the old value to recognise a first draw.
    player.attrs()["wager_had_first"].set(kind, 1);

    for (const char* key : { "wager_had_first", "wager_free_ts", "wager_free_count" })
        data.set(key, player.attrs()[key]);
    data.set("syn_data", player.syn());
    return data;
}

Value forEachKind(const Player& player, const Value& value)
{
    const Value result = Value::record();
    for (const String& kind : player.tables()["wager_normal"].keys())
        result.set(kind, value);
    return result;
}

void newDay(Player& player) { player.attrs().set("wager_free_count", forEachKind(player, 0)); }

void begin(Player& player)
{
    newDay(player);
    player.attrs().set("wager_had_first", forEachKind(player, 0));
    // The last free draw is dated a day back, so any interval of up to a day is already over for a
    // new player.
    player.attrs().set("wager_free_ts", forEachKind(player, Value::date(Clock::now() - kDayMs)));
    player.gain("I4201", 1);
}

void grow(Player& player)
{
    // Marks all first draws as had, so no promised hero is due any more.
    player.attrs().set("wager_had_first", forEachKind(player, 1));
    // Ninety minutes already count towards the interval; if w2 has a longer one, only the rest is
    // left to wait.
    player.attrs()["wager_free_ts"].set("w2", Value::date(Clock::now() - 90 * kMinuteMs));
    player.gain("I4201", 24);
}

const Feature kSummon { { { "user.wager", draw } }, { .begin = begin, .grow = grow, .newDay = newDay } };

}
