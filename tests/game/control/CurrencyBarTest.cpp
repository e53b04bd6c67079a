/*
 * Checks the bar of currency boxes at the top of a screen: which boxes a type builds, when a tap
 * on one is let through, and how the amounts keep up with the user's data. Tests change the user
 * or a model, dispatch the matching event and then tap or read the text. Any of the three "break"
 * events raises the same counter.
 */
#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_HtmlText.h"
#include "game/view/control/PanelTopIcon.h"
#include "game/view/panel/bag/ModelBag.h"
#include "game/view/panel/horcrux/ModelHorcrux.h"
#include "tests/game/control/ControlTest.h"

namespace {

class CurrencyBarTest : public ControlTest {
protected:
    CurrencyBarTest()
    {
        model<ModelBag>();
        model<ModelHorcrux>();
        addPicture("ui_bg_add", 30, 30);
        setGate("38", 5);
        setGate("31", 1);
        user.gold = 100;
        for (const auto name : { MainEvent::BREAK_GOLD, MainEvent::BREAK_PAY, MainEvent::BREAK_ENERGY })
            DispatchManager::instance().registerListener(name, m_listener);
    }
    ~CurrencyBarTest() override
    {
        // The dispatcher outlives the fixture and m_listener captures "this", so it must be taken
        // off here.
        for (const auto name : { MainEvent::BREAK_GOLD, MainEvent::BREAK_PAY, MainEvent::BREAK_ENERGY })
            DispatchManager::instance().unregisterListener(name, m_listener);
    }

    void setGate(const char* feature, int level)
    {
        // The first entry is the level the user needs, as the gold test shows: closed at first,
        // open at level 5.
        game.cfg_SystemSimple["unlock"].set(feature, Value::list({ level, 1, 0, 0 }));
    }
    static C_TextField& text(PanelTopIcon& bar, int box)
    {
        // A box has several kinds of children, so the first text field among them is taken. A box
        // without one throws, which fails the test instead of giving a null reference.
        for (const auto& part : static_cast<Container*>(bar.childAt(box))->children())
            if (const auto label = dynamic_cast<C_TextField*>(part.get()))
                return *label;
        throw std::out_of_range("no text");
    }

    int opened = 0;

private:
    const BusListener m_listener { [this](const Value&) { ++opened; } };
};

TEST_F(CurrencyBarTest, theTypeChoosesTheBoxes)
{
    const auto bar = put(make<PanelTopIcon>(PanelTopIcon::TOPICON_ALL, 3));
    std::vector<double> places;
    // The first box stands at the offset passed in, 3, and each further one 168 to the right: 171
    // and 339.
    for (const auto& box : bar->children())
        places.push_back(box->x());
    EXPECT_EQ(places, (std::vector<double> { 3, 171, 339 }));

    // A type with no boxes must also survive an update event and more than one second of ticking.
    const auto none = put(make<PanelTopIcon>(9));
    DispatchManager::instance().dispatch(MainEvent::UPDATE_HEAD);
    app.run(1.1);
    EXPECT_EQ(none->childCount(), 0);
}

TEST_F(CurrencyBarTest, goldOpensOnceItsFeatureIsThere)
{
    const auto bar = put(make<PanelTopIcon>(PanelTopIcon::TOPICON_GOLD));
    app.tap({ 80, 20 });
    EXPECT_EQ(opened, 0);
    user.lv = 5;
    DispatchManager::instance().dispatch(MainEvent::UPDATE_LVUP);
    app.tap({ 80, 20 }); // The box.
    EXPECT_EQ(opened, 1);
    app.tap({ 20, 20 }); // Its button.
    EXPECT_EQ(opened, 2);
    model<ModelHorcrux>().isEffecting = true;
    // This second lets the half-second wait of the button pass, so only isEffecting can be the
    // reason that the taps do nothing.
    app.step(1);
    app.tap({ 80, 20 });
    app.tap({ 20, 20 });
    EXPECT_EQ(opened, 2);
}

TEST_F(CurrencyBarTest, theNewestAmountStays)
{
    const auto bar = put(make<PanelTopIcon>(PanelTopIcon::TOPICON_GOLD));
    // The second amount arrives one frame after the first, while the change to 250 may still be on
    // show. In the end the text must be 300 and the scale back at 1.
    for (const int gold : { 250, 300 }) {
        user.gold = gold;
        DispatchManager::instance().dispatch(MainEvent::UPDATE_HEAD);
        app.step();
    }
    app.run(1);
    EXPECT_EQ(text(*bar, 0).text(), "300");
    EXPECT_EQ(text(*bar, 0).scaleX(), 1);
}

TEST_F(CurrencyBarTest, eachBarTicksUntilItIsClosed)
{
    const auto city = put(make<PanelTopIcon>(PanelTopIcon::TOPICON_ENERGY));
    const auto screen = put(make<PanelTopIcon>(PanelTopIcon::TOPICON_ENERGY));
    // Emptying the text and waiting a little over a second shows whether the bar still ticks,
    // since only a tick writes the text again.
    const auto refreshes = [&](PanelTopIcon& bar) {
        text(bar, 0).setText("");
        app.run(1.1);
        return !text(bar, 0).text().empty();
    };
    EXPECT_TRUE(refreshes(*screen));
    screen->removeFromParent(Disposal::Dispose);
    EXPECT_TRUE(refreshes(*city));
}

}
