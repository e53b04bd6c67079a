#include "shell/MainShell.h"

#include "platform/app/Log.h"
#include "platform/app/TestApp.h"
#include "platform/file/Files.h"
#include "platform/file/WholeFile.h"
#include "platform/store/Store.h"
#include "platform/value/Digest.h"
#include "platform/value/Json.h"
#include "standin/Standin.h"
#include "tests/platform/TestFolders.h"
#include "tests/platform/ToneMp3.h"

namespace {

constexpr const char* kManifest = "app-storage:/baseAssetsList.json";

// Global because enter() is a plain function and cannot reach the fixture. The constructor,
// restart() and the destructor clear it.
struct Entered { // What the main module got.
    int times = 0;
    std::vector<Value> arguments;
} g_entered;

void enter(std::span<const Value> arguments)
{
    ++g_entered.times;
    // Copies the values, as the tests look at them after the call has returned.
    g_entered.arguments.assign(arguments.begin(), arguments.end());
}

// A shell with a small application folder and a stand-in server. The module's file selects enter().
class Shell : public testing::Test {
protected:
    // The key is made afresh for each test and trusted before a module is opened. Since the name
    // Main.mod is linked to enter(), the signed content need not be loadable code.
    Shell()
    {
        LogCapture::begin();
        g_entered = {};
        const SigningKey key = SigningKey::create();
        Module::trust(key.publicKey());
        Module::linkIn("Main.mod", enter);
        ship("Main.mod", signModule(bytesOf("code"), key));
        ship("assets/config/config.xml", bytesOf("<data/>"));
        // Shipped so that a test can see it left out of the manifest.
        ship("assets/.hidden", bytesOf("x"));
    }
    ~Shell() override
    {
        // The destructor's body runs before the members go, so recorded images and sounds are
        // released while the app still exists.
        g_entered = {};
        // The free space is set outside the fixture and would otherwise carry over into the next
        // test.
        Files::setFreeSpace({});
        LogCapture::end();
    }

    void ship(const char* path, ByteView content)
    {
        ASSERT_TRUE(writeWholeFile(folders.path() / "app" / path, content));
    }
    void start()
    {
        const Value config = MainShell::embeddedConfig();
        config["static"].set("server_address", server.address());
        // The same word is the key of the download address in asksToInstallAnewWhatCannotBeOpened.
        config["static"].set("pf", "local");
        shell = make<MainShell>(config);
        stage().addChild(shell);
        shell->start();
        // The request, its reply and the panel or handover that follows have to fit into this
        // time.
        app.run(0.3);
    }
    // Storage and server stay as they are. The listeners on the stage must go along with the old
    // shell, or they would answer events next to those of the new one. Afterwards g_entered counts
    // the new run alone.
    void restart()
    {
        stage().removeChildren(Disposal::Dispose);
        stage().offAll();
        g_entered = {};
        start();
    }

    // Puts files on the content server and lists them in this order.
    void offer(const std::vector<std::pair<String, String>>& files, double sizeKb = 1)
    {
        const auto folder = folders.path() / "update";
        const Value list = Value::record();
        for (const auto& [path, content] : files) {
            ASSERT_TRUE(writeWholeFile(folder / path, bytesOf(content)));
            // An entry holds version, size in KB and digest. The size is merely claimed and not
            // taken from the content, so the space test can announce 9000 KB for a file of one
            // byte.
            list.set(path, Value::list({ "1.4.2", sizeKb, sha256(content) }));
        }
        server.publish(folder);
        server.changeUpdateReply(Value::record({ { "v", "1.4.2" }, { "cfg", list } }));
    }
    // Unlike offer() this publishes no file, so path, size, digest and address can contradict what
    // the server really holds.
    void offerOne(const String& path, double sizeKb, const String& digest, const String& contentAddress)
    {
        const Value settings = Value::record({ { "cnd_url", contentAddress } });
        const Value list = Value::record({ { path, Value::list({ "1.4.2", sizeKb, digest }) } });
        server.changeUpdateReply(
            Value::record({ { "v", "1.4.2" }, { "client_cfg", settings }, { "cfg", list } }));
    }

    static NativeSprite& stage() { return NativeLayer::instance().root(); }
    String dialog() // Title and message of the topmost one.
    {
        String shown;
        if (stage().childCount() == 0)
            return shown;
        // The last child is the topmost. If it is no TipUpdatePanel the text stays empty, and the
        // caller's comparison fails.
        const auto panel = dynamic_cast<TipUpdatePanel*>(stage().childAt(stage().childCount() - 1));
        if (panel)
            collectTexts(*panel, shown);
        return shown;
    }
    // Calls the click handler directly, then gives the shell time to download and show its next
    // panel. It needs a panel on top, so a press also checks that the shell is asking something.
    void press()
    {
        const auto panel = dynamic_cast<TipUpdatePanel*>(stage().childAt(stage().childCount() - 1));
        ASSERT_TRUE(panel);
        panel->onCLICK();
        app.run(0.3);
    }
    // A missing or unreadable manifest comes back as an empty Value.
    static Value manifest() { return readJson(Files::readText(kManifest).value_or("")).value_or(Value()); }

    // Members are destroyed in reverse order: the reference to the shell goes first, then server
    // and folders, and the app last.
    TestApp app;
    TestFolders folders;
    Standin server;
    Ref<MainShell> shell;

private:
    // Goes depth first in child order and adds no separators, which is why title and message run
    // together in the expected texts.
    static void collectTexts(const Container& parent, String& texts)
    {
        for (int index = 0; index < parent.childCount(); ++index) {
            Node* const child = parent.childAt(index);
            texts += child->shownText();
            if (child->asContainer())
                collectTexts(*child->asContainer(), texts);
        }
    }
};

using testing::HasSubstr;
using testing::StartsWith;

}

TEST_F(Shell, fitsTheDesignScreenIntoEveryScreen)
{
    struct Case {
        double width, height;
        int design;
        Rect viewPort;
        int fontSize;
        bool isIPad;
    };
    // For 1080 by 1920 the design is 640 wide and 1920 / 1080 * 640 = 1137.8, so 1138 high. Scaled
    // by 1920 / 1138 its width is 1079.789, and half of the missing 0.211 is the left margin of
    // 0.1054. For 768 by 1024 the height would be 853, but 960 is the least, which leaves wider
    // margins of 42.667.
    const Case cases[] {
        { 640, 960, 960, { 0, 0, 640, 960 }, 24, false },
        { 640, 1136, 1136, { 0, 0, 640, 1136 }, 24, false },
        { 1080, 1920, 1138, { 0.1054, 0, 1079.789, 1920 }, 32, false },
        { 1080, 2340, 1387, { 0.1298, 0, 1079.740, 2340 }, 32, false },
        { 768, 1024, 960, { 42.667, 0, 682.667, 1024 }, 32, true },
        { 600, 800, 960, { 33.333, 0, 533.333, 800 }, 24, true },
        { 1440, 2560, 1138, { 0.1406, 0, 1439.719, 2560 }, 40, false },
    };
    for (const Case& each : cases) {
        const auto [design, port] = ConfigSys::checkAdaptPixels(each.width, each.height);
        EXPECT_EQ(design, each.design);
        EXPECT_NEAR(port.x, each.viewPort.x, 0.001);
        EXPECT_NEAR(port.y, each.viewPort.y, 0.001);
        EXPECT_NEAR(port.width, each.viewPort.width, 0.001);
        EXPECT_NEAR(port.height, each.viewPort.height, 0.001);
        // Leaves its result in the static FONTSIZE, so it has to run before the comparison.
        ConfigSys::checkFontSize(each.width, each.height);
        EXPECT_EQ(ConfigSys::FONTSIZE, each.fontSize);
        EXPECT_EQ(ConfigSys::checkIPad(each.width, each.height), each.isIPad);
    }
}

TEST_F(Shell, handsOverToTheMainModuleWhenNothingChanged)
{
    // Has to be there before the start for the last argument to hold a Sound.
    ship("assets/audio/main.mp3", kToneMp3);
    start();
    ASSERT_EQ(g_entered.times, 1);
    ASSERT_EQ(g_entered.arguments.size(), 9u);
    const Value& screen = g_entered.arguments[0];
    EXPECT_EQ(screen["sw"], 640);
    EXPECT_EQ(screen["sh"], 960);
    EXPECT_TRUE(screen["isWIN"].toBool());
    EXPECT_EQ(g_entered.arguments[1].object(), &stage());
    EXPECT_EQ(g_entered.arguments[4], "1.4.0");
    EXPECT_TRUE(g_entered.arguments[5].as<Image>()->parent());
    EXPECT_TRUE(g_entered.arguments[8].as<Sound>());

    const Value query = server.received("sys.get_update_config").at(0);
    EXPECT_EQ(query["params"]["v"], "1.4.0");
    EXPECT_EQ(query["app_version"], "1.4.0");
    // There was no manifest yet, so this one was made from the application folder. Shipped files
    // are listed with 0, while downloaded ones get their version.
    const Value& listed = g_entered.arguments[3];
    EXPECT_EQ(writeJson(listed), writeJson(manifest()));
    EXPECT_EQ(listed["app:/assets/config/config.xml"], 0);
    EXPECT_EQ(listed["app:/Main.mod"], 0);
    EXPECT_FALSE(listed.has("app:/assets/.hidden"));
}

TEST_F(Shell, keepsAManifestUnlessItIsOlderOrBroken)
{
    struct Case {
        const char* stored;
        const char* version;
    };
    // 1.4.2 means that the stored manifest was kept, 1.4.0 that a new one was made for the shipped
    // version. Four of them must go: one is older, one is cut off, one lists a file that does not
    // exist, and one is a list instead of a record.
    const Case cases[] {
        { R"({"app:/Main.mod":0,"version_curr_key":"1.4.2"})", "1.4.2" },
        { R"({"app:/Main.mod":0,"version_curr_key":"1.3.9"})", "1.4.0" },
        { R"({"app:/Main.mod":0,"version_cu)", "1.4.0" },
        { R"({"app:/Main.mod":0,"app-storage:/gone.txt":0,"version_curr_key":"1.4.2"})", "1.4.0" },
        { "[]", "1.4.0" },
    };
    start();
    for (const Case& each : cases) {
        ASSERT_TRUE(Files::writeText(kManifest, each.stored));
        restart();
        EXPECT_EQ(manifest()["version_curr_key"], each.version) << each.stored;
    }
}

TEST_F(Shell, anUpdateGoesOnFromTheFileThatFailed)
{
    // Read before the next line replaces it, because the update has to offer the properly signed
    // module.
    const String module(textOf(*Files::read("app:/Main.mod")));
    ship("Main.mod", bytesOf("of an earlier program")); // So only the update's can be opened.
    offer({ { "assets/1.txt", "one" }, { "assets/2.txt", "" }, { "assets/3.txt", "three" },
        { "assets/4", "four" }, { "Main.mod", module } });
    start();
    // Five files of 1 KB make 5 / 1024 = 0.00488 MB, which is cut to three decimals and not
    // rounded.
    EXPECT_THAT(dialog(), StartsWith("游戏更新提示游戏当前有最新版本资源更新(0.004 MB)"));
    const String before = writeJson(manifest());
    const int asked = server.http().requestCount();
    // The third of five downloads breaks off. That makes three requests, and the manifest must not
    // change yet.
    server.http().expect({ .fault = Fault::Cut, .at = "/content/assets/3.txt" });
    press();
    EXPECT_THAT(dialog(), HasSubstr("更新未完成"));
    EXPECT_EQ(server.http().requestCount() - asked, 3);
    EXPECT_EQ(writeJson(manifest()), before);

    // Three more requests: the failed file and the two after it. The first two files are not
    // fetched again.
    press();
    EXPECT_THAT(dialog(), HasSubstr("游戏更新完成"));
    EXPECT_EQ(server.http().requestCount() - asked, 6);
    const std::pair<const char*, const char*> saved[] { { "assets/1.txt", "one" }, { "assets/2.txt", "" },
        { "assets/3.txt", "three" }, { "assets/4", "four" } };
    for (const auto& [path, content] : saved) {
        EXPECT_EQ(Files::readText(String("app-storage:/") + path), content);
        EXPECT_EQ(manifest()[String("app-storage:/") + path], "1.4.2");
    }
    EXPECT_EQ(manifest()["version_curr_key"], "1.4.2");
    // The downloaded module takes the place of the shipped one in the list.
    EXPECT_FALSE(manifest().has("app:/Main.mod"));

    // The handover waits until the completion message is confirmed.
    EXPECT_EQ(g_entered.times, 0);
    press();
    ASSERT_EQ(g_entered.times, 1);
    EXPECT_EQ(g_entered.arguments[4], "1.4.2");
}

TEST_F(Shell, savesNothingThatIsWrongOrLiesElsewhere)
{
    offer({ { "x.txt", "x" } });
    // The path is appended to this address and ends up behind the question mark. A request would
    // therefore get the real x.txt whatever the path says, and no case can fail merely because its
    // file is missing.
    const String right = sha256("x"), content = server.address("/content/x.txt?");
    // The last four carry the right digest and must be refused for their path alone: it climbs out
    // of the folder, is absolute, contains a backslash, or names the shell's own manifest.
    const std::pair<const char*, String> cases[] {
        { "x.txt", sha256("y") },
        { "x.txt", "" },
        { "../x.txt", right },
        { "/x.txt", right },
        { "a\\x.txt", right },
        { "baseAssetsList.json", right },
    };
    for (const auto& [path, digest] : cases) {
        offerOne(path, 1, digest, content);
        restart();
        press();
        EXPECT_THAT(dialog(), HasSubstr("更新未完成")) << path;
        EXPECT_EQ(manifest()["version_curr_key"], "1.4.0") << path;
        EXPECT_FALSE(Files::exists("app-storage:/x.txt")) << path;
        EXPECT_FALSE(std::filesystem::exists(folders.path() / "x.txt")) << path;
    }
}

TEST_F(Shell, asksForSpaceBeforeAndDuringTheDownload)
{
    offer({ { "x.txt", "x" } });
    const String content = server.address("/content/");
    Files::setFreeSpace(10240u * 1024);
    // With 10240 KB free, 11265 KB is refused, while 11264 KB, exactly 11 MB, still passes below.
    // The check before the download thus lets through somewhat more than is free. The message cuts
    // 11265 / 1024 = 11.0009 to 11.
    offerOne("x.txt", 11265, sha256("x"), content);
    start();
    press();
    EXPECT_THAT(dialog(), HasSubstr("存储空间不足(11 MB)"));
    EXPECT_FALSE(Files::exists("app-storage:/x.txt"));

    offerOne("x.txt", 11264, sha256("x"), content);
    restart();
    press();
    EXPECT_THAT(dialog(), HasSubstr("游戏更新完成"));

    // Without its manifest the shell no longer knows that it has x.txt, so the same file is
    // offered again.
    ASSERT_TRUE(Files::remove(kManifest));
    offerOne("x.txt", 1, sha256("x"), content);
    restart();
    Files::setFreeSpace(1); // Somebody else has filled the disk.
    press();
    EXPECT_THAT(dialog(), HasSubstr("存储空间不足"));
    Files::setFreeSpace(1 << 20);
    // Two presses, as the message about space is followed by another panel before the download
    // runs.
    press();
    press();
    EXPECT_THAT(dialog(), HasSubstr("游戏更新完成"));

    ASSERT_TRUE(Files::remove(kManifest));
    // Two files of 9000 KB need just the 18000 KB that are free, so the check before the download
    // passes.
    offer({ { "x.txt", "x" }, { "y.txt", "y" } }, 9000);
    Files::setFreeSpace(18000u * 1024);
    restart();
    // With y.txt held back, x.txt arrives while there is room, and the space runs out before y.txt
    // can be saved. The message then counts the remaining file alone: 9000 / 1024 = 8.789 MB.
    server.http().expect({ .fault = Fault::HoldBack, .at = "/content/y.txt" });
    press();
    Files::setFreeSpace(1);
    server.http().releaseAnswers();
    app.run(0.3);
    EXPECT_THAT(dialog(), HasSubstr("存储空间不足(8.789 MB)"));
    Files::setFreeSpace(9000u * 1024); // The other file is there already.
    press();
    press();
    EXPECT_THAT(dialog(), HasSubstr("游戏更新完成"));
}

TEST_F(Shell, aSecondCopyLeavesTheUpdateOfTheFirstAlone)
{
    offer({ { "1.txt", "one" }, { "2.txt", "two" } });
    start();
    // Stops the first copy in the middle of its download, with one file fetched and one
    // outstanding.
    server.http().expect({ .fault = Fault::HoldBack, .at = "/content/2.txt" });
    press();
    // start() overwrites the member, so this reference keeps hold of the first copy. Using start()
    // and not restart() also leaves that copy on the stage.
    const Ref<MainShell> first = shell;
    start();
    EXPECT_THAT(dialog(), HasSubstr("有最新版本"));
    // Closes the second copy's panel without accepting the update, then disposes of that copy.
    // What the first has downloaded so far must survive this.
    TipUpdatePanel::onStage(stage()).back()->closeSelf();
    shell->removeFromParent(Disposal::Dispose);
    shell = nullptr;

    server.http().releaseAnswers();
    app.run(0.3);
    EXPECT_THAT(dialog(), HasSubstr("游戏更新完成"));
    EXPECT_EQ(Files::readText("app-storage:/1.txt"), "one");
    EXPECT_EQ(Files::readText("app-storage:/2.txt"), "two");
}

TEST_F(Shell, aBrokenOffUpdateLeavesTheFormerVersionWhole)
{
    // Installs the former version, whose 1.txt the next offer wants to replace.
    offer({ { "assets/1.txt", "one" } });
    start();
    press();
    offer({ { "assets/1.txt", "newer" }, { "assets/new.txt", "new" }, { "assets/2.txt", "two" } });
    restart();
    const int before = server.http().requestCount();
    server.http().expect({ .fault = Fault::HoldBack, .at = "/content/assets/2.txt" });
    press();
    // The third request is the one held back, so the first two files have been asked for when the
    // run ends.
    ASSERT_EQ(server.http().requestCount(), before + 3);

    // Now no update is on offer, so the next run cannot repair anything by downloading. It has to
    // start with the former files and clear away the unfinished ones.
    server.changeUpdateReply(Value::record());
    server.publish({});
    restart();
    EXPECT_EQ(g_entered.times, 1);
    EXPECT_EQ(Files::readText("app-storage:/assets/1.txt"), "one");
    EXPECT_FALSE(manifest().has("app-storage:/assets/new.txt"));
    EXPECT_FALSE(Files::exists("app-storage:/.incoming"));
}

TEST_F(Shell, finishesAnUpdateThatWasKilledWhileItsFilesMovedIn)
{
    // Needed to get a manifest, which is then altered into that of the next version.
    start();
    const Value next = manifest();
    next.set(MainShell::embeddedConfig()["static"]["version_curr_key"], "1.4.2");
    // The state after a kill halfway: 1.txt has moved in, while 2.txt is still old and its new
    // content waits in .incoming beside the new manifest.
    ASSERT_TRUE(Files::writeText("app-storage:/assets/1.txt", "moved"));
    ASSERT_TRUE(Files::writeText("app-storage:/assets/2.txt", "old"));
    ASSERT_TRUE(Files::writeText("app-storage:/.incoming/files/assets/2.txt", "waited"));
    ASSERT_TRUE(Files::writeText("app-storage:/.incoming/manifest.json", writeJson(next)));
    restart();
    EXPECT_EQ(Files::readText("app-storage:/assets/2.txt"), "waited");
    // The query already names the new version, so the files are moved in before the server is
    // asked.
    EXPECT_EQ(server.received().back()["params"]["v"], "1.4.2");
}

TEST_F(Shell, offersAnotherTryWhenTheServerFails)
{
    struct Case {
        const char* name;
        std::function<void()> trouble;
    };
    // Each trouble strikes a single request, so the press that follows gets a good reply and leads
    // to the handover.
    const Case cases[] {
        { "no line", [&] { server.http().expect({ .fault = Fault::Drop, .at = "sys.get_update_config" }); } },
        { "error", [&] { server.http().expect({ .fault = Fault::Status, .at = "sys.get_update_config" }); } },
        { "refusal", [&] { server.refuse("sys.get_update_config", { 99999 }); } },
    };
    for (const Case& each : cases) {
        each.trouble();
        // There is no shell to replace in the first round.
        shell ? restart() : start();
        EXPECT_THAT(dialog(), StartsWith("网络提示")) << each.name;
        press();
        EXPECT_EQ(g_entered.times, 1) << each.name;
    }
    // A refusal that brings its own text must show that text to the player.
    server.refuse("sys.get_update_config", { 10000, "维护到10点" });
    restart();
    EXPECT_THAT(dialog(), HasSubstr("维护到10点"));
}

TEST_F(Shell, opensTheShippedModuleWhereAnEarlierUpdateDoesNotFit)
{
    // The manifest names this stored module, but it is not signed, so the shell has to fall back
    // on the shipped one.
    ASSERT_TRUE(Files::writeText("app-storage:/Main.mod", "of another build"));
    ASSERT_TRUE(Files::writeText(kManifest, R"({"app-storage:/Main.mod":0,"version_curr_key":"1.4.0"})"));
    start();
    EXPECT_EQ(g_entered.times, 1);
}

TEST_F(Shell, asksToInstallAnewWhatCannotBeOpened)
{
    // Here the shipped module itself is unsigned and storage holds no other, so nothing is left to
    // fall back on.
    ship("Main.mod", bytesOf("not signed"));
    server.changeUpdateReply(Value::record({ { "client_cfg",
        Value::record({ { "app_update_download",
            Value::record({ { "local", "https://lanternward.test/get" } }) } }) } }));
    start();
    EXPECT_EQ(g_entered.times, 0);
    EXPECT_THAT(dialog(), HasSubstr("重新安装游戏"));
    press();
    EXPECT_THAT(app.recorded.openedAddresses, testing::ElementsAre("https://lanternward.test/get"));

    // The panel appears for this address too, but pressing it must not open a file address. The
    // count stays at the one from before.
    stage().raise(ConfigSys::EVENT_SHOW_UPDATE_APP_DOWNLOAD, "file:///bin/sh");
    press();
    EXPECT_EQ(app.recorded.openedAddresses.size(), 1u);
}

TEST_F(Shell, playsItsMusicForTheGame)
{
    ship("assets/audio/main.mp3", kToneMp3);
    double position = -1;
    // Set before the start, as it must keep the shell from playing its music on its own.
    Store::instance().set("music", bytesOf("0"));
    start();
    stage().on(
        ConfigSys::EVENT_STAGE_SET_MUSIC_POS, [&](Event& event) { position = event.data["pos"].toNumber(); });
    EXPECT_TRUE(app.recorded.sounds.empty());
    const Value asks = Value::record({ { "play", 1 } });
    // Nothing is playing yet, so even a stop that asks for the position gets no report, and the -1
    // remains.
    stage().raise(ConfigSys::EVENT_SOUND_STOP, asks);
    EXPECT_EQ(position, -1);

    stage().raise(ConfigSys::EVENT_SOUND_PLAY, Value::record({ { "pos", 100 } }));
    ASSERT_EQ(app.recorded.sounds.size(), 1u);
    EXPECT_EQ(app.recorded.sounds[0].fromMs, 100);
    app.run(0.1);
    // A stop without data reports nothing. The next one asks and gets the 100 ms it started from
    // plus the 100 ms that ran, with 40 ms of leeway.
    stage().raise(ConfigSys::EVENT_SOUND_STOP);
    EXPECT_EQ(position, -1);
    stage().raise(ConfigSys::EVENT_SOUND_STOP, asks);
    EXPECT_NEAR(position, 200, 40);
}

TEST_F(Shell, checksForUpdatesAgainWhenTheServerDemandsIt)
{
    start();
    // Takes away the children but, unlike restart(), leaves the stage's listeners, one of which
    // has to answer the event below.
    stage().removeChildren(Disposal::Dispose); // As the game does.
    stage().raise(ConfigSys::EVENT_CHECK_UPDATE_SERVER_CFG, Value(&stage()));
    app.run(0.3);
    // Two, because g_entered was not cleared in between.
    EXPECT_EQ(g_entered.times, 2);

    offer({ { "x.txt", "x" } });
    stage().removeChildren(Disposal::Dispose);
    stage().raise(ConfigSys::EVENT_CHECK_UPDATE_SERVER_CFG, Value(&stage()));
    app.run(0.3);
    press();
    // The main module has already run in this process, so after an update the shell asks for a new
    // start of the program, and the next press quits.
    EXPECT_THAT(dialog(), HasSubstr("请关闭后重新运行游戏"));
    press();
    EXPECT_TRUE(Application::instance().isQuitting());
}
