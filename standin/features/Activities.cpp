/*
 * Counts what a player does and pays for it in tiers, gifts, board prizes and a monthly ranking.
 * Deeds come in through notice, which adds recharged sums and spent coins to counters in the
 * player's attributes. The claim handlers hold those counters against the tables, hand out the
 * goods and note what was taken. enrol has to run before count, which only adds to records that
 * exist. newDay moves the login count, clears a finished board and, when the month has changed,
 * closes the ranking.
 */
#include "game/utils/RangeKeys.h"
#include "platform/app/Clock.h"
#include "standin/Feature.h"
#include "standin/Mailbox.h"
#include "standin/World.h"

// The activities: days of logging in, recharge, spending and its ranking, the dice board. Those of the sample
// world have one period, which outlasts it; each kind's table stands under that period's date.
namespace {

constexpr int kNotMet = 21539, kTooSoon = 21518, kBoardFinished = 21513;
constexpr double kMinuteMs = 60'000, kDayMs = 24 * 3'600'000;
constexpr double kGraceMs = 2000; // The client's clock counts whole seconds.
constexpr int kPips = 6;
constexpr const char* kRanking = "consume_cost";

constexpr struct {
    const char *name, *portrait;
    int lv, vip, spent, stage;
} kRivals[] {
    { "钱庄少东家", "A008", 58, 12, 18'800, 10405 },
    { "南巷听雨", "A003", 52, 9, 9'600, 10403 },
    { "提灯小满", "A910", 47, 7, 5'200, 10400 },
    { "一碗馄饨", "A007", 41, 5, 3'100, 10304 },
    { "不打烊", "A002", 36, 4, 1'900, 10301 },
    { "渡口看云", "A010", 29, 3, 1'200, 10206 },
    { "半两月色", "A006", 22, 2, 680, 10202 },
};

Value settings(const Player& player, const Value& kind)
{
    return player.tables()["ploy_system_simple"][kind];
}
// Takes the first date and looks no further, so the table needs at least one and a second would go
// unread.
Value ofPeriod(const Value& byDate) { return byDate[byDate.keys().front()]; }

Value changed(Player& player, const String& kind)
{
    return Value::record({ { kind, player.attrs()[kind] }, { "syn_data", player.syn() } });
}

// The goal comes from the request, so it must be a key of the table, be reached and not be claimed
// yet. With goals 100 and 500 and 300 reached, 100 passes once and 500 is refused.
void claimTier(
    Player& player, const Value& tiers, const Value& goal, const Value& reached, const Value& claimed)
{
    if (!tiers.has(goal) || reached.toInt() < goal.toInt() || claimed.holds(goal))
        throw Refusal { kNotMet };
    player.gain(tiers[goal]);
    claimed.push(goal);
}

Value claimLogin(Player& player, const Value& params)
{
    // A pair: the days counted, then the list of claimed ones.
    const Value record = player.attrs()["amass_login"];
    claimTier(player, settings(player, "amass_login")["gift"], params["gift_id"], record[0], record[1]);
    return changed(player, "amass_login");
}

Value claimAmount(Player& player, const Value& params)
{
    const String kind = params["type"] == "amass_buy" ? "amass_buy" : "amass_cost";
    const Value record = player.attrs()[kind];
    claimTier(player, ofPeriod(settings(player, kind)["gift"]), params["gift_id"], record["n"], record["r"]);
    return changed(player, kind);
}

Value claimBox(Player& player, const Value& params)
{
    // This amass_cost is a table of boxes inside the ranking's own settings, not the activity of
    // the same name, which has a counter of its own.
    const Value record = player.attrs()[kRanking], tiers = ofPeriod(settings(player, kRanking)["amass_cost"]);
    claimTier(player, tiers, params["gift_id"], record["n"], record["r"]);
    return changed(player, kRanking);
}

Value claimSpendGift(Player& player, const Value&)
{
    const Value record = player.attrs()["spend_gift"],
                offer = ofPeriod(settings(player, "spend_gift")["gift"]);
    // The division tells how many gifts are earned, and r how many were taken. Were there one gift
    // per 30, then 68 recharged would give 68 / 30 = 2: claims pass at r = 0 and r = 1 and fail at
    // r = 2.
    if (record["n"].toInt() / offer[0].toInt() <= record["r"].toInt())
        throw Refusal { kNotMet };
    player.gain(offer[1]);
    record.set("r", record["r"].toInt() + 1);
    return changed(player, "spend_gift");
}

Value roll(Player& player, const Value&)
{
    const Value record = player.attrs()["chess"], board = settings(player, "chess");
    // i counts the cells already passed, so it is also the index of the next one. From 9 with 3
    // drawn, to is 9 + 1 + 3 = 13, and cells 9 to 12 each pay their prize.
    const int from = record["i"].toInt(), to = from + 1 + player.chance(kPips);
    if (Clock::now() < record["t"].dateMs() + board["cd_time"].toInt() * kMinuteMs - kGraceMs)
        throw Refusal { kTooSoon };
    // The last throw may have gone beyond the end of the map, hence >= and not ==.
    if (from >= board["map"].size())
        throw Refusal { kBoardFinished };
    for (int cell = from; cell < to; ++cell)
        player.gain(board["map"][cell]);
    record.set("i", to);
    record.set("t", Value::date(Clock::now()));
    return changed(player, "chess");
}

int scoreOf(const Value& kind, int lv, int spent, int stage)
{
    return kind == "user_lv" ? lv : kind == "combat_main" ? stage : spent;
}

Value ranking(Player& player, const Value& params)
{
    const Value kind = params["rank_type"], own = player.record(), frontier = player.attrs()["combat"];
    // Chapter and position become one sortable number, in the form that kRivals uses: B04 and 3
    // give 10'000 + 4 * 100 + 3 = 10403.
    const int stage = 10'000 + Value(frontier[0].toText().substr(1)).toInt() * 100 + frontier[1].toInt();
    const int score = scoreOf(kind, player.lv(), player.attrs()[kRanking]["n"].toInt(), stage);
    std::vector<Value> rows;
    for (const auto& rival : kRivals) {
        rows.push_back(
            Value::record({ { "name", rival.name }, { "portrait", rival.portrait }, { "lv", rival.lv },
                { "vip_lv", rival.vip }, { "score", scoreOf(kind, rival.lv, rival.spent, rival.stage) } }));
    }
    const Value ownRow = Value::record({ { "name", own["name"] }, { "portrait", player.attrs()["portrait"] },
        { "border", player.attrs()["border"] }, { "lv", player.lv() }, { "vip_lv", own["vip_lv"] },
        { "score", score }, { "rank", -1 } });
    // Whoever has not spent more than rank_cost is left out of the spending ranking and keeps the
    // rank -1.
    if (kind != kRanking || score > settings(player, kRanking)["rank_cost"].toInt())
        rows.push_back(ownRow);
    // The player's row is pushed last and the sort is stable, so on equal scores the rivals stay
    // ahead. With 1500 spent, and rank_cost below that, five rivals are higher and the place is 6.
    std::ranges::stable_sort(rows, std::greater(), [](const Value& row) { return row["score"].toInt(); });
    // The place is written through rows and read back through ownRow, so the two must share their
    // data.
    for (size_t place = 0; place < rows.size(); ++place)
        rows[place].set("rank", place + 1);
    return Value::record({ { "all_rank", Value::list(rows) }, { kRanking, player.attrs()[kRanking] },
        { "user_rank", ownRow["rank"] }, { "user_score", score } });
}

// Gives the player the records that are missing.
void enrol(Player& player)
{
    // An existing record is left alone, so enrol can run on each deed without wiping a counter.
    const auto add = [&](const char* kind, const Value& record) {
        if (!player.attrs().has(kind))
            player.attrs().set(kind, record);
    };
    for (const char* kind : { "spend_gift", "amass_buy", "amass_cost" }) {
        const Value start = Value::date(World::instantOf(settings(player, kind)["start_time"]));
        // spend_gift counts the gifts taken, while the other two list the goals claimed, as
        // claimTier expects.
        const Value claimed = kind == std::string_view("spend_gift") ? Value(0) : Value::list();
        add(kind, Value::record({ { "n", 0 }, { "r", claimed }, { "t", start } }));
    }
    add(kRanking, Value::record({ { "n", 0 }, { "r", Value::list() } }));
    add("amass_login", Value::list({ 1, Value::list() }));
    add("chess", Value::record());
}

void count(Player& player, std::initializer_list<const char*> kinds, int amount)
{
    for (const char* kind : kinds)
        player.attrs()[kind].set("n", player.attrs()[kind]["n"].toInt() + amount);
}

void notice(Player& player, const Deed& deed)
{
    enrol(player);
    count(player, { "spend_gift", "amass_buy" }, deed.recharged);
    count(player, { "amass_cost", kRanking }, deed.coinsSpent);
}

void grow(Player& player)
{
    count(player, { "spend_gift", "amass_buy" }, 68);
    count(player, { "amass_cost", kRanking }, 1500);
    player.attrs().set("amass_login", Value::list({ 3, Value::list({ 1, 2 }) }));
    player.attrs()["chess"].set("i", 9);
}

// What is in the boxes that were reached and never opened.
Value unopenedBoxes(Player& player)
{
    const Value record = player.attrs()[kRanking], gifts = Value::record();
    // Adds up the gifts by id, so that one mail carries them: 2 of a thing in one box and 3 in
    // another make 5.
    for (const auto& [goal, box] : ofPeriod(settings(player, kRanking)["amass_cost"]).entries())
        if (record["n"].toInt() >= goal.toInt() && !record["r"].holds(goal.toInt()))
            for (const auto& [id, count] : box.entries())
                gifts.set(id, gifts[id].toInt() + count.toInt());
    return gifts;
}

// At the turn of each month the places are paid, and everybody begins anew.
void endRanking(Player& player)
{
    // Boxes and place are both worked out from the old record, so the reset has to come last.
    if (const Value gifts = unopenedBoxes(player); !gifts.isEmpty())
        sendMail(player,
            { .title = "阔气榜的宝箱",
                .sender = "钱庄掌柜",
                .text = "上一期的宝箱，有些你攒够了没打开。里面的东西都替你留着。",
                .gifts = gifts });
    const Value place = ranking(player, Value::record({ { "rank_type", kRanking } }))["user_rank"],
                row = entryForRank(settings(player, kRanking)["rank_reward"], place.toInt());
    if (row)
        sendMail(player,
            { .title = "阔气榜的谢礼",
                .sender = "钱庄掌柜",
                .text = "上一期的阔气榜，你排在(第" + place.toText() + "名)。谢礼请收好。",
                .gifts = row["reward"] });
    player.attrs().set(kRanking, Value::record({ { "n", 0 }, { "r", Value::list() } }));
}

// No red point shows for the last cell, so its prize comes by itself.
void setUpBoard(Player& player)
{
    const Value map = settings(player, "chess")["map"];
    // Negative when the last throw went beyond the end. Two or more cells leave the game as it is,
    // one sends the last prize by mail, and none just clears the board.
    const int left = map.size() - player.attrs()["chess"]["i"].toInt();
    if (left > 1)
        return;
    if (left == 1)
        sendMail(player,
            { .title = "走街棋的终点",
                .sender = "摆棋的老伯",
                .text = "上回那盘棋只差一格，终点的彩头替你留着。新的一盘已经摆好了。",
                .gifts = map[map.size() - 1] });
    player.attrs().set("chess", Value::record());
}

void newDay(Player& player)
{
    const Value days = player.attrs()["amass_login"];
    // Adds one however many nights have passed, so days of absence do not count.
    days.set(0, days[0].toInt() + 1);
    setUpBoard(player);
    const CalendarTime now = player.dayOf(Clock::now()),
                       last = player.dayOf(Clock::now() - player.nightsPassed * kDayMs);
    // The year is compared too, or an absence of twelve months would look like none. Several month
    // ends in one absence close the ranking once.
    if (now.month != last.month || now.year != last.year)
        endRanking(player);
}

const Feature kActivities {
    {
        { "user.amass_login_reward", claimLogin },
        { "user.amass_buy_cost_reward", claimAmount },
        { "user.amass_cost_info",
            [](Player& player, const Value&) {
                return Value::record({ { "amass_cost", player.attrs()["amass_cost"] } });
            } },
        { "user.spend_gift", claimSpendGift },
        { "user.rank_info", ranking },
        { "user.rank_reward", claimBox },
        { "user.chess", roll },
    },
    { .begin = enrol, .grow = grow, .newDay = newDay, .notice = notice },
};

}
