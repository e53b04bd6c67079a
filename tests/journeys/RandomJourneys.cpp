#include "tests/journeys/RandomPlay.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "tests/journeys/GuidedJourney.h"

// Random play from each stop of the tour, and in the tutorial. LANTERNWARD_RANDOM_ACTIONS makes it longer,
// LANTERNWARD_RANDOM_SEED plays other games.
namespace {

constexpr int kRound = 40; // Actions, before the way home is looked for.
constexpr int kLegs = 24; // Parts of the tour, so that each test is short.
constexpr int kLessonRound = 15, kMostStepsBetween = 4;

int actions(int usual) { return RandomPlayer::setting("LANTERNWARD_RANDOM_ACTIONS", usual); }
unsigned seedFor(int leg) { return RandomPlayer::setting("LANTERNWARD_RANDOM_SEED", 1) * 1000u + leg; }

class RandomJourney : public RandomPlay, public testing::WithParamInterface<int> {
protected:
    // What a misbehaving server has left of the player would not find every stop.
    bool beginAnew()
    {
        for (int second = 0; second < 30; ++second) // Until late answers have come.
            app.step(1);
        if (!findWayHome())
            return false;
        LocalStore::setString(LocalStore::ZONE, "1-12", false);
        if (!take(Steps { steps::logOut }))
            return false;
        const String account = "player" + std::to_string(++m_accounts) + "@example.com";
        LocalStore::setString(LocalStore::LOGIN_ID, account, false);
        server.withPlayer([&](Player& grown) {
            grown.begin(account, "1-12");
            grown.grow();
            prepare(grown);
            grown.syn();
        });
        return goHome();
    }

private:
    int m_accounts = 0;
};

class RandomLessons : public GuidedJourney, public testing::WithParamInterface<int> { };

}

TEST_P(RandomJourney, leavesAWayHome)
{
    seed(seedFor(GetParam()));
    startTour();
    for (size_t index = GetParam(); index < stops().size(); index += kLegs) {
        SCOPED_TRACE(stops()[index].name);
        ASSERT_TRUE(visit(stops()[index]));
        for (int left = actions(kRound); left > 0; left -= kRound) {
            play(kRound);
            if (left <= kRound || player.below(2) == 0) {
                ASSERT_TRUE(findWayHome());
                std::ignore = isAtLogin() && app.tapText(text(kEnterText));
            }
        }
        ASSERT_TRUE(beginAnew());
    }
}

INSTANTIATE_TEST_SUITE_P(, RandomJourney, testing::Range(0, kLegs));

// Whatever has happened, the tutorial goes on after the next start.
TEST_P(RandomLessons, leaveAWayOn)
{
    RandomPlayer player(app, server);
    player.seed(seedFor(GetParam()));
    startAsNewcomer(/*sex*/ GetParam());
    for (int left = actions(3 * kLessonRound); left > 0; left -= kLessonRound) {
        const size_t goal = stepsDone.size() + 1 + player.below(kMostStepsBetween);
        ASSERT_TRUE(followUntil([&] { return stepsDone.size() >= goal || (isInCity() && step().empty()); }));
        player.play(kLessonRound);
        restartToGame();
    }
}

INSTANTIATE_TEST_SUITE_P(, RandomLessons, testing::Range(0, 2));

// What random play has found.

using RandomFind = Tour;

TEST_F(RandomFind, aPopUpThatCameAndWentOverAMessageLeavesTheOneBelowUsable)
{
    startTour();
    ASSERT_TRUE(visit(stop("Activities")));
    showNotice("断线了");
    open("PanelGoldBuy");
    closePanel("PanelGoldBuy");
    EXPECT_TRUE(goHome());
}

TEST_F(RandomFind, energyCanBeBoughtWhateverTheServerSaysOfTheExtraPoints)
{
    startTour([](Player& player) { player.spendEnergy(player.energy() - 5); });
    userModel().attrs.set("energy_extra", std::numeric_limits<int>::min());
    EXPECT_EQ(userModel().getEnergyExt(), 0);
    EXPECT_GT(userModel().getEnergyRegain(), 0);
    announce(MainEvent::BREAK_ENERGY);
    EXPECT_TRUE(take(Steps { kConfirm }));
}

TEST_F(RandomFind, aBattleIsSettledWhateverTheServerHasSaidOfTheGold)
{
    startTour();
    ASSERT_TRUE(visit(stop("Battle")));
    userModel().gold = std::numeric_limits<int>::min();
    ASSERT_TRUE(take(Steps { steps::untilFighting, steps::win, steps::until("PanelFightEnd") }));
    EXPECT_GT(userModel().gold, 0);
}
