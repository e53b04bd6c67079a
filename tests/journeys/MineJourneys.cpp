/*
 * Plays both sides of the grave ore mine: running one's own mine from start to collection, and
 * searching for other mines to rob. Long waits are skipped by moving stored times into the past,
 * after which the app's clock runs on for the last moments. The player's state is held by the
 * client and by the test server, so the helpers change both where the outcome depends on the two
 * agreeing. Robberies go from a search, through the target's teams, to the fights, and the tests
 * follow the gold and the recorded requests along that path. Refused and delayed answers are set
 * up before the tap that sends the request.
 */
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/graveore/ModelGraveOre.h"
#include "game/view/panel/graveore/ToolsClass/GraveOreIconText.h"
#include "game/view/panel/graveore/ToolsClass/ItemBattleInfo.h"
#include "platform/app/Clock.h"
#include "tests/journeys/AssaultJourney.h"
#include "tests/journeys/Glances.h"

#include <set>

namespace {

constexpr int kFinishedText = 22703, kCollectText = 22720, kTooEarlyText = 22722, kReportsText = 22700;
constexpr int kNoBattlesText = 22738, kSearchOverText = 22736, kCancelText = 20060;

class MineJourney : public AssaultJourney {
protected:
    static ModelGraveOre& mines() { return model<ModelGraveOre>(); }

    // Moves a time of the player's state into the past, on both sides.
    void age(const char* state, const char* key, double minutes)
    {
        // Counts back from now in milliseconds: 119.95 minutes are 7,197,000 ms, which leaves a
        // mine of 120 minutes three seconds to run.
        const Value time = Value::date(Clock::now() - minutes * 60'000);
        userModel().attrs[state].set(key, time);
        // The server needs the same time as the client, or it would judge a collection or a
        // surrender by the real start while the screen already shows the later state.
        server.withPlayer([&](Player& player) { player.attrs()[state].set(key, time); });
    }
    // Expects the dialog with the durations to be open. It picks one, seats three heroes and
    // enters, and the last second lets the answer and the change of screen come through.
    void startMine(const String& minutes)
    {
        tapName("duration " + minutes);
        seat({ "A900", "A001", "A002" });
        see("teams");
        tapName("enter");
        app.run(1);
    }
    void awaitTarget()
    {
        // A failed ASSERT leaves this helper but not the test that called it, so the test goes on
        // and reports its own failures too.
        ASSERT_TRUE(app.runUntil([] { return !mines().playFindMc; }));
        app.run(0.6);
    }
};

}

TEST_F(MineJourney, aMineFromItsStartToItsCollection)
{
    startGrown();
    openFromMenu("menu_25");
    see("tomb");
    tapName("grave_right");
    see("durations");
    EXPECT_TRUE(server.received("user.grave_info").empty());
    startMine("120");
    see("begun");
    tapName("btn_name_know");
    see("tomb-mining");
    tapName("grave_right");
    // Giving up right after the start must bring a message and leave the mine running, as the rest
    // of the test goes on with the same mine.
    tapName("btn_name_giveup");
    EXPECT_TRUE(app.findText(text(kTooEarlyText)));
    closePanel("PanelGraveOreSelectType");
    app.run(0.5);

    // Three seconds are left, so the dialog first shows a running countdown and then has to reach
    // the end by itself while it stays open.
    age("grave", "t", 119.95);
    tapName("grave_right");
    app.run(1);
    see("almost-done");
    EXPECT_EQ(mines().beRobberyNum, 1);
    ASSERT_TRUE(waitFor(kFinishedText));
    EXPECT_EQ(mines().progressType(), "grave_find_end");
    app.run(1);
    see("finished");
    // The expected sum is worked out before the tap, because collecting sets the mine back to its
    // start and the yield could no longer be read.
    const int gold = userModel().gold + mines().getCurGet().at(0).num;
    tap(kCollectText);
    takeRewards("yield");
    EXPECT_EQ(userModel().gold, gold);
    EXPECT_TRUE(lastSent("user.grave_hang_over")["date"].isDate());
    EXPECT_EQ(mines().progressType(), "grave_find_start");
    tapName("back");
    EXPECT_TRUE(isInCity());
}

TEST_F(MineJourney, aMineRobbedUnseenPromisesWhatItPays)
{
    startGrown();
    open("PanelGraveOre");
    tapName("grave_right");
    startMine("120");
    tapName("btn_name_know");
    age("grave", "t", 130);
    // age() changes the stored time without raising an event, so the screen is told here that the
    // mine has moved on.
    announce(MainEvent::GRAVEORE_UPDATE_MAINFIND);
    tapName("grave_right");
    app.run(1);
    ASSERT_EQ(mines().beRobberyNum, 1);
    // The texts are kept before collecting, since the dialog's promise must be compared with what
    // is then paid. The gold gained has to be among them, with the robbery already taken off.
    const auto promised = textsOn(app, "PanelGraveOreSelectType");
    const int gold = userModel().gold;
    tap(kCollectText);
    takeRewards();
    EXPECT_THAT(promised, testing::Contains(std::to_string(userModel().gold - gold)));
}

TEST_F(MineJourney, aMineGivenUpPaysItsShare)
{
    startGrown();
    open("PanelGraveOre");
    tapName("grave_right");
    startMine("60");
    tapName("btn_name_know");
    age("grave", "t", 15);
    const int gold = userModel().gold, whole = userModel().attrs["grave"]["output"]["gold"].toInt();
    tapName("grave_right");
    tapName("btn_name_giveup");
    tap(kConfirm);
    takeRewards();
    // After 15 of 60 minutes a quarter is due. One percent of the whole is allowed either way, for
    // the seconds that pass while tapping: a whole of 2000 would accept 480 to 520.
    EXPECT_NEAR(userModel().gold - gold, whole / 4, whole / 100);
}

TEST_F(MineJourney, everyKindOfYieldIsShownInItsFrame)
{
    startGrown();
    open("PanelGraveOre");
    tapName("grave_right");
    startMine("60");
    // The constant Value still refers to the player's own record, so the kinds set below reach the
    // dialog. Six digits for each make the entries wide enough to test the frame.
    const Value output = userModel().attrs["grave"]["output"];
    for (const char* kind : { "soul", "mark", "energy", "hell_token", "I4001", "moondust" })
        output.set(kind, 123'456);
    tapName("btn_name_know");
    tapName("grave_right");
    app.run(1);
    see("many-yields");
    const auto entries = app.findAll<GraveOreIconText>();
    EXPECT_GE(entries.size(), 16u);
    // The right edge of every entry is turned into screen coordinates and must lie left of 600.
    for (const auto& entry : entries)
        EXPECT_LT(entry->toGlobal({ entry->width(), 0 }).x, 600);
}

TEST_F(MineJourney, aDialogOpenedAgainAtOnceStillCountsDown)
{
    startGrown();
    open("PanelGraveOre");
    tapName("grave_right");
    startMine("60");
    closePanel("PanelGraveOreSelectType");
    // No time runs between closing and opening, so the old dialog may still be on its way out. Its
    // end must not stop the countdown of the new one.
    showPanel("PanelGraveOreSelectType");
    app.run(1);
    age("grave", "t", 60);
    EXPECT_TRUE(waitFor(kFinishedText));
}

TEST_F(MineJourney, aRobberyBeatsOneTeamAfterTheOther)
{
    startGrown();
    open("PanelGraveOre");
    // The price of the search is taken off beforehand, so that the later sum consists of this
    // amount and the loot.
    const int gold = userModel().gold - mines().getRobberyPayNum();
    // Holding back the answer keeps the search on screen long enough to be captured; it must be
    // released before awaitTarget() can succeed.
    server.http().expect({ .fault = Fault::HoldBack, .at = "user.grave_search" });
    tapName("grave_left");
    see("searching");
    server.http().releaseAnswers();
    awaitTarget();
    see("target");
    tapName("look_btn");
    see("guards");
    tapName("rob_btn");
    seat({ "A900", "A001" });
    see("formation");
    fight(Outcome::Victory, "first-team-beaten");
    EXPECT_EQ(lastSent("user.pk_combat_grave")["target_team_index"], 1);
    ASSERT_TRUE(isOpen("PanelGraveOreRobberyTeam"));
    see("guards-beaten");
    closePanel("PanelGraveOreRobberyTeam");
    app.run(0.5);
    tapName("change_btn");
    EXPECT_EQ(alertText(), text(22745)) << "This target would be lost.";
    tap(kCancelText);
    tapName("look_btn");

    tapName("rob_btn");
    seat({ "A900", "A001" });
    fight(Outcome::Victory, "robbed");
    // The second fight is against team 3, not 2, so the index names the team's own place and is no
    // running count of fights.
    EXPECT_EQ(lastSent("user.pk_combat_grave")["target_team_index"], 3);
    // Two beaten teams pay the first loot entry twice, and the single search is charged once.
    EXPECT_EQ(userModel().gold, gold + 2 * mines().loot().at(0).num) << "Each team guards as much.";
    EXPECT_FALSE(isOpen("PanelGraveOreRobberyTeam"));
    see("target-robbed");
    EXPECT_EQ(server.received("user.grave_search").size(), 1U);

    tapName("change_btn");
    app.run(0.3);
    awaitTarget();
    tapName("look_btn");
    see("three-teams");
    // Collects the guards of all teams in one set. Its insert reports false for an id that is
    // already there, which would mean the same guard in two places.
    std::set<String> guards;
    for (const auto& [index, team] : userModel().attrs["grave_battle"]["team"].entries())
        for (const Value& row : team["t"].items())
            for (const Value& guard : row.items())
                EXPECT_TRUE(guards.insert(guard["id"].toText()).second) << "Nobody guards in two teams.";
    closePanel("PanelGraveOreRobberyTeam");
    app.run(0.5);
    closePanel("PanelGraveOreRobberyInfo");
    app.run(0.5);
    see("tomb-robbing");
    tapName("back");
    EXPECT_TRUE(isInCity());
}

TEST_F(MineJourney, aRefusedSearchKeepsTheTarget)
{
    startGrown();
    open("PanelGraveOre");
    tapName("grave_left");
    awaitTarget();
    const String owner = mines().target()["name"].toText(), busy = "矿道里在塌方。";
    ASSERT_TRUE(app.findText(owner));
    server.refuse("user.grave_search", { 10000, busy });
    tapName("change_btn");
    ASSERT_TRUE(waitFor(busy));
    app.run(0.5);
    tap(kConfirm);
    see("search-refused");
    EXPECT_TRUE(app.findText(owner));
    tapName("change_btn");
    awaitTarget();
    // Counts the first search, the refused one and the repeated one: a refusal is recorded by the
    // server as well.
    EXPECT_EQ(server.received("user.grave_search").size(), 3U);
}

TEST_F(MineJourney, aRefusedFirstSearchLeavesNothingToLookAt)
{
    startGrown();
    open("PanelGraveOre");
    server.refuse("user.grave_search", { 10000, "矿道里在塌方。" });
    tapName("grave_left");
    ASSERT_TRUE(waitFor("矿道里在塌方。"));
    app.run(0.5);
    tap(kConfirm);
    see("nothing-found");
    // tapName is expected to fail here: without a target there must be nothing to look at, while
    // change_btn still starts another search.
    EXPECT_FALSE(app.tapName("look_btn"));
    tapName("change_btn");
    awaitTarget();
    tapName("look_btn");
    EXPECT_TRUE(isOpen("PanelGraveOreRobberyTeam"));
}

TEST_F(MineJourney, aLateRobberIsTurnedAway)
{
    startGrown();
    open("PanelGraveOre");
    tapName("grave_left");
    awaitTarget();
    closePanel("PanelGraveOreRobberyInfo");
    app.run(0.5);
    // Ages the search by 11 minutes while its panel is closed, so that the target is already lost
    // when the player comes back and taps on it.
    age("grave_battle", "search_t", 11);
    tapName("grave_left");
    tapName("look_btn");
    EXPECT_TRUE(app.findText(text(kSearchOverText)));
    see("target-gone");

    ViewManager::instance().closeAllPanel(true);
    // With as many battles counted as there are in all, the way to the robbery must end in a
    // message and not open its panel.
    userModel().attrs.set("grave_battle_count", mines().battlesInAll());
    open("PanelGraveOre");
    tapName("grave_left");
    EXPECT_TRUE(app.findText(text(kNoBattlesText)));
    EXPECT_FALSE(isOpen("PanelGraveOreRobberyInfo"));
    see("no-battles-left");
}

TEST_F(MineJourney, reportsShowTheNewestFirstAndAreThenSeen)
{
    startGrown([](Player& player) {
        // copyValues gives a record of its own, so the failed report can be changed without
        // touching the one it is taken from.
        const Value reports = player.notes["grave_reports"], failed = reports[1].copyValues();
        failed.set("is_success", false);
        // The name holds characters with a meaning in markup, which puts the display of such names
        // to the test.
        failed["defence"].set("name", "<b>&灯</b>");
        // The report is pushed last but is the newest by its time, so it can come first only if
        // the list is sorted.
        failed.set("send_t", Value::date(kNow - 30'000));
        reports.push(failed);
    });
    tapName("menu");
    app.run(0.3);
    EXPECT_TRUE(hasDot(app, "menu_25"));
    open("PanelGraveOre");
    EXPECT_TRUE(app.findName("report_tag")->visible());
    tap(kReportsText);
    app.run(1.5);
    see("reports");
    EXPECT_FALSE(app.findName("report_tag")->visible());
    const auto rows = app.findAll<ItemBattleInfo>();
    EXPECT_GT(rows.size(), 1U);
    // Both sides are compared as truths: the newest report must be in row 0, and no other row may
    // hold it.
    for (const auto& row : rows)
        EXPECT_EQ(row->data()["index"] == kNow - 30'000, row->index() == 0);
    // The time of the newest report is kept on the device once the list has been shown, which
    // matches the tag having gone.
    EXPECT_EQ(LocalStore::getObject("graveore")["timer"], kNow - 30'000);
}
