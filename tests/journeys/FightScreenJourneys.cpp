/*
 * Plays whole battles on the fight screen by touch and checks the battle's state along with what
 * is shown. JourneyFightScreen writes a stage into the combat table, announces the fight, waits
 * for the panel and starts a test battle; its tests then tap, drag and let time pass.
 * JourneyFightFilm builds on this: it lets a list of battles fight by themselves and examines the
 * map's edges after each frame. The steps of a test share one running battle, so their order
 * matters.
 */
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/FightData.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/fight/view/FightDrag.h"
#include "game/view/layer/fight/view/FightUi.h"
#include "game/view/layer/fight/view/MapSprite.h"
#include "game/view/layer/fight/view/WarriorSprite.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/single/SingleLocalStore.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "platform/ui/Slider.h"
#include "platform/value/Json.h"
#include "tests/game/Assaults.h"
#include "tests/journeys/Journey.h"

namespace {

constexpr const char* kStage = "CSHOWN";

// The rank is a sixth of the level, rounded down: level 20 gives rank 3, level 10 gives 1. The
// const below belongs to the handle, so push still fills the list behind it.
Value units(std::initializer_list<const char*> ids, int lv)
{
    const Value list = Value::list();
    for (const char* const id : ids)
        list.push(Value::record({ { "id", id }, { "lv", lv }, { "star", 3 }, { "rank", lv / 6 } }));
    return list;
}

class JourneyFightScreen : public Journey {
protected:
    JourneyFightScreen() { startGrown(readyAssaults); }
    // ALL_DRAGON is static and outlives the fixture. Without this reset a test that raises it
    // would change the battles of the tests after it.
    ~JourneyFightScreen() override { ModelFight::ALL_DRAGON = 0; }

    // Both accessors dereference the singleton unchecked, so they need a battle that exists. After
    // quitting, ask PanelFight::instance itself.
    static CommandFight& fight() { return *CommandFight::instance; }
    static PanelFight& screen() { return *PanelFight::instance; }

    // As a test battle, with heroes of that level. Parallel lines share them.
    void play(const Value& stage, int lv, int type = ModelPVE::FIGHT)
    {
        const Value own[] {
            Value::list({ units({ "A900", "A002", "A005" }, lv), units({ "A007", "A010" }, lv) }),
            Value::list({ units({ "A013", "A017" }, lv), Value::list() }),
        };
        // A line consists of its map, the enemies and, at index 2, our team. A team that the stage
        // brings along is kept; the others are written into the stage that was passed in.
        for (const auto& [index, line] : stage["line"].entries())
            if (!line[2])
                line.set(2, own[index.toInt() % 2]);
        stage.set("seed", 11);
        // startCombat gets just an id and a type, so the row has to be in the table before the
        // battle starts.
        gameModel().cfg_Combat.set(kStage, stage);
        announce(MainEvent::START_FIGHT, Value::record());
        // The panel appears some time after the announcement. If it does not, ASSERT leaves this
        // helper alone, and the calling test goes on.
        ASSERT_TRUE(app.runUntil([] { return PanelFight::instance != nullptr; }));
        screen().fightUi->startCombat(Value::record({ { "id", kStage }, { "type", type } }));
    }

    // Nobody falls in it for a long while.
    void playLongBattle(const Value& enemyBuffs = {})
    {
        const Value enemies = units({ "W003", "W005" }, 20);
        // The buffs go to W003 alone; W005 stays without.
        enemies[0].set("buffs", enemyBuffs);
        const Value line = Value::list({ "M01", Value::list({ enemies, Value::list() }) });
        const Value tough = Value::record({ { "mul", Value::record({ { "hp0", 30 } }) } });
        // The one line has no team of its own, so play puts A900, A002 and A005 in front and A007
        // and A010 on the bench. The tests count on three fighters and two reserves.
        play(Value::record(
                 { { "name", "芦苇列队" }, { "line", Value::list({ line }) }, { "extra_all", tough } }),
            20);
        ASSERT_TRUE(waitForFight());
        app.run(5);
    }

    // The rectangle is renewed first, because a unit moves between frames and the touch must land
    // where it stands now. A body at x 100 that is 60 wide gives 130.
    static Point middleOf(Warrior& unit)
    {
        unit.warriorSpr()->updateBodyRect();
        const Rect body = *unit.warriorSpr()->bodyRect;
        return { body.x + body.width / 2, body.y + body.height / 2 };
    }
    // Time passes after the event, so the seconds say how long the finger rests at the point
    // before the next call.
    void finger(TouchPhase phase, Point point, double seconds = TestApp::kFrameSeconds)
    {
        app.touch(0, phase, point);
        app.run(seconds);
    }
};

// The dragon comes last because it is offered after an ultimate, and the swap waits until superNum
// is back at 0.
TEST_F(JourneyFightScreen, thePlayerFiresAnUltimateSwapsAHeroAndCallsADragon)
{
    ModelFight::ALL_DRAGON = 2; // One is offered after the first ultimate.
    playLongBattle();
    const Ref<Warrior> hero = fight().team1List[0];
    app.tap(middleOf(*hero));
    EXPECT_EQ(fight().superNum, 0) << "not ready yet";
    // A full bar is not enough for the tap: mpWarnType reaches 2 in a later frame, so the test
    // waits for that.
    hero->addMp(hero->mpMax);
    ASSERT_TRUE(app.runUntil([&] { return hero->mpWarnType == 2; }));
    app.run(0.3);
    see("ready");
    app.tap(middleOf(*hero));
    app.run(0.3);
    EXPECT_TRUE(hero->isSuper());
    see("ultimate");
    ASSERT_TRUE(app.runUntil([] { return fight().superNum == 0; }));

    const Ref<Warrior> reserve = fight().bench1List[1], replaced = fight().team1List[2];
    const Point icon { reserve->icon->x(), reserve->icon->y() - 60 };
    // While a reserve is held the battle runs at half speed; fps() is a factor, not a count of
    // frames.
    finger(TouchPhase::Began, icon, 0.3);
    EXPECT_EQ(PanelFight::fps(), 0.5);
    see("pressed");
    // The aim follows the finger with a delay. Resting for 0.4 seconds makes sure that the reserve
    // replaces this fighter and not one aimed at before.
    finger(TouchPhase::Moved, middleOf(*replaced), 0.4);
    see("aimed");
    finger(TouchPhase::Ended, middleOf(*replaced), 0.7);
    EXPECT_EQ(fight().team1List[2], reserve);
    EXPECT_EQ(fight().bench1List[1], replaced);
    see("swapped");
    app.run(1.5);

    Node* dragon = nullptr;
    // Which dragon is offered is left open. The first of the four names found is kept, and after
    // that findName is no longer called.
    for (const char* const id : { "D01", "D02", "D03", "D04" })
        dragon = dragon ? dragon : app.findName(id);
    ASSERT_TRUE(dragon);
    tap(*dragon);
    EXPECT_GT(fight().dragonNum, 0);
    see("dragon");
}

TEST_F(JourneyFightScreen, aSecondFingerDoesNotHoldUpADrag)
{
    playLongBattle();
    const Ref<Warrior> reserve = fight().bench1List[0], replaced = fight().team1List[1];
    const Point icon { reserve->icon->x(), reserve->icon->y() - 60 };
    finger(TouchPhase::Began, icon);
    finger(TouchPhase::Ended, icon); // From now on the icon lies above the rest of the layer.
    finger(TouchPhase::Began, icon);
    // This finger goes straight to app.touch, since finger() speaks for touch 0. No time passes in
    // between, so its events fall between two moves of the drag.
    app.touch(1, TouchPhase::Began, { 500, 300 });
    finger(TouchPhase::Moved, middleOf(*replaced), 0.4);
    app.touch(1, TouchPhase::Moved, { 510, 320 });
    finger(TouchPhase::Ended, middleOf(*replaced), 0.7);
    EXPECT_EQ(fight().team1List[1], reserve);
    EXPECT_FALSE(screen().fightDrag->src);
}

TEST_F(JourneyFightScreen, strokesCutARagingEnemy)
{
    playLongBattle(
        Value::record({ { "rage", Value::record({ { "t", 180 }, { "vl", Value::list({ 1, 1 }) } }) } }));
    const auto raging = [](const Ref<Warrior>& unit) { return unit->hasBuff(Buff::RAGE); };
    // The search result is dereferenced at once, which needs the raging enemy that playLongBattle
    // was given above.
    const Ref<Warrior> enemy = *std::ranges::find_if(fight().team2List, raging);
    see("raging");
    app.tap(middleOf(*enemy));
    app.run(1.5);
    // rageMS tells the phases apart: it stands at INJURED_RAGE_MS until the first stroke, is
    // negative during the burst and returns to 0 at the end.
    ASSERT_EQ(fight().rageMS, ModelFight::INJURED_RAGE_MS) << "the clock waits for the first stroke";
    see("armed");
    tapName("pause");
    EXPECT_TRUE(PanelFight::isPlay);

    const int hp = enemy->hp;
    finger(TouchPhase::Began, { 200, 500 });
    // The finger zigzags between x 440 and 200, so each stroke is at least 240 long, and y wanders
    // from 400 to below 600: stroke 4 goes to 588, stroke 5 to 435. The strokes are 0.13 seconds
    // apart, enough for all twelve to count.
    for (int stroke = 0; stroke < 12; ++stroke)
        finger(TouchPhase::Moved, { stroke % 2 ? 200.0 : 440, 400.0 + stroke * 47 % 200 }, 0.13);
    EXPECT_EQ(screen().fightDrag->rageCombo, 12);
    EXPECT_LT(enemy->hp, hp);
    see("strokes");
    finger(TouchPhase::Ended, { 200, 500 });
    ASSERT_TRUE(app.runUntil([] { return fight().rageMS < 0; }));
    app.run(0.9);
    see("burst");
    app.run(0.9);
    see("orbs");
    ASSERT_TRUE(app.runUntil([] { return fight().rageMS == 0; }));
    EXPECT_FALSE(raging(enemy));
    app.run(0.5);
    see("after");
}

TEST_F(JourneyFightScreen, autoFightPauseReplayAndQuit)
{
    playLongBattle();
    tapName("auto");
    const Ref<Warrior> hero = fight().team1List[0];
    hero->addMp(hero->mpMax);
    // No finger touches the hero here; the automatic mode has to fire the ultimate.
    EXPECT_TRUE(app.runUntil([&] { return hero->isSuper(); }, 5));
    see("auto");

    tapName("pause");
    const int left = fight().sceneMS;
    app.run(1);
    EXPECT_EQ(fight().sceneMS, left);
    see("paused");
    tapName("continue");
    EXPECT_LT(fight().sceneMS, left);

    tapName("pause");
    tapName("replay");
    // A new battle has 90 seconds. The old one had been running for about five, so a clock above
    // 89 seconds proves a fresh start.
    EXPECT_GT(fight().sceneMS, 89'000);
    EXPECT_FALSE(app.findName("continue"));
    ASSERT_TRUE(waitForFight());
    // The curtain is still there when the fight begins, which makes this the moment to test that a
    // pause removes it.
    ASSERT_TRUE(screen().switchSkeleton);
    tapName("pause");
    EXPECT_FALSE(screen().switchSkeleton) << "the curtain would hide the menu";
    tapName("quit");
    EXPECT_TRUE(app.runUntil([this] { return isInCity(); }));
    EXPECT_FALSE(PanelFight::instance);
}

TEST_F(JourneyFightScreen, theSettingsOpenAboveThePauseMenu)
{
    playLongBattle();
    tapName("pause");
    tapName("settings");
    ASSERT_TRUE(isOpen("PanelSysSetting"));
    app.run(0.7);
    see("settings");
    // SHOW_GOD is static, so the switch is pressed twice and ends as it was found.
    const bool showedArtifacts = ModelFight::SHOW_GOD;
    tapName("god");
    EXPECT_NE(ModelFight::SHOW_GOD, showedArtifacts);
    tapName("god");
    closePanel("PanelSysSetting");
    app.run(0.5);
    // Closing the settings returns to the pause menu; the battle must not go on until "continue"
    // is pressed.
    EXPECT_FALSE(PanelFight::isPlay);
    tapName("continue");
    EXPECT_TRUE(PanelFight::isPlay);
}

TEST_F(JourneyFightScreen, developersBendTheBattle)
{
    gameModel().isTest = true;
    playLongBattle();
    see("buttons");
    // A touch 30 to the right of the control's origin speeds the battle up, one 30 to the left
    // slows it down. Four steps up reach 5, two steps back 1.3.
    const Point speed = app.findName("speed")->toGlobal({ 30, 0 });
    for (int step = 0; step < 4; ++step)
        app.tap(speed);
    EXPECT_EQ(PanelFight::fps(), 5);
    for (int step = 0; step < 2; ++step)
        app.tap({ speed.x - 60, speed.y });
    EXPECT_EQ(PanelFight::fps(), 1.3);
    const int hp = fight().team2List[0]->hp;
    tap("敌伤");
    // One press must cost more than a quarter of the health: from 1000 it has to fall below 750.
    EXPECT_LT(fight().team2List[0]->hp, hp * 0.75);

    tapName("pause");
    see("damage");
    tapName("M07");
    EXPECT_EQ(fight().getMap(), "M07");
    EXPECT_FALSE(app.findText("胜利"));
    ASSERT_TRUE(waitForFight());
    tapName("pause");
    tap("还原");
    ASSERT_TRUE(waitForFight());

    tap("关卡");
    see("stages");
    tapName("C0002");
    EXPECT_EQ(fight().fightData()->id, "C0002");
    tap("3路");
    EXPECT_EQ(CommandFight::line, 3);
    ASSERT_TRUE(waitForFight());
    app.run(1.5);
    see("three-lines");
    // The condition itself does the tapping: it is tried again until tapText finds the button, and
    // then stops.
    EXPECT_TRUE(
        app.runUntil([this] { return app.tapText("超时"); }, 5)); // The screen may be held for a moment.
    EXPECT_TRUE(app.runUntil([] { return fight().winner == CommandFight::kTimeOut; }, 3));
    app.run(5);
    see("time-out");
    app.tap({ 320, 600 });
    EXPECT_EQ(fight().winner, 0) << "a touch on the sign starts the same kind of battle again";
    EXPECT_EQ(CommandFight::line, 3);
}

TEST_F(JourneyFightScreen, developersLookAtUnits)
{
    gameModel().isTest = true;
    playLongBattle();
    tap("战士");
    EXPECT_FALSE(PanelFight::isPlay);
    // The touch lands 50 above the unit's origin. The ban is read through a new store object, so
    // it must have got beyond the one that the screen uses.
    app.tap(app.findName("A002")->toGlobal({ 0, -50 }));
    EXPECT_TRUE(SingleLocalStore().checkWarriorBan("A002"));
    app.run(0.2);
    see("all");
    tap("全解");
    EXPECT_FALSE(SingleLocalStore().checkWarriorBan("A002"));
    // This reference holds until the next change of unit, which takes the figure off the screen.
    WarriorSprite& figure = *app.find<WarriorSprite>("A002");
    figure.doMovement("a11");
    app.run(3);
    EXPECT_FALSE(figure.body()->isPlaying());
    EXPECT_EQ(figure.body()->actionName(), "a11") << "it holds the last pose";
    tap("上个战士");
    EXPECT_FALSE(app.findName("A002"));
    see("repeated");

    tap("切换");
    tap("下个战士");
    // The head is enlarged on one unit, stored, and applied after moving on to the next. So the
    // 1.5 found on A002 was carried over.
    app.find<Slider>("scale of head")->setValue(1.5);
    tap("存骨");
    tap("下个战士");
    tap("换骨");
    EXPECT_EQ(app.find<WarriorSprite>("A002")->body()->joint("head").ownScaleX(), 1.5);
    see("one");
    for (const char* const button : { "变形", "换装", "下个动作" })
        tap(button);
    see("changed");
    tap("重置");
    EXPECT_EQ(app.find<Slider>("scale of head")->value(), 1);
    tap("切换");
    app.tap({ 630, 740 });
    EXPECT_TRUE(PanelFight::isPlay);
}

// The type decides how the stage is read: above 0 ask parses it as JSON, otherwise play gets the
// table row of that id.
struct Film {
    const char* name;
    const char* stage; // Or the request for a battle that the server describes.
    // Used by play for teams that a stage lacks; ask does not read it.
    int lv;
    int type = ModelPVE::FIGHT;
    const char* title = "";
};

class JourneyFightFilm : public JourneyFightScreen, public testing::WithParamInterface<Film> {
protected:
    // The mode and the request have to be in ModelPVE, and the line-up in the user's data, before
    // the event is announced.
    void ask(const Film& film)
    {
        const Value request = readJson(film.stage).value();
        request.set("myteam", readJson(R"([["A900", "A002", "A005"], ["A007", "A010"]])").value());
        model<ModelPVE>().type = film.type;
        model<ModelPVE>().pvpFight = request;
        userModel().setEmbattleId(request["myteam"]);
        announce(MainEvent::START_FIGHT_SERVER, request);
        ASSERT_TRUE(waitForFight());
        EXPECT_THAT(fight().getName(), testing::HasSubstr(film.title));
    }

    // The scenery fills each strip, and no layer of it ends on the screen.
    static void expectNoMapEdge()
    {
        for (int line = 0; screen().hasLine(line); ++line) {
            const Container& strip = screen().getLineMask(line);
            const Rect shown = strip.clip()->rect();
            // Both rectangles are in the strip's own coordinates, so the camera's position and
            // scale are already accounted for. The height is checked for the background as a
            // whole, the width for each layer of background and foreground, with a hundredth
            // allowed for rounding.
            const Rect map = screen().getLineBg(line).bounds(&strip);
            ASSERT_LE(map.y, shown.y);
            ASSERT_GE(map.bottom(), shown.bottom());
            for (const MapSprite* const side : { &screen().getLineBg(line), &screen().getLineFg(line) })
                for (const Ref<Node>& layer : side->disList) {
                    ASSERT_LE(layer->bounds(&strip).x, 0.01) << line;
                    ASSERT_GE(layer->bounds(&strip).right(), ModelFight::FIGHT_WIDTH - 0.01) << line;
                }
        }
    }
};

TEST_P(JourneyFightFilm, showsNoEdgeOfTheMapFromCurtainToSign)
{
    constexpr int kFramesAPicture = 40, kLongest = 6000;
    const Film& film = GetParam();
    const Value row = gameModel().cfg_Combat[film.stage];
    // An ASSERT inside ask would leave ask alone, hence the check around it. Stages missing from
    // the combat table come from the guide's, and as a copy, because play writes a seed and teams
    // into them.
    if (film.type > 0)
        ASSERT_NO_FATAL_FAILURE(ask(film));
    else
        play((row ? row : gameModel().cfg_Guide["data"][film.stage]).copyValues(), film.lv, film.type);
    // autoMode is static and may still be set from an earlier battle, so autoFight is called from
    // manual mode alone.
    if (CommandFight::autoMode == CommandFight::kManual)
        screen().fightUi->autoFight();
    int framesAfterEnd = 0;
    // A failed ASSERT in expectNoMapEdge ends just that helper. HasFatalFailure stops the loop, or
    // the same edge would be reported in each later frame.
    for (int frame = 0; frame < kLongest && framesAfterEnd < 220 && !HasFatalFailure(); ++frame) {
        app.step();
        if (!PanelFight::instance) // The result screen has taken over.
            return;
        expectNoMapEdge();
        if (frame % kFramesAPicture == 5)
            see("film");
        // winner is 0 until the battle is decided; from then on each frame adds one, and 220
        // frames of the ending are watched.
        framesAfterEnd += fight().winner != 0;
    }
    // Reached when the panel is still there: a battle undecided after 6000 frames fails here.
    EXPECT_NE(fight().winner, 0);
}

const Film kFilms[] {
    { "threeWaves", "C1008", 8 },
    { "twoLines", "C0009", 10 },
    { "arena", R"({"rank": 20, "ruid": "900020"})", 0, ModelPVE::PVP, " 对 " },
    { "hell", R"({"stage": 1})", 0, ModelPVE::HELL, "第1层" },
    { "mine", R"({"target_team_index": 1})", 0, ModelPVE::GRAVEORE, "劫矿" },
    { "tutorial", FightData::kTutorial, 0, ModelPVE::GUIDE },
};
// GoogleTest makes the name part of the test's name, so it must be unique and free of spaces and
// signs.
INSTANTIATE_TEST_SUITE_P(
    , JourneyFightFilm, testing::ValuesIn(kFilms), [](const auto& film) { return film.param.name; });

}
