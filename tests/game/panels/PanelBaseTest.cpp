/*
 * Checks what panels share: lists that fill over time, the note for an empty list, scroll shadows,
 * tabs, the pop-up frame and a node docked beside a panel. open() shows a plain panel of the
 * wanted type with a list, and the tests then call its methods and look at its parts directly.
 * Much of this is animated, so the time run before an assertion belongs to what is tested.
 * ItemBase, the base of the rows, is tested on its own without a panel.
 */
#include "game/base/ItemBase.h"
#include "game/view/control/C_TextField.h"
#include "platform/display/Quad.h"
#include "platform/display/Slices.h"
#include "tests/game/PanelTest.h"

namespace {

// A row that counts how often its content is built. The count is shared by all rows and goes on
// from test to test, so a test that reads it must reset it first.
struct Row final : ItemBase {
    void init() override
    {
        ++built;
        addChild(make<Quad>(200, 50));
    }
    static inline int built = 0;
};

Value rows(int count)
{
    const Value list = Value::list();
    for (int i = 0; i < count; ++i)
        list.push(Value::record({ { "id", i } }));
    return list;
}

class PanelBaseTest : public PanelTest {
protected:
    // An open panel with a list of 300 x 400.
    Ref<PanelBase> open(std::string_view type)
    {
        // The same name is registered again with another type, so a test that needs a second panel
        // closes the first before it calls this again.
        plain("PanelOfTest", type);
        views.showPanel("PanelOfTest");
        const Ref<PanelBase> panel = views.checkExisit("PanelOfTest");
        panel->setList(20, 100, 300, 400);
        return panel;
    }
};

}

TEST_F(PanelBaseTest, fillsTheListOfAPopUpOnceItHasOpened)
{
    const auto screen = open(PanelBase::PANEL_ONE);
    screen->setTimeList<Row>(rows(3));
    // A full screen has its rows at once, with no time run in between.
    EXPECT_EQ(screen->_list->rows().size(), 3u);

    views.closeAllPanel(true);
    const auto pop = open(PanelBase::PANEL_THREE);
    bool isComplete = false;
    pop->setTimeList<Row>(rows(3), { .complete = [&] { isComplete = true; } });
    // The pop-up has no rows yet after 0.3 seconds and all of them after 0.4. complete comes later
    // still, by 0.75 seconds, so having rows does not mean that the list has finished.
    app.run(0.3);
    EXPECT_EQ(pop->_list->rows().size(), 0u);
    app.run(0.1);
    EXPECT_EQ(pop->_list->rows().size(), 3u);
    EXPECT_FALSE(isComplete);
    app.run(0.35);
    EXPECT_TRUE(isComplete);

    pop->setTimeList<Row>(rows(3));
    views.closePanel("PanelOfTest"); // Before the list is filled.
    // Lets the time for filling pass with the panel closed; the test passes if nothing fails on
    // the way.
    app.run(1);
}

TEST_F(PanelBaseTest, saysThatAListIsEmpty)
{
    const auto panel = open(PanelBase::PANEL_ONE);
    panel->setTimeList<Row>(Value::list());
    // The note exists only while the list is empty: adding an item removes it, and taking out the
    // last one brings it back.
    EXPECT_TRUE(panel->_info);
    const Value item = Value::record();
    panel->addItem(item);
    EXPECT_FALSE(panel->_info);
    EXPECT_EQ(panel->getItemIndex(item), 0);
    panel->removeItem(item);
    EXPECT_TRUE(panel->_info);
}

TEST_F(PanelBaseTest, leavesTheCallersDataAloneUnlessAsked)
{
    const Value data = rows(3);
    open(PanelBase::PANEL_ONE)->setTimeList<Row>(data);
    views.closePanel("PanelOfTest");
    // Closing the panel drops its list but not the entries of the caller.
    EXPECT_EQ(data.size(), 3);

    const auto panel = open(PanelBase::PANEL_TWO);
    panel->setTimeList<Row>(data);
    // The panel works on the caller's own list, not on a copy, so Remove empties that too.
    panel->clearList(PanelBase::ListData::Remove);
    EXPECT_EQ(data.size(), 0);
}

TEST_F(PanelBaseTest, shadowsTellWhereThereIsMore)
{
    const auto panel = open(PanelBase::PANEL_ONE);
    // Waits for the shadows to fade before it reads them. The first stands for rows hidden above,
    // the second for rows hidden below.
    const auto shadows = [&] {
        app.run(0.3);
        return std::pair(panel->_shadow1->alpha() > 0, panel->_shadow2->alpha() > 0);
    };
    // Three rows of 50 fit into the height of 400; thirty need at least 1500, so 300 is a place in
    // the middle with more on both sides.
    panel->setTimeList<Row>(rows(3));
    EXPECT_EQ(shadows(), std::pair(false, false));
    panel->setTimeList<Row>(rows(30));
    EXPECT_EQ(shadows(), std::pair(false, true));
    panel->_list->setScrollY(300);
    EXPECT_EQ(shadows(), std::pair(true, true));
    panel->_list->setScrollY(panel->_list->maxScrollY());
    EXPECT_EQ(shadows(), std::pair(true, false));
}

TEST_F(PanelBaseTest, onlyRemembersTheFirstTab)
{
    const auto panel = open(PanelBase::PANEL_ONE);
    String changes;
    panel->setTabBar(0, 0, Value::list({ "a", "b", "c" }),
        [&](Event&) { changes += std::to_string(panel->_tabBar->selectedIndex()); });
    app.step();
    // Selecting the first tab while the bar is set up is not reported as a change.
    EXPECT_EQ(changes, "");
    // The second tap on b changes nothing, so only indexes 1 and 0 are reported.
    for (const char* const tab : { "b", "b", "a" })
        ASSERT_TRUE(app.tapText(tab));
    EXPECT_EQ(changes, "10");
}

TEST_F(PanelBaseTest, docksANodeBesideThePanelAndTakesItBack)
{
    struct Side final : PanelBase {
        std::string_view type() const override { return PANEL_NODE; }
        void init() override { initNode(200, 300); }
    };
    registerPanel<Side>("PanelSide");
    const auto panel = open(PanelBase::PANEL_THREE);
    app.run(0.5);
    // Taken only after the opening has ended, as this is the place the panel must return to.
    const double middle = panel->x();
    panel->showNode("PanelSide");
    app.run(0.5);
    // The panel moves left by half its width and 5 more. The node is 200 wide, so its middle lies
    // 100 for its own half and 10 for a gap beyond the panel's edge. A panel 400 wide would move
    // by 205 and have its node at 510.
    EXPECT_EQ(panel->x(), middle - panel->width() / 2 - 5);
    EXPECT_EQ(panel->_node->x(), panel->width() + 110);
    panel->closeNode();
    app.run(1);
    EXPECT_FALSE(panel->_node);
    EXPECT_EQ(panel->x(), middle);

    // Without the effect the same places are reached at once, so no time is run here.
    panel->showNode("PanelSide", "left", /*isEffect*/ false);
    EXPECT_EQ(panel->x(), middle - panel->width() / 2 - 5);
    EXPECT_EQ(panel->_node->x(), panel->width() + 110);
}

TEST(ItemBase, buildsItselfForNewDataOnly)
{
    const auto row = make<Row>();
    const Value data = Value::record();
    Row::built = 0;
    row->setData(data);
    // The same record again is no new data, so nothing is built.
    row->setData(data);
    EXPECT_EQ(Row::built, 1);
    EXPECT_EQ(row->childCount(), 1);
    // initUI builds again even for the same data, and replaces the old content instead of adding
    // to it.
    row->initUI();
    EXPECT_EQ(Row::built, 2);
    EXPECT_EQ(row->childCount(), 1);
    row->setData({});
    EXPECT_EQ(row->childCount(), 0);
}

TEST_F(PanelBaseTest, aTabThatIsSetBackIsNoSecondChange)
{
    const auto panel = open(PanelBase::PANEL_ONE);
    String changes;
    panel->setTabBar(0, 0, Value::list({ "a", "locked" }), [&](Event&) {
        changes += std::to_string(panel->_tabBar->selectedIndex());
        // Setting the tab back inside the callback must not call it again, or a 0 would appear in
        // the text. As the first tab is selected again, the next tap on the locked one counts as a
        // change once more.
        panel->_tabBar->setSelectedIndex(0);
    });
    app.step();
    for (int times = 0; times < 2; ++times)
        ASSERT_TRUE(app.tapText("locked"));
    EXPECT_EQ(changes, "11");
}

TEST_F(PanelBaseTest, aSecondFrameTakesThePlaceOfTheFirst)
{
    const auto panel = open(PanelBase::PANEL_THREE);
    panel->initPop({ .title = "one" });
    // Both frames have the same parts, so an equal count means that the first was removed.
    const int parts = panel->childCount();
    panel->initPop({ .title = "two" });
    EXPECT_EQ(panel->childCount(), parts);
}

TEST_F(PanelBaseTest, aNewListTakesItemsBeforeItIsFilled)
{
    const auto panel = open(PanelBase::PANEL_ONE);
    // Replaces the list made by open(). Items can be added straight away, without setTimeList
    // first.
    panel->setList(0, 0, 100, 100);
    panel->addItem("first");
    EXPECT_EQ(panel->getItem(0), "first");
}
