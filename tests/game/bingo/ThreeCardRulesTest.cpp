/*
 * Checks the pricing, matching, ranking and daily limit of the three-card game against small rules
 * written into the configuration. Hands are spelled as short strings and turned into the nested
 * list that BingoHand reads. Every test sets the values it depends on or passes them as cards.
 */
#include "game/base/Shorthand.h"
#include "game/view/panel/bingo/ModelBingo.h"
#include "platform/value/Json.h"
#include "tests/game/GameTest.h"

namespace {

class ThreeCardRules : public GameTest {
protected:
    void setRule(const char* key, const char* json)
    {
        systemConstant("universe").set(key, readJson(json).value());
    }

    // "a5 a5 b7": the item and the count of each card.
    static BingoHand hand(std::string_view cards)
    {
        // Each card takes three characters including the space, so a count has one digit. An empty
        // string gives a hand without cards.
        const Value maps = Value::list();
        for (size_t i = 0; i < cards.size(); i += 3)
            maps.push(Value::record({ { cards.substr(i, 1), cards[i + 1] - '0' } }));
        return BingoHand(Value::list({ 0, 0, maps, 0 }));
    }
};

TEST_F(ThreeCardRules, redrawsGetDearerBeyondTheList)
{
    // The first three redraws take the listed prices, and the fourth already costs 31. A huge
    // number of redraws must stop at INT_MAX and not wrap round.
    setRule("price", "[20, [2, 5, 9], [10, 1]]");
    for (const auto& [redraws, price] :
        { std::pair(0, 0), { 1, 2 }, { 3, 9 }, { 4, 31 }, { 2'000'000'000, INT_MAX } })
        EXPECT_EQ(ModelBingo::redrawPrice(redraws), price) << redraws;
}

TEST_F(ThreeCardRules, cardsMatchByItemAndCount)
{
    // The third card has the same item but another count, so it stays outside the pair.
    const BingoHand pair = hand("a5 a5 a7");
    EXPECT_EQ(
        std::tuple(pair.isMatched(0), pair.isMatched(1), pair.isMatched(2)), std::tuple(true, true, false));
    EXPECT_EQ(hand("a5 a5 a5").matchCount(), 3);
    EXPECT_EQ(hand("").matchCount(), 0);
}

TEST_F(ThreeCardRules, theMultiplierPulsesForABetterHand)
{
    // Any hand beats an empty one, even without a pair. After that only a larger group counts: a
    // new pair or a third equal card. "a1 a2" ranks as a pair here, although isMatched() tells
    // such cards apart.
    const std::tuple<const char*, const char*, bool> cases[] = {
        { "", "a1 b1 c1", true },
        { "a1 b1 c1", "a1 b1 a1", true },
        { "a1 b1 c1", "a1 b1 d1", false },
        { "a1 a2 c1", "a1 a1 c1", false },
        { "a1 a1 c1", "a1 a1 d1", false },
        { "a1 a1 c1", "a1 a1 a1", true },
    };
    for (const auto& [before, after, pulses] : cases)
        EXPECT_EQ(hand(after).improves(hand(before)), pulses) << before << " to " << after;
}

TEST_F(ThreeCardRules, aPlaceTakesItsOwnRewardThenThatOfTheLowestRange)
{
    // Place 5 has its own entry, which goes before "4-12". Place 11 lies in two ranges and takes
    // the one that starts lower, though it is listed later. Range ends are included, and "0"
    // serves all other places.
    setRule(
        "rank_reward", R"({"10-20": {"reward": "late"}, "4-12": {"reward": "early"}, "5": {"reward": "own"},
        "0": {"reward": "rest"}})");
    for (const auto& [place, reward] :
        { std::pair(5, "own"), { 11, "early" }, { 20, "late" }, { 21, "rest" }, { 0, "rest" } })
        EXPECT_EQ(ModelBingo::getRankGift(place).toText(), reward) << place;
}

TEST_F(ThreeCardRules, onlyVipsGetMorePlays)
{
    // The row for level 0 is ignored: the limit is 8, not 15. Level 3 adds its 2 to that.
    game.cfg_Vip.set("0", Value::record({ { "universe_count", 7 } }));
    game.cfg_Vip.set("3", Value::record({ { "universe_count", 2 } }));
    EXPECT_EQ(ModelBingo::dailyLimit(), 8);
    user.vip_Lv = 3;
    EXPECT_EQ(ModelBingo::dailyLimit(), 10);
}

}
