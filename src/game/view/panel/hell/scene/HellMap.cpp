/*
 * Makes up the look of a room, writes it as text and reads it back. makeNext draws entry, road and
 * four ornament kinds from the state of the run; getWriteMapData joins them with "#" and read
 * splits them again, keeping the default of each field that is missing or does not fit.
 */
#include "game/view/panel/hell/scene/HellMap.h"

#include "game/base/Shorthand.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/hell/ModelHellScene.h"
#include "platform/app/Random.h"

#include <sstream>

namespace {

constexpr int kCorners = 4, kRoadsPerCorner = 5;

// The roads through each corner, the straight one first.
constexpr const char* kRoads[kCorners][kRoadsPerCorner] {
    { "201", "304", "302", "301", "400" },
    { "202", "302", "301", "303", "400" },
    { "201", "304", "302", "303", "400" },
    { "202", "304", "301", "303", "400" },
};

// An index from 0 to count - 1, as long as randomUnit stays below 1: 0.5 with a count of 5 gives
// 2.
int draw(int count) { return numberToInt(count * randomUnit()); }

String roadAfter(const ModelHellScene& run, int entry)
{
    if (run.nextEventType() != "battle")
        return kRoads[entry - 1][draw(kRoadsPerCorner)];
    // A battle ends its floor, so the room after one on the last floor but one already belongs to
    // the last floor.
    const bool isTopFloor = run.currentFloor == run.maxFloor
        || (run.currentFloor == run.maxFloor - 1 && run.currentEventType() == "battle");
    const bool isDeadEnd = isTopFloor && run.currentEventIndex > 0;
    // For entry 3 the dead end is "103" and the straight road "201".
    return isDeadEnd ? std::to_string(100 + entry) : kRoads[entry - 1][0];
}

}

HellMap HellMap::read(const String& text)
{
    HellMap map;
    std::istringstream fields(text);
    String field;
    // The entry is settled first, since the road is checked against it. A road that misses the
    // entry is dropped for "400", which touches all four corners.
    if (std::getline(fields, field, '#') && ModelHellScene::cornerOf(field) != 0)
        map.initPosition = field;
    if (std::getline(fields, field, '#')
        && std::ranges::count(ModelHellScene::cornersOf(field), map.entry()) > 0)
        map.currentRoad = field;
    for (int& kind : map.currentOrnament)
        if (std::getline(fields, field, ','))
            kind = Value(field).toInt();
    return map;
}

HellMap HellMap::makeNext(const ModelHellScene& run, int leftBy)
{
    // The way out leads to the diagonally opposite corner: leaving by 3 gives 4 % 4 + 1 = 1,
    // leaving by 2 gives 4. With 0 the corner is drawn by lot.
    const int entry = leftBy == 0 ? draw(kCorners) + 1 : (leftBy + 1) % kCorners + 1;
    HellMap map { ModelHellScene::positionOf(entry), roadAfter(run, entry) };
    // The floor is still 0 before the first step of a run, which then uses the kinds of floor 1.
    const Value kinds = gameModel().cfg_Hell["stage_map"][std::max(run.currentFloor, 1)][0];
    for (int& kind : map.currentOrnament)
        kind = kinds[draw(kinds.size())].toInt();
    return map;
}

String HellMap::getWriteMapData() const
{
    const Value kinds = Value::list();
    for (const int kind : currentOrnament)
        kinds.push(kind);
    return initPosition + "#" + currentRoad + "#" + kinds.toText();
}

int HellMap::entry() const { return ModelHellScene::cornerOf(initPosition); }
