/*
 * Checks which main quests and daily activities the task model lists, sorts and marks as
 * claimable, and how wins move them on. The tests write what the model reads: quest tables in
 * game, progress records in user, and the server time. A main quest's record holds the step
 * reached, the progress in it and whether it is open. The step picks an entry of the table's
 * content, and its need is held against the progress or the player's own state.
 */
#include "game/view/panel/task/ModelTask.h"

#include "game/event/MainEvent.h"
#include "platform/app/Clock.h"
#include "platform/file/Assets.h"
#include "tests/game/data/PlayerTest.h"

namespace {

class ModelTaskTest : public PlayerTest {
protected:
    void SetUp() override
    {
        setConstant("unlock", R"({"12": [1], "15": [1]})");
        user.lv = 20;
        user.attrs = json(R"({"combat": ["B03", 5], "combat_advanced": ["B02", 5]})");
        user.avatars = json(R"({"A001": {"rank": 3}, "A002": {"rank": 2}})");
        user.task = Value::record();
        game.onLine = true;
    }
    // Joins the types with commas, so one comparison covers both which rows are listed and their
    // order.
    static String kinds(const Value& rows)
    {
        const Value found = Value::list();
        for (const Value& row : rows.items())
            found.push(row["type"]);
        return found.toText();
    }
    // Bound while the fixture is built, before SetUp fills user and game, so the model must not
    // keep copies of them from its creation.
    ModelTask& quests = model<ModelTask>();
};

}

TEST_F(ModelTaskTest, tellsWhichMainQuestsCanBeClaimed)
{
    struct Case {
        const char *kind, *need, *record;
        bool isComplete;
    };
    // The player's position names the stage to fight next: at B03, 5 the stage B03#4 is behind and
    // B03#5 is not. In the current chapter combat_main_advanced needs the stage passed and the
    // wins as well. combat_main_times_advanced goes by the wins, so 2 of 3 on B01#2 is not enough.
    const Case cases[] = {
        { "combat_main", R"(["B03#4", 1])", "[0, 0, 1]", true },
        { "combat_main", R"(["B03#5", 1])", "[0, 0, 1]", false },
        { "combat_main", R"(["B02#9", 1])", "[0, 0, 1]", true },
        { "battle_main", R"(["B12", 1])", "[0, 0, 1]", false },
        { "battle_main_advanced", R"(["B01", 1])", "[0, 0, 1]", true },
        { "battle_main_advanced", R"(["B02", 1])", "[0, 0, 1]", false },
        { "combat_main_advanced", R"(["B01#8", 3])", "[0, 0, 1]", true }, // The chapter is left behind.
        { "combat_main_advanced", R"(["B02#4", 3])", "[0, 3, 1]", true },
        { "combat_main_advanced", R"(["B02#4", 3])", "[0, 2, 1]", false },
        { "combat_main_advanced", R"(["B02#5", 3])", "[0, 3, 1]", false },
        { "combat_main_times_advanced", R"(["B02#5", 3])", "[0, 3, 1]", true },
        { "combat_main_times_advanced", R"(["B01#2", 3])", "[0, 2, 1]", false },
        { "avatar_unlock", R"(["A002", 1])", "[0, 0, 1]", true },
        { "avatar_num_rank", "[2, 2]", "[0, 0, 1]", true },
        { "avatar_num_rank", "[3, 2]", "[0, 0, 1]", false }, { "level_up_v", "20", "[0, 20, 1]", true },
        { "level_up_v", "20", "[0, 20, 0]", false },
        { "level_up_v", "20", "[1, 20, 1]", false }, // The chain is finished.
    };
    for (const Case& one : cases) {
        const Value step = Value::record({ { "need", json(one.need) } });
        // The player's level is exactly unlock_lv, which suffices. With a single step in content,
        // a record at step 1 is past the end.
        game.cfg_Task = Value::record(
            { { one.kind, Value::record({ { "unlock_lv", 20 }, { "content", Value::list({ step }) } }) } });
        user.task = Value::record({ { one.kind, json(one.record) } });
        EXPECT_EQ(quests.getTaskIsComplete(one.kind), one.isComplete) << one.kind << one.need << one.record;
        EXPECT_EQ(quests.checkTaskIsComplete(), one.isComplete) << one.kind;
    }
}

TEST_F(ModelTaskTest, countsWinsOfTheStageThatTheStepNames)
{
    const struct {
        void (ModelTask::*count)(const String& chapter, int index, int times) const;
        const char* kind;
        // The step names B01#2, so three wins at index 2 are added and wins at index 3 are not.
        // The two advanced methods also need isOpen to be 1.
        int index, isOpen, counted;
    } cases[] = {
        { &ModelTask::updateTask, "combat_main_times", 2, 0, 3 }, // It counts before its offer, too.
        { &ModelTask::updateTask, "combat_main_times", 3, 1, 0 },
        { &ModelTask::updateCombatmainadvance, "combat_main_advanced", 2, 1, 3 },
        { &ModelTask::updateCombatmainadvance, "combat_main_advanced", 2, 0, 0 },
        { &ModelTask::updateCombatmaintimesadvance, "combat_main_times_advanced", 2, 1, 3 },
        { &ModelTask::updateCombatmaintimesadvance, "combat_main_times_advanced", 2, 0, 0 },
        { &ModelTask::updateCombatmaintimesadvance, "combat_main_times_advanced", 3, 1, 0 },
    };
    for (const auto& [count, kind, index, isOpen, counted] : cases) {
        game.cfg_Task = Value::record({ { kind, json(R"({"content": [{"need": ["B01#2", 9]}]})") } });
        user.task = Value::record({ { kind, Value::list({ 0, 0, isOpen }) } });
        (quests.*count)("B01", index, 3);
        EXPECT_EQ(user.task[kind][ModelTask::kProgress], counted) << kind << index << isOpen;
    }
}

TEST_F(ModelTaskTest, servesMealsWithinTheirHours)
{
    game.cfg_EverydayTask = json(R"({"lunch": {"unlock_lv": [1, 0], "hour": [11, 14]}})");
    user.attrs.set("everyday_task", json(R"({"lunch": [0, 0]})"));
    Value seen;
    const BusListener listener([&](const Value& data) { seen = data; });
    DispatchManager::instance().registerListener(MainEvent::UPDATE_TAG, listener);
    // The first hour is included and the last is not: 11:00 serves lunch, 14:00 no longer does.
    for (const auto& [hour, minute, isServed] : { std::tuple(10, 59, false), std::tuple(11, 0, true),
             std::tuple(13, 59, true), std::tuple(14, 0, false) }) {
        game.serverTime
            = Clock::instant({ .year = 2026, .month = 1, .day = 1, .hour = hour, .minute = minute });
        quests.checkAllTag();
        EXPECT_EQ(seen["tag"].toBool(), isServed) << hour << ":" << minute;
    }
    // The listener writes to the local seen, and the dispatcher outlives this test, so the
    // listener has to be taken off here.
    DispatchManager::instance().unregisterListener(MainEvent::UPDATE_TAG, listener);
}

TEST_F(ModelTaskTest, listsCompleteStepsFirstAndLeavesOutWhatIsNotOnOffer)
{
    AssetManager::recordMissing({}); // These quests have no texts.
    // Two of the six are listed at first. Among the others, avatar_num has run through its one
    // step, rank_up_use wants level 21, and combat_main_times waits for avatar_num. The complete
    // wager_use goes before level_up, which has 20 of 30, although its index is higher.
    game.cfg_Task = json(R"({
        "level_up": {"index": 3, "content": [{"need": 30}]},
        "wager_use": {"index": 7, "content": [{"need": 2}]},
        "avatar_num": {"index": 1, "content": [{"need": 1}]},
        "rank_up_use": {"index": 2, "unlock_lv": 21, "content": [{"need": 1}]},
        "battle_main": {"index": 4, "content": [{"need": ["B77", 1]}]},
        "combat_main_times": {"index": 5, "content": [{"need": ["B01#2", 3], "condition": ["avatar_num", 1]}]}})");
    user.task = json(R"({"level_up": [0, 20, 1], "wager_use": [0, 2, 1], "avatar_num": [1, 0, 1],
        "rank_up_use": [0, 0, 1], "battle_main": [0, 0, 1], "combat_main_times": [0, 0, 1]})");
    EXPECT_EQ(kinds(quests.mainRows()), "wager_use,level_up");

    // Step 2 is beyond the 1 in the condition, so combat_main_times joins with index 5, behind
    // level_up with 3. The win at stage 3 leaves its progress alone. Three wins at stage 2
    // complete it, and among complete quests index 5 goes before 7.
    user.task["avatar_num"].set(ModelTask::kStep, 2);
    quests.updateTask("B01", 3);
    EXPECT_EQ(kinds(quests.mainRows()), "wager_use,level_up,combat_main_times");
    quests.updateTask("B01", 2, 3);
    EXPECT_EQ(kinds(quests.mainRows()), "combat_main_times,wager_use,level_up");
}

TEST_F(ModelTaskTest, listsOneMealByTheDevicesHour)
{
    // In TZ, CST-8 means eight hours ahead of UTC. Taking 8 off the hour below cancels this: hour
    // 10 gives kNow plus two hours, which the device shows as 10:00.
    setenv("TZ", "CST-8", 1);
    const struct {
        int hour;
        const char *claimed, *meal;
        bool isServed;
    } cases[] { { 10, "", "lunch", false }, { 12, "", "lunch", true }, { 12, "lunch", "supper", false },
        { 14, "", "supper", false }, { 23, "", "midnight_food", true }, { 23, "midnight_food", "", false } };
    for (const auto& [hour, claimed, meal, isServed] : cases) {
        game.serverTime = kNow + (hour - 8) * 3'600'000.0;
        user.attrs.set(
            "everyday_task", json(R"({"lunch": [0, 0], "supper": [0, 0], "midnight_food": [0, 0]})"));
        user.attrs["everyday_task"][claimed].set(ModelTask::kIsClaimed, 1);
        const Value rows = quests.dailyRows();
        EXPECT_EQ(kinds(rows), meal) << hour;
        // Once midnight_food is claimed the list is empty, and its rows[0] must count as not
        // claimable.
        EXPECT_EQ(quests.isDailyRowClaimable(rows[0]), isServed) << hour;
    }
}

TEST_F(ModelTaskTest, listsGiftsOnlyForThoseWhoHaveEarnedThem)
{
    user.attrs.set("everyday_task", json(R"({"combat": [5, 0], "vip_sweep": [0, 0], "mon_card": [0, 0]})"));
    EXPECT_EQ(kinds(quests.dailyRows()), "combat");
    user.vip_Lv = 3;
    user.attrs.set("mon_card", Value::date(kNow));
    EXPECT_EQ(kinds(quests.dailyRows()), "vip_sweep,mon_card,combat");
    EXPECT_EQ(quests.dailyAmount("vip_sweep", 10), 40);
    // The card holds up to and including its date; one millisecond later its row is gone.
    game.serverTime = kNow + 1;
    EXPECT_EQ(kinds(quests.dailyRows()), "vip_sweep,combat");
}
