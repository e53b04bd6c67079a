/*
 * Opens the battle result panel in one mode after another and compares the texts and pictures on
 * it with the values put into the models. Two of the tests fill the models by hand and call
 * show(), which opens the panel on that data, then read it and close it before the next mode. The
 * models keep their values from one show() to the next, so a step sets just what differs, and
 * leftovers serve as proof that a mode ignores them. The remaining test reaches the panel by
 * fighting a real battle and follows it back to the city.
 */
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/utils/Config.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/panel/graveore/ModelGraveOre.h"
#include "game/view/panel/hell/ModelHellScene.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "tests/game/JsonText.h"
#include "tests/journeys/Glances.h"
#include "tests/journeys/Journey.h"

using testing::AllOf;
using testing::Contains;
using testing::IsEmpty;
using testing::Not;

namespace {

constexpr int kPlayerFull = 20951, kFull = 20147, kSameRank = 20635, kReward = 20089, kOldRank = 30228;
constexpr int kFloor = 35105;

class ResultJourney : public Journey {
protected:
    ResultJourney() { startGrown(); }

    // Set the other model values before calling this, as the panel opens here. In these tests sign
    // 1 is a victory, 0 a defeat and 2 a time-out.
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
    std::vector<String> texts() const { return textsOn(app, "PanelFightEnd"); }
    void expectTexts(const std::vector<String>& expected) const
    {
        // Other texts may stand on the panel and order does not matter, but a value listed twice
        // would need two matching texts.
        EXPECT_THAT(texts(), testing::IsSupersetOf(expected));
    }
    int pictures(std::string_view texture) const { return countPictures(app, "PanelFightEnd", texture); }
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
    // The size is read before the push, so up runs 0, 1, 0, 1, 0: A001 and A003 rise, which gives
    // the two level-up pictures expected below.
    for (const char* id : { "A900", "A001", "A002", "A003", "A004" })
        fight.exps.push(Value::record({ { "id", id }, { "up", fight.exps.size() % 2 }, { "exp", 30 },
            { "preexp", 60 }, { "premaxexp", 80 } }));
    model<ModelPVE>().select = json(R"({"id": "C1003", "avatar_exp": 30})");
    show(ModelPVE::NORMAL, 1, "opening", 2.9);
    app.run(2);
    see("victory");
    // The plain 2 and 3 are the counts of I0001 and I4001.
    expectTexts({ "+12", "+30", "+480", "2", "3" });
    EXPECT_EQ(pictures(Config::UI_BG_STARBIG), 3);
    EXPECT_EQ(pictures(Config::UI_BG_LVUP_ICON), 2);
    EXPECT_EQ(pictures("ui_bg_goldbuybox_0002"), 0) << "All boxes are open.";
    close();

    fight.roleExp = 0;
    fight.rewards = json(R"({"I4001": 3})");
    show(ModelPVE::GRAVE, 1, "dungeon", 2.5);
    expectTexts({ text(kPlayerFull), text(kFull), "+480", "3" });
    // fight.star is still 3 from the campaign, so this shows that the dungeon draws no stars.
    EXPECT_EQ(pictures(Config::UI_BG_STARBIG), 0);
    close();
    show(ModelPVE::NORMAL, 0, "defeat");
    EXPECT_EQ(pictures("ui_bg_iswin_0001"), 1);
    // Money and rewards are still in the model, so an empty list means that a defeat hides them.
    EXPECT_THAT(texts(), IsEmpty());
    close();
    show(ModelPVE::ADVANCED, 2, "time-out");
    EXPECT_EQ(pictures("ui_bg_timeout0000"), 1);
    EXPECT_THAT(texts(), IsEmpty());
    close();

    announce(
        MainEvent::SHOW_GIFTS, json(R"({"title": "消费满500", "costId": "coin", "title2": "可得", "data": [
        {"id": "I2001", "count": 5}, {"id": "coin", "count": 50}, {"id": "A005", "count": 1},
        {"id": "I4002", "count": 3}, {"id": "gold", "count": 20000}]})"));
    app.run(0.3);
    see("gifts");
    // The order counts here: both titles, then gold and coin, then the hero, then the items,
    // although the data came mixed.
    EXPECT_THAT(textsOn(app, "PanelShowGifts"),
        testing::ElementsAre(
            "消费满500", "可得", "银钱 ×20000", "元宝 ×50", "纪火 ×1", "阿芦的灯纸 ×5", "桐花灯油 ×3"));
}

TEST_F(ResultJourney, aRealVictoryBringsALevelAndLeadsBack)
{
    // Leaves one point missing to the next level, so the smallest gain in battle is enough: with
    // 30 of 100 it adds 69.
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
    app.run(0.6);
    see("level");
    // The level panel has opened over the result, and this tap has to put it away first.
    app.tap({ 320, usualHeight() / 2 });
    app.run(0.3);
    see("victory");
    closePanel("PanelRandomShopAlert");
    app.run(2);
    expectTexts({ "+" + campaign.select["exp"].toText(), "+" + campaign.select["gold"].toText() });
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
    expectTexts({ msg(kOldRank, { 120 }), "87", text(kReward), "20", "15" });
    EXPECT_EQ(pictures(Config::UI_BG_HIGHT), 1);
    close();

    // The rank now equals pvpOldRank, and with mark and coin at 0 the reward heading has to go
    // too.
    arena.pvpRank = 120;
    arena.pvpUp = false;
    arena.pvpMark = arena.pvpCoin = 0;
    show(ModelPVE::PVP, 0, "arena-lost");
    EXPECT_THAT(texts(), AllOf(Contains(text(kSameRank)), Not(Contains(text(kReward)))));
    EXPECT_EQ(pictures(Config::UI_BG_HIGHT) + pictures(Config::UI_BG_UP0), 0);
    close();

    arena.signType = 1;
    model<ModelGraveOre>().robSuccess = true;
    // A001 has no hpp left and A002 has 400, so one fighter is marked as killed; those without a
    // status are not.
    userModel().attrs.set(
        "grave_battle", json(R"({"rob_output": {"horcrux_money": 40, "moondust": 3, "gold": 7121},
        "my_status": {"A001": {"hpp": 0, "mpp": 0}, "A002": {"hpp": 400, "mpp": 700}}})"));
    show(ModelPVE::GRAVEORE, 0, "robbery");
    expectTexts({ "+7121", "+40", "+3" });
    EXPECT_EQ(pictures(Config::UI_BG_KILLED), 1);
    close();
    // The loot stays in grave_battle and sign is 0 both times, so robSuccess alone turns the
    // amounts into +0.
    model<ModelGraveOre>().robSuccess = false;
    show(ModelPVE::GRAVEORE, 0, "robbery-failed");
    EXPECT_THAT(texts(), AllOf(Contains("+0"), Not(Contains(testing::AnyOf("+7121", "+40", "+3")))));
    close();

    model<ModelHellScene>().currentFloor = 7;
    show(ModelPVE::HELL, 1, "hell");
    EXPECT_THAT(texts(), Contains(msg(kFloor, { 7 })));
    // One bar for each of the five fighters that show() lines up.
    EXPECT_EQ(pictures("bar1"), 5);
}
