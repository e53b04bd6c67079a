/*
 * Draws one defending team as a row: its badge and power on top, its units below, front and bench
 * side by side. init() walks the seats of the team's record, and addUnit() joins each unit with
 * the condition that the model's target holds for it. The row takes no touches.
 */
#include "game/view/panel/graveore/ToolsClass/GraveOreOpTeamItem.h"

#include "game/base/Shorthand.h"
#include "game/data/WarriorData.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/view/control/Cells.h"
#include "game/view/control/ItemIcon.h"
#include "game/view/control/Place.h"
#include "game/view/control/Strip.h"
#include "game/view/panel/graveore/ModelGraveOre.h"

namespace {

constexpr Rect kBackdrop { 14, 2, 220, 44 }, kPower { 112, 4, 112, 40 };
constexpr Point kBadge { 62, 24 };
constexpr Rect kDivider { 244, 19, 306, 10 };

struct Row {
    double x;
    int seats;
};
// With a step of 104, the front units stand at x = 20, 124 and 228, those on the bench at 352 and
// 456.
constexpr Row kRows[] { { 20, 3 }, { 352, 2 } }; // Front and bench.
constexpr double kUnitY = 54, kUnitStep = 104, kPerMille = 1000;

}

GraveOreOpTeamItem::GraveOreOpTeamItem(Value team)
    : m_team(std::move(team))
{
}

void GraveOreOpTeamItem::init()
{
    setTouchable(false);
    placeStrip(*this, "ui_bg_roletypebg0000", kBackdrop.height / 2, kBackdrop);
    // Turns the index, which counts from 1, into a picture number from 0 to 2. The clamp keeps odd
    // values on an existing badge: 0 gives 0, and 5 gives 2.
    const int badge = std::clamp(m_team["index"].toInt(), 1, kMostTeams) - 1;
    Place::picture(*this, numbered(Config::UI_BG_TEAMPOWER_, badge), kBadge);
    Place::label(*this, std::to_string(m_team["p"].toInt()), kPower, { .align = "center" });
    Place::stretched(*this, Config::UI_BG_LINE_4, kDivider);
    for (int row = 0; row < std::ssize(kRows); ++row)
        for (int seat = 0; seat < kRows[row].seats; ++seat)
            if (const Value unit = m_team["t"][row][seat]; unit.isRecord())
                addUnit(unit, kRows[row].x + seat * kUnitStep);
}

void GraveOreOpTeamItem::addUnit(const Value& unit, double x)
{
    Value carried;
    for (const Value& entry : model<ModelGraveOre>().target()["army_status"][m_team["index"]].items())
        if (entry["id"] == unit["id"])
            carried = entry;
    const auto icon = placeCell<ItemIcon>(*this, Value::owning(make<WarriorData>(unit)));
    icon->setPosition(x, kUnitY);
    icon->showStarAndLv();
    // The values are in thousandths, so 350 becomes 0.35. A unit without an entry falls back to
    // 1000 and 0, which gives 1 and 0.
    icon->showVrask(carried["hpp"].toNumber(kPerMille) / kPerMille, carried["mpp"].toNumber(0) / kPerMille);
}
