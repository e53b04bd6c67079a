#include "game/event/MainEvent.h"
#include "game/view/panel/bag/ModelBag.h"
#include "platform/app/Log.h"
#include "platform/display/Quad.h"
#include "tests/game/PanelTest.h"

#include <sstream>

namespace {

class ViewManagerTest : public PanelTest {
protected:
    ViewManagerTest()
    {
        for (const char* name : { "PVE", "PVP", "OpenAward" })
            plain(String("Panel") + name, PanelBase::PANEL_ONE);
        for (const char* name : { "PVECombat", "Embattle", "RoleList", "Bag", "Shop", "HellScene" })
            plain(String("Panel") + name, PanelBase::PANEL_TWO);
        for (const char* name : { "RoleInfo", "Pay", "Chat" })
            plain(String("Panel") + name, PanelBase::PANEL_THREE);
        plain("PanelEquipDetail", PanelBase::PANEL_NODE);
        plain("PanelFightEnd", PanelBase::PANEL_TOP);
    }

    // Words: "Bag" opens PanelBag, "-Bag" closes it, "fight" is a battle up to the end of its result screen,
    // "home" the home button.
    void play(const String& journey)
    {
        std::istringstream words(journey);
        for (String word; words >> word;) {
            if (word == "fight") {
                // The result screen opens on a cleared city and closes only once the city is back,
                // so the way back has to survive the clearing.
                city->clear();
                views.showPanel("PanelFightEnd");
                city->init();
                views.closePanel("PanelFightEnd");
            } else if (word == "home") {
                views.closeAllPanel(true);
            } else if (word[0] == '-') {
                views.closePanel("Panel" + word.substr(1));
            } else {
                // Each panel gets its own name as argument, so shown() can tell whether one that
                // was brought back still has the arguments it was opened with.
                views.showPanel("Panel" + word, { .args = Value::record({ { "of", word } }) });
            }
            app.run(0.5);
        }
    }

    // Gives the names in child order without the leading "Panel", five letters, so PanelPay
    // followed by PanelChat reads "Pay Chat". Panels with an empty type and other components are
    // passed over.
    String shown() const
    {
        String names;
        for (const auto& child : city->children()) {
            if (const auto panel = dynamic_cast<Plain*>(child.get()); panel && !panel->type().empty()) {
                names += (names.empty() ? "" : " ") + panel->className().substr(5);
                EXPECT_EQ("Panel" + panel->args["of"].toText(), panel->className());
            }
        }
        return names;
    }
};

}

TEST_F(ViewManagerTest, findsTheWayBack)
{
    // After "PVE PVECombat Embattle fight" the way back leads to PVECombat and skips Embattle, the
    // last panel before the battle; closing PVECombat then brings PVE. In "PVE OpenAward
    // -OpenAward" both are PANEL_ONE: the second ends the way back to the first, so nothing is
    // left.
    const struct {
        const char* journey;
        const char* shown;
    } cases[] = {
        { "PVE PVECombat Embattle", "Embattle" },
        { "PVE PVECombat Embattle fight", "PVECombat" },
        { "PVE PVECombat Embattle fight -PVECombat", "PVE" },
        { "PVE PVECombat Embattle fight -PVECombat -PVE", "" },
        { "PVP fight", "PVP" },
        { "PVE OpenAward", "OpenAward" },
        { "PVE OpenAward -OpenAward", "" },
        { "RoleList RoleInfo -RoleInfo", "RoleList" },
        { "RoleList RoleInfo Bag -Bag", "RoleInfo" },
        { "RoleList RoleInfo Bag -Bag -RoleInfo", "RoleList" },
        { "Pay Shop", "Shop" },
        { "Pay Shop -Shop", "Pay" },
        { "Shop Pay Chat -Chat -Pay -Shop", "" },
        { "Shop EquipDetail -EquipDetail", "Shop" },
        { "PVE PVECombat Bag -Bag", "PVECombat" },
        { "PVE PVECombat Shop -Shop", "PVECombat" },
        { "PVE PVECombat HellScene -HellScene", "PVE" },
        { "Chat Pay -Chat Chat", "Pay Chat" },
        { "Chat Pay -Chat -Pay", "" },
        { "PVE Shop home", "" },
        { "Chat -Bag", "Chat" },
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.journey);
        views.closeAllPanel(true);
        play(one.journey);
        EXPECT_EQ(shown(), one.shown);
        EXPECT_EQ(views.checkScene(), *one.shown != 0);
        EXPECT_EQ(layers().find("PanelCenter") == String::npos,
            *one.shown != 0 && views.getPanelOneTwoCount() >= 0);
    }
}

TEST_F(ViewManagerTest, tellsWhatOpensBeforeWhatHasClosed)
{
    String told;
    const BusListener listener([&](const Value& data) {
        const auto panel = data["p"].as<PanelBase>();
        told += panel ? " +" + panel->className() : data.isNone() ? " home" : " -" + data["cl"].toText();
    });
    DispatchManager::instance().registerListener(MainEvent::UPDATE_VIEW_OPENCLOSE, listener);
    play("PVE Shop -Shop Chat home");
    DispatchManager::instance().unregisterListener(MainEvent::UPDATE_VIEW_OPENCLOSE, listener);
    // Closing the shop brings PVE back first and only then tells of the shop. Going home is one
    // message, without a closing for PVE or Chat.
    EXPECT_EQ(told, " +PanelPVE +PanelShop +PanelPVE -PanelShop +PanelChat home");
}

TEST_F(ViewManagerTest, foldsTheMenuInPlaceOfOpeningTwice)
{
    int folds = 0;
    const BusListener listener([&](const Value&) { ++folds; });
    DispatchManager::instance().registerListener(MainEvent::UPDATE_BOTTOM_CLOSE, listener);
    play("Bag");
    // This reference keeps the first panel alive, so a second one could not get the same address
    // and pass the comparison below.
    const Ref<PanelBase> bag = views.checkExisit("PanelBag");
    play("Bag");
    DispatchManager::instance().unregisterListener(MainEvent::UPDATE_BOTTOM_CLOSE, listener);
    EXPECT_EQ(folds, 1);
    EXPECT_EQ(views.checkExisit("PanelBag"), bag);
}

TEST_F(ViewManagerTest, silentlyDropsAPopUpThatClosesWhileItOpens)
{
    bool isOpened = false;
    views.showPanel("PanelPay", { .fun = [&] { isOpened = true; } });
    // One frame only, so that the pop-up is still opening when it is closed; the second after that
    // gives a wrongly kept callback time to run.
    app.step();
    views.closePanel("PanelPay");
    app.run(1);
    EXPECT_FALSE(isOpened);
    EXPECT_EQ(shown(), "");
}

TEST_F(ViewManagerTest, passesOverWhatCannotOpen)
{
    LogCapture::begin();
    ViewManager::instance().showPanel("test_nowhere");
    EXPECT_THAT(String(LogCapture::text()), testing::HasSubstr("test_nowhere"));
    city->clear(); // As in a battle.
    play("Bag");
    LogCapture::end();
    EXPECT_FALSE(views.checkScene());
    views.showPanel("PanelChat", { .isIgore = String(PanelBase::PANEL_TOP) });
    EXPECT_TRUE(views.exisit("PanelChat"));
    EXPECT_FALSE(views.checkScene());
}

TEST_F(ViewManagerTest, answersAboutTheWayBack)
{
    // The count works like an index: -1 with nothing open, 1 for PVE and Shop, while the pop-up
    // Pay adds nothing.
    EXPECT_EQ(views.getPanelOneTwoCount(), -1);
    EXPECT_EQ(views.getLastPanel(), "");
    play("PVE Shop Pay");
    EXPECT_EQ(views.getPanelOneTwoCount(), 1);
    EXPECT_EQ(views.getLastPanel(), "PanelPay");
    EXPECT_EQ(views.getLastPanel(false), "PanelShop");
    // Replaces the arguments kept for PanelPVE while Shop covers it; page 3 has to arrive when
    // closing Shop brings the panel back.
    views.setArgs("of", "PVE", Value::record({ { "of", "PVE" }, { "page", 3 } }));
    play("-Pay -Shop");
    EXPECT_EQ(views.checkExisit("PanelPVE").get()
            ? refCast<Plain>(views.checkExisit("PanelPVE"))->args["page"]
            : Value(),
        Value(3));
    city->clear();
    EXPECT_EQ(views.getLastPanel(false, true), "PanelFightEnd");
}

TEST_F(ViewManagerTest, putsTheOneTooltipWhereItFits)
{
    struct Tip final : PanelBase {
        std::string_view type() const override { return PANEL_TOP; }
        void init() override { initNode(200, 100); }
        void REMOVED_FROM_STAGE(Event& event) override
        {
            PanelBase::REMOVED_FROM_STAGE(event);
            registerListener(); // It is shown again.
        }
    };
    const auto tip = make<Tip>();
    // Each showing gets the same object, so its position can be read after each case. The factory
    // refers to a local, which is why the registration is replaced at the end.
    PanelRegistry::instance().add("PanelDescription", [&tip](const Value&) { return tip; });
    // The tip is 200 wide and keeps 30 from the sides of a stage 640 wide: pressed at 50 it stands
    // at 100 + 30 = 130, pressed at 620 at 640 - 130 = 510. Its y is 130 less than the pressed
    // one, 500 giving 370; from 150 that would leave 20, so it goes 120 the other way, to 270.
    const struct {
        Point pressed, shown;
    } cases[] = {
        { { 320, 500 }, { 320, 370 } },
        { { 50, 500 }, { 130, 370 } },
        { { 620, 500 }, { 510, 370 } },
        { { 320, 150 }, { 320, 270 } },
    };
    for (const auto& one : cases) {
        model<ModelBag>().descPoint = one.pressed;
        views.showPanel("PanelDescription"); // Also while it is open.
        EXPECT_EQ(Point(tip->x(), tip->y()), one.shown);
        EXPECT_EQ(tip->childCount(), 1) << "It is built anew.";
    }
    views.closePanel("PanelDescription");
    EXPECT_FALSE(views.exisit("PanelDescription"));
    plain("PanelDescription", PanelBase::PANEL_TOP); // Nothing of this one is left behind.
}

TEST_F(ViewManagerTest, tellsOfTouchesBesideTheComments)
{
    root->comments->addChild(make<Quad>(640, 100));
    root->addChild(root->comments);
    // As the last child the comments lie on top, so the tap at y 50 hits their quad, which is 100
    // high, and the one at 500 misses it.
    root->setChildIndex(*root->comments, root->childCount());
    int clicks = 0;
    views.registerClick([&] { ++clicks; });
    app.tap({ 320, 50 });
    EXPECT_EQ(clicks, 0);
    app.tap({ 320, 500 });
    EXPECT_EQ(clicks, 1);
    views.unregisterClick();
    app.tap({ 320, 500 });
    EXPECT_EQ(clicks, 1);
}
