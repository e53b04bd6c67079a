/*
 * Plays the tutorials of features and later battles at two screen heights, and checks that each
 * starts at its moment, can be followed to its end and stays away once learnt, even when the
 * server refuses a request. A journey puts the server's player at a place in the campaign before
 * logging in, so the client receives it with its normal data. It then meets the condition of a
 * tutorial and lets followUntil carry out the steps, which are collected in stepsDone.
 */
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/ViewManager.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "standin/Feature.h"
#include "tests/journeys/GuidedJourney.h"

using testing::IsSupersetOf;

// The sample world's tutorials that come after the first one: those of features, and those of later battles.
namespace {

class FeatureTutorial : public GuidedJourney, public testing::WithParamInterface<double> {
protected:
    FeatureTutorial()
        : GuidedJourney(GetParam())
    {
    }

    // Past the first tutorial, at that place of the campaign; no feature has been tried yet.
    void startAt(int lv, const char* chapter, int index, const std::function<void(Player&)>& change = {})
    {
        startToLogin();
        giveRole();
        server.withPlayer([&](Player& player) {
            player.attrs()["guide"].erase("A");
            player.attrs().set("combat", Value::list({ chapter, index }));
            // Gives the chapter the stage records of B01 as a copy, so that progress in one does
            // not change the other.
            player.attrs()["combat_info"].set(chapter, player.attrs()["combat_info"]["B01"].copyValues());
            player.record().set("lv", lv);
            for (const char* id : { "A001", "A003", "A006" })
                player.gain(id, 1);
            // Runs after the three heroes have been gained, so that they are raised as well.
            for (const auto& [id, hero] : player.record()["avatars"].entries())
                hero.set("lv", lv + 5);
            // Comes after the defaults so that a journey can replace them, such as hero levels of
            // 30 in place of lv + 5, and before syn so that its changes are included.
            if (change)
                change(player);
            player.syn();
        });
        tap(kEnterText);
        ASSERT_TRUE(app.runUntil([this] { return isInCity(); }));
        app.run(1);
    }
    void goHome()
    {
        // A running tutorial has to be finished first, because its mask would block the taps that
        // follow.
        ASSERT_TRUE(followToEnd());
        gameModel().isCheckSign = false; // No calendar.
        announce(MainEvent::SHOW_BOTTOMMENU, Value::record({ { "tag", -1 } }));
        ViewManager::instance().closeAllPanel(true);
        app.run(1);
    }
    void setLevel(int lv)
    {
        // Both copies of the level must agree: the client decides by its own whether a feature
        // opens, and the server judges the requests by the other.
        userModel().lv = lv;
        server.withPlayer([lv](Player& player) { player.record().set("lv", lv); });
    }
    // The level may be stored with a minus sign in the table, so only its size is used.
    static int levelOf(int function) { return std::abs(systemConstant("unlock")[function][0].toInt()); }

    // It runs now, every step is done, and it does not come again.
    void expectPlayed(const String& group)
    {
        SCOPED_TRACE(group);
        const ModelGuide& tutorial = model<ModelGuide>();
        // A failed ASSERT leaves only this method, which is why the loops that call it are wrapped
        // in ASSERT_NO_FATAL_FAILURE.
        ASSERT_EQ(step(), group + "-0-0");
        // Steps of earlier tutorials are dropped, so the count below covers this group alone.
        // Equal sizes mean that no step was left out or done twice.
        stepsDone.clear();
        ASSERT_TRUE(followUntil([&] { return !step().starts_with(group); }));
        EXPECT_EQ(std::ssize(stepsDone), tutorial.getGuideList(group).size());
        EXPECT_FALSE(tutorial.hasGuide(group));
        app.run(1);
        // Either the next tutorial has already begun, or the screen must be free again; a mask
        // without a tutorial would lock the user out.
        EXPECT_TRUE(tutorial.isGuide() || !isBlocked());
    }

    void fightFrontier(const char* chapter)
    {
        goHome();
        tapName("building_1");
        tapName(chapter);
        tapName("start");
        ASSERT_TRUE(waitForFight());
    }
    bool followToResult()
    {
        return followUntil([this] { return isOpen("PanelFightEnd"); });
    }
};

void giveDragon(Player& player)
{
    // A second, grown player is made from the same tables only to take the slots of its D02, so
    // the real player gets a dragon without growing in any other way.
    Player grown(player.tables());
    grown.grow();
    player.attrs()["dragon"].set("D01", grown.attrs()["dragon"]["D02"]);
}

}

INSTANTIATE_TEST_SUITE_P(Heights, FeatureTutorial, testing::Values(960, 1136));

TEST_P(FeatureTutorial, thoseOfTheMenuStartAtTheirLevels)
{
    // The numbers are keys into the unlock table, which levelOf turns into levels; they are not
    // levels themselves.
    const std::pair<const char*, int> groups[] { { "PVP", 20 }, { "DRAGON", 13 }, { "UNIVERSE", 21 },
        { "HELL", 23 }, { "HORCRUX", 14 }, { "GRAVE", 25 } };
    startAt(9, "B02", 0, giveDragon);
    for (const auto& [group, function] : groups) {
        goHome();
        // One level too low, the menu must open without a tutorial. It is closed again, as opening
        // it is what starts one, and the same tap must do so at the exact level.
        setLevel(levelOf(function) - 1);
        tapName("menu");
        ASSERT_EQ(step(), "") << group;
        tapName("menu");
        setLevel(levelOf(function));
        tapName("menu");
        ASSERT_NO_FATAL_FAILURE(expectPlayed(group));
    }
    // After a restart the state comes from the server again, so this shows that the finished
    // tutorials were stored there and not just remembered by the client.
    restartToGame();
    goHome();
    tapName("menu");
    EXPECT_EQ(step(), "");
}

TEST_P(FeatureTutorial, thoseOfScreensStartWithThem)
{
    startAt(3, "B01", 8, [](Player& player) {
        for (const auto& [id, hero] : player.record()["avatars"].entries())
            hero.set("lv", 30);
    });
    setLevel(levelOf(104));
    fightFrontier("B01");
    fightToEnd(Outcome::Victory);
    ASSERT_TRUE(followUntil([] { return !step().empty(); }));
    expectPlayed("ADVANCED");

    goHome();
    const Value kinds = gameModel().cfg_PloySystemSimple["show_action"];
    // The list is changed in the table itself. For [a, b, c] the insertion gives [b, a, b, c], and
    // erasing index 2 then removes the old b, leaving [b, a, c].
    kinds.insert(0, kinds[1]); // The login gift, which the tutorial is about, need not be first.
    kinds.erase(2);
    open("PanelActivity");
    expectPlayed("ACTIVITY");

    goHome();
    setLevel(levelOf(5));
    open("PanelGodFunc");
    // The three follow each other in the same panel, so there is no way home between them.
    for (const char* group : { "GODWEAPON1", "GODWEAPON2", "GODWEAPON3" })
        ASSERT_NO_FATAL_FAILURE(expectPlayed(group));
    EXPECT_EQ(userModel().attrs["god"]["G0005"].toInt(), 1);
}

TEST_P(FeatureTutorial, thoseOfTheHallGoOnThoughTheFreeSummonIsGone)
{
    startAt(3, "B01", 8);
    goHome();
    setLevel(levelOf(5));
    open("PanelGodFunc");
    ASSERT_TRUE(followTo("GODWEAPON1-0-1"));
    restartToGame();
    goHome();
    open("PanelGodFunc");
    // The first group was broken off at its second step, when the free summon had already been
    // used. Its opening step cannot be repeated, so the panel has to go on with the next group.
    expectPlayed("GODWEAPON2");
}

TEST_P(FeatureTutorial, oneWhoseScreenFailsEndsAndComesAgain)
{
    startAt(10, "B01", 6);
    goHome();
    server.refuse("user.get_pk_list", { 10000, "擂台正在翻修。" });
    tapName("menu");
    ASSERT_EQ(step(), "PVP-0-0");
    // The screen that the tutorial points to never gets its list, so the tutorial has to end
    // instead of keeping its mask over the message.
    ASSERT_TRUE(followToEnd());
    app.run(1);
    tap(kConfirm);
    EXPECT_FALSE(isBlocked());
    goHome();
    tapName("menu");
    // The refusal held for one request only. The second visit gets its list, and the tutorial
    // plays from its first step because the failed try did not count as learnt.
    expectPlayed("PVP");
}

TEST_P(FeatureTutorial, oneWhoseRequestsAreRefusedIsStillLearnt)
{
    struct Case {
        const char* group;
        int function;
        std::vector<const char*> methods; // All that its steps ask the server for.
    };
    const Case cases[] {
        { "UNIVERSE", 21,
            { "user.universe_info", "user.universe_use", "user.universe_use_one", "user.universe_reward" } },
        { "HELL", 23, { "user.hell_info" } }
    };
    const String busy = "灯城正在添油，稍后再来。";
    startAt(9, "B02", 0);
    ModelGuide& tutorial = model<ModelGuide>();
    // These would start from the same menu at the levels used here and get in the way of the group
    // being tested.
    for (const char* other : { "PVP", "HORCRUX" })
        tutorial.doneGuide(other);
    for (const auto& [group, function, methods] : cases) {
        SCOPED_TRACE(group);
        setLevel(levelOf(function));
        for (const char* method : methods)
            server.refuse(method, { 10000, busy });
        // The condition also does work between the steps: it closes the message of a refusal, and
        // opens the menu again when the tutorial has stopped without being learnt. It ends only
        // when the group is done.
        ASSERT_TRUE(followUntil([&, group = group] {
            if (app.findText(busy)) {
                app.run(1);
                tap(kConfirm);
                app.run(1);
            } else if (step().empty() && tutorial.hasGuide(group)) {
                goHome();
                tapName("menu");
            }
            return !tutorial.hasGuide(group);
        }));
        // One request was refused and at least one more followed, so each method was really tried
        // again.
        for (const char* method : methods)
            EXPECT_GE(server.received(method).size(), 2U) << method;
        EXPECT_FALSE(isBlocked());
    }
}

TEST_P(FeatureTutorial, aRefusedClaimIsPointedAtAgain)
{
    startAt(6, "B01", 6);
    goHome();
    open("PanelActivity");
    server.refuse("user.amass_login_reward", { 10000, "摊子还没摆好。" });
    ASSERT_TRUE(followUntil([this] { return app.findText("摊子还没摆好。"); }));
    app.run(1);
    tap(kConfirm);
    // expectPlayed asks for the very first step, so after the refusal the tutorial must point from
    // the start again and then run through in full.
    expectPlayed("ACTIVITY");
}

TEST_P(FeatureTutorial, aClaimWithNothingToShowLeadsOn)
{
    startAt(6, "B01", 6);
    goHome();
    server.changeReplies([](const String& method, const Value& data) {
        if (method == "user.amass_login_reward")
            data.set("syn_data", Value::record());
        return data;
    });
    open("PanelActivity");
    EXPECT_TRUE(followUntil([this] { return !server.received("user.amass_login_reward").empty(); }));
    EXPECT_TRUE(followToEnd());
}

// The question whether to give up a pair or a treasure would lie under the mask.
TEST(CardsTutorial, theCardThatIsToBeRedrawnIsNeverWorthKeeping)
{
    const TestApp app;
    const Value tables = World::sample().tables();
    for (int deal = 0; deal < 20; ++deal) {
        // A fresh player for each deal; the draws skipped below move its random sequence on by 0
        // to 19 places, so the hands start from different points.
        Player player(tables);
        for (int skipped = 0; skipped < deal; ++skipped)
            player.chance(2);
        const Value hand = Feature::find("user.universe_use")(player, Value::record())["universe"][2];
        // The keys name what a card gives. The middle card is the one to be redrawn, and it must
        // form no pair with either neighbour.
        EXPECT_NE(hand[1].keys(), hand[0].keys());
        EXPECT_NE(hand[1].keys(), hand[2].keys());
        EXPECT_FALSE(hand[1].keys().at(0).starts_with("I2"));
    }
}

TEST_P(FeatureTutorial, aRagingEnemyIsExplained)
{
    startAt(7, "B01", 7);
    fightFrontier("B01");
    ASSERT_TRUE(followToResult());
    // Other steps may be played in the same fight, so only the presence of these three is asked
    // for, in no particular order.
    EXPECT_THAT(stepsDone, IsSupersetOf({ "C1007_RAGE_1-0-0", "C1007_RAGE_2-0-0", "C1007_RAGE_3-0-0" }));
}

TEST_P(FeatureTutorial, theHelpersAndTricksOfTheSecondChapterAreExplained)
{
    startAt(12, "B02", 1, giveDragon);
    fightFrontier("B02");
    app.run(5);
    const Ref<Warrior> hero = CommandFight::instance->team1List[0];
    // Three quarters of the full health in one blow bring the hero into danger, while one that is
    // still nearly unhurt survives it.
    hero->injured(hero->hpMax * 3 / 4); // The stage lends a dragon to those in danger.
    for (int stage = 1; stage <= 4; ++stage) {
        ASSERT_TRUE(followToResult());
        ASSERT_TRUE(followUntil([this] { return isOpen("PanelPVECombat"); }));
        app.run(4);
        // The first fight was started before the loop, so each round starts the one for the next
        // round and the fourth starts none.
        if (stage < 4)
            fightFrontier("B02");
    }
    EXPECT_THAT(stepsDone,
        IsSupersetOf({ "C1010_DRAGON_1-0-0", "C1010-0-0", "C1011_EXTRA_1-0-0", "C1011-1-0", "C1011-2-0",
            "C1013_SWAP_3-0-0", "C1013_SWAP_4-0-0" }));
}
