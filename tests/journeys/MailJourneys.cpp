/*
 * Plays the mailbox as a player would: the tests start a grown player, open the panel from the
 * city menu or load letters straight into ModelMail, then compare the model, the screen and the
 * requests the test server has recorded. The order of mails is a thread through them, since
 * reading or claiming a mail moves the others. Numbers such as gold are read before a claim and
 * compared after it, so the order of those lines matters. The last test leaves the panels aside
 * and calls the sorting, picture and expiry rules with made-up mails.
 */
#include "tests/journeys/Journey.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/manager/ViewManager.h"
#include "game/view/control/C_Button.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/mail/ItemMail.h"
#include "game/view/panel/mail/ModelMail.h"
#include "game/view/panel/mail/PanelMail.h"
#include "platform/value/Json.h"
#include "tests/journeys/Glances.h"

namespace {

constexpr int kClose = 20081, kClaim = 20047, kTaken = 20821;

class MailJourney : public Journey {
protected:
    // Joins the index of each listed mail with a space after it, so one comparison covers both the
    // sequence and the number of mails. Expected strings therefore end in a space, as in "m2 m1 m3
    // ".
    static String order()
    {
        String ids;
        for (const Value& mail : model<ModelMail>().awards.items())
            ids += mail["index"].toText() + " ";
        return ids;
    }
};

}

TEST_F(MailJourney, mailsAreReadAndGiftsTaken)
{
    startGrown();
    EXPECT_EQ(userModel().new_Num, 3);
    EXPECT_TRUE(hasDot(app, "menu_32"));
    tapName("menu_32");
    app.run(1);
    see("mailbox");
    EXPECT_EQ(order(), "m2 m1 m3 ");
    // The letter is opened twice because the second reading must not tell the server again;
    // user.read_msg is expected once.
    for (int time = 0; time < 2; ++time) {
        tapName("mail_m1");
        if (time == 0)
            see("letter");
        tap(kClose);
    }
    EXPECT_EQ(order(), "m2 m3 m1 ");
    EXPECT_EQ(server.received("user.read_msg").size(), 1U);

    tapName("mail_m3");
    see("attachments");
    // The first claim is turned down, and the letter has to stay open after the alert is
    // confirmed, so that the next tap can claim the same gift.
    server.refuse("user.get_gift_msg", { 10000, "驿站打烊了" });
    tap(kClaim);
    tap(kConfirm);
    EXPECT_TRUE(isOpen("PanelMailInfo"));
    tap(kClaim);
    EXPECT_FALSE(isOpen("PanelMailInfo"));
    EXPECT_TRUE(userModel().avatars.has("A015"));

    // Read after the gift of m3 was claimed, so that the difference of 2000 belongs to m2 alone.
    const int gold = userModel().gold;
    tapName("mail_m2");
    see("money");
    tap(kClaim);
    EXPECT_EQ(userModel().gold, gold + 2000);
    EXPECT_EQ(app.findAll<ItemMail>().at(0)->data()["index"], "m1");
    EXPECT_EQ(userModel().new_Num, 0);
    EXPECT_FALSE(hasDot(app, "menu_32"));
    see("all-done");
    tap(*ViewManager::instance().checkExisit("PanelMail")->_close);
    EXPECT_TRUE(isInCity());
}

TEST_F(MailJourney, aKnownHeroComesAsFragments)
{
    // The player owns A015 before the gift arrives, so claiming m3 adds to the I2015 items instead
    // of bringing A015 as it does for a player without it.
    startGrown([](Player& player) { player.gain("A015", 1); });
    tapName("menu_32");
    app.run(1);
    tapName("mail_m3");
    const int fragments = userModel().getItemCountById("I2015");
    tap(kClaim);
    EXPECT_TRUE(app.findText(text(kTaken)));
    EXPECT_GT(userModel().getItemCountById("I2015"), fragments);
}

TEST_F(MailJourney, aLetterShowsAllThatItsRowHasNoRoomFor)
{
    startGrown();
    tapName("menu_32");
    app.run(1);
    const String title = "2015年3月1日停服维护补偿公告：请各位掌灯人查收附件并互相转告",
                 sender = title + "（驿站）";
    const Value letter
        = readJson(R"({"long": {"status": 0, "gift_dict": {"gold": 9, "moondust": 37}}})").value();
    letter["long"].set("title", title);
    letter["long"].set("sender", sender);
    letter["long"].set("info_data", "收好");
    letter["long"].set("begin_time", Value::date(gameModel().serverTime));
    model<ModelMail>().setMails(letter);
    // setMails changes the model but not the open panel, so the panel is bound to the new list by
    // hand before its row can show the letter.
    refCast<PanelMail>(ViewManager::instance().checkExisit("PanelMail"))->bind(model<ModelMail>().awards);
    app.run(1);
    see("long-title");
    EXPECT_FALSE(app.findText(title));
    tapName("mail_long");
    see("whole-title");
    for (const String& whole : { title, sender, String("37") })
        EXPECT_TRUE(app.findText(whole)) << whole;
}

TEST_F(MailJourney, mailsAreOrderedPicturedAndExpire)
{
    startGrown();
    // Unread or unclaimed mails come first, newest before oldest: 10000, 9000, 8000. The read
    // "eleven" follows them although it is newer. The claimed gift, the expired gift and the entry
    // that is no record drop out, while "eight" stays despite is_expire, as it carries no gift.
    model<ModelMail>().setMails(readJson(R"({
        "ten": {"begin_time": 10000, "had_read": 0, "gift_dict": {}},
        "nine": {"begin_time": 9000, "status": 0, "gift_dict": {"gold": 1}},
        "eleven": {"begin_time": 11000, "had_read": 1, "gift_dict": {"": 1}},
        "claimed": {"begin_time": 12000, "status": 1, "gift_dict": {"gold": 1}},
        "expired": {"begin_time": 12000, "status": 0, "is_expire": true, "gift_dict": {"gold": 1}},
        "eight": {"begin_time": 8000, "had_read": 0, "is_expire": true},
        "odd": 5})")
                                    .value());
    EXPECT_EQ(order(), "ten nine eight eleven ");

    // Pairs a set of gifts with the one that pictures the mail. The amount does not decide: one
    // coin wins over nine gold, and I4001 over nine mark.
    const std::pair<const char*, const char*> icons[] {
        { R"({"gold": 9, "coin": 1, "A001": 1})", "coin" },
        { R"({"energy": 9, "exp": 1})", "exp" },
        { R"({"A001": 1, "A002": 1, "I2001": 1})", "A002" },
        { R"({"EQ1105": 1, "I2001": 1})", "I2001" },
        { R"({"EQ1100": 2, "EQ1200": 1})", "EQ1100" },
        { R"({"mark": 9, "I4001": 1})", "I4001" },
        { R"({"mark": 9})", "mark" },
    };
    for (const auto& [gifts, icon] : icons)
        EXPECT_EQ(ModelMail::iconOf(readJson(gifts).value()), icon) << gifts;

    // Sets the lifetime to 10,080 minutes, which is 7 days of 1440. A mail exactly that old still
    // counts, and one second more expires it.
    systemConstant("msg_config").set(2, 10'080);
    const auto ago = [](double days, double seconds = 0) {
        return Value::date(gameModel().serverTime - (days * 86'400 + seconds) * 1000);
    };
    EXPECT_FALSE(ModelMail::isExpired(Value::record({ { "begin_time", ago(7) } })));
    EXPECT_TRUE(ModelMail::isExpired(Value::record({ { "begin_time", ago(7, 1) } })));
    // A check_time takes the place of begin_time: 30 days after its beginning the mail is still
    // valid, because it was checked one day ago.
    EXPECT_FALSE(
        ModelMail::isExpired(Value::record({ { "begin_time", ago(30) }, { "check_time", ago(1) } })));
}
