/*
 * Plays the arena from the list of rivals through line-up and fight to records and ranking, then
 * its cool-down, purchases and refusals, and the panel that shows somebody's team. The fixture
 * opens the arena and waits for the rivals, closes whichever panel is on top, counts pictures
 * inside a node and can rewrite the server's replies. Client and server each hold the player's
 * data, so a test that changes a value by hand often has to change it on both sides. An announced
 * event or a new visit then makes the panel show it.
 */
#include "tests/journeys/Journey.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/ViewManager.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/ItemIcon.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/pvp/ItemPVPFight.h"
#include "game/view/panel/pvp/ItemPVPRank.h"
#include "game/view/panel/pvp/ItemPVPRecord.h"
#include "platform/ui/List.h"
#include "platform/value/Json.h"
#include "tests/journeys/Glances.h"

namespace {

constexpr int kChallengeTab = 20564, kRankingTab = 20566, kRecordsTab = 20568;
constexpr int kRefresh = 20570, kBuy = 20701, kCancel = 20060, kDefence = 20698;
constexpr int kTime = 30210, kCount = 30120, kFront = 21701, kBench = 21702, kPower = 30007;

class ArenaJourney : public Journey {
protected:
    // The panel opens before the rivals have arrived, so this waits for a challenge button and not
    // just for the panel. The extra second lets the screen settle.
    void enter()
    {
        open("PanelPVP");
        ASSERT_TRUE(app.runUntil([this] { return app.findName("challenge") != nullptr; }));
        app.run(1);
    }
    // A panel must be open, since the close button is taken straight from the one opened last.
    void closeTop()
    {
        tap(*ViewManager::instance().checkExisit(ViewManager::instance().getLastPanel())->_close);
    }
    // Walks the whole tree and counts a node only if it shows the texture and lies inside the
    // given one, which must be a container in the tree. Each match adds true, that is 1.
    int countPictures(const Node& within, std::string_view texture) const
    {
        int count = 0;
        app.walk([&](Node& node) {
            count += node.shownTexture() == texture && within.asContainer()->contains(node);
        });
        return count;
    }
    // Replaces a field of a method's replies.
    void answer(const String& method, const String& key, const String& json)
    {
        // Captures copies, because replies are changed long after this method has returned.
        // Replies to other methods pass through untouched.
        server.changeReplies([=](const String& asked, const Value& data) {
            if (asked == method)
                data.set(key, readJson(json).value());
            return data;
        });
    }
};

}

TEST_F(ArenaJourney, aWinMovesThePlayerUpAndLeavesARecord)
{
    startGrown();
    // The button may be out of reach at first; then the menu is tapped and the button tried again.
    if (!app.tapName("menu_20")) {
        tap(*ViewManager::instance().getMenu());
        tapName("menu_20");
    }
    ASSERT_TRUE(waitFor(kRefresh));
    app.run(1);
    see("rivals");
    EXPECT_EQ(app.findAll<ItemPVPFight>().size(), 3U);
    tapName("rival");
    see("line-up");
    closeTop();

    // The challenge tapped next is for the third rival. The place is read now, as the win changes
    // the player's rank to it.
    const int goal = model<ModelPVE>().pvpList[2]["rank"].toInt();
    tapName("challenge");
    ASSERT_TRUE(isOpen("PanelEmbattle"));
    see("attack");
    tap(kConfirm);
    if (!ViewManager::instance().alerts().empty())
        tap(kConfirm); // Seats are free.
    fightToEnd(Outcome::Victory);
    ASSERT_TRUE(app.runUntil([this] { return isOpen("PanelFightEnd"); }));
    app.run(4);
    see("result");
    app.tap({ 320, usualHeight() / 2 });
    tapName("return");
    ASSERT_TRUE(waitFor(msg(kCount, { 5, 6 })));
    EXPECT_EQ(userModel().current_rank, goal);
    app.run(1);
    see("cool-down");

    tap(kRecordsTab);
    app.run(1);
    see("records");
    const auto records = app.findAll<ItemPVPRecord>();
    ASSERT_EQ(records.size(), 2U);
    // The record tells how many places were climbed from 38: a goal of 35 would give 3.
    EXPECT_EQ(records[0]->data()["rank"], 38 - goal);
    tap(kRankingTab);
    app.run(1);
    see("ranking");
    tap(*app.findAll<ItemPVPRank>().at(0)->childAt(2));
    EXPECT_TRUE(isOpen("PanelTeamInfo"));
    see("the-best-line-up");
    closeTop();
    // The drag starts on the list and moves up by 200, so it must scroll and not count as a tap on
    // a row.
    app.drag({ 320, 700 }, { 320, 500 });
    EXPECT_GT(app.findAll<List>().back()->scrollY(), 0);
    EXPECT_FALSE(isOpen("PanelTeamInfo")) << "Who scrolls opens nobody.";
    closeTop();
    EXPECT_TRUE(isInCity());
}

TEST_F(ArenaJourney, theCoolDownRunsOutOrIsPaidForAndChallengesAreBought)
{
    startGrown([](Player& player) { player.attrs().set("pvp_count", 6); });
    // Leaves the given number of seconds of a cool-down of 600. For 90 the start is put 510
    // seconds into the past, and the panel shows 01:30. Both sides get the same start, or the
    // server would judge a challenge by another time than the client.
    const auto coolDown = [this](double seconds) {
        const Value since = Value::date(gameModel().serverTime + (seconds - 600) * 1000);
        userModel().attrs.set("pvp_cd_time", since);
        server.withPlayer([&](Player& player) { player.attrs().set("pvp_cd_time", since); });
    };
    enter();
    coolDown(90);
    announce(MainEvent::PVP_UPDATE_LIST);
    EXPECT_TRUE(showsText(app, msg(kTime, { "01:30" })));
    EXPECT_TRUE(showsText(app, text(kRefresh)));
    // Two seconds are left and three pass, so the cool-down ends without an event. The panel
    // changes to the offer to buy by itself and doesn't fetch the rivals again.
    coolDown(2);
    app.run(3);
    EXPECT_TRUE(showsText(app, text(kBuy)));
    EXPECT_FALSE(showsText(app, msg(kTime, { "00:00" })));
    EXPECT_EQ(server.received("user.get_pk_list").size(), 1U);

    tapName("challenge");
    EXPECT_FALSE(isOpen("PanelEmbattle")) << "The day's challenges are used up.";
    tap(kCancel);

    const int coins = userModel().coin;
    tap(kBuy);
    see("buying");
    tap(kConfirm);
    EXPECT_TRUE(waitFor(msg(kCount, { 1, 6 })));
    EXPECT_EQ(userModel().coin, coins - 50);

    coolDown(500);
    announce(MainEvent::PVP_UPDATE_LIST);
    app.run(1);
    // This tap only leads to paying off the cool-down. With the 50 for the extra challenge, 20
    // more make 70, and the line-up opens at the second tap.
    tapName("challenge");
    tap(kConfirm);
    EXPECT_EQ(userModel().coin, coins - 70);
    tapName("challenge");
    ASSERT_TRUE(isOpen("PanelEmbattle"));

    // Somebody else takes the rival's place, so another is to be chosen.
    const String place = model<ModelPVE>().pvpList[2]["rank"].toText();
    // Only the server learns of the change, so the client attacks with an outdated place and is
    // turned down. After the line-up is closed, the next attempt gets through to the fight.
    server.withPlayer([&](Player& player) { player.notes.set("ladder " + place, 90); });
    const auto attack = [this] {
        tap(kConfirm);
        if (!ViewManager::instance().alerts().empty())
            tap(kConfirm); // Seats are free.
    };
    attack();
    EXPECT_EQ(lastToast(), text(20629));
    tap(*ViewManager::instance().checkExisit("PanelEmbattle")->_close);
    tapName("challenge");
    attack();
    EXPECT_TRUE(waitForFight());
}

TEST_F(ArenaJourney, theFirstVisitDefendsWithTheCampaignTeamAndShowsThreeRivals)
{
    // A rank of 0 makes this the player's first visit.
    startGrown([](Player& player) { player.record().set("current_rank", 0); });
    userModel().setEmbattleId(readJson(R"([["A900", "A001", "A002"], ["A007"]])").value(), ModelPVE::NORMAL);
    // The bare 7 isn't a rival and has to be left out: of the six entries five remain. The first
    // visit shows three of them, the refresh all five.
    answer("user.get_pk_list", "pk_ranks",
        R"([{"rank": 1}, {"rank": 2}, 7, {"rank": 3}, {"rank": 4}, {"rank": 5}])");
    enter();
    EXPECT_EQ(model<ModelPVE>().pvpList.size(), 3);
    EXPECT_EQ(model<ModelPVE>().signType, 1);
    // The first row of the campaign team is taken over, while the second stays empty without A007.
    EXPECT_EQ(writeJson(userModel().getEmbattleId()), R"([["A900","A001","A002"],[]])");
    tap(kRefresh);
    EXPECT_EQ(model<ModelPVE>().pvpList.size(), 5);

    tap(kDefence);
    see("defence");
    tap(kConfirm);
    EXPECT_EQ(server.received("user.pvp_change_team").size(), 1U);
    EXPECT_TRUE(waitFor(kRefresh));

    const ModelUser::LineUp defence { ModelPVE::PVP, 1 };
    const String team = writeJson(userModel().readLineUp(defence));
    // Emptied in the client only, so the team found after the next visit has come from the server.
    userModel().storeLineUp(defence, Value::list()); // As on another computer.
    closePanel("PanelPVP");
    enter();
    EXPECT_EQ(writeJson(userModel().readLineUp(defence)), team);

    server.refuse("user.get_rank_list", { 10000, "榜单还没写好" });
    tap(kRankingTab);
    EXPECT_TRUE(app.findAll<ItemPVPFight>().empty());
    tap(kConfirm);
    tap(kChallengeTab);
    EXPECT_TRUE(waitFor(kRefresh));
}

TEST_F(ArenaJourney, recordsTellTheResultFromThePlayersSide)
{
    startGrown();
    // A sign of 1 is a win for the challenger and thus a loss for the player who was attacked;
    // with 2 it is the other way round, and 0 is a win for the attacked player as well. Ages are
    // cut to whole units, 7300 seconds to 2 and 26 hours to 1 day, but never fall below one
    // minute, even for a time 50 seconds ahead.
    const struct {
        bool hasChallenged;
        int sign;
        double ageSeconds;
        bool hasWon;
        const char* age;
    } cases[] { { true, 1, 30, true, "1分" }, { true, 2, 7300, false, "2" },
        { false, 0, 26 * 3600, true, "1天" }, { false, 1, -50, false, "1分" },
        { false, 2, 61, true, "1分" } };
    for (const auto& each : cases) {
        const Value entry = Value::record({ { "sign", each.sign },
            { "time", Value::date(gameModel().serverTime - each.ageSeconds * 1000) } });
        entry.set(userModel().uid,
            Value::record({ { "is_p", each.hasChallenged ? 0 : 1 }, { "portrait", "A900" } }));
        entry.set("other", Value::record({ { "is_p", each.hasChallenged ? 1 : 0 }, { "portrait", "A001" } }));
        const auto row = make<ItemPVPRecord>();
        // The row has to be on the stage, since countPictures finds its nodes by walking the app's
        // tree.
        Stage::current()->addChild(row);
        row->setData(entry);
        EXPECT_EQ(countPictures(*row, "ui_bg_sign_0000"), each.hasWon) << each.sign;
        EXPECT_THAT(
            row->childrenView().back()->asContainer()->childAt(0)->asContainer()->childAt(0)->shownText(),
            testing::StartsWith(each.age));
        row->removeFromParent(Disposal::Dispose);
    }
}

TEST_F(ArenaJourney, lineUpsFaceEachOtherAndTheTowerShowsWounds)
{
    startGrown();
    // A001 stands here twice and the id "nobody" is unknown, so the five entries give only four
    // icons.
    const Value team = readJson(R"([[{"id": "A001", "lv": 9, "star": 2}, {"id": "A001", "lv": 9, "star": 2},
        {"id": "A003", "lv": 9, "star": 3}], [{"id": "A002", "lv": 8, "star": 1}, {"id": "nobody"}]])")
                           .value();
    // Opens the team panel and tells whether the bench's heading stands to the left of the
    // front's. That is so for the player's own uid and the other way round for an empty one. The
    // name must appear with its "<b>", not be read as markup.
    const auto benchIsLeft = [&](const Value& uid, const Value& power) {
        announce(MainEvent::SHOW_TEAMINFO,
            Value::record({ { "type", "team_type_pvp" }, { "name", "<b>阿枣" }, { "team", team },
                { "uid", uid }, { "power", power } }));
        app.run(0.5);
        EXPECT_TRUE(showsText(app, msg(kPower, { power.toInt() })));
        EXPECT_TRUE(showsText(app, "<b>阿枣"));
        const bool isLeft
            = app.findText(text(kBench))->toGlobal({}).x < app.findText(text(kFront))->toGlobal({}).x;
        closeTop();
        return isLeft;
    };
    EXPECT_TRUE(benchIsLeft(userModel().uid, 1200));
    EXPECT_FALSE(benchIsLeft({}, {}));

    // One entry of 0 for A001 marks one icon as killed; the second A001 of the team stays
    // unmarked.
    const Value battle = readJson(R"({"extra": [{"id": "A001", "hpp": 0, "mpp": 0},
        {"id": "A003", "hpp": 400, "mpp": 700}], "power": 5})")
                             .value();
    battle.set("team", team);
    open("PanelTeamInfo",
        Value::record({ { "type", "team_type_hell" }, { "name", "守塔人" }, { "data", battle } }));
    see("tower");
    const auto icons = app.findAll<ItemIcon>();
    ASSERT_EQ(icons.size(), 4U);
    EXPECT_EQ(countPictures(*icons[0], "ui_bg_killed"), 1);
    EXPECT_EQ(countPictures(*icons[1], "ui_bg_killed"), 0);
}
