/*
 * Maps the codes for positions and roads to points on the room's board. Position codes become a
 * corner from 1 to 4 through cornerOf, road codes become a list of corners through cornersOf, and
 * the corner then picks a point from one of the tables. Unknown codes turn into corner 0 or an
 * empty list, and at() turns 0 into no point, so callers must check the result.
 */
#include "game/view/panel/hell/ModelHellScene.h"

#include <algorithm>
#include <array>

namespace {

using Model = ModelHellScene;
using CornerPoints = std::array<Point, 4>;

constexpr Point kCentre { 320, 559 }, kRoadCentre { 320, 596 };
// The share of the way from a corner to the road's centre. Corner 1 at (66, 326) gives x = 66 +
// 254 * 0.6 = 218.4 and y = 326 + 270 * 0.6 = 488.
constexpr double kHalfway = 0.6;
constexpr CornerPoints kCorners { { { 66, 326 }, { 588, 326 }, { 588, 794 }, { 66, 794 } } };
// Like the other tables here, ordered by corner: upper left, upper right, lower right, lower left.
constexpr CornerPoints kArms { { { 153.5, 326 }, { 486.5, 326 }, { 521.5, 831 }, { 124.5, 828.5 } } };
constexpr CornerPoints kFences { { { 85, 359 }, { 559, 359 }, { 559, 793 }, { 83, 793 } } };
// Ordered by ornament type, not by corner: top, right, bottom, left. The second and fourth points
// lie beyond the sides of the 640 wide board.
constexpr CornerPoints kOrnaments { { { 320, 173 }, { 753, 562 }, { 320, 930 }, { -114, 562 } } };

// Each character of `corners` is one corner's digit. Their order is the order of the list that
// cornersOf returns: "143" gives 1, 4, 3.
struct Road {
    std::string_view code, corners;
};
constexpr Road kRoads[] {
    { Model::ROAD_ONE_LEFTUP, "1" },
    { Model::ROAD_ONE_RIGHTUP, "2" },
    { Model::ROAD_ONE_RIGHTDOWN, "3" },
    { Model::ROAD_ONE_LEFTDOWN, "4" },
    { Model::ROAD_TWO_LEFTUP_RIGHTDOWN, "13" },
    { Model::ROAD_TWO_RIGHTUP_LEFTDOWN, "24" },
    { Model::ROAD_THREE_RIGHTUP_LEFTDOWN_LEFTUP, "124" },
    { Model::ROAD_THREE_LEFTUP_RIGHTDOWN_RIGHTUP, "123" },
    { Model::ROAD_THREE_RIGHTUP_LEFTDOWN_RIGHTDOWN, "234" },
    { Model::ROAD_THREE_LEFTUP_RIGHTDOWN_LEFTDOWN, "143" },
    { Model::ROAD_FOUR, "1234" },
};

std::optional<Point> at(const CornerPoints& points, int corner)
{
    // Corners count from 1 and the array from 0. The check comes before the subtraction, so 0
    // never wraps to a huge index.
    if (corner < 1 || corner > std::ssize(points))
        return {};
    return points[static_cast<size_t>(corner - 1)];
}

}

int ModelHellScene::cornerOf(std::string_view position)
{
    for (int corner = 1; corner <= std::ssize(kCorners); ++corner)
        if (position == positionOf(corner))
            return corner;
    return 0;
}

std::vector<int> ModelHellScene::cornersOf(std::string_view roadType)
{
    std::vector<int> corners;
    if (const auto road = std::ranges::find(kRoads, roadType, &Road::code); road != std::end(kRoads))
        for (const char digit : road->corners)
            corners.push_back(digit - '0');
    return corners;
}

std::optional<Point> ModelHellScene::getRolePositionPoint(std::string_view position)
{
    // The centre and the halfway codes are handled first, because cornerOf knows only 501 to 504
    // and would give 0 for them.
    if (position == POSITION_CENTER)
        return kCentre;
    for (int corner = 1; corner <= std::ssize(kCorners); ++corner)
        if (position == halfwayOf(corner))
            return getPointMoveCenter(*at(kCorners, corner));
    return at(kCorners, cornerOf(position));
}

Point ModelHellScene::getPointMoveCenter(Point currentPoint)
{
    return { currentPoint.x + (kRoadCentre.x - currentPoint.x) * kHalfway,
        currentPoint.y + (kRoadCentre.y - currentPoint.y) * kHalfway };
}

std::optional<Point> ModelHellScene::getFencePoint(std::string_view position)
{
    return at(kFences, cornerOf(position));
}

std::optional<Point> ModelHellScene::getRoadPoint(int type)
{
    // Type 0 is a valid request here, unlike in the other lookups, where 0 means no point.
    return type == 0 ? kRoadCentre : at(kArms, type);
}

std::optional<Point> ModelHellScene::getOrnamentPoint(int ornamentType)
{
    return at(kOrnaments, ornamentType);
}

std::vector<int> ModelHellScene::getArrowShowType(std::string_view initPosition, std::string_view roadType)
{
    std::vector<int> corners = cornersOf(roadType);
    // Takes away the corner the player came in by. From "501" on road "304" the list 1, 4, 3
    // becomes 4, 3. A start at the centre gives corner 0, which is in no road, so all arms keep
    // their arrows.
    std::erase(corners, cornerOf(initPosition));
    return corners;
}
