#include "tests/journeys/Journey.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/manager/ViewManager.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/ItemReward.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/everydaytask/PanelEverydayTask.h"
#include "game/view/panel/main/bottom/ItemMenu.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/task/ItemQuest.h"
#include "game/view/panel/task/ModelTask.h"
#include "platform/app/Clock.h"
#include "tests/journeys/Glances.h"

namespace {

constexpr int kCancel = 20060, kMainTab = 20042, kDailyTab = 20043;
constexpr double kHourMs = 3'600'000;

class QuestJourney : public Journey {
protected:
    QuestJourney() { Clock::setNow(kNow + 12 * kHourMs); }

    void openQuests()
    {
        if (!ViewManager::instance().getMenuTag())
            tapName("menu");
        app.run(1);
        tapName("menu_12");
        app.run(1.5);
    }
    void openCalendar()
    {
        tapName("menu_30");
        app.run(1);
    }
    void tapBeside()
    {
        app.tap({ 320, 250 });
        app.run(1);
    }
    void claim(const char* kind)
    {
        tapName(kind);
        app.run(0.5);
        ASSERT_TRUE(isOpen("PanelReward")) << kind;
        tap(kConfirm);
    }
    void scrollTo(const String& kind)
    {
        const auto list = app.findAll<PanelEverydayTask>().at(0)->_list;
        const int row = ModelTask::placeOf(model<ModelTask>().everytask, kind);
        list->setScrollY(std::min(row * ItemQuest::kHeight, list->maxScrollY()));
        app.run(1);
    }
    void leave(const char* screen) // By a touch on its way out.
    {
        for (const auto& panel : app.findAll<PanelBase>()) {
            if (panel->className() != screen)
                continue;
            if (panel->_close && panel->_close->visible())
                tap(*panel->_close);
            else
                tapName("back");
        }
        app.run(1.5);
    }
    static std::vector<String> kinds(const Value& rows)
    {
        std::vector<String> found;
        for (const Value& row : rows.items())
            found.push_back(row["type"].toText());
        return found;
    }
};

}

TEST_F(QuestJourney, claimsMainQuestsStepByStep)
{
    startGrown([](Player& player) {
        player.record()["task"].set("battle_main", Value::list({ 1, 0, 1 }));
        player.record().set("vip_lv", 0);
        player.record().set("vip_exp", 0);
    });
    openQuests();
    see("main");
    const Value rows = model<ModelTask>().task;
    EXPECT_TRUE(app.findName("tasktag"));

    const int gold = userModel().gold;
    tapName("combat_main");
    app.run(0.5);
    see("reward");
    EXPECT_THAT(textsOn(app, "PanelReward"), testing::IsSupersetOf({ "50000", "3" }));
    tap(kConfirm);
    EXPECT_EQ(userModel().gold, gold + 50'000);
    EXPECT_EQ(kinds(rows).back(), "combat_main"); // Its next step is still to be done.

    const auto order = kinds(rows);
    claim("battle_main");
    EXPECT_EQ(kinds(rows), order); // Its next step is done too.
    tapName("level_up_v");
    app.run(1);
    see("vip");
    EXPECT_TRUE(isOpen("PanelVipLevelUp")) << "Its gift is a VIP level.";
    closePanel("PanelVipLevelUp");
    tap(kConfirm);
    claim("level_up_v");
    EXPECT_EQ(userModel().vip_Exp, gameModel().cfg_Vip[2]["need_exp"]) << "The level brings its points.";
    EXPECT_THAT(kinds(rows), testing::Not(testing::Contains("level_up_v")));

    server.refuse("user.task_done", { 20126 });
    const auto before = kinds(rows);
    tapName("battle_main");
    tap(kConfirm);
    app.run(1);
    EXPECT_EQ(kinds(rows), before);
    ViewManager::instance().closePanel("PanelTask");
    app.run(1);
    EXPECT_FALSE(ViewManager::instance().checkScene());
}

TEST_F(QuestJourney, aListIsFilledThoughTheAnswerToAnEarlierOneIsLate)
{
    startGrown();
    server.http().expect({ .fault = Fault::HoldBack, .at = "user.task_info" });
    openQuests();
    gameModel().clearWait(); // As when a comment is refused.
    leave("PanelTask");
    openQuests();
    EXPECT_TRUE(app.findAll<ItemQuest>().empty());
    server.http().releaseAnswers();
    app.run(1);
    EXPECT_FALSE(app.findAll<ItemQuest>().empty());
}

TEST_F(QuestJourney, keepsTheDailyTabFromBeginners)
{
    startGrown([](Player& player) {
        player.record().set("lv", 5);
        player.record().set("task", Value::record());
        player.attrs().set("combat", Value::list({ "B01", 2 }));
    });
    model<ModelTask>().tableIndex = ModelTask::kDailyTab;
    openQuests();
    tap(kDailyTab);
    EXPECT_EQ(lastToast(), msg(30141, { 6 }));
    EXPECT_FALSE(isOpen("PanelEverydayTask"));
    see("beginner");
    tapName("level_up");
    EXPECT_EQ(lastToast(), text(20126));
    EXPECT_TRUE(server.received("user.task_done").empty());
}

TEST_F(QuestJourney, claimsDailyQuests)
{
    startGrown([](Player& player) {
        player.attrs()["everyday_task"]["combat"].set(0, 6);
        player.attrs().set("mon_card", Value::date(kNow + 24 * kHourMs));
    });
    openQuests();
    tap(kDailyTab);
    app.run(1.5);
    see("daily");
    const Value rows = model<ModelTask>().everytask;
    const int coins = userModel().coin;
    claim("mon_card");
    EXPECT_EQ(userModel().coin, coins + 120);
    claim("lunch");
    EXPECT_EQ(kinds(rows).at(5), "supper");
    const int sandals = userModel().getItemCountById("I4200");
    claim("vip_sweep");
    EXPECT_EQ(userModel().getItemCountById("I4200"), sandals + 60);
    EXPECT_TRUE(app.findName("everytag"));
    claim("combat");
    EXPECT_FALSE(app.findName("everytag"));
    see("claimed");

    tap(kMainTab);
    app.run(1);
    EXPECT_TRUE(app.findName("battle_main"));
}

TEST_F(QuestJourney, aClaimLeavesTheOtherRowsAndANewLevelReachesItsOwn)
{
    startGrown([](Player& player) {
        const Value table = player.tables()["task"], quests = Value::record();
        for (const String& kind : table.keys())
            quests.set(kind, Value::list({ table[kind]["content"].size(), 0, 1 }));
        quests.set("battle_main", Value::list({ 0, 1, 1 }));
        quests.set("combat_main_advanced", Value::list({ 0, 1, 0 })); // Waits for the chapter's.
        quests.set("level_up", Value::list({ 4, 29, 1 }));
        player.record().set("lv", 29);
        player.record().set("exp", player.constant("up_exp")["30"].toInt() - 1);
        player.record().set("task", quests);
        player.attrs().set("combat_advanced", Value::list({ "B01", 5 }));
    });
    openQuests();
    claim("battle_main");
    EXPECT_FALSE(app.findName("combat_main_advanced")) << "What a claim opens shows at the next opening.";
    leave("PanelTask");
    openQuests();
    EXPECT_TRUE(app.findName("combat_main_advanced"));

    const auto level = [] {
        const Value rows = model<ModelTask>().task;
        return rows[ModelTask::placeOf(rows, "level_up")]["current_num"].toInt();
    };
    EXPECT_EQ(level(), 29);
    tapName("combat_main_advanced");
    app.run(1);
    EXPECT_TRUE(isOpen("PanelRoleLvUp"));
    EXPECT_EQ(level(), 30);
}

TEST_F(QuestJourney, aMealThatIsOverCallsNoLonger)
{
    Clock::setNow(kNow + 14 * kHourMs - 120'000);
    startGrown();
    userModel().task = Value::record();
    userModel().attrs.set("everyday_task", Value::record({ { "lunch", Value::list({ 0, 0 }) } }));
    const auto calls = [this] { return app.find<ItemMenu>("menu_12")->tag(); };
    app.run(2);
    EXPECT_TRUE(calls());
    for (int second = 0; second < 120; ++second)
        app.step(1);
    EXPECT_FALSE(calls());
}

TEST_F(QuestJourney, everyLinkLeadsToItsScreenAndBack)
{
    const std::pair<String, const char*> links[] {
        { "combat", "PanelPVE" },
        { "skill_up", "PanelRoleList" },
        { "wager_use", "PanelOpenAward" },
        { "gold_buy", "PanelGoldBuy" },
        { "combat_advanced", "PanelPVE" },
        { "pvp", "PanelPVP" },
        { "universe_use", "PanelBingo" },
        { "pve_cycle", "PanelGrave" },
        { "hell", "PanelHellMain" },
        { "horcrux_exp", "PanelHorcrux" },
        { "grave", "PanelGraveOre" },
    };
    startGrown();
    openQuests();
    tap(kDailyTab);
    app.run(1.5);
    for (const auto& [kind, screen] : links) {
        SCOPED_TRACE(kind);
        scrollTo(kind);
        tapName("go_" + kind);
        app.run(1.5);
        ASSERT_TRUE(isOpen(screen)) << layers();
        if (kind.starts_with("combat")) {
            EXPECT_EQ(model<ModelPVE>().type, kind == "combat" ? ModelPVE::NORMAL : ModelPVE::ADVANCED);
        }
        see(kind);
        leave(screen);
        EXPECT_FALSE(isOpen(screen));
        ASSERT_TRUE(isOpen("PanelEverydayTask")) << layers();
    }
    see("back");
    leave("PanelTask");
    EXPECT_FALSE(ViewManager::instance().checkScene());
}

TEST_F(QuestJourney, checksInAndClaimsTheDoubleOnceItIsEarned)
{
    startGrown([](Player& player) { player.attrs()["check_in"].set("n", 18); }); // Twice from VIP level 6.
    EXPECT_TRUE(hasDot(app, "menu_30"));
    openCalendar();
    see("calendar");
    tapName("day_18");
    app.run(0.5);
    see("reward");
    EXPECT_FALSE(hasDot(app, "menu_30"));
    EXPECT_EQ(app.findAll<ItemReward>().size(), 2u);
    EXPECT_EQ(userModel().getItemCountById("I2012"), 5);
    tap(kConfirm);
    see("pending");
    tapName("day_18");
    EXPECT_EQ(ViewManager::instance().alerts().at(0).content, msg(10085, { 6 }));
    tap(kCancel);
    EXPECT_TRUE(server.received("user.check_in_vip").empty());

    server.withPlayer([](Player& player) { player.record().set("vip_lv", 6); });
    userModel().vip_Lv = 6;
    tapName("day_18");
    app.run(0.5);
    EXPECT_EQ(app.findAll<ItemReward>().size(), 1u);
    EXPECT_EQ(userModel().getItemCountById("I2012"), 10);
    tap(kConfirm);
    tapName("day_18");
    EXPECT_EQ(lastToast(), text(10023));

    for (const char* day : { "day_0", "day_2", "day_6", "day_8" }) {
        tapName(day);
        EXPECT_TRUE(isOpen("PanelSignData"));
        see(day);
        tapBeside();
        EXPECT_FALSE(isOpen("PanelSignData"));
    }
    tap(20101);
    see("rules");
    tapBeside();
    EXPECT_FALSE(isOpen("PanelSignState"));
    EXPECT_TRUE(isOpen("PanelSign"));
}

TEST_F(QuestJourney, showsTheHeroOfACheckIn)
{
    startGrown([](Player& player) {
        player.attrs()["check_in"].set("n", 6);
        player.record()["avatars"].erase("A012");
    });
    openCalendar();
    tapName("day_6");
    app.run(2);
    see("hero");
    EXPECT_TRUE(isOpen("PanelOpenAwardAvatar"));
    EXPECT_EQ(app.findAll<ItemReward>().at(0)->data()["id"], "A012");
    EXPECT_TRUE(userModel().avatars.has("A012"));
}

TEST_F(QuestJourney, keepsTheRewardOfAMonthThatTheTableLacks)
{
    startGrown();
    openCalendar();
    server.changeReplies([](const String&, const Value& data) {
        data["check_in"].set("m", 13);
        return data;
    });
    const int gold = userModel().gold;
    tapName("day_0");
    EXPECT_FALSE(isOpen("PanelSignInfo"));
    EXPECT_EQ(userModel().gold, gold + 10'000);
}
