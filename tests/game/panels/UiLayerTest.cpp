/*
 * Checks which layers of the city show for the panels that are open, and in what order. Tests open
 * and close plain panels through views and compare the text from layers(), which names the layers
 * from back to front. Full screens take the place of the city's own panels, while pop-ups are put
 * on top with the mask right beneath the uppermost. The rest covers the home button, the folding
 * menu, taps beside a pop-up and the return after a battle.
 */
#include "game/event/MainEvent.h"
#include "game/manager/BusListeners.h"
#include "tests/game/PanelTest.h"

namespace {

class UiLayerTest : public PanelTest {
protected:
    UiLayerTest()
    {
        // The type decides what remains around a panel: PANEL_ONE keeps the menu and gets the home
        // button, PANEL_TWO has neither, PANEL_THREE lies over what is there.
        plain("PanelPVE", PanelBase::PANEL_ONE);
        plain("PanelHellScene", PanelBase::PANEL_TWO);
        plain("PanelPay", PanelBase::PANEL_THREE);
        plain("PanelChat", PanelBase::PANEL_THREE);
    }
    void open(std::string_view name)
    {
        views.showPanel(name);
        app.run(0.5);
    }
};

}

TEST_F(UiLayerTest, arrangesWhatShows)
{
    // Panels open in the given order, and closed names the one to close afterwards, or is null.
    // With two pop-ups the mask moves up between them, so the lower one is covered too; closing
    // the upper one moves it down again.
    const struct {
        std::vector<const char*> opened;
        const char* closed;
        const char* layers; // The mask is a quad, the home button a button.
    } cases[] = {
        { {}, nullptr, "quad PanelCenter PanelTop PanelBottom" },
        { { "PanelPVE" }, nullptr, "quad PanelMask PanelPVE PanelBottom button" },
        { { "PanelPVE" }, "PanelPVE", "quad PanelCenter PanelTop PanelBottom" },
        { { "PanelHellScene" }, nullptr, "quad PanelMask PanelHellScene" },
        { { "PanelPVE", "PanelPay" }, nullptr, "PanelMask PanelPVE PanelBottom button quad PanelPay" },
        { { "PanelPVE", "PanelPay" }, "PanelPay", "quad PanelMask PanelPVE PanelBottom button" },
        { { "PanelPay", "PanelChat" }, nullptr, "PanelCenter PanelTop PanelBottom PanelPay quad PanelChat" },
        { { "PanelPay", "PanelChat" }, "PanelChat", "PanelCenter PanelTop PanelBottom quad PanelPay" },
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.layers);
        // Each case starts from the bare city, whatever the one before left open.
        views.closeAllPanel(true);
        for (const char* const name : one.opened)
            open(name);
        if (one.closed)
            views.closePanel(one.closed);
        EXPECT_EQ(layers(), one.layers);
    }
}

TEST_F(UiLayerTest, closesAPopUpByATapBesideItUnlessItHasACloseButton)
{
    // Near the lower edge of the stage, outside the pop-up.
    constexpr Point kBeside { 320, 950 };
    open("PanelPay");
    app.tap(kBeside);
    EXPECT_TRUE(views.exisit("PanelPay"));
    views.closePanel("PanelPay");

    // Registers the name again in place of the plain panel from the constructor, because the flag
    // has to be set before the panel is shown.
    PanelRegistry::instance().add("PanelChat", [](const Value& args) {
        const auto panel = make<Plain>(PanelBase::PANEL_THREE, args);
        panel->hasCloseButton = false;
        return panel;
    });
    open("PanelChat");
    app.tap(kBeside);
    EXPECT_FALSE(views.exisit("PanelChat"));
}

TEST_F(UiLayerTest, showsTheHomeButtonWithTheFoldedMenu)
{
    // Reports the state of the menu as a click on it would, and tells whether the home button is
    // there afterwards.
    const auto clickMenu = [&](bool isUnfolded) {
        DispatchManager::instance().dispatch(
            MainEvent::UPDATE_BOTTOM_CLICK, Value::record({ { "tag", isUnfolded } }));
        return layers().find("button") != String::npos;
    };
    EXPECT_FALSE(clickMenu(false)) << "In the city there is no way home.";
    open("PanelPVE");
    // The button shows only with the menu folded, and only over a screen that keeps the menu:
    // PanelHellScene has none even then.
    EXPECT_FALSE(clickMenu(true));
    EXPECT_TRUE(clickMenu(false));
    open("PanelHellScene");
    EXPECT_FALSE(clickMenu(false));
}

TEST_F(UiLayerTest, theUnfoldedMenuIsFreeOnceTheLastPopUpHasLeftTheWayBack)
{
    // A start value no panel has, so that an event that never came can't be taken for an empty
    // name.
    String last = "untold";
    BusListeners listeners;
    // Reads the last panel at the moment of the event. An empty name proves that the pop-up had
    // already left the way back when the menu was told.
    listeners.add(MainEvent::UPDATE_BOTTOM_EX, [&](const Value&) { last = views.getLastPanel(); });
    open("PanelPay");
    // The menu has to be unfolded before the pop-up closes.
    for (const auto& child : city->children())
        if (const auto menu = refCast<Menu>(child))
            menu->showEffect(BottomMenu::kUnfold, true);
    views.closePanel("PanelPay");
    EXPECT_EQ(last, "");
}

TEST_F(UiLayerTest, comesBackAfterABattle)
{
    open("PanelPVE");
    // Takes away every layer, as a battle does. init then builds the mask and the two upper panels
    // again, but not PanelBottom.
    city->clear();
    EXPECT_EQ(city->childCount(), 0);
    EXPECT_TRUE(views.isLoginMain());
    views.closeAllPanel(true);
    city->init();
    EXPECT_EQ(layers(), "quad PanelCenter PanelTop") << "The menu waits for the next screen.";
}
