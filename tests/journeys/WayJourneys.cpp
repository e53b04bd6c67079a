/*
 * Drives the city's navigation the way a player would: a table pairs a control with the screen it
 * opens, and a fixture walks or opens the menu to reach the control, taps it, waits for the screen
 * and closes it again. Each trip must end at home, because the next one starts from there. Other
 * tests stack screens over one another and check what the lower one shows once it is uncovered, or
 * follow a list of item sources into a combat stage and back. The tests begin with a grown player
 * and read the outcome from the view manager and the models.
 */
#include "game/base/PanelBase.h"
#include "game/base/Shorthand.h"
#include "game/data/EquipData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/ViewManager.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/control/PanelTopIcon.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/compose/ItemDetail.h"
#include "game/view/panel/main/center/ItemRole.h"
#include "game/view/panel/main/center/RoleScene.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/roleinfo/ModelRole.h"
#include "game/view/panel/shop/ModelShop.h"
#include "platform/ui/List.h"
#include "tests/game/JsonText.h"
#include "tests/journeys/Journey.h"

// Whatever the city shows leads to its screen, and that screen leads back, by touches alone.

namespace {

constexpr int kFragmentsTab = 20051, kSources = 20488, kBack = 20019;

// One trip from home. A null wayOut sends the test through leave(), which needs the panel to have
// a _close button; the two screens that set it are left by tapping a named control instead.
struct Way {
    const char *control, *screen;
    bool isInMenu = false;
    const char* wayOut = nullptr; // By name; else the screen's close button.
};

// The "building_" prefix matters: enter() walks to such a control first and takes the building's
// number from its name. Three rows share PanelShop, and the test checks only that this panel
// opens, not which shop it shows.
constexpr Way kWays[] = {
    { "portrait", "PanelSetting" },
    { "menu_30", "PanelSign" },
    { "menu_31", "PanelPay" },
    { "menu_32", "PanelMail" },
    { "menu_33", "PanelActivity" },
    { .control = "menu_18", .screen = "PanelRead", .wayOut = "close_btn" },
    { "chat", "PanelChat" },
    { "menu_10", "PanelRoleList", true },
    { "menu_11", "PanelBag", true },
    { "menu_12", "PanelTask", true },
    { "menu_13", "PanelDragon", true },
    { "menu_14", "PanelHorcrux", true },
    { "menu_20", "PanelPVP", true },
    { "menu_21", "PanelBingo", true },
    { "menu_23", "PanelHellMain", true },
    { "menu_25", "PanelGraveOre", true },
    { "building_1", "PanelPVE" },
    { .control = "building_2", .screen = "PanelOpenAward", .wayOut = "back" },
    { "building_101", "PanelShop" },
    { "building_102", "PanelShop" },
    { "building_3", "PanelShop" },
    { "building_5", "PanelGodFunc" },
    { "building_24", "PanelGrave" },
    { "menu_0", "PanelBookDown" },
};

// The helpers use ASSERT macros, which return from the helper alone and not from the test. Callers
// that must stop after a failure wrap them in ASSERT_NO_FATAL_FAILURE.
class WayJourney : public Journey {
protected:
    void startWithEverythingOpen()
    {
        startGrown([](Player& player) {
            player.attrs().set("combat", Value::list({ "B02", 0 }));
            // The loop below sets keys inside this record, so it has to exist. One that is already
            // there is kept with its other entries.
            if (!player.attrs()["shop"].isRecord())
                player.attrs().set("shop", Value::record());
            for (const char* shop : { "shop_dog", "shop_businessmen" })
                player.attrs()["shop"].set(shop, Value::record({ { "st", Value::date(kNow) } }));
            for (const char* junk : { "I4101", "I4102", "I4103" }) // The shop would ask to sell it.
                player.record()["bag"].erase(junk);
        });
    }

    // Along the square's lower edge, where no building stands.
    void walkTo(int building)
    {
        // Column 7 of the building's row serves as the x to walk to, in the same coordinates as
        // the avatar's own x.
        const double x = systemConstant("build")[building][7].toNumber(0);
        const Ref<RoleScene> scene = app.findAll<RoleScene>().at(0);
        // Within 200 of the target counts as arrived. With x at 1000 and the avatar at 700 the gap
        // is 300, so the tap goes to 550, on the right; once he stands at 850 the gap is 150 and
        // the loop ends. Twelve taps are the limit, so a walk that gets nowhere cannot hang the
        // test.
        for (int taps = 0; taps < 12 && std::abs(scene->avatar().x() - x) > 200; ++taps) {
            app.tap({ x < scene->avatar().x() ? 90.0 : 550.0, scene->toGlobal({ 0, 150 }).y });
            // The gap is measured again only when the walk has ended, otherwise taps would be
            // spent while he is still on his way.
            app.runUntil([&] { return !scene->avatar().target; });
        }
    }

    void enter(const Way& way)
    {
        const String control = way.control;
        // For "building_101" the underscore is at index 8, so the text from index 9, "101",
        // becomes the number passed to walkTo().
        if (control.starts_with("building_"))
            walkTo(Value(control.substr(control.find('_') + 1)).toInt());
        if (way.isInMenu) {
            tapName("menu");
            app.run(0.3);
        }
        tapName(control);
        // An open screen is not enough: the list of waiting entries in the game model must be
        // empty too, so that the test does not go on while something is still pending.
        ASSERT_TRUE(app.runUntil([&] { return isOpen(way.screen) && gameModel().waiting.empty(); }));
        app.run(0.5);
    }

    void leave(const char* screen)
    {
        // A screen that is not open, or has no close button, fails here under its own name instead
        // of being dereferenced as null.
        const Ref<PanelBase> panel = ViewManager::instance().checkExisit(screen);
        ASSERT_TRUE(panel && panel->_close) << screen;
        tap(*panel->_close);
    }

    void expectHome()
    {
        EXPECT_TRUE(isOpen("PanelCenter") && isOpen("PanelTop"));
        EXPECT_EQ(ViewManager::instance().getLastPanel(), "");
    }

    // To the stage of the first row, and back to where the row was.
    void visitSource()
    {
        app.run(0.6);
        const auto rows = app.findAll<ItemDetail>();
        ASSERT_FALSE(rows.empty());
        // Read before the tap, while the row is on show, to be compared with what the PVE model
        // has selected once the stage is open.
        const Value stage = rows[0]->data()["c"]["id"], mode = rows[0]->data()["type"];
        tap(*rows[0]);
        app.run(1);
        ASSERT_TRUE(isOpen("PanelPVECombat"));
        EXPECT_EQ(model<ModelPVE>().select["id"], stage);
        EXPECT_EQ(model<ModelPVE>().type, mode.toInt());
        leave("PanelPVECombat");
        app.run(0.6);
        see("back-from-stage");
    }

    // Returns the first cell that matches. Cells whose data is not EquipData are passed over
    // before the predicate runs. Without a match the index equals the size and at() throws, so the
    // test fails rather than tapping a wrong node. The local list of Refs ends with the call, so
    // the result should be used at once.
    Node& cell(const std::function<bool(const EquipData&)>& matches)
    {
        const auto cells = app.findAll<ItemEquip>();
        const auto found = std::ranges::find_if(cells, [&](const Ref<ItemEquip>& one) {
            return one->data().as<EquipData>() && matches(*one->data().as<EquipData>());
        });
        return *cells.at(static_cast<size_t>(found - cells.begin()));
    }
};

}

TEST_F(WayJourney, everyBuildingEntryAndIconLeadsToItsScreenAndBack)
{
    startWithEverythingOpen();
    systemConstant("book_down").push(gameModel().pf); // Its icon comes when the city is built again.
    systemConstant("unlock").set("0", Value::list({ 1 })); // Its icon's gate.
    for (const Way& way : kWays) {
        SCOPED_TRACE(way.control);
        // A failed trip ends the whole test, since the following trips would not start from home.
        ASSERT_NO_FATAL_FAILURE(enter(way));
        see(way.control);
        if (way.wayOut)
            tapName(way.wayOut);
        else
            leave(way.screen);
        ASSERT_FALSE(isOpen(way.screen));
        expectHome();
    }
}

TEST_F(WayJourney, theWayBackLeavesTheCurrenciesFree)
{
    startGrown();
    open("PanelRoleList");
    const Node& back = *ViewManager::instance().checkExisit("PanelRoleList")->_close;
    const Ref<PanelTopIcon> bar = app.findAll<PanelTopIcon>().at(0);
    // Both boxes are measured against the stage, which makes their x values comparable. Touching
    // edges pass: a bar that ends at 500 may stand beside a button that begins at 500.
    EXPECT_LE(bar->bounds(bar->stage()).right(), back.bounds(back.stage()).x);
}

TEST_F(WayJourney, screensComeBackWithWhatTheyShowed)
{
    startWithEverythingOpen();
    const auto show = [this](std::string_view event, const Value& what) {
        announce(event, what);
        app.run(1.2);
    };
    // Both shops use the one ModelShop, so the second overwrites the type of the first. Closing
    // the upper shop and then PanelPVP must bring "shop_normal" back into the model, not just the
    // panel onto the screen.
    show(MainEvent::SHOW_SHOP, json(R"({"type": "shop_normal"})"));
    open("PanelPVP");
    show(MainEvent::SHOW_SHOP, json(R"({"type": "shop_pvp"})"));
    for (const char* screen : { "PanelShop", "PanelPVP" })
        closePanel(screen);
    EXPECT_EQ(model<ModelShop>().type, "shop_normal");
    closePanel("PanelShop");

    show(MainEvent::BREAK_ROLEINFO, json(R"({"id": "A001"})"));
    tapName("next");
    app.run(0.6);
    // The id is taken from the model after the step to the next hero. It must differ from the
    // "A001" the panel was opened with, or the check after PanelGodFunc closes could not tell a
    // kept choice from a reset one.
    const String hero = model<ModelRole>().select->id;
    EXPECT_NE(hero, "A001");
    open("PanelGodFunc");
    closePanel("PanelGodFunc");
    EXPECT_EQ(model<ModelRole>().select->id, hero);

    open("PanelGodFunc");
    // The selected tab is not among the things that are kept: left at 3, it is expected at 0 after
    // the role info above it has closed.
    ViewManager::instance().checkExisit("PanelGodFunc")->_tabBar->setSelectedIndex(3);
    show(MainEvent::BREAK_ROLEINFO, json(R"({"id": "A001"})"));
    closePanel("PanelRoleInfo");
    app.run(0.5);
    EXPECT_EQ(ViewManager::instance().checkExisit("PanelGodFunc")->_tabBar->selectedIndex(), 0);
}

TEST_F(WayJourney, everyListOfSourcesLeadsToAStageAndBack)
{
    const struct {
        const char *entry, *screen; // Of the menu.
        std::function<void()> showSources;
        const char* under; // What is there again after the stage.
    } ways[] = {
        { "menu_11", "PanelBag",
            [this] {
                tap(kFragmentsTab);
                tap(cell([](const EquipData& item) { return item.id == "I2001"; }));
                tap(kSources);
            },
            "PanelBag" },
        { "menu_10", "PanelRoleList",
            [this] {
                tapName("heroA001");
                tapName("starBar");
            },
            "PanelRoleInfo" },
        { "menu_10", "PanelRoleList",
            [this] {
                tapName("heroA001");
                tapName("slot0");
                tap(cell([](const EquipData& item) { return item.tag == "detail"; }));
            },
            "PanelEquipInfo" },
        { "menu_10", "PanelRoleList",
            [this] {
                // This way takes the hero out of the player's avatars for good, so it has to stay
                // last: the two ways before it open the same hero as an owned one.
                userModel().avatars.erase("A001"); // Now one of those that wait for fragments.
                announce(MainEvent::ROLE_UPDAELIST);
                app.run(0.5);
                const auto list = app.findAll<List>().back();
                list->setScrollY(list->maxScrollY());
                app.run(0.5);
                tapName("heroA001");
            },
            "PanelRoleList" },
    };
    startGrown([](Player& player) {
        for (const char* progress : { "combat", "combat_advanced" })
            player.attrs().set(progress, Value::list({ "B04", 0 }));
        // Gives the first way its cell to find under the fragments tab.
        player.record()["bag"].set("I2001", 1);
        const Value hero = player.record()["avatars"]["A001"];
        hero.set("lv", 45); // First after the leader.
        hero["s_rank"].set(0, 0);
    });
    for (const auto& way : ways) {
        SCOPED_TRACE(way.under);
        ASSERT_NO_FATAL_FAILURE(enter({ way.entry, way.screen, true }));
        way.showSources();
        ASSERT_NO_FATAL_FAILURE(visitSource());
        EXPECT_TRUE(isOpen(way.under));
        if (const auto bag = ViewManager::instance().checkExisit("PanelBag")) {
            EXPECT_EQ(bag->_tabBar->selectedIndex(), 0) << "It opens anew.";
        }
        // What lies open is removed from the top down: sources, equipment info, role info, and at
        // last the screen from the menu. The ways differ in depth, so each upper layer is closed
        // only if it is there.
        if (const auto sources = ViewManager::instance().checkExisit("PanelEquipDetail")) {
            EXPECT_EQ(sources->type(), PanelBase::PANEL_THREE) << "Over a side part lies the home button.";
            tap(kBack);
        }
        if (isOpen("PanelEquipInfo")) {
            app.tap({ 320, 40 });
            app.run(0.5);
        }
        if (isOpen("PanelRoleInfo"))
            leave("PanelRoleInfo");
        leave(way.screen);
        expectHome();
    }
}
