/*
 * Follows a purchase from the PAY event through the store to the coins and the reward panel. By
 * default it runs over the local channel and the test server; useStore puts a TestStore in the
 * place of a channel's adapter, which records the request and leaves the answer to the test. While
 * a store is busy, "wait_pay" stands in game.waiting, and every way out has to remove it or the
 * player would stay blocked. The last test sells energy, which is paid with coins and needs no
 * store.
 */
#include "game/base/Shorthand.h"
#include "game/manager/EffectManager.h"
#include "platform/value/ClassRegistry.h"
#include "tests/game/CommandTest.h"

namespace {

// A store that writes down what it is asked for; the test answers in its place.
class TestStore final : public EX_LOCAL {
public:
    // Static, because the factory makes the store and the test has no instance at hand.
    static inline Value asked;
    void buy(const Value& id, PayCall fun, Callback<void()> com) override
    {
        asked = id;
        // Nothing is called back here, so the purchase stays open until the test answers through
        // these.
        payCall = fun;
        comCall = com;
    }
};

class Payment : public CommandTest {
protected:
    Payment() { enterCity(); }
    // The price stands first in the inner list and the description eighth; the zeros and ones
    // between fill the places.
    void buy(double yuan, const char* pid = "p1")
    {
        raise(MainEvent::PAY,
            Value::record({ { "pid", pid },
                { "data",
                    Value::record({ { "data", Value::list({ yuan, 0, 1, 1, 0, 0, 0, "a handful" }) } }) } }));
    }
    void useStore(const char* channel)
    {
        for (const char* adapter :
            { "EX_IOS", "EX_OSKEL", "EX_DESKARO", "EX_GOLVAR", "EX_QUENBY", "EX_HASKIN", "EX_QZ88" })
            registerClass<TestStore>(adapter);
        // Drops the extension in use, so that the next request makes a TestStore for the new
        // channel.
        PlatformFactory::instance().clear();
        game.pf = channel;
    }
};

}

TEST_F(Payment, givesEachStoreWhatItWantsToKnow)
{
    user.uid = "u";
    user.zone = "1-01";
    user.name = "阿灯";
    user.lv = 9;
    // The order number ends in the time, which is why the clock is set back to kNow before each
    // case.
    const String orderId = "u_1-01_p1_" + numberToText(kNow);
    struct Case {
        const char* channel;
        double yuan;
        String arguments; // With commas between.
        bool waits;
    };
    // A yuan buys ten coins, so 6.5 gives 65. Where the price goes out in hundredths, 0.29 has to
    // become 29: the product in floating point lies just under 29, and cutting it off would give
    // 28.
    const Case cases[] = {
        { "qzios", 6, "p1", true },
        { "qzok", 6, "0,6,60元宝,ORDER,1", true },
        { "qzdk", 6.5, "ORDER,65元宝,650,", true },
        { "qzdk", 0.29, "ORDER,2.9元宝,29,", true },
        { "qzgv", 6.5, "6,1-01,元宝,6元购买元宝,65,ORDER", false },
        { "qzquen", 6, "true,6,0,u,阿灯,9,ORDER,,ORDER", true },
        { "qzhaskin", 6, "ORDER,60元宝,a handful,600," + game.serverAddress + "/qzhaskin_notify/", true },
        { "qz88", 6, "", false },
    };
    for (const Case& one : cases) {
        useStore(one.channel);
        app.system.nowMs = kNow;
        game.clearWait();
        DispatchManager::instance().dispatch(MainEvent::PAY,
            Value::record({ { "pid", "p1" },
                { "data",
                    Value::record(
                        { { "data", Value::list({ one.yuan, 0, 1, 1, 0, 0, 0, "a handful" }) } }) } }));
        String asked = TestStore::asked.toText();
        // Replaces the order number wherever it occurs, which is twice for qzquen. The search
        // starts one place further each time, so it moves on past what was replaced.
        for (size_t at = asked.find("u_1-01_p1_"); at != String::npos; at = asked.find("u_1-01_p1_", at + 1))
            asked.replace(at, orderId.size(), "ORDER");
        EXPECT_EQ(asked, one.arguments) << one.channel;
        EXPECT_EQ(std::ranges::count(game.waiting, "wait_pay") == 1, one.waits) << one.channel;
    }
}

TEST_F(Payment, creditsALocalPurchaseAndShowsIt)
{
    const int coins = user.coin;
    // The purchase is recorded on the server first, and then fetched by get_coin with the action
    // "local". Six yuan are 60 coins, doubled to 120.
    buy(6);
    EXPECT_EQ(calls("user.local_pay_test"), 1U);
    EXPECT_EQ(server.received("user.get_coin").back()["params"]["action"], "local");
    EXPECT_EQ(user.coin, coins + 120); // The first one counts twice.
    ASSERT_TRUE(isOpen("PanelReward"));
    EXPECT_EQ(game.title, "购买成功，获得以下物品");
    EXPECT_EQ(game.rewards[0]["count"], 120);
    // The gifts have moved on into game.rewards; left here, they could be shown again with the
    // next purchase.
    EXPECT_TRUE(game.payReward.isEmpty());
    EXPECT_THAT(game.waiting, testing::IsEmpty());
}

TEST_F(Payment, whatTheStoreConfirmsTooLateComesWithTheNextLogin)
{
    const int coins = user.coin;
    // Asks for coins before the server knows of the purchase, so nothing comes. The purchase is
    // then recorded without telling the model, and the login brings the 120.
    raise(MainEvent::PAY_GETCOIN);
    ask("user.local_pay_test", Value::record({ { "pid", "p1" } }));
    EXPECT_EQ(user.coin, coins);
    press("login");
    EXPECT_EQ(user.coin, coins + 120);
}

TEST_F(Payment, letsThePlayerGoOnWhenItFails)
{
    // Begins each case with a new store and an open purchase, checks that the game waits, lets it
    // fail and checks that the wait is gone and no reward shows.
    const auto fail = [&](const char* name, const std::function<void()>& how) {
        useStore("qzdk");
        buy(6);
        EXPECT_FALSE(game.waiting.empty()) << name;
        how();
        answers();
        EXPECT_THAT(game.waiting, testing::IsEmpty()) << name;
        EXPECT_FALSE(isOpen("PanelReward")) << name;
    };
    const auto answer = [](std::string_view kind) {
        // A copy, so the callback stays alive while it runs, whatever happens to the store
        // meanwhile.
        const auto call = PlatformFactory::instance().getExtension()->payCall;
        call(String(kind), {});
    };
    fail("cancelled", [&] { answer(EX_LOCAL::CANCEL); });
    // A cancelled purchase must not ask for coins. This has to be checked before the next case,
    // which does ask.
    EXPECT_EQ(calls("user.get_coin"), 0U);
    fail("refused", [&] {
        server.refuse("user.get_coin", { 20261 });
        answer("DK_SUCCESS");
    });
}

TEST_F(Payment, joinsTheGiftsOfAPurchase)
{
    useStore("qzdk");
    reply("qzdk", {}, json(R"({"syn_data": {"coin": 5}, "pay_first": "x",
        "gifts": [{"rewards_dict": {"coin": 2}}, {"rewards_dict": {"I0001": 1, "gold": 3}}]})"));
    // The gifts are strung together in their order: one entry from the first, two from the second,
    // so gold has index 2.
    EXPECT_EQ(game.payReward.size(), 3);
    EXPECT_EQ(game.payReward[2]["id"], "gold");
    EXPECT_TRUE(user.attrs["pay_first_type"].isNone());
    reply("qzdk", {}, json(R"({"syn_all_data": {"coin": 7, "bag": {"I0001": 3}}})"));
    EXPECT_EQ(user.coin, 7);
    EXPECT_EQ(user.getItemCountById("I0001"), 3);
}

TEST_F(Payment, sellsEnergyAtTheDaysPrice)
{
    user.lv = 1;
    struct Case {
        int bought;
        const char* price; // "" when it sells none.
        int vip = 0, extra = 0;
    };
    // Kept so that the last part of the test can go back to the usual rules.
    const Value rules = systemConstant("energy_config");
    game.cfg_SystemSimple.set("energy_config", json("[300, 1, 6, 300, 12, 10, 120, 60]"));
    game.cfg_Vip["2"].set("energy_buy", 3);
    // Twelve purchases a day are allowed at vip 0, so 11 still has a price and 12 has none. The 3
    // of vip 2 raise that to fifteen: 14 sells, 15 does not. An energy_extra of 120 ends the sale
    // even with nothing bought.
    for (const Case& one : { Case { 0, "20" }, Case { 5, "60" }, Case { 11, "200" }, Case { 12, "" },
             Case { 14, "200", 2 }, Case { 15, "", 2 }, Case { 0, "20", 0, 119 }, Case { 0, "", 0, 120 } }) {
        // Without this the alert of an earlier case would still be the first in the list.
        views.closeAlertAll();
        user.vip_Lv = one.vip;
        user.attrs.set("energy_extra", one.extra);
        user.attrs.set("energy_buy", one.bought);
        raise(MainEvent::BREAK_ENERGY);
        const String text = views.alerts().empty() ? "" : views.alerts()[0].content;
        // This line is what checks the cases without a price, since every text contains the empty
        // one.
        EXPECT_EQ(text.empty(), !*one.price) << one.bought;
        EXPECT_THAT(text, testing::HasSubstr(one.price));
    }
    EXPECT_EQ(EffectManager::instance().lastText(), msg(20284));

    game.cfg_SystemSimple.set("energy_config", rules);
    user.attrs.set("energy_extra", 0);
    const int energy = user.getEnergy();
    user.coin = 100;
    // The server keeps its own count of coins, so its player needs the 100 as well as the model.
    server.withPlayer([](Player& player) { player.gain("coin", 100); });
    raise(MainEvent::BREAK_ENERGY);
    views.alerts()[0].buttons[0]["fun"].call();
    answers();
    EXPECT_EQ(user.attrs["energy_buy"], 1);
    EXPECT_EQ(user.getEnergy(), energy + 60);
}
