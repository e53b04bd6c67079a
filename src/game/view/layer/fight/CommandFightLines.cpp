/*
 * Judges who holds each line of the battlefield, spreads units across it, limits how far they may
 * advance and tells the camera what stretch to show. checkLine turns the focus rates of living
 * units into a state kept in lineWinnerList, which checkReline later reads when it looks for
 * another line. autoPos works in passes: aims first, then moves, then on some ticks the drawing
 * order, which getIndexInLineWarrior relies on. sortTeam works out the order and times of
 * entering.
 */
#include "game/base/Shorthand.h"
#include "game/view/layer/effect/ParticleSprite.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/fight/view/FightLine.h"
#include "game/view/layer/fight/view/WarriorSprite.h"
#include "platform/value/Sort.h"

namespace {

constexpr int kContested = 0, kEmpty = -1; // States of a line, beside the teams.

// Comrades spread across their line.
constexpr double kSpreadRate = 0.1;
constexpr double kPullToMiddle = 0.98;
// Added to both radii: a comrade farther off than that does not narrow the gap.
constexpr int kElbowRoom = 500;
constexpr double kLongestAimStep = 50;
constexpr int kTicksBetweenSorts = 3;
constexpr int kGlowInFront = 10000;

// The middle of the gap between its neighbours.
void aimAtGap(Warrior& unit, const WarriorList& units)
{
    // The cooldown starts in moveToAim on arrival. Until it has run out autoPos leaves the unit
    // where it is, though its aim is still updated here.
    if (unit.yAimCd > 0)
        --unit.yAimCd;
    unit.yAim *= kPullToMiddle;
    // The line's edges are the first bounds, so a unit without close comrades has 0, the middle,
    // as its gap.
    double far = -static_cast<double>(ModelFight::LINE_Y), near = ModelFight::LINE_Y;
    for (const auto& other : units) {
        if (other == &unit || other->hp <= 0 || other->team != unit.team)
            continue;
        const double dx = static_cast<double>(unit.x) - other->x, dy = unit.y - other->y;
        if (std::sqrt(dx * dx + dy * dy) >= static_cast<double>(unit.radii) + other->radii + kElbowRoom)
            continue;
        if (dy >= 0)
            far = std::max(far, other->y);
        else
            near = std::min(near, other->y);
    }
    // The aim takes a tenth of the way to the gap's middle. With comrades at -100 and 300 the
    // middle is 100, and an aim of 0 becomes 10. The clamp on the next line keeps a sudden change
    // of neighbours from moving it by more than 50 in one call.
    const double aim = (far + near) / 2 * kSpreadRate + unit.yAim * (1 - kSpreadRate);
    unit.yAim = std::clamp(aim, unit.yAim - kLongestAimStep, unit.yAim + kLongestAimStep);
}

void moveToAim(Warrior& unit)
{
    // Nearer than about 16.7 counts as arrived. Without this the unit would creep on for ever,
    // since each move covers only a tenth of what is left.
    if (std::abs(unit.y - unit.yAim) < kLongestAimStep / 3) {
        unit.yAimCd = ModelFight::AIM_Y_CD;
        return;
    }
    // The battle uses the new y at once; the tween only lets the figure follow smoothly.
    unit.y = unit.yAim * kSpreadRate + unit.y * (1 - kSpreadRate);
    if (Node* const figure = unit.spr())
        PanelFight::addTween(
            *figure, 1, { { "y", ModelFight::getPixelY(unit.y, unit.z) } }, { .easing = "easeInOut" });
}

}

void CommandFight::checkLine(int lineIndex, double time)
{
    // With a single line there is nothing to win, so neither state nor reward is worked out.
    if (line <= 1 || lineIndex < 0 || lineIndex >= line)
        return;
    const double own = getLineFocusRate(1, lineIndex), enemy = getLineFocusRate(2, lineIndex);
    // Each living unit adds at least 1 to its side's rate, so a rate above zero means that the
    // side has somebody alive here.
    const int state = own > 0 ? (enemy > 0 ? kContested : 1) : (enemy > 0 ? 2 : kEmpty);
    // A contested line counts in full, a held one by half: two plain units against three give 3,
    // the same two alone give 1.
    lineFocusRate[lineIndex] = state == kEmpty ? 0 : std::max(own, enemy) * (state == kContested ? 1 : 0.5);
    panel().fightLine->refreshLine(time);
    // The new state is stored in any case, but only a change to a line held by one team goes on to
    // the reward. Holding it further earns nothing; losing it and winning it back earns the reward
    // again.
    if (std::exchange(lineWinnerList[lineIndex], state) == state || state <= kContested)
        return;
    // The reward goes to the winners on all lines, not just to those standing on this one.
    if (const Value reward = systemConstant("fight_line_clear"))
        for (const auto& unit : getLineList(state, kAll, kLiving))
            unit->addBuffs(reward);
}

double CommandFight::getLineFocusRate(int team, int lineIndex) const
{
    double rate = 0;
    for (const auto& unit : getLineList(team, lineIndex, kLiving))
        rate += std::max(1.0, unit->focusRate) + (unit->boss ? unit->bossScale() - 0.5 : 0);
    return rate;
}

int CommandFight::checkReline(int team, int lineIndex) const
{
    int nearest = kNoValue;
    for (int other = 0; other < line; ++other) {
        if (other == lineIndex || (lineWinnerList[other] != kContested && lineWinnerList[other] != team))
            continue;
        if (nearest == kNoValue || std::abs(other - lineIndex) < std::abs(nearest - lineIndex))
            nearest = other;
    }
    return nearest;
}

// The unit that the camera cares for most has the last word.
std::array<double, 2> CommandFight::getStartXEndX(int lineIndex, bool isInit) const
{
    const double length = ModelFight::LINE_X;
    if (isInit || !isFight)
        return { 0, length };
    WarriorList units = getLineList(kAll, lineIndex);
    sortWith(units, ModelFight::compareFocusRate);
    // The bounds start crossed over so that the first unit sets both: at x 1000 with radii 100 and
    // focus rate 1 they become 900 and 1100. With no units they stay crossed, and the min and max
    // at the end turn them into the whole line.
    double start = length, end = 0;
    for (const auto& unit : units) {
        const double x = unit->x;
        // Above 1 the focus rate draws both bounds towards the unit: a rate of 6 moves them five
        // sixths of the way.
        if (const double pull = unit->focusRate - 1; pull > 0) {
            start = (x * pull + start) / (pull + 1);
            end = (x * pull + end) / (pull + 1);
        }
        // Below 1 the rate lets a unit widen the view only in part, and at 0 not at all.
        const double weight = std::min(1.0, unit->focusRate);
        start += std::min(0, i32(x - unit->radii - start)) * weight;
        end += std::max(0, i32(x + unit->radii - end)) * weight;
    }
    return { std::min(start, end), std::max(start, end) };
}

// The foremost edge of a team's living units. Team 1 advances from 0 upwards and team 2 from
// LINE_X downwards; a team with nobody here gives its own end of the line.
int CommandFight::getLimitX(int team, int lineIndex) const
{
    double limit = team == 1 ? 0 : ModelFight::LINE_X;
    for (const auto& unit : team == 1 ? team1List : team2List) {
        if (unit->hp <= 0 || unit->line != lineIndex)
            continue;
        const double x = unit->x;
        limit = team == 1 ? std::max(limit, x + unit->radii) : std::min(limit, x - unit->radii);
    }
    return i32(limit);
}

// Stops a unit where it would touch the foremost enemy. With that enemy's edge at 900 and radii
// 50, team 1 asking for 1000 gets 850, while 600 stays 600.
int CommandFight::getFinalX(int team, int lineIndex, int x, int radii) const
{
    const double front = getLimitX(3 - team, lineIndex);
    return team == 1 ? std::min(i32(front - radii), x) : std::max(i32(front + radii), x);
}

void CommandFight::autoPos(int lineIndex)
{
    const WarriorList units = getLineList(kAll, lineIndex);
    for (const auto& unit : units) {
        if (unit->canAutoPos())
            aimAtGap(*unit, units);
        else
            unit->yAim = unit->y;
    }
    // Moving waits until all aims are known, so that each gap is measured from the same positions
    // whatever the order of the list. A unit that may not place itself has its aim on its own y
    // and stays put.
    for (const auto& unit : units)
        if (unit->yAimCd <= 0)
            moveToAim(*unit);
    if (actionNum % kTicksBetweenSorts == lineIndex % kTicksBetweenSorts && panel().hasLine(lineIndex))
        sortLineByDepth(lineIndex, units);
}

// Whatever stands among the units carries its depth as its name.
void CommandFight::sortLineByDepth(int lineIndex, const WarriorList& units)
{
    BaseSprite& layer = panel().getLineWarrior(lineIndex);
    for (const auto& unit : units) {
        Node* const figure = unit->spr();
        if (!figure)
            continue;
        figure->setScale(unit->y / std::max(1, ModelFight::LINE_Y) * ModelFight::PERSPECTIVE + 1);
        figure->name = numberToText(unit->depth());
        // Subtracting the large constant puts a glow before the figures in the order; the index
        // keeps several glows of one unit apart. Glows in another layer keep their names.
        for (size_t index = 0; index < unit->godPsList.size(); ++index)
            if (Node& glow = *unit->godPsList[index]; glow.parent() == &layer)
                glow.name = numberToText(unit->depth() + index - kGlowInFront);
    }
    layer.sortChildren(ModelFight::compareName);
}

// Counts the children from the first one nearer than the given depth to the end. With depths 900,
// 500 and 200, a depth of 600 gives 2. This needs the children in falling order of depth.
int CommandFight::getIndexInLineWarrior(int lineIndex, double depth) const
{
    if (!panel().hasLine(lineIndex))
        return 0;
    const auto& children = panel().getLineWarrior(lineIndex).childrenView();
    const auto nearer = std::ranges::find_if(
        children, [depth](const auto& child) { return textToNumber(child->name) < depth; });
    return static_cast<int>(children.end() - nearer);
}

// Those of a short reach enter first.
void CommandFight::sortTeam(int team)
{
    for (int index = 0; index < line; ++index)
        for (const int side : { 1, 2 }) {
            WarriorList units
                = team == kAll || team == side ? getLineList(side, index, kLiving) : WarriorList();
            // Sort before the indexes are rewritten: among equal ranges the old enterIndex
            // decides, so sorting again does not shuffle them.
            sortWith(units, sortOnRange);
            const int count = static_cast<int>(units.size());
            for (int place = 0; place < count; ++place) {
                Warrior& unit = *units[place];
                unit.enterIndex = place;
                unit.enterTime = place * ModelFight::ENTER_TIME;
                // All of a side share the part that grows with their number, and later places add
                // a little: of three units the last gets twice MOVE_TIME plus twice MOVE_TIME_ADD.
                unit.moveTime = (count - 1) * ModelFight::MOVE_TIME + place * ModelFight::MOVE_TIME_ADD;
            }
        }
}

int CommandFight::sortOnRange(const Ref<Warrior>& a, const Ref<Warrior>& b)
{
    const auto first = std::pair(a->range, a->enterIndex), second = std::pair(b->range, b->enterIndex);
    return (first > second) - (first < second);
}
