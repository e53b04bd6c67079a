/*
 * Checks the comments that run across the screen: writing and sending them, the button and bar
 * that go with them, which channel each screen fetches, and how lines are spread over lanes.
 * BarrageLayer decides from the open screen whether to fetch and whether its button shows;
 * BarrageManager holds the fetched comments and notices and puts one out at each checkBarrage or
 * checkNotice. The tests read private lists of both and often call those checks by hand, so that
 * the result doesn't hang on timers. The manager is one shared instance, so tests give it new
 * lines with start or ready before counting.
 */
#include "tests/journeys/Journey.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/EffectManager.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/layer/barrage/BarrageLayer.h"
#include "game/view/layer/barrage/BarrageManager.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "platform/native/TextInput.h"
#include "platform/value/Json.h"
#include "tests/journeys/Glances.h"

namespace {

constexpr int kTooSoon = 21661, kBlank = 21662;
// Used to count what the client sent as well as to replace or hold back replies.
constexpr const char *kFetch = "user.barrage_get_msg", *kSave = "user.barrage_set_msg";

class CommentJourney : public Journey {
protected:
    BarrageLayer& layer() const { return *app.findAll<BarrageLayer>().at(0); }
    Node& button() const { return *layer()._barrageBtn; }
    static Point middleOf(const Node& node)
    {
        // Cut to the stage because the button can hang over its edge. A box from -42 to 28 is cut
        // to 0 to 28 and touched at 14; its true middle, -7, would be outside.
        const Rect box = node.bounds(Stage::current()).intersection({ 0, 0, 640, 2000 });
        return { box.x + box.width / 2, box.y + box.height / 2 };
    }
    void drag(const Node& node, Point way)
    {
        const Point from = middleOf(node);
        app.drag(from, { from.x + way.x, from.y + way.y }, 1);
        // Lets the button or knob come to rest before its place is read.
        app.run(0.7);
    }
    void tapButton()
    {
        app.tap(middleOf(button()));
        app.run(0.7);
    }
    void beginBattle(int stage) // Of the second chapter.
    {
        // Started as a grown player whose progress is set to this stage, so that the taps below
        // can reach it.
        startGrown([=](Player& player) { player.attrs().set("combat", Value::list({ "B02", stage })); });
        tapName("building_1");
        tapName("B02");
        tapName("start");
        ASSERT_TRUE(waitForFight());
    }

    BarrageManager& engine = BarrageManager::instance();
};

}

TEST_F(CommentJourney, aCommentIsWrittenAtTheLoginScreen)
{
    startToLogin();
    EXPECT_TRUE(waitFor("今晚的灯比昨晚亮"));
    app.run(2);
    see("stream");
    // At rest, 0.6 of its width of 70 is hidden beyond the left edge.
    EXPECT_DOUBLE_EQ(button().x(), -0.6 * 70);
    tapButton();
    // Sent with nothing written, so the bar answers with a message instead of a comment.
    tapName("send_comment");
    EXPECT_TRUE(showsText(app, text(kBlank)));
    tapName("color");
    see("bar");
    tapName("color_2");
    write(0, "我来啦傻瓜");
    tapName("send_comment");
    EXPECT_TRUE(TextInput::shown().empty());
    // The last two characters are masked before sending: both the line on the screen and the text
    // the server gets carry the asterisks.
    EXPECT_TRUE(waitFor("我来啦**"));
    const Value saved = server.received("sys.barrage_login_msg_save").at(0)["params"];
    EXPECT_EQ(saved["s"], "我来啦**");
    EXPECT_EQ(saved["c_index"], 2);

    app.run(2);
    see("own-comment");
    tapButton();
    write(0, "又来啦");
    // Too soon after the first comment, so it is refused although the text is fine.
    tapName("send_comment");
    EXPECT_TRUE(showsText(app, text(kTooSoon)));
    tapButton();
    app.tap({ 320, 100 });
    EXPECT_FALSE(layer().isOpen());
}

TEST_F(CommentJourney, buttonAndSwitchAreDraggedAndRemembered)
{
    startGrown();
    tapButton();
    EXPECT_TRUE(showsText(app, "此处不可发送弹幕"));
    open("PanelOpenAward");
    // A shift of 3 each way is already a drag: the bar stays shut and the button returns to its
    // edge.
    drag(button(), { 3, 3 });
    EXPECT_FALSE(layer().isOpen());
    EXPECT_EQ(button().x(), -5);
    // Released past the middle, it goes to the right edge, and the height stops at 140. The places
    // mirror each other: -5 on the left, and 640 - 70 + 5 = 575 on the right.
    drag(button(), { 400, -1000 });
    EXPECT_EQ(button().x(), 575);
    EXPECT_EQ(button().y(), 140);
    const Point hold = middleOf(button());
    app.touch(0, TouchPhase::Began, hold);
    // The finger goes 200 away and comes back, so where it ends decides, not how far it went: the
    // touch counts as a tap.
    for (const double way : { 100, 200, 0 }) {
        app.step();
        app.touch(0, TouchPhase::Moved, { hold.x - way, hold.y });
    }
    app.step();
    app.touch(0, TouchPhase::Ended, hold);
    app.run(0.7);
    EXPECT_TRUE(layer().isOpen()) << "It is back where it was.";
    tapButton();
    // Just below the edge of a drag: (-3, 2) still opens the bar, where (3, 3) did not.
    drag(button(), { -3, 2 });
    ASSERT_TRUE(layer().isOpen());
    see("bar-at-the-right");

    // The knob's own edge: moved by 25 it springs back and the switch stays on, by 26 it goes off.
    drag(*app.findName("knob"), { 25, 0 });
    EXPECT_TRUE(layer().iconIsOpen());
    drag(*app.findName("knob"), { 26, 0 });
    EXPECT_FALSE(layer().iconIsOpen());
    see("switched-off");
    write(0, "关着也能说");
    tapName("send_comment");
    EXPECT_EQ(server.received(kSave).at(0)["params"]["channel"], "wager");
    EXPECT_TRUE(waitFor("关着也能说"));
    tapButton();
    // Leaves the switch off and clears the comments still running. That state and the height of
    // 140 must both be there after the restart.
    tapName("knob");
    EXPECT_EQ(layer()._barrageContainer->childCount(), 0);

    restart();
    loadPage();
    tap(kConfirm);
    ASSERT_TRUE(app.runUntil([this] { return isAtLogin(); }));
    tap(kEnterText);
    ASSERT_TRUE(app.runUntil([this] { return isInCity(); }));
    EXPECT_FALSE(layer().iconIsOpen());
    EXPECT_EQ(button().y(), 140);
}

TEST_F(CommentJourney, channelsFollowTheScreensEvenWhenRepliesAreLate)
{
    startGrown();
    // Mixes good entries with broken ones. Of the five user entries the text and the two with "s"
    // count, {} and null are dropped. Of the three notices 5 is dropped, and the second puts "<b>"
    // in place of <0>.
    server.changeReplies([](const String& method, const Value& data) {
        return method != kFetch ? data
                                : readJson(R"({"sys_msg": [["<b>告示</b>"], ["<0>!", ["<b>"]], 5],
            "user_msg": ["<b>一", {"s": "二", "c_index": 2}, {"s": "三", "c_index": 99}, {}, null]})")
                                      .value();
    });
    // Without waiting times, each check called below puts out its next line at once.
    gameModel().cfg_barrage.set("barrage_time", 0);
    gameModel().cfg_barrage.set("barrage_notice_time", 0);
    // Holds the fetch back while the screens change, so an answer for the first arrives when the
    // second is open. Three comments in the list, not six, show that one reply was taken.
    server.http().expect({ .fault = Fault::HoldBack, .at = kFetch });
    open("PanelOpenAward");
    ViewManager::instance().closeAllPanel(true);
    open("PanelBingo");
    server.http().releaseAnswers();
    ASSERT_TRUE(app.runUntil([this] { return !engine._barrageList.empty(); }));
    EXPECT_EQ(server.received(kFetch).back()["params"]["channel"], "universe");
    ASSERT_EQ(engine._barrageList.size(), 3U);
    EXPECT_EQ(engine._barrageList[1].color, gameModel().cfg_barrage["barrage_user_color"][2].toNumber());
    // Colour index 99 is not in the list, so the colour falls back to 0.
    EXPECT_EQ(engine._barrageList[2].color, 0U);
    engine.checkBarrage();
    engine.checkNotice();
    engine.checkNotice();
    // The user's "<b>" stays visible as text, the notice's own markup is applied, and what was
    // filled into a notice is plain text again.
    EXPECT_TRUE(app.findText("<b>一") && app.findText("告示") && app.findText("<b>!"));

    ModelPVE& pve = model<ModelPVE>();
    // Mode and stage decide together: C1001 has comments in a normal battle but not in PVP, and
    // C0001 has none even in a normal one.
    const std::tuple<int, const char*, const char*> battles[] { { ModelPVE::NORMAL, "C1001", "fight" },
        { ModelPVE::NORMAL, "C0001", "" }, { ModelPVE::GRAVE, "C2001", "fight" },
        { ModelPVE::PVP, "C1001", "" } };
    for (const auto& [mode, stage, type] : battles) {
        pve.type = mode;
        pve.combatId = stage;
        announce(MainEvent::UPDATE_VIEW_OPENCLOSE, "Fight");
        EXPECT_EQ(layer()._type, type) << stage;
        EXPECT_FALSE(button().visible());
    }
}

TEST_F(CommentJourney, commentsRunOverABigStagesBattleAndItsResult)
{
    beginBattle(2);
    ASSERT_TRUE(app.runUntil([this] { return layer()._barrageContainer->childCount() >= 2; }));
    app.run(2.5);
    see("battle");
    EXPECT_FALSE(button().visible());
    // Each stage has its own channel, made from its id.
    EXPECT_EQ(server.received(kFetch).back()["params"]["channel"], "pve_" + model<ModelPVE>().combatId);
    tapName("pause");
    tapName("settings");
    // Opening and closing the settings over a paused battle must not move the comments to another
    // screen's channel or bring the button out.
    closePanel("PanelSysSetting");
    app.run(1);
    EXPECT_EQ(layer()._type, "fight");
    EXPECT_FALSE(button().visible());
    tapName("continue");

    fightToEnd(Outcome::Victory);
    app.run(8);
    closePanel("PanelRoleLvUp");
    app.run(1);
    see("result");
    // The result screen has its own type, and with it the button returns.
    EXPECT_EQ(layer()._type, "pve");
    EXPECT_TRUE(button().visible());
}

TEST_F(CommentJourney, theButtonStaysAwayFromASmallStagesBattle)
{
    beginBattle(3);
    tapName("pause");
    tapName("settings");
    app.run(1);
    see("paused");
    // Nothing was asked of the server at all for this stage, and the settings screen doesn't bring
    // the button in either.
    EXPECT_TRUE(server.received(kFetch).empty());
    EXPECT_FALSE(button().visible());
}

TEST_F(CommentJourney, lanesTakeTurnsUntilTheBudgetIsSpent)
{
    startGrown();
    const Value settings = gameModel().cfg_barrage;
    // Takes the variation out of the height, so that equal heights mean the same lane.
    settings.set("barrage_line_floatHeight", 0);
    settings.set("barrage_time", 1);
    Container& stage = *layer()._barrageContainer;
    engine.start(BarrageManager::Lines(200, { "一" }), {}, {}, 5);
    std::vector<double> heights;
    for (size_t count = 0; count < 200; ++count) {
        engine.checkBarrage();
        heights.push_back(stage.childAt(0)->y());
        // Emptied each time, so that childAt(0) is the line just put out.
        stage.removeChildren(Disposal::Dispose);
        ASSERT_TRUE(
            count < 2 || (heights[count] != heights[count - 1] && heights[count] != heights[count - 2]));
    }
    EXPECT_EQ(std::set(heights.begin(), heights.end()).size(), 5U);

    // Nine lines but a last argument of 3: three run, and the rest are dropped instead of being
    // left in the list.
    engine.start(BarrageManager::Lines(9, { "二" }), {}, {}, 5, 200, 3);
    app.run(5);
    EXPECT_EQ(stage.childCount(), 3);
    EXPECT_TRUE(engine._barrageList.empty());
    app.run(10);
    EXPECT_EQ(stage.childCount(), 0);

    model<ModelGuide>().guide = model<ModelGuide>().newGuide("HEROES");
    engine.start(BarrageManager::Lines(9, { "三" }), {}, {}, 5);
    app.run(3);
    EXPECT_GT(stage.childCount(), 0) << "A lesson stops nobody.";
}

TEST_F(CommentJourney, theNextBatchIsFetchedWhenNoneHasWaitedForAWhile)
{
    startGrown();
    gameModel().cfg_barrage.set("barrage_interval_time", 2);
    server.changeReplies(
        [](const String& method, const Value& data) { return method == kFetch ? Value() : data; });
    open("PanelOpenAward");
    ASSERT_TRUE(app.runUntil([this] { return server.received(kFetch).size() == 2; }));
    // Counted from the moment of the second fetch, so the time the start took plays no part: two
    // more fit into 6.5.
    app.run(6.5);
    EXPECT_EQ(server.received(kFetch).size(), 4U);
}

TEST_F(CommentJourney, itsToastsLeaveThoseOfTheGame)
{
    startGrown();
    EffectManager::instance().showText("灯油不够");
    // The second toast replaces the first of its own kind, while the game's toast and its lastText
    // stay as they were.
    for (const char* toast : { "歇一歇", "再歇一歇" })
        engine.showText(toast);
    EXPECT_TRUE(app.findText("灯油不够"));
    EXPECT_FALSE(app.findText("歇一歇"));
    EXPECT_TRUE(app.findText("再歇一歇"));
    EXPECT_EQ(EffectManager::instance().lastText(), "灯油不够");
}

TEST_F(CommentJourney, aTallStageHasOneLaneMore)
{
    startGrown();
    gameModel().cfg_barrage.set("barrage_line_floatHeight", 0);
    open("PanelOpenAward");
    // The edge is between 1060 and 1061: up to the first there are two lanes, from the second on
    // three.
    for (const auto& [height, lanes] : { std::pair(1060, 2U), std::pair(1061, 3U) }) {
        gameModel().stageHeight = height;
        // Stopped first, so that checkShow starts the screen afresh and counts the lanes for the
        // new height.
        engine.stop();
        layer().checkShow();
        ASSERT_TRUE(app.runUntil([this] { return !engine._barrageList.empty(); }));
        // Forty lines are enough for each lane to get its turn. The loop ends because each check
        // takes one off the list.
        engine.ready(BarrageManager::Lines(40, { "一" }), {});
        std::set<double> heights;
        while (!engine._barrageList.empty()) {
            engine.checkBarrage();
            heights.insert(layer()._barrageContainer->childrenView().back()->y());
        }
        EXPECT_EQ(heights.size(), lanes) << height;
    }
}

TEST_F(CommentJourney, luckIsAnnouncedUnderThePlayersPlainName)
{
    startGrown();
    userModel().name = "<b>枣";
    // Puts I2001 and I2002 into the library the player has chosen. I2003 is left out, so it is
    // gained below without being announced, as is the gold.
    gameModel().cfg_universe["avatar_fragment_libs"].set(
        userModel().attrs["universe_libs"]["n"], readJson(R"([[{"I2001": 1}, {"I2002": 1}]])").value());
    Value reply;
    // Lets the player gain the items and wraps the resulting changes as the server's answer would
    // be.
    server.withPlayer([&](Player& player) {
        player.gain(readJson(R"({"gold": 5, "I2001": 2, "I2002": 3, "I2003": 4})").value());
        reply = Value::record({ { "data", Value::record({ { "syn_data", player.syn().copyValues() } }) } });
    });
    engine.ready({}, {});
    // The same gains under another type make no notice. The three expected ones are two from the
    // universe and one from the wager.
    engine.checkNoticeBarrage(BarrageType::TYPE_HELL_PASS, reply);
    engine.checkNoticeBarrage(BarrageType::TYPE_UNIVERSE, reply);
    engine.checkNoticeBarrage(BarrageType::TYPE_WAGER, Value::record({ { "id", "A001" } }));

    // In the order they appear: the wager, though announced last, comes first, and the two finds
    // follow in the order of the library. The name keeps its "<b>" as plain text.
    const String expected[] { "<b>枣在灯下遇见了" + Tools::getName("A001") + "！",
        "<b>枣手气真好，翻到了2个" + Tools::getName("I2001") + "！",
        "<b>枣手气真好，翻到了3个" + Tools::getName("I2002") + "！" };
    ASSERT_EQ(engine._noticeList.size(), std::size(expected));
    for (const String& notice : expected) {
        engine.checkNotice();
        EXPECT_TRUE(app.findText(notice)) << notice;
    }
    announce(MainEvent::EXIT_GAME);
    ASSERT_TRUE(app.runUntil([this] { return isAtLogin(); }));
    EXPECT_FALSE(app.findText(expected[0])) << "The next player need not know.";
}
