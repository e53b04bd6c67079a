/*
 * Plays the campaign's map, the strip of stage cards, the sweep results and the dungeon list with
 * touches and passing time. Results are read from the shared ModelPVE, the nodes on show and the
 * recorded requests. Tests of a victory start with returnFromVictory(), which leaves the model as
 * after a fight; the strip then plays its animation while the test runs the clock in portions and
 * looks in between, so those durations are part of what is checked.
 */
#include "game/utils/Tools.h"
#include "game/view/control/C_CheckBox.h"
#include "game/view/control/C_TextField.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/layer/effect/ParticleSprite.h"
#include "game/view/panel/grave/ItemGrave.h"
#include "game/view/panel/pve/ItemShowGifts.h"
#include "game/view/panel/pve/PanelCombatInfo.h"
#include "tests/game/pve/CampaignFixture.h"

namespace {

constexpr int kSweep = 20173, kClose = 20081, kElite = 20110;

class Stages : public CampaignFixture {
protected:
    void openMap()
    {
        showPanel("PanelPVE", json(R"({"pve_select_from": "from_pve", "pve_select_type": 0})"));
        app.step();
    }
    // Centred on x 320, so -200 goes from 420 to 220. A negative way leads to the next stage.
    void swipe(double way)
    {
        app.drag({ 320 - way / 2, 560 }, { 320 + way / 2, 560 });
        app.run(0.6);
    }
    void tickTenFold()
    {
        app.tap(app.findAll<C_CheckBox>().at(0)->toGlobal({ 10, 10 }));
        app.run(0.6);
    }
    // As the central command leaves things after the first victory on a stage of the first chapter.
    void returnFromVictory(const char* id, int stars)
    {
        const Value stage = pve.getCombatInfoByID(id, ModelPVE::NORMAL);
        stage.set("select_key", 0);
        stage.set("from_key", ModelPVE::FROM_PVE);
        // The next stage becomes the frontier: C1003 has index 2, so 3 follows.
        setFrontier("B01", stage["index"].toInt() + 1);
        user.attrs["combat_info"]["B01"][0].set("score", Value::list({ stars }));
        // All of this has to stand before showPanel(), as the strip takes its animation from it on
        // opening. Stars are played for big stages only.
        pve.m_preSelect = stage;
        pve.m_backFromBattle = pve.m_isPlayMc = pve.isCombatFirst = true;
        pve.m_playStarMc = ModelPVE::isCombat_B(id);
        showPanel("PanelPVECombat", stage);
    }
    int shownStars() const
    {
        int stars = 0;
        app.walk([&](Node& node) { stars += node.visible() && node.shownTexture() == "ui_bg_star2_0001"; });
        return stars;
    }
};

}

// Map

TEST_F(Stages, aDragOpensNoChapterButTheNextTapDoes)
{
    setFrontier("B02", 0);
    openMap();
    const auto press = [this](double way) {
        const Point at = app.findName("B02")->toGlobal({ 60, 70 });
        app.touch(1, TouchPhase::Began, at);
        for (const double x : { at.x + way, at.x }) {
            app.step();
            app.touch(1, TouchPhase::Moved, { x, at.y });
        }
        app.step();
        app.touch(1, TouchPhase::Ended, at);
        app.step();
    };
    // The finger ends where it began, so only its way decides: 30 aside makes a drag, 29 is still
    // a tap.
    press(30);
    EXPECT_FALSE(views.exisit("PanelPVECombat"));
    // A drag of the map itself must not swallow the next tap.
    app.drag({ 300, 800 }, { 400, 800 });
    press(29);
    EXPECT_TRUE(views.exisit("PanelPVECombat"));
}

TEST_F(Stages, aNewChapterAppearsOnceAndMayAskForALevel)
{
    setFrontier("B02", 0);
    user.lv = 7;
    pve.m_changeToMap = true;
    openMap();
    EXPECT_FALSE(pve.m_changeToMap);
    // The chapter is not yet there at about 1.1 seconds, but takes a tap by 1.4.
    app.run(1.1);
    EXPECT_FALSE(app.findName("B02")->visible());
    app.run(0.3);
    tapName("B02");
    EXPECT_EQ(toasted(), msg(30285, { 8 }));
}

// Strip

TEST_F(Stages, listsSmallStagesOnlyAhead)
{
    setFrontier("B02", 1);
    // C0012 is still ahead and therefore listed; the elite strip leaves it out, as it has only big
    // stages here.
    openStage("C1010");
    EXPECT_EQ(pve.m_showCombatArr.toText(), "C1010,C1011,C0012,C1013,C1014,C1016");
    openStage("C1010", ModelPVE::ADVANCED);
    EXPECT_EQ(pve.m_showCombatArr.toText(), "C1010,C1011,C1013,C1014,C1016");
}

TEST_F(Stages, swipesStepThroughStagesAndChapters)
{
    // -101 is enough to move on, -100 is not. C1008 and C1010 lie in neighbouring chapters. What
    // follows C1016 asks for level 18, one more than given, and C1003 and C1027 are the two ends.
    const struct {
        const char* from;
        int lv;
        double way;
        const char* to;
        String toast;
    } cases[] {
        { "C1003", 45, -101, "C1006", "" },
        { "C1003", 45, -100, "C1003", "" },
        { "C1003", 45, 200, "C1003", msg(20880) },
        { "C1008", 45, -200, "C1010", "" },
        { "C1010", 45, 200, "C1008", "" },
        { "C1016", 17, -200, "C1016", msg(30287, { 18 }) },
        { "C1027", 45, -200, "C1027", msg(20879) },
    };
    for (const auto& [from, lv, way, to, toast] : cases) {
        SCOPED_TRACE(String(from) + " by " + numberToText(way));
        user.lv = lv;
        openStage(from);
        swipe(way);
        EXPECT_EQ(pve.select["id"], to);
        EXPECT_EQ(app.findAll<PanelCombatInfo>().size(), 1u);
        EXPECT_TRUE(toast.empty() || toasted() == toast) << toasted();
    }
    openStage("C1003");
    const Point drop = app.findName("drops")->toGlobal({ 450, 50 });
    app.drag(drop, { drop.x - 200, drop.y });
    app.run(0.6);
    EXPECT_EQ(pve.select["id"], "C1003") << "That was for the drops.";
}

TEST_F(Stages, aShortChapterIsEnteredAtItsLastStageAndEndsThere)
{
    game.cfg_Battle["B01"].set("combat", json(R"(["C1003", "C1006"])"));
    openStage("C1010");
    swipe(200);
    EXPECT_EQ(pve.select["id"], "C1006");
    swipe(-200);
    EXPECT_EQ(pve.select["id"], "C1006");
    EXPECT_EQ(toasted(), msg(20879));
}

TEST_F(Stages, newStarsAppearBeforeTheStripMovesOn)
{
    returnFromVictory("C1003", 3);
    // Nothing for 1.2 seconds, two stars at 1.65, and at 2.55 the third and the move to C0004.
    app.run(1.2);
    EXPECT_EQ(shownStars(), 0);
    // Tapped through the app, without the wait in the fixture's tapName(), which would upset this
    // timeline. The button is found but starts nothing during the animation.
    EXPECT_TRUE(app.tapName("start"));
    EXPECT_FALSE(asked.has(MainEvent::START_FIGHT));
    app.run(0.45);
    EXPECT_EQ(shownStars(), 2);
    EXPECT_EQ(pve.combatId, "C1003");
    app.run(0.9);
    EXPECT_EQ(shownStars(), 3);
    EXPECT_EQ(pve.combatId, "C0004");
    EXPECT_FALSE(pve.isAnimating());
}

TEST_F(Stages, newStarsWaitUntilTheStripShowsAgain)
{
    plain("PanelShop", PanelBase::PANEL_TWO);
    returnFromVictory("C1003", 3);
    showPanel("PanelShop"); // Of a merchant who has just arrived.
    // Longer than the whole animation takes in the test above. Behind the shop it must not run on,
    // so the stars are still to come after closing.
    app.run(3);
    closePanel("PanelShop");
    app.run(1.4);
    EXPECT_EQ(shownStars(), 1);
    app.run(1.2);
    EXPECT_EQ(pve.combatId, "C0004");
    EXPECT_FALSE(pve.isAnimating());
}

TEST_F(Stages, theStripComesBackOnTheStageThatWasChosen)
{
    plain("PanelBag", PanelBase::PANEL_TWO);
    setFrontier("B03", 1);
    const struct {
        int mode;
        const char *chapter, *stage;
    } cases[] { { ModelPVE::NORMAL, "B03", "C1015" }, { ModelPVE::ADVANCED, "B02", "C1010" } };
    for (const auto& [mode, chapter, stage] : cases) {
        views.closeAllPanel(true);
        openMap();
        if (mode == ModelPVE::ADVANCED)
            tapText(kElite);
        tapName(chapter);
        // Remembered to make sure that the tapped stage is another one; otherwise coming back on
        // the frontier would look right too.
        const String frontier = pve.combatId;
        tapName(stage);
        EXPECT_NE(pve.combatId, frontier);
        showPanel("PanelBag");
        closePanel("PanelBag");
        EXPECT_EQ(pve.combatId, stage);
        EXPECT_EQ(pve.type, mode);
    }
}

TEST_F(Stages, aVictoryWithoutStarsDoesNotBlockTheStrip)
{
    // A big stage is marked for stars although there are none to play; the animation must still
    // end, or the start would stay blocked.
    returnFromVictory("C1003", 0);
    app.run(0.7);
    EXPECT_FALSE(pve.isAnimating());
}

TEST_F(Stages, aPassedSmallStageLeavesTheStrip)
{
    // C0001 is still there at 0.7 seconds, gone at 1.4, and by 2.2 the strip has moved on to
    // C0002.
    returnFromVictory("C0001", 0);
    app.run(0.7);
    EXPECT_TRUE(app.findName("C0001"));
    app.run(0.7);
    EXPECT_FALSE(app.findName("C0001"));
    EXPECT_TRUE(pve.isAnimating());
    app.run(0.8);
    EXPECT_EQ(pve.combatId, "C0002");
    EXPECT_EQ(app.findName("C1006")->x(), 510);
    EXPECT_FALSE(pve.isAnimating());
}

TEST_F(Stages, closingEndsTheAnimation)
{
    for (const char* stage : { "C0001", "C1003" }) {
        returnFromVictory(stage, 3);
        // Closed in the middle of the animation. What was still to come must not change the stage
        // later, for small and big stages alike.
        app.run(0.6);
        closePanel("PanelPVECombat");
        app.run(3);
        EXPECT_EQ(pve.combatId, stage);
        EXPECT_FALSE(pve.isAnimating());
    }
}

TEST_F(Stages, aHeldTutorialStepIsReleasedWithOrWithoutASlide)
{
    ModelGuide& tutorial = model<ModelGuide>();
    // The step waits while the strip animates and is released when the slide is over or when the
    // panel closes halfway. A stage opened without a victory does not hold it at all.
    tutorial.guide = tutorial.newGuide("A", 5);
    returnFromVictory("C0001", 0);
    app.run(1);
    EXPECT_TRUE(tutorial.isWaiting());
    app.run(1.2);
    EXPECT_FALSE(tutorial.isWaiting());
    openStage("C0002");
    EXPECT_FALSE(tutorial.isWaiting());
    views.closeAllPanel(true);
    returnFromVictory("C1003", 3);
    app.run(1);
    EXPECT_TRUE(tutorial.isWaiting());
    views.closeAllPanel(true);
    EXPECT_FALSE(tutorial.isWaiting());
}

TEST_F(Stages, aCardThatStaysAfterItsStarsShowsItsDrops)
{
    // The only stage of the chapter, so the card does not slide away and has to free its drops
    // where it is.
    game.cfg_Battle["B01"].set("combat", json(R"(["C1003"])"));
    returnFromVictory("C1003", 3);
    app.run(1);
    EXPECT_FALSE(app.findName("drops")->touchable());
    app.run(1.5);
    EXPECT_TRUE(app.findName("drops")->touchable());
}

// Card

TEST_F(Stages, aSaleCutsTheCostAndTheCheckAlike)
{
    game.cfg_Combat["C1003"].set("energy", 5);
    // Runs from 0 to twice kNow, so it is on. 5 * 0.5 = 2.5 is cut to 2, and the check uses the
    // same 2: one point fails, two are enough.
    game.cfg_PloySystemSimple = Value::record({ { "battle_energy",
        Value::record({ { "start_time", 0 }, { "end_time", 2 * kNow }, { "energy", 0.5 } }) } });
    openStage("C1003");
    EXPECT_EQ(app.find<C_TextField>("energy")->text(), "2");
    setEnergy(1);
    tapName("start");
    EXPECT_TRUE(asked.has(MainEvent::BREAK_ENERGY));
    EXPECT_FALSE(asked.has(MainEvent::START_FIGHT));
    setEnergy(2);
    tapName("start");
    EXPECT_EQ(asked[MainEvent::START_FIGHT]["index"], 2);

    // A factor of 0 is a price of nothing, not a missing factor.
    game.cfg_PloySystemSimple["battle_energy"].set("energy", 0); // Free.
    openStage("C1003");
    EXPECT_EQ(app.find<C_TextField>("energy")->text(), "0");
}

TEST_F(Stages, anEliteStageAsksForItsFactorOfTheEnergy)
{
    game.cfg_PloySystemSimple = {}; // No sale.
    game.cfg_Combat["C1003"].set("energy", 5);
    // Place 3 of the list is the elite factor: 5 * 3 = 15, one more than the 14 points given
    // below.
    systemConstant("combat_advanced").set(3, 3);
    openStage("C1003", ModelPVE::ADVANCED);
    EXPECT_EQ(app.find<C_TextField>("energy")->text(), "15");
    setEnergy(14);
    tapName("start");
    EXPECT_TRUE(asked.has(MainEvent::BREAK_ENERGY));
    EXPECT_FALSE(asked.has(MainEvent::START_FIGHT));
}

TEST_F(Stages, checksTheLineUpBeforeTheStart)
{
    LocalStore::setString(LocalStore::AUTO_EMBATTLE, "true");
    // Refused outright, since someone sits at the back while the front has a free seat. With a
    // full front and an empty back, three of five, the player is asked and may go on.
    user.setEmbattleId(json(R"([["A900", "A001"], ["A002"]])"));
    openStage("C1003");
    tapName("start");
    EXPECT_EQ(toasted(), msg(20945));
    user.setEmbattleId(json(R"([["A900", "A001", "A002"], []])"));
    openStage("C1003");
    tapName("start");
    EXPECT_EQ(question(), msg(30160, { 5 }));
    EXPECT_FALSE(asked.has(MainEvent::START_FIGHT));
    confirm();
    EXPECT_EQ(asked[MainEvent::START_FIGHT]["myteam"][0].size(), 3);
}

TEST_F(Stages, offersASweepOnlyWithAllStars)
{
    for (const auto& [stage, hasSweep] :
        { std::pair("C1018", true), { "C1019", false }, { "C1027", false } }) {
        openStage(stage);
        EXPECT_EQ(app.findText(msg(kSweep)) != nullptr, hasSweep) << stage;
    }
}

TEST_F(Stages, asksThePriceOfMissingTickets)
{
    // A ticket costs 5. Ten sweeps need ten, four are there, so six are missing: 6 * 5 = 30.
    systemConstant("combat_sweep").set(1, 5);
    user.bag.set("I4200", 4);
    openStage("C1003");
    tickTenFold();
    tapText(kSweep);
    EXPECT_EQ(question(), msg(30219, { "30" + msg(20103) }));
    confirm();
    EXPECT_EQ(asked[MainEvent::PVE_COMBAT_SWEEP]["num"], 10);
    EXPECT_EQ(asked[MainEvent::PVE_COMBAT_SWEEP]["is_coin"], true);
}

TEST_F(Stages, sweepsAnEliteStageAsOftenAsIsLeft)
{
    // One of three tries is used. The tenfold sweep asks for VIP level 4, read at the tap, and
    // then takes the 2 tries left instead of 10.
    user.attrs["combat_info"]["B01"][1]["count"].set(0, 1);
    openStage("C1003", ModelPVE::ADVANCED);
    EXPECT_TRUE(app.findText(msg(30110, { 2 })));
    tickTenFold();
    user.vip_Lv = 3;
    tapText(kSweep);
    EXPECT_EQ(question(), msg(30204, { 4 }));
    views.closeAlertAll();
    user.vip_Lv = 4;
    tapText(kSweep);
    EXPECT_EQ(asked[MainEvent::PVE_COMBAT_SWEEP]["num"], 2);
}

// Of an effect that the screen itself gives no place.
TEST_F(Stages, theTableTellsWhereTheLightOfTheEliteStripShines)
{
    game.cfg_Effect["pve_advanced_select1"].set("x", 77);
    game.cfg_Effect["pve_advanced_select1"].set("y", 33);
    openStage("C1003", ModelPVE::ADVANCED);
    EXPECT_TRUE(std::ranges::any_of(app.findAll<ParticleSprite>(),
        [](const auto& light) { return light->x() == 77 && light->y() == 33; }));
}

// Sweep results

TEST_F(Stages, sweepResultsBuildUpWhateverTheServerSends)
{
    pve.type = ModelPVE::ADVANCED;
    pve.select = json(R"({"exp": 25, "gold": 1})");
    // 25 * 1.5 = 37.5 experience, shown as 37.
    systemConstant("combat_advanced").set(5, 1.5);
    // null, the empty list, 7 and "junk" give no cells. That leaves I0012, the eleven of the last
    // round and I4001 from expReward: 13.
    pve.sweepReward = json(
        R"([null, [], {"I0012": 1}, 7, [{"I0001": 1}, {"I0002": 1}, {"I0003": 1}, {"I0004": 1}, {"I0005": 1},
        {"I0006": 1}, {"I0007": 1}, {"I0008": 1}, {"I0009": 1}, {"I0010": 1}, {"I0011": 1}, "junk"]])");
    pve.expReward = json(R"({"I4001": 2})");
    showPanel("PanelSweepReward");
    app.run(1);
    EXPECT_TRUE(app.findText("37"));
    EXPECT_TRUE(app.findText(msg(20618)));
    app.tap({ 320, 20 });
    EXPECT_FALSE(app.findText(msg(kClose)));
    app.run(5);
    const auto cells = app.findAll<ItemEquip>();
    ASSERT_EQ(cells.size(), 13u);
    // The extra reward stands in a row of its own below the cells of the sweeps.
    EXPECT_GT(cells[12]->y(), cells[11]->y() + ItemCell::kSize);
    tapText(kClose);
    EXPECT_TRUE(asked.has(MainEvent::CHECK_SHOP_ISOPEN));
}

TEST_F(Stages, longListsOfGiftsAreShownWhole)
{
    const Value drops = Value::list();
    for (int id = 1; id <= 47; ++id) {
        const String item = "I" + Tools::fillString(id, 4);
        drops.push(Value::record({ { item, 1 } }));
        game.rewards.push(Value::record({ { "id", id == 47 ? "moondust" : "I0001" }, { "count", id } }));
    }
    pve.select = json("{}");
    pve.sweepReward = Value::list({ drops });
    pve.expReward = {};
    showPanel("PanelSweepReward");
    app.run(5);
    EXPECT_EQ(app.findAll<ItemEquip>().size(), 47u);
    tapText(kClose);

    showPanel("PanelShowGifts");
    const auto rows = app.findAll<ItemShowGifts>();
    ASSERT_EQ(rows.size(), 47u);
    // The panel stays lower than the stage, so the rows have to scroll: 400 of drag move the last
    // one up by more than 300.
    EXPECT_LT(views.checkExisit("PanelShowGifts")->height(), game.stageHeight);
    const double last = rows.back()->bounds(Stage::current()).y;
    app.drag({ 320, 700 }, { 320, 300 });
    EXPECT_LT(rows.back()->bounds(Stage::current()).y, last - 300);
}

// Dungeons

TEST_F(Stages, listsDungeonsByHowSoonTheyCanBeEntered)
{
    // Opens all dungeons on Thursday, the day of kNow, so that their cooling orders them: P03 has
    // none, P02 20 seconds, P01 3725, which is 01:02:05.
    for (const auto& [id, row] : game.cfg_CyclePve.entries())
        row["week_day"].set(4, 1);
    const auto coolDown = [this](const char* id, double seconds) {
        user.attrs["cycle_pve_t"].set(id, Value::record({ { "time", Value::date(kNow + seconds * 1000) } }));
    };
    coolDown("P01", 3725);
    coolDown("P02", 20);
    showPanel("PanelGrave");
    String order;
    for (const auto& item : app.findAll<ItemGrave>())
        order += item->name;
    EXPECT_EQ(order, "P03P02P01");
    EXPECT_TRUE(app.findText(msg(30210, { "01:02:05" })));
    app.run(1.2);
    EXPECT_TRUE(app.findText(msg(30210, { "01:02:04" })));
    tapName("enter P02");
    EXPECT_EQ(toasted(), msg(20632));
}

TEST_F(Stages, choosesADifficultyUpToTheLevel)
{
    game.cfg_CyclePve["P01"]["week_day"].set(4, 1);
    user.lv = 35;
    showPanel("PanelGrave");
    tapName("harder P01");
    EXPECT_EQ(toasted(), msg(30261, { 38 }));
    // The refused step changed nothing, so one down and one up comes back to the hardest level
    // allowed, C2002.
    tapName("easier P01");
    tapName("harder P01");
    tapName("enter P01");
    EXPECT_EQ(pve.select["id"], "C2002");
    tapName("start");
    EXPECT_EQ(toasted(), msg(20213));
}
