/*
 * Runs a card game in which the player draws three cards, may redraw single ones for a rising
 * price, and collects a prize that grows with matching cards. The hand and its counters live in
 * the "universe" attribute, which play() fills, redraw() changes and collect() empties; a new draw
 * is refused until the last hand is collected. Points gather in player.notes and are ranked
 * against a fixed table of rivals. newDay() pays out the rank, then clears the points and moves on
 * to the next library of treasures.
 */
#include "game/utils/RangeKeys.h"
#include "standin/Feature.h"
#include "standin/Mailbox.h"

// The three-card draw and its ranking.

namespace {

constexpr int kUsedUp = 20863, kHandOnTable = 20943, kNoHand = 20872;
constexpr int kCards = 3;
// Positions in the list that begin(), play() and collect() write whole. They put 0 at index 1,
// which is not read here.
constexpr int kUses = 0, kHand = 2, kRedraws = 3; // Of the state.
constexpr int kPairFactor = 2, kTripleFactor = 5, kPoints = 10;

struct Rival {
    const char* name;
    const char* portrait;
    int lv, vip, score;
};
// Must stay sorted by falling score, since ranking() inserts the player's row by position and
// numbers the rows from the top.
constexpr Rival kRivals[] {
    { "十拿九稳", "A008", 58, 9, 1280 },
    { "河灯照影", "A018", 52, 6, 940 },
    { "东街卖糖的小满", "A012", 47, 4, 610 },
    { "LuckyLantern", "A003", 44, 0, 380 },
    { "再来一把", "A007", 39, 2, 210 },
    { "阿蛮", "A015", 31, 0, 130 },
    { "手气平平", "A002", 26, 1, 70 },
    { "路过的", "A021", 15, 0, 20 },
};

Value rules(const Player& player) { return player.constant("universe"); }
Value state(const Player& player) { return player.attrs()["universe"]; }
int score(const Player& player) { return player.notes["cards score"].toInt(); }

// The library in use is picked by "n", which newDay() advances.
Value treasures(const Player& player)
{
    return player.tables()["universe"]["avatar_fragment_libs"][player.attrs()["universe_libs"]["n"]];
}

// Few kinds of cards, so that pairs are common.
constexpr std::pair<const char*, int> kPlain[] { { "gold", 2000 }, { "soul", 20 }, { "I4002", 2 } };

Value plainCard(int kind) { return Value::record({ { kPlain[kind].first, kPlain[kind].second } }); }

Value anyCard(Player& player)
{
    // With three plain kinds the roll is one of 0 to 7: 0 to 5 give each plain kind two chances in
    // eight, and 6 and 7 give a treasure, so one card in four.
    const int roll = player.chance(2 * std::size(kPlain) + 2);
    if (roll / 2 < std::ssize(kPlain))
        return plainCard(roll / 2);
    return treasures(player)[player.chance(treasures(player).size())][0].copyValues();
}

struct Prize {
    Value card;
    int factor;
};

// The card that lies there most often, else the middle one.
Prize prizeOf(const Value& hand)
{
    // Cards match by the item they hold, not by its amount. The hand must have three cards.
    const auto match = [&](int a, int b) { return hand[a].keys() == hand[b].keys(); };
    if (match(0, 1) && match(1, 2))
        return { hand[1], kTripleFactor };
    if (match(0, 2))
        return { hand[0], kPairFactor };
    // If the outer two differ, any pair includes the middle card, so that card is the prize either
    // way and only the factor depends on a match.
    return { hand[1], match(0, 1) || match(1, 2) ? kPairFactor : 1 };
}

// Returns 0 for a player without points, otherwise 1 to 9. Ties go to the rival: 210 points are
// level with the fifth rival and give place 6.
int place(const Player& player)
{
    const auto isAhead = [&](const Rival& rival) { return rival.score >= score(player); };
    return score(player) > 0 ? 1 + static_cast<int>(std::ranges::count_if(kRivals, isAhead)) : 0;
}

void addScore(Player& player, int points)
{
    player.notes.set("cards score", score(player) + points);
    // The best place is the smallest number, and 0 means none so far, so it must not enter the
    // minimum. The score is stored first because place() reads it.
    const int best = player.notes["cards best"].toInt();
    player.notes.set("cards best", best > 0 ? std::min(best, place(player)) : place(player));
}

Value info(Player& player, const Value& = {})
{
    const Value data = Value::record({ { "universe", state(player) },
        { "universe_libs", player.attrs()["universe_libs"] }, { "rare_lib", treasures(player) },
        { "user_rank", place(player) }, { "user_score", score(player) } });
    // The prize is worked out anew from the hand on the table, so it follows each redraw. Without
    // a hand both fields are left out.
    if (const Value hand = state(player)[kHand]; !hand.isEmpty()) {
        data.set("reward", prizeOf(hand).card);
        data.set("mul", prizeOf(hand).factor);
    }
    return data;
}

Value changed(Player& player)
{
    const Value data = info(player);
    data.set("syn_data", player.syn());
    return data;
}

Value play(Player& player, const Value& params)
{
    const int uses = state(player)[kUses].toInt();
    const int bonus = player.vip()["universe_count"].toInt();
    if (!state(player)[kHand].isEmpty())
        throw Refusal { kHandOnTable };
    // Draws below the free count cost nothing. Later ones need the request to name "coin" as
    // payment, up to the maximum plus the VIP bonus.
    const bool isFree = uses < rules(player)["free_count"].toInt();
    if (uses >= rules(player)["max_count"].toInt() + bonus || (!isFree && params["_type"] != "coin"))
        throw Refusal { kUsedUp };
    if (!isFree)
        player.pay("coin", rules(player)["price"][0].toInt());

    // The tutorial has the middle card of the very first hand redrawn, so that one is not worth keeping.
    const Value hand = player.attrs()["universe_count"].toInt() == 0
        ? Value::list({ plainCard(0), plainCard(1), plainCard(0) })
        : Value::list();
    // The prepared first hand already has three cards and skips this loop. It holds gold, soul,
    // gold, which is a pair worth twice 2000 gold even before the redraw.
    while (hand.size() < kCards)
        hand.push(anyCard(player));
    // Storing the whole list counts the draw and sets the redraws back to 0, so prices start
    // afresh with each hand.
    player.attrs().set("universe", Value::list({ uses + 1, 0, hand, 0 }));
    player.attrs().set("universe_count", player.attrs()["universe_count"].toInt() + 1);
    addScore(player, kPoints);
    return changed(player);
}

// The first redraw is free, the next ones follow the list in prices[1], and after its end the
// price rises evenly. With three listed prices, the fourth redraw takes the last of them, and the
// fifth costs prices[2][0] * 3 + prices[2][1].
int redrawPrice(const Value& prices, int redraws)
{
    if (redraws <= prices[1].size())
        return redraws == 0 ? 0 : prices[1][redraws - 1].toInt();
    return prices[2][0].toInt() * (redraws - 1) + prices[2][1].toInt();
}

Value redraw(Player& player, const Value& params)
{
    const Value hand = state(player)[kHand];
    const int index = params["_index"].toInt(), redraws = state(player)[kRedraws].toInt();
    // An empty hand has size 0, so this also refuses a redraw when nothing is on the table.
    if (index < 0 || index >= hand.size())
        throw Refusal { kNoHand };
    player.pay("coin", redrawPrice(rules(player)["price"], redraws));
    Value card = anyCard(player);
    // The new card must hold a different item from the one it replaces, so a paid redraw always
    // changes something. The three plain kinds guarantee that the loop can find one.
    while (card.keys() == hand[index].keys())
        card = anyCard(player);
    hand.set(index, card);
    state(player).set(kRedraws, redraws + 1);
    return changed(player);
}

Value collect(Player& player, const Value&)
{
    if (state(player)[kHand].isEmpty())
        throw Refusal { kNoHand };
    const Prize prize = prizeOf(state(player)[kHand]);
    for (const auto& [id, count] : prize.card.entries())
        player.gain(id.toText(), count.toInt() * prize.factor);
    // A single card brings 10 points, a pair 40 and a triple 250, on top of the 10 that play()
    // gave for the draw.
    const int points = kPoints * prize.factor * prize.factor;
    addScore(player, points);
    // Keeps the count of uses, so that collecting does not give back a draw. The prize was taken
    // from the hand before this clears it.
    player.attrs().set("universe", Value::list({ state(player)[kUses], 0, Value::list(), 0 }));
    const Value data = changed(player);
    data.set("add_score", points);
    return data;
}

Value rankRow(const Value& name, const Value& portrait, int lv, int vip, int score)
{
    return Value::record(
        { { "name", name }, { "portrait", portrait }, { "lv", lv }, { "vip_lv", vip }, { "score", score } });
}

Value ranking(Player& player, const Value&)
{
    const Value rows = Value::list();
    for (const Rival& rival : kRivals)
        rows.push(rankRow(rival.name, rival.portrait, rival.lv, rival.vip, rival.score));
    if (place(player) > 0) {
        const Value own = rankRow(player.record()["name"], player.attrs()["portrait"], player.lv(),
            player.record()["vip_lv"].toInt(), score(player));
        own.set("border", player.attrs()["border"]);
        // Places count from 1 and rows from 0. At place 6 the row goes to index 5, behind the five
        // rivals that are level or ahead.
        rows.insert(place(player) - 1, own);
    }
    for (int i = 0; i < rows.size(); ++i)
        rows[i].set("rank", i + 1);
    return Value::record(
        { { "all_rank", rows }, { "universe_max_rank", player.notes["cards best"].toInt() } });
}

void begin(Player& player)
{
    player.attrs().set("universe", Value::list({ 0, 0, Value::list(), 0 }));
    player.attrs().set("universe_libs", Value::record({ { "n", 0 } }));
    player.attrs().set("universe_count", 0);
}

void grow(Player& player)
{
    // Any count but 0 keeps play() from dealing the tutorial's hand. The 190 points below put a
    // player who had none at place 6.
    player.attrs().set("universe_count", 12);
    addScore(player, 190);
}

void sendRankReward(Player& player)
{
    sendMail(player,
        { .title = "翻牌的彩头",
            .sender = "老庄家",
            .text = "上回的手气，你排在(第" + std::to_string(place(player)) + "名)。彩头请收好。",
            .gifts = entryForRank(rules(player)["rank_reward"], place(player), "0")["reward"] });
}

// A hand that was left on the table stays there.
void newDay(Player& player)
{
    // The mail must go out before the score is erased below, because place() would then give 0.
    // Players without points get no mail.
    if (place(player) > 0)
        sendRankReward(player);
    const Value library = player.attrs()["universe_libs"];
    const int libraries = player.tables()["universe"]["avatar_fragment_libs"].size();
    // Goes round the libraries: with three of them, 0, 1, 2 and back to 0. The table must hold at
    // least one.
    library.set("n", (library["n"].toInt() + 1) % libraries);
    state(player).set(kUses, 0);
    // "cards best" is left alone, so the best place outlasts the day.
    player.notes.erase("cards score");
}

const Feature kThreeCards { {
                                { "user.universe_info", info },
                                { "user.universe_rank", ranking },
                                { "user.universe_reward", collect },
                                { "user.universe_use", play },
                                { "user.universe_use_one", redraw },
                            },
    { .begin = begin, .grow = grow, .newDay = newDay } };

}
