/*
 * Starts battles from the city or straight from battle data, lets them end, and checks what
 * reaches the server and what the player keeps. The usual path is to fill the campaign model,
 * announce the start, wait for the fight, end it, read the settlement request and leave the result
 * screen. The campaign model has to be ready before the announcement, and a battle must be gone
 * before the next begins, because CommandFight and PanelFight each have one shared instance. Other
 * tests cut this path short with a refusal, a logout or a battle that runs without the server.
 */
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Config.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/FightData.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/game/Game.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/graveore/ModelGraveOre.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "platform/app/Clock.h"
#include "platform/file/Assets.h"
#include "tests/game/Assaults.h"
#include "tests/game/JsonText.h"
#include "tests/journeys/Journey.h"

namespace {

// The code the server is told to refuse with, and also the id of the text that the player then
// sees.
constexpr int kRefusal = 20629;

class JourneyBattle : public Journey {
protected:
    // Puts the campaign model into the state the stage screen would leave behind. The chapter is
    // B01 whatever the stage, and a stage that this chapter does not list gets index 0, since a
    // negative position is raised to it.
    static void choose(int mode, const String& stage)
    {
        ModelPVE& campaign = model<ModelPVE>();
        campaign.type = mode;
        campaign.battleId = "B01";
        campaign.select = userModel().getCombatById(stage);
        campaign.select.set("index", std::max(0, gameModel().cfg_Battle["B01"]["combat"].indexOf(stage)));
    }
    // The team is one hero in front and an empty bench, so nobody can step in.
    void fightFirstStage(Outcome outcome)
    {
        choose(ModelPVE::NORMAL, "C0001");
        announce(MainEvent::START_FIGHT, json(R"({"bid": "B01", "index": 0, "myteam": [["A900"], []]})"));
        fightToEnd(outcome);
    }
    // Notices may lie over the result screen, so they are closed first; the button on the result
    // screen can be tapped only then. Rewards are closed last, and a panel that did not come up is
    // simply passed over.
    void leaveResult()
    {
        app.run(4);
        for (const char* notice : { "PanelRoleLvUp", "PanelRandomShopAlert", "PanelRoleRankUp" })
            closePanel(notice);
        if (isOpen("PanelFightEnd"))
            tapName("return");
        closePanel("PanelReward");
        app.run(1);
    }
    static Game& root() { return static_cast<Game&>(*ViewManager::instance().root()); }
    // The entry is a pair such as ["B02", 0]: a chapter, then how far the player has come in it.
    static int frontier() { return userModel().attrs["combat"][1].toInt(); }
};

}

TEST_F(JourneyBattle, aNewPlayerWinsTheFirstStageAlone)
{
    startToCity();
    const int gold = userModel().gold;
    // Holding the reference keeps this texture object alive, so the comparison at the end is one
    // of identity: a second decoding would yield another object even with equal pixels.
    const Ref<Texture> map = gameModel().assetManager->texture(Config::UI_BG_PVEMAP);
    ASSERT_TRUE(map);
    fightFirstStage(Outcome::AsItComes);
    see("won");
    EXPECT_GT(userModel().gold, gold);
    EXPECT_EQ(frontier(), 1);
    EXPECT_EQ(model<ModelFight>().sign, 1);
    leaveResult();
    EXPECT_EQ(gameModel().assetManager->texture(Config::UI_BG_PVEMAP), map) << "decoded anew";
}

TEST_F(JourneyBattle, aBattleOverTheTurnOfTheDayIsPaidBeforeTheNewLogin)
{
    constexpr int kLoginAgain = 100000;
    startToCity();
    // A mark of the old day. It has to be 0 after the second login, which shows that the player
    // was loaded anew.
    server.withPlayer([](Player& player) { player.attrs().set("energy_buy", 1); });
    const int gold = userModel().gold;
    choose(ModelPVE::NORMAL, "C0001");
    announce(MainEvent::START_FIGHT, json(R"({"bid": "B01", "index": 0, "myteam": [["A900"], []]})"));
    ASSERT_TRUE(waitForFight());
    // The day turns while the fight is running. The settlement must still go through and pay, and
    // only after leaving the result does the call to log in again appear.
    Clock::setNow(Clock::instant({ 2026, 1, 2, 5, 0, 0, 0, 0 }));
    fightToEnd(Outcome::Victory);
    EXPECT_GT(userModel().gold, gold);
    EXPECT_EQ(frontier(), 1);
    leaveResult();
    ASSERT_TRUE(waitFor(kLoginAgain));
    tap(kConfirm);
    ASSERT_TRUE(app.runUntil([this] { return isAtLogin(); }));
    tap(kEnterText);
    ASSERT_TRUE(app.runUntil([this] { return isInCity(); }));
    EXPECT_EQ(userModel().attrs["energy_buy"], 0);
    EXPECT_EQ(frontier(), 1);
}

TEST_F(JourneyBattle, aDefeatPaysNothing)
{
    startToCity();
    const int gold = userModel().gold;
    fightFirstStage(Outcome::Defeat);
    // A lost battle is reported too, once; it just changes neither the gold nor the progress.
    EXPECT_EQ(server.received("user.pk_combat_main").size(), 1U);
    EXPECT_EQ(userModel().gold, gold);
    EXPECT_EQ(frontier(), 0);
}

TEST_F(JourneyBattle, aRefusedSettlementLeadsBackToTheCity)
{
    startToCity();
    // The refusal is arranged before the battle, because the request leaves as soon as the fight
    // has ended.
    server.refuse("user.pk_combat_main", { kRefusal });
    fightFirstStage(Outcome::Victory);
    EXPECT_TRUE(waitFor(kRefusal));
    see("refused");
    tap(kConfirm);
    EXPECT_EQ(frontier(), 0);
    EXPECT_FALSE(PanelFight::instance);
    EXPECT_TRUE(isInCity());
}

TEST_F(JourneyBattle, everyModeOfTheServerEndsWithItsResult)
{
    // One row for each mode. A row without a stage is started by the event for server battles and
    // one with a stage by the ordinary event. The last column lists the keys of the request in
    // their order, each followed by a space. No two rows share a method, which the count of one
    // request further down relies on.
    const struct {
        int mode;
        const char *stage, *start, *music, *method, *keys;
    } cases[] {
        { ModelPVE::DEVIL, "C0001", R"({"bid": "B01", "index": 0})", "fight1", "user.rank_up", "aid sign " },
        { ModelPVE::NORMAL, "C1003", R"({"bid": "B01", "index": 2})", "fight2", "user.pk_combat_main",
            "bid index sign score " },
        { ModelPVE::ADVANCED, "C1003", R"({"bid": "B01", "index": 2})", "fight2", "user.pk_combat_advanced",
            "bid index sign score " },
        { ModelPVE::GRAVE, "C2011", R"({"pid": "P02", "index": 0})", "fight2", "user.pk_combat_cycle",
            "pid index sign score " },
        { ModelPVE::PVP, nullptr, R"({"rank": 20, "ruid": "900020"})", "fight4", "user.pk_combat_pvp",
            "rank ruid sign " },
        { ModelPVE::HELL, nullptr, R"({"stage": 1})", "fight3", "user.pk_combat_hell",
            "my_info target_info sign stage " },
        { ModelPVE::GRAVEORE, nullptr, R"({"target_team_index": 1})", "fight2", "user.pk_combat_grave",
            "target_team_index my_info target_info sign " },
    };
    startGrown([](Player& player) {
        player.attrs().set("combat", json(R"(["B02", 0])"));
        player.attrs().set("combat_advanced", json(R"(["B01", 2])"));
        readyAssaults(player);
    });
    const Value team = json(R"([["A900", "A001", "A002"], ["A003", "A004"]])");
    ModelPVE& campaign = model<ModelPVE>();
    campaign.cycleSel = json(R"({"id": "P02", "gender": 2})");
    campaign.aid = "A001";
    for (const auto& [mode, stage, start, music, method, keys] : cases) {
        SCOPED_TRACE(method);
        // Music of the previous row would otherwise satisfy the search below.
        app.recorded.sounds.clear();
        const Value params = json(start);
        params.set("myteam", team);
        // Rows without a stage still need a selection in the campaign model, so they borrow the
        // first one.
        choose(mode, stage ? stage : "C0001");
        campaign.pvpFight = params;
        userModel().setEmbattleId(team);
        announce(stage ? MainEvent::START_FIGHT : MainEvent::START_FIGHT_SERVER, params);
        ASSERT_TRUE(waitForFight());
        EXPECT_EQ(CommandFight::fightType, mode);
        // Reserves are taken from the back of the list. The bench was given as A003, A004, so it
        // has to be stored the other way round for A003 to come first.
        EXPECT_TRUE(stage || CommandFight::instance->bench1List.back()->id() == "A003")
            << "who steps in first";
        EXPECT_TRUE(std::ranges::any_of(
            app.recorded.sounds, [music](const auto& sound) { return sound.name == music; }));
        EXPECT_TRUE(app.keepsAwake);
        // The rows with a stage run first and may leave loot in the model; a battle without a
        // stage must not show it.
        EXPECT_TRUE(stage || model<ModelFight>().getRewardNum() == 0) << "loot of an earlier battle";
        app.run(3);
        see("mode" + std::to_string(mode));
        fightToEnd();
        ASSERT_EQ(server.received(method).size(), 1U);
        String sent;
        for (const String& key : server.received(method)[0]["params"].keys())
            sent += key + " ";
        // The key "action" closes each request, so the row for the arena has to read "rank ruid
        // sign action ".
        EXPECT_EQ(sent, keys + String("action "));
        leaveResult();
        EXPECT_FALSE(CommandFight::instance);
    }
}

TEST_F(JourneyBattle, theStagesWithSpecialRulesUseThem)
{
    // Each condition is met only once the special rule of its stage is at work. A tick lasts 50
    // milliseconds, so more than 150 of them means the second line still stands after 7.5 seconds.
    const std::pair<const char*, std::function<bool(const CommandFight&)>> cases[] {
        { "C0009", [](auto& fight) { return fight.line == 2 && fight.actionNum > 150; } },
        { "C1007",
            [](auto& fight) {
                return fight.actionNum > 50 && std::ranges::any_of(fight.team2List, &Warrior::canRage);
            } },
        { "C1010", [](auto& fight) { return !fight.dragonIdExtraList.empty() && fight.actionNum > 50; } },
        { "C1011", [](auto& fight) { return fight.extraAvatar && fight.extraAvatar->fightMs > 1000; } },
        { "C1013", [](auto& fight) { return fight.swapTeam == 2 && fight.swapMS < 2000; } },
        { "C1014", [](auto& fight) { return fight.swapTeam == 2 && fight.swapMS < 2000; } },
    };
    startGrown([](Player& player) {
        for (const char* id : { "A900", "A001", "A002" })
            player.hero(id).set("lv", 14);
    });
    for (const auto& [stage, isUsed] : cases) {
        model<ModelPVE>().type = ModelPVE::NORMAL;
        userModel().setEmbattleId(json(R"([["A900", "A001", "A002"], ["A003", "A004"]])"));
        // The battle data is built here and the start message is handed straight to the command,
        // so the server takes no part and the fixed seed makes the run repeatable.
        model<ModelFight>().fightData = FightData::getTestData(stage, ModelPVE::NORMAL);
        root().command()->serverDispatch("start_fight_cycle", json(R"({"data": {"seed": 3}})"));
        ASSERT_TRUE(waitForFight());
        CommandFight::autoMode = CommandFight::kAutoFight;
        EXPECT_TRUE(app.runUntil([&] { return isUsed(*CommandFight::instance); }, 100)) << stage;
        see(stage);
        // There is no result to leave, so the battle is taken down by hand, with a second for it
        // to go before the next stage starts.
        CommandFight::exit();
        app.run(1);
    }
}

TEST_F(JourneyBattle, missingFiguresDoNotHoldUpTheStart)
{
    startGrown();
    AssetManager::recordMissing(folders.path() / "missing");
    userModel().attrs.set("dragon", json(R"({"D01": []})"));
    // Both rows are changed before the battle, as figures are looked up by this name while it is
    // being set up. Neither the enemy nor the dragon can then be loaded.
    for (const Value& row : { gameModel().cfg_Dragon["D01"], gameModel().cfg_Warrior["W001"] })
        row.set("res", "test_nowhere");
    choose(ModelPVE::NORMAL, "C0001");
    announce(MainEvent::START_FIGHT, json(R"({"bid": "B01", "index": 0, "myteam": [["A900"], []]})"));
    ASSERT_TRUE(waitForFight());
    CommandFight& fight = *CommandFight::instance;
    EXPECT_TRUE(app.runUntil([&] { return fight.team2List[0]->healthBar(); })) << "another figure stands in";
    fight.readyDragon("D01");
    // The dragon has to appear and to finish. If the missing figure kept its count above 0, the
    // battle would stay held.
    EXPECT_TRUE(app.runUntil([&] { return fight.dragonNum > 0; }));
    EXPECT_TRUE(app.runUntil([&] { return fight.dragonNum == 0; }));
}

TEST_F(JourneyBattle, aLogoutEndsTheBattleWhereverItStands)
{
    startGrown();
    choose(ModelPVE::NORMAL, "C0001");
    announce(MainEvent::START_FIGHT, json(R"({"bid": "B01", "index": 0, "myteam": [["A900"], []]})"));
    ASSERT_TRUE(waitForFight());
    app.run(4);
    root().EXIT_GAME();
    app.run(5);
    EXPECT_FALSE(CommandFight::instance);
    // Besides the instance, no timer of the fight may be left, or it would go on running after the
    // logout.
    EXPECT_EQ(PanelFight::scheduler().count(), 0U);
    EXPECT_TRUE(server.received("user.pk_combat_main").empty());
}

TEST_F(JourneyBattle, localBattlesEndWithoutTheServer)
{
    startGrown();
    // Starting the game has already sent requests, so the count before the battles is what must
    // stay unchanged.
    const size_t calls = server.received().size();
    for (const Value& start : { Value(0), Value::record() }) { // The tutorial's, and a test.
        // Set before the start, so that no tutorial step interrupts the fight.
        gameModel().cfg_SystemSimple.set("open_guide", 0);
        announce(MainEvent::START_FIGHT, start);
        fightToEnd();
        see("sign");
        EXPECT_NE(CommandFight::instance->winner, 0);
        EXPECT_EQ(server.received().size(), calls);
        CommandFight::exit();
        app.run(1);
        EXPECT_FALSE(PanelFight::instance);
    }
}
