/*
 * Plays the result screen of a fight and what follows it. A test fills ModelFight, ModelPVE and
 * the user first, then show opens PanelFightEnd, and running the clock lets boxes open and notices
 * appear. Tapping "return" through leave closes the screen and brings up what is still due:
 * rewards, a defeat, a shop or the map. The gift panel is tested apart from this and opens on its
 * own event.
 */
#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/view/control/C_Button.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/panel/fight/ItemFightEndGiftSprite.h"
#include "game/view/panel/fight/ItemIconExp.h"
#include "game/view/panel/fight/PanelFightEnd.h"
#include "game/view/panel/hell/ModelHellScene.h"
#include "game/view/panel/pve/ItemShowGifts.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/pve/PanelShowGifts.h"
#include "game/view/panel/roleinfo/PanelRoleLvUp.h"
#include "game/view/panel/shop/ModelRandomShop.h"
#include "tests/game/CommandTest.h"

namespace {

class ResultScreen : public CommandTest {
protected:
    ResultScreen()
    {
        registerPanel<PanelFightEnd>("PanelFightEnd");
        registerPanel<PanelRoleLvUp>("PanelRoleLvUp");
        registerPanel<PanelShowGifts>("PanelShowGifts");
        // Bare panels serve here, since the tests at most ask whether these two are open.
        for (const char* name : { "PanelHellFightFail", "PanelGraveCombat" })
            PanelRegistry::instance().add(name, [](const Value&) {
                const auto panel = make<PanelBase>();
                panel->setType(PanelBase::PANEL_TWO);
                return panel;
            });
        enterCity();
        campaign().select = json(R"({"id": "C1003", "avatar_exp": 20})");
    }

    ModelFight& fight() { return model<ModelFight>(); }
    ModelPVE& campaign() { return model<ModelPVE>(); }
    void show(int mode, int sign)
    {
        campaign().type = mode;
        fight().sign = sign;
        showPanel("PanelFightEnd");
    }
    void leave() { ASSERT_TRUE(app.tapName("return")); }
    long openBoxes() const
    {
        return std::ranges::count_if(
            app.findAll<ItemFightEndGiftSprite>(), [](const auto& box) { return box->isOpened(); });
    }
};

}

TEST_F(ResultScreen, opensOneBoxAfterTheOtherAndScrollsFromTheSixth)
{
    fight().rewards
        = json(R"({"I0001": 1, "I0002": 1, "I0003": 1, "I0004": 1, "I0005": 1, "I4001": 1, "I4002": 1})");
    show(ModelPVE::NORMAL, 1);
    // The cast is unchecked and relies on the strip standing exactly two levels above a box.
    const auto strip
        = static_cast<ScrollContainer*>(app.findAll<ItemFightEndGiftSprite>()[0]->parent()->parent());
    app.run(2.3);
    EXPECT_EQ(openBoxes(), 0);
    app.run(1);
    EXPECT_EQ(openBoxes(), 5);
    EXPECT_EQ(strip->scrollX(), 0);
    // Scrolling by hand stays off while boxes are still opening and comes back once all seven are
    // open.
    EXPECT_EQ(strip->horizontalPolicy(), ScrollPolicy::Off);
    app.run(0.7);
    EXPECT_EQ(openBoxes(), 7);
    // Five boxes open without any scrolling; the sixth and the seventh each move the strip on by
    // one box and the gap of 8.
    EXPECT_NEAR(strip->scrollX(), 2 * (ItemFightEndGiftSprite::kWidth + 8), 1);
    EXPECT_NE(strip->horizontalPolicy(), ScrollPolicy::Off);
}

TEST_F(ResultScreen, leavesNothingRunningBehind)
{
    fight().rewards = json(R"({"I0001": 1, "I0002": 1, "I0003": 1})");
    // A900 gets an icon despite a premaxexp of 0, while A999, which carries nothing but an id,
    // gets none.
    fight().exps = json(R"([{"id": "A900", "exp": 5, "preexp": 0, "premaxexp": 0}, {"id": "A999"}])");
    fight().star = 3;
    show(ModelPVE::NORMAL, 1);
    EXPECT_EQ(app.findAll<ItemIconExp>().size(), 1U);
    // A weak reference, so that the test itself does not keep the box alive.
    const Weak<ItemFightEndGiftSprite> box = app.findAll<ItemFightEndGiftSprite>()[0];
    // In the test above no box is open at 2.3 s and five are at 3.3 s, so this moment aims at the
    // midst of the opening.
    app.run(2.45);
    leave();
    EXPECT_FALSE(isOpen("PanelFightEnd"));
    // The box is let go by the next step. A timer or movement that still held it would show here
    // as a live reference.
    app.step();
    EXPECT_FALSE(box);
}

TEST_F(ResultScreen, aNewLevelHoldsThePlayerUntilItsNoticeHasClosed)
{
    user.lvOld = 1;
    user.lv = 3;
    user.isUp = true;
    fight().roleExp = 100;
    show(ModelPVE::GRAVE, 1);
    app.run(0.8);
    EXPECT_FALSE(app.find<C_Button>("return")->getEnabled());
    ASSERT_TRUE(app.runUntil([this] { return isOpen("PanelRoleLvUp"); }));
    // The flag is used up by the time the notice is open, so the same rise is not told again.
    EXPECT_FALSE(user.isUp);
    app.run(1);
    app.tap({ 10, 10 }); // The mask.
    EXPECT_FALSE(isOpen("PanelRoleLvUp"));
    leave();
    EXPECT_FALSE(isOpen("PanelFightEnd"));
}

TEST_F(ResultScreen, theDefeatInHellIsToldAfterItsRewards)
{
    game.cfg_Hell = json(R"({"hero_level": 5, "hero_number": 1})");
    // Signs 0 and 2 count as defeats here. Without rewards the defeat is told on leaving; with
    // rewards it is told only after they are closed. Sign 1 brings the rewards and no defeat.
    const struct {
        int sign;
        bool hasRewards, isTold;
    } kCases[] { { 0, false, true }, { 2, true, true }, { 1, true, false } };
    for (const auto& [sign, hasRewards, isTold] : kCases) {
        model<ModelHellScene>().fightRewards = hasRewards ? json(R"({"gold": 5})") : Value();
        show(ModelPVE::HELL, sign);
        app.run(1.2);
        leave();
        EXPECT_EQ(isOpen("PanelReward"), hasRewards);
        EXPECT_EQ(isOpen("PanelHellFightFail"), !hasRewards);
        closePanel("PanelReward");
        announce(MainEvent::CLOSE_REWARD);
        EXPECT_EQ(isOpen("PanelHellFightFail"), isTold) << sign;
        // The next case must not find a panel left over from this one.
        views.closeAllPanel(true);
    }
}

TEST_F(ResultScreen, aNewChapterLeadsToTheMap)
{
    showPanel("PanelPVE");
    showPanel("PanelPVECombat");
    views.closeAllPanel();
    // With this set, the way back ends at PanelPVE, although PanelPVECombat was opened after it.
    campaign().m_changeToMap = true;
    // The merchant's shop comes up on leaving, and the map is looked for once that shop is closed.
    game.openShopId = ModelRandomShop::kDog;
    show(ModelPVE::NORMAL, 1);
    app.run(2.3);
    leave();
    EXPECT_TRUE(isOpen("PanelShop"));
    closePanel("PanelShop");
    EXPECT_FALSE(isOpen("PanelPVECombat"));
    EXPECT_TRUE(isOpen("PanelPVE"));
}

TEST_F(ResultScreen, theArenaNamesOnlyWhatWasWon)
{
    // An unchanged rank of 7 shows message 20635. The rise from 7 to 5 with 33 coins further down
    // shows message 20089 and the amount instead.
    campaign().pvpOldRank = campaign().pvpRank = 7;
    show(ModelPVE::PVP, 0);
    EXPECT_TRUE(app.findText(msg(20635)));
    EXPECT_FALSE(app.findText(msg(20089)));
    // Left open, this panel would still offer its texts to the searches below.
    closePanel("PanelFightEnd");

    campaign().pvpRank = 5;
    campaign().pvpCoin = 33;
    show(ModelPVE::PVP, 1);
    EXPECT_FALSE(app.findText(msg(20635)));
    EXPECT_TRUE(app.findText(msg(20089)) && app.findText("33"));
}

TEST_F(ResultScreen, giftsAreSortedAndNoTitleCarriesOver)
{
    // The order does not follow the list: gold and coin lead, then EQ1100, then I2001 and I4001.
    // The last entry has no count and is shown all the same.
    raise(MainEvent::SHOW_GIFTS, json(R"({"title": "甲", "title2": "乙", "data": [{"id": "I2001", "count": 1},
        {"id": "coin", "count": 1}, {"id": "EQ1100", "count": 1}, {"id": "gold", "count": 1}, {"id": "I4001"}]})"));
    String ids;
    for (const auto& row : app.findAll<ItemShowGifts>())
        ids += row->data()["id"].toText() + " ";
    EXPECT_EQ(ids, "gold coin EQ1100 I2001 I4001 ");
    EXPECT_EQ(views.checkExisit("PanelShowGifts")->height(), 410);
    EXPECT_TRUE(game.rewards.isEmpty());
    EXPECT_TRUE(app.findText("乙"));
    closePanel("PanelShowGifts");

    // The second opening brings no title2, so the one from the first must be gone and the plain
    // title stands.
    raise(MainEvent::SHOW_GIFTS, json(R"({"title": "甲", "data": []})"));
    EXPECT_TRUE(app.findText("甲"));
    EXPECT_FALSE(app.findText("乙"));
}
