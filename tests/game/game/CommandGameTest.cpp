/*
 * Checks how the game answers its central events, from the configuration and the login to the
 * calendar, rewards, shops, sales and sweeps. A test raises an event or hands in a reply, then
 * looks at the open panels, the alerts, the number of requests sent and the player's values. Where
 * the outcome is itself an event, listen() gathers it in heard. No test waits for hours to pass:
 * stored times are moved back instead.
 */
#include "game/base/Shorthand.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/layer/ui/UiLayer.h"
#include "platform/app/Clock.h"
#include "tests/game/CommandTest.h"

namespace {

// 24 * 60 * 60 * 1000.
constexpr double kDayMs = 86'400'000;

class CentralCommand : public CommandTest {
protected:
    // The sum of what the bus raises under a name.
    void listen(std::string_view event)
    {
        m_listeners.emplace_back(event, [this](const Value& data) { heard.push_back(data); });
        // The listener is also kept in m_listeners, because the destructor needs it to unregister.
        DispatchManager::instance().registerListener(event, m_listeners.back().second);
    }
    // The DispatchManager outlives the test, and each listener holds this. One left behind would
    // write into a fixture that no longer exists.
    ~CentralCommand() override
    {
        for (const auto& [event, listener] : m_listeners)
            DispatchManager::instance().unregisterListener(event, listener);
    }
    std::vector<Value> heard;

private:
    // The names are views and own no text, so listen() may only be given strings that outlive the
    // fixture, such as the MainEvent constants.
    std::vector<std::pair<std::string_view, BusListener>> m_listeners;
};

}

TEST_F(CentralCommand, comesFromTheConfigurationThroughTheLoginIntoTheCity)
{
    EXPECT_EQ(user.zone, "1-12"); // The newest one.
    enterCity();
    ASSERT_TRUE(root->_uiLayer);
    EXPECT_EQ(user.leader, "A900");
    EXPECT_TRUE(PlatformFactory::instance().getExtension()->isEnterGame);
    EXPECT_EQ(server.received("user.login").back()["params"]["session_key"], "lin");

    // The login itself has asked once, so the counts below start from 1.
    EXPECT_EQ(calls("user.syn_red_point"), 1U);
    raise(MainEvent::CHECK_GET_MSG); // Too early.
    EXPECT_EQ(calls("user.syn_red_point"), 1U);
    // Puts the last request 300,001 ms into the past, one millisecond more than five minutes.
    game.mailTime -= 5 * 60'000 + 1;
    raise(MainEvent::CHECK_GET_MSG);
    EXPECT_EQ(calls("user.syn_red_point"), 2U);
    game.mailTime -= kDayMs;
    raise(MainEvent::BREAK_ENERGY); // By the day's count, which only a login renews.
    EXPECT_EQ(calls("user.syn_red_point"), 3U);
}

TEST_F(CentralCommand, needsAnAccountOnlyOnLine)
{
    PanelRegistry::instance().remove("PanelLogin");
    LocalStore::setString(LocalStore::LOGIN_ID, "", false);
    press("login");
    EXPECT_EQ(calls("user.login"), 0U);
    // The press is the same as before; only onLine differs, and now it leads into the city.
    game.onLine = false;
    press("login");
    EXPECT_EQ(user.leader, "A900");
    EXPECT_TRUE(root->_uiLayer);
}

TEST_F(CentralCommand, asksForTheConfigurationAgainWhenItWasRefused)
{
    server.refuse("sys.get_config", { 10000, "维护中" });
    press("getconfig");
    ASSERT_EQ(views.alerts().size(), 1U);
    EXPECT_EQ(views.alerts().back().content, "维护中");
    // Counted after the refusal, so the refused request is already included.
    const size_t before = calls("sys.get_config");
    // Taken out before closeAlertAll() removes the alert that holds it.
    const Value again = views.alerts().back().buttons[0]["fun"];
    views.closeAlertAll();
    again.call();
    answers();
    EXPECT_EQ(calls("sys.get_config"), before + 1);
}

TEST_F(CentralCommand, asksForTheConfigurationAgainWhenAnotherMessageReplacesTheRefusal)
{
    server.refuse("sys.get_config", { 10000, "维护中" });
    press("getconfig");
    const size_t before = calls("sys.get_config");
    showNotice("别的事");
    // Asks for more than before and not for an exact number, since it stops at the first new
    // request.
    EXPECT_TRUE(app.runUntil([&] { return calls("sys.get_config") > before; }));
}

TEST_F(CentralCommand, opensTheCalendarOrTheActivitiesOnceADay)
{
    // A fixed moment, so that yesterday and today do not depend on when the test runs.
    Clock::setNow(Clock::instant({ 2026, 1, 2, 8, 0, 0, 0, 0 }));
    enterCity();
    user.lv = 10;
    game.cfg_CheckIn = json(R"({"1": [{}, {}]})");
    const Value openDay = json(R"({"m": 1, "n": 0, "had_normal": false, "had_vip": false})");
    const Value doneDay = json(R"({"m": 1, "n": 1, "had_normal": true, "had_vip": true})");
    struct Case {
        const char* name;
        double storedMs; // 0: never.
        bool wasShown;
        // A reference to openDay or doneDay, which both outlive the loop.
        const Value& today;
        const char* opens;
    };
    // Only a record that is both of today and shown keeps everything shut. Yesterday's with show
    // true opens the calendar, and so does today's with show false. Once both had_ flags are set
    // there is nothing left to sign, and the activities open instead.
    for (const Case& one : { Case { "first time", 0, false, openDay, "PanelSign" },
             Case { "yesterday", game.serverTime - kDayMs, true, openDay, "PanelSign" },
             Case { "today", game.serverTime, true, openDay, "" },
             Case { "today, not shown", game.serverTime, false, openDay, "PanelSign" },
             Case { "checked in", 0, false, doneDay, "PanelActivity" } }) {
        LocalStore::setObject(LocalStore::SIGNANDACTIVITY,
            one.storedMs > 0
                ? Value::record({ { "show", one.wasShown }, { "date", Value::date(one.storedMs) } })
                : Value());
        // The previous case may have used this up, so it is set again for each.
        game.isCheckSign = true;
        user.attrs.set("check_in", one.today);
        // The activity ends a day from now, so it is still running in every case.
        game.cfg_PloySystemSimple = Value::record({ { "show_action", Value::list({ "chess" }) },
            { "chess", Value::record({ { "end_time", Value::date(game.serverTime + kDayMs) } }) } });
        raise(MainEvent::UPDATE_VIEW_OPENCLOSE, Value::record({ { "p", nullptr }, { "cl", "PanelPVE" } }));
        for (const char* panel : { "PanelSign", "PanelActivity" }) {
            // One side is a String, so the texts are compared and not the pointers. An empty opens
            // matches neither name, which demands that both panels stay shut.
            EXPECT_EQ(isOpen(panel), panel == String(one.opens)) << one.name << ": " << panel;
            views.closePanel(panel);
            // Coming home again must not bring back what was just closed.
            raise(MainEvent::UPDATE_INITHOME);
            EXPECT_FALSE(isOpen(panel)) << one.name << ", again";
        }
    }
}

TEST_F(CentralCommand, showsRewardsAndLeavesOutWhatWasSpent)
{
    enterCity();
    raise(MainEvent::SHOW_REWARD,
        json(R"({"title": "礼物", "data": [{"id": "gold", "count": -5}, {"id": "I0001", "count": 0}]})"));
    // Counts of -5 and 0 leave nothing to show, so no panel opens, though the title is taken over
    // all the same.
    EXPECT_FALSE(isOpen("PanelReward"));
    EXPECT_EQ(game.title, "礼物");
    raise(MainEvent::SHOW_REWARD,
        json(R"({"data": [{"id": "gold", "count": -5}, {"id": "coin", "count": 3}]})"));
    EXPECT_TRUE(isOpen("PanelReward"));
    EXPECT_EQ(game.title, "");
    ASSERT_EQ(game.rewards.size(), 1);
    EXPECT_EQ(game.rewards[0]["id"], "coin");

    raise(MainEvent::SHOW_GIFTS, json(R"({"title": "?", "data": [{"id": "gold", "count": 1}]})"));
    // The gifts replace the earlier rewards; added to them, they would make 2.
    EXPECT_EQ(game.rewards.size(), 1);
    EXPECT_EQ(game.rewards[0]["id"], "gold");
}

TEST_F(CentralCommand, keepsWhatNobodyAskedForFromCoveringATutorial)
{
    struct Notice final : PanelBase {
        std::string_view type() const override { return PANEL_THREE; }
    };
    PanelRegistry::instance().add("PanelVipLevelUp", [](const Value&) { return make<Notice>(); });
    enterCity();
    auto& tutorial = model<ModelGuide>();
    tutorial.guide = make<Guide>("HEROES", 0, 0);
    raise(MainEvent::UPDATE_VIPLEVELUP);
    EXPECT_FALSE(isOpen("PanelVipLevelUp"));
    raise(MainEvent::BREAK_ENERGY);
    ASSERT_FALSE(views.alerts().empty());
    EXPECT_TRUE(views.alerts().back().isSys) << "Under the mask nobody could answer it.";
    tutorial.skipGuide();
    // The notice was held back, not dropped, and opens in the step after the tutorial ends.
    app.step();
    EXPECT_TRUE(isOpen("PanelVipLevelUp"));
}

TEST_F(CentralCommand, opensTheShopOfTheMerchantWhoHasArrived)
{
    enterCity();
    listen(MainEvent::SHOW_SHOP);
    // Only 101 and 102 lead to a shop. The building is forgotten in all four cases, so a later
    // check cannot open the shop a second time.
    for (const auto& [building, shop] : { std::pair(101, "shop_dog"), std::pair(102, "shop_businessmen"),
             std::pair(13, ""), std::pair(-1, "") }) {
        heard.clear();
        game.openShopId = building;
        raise(MainEvent::CHECK_SHOP_ISOPEN);
        // No event heard counts as an empty name, which is what the last two pairs expect.
        EXPECT_EQ(heard.empty() ? "" : heard[0]["type"].toText(), shop);
        EXPECT_EQ(game.openShopId, -1);
    }
    heard.clear();
    ModelGuide& tutorial = model<ModelGuide>();
    tutorial.guide = tutorial.newGuide("A", 5);
    game.openShopId = 101;
    raise(MainEvent::CHECK_SHOP_ISOPEN);
    EXPECT_TRUE(heard.empty()) << "A shop would cover what the tutorial points at.";
}

TEST_F(CentralCommand, buysSellsAndTakesOnlyOnce)
{
    enterCity();
    const int gold = user.gold, cans = user.getItemCountById("I0001");
    const Value sale = json(R"({"items": {"I0001": 2}})");
    // Dispatched directly, with answers() only after both, so the second sale comes while the
    // first is still unanswered. Exactly two cans may go, not four.
    DispatchManager::instance().dispatch(MainEvent::SELL_ITEM, sale);
    DispatchManager::instance().dispatch(MainEvent::SELL_ITEM, sale); // A double tap.
    answers();
    EXPECT_EQ(calls("user.item_sell"), 1U);
    EXPECT_EQ(user.getItemCountById("I0001"), cans - 2);
    EXPECT_GT(user.gold, gold);

    raise(MainEvent::GET_THIEF);
    EXPECT_TRUE(isOpen("PanelReward"));
    EXPECT_EQ(user.attrs["thief"]["num"], 1);
    game.sneakReward = true;
    // An empty reply must leave the flag alone; only one that brings thief clears it.
    reply("thief", {}, {});
    EXPECT_TRUE(game.sneakReward) << "Nothing came for the box.";
    reply("thief", {}, Value::record({ { "thief", user.attrs["thief"] } }));
    EXPECT_FALSE(game.sneakReward);
}

TEST_F(CentralCommand, countsSweepsForTheDailyQuests)
{
    enterCity();
    // Three sweeps in mode 0 count for combat alone, in mode 1 for both quests.
    for (const auto& [mode, combat, elite] : { std::tuple(0, 3, 0), std::tuple(1, 3, 3) }) {
        // Without this reset, combat would reach 6 in the second round.
        user.attrs.set("everyday_task", json(R"({"combat": [0, 0], "combat_advanced": [0, 0]})"));
        reply("combat_sweep",
            Value::record({ { "bid", "B01" }, { "index", 2 }, { "type", mode }, { "num", 3 } }),
            json(R"({"rewards": [], "exp_items": {}, "combat_info_count": [1, 2]})"));
        EXPECT_EQ(user.attrs["everyday_task"]["combat"][0], combat);
        EXPECT_EQ(user.attrs["everyday_task"]["combat_advanced"][0], elite);
    }
    // The pair [1, 2] from the reply must have been stored with the chapter; this is its second
    // number.
    EXPECT_EQ(user.attrs["combat_info"]["B01"][1]["count"][1], 2);
}
