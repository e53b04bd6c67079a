/*
 * Checks a tab bar and its buttons through the order of their events and the looks they show.
 * Handlers write the event type with the index selected at that moment into a diary, which each
 * check takes out. Changes of the selection are told at once, even off the stage, while the
 * creation of the tabs waits for a layout pass. The tests therefore put the bar on stage and step
 * the app before they tap.
 */
#include "TestNodes.h"

#include "platform/app/TestApp.h"
#include "platform/ui/ScrollContainer.h"
#include "platform/ui/TabBar.h"

namespace {

class Tabs : public testing::Test {
protected:
    Tabs()
    {
        for (const std::string_view type : { TabBar::kChange, TabBar::kCreated })
            bar->on(type,
                [this](Event& event) { diary.write(event.type + std::to_string(bar->selectedIndex())); });
    }
    void putOnStage()
    {
        app.startStage([this] {
            const auto root = make<Container>();
            root->addChild(bar);
            diary.write("added");
            return root;
        });
        app.step();
    }

    EventDiary diary;
    TestApp app;
    // Tabs start 110 apart, so x = 150 lies on the second and x = 250 on the third.
    const Ref<TabBar> bar = make<TabBar>(TabBarStyle { .tabWidth = 100, .tabHeight = 50, .gap = 10 });
    const Value three = Value::list({ "one", Value::record({ { "label", "two" } }), "three" });
};

}

TEST_F(Tabs, tellEachChangeAtOnceAndTheirCreationInALayoutPass)
{
    bar->setLabels(three);
    EXPECT_EQ(diary.take(), "change0");
    bar->setSelectedIndex(1);
    // Selecting what is selected tells nothing, and -1 selects none.
    bar->setSelectedIndex(1);
    bar->setSelectedIndex(-1);
    EXPECT_EQ(diary.take(), "change1 change-1");
    putOnStage();
    app.step();
    EXPECT_EQ(diary.take(), "added created-1");
    app.tap({ 250, 20 });
    EXPECT_EQ(diary.take(), "change2");
    bar->setLabels(three);
    EXPECT_EQ(diary.take(), "change0");
    // New labels replace the old tabs instead of adding to them.
    EXPECT_EQ(bar->childCount(), 3);
}

TEST_F(Tabs, letAHandlerSetTheSelectionBack)
{
    bar->setLabels(three);
    // Changes the selection while its change is still being told. The outer call may not mark the
    // third tab as selected afterwards.
    bar->on(TabBar::kChange, [this](Event&) {
        if (bar->selectedIndex() == 2)
            bar->setSelectedIndex(0);
    });
    putOnStage();
    app.tap({ 250, 20 });
    EXPECT_EQ(bar->selectedIndex(), 0);
    EXPECT_TRUE(bar->tabAt(0)->isSelected());
    EXPECT_FALSE(bar->tabAt(2)->isSelected());
}

TEST_F(Tabs, showTheLookOfTheirState)
{
    using Look = ToggleButton::Look;
    const auto tab = make<ToggleButton>(60, 30);
    // Each box is named after the number of its look. The state below has the same number: bit 0
    // is selected, bit 1 looks disabled, so 3 is both.
    for (const Look look : { Look::Normal, Look::Selected, Look::Disabled, Look::SelectedDisabled })
        tab->setLook(
            look, make<Box>(10, 10, std::string(1, static_cast<char>('0' + static_cast<int>(look)))));
    String seen;
    for (const int state : { 0, 1, 2, 3 }) {
        tab->setSelected(state & 1);
        tab->setLooksDisabled(state & 2);
        seen += tab->childAt(0)->name;
    }
    EXPECT_EQ(seen, "0123");
    tab->setSelected(false);
    tab->setLooksDisabled(false);
    // One node may serve two states. The look on show is replaced at once, and stretched from 10
    // to the width of the tab.
    tab->setLook(Look::Normal, tab->look(Look::SelectedDisabled));
    EXPECT_EQ(tab->childCount(), 1);
    EXPECT_EQ(tab->childAt(0)->name, "3");
    EXPECT_EQ(tab->childAt(0)->width(), 60);
}

TEST_F(Tabs, takeTapsWhereverTheyLookDisabledButNotDrags)
{
    bar->setLabels(three);
    putOnStage();
    // Changes the look alone, so a tap still selects.
    bar->tabAt(1)->setLooksDisabled(true);
    app.tap({ 150, 20 });
    EXPECT_EQ(bar->selectedIndex(), 1);

    // The three tabs take 320, more than the 200 of the view, which leaves something to scroll.
    const auto view = make<ScrollContainer>(200, 50);
    bar->parent()->addChild(view);
    view->addChild(bar);
    app.step();
    app.drag({ 150, 20 }, { 60, 20 });
    EXPECT_EQ(bar->selectedIndex(), 1);
}
