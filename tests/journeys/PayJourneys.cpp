/*
 * Plays buying coins and exchanging them for gold, with the web page, the store of iOS and the
 * test server as the other parties. An order opens a web view, its end makes the client ask
 * user.get_coin, and what the server reports is then credited and shown. Most tests drive the page
 * by hand through its callbacks, while the first one loads it in a real web engine and waits by
 * the real clock. Several tests change the player or the constants directly, and where a screen is
 * already open they announce an event so that it takes the change in. Client and server are
 * compared at the end of the tests that move money.
 */
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/ViewManager.h"
#include "game/pf/EX_IOS.h"
#include "game/pf/PlatformFactory.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Bar.h"
#include "game/view/control/C_Button.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/activity/ModelActivity.h"
#include "platform/native/WebView.h"
#include "platform/net/Http.h"
#include "tests/journeys/Glances.h"
#include "tests/journeys/Journey.h"
#include "tests/platform/TestDisplay.h"

#include <chrono>
#include <thread>

namespace {

constexpr int kCancel = 20060, kRecharge = 20023, kPrivileges = 20324, kFirstGift = 21502;
constexpr int kLoadFailed = 10223, kExchange = 20086, kMoreCoins = 20482;
constexpr const char* kFirstPayIcon = "ui_bg_sign_icon0003";
constexpr double kHourMs = 60 * 60 * 1000;

class PayJourney : public Journey {
protected:
    // Clears level and experience together. It is passed to startGrown, so the player begins
    // without a level and a first payment can be seen to raise it.
    static void withoutVip(Player& player)
    {
        player.record().set("vip_lv", 0);
        player.record().set("vip_exp", 0);
    }
    // Checks that the client credited what the server did, and that no request is left waiting.
    // Call it after the answers have come in, since an answer on its way would make the two sides
    // differ.
    void expectAsOnServer()
    {
        server.withPlayer([](Player& player) {
            EXPECT_EQ(userModel().coin, player.count("coin"));
            EXPECT_EQ(userModel().gold, player.count("gold"));
            EXPECT_EQ(player.record()["vip_lv"], userModel().vip_Lv);
        });
        EXPECT_THAT(gameModel().waiting, testing::IsEmpty());
    }
    size_t calls(const char* method) const { return server.received(method).size(); }
    void close(std::string_view panel)
    {
        EXPECT_TRUE(isOpen(panel)) << panel;
        closePanel(panel);
        app.run(1);
    }
    // Goes through the panel's own close button, unlike close(), and so also covers what that
    // button does. If no panel of this name is open, nothing is tapped and the check still passes.
    void tapClose(std::string_view panel)
    {
        for (const auto& each : app.findAll<PanelBase>())
            if (each->className() == panel)
                tap(*each->_close);
        EXPECT_FALSE(isOpen(panel));
    }
    // Returns the newest web view after its page has loaded. The reference lets a test go on
    // telling it of events after its panel may have closed.
    Ref<WebView> order(const char* button)
    {
        tapName(button);
        loadPage();
        return WebView::live().back();
    }
    void payAsThePageDoes(const WebView& page)
    {
        // Sends the order's own query to the paying address, so that paying twice with one page
        // means the same order twice. The page's address must contain a question mark, or substr
        // throws.
        httpGet(
            server.address("/do/pay") + page.address().substr(page.address().find('?')), [](HttpReply&) {});
        app.run(0.2);
    }
    // The web engine does not go by the test's clock.
    bool inRealTime(const std::function<bool()>& isMet)
    {
        // Waits up to 90 seconds of real time. The app moves on by one millisecond for every 20
        // slept, so the game's own time limits hardly advance meanwhile.
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(90);
        while (!isMet() && std::chrono::steady_clock::now() < end) {
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
            app.step(0.001);
        }
        // Asked once more after the loop, so a condition met at the very last moment still counts.
        return isMet();
    }
    // A machine that cannot draw says yes.
    bool isRedAt(Point place) const
    {
        const Ref<Bitmap> picture = app.capture();
        // A pixel takes four bytes, so the column is multiplied by 4: column 100 starts 400 bytes
        // into its row. Without a picture the pointer stays null and the check below answers yes.
        const uint8_t* const pixel = picture ? picture->row(int(place.y)) + 4 * int(place.x) : nullptr;
        return !pixel || (pixel[0] > 160 && pixel[1] < 140 && pixel[2] < 80);
    }
};

TEST_F(PayJourney, rechargesThroughTheRealWebPage)
{
    const TestDisplay display;
    startGrown(withoutVip);
    const int coins = userModel().coin;
    EXPECT_EQ(countPictures(app, "PanelTop", kFirstPayIcon), 1);
    tapName("menu_31");
    app.run(1);
    see("products");

    Recorder::setCurrent(nullptr); // So that the page is really loaded.
    tapName("buy_p6");
    Recorder::setCurrent(&app.recorded);
    ASSERT_EQ(WebView::live().size(), 1U);
    // Also stops when the view has gone, so a page that closes early fails at the next check
    // instead of using up the whole wait.
    ASSERT_TRUE(inRealTime([] { return WebView::live().empty() || WebView::live()[0]->parent(); }));
    ASSERT_TRUE(isOpen("PanelWebPay"));
    const Rect page = WebView::live()[0]->rect();
    const Point payButton { page.x + page.width / 2, page.y + page.height - 210 };
    ASSERT_TRUE(inRealTime([&] { return isRedAt({ payButton.x - 100, payButton.y }); })); // Beside its text.
    see("page");
    app.tap(payButton);
    ASSERT_TRUE(inRealTime([this] { return calls("user.get_coin") > 0; }));
    app.run(2);
    EXPECT_EQ(calls("user.get_coin"), 1U);
    // The product brings twice 6480, so 12,960 coins are added, and the single user.get_coin above
    // shows that they were asked for once.
    EXPECT_EQ(userModel().coin, coins + 2 * 6480);
    expectAsOnServer();
    see("level");
    tap(20779);
    app.run(1);
    see("reward");
    close("PanelReward");
    EXPECT_TRUE(app.findName("next")); // The notice has led to the privileges.
    see("privileges");
    tap(kRecharge);
    app.run(1);
    EXPECT_FALSE(app.findText(text(kFirstGift)));
    see("afterwards");
    tapClose("PanelPay");
    // The picture for the first payment has given way to the one for level 5, in the panel that
    // stayed open below.
    EXPECT_EQ(countPictures(app, "PanelTop", kFirstPayIcon), 0);
    EXPECT_EQ(countPictures(app, "PanelTop", Config::UI_BG_VIPLV + String("0005")), 1);
}

TEST_F(PayJourney, creditsWhatWasPaidOnceHoweverThePageEnds)
{
    startGrown();
    const int coins = userModel().coin;
    tapName("add_coin");
    app.run(1);
    EXPECT_TRUE(isOpen("PanelPay"));

    const auto page = order("buy_mon");
    // Another step of the page does not end the order, nor does a tap outside it.
    page->tellLocation(server.address("/pay/?step=2"));
    app.tap({ 5, 400 }); // Beside the page.
    EXPECT_TRUE(isOpen("PanelWebPay"));
    // return_game=1 ends the order wherever it stands in the query. The second return comes for an
    // order that has already ended and must not ask the server again.
    page->tellLocation(server.address("/pay/?gave_up=1&return_game=1&x=2"));
    page->tellLocation(server.address("/pay/?return_game=1"));
    app.run(1);
    EXPECT_EQ(calls("user.get_coin"), 1U);
    EXPECT_EQ(server.received("user.get_coin")[0]["params"]["action"], "qz88");
    EXPECT_EQ(userModel().coin, coins);
    EXPECT_FALSE(isOpen("PanelWebPay") || isOpen("PanelReward"));

    tapName("buy_mon"); // Its page never comes.
    // The close button is hidden at first and can be tapped after a minute without a page. Closing
    // asks the server too, in case something was paid.
    EXPECT_FALSE(app.findName("close")->visible());
    app.run(60);
    tapName("close");
    app.run(1);
    EXPECT_FALSE(isOpen("PanelWebPay"));
    EXPECT_EQ(calls("user.get_coin"), 2U);

    // The same order is paid twice and then its page fails. The failure is reported, yet the
    // payment must be credited, and once: the coins end up 250 higher.
    const auto failing = order("buy_mon");
    payAsThePageDoes(*failing);
    payAsThePageDoes(*failing);
    failing->tellFailed();
    app.run(1);
    EXPECT_FALSE(isOpen("PanelWebPay"));
    EXPECT_EQ(alertText(), text(kLoadFailed));
    tap(kConfirm);

    tapName("buy_mon");
    WebView::live().back()->tellNoEngine();
    see("browser");
    tapName("close");
    app.run(1);
    EXPECT_EQ(userModel().coin, coins + 250);
    EXPECT_TRUE(userModel().attrs["mon_card"].isDate());
    EXPECT_EQ(model<ModelActivity>().GetSpendGiftNum(), 3) << "One more than before.";
    expectAsOnServer();
}

TEST_F(PayJourney, theScreenBelowShowsWhatANewLevelBrings)
{
    startGrown(withoutVip);
    // Changes the level on the client alone and raises the two events, which is what the open
    // screens have to react to.
    const auto rise = [](int lv) {
        userModel().vip_Lv = lv;
        announce(MainEvent::UPDATE_HEAD);
        announce(MainEvent::PAY_UPDATE);
    };
    for (const char* screen : { "PanelDragon", "PanelPVP", "PanelHellMain", "PanelGraveOre" }) {
        SCOPED_TRACE(screen);
        rise(0);
        open(screen);
        app.run(1);
        const auto before = textsOn(app, screen);
        rise(userModel().getVipMax());
        app.run(1);
        const auto after = textsOn(app, screen);
        // Makes sure the screen shows something that depends on the level, as the comparison with
        // the reopened screen would otherwise prove nothing.
        EXPECT_NE(after, before);
        close(screen);
        open(screen);
        app.run(1);
        // A screen that was open during the rise must show the same texts as one opened
        // afterwards.
        EXPECT_EQ(after, textsOn(app, screen));
        close(screen);
    }
    rise(0);
    open("PanelSetting");
    rise(5);
    EXPECT_EQ(countPictures(app, "PanelSetting", Config::UI_BG_VIPLV + String("0005")), 1);
}

TEST_F(PayJourney, listsProductsOnceTheStoreOfIosKnowsThem)
{
    startGrown();
    const auto store = make<HostService>("qzios", Value::record());
    // The service has to be registered and the platform set before the factory is cleared, so that
    // the extension created next finds its store.
    HostService::add(store);
    gameModel().pf = "qzios";
    PlatformFactory::instance().clear();
    PlatformFactory::instance().getExtension()->login();

    open("PanelPay");
    app.run(1);
    // The panel waits under the name "pay_list" and offers nothing until the store has reported
    // its details.
    EXPECT_THAT(gameModel().waiting, testing::ElementsAre("pay_list"));
    EXPECT_FALSE(app.findName("buy_mon"));
    store->report(EX_IOS::kDetailsReceived);
    app.run(1);
    EXPECT_THAT(gameModel().waiting, testing::IsEmpty());
    EXPECT_TRUE(app.findName("buy_mon"));

    close("PanelPay");
    store->report(EX_IOS::kDetailsReceived); // Nobody waits for this one.
    app.run(1);
    EXPECT_FALSE(isOpen("PanelPay"));
}

TEST_F(PayJourney, sellsTheMonthCardAgainOnlyNearItsEnd)
{
    startGrown();
    open("PanelPay");
    struct Case {
        double hoursLeft;
        String alert;
    };
    // With 96.1 hours left there is a notice, and confirming it buys nothing. With 95 hours, or 3
    // full days, there is a question, which is cancelled here. A card that ended 3.6 seconds ago
    // is sold at once. That case comes last because the requests are counted over all three.
    for (const Case& one :
        { Case { 96.1, text(10188) }, Case { 95, msg(35107, { "3天" }) }, Case { -0.001, "" } }) {
        userModel().attrs.set("mon_card", Value::date(gameModel().serverTime + one.hoursLeft * kHourMs));
        tapName("buy_mon");
        EXPECT_EQ(alertText(), one.alert);
        EXPECT_EQ(calls("user.zfb_pay"), one.alert.empty());
        if (!one.alert.empty())
            tap(one.hoursLeft > 96 ? kConfirm : kCancel);
    }
}

TEST_F(PayJourney, showsEachStanding)
{
    startGrown();
    ModelUser& user = userModel();
    // A value from another period does not count as the current offer taken, so its gifts are
    // shown again, with moondust added below.
    user.attrs.set("pay_first", "an earlier period");
    systemConstant("pay_first_gift")[1].set("moondust", 3);
    open("PanelPay");
    for (const char* gift : { "gift_I4004", "gift_moondust" })
        EXPECT_TRUE(app.findName(gift)) << gift;
    app.drag({ 500, 740 }, { 500, 400 }); // From a button.
    app.run(2);
    EXPECT_EQ(calls("user.zfb_pay"), 0U);
    see("scrolled");
    tap(kPrivileges);
    tapName("previous");
    see("fourth");
    close("PanelPay");

    user.vip_Lv = user.getVipMax();
    // Opens the panel on its privileges. Closing must set the index back to 0, or the next opening
    // would land there again.
    gameModel().isPayIndex = 1;
    open("PanelPay");
    EXPECT_TRUE(app.findText(text(21505)));
    EXPECT_FALSE(app.findName("next")->visible());
    see("highest");
    close("PanelPay");
    EXPECT_EQ(gameModel().isPayIndex, 0);

    gameModel().cfg_Client.set("is_vip", 0);
    gameModel().cfg_Zone[user.zone].set(3, ""); // It renews no offer that was taken.
    open("PanelPay");
    EXPECT_FALSE(app.findText(text(kFirstGift)));
    see("plain");
    close("PanelPay");

    // Raises the level needed for recharging to 99, out of this player's reach, so that no product
    // is offered.
    systemConstant("unlock")["31"].set(0, 99);
    user.vip_Lv = 0;
    open("PanelPay");
    EXPECT_FALSE(app.findName("buy_mon"));
    EXPECT_FALSE(app.findName("previous")->visible());
}

TEST_F(PayJourney, exchangesGoldAndOpensABox)
{
    // Starts at 11 exchanges so that the next one is the twelfth: it costs 60 coins and brings
    // 27,000 gold.
    startGrown([](Player& player) { player.attrs().set("gold_buy_count", 11); });
    const int coins = userModel().coin, gold = userModel().gold;
    announce(MainEvent::BREAK_GOLD);
    app.run(1);
    EXPECT_THAT(textsOn(app, "PanelGoldBuy"), testing::IsSupersetOf({ "60", "27000" }));
    tap(kExchange);
    see("exchanged");
    app.run(2);
    EXPECT_EQ(userModel().coin, coins - 60);
    EXPECT_EQ(userModel().gold, gold + 27'000);
    // Twelve of the twenty exchanges on the bar make 0.6, which passes the boxes at 5 and 10 but
    // not the one at 20.
    EXPECT_NEAR(app.findAll<C_Bar>().back()->shownPercent(), 0.6, 0.001);
    EXPECT_TRUE(app.findName("glow5") && app.findName("glow10") && !app.findName("glow20"));

    tapName("box20");
    EXPECT_TRUE(app.findText(msg(30283, { 20 })));
    see("preview");
    tapClose("PanelShowGifts");
    tapName("box5");
    see("opening");
    // While the box is opening, the exchange button must not react.
    EXPECT_FALSE(app.tapText(text(kExchange)));
    app.run(1);
    close("PanelReward");
    app.run(1);
    // The box pays 100 * 45 + 2000 = 6500 gold on top of the 27,000 from the exchange.
    EXPECT_EQ(userModel().gold, gold + 27'000 + 100 * 45 + 2000);
    // A second tap on the emptied box must send no further request.
    tapName("box5");
    EXPECT_EQ(calls("user.gold_buy_reward"), 1U);
    see("claimed");

    server.refuse("user.gold_buy", { 20556 });
    tap(kExchange);
    tap(kConfirm);
    tapClose("PanelGoldBuy");
    expectAsOnServer();
}

TEST_F(PayJourney, keepsAnExchangeWhoseScreenHasGone)
{
    startGrown();
    open("PanelGoldBuy");
    // The answer is held until the panel has closed. The exchange must still be entered in the
    // player's state, as the server has already carried it out.
    server.http().expect({ .fault = Fault::HoldBack, .at = "user.gold_buy" });
    tap(kExchange);
    close("PanelGoldBuy");
    server.http().releaseAnswers();
    app.run(1);
    EXPECT_EQ(userModel().attrs["gold_buy_count"], 1);
    expectAsOnServer();
}

TEST_F(PayJourney, saysWhyGoldCannotBeExchanged)
{
    startGrown();
    struct Case {
        int lv, vip, count, coins;
        bool canRecharge;
        int says;
    };
    const int most = systemConstant("gold_buy")["buy_max"].toInt();
    // The columns are level, VIP level, exchanges made, coins, whether recharging is open, and the
    // expected message. A low level is named before the lack of coins, and a used-up count before
    // it too. With the same count or too few coins, the message can depend on whether recharging
    // is open.
    const Case cases[] {
        { 5, 0, 0, 99, true, 20588 },
        { 45, 0, 2, 99, true, 30218 },
        { 45, 0, 2, 99, false, 30218 },
        { 45, 15, most, 99, true, 20556 },
        { 45, 0, most, 99, false, 20783 },
        { 45, 0, 1, 9, true, 20482 },
        { 45, 0, 1, 9, false, 20257 },
    };
    ModelUser& user = userModel();
    for (const Case& one : cases) {
        user.lv = one.lv;
        user.vip_Lv = one.vip;
        user.coin = one.coins;
        user.attrs.set("gold_buy_count", one.count);
        systemConstant("unlock")["31"].set(0, one.canRecharge ? 1 : 99);
        // Gives the expected message a text of its own, numbered by the case's place in the array:
        // the third case says "said2". This way the search through the whole screen cannot hit
        // some other text.
        gameModel().returnMsg.set(one.says, "said" + std::to_string(&one - cases));
        open("PanelGoldBuy");
        tap(kExchange);
        EXPECT_THAT(app.dump(), testing::HasSubstr(text(one.says)));
        // This message offers the way to recharging, so it is followed and the panel it opens is
        // closed before the next case.
        if (one.says == kMoreCoins) {
            tap(kConfirm);
            app.run(1);
            close("PanelPay");
        }
        ViewManager::instance().closeAlertAll();
        close("PanelGoldBuy");
    }
    EXPECT_EQ(calls("user.gold_buy"), 0U);

    user.attrs.set("gold_buy_count", 2); // All of today's.
    open("PanelGoldBuy");
    user.vip_Lv = 5; // Recharged at its own question.
    user.coin = 99;
    // Tells the open panel of the new level and coins. The level allows more than two exchanges a
    // day, so the next tap goes through without reopening.
    announce(MainEvent::PAY_UPDATE);
    tap(kExchange);
    EXPECT_EQ(calls("user.gold_buy"), 1U);
}

}
