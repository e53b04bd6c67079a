/*
 * Tests the small display controls: stars, picture numbers, progress bars and speech bubbles. The
 * fixture registers pictures of known sizes, so positions and widths can be worked out by hand.
 * Animations are moved on in chosen steps, and the tests look at the shown state between them. A
 * shared counter tells how often a callback has come, which matters when a new animation replaces
 * a running one.
 */
#include "game/view/control/C_Bar.h"
#include "game/view/control/C_Number.h"
#include "game/view/control/C_Star.h"
#include "game/view/control/C_TextPop.h"
#include "tests/game/control/ControlTest.h"

namespace {

class BarsTest : public ControlTest {
protected:
    BarsTest()
    {
        addPicture("full", 30, 28);
        addPicture("empty", 30, 28);
        addPicture("new", 30, 28);
        addPicture("back", 200, 20);
        addPicture("fill", 200, 20);
        // Names carry four digits, n0000 to n0010. The eleventh picture is the plus sign, as the
        // test of "+25" shows.
        for (int digit = 0; digit <= 10; ++digit)
            addPicture("n" + String(digit < 10 ? "000" : "00") + std::to_string(digit), 10, 16);
        addPicture("ui_bg_chat", 200, 60);
        addPicture("ui_bg_chatbar", 20, 20);
    }

    // Lists textures in child order, which is the order the expectations rely on.
    static std::vector<String> pictures(const Container& control)
    {
        std::vector<String> names;
        for (const auto& part : control.children())
            names.push_back(part->shownTexture());
        return names;
    }
    static std::vector<double> places(const Container& control)
    {
        std::vector<double> places;
        for (const auto& part : control.children())
            places.push_back(part->x());
        return places;
    }
    Ref<C_Bar> bar(double time, bool isEmptiedWhenFull = false)
    {
        return put(make<C_Bar>("back", "fill", std::nullopt, std::nullopt, time, isEmptiedWhenFull));
    }
    // Moves only the scheduler, by the exact amount, so a test can stop in the middle of a step.
    static void pass(double seconds) { Scheduler::global().advance(seconds); }

    int calls = 0;
    Callback<void()> counted { [this] { ++calls; } };
};

TEST_F(BarsTest, starsStandPackedOrSpread)
{
    const auto packed = put(make<C_Star>(3, 5, -1, "full", "empty"));
    EXPECT_EQ(pictures(*packed), (std::vector<String> { "full", "full", "full", "empty", "empty" }));
    // Packed stars stand one unit apart: 30 + 1 = 31 for each place, and five stars with four gaps
    // are 154 wide.
    EXPECT_EQ(places(*packed), (std::vector<double> { 0, 31, 62, 93, 124 }));
    EXPECT_EQ(packed->width(), 5 * 30 + 4);
    // Without a picture for empty places only the lit stars become children.
    EXPECT_EQ(put(make<C_Star>(3, 5, -1, "full"))->childCount(), 3);
    EXPECT_EQ(put(make<C_Star>(0, 5, -1, "full"))->width(), 0);

    const auto spread = put(make<C_Star>(3, 5, -1, "full", "empty", 200));
    EXPECT_EQ(places(*spread), (std::vector<double> { 33, 61, 89, 117, 145 }));
    // A sixth star keeps the step of 28 and leaves the others where they are; the width stays at
    // the given 200.
    spread->update(4, 6);
    EXPECT_EQ(places(*spread), (std::vector<double> { 33, 61, 89, 117, 145, 173 }));
    EXPECT_EQ(spread->width(), 200);
}

TEST_F(BarsTest, newSkinsGoToTheFirstOfARowAndTheLastOfAColumn)
{
    for (const bool isRow : { true, false }) {
        const auto stars = put(make<C_Star>(5, 5, -1, "full", "", 0, isRow ? C_Star::kRow : C_Star::kColumn));
        stars->skin(2, "new");
        EXPECT_EQ(pictures(*stars),
            isRow ? (std::vector<String> { "new", "new", "full", "full", "full" })
                  : (std::vector<String> { "full", "full", "full", "new", "new" }));
    }
}

TEST_F(BarsTest, aNumberCountsFromWhereItCameToRest)
{
    const auto number = put(make<C_Number>("n"));
    number->setText(100);
    // The target equals the present value, and the next call replaces it before any time passes,
    // so its callback never comes.
    number->effect(100, 500, counted);
    number->effect(200, 500, counted);
    app.step(0.25);
    EXPECT_EQ(number->shownText(), "150");
    // The new run starts from 100, the last value at rest, and not from the 150 on display:
    // halfway to 300 is 200, where a start at 150 would show 225. Only the last callback is
    // called.
    number->effect(300, 500, counted);
    app.step(0.25);
    EXPECT_EQ(number->shownText(), "200");
    EXPECT_EQ(calls, 0);
    app.step(0.25);
    EXPECT_EQ(number->shownText(), "300");
    EXPECT_EQ(calls, 1);
    number->effect(-40, 500, counted);
    // Ending early shows the target at once and still calls back.
    number->over();
    EXPECT_EQ(number->shownText(), "-40");
    EXPECT_EQ(calls, 2);

    number->setStaticText("+25");
    EXPECT_EQ(pictures(*number), (std::vector<String> { "n0010", "n0002", "n0005" }));
    EXPECT_EQ(places(*number), (std::vector<double> { 0, 10, 20 }));
}

TEST_F(BarsTest, aBarRunsFullLaps)
{
    const auto bar = this->bar(1);
    // 2.5 means two full laps and a half. The first takes half a second, the others 15 ms each,
    // and the callback follows about half a second after the bar has come to rest.
    bar->update(2.5, counted);
    pass(0.25);
    EXPECT_NEAR(bar->shownPercent(), 0.5, 1e-9);
    pass(0.25); // Full, and empty at once.
    EXPECT_EQ(bar->shownPercent(), 0);
    pass(0.015);
    EXPECT_EQ(bar->shownPercent(), 0);
    pass(0.015);
    EXPECT_NEAR(bar->shownPercent(), 0.5, 1e-9);
    pass(0.49);
    EXPECT_EQ(calls, 0);
    pass(0.02);
    EXPECT_EQ(calls, 1);
    bar->update(-0.3); // Straight down.
    pass(0.0075);
    EXPECT_NEAR(bar->shownPercent(), 0.4, 1e-9);
}

// The shown values at the end of each step that takes time.
TEST_F(BarsTest, waysOfTheFill)
{
    // The sign of the target gives the direction and its fraction the place to stop. A positive
    // target below the present value goes up through full; a negative one goes down, through the
    // jump to full if it lies higher. Whole numbers end full or empty, depending on the flag, and
    // NaN starts no step.
    struct Case {
        double from, to;
        std::vector<double> ends;
        bool isEmptiedWhenFull = false;
    };
    for (const Case& c : {
             Case { 0.6, 0.2, { 0, 0.2 } }, // Up to full, which empties at once.
             Case { 0.6, -0.3, { 0.3 } },
             Case { 0.2, -0.5, { 1, 0.5 } }, // Down to nearly empty, which jumps to full.
             Case { 0.4, 2, { 0, 1 } },
             Case { 0.4, 2, { 0, 0 }, true },
             Case { 0.5, 0, { 0 } },
             Case { 0.5, -2, { 1, 1, 0 } },
             Case { 0.5, std::nan(""), {} },
         }) {
        SCOPED_TRACE(testing::Message() << c.from << " to " << c.to);
        const auto bar = this->bar(0.5, c.isEmptiedWhenFull);
        bar->percent(c.from);
        bar->update(c.to);
        for (const double end : c.ends) {
            pass(0.5); // No step is longer, and none begins within an advance.
            EXPECT_NEAR(bar->shownPercent(), end, 1e-9);
        }
    }
}

TEST_F(BarsTest, settingABarDropsWhatIsQueued)
{
    const auto bar = this->bar(0.5);
    bar->update(2.5, counted);
    pass(0.01);
    bar->setSkin("new");
    // Setting a value ends the laps, and neither the new skin nor a queued step may change it
    // afterwards. The callback survives and comes half a second later.
    bar->percent(0.7);
    pass(0.49);
    EXPECT_NEAR(bar->shownPercent(), 0.7, 1e-9);
    EXPECT_EQ(calls, 0);
    pass(0.02);
    EXPECT_EQ(calls, 1);
}

TEST_F(BarsTest, theLastStepDoesNotUndoASetting)
{
    const auto bar = this->bar(0.5);
    bar->update(0.6);
    pass(0.1);
    // The step towards 0.6 is still running; its last update must not overwrite the value set
    // here.
    bar->percent(1);
    pass(1);
    EXPECT_EQ(bar->shownPercent(), 1);
}

TEST_F(BarsTest, aBubbleOpensHoldsAndCloses)
{
    const auto bubble = put(make<C_TextPop>(200));
    int dropped = 0;
    bubble->show("first", 3, [&] { ++dropped; });
    app.run(0.1);
    // The second text arrives while the first is still opening. It takes over the bubble, and the
    // callback of the first is dropped without a call.
    bubble->show("second", 3, counted);
    for (int tenth = 1; tenth <= 37; ++tenth) {
        app.step(0.1);
        EXPECT_TRUE(bubble->isPlaying());
        // Opening takes at most 0.3 seconds, then the text holds for its 3 seconds. Closing is
        // still going on at 3.7 and over at 3.81.
        if (tenth >= 3 && tenth <= 33) {
            EXPECT_NEAR(bubble->alpha(), 1, 1e-6) << tenth;
        }
    }
    EXPECT_LT(bubble->alpha(), 1);
    app.step(0.11);
    EXPECT_FALSE(bubble->isPlaying());
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(dropped, 0);

    // A time of 0 keeps the bubble open until reset(), which also calls back.
    bubble->show("stays", 0, counted);
    app.run(10);
    EXPECT_EQ(bubble->alpha(), 1);
    EXPECT_FALSE(bubble->clip());
    bubble->reset();
    EXPECT_EQ(calls, 2);
}

TEST_F(BarsTest, bubblesGrowWithTheirLines)
{
    const auto bubble = put(make<C_TextPop>(200));
    // The same bubble is used throughout, so its height has to follow the current text and not the
    // first one.
    for (const auto& [text, height] : { std::pair { "one", 70 }, { "one\ntwo", 85 }, { "1\n2\n3", 120 } }) {
        bubble->show(text);
        EXPECT_EQ(bubble->childAt(0)->height(), height) << text;
    }
}

}
