/*
 * Opens battles with start, which draws the drops and keeps them in the notes, and closes them
 * with settle, which pays out and may move the frontier. Stage gathers tables and progress for one
 * request and refuses a stage that is not open, so handlers that build one can rely on it. Its
 * info and frontier also serve to write the player's progress. Sweeps go through the same costs
 * and rewards several times without a battle. Each chapter has one record, with the normal mode
 * under 0 and the elite mode under 1.
 */
#include "platform/app/Clock.h"
#include "standin/Battle.h"
#include "standin/Dragons.h"
#include "standin/Feature.h"
#include "standin/Merchants.h"
#include "standin/World.h"

// The campaign in its two modes: battles, star chests, more elite attempts, sweeps. A frontier is [chapter,
// position in its stage list].
namespace {

constexpr int kNormal = 0, kElite = 1;
constexpr int kAllStars = 3, kMostSweeps = 10;
constexpr int kNoMoreToday = 20813, kNotClaimable = 20894, kNoResets = 21526, kSomeLeft = 20572;
constexpr const char* kSweepTicket = "I4200";
constexpr const char* kFrontiers[] { "combat", "combat_advanced" };
constexpr const char* kChests[] { "perfect_general", "perfect_hard" };

// Stars, elite battles and sweeps belong to these stages only. Their position among themselves,
// not in the whole list, is the index into score and count.
bool isBig(const Value& stage) { return stage.textView().starts_with("C1"); }

// The stage at end is not counted: in a list of big, small, big, the one at index 2 gets 1.
int bigStages(const Value& stages, int end)
{
    int count = 0;
    for (int index = 0; index < end; ++index)
        count += isBig(stages[index]);
    return count;
}

// The stage at index itself qualifies. When none is left the size of the list comes back, which
// advance takes as the end of the chapter.
int nextBig(const Value& stages, int index)
{
    while (index < stages.size() && !isBig(stages[index]))
        ++index;
    return index;
}

Value newChapter(const Player& player, const String& chapter)
{
    const Value stages = player.tables()["battle"][chapter]["combat"];
    // Builds a new list at each call, so that score and count cannot become one shared list.
    const auto zeros = [count = bigStages(stages, stages.size())] {
        return Value::list(std::vector<Value>(static_cast<size_t>(count), Value(0)));
    };
    return Value::record({ { "0", Value::record({ { "score", zeros() } }) },
        { "1", Value::record({ { "score", zeros() }, { "count", zeros() } }) } });
}

struct Stage {
    // The initialisers run in the order in which the members are declared and depend on it:
    // chapter gives stages, and stages give row and star. Another order of declaration would read
    // members that are not set yet.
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
        // Chapters are compared as text, which works as long as their numbers have two digits: B09
        // comes before B10.
        const bool isOpen = chapter < reached || (chapter == reached && index <= frontier[1].toInt());
        if (row.isNone() || info.isNone() || !isOpen || (mode == kElite && !isBig(stages[index])))
            throw Refusal { kOwnText, "这一关还没有开放。" };
    }

    bool isFrontier() const { return frontier[0] == chapter && frontier[1] == index; }
    double factor(const Player& player, int entry) const
    {
        return mode == kElite ? player.constant("combat_advanced")[entry].toNumber(1) : 1;
    }
    // The factor of an activity; they hold for stages that are passed.
    double bonus(const Player& player, const char* kind, const char* key) const
    {
        const Value activity = player.tables()["ploy_system_simple"][kind];
        const double now = Clock::now();
        // The start belongs to the period, the end does not. The frontier stage gets no bonus, so
        // the result can change once advance has run.
        const bool holds = !isFrontier() && World::instantOf(activity["start_time"]) <= now
            && now < World::instantOf(activity["end_time"]);
        return holds ? activity[key].toNumber(1) : 1;
    }
    int energy(const Player& player) const
    {
        const int cost = numberToInt(row["energy"].toInt() * factor(player, 3));
        return numberToInt(cost * bonus(player, "battle_energy", "energy"));
    }
    int avatarExp(const Player& player) const
    {
        return numberToInt(row["avatar_exp"].toInt() * factor(player, 5));
    }
    int attemptsLeft(const Player& player) const
    {
        // Only the elite record has a count, and star is a fitting index because the constructor
        // lets only big stages through in that mode.
        return player.constant("combat_advanced")[0].toInt() - info["count"][star].toInt();
    }
    Value drops(const Player& player, int seed) const
    {
        const Value found = usualDrops(player, seed);
        for (const auto& [id, count] : found.entries()) {
            // Ids that begin with I2 follow one activity and the rest another: with itemdrop at 2,
            // a count of 4 becomes 8.
            const double more = id.textView().starts_with("I2") ? bonus(player, "battle_af", "afdorp")
                                                                : bonus(player, "battle_item", "itemdrop");
            found.set(id, numberToInt(count.toInt() * more));
        }
        return found;
    }
    // All that the stage's card lists may drop.
    Value usualDrops(const Player& player, int seed) const
    {
        const Value more = row[mode == kElite ? "advanced_reward" : "random_reward"];
        // Copied because the loop below adds to the list, and the shared table must not grow.
        const Value chances = more.isList() ? more.copyValues() : Value::list();
        for (const Value& id : row["show_reward"].items()) {
            // Materials are certain, and a few rounds bring what a hero needs for a rank.
            const Value material = player.tables()["equip_material"][id];
            // A material with tl 5 gives 2 + 5 / 2 = 4 pieces; anything else is one piece with a
            // chance of 0.6.
            const int count = material ? 2 + material["tl"].toInt() / 2 : 1;
            chances.push(Value::list({ Value::record({ { id.textView(), count } }), material ? 1 : 0.6 }));
        }
        return drawRewards(chances, seed);
    }
    void useAttempt(const Player& player, int times) const
    {
        if (mode != kElite)
            return;
        // The whole number is tested before the count changes, so a sweep too long for the day
        // uses up no attempt.
        if (times > attemptsLeft(player))
            throw Refusal { kNoMoreToday };
        info["count"].set(star, info["count"][star].toInt() + times);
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
    // Energy is only checked here and taken in reward, after a win. spendEnergy is called for its
    // refusal when there is too little.
    if (player.energy() < stage.energy(player))
        player.spendEnergy(stage.energy(player)); // Refuses.
    if (mode == kElite && stage.attemptsLeft(player) <= 0)
        throw Refusal { kNoMoreToday };
    const int seed = newSeed(player);
    // Drawn now, so that the reply shows what settle will hand out. The note "team" is for
    // training after the battle, "campaign team" for the arena, which builds its first defence
    // from it.
    player.notes.set("drops", stage.drops(player, seed));
    player.notes.set("team", params["myteam"]);
    player.notes.set("campaign team", params["myteam"]);
    return Value::record(
        { { "rewards", player.notes["drops"] }, { "seed", seed }, { "syn_data", player.syn() } });
}

void reward(Player& player, const Stage& stage, int times)
{
    // Energy goes first, so that a refusal comes before the gains. Each amount is made whole
    // before it is multiplied, so ten sweeps bring exactly ten times the gold of one.
    player.spendEnergy(stage.energy(player) * times);
    player.gain("gold", numberToInt(stage.row["gold"].toInt() * stage.factor(player, 7)) * times);
    player.gain("exp", numberToInt(stage.row["exp"].toInt() * stage.factor(player, 5)) * times);
}

// Moves the frontier on; gives the chapter that opens, or "". After the last one that is a chapter which does
// not exist.
String advance(Player& player, const Stage& stage)
{
    // Small stages are skipped in the elite mode, so its frontier rests on a big stage or at the
    // end of the list.
    const auto playable = [&](const Value& stages, int index) {
        return stage.mode == kElite ? nextBig(stages, index) : index;
    };
    stage.frontier.set(1, playable(stage.stages, stage.index + 1));
    if (stage.frontier[1].toInt() < stage.stages.size())
        return {};
    // B03 gives 4 and so B04; B09 gives 10 and so B10, without the extra zero.
    const int number = Value(stage.chapter.substr(1)).toInt() + 1;
    const String following = (number < 10 ? "B0" : "B") + std::to_string(number);
    stage.frontier.set(0, following);
    stage.frontier.set(1, playable(player.tables()["battle"][following]["combat"], 0));
    // Both modes share the chapter's record. The second to arrive must not replace it, or the
    // scores of the first would be lost.
    if (!player.attrs()["combat_info"].has(following))
        player.attrs()["combat_info"].set(following, newChapter(player, following));
    return following;
}

template <int mode> Value settle(Player& player, const Value& params)
{
    const Stage stage(player, params, mode);
    String opened;
    // Without a win neither energy nor an attempt is used, and the drops are discarded below.
    if (params["sign"] == kWin) {
        stage.useAttempt(player, 1);
        reward(player, stage, 1);
        player.gain(player.notes["drops"]);
        player.trainTeam(player.notes["team"], stage.avatarExp(player));
        if (isBig(stage.stages[stage.index])) {
            // The score sent is held between 1 and 3, and the best one stays: a 2 after a 3 leaves
            // 3.
            const int best = std::max(
                stage.info["score"][stage.star].toInt(), std::clamp(params["score"].toInt(), 1, kAllStars));
            stage.info["score"].set(stage.star, best);
        }
        // Has to follow reward, where the energy depends on isFrontier; advance makes that false.
        if (stage.isFrontier())
            opened = advance(player, stage);
    }
    player.notes.erase("drops");
    const Value reply = Value::record({ { kFrontiers[mode], stage.frontier }, { "syn_data", player.syn() } });
    callMerchants(player, reply);
    if (mode == kElite) {
        reply.set("combat_info", stage.info);
        return reply;
    }
    if (params["sign"] == kWin)
        callDragons(player, stage.chapter, stage.index, reply);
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
    // An empty list would pass through the loop without a failure, so it counts as not perfect
    // from the start.
    bool isPerfect = !scores.isEmpty();
    for (const Value& score : scores.items())
        isPerfect = isPerfect && score.toInt() >= kAllStars;
    if (!isPerfect || claimed.holds(chapter))
        throw Refusal { kNotClaimable };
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
    if (stage.attemptsLeft(player) > 0)
        throw Refusal { kSomeLeft };
    if (bought >= player.vip()["combat_advanced_buy"].toInt())
        throw Refusal { kNoResets };
    // The price rises with each purchase of the day, whichever stage it is for. With 50 in
    // config[1] and 20 in config[2] it would be 20, then 70, then 120.
    player.pay("coin", config[1].toInt() * bought + config[2].toInt());
    stage.info["count"].set(stage.star, 0);
    player.attrs().set("combat_advanced_count", bought + 1);
    return Value::record({ { "syn_data", player.syn() }, { "combat_advanced_count", bought + 1 },
        { "combat_info_count", stage.info["count"] } });
}

// In place of the experience that one hero would have gained: in the largest bottles that it fills.
Value oilFor(const Player& player, int exp, int times)
{
    for (const char* id : { "I4003", "I4002", "I4001" })
        if (const int bottles = exp / player.tables()["consumables"][id]["effect"][1].toInt(); bottles > 0)
            return Value::record({ { id, bottles * times } });
    return Value::record();
}

Value sweep(Player& player, const Value& params)
{
    const Stage stage(player, params, params["type"] == kElite ? kElite : kNormal);
    if (!isBig(stage.stages[stage.index]) || stage.info["score"][stage.star] != kAllStars)
        throw Refusal { kOwnText, "三星通关以后才能扫荡。" };
    const int times = std::clamp(params["num"].toInt(), 1, kMostSweeps);
    const int tickets = std::min(times, player.count(kSweepTicket));
    const Value price = player.constant("combat_sweep");
    // Fewer tickets are held than times, so this payment cannot succeed and the sweep ends here
    // unless the player agreed to is_coin.
    if (tickets < times && !params["is_coin"])
        player.pay(kSweepTicket, times); // Refuses.
    // Tickets cover what they can and the currency named in price[0] the rest: ten sweeps with 4
    // tickets pay the price 6 times.
    player.pay(price[0].toText(), price[1].toInt() * (times - tickets));
    player.pay(kSweepTicket, tickets);
    stage.useAttempt(player, times);
    reward(player, stage, times);
    const Value rewards = Value::list();
    for (int round = 0; round < times; ++round) {
        const Value drops = Value::list();
        // Each round draws with a new seed, and its drops are listed apart for the reply.
        for (const auto& [id, count] : stage.drops(player, newSeed(player)).entries()) {
            player.gain(id.toText(), count.toInt());
            drops.push(Value::record({ { id.textView(), count } }));
        }
        rewards.push(drops.isEmpty() ? Value() : drops);
    }
    const Value oil = oilFor(player, stage.avatarExp(player), times);
    player.gain(oil);
    const Value reply
        = Value::record({ { "syn_data", player.syn() }, { "rewards", rewards }, { "exp_items", oil } });
    callMerchants(player, reply);
    if (stage.mode == kElite)
        reply.set("combat_info_count", stage.info["count"]);
    return reply;
}

void begin(Player& player)
{
    const Value stages = player.tables()["battle"]["B01"]["combat"];
    player.attrs().set("combat", Value::list({ "B01", 0 }));
    // The first big stage need not be at index 0, so it is looked up.
    player.attrs().set("combat_advanced", Value::list({ "B01", nextBig(stages, 0) }));
    player.attrs().set("combat_info", Value::record({ { "B01", newChapter(player, "B01") } }));
    player.attrs().set("combat_star_reward", Value::list({ Value::list(), Value::list() }));
    player.attrs().set("combat_advanced_count", 0);
}

// In the last chapter, with the chests of the first two waiting; the elite campaign is two chapters behind.
void grow(Player& player)
{
    const struct {
        const char* chapter;
        Value normal, elite;
    } stars[] {
        { "B01", Value::list({ 3, 3, 3, 3, 3 }), Value::list({ 3, 3, 3, 2, 3 }) },
        { "B02", Value::list({ 3, 3, 3, 3, 3 }), Value::list({ 3, 2, 0, 0, 0 }) },
        { "B03", Value::list({ 3, 3, 2, 3, 1 }), Value::list({ 0, 0, 0, 0, 0 }) },
        { "B04", Value::list({ 3, 2, 0, 0, 0 }), Value::list({ 0, 0, 0, 0, 0 }) },
    };
    for (const auto& [chapter, normal, elite] : stars) {
        const Value info = newChapter(player, chapter);
        // Only the scores are replaced; the elite attempts stay at the zeros from newChapter.
        info[kNormal].set("score", normal);
        info[kElite].set("score", elite);
        player.attrs()["combat_info"].set(chapter, info);
    }
    // The position counts small stages too, so it need not match the number of scores above.
    player.attrs().set("combat", Value::list({ "B04", 3 }));
    player.attrs().set("combat_advanced", Value::list({ "B02", 4 }));
    player.gain(kSweepTicket, 30);
}

void newDay(Player& player)
{
    player.attrs().set("combat_advanced_count", 0);
    // Fresh zeros of the right length come from newChapter, and the scores stay untouched.
    for (const auto& [chapter, info] : player.attrs()["combat_info"].entries())
        info[kElite].set("count", newChapter(player, chapter.toText())[kElite]["count"]);
}

// start and settle are templates on the mode, so that each route gets a function with just the two
// parameters of a handler.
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
    { .begin = begin, .grow = grow, .newDay = newDay } };

}
