#include "game/base/Shorthand.h"
#include "game/manager/SkeletonManager.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/file/Assets.h"
#include "tests/journeys/Tour.h"

// Round after round through all screens, with a battle in each. LANTERNWARD_ROUNDS sets how many.
namespace {

constexpr int kLegs = 8; // Parts of the tour, so that each test is short.
constexpr int kUsualRounds = 3;

// What they hold depends on who has visited the city last.
void emptyCaches()
{
    ModelGame& game = gameModel();
    for (const String& picture : std::exchange(game.bitmaps, {}))
        game.assetManager->removeTexture(picture);
    for (const String& package : std::deque(SkeletonManager::instance().packages()))
        if (std::ranges::count(game.mTextureNoDispose, package) == 0)
            SkeletonManager::instance().clear(package);
}

class Rounds : public Tour, public testing::WithParamInterface<int> {
protected:
    // At the relics, as visitors come and go in the city; once notices and toasts have run out.
    TestApp::Counts countsAtRest()
    {
        EXPECT_TRUE(visit(stop("Relics")));
        for (int second = 0; second < 30; ++second)
            app.step(1);
        emptyCaches();
        const TestApp::Counts counts = TestApp::counts();
        EXPECT_TRUE(goHome());
        return counts;
    }
};

}

TEST_P(Rounds, leaveAsMuchAsTheFirst)
{
    const char* const setting = std::getenv("LANTERNWARD_ROUNDS");
    startTour();
    std::optional<TestApp::Counts> first;
    for (int round = 1; round <= (setting ? std::atoi(setting) : kUsualRounds); ++round) {
        for (size_t index = GetParam(); index < stops().size(); index += kLegs)
            ASSERT_TRUE(visit(stops()[index]) && goHome()) << stops()[index].name << " in round " << round;
        ASSERT_TRUE(visit(stop("Result")) && goHome());
        const TestApp::Counts counts = countsAtRest();
        EXPECT_EQ(counts, first.value_or(counts)) << "round " << round;
        first = first.value_or(counts);
    }
}

INSTANTIATE_TEST_SUITE_P(, Rounds, testing::Range(0, kLegs));
