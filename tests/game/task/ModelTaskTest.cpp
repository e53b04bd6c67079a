#include "game/view/panel/task/ModelTask.h"

#include "game/event/MainEvent.h"
#include "platform/app/Clock.h"
#include "tests/game/data/PlayerTest.h"

namespace {

class ModelTaskTest : public PlayerTest {
protected:
    void SetUp() override
    {
        setConstant("unlock", R"({"12": [1], "15": [1]})");
        user.lv = 20;
        user.attrs = json(R"({"combat": ["B03", 5], "combat_advanced": ["B01", 0]})");
        user.avatars = json(R"({"A001": {"rank": 3}, "A002": {"rank": 2}})");
        user.task = Value::record();
        game.onLine = true;
    }
    ModelTask& quests = model<ModelTask>();
};

}

TEST_F(ModelTaskTest, tellsWhichMainQuestsCanBeClaimed)
{
    struct Case {
        const char *kind, *need, *record;
        bool isComplete;
    };
    const Case cases[] = {
        { "combat_main", R"(["B03#4", 1])", "[0, 0, 1]", true },
        { "combat_main", R"(["B03#5", 1])", "[0, 0, 1]", false },
        { "combat_main", R"(["B02#9", 1])", "[0, 0, 1]", true },
        { "battle_main", R"(["B12", 1])", "[0, 0, 1]", false },
        { "battle_main_advanced", R"(["B01", 1])", "[0, 0, 1]", false },
        { "avatar_unlock", R"(["A002", 1])", "[0, 0, 1]", true },
        { "avatar_num_rank", "[2, 2]", "[0, 0, 1]", true },
        { "avatar_num_rank", "[3, 2]", "[0, 0, 1]", false }, { "level_up_v", "20", "[0, 20, 1]", true },
        { "level_up_v", "20", "[0, 20, 0]", false },
        { "level_up_v", "20", "[1, 20, 1]", false }, // The chain is finished.
    };
    for (const Case& one : cases) {
        const Value step = Value::record({ { "need", json(one.need) } });
        game.cfg_Task = Value::record(
            { { one.kind, Value::record({ { "unlock_lv", 20 }, { "content", Value::list({ step }) } }) } });
        user.task = Value::record({ { one.kind, json(one.record) } });
        EXPECT_EQ(quests.getTaskIsComplete(one.kind), one.isComplete) << one.kind << one.need << one.record;
        EXPECT_EQ(quests.checkTaskIsComplete(), one.isComplete) << one.kind;
    }
}

TEST_F(ModelTaskTest, servesMealsWithinTheirHours)
{
    game.cfg_EverydayTask = json(R"({"lunch": {"unlock_lv": [1, 0], "hour": [11, 14]}})");
    user.attrs.set("everyday_task", json(R"({"lunch": [0, 0]})"));
    Value seen;
    const BusListener listener([&](const Value& data) { seen = data; });
    DispatchManager::instance().registerListener(MainEvent::UPDATE_TAG, listener);
    for (const auto& [hour, minute, isServed] : { std::tuple(10, 59, false), std::tuple(11, 0, true),
             std::tuple(13, 59, true), std::tuple(14, 0, false) }) {
        game.serverTime
            = Clock::instant({ .year = 2026, .month = 1, .day = 1, .hour = hour, .minute = minute });
        quests.checkAllTag();
        EXPECT_EQ(seen["tag"].toBool(), isServed) << hour << ":" << minute;
    }
    DispatchManager::instance().unregisterListener(MainEvent::UPDATE_TAG, listener);
}
