/*
 * Shares the screen among the lines of a battle and steers their cameras. layOut turns the weights
 * into boundaries, clips and grounds, which updateLineObjList stores and cameraLineMask glides the
 * strips and separators to. cameraLine chooses one move from the state of the battle, and
 * moveCamera applies it to each open line. The cameras take their largest zoom from the stored
 * heights, so a new layout should be in place before they move.
 */
#include "game/view/layer/fight/view/FightLine.h"

#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/view/FightLineFg.h"
#include "game/view/layer/fight/view/MapSprite.h"

#include <numeric>

namespace {

constexpr double kGround = 0.8; // Of its share, for a line that has the whole height.
constexpr double kGroundOfSmall = 0.3; // Added as its share shrinks.
constexpr double kMargin = 50; // Battle units beside what the camera must show.
constexpr double kHeightAtFullZoom = 300;
constexpr double kFinalBlowZoom = 1.2;
constexpr int kClosed = -1; // Of lineWinnerList.

void glide(Object& target, double time, Tween::Goals goals, double delay = 0)
{
    PanelFight::addTween(target, time, std::move(goals), { .delay = delay, .easing = "easeInOut" });
}

// A rate of 0 stays at the first value, 1 reaches the second.
double mix(double from, double to, double rate) { return to * rate + from * (1 - rate); }

// If the limits cross, the lower one wins, as it is applied last. A strip too low for MIN_SCALE
// thus still gets MIN_SCALE.
double within(double value, double least, double greatest)
{
    return std::max(least, std::min(value, greatest));
}

}

struct FightLine::CameraMove {
    double time = 0;
    std::string_view easing = "linear";
    double scaleRate = 1, xRate = 1; // The part of the way that this move goes.
    double extra = -200; // Battle units added to the span; less zooms in.
    double cap = -1; // The largest zoom; below 0 as the line's height has it.
};

FightLine::FightLine(PanelFight& screen)
    : m_screen(screen)
{
}

// Strips

void FightLine::refreshLine(double time)
{
    // The strips glide to what this stores, so it has to come first.
    updateLineObjList();
    cameraLineMask(time);
}

const std::vector<FightLine::Layout>& FightLine::updateLineObjList()
{
    lineObjList
        = layOut(CommandFight::instance ? CommandFight::instance->lineFocusRate : std::vector<double>());
    return lineObjList;
}

// Works in two passes: downwards for shares and grounds, then upwards for the clips. Weights 1 and
// 1 give each line half of FIGHT_HEIGHT; the first begins at 0, the second at TOP_HEIGHT plus that
// half. A line without weight takes no height.
std::vector<FightLine::Layout> FightLine::layOut(const std::vector<double>& weights)
{
    const double sum = std::accumulate(weights.begin(), weights.end(), 0.0);
    std::vector<Layout> lines;
    double y = 0;
    for (const double weight : weights) {
        Layout& line = lines.emplace_back(Layout { .lineY = y, .isShown = weight > 0 && sum > 0 });
        if (!line.isShown)
            continue;
        line.maskH = weight / sum * ModelFight::FIGHT_HEIGHT;
        // The smaller the share, the lower the ground within it: 0.8 of the strip for a single
        // line, 0.5 * 0.3 + 0.8 = 0.95 for a half, and 1.0 for a third.
        const double ground = line.maskH * ((1 - weight / sum) * kGroundOfSmall + kGround);
        line.rectY = -ground;
        // y is still 0 until a shown line has added its height. The band is added to maskY and
        // taken from rectY, so their sum stays lineY, where the clip must begin.
        if (y <= 0) { // The first one also fills the top band.
            y += ModelFight::TOP_HEIGHT;
            line.rectY -= ModelFight::TOP_HEIGHT;
        }
        line.maskY = y + ground;
        y += line.maskH;
    }

    // Each clip reaches down to the boundary of the next shown line, the last one to the bottom of
    // the screen. Hidden lines below the last shown one move to the bottom edge; those above it
    // keep the boundary they were given.
    double bottom = ModelFight::SCREEN_HEIGHT;
    for (auto line = lines.rbegin(); line != lines.rend(); ++line) {
        if (line->isShown)
            line->rectH = std::exchange(bottom, line->lineY) - line->lineY;
        else if (bottom == ModelFight::SCREEN_HEIGHT)
            line->lineY = bottom;
    }
    return lines;
}

// Glides that still run are removed first, or they would pull against the new ones. A hidden strip
// fades where it stands, behind the others, and keeps its last clip.
void FightLine::cameraLineMask(double time)
{
    for (int line = 0; line < std::ssize(lineObjList) && m_screen.hasLine(line); ++line) {
        const Layout& layout = lineObjList[line];
        const PanelFight::LineStrip& parts = m_screen.lineMaskList[line];
        PanelFight::scheduler().removeTarget(*parts.strip);
        PanelFight::scheduler().removeTarget(*parts.rect);
        moveSeparator(line, time);
        if (layout.isShown) {
            glide(*parts.rect, time, { { "y", layout.rectY }, { "height", layout.rectH } });
            // A line that was empty comes back when somebody enters it.
            glide(*parts.strip, time, { { "y", layout.maskY }, { "alpha", 1 } });
        } else {
            m_screen.mainSpr->setChildIndex(*parts.strip, 0);
            glide(*parts.strip, time, { { "alpha", 0 } });
        }
    }
}

void FightLine::moveSeparator(int line, double time)
{
    const auto& separators = m_screen.fightLineFg->lineFgList;
    if (line == 0 || line > std::ssize(separators))
        return;
    Container& separator = *separators[line - 1];
    const Layout& layout = lineObjList[line];
    PanelFight::scheduler().removeTarget(separator);
    glide(separator, time, { { "y", layout.lineY } });
    // The delay equals the glide, so a band that is no longer needed fades only after it has
    // arrived.
    if (!layout.isShown || layout.lineY <= 0 || layout.lineY >= ModelFight::SCREEN_HEIGHT)
        glide(separator, time, { { "alpha", 0 } }, time);
    else if (separator.alpha() < 1)
        glide(separator, time, { { "alpha", 1 } });
}

// Cameras

FightLine::CameraMove FightLine::chooseMove(bool isInit, double cap)
{
    const CommandFight& fight = *CommandFight::instance;
    const bool isArena = !CommandFight::isPVE();
    if (isInit)
        return isArena ? CameraMove { .extra = -3000, .cap = cap }
                       : CameraMove { .scaleRate = 0.3, .xRate = 0.3, .cap = cap };
    // With a winner known, the camera zooms in fast while isFight still holds, then moves back
    // slowly under the normal cap.
    if (fight.winner != 0)
        return fight.isFight ? CameraMove { .time = 0.3, .easing = "easeOut", .cap = kFinalBlowZoom }
                             : CameraMove { .time = 2, .easing = "easeInOut", .cap = cap };
    // The camera comes to life over the first seconds of a wave.
    const double ticks = fight.actionNum;
    // At actionNum 30, scaleRate is 20 / 40 * 0.5 = 0.25 and the x rate outside the arena has
    // reached its full 0.8. The extra is then 150 - 1200 = -1050, in the arena 1500 - 3000 =
    // -1500.
    return { .time = 0.2,
        .scaleRate = within((ticks - 10) / 40, 0, 1) * 0.5,
        .xRate = isArena ? 0.8 : within((ticks - 6) / 20, 0, 1) * 0.8,
        .extra = isArena ? within(ticks * 50 - 3000, -3000, -300) : within(ticks * 5 - 1200, -1200, -300),
        .cap = cap };
}

void FightLine::cameraLine(bool isInit, int, double cap)
{
    CommandFight* const fight = CommandFight::instance;
    if (!fight)
        return;
    fight->waitCamera = false;
    const CameraMove move = chooseMove(isInit, cap);
    for (int line = 0; line < std::ssize(fight->lineWinnerList) && m_screen.hasLine(line); ++line)
        if (fight->lineWinnerList[line] != kClosed)
            moveCamera(line, isInit, move);
}

// A strip 240 high allows a zoom of 0.8, unless MAX_SCALE is less. Without a stored height
// MAX_SCALE holds.
double FightLine::largestZoom(int line) const
{
    const double height = line < std::ssize(lineObjList) ? lineObjList[line].maskH : 0;
    return height > 0 ? std::min(ModelFight::MAX_SCALE, height / kHeightAtFullZoom) : ModelFight::MAX_SCALE;
}

void FightLine::moveCamera(int line, bool isInit, const CameraMove& move)
{
    const double length = ModelFight::LINE_X, width = ModelFight::FIGHT_WIDTH;
    auto [start, end] = CommandFight::instance->getStartXEndX(line, isInit);
    // Counts the margins that the ends of the line cut off. Each takes a third from the extra:
    // -300 stays -300, or becomes -200 or -100.
    const int sidesAtEnds = (start - kMargin < 0) + (end + kMargin > length);
    start = std::max(0.0, start - kMargin);
    end = std::min(length, end + kMargin);

    Container& camera = m_screen.getLineMain(line);
    // At least 1, because a negative extra can use up the whole span, which is a divisor below.
    const int span
        = std::max(1, i32(ModelFight::PIXEL_X * (end - start + move.extra * (3 - sidesAtEnds) / 3)));
    const double fitting = within((width - 2 * ModelFight::CAMERA_SIDE_PIXEL) / span, ModelFight::MIN_SCALE,
        move.cap >= 0 ? move.cap : largestZoom(line));
    const double zoom = mix(camera.scaleX(), fitting, move.scaleRate);

    // Measured from the middle of the line, so units around the centre give 0.
    const int middle = i32((start + end - length) / 2 * ModelFight::PIXEL_X);
    const double halfMap = ModelFight::MAP_WIDTH * zoom / 2;
    // The camera's x is the middle of the map on the screen. Between width - halfMap and halfMap
    // the map covers the full width.
    const double aim = within(i32(width / 2 - middle * zoom), i32(width - halfMap + 1), i32(halfMap - 1));
    // Where it comes from may lie outside the map at the new zoom.
    const double x
        = within(closest(mix(camera.x(), aim, move.xRate)), std::ceil(width - halfMap), std::floor(halfMap));

    PanelFight::scheduler().removeTarget(camera);
    PanelFight::addTween(camera, move.time, { { "x", x }, { "scale", zoom } }, { .easing = move.easing });
    // Background and foreground get the same time and easing, so that they stay in step with the
    // units.
    m_screen.getLineBg(line).moveMap(x - width / 2, move.time, move.easing);
    m_screen.getLineFg(line).moveMap(x - width / 2, move.time, move.easing);
}
