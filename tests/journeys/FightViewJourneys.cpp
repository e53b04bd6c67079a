/*
 * Checks the pieces of the fight screen one by one: lines and cameras, figures and bars, pauses,
 * fingers, and the choice of units for test battles. FightView::stage describes a battle in which
 * nobody falls by himself, and begin or fightAWhile brings it onto the screen. The tests then
 * touch it or call the units and views directly. Where the moment matters they stop the battle or
 * advance PanelFight's scheduler by hand, which is the clock that battle tweens and delayed calls
 * run on.
 */
#include "game/manager/EffectManager.h"
#include "game/view/control/C_TextField.h"
#include "game/view/layer/effect/ParticleSprite.h"
#include "game/view/layer/fight/view/FightDrag.h"
#include "game/view/layer/fight/view/FightLine.h"
#include "game/view/layer/fight/view/FightLineFg.h"
#include "game/view/layer/fight/view/FightPop.h"
#include "game/view/layer/fight/view/FightUi.h"
#include "game/view/layer/fight/view/MapSprite.h"
#include "game/view/layer/fight/view/ProgressBar.h"
#include "game/view/layer/fight/view/SceneSprite.h"
#include "game/view/layer/fight/view/WarriorBar.h"
#include "game/view/layer/fight/view/WarriorSprite.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/layer/single/SingleLocalStore.h"
#include "game/view/layer/single/SingleTools.h"
#include "platform/display/Quad.h"
#include "tests/journeys/Battlefield.h"

namespace {

// Three heroes and two reserves against two monsters. All are too tough to fall.
class FightView : public Battlefield {
protected:
    // The lines are alike, each with a map, the enemies and our team, and both sides are split
    // into fighters and bench. Several lines are waves fought one after the other, unless the
    // caller sets "scene" to 1, which puts them on the screen together.
    static Value stage(const String& map = "M01", int lines = 1)
    {
        const Value record = json(R"({"name": "芦苇", "line": [], "extra_all": {"mul": {"hp0": 99}}})");
        for (int i = 0; i < lines; ++i)
            record["line"].push(json(R"([")" + map + R"(",
                [[{"id": "W003", "lv": 9, "buffs": {"rage": {"t": 99, "vl": [1, 1]}}}, {"id": "W005", "lv": 9}], []],
                [[{"id": "A900", "lv": 9}, {"id": "A002", "lv": 9}, {"id": "A005", "lv": 9}],
                 [{"id": "A007", "lv": 9}, {"id": "A010", "lv": 9}]]])"));
        return record;
    }
    // Until all have walked in and the bench is warm.
    void fightAWhile(int mode = ModelPVE::FIGHT)
    {
        begin(describe(stage(), mode));
        app.run(5);
    }

    // The index is looked up at each call. After a swap or a fall the same number can mean another
    // unit, so keep a Ref where one unit must be followed.
    static Warrior& own(int index = 0) { return *fight().team1List.at(index); }
    static FightDrag& drag() { return *screen().fightDrag; }
    // The places on the bench are 122 apart: 76, 198, 320.
    static Point slot(int index) { return { 76.0 + 122 * index, ModelFight::ICON_Y - 60.0 }; }
    static Point middleOf(Warrior& unit) { return unit.warriorSpr()->toGlobal({ 0, -60 }); }
    void finger(TouchPhase phase, Point point, double seconds = TestApp::kFrameSeconds, int id = 0)
    {
        app.touch(id, phase, point);
        app.step(seconds);
    }
};

// Lines and cameras

TEST(FightLayout, sharesTheHeightAmongTheLinesThatAreLeft)
{
    ModelFight::SCREEN_HEIGHT = 1138;
    // updatePixel has to know the number of lines before layOut is called; the results below
    // differ with it.
    ModelFight::updatePixel(1);
    const auto one = FightLine::layOut({ 1 });
    EXPECT_NEAR(one[0].maskY, 760.4, 1e-9);
    EXPECT_EQ(one[0].rectH, 1138);

    ModelFight::updatePixel(2);
    const auto two = FightLine::layOut({ 1, 1 });
    EXPECT_NEAR(two[0].maskY, 495.55, 1e-9);
    EXPECT_NEAR(two[1].maskY, 964.55, 1e-9);
    // The strips fill the screen without a gap: 519 + 619 = 1138, and the second begins at 519,
    // where the first ends.
    EXPECT_EQ(two[0].rectH, 519);
    EXPECT_EQ(two[1].rectH, 619);
    EXPECT_EQ(two[1].lineY, 519);

    // Only the proportion of the shares counts, so 2 and 2 give the same as 1 and 1. Lines with
    // share 0 take no height but keep their place: the middle one lies at 519, the last at the
    // bottom edge.
    const auto gaps = FightLine::layOut({ 0, 2, 0, 2, 0 });
    EXPECT_EQ(gaps[1].maskY, two[0].maskY);
    EXPECT_EQ(gaps[3].rectH, 619);
    EXPECT_EQ(gaps[2].lineY, 519);
    EXPECT_EQ(gaps[4].lineY, 1138);
    EXPECT_FALSE(FightLine::layOut({ 0, 0 })[0].isShown);
}

TEST_F(FightView, theCameraBeginsAtOurEndOrInTheArenaOnTheWholeLine)
{
    show(describe(stage()));
    EXPECT_EQ(screen().getLineMain(0).x(), 621);
    EXPECT_NEAR(screen().getLineMain(0).scaleX(), 0.8284, 1e-4);
    EXPECT_EQ(PanelFight::fps(), 1);
    // The screen is 640 wide, so 320 is its middle. In the arena the line is centred and drawn at
    // about half the other scale.
    show(describe(stage(), ModelPVE::PVP));
    EXPECT_EQ(screen().getLineMain(0).x(), 320);
    EXPECT_NEAR(screen().getLineMain(0).scaleX(), 0.428, 1e-4);
}

TEST_F(FightView, farSceneryMovesSlowerWhicheverWayTheMapFaces)
{
    for (const char* const map : { "M01", "-M01" }) {
        show(describe(stage(map)));
        Container& camera = screen().getLineMain(0);
        MapSprite& scenery = screen().getLineBg(0);
        camera.setScale(1);
        // Camera and scenery get the same shift of 200, just as moveMap expects the camera's
        // offset from the middle. The ground then follows in full to 520, while the farthest layer
        // moves a quarter of the way, to 370.
        camera.setX(320 + 200);
        scenery.moveMap(200, 0, "linear");
        const Node &farthest = *scenery.disList.front(), &ground = *scenery.disList.back();
        EXPECT_NEAR(scenery.toGlobal({ farthest.x(), 0 }).x, 320 + 200 / 4, 1e-6) << map;
        EXPECT_NEAR(scenery.toGlobal({ ground.x(), 0 }).x, 320 + 200, 1e-6) << map;
    }
}

TEST_F(FightView, aLineWithoutAMapIsFoughtAllTheSame)
{
    // An unknown map leaves the list of layers empty, and the units must act nevertheless.
    begin(describe(stage("test_nowhere")));
    EXPECT_TRUE(screen().getLineBg(0).disList.empty());
    app.run(1);
    EXPECT_GT(fight().actionNum, 0);
}

TEST_F(FightView, anEmptiedLineGivesItsRoomToTheOther)
{
    const Value lines = stage("M01", 2);
    lines.set("scene", 1);
    begin(describe(lines));
    // With the battle stopped nothing else alters the shares, and 2.1 seconds on the scheduler
    // carry the closing of the strip to its end.
    PanelFight::stop();
    fight().lineFocusRate[1] = 0;
    screen().fightLine->refreshLine(1);
    PanelFight::scheduler().advance(2.1);
    EXPECT_EQ(screen().getLineMask(1).alpha(), 0);
    EXPECT_EQ(screen().fightLineFg->lineFgList[0]->alpha(), 0);
    EXPECT_EQ(screen().getLineMask(0).clip()->height, ModelFight::SCREEN_HEIGHT);
}

TEST_F(FightView, noStripCutsOffTheFeetOfItsUnits)
{
    const Value lines = stage("M01", 3);
    lines.set("scene", 1);
    begin(describe(lines));
    app.run(6);
    see("lines");
    for (const Ref<Warrior>& unit : fight().getTeamList()) {
        const Container& strip = screen().getLineMask(unit->line);
        // A unit's origin is at its feet. It is converted into the strip's coordinates, because
        // the clip is measured in those.
        EXPECT_LT(strip.toLocal(unit->spr()->toGlobal({})).y, strip.clip()->rect().bottom()) << unit->y;
    }
}

TEST_F(FightView, theWaveBarPointsAtTheWaveAndMarksThoseThatAreWon)
{
    begin(describe(stage("M01", 3)));
    app.run(0.5);
    const Container& bar = *app.findAll<SceneSprite>().at(0);
    // Collects the x of the bar's direct children that show this texture, in the order in which
    // they were added.
    const auto places = [&bar](std::string_view texture) {
        std::vector<double> found;
        for (const auto& part : bar.childrenView())
            if (part->shownTexture() == texture)
                found.push_back(part->x());
        return found;
    };
    const std::vector<double> waves = places("ui_bg_fight_point");
    ASSERT_EQ(waves.size(), 3U);
    for (size_t wave = 0; wave < waves.size(); ++wave) {
        // The wave must be the current one and its fight under way. cmp_equal compares the signed
        // scene number with the unsigned index without converting either.
        ASSERT_TRUE(
            app.runUntil([&] { return std::cmp_equal(fight().currentScene, wave) && fight().isFight; }));
        app.run(1.5);
        EXPECT_EQ(places("ui_bg_fight_location"), std::vector { waves[wave] });
        for (const auto& enemy : fight().getTeamList(2))
            enemy->dead();
        // The won waves are marked from the left: after wave 1 the first two places are expected,
        // waves[0] and waves[1].
        EXPECT_EQ(places("ui_bg_select"), std::vector(waves.begin(), waves.begin() + wave + 1));
    }
}

// Figures and bars

TEST_F(FightView, aBossAtTheEndOfItsLineIsShownWholeWithItsBar)
{
    const Value record = stage();
    record["line"][0][1][0].push(json(R"({"id": "W106", "lv": 9, "boss": 4})"));
    begin(describe(record));
    const WarriorSprite& figure = *CommandFight::getWarrior("W106", fight().team2List)->warriorSpr();
    // The entrance of the boss holds the battle, which shows as kHeld in rageMS; at 0 the fight
    // goes on.
    ASSERT_TRUE(app.runUntil([] { return fight().rageMS == kHeld; }));
    app.run(1);
    see("entrance");
    EXPECT_LT(figure.body()->bounds(&screen()).right(), 640);
    ASSERT_TRUE(app.runUntil([] { return fight().rageMS == 0; }));
    app.run(2);
    see("fighting");
    // During the entrance the figure may be shifted to fit the screen. Afterwards the shift must
    // be gone, or figure and touch box would stay displaced.
    EXPECT_EQ(figure.pivotX(), 0);
    EXPECT_LT(figure.warriorBar->hpBar->bounds(&screen()).right(), 645);
}

TEST_F(FightView, anAnimationGivesWayOnlyToAHigherOne)
{
    // Play asks for an action and gets it unless a higher one is running. Stop ends the running
    // action only if that ranks no higher than the one named: stopping "a20" also ends "a21" but
    // leaves "a10" alone.
    enum Request { Play, Stop };
    const struct {
        const char* running;
        Request request;
        const char *name, *then;
    } cases[] {
        { "a10", Play, "a20", "a10" },
        { "a20", Play, "a10", "a10" },
        { "injured", Play, "run", "run" },
        { "run", Play, "injured", "run" },
        { "dead", Play, "a11", "dead" },
        { "a21", Stop, "a20", "stand" },
        { "a10", Stop, "a20", "a10" },
        { "move", Stop, "run", "stand" },
        { "a10", Stop, "", "stand" },
        { "dead", Stop, "", "dead" },
    };
    fightAWhile();
    WarriorSprite& figure = *own().warriorSpr();
    for (const auto& [running, request, name, then] : cases) {
        // doMovement starts the action whatever is running. That is why a case can follow one that
        // ended in "dead".
        figure.doMovement(running);
        if (request == Play)
            figure.playMovement(name);
        else
            figure.stopMovement(name);
        EXPECT_EQ(figure.body()->actionName(), then) << running << " " << name;
    }
}

TEST_F(FightView, aFigureIsTouchedWellBeyondItsBodyAndEnemiesFaceLeft)
{
    fightAWhile();
    WarriorSprite& figure = *fight().team2List[0]->warriorSpr();
    ASSERT_TRUE(figure.updateBodyRect());
    const Rect box = figure.touchQuad->bounds(screen().dragSpr.get());
    // The touch area reaches 0.3 of the box beyond each side: a box at x 100 that is 50 wide is
    // touched from 85 on.
    EXPECT_NEAR(figure.bodyRect->x, box.x - 0.3 * box.width, 1e-6);
    EXPECT_NEAR(figure.bodyRect->bottom(), box.bottom() + 0.3 * box.height, 1e-6);
    figure.setScaleX(1.2);
    EXPECT_EQ(figure.scaleX(), 1.2);
    // getScaleX includes the direction the figure faces, hence the minus for an enemy; scaleX
    // returns the value that was set.
    EXPECT_EQ(figure.getScaleX(), -1.2);
}

TEST_F(FightView, theTintOfABuffOutlastsTheBlinkOfAHitAndAPause)
{
    fightAWhile();
    Warrior& unit = own();
    const Skeleton& body = *unit.warriorSpr()->body();
    unit.addBuff(Buff::FROZEN, json(R"({"t": 9})"));
    unit.warriorSpr()->injured();
    // The number of tweens is taken while the first blink runs. A second hit and a miss in that
    // time must not add another.
    const size_t tweens = PanelFight::scheduler().count();
    unit.warriorSpr()->injured();
    unit.warriorSpr()->miss();
    EXPECT_EQ(PanelFight::scheduler().count(), tweens);
    // The blink is followed in two halves. After the first the body has no tint, after the second
    // it has that of the buff again and not the plain look.
    PanelFight::scheduler().advance(0.11);
    EXPECT_EQ(body.blend(), "normal");
    PanelFight::scheduler().advance(0.11);
    EXPECT_EQ(body.blend(), "normal|0.7,1.4,1.6");
    EXPECT_EQ(body.pivotX(), 0);
    PanelFight::stop();
    EXPECT_EQ(body.blend(), "normal|0.5,0.5,0.5");
    PanelFight::autoPlay();
    EXPECT_EQ(body.blend(), "normal|0.7,1.4,1.6");
}

TEST_F(FightView, anAfterImageStandsWhereItsCasterDoes)
{
    fightAWhile();
    // Our units and the enemies face opposite ways, so both are tried to catch a copy that is
    // mirrored about the wrong point.
    for (Warrior* const unit : { &own(), fight().team2List[0].get() }) {
        const Ref<Skill> skill = Skill::create(
            json(R"({"gl": {"e": "mirrors"}, "step": [[1, null]]})"), *unit, Skill::kNoSlot, 1);
        const WarriorSprite& figure = *unit->warriorSpr();
        const Value mirror = json(R"({"id": "mirror", "x": -1, "y": -1, "t": 1})");
        // The inverse of the figure's scale cancels it out, so that the copy can be compared with
        // the body in size.
        mirror.set("sc", 1 / figure.main->scaleX());
        gameModel().cfg_Effect.set("mirrors", Value::record({ { "pre", mirror } }));
        const Rect body = figure.bounds(nullptr);
        skill->getInitStep(0);
        // getInitStep adds the copy as the last child behind the figure. It is measured in the
        // figure's coordinates, where the body was measured before.
        const Rect copy = figure.bgSpr->childAt(figure.bgSpr->childCount() - 1)->bounds(&figure);
        EXPECT_NEAR(copy.x, body.x, 3);
        EXPECT_NEAR(copy.width, body.width, 12);
    }
}

TEST_F(FightView, anArtifactGlowsOnItsBearerWhileThePlayerWantsIt)
{
    const Value record = stage();
    for (const Value& hero : record["line"][0][2][0].items())
        hero.set("god", 3);
    // SHOW_GOD is static and may have been switched off by another test.
    ModelFight::SHOW_GOD = true;
    begin(describe(record));
    app.run(4);
    ASSERT_FALSE(own().godPsList.empty());
    EXPECT_NEAR(own().godPsList[0]->emitterX(), own().warriorSpr()->x(), 100);
    see("glow");
    // Switching off removes the glow from units already on the field, not just from those that
    // enter later.
    ModelFight::setShowGod(false);
    EXPECT_TRUE(own().godPsList.empty());
    own().reline(0); // It enters again.
    EXPECT_TRUE(own().godPsList.empty());
    ModelFight::setShowGod(true);
    EXPECT_FALSE(own().godPsList.empty());
}

TEST_F(FightView, aBarGlowsOverWhatItLostAndABossBarDrainsByLayers)
{
    fightAWhile();
    const auto part = [](const ProgressBar& bar, int index) { return bar.childAt(index)->asContainer(); };
    const auto plain = make<ProgressBar>(ProgressLook { "bar1", {}, "bar3" });
    const double width = plain->width();
    // The filling shrinks to a quarter, and the glow covers the three quarters that were lost
    // since the bar was full.
    plain->refresh(0.25);
    EXPECT_NEAR(part(*plain, 0)->clip()->width, width / 4, 1e-9);
    EXPECT_NEAR(part(*plain, 1)->clip()->width, width * 3 / 4, 1e-9);
    EXPECT_EQ(plain->width(), width);
    // A rise from 0.25 to 0.251 loses nothing, and the glow's clip is then -2 wide.
    plain->refresh(0.251);
    EXPECT_EQ(part(*plain, 1)->clip()->width, -2);
    // NaN is what 0 / 0 gives. It has to count as an empty bar, without a glow.
    plain->refresh(std::nan(""), true);
    EXPECT_FALSE(part(*plain, 1)->visible());
    EXPECT_EQ(part(*plain, 0)->clip()->width, 0);

    const auto boss = make<ProgressBar>(ProgressLook { .mid = "bar1", .mult = 3 });
    screen().popSpr->addChild(boss);
    // The bar must drain even though the battle stands still. It does so by degrees: one step goes
    // from 1 to 0.85 on the way to 0.5.
    PanelFight::stop();
    boss->refresh(0.5);
    app.step();
    EXPECT_NEAR(boss->fraction(), 0.85, 1e-9);
    app.run(1);
    EXPECT_EQ(boss->fraction(), 0.5);
    EXPECT_EQ(part(*boss, 0)->blend(), "normal|1,0.2,0.2");
    EXPECT_EQ(part(*boss, 1)->blend(), "normal|0.4,0.5,1");
    // Half of a bar with three layers is 1.5 layers: the lower one is full, and the one above it
    // covers half the width.
    EXPECT_NEAR(part(*boss, 1)->clip()->width, width / 2, 1e-9);
}

// Pauses

TEST_F(FightView, aPauseHoldsBattleTimeAndGoesOnWithTheCasterAlone)
{
    fightAWhile();
    own().addMp(own().mpMax);
    ASSERT_TRUE(app.runUntil([] { return own().checkSuperSkill(); }));
    ASSERT_TRUE(app.runUntil([] { return fight().superNum > 0; }));
    int calls = 0;
    // A call due after a hundredth of a second of battle time would come at once if the pause did
    // not hold the scheduler. It must come in the first step after the pause.
    PanelFight::delayCall([&calls] { ++calls; }, 0.01);
    screen().fightPop->pause();
    const Point beside { 320, 200 };
    app.run(0.3);
    app.tap(beside);
    EXPECT_FALSE(PanelFight::isPlay) << "the dim layer is deaf at first";
    app.run(0.3);
    EXPECT_EQ(calls, 0);
    EXPECT_FALSE(own().warriorSpr()->body()->isPlaying());

    app.tap(beside);
    app.step();
    EXPECT_EQ(calls, 1);
    EXPECT_TRUE(own().warriorSpr()->body()->isPlaying());
    // The ultimate is still going on, so the others stay frozen when the battle resumes.
    EXPECT_FALSE(own(1).warriorSpr()->body()->isPlaying());
}

TEST_F(FightView, theControlsFollowTheMode)
{
    // Returns the middle of the button, or -1 if the mode does not offer it.
    const auto placeOf = [this](const char* name) {
        const Node* const button = app.findName(name);
        return button ? button->x() + button->width() / 2 : -1;
    };
    begin(describe(stage()));
    EXPECT_TRUE(app.findText("01:30") && app.findText("× 0") && app.findName("auto"));
    screen().fightPop->pause();
    // The buttons share the width evenly. Four of them stand at multiples of 640 / 5 = 128; the
    // two in the arena at thirds of 640, rounded down to 213 and 426.
    EXPECT_EQ(std::vector({ placeOf("quit"), placeOf("settings"), placeOf("replay"), placeOf("continue") }),
        std::vector<double>({ 128, 256, 384, 512 }));

    begin(describe(stage("M01", 3), ModelPVE::PVP));
    EXPECT_TRUE(app.findText("02:30"));
    EXPECT_FALSE(app.findText("× 0") || app.findName("auto"));
    screen().fightPop->pause();
    EXPECT_EQ(std::vector({ placeOf("quit"), placeOf("settings"), placeOf("replay"), placeOf("continue") }),
        std::vector<double>({ -1, 213, -1, 426 }));

    // Ten seconds still show white; yellow begins at nine, and zero is red.
    for (const auto& [seconds, color] : { std::pair { 10, 0xFFFFFFu }, { 9, 0xFFFF00u }, { 0, 0xFF0000u } }) {
        screen().fightUi->refreshCountdown(seconds);
        EXPECT_EQ(app.find<C_TextField>("countdown")->fontColor(), color);
    }
}

TEST_F(FightView, quittingDuringAnotherTutorialLeavesTheFirstOneFinished)
{
    fightAWhile(ModelPVE::NORMAL);
    int saves = 0;
    const BusListener listener([&saves](const Value&) { ++saves; });
    DispatchManager::instance().registerListener(MainEvent::SAVE_GUIDE, listener);
    ModelGuide& tutorial = model<ModelGuide>();
    tutorial.guide = tutorial.newGuide("DRAGON");
    screen().fightUi->quit_Click();
    // The listener refers to a local variable, so it has to be taken off before the test ends.
    DispatchManager::instance().unregisterListener(MainEvent::SAVE_GUIDE, listener);
    EXPECT_EQ(saves, 0);
    EXPECT_EQ(result["fight"], 0);
}

TEST_F(FightView, twoPressesBetweenTicksCallOneDragon)
{
    fightAWhile();
    screen().fightUi->dragonSkill("D01");
    screen().fightUi->dragonSkill("D01");
    EXPECT_EQ(fight().dragonReadyList.size(), 1u);
}

// Fingers

TEST_F(FightView, onlyAWarmHeroCanBeTakenFromTheBench)
{
    begin(describe(stage()));
    // Presses and lifts at the same point. src is read in between, because lifting the finger ends
    // the drag.
    const auto grabs = [this](Point point) {
        finger(TouchPhase::Began, point);
        const bool isDragging = drag().src != nullptr;
        finger(TouchPhase::Ended, point);
        return isDragging;
    };
    EXPECT_FALSE(grabs(slot(0)));
    app.run(5);
    EXPECT_TRUE(grabs(slot(0)));
    // There are two reserves, so the third place is empty.
    EXPECT_FALSE(grabs(slot(2)));
    EXPECT_FALSE(grabs({ 10, slot(0).y }));
    EXPECT_EQ(fight().swapMS, 0);
}

TEST_F(FightView, aReserveThatComesAfterAWhileComesAgainAndAgain)
{
    const Value battle = stage();
    battle["line"][0][2][1][0].set("turn", json(R"({"t": 2})"));
    begin(describe(battle));
    const Ref<Warrior> reserve = fight().bench1List[0];
    for (int time = 0; time < 2; ++time) {
        // The icon may be missing before the reserve is due; once he is ready it stands exactly at
        // ICON_Y. The loop waits for his coming and his leaving twice, since once would not prove
        // that it repeats.
        const auto isThere = [&] { return reserve->icon && reserve->icon->y() == ModelFight::ICON_Y; };
        ASSERT_TRUE(app.runUntil(isThere));
        ASSERT_TRUE(app.runUntil([&] { return !isThere(); }, 5));
    }
}

TEST_F(FightView, aDragAimsAtTheWeakestFirstAndHoldsItsAimAMoment)
{
    fightAWhile();
    own(1).hp = own(1).hpMax / 4;
    own(2).hp = own(2).hpMax / 5;
    const Ref<Warrior> reserve = fight().bench1List[0], weakest(&own(2));
    const Point ground { 300, ModelFight::ICON_Y - 130.0 };
    finger(TouchPhase::Began, slot(0));
    finger(TouchPhase::Moved, ground);
    // The fighter under the finger does not win at once: the weakest, at a fifth of his health
    // against a quarter for the next, was aimed at a moment ago and is kept.
    finger(TouchPhase::Moved, middleOf(own(0)));
    EXPECT_EQ(drag().aimWarrior, weakest);
    app.run(0.4);
    EXPECT_EQ(drag().aimWarrior, &own(0)) << "where the finger rests";
    // The hold on the current aim must run out before the finger goes back; otherwise the aim
    // would outlast the move over the bench.
    app.run(0.4);
    finger(TouchPhase::Moved, slot(1));
    EXPECT_FALSE(drag().aimWarrior) << "back over the bench";

    const Point column { middleOf(*weakest).x, ground.y };
    finger(TouchPhase::Moved, column);
    ASSERT_EQ(drag().aimWarrior, weakest);
    finger(TouchPhase::Began, slot(1), TestApp::kFrameSeconds, 1);
    finger(TouchPhase::Ended, slot(1), TestApp::kFrameSeconds, 1);
    EXPECT_EQ(drag().src, reserve) << "a second finger changes nothing";
    // This time the aim is fresh and still held when the finger slips back to the bench. So the
    // drop counts for the weakest fighter.
    finger(TouchPhase::Moved, slot(0));
    finger(TouchPhase::Ended, slot(0));
    app.run(0.1);
    EXPECT_EQ(fight().team1List[2], reserve);
}

TEST_F(FightView, aDragOutlivesItsAimButEndsWhenItsHeroIsCalledIn)
{
    fightAWhile();
    const Ref<Warrior> dragged = fight().bench1List[0];
    finger(TouchPhase::Began, slot(0));
    // The bench has two reserves. The first fall calls in the other one, and the drag goes on
    // without an aim; the second calls in the dragged hero himself, which ends it.
    for (const int fallen : { 0, 1 }) {
        finger(TouchPhase::Moved, middleOf(own(fallen)), 0.4);
        ASSERT_EQ(drag().aimWarrior, &own(fallen));
        EXPECT_TRUE(drag().lineSpr && drag().aimSpr);
        own(fallen).dead(); // The last of the bench steps in.
        EXPECT_FALSE(drag().aimWarrior);
        EXPECT_EQ(drag().src, fallen == 0 ? dragged : nullptr);
    }
    EXPECT_EQ(fight().team1List.back(), dragged);
    EXPECT_FALSE(drag().lineSpr || drag().aimSpr);
    EXPECT_TRUE(screen().fightUi->buttonSpr->visible());
    EXPECT_GT(PanelFight::fps(), 0.5);
    // Lifting the finger after the drag has ended must not start a swap.
    finger(TouchPhase::Ended, middleOf(own(2)));
    app.run(0.2);
    EXPECT_EQ(fight().swapMS, 0);
}

TEST_F(FightView, aPauseEndsADragAndLeavesNothingOfIt)
{
    fightAWhile();
    // The children are counted before the drag, so any line or marker left behind shows up as a
    // difference.
    const int shown = screen().dragSpr->childCount();
    finger(TouchPhase::Began, slot(0));
    finger(TouchPhase::Moved, middleOf(own()));
    ASSERT_TRUE(drag().aimWarrior);
    // The battle goes on at once, so even a pause of no length has to end the drag.
    PanelFight::stop();
    PanelFight::play();
    finger(TouchPhase::Ended, middleOf(own()));
    app.run(0.2);
    EXPECT_EQ(fight().swapMS, 0);
    EXPECT_EQ(screen().dragSpr->childCount(), shown);
    EXPECT_FALSE(own().warriorSpr()->dragArrowSpr);
    EXPECT_TRUE(screen().fightUi->buttonSpr->visible());
}

TEST_F(FightView, aTutorialStepsBackUntilTheHeroIsDroppedOnTheRightFighter)
{
    fightAWhile();
    // The second step names A005 as its key, which is own(2) in this line-up.
    gameModel().cfg_Guide.set("DRAG", json(R"([[{"mask": {}}, {"mask": {}, "key": "A005"}, {"mask": {}}]])"));
    ModelGuide& tutorial = model<ModelGuide>();
    tutorial.guide = tutorial.newGuide("DRAG");
    PanelFight::stop();
    // Drives the drag without touches: it sets the gesture and the hero, aims, and drops by
    // clearing. A drop on nobody or on the wrong fighter leaves the tutorial at step 0, each with
    // a text of its own; the right one leads to step 2.
    const auto dropOn = [&](Warrior* fighter) {
        drag().dragObj = FightDrag::Gesture {};
        drag().src = fight().bench1List[0];
        drag().startDrag();
        drag().setAim(fighter);
        drag().clearDragObj();
        return tutorial.guide->step;
    };
    EXPECT_EQ(dropOn(nullptr), 0);
    EXPECT_EQ(EffectManager::instance().lastText(), text(41000));
    EXPECT_EQ(dropOn(&own(0)), 0);
    EXPECT_EQ(EffectManager::instance().lastText(), text(41001));
    EXPECT_EQ(dropOn(&own(2)), 2);
}

TEST_F(FightView, strokesCountWhenTheyAreLongAndATenthOfASecondApart)
{
    fightAWhile();
    for (const Ref<Warrior>& enemy : fight().team2List)
        enemy->checkRage();
    ASSERT_TRUE(app.runUntil([] { return fight().rageMS == ModelFight::INJURED_RAGE_MS; }));
    Point point { 100, 300 };
    finger(TouchPhase::Began, point);
    // The time passes after the move, so each call sets the distance to the next stroke and not to
    // the one before.
    const auto stroke = [&](double length, double afterSeconds) {
        point.x += length;
        finger(TouchPhase::Moved, point, afterSeconds);
        return drag().rageCombo;
    };
    // A length of 20 is too short, and the clock stays untouched; 21 is enough.
    EXPECT_EQ(stroke(20, 0.2), 0);
    EXPECT_EQ(fight().rageMS, ModelFight::INJURED_RAGE_MS);
    EXPECT_EQ(stroke(21, 0.08), 1);
    EXPECT_LT(fight().rageMS, ModelFight::INJURED_RAGE_MS);
    // This stroke comes 0.08 seconds after the counted one and is ignored. The next comes 0.16
    // seconds after it and counts, and the last follows that by 0.101.
    EXPECT_EQ(stroke(21, 0.08), 1);
    EXPECT_EQ(stroke(21, 0.101), 2);
    EXPECT_EQ(stroke(21, 0.101), 3);
}

// Test battles

TEST_F(FightView, randomBattlesAvoidBannedUnitsWhileThereAreOthers)
{
    SingleLocalStore& store = SingleLocalStore::instance();
    // With everybody banned the draw must still return a hero instead of failing or searching
    // without end.
    store.allWarriorBan();
    EXPECT_TRUE(SingleTools::getRandomAvatarId().starts_with('A'));
    const std::vector<String>& heroes = SingleTools::getAvatarList();
    // autoWarriorBan turns the ban around and returns the new state. As all were banned, every
    // second hero is now free.
    for (size_t i = 0; i < heroes.size(); i += 2)
        EXPECT_FALSE(store.autoWarriorBan(heroes[i]));
    for (int draw = 0; draw < 50; ++draw)
        EXPECT_FALSE(store.checkWarriorBan(SingleTools::getRandomAvatarId()));
    store.allWarriorBan(false);

    store.setWarriorReady("A001", 2);
    store.setWarriorReady("A001", 1);
    store.setWarriorReady("A002", 4);
    // New store objects are asked, so the marks must have been kept outside the shared instance.
    // For A001 the later mark, 1, has replaced the 2.
    EXPECT_EQ(SingleLocalStore().checkWarriorReady("A001", 1), 1);
    EXPECT_EQ(SingleLocalStore().checkWarriorReady("A002", 3), 2);
    store.setWarriorReady("A001", 1);
    store.clearTeamReady(2);
    EXPECT_EQ(
        SingleLocalStore().checkWarriorReady("A001", 1) + SingleLocalStore().checkWarriorReady("A002", 2), 0);
}

}
