/*
 * Plays through the activity hub as a player would: open it from the menu, choose a tab, claim,
 * confirm the reward and read what the screen then shows. The tests begin with startGrown, which
 * can set up the player beforehand, and later steps build on the state the earlier ones left. Some
 * steps change the client's models or the configuration directly, then announce an event or open a
 * panel so that the screen takes the change up. Requests counted at the server show which taps
 * were answered without asking it.
 */
#include "tests/journeys/Journey.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/ViewManager.h"
#include "game/view/control/C_Bar.h"
#include "game/view/control/C_Button.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/activity/ModelActivity.h"
#include "tests/journeys/Glances.h"

namespace {

constexpr int kCancel = 20060;

class ActivityJourney : public Journey {
protected:
    void openHub()
    {
        tapName("menu_33");
        app.run(1.5);
    }
    // Brings a tab into reach before tapping it. Each drag pulls the strip 120 to the left, until
    // the tab's origin lies at an x below 520 or eight drags are done. A tab that isn't found
    // counts as out of view, so the tap is still tried at the end.
    void choose(const String& kind)
    {
        const auto isInView = [&] {
            const Node* const tab = app.findName("tab_" + kind);
            return tab && tab->toGlobal({}).x < 520;
        };
        for (int drags = 0; drags < 8 && !isInView(); ++drags) {
            const double y = app.system.windowSize.y / 2 - 220;
            app.drag({ 500, y }, { 380, y }, 30);
            app.run(1.5);
        }
        tapName("tab_" + kind);
    }
    // Takes one reward and closes its panel, so that the next claim starts from the page again. A
    // failed ASSERT_TRUE leaves only this method; the calling test goes on.
    void claim(const char* control = "claim")
    {
        tapName(control);
        ASSERT_TRUE(isOpen("PanelReward"));
        tap(kConfirm);
    }
    void close(const char* panel)
    {
        closePanel(panel);
        app.run(0.6);
    }
    // The dot node must exist even while it is hidden, since its visibility is read from it.
    // Inside the tests this method hides the free function of the same name, which is therefore
    // called as ::hasDot.
    bool hasDot(const String& kind) const { return app.findName("dot_" + kind)->visible(); }
};

}

TEST_F(ActivityJourney, claimsOnEveryPage)
{
    startGrown();
    server.withPlayer([](Player& player) { player.attrs()["amass_cost"].set("n", 1700); }); // Spent since.
    openHub();
    see("login");
    EXPECT_TRUE(hasDot("amass_login"));
    claim();
    EXPECT_TRUE(userModel().avatars.has("A016"));
    EXPECT_FALSE(hasDot("amass_login"));
    tapName("claim");
    EXPECT_EQ(lastToast(), msg(35143, { 5 }));
    tapName("tiers");
    app.run(1);
    see("days");
    close("PanelAmassLogin");

    choose("spend_gift");
    see("gift");
    EXPECT_TRUE(app.findText(msg(35135, { 2 })));
    claim();
    claim();
    EXPECT_TRUE(app.findText(msg(35135, { 0 })));
    EXPECT_THAT(textsOn(app, "PanelActivity"), testing::Contains("300")) << "The next goal.";
    EXPECT_FALSE(hasDot("spend_gift"));
    // Nothing is left to claim, so the tap brings a question instead, and after cancelling it the
    // server still has two requests.
    tapName("claim");
    tap(kCancel);
    EXPECT_EQ(server.received("user.spend_gift").size(), 2u);
    // Changed in the client only; the open page takes it up with the event. The 98 appears in the
    // text as 980, and one more gift can be claimed.
    userModel().attrs["spend_gift"].set("n", 98);
    announce(MainEvent::PAY_UPDATE);
    EXPECT_TRUE(app.findText(msg(35117, { 980 })));
    EXPECT_TRUE(app.findText(msg(35135, { 1 })));
    EXPECT_TRUE(hasDot("spend_gift"));

    choose("amass_buy");
    claim();
    tapName("tiers");
    app.run(1);
    see("tiers");
    close("PanelAmassLogin");
    choose("amass_cost");
    EXPECT_TRUE(app.findText(msg(35137, { 1700 })));
    claim();
    claim();
    see("spending");
    tapName("claim");
    EXPECT_EQ(lastToast(), text(21539));
    EXPECT_EQ(userModel().attrs["amass_cost"]["r"].toText(), "100,500");

    EXPECT_FALSE(model<ModelActivity>().checkIsTag("battle_item"));
    choose("battle_item");
    see("bonus");
    EXPECT_FALSE(hasDot("battle_item"));
    close("PanelActivity");
    EXPECT_FALSE(ViewManager::instance().checkScene());
}

TEST_F(ActivityJourney, opensBoxesAndReadsTheRanking)
{
    startGrown();
    openHub();
    choose("consume_cost");
    EXPECT_NEAR(app.findAll<C_Bar>().back()->shownPercent(), 0.5, 0.01);
    claim("box_500");
    see("bar");
    claim("box_1500");
    // This box can't be claimed yet: the tap shows a preview, and no third request goes out.
    tapName("box_3000");
    see("preview");
    EXPECT_EQ(server.received("user.rank_reward").size(), 2u);
    close("PanelShowGifts");
    tapName("ranking");
    app.run(1);
    see("rewards");
    tap(21630);
    app.run(1);
    see("ranking");
    EXPECT_TRUE(app.findText("钱庄少东家"));
    close("PanelRank");
    // Set before the panel opens, since it decides which ranking is shown.
    gameModel().current_rank = "combat_main";
    open("PanelRank");
    app.run(0.5);
    see("campaign");
    EXPECT_TRUE(app.findText("第四章   " + gameModel().cfg_Combat["C1025"]["name"].toText()));
}

TEST_F(ActivityJourney, rollsAndIsPaidWhenThePieceHasArrived)
{
    startGrown([](Player& player) { player.attrs()["chess"].set("i", 21); }); // Before a cell of gold.
    openHub();
    choose("chess");
    see("page");
    tapName("board");
    // Read before the roll. The gold is still the same 1.9 seconds later, while the button takes
    // no tap, and has grown by 10,000 once the reward is shown.
    const int gold = userModel().gold;
    tapName("roll");
    app.run(1);
    see("dice");
    app.run(0.9);
    EXPECT_EQ(userModel().gold, gold);
    EXPECT_FALSE(app.tapName("roll"));
    ASSERT_TRUE(app.runUntil([&] { return isOpen("PanelReward"); }));
    EXPECT_TRUE(isOpen("PanelChess"));
    EXPECT_EQ(userModel().gold, gold + 10'000);
    tap(kConfirm);
    see("board");
    tapName("roll");
    EXPECT_EQ(lastToast(), text(21518));
    EXPECT_EQ(server.received("user.chess").size(), 1u);
    tap(21617);
    see("obtained");
    close("PanelShowGifts");
    close("PanelChess");
    EXPECT_FALSE(hasDot("chess"));
}

TEST_F(ActivityJourney, keepsTheLastCellOfABoardThatClosesEarly)
{
    startGrown([](Player& player) { player.attrs()["chess"].set("i", 46); });
    const int lanterns = userModel().getItemCountById("I4201");
    open("PanelChess");
    tapName("roll");
    // Closed while the roll is still being played out: the reward has to come up all the same, and
    // its three lanterns are counted.
    close("PanelChess");
    tap(kConfirm);
    EXPECT_EQ(userModel().getItemCountById("I4201"), lanterns + 3);
    userModel().attrs["chess"].erase("t");
    open("PanelChess");
    tapName("roll");
    EXPECT_EQ(lastToast(), text(21513));
}

TEST_F(ActivityJourney, tellsWhenShortActivitiesBeginAndEnd)
{
    startGrown();
    const Value table = gameModel().cfg_PloySystemSimple;
    // Days are counted from kNow, negative ones lying in the past, and the 8 hours are added in
    // milliseconds.
    const auto date
        = [](double days) { return Value::date(kNow + days * ModelActivity::kDayMs + 8 * 3'600'000); };
    const auto run = [&](const char* kind, double start, double end) {
        table[kind].set("start_time", date(start));
        table[kind].set("end_time", date(end));
    };
    table["amass_login"].set("day", 7);
    // A ten-millionth of a day is less than 9 milliseconds, so this activity is over at once and
    // gets no tab.
    table["chess"].set("day", 0.0000001);
    // consume_cost is past both its end and its close_time, so its tab is gone and no ranking is
    // asked for. spend_gift has ended too, but its tab can still be chosen below. amass_cost
    // begins in four days and has no tab yet.
    run("consume_cost", -9, -2);
    table["consume_cost"].set("close_time", date(-1));
    run("spend_gift", -5, -1);
    run("amass_buy", 2, 9);
    run("amass_cost", 4, 9);
    openHub();
    see("times");
    EXPECT_TRUE(server.received("user.rank_info").empty());
    EXPECT_TRUE(app.findText(msg(35115, { "8日0时" })));
    EXPECT_TRUE(app.findText("2026年1月1日 - 2026年1月8日"));
    EXPECT_TRUE(app.findText(text(21520)));
    EXPECT_TRUE(app.findText(text(21616)));
    for (const char* tab : { "tab_chess", "tab_consume_cost", "tab_amass_cost" })
        EXPECT_FALSE(app.findName(tab)) << tab;

    choose("spend_gift"); // Its record is of another period now.
    tapName("claim");
    EXPECT_EQ(ViewManager::instance().alerts().at(0).content, text(21543));
}

TEST_F(ActivityJourney, doesWithoutItsRanking)
{
    startGrown();
    server.refuse("user.rank_info", { 21541 });
    openHub();
    tap(kConfirm);
    see("unranked");
    EXPECT_TRUE(app.findName("claim"));
    announce(MainEvent::PAY_UPDATE);
    close("PanelActivity");

    gameModel().cfg_PloySystemSimple.erase("consume_cost");
    openHub();
    EXPECT_TRUE(app.findName("claim"));
    EXPECT_EQ(server.received("user.rank_info").size(), 2u);

    // With a single activity left, the dot at the menu depends on this one claim. The runs of 1.1
    // seconds give the menu time to catch up.
    gameModel().cfg_PloySystemSimple.set("show_action", Value::list({ "amass_login" }));
    app.run(1.1);
    EXPECT_TRUE(::hasDot(app, "menu_33"));
    claim();
    app.run(1.1);
    EXPECT_FALSE(::hasDot(app, "menu_33")) << "The last one is claimed.";
}
