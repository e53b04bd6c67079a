/*
 * Checks when events show, run, end and close, and when they are marked with a dot. Each test
 * writes the events' table and the player's records by hand, sets game.serverTime and then asks
 * the models; nothing is sent to a server. The periods and hours depend on the device's time zone,
 * which some tests therefore change. The ranking and the board have models of their own, tested
 * here with the events to which they belong.
 */
#include "game/view/panel/activity/ModelActivity.h"

#include "game/view/panel/chess/ModelChess.h"
#include "game/view/panel/rank/ModelRank.h"
#include "platform/app/Clock.h"
#include "tests/game/data/PlayerTest.h"

namespace {

constexpr double kHour = 3'600'000, kDay = 24 * kHour;

class ModelActivityTest : public PlayerTest {
protected:
    // Begins with an empty table, so only the events that a test adds exist.
    ModelActivityTest() { game.cfg_PloySystemSimple = Value::record(); }

    // From now on for five days, in the hub for seven.
    Value dated(const char* kind, const char* settings)
    {
        const Value row = json(settings);
        // Dates in the table lie 8 hours ahead of the moment they mean: written as kNow plus 8
        // hours, the start is at kNow. The row is returned because a test can change the table
        // through it later.
        for (const auto& [key, days] : { std::pair("start_time", 0), { "end_time", 5 }, { "close_time", 7 } })
            row.set(key, Value::date(kNow + days * kDay + 8 * kHour));
        game.cfg_PloySystemSimple.set(kind, row);
        return row;
    }
    // Joins the state of each gift into one string: 0 is claimed, 1 not reached, 2 ready to be
    // claimed.
    String rowTypes(const char* kind) const
    {
        String types;
        for (const Value& row : rules.getGiftAll(kind).items())
            types += row["type"].toText();
        return types;
    }

    ModelActivity& rules = model<ModelActivity>();
    ModelRank& ranking = model<ModelRank>();
    ModelChess& board = model<ModelChess>();
};

}

TEST_F(ModelActivityTest, endsADayWindowOnTheDevicesHour)
{
    // The name without a row must not keep the hub open once the one real event is over.
    game.cfg_PloySystemSimple = json(R"({"show_action": ["chess", "unknown"], "chess": {"day": 7}})");
    for (const char* zone : { "UTC0", "IST-5:30", "PST8" }) {
        setenv("TZ", zone, 1);
        // The window runs seven days from here and ends on the full hour: 10:37:12.250 becomes
        // 10:00:00.250, with the milliseconds kept. The zone with a half hour shows that it is the
        // device's hour and not that of UTC.
        user.add_Time = Clock::instant({ 2026, 1, 1, 10, 37, 12, 250, 0 });
        game.serverTime = Clock::instant({ 2026, 1, 8, 10, 0, 0, 250, 0 });
        EXPECT_EQ(rules.getOverTime("chess"), game.serverTime) << zone;
        EXPECT_TRUE(rules.checkIsInActivity("chess") && rules.checkIsColse("chess")) << zone;
        EXPECT_FALSE(rules.checkIsAllOver()) << zone;
        // At the exact end the event still runs; one millisecond later all is over.
        ++game.serverTime;
        EXPECT_TRUE(rules.checkIsAllOver()) << zone;
    }
}

TEST_F(ModelActivityTest, followsADatedWindowToTheMillisecond)
{
    const Value row = dated("sale", "{}");
    // Times are counted from the start. An event shows three days ahead, runs up to and including
    // its end, and is closed from its closing time on.
    const struct {
        double at;
        bool isShown, runs, isOver, isClosed;
    } cases[] {
        { -3 * kDay - 1, false, false, false, false },
        { -3 * kDay, true, false, false, false },
        { 0, true, true, false, false },
        { 5 * kDay, true, true, false, false },
        { 5 * kDay + 1, true, false, true, false },
        { 7 * kDay, true, false, true, true },
    };
    for (const auto& [at, isShown, runs, isOver, isClosed] : cases) {
        game.serverTime = kNow + at;
        EXPECT_EQ(std::tuple(rules.checkIsStart("sale"), rules.checkIsInActivity("sale"),
                      rules.getOverTime("sale") < 0, rules.checkIsColse("sale")),
            std::tuple(isShown, runs, isOver, isClosed))
            << at;
    }
    EXPECT_TRUE(rules.checkIsAddTime("sale"));
    // The clock still stands seven days after the start. There a window one millisecond longer
    // than 30 days no longer counts, though it does at the start.
    row.set("end_time", Value::date(row["start_time"].dateMs() + 30 * kDay + 1));
    EXPECT_FALSE(rules.checkIsAddTime("sale"));
    game.serverTime = kNow;
    EXPECT_TRUE(rules.checkIsAddTime("sale"));
}

TEST_F(ModelActivityTest, namesThePeriodByTheDevicesDate)
{
    dated("spend_gift", R"({"gift": {"2026-01-01": [100, {}]}, "error_gift": [7, {}]})");
    EXPECT_EQ(rules.getSpendGiftCost(), 100);
    // West of UTC it is still the last day of December. No gift is listed for that date, so the
    // spare one, at 7, takes its place.
    setenv("TZ", "PST8", 1);
    EXPECT_EQ(rules.dateKey("spend_gift"), "2025-12-31");
    EXPECT_EQ(rules.getSpendGiftCost(), 7);
}

TEST_F(ModelActivityTest, countsGiftsForRecharges)
{
    const Value row = dated("spend_gift", R"({"cost": 1, "gift": {}, "error_gift": [100, {"gold": 1}]})");
    user.attrs.set("spend_gift", json(R"({"n": 250, "r": 1})"));
    // 250 paid at 100 for each gift makes two, and one is claimed already.
    EXPECT_EQ(rules.GetSpendGiftNum(), 1);
    EXPECT_EQ(rules.getNextNum("spend_gift"), game.getMoney(100));
    EXPECT_TRUE(rules.checkSpendGiftTag());
    game.serverTime = kNow + 6 * kDay; // Over, but still to be claimed.
    EXPECT_FALSE(rules.checkSpendGiftTag() || rules.checkSpendGiftIsGet());
    // A price of 0 has to give no gifts instead of a division by zero.
    row["error_gift"].set(0, 0);
    EXPECT_EQ(rules.GetSpendGiftNum(), 0);
    EXPECT_TRUE(rules.checkSpendGiftIsGet());
}

// The tiers are listed out of order and have to be sorted as numbers. Ten coins go to each unit of
// a tier, so 500 asks for 5000, and after the last tier its sum stays.
TEST_F(ModelActivityTest, walksUpTheTiersOfThePeriod)
{
    dated("amass_buy", R"({"cost": [1, 1, 1], "gift": {"2026-01-01": {"1000": {}, "100": {}, "500": {}}}})");
    const struct {
        const char* record;
        // How long after kNow the record was stamped. At 59,999 milliseconds it still counts; at
        // 60,000 the tiers start from nothing, while the dot stays.
        double stampedLate;
        int nextCoins;
        const char* types;
        bool hasDot;
    } cases[] {
        { R"({"n": 50, "r": []})", 0, 1000, "111", false },
        { R"({"n": 600, "r": [100]})", 59'999, 5000, "021", true },
        { R"({"n": 600, "r": [100]})", 60'000, 1000, "111", true },
        { R"({"n": 600, "r": [100, 500]})", 0, 10'000, "001", false },
        { R"({"n": 1200, "r": [100, 500, 1000]})", 0, 10'000, "000", false },
    };
    for (const auto& [record, stampedLate, nextCoins, types, hasDot] : cases) {
        user.attrs.set("amass_buy", json(record));
        user.attrs["amass_buy"].set("t", Value::date(kNow + stampedLate));
        EXPECT_EQ(rules.getNextNum("amass_buy"), nextCoins) << record;
        EXPECT_EQ(rowTypes("amass_buy"), types) << record;
        // For this event the answer is true while nothing is ready to be claimed.
        EXPECT_EQ(rules.checkIsTag("amass_buy"), !hasDot) << record;
    }
    EXPECT_TRUE(rules.checkIsGetAll("amass_buy"));
}

TEST_F(ModelActivityTest, skipsDaysWithoutAGift)
{
    game.cfg_PloySystemSimple
        = json(R"({"amass_login": {"gift": {"1": {}, "2": {}, "3": {}, "5": {}, "7": {}}}})");
    // A record holds the day reached and the days claimed. Day 4 has no gift, so the next one is
    // day 5 and there is no dot; past the last gift the next day stays 7.
    const struct {
        const char* record;
        int nextDay;
        const char* types;
        bool hasDot, guides;
    } cases[] {
        { "[1, []]", 1, "21111", true, true },
        { "[4, [1, 2, 3]]", 5, "00011", false, false },
        { "[5, [1, 2, 3]]", 5, "00021", true, false },
        { "[9, [1, 2, 3, 5, 7]]", 7, "00000", false, false },
    };
    for (const auto& [record, nextDay, types, hasDot, guides] : cases) {
        user.attrs.set("amass_login", json(record));
        EXPECT_EQ(rules.getNextNum("amass_login"), nextDay) << record;
        EXPECT_EQ(rowTypes("amass_login"), types) << record;
        EXPECT_EQ(rules.checkAmassLoginTag(), hasDot) << record;
        EXPECT_EQ(rules.checkIsGuide(), guides) << record;
    }
}

TEST_F(ModelActivityTest, marksTheBoardWhileARollIsFree)
{
    game.cfg_PloySystemSimple
        = json(R"({"chess": {"cd_time": 1, "map": [{"gold": 2}, "", {"gold": 3}, ""]}})");
    EXPECT_TRUE(rules.checkIsTag("chess"));
    const Value record = Value::record();
    user.attrs.set("chess", record);
    EXPECT_FALSE(rules.checkIsTag("chess"));
    record.set("i", 2);
    // The board waits one minute: 59 seconds after the stamp both checks hold, and at the full 60
    // neither does.
    record.set("t", Value::date(kNow - 59'000));
    EXPECT_TRUE(board.checkIsCD() && rules.checkIsTag("chess"));
    game.serverTime += 1000;
    EXPECT_FALSE(board.checkIsCD() || rules.checkIsTag("chess"));
    // The last field of the four sets the mark whatever the time.
    record.set("i", 3);
    EXPECT_TRUE(rules.checkIsTag("chess"));
    EXPECT_EQ(board.giftsOfFirst(3).size(), 1);
    // The first three fields hold 2 and 3 gold, which are joined into one gift of 5.
    EXPECT_EQ(board.giftsOfFirst(3)[0]["count"], 5);
}

TEST_F(ModelActivityTest, rewardsAnExactPlaceBeforeARange)
{
    dated("consume_cost", R"({"rank_len": 60, "rank_reward": {"4-10": {"reward": "D"}, "1": {"reward": "A"},
        "2-5": {"reward": "B"}, "3": {"reward": "C"}, "12": {"reward": "E"}}})");
    String rewards;
    for (const Value& row : ranking.placeRewards().items())
        rewards += row["reward"].toText();
    // Place 3 has its own row and takes C, although 2-5 covers it. Places 4 and 5 take B, although
    // 4-10 is listed first. Place 11 has no reward, so the list ends there and E never shows.
    EXPECT_EQ(rewards, "ABCBBDDDDD");
}

TEST_F(ModelActivityTest, marksTheRankingWhileABoxIsDue)
{
    dated("consume_cost", R"({"amass_cost": {"2026-01-01": {"100": {}, "500": {}, "1000": {}}}})");
    // Claimed boxes may be stored as numbers or as text. In the third case only the current score
    // of 1000 reaches a box, and in the last the 9000 belong to another period and do not count.
    const struct {
        const char* record;
        int score;
        bool hasDot;
    } cases[] {
        { R"({"n": 600, "r": [100], "t": "2026-01-01"})", 0, true },
        { R"({"n": 600, "r": ["100", 500], "t": "2026-01-01"})", 0, false },
        { R"({"n": 600, "r": [100, 500]})", 1000, true },
        { R"({"n": 9000, "r": [], "t": "2025-12-01"})", 0, false },
    };
    for (const auto& [record, score, hasDot] : cases) {
        user.attrs.set("consume_cost", json(record));
        ranking.currentScore = score;
        EXPECT_EQ(ranking.checkTag(), hasDot) << record;
    }
}
