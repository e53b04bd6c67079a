/*
 * Runs a ladder on which the player holds one rank and numbered townsfolk the others. The ladder
 * is not stored whole: rank n belongs to townsman n unless the player's notes name another under
 * placeKey(n), and entryAt resolves this for lists and battles. start checks a challenge and
 * leaves it in the notes; settle needs that note, removes it, moves the ranks and pays. A new day
 * resets the counts of challenges and purchases and sends a mail for the nights passed, up to a
 * limit.
 */
#include "game/utils/RangeKeys.h"
#include "platform/app/Clock.h"
#include "standin/Battle.h"
#include "standin/Feature.h"
#include "standin/Mailbox.h"
#include "standin/Stats.h"
#include "standin/Townsfolk.h"

// The arena: a ladder of townsfolk. Who beats a better one changes places with them.
namespace {

constexpr int kArena = 5, kLastRank = kTownsfolk;
constexpr int kNoMoreToday = 10059, kSomeLeft = 20703, kNoMorePurchases = 30083;
constexpr int kCoinsForAWin = 5;
constexpr int kListedRanks = 20, kKeptRecords = 20, kRivals = 3, kRivalSpan = 7;
constexpr int kTopRanks = 8; // Near the top any of these is a rival.
constexpr int kSeats = 5, kMostNights = 30; // Older mails are gone.

Value config(const Player& player) { return player.constant("pvp_config"); }

// In the attributes pvp_count is the number used up, in the other two places an allowance. With 5
// and 2 allowed and 7 used none is left, and buy lowers the used number to make room for one more.
int challengesLeft(const Player& player)
{
    return config(player)["pvp_count"].toInt() + player.vip()["pvp_count"].toInt()
        - player.attrs()["pvp_count"].toInt();
}

// Rank 0 means not yet on the ladder, so a stored best of 0 must not go into std::min, which would
// keep it for good. After that the lower number is the better one.
void setRank(Player& player, int rank)
{
    const int before = player.record()["pvp_rank"].toInt(),
              best = before == 0 ? rank : std::min(rank, before);
    for (const Value& place : { player.record(), player.attrs() }) {
        place.set("current_rank", rank);
        place.set("pvp_rank", best);
    }
}

// The first visit puts the player at the foot of the ladder.
int ownRank(Player& player)
{
    if (!player.record()["current_rank"])
        setRank(player, kLastRank);
    return player.record()["current_rank"].toInt();
}

String placeKey(int rank) { return "ladder " + std::to_string(rank); }

Value ownEntry(const Player& player, const Value& ids)
{
    const Value entry = asOthersSee(player), team = Value::list({ Value::list(), Value::list() });
    for (const int row : { 0, 1 }) {
        for (const Value& id : ids[row].items()) {
            if (const Value hero = player.hero(id.toText()))
                team[row].push(Value::record({ { "id", id }, { "lv", hero["lv"] }, { "star", hero["star"] },
                    { "rank", hero["rank"] } }));
        }
    }
    entry.set("team", team);
    entry.set("power", powerOfHeroes(player, ids));
    return entry;
}

Value entryAt(Player& player, int rank)
{
    // The player's own rank is tested first, because a note for it may be left from whoever stood
    // there before.
    const int moved = player.notes[placeKey(rank)].toInt();
    const Value entry = rank == ownRank(player) ? ownEntry(player, player.attrs()["pvp_team"])
                                                : townsman(player, moved ? moved : rank);
    entry.set("rank", rank);
    return entry;
}

// A bold one, a fair one and a near one.
Value drawRanks(Player& player)
{
    // Splits the ranks ahead into three bands, the farthest first. From 38 the span is min(7, 37 /
    // 3) = 7, which gives one rank each from 17 to 23, 24 to 30 and 31 to 37. The division keeps
    // the far band from passing rank 1: from 10 the span is 3 and that band is 1 to 3.
    const int own = ownRank(player), span = std::min(kRivalSpan, (own - 1) / kRivals);
    const Value ranks = Value::list();
    for (int step = kRivals; span > 1 && step-- > 0;)
        ranks.push(own - 1 - step * span - player.chance(span));
    // At rank 6 or better the bands are too narrow, so the top eight without the player are
    // thinned at random to three. Here a rival may also stand below the player.
    for (int rank = 1; span <= 1 && rank <= kTopRanks; ++rank)
        if (rank != own)
            ranks.push(rank);
    while (ranks.size() > kRivals)
        ranks.erase(player.chance(ranks.size()));
    return ranks;
}

// They stay until the player asks for others, or has fought.
Value rivalsOf(Player& player, bool isAskedForOthers = false)
{
    const Value before = player.notes["rivals"], rivals = Value::list();
    Value ranks = before;
    // Draws when nothing is kept, and again as long as a requested change brings the same ranks.
    while (!ranks || (isAskedForOthers && ranks.toText() == before.toText()))
        ranks = drawRanks(player);
    player.notes.set("rivals", ranks);
    for (const Value& rank : ranks.items())
        rivals.push(entryAt(player, rank.toInt()));
    return Value::record({ { "current_rank", ownRank(player) }, { "pk_ranks", rivals } });
}

// Marks the challenged side with is_p and stores both sides under their uids. A positive change
// means ranks climbed. Beyond twenty records the oldest, at index 0, is dropped.
void addRecord(
    Player& player, const Value& challenger, const Value& challenged, int sign, int change, double time)
{
    challenger.set("is_p", 0);
    challenged.set("is_p", 1);
    const Value record
        = Value::record({ { "sign", sign }, { "time", Value::date(time) }, { "rank", change } });
    record.set(challenger["uid"], challenger);
    record.set(challenged["uid"], challenged);
    if (!player.notes.has("pvp_record"))
        player.notes.set("pvp_record", Value::list());
    const Value records = player.notes["pvp_record"];
    records.push(record);
    if (records.size() > kKeptRecords)
        records.erase(0);
}

// The grown player's first record: its heroes have not grown yet when it begins.
void addYesterdaysRecord(Player& player)
{
    // The note is erased so that this happens once. Sign 0 says that the challenger lost, change 0
    // that no rank moved.
    const Value challenger = townsman(player, player.notes["challenger"].toInt());
    player.notes.erase("challenger");
    addRecord(player, challenger, ownEntry(player, player.attrs()["pvp_team"]), 0, 0,
        Clock::now() - 26 * 3'600'000);
}

// The whole of it stands in front there.
void defendWithCampaignTeam(Player& player)
{
    const Value front = Value::list();
    for (const Value& row : player.notes["campaign team"].items())
        for (const Value& id : row.items())
            if (front.size() < kSeats)
                front.push(id);
    if (!front.isEmpty())
        player.attrs().set("pvp_team", Value::list({ front, Value::list() }));
}

Value rivals(Player& player, const Value& params)
{
    if (player.notes["challenger"])
        addYesterdaysRecord(player);
    if (!player.attrs()["pvp_team"])
        defendWithCampaignTeam(player);
    const Value data = rivalsOf(player, !params.has("myteam")); // As it is sent on opening the screen.
    if (const Value team = player.attrs()["pvp_team"])
        data.set("my_team", ownEntry(player, team)["team"]);
    return data;
}

Value ranking(Player& player, const Value&)
{
    const Value entries = Value::list();
    for (int rank = 1; rank <= kListedRanks; ++rank)
        entries.push(entryAt(player, rank));
    return Value::record({ { "rank_list", entries } });
}

// The client's clock counts whole seconds.
bool isResting(const Player& player)
{
    return Clock::now()
        < player.attrs()["pvp_cd_time"].toNumber(0) + config(player)["cd_time"].toNumber(0) * 60'000 - 2000;
}

Value start(Player& player, const Value& params)
{
    if (challengesLeft(player) <= 0)
        throw Refusal { kNoMoreToday };
    if (isResting(player))
        throw Refusal { kOwnText, "先歇一歇，再上擂台。" };
    const int rank = params["rank"].toInt();
    // A rank off the ladder, the player's own, or one where somebody else stands than the request
    // says is answered with the list of rivals instead of a refusal.
    if (rank < 1 || rank > kLastRank || rank == ownRank(player)
        || entryAt(player, rank)["uid"] != params["ruid"])
        return rivalsOf(player);

    const Value rival = entryAt(player, rank);
    const int seed = newSeed(player);
    const Value battle = describeBattle(player, kArena, "M10", params["myteam"], rival["team"][0], seed);
    battle.set("name", "[" + player.record()["name"].toText() + "] 对 {" + rival["name"].toText() + "}");
    // settle takes rank and team from this note, not from its own request.
    player.notes.set("challenge", Value::record({ { "rank", rank }, { "team", params["myteam"] } }));
    return Value::record({ { "init_data", battle }, { "seed", seed } });
}

Value settle(Player& player, const Value& params)
{
    const Value challenge = player.notes["challenge"], attrs = player.attrs();
    if (!challenge)
        throw Refusal { kOwnText, "没有正在进行的挑战。" };
    // Erased before anything is paid, so one start brings one reward. The rivals go too, as the
    // next list must fit the new rank.
    player.notes.erase("challenge");
    player.notes.erase("rivals");
    // These and the rival are read before setRank changes them; entryAt too depends on where the
    // player stands.
    const int before = ownRank(player), best = player.record()["pvp_rank"].toInt();
    const Value rival = entryAt(player, challenge["rank"].toInt());
    const bool hasWon = params["sign"] == kWin;
    // Only a win over a better rank moves anybody. From 38 against 30, the note for 38 names the
    // beaten townsman and the player stands at 30.
    if (hasWon && rival["rank"].toInt() < before) {
        player.notes.set(placeKey(before), townsmanOf(rival["uid"]));
        setRank(player, rival["rank"].toInt());
    }
    // Rewards a new best, not a climb. From a best of 38 to rank 30 it is 8, so the win brings 5 +
    // 8 = 13 coins; with an earlier best of 25 it is 0 and the win brings 5.
    const int rank = ownRank(player), bettered = std::max(0, best - rank);
    addRecord(
        player, ownEntry(player, challenge["team"]), rival, hasWon ? kWin : 0, before - rank, Clock::now());
    player.gain("mark", config(player)["mark"].toInt() * (hasWon ? 2 : 1));
    if (hasWon)
        player.gain("coin", kCoinsForAWin + bettered);
    attrs.set("pvp_count", attrs["pvp_count"].toInt() + 1);
    attrs.set("pvp_cd_time", Value::date(Clock::now()));
    return Value::record({ { "pvp_rank", attrs["pvp_rank"] }, { "current_rank", rank },
        { "pvp_cd_time", attrs["pvp_cd_time"] }, { "pvp_count", attrs["pvp_count"] },
        { "highest_rank", bettered }, { "syn_data", player.syn() } });
}

Value saveTeam(Player& player, const Value& params)
{
    player.attrs().set("pvp_team", params["myteam"]);
    return {};
}

Value records(Player& player, const Value&)
{
    return Value::record({ { "pvp_record", player.notes["pvp_record"] } });
}

Value buy(Player& player, const Value&)
{
    const Value attrs = player.attrs();
    if (challengesLeft(player) > 0)
        throw Refusal { kSomeLeft };
    if (attrs["pvp_buy_count"].toInt() >= player.vip()["pvp_buy_count"].toInt())
        throw Refusal { kNoMorePurchases };
    // Paid before the counts change, so that a refusal leaves them as they were.
    player.pay("coin", config(player)["buy_coin"].toInt());
    attrs.set("pvp_count", attrs["pvp_count"].toInt() - 1);
    attrs.set("pvp_buy_count", attrs["pvp_buy_count"].toInt() + 1);
    return Value::record({ { "pvp_count", attrs["pvp_count"] }, { "pvp_buy_count", attrs["pvp_buy_count"] },
        { "syn_data", player.syn() } });
}

// Nothing is taken for a rest that is over, or of no use.
Value rest(Player& player, const Value&)
{
    if (challengesLeft(player) <= 0)
        throw Refusal { kNoMoreToday };
    if (isResting(player))
        player.pay("coin", config(player)["cd_coin"].toInt());
    // A rest that began at time 0 is long over, which makes isResting false.
    player.attrs().set("pvp_cd_time", Value::date(0));
    return Value::record({ { "pvp_cd_time", Value::date(0) }, { "syn_data", player.syn() } });
}

void resetCounts(Player& player)
{
    player.attrs().set("pvp_count", 0);
    player.attrs().set("pvp_buy_count", 0);
}

void begin(Player& player)
{
    // ownRank turns this 0 into the last rank on the first visit.
    setRank(player, 0);
    resetCounts(player);
}

// Below those of the same power, so that the next rivals can be beaten.
void grow(Player& player)
{
    constexpr int kGrownRank = 38;
    setRank(player, kGrownRank);
    // Makes room by moving the townsfolk from 38 on down by one: rank 39 is held by number 38,
    // rank 40 by number 39. The last number drops off the ladder.
    for (int rank = kGrownRank + 1; rank <= kLastRank; ++rank)
        player.notes.set(placeKey(rank), rank - 1);
    const Value team
        = Value::list({ Value::list({ "A900", "A001", "A002", "A003", "A004" }), Value::list() });
    player.attrs().set("pvp_team", team);
    player.notes.set("challenger", kGrownRank + 2);
}

void newDay(Player& player)
{
    resetCounts(player);
    // Not read through ownRank, which would put a player who has not visited yet on the ladder.
    const int rank = player.record()["current_rank"].toInt();
    // The oldest night comes first: after 3 nights ago runs 2, 1, 0 and the mails are 48, 24 and 0
    // hours old.
    for (int ago = std::min(player.nightsPassed, kMostNights); rank > 0 && ago-- > 0;)
        sendMail(player,
            { .title = "擂台的彩头",
                .sender = "擂台管事",
                .text = "昨夜收锣时，你排在(第" + std::to_string(rank) + "名)。彩头请收好。",
                .gifts = entryForRank(config(player)["pvp_gift"], rank),
                .ageHours = 24.0 * ago });
}

const Feature kArenaBattles {
    {
        { "user.get_pk_list", rivals },
        { "user.get_rank_list", ranking },
        { "user.get_pvp_records", records },
        { "user.buy_pvp_count", buy },
        { "user.reset_pvp_time", rest },
        { "user.pk_combat_pvp_init", start },
        { "user.pk_combat_pvp", settle },
        { "user.pvp_change_team", saveTeam },
    },
    { .begin = begin, .grow = grow, .newDay = newDay },
};

}
