/*
 * Tests the game's entry from its configuration files up to a running stage, along with the keys,
 * window events and side bars it sets up. A test changes the files or the fixture's fields, calls
 * enter() and looks at the stage, the recorded events or the test application. Several tests enter
 * twice, since a new start in the same run must work too. The destructor takes down the tree and
 * the singletons' state, which would otherwise reach the next test.
 */
#include "GameTest.h"

#include "game/Main.h"
#include "game/event/MainEvent.h"
#include "game/pf/PlatformFactory.h"
#include "platform/app/Log.h"
#include "platform/display/ImageFile.h"
#include "platform/display/Stage.h"
#include "platform/file/Library.h"
#include "platform/file/WholeFile.h"
#include "platform/native/NativeLayer.h"
#include "platform/native/WebView.h"
#include "platform/value/Amf3.h"
#include "platform/value/Compression.h"
#include "shell/ConfigSys.h"
#include "tests/platform/TestFolders.h"

namespace {

// The entry with a small application folder.
class MainEntry : public GameTest {
protected:
    // Writes two readable files as the normal case, which tests overwrite to provoke failures. The
    // two events are recorded because they show why a start came to a halt.
    MainEntry()
    {
        LogCapture::begin();
        PlatformFactory::instance().clear();
        write("config.xml",
            R"(<data><game pf="local" server_address="http://127.0.0.1:1" language="cn"/></data>)");
        write("config_msg.json", R"({"65030":"要走了吗？","20045":"好","20060":"不"})");
        for (const std::string_view type :
            { MainEvent::EVENT_NET_ERROR, MainEvent::EVENT_SHOW_UPDATE_APP_DOWNLOAD })
            stage.on(type, [this](Event& event) { raised.emplace_back(event.type, event.data); });
    }
    ~MainEntry() override
    {
        // The tree is disposed while the platform objects and the models of the base class still
        // exist.
        endTree();
        PlatformFactory::instance().clear();
        LogCapture::end();
    }

    void write(const char* name, std::string_view text)
    {
        // A failed assertion leaves only this function; the test is marked as failed but goes on.
        ASSERT_TRUE(writeWholeFile(folders.path() / "app" / "assets" / "config" / name, bytesOf(text)));
    }
    // Passes the current fields to the entry, so a test must set them before the call. The run at
    // the end gives the files time to load.
    void enter()
    {
        const Value shell = Value::record({ { "static", Value::record({ { "name", "灯城" } }) },
            { "cfg",
                Value::record({ { "config", "assets/config/config.xml" },
                    { "config_msg", "assets/config/config_msg.json" } }) } });
        const Value manifest = Value::record(
            { { "app:/assets/config/config.xml", 0 }, { "app:/assets/config/config_msg.json", 0 } });
        // The band is cut off on both sides: 40 leaves a port at x = 40 that is 560 wide.
        const Value port
            = Value::record({ { "x", band }, { "y", 0 }, { "width", 640 - 2 * band }, { "height", 960 } });
        const Value screen = Value::record({ { "sw", 640 }, { "sh", 960 }, { "viewPort", port },
            { "isWIN", !isAndroid }, { "isAND", isAndroid } });
        Main::enter(std::array<Value, 9> { screen, Value(&stage), shell, manifest, "1.4.0",
            Value::owning(make<Image>()), isUpdateApp, settings, {} });
        app.run(0.3);
    }
    // A stage alone isn't enough; the game counts as started once the stage has a root.
    static bool hasTree() { return Stage::current() && Stage::current()->root(); }
    static void endTree()
    {
        if (const Ref<Stage> tree = Stage::current())
            tree->dispose();
        // Also done when no tree existed, so the next start begins without a current stage.
        Stage::setCurrent(nullptr);
    }

    TestFolders folders;
    NativeSprite& stage = NativeLayer::instance().root();
    std::vector<std::pair<String, Value>> raised;
    Value settings = Value::record();
    bool isUpdateApp = false, isAndroid = false;
    double band = 0;
};

}

TEST_F(MainEntry, offersAnotherTryForFilesThatCannotBeRead)
{
    // Both files are broken, yet only one event is expected. Its "fun" repeats the attempt: with
    // the first file mended the second one still fails and raises another event, and only the next
    // try brings up the game.
    write("config.xml", "<data");
    write("config_msg.json", "{");
    enter();
    ASSERT_EQ(raised.size(), 1u);
    write("config.xml", R"(<data><game pf="local" server_address="http://127.0.0.1:1"/></data>)");
    raised[0].second["fun"].call();
    app.run(0.2);
    ASSERT_EQ(raised.size(), 2u);
    EXPECT_FALSE(hasTree());
    write("config_msg.json", "{}");
    raised[1].second["fun"].call();
    app.run(0.2);
    EXPECT_TRUE(hasTree());
    // The prefix joins the server address and the "pf" value; the fixture had set another one, so
    // this shows that the entry wrote it.
    EXPECT_EQ(LocalStore::serverPrefix, "http://127.0.0.1:1|local");
}

TEST_F(MainEntry, startsWithoutAdapterToReportIt)
{
    // No adapter is known for this name. The game must still come up, with a null extension.
    write("config.xml", R"(<data><game pf="vrask_un_test"/></data>)");
    enter();
    EXPECT_TRUE(hasTree());
    EXPECT_FALSE(PlatformFactory::instance().getExtension());
}

TEST_F(MainEntry, goesNoFurtherWhenTheGameMustBeInstalledAnew)
{
    isUpdateApp = true;
    enter();
    // Without a download address in the settings nothing is raised, and the game doesn't start
    // either.
    EXPECT_TRUE(raised.empty());
    // The address is looked up under the "pf" value of the configuration, here "local".
    settings = Value::record(
        { { "app_update_download", Value::record({ { "local", "https://lanternward.test" } }) } });
    enter();
    ASSERT_EQ(raised.size(), 1u);
    EXPECT_EQ(raised[0].second, "https://lanternward.test");
    EXPECT_FALSE(hasTree());
}

TEST_F(MainEntry, startsAgainInTheSameRun)
{
    enter();
    // Holding a reference keeps the old root's memory from being reused, so the comparison below
    // can't mistake a new root for the old one.
    const Ref<Node> first = Stage::current()->root();
    enter();
    ASSERT_TRUE(hasTree());
    EXPECT_NE(first, Stage::current()->root());
    // The models outlive a restart; only the tree is new.
    EXPECT_EQ(ModelManager::instance().getModel<ModelGame>(), &game);
}

TEST_F(MainEntry, developerKeysWorkBetweenTwoGames)
{
    enter();
    // The second start fails on purpose and leaves no tree, while the keys set up by the first
    // must still work.
    write("config.xml", "<data");
    enter();
    ASSERT_FALSE(hasTree());
    user.uid = "10001";
    // The key that copies the player's id must do nothing while Control is held, nor while a web
    // page is open; the clipboard stays empty after both.
    KeyEvent withControl(Application::kKeyDown, KeyCode::F1 + 3);
    withControl.control = true;
    app.keyDown(std::move(withControl));
    app.step();
    const auto page = make<WebView>("https://lanternward.test/pay", Rect { 0, 0, 600, 800 });
    NativeLayer::instance().root().addChild(page);
    app.pressKey(KeyCode::F1 + 3);
    page->removeFromParent();
    EXPECT_EQ(app.clipboardText, "");
    // The other keys are pressed as well to see that they cope with a missing tree. Only the
    // copying key leaves a trace, the uid.
    for (const int key : std::initializer_list<int> {
             KeyCode::Home, KeyCode::Space, KeyCode::F1 + 1, KeyCode::F1 + 3, KeyCode::Backquote })
        app.pressKey(key);
    EXPECT_EQ(app.clipboardText, "10001");
}

TEST_F(MainEntry, keysMakeThePictureSmallerAndWholeAgain)
{
    band = 87; // As on a low desktop.
    enter();
    // Sends a key with Alt held and returns the width of the viewport after one step.
    const auto press = [this](int code) {
        KeyEvent key(Application::kKeyDown, code);
        key.alt = true;
        app.keyDown(std::move(key));
        app.step();
        return Stage::current()->viewport().width;
    };
    // A band of 87 leaves 640 - 2 * 87 = 466, the full width here. Enlarging stops there, both at
    // the start and after the picture has been made smaller.
    EXPECT_EQ(press(KeyCode::Equals), 466);
    EXPECT_NEAR(press(KeyCode::Minus), 384, 0.01);
    press(KeyCode::Equals);
    EXPECT_EQ(press(KeyCode::Equals), 466);
    EXPECT_EQ(Stage::current()->viewport().x, 87);
}

TEST_F(MainEntry, theTitleMusicStopsAndBeginsWithTheWindow)
{
    enter();
    // These listeners are added after the start, so sound events raised during it aren't counted.
    for (const std::string_view type : { ConfigSys::EVENT_SOUND_STOP, ConfigSys::EVENT_SOUND_PLAY })
        stage.on(type, [this](Event& event) { raised.emplace_back(event.type, event.data); });
    for (const bool isActive : { false, true }) {
        app.setActive(isActive);
        app.step();
    }
    ASSERT_EQ(raised.size(), 2u);
    EXPECT_EQ(raised[0].first, ConfigSys::EVENT_SOUND_STOP);
    EXPECT_EQ(raised[1].first, ConfigSys::EVENT_SOUND_PLAY);
}

TEST_F(MainEntry, asksBeforeLeavingOnTheBackKey)
{
    isAndroid = true;
    enter();
    // The key alone must neither quit nor minimize; it asks with the text stored under 65030, and
    // only the answer ends the application.
    app.pressKey(KeyCode::Back);
    ASSERT_EQ(app.recorded.alerts.size(), 1u);
    EXPECT_EQ(app.recorded.alerts[0].text, "要走了吗？");
    EXPECT_FALSE(app.isMinimized);
    ASSERT_TRUE(app.pressAlert(1));
    app.step();
    EXPECT_TRUE(Application::instance().isQuitting());
}

TEST_F(MainEntry, showsSideBarsOnWideScreens)
{
    // Builds a library in the form load() reads: a record of images written as AMF3 and then
    // compressed.
    const Value picture = Value::bytes(encodePng(Bitmap(4, 4)));
    const Value library = Value::record({ { "images", Value::record({ { "side_bar", picture } }) } });
    ResourceLibrary::instance().load(deflateBytes(writeAmf3(library).value()), [](bool) {});
    app.run(0.1);
    enter();
    // With no band there is no room beside the picture, so no bars are made.
    EXPECT_FALSE(app.findName("side_bar_left"));
    band = 40;
    enter();
    const Node* const left = app.findName("side_bar_left");
    const Node* const right = app.findName("side_bar_right");
    ASSERT_TRUE(left && right);
    EXPECT_EQ(left->bounds(&stage), Rect(0, 0, 40, 960));
    // The right bar begins where the port ends, at 640 - 40 = 600.
    EXPECT_EQ(right->bounds(&stage), Rect(600, 0, 40, 960));
    // The library is shared by the whole run, so the picture must not stay for other tests.
    ResourceLibrary::instance().clear();
}

TEST_F(MainEntry, theLocalChannelAnswersAtOnce)
{
    EX_LOCAL* const channel = PlatformFactory::instance().getExtension();
    ASSERT_TRUE(channel);
    // Two calls must give the same object, not two equal ones.
    EXPECT_TRUE(PlatformFactory::instance().getConfig().isSame(PlatformFactory::instance().getConfig()));
    String heard;
    channel->login([&] { heard += "login "; });
    channel->buy(
        "p2", [&](const String& kind, const Value& data) { heard += kind + data.toText(); },
        [&] { heard += " done"; });
    channel->finish({});
    // No step of the application lies between the calls and this check, so the callbacks must have
    // run inside login() and buy(), with the purchase reported before "done".
    EXPECT_EQ(heard, "login LOCAL_SUCCESSp2 done");
    EXPECT_TRUE(channel->isChangeId);
}
