/*
 * Checks the animated figures: which action plays when one is tapped or asked for, when callbacks
 * run, how skeletons load and are released, where speech bubbles stand, and how figures walk and
 * flee. Skeleton data is built in memory with a single joint and plate, since the tests look only
 * at action names, scale and blend. Most tests hand it straight to the skeleton manager, while one
 * writes real files to go through the loading path. Actions are moved on by the skeleton clock and
 * pauses by the app's time, so the tests drive the two separately.
 */
#include "game/data/WarriorConfig.h"
#include "game/manager/SkeletonManager.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_TextPop.h"
#include "game/view/control/ItemAvatar.h"
#include "platform/display/ImageFile.h"
#include "platform/display/Quad.h"
#include "platform/file/Files.h"
#include "platform/skeleton/Skeleton.h"
#include "platform/skeleton/SkeletonClock.h"
#include "platform/value/Amf3.h"
#include "platform/value/Compression.h"
#include "tests/game/control/ControlTest.h"

using Names = std::vector<String>;

namespace {

const String kFolder = "app-storage:/assets/bone/";

// Actions take a second; "stand", "move" and "run" go on.
Value skeletons(const String& name, const Names& actions)
{
    const Value acts = Value::list();
    for (const String& action : actions) {
        // An action with 0 turns repeats without end, while one with 1 turn ends after its second
        // and lets the figure go on to something else.
        const bool isEndless = action == "stand" || action == "move" || action == "run";
        acts.push(Value::record({ { "id", action }, { "span", 1 }, { "turns", isEndless ? 0 : 1 } }));
    }
    const Value joint
        = Value::record({ { "id", "root" }, { "on", -1 }, { "rest", Value::list({ 0, 0, 0 }) } });
    // The face names the cut "dot", which has to exist in cuts() as well.
    const Value face = Value::record({ { "cut", "dot" }, { "put", Value::list({ 0, 0 }) } });
    const Value plate = Value::record({ { "id", "dot" }, { "on", 0 }, { "faces", Value::list({ face }) } });
    const Value puppet = Value::record({ { "id", name }, { "joints", Value::list({ joint }) },
        { "plates", Value::list({ plate }) }, { "acts", acts } });
    return Value::record({ { "form", 1 }, { "puppets", Value::list({ puppet }) } });
}

Value cuts()
{
    // The one cut covers the whole 8 by 8 sheet, which matches the size of the pictures used with
    // it.
    return Value::record({ { "form", 1 }, { "w", 8 }, { "h", 8 },
        { "cuts", Value::record({ { "dot", Value::list({ 0, 0, 8, 8 }) } }) } });
}

}

class FigureTest : public ControlTest {
protected:
    FigureTest() { Tools::$assetsData = Value::record(); }
    ~FigureTest() override
    {
        // The figures go first, because they still use the skeletons that the loop below clears.
        root->removeChildren(Disposal::Dispose);
        // The loop walks a copy of the names, as clear() would otherwise change the list during
        // the walk.
        for (const String& name : std::deque<String>(SkeletonManager::instance().packages()))
            SkeletonManager::instance().clear(name);
        Tools::$assetsData = {};
    }

    static void hold(const String& name, const Names& actions)
    {
        // Marks the skeleton file as present and then puts the finished skeleton into the manager.
        // A figure made afterwards has its body at once, without any loading.
        Tools::$assetsData.set(kFolder + name + "/skeleton.amf3", 1);
        SkeletonManager::instance().addTextureAtlas(SkeletonData::read(skeletons(name, actions)),
            SkeletonAtlas::read(cuts(), *Texture::fromColor(0, 8, 8)), name);
    }
    Ref<ItemAvatar> figure(const String& res)
    {
        // The place decides where to tap: (300, 450) in the tests is 50 above the figure's origin.
        const auto result = put(make<ItemAvatar>(), 300, 500);
        result->setData(
            Value::record({ { "config", Value::owning(make<WarriorConfig>()) }, { "res", res } }));
        return result;
    }
    Ref<ItemAvatar> figure(const String& res, const Names& actions)
    {
        hold(res, actions);
        return figure(res);
    }
    // Moves the skeletons on directly, without running a frame of the app.
    static void pass(double seconds) { SkeletonClock::global().advance(seconds); }
};

TEST_F(FigureTest, tapsPlayTheIdleActionsInTurn)
{
    struct Case {
        Names has, plays;
    };
    // The turn is cheer0, a00, a10, a20, a30 and then cheer0 again. The second figure lists a20
    // before a10 and still plays a10 first; what it lacks is skipped. cheer1 has no turn of its
    // own, as it is the second half of cheer0.
    for (const Case& each : { Case { { "stand", "cheer0", "cheer1", "a00", "a10", "a20", "a30" },
                                  { "cheer0", "a00", "a10", "a20", "a30", "cheer0" } },
             Case { { "stand", "a20", "a10", "cheer0" }, { "cheer0", "a10", "a20", "cheer0" } } }) {
        const auto hero = figure("A001", each.has);
        hero->isRandom = true;
        Names played;
        for (size_t i = 0; i < each.plays.size(); ++i) {
            app.tap({ 300, 450 });
            played.push_back(hero->animationName());
            app.tap({ 300, 450 }); // Not while it acts.
            EXPECT_EQ(hero->animationName(), played.back());
            // Two passes are needed because cheer0 goes on with cheer1 for another second before
            // the figure stands again.
            pass(1.1);
            pass(1.1);
            EXPECT_EQ(hero->animationName(), "stand");
        }
        EXPECT_EQ(played, each.plays);
        hero->removeFromParent(Disposal::Dispose);
    }
}

TEST_F(FigureTest, playsWhatComesNearestToAMissingAction)
{
    struct Case {
        const char* res;
        Names has;
        const char *before, *asked, *played;
    };
    // For A001, "run" and "move" stand in for each other; with neither there, the current action
    // goes on, while an unknown one leads back to "stand". For D02, a11 replaces a10, a missing
    // a10 without a11 leads to "stand", and an unknown action changes nothing.
    for (const Case& each : {
             Case { "A001", { "stand", "run" }, "stand", "move", "run" },
             Case { "A001", { "stand", "move" }, "stand", "run", "move" },
             Case { "A001", { "stand", "a20" }, "a20", "run", "a20" },
             Case { "A001", { "stand", "a20" }, "a20", "wave", "stand" },
             Case { "D02", { "stand", "a11" }, "stand", "a10", "a11" },
             Case { "D02", { "stand", "a20" }, "a20", "a10", "stand" },
             Case { "D02", { "stand", "a20" }, "a20", "wave", "a20" },
         }) {
        const auto unit = figure(each.res, each.has);
        unit->play(each.before);
        unit->play(each.asked);
        EXPECT_EQ(unit->animationName(), each.played) << each.res << " " << each.asked;
        unit->removeFromParent(Disposal::Dispose);
    }
}

TEST_F(FigureTest, callsBackAfterTheSecondHalf)
{
    const auto hero = figure("A001", { "stand", "cheer0", "cheer1", "gift" });
    int calls = 0;
    const auto count = [&calls] { ++calls; };
    // The callback belongs to the whole pair: it stays silent when cheer0 ends and runs once after
    // cheer1.
    hero->play("cheer0", count);
    pass(1.1);
    EXPECT_EQ(hero->animationName(), "cheer1");
    EXPECT_EQ(calls, 0);
    pass(1.1);
    EXPECT_EQ(calls, 1);
    // Asking for the action that already plays calls back at once. Otherwise the caller would wait
    // for the end of an endless action.
    hero->play("stand", count); // It stands already.
    EXPECT_EQ(calls, 2);

    hero->setType(ItemAvatar::SNEAK);
    hero->play("gift", count);
    pass(1.1);
    EXPECT_EQ(calls, 3);
    EXPECT_EQ(hero->animationName(), "gift") << "A thief holds its pose.";

    const auto unknown = figure("test_W");
    unknown->play("stand", count);
    EXPECT_EQ(calls, 4) << "Nobody waits for a figure without files.";
}

TEST_F(FigureTest, idlesWithAnotherActionEachTime)
{
    const auto hero = figure("A001", { "stand", "a00", "a10" });
    int ends = 0;
    // random() is called five times in all, each time before the last action has ended. Only the
    // callback of the last call runs, so the count is 1 and not 5.
    hero->random([&ends] { ++ends; });
    for (int i = 0; i < 4; ++i) {
        const String before = hero->animationName();
        hero->random([&ends] { ++ends; });
        EXPECT_NE(hero->animationName(), before);
    }
    pass(1.1);
    EXPECT_EQ(ends, 1);
    // a00 alone leaves nothing to alternate with, so this figure keeps standing.
    const auto simple = figure("A002", { "stand", "a00" });
    simple->random();
    EXPECT_EQ(simple->animationName(), "stand");
}

TEST_F(FigureTest, takesItsSettingsOverToAnotherUnit)
{
    const auto hero = figure("test_W"); // Without files.
    // There is no body yet to take these settings. The figure has to remember them and apply them
    // when setSkin() brings one.
    hero->setGray(true);
    hero->setScale(0.5);
    hero->setRate(2);
    hold("A001", { "stand" });
    hold("A900", { "stand" });
    hero->setSkin("A001");
    const Skeleton* body = hero->getArmatureClip();
    ASSERT_TRUE(body);
    EXPECT_EQ(body->scaleX(), 0.5);
    EXPECT_EQ(body->timeScale(), 2);
    EXPECT_EQ(body->blend(), "normal") << "The blend comes after the grey.";
    EXPECT_TRUE(SkeletonClock::global().contains(*body));

    // Without flash the body leaves the clock and its action stands still.
    hero->setFlash(false);
    EXPECT_FALSE(SkeletonClock::global().contains(*body));
    hero->setSkin("A002"); // Its files are missing.
    // The body is fetched again because setSkin() may have replaced the one held above. A900
    // stands in for missing files, which works only because it was held before.
    EXPECT_EQ(hero->getArmatureClip()->shownTexture(), "A900");
}

TEST_F(FigureTest, aSkeletonThatComesTooLateIsReleased)
{
    // ASSERT_TRUE returns from the function around it without a value, so here a failure leaves
    // only the lambda. Each file is also entered in the asset list.
    const auto save = [](const String& file, ByteView content) {
        ASSERT_TRUE(Files::write(kFolder + "A001/" + file, content));
        Tools::$assetsData.set(kFolder + "A001/" + file, 1);
    };
    save("skeleton.amf3", deflateBytes(*writeAmf3(skeletons("A001", { "stand" }))));
    save("texture.amf3", deflateBytes(*writeAmf3(cuts())));
    save("texture.png", encodePng(*make<Bitmap>(8, 8)));
    const size_t before = TestApp::counts().skeletons;
    const auto gone = figure("A001"), stays = figure("A001");
    EXPECT_FALSE(stays->getArmatureClip());
    // The figure is cleared while its files are still loading. When they arrive only the other
    // figure may get a skeleton, so the number rises by one and not by two.
    gone->clear();
    EXPECT_TRUE(app.runUntil([&] { return stays->getArmatureClip() != nullptr; }));
    EXPECT_EQ(TestApp::counts().skeletons, before + 1);
}

TEST_F(FigureTest, keepsItsBubbleOnTheScreen)
{
    const auto dragon = figure("D02", { "stand" }); // 560 high.
    // The place above the head would be -560 - height + 80, which with the figure at y 500 is 20 -
    // height on the stage. That is beyond the upper edge for any bubble higher than 20, so it is
    // moved down to -288.
    dragon->showPop("往上看。", 2, C_TextPop::TEXTPOP_TOP);
    const auto bubble = app.findAll<C_TextPop>().at(0);
    EXPECT_EQ(bubble->y(), -288);
    EXPECT_EQ(bubble->x(), -100);
    // The guide bubble is not moved down and keeps the computed place. The last two arguments are
    // added to it: 7 to y, and 5 to x, which gives -100 + 5 = -95.
    dragon->showGuidePop("往上看。", ItemAvatar::kChatBubble, 2, C_TextPop::TEXTPOP_TOP, {}, 200, 5, 7);
    EXPECT_EQ(bubble->y(), -560 - bubble->height() + 80 + 7);
    EXPECT_EQ(bubble->x(), -95);
    dragon->showPop("这边。", 2, C_TextPop::TEXTPOP_LEFT, {}, 300, -1, -90);
    EXPECT_EQ(bubble->x(), 40);
    EXPECT_EQ(bubble->y(), -90);
    // A figure reuses its one bubble, which is why the reference taken at the start can be checked
    // after each call.
    EXPECT_EQ(app.findAll<C_TextPop>().size(), 1u);
}

// Walking

class WalkTest : public FigureTest {
protected:
    WalkTest()
    {
        game.sceneWidth = 1000;
        game.sceneHeight = 400;
        // The thief's speed of 6 and the 80 in its run_range return in the numbers expected below.
        game.cfg_SystemSimple.set("thief",
            Value::record({ { "speed", 6 }, { "run_range", Value::list({ 300, 80 }) },
                { "show_pop",
                    Value::list({ Value::list(), Value::list({ 61304 }), Value::list({ 61307 }) }) } }));
        game.cfg_SystemSimple["main_scene"].set("scale", Value::list({ 0.5, 1 }));
        hold("A001", { "stand", "run", "move", "injured", "tired" });
    }
    Ref<ItemAvatar> walker(int type, double x, double y)
    {
        const auto result = figure("A001");
        result->setType(type);
        result->setPosition(x, y);
        return result;
    }
};

TEST_F(WalkTest, headsForItsTargetAtTopSpeed)
{
    const auto walker = this->walker(ItemAvatar::SELF, 100, 100);
    // The target is the walker's own place, so there is no direction to take. It must still get
    // its full speed of 12, along x, and not a division by zero.
    walker->seek({ 100, 100 });
    EXPECT_TRUE(walker->velocity.equals({ 12, 0 }));
    walker->velocity.zero();
    walker->flee({ 200, 100 });
    EXPECT_TRUE(walker->velocity.equals({ -12, 0 }));

    // The velocity still points left from flee(), yet one seek() turns it round completely. The
    // first step goes from 100 to 112; the 10 left are less than a step of 12, so the second ends
    // exactly on the target.
    walker->seek({ 122, 100 });
    walker->update(); // 10 units are left: not there yet.
    EXPECT_EQ(walker->x(), 112);
    EXPECT_EQ(walker->animationName(), "run");
    EXPECT_TRUE(walker->isMove);
    walker->update();
    EXPECT_EQ(walker->x(), 122);
    EXPECT_EQ(walker->animationName(), "stand");
    EXPECT_FALSE(walker->isMove);
    walker->update();
    EXPECT_EQ(walker->x(), 122);
}

TEST_F(WalkTest, othersPauseOnArrival)
{
    const auto walker = this->walker(ItemAvatar::PLAYER, 100, 100);
    walker->seek({ 104, 100 });
    walker->update();
    // The new target is given at once but has to wait. At 4 seconds the walker is still at 104, at
    // 5.1 it moves on by 5 to 109, so the pause ends between the two.
    walker->seek({ 300, 100 });
    app.run(4);
    walker->update();
    EXPECT_EQ(walker->x(), 104);
    app.run(1.1); // Chance gives half of the longest pause.
    walker->update();
    EXPECT_EQ(walker->x(), 109);
}

TEST_F(WalkTest, theThiefTurnsBackAtTheEdges)
{
    struct Case {
        Point place;
        double finderY;
        Point heading, held, target;
    };
    // One step of 6 crosses the edge and is held there: 998 + 6 gives 1000 and 348 + 6 gives 350,
    // the lower limit in a scene 400 high. The new target lies 80 back inside, such as 1000 - 80 =
    // 920. At the right edge the thief also turns away from its finder: up to y 100 when the
    // finder is at 300, down to 350 when it is at 100.
    for (const Case& each : {
             Case { { 998, 200 }, 300, { 1300, 200 }, { 1000, 200 }, { 920, 100 } },
             Case { { 998, 200 }, 100, { 1300, 200 }, { 1000, 200 }, { 920, 350 } },
             Case { { 2, 200 }, 300, { -300, 200 }, { 0, 200 }, { 80, 100 } },
             Case { { 500, 348 }, 300, { 500, 900 }, { 500, 350 }, { 500, 270 } },
             Case { { 500, 2 }, 300, { 500, -900 }, { 500, 0 }, { 500, 80 } },
         }) {
        const auto thief = walker(ItemAvatar::SNEAK, each.place.x, each.place.y);
        const auto finder = walker(ItemAvatar::SELF, 700, each.finderY);
        // Plenty of strength, so that the thief does not collapse before it reaches the edge.
        thief->energyBar(500);
        thief->injuredAndRun(*finder);
        EXPECT_EQ(thief->animationName(), "injured");
        app.run(0.6);
        EXPECT_EQ(thief->animationName(), "run");
        // Replaces the course the thief chose for itself, so that the next step is certain to meet
        // the edge.
        thief->seek({ each.heading.x, each.heading.y });
        thief->update();
        EXPECT_EQ(thief->x(), each.held.x);
        EXPECT_EQ(thief->y(), each.held.y);
        // The direction is taken from the place where the thief is held, not from where it
        // started, and has the length of one step, 6.
        const Vector2D way
            = Vector2D(each.target.x, each.target.y).subtract(thief->position()).normalize().multiply(6);
        EXPECT_LT(thief->velocity.dist(way), 1e-9) << each.place.x << " " << each.place.y;
    }
}

TEST_F(WalkTest, theThiefCollapsesWhenItsStrengthIsUsedUp)
{
    const auto thief = walker(ItemAvatar::SNEAK, 500, 200), finder = walker(ItemAvatar::SELF, 600, 200);
    game.sneakPower = 1600;
    // Each step of 6 uses up as much strength, so 12 lasts for two: the thief is still up after
    // the first and collapses on the second.
    thief->energyBar(12);
    thief->injuredAndRun(*finder);
    app.run(0.6);
    thief->seek({ 100, 200 });
    thief->update();
    EXPECT_FALSE(thief->isDead);
    thief->update();
    EXPECT_TRUE(thief->isDead);
    EXPECT_EQ(thief->animationName(), "tired");
    EXPECT_EQ(game.sneakPower, 0);
    // Once it has collapsed, another hit must neither change its pose nor make it run.
    thief->injuredAndRun(*finder);
    EXPECT_EQ(thief->animationName(), "tired");
}

TEST_F(WalkTest, isSmallerFurtherUp)
{
    // Gives the walker's parent a height of 800, over which the scale goes from 0.5 to 1.
    root->addChild(make<Quad>(640, 800));
    const auto walker = this->walker(ItemAvatar::SELF, 300, 396);
    EXPECT_EQ(walker->getScale(0), 0.5);
    EXPECT_EQ(walker->getScale(800), 1);
    walker->seek({ 0, 396 });
    walker->update();
    // At y 396 the scale is 0.5 + 0.5 * 396 / 800 = 0.7475. The walk is level, so y stays the
    // same, and the minus sign mirrors the body.
    EXPECT_DOUBLE_EQ(walker->getArmatureClip()->scaleX(), -0.7475) << "It looks to the left.";
}
