/*
 * Checks the rules of summoning: when a draw is free, which kinds are listed and open, which
 * festival or cycle applies, and how an owed result is settled. A test changes the user or the
 * config tables, lets ModelOpenAward work on them and reads the outcome. listKinds writes its
 * findings into the rows of cfg_WagerNormal, so they must be read after that call. Times are set
 * relative to kNow.
 */
#include "game/view/panel/openaward/ModelOpenAward.h"
#include "tests/game/GameTest.h"

namespace {

constexpr double kHourMs = 3'600'000, kDayMs = 24 * kHourMs;

class SummonRules : public GameTest {
protected:
    SummonRules()
    {
        user.lv = 20;
        user.vip_Lv = 1;
        user.gold = 100'000;
        user.avatars.set("A001", Value::record());
        user.attrs.set("wager_free_ts", Value::record());
        user.attrs.set("wager_free_count", Value::record());
    }
    // Puts the start of the timer so far back that the free draw has been due for the given
    // seconds; a negative number means it is still to come. With an interval of 10 minutes, -1
    // gives a start 599 seconds ago.
    void dueSince(const char* kind, int seconds)
    {
        const int interval = game.cfg_WagerNormal[kind]["free_interval"].toInt() * 60;
        user.attrs["wager_free_ts"].set(kind, Value::date(kNow - (interval + seconds) * 1000.0));
    }
    // listKinds is called for what it writes into the row, not for the list it returns.
    Value listed(const char* kind) const
    {
        ModelOpenAward::listKinds();
        return game.cfg_WagerNormal[kind];
    }

    ModelOpenAward& summoning = model<ModelOpenAward>();
};

TEST_F(SummonRules, aDrawThatShowsFreeIsSentSo)
{
    // At exactly 0 seconds the dot already shows while the draw is not free yet; one second later
    // both agree. The fifth free draw is still given, the sixth is not.
    const struct {
        int due, used;
        bool isFree, hasDot;
    } cases[] = { { -1, 0, false, false }, { 0, 0, false, true }, { 1, 0, true, true }, { 1, 4, true, true },
        { 1, 5, false, false } };
    for (const auto& [due, used, isFree, hasDot] : cases) {
        SCOPED_TRACE(testing::Message() << due << " s, " << used << " used");
        dueSince("w1", due);
        user.attrs["wager_free_count"].set("w1", used);
        EXPECT_EQ(listed("w1")["isfree"].toBool(), isFree);
        EXPECT_EQ(summoning.checkAllTag(), hasDot);
        EXPECT_EQ(ModelOpenAward::order("w1", 1)["free"].toInt(), isFree);
        // Ten draws at once are never sent as free, even while a single one would be.
        EXPECT_EQ(ModelOpenAward::order("w1", 10)["free"].toInt(), 0);
    }
    // The last case left w1 used up, so the dot can now come only from w2.
    dueSince("w2", 1);
    EXPECT_TRUE(summoning.checkAllTag());
    user.attrs["wager_free_count"].set("w2", 1);
    EXPECT_TRUE(listed("w2")["isfree"]) << "It has no limit.";
    EXPECT_FALSE(summoning.checkAllTag()) << "The building calls once for it.";
}

TEST_F(SummonRules, someKindsAreNeverFree)
{
    EXPECT_LT(listed("w1")["time"].toInt(), 0) << "Without a start of its timer.";
    dueSince("w3", 1'000'000);
    // order gives none when the draw can't be paid for, so its result has to be tested before it
    // is sent.
    EXPECT_TRUE(ModelOpenAward::order("w3", 1).isNone()) << "Without a token.";
    // The timer started more than 11 days ago, so waiting longer is not what is lacking: neither
    // interval makes w3 free.
    for (const int minutes : { 0, 10 }) {
        game.cfg_WagerNormal["w3"].set("free_interval", minutes);
        EXPECT_FALSE(listed("w3")["isfree"]);
        EXPECT_FALSE(summoning.checkAllTag());
    }
}

TEST_F(SummonRules, theVipLevelListsAKindBeforeItOpensIt)
{
    // At level 0 the list has three kinds, and reading the fourth entry gives false. Level 1 lists
    // it closed, level 3 opens it.
    for (const auto& [vip, kinds, isOpen] :
        { std::tuple(0, 3, false), std::tuple(1, 4, false), std::tuple(3, 4, true) }) {
        user.vip_Lv = vip;
        const Value list = ModelOpenAward::listKinds();
        EXPECT_EQ(list.size(), kinds);
        EXPECT_EQ(list[3]["iscan"].toBool(), isOpen);
    }
}

TEST_F(SummonRules, theLastFestivalWindowDecides)
{
    const auto window = [](double fromHours, double toHours) {
        return Value::record({ { "start_time", Value::date(kNow + fromHours * kHourMs) },
            { "end_time", Value::date(kNow + toHours * kHourMs) } });
    };
    // Windows are compared with a moment 8 hours after kNow. So 7 to 9 is open, -1 to 1 is closed
    // although it surrounds kNow, and 8 to 9 is not open yet because its start must have passed.
    const Value open = window(7, 9), closed = window(-1, 1), beginning = window(8, 9);
    // The order matters for w4: a closed window after an open one leads to the cycle, while no
    // window at all gives the normal type. For w1 the same pair stays a festival.
    const std::tuple<const char*, Value, int> cases[] = {
        { "w4", Value::list({ open, closed }), ModelOpenAward::kCycle },
        { "w4", Value::list({ closed, open }), ModelOpenAward::kFestival },
        { "w4", Value::list(), ModelOpenAward::kNormal },
        { "w1", Value::list({ open, closed }), ModelOpenAward::kFestival },
        { "w1", Value::list({ beginning }), ModelOpenAward::kNormal },
    };
    for (const auto& [kind, windows, type] : cases) {
        game.cfg_WagerFestival.set(kind, windows);
        EXPECT_EQ(listed(kind)["type"].toInt(), type);
    }
}

TEST_F(SummonRules, theBonusOfACycleComesRound)
{
    // A handle to the config row, not a copy, so what is set here is what cycleBonus reads.
    const Value cycle = game.cfg_WagerCycle["w4"];
    cycle.set("wager", Value::list({ "first", "second", "third", "fourth" }));
    // The numbers fit periods of 3 days: 10 days are three full periods, index 3, and 13 days are
    // four, which wraps to 0 among four bonuses. The 8 hours added to the start cancel the shift
    // in the comparison.
    for (const auto& [days, period] : { std::pair(0, 0), std::pair(10, 3), std::pair(13, 0) }) {
        cycle.set("start_time", Value::date(kNow - days * kDayMs + 8 * kHourMs));
        EXPECT_EQ(ModelOpenAward::cycleBonus("w4"), cycle["wager"][period]) << days;
    }
    // A period of zero days can't divide the time, so there is no bonus.
    cycle.set("cycle_days", 0);
    EXPECT_TRUE(ModelOpenAward::cycleBonus("w4").isNone());
}

TEST_F(SummonRules, aSettledDrawDoesNotUndoWhatCameAfterIt)
{
    // The amount is the new balance, not a difference: 100000 becomes 40. Settling uses it up, so
    // the second settle leaves the 900 alone.
    summoning.owe(Value::record({ { "gold", 40 } }));
    summoning.settle();
    EXPECT_EQ(user.gold, 40);
    user.gold = 900;
    summoning.settle();
    EXPECT_EQ(user.gold, 900);
}

}
