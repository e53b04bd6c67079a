#include "tests/journeys/Tour.h"

#include "game/manager/PanelRegistry.h"

namespace {

constexpr int kLegs = 8; // Parts of the tour, so that each test is short.

class TourLeg : public Tour, public testing::WithParamInterface<int> { };

}

TEST(TourStops, leaveNoPanelOutWithoutAReason)
{
    for (const String& panel : PanelRegistry::instance().names()) {
        const bool isStop
            = std::ranges::find(Tour::stops(), panel, &Tour::Stop::panel) != Tour::stops().end();
        EXPECT_NE(isStop, Tour::passedOver().contains(panel)) << panel;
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
        ASSERT_TRUE(goHome());
    }
}

INSTANTIATE_TEST_SUITE_P(, TourLeg, testing::Range(0, kLegs));
