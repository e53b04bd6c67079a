/*
 * Plays battles from their start to their settlement and checks what remains afterwards: the open
 * panels, the fight layer, the fight and stage models, and the player's daily counters. Some tests
 * go the whole way, raising START_FIGHT and then CLOSE_FIGHT; others hand a single server reply to
 * its action with reply(), with no battle on screen. Models and user live as long as one test, so
 * cases that run in a loop share them, and each round has to put back whatever the next one reads.
 */
#include "game/base/Shorthand.h"
#include "game/manager/BusListeners.h"
#include "game/utils/Tools.h"
#include "game/view/layer/ui/UiLayer.h"
#include "game/view/panel/shop/ModelRandomShop.h"
#include "tests/game/CommandTest.h"

namespace {

// In the city, before the first stage of the campaign.
class BattleSettlement : public CommandTest {
protected:
    BattleSettlement()
    {
        enterCity();
        pve.type = ModelPVE::NORMAL;
        choose("B01", 0);
        // Set after enterCity(), so that nothing the login brings can replace it. With both
        // numbers at 0, a test can compare the first one with an absolute count.
        user.attrs.set("everyday_task", json(R"({"combat": [0, 0], "pvp": [0, 0], "hell": [0, 0]})"));
    }
    // battleId and select must name the same stage, so both are set together. The index has to
    // exist in the chapter's combat list, since the stage's id is looked up there.
    void choose(const char* chapter, int index)
    {
        pve.battleId = chapter;
        pve.select
            = Value::record({ { "id", game.cfg_Battle[chapter]["combat"][index] }, { "index", index } });
    }
    // As from the map through the stage and the formation.
    void start()
    {
        // The event alone would leave no panels behind the battle, and isAtStage() needs
        // PanelPVECombat to come back to.
        for (const char* panel : { "PanelPVE", "PanelPVECombat", "PanelEmbattle" })
            views.showPanel(panel);
        raise(MainEvent::START_FIGHT, json(R"({"bid": "B01", "index": 0, "myteam": [["A900"], []]})"));
    }
    // Bid and index repeat those of start(). Sign 1 is a win and 0 a loss; the score is 3 either
    // way, so the request to the server can be recognised by it.
    void finish(int sign)
    {
        raise(MainEvent::CLOSE_FIGHT,
            Value::record({ { "bid", "B01" }, { "index", 0 }, { "sign", sign }, { "score", 3 } }));
    }
    // The stage panel alone proves little: the formation or the battle could still be there with
    // it.
    bool isAtStage() const
    {
        return isOpen("PanelPVECombat") && !isOpen("PanelEmbattle") && !root->_fightLayer;
    }

    // References, so that the tests read what the commands write and not a copy from the setup.
    ModelPVE& pve = model<ModelPVE>();
    ModelFight& fight = model<ModelFight>();
};

}

TEST_F(BattleSettlement, leadsFromTheStageThroughTheResultBackToTheStage)
{
    // The loss must come first, because the daily counter is not reset between rounds: it stays 0
    // after the loss and becomes 1 after the win. The other way round, the loss would find 1 and
    // fail.
    for (const auto& [sign, wins] : { std::pair(0, 0), std::pair(1, 1) }) {
        start();
        ASSERT_TRUE(root->_fightLayer);
        EXPECT_NE(fight.fightData->seed, 0);
        EXPECT_THAT(game.waiting, testing::IsEmpty());
        EXPECT_FALSE(isOpen("PanelPVECombat"));

        // Taken before the settlement, so that the money shown can be compared with the gold that
        // really arrived.
        const int gold = user.gold;
        finish(sign);
        EXPECT_EQ(server.received("user.pk_combat_main").back()["params"]["score"], 3);
        EXPECT_TRUE(isOpen("PanelFightEnd"));
        EXPECT_EQ(fight.money, user.gold - gold);
        EXPECT_EQ(fight.money > 0, wins == 1);
        EXPECT_EQ(user.attrs["everyday_task"]["combat"][0], wins);
        EXPECT_EQ(pve.m_isPlayMc, wins == 1);

        // CLOSE_FIGHT comes twice in a battle fought to its end. The one from finish() carries a
        // sign and opens the result; this one carries only fight.
        raise(MainEvent::CLOSE_FIGHT, json(R"({"fight": 1})"));
        views.closePanel("PanelFightEnd");
        EXPECT_TRUE(isAtStage());
        views.closeAllPanel(true);
    }
}

TEST_F(BattleSettlement, neverLeavesThePlayerOnAnEmptyBattle)
{
    struct Case {
        const char* name;
        // The lambdas refer to lost and to the fixture, which is fine as long as they are called
        // inside this loop.
        std::function<void()> end;
        bool tells;
    };
    const Value lost = json(R"({"fight": 0})");
    for (const Case& one : {
             // The refusal is set up before the event, because the event is what sends the
             // request.
             Case { "refused", [&] { server.refuse("user.pk_combat_main", { 20629 }), finish(1); }, true },
             Case { "quit", [&] { raise(MainEvent::CLOSE_FIGHT, lost); }, false },
             Case { "refused to quit",
                 [&] { server.refuse("user.pk_combat_out", { 20629 }), raise(MainEvent::CLOSE_FIGHT, lost); },
                 true },
         }) {
        start();
        ASSERT_TRUE(root->_fightLayer) << one.name;
        one.end();
        EXPECT_TRUE(isAtStage()) << one.name;
        EXPECT_FALSE(fight.isFight) << one.name;
        // A plain quit says nothing; a refusal must be told exactly once.
        ASSERT_EQ(views.alerts().size(), one.tells ? 1U : 0U) << one.name;
        // The box must come after the UI layer among root's children, or the city would lie over
        // it.
        for (const auto& alert : views.alerts())
            EXPECT_GT(root->childIndex(*alert.box), root->childIndex(*root->_uiLayer));
        // The next case counts its alerts from zero.
        views.closeAlertAll();
        views.closeAllPanel(true);
    }
}

TEST_F(BattleSettlement, leavesTheBattleFromTheMessageOfAnErrorCode)
{
    start();
    // Set by hand, so that the last check can see it being cleared.
    pve.m_playStarMc = true;
    reply(
        "close_fight_normal", json(R"({"sign": 1})"), json(R"({"error_code": 20629, "combat": ["B09", 1]})"));
    ASSERT_EQ(views.alerts().size(), 1U);
    // The reply also names B09, but with an error code its progress must not be taken over.
    EXPECT_EQ(user.attrs["combat"][0], "B01");
    EXPECT_FALSE(isOpen("PanelFightEnd"));
    // Calls what the message's button would call; only that leads out of the battle.
    views.alerts()[0].buttons[0]["fun"].call();
    EXPECT_TRUE(isAtStage());
    EXPECT_FALSE(pve.m_playStarMc) << "Nothing was won.";
}

TEST_F(BattleSettlement, leavesTheBattleWhenAnotherMessageReplacesThatOfTheErrorCode)
{
    start();
    reply("close_fight_normal", json(R"({"sign": 1})"), json(R"({"error_code": 20629})"));
    // The message alone must not end the battle yet, or the check below would prove nothing.
    ASSERT_FALSE(isAtStage());
    showNotice("别的事");
    EXPECT_TRUE(app.runUntil([this] { return isAtStage(); }));
}

TEST_F(BattleSettlement, lightsTheDailyQuestsOnceTheBattleThatCompletesOneIsLeft)
{
    user.lv = 40;
    game.cfg_EverydayTask = json(R"({"combat": {"need": 3}})");
    const Value lit = Value::list();
    BusListeners listeners;
    // The lambda holds a copy of lit, yet what it pushes is found by the check below, because
    // copies of a Value share one list.
    listeners.add(MainEvent::UPDATE_TAG, { root.get(), [lit](const Value& dot) {
                                              if (dot["tag"])
                                                  lit.push(dot["id"]);
                                          } });
    for (const bool isComplete : { false, true }) {
        // The quest needs 3. Quitting adds nothing, so 2 stays short of it and 3 is already
        // enough.
        user.attrs["everyday_task"]["combat"].set(0, isComplete ? 3 : 2);
        start();
        // Drops what was lit while the battle started; only the leaving counts.
        lit.clear();
        raise(MainEvent::CLOSE_FIGHT, json(R"({"fight": 0})"));
        EXPECT_EQ(lit.holds("tag_everydaytask"), isComplete);
        views.closeAllPanel(true);
    }
}

TEST_F(BattleSettlement, anErrorCodeOpensNoResultInHellOrAMineEither)
{
    for (const char* action : { "close_fight_hell", "close_fight_grave" }) {
        views.closeAlertAll();
        reply(action, json(R"({"sign": 1})"), json(R"({"error_code": 20629})"));
        EXPECT_EQ(views.alerts().size(), 1U) << action;
        EXPECT_FALSE(isOpen("PanelFightEnd"));
    }
}

TEST_F(BattleSettlement, onlyABattleOfTheServerIsLeftThroughIt)
{
    start();
    raise(MainEvent::CLOSE_FIGHT, json(R"({"fight": 0})"));
    EXPECT_TRUE(isAtStage());
    EXPECT_EQ(calls("user.pk_combat_out"), 1U);
    EXPECT_FALSE(fight.isFight);
    EXPECT_THAT(game.waiting, testing::IsEmpty());

    raise(MainEvent::START_FIGHT, 0); // The tutorial's.
    EXPECT_EQ(fight.fightData->id, "CGUIDE");
    EXPECT_EQ(pve.type, ModelPVE::GUIDE);
    // The server never heard of this battle, so the number of pk_combat_out calls must stay at 1.
    raise(MainEvent::CLOSE_FIGHT, json(R"({"fight": -1})"));
    EXPECT_FALSE(fight.isFight);
    EXPECT_EQ(calls("user.pk_combat_out"), 1U);
}

TEST_F(BattleSettlement, aLogoutWhileABattleLoadsEndsIt)
{
    fight.fightData = make<FightData>();
    root->command()->serverDispatch("start_fight_cycle", json(R"({"data": {"seed": 5}})"));
    EXPECT_TRUE(fight.isFight);
    root->EXIT_GAME();
    // Called only after the logout, so whatever was still under way arrives when the game is
    // already gone.
    answers();
    EXPECT_FALSE(root->_fightLayer);
    EXPECT_FALSE(root->_uiLayer);
    EXPECT_FALSE(game.isClearGamed);
    EXPECT_TRUE(app.findText(Tools::getLanguageStr(20009)));
}

TEST_F(BattleSettlement, movesTheFrontierOnlyByItsOwnStage)
{
    struct Case {
        int index, reached;
        bool isPlayed;
    };
    // The player stands at stage 2. Winning 2 and reaching 3 moves the frontier; winning 2 and
    // staying at 2 does not, nor does winning 1 again.
    for (const Case& one : { Case { 2, 3, true }, Case { 2, 2, false }, Case { 1, 2, false } }) {
        user.attrs.set("combat", json(R"(["B01", 2])"));
        pve.m_playStarMc = true;
        choose("B01", one.index);
        reply("close_fight_normal",
            Value::record({ { "bid", "B01" }, { "index", one.index }, { "sign", 1 } }),
            Value::record({ { "combat", Value::list({ "B01", one.reached }) } }));
        // On failure the two numbers are printed together: 23 means index 2, reached 3.
        EXPECT_EQ(pve.m_isPlayMc, one.isPlayed) << one.index << one.reached;
        EXPECT_EQ(pve.m_playStarMc, one.isPlayed);
        EXPECT_EQ(fight.money, 0); // No gold came.
    }
}

TEST_F(BattleSettlement, showsTheChapterThatThePlayerMayEnter)
{
    struct Case {
        const char* opened;
        int lv;
        const char* shown;
    };
    // Level 8 is enough for B02, level 7 is not. With B03 opened at level 17, B02 is shown
    // although B01 was just played, so the fallback is not simply the last chapter played.
    for (const Case& one :
        { Case { "B02", 8, "B02" }, Case { "B02", 7, "B01" }, Case { "B03", 17, "B02" } }) {
        user.lv = one.lv;
        choose("B01", 7);
        reply("close_fight_normal", json(R"({"bid": "B01", "index": 7, "sign": 1})"),
            Value::record({ { "combat", Value::list({ one.opened, 0 }) }, { "combat_info_nbid", one.opened },
                { "combat_info_ninfo", Value::record() } }));
        EXPECT_TRUE(pve.m_changeToMap);
        EXPECT_EQ(pve.battleId, one.shown);
        EXPECT_EQ(pve.m_selectBattle["battle_id"], one.shown);
    }
}

TEST_F(BattleSettlement, countsTheDailyQuestsOfEachMode)
{
    struct Case {
        const char* action;
        const char* quest;
        int sign, counted;
    };
    // A pvp battle counts even when lost, hell counts with sign 1 or 2, and a normal stage does
    // not count with sign 2.
    for (const Case& one : { Case { "close_fight_pvp", "pvp", 0, 1 }, Case { "close_fight_pvp", "pvp", 1, 1 },
             Case { "close_fight_hell", "hell", 0, 0 }, Case { "close_fight_hell", "hell", 1, 1 },
             Case { "close_fight_hell", "hell", 2, 1 }, Case { "close_fight_normal", "combat", 2, 0 } }) {
        user.attrs["everyday_task"][one.quest].set(0, 0);
        reply(one.action, Value::record({ { "sign", one.sign } }), Value::record());
        EXPECT_EQ(user.attrs["everyday_task"][one.quest][0], one.counted) << one.action << one.sign;
    }
}

TEST_F(BattleSettlement, startsWhatTheServerDescribes)
{
    pve.type = ModelPVE::PVP;
    pve.pvpFight = json(R"({"rank": 7, "ruid": "u7"})");
    views.showPanel("PanelEmbattle");
    // Without a seed and init_data there is no battle to start: the reply only renews the rank,
    // and the formation stays open.
    reply("start_fight_pvp", {}, json(R"({"pk_ranks": [1, 2], "current_rank": 12})")); // The rival has moved.
    EXPECT_FALSE(fight.isFight);
    EXPECT_TRUE(isOpen("PanelEmbattle"));
    EXPECT_EQ(user.current_rank, 12);
    EXPECT_EQ(pve.type, ModelPVE::PVP);

    reply("start_fight_pvp", {}, json(R"({"seed": 9, "init_data": {"id": "CPVP", "seed": 9, "scene": []}})"));
    EXPECT_TRUE(fight.isFight);
    EXPECT_EQ(fight.fightData->seed, 9);
    // The rank of the chosen rival, not the 12 that the first reply brought for the player.
    EXPECT_EQ(pve.pvpRank, 7);
}

TEST_F(BattleSettlement, comesBackFromTheRankUpNotice)
{
    start();
    // Changed only after start(), which runs as a normal stage. In this mode the way back ends at
    // the formation, which isAtStage() would not accept.
    pve.type = ModelPVE::DEVIL;
    reply("close_fight_rankup", json(R"({"sign": 1})"), Value::record());
    ASSERT_TRUE(isOpen("PanelRoleRankUp"));
    views.closePanel("PanelRoleRankUp");
    EXPECT_FALSE(root->_fightLayer);
    EXPECT_TRUE(isOpen("PanelEmbattle"));
}

TEST_F(BattleSettlement, announcesEachDragonThatJoins)
{
    game.cfg_Dragon["D02"].set("res", "D12"); // The figure of none in the table.
    reply("close_fight_normal", json(R"({"sign": 0})"),
        json(R"({"dragon": {"D01": []}, "dragon_ids": ["D01", "D02"]})"));
    const String text = model<ModelRandomShop>().desc;
    EXPECT_EQ(std::ranges::count(text, '\n'), 2);
    EXPECT_EQ(model<ModelRandomShop>().id, "D02");
    EXPECT_EQ(game.openShopId, ModelRandomShop::kDragon);
    // Two dragons joined, so closing the first notice must bring up the second.
    views.closePanel("PanelRandomShopAlert");
    EXPECT_TRUE(isOpen("PanelRandomShopAlert"));
}

TEST_F(BattleSettlement, leadsANewPlayerFromTheTutorialBattleToTheIntro)
{
    // enterCity() has already given the player a leader; without one he counts as new.
    user.leader.clear();
    game.cfg_SystemSimple.set("begin_fight_guide", -1);
    raise(MainEvent::START_FIGHT, 0);
    ASSERT_TRUE(root->_fightLayer);
    raise(MainEvent::CLOSE_FIGHT, json(R"({"fight": -1})"));
    EXPECT_TRUE(isOpen("PanelMoive"));
    EXPECT_FALSE(root->_fightLayer);
}
