/*
 * Tests the channel through which commands call the game server: one call of a method at a time,
 * patience, sending again, return codes, restart and offline play. TestCommand writes down how its
 * calls end, the fixture collects the prompts raised on the native stage, and the server is told
 * to hold back, delay, spoil or refuse answers. Time passes only as the tests step the
 * application, so a lost call is played out by seconds() and answered through press().
 */
#include "tests/game/ServerTest.h"

#include "game/base/NetConnect.h"
#include "game/data/AvatarData.h"
#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "platform/app/Log.h"
#include "platform/file/Assets.h"
#include "platform/native/NativeLayer.h"

namespace {

constexpr int kPatience = 20; // Seconds; the setting of the fixture.
constexpr int kLostText = 20339, kCallFailedText = 10223;

class TestView final : public Component { };

// Writes down how its calls end: "+tag" with a reply, "-tag" without success.
class TestCommand final : public CommandBase {
public:
    using CommandBase::CommandBase;
    void send(const String& method, const String& tag, const Value& params = Value::record())
    {
        server()->sendMessage(method, tag, params);
    }
    void serverMessage(const String& action, const Value& reply) override
    {
        heard += "+" + action;
        last = reply;
        // Runs while the reply is still being delivered, which lets a test send from inside an
        // answer.
        if (onReply)
            onReply();
    }
    void serverFailed(const String& action, const Value&) override { heard += "-" + action; }

    String heard;
    Value last;
    std::function<void()> onReply;
};

class Channel : public ServerTest {
protected:
    Channel()
    {
        LogCapture::begin();
        connectCommand();
        for (const std::string_view name : { NetConnect::RETURN_CODE_FAILD, NetConnect::NET_RECALL,
                 NetConnect::NET_CALL_FAILED, MainEvent::EVENT_CHECK_UPDATE_SERVER_CFG })
            stage.on(name, [this](Event& event) {
                events += event.type + ";";
                // Cancelling says that somebody else shows the prompt, so no message box opens.
                if (takesPrompts)
                    event.cancel();
                prompt = event.data;
            });
        DispatchManager::instance().registerListener(MainEvent::EXIT_GAME, m_exit);
    }
    ~Channel() override
    {
        DispatchManager::instance().unregisterListener(MainEvent::EXIT_GAME, m_exit);
        manager.unregister(*m_view);
        LogCapture::end();
    }

    // Also used after a restart, when the old command belongs to a closed channel; the former view
    // is unregistered first.
    void connectCommand()
    {
        if (m_view)
            manager.unregister(*m_view);
        m_view = make<TestView>();
        command = manager.regsiter<TestCommand, ServerBase>(*m_view);
    }
    void seconds(int count)
    {
        // One frame for each second, not one long frame, so that whatever counts seconds sees each
        // of them pass.
        for (int second = 0; second < count; ++second)
            app.step(1);
    }

    std::vector<Value> sent(const String& method) { return server.received(method); }

    // The message box; none is drawn here, as there is no layer.
    static const std::vector<ViewManager::Alert>& alerts() { return ViewManager::instance().alerts(); }
    static String alertText() { return alerts().empty() ? "" : alerts().front().content; }
    static int buttonCount() { return alerts().empty() ? 0 : alerts().front().buttons.size(); }
    static void press(int button)
    {
        ASSERT_LT(button, buttonCount());
        // Fetched before the box is closed, because closing empties the list it is read from.
        const Value function = alerts().front().buttons[button]["fun"];
        ViewManager::instance().closeAlertAll();
        function.call();
    }

    CommandManager& manager = CommandManager::instance();
    NativeSprite& stage = NativeLayer::instance().root();
    Ref<TestCommand> command;
    String events; // Of the native stage.
    // Holds the data of the latest event and so keeps the prompt alive; a test empties it to let
    // the prompt go.
    Value prompt;
    bool takesPrompts = false;
    int exits = 0;

private:
    Ref<TestView> m_view;
    const BusListener m_exit { [this](const Value&) { ++exits; } };
};

}

TEST_F(Channel, sendsOneCallOfAMethodAtATime)
{
    // The call still counts as running while its reply is handled, so "inside" is dropped just
    // like "second". A dropped call is neither sent nor reported as failed, which is why only
    // "+first" is heard.
    command->onReply = [this] { command->send("user.shop_buy", "inside"); };
    command->send("user.shop_buy", "first", Value::record({ { "type", "shop_normal" }, { "index", 0 } }));
    command->send("user.shop_buy", "second");
    answers();
    EXPECT_EQ(command->heard, "+first");
    EXPECT_EQ(sent("user.shop_buy").size(), 1u);
    EXPECT_EQ(command->last["data"]["syn_data"]["gold"], 4500);
    EXPECT_EQ(game.serverTime, command->last["server_now"].dateMs());
    EXPECT_TRUE(sent("user.shop_buy")[0]["cfg_version"].isNone()) << "There is no configuration yet.";

    command->onReply = nullptr;
    command->send("user.shop_buy", "third", Value::record({ { "type", "shop_normal" }, { "index", 1 } }));
    answers();
    EXPECT_EQ(command->heard, "+first+third");
}

TEST_F(Channel, offersToSendAgainWhatGotNoAnswer)
{
    server.http().expect({ .fault = Fault::HoldBack, .at = "user.shop_buy" });
    const Value params = Value::record({ { "type", "shop_normal" }, { "index", 0 } });
    command->send("user.shop_buy", "buy", params);
    params.set("index", 5); // What is sent again is what was sent.
    seconds(kPatience);
    EXPECT_EQ(events, "");
    seconds(1);
    EXPECT_EQ(events, "event_net_recall;");
    EXPECT_EQ(alertText(), Tools::getLanguageStr(kLostText));
    EXPECT_EQ(command->heard, "");

    press(0);
    answers();
    EXPECT_EQ(command->heard, "+buy");
    const auto requests = sent("user.shop_buy");
    ASSERT_EQ(requests.size(), 2u);
    // The same actionid marks both requests as one purchase, so the gold goes down to 4500 just
    // once.
    EXPECT_EQ(requests[0]["actionid"], requests[1]["actionid"]);
    EXPECT_EQ(requests[1]["params"]["index"], 0);
    EXPECT_EQ(requests[1]["sendTime"], 0);
    server.withPlayer([](Player& player) { EXPECT_EQ(player.count("gold"), 4500); }); // Bought once.

    server.http().releaseAnswers();
    answers();
    EXPECT_EQ(command->heard, "+buy") << "A late answer is ignored.";
}

TEST_F(Channel, theEndOfALostCallDoesNotTouchItsSuccessor)
{
    app.startStage();
    server.http().expect({ .fault = Fault::HoldBack, .at = "user.shop_buy", .times = 2 });
    command->send("user.shop_buy", "buy");
    seconds(kPatience + 1);
    press(0);
    // The second request has waited 12 of its 20 seconds. When the first one ends, it must neither
    // clear the waiting mark of the second nor raise another prompt.
    seconds(12); // By now the line has given the first one up.
    EXPECT_THAT(game.waiting, testing::ElementsAre("user.shop_buy"));
    EXPECT_EQ(events, "event_net_recall;");
}

TEST_F(Channel, aLateAnswerEndsWhatWasSentAgain)
{
    // The first answer comes after 23 seconds. The prompt appears at 21, the call is sent again
    // and that request is held back; by 25 the answer to the first request has come and has to end
    // the call.
    server.http().expect(
        { .fault = Fault::Delay, .at = "user.shop_buy", .delayMs = (kPatience + 3) * 1000.0 });
    server.http().expect({ .fault = Fault::HoldBack, .at = "user.shop_buy" });
    command->send("user.shop_buy", "buy", Value::record({ { "type", "shop_normal" }, { "index", 0 } }));
    seconds(kPatience + 1);
    press(0);
    seconds(4);
    answers();
    EXPECT_EQ(command->heard, "+buy");
    server.http().releaseAnswers();
}

TEST_F(Channel, aLateAnswerIsNotTakenForTheNextOne)
{
    server.http().expect({ .fault = Fault::HoldBack, .at = "user.shop_buy", .times = 2 });
    const auto buy = [this](const char* tag, int index) {
        command->send("user.shop_buy", tag, Value::record({ { "type", "shop_normal" }, { "index", index } }));
    };
    buy("former", 0);
    answers();
    // Ends "former" as failed, although its answer is still held back. That answer later arrives
    // while "present", a call of the same method, is waiting, and must not be taken for its reply.
    manager.channel()->dropCalls(); // As at a logout.
    buy("present", 1);
    answers();
    server.http().releaseAnswers();
    answers();
    EXPECT_EQ(command->heard, "-former+present");
}

TEST_F(Channel, itsClockGoesOnWhileTheComputerSleeps)
{
    const double before = game.serverTime;
    // One frame of an hour, as after a sleep. With the short frames and two more seconds some
    // 3,602.6 seconds have passed, which lies within the tolerance of 3,602,000 milliseconds; on
    // the way the time must never go back.
    app.step(3600);
    double last = game.serverTime;
    for (const double slow : { 0.6, 0.01, 0.01 }) { // The ticks that were missed come one after another.
        app.step(slow);
        EXPECT_GE(game.serverTime, std::exchange(last, game.serverTime));
    }
    seconds(2);
    EXPECT_NEAR(game.serverTime, before + 3'602'000, 1000);
}

TEST_F(Channel, tellsTheCommandWhenAPromptIsGone)
{
    server.http().expect({ .fault = Fault::HoldBack, .times = 2 });
    takesPrompts = true; // As the book reader does.
    command->send("user.shop_buy", "kept");
    seconds(kPatience + 1);
    EXPECT_TRUE(alerts().empty());
    seconds(2);
    EXPECT_EQ(command->heard, "");
    prompt["fun"].call(prompt["args"][0]);
    answers();
    // Lets go of the first prompt, which was answered by sending again. The second request runs
    // out of patience too and fills the field anew; when that prompt is let go unanswered, the
    // call fails within a second.
    prompt = {};
    seconds(kPatience + 1);
    prompt = {};
    seconds(1);
    EXPECT_EQ(command->heard, "-kept");
}

TEST_F(Channel, endsBackgroundCallsWithoutAWord)
{
    server.http().expect({ .fault = Fault::HoldBack, .times = 2 });
    command->send("user.barrage_get_msg", "lost");
    // "mail" starts 5 seconds after "lost". After 16 more, "lost" has reached 21 and ends without
    // a prompt, while "mail" stands at 16; another 5 bring it to 21 and its prompt.
    seconds(5);
    command->send("user.get_msg_info", "mail");
    seconds(kPatience - 4);
    EXPECT_EQ(command->heard, "-lost");
    EXPECT_EQ(events, "");
    seconds(5);
    EXPECT_EQ(events, "event_net_recall;"); // The other one went on being counted.

    ViewManager::instance().closeAlertAll();
    events.clear();
    server.refuse("user.barrage_get_msg", { 100000 });
    command->send("user.barrage_get_msg", "refused");
    answers();
    EXPECT_EQ(events, "event_return_code_faild;");
    EXPECT_TRUE(alerts().empty());
    EXPECT_FALSE(game.isLoginSDK);
}

TEST_F(Channel, explainsEachReturnCode)
{
    AssetManager::recordMissing({}); // One code has no text.
    model<ModelGuide>();
    // The exit button is the index of the one that raises EXIT_GAME. Just 100002 has two buttons:
    // the first leaves the game, the second, pressed in the next test, sends the call again.
    const struct {
        int code;
        String text; // Of the server; empty: that of the message table.
        int exitButton; // -1: none.
    } cases[] = { { 20257, "", -1 }, { 10000, "今晚休市", -1 }, { 10099, "", -1 }, { 100000, "", 0 },
        { 100002, "换了新灯", 0 }, { 100003, "城门关了", 0 }, { 100077, "", 0 } };
    for (const auto& [code, text, exitButton] : cases) {
        SCOPED_TRACE(code);
        command->heard.clear();
        exits = 0;
        auto& guide = model<ModelGuide>();
        guide.guide = make<Guide>("A", 1, 0, -1);
        guide.wait(false);
        server.refuse("user.item_sell", { code, text });
        // Left over from another call; a refusal has to clear the whole list, not just its own
        // entry.
        game.waiting = { "pay_list" };
        command->send("user.item_sell", "sell");
        answers();
        EXPECT_TRUE(game.waiting.empty());
        EXPECT_EQ(guide.isWaiting(), code == 100002)
            << "Only an offer to send it again still holds the step.";
        EXPECT_EQ(alertText(), text.empty() ? Tools::getLanguageStr(code) : text);
        EXPECT_EQ(buttonCount(), code == 100002 ? 2 : 1);
        press(0);
        EXPECT_EQ(exits, exitButton == 0);
        seconds(1);
        EXPECT_EQ(command->heard, "-sell");
        EXPECT_FALSE(guide.isWaiting()) << "A held tutorial step goes on.";
        // Removed so that the next code starts with a step of its own.
        guide.guide = nullptr;
    }
    EXPECT_TRUE(game.isLoginSDK);
}

TEST_F(Channel, sendsAgainWithTheNewConfiguration)
{
    game.cfgVersion = "old";
    server.refuse("user.item_sell", { 100002, "换了新灯" });
    command->send("user.item_sell", "sell");
    answers();
    press(1);
    answers();
    EXPECT_EQ(command->heard, "+sell");
    const auto requests = sent("user.item_sell");
    ASSERT_EQ(requests.size(), 2u);
    EXPECT_EQ(requests[0]["actionid"], requests[1]["actionid"]);
    EXPECT_EQ(requests[0]["cfg_version"], "old");
    // The repeated request takes the version that is valid when it is sent, not the one stored
    // with the first, yet keeps its actionid.
    EXPECT_EQ(requests[1]["cfg_version"], World::kVersion);
    EXPECT_EQ(game.cfgVersion, World::kVersion);
}

TEST_F(Channel, offersToRepeatACallThatFailed)
{
    for (const Fault fault : { Fault::Status, Fault::Drop, Fault::Cut, Fault::Garbage }) {
        command->heard.clear();
        events.clear();
        server.http().expect({ .fault = Fault::Status, .at = "user.barrage_get_msg" });
        // Keeps "sell" waiting while the background call fails, to show that this failure raises
        // no prompt.
        server.http().expect({ .fault = Fault::HoldBack, .at = "user.item_sell" });
        command->send("user.item_sell", "sell");
        command->send("user.barrage_get_msg", "comments");
        answers();
        EXPECT_EQ(events, "") << "The call that the player waits for did not fail.";
        server.http().releaseAnswers();
        answers();
        EXPECT_EQ(command->heard, "+sell");

        // Both tries fail and each has to prompt anew; the third one gets through.
        server.http().expect({ .fault = fault, .at = "user.item_sell", .times = 2 });
        command->send("user.item_sell", "again");
        for (int failures = 0; failures < 2; ++failures) {
            answers();
            EXPECT_EQ(std::exchange(events, {}), "event_net_call_failed;");
            EXPECT_EQ(alertText(), Tools::getLanguageStr(kCallFailedText));
            press(0);
        }
        answers();
        EXPECT_EQ(command->heard, "+sell+again");
        // Until then the failed background call counts as running, and the next round could not
        // send its method again.
        seconds(kPatience + 1); // The comments end.
    }
}

TEST_F(Channel, startsTheGameAgainInTheSameRun)
{
    server.http().expect({ .fault = Fault::HoldBack, .at = "user.shop_buy" });
    command->send("user.shop_buy", "buy");
    server.refuse("user.item_sell", { 100001 });
    command->send("user.item_sell", "sell");
    app.startStage();
    answers();
    EXPECT_EQ(events, "event_return_code_faild;event_check_update_server_cfg;");
    EXPECT_EQ(prompt.as<NativeSprite>(), &stage);
    EXPECT_FALSE(Stage::current());
    // Both open calls have to end, in whichever order the channel keeps them.
    EXPECT_THAT(command->heard, testing::AnyOf("-sell-buy", "-buy-sell"));
    // The closed channel fails a call at once, without waiting for an answer.
    command->send("user.item_sell", "late");
    EXPECT_THAT(command->heard, testing::EndsWith("-late"));

    connect();
    connectCommand();
    server.http().expect({ .fault = Fault::HoldBack, .at = "user.shop_buy" });
    command->send("user.shop_buy", "buy");
    events.clear();
    seconds(kPatience + 1);
    EXPECT_EQ(events, "event_net_recall;") << "The new channel counts its own seconds.";
}

TEST_F(Channel, throwsRepliesAwayToTestResending)
{
    game.isLost = true;
    // The chances drawn for the three replies: 0.9 and 0.31 throw theirs away, 0.3 lets it
    // through. The call is sent again without a prompt, so three requests end in one reply.
    chances = { 0.9, 0.31, 0.3 };
    command->send("user.shop_buy", "buy", Value::record({ { "type", "shop_normal" }, { "index", 0 } }));
    answers();
    EXPECT_EQ(command->heard, "+buy");
    EXPECT_EQ(sent("user.shop_buy").size(), 3u);
}

TEST_F(Channel, answersOfflineWithoutAServer)
{
    game.onLine = false;
    command->send("user.login", "login");
    // Heard without answers(), because offline replies come within send() itself. A call with no
    // offline reply fails and shows a message, and no request leaves the game.
    EXPECT_EQ(command->heard, "+login");
    user.setUserData(command->last["data"]);
    EXPECT_EQ(user.name, "单机测试");
    EXPECT_EQ(user.getAvatars().size(), 1u);
    command->send("sys.get_config", "getconfig");
    EXPECT_EQ(command->last["data"]["cfg"].size(), 21);
    command->heard.clear();
    command->send("user.get_pk_list", "list");
    EXPECT_EQ(command->heard, "-list");
    EXPECT_EQ(alertText(), "未连接服务器，不能发送user.get_pk_list");
    EXPECT_EQ(server.http().requestCount(), 0);
}

TEST_F(Channel, logsNoPassword)
{
    const Value pair
        = Value::record({ { "session_key", "lin" }, { "sessionid", "hunter2secret" }, { "zone", "1-01" } });
    command->send("user.register", "register", pair);
    answers();
    server.http().expect({ .fault = Fault::Status, .at = "user.login" });
    command->send("user.login", "login", pair);
    answers();
    press(0);
    answers();
    EXPECT_EQ(command->heard, "+register+login");
    // This login is refused, so the log is checked after a success, a repeated call and a failure.
    // Both values end in the same word, so one search covers them.
    pair.set("sessionid", "hunter3secret");
    command->send("user.llogin", "llogin", pair);
    answers();
    EXPECT_EQ(command->heard, "+register+login-llogin");
    const String log(LogCapture::text());
    // Shows that calls are logged at all; otherwise an empty log would pass the next check.
    EXPECT_THAT(log, testing::HasSubstr("send: user.login a"));
    EXPECT_THAT(log, testing::Not(testing::HasSubstr("secret")));
}
