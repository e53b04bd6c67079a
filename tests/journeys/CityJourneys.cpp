/*
 * Plays through the city as a player would, with taps, walks and drags, and checks positions,
 * icons, panels and what the server received. The fixture looks the scene and the menu up in the
 * running app at each call, and the tests change shared models directly, then announce a MainEvent
 * or leave and re-enter the city so that the views take the change up. Time passes just where a
 * test calls run, step or runUntil, so a check made too early sees the state before the reply.
 * Many of the numbers are edges of a rule, with one value on each side of it.
 */
#include "tests/journeys/Journey.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/EquipData.h"
#include "game/data/ItemBuildData.h"
#include "game/data/ModelUser.h"
#include "game/data/RankConfig.h"
#include "game/event/MainEvent.h"
#include "game/manager/BusListeners.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/ViewManager.h"
#include "game/view/control/C_TextField.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/chat/socket/Server.h"
#include "game/view/panel/main/ItemGuide.h"
#include "game/view/panel/main/bottom/ItemMenu.h"
#include "game/view/panel/main/bottom/PanelBottom.h"
#include "game/view/panel/main/center/ItemBuild.h"
#include "game/view/panel/main/center/ItemRole.h"
#include "game/view/panel/main/center/RoleScene.h"
#include "platform/app/Clock.h"
#include "platform/file/Assets.h"
#include "platform/net/server/LineServer.h"
#include "platform/value/Json.h"
#include "tests/journeys/Glances.h"

#include <atomic>
#include <cmath>
#include <ranges>
#include <thread>

namespace {

// Message ids. Waiting for an id or looking it up with text() keeps the wording out of the tests.
constexpr int kTryAgain = 21614, kTooFar = 20827;

// A panel without content of its own: opening and closing it shows how the city and its menu react
// to any screen, with no effects of a real one mixed in.
struct Screen final : PanelBase {
    Screen() { setType(PANEL_ONE); }
    void init() override { initPop({}); }
};

class CityJourney : public Journey {
protected:
    CityJourney() { registerPanel<Screen>("PanelOfTest"); }

    // Asked for at each call and not kept, since a logout or a rebuilt menu puts another object in
    // its place. One must exist, as at(0) has nothing to fall back on.
    Ref<RoleScene> scene() const { return app.findAll<RoleScene>().at(0); }
    Ref<PanelBottom> menu() const { return app.findAll<PanelBottom>().at(0); }
    ItemMenu& icon(int id) const { return *app.find<ItemMenu>("menu_" + std::to_string(id)); }
    static void bringMerchants(Player& player)
    {
        for (const char* shop : { "shop_dog", "shop_businessmen" }) {
            // The record is made just when it is absent. Setting it on each turn would wipe the
            // first shop when the second is added.
            if (!player.attrs()["shop"].isRecord())
                player.attrs().set("shop", Value::record());
            player.attrs()["shop"].set(shop, Value::record({ { "st", Value::date(kNow) } }));
        }
    }
    // Some changes to the models are taken up when the city comes back into view, so a screen is
    // opened over it and closed; the last step lets the scene act on that.
    void comeHomeAgain()
    {
        open("PanelOfTest");
        closePanel("PanelOfTest");
        app.step();
    }
    void walkTo(double x, double y)
    {
        scene()->moveTo(x, y, RoleScene::Marker::Hidden);
        // The walk is over once the avatar has no target, which also holds when he did not set out
        // at all. A failed ASSERT leaves this helper but not the test that called it.
        ASSERT_TRUE(app.runUntil([this] { return !scene()->avatar().target; }));
    }
    Point middleOfSign(int building) const
    {
        // The texture's prefix is what tells the sign from the other parts, and it also justifies
        // the cast to Image. Without a sign the failure is recorded and the origin returned, so
        // the test goes on and taps there.
        for (const auto& part : scene()->getBuild(building)->children())
            if (part->shownTexture().starts_with("ui_bg_build_")) {
                const Rect board = drawnBox(static_cast<const Image&>(*part));
                return { board.x + board.width / 2, board.y + board.height / 2 };
            }
        ADD_FAILURE() << "No sign.";
        return {};
    }
    void tapThief()
    {
        // Aims 40 above the origin of his node, where the figure is drawn, and then leaves half a
        // second for the answer. There must be a thief or his box in the scene.
        app.tap(scene()->sneak()->toGlobal({ 0, -40 }));
        app.run(0.5);
    }
    // The id may be a name such as "tag_task" or the number of an icon, such as 32. It sets one
    // light; the tests announce UPDATE_MENU_TAG afterwards before they look at the menu.
    static void light(const Value& id, bool isOn)
    {
        announce(MainEvent::UPDATE_TAG, Value::record({ { "id", id }, { "tag", isOn } }));
    }
};

}

TEST_F(CityJourney, scrollsWithThePlayerAndMakesBuildingsOnTheWay)
{
    startGrown(bringMerchants);
    see("square");
    EXPECT_EQ(scene()->x(), -605);
    // Stages differ in height, so both outcomes are allowed for: one of 1136 expects 370, one of
    // 960 still 315.
    EXPECT_EQ(gameModel().sceneHeight, usualHeight() > 960 ? 370 : 315);
    EXPECT_TRUE(app.findText("南巷听雨")) << "The first visitor comes at once.";
    EXPECT_TRUE(scene()->getBuild(2)->childByName("2")) << "A free draw gives a dot.";
    // Building 24 lies too far west to be made yet; it has to appear once the player has walked to
    // 260.
    EXPECT_FALSE(scene()->getBuild(24));

    app.tap(scene()->toGlobal({ 1025, 150 }));
    app.run(0.1);
    see("walking");
    app.run(1);
    EXPECT_EQ(scene()->avatar().x(), 1024);
    // A goal very near moves nobody: he stands at 1024 and 1031 is 7 away, so he stays where he
    // is.
    walkTo(1031, 150);
    EXPECT_EQ(scene()->avatar().x(), 1024);

    walkTo(260, 150);
    see("west");
    // The scene stops at its ends. It stands at 0 for a player at 260 and at -1286 for one at
    // 1620, and does not follow him past either.
    EXPECT_EQ(scene()->x(), 0);
    EXPECT_TRUE(scene()->getBuild(24));
    walkTo(1620, 150);
    see("east");
    EXPECT_EQ(scene()->x(), -1286);
    ASSERT_TRUE(scene()->getBuild(101));
    // Hiding takes away just the building named: 101 goes while its neighbour 102 stays.
    announce(MainEvent::UPDATE_BUILD, Value::record({ { "id", 101 }, { "visible", 0 } }));
    app.step();
    EXPECT_FALSE(scene()->getBuild(101));
    EXPECT_TRUE(scene()->getBuild(102));

    // Coming back from a screen must not scroll the city to where it began.
    comeHomeAgain();
    EXPECT_EQ(scene()->x(), -1286);
}

TEST_F(CityJourney, aTapOnASignOpensItsBuilding)
{
    startGrown([](Player& player) {
        bringMerchants(player);
        for (const char* junk : { "I4101", "I4102", "I4103" }) // A shop would ask for it first.
            player.record()["bag"].set(junk, 0);
    });
    // Each row gives a building, a place to stand near it and the panel its sign opens. Three of
    // the buildings share PanelShop.
    const struct {
        int building;
        double x;
        const char* screen;
    } cases[] { { 24, 130, "PanelGrave" }, { 5, 420, "PanelGodFunc" }, { 3, 738, "PanelShop" },
        { 1, 923, "PanelPVE" }, { 2, 1164, "PanelOpenAward" }, { 101, 1440, "PanelShop" },
        { 102, 1720, "PanelShop" } };
    for (const auto& [building, x, screen] : cases) {
        SCOPED_TRACE(building);
        // Puts him there without a walk. The half second lets the scene make the buildings around
        // him, as a sign can't be tapped before it exists.
        scene()->setRolePosition(x, 300);
        app.run(0.5);
        see(screen);
        app.tap(middleOfSign(building));
        EXPECT_TRUE(app.runUntil([&] { return isOpen(screen); }, 5)) << screen;
        app.run(1);
        // Closing everything matters for the last two rows: both expect PanelShop, and one left
        // open by 101 would let 102 pass without its tap having worked.
        ViewManager::instance().closeAllPanel(true);
        app.run(1);
    }
}

TEST_F(CityJourney, onlyADashInFrontMirrorsABuilding)
{
    startGrown();
    // The dash stands inside the name, so the whole of "test_sign-2" must arrive as the texture.
    // Taken for a mirror mark, it would cut or change the name and no part would match.
    systemConstant("build").set("38", Value::list({ "test_sign-2", 1 }));
    const auto record = make<ItemBuildData>();
    record->id = 38;
    const auto building = make<ItemBuild>();
    building->setData(Value::owning(record));
    EXPECT_TRUE(std::ranges::any_of(
        building->children(), [](const auto& part) { return part->shownTexture() == "test_sign-2"; }));
}

TEST_F(CityJourney, aBeginnerSeesLocksAndThenHints)
{
    startToCity();
    app.run(1);
    see("beginner");
    // The icons in view stand 75 apart, 31 at 545 and 32 at 470, with no gap kept for the hidden
    // 30.
    EXPECT_FALSE(icon(30).visible());
    EXPECT_EQ(icon(31).x(), 545) << "Locked icons take no place.";
    EXPECT_EQ(icon(32).x(), 470);
    EXPECT_FALSE(app.findName("chat"));

    // Filled from the same setting the game reads, so a changed unlock rule needs no change here.
    const String locked = msg(30141, { systemConstant("unlock")[3][0] });
    const Point shop = scene()->getBuild(3)->toGlobal({ 0, -100 });
    // The edge between a drag and a tap: moved by 31 the finger drags the city and no message
    // comes, moved by 30 it still taps the shop.
    app.drag(shop, { shop.x + 31, shop.y });
    EXPECT_FALSE(app.findText(locked));
    app.drag(shop, { shop.x + 30, shop.y });
    EXPECT_TRUE(app.findText(locked));

    // Goes through setData so that the rise is noticed and the level panel comes up. The news
    // about the shop is looked for after that panel has closed.
    userModel().setData(readJson(R"({"lv": 5, "exp": 0})").value());
    app.run(1);
    see("level");
    closePanel("PanelRoleLvUp");
    app.run(1);
    EXPECT_TRUE(app.findText(text(61003))) << "The shop has opened.";

    // Three guide entries, but 2 has no tag, so two hints are expected, in the order of the
    // entries: first building 3, then 24.
    userModel().lv = 20;
    gameModel().sceneGuide = readJson(R"([{"id": 3, "tag": true, "name": 61003}, {"id": 2, "name": 61002},
        {"id": 24, "tag": true, "name": 61024}])")
                                 .value();
    comeHomeAgain();
    app.run(2);
    see("hints");
    const auto hints = app.findAll<ItemGuide>();
    ASSERT_EQ(hints.size(), 2U);
    EXPECT_EQ(hints[0]->direction(), ItemGuide::kDown);
    EXPECT_EQ(hints[1]->direction(), ItemGuide::kLeft);
    // The arrows depend on where the player stands. From the start 3 is in view and 24 lies to the
    // left; from 300 it is 24 that is in view and 3 lies to the right.
    walkTo(300, 100);
    see("hints-west");
    EXPECT_EQ(hints[0]->direction(), ItemGuide::kRight);
    EXPECT_EQ(hints[1]->direction(), ItemGuide::kDown);
}

TEST_F(CityJourney, theMenuShowsDotsAndFoldsAtATouchBesideIt)
{
    startGrown();
    // Puts out what a grown player has alight, so that a dot seen later comes from the lights set
    // below.
    for (const char* id : { "10", "tag_task", "dragon_tag", "bingo", "graveore_tag" })
        light(id, false);
    announce(MainEvent::UPDATE_MENU_TAG);
    EXPECT_FALSE(menu()->isTag());
    light("tag_everydaytask", true);
    announce(MainEvent::UPDATE_MENU_TAG);
    EXPECT_FALSE(menu()->isTag()) << "The quests ask again when a screen closes.";
    // One light by name and one by number: tag_task shows on icon 12, 32 on the icon of that id,
    // and isTag answers for the menu as a whole.
    light("tag_task", true);
    light(32, true);
    announce(MainEvent::UPDATE_MENU_TAG);
    EXPECT_TRUE(menu()->isTag() && icon(12).tag() && icon(32).tag());
    userModel().name = "提着灯笼找人";
    announce(MainEvent::CHANGE_NAME);
    app.run(1);
    see("dots");

    tapName("menu");
    app.run(0.5);
    see("unfolded");
    // A touch on the city beside the unfolded menu folds it.
    app.tap(scene()->toGlobal({ 800, 100 }));
    EXPECT_FALSE(menu()->isShow());

    open("PanelOfTest");
    EXPECT_FALSE(app.findName("chat")->visible());
    see("backdrop");
    tapName("menu");
    see("over-a-screen");
    // The same touch over an open screen folds the menu but must not close the screen beneath.
    app.tap({ 100, 300 });
    EXPECT_FALSE(menu()->isShow());
    EXPECT_TRUE(isOpen("PanelOfTest"));
}

TEST_F(CityJourney, aHeroWhoCanGrowCallsFromTheMenuAndFromTheList)
{
    startToCity();
    ModelUser& user = userModel();
    user.lv = 30;
    user.gold = 1'000'000;
    // A handle on the record inside the user's avatars, so what is set through it below reaches
    // the model without being put back.
    const Value hero = user.avatars["A900"];
    // Gives 500 of each item named and ignores the amounts asked for. The bag is looked up at the
    // call, which matters because each case replaces it.
    const auto give = [&user](const Value& needs) {
        for (const String& id : needs.keys())
            user.bag.set(id, 500);
    };
    const auto dress = [&] {
        hero.set("lv", 15); // Too low for his skills to call.
        hero.set("s_rank", readJson("[1, 1, 1, 1, 1, 1, 1, 1]").value());
        // Asked for last, since the needs must be those of the hero with the level and ranks just
        // set.
        give(user.getAvatarById("A900")->getRank()->need);
    };
    // Each case gives one reason for a dot, the row it belongs to and the change that brings it
    // about. Recruiting concerns another hero, so its dot is on heroA015 and not on heroA900.
    const struct {
        const char *reason, *row;
        std::function<void()> begin;
    } cases[] {
        { "recruit", "heroA015", [&] { user.bag.set("I2015", 500); } },
        { "star", "heroA900", [&] { user.bag.set("I2900", 500); } },
        { "equipment", "heroA900",
            [&] { give(user.getAvatarById("A900")->getEquips().at(0)->config->need); } },
        { "rank", "heroA900", dress },
        { "skill", "heroA900", [&] { hero.set("lv", 25); } },
    };
    for (const auto& [reason, row, begin] : cases) {
        SCOPED_TRACE(reason);
        // Everything the cases change is taken back first, and the menu must be without a dot
        // then. Otherwise a dot left by the case before would pass for the new one.
        user.bag = Value::record();
        hero.set("lv", 1);
        hero.set("s_rank", readJson("[0, 0, 0, 0, 0, 0, 0, 0]").value());
        announce(MainEvent::UPDATE_BAG);
        EXPECT_FALSE(hasDot(app, "menu_10"));
        begin();
        announce(MainEvent::UPDATE_BAG);
        EXPECT_TRUE(hasDot(app, "menu_10"));
        open("PanelRoleList");
        see(reason);
        EXPECT_TRUE(hasDot(app, row));
        ViewManager::instance().closeAllPanel(true);
        app.run(0.5);
    }
}

TEST_F(CityJourney, theRowEndsAtItsButtonAndAFoldIsToldOnce)
{
    startGrown();
    // With 0 here, the row built below has no icon 11, and the others have to close the gap.
    systemConstant("unlock")["11"].set(0, 0);
    const auto bottom = make<PanelBottom>();
    Container& host = *menu()->parent();
    // Read before the old menu goes: icon() searches by name and would afterwards find the new
    // row's icons.
    const double lastX = icon(14).x(), secondX = icon(11).x();
    menu()->removeFromParent(Disposal::Dispose);
    host.addChild(bottom);
    EXPECT_FALSE(bottom->getMenu("11"));
    // Icon 10 moves into the place 11 had, while 14 stays at the end by the button. The gap is
    // thus closed from the far side.
    EXPECT_EQ(icon(10).x(), secondX);
    EXPECT_EQ(icon(14).x(), lastX);

    app.run(0.5);
    bottom->showEffect(PanelBottom::kUnfold);
    int told = 0;
    BusListeners listeners;
    listeners.add(MainEvent::UPDATE_BOTTOM_CLICK, [&](const Value&) { ++told; });
    // Folded twice in a row. The event must wait for the end of the movement, so none has come
    // after 0.3 and just one after 0.6, not one for each call.
    bottom->showEffect(PanelBottom::kFold);
    bottom->showEffect(PanelBottom::kFold);
    app.run(0.3);
    EXPECT_EQ(told, 0);
    app.run(0.3);
    EXPECT_EQ(told, 1);
}

TEST_F(CityJourney, aVisitorsPortraitNamesNoFile)
{
    // A portrait with a path in it must not be used as a file name: the figure's res becomes empty
    // and the default animation is shown.
    startGrown([](Player& player) { player.record()["visitors"][0].set("portrait", "../ui/A001"); });
    const auto walkers = app.findAll<ItemRole>();
    const auto visitor = std::ranges::find(walkers, ItemRole::kPlayer, &ItemRole::type);
    ASSERT_NE(visitor, walkers.end());
    EXPECT_EQ((*visitor)->data()["res"], "");
    EXPECT_TRUE((*visitor)->checkAnimationName("move")) << "The usual figure stands in.";
}

TEST_F(CityJourney, theOwnNameKeepsItsColour)
{
    startGrown();
    // Takes the text field that is a direct child of the avatar, so the names of other walkers and
    // labels deeper inside don't count.
    const auto colour = [this] {
        uint32_t found = 0;
        app.walk([&](Node& node) {
            if (const auto label = dynamic_cast<C_TextField*>(&node);
                label && label->parent() == &scene()->avatar())
                found = label->fontColor();
        });
        return found;
    };
    const uint32_t before = colour();
    announce(MainEvent::CHANGE_NAME);
    // A new portrait forces the figure to be rebuilt, and its label with it; the colour must
    // survive that as well as the change of name.
    userModel().attrs.set("portrait", "A001");
    announce(MainEvent::UPDATE_ROLE); // The figure is made anew.
    app.run(0.5);
    EXPECT_EQ(colour(), before);
}

TEST_F(CityJourney, theThiefTiresAndLeavesHisBox)
{
    startGrown();
    // These two values make the thief due, and coming home makes him appear.
    gameModel().sneakTime = 0;
    gameModel().sneakPower = 400;
    comeHomeAgain();
    Ref<ItemRole> thief = scene()->sneak();
    ASSERT_TRUE(thief);
    // Set well away from the player, so that the first tap is refused as too far.
    thief->setPosition(760, 200);
    app.run(0.7);
    see("thief");
    tapThief();
    EXPECT_TRUE(app.findText(text(kTooFar)));
    // The condition also does the chasing: at each check the player is sent to 50 beside the
    // thief's present place, because he keeps moving. It ends when his power is used up.
    ASSERT_TRUE(app.runUntil([&] {
        scene()->moveTo(thief->x() + 50, thief->y(), RoleScene::Marker::Hidden);
        return thief->isDead;
    }));
    EXPECT_EQ(gameModel().sneakPower, 0);
    app.run(1.6);
    see("caught");

    // Neither leaving while the box opens nor a refusal costs it, or leaves the city deaf; nor does a second
    // logout before the city was entered.
    tapThief();
    // The second round finds the game already at the login screen, so the event comes when there
    // is no city to leave.
    for (int logouts = 0; logouts < 2; ++logouts) {
        announce(MainEvent::EXIT_GAME);
        ASSERT_TRUE(app.runUntil([this] { return isAtLogin(); }));
    }
    tap(kEnterText);
    ASSERT_TRUE(app.runUntil([this] { return isInCity(); }));
    ViewManager::instance().closeAllPanel(true);
    app.run(1.6);
    see("box");
    // The refusal answers the first request for the gift. The box must still be there after its
    // message has been confirmed.
    server.refuse("user.thief_gift", { 20257 });
    tapThief();
    ASSERT_TRUE(waitFor(20257));
    app.run(0.5);
    tap(kConfirm);
    comeHomeAgain();
    const int gold = userModel().gold;
    // The reference held so far is to the figure from before the logout, so the one in the present
    // scene is fetched.
    thief = scene()->sneak();
    scene()->setRolePosition(thief->x(), thief->y() + 5); // In front of the box.
    app.step();
    tapThief();
    ASSERT_TRUE(app.runUntil([&] { return userModel().gold > gold; }));
    // Three taps on the box but two requests: the refused one and the one that paid. The tap
    // followed by the logout sent none.
    EXPECT_EQ(server.received("user.thief_gift").size(), 2U);
    EXPECT_FALSE(gameModel().sneakReward);
}

TEST_F(CityJourney, oneTunePlaysAtATimeAndNoneBehindAMinimisedWindow)
{
    startToCity();
    auto& sounds = app.recorded.sounds;
    const auto isTune = [](const Recorder::PlayedSound& sound) { return sound.name == "main"; };
    // Searched from the end, to get the latest start of the tune. A start above 0 means it was
    // taken up in the middle.
    EXPECT_GT(std::ranges::find_if(sounds | std::views::reverse, isTune)->fromMs, 0)
        << "It goes on from where the title's stood.";
    const double length = gameModel().assetManager->sound("main")->lengthMs() / 1000;
    // A single step as long as the tune makes each copy that is playing start over once, so the
    // number of starts is the number of copies.
    const auto tunes = [&] { // Each that plays begins anew once in that time.
        sounds.clear();
        app.step(length);
        return std::ranges::count_if(sounds, isTune);
    };
    EXPECT_EQ(tunes(), 1);

    // Sets him walking before the window is minimised: his place must stay the same while it is
    // inactive and change again afterwards.
    scene()->moveTo(260, 150, RoleScene::Marker::Hidden);
    app.run(0.2);
    const double x = scene()->avatar().x();
    app.setActive(false);
    app.run(0.5);
    EXPECT_EQ(tunes(), 0);
    EXPECT_EQ(scene()->avatar().x(), x);
    app.setActive(true);
    app.run(0.5);
    EXPECT_EQ(tunes(), 1);
    EXPECT_NE(scene()->avatar().x(), x);

    app.pressKey(KeyCode::Backquote);
    ASSERT_TRUE(app.runUntil([this] { return isAtLogin(); }));
    // Back at the title there is still one tune, not the city's and the title's together.
    EXPECT_EQ(tunes(), 1);
}

TEST_F(CityJourney, theChatOpensOnceItsServerHasAgreedOrWhenAskedForAgain)
{
    // Given out in turn, one for each login: a plain no, an error with its own text, a yes that
    // follows another message in the same send, and an error that restarts the game.
    const char* const answers[] = {
        R"({"method": "login", "status": "no"})",
        R"({"method": "err", "code": 10000, "data": {"msg": "今晚休市"}})",
        "{\"method\": \"chat_zone\"}\r\n{\"method\": \"login\", \"status\": \"ok\"}",
        R"({"method": "err", "code": 100001})",
    };
    // Atomic because the chat server counts on its own thread while the test reads.
    std::atomic<size_t> logins = 0, beats = 0;
    LineServer chat([&](LineServer& self, int connection, const String& line) {
        if (line.find("heartbeat") != String::npos)
            ++beats;
        else
            self.sendLine(connection, answers[logins++ % std::size(answers)]);
    });
    startGrown();
    // Points the client at the local server. It has to be set before the first tap, which is what
    // makes the client connect.
    gameModel().cfg_Client.set("chat_server", Value::list({ "127.0.0.1", chat.port() }));
    systemConstant("chat").set("chat_heart_time", 2);

    tapName("chat");
    ASSERT_TRUE(app.runUntil([&] { return logins == 1; }));
    app.run(0.5);
    EXPECT_FALSE(isOpen("PanelChat"));
    // After the refusal a second tap opens the panel without a further login, so the count stays
    // at 1.
    tapName("chat");
    EXPECT_TRUE(isOpen("PanelChat"));
    EXPECT_EQ(logins, 1U);
    ViewManager::instance().closeAllPanel(true);
    // The line has to be closed for the next tap to log in again and get the second answer.
    Server::getInstance().closeGameServer();
    tapName("chat");
    ASSERT_TRUE(waitFor("今晚休市"));
    app.run(0.5);
    EXPECT_FALSE(isOpen("PanelChat"));
    tap(kConfirm);
    EXPECT_EQ(beats, 0U);
    tapName("chat");
    EXPECT_TRUE(app.runUntil([&] { return beats > 0; }));
    EXPECT_TRUE(isOpen("PanelChat"));
    // Waits until the count has stood still for 100 milliseconds, so that beats already sent but
    // not yet counted don't fall into the next measurement.
    const auto heard = [&beats] { // On a busy machine the line lags behind.
        size_t count = 0;
        do {
            count = beats;
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
        } while (count != beats);
        return count;
    };
    // Of every two seconds one beat: not at a moment when the next ones fall into the time below.
    ASSERT_TRUE(app.runUntil([] { return std::fmod(Clock::sinceStart(), 2000) < 100; }));
    const size_t beatsBefore = heard();
    app.step(3); // The tick of the even second comes in an odd one.
    app.run(0.5);
    EXPECT_EQ(heard(), beatsBefore + 1);
    ViewManager::instance().closeAllPanel(true);
    tapName("chat");
    // The agreed line is kept when the panel closes, so opening it again needs no fourth login.
    EXPECT_EQ(logins, 3U);
    ViewManager::instance().closeAllPanel(true);

    // A dropped line shows the message to try again and must leave nothing waiting. The tap after
    // it brings the fourth login, whose answer sends the player back to the start.
    chat.close(0);
    EXPECT_TRUE(waitFor(kTryAgain));
    EXPECT_TRUE(gameModel().waiting.empty());

    ASSERT_TRUE(app.tapName("chat"));
    EXPECT_TRUE(app.runUntil([this] { return !isInCity() && app.findText(text(kEnterText)); }))
        << "The game starts anew, by way of the update check.";
}
