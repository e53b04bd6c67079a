#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/panel/graveore/ModelGraveOre.h"
#include "game/view/panel/hell/ModelHellScene.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "tests/game/JsonText.h"
#include "tests/journeys/Journey.h"

namespace {

class ResultJourney : public Journey {
protected:
    ResultJourney() { startGrown(); }

    void show(int mode, int sign, const char* step, double seconds = 1.2)
    {
        const Value team = json(R"([["A900", "A001", "A002"], ["A003", "A004"]])");
        model<ModelPVE>().type = mode;
        model<ModelFight>().sign = sign;
        model<ModelFight>().teams = team;
        userModel().setEmbattleId(team);
        showPanel("PanelFightEnd");
        app.run(seconds);
        see(step);
    }
    void close() { closePanel("PanelFightEnd"); }
};

}

TEST_F(ResultJourney, ofTheCampaign)
{
    ModelFight& fight = model<ModelFight>();
    fight.star = 3;
    fight.roleExp = 12;
    fight.money = 480;
    fight.rewards
        = json(R"({"I0001": 2, "I0002": 1, "I0003": 1, "I4001": 3, "I4002": 1, "I2001": 1, "I4101": 1})");
    fight.exps = Value::list();
    for (const char* id : { "A900", "A001", "A002", "A003", "A004" })
        fight.exps.push(Value::record({ { "id", id }, { "up", fight.exps.size() % 2 }, { "exp", 30 },
            { "preexp", 60 }, { "premaxexp", 80 } }));
    model<ModelPVE>().select = json(R"({"id": "C1003", "avatar_exp": 30})");
    show(ModelPVE::NORMAL, 1, "opening", 2.9);
    app.run(2);
    see("victory");
    close();

    fight.roleExp = 0;
    fight.rewards = json(R"({"I4001": 3})");
    show(ModelPVE::GRAVE, 1, "dungeon", 2.5);
    close();
    show(ModelPVE::NORMAL, 0, "defeat");
    close();
    show(ModelPVE::ADVANCED, 2, "time-out");
    close();

    announce(
        MainEvent::SHOW_GIFTS, json(R"({"title": "消费满500", "costId": "coin", "title2": "可得", "data": [
        {"id": "I2001", "count": 5}, {"id": "coin", "count": 50}, {"id": "A005", "count": 1},
        {"id": "I4002", "count": 3}, {"id": "gold", "count": 20000}]})"));
    app.run(0.3);
    see("gifts");
}

TEST_F(ResultJourney, aRealVictoryBringsALevelAndLeadsBack)
{
    server.withPlayer(
        [](Player& player) { player.gain("exp", userModel().getExpMax() - userModel().exp - 1); });
    ModelPVE& campaign = model<ModelPVE>();
    campaign.battleId = "B01";
    campaign.select = campaign.getCombatInfoByID("C1003", ModelPVE::NORMAL);
    const Value team = json(R"([["A900", "A001", "A002"], ["A003", "A004"]])");
    userModel().setEmbattleId(team);
    announce(MainEvent::START_FIGHT,
        Value::record({ { "bid", "B01" }, { "index", campaign.select["index"] }, { "myteam", team } }));
    fightToEnd(Outcome::Victory);
    ASSERT_TRUE(app.runUntil([this] { return isOpen("PanelRoleLvUp"); }));
    see("level");
    app.tap({ 320, usualHeight() / 2 });
    app.run(0.3);
    see("victory");
    closePanel("PanelRandomShopAlert");
    tapName("return");
    EXPECT_FALSE(isOpen("PanelFightEnd"));
    EXPECT_TRUE(isInCity());
}

TEST_F(ResultJourney, ofTheOtherModes)
{
    ModelPVE& arena = model<ModelPVE>();
    arena.pvpOldRank = 120;
    arena.pvpRank = 87;
    arena.pvpUp = true;
    arena.pvpMark = 20;
    arena.pvpCoin = 15;
    show(ModelPVE::PVP, 1, "arena");
    close();

    arena.signType = 1;
    model<ModelGraveOre>().robSuccess = true;
    userModel().attrs.set("grave_battle", json(R"({"rob_output": {"horcrux_money": 40, "gold": 7121},
        "my_status": {"A001": {"hpp": 0, "mpp": 0}, "A002": {"hpp": 400, "mpp": 700}}})"));
    show(ModelPVE::GRAVEORE, 0, "robbery");
    close();

    model<ModelHellScene>().currentFloor = 7;
    show(ModelPVE::HELL, 1, "hell");
}
