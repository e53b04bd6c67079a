/*
 * Names a group of ten zones by its place: group 1 gives "11 - 20" and then the kGroupText
 * message.
 */
#include "game/view/panel/servicelist/ModelServiceList.h"

#include "game/base/Shorthand.h"

namespace {

constexpr int kGroupText = 20792;
constexpr int kGroupSize = 10;

}

String ModelServiceList::getBigService(int group) const
{
    return std::to_string(group * kGroupSize + 1) + " - " + std::to_string((group + 1) * kGroupSize)
        + msg(kGroupText);
}
