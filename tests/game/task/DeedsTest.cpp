/*
 * Plays one account through two days against the test server and checks that fights, draws,
 * purchases and sign-ins made by some requests show up in the quests, activities and counters
 * returned by others. The requests share one player and one clock, so their order matters. Later
 * expectations count what earlier requests did, and the clock moves once the first day's deeds are
 * done.
 */
#include "platform/app/Clock.h"
#include "tests/game/ServerTest.h"

// The stand-in's quests and activities follow what is done in its other features.
using DeedsTest = ServerTest;

TEST_F(DeedsTest, countForQuestsAndActivitiesUntilTheDayEnds)
{
    enter();
    server.withPlayer([](Player& player) {
        player.gain("gold", 1'000'000);
        player.record().set("lv", 30);
    });
    const auto fight = [this](int index, int sign) {
        const Value stage = Value::record({ { "bid", "B01" }, { "index", index }, { "sign", sign } });
        ask("user.pk_combat_main_init", stage);
        ask("user.pk_combat_main", stage);
    };
    const Value quest = Value::record({ { "type", "combat_main" } });
    const String goal = game.cfg_Task["combat_main"]["content"][0]["need"][0].toText();
    // The need reads like B01#4. The digits after # are the index of the last stage, so the stages
    // before it are won first and the goal stays open.
    const int last = Value(goal.substr(goal.find('#') + 1)).toInt();
    for (int index = 0; index < last; ++index)
        fight(index, 1);
    // The same stage with sign 0 must not fulfil the quest. It is missing from the combat count
    // below as well, which is last + 1 for the indexes 0 to last.
    fight(last, 0);
    EXPECT_TRUE(ask("user.task_done", quest).isNone());
    fight(last, 1);
    EXPECT_EQ(ask("user.task_done", quest)["data"]["task"]["combat_main"].toText(), "1,0,1");

    ask("user.wager", Value::record({ { "wager_id", "w1" }, { "times", 10 } }));
    const Value daily = ask("user.everyday_task_info")["data"]["everyday_task"];
    EXPECT_EQ(daily["combat"][0], last + 1);
    EXPECT_EQ(daily["wager_use"][0], 10);
    const Value draws = Value::record({ { "type", "wager_use" } });
    EXPECT_FALSE(ask("user.everyday_task_done", draws).isNone());
    EXPECT_TRUE(ask("user.everyday_task_done", draws).isNone());

    ask("user.energy_buy");
    EXPECT_EQ(
        ask("user.amass_cost_info")["data"]["amass_cost"]["n"], game.cfg_SystemSimple["energy_price"][0]);
    const String product = game.cfg_Pay.keys().front();
    ask("user.local_pay_test", Value::record({ { "pid", product } }));
    EXPECT_EQ(ask("user.get_coin")["data"]["amass_buy"]["n"], game.cfg_Pay[product][0]);

    EXPECT_EQ(ask("user.check_in")["data"]["check_in"]["n"], 1);
    ask("user.gold_buy");
    // kNow is midnight on 1 January, so 31.5 days later it is noon on 1 February. The month
    // changes with the day, which is why the calendar starts again at m 2, n 1.
    Clock::setNow(kNow + 31.5 * 86'400'000);
    EXPECT_TRUE(ask("user.everyday_task_info").isNone()) << "Only a login begins the new day.";
    const Value exchange = Value::record({ { "type", "gold_buy" } });
    EXPECT_FALSE(ask("user.everyday_task_done", exchange).isNone()) << "Earned on the day before.";
    ask("user.login", Value::record({ { "session_key", "lin" } }));
    EXPECT_EQ(ask("user.everyday_task_info")["data"]["everyday_task"]["wager_use"].toText(), "0,0");
    const Value calendar = ask("user.check_in")["data"]["check_in"];
    EXPECT_EQ(calendar["m"], 2);
    EXPECT_EQ(calendar["n"], 1);
}
