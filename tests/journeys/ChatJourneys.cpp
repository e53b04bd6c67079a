/*
 * Plays the chat against the server's chat hall: what the player sends goes out as requests, while
 * lines pushed through the hall's connection arrive as raw bytes and end up as rows or in
 * ModelChat's histories. Tests start by enter, or by startGrown when the chat must not be open
 * yet. Time matters here: a send too soon after the last one is refused, so the tests let the
 * clock run between messages. The later tests spoil, flood and break the line, delay the panel
 * behind a tutorial and measure wrapped text.
 */
#include "tests/journeys/Journey.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/manager/EffectManager.h"
#include "game/manager/ViewManager.h"
#include "game/view/control/C_Button.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/chat/PanelChat.h"
#include "platform/native/TextInput.h"
#include "platform/ui/List.h"
#include "platform/value/Json.h"
#include "standin/ChatHall.h"

namespace {

constexpr int kZoneTab = 20934, kGuildTab = 20935, kPrivateTab = 20936;
constexpr int kSend = 21615, kFree = 21613, kWhisper = 21607, kCancel = 20060;
constexpr int kNoGuild = 21602, kBlank = 21603, kNobody = 21604, kHintSent = 21610, kOwnHead = 21611,
              kTooSoon = 21612;

class ChatJourney : public Journey {
protected:
    // The change is made to the player before the client starts. Waiting for the send button means
    // that the panel stands before a test uses it.
    void enter(const std::function<void(Player&)>& change = {})
    {
        startGrown(change);
        tapName("chat");
        ASSERT_TRUE(waitFor(kSend));
        app.run(1);
    }
    // Valid only while PanelChat is open. It is looked up at each call because some tests close
    // the panel and open it again.
    static PanelChat& panel()
    {
        return *refCast<PanelChat>(ViewManager::instance().checkExisit("PanelChat"));
    }
    static int rows() { return panel()._list->collection()->length(); }
    static String typed() { return TextInput::shown().at(0)->text(); }
    // One chat message as the hall sends it: a JSON record ended by "\r\n".
    static String line(const String& text, const char* method = "chat_all_zone", const String& name = "阿枣")
    {
        return writeJson(Value::record({ { "method", method }, { "s", text }, { "name", name },
                   { "uid", "7" }, { "zone", "1-03" }, { "portrait", "A003" } }))
            + "\r\n";
    }
    // Sends the bytes as they are, with no line end added, so that a test can cut a message in
    // two.
    void push(std::string_view bytes) { server.chat().line().send(0, bytes); }
    void say(const char* words)
    {
        write(0, words);
        tap(kSend);
    }
    void expectToast(int id) const { EXPECT_EQ(EffectManager::instance().lastText(), text(id)); }
    void switchTo(int tab)
    {
        tap(tab);
        app.run(1);
    }
};

}

TEST_F(ChatJourney, whatIsSentComesBackAndWhispersAreAnswered)
{
    enter();
    see("all-zones");
    // An empty field and one with only spaces are refused with different toasts.
    tap(kSend);
    expectToast(kHintSent);
    say("   ");
    expectToast(kBlank);
    say("晚上好<b>傻瓜");
    // The angle brackets are dropped but the letter between them stays, and the two characters of
    // the rude word become two stars.
    EXPECT_TRUE(waitFor("晚上好b**"));
    EXPECT_TRUE(waitFor(msg(kFree, { 4 })));
    say("还有一句");
    expectToast(kTooSoon);
    // A refused message stays in the field, so nothing typed is lost.
    EXPECT_EQ(typed(), "还有一句");
    for (int half = 0; half < 2; ++half) // Of a double tap.
        EXPECT_TRUE(app.tapText(text(kSend)));
    // Typing goes on at the end of the kept text, which shows that the double tap took neither the
    // words nor the focus.
    app.type("！");
    app.step();
    EXPECT_EQ(typed(), "还有一句！");
    see("sent");
    tapName("head_" + userModel().uid);
    expectToast(kOwnHead);
    tap(kGuildTab);
    expectToast(kNoGuild);
    // The guild tab was refused, so the rows are still those of the list before.
    EXPECT_EQ(rows(), 5);

    switchTo(kPrivateTab);
    // Lets the wait after the last send pass, or the toast would be about haste and not about the
    // missing partner.
    app.run(3);
    say("在吗");
    expectToast(kNobody);
    see("nobody-chosen");
    switchTo(kZoneTab);
    tapName("head_900064");
    see("whisper-question");
    tap(kWhisper);
    app.run(4);
    say("糖画还有吗");
    EXPECT_TRUE(app.runUntil([] { return rows() == 3; }));
    EXPECT_EQ(server.received("user.chat_private").at(0)["params"]["tuid"], "900064");
    // The mark for new whispers stays hidden while the whispers themselves are on the screen;
    // compare the test with spoiled lines, where it appears.
    EXPECT_FALSE(app.findName("whispers")->visible());
    see("whispers");
    tap(*panel()._close);
    EXPECT_TRUE(isInCity());
    EXPECT_TRUE(TextInput::shown().empty());
}

TEST_F(ChatJourney, sendsCostOnceTheFreeOnesAreUsed)
{
    enter([](Player& player) {
        // The free messages are used up and 7 coins are left. One to all zones costs 5 and leaves
        // 2, too few for the second, which is not sent. The zone's price is 1, which leaves 1.
        player.attrs().set("chat_free_count", Value::list({ 5, 99 }));
        player.pay("coin", player.count("coin") - 7);
    });
    see("price");
    say("第一句");
    EXPECT_EQ(userModel().coin, 2);
    app.run(5);
    say("第二句");
    EXPECT_EQ(server.received("user.chat_all_zone").size(), 1U);
    EXPECT_EQ(typed(), "第二句");
    // Closes the question about coins, which would otherwise lie over the tabs.
    tap(kCancel);
    switchTo(kZoneTab);
    say("只说给街坊");
    EXPECT_EQ(userModel().coin, 1) << "The zone has its own price.";
}

TEST_F(ChatJourney, linesComeCutJoinedAndSpoiled)
{
    enter();
    const String cut = line("半个字");
    // One byte into a character that takes three in UTF-8, so neither half is readable text until
    // they are joined.
    const size_t middle = cut.find("个") + 1;
    push(cut.substr(0, middle));
    app.run(0.3);
    const String tagged = "<font size='90'>大";
    // After the rest of the cut message come bytes that are no JSON, a list in place of a record,
    // and a record with a wrong text and a huge time. None of them may stop the good lines behind
    // them.
    push(cut.substr(middle) + "\r\n\xff{]\r\n[1]\r\n" + R"({"method": "chat_all_zone", "s": {}, "t": 1e99})"
        + "\r\n" + line(tagged, "chat_all_zone", "<b>(枣") + line("别处", "chat_zone")
        + line("悄悄", "chat_private"));
    // The whisper is the last line pushed, so once its mark shows, the lines before it have been
    // read too.
    ASSERT_TRUE(app.runUntil([this] { return app.findName("whispers")->visible(); }));
    app.run(0.2);
    EXPECT_EQ(rows(), 7);
    EXPECT_TRUE(app.findText("半个字") && app.findText(tagged) && app.findText("1-03.<b>(枣"));
    EXPECT_EQ(model<ModelChat>().history(ModelChat::TYPE_ZONE).back()->message, "别处");
    see("odd-lines");

    // Scrolled away from the newest row, the list must stay where it is and count what arrives:
    // two lines, two news.
    panel()._list->setScrollY(0);
    push(line("一") + line("二"));
    EXPECT_TRUE(app.runUntil([] { return panel().newsNum() == 2; }));
    EXPECT_EQ(panel()._list->scrollY(), 0);
    see("news");
    tapName("news");
    EXPECT_EQ(panel().newsNum(), 0);

    String burst;
    for (int number = 1; number <= 1000; ++number)
        burst += line("第" + std::to_string(number) + "句");
    push(burst);
    EXPECT_TRUE(waitFor("第1000句"));
    EXPECT_EQ(panel().getItem(rows() - 1).as<ChatVo>()->message, "第1000句");
    EXPECT_GE(rows(), 9 + 50) << "A list that shows loses no row.";
    // The history keeps the latest 50: of 1000 lines the first left is 1000 - 50 + 1 = 951. The
    // open list keeps its 9 earlier rows besides.
    EXPECT_EQ(model<ModelChat>().history(ModelChat::TYPE_ALL_ZONE).front()->message, "第951句");
}

TEST_F(ChatJourney, withoutItsLineTheChatStillSends)
{
    enter();
    // Two ways to lose the line: the server breaks it off, or 1'200'000 bytes come without a line
    // end. Both must close the panel.
    const std::function<void()> losses[] { [this] {
                                              server.chat().line().close(0, LineServer::Ending::Break);
                                          },
        [this] { push(String(1'200'000, 'x')); } };
    for (const auto& lose : losses) {
        lose();
        ASSERT_TRUE(app.runUntil([this] { return !isOpen("PanelChat"); }));
        app.run(0.5);
        tap(kConfirm);
        ASSERT_TRUE(waitFor(kSend));
        app.run(5);
        // The number of sends so far makes the words differ in each round, so waitFor cannot be
        // satisfied by those of the last one.
        const String words = "断了也能说" + std::to_string(server.received("user.chat_all_zone").size());
        say(words.c_str());
        tap(*panel()._close);
        tapName("chat"); // Takes the line up again.
        EXPECT_TRUE(waitFor(words));
        app.run(1);
    }
    say("回来了");
    EXPECT_TRUE(waitFor("回来了"));

    tap(*panel()._close);
    // With the record of messages refused, the notice is confirmed and the player is back in the
    // city.
    server.refuse("user.chat_record", { 10000, "今晚休市" });
    tapName("chat");
    tap(kConfirm);
    EXPECT_TRUE(isInCity());
}

TEST_F(ChatJourney, aTutorialThatBeganMeanwhileGoesFirst)
{
    startGrown();
    EXPECT_TRUE(app.tapName("chat"));
    // The guide is set after the tap but before the panel has come up, so the chat must wait until
    // skipGuide ends it.
    model<ModelGuide>().guide = model<ModelGuide>().newGuide("HEROES");
    app.run(3);
    EXPECT_FALSE(isOpen("PanelChat"));
    model<ModelGuide>().skipGuide();
    EXPECT_TRUE(waitFor(kSend));
}

TEST_F(ChatJourney, longMessagesAreWrappedByWhatTheyMeasure)
{
    startGrown();
    const auto repeated = [](const String& part, int count) {
        String text;
        while (count-- > 0)
            text += part;
        return text;
    };
    // At 22 a character, 17 take 374 and 18 take 396. A line breaks only after it has passed 375,
    // so 18 still fit and the 19th starts a new one; 40 give 18 + 18 + 4. Forty narrow letters
    // stay on one line, so the width counts and not the number.
    const std::pair<String, int> cases[] { { "", 1 }, { repeated("灯", 17), 1 }, { repeated("灯", 18), 1 },
        { repeated("灯", 19), 2 }, { repeated("灯", 40), 3 }, { repeated("i", 40), 1 } };
    for (const auto& [text, lines] : cases) {
        const ModelChat::Wrapped wrapped = ModelChat::getRealText(text, 22, 375);
        EXPECT_EQ(wrapped.lineNum, lines) << text;
        // Each break adds one byte and nothing else is changed; the empty text counts as one line.
        EXPECT_EQ(wrapped.msg.size(), text.size() + lines - 1);
        EXPECT_LE(wrapped.maxWidth, 400);
    }
}
