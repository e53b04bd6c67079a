/*
 * Plays the tower from its entrance through the rooms to the dead end at the top, with victories,
 * defeats, jumps and refusals on the way. A room alternates between two states: AtEvent, when it
 * wants something done, and Choosing, when arrows lead on. The tests wait for the first with
 * await(), act, take the rewards and leave with walkOn(). Wounds, floors and purses are prepared
 * in the server's record of the player, limits in the client's cfg_Hell.
 */
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/hell/ModelHellScene.h"
#include "game/view/panel/hell/scene/PanelHellScene.h"
#include "game/view/panel/hell/scene/PanelHellSceneOperate.h"
#include "standin/Feature.h"
#include "tests/journeys/AssaultJourney.h"

namespace {

constexpr int kOpenChestText = 21102, kResetText = 21004, kStayText = 21025, kLeaveText = 21026;

class HellJourney : public AssaultJourney {
protected:
    using State = PanelHellScene::State;

    static ModelHellScene& run() { return model<ModelHellScene>(); }

    // In the room of a floor that lies so many before its battle.
    void startAt(int floor, int roomsToBattle)
    {
        // Sets up the floor below as finished, its one room being a battle that is over, and then
        // lets the server's own handler lead up, so that the new floor gets its rooms as in play.
        startGrown([&](Player& player) {
            const Value tower = player.record()["hell"];
            tower["stage"].set(0, floor - 1);
            tower.set("events", Value::list({ "battle" }));
            tower.set("event_over", true);
            Feature::find("user.hell_change_stage")(player, Value::record({ { "pos", "504#202#1,2,3,7" } }));
            // Counted back from the last room, the battle. The first floor has five rooms (chest,
            // spring, quiz, an empty one, rival), so startAt(1, 3) gives 5 - 1 - 3 = 1, the
            // spring, and one walk leads to the quiz.
            tower["stage"].set(1, tower["events"].size() - 1 - roomsToBattle);
            // A room before the battle counts as done, so walkOn() can follow at once. With 0 the
            // player stands before the battle itself, which is still to be fought.
            tower.set("event_over", roomsToBattle > 0);
        });
        open("PanelHellMain");
        app.run(0.5);
        tapName("hell_door");
    }
    void await(State state)
    {
        // The scene may not be open yet, so an empty list means waiting on.
        ASSERT_TRUE(app.runUntil([&] {
            const auto scenes = app.findAll<PanelHellScene>();
            return !scenes.empty() && scenes[0]->state() == state;
        }));
        app.run(0.6);
    }
    bool hearsTheTower() const
    {
        const auto& sounds = app.recorded.sounds;
        // Looks backwards for the latest sound that is either the tower's music or the usual one
        // from getSoundCfg(). Other sounds in between are passed over; if neither was played, the
        // answer is false.
        const auto last = std::find_if(sounds.rbegin(), sounds.rend(), [](const auto& sound) {
            return sound.name == "hell" || sound.name == gameModel().getSoundCfg();
        });
        return last != sounds.rend() && last->name == "hell";
    }
    // By the first arrow that shows; gives its corner.
    int walkOn()
    {
        // Waits for the arrows itself, so callers need no await() before it.
        await(State::Choosing);
        // Hidden ways are counted too, so the result is the place in kWaysOut, starting at 1; 0
        // means that no arrow showed.
        for (int corner = 1; const std::string_view way : PanelHellSceneOperate::kWaysOut) {
            if (app.findName(way)->visible()) {
                tapName(way);
                app.run(1);
                return corner;
            }
            ++corner;
        }
        ADD_FAILURE() << "no way on";
        return 0;
    }
};

}

TEST_F(HellJourney, aFloorWithEveryKindOfRoom)
{
    startGrown([](Player& player) {
        // Little health and no mana, so that either kind of spring has something to restore.
        const Value wounds = Value::record({ { "hpp", 400 }, { "mpp", 0 } });
        player.record()["hell"]["avatars"].set("A001", wounds);
    });
    openFromMenu("menu_23");
    see("entrance");
    tapName("hell_door");
    see("walk-or-jump");
    tapName("hell_walk");

    await(State::AtEvent);
    see("chest");
    const int gold = userModel().gold;
    tap(kOpenChestText);
    takeRewards();
    EXPECT_EQ(userModel().gold, gold + 500);
    await(State::Choosing);
    see("arrows");
    const int exit = walkOn();
    // The next room is entered two corners further round: leaving by 1 gives 503, by 2 gives 504,
    // by 3 gives 501 and by 4 gives 502.
    EXPECT_EQ(lastSent("user.hell_change_event")["pos"].toText().substr(0, 3),
        std::to_string(501 + (exit + 1) % 4));

    await(State::AtEvent);
    see("spring");
    tap(run().spring()[0] == "hp" ? 21104 : 21106);
    app.run(0.5);
    see("spring-used");
    const Value hero = userModel().hell["avatars"]["A001"];
    // The sum started at 400 + 0, so it must grow whichever of the two the spring restores.
    EXPECT_GT(hero["hpp"].toInt() + hero["mpp"].toInt(), 400);
    walkOn();

    await(State::AtEvent);
    see("quiz");
    tapName("answer " + run().quizHero());
    see("quiz-right");
    takeRewards();
    walkOn();
    walkOn(); // An empty room.

    await(State::AtEvent);
    see("rival");
    tapName("hell_look");
    see("rival-team");
    tapName("hell_look_close");
    tapName("hell_look");
    tapName("hell_look_fight");
    seat({ "A900", "A001", "A002" });
    see("formation");
    fight(Outcome::Victory, "won");
    takeRewards("rewards");
    walkOn();
    // Leaving the battle's room, the last one, leads up to the next floor.
    EXPECT_EQ(run().currentFloor, 2);

    tapName("close");
    app.run(0.5);
    see("entrance-on-the-way");
    tapName("close");
    EXPECT_TRUE(isInCity());
}

TEST_F(HellJourney, aDefeatLeavesTheBossWaiting)
{
    startAt(12, 0);
    gameModel().cfg_Hell.set("hero_number", 12);
    await(State::AtEvent);
    see("boss");
    tapName("hell_look");
    see("boss-card");
    // At 40 the formation screen stays shut and a message has to be confirmed; at 39 the same
    // button lets the team in.
    gameModel().cfg_Hell.set("avatar_min_lv", 40);
    tapName("hell_look_fight");
    EXPECT_FALSE(isOpen("PanelEmbattle"));
    tap(kConfirm);
    gameModel().cfg_Hell.set("avatar_min_lv", 39);
    tapName("hell_look_fight");
    seat({ "A900", "A001", "A002" });
    fight(Outcome::Defeat, "lost");

    ASSERT_TRUE(isOpen("PanelHellFightFail"));
    see("stay-or-leave");
    // The player is still in the boss's room, while the beaten hero is left without health.
    EXPECT_EQ(run().currentPosition, "604");
    EXPECT_EQ(userModel().hell["avatars"]["A001"]["hpp"], 0);
    tap(kLeaveText);
    app.run(0.5);
    ASSERT_TRUE(isOpen("PanelHellMain"));
    EXPECT_TRUE(hearsTheTower()) << "After a defeat it goes on.";

    tap(kResetText);
    tap(kConfirm);
    // The reset takes the player back to before the first floor, clears the wounds and uses up the
    // last reset.
    EXPECT_EQ(run().currentFloor, 0);
    EXPECT_TRUE(userModel().hell["avatars"].isEmpty());
    EXPECT_EQ(userModel().getHellResetCount(), 0);
}

// With 100 gold the rewards come first and the question opens after they are taken. With 0 gold
// there is nothing to show, so the question has to be there at once.
TEST_F(HellJourney, theQuestionAfterADefeatWaitsOnlyForRewardsThatShow)
{
    startAt(12, 0);
    gameModel().cfg_Hell.set("hero_number", 20);
    const auto lose = [this](int gold, std::initializer_list<const char*> heroes) {
        // The gold is captured by value, because the hook stays with the server after lose() has
        // returned.
        server.changeReplies([gold](const String& method, const Value& data) {
            if (method == "user.pk_combat_hell")
                data.set("rewards", Value::record({ { "gold", gold } }));
            return data;
        });
        await(State::AtEvent);
        tapName("hell_fight");
        seat(heroes);
        fight(Outcome::Defeat, "lost");
    };
    lose(100, { "A001" });
    EXPECT_FALSE(isOpen("PanelHellFightFail"));
    takeRewards();
    app.run(0.5);
    // Staying keeps the player in the room, where the second battle can be lost. It is fought by
    // another hero, as a defeat leaves the first without health.
    tap(kStayText);
    lose(0, { "A002" });
    EXPECT_TRUE(isOpen("PanelHellFightFail"));
}

TEST_F(HellJourney, aWrongAnswerAndABattleOutOfTimeOpenTheWayOn)
{
    startAt(1, 3);
    // Starts the record at floor 1, so that the 2 checked at the end must come from this climb.
    server.withPlayer([](Player& player) { player.attrs().set("hell_max_stage", 1); });
    walkOn();
    await(State::AtEvent);
    const Value answers = run().quizAnswers();
    // Picks a wrong answer: the second one if the first is right, otherwise the first.
    tapName("answer " + answers[answers[0] == run().quizHero() ? 1 : 0].toText());
    walkOn();
    walkOn();
    await(State::AtEvent);
    tapName("hell_fight");
    seat({ "A900", "A001", "A002" });
    // The battle is entered by hand here, because its clock has to be changed between the start
    // and the end.
    tapName("enter");
    if (!ViewManager::instance().alerts().empty())
        tap(kConfirm); // Seats are free.
    ASSERT_TRUE(waitForFight());
    // This is possible once the battle exists, so it has to come after waitForFight().
    CommandFight::instance->sceneMS = 1020;
    fightToEnd();
    app.run(2.5);
    see("out-of-time");
    tapName("return");
    takeRewards();
    walkOn();
    EXPECT_EQ(run().currentFloor, 2);
    EXPECT_EQ(run().jumpFloor(), 2) << "It has been reached.";
}

TEST_F(HellJourney, theTopFloorEndsInADeadEnd)
{
    startAt(18, 1);
    walkOn();
    await(State::AtEvent);
    EXPECT_EQ(run().currentMapStr.substr(0, 7), "504#104");
    see("last-room");
    tapName("hell_fight");
    seat({ "A900", "A001", "A002" });
    fight(Outcome::Victory, "last-battle");
    takeRewards();
    // No arrows follow the last battle. A message ends the climb and leads back to the entrance,
    // where the door then shows a message instead of a room.
    see("tower-end");
    tap(kConfirm);
    app.run(1);
    ASSERT_TRUE(isOpen("PanelHellMain"));
    tapName("hell_door");
    see("cleared");
    EXPECT_FALSE(isOpen("PanelHellScene"));
}

TEST_F(HellJourney, aJumpReachesNoHigherThanThePlayerHasBeen)
{
    startGrown([](Player& player) { player.attrs().set("hell_max_stage", 5); });
    open("PanelHellMain");
    app.run(0.5);
    // Meets the first jump alone; the second goes through with nothing reset in between.
    server.refuse("user.hell_jump", { 21011 });
    tapName("hell_door");
    tapName("hell_jump");
    tap(kConfirm);
    see("jump-refused");
    tapName("close");
    app.run(0.5);

    // Read after the refused attempt, so the 50 coins are the price of the jump that worked.
    const int coin = userModel().coin;
    tapName("hell_door");
    tapName("hell_jump");
    takeRewards("jump-rewards");
    app.run(1.5);
    see("after-jump");
    EXPECT_EQ(run().currentFloor, 5);
    EXPECT_EQ(userModel().coin, coin - 50);
    EXPECT_EQ(userModel().lv, 45);
}

TEST_F(HellJourney, nothingToShowHoldsNobodyUp)
{
    startGrown([](Player& player) { player.attrs().set("hell_max_stage", 1); });
    open("PanelHellMain");
    app.run(0.5);
    open("PanelHellClean"); // The door offers no such jump.
    tapName("hell_jump"); // To the first floor: there is nothing on the way.
    await(State::AtEvent);

    server.refuse("user.hell_event_action", { 21011 });
    tap(kOpenChestText);
    // The refusal leaves the chest closed, so it can be tapped again.
    tap(kConfirm);
    // A chest whose delta brings nothing.
    server.withPlayer([](Player& player) { player.pay("gold", 500); });
    // The server has just taken 500 gold and the chest gives 500 back, so the client sees the same
    // sum as before. With no rewards to show, the arrows must come by themselves.
    tap(kOpenChestText);
    await(State::Choosing);
}

// With floor 1 as the highest reached, the door leads straight into the scene without a choice
// between walking and jumping.
TEST_F(HellJourney, nobodyIsSoldAJumpToTheFirstFloor)
{
    startGrown([](Player& player) { player.attrs().set("hell_max_stage", 1); });
    open("PanelHellMain");
    app.run(0.5);
    tapName("hell_door");
    EXPECT_TRUE(isOpen("PanelHellScene"));
}

TEST_F(HellJourney, itsMusicStaysInTheTower)
{
    startAt(12, 0);
    await(State::AtEvent);
    EXPECT_TRUE(hearsTheTower());
    tapName("hell_fight");
    // Leaves the tower from a screen that lies over it, not through its own close button; the
    // usual music has to return this way too.
    ViewManager::instance().closeAllPanel(true); // The home button of the formation screen.
    app.run(1);
    EXPECT_FALSE(hearsTheTower());

    open("PanelHellScene");
    await(State::AtEvent);
    EXPECT_TRUE(hearsTheTower());
    tapName("close");
    EXPECT_FALSE(hearsTheTower());
}

TEST_F(HellJourney, aChestLeftWhileItOpensStillPays)
{
    startAt(1, 4);
    // startAt(1, 4) gives room 5 - 1 - 4 = 0, the chest, but marks it as done. The mark is taken
    // back on the server, and the client learns of it by leaving and coming in again.
    server.withPlayer([](Player& player) { player.record()["hell"].set("event_over", false); });
    tapName("close");
    app.run(0.5);
    tapName("hell_door");
    await(State::AtEvent);
    const int gold = userModel().gold;
    ASSERT_TRUE(app.tapText(text(kOpenChestText)));
    // Closes the scene as soon as the model has the event as complete, without taking the rewards
    // first; the 500 gold must arrive all the same.
    ASSERT_TRUE(app.runUntil([] { return run().eventIsComplete; }));
    closePanel("PanelHellScene");
    app.run(2);
    EXPECT_EQ(userModel().gold, gold + 500);
}
