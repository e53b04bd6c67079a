/*
 * Drives the in-game test console through the real user interface: a journey opens it with F1,
 * types override texts into its boxes and checks what the game then reads in their place. The
 * fixture turns the test flag on before the console opens and empties the overrides afterwards,
 * because they are static state that would outlive a test. Texts are entered by focus, shortcut
 * and typing, so they take the same way through key handling as real input. From there the
 * journeys follow them into messages, effects, tutorials, skills, stages and maps.
 */
#include "game/base/Shorthand.h"
#include "game/data/SkillConfig.h"
#include "game/data/SkillData.h"
#include "game/event/MainEvent.h"
#include "game/manager/EffectManager.h"
#include "game/view/control/C_NativeText.h"
#include "game/view/layer/effect/EffectTest.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/FightData.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/single/SingleLocalStore.h"
#include "game/view/layer/single/SingleTools.h"
#include "platform/value/Json.h"
#include "tests/journeys/Journey.h"

namespace {

constexpr const char* kUnreadable = "基本格式错误";

class ConsoleJourney : public Journey {
protected:
    ConsoleJourney()
    {
        startGrown();
        gameModel().isTest = true;
        app.pressKey(KeyCode::F1);
    }
    ~ConsoleJourney() override
    {
        for (int mode = 0; mode < TestOverrides::kModes; ++mode)
            for (int slot = 0; slot < TestOverrides::kSlots; ++slot)
                TestOverrides::set(mode, slot, {});
        // Runs after the overrides are emptied, so that the fight constants are taken again
        // without them; one journey sets ACT_MS to 40, which would otherwise leak into later
        // tests.
        ModelFight::updateAttrs();
    }

    static EffectTest* console() { return static_cast<EffectTest*>(EffectManager::instance().getTest()); }
    static TextInput& box(int i = 0) { return *TextInput::shown().at(i); }
    static String keyIn(int i = 0) { return EffectTest::formateStr(box(i).text()).key; }
    // Focus comes first because the shortcut and the typing go to the focused box. Ctrl+A selects
    // the old text, so the typed text replaces it instead of being added to it.
    void replace(int i, const String& typed)
    {
        box(i).takeFocus();
        control('A');
        app.type(typed);
        app.step();
    }
    void control(int code)
    {
        KeyEvent key(Application::kKeyDown, code);
        key.control = true;
        app.keyDown(key);
        // The key is let go again, so that a repeated shortcut, such as a hundred times Ctrl+Z,
        // counts as a new press each time.
        app.keyUp(code);
        app.step();
    }
};

}

TEST_F(ConsoleJourney, aTextIsOverriddenWhileTheTestFlagIsOn)
{
    const String usual = msg(kEnterText);
    tap("文本");
    write(1, "\"20009\":'第 二',");
    write(2, "\"20045\":[1]");
    // The blank inside the quotes is dropped when the message is read. The other box holds a list,
    // which is not a text, so message 20045 must not turn into "1".
    EXPECT_EQ(msg("20009"), "第二");
    EXPECT_NE(msg(20045), "1");
    write(0, "\"20009\":'a ~b',");
    app.pressKey(KeyCode::Space);
    see("texts");
    app.pressKey(KeyCode::F1);
    EXPECT_FALSE(console());
    EXPECT_TRUE(TextInput::shown().empty());
    EXPECT_EQ(msg(kEnterText), "ab");
    // Nothing is cleared here: the flag alone decides whether the override or the usual text is
    // given.
    gameModel().isTest = false;
    EXPECT_EQ(msg(kEnterText), usual);
    gameModel().isTest = true;

    app.pressKey(KeyCode::Space);
    // The reopened box shows the typed text without its tilde but with its blank, although the
    // message itself reads "ab".
    EXPECT_EQ(box().text(), "\"20009\":'a b',");
    announce(MainEvent::EXIT_GAME);
    EXPECT_TRUE(waitFor("ab")); // On the login screen's button.
    EXPECT_FALSE(console());
}

TEST_F(ConsoleJourney, theHistoryKeepsAHundredAcceptedTexts)
{
    tap("文本");
    for (int number = 0; number <= 100; ++number)
        replace(0, "[" + std::to_string(number) + "]");
    replace(0, "7");
    EXPECT_TRUE(app.findText(kUnreadable));
    see("error");
    control('Z');
    EXPECT_EQ(box().text(), "[100]");
    EXPECT_FALSE(app.findText(kUnreadable));
    // The 101 accepted texts leave [1] to [100], as the last one pushed out [0]; the refused "7"
    // was never stored. From [100], 99 steps reach [1] and the hundredth finds nothing older.
    for (int step = 0; step < 100; ++step)
        control('Z');
    EXPECT_EQ(box().text(), "[1]");
    control('Y');
    // Redo has just led from [1] to [2]. A new text here cuts off the rest of the history, so the
    // next redo changes nothing and undo goes back to [2].
    replace(0, "[]");
    control('Y');
    EXPECT_EQ(box().text(), "[]");
    control('Z');
    EXPECT_EQ(box().text(), "[2]");
    tap("清缓存");
    EXPECT_FALSE(LocalStore::getObject("testMsgundo", false, true));
}

TEST_F(ConsoleJourney, effectsAndTutorialStepsShowAtOnce)
{
    tap("特效");
    const int bare = console()->childCount();
    for (const char* const button :
        { "随机粒子", "随机骨骼", "随机位图", "随机组", "随机读取", "随机战士" }) {
        tap(button);
        EXPECT_FALSE(app.findText(kUnreadable)) << button << box().text();
    }
    // Six presses leave three more children, so not every press adds one that stays.
    EXPECT_EQ(console()->childCount(), bare + 3);
    see("effects");
    tap("格式");
    EXPECT_THAT(box().text(), testing::HasSubstr("\n    "));
    EXPECT_EQ(box().width(), 200);
    tap("背景");
    see("indented");
    tap("背景");
    see("bare");
    tap("背景");
    tap("格式");

    replace(0, "\"test_new\":{'id':'p01','m':'add|1,0,0'}");
    EXPECT_EQ(writeJson(EffectManager::instance().getAttrs("test_new")), R"({"id":"p01","m":"add|1,0,0"})");
    replace(0, "\"test_new\":{'m':'mix'}");
    EXPECT_TRUE(app.findText("混合模式错误"));

    tap("引导");
    // Changing to another kind of text takes down the effects shown before, which brings the count
    // back to the bare console.
    EXPECT_EQ(console()->childCount(), bare);
    replace(0, "{'story':{'id':20009}}");
    app.run(1);
    EXPECT_TRUE(app.findName("step"));
    see("tutorial");
}

TEST_F(ConsoleJourney, battlesTakeSkillsStagesConstantsAndMapsFromIt)
{
    tap("战技");
    tap("随机读取");
    // The record parsed from the box must equal the table row under the same key, so nothing may
    // be lost in writing a skill out and reading it back.
    EXPECT_EQ(writeJson(EffectTest::getTestObject(EffectTest::kSkills, keyIn(1))),
        writeJson(gameModel().cfg_Skill[keyIn(1)]));
    see("skills");
    replace(1, "\"test_skill\":{'name':'试'}");
    EXPECT_TRUE(SkillData::getConfig("test_skill"));

    tap("战杂");
    tap("读取");
    EXPECT_EQ(keyIn(), "fight_config");
    replace(0, "\"fight_config\":{'act_ms':40}");
    EXPECT_EQ(ModelFight::ACT_MS, 40);

    tap("关卡");
    tap("读取当前");
    // No fight has started yet, so there is no current stage to read: a message says so and the
    // box stays empty.
    EXPECT_EQ(EffectManager::instance().lastText(), "没有当前关卡");
    EXPECT_EQ(box().text(), "");
    tap("随机读取");
    // Only the body of the stage is taken over; the new key in front registers the same stage
    // under another id.
    replace(0, "\"test_stage\":" + EffectTest::formateStr(box().text()).str);
    EXPECT_TRUE(FightData::getTestData("test_stage", 0));

    tap("地图");
    // The console is closed while the fight starts and opened again once it runs, because the
    // current map is read from the live CommandFight.
    app.pressKey(KeyCode::F1);
    announce(MainEvent::START_FIGHT, Value::record());
    ASSERT_TRUE(waitForFight());
    app.pressKey(KeyCode::F1);
    tap("读取当前");
    EXPECT_EQ(keyIn(), PanelFight::formatMap(CommandFight::instance->getMap()).id);
    EXPECT_TRUE(EffectTest::getTestObject(TestOverrides::Maps, keyIn()).isList());
    see("map");
}

TEST_F(ConsoleJourney, aTestUnitIsDrawnEvenWhenAllAreBanned)
{
    SingleLocalStore::instance().allWarriorBan();
    EXPECT_THAT(SingleTools::getAvatarList(), testing::Contains(SingleTools::getRandomAvatarId()));
    // The ban is kept in a singleton, so it must be lifted for the tests that follow.
    SingleLocalStore::instance().allWarriorBan(false);
}
