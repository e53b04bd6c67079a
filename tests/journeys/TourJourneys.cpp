/*
 * Checks the tour table against the registered panels, then visits its stops and looks for faults
 * of layout. The stops are dealt out to eight legs; each leg starts with startTour() and takes
 * every one of its stops from the city and back, as visit() needs the city to begin from. While a
 * screen stands, its ways out and its wrapped lines are measured. The last test uses the same
 * table to reach places where a second tap follows at once.
 */
#include "tests/journeys/Tour.h"

#include "game/manager/PanelRegistry.h"
#include "game/utils/Tools.h"
#include "platform/text/TextField.h"
#include "platform/value/TextUnits.h"
#include "tests/journeys/Glances.h"

namespace {

// Also the stride: leg 3 visits stops 3, 11, 19 and so on, so a longer table needs no new leg.
constexpr int kLegs = 8; // Parts of the tour, so that each test is short.

// Lines on which a wrap has left nothing but a mark, with what stands before them.
std::vector<String> loneMarks(const TestApp& app)
{
    constexpr std::string_view kMarks = "!),.:;?…、。》」！），：；？～";
    std::vector<String> found;
    for (const Ref<TextField>& field : app.findAll<TextField>()) {
        const String text = field->shownText();
        int begin = 0;
        // A line ends where the caret changes its height, or with the text. "Go!" broken after
        // "Go" gives "Go" at end 2, then "!" at end 3, which is reported as "Go!".
        for (int end = 1; field->lineCount() > 1 && end <= textUnits(text); ++end) {
            if (end < textUnits(text) && field->caretRect(end).y == field->caretRect(begin).y)
                continue;
            const String line = Tools::trim(cutUnits(text, begin, end - begin));
            if (begin > 0 && !line.empty() && kMarks.find(line) != String::npos)
                found.push_back(cutUnits(text, 0, end));
            begin = end;
        }
    }
    return found;
}

// Close and back buttons that reach over the screen's edge.
std::vector<String> cutWaysOut(const TestApp& app)
{
    std::vector<String> found;
    for (const auto& image : app.findAll<Image>()) {
        const String picture = image->shownTexture();
        if (!picture.starts_with("ui_bg_close_") && picture != "ui_bg_back")
            continue;
        if (const Rect box = drawnBox(*image); box.x < 0 || box.right() > app.system.windowSize.x)
            found.push_back(picture + " up to " + numberToText(box.right()));
    }
    return found;
}

class TourLeg : public Tour, public testing::WithParamInterface<int> { };

}

TEST(TourStops, leaveNoPanelOutWithoutAReason)
{
    for (const String& panel : PanelRegistry::instance().names()) {
        const bool isStop
            = std::ranges::find(Tour::stops(), panel, &Tour::Stop::panel) != Tour::stops().end();
        // Two equal answers fail, so a panel in both lists is reported as well as one in neither.
        EXPECT_NE(isStop, Tour::passedOver().contains(panel))
            << panel << " belongs into either stops() or passedOver(), in TourStops.cpp";
    }
}

TEST_P(TourLeg, leadsToEachScreenAndHome)
{
    startTour();
    for (size_t index = GetParam(); index < stops().size(); index += kLegs) {
        const Stop& next = stops()[index];
        SCOPED_TRACE(next.name);
        ASSERT_TRUE(visit(next));
        see(next.name);
        EXPECT_THAT(cutWaysOut(app), testing::IsEmpty());
        EXPECT_THAT(loneMarks(app), testing::IsEmpty());
        ASSERT_TRUE(goHome());
    }
}

INSTANTIATE_TEST_SUITE_P(, TourLeg, testing::Range(0, kLegs));

// What comes up under a double tap takes its second half.
TEST_F(Tour, aDoubleTapDecidesNothingUnseen)
{
    const struct {
        const char* at;
        std::optional<Step> opener; // Without one it is the way to the stop.
        Step button;
        const char* method;
    } cases[] {
        { "Summons", {}, "w3_ten", "user.wager" },
        { "TowerJump", {}, "hell_jump", "user.hell_jump" },
        { "Stage", {}, "start", "user.pk_combat_main_init" },
        { "WashRelic", "roll", "reject", "user.horcrux_wash_disagree" },
        { "Hero", "slot2", 20191, "user.equip_up" },
    };
    startTour();
    for (const auto& [at, opener, button, method] : cases) {
        SCOPED_TRACE(method);
        const Stop& place = stop(at);
        // Neither branch waits after the opening tap, so the button's tap follows as soon as it
        // can be done.
        ASSERT_TRUE(opener ? visit(place) && take(*opener) : approach(place) && take(place.way.back()));
        ASSERT_TRUE(take(button));
        // Gives a request time to reach the server; without it the check below could pass too
        // early.
        rest();
        EXPECT_THAT(server.received(method), testing::IsEmpty());
        ASSERT_TRUE(goHome());
    }
}
