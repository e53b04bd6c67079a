/*
 * Runs the whole client inside a test, with its own server and its own copy of the program folder.
 * The constructor prepares folder and settings, the start functions bring a player to the login,
 * the intro or the city, and the remaining helpers touch, wait and look. Player data has to be
 * changed on the server before the login if the client is to load it. The destructor checks the
 * log and the server's unknown methods, then clears the game's singletons, which would otherwise
 * carry one test's player into the next.
 */
#include "tests/journeys/Journey.h"

#include "game/Main.h"
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/manager/CommandManager.h"
#include "game/manager/ModelManager.h"
#include "game/manager/ViewManager.h"
#include "game/pf/PlatformFactory.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/ui/UiLayer.h"
#include "platform/app/Clock.h"
#include "platform/app/Log.h"
#include "platform/app/Random.h"
#include "platform/file/Module.h"
#include "platform/file/WholeFile.h"
#include "platform/native/TextInput.h"
#include "platform/native/WebView.h"

namespace {

constexpr double kButtonSeconds = 0.6; // Before it takes the next tap.
constexpr double kOpeningSeconds = 1;

}

double Journey::usualHeight()
{
    // atof gives 0 for a text that doesn't begin with a number.
    const char* const height = std::getenv("LANTERNWARD_HEIGHT");
    return height ? std::atof(height) : 960;
}

Journey::Journey(double height, const World& world)
    : app({ .nowMs = kNow, .windowSize = { 640, height }, .screenSize = { 2560, 1440 } })
    , server(0, world)
    , m_world(world)
{
    LogCapture::begin();
    install();
    LocalStore::serverPrefix = server.address() + "|qz88";
}

Journey::~Journey()
{
    // Both checks come before HasFailure(), so a failure here prints the log and the node tree
    // too. The printing has to precede endClient, which disposes the stage that the dump
    // describes.
    EXPECT_THAT(String(LogCapture::text()), testing::Not(testing::HasSubstr("a handler failed")));
    EXPECT_THAT(server.unknownMethods(), testing::IsEmpty());
    setRandomSource(nullptr);
    if (HasFailure())
        std::fprintf(stderr, "%s\n%s\n", String(LogCapture::text()).c_str(), app.dump().c_str());
    LogCapture::end();
    endClient();
}

// Used between tests and by restart(). The stage goes first, while the managers and models its
// nodes may use are still registered.
void Journey::endClient()
{
    if (const Ref<Stage> stage = Stage::current())
        stage->dispose();
    // What a game keeps for the whole run of its program.
    CommandManager::instance().unregisterServer();
    ViewManager::instance().clear();
    for (const std::string_view model : { ModelGame::IDENTITY, ModelUser::IDENTITY })
        ModelManager::instance().unregister(model);
    PlatformFactory::instance().clear();
}

// The program's folder as the build has made it, with this test's server in the settings.
void Journey::install()
{
    const auto target = folders.path() / "app", assets = target / "assets";
    std::error_code error;
    using Copy = std::filesystem::copy_options;
    // Hard links save copying the assets for every test, but they fail across file systems, for
    // example. The full copy then overwrites, because the first attempt may have left some files
    // behind.
    std::filesystem::copy(ASSETS, assets, Copy::recursive | Copy::create_hard_links, error);
    if (error)
        std::filesystem::copy(ASSETS, assets, Copy::recursive | Copy::overwrite_existing);

    changeSetting("http://127.0.0.1:9700", server.address());

    // The key is made afresh and trusted before the module is signed with it. The module's content
    // can be a mere word, since its entry is linked in as Main::enter.
    const SigningKey key = SigningKey::create();
    Module::trust(key.publicKey());
    Module::linkIn("Main.mod", &Main::enter);
    ASSERT_TRUE(writeWholeFile(target / "Main.mod", signModule(bytesOf("code"), key)));
}

void Journey::changeSetting(std::string_view from, std::string_view to)
{
    const auto file = folders.path() / "app/assets/config/config.xml";
    String config(textOf(readWholeFile(file).value()));
    // Only the first occurrence is replaced. A text that isn't there fails the test instead of
    // leaving the old setting unnoticed.
    const size_t place = config.find(from);
    ASSERT_NE(place, String::npos);
    config.replace(place, from.size(), to);
    ASSERT_TRUE(std::filesystem::remove(file)); // It may be a link to the build's own.
    ASSERT_TRUE(writeWholeFile(file, bytesOf(config)));
}

void Journey::start(Start options)
{
    const Value config = MainShell::embeddedConfig();
    config["static"].set("server_address", server.address());
    // The two are opposites: asksForUpdates true gives istest "0".
    config["static"].set("istest", options.asksForUpdates ? "0" : "1");
    shell = make<MainShell>(config);
    NativeLayer::instance().root().addChild(shell);
    shell->start();
    app.step();
}

void Journey::restart()
{
    // Copied out before the app is destroyed. The clock goes on from the present moment, so stored
    // times don't lie in the future.
    TestAppOptions machine = app.system;
    machine.nowMs = Clock::now();
    machine.storage = folders.path() / "storage";
    machine.application = folders.path() / "app";

    // The order matters: the client lets go of its stage and the shell is released while the app
    // still exists. The new app is then built in the same place, so the member stays valid for its
    // own destruction.
    endClient();
    shell = nullptr;
    std::destroy_at(&app);
    std::construct_at(&app, machine);
    restartServer();
    start();
}

void Journey::restartServer()
{
    const auto ledger = folders.path() / "ledger";
    server.withPlayer([&](Player& player) {
        // keepIn takes over what the file holds, as the new server relies on below. An older
        // ledger therefore has to go first, or it could replace the player's present state.
        std::filesystem::remove(ledger);
        player.ledger.keepIn(ledger);
        player.ledger.save();
    });
    // Read before the old server is gone. The client keeps the address it was given, so the new
    // server has to listen on the same port.
    const int port = server.http().port();
    std::destroy_at(&server);
    std::construct_at(&server, port, m_world);
    server.withPlayer([&](Player& player) { player.ledger.keepIn(ledger); });
}

void Journey::startToLogin()
{
    // Before the start, so that the client already finds account and agreement when it reaches the
    // login.
    beKnown();
    start();
    loadPage(); // The notice.
    tap(kConfirm);
    ASSERT_TRUE(app.runUntil([this] { return isAtLogin(); }));
}

void Journey::startIntro()
{
    startToLogin();
    ASSERT_TRUE(app.tapText(text(kEnterText)));
    ASSERT_TRUE(app.runUntil([this] { return isOpen("PanelMoive"); }));
}

void Journey::startToCity()
{
    startToLogin();
    // Given at the login and before entering, as an account without a role would go to the intro.
    giveRole();
    server.withPlayer([](Player& player) { player.attrs()["guide"].erase("A"); });
    tap(kEnterText);
    ASSERT_TRUE(app.runUntil([this] { return isInCity(); }));
}

void Journey::startGrown(const std::function<void(Player& player)>& change)
{
    startToLogin();
    server.withPlayer([&](Player& player) {
        player.begin(kAccount, "1-12");
        player.grow();
        // The test's own changes are made on the grown player before it enters, so the client
        // loads them with everything else.
        if (change)
            change(player);
        player.syn();
    });
    tap(kEnterText);
    ASSERT_TRUE(app.runUntil([this] { return isInCity(); }));
    app.run(kOpeningSeconds);
    // Closed here so that it can't catch the test's first touch.
    if (ViewManager::instance().checkScene()) { // What opens by itself once a day.
        ViewManager::instance().closeAllPanel(true);
        app.run(kOpeningSeconds);
    }
}

void Journey::open(std::string_view panel, const Value& args)
{
    showPanel(panel, args);
    app.run(kOpeningSeconds);
    EXPECT_TRUE(isOpen(panel)) << panel;
}

bool Journey::isOpen(std::string_view panel) const
{
    bool isThere = false;
    // Compares the exact class name over the whole tree, so a panel that is still closing counts
    // as open.
    app.walk([&](Node& node) { isThere |= node.typeName() == panel; });
    return isThere;
}

void Journey::tap(Node& node)
{
    EXPECT_TRUE(app.tap(node)) << node.typeName() << " " << node.name;
    app.run(kButtonSeconds);
}

void Journey::tapName(std::string_view name)
{
    // Records a miss but doesn't stop the test, so later failures may only follow from this one.
    EXPECT_TRUE(app.tapName(name)) << name;
    app.run(kButtonSeconds);
}

void Journey::beKnown()
{
    LocalStore::setString(LocalStore::LOGIN_ID, kAccount, false);
    LocalStore::setString(LocalStore::LOGIN_PWD, kPassword, false);
    LocalStore::setString("1.4.0|" + String(LocalStore::AGREE), "agree", false);
}

void Journey::giveRole(const char* zone)
{
    server.withPlayer([zone](Player& player) {
        player.begin(kAccount, zone);
        player.createRole("阿灯", "A900");
    });
}

void Journey::loadPage()
{
    ASSERT_TRUE(app.runUntil([] { return !WebView::live().empty(); }));
    app.run(1);
    // The test itself reports the page as loaded, for the view opened last; the game is given a
    // second before and after.
    WebView::live().back()->tellCompleted();
    app.run(1);
}

bool Journey::isAtLogin() const
{
    const Node* const button = app.findText(text(kEnterText));
    // The button can be found even with something lying above it, so the topmost layer is checked
    // as well.
    return button && layers().ends_with("comments") && !isInCity();
}

bool Journey::isInCity() const
{
    bool hasCity = false;
    app.walk([&](Node& node) { hasCity |= dynamic_cast<UiLayer*>(&node) != nullptr; });
    return hasCity;
}

String Journey::text(int id) const { return Tools::getLanguageStr(id); }

bool Journey::waitFor(const String& shown)
{
    return app.runUntil([&] { return app.findText(shown); }, 20);
}

void Journey::tap(const String& shown)
{
    EXPECT_TRUE(app.tapText(shown)) << shown;
    app.run(kButtonSeconds);
}

void Journey::write(int field, const char* typed)
{
    const auto fields = TextInput::shown();
    // Counts from 0 through the fields shown at this moment. A negative number becomes a huge one
    // in the cast and fails here too.
    ASSERT_LT(static_cast<size_t>(field), fields.size());
    const TextInput& input = *fields[static_cast<size_t>(field)];
    // The tap in the middle gives the field the focus, which the typing needs.
    app.tap({ input.x() + input.width() / 2, input.y() + input.height() / 2 });
    app.type(typed);
    app.step();
}

void Journey::see(std::string_view step)
{
    const char* const folder = std::getenv("LANTERNWARD_CAPTURE");
    // Without a folder no picture is taken and the step can't fail.
    if (!folder)
        return;
    const auto test = testing::UnitTest::GetInstance()->current_test_info();
    // The running number keeps a test's pictures in order, and the height keeps runs at different
    // sizes apart, as in HeroJourney-recruitsAHeroFromItsFragments-1-list-960.png.
    String name = String(test->test_suite_name()) + "-" + test->name() + "-" + std::to_string(++m_pictures)
        + "-" + String(step) + "-" + numberToText(app.system.windowSize.y) + ".png";
    std::ranges::replace(name, '/', '_'); // Of tests with parameters.
    std::filesystem::create_directories(folder);
    EXPECT_TRUE(app.capture(std::filesystem::path(folder) / name));
}

String Journey::layers() const
{
    String names;
    const auto stage = Stage::current();
    // The root is the stage's first child. Without a stage, or with an empty one, the loop doesn't
    // run and the result is "".
    const auto root = stage && stage->childCount() ? stage->childAt(0)->asContainer() : nullptr;
    for (int index = 0; root && index < root->childCount(); ++index)
        names += (names.empty() ? "" : " ") + String(root->childAt(index)->typeName());
    return names;
}
