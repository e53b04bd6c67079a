/*
 * Picks units from a list by the distance each measures to a source, either the nearest one or all
 * within a projectile's area.
 */
#include "game/view/layer/fight/unit/Find.h"

#include "game/view/layer/fight/unit/Bullet.h"
#include "game/view/layer/fight/unit/Warrior.h"

Warrior* Find::getNearestWarrior(const WarriorList& list, const BaseUnit& source, Search search)
{
    const auto reach = search.checkZ ? BaseUnit::Reach::Touch : BaseUnit::Reach::TouchAtAnyHeight;
    Warrior* nearest = nullptr;
    for (const auto& unit : list) {
        const int distance = unit->checkDistance(source, reach);
        // The bound shrinks with each find: from 50, distances of 40, 30 and 30 select the second
        // unit, as the third is no nearer.
        if (distance >= search.bound)
            continue;
        nearest = unit.get();
        search.bound = distance;
        if (search.takesFirst)
            break;
    }
    return nearest;
}

WarriorList Find::getAOEList(const WarriorList& list, const Bullet& bullet)
{
    WarriorList inside;
    for (const auto& unit : list) {
        if (unit->checkDistance(bullet, BaseUnit::Reach::Area) < bullet.aoe)
            inside.push_back(unit);
    }
    return inside;
}
