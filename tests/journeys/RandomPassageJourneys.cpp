/*
 * Brings the game to the intro, to role creation or to the result panel after a won or a lost
 * battle, plays a fixed number of chance actions there and demands that taps lead back out. The
 * fixture's constructor seeds both the player and the game before a test starts. Each test
 * prepares its own screen and then shares one ending, which looks for panels left open behind the
 * way home.
 */
#include "tests/journeys/RandomPlay.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/view/panel/pve/ModelPVE.h"

// Random play from the screens that cannot be opened from the city: intro, role creation and a battle's
// result. LANTERNWARD_RANDOM_SEED plays other games.
namespace {

constexpr int kActions = 60;

class RandomPassage : public RandomPlay {
protected:
    RandomPassage() { seed(RandomPlayer::setting("LANTERNWARD_RANDOM_SEED", 1)); }

    void reachResult(int mode, Outcome outcome)
    {
        startGrown();
        open("PanelPVECombat", model<ModelPVE>().getCombatInfoByID("C1003", mode));
        app.run(0.5);
        tapName("start");
        fightToEnd(outcome);
        ASSERT_TRUE(app.runUntil([this] { return isOpen("PanelFightEnd"); }));
    }

    void playAndGoHome()
    {
        play(kActions);
        ASSERT_TRUE(findWayHome());
        for (const char* panel : { "PanelMoive", "PanelSelectName", "PanelSelectNameInput", "PanelFightEnd" })
            EXPECT_FALSE(isOpen(panel)) << panel;
        // The city counts only with a leader, so a player who slipped past role creation would
        // fail here.
        EXPECT_TRUE(isAtLogin() || userModel().getLeader());
    }
};

}

TEST_F(RandomPassage, fromTheIntro)
{
    startIntro();
    playAndGoHome();
}

TEST_F(RandomPassage, fromRoleCreation)
{
    startIntro();
    app.run(1.5);
    ASSERT_TRUE(app.tapName("skip"));
    playAndGoHome();
}

TEST_F(RandomPassage, fromAVictory)
{
    reachResult(ModelPVE::NORMAL, Outcome::Victory);
    playAndGoHome();
}

TEST_F(RandomPassage, fromADefeat)
{
    reachResult(ModelPVE::ADVANCED, Outcome::Defeat);
    playAndGoHome();
}
