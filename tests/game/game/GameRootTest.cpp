/*
 * Runs the game's root from an empty stage to the login page, and then checks how it stacks its
 * layers, moves its mask and clears up at a logout. GameStart writes a small set of assets and
 * lists each in Tools::$assetsData. Its start and end then build and drop a root as often as a
 * test needs. GameRoot works on the root that it inherits and reads the children from the bottom
 * up as one line of names, so that one comparison covers both presence and order. Managers,
 * platform and models are shared between tests, which is why fixtures and tests clear or replace
 * what they change.
 */
#include "game/base/Shorthand.h"
#include "game/manager/SkeletonManager.h"
#include "game/manager/ViewManager.h"
#include "game/utils/ConfigFile.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_HtmlText.h"
#include "game/view/layer/ui/UiLayer.h"
#include "platform/display/ImageFile.h"
#include "platform/display/Quad.h"
#include "platform/file/Files.h"
#include "platform/file/Library.h"
#include "platform/value/Amf3.h"
#include "platform/value/ClassRegistry.h"
#include "platform/value/Compression.h"
#include "tests/game/CommandTest.h"

using testing::ElementsAre;
using testing::IsSupersetOf;

namespace {

const Value kNothing = Value::record();

// A game with small assets of its own, before its root is there.
class GameStart : public ServerTest {
protected:
    GameStart()
    {
        // isAtLogin recognises the login page by this message, so it has to be there before a root
        // starts.
        game.returnMsg = Value::record({ { "20009", "enter" } });
        game.setAgreemengt("agree");
        game.isAgree = false;
        // The address of the test server is joined into the text, so the root talks to that
        // server. The three tips are what the tip test counts through.
        game.setEmbedConfig(readConfigFile("<data><game server_address=\"" + server.address()
            + R"(" language="cn" pf="local" on_line="1" isresend="20"/>
            <loader mods="/mod/" fontName="GameFont">
                <item src="lib" type="texture"/><item src="lib1" type="texture"/><item src="ui" type="texture"/>
                <item src="index" type="texture"/><item src="A900" type="texture"/><item src="A910" type="texture"/>
            </loader>
            <texture t="/texture/$/font/"/><filter name="/assets/words.json"/>
            <loadingtips><item id="0" value="a"/><item id="1" value="b"/><item id="2" value="c"/></loadingtips>
            </data>)"));
        // From here on the list of assets is the fixture's own record, and put adds to it.
        Tools::$assetsData = m_assets;
        for (const char* library : { "one", "two", "three" })
            put(String("mod/") + library + ".lib", packed(kNothing));
        for (const char* picture : { "texture/a.png", "texture/b.png" })
            put(picture, encodePng(*make<Bitmap>(8, 8)));
        for (const char* package : { "lib", "lib1", "ui", "index", "A900", "A910" }) {
            const String folder = String("bone/") + package;
            put(folder + "/skeleton.amf3",
                packed(Value::record({ { "form", 1 }, { "puppets", Value::list() } })));
            put(folder + "/texture.amf3",
                packed(Value::record({ { "form", 1 }, { "w", 8 }, { "h", 8 }, { "cuts", kNothing } })));
            put(folder + "/texture.png", encodePng(*make<Bitmap>(8, 8)));
        }
    }
    ~GameStart() override
    {
        end();
        Tools::$assetsData = m_assets; // Only by it the packages find the files that they let go.
        // The loop runs over a copy of the names, because clear may change the manager's own list
        // while it is walked.
        for (const String& name : std::deque<String>(SkeletonManager::instance().packages()))
            SkeletonManager::instance().clear(name);
        PlatformFactory::instance().clear();
        Tools::$assetsData = {};
    }

    static Bytes packed(const Value& value) { return deflateBytes(*writeAmf3(value)); }
    // Writes the file and lists its address, as the game looks in both places. A failed ASSERT
    // leaves only this function, so the constructor goes on and the test is marked as failed.
    static void put(const String& file, ByteView content)
    {
        const String address = "app-storage:/assets/" + file;
        ASSERT_TRUE(Files::write(address, content));
        Tools::$assetsData.set(address, 1);
    }

    // The root is kept in the member before the stage asks for it, so the test and the stage hold
    // the same object. One step lets the stage take it in before initGameSet begins the loading.
    void start()
    {
        root = make<Game>();
        app.startStage([this] { return root; });
        app.step();
        root->initGameSet(nullptr);
    }
    // Can be called twice: the exchange empties root first, so the destructor's call after a
    // test's own end finds nothing to remove and just clears the views again.
    void end()
    {
        if (const Ref<Game> game = std::exchange(root, nullptr))
            game->removeFromParent(Disposal::Dispose);
        ViewManager::instance().clear();
    }
    // Gives an empty text both for a label that is not there and for one without text.
    String textOf(const char* name) const
    {
        const auto label = app.find<C_TextField>(name);
        return label ? label->text() : String();
    }
    bool isAtLogin() const { return app.findText(game.returnMsg[20009].toText()) != nullptr; }

    Ref<Game> root;

private:
    const Value m_assets = Value::record(); // What the test began with.
};

}

TEST_F(GameStart, theBarGoesThroughLibrariesAssetsAndPackages)
{
    start();
    // The first value is read before any further step, so "0%" is not missed and shown.back() has
    // something to compare with.
    std::vector<String> shown { textOf("percent") };
    // The condition also does the recording: each time it is asked, it notes a percentage that
    // differs from the last one. An empty text is skipped, since the label goes away when the
    // loading ends.
    app.runUntil([&] {
        if (const String now = textOf("percent"); !now.empty() && now != shown.back())
            shown.push_back(now);
        return isAtLogin();
    });
    // IsSupersetOf lets other percentages come between and does not look at the order.
    EXPECT_TRUE(isAtLogin());
    EXPECT_THAT(
        shown, IsSupersetOf({ "0%", "6%", "13%", "20%", "70%", "74%", "79%", "85%", "89%", "95%", "100%" }));
}

TEST_F(GameStart, whatIsMissingDoesNotStopIt)
{
    // The files stay away from one round to the next, so the last round lacks all four. They are
    // still listed in $assetsData, so the game expects them and has to get over the failed
    // reading.
    for (const char* missing : { "mod/two.lib", "mod/three.lib", "bone/ui/skeleton.amf3", "texture/b.png" }) {
        SCOPED_TRACE(missing);
        ASSERT_TRUE(Files::remove(String("app-storage:/assets/") + missing));
        start();
        EXPECT_TRUE(app.runUntil([this] { return isAtLogin(); }));
        end();
    }
    // Here the list is empty while the remaining files still lie on the disk. The destructor puts
    // the fixture's list back before it clears the packages.
    Tools::$assetsData = Value::record(); // Nothing at all.
    start();
    EXPECT_TRUE(app.runUntil([this] { return isAtLogin(); }));
}

// Every start makes a new root, so the place in the list of tips has to outlive the root. With
// three tips the fourth start comes round to "a" again.
TEST_F(GameStart, eachStartShowsTheNextTip)
{
    std::vector<String> tips;
    for (int i = 0; i < 4; ++i) {
        start();
        tips.push_back(textOf("tip"));
        end();
    }
    EXPECT_THAT(tips, ElementsAre("a", "b", "c", "a"));
}

namespace {

class GameRoot : public CommandTest {
protected:
    // The children that matter to their order, from the bottom.
    String order() const
    {
        String names;
        for (const auto& child : root->children()) {
            const auto panel = refCast<PanelBase>(child);
            names += names.empty() ? "" : " ";
            // The root's own layers are told by identity, before any name is asked. A panel
            // without a class name falls through to the name of its type.
            names += child == root->mask()             ? "mask"
                : child == root->_uiLayer              ? "city"
                : child == root->_loading              ? "loading"
                : panel && !panel->className().empty() ? panel->className()
                                                       : String(child->typeName());
        }
        return names;
    }
    static void top(const char* name)
    {
        PanelRegistry::instance().add(name, [](const Value&) { return make<TopPanel>(); });
    }
    // Small enough to leave the point 5, 5 free, where the tests below touch the mask.
    struct TopPanel final : PanelBase {
        std::string_view type() const override { return PANEL_TOP; }
        void init() override { initPop({ .w = 300, .h = 300, .isClose = false }); }
    };
};

}

TEST_F(GameRoot, stacksTheLayersOfTheGameAndKeepsTheCommentsOnTop)
{
    enterCity();
    EXPECT_EQ(order(), "mask loading city tutorial effects comments");
    // Holding the layer keeps its address from being used again, so the comparison at the end
    // proves that it is the same object.
    const Ref<Node> comments(root->barrageLayer());
    // With no panel open the mask lies at the bottom. A panel brings it up to stand right below
    // itself, and the comments stay above both.
    top("PanelSome");
    views.showPanel("PanelSome");
    EXPECT_EQ(order(), "loading city tutorial effects mask PanelSome comments");
    views.closePanel("PanelSome");

    const Ref<PanelBase> battle = PanelRegistry::instance().create("PanelFight");
    root->_fightLayer = battle;
    // The root chooses the place itself: the battle is added last but lands just above the mask,
    // below the loading and the city.
    root->addChild(battle);
    EXPECT_EQ(order(), "mask PanelFight loading city tutorial effects comments");
    root->clearLogin();
    EXPECT_EQ(order(), "mask loading comments");
    EXPECT_EQ(root->barrageLayer(), comments.get());
}

// The mask belongs to the topmost panel that wants one, and returns to the one below when that
// panel closes. Its place and its alpha are checked together, as both have to follow.
TEST_F(GameRoot, theMaskFollowsThePanelsThatStandOnIt)
{
    top("PanelLogin");
    top("PanelWait");
    top("PanelSelectNameInput");
    // No city is entered here, so the layer of the comments has to be made by hand.
    root->initBarrageLayer();
    views.showPanel("PanelLogin");
    EXPECT_EQ(order(), "loading mask PanelLogin comments");
    EXPECT_NEAR(root->mask()->alpha(), 0.65, 0.01);

    // What shows only for a moment leaves it where it is.
    views.showPanel("PanelWait");
    EXPECT_EQ(order(), "loading mask PanelLogin PanelWait comments");
    views.closePanel("PanelWait");
    EXPECT_EQ(order(), "loading mask PanelLogin comments");

    // Nothing below the name is dimmed, but all of it is blocked, also after a request.
    views.showPanel("PanelSelectNameInput");
    EXPECT_EQ(order(), "loading PanelLogin mask PanelSelectNameInput comments");
    EXPECT_EQ(root->mask()->alpha(), 0);
    views.showPanel("PanelWait");
    views.closePanel("PanelWait");
    // With alpha 0 the mask still takes the hit, which is what keeps PanelLogin below it out of
    // reach.
    EXPECT_EQ(root->hit({ 5, 5 }), root->mask().get());

    views.closePanel("PanelSelectNameInput");
    EXPECT_EQ(order(), "loading mask PanelLogin comments");
    EXPECT_NEAR(root->mask()->alpha(), 0.65, 0.01);
    // After the last panel the mask goes back to the bottom, where it covers nothing.
    views.closePanel("PanelLogin");
    EXPECT_EQ(order(), "mask loading comments");
}

TEST_F(GameRoot, aTapOnTheMaskClosesOnlyNotices)
{
    struct Case {
        const char* panel;
        bool closes;
    };
    for (const Case& one : { Case { "PanelRandomShopAlert", true }, Case { "PanelRoleLvUp", true },
             Case { "PanelServiceList", false } }) {
        top(one.panel);
        views.showPanel(one.panel);
        app.step();
        app.tap({ 5, 5 });
        EXPECT_EQ(!isOpen(one.panel), one.closes) << one.panel;
        // Closes the panel that the tap left open, so that the next case starts with its own panel
        // alone.
        views.closePanel(one.panel);
    }
}

// Brackets and braces are dropped but the words in them stay: "1 Lin (free) {x}" becomes "1 Lin
// free x". That goes into the @0 of message 30274, and three spaces part it from message 20819.
TEST_F(GameRoot, theZoneStandsWithoutItsMarks)
{
    game.returnMsg = Value::record({ { "30274", "new: @0" }, { "20819", "change" } });
    struct Case {
        const char *text, *shown;
    };
    for (const Case& one : { Case { "1 Lin (free) {x}", "new: 1 Lin free x   change" },
             Case { "1 Lin {busy}", "new: 1 Lin busy   change" }, Case { "1 Lin", "new: 1 Lin   change" } }) {
        root->update_ServerName(one.text);
        EXPECT_TRUE(app.findText(one.shown)) << one.shown;
    }
    // Once a zone is stored, the name stands without the frame of message 30274.
    LocalStore::setString(LocalStore::ZONE, "1-01", false);
    root->update_ServerName("1 Lin");
    EXPECT_TRUE(app.findText("1 Lin   change"));
}

// The logout comes while the captions of the loading still run and an answer is held back. None of
// it may reach the login page that follows.
TEST_F(GameRoot, logsOutInTheMiddleOfABattlesLoading)
{
    // Its clear writes 1, 1 into both models while the logout takes the city away. The logout has
    // to reset them after that, or standPoint.x would be 1 below instead of 925.
    struct City final : PanelBase { // As the real one, it keeps its state when it goes.
        void clear() override
        {
            userModel().standPoint = { 1, 1 };
            gameModel().sneakPoint = Point { 1, 1 };
            PanelBase::clear();
        }
    };
    PanelRegistry::instance().add("PanelCenter", [](const Value&) { return make<City>(); });
    enterCity();
    game.returnMsg = Value::record({ { "22101", "loading" } });
    // The second call comes while the first is still loading. What both of them started has to end
    // with the logout.
    root->loadFight();
    root->loadFight();
    app.run(1.1);
    EXPECT_TRUE(app.findText("loading.."));
    server.http().expect({ .fault = Fault::HoldBack, .at = "user.syn_red_point" });
    game.mailTime = -1;
    DispatchManager::instance().dispatch(MainEvent::CHECK_GET_MSG);

    DispatchManager::instance().dispatch(MainEvent::EXIT_GAME);
    // Two seconds are long enough for a caption left running to change and show itself.
    app.run(2);
    EXPECT_EQ(order(), "mask loading comments");
    EXPECT_TRUE(app.findText(game.returnMsg[20009].toText()));
    EXPECT_FALSE(app.findName("percent"));
    // The dots change with time, so each form is looked for; a single one could be missed.
    for (const char* caption : { "loading", "loading.", "loading..", "loading..." })
        EXPECT_FALSE(app.findText(caption)) << caption;
    EXPECT_TRUE(game.waiting.empty());
    EXPECT_EQ(user.standPoint.x, 925);
    EXPECT_FALSE(game.sneakPoint);
    EXPECT_FALSE(game.isUiLayerClear);
    EXPECT_TRUE(game.isCheckSign);
    EXPECT_TRUE(ViewManager::instance().isLoginMain());
}

namespace {

// Keeps the login's callback instead of calling it, so that the test decides when the channel has
// answered.
struct SlowChannel final : EX_LOCAL {
    void login(Callback<void()> fun) override { call = std::move(fun); }
    void setData(const Value& data) override { told = data; }
    Value told;
};

}

TEST_F(GameRoot, anExpiredLoginIsRenewedBeforeTheGameGoes)
{
    enterCity();
    // The factory is emptied before the class is registered and the platform chosen, so the
    // extension it makes next is a SlowChannel. The unchecked static_cast below depends on that.
    PlatformFactory::instance().clear();
    registerClass<SlowChannel>("EX_TBN");
    game.pf = "qztbn";
    game.isLoginSDK = true;
    raise(MainEvent::EXIT_GAME);
    // The city still stands while the channel has not answered; its callback is what lets the
    // logout go on.
    EXPECT_TRUE(root->_uiLayer);
    const auto channel = static_cast<SlowChannel*>(PlatformFactory::instance().getExtension());
    channel->call();
    EXPECT_FALSE(root->_uiLayer);
    EXPECT_FALSE(game.isLoginSDK);

    answers();
    user.zone = "1-11";
    raise(MainEvent::CHANGE_SERVICE);
    EXPECT_EQ(channel->told[2], "长明") << "The zone that shows.";
}
