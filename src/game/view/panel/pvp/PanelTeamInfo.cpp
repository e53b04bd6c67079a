/*
 * Fills a pop-up with a line-up: a power line and, below it, titled rows of icons. init picks the
 * source by the type argument: showArenaTeam reads the team held by ModelPVE, showTowerTeam the
 * battle passed in the arguments, and another type gets two empty rows. Both team methods go
 * through addRows, which divides the width, and addRow, which draws a bar with its icons and
 * collects them in m_icons. showTowerTeam then walks m_icons, so the rows have to be placed first.
 */
#include "game/view/panel/pvp/PanelTeamInfo.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/data/WarriorData.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/view/control/Cells.h"
#include "game/view/control/ItemIcon.h"
#include "game/view/control/Place.h"
#include "game/view/control/Strip.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "platform/value/TextUnits.h"

namespace {

const bool isRegistered = registerPanel<PanelTeamInfo>("PanelTeamInfo");

constexpr int kPowerText = 30007, kFrontText = 21701, kBenchText = 21702, kFightText = 21028;

constexpr Point kSize { 600, 270 };
constexpr double kTitleWidening = 110;
constexpr int kLongestTitle = 12;
constexpr Rect kPower { 150, 72, 300, 34 };
constexpr Rect kBars { 24, 112, 552, 30 };
constexpr double kBarCap = 20, kRowGap = 10;
constexpr double kIconsY = 150, kIconStep = 106;
constexpr Rect kButton { 190, 280, 220, 80 };
constexpr int kFontSize = 22;
constexpr int kMostInRow = 10;
constexpr double kPerMille = 1000;

// Those that the tables know.
Value unitsOf(const Value& row)
{
    const Value units = Value::list();
    for (const Value& entry : row.items()) {
        // Raw data is wrapped here, so what comes out is WarriorData; showTowerTeam relies on that
        // when it reads the id unchecked.
        const Ref<WarriorData> unit
            = entry.as<WarriorData>() ? Ref<WarriorData>(entry.as<WarriorData>()) : make<WarriorData>(entry);
        // Entries without a config are dropped and take no place, so the limit of ten counts kept
        // units.
        if (unit->config() && units.size() < kMostInRow)
            units.push(Value::owning(unit));
    }
    return units;
}

}

PanelTeamInfo::PanelTeamInfo(Value args)
    : m_args(std::move(args))
{
    setType(PANEL_THREE);
}

PanelTeamInfo::~PanelTeamInfo() = default;

C_Button* PanelTeamInfo::getBtn() const { return m_button.get(); }

void PanelTeamInfo::init()
{
    initPop({ .title = cutUnits(m_args["name"].toText(), 0, kLongestTitle),
        .w = kSize.x,
        .h = kSize.y,
        .bgType = 2,
        .titleType = 1,
        .addTitleWidth = kTitleWidening });
    Place::stretched(*this, "ui_bg_line_5_0001", kPower);
    m_power = Place::label(*this, "", kPower,
        { .size = kFontSize, .color = Config::COLOR_GOLD, .align = "center", .isMarkup = true });
    showPower("");
    if (m_args["type"] == TEAM_TYPE_PVP) {
        showArenaTeam();
    } else if (m_args["type"] == TEAM_TYPE_HELL) {
        showTowerTeam();
    } else {
        // Two equal halves around the gap: (552 - 10) / 2 = 271, so the bench starts at 576 - 271
        // = 305.
        const double half = (kBars.width - kRowGap) / 2;
        addRow({}, kFrontText, kBars.x, half, 1);
        addRow({}, kBenchText, kBars.right() - half, half, 1);
    }
}

void PanelTeamInfo::clear()
{
    m_args = {};
    m_icons.clear();
    PanelBase::clear();
}

void PanelTeamInfo::showPower(const Value& power) { m_power->setText(msg(kPowerText, { power })); }

void PanelTeamInfo::showArenaTeam()
{
    ModelPVE& pve = model<ModelPVE>();
    const String uid = m_args["uid"].toText();
    addRows(pve.pvpTeam, !uid.empty() && uid == userModel().uid);
    // Reading resets the power to -1, so a later opening without a new value shows 0.
    const double power = std::exchange(pve.pvpPower, -1);
    showPower(power == -1 ? 0 : numberToInt(power));
}

void PanelTeamInfo::showTowerTeam()
{
    const Value battle = m_args["data"];
    addRows(battle["team"], /*isOwn*/ false);
    std::vector<Value> wounds;
    for (const Value& entry : battle["extra"].items())
        wounds.push_back(entry);
    const double firstEnergy = gameModel().cfg_Combat[battle["cid"]]["extra2"]["add"]["mpp"].toNumber(0);
    for (const Ref<ItemIcon>& icon : m_icons) {
        const String id = icon->data().as<WarriorData>()->id;
        // m_icons runs front row first, so of two units with the same id the front one gets the
        // earlier entry.
        const auto wound
            = std::ranges::find(wounds, id, [](const Value& entry) { return entry["id"].toText(); });
        if (wound == wounds.end()) {
            // A unit without an entry gets a full 1 and the starting mpp from the combat's config.
            // Thousandths become a fraction, as 450 becomes 0.45.
            icon->showVrask(1, firstEnergy / kPerMille);
        } else {
            icon->showVrask((*wound)["hpp"].toNumber(0) / kPerMille, (*wound)["mpp"].toNumber(0) / kPerMille);
            wounds.erase(wound); // A second unit of the kind takes the next entry.
        }
    }
    showPower(battle["power"].toInt());
    m_button = Place::button(*this, msg(kFightText), C_Button::NORMAL3, kButton, {});
}

// The front rows face each other, as they do in battle.
void PanelTeamInfo::addRows(const Value& team, bool isOwn)
{
    const Value front = unitsOf(team[0]), bench = unitsOf(team[1]);
    // An empty front row still keeps the width of one cell for its title bar.
    const int frontPlaces = std::max(front.size(), 1);
    const double room = kBars.width - (bench.isEmpty() ? 0 : kRowGap);
    // Cells shrink only when they do not fit. With 3 and 3 the step is 542 / 6 = 90.3 and the
    // scale 0.85; with 2 and 2 it stays 106.
    const double step = std::min(kIconStep, room / (frontPlaces + bench.size())), scale = step / kIconStep;
    if (bench.isEmpty()) {
        addRow(front, kFrontText, kBars.x, kBars.width, scale);
        return;
    }
    const double frontWidth = frontPlaces * step, benchWidth = bench.size() * step;
    // Centres both bars with their gap: for 2 and 2, (600 - 212 - 212 - 10) / 2 = 83. The player's
    // own front row then starts at 305, another's at 83.
    const double left = (kSize.x - frontWidth - benchWidth - kRowGap) / 2;
    addRow(front, kFrontText, isOwn ? left + benchWidth + kRowGap : left, frontWidth, scale);
    addRow(bench, kBenchText, isOwn ? left : left + frontWidth + kRowGap, benchWidth, scale);
}

void PanelTeamInfo::addRow(const Value& units, int title, double x, double width, double scale)
{
    const Rect bar { x, kBars.y, width, kBars.height };
    placeStrip(*this, "ui_bg_line_normal_0000", kBarCap, bar)->setHeight(bar.height);
    Place::label(*this, msg(title), bar, { .size = kFontSize, .align = "center" });

    const double step = kIconStep * scale;
    // No gap follows the last cell, so one step is given back and one scaled cell taken off; this
    // centres what is drawn.
    double left = x + (width - units.size() * step + step - ItemCell::kSize * scale) / 2;
    for (const Value& unit : units.items()) {
        const auto icon = placeCell<ItemIcon>(*this, unit);
        icon->showStarAndLv();
        icon->setScale(scale);
        icon->setPosition(left, kIconsY);
        icon->setTouchable(false);
        m_icons.push_back(icon);
        left += step;
    }
}
