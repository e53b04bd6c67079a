/*
 * Chooses the units that a unit may act on. findAimList filters a list by line, height, life and
 * distance and then sorts it with one of the sortOn methods; findAim takes the first of the
 * result. The orders are members because they judge from this unit's place and side, and a
 * negative result puts a before b.
 */
#include "game/view/layer/fight/unit/Warrior.h"

#include "game/utils/Random.h"
#include "game/view/layer/fight/FightNumbers.h"
#include "game/view/layer/fight/ModelFight.h"
#include "platform/value/Sort.h"

namespace {

constexpr int kOnGround = 0, kInAir = 2;

int smallerFirst(double a, double b) { return (a > b) - (a < b); }

// The first of the orders that tells the two apart.
int firstOf(std::initializer_list<int> orders)
{
    const auto decisive = std::ranges::find_if(orders, [](int order) { return order != 0; });
    return decisive == orders.end() ? 0 : *decisive;
}

double lossOf(const Warrior& unit) { return static_cast<double>(unit.hpMax) - unit.hp; }

}

WarriorList Warrior::findAimList(const WarriorList& units, int reach, int air, Skill::Comparator order) const
{
    if (reach < 0)
        reach = range;
    const auto isCandidate = [&](const Warrior& unit) {
        // Reach 0 means the unit itself, which passes without the tests of height and life below.
        if (reach == 0)
            return &unit == this;
        if (reach < ModelFight::LINE_X && unit.line != line)
            return false;
        // Only opponents are judged by height: 0 leaves out those in the air and 2 those on the
        // ground, while a value such as 1 takes both.
        if (unit.team != team && air == (unit.z > 0 ? kOnGround : kInAir))
            return false;
        return unit.hp > 0 && unit.checkDistance(*this) < reach;
    };
    WarriorList found;
    for (const auto& unit : units) {
        if (isCandidate(*unit))
            found.push_back(unit);
    }
    if (order && found.size() > 1)
        sortWith(found, [&](const Ref<Warrior>& a, const Ref<Warrior>& b) { return (this->*order)(*a, *b); });
    return found;
}

Warrior* Warrior::findAim(const WarriorList& units, int reach, int air, Skill::Comparator order) const
{
    const WarriorList found = findAimList(units, reach, air, order);
    return found.empty() ? nullptr : found.front().get();
}

int Warrior::tauntOrder(const Warrior& a, const Warrior& b) const
{
    // Only a taunting opponent pushes ahead: if a has the buff and b hasn't, the result is -1 and
    // a comes first. For units of its own side the taunt has no say.
    return a.team == team ? 0 : b.hasBuff(Buff::TAUNT) - a.hasBuff(Buff::TAUNT);
}

// Another line is farther than all of its own.
int Warrior::distanceTo(const Warrior& other) const
{
    const double dx = static_cast<double>(x) - other.x, dy = y - other.y;
    // In the same line, 3 across and 4 down make 5; one line further the same offsets make LINE_X
    // + 6.
    return i32(std::abs(line - other.line) * (ModelFight::LINE_X + 1.0) + std::sqrt(dx * dx + dy * dy));
}

int Warrior::sortOnNear(const Warrior& a, const Warrior& b) const
{
    // The unit itself comes before everyone, even before a taunt.
    return firstOf(
        { (&b == this) - (&a == this), tauntOrder(a, b), smallerFirst(distanceTo(a), distanceTo(b)) });
}

int Warrior::sortOnFar(const Warrior& a, const Warrior& b) const
{
    return firstOf({ tauntOrder(a, b), smallerFirst(distanceTo(b), distanceTo(a)) });
}

int Warrior::sortOnHpLoss(const Warrior& a, const Warrior& b) const
{
    // The swapped arguments put the greatest loss first. At an equal loss of 300, a unit with 200
    // left comes before one with 700.
    return firstOf({ tauntOrder(a, b), smallerFirst(lossOf(b), lossOf(a)), smallerFirst(a.hp, b.hp) });
}

int Warrior::sortOnHpLossRate(const Warrior& a, const Warrior& b) const
{
    return firstOf({ tauntOrder(a, b), smallerFirst(a.hpRate(), b.hpRate()), smallerFirst(a.hp, b.hp) });
}

int Warrior::sortOnAp0(const Warrior& a, const Warrior& b) const
{
    return firstOf({ tauntOrder(a, b), smallerFirst(b.getAp0(), a.getAp0()) });
}

int Warrior::sortOnAp1(const Warrior& a, const Warrior& b) const
{
    return firstOf({ tauntOrder(a, b), smallerFirst(b.getAp1(), a.getAp1()) });
}

// Looks at neither unit, so a taunt doesn't count here, and never calls two equal.
int Warrior::sortOnRnd(const Warrior&, const Warrior&) const { return Random::getRandom() < 500 ? -1 : 1; }
