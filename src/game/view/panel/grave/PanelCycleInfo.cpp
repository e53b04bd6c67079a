/*
 * Builds the info popup of the dungeon in ModelPVE's cycleSel, which ItemGrave sets just before
 * opening it. It lists the opening days, the reset hour, the story and the possible rewards
 * gathered from the dungeon's stages. The rewards are collected first, because their number
 * decides the height of the popup.
 */
#include "game/view/panel/grave/PanelCycleInfo.h"

#include "game/base/Shorthand.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_TextField.h"
#include "game/view/control/Cells.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/control/Place.h"
#include "game/view/panel/grave/PanelCombatChange.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/pve/StageParts.h"

using namespace StageParts;

namespace {

const bool isRegistered = registerPanel<PanelCycleInfo>("PanelCycleInfo");

constexpr int kOpenDaysText = 30132, kResetHourText = 30264, kRewardsText = 20089;

constexpr Point kSize { 470, 280 };
constexpr int kNameSize = 26, kTextSize = 18;
constexpr Rect kName { 0, 10, 470, 40 };
constexpr Rect kDays { 28, 50, 420, 50 }, kStory { 28, 98, 420, 50 }, kRewards { 28, 148, 420, 30 };
constexpr Point kCells { 28, 182 };
constexpr int kColumns = 5;
constexpr double kCellScale = 0.85, kColumnStep = ItemCell::kSize * kCellScale + 5, kRowStep = 92;

String openDays(const Value& dungeon)
{
    String days;
    // Day 0 is read last, so a dungeon open on days 0, 1 and 3 lists them as 1, 3, 0.
    for (const int day : { 1, 2, 3, 4, 5, 6, 0 })
        if (dungeon["week_day"][day] == 1)
            days += (days.empty() ? "" : "、") + Tools::getWeekWord(day);
    return days;
}

std::vector<String> rewardIds(const Value& dungeon)
{
    std::vector<String> ids;
    // Steps come in order of index and an id already listed is skipped: stages with A, B and then
    // B, C give A, B, C.
    for (const Value& stage : PanelCombatChange::getSteps(dungeon))
        for (const Value& entry : stage["random_reward"].items())
            for (const String& id : entry[0].keys())
                if (std::ranges::count(ids, id) == 0)
                    ids.push_back(id);
    return ids;
}

}

void PanelCycleInfo::init()
{
    const Value dungeon = model<ModelPVE>().cycleSel;
    const Value items = previewItems(rewardIds(dungeon));
    // Rows beyond the first: 5 items need none, 6 need one, making the popup 280 + 92 = 372 high.
    // The max keeps an empty list at 0.
    const int moreRows = std::max(0, items.size() - 1) / kColumns;
    initPop({ .w = kSize.x, .h = kSize.y + moreRows * kRowStep, .bgType = 1, .isClose = false });

    // Divided by 60 as a double, so 300 gives 5 and 90 gives 1.5. A missing or negative setting
    // gives 0.
    const double resetHour = std::max(0.0, systemConstant("delay_time").toNumber(0)) / 60;
    Place::label(*this, msg(dungeon["name"]), kName,
        { .size = kNameSize, .color = Config::COLOR_B31806, .align = "center" })
        ->setFontBold(true);
    Place::label(*this, msg(kOpenDaysText, { openDays(dungeon), msg(kResetHourText, { resetHour }) }), kDays,
        { .size = kTextSize, .color = Config::COLOR_BLACK });
    // A dungeon without a description gets an empty label, so msg is not asked for a missing text.
    Place::label(*this, dungeon["desc"] ? msg(dungeon["desc"]) : String(), kStory,
        { .size = kTextSize, .color = Config::COLOR_5D2800 });
    Place::label(*this, msg(kRewardsText), kRewards, { .size = kTextSize, .color = Config::COLOR_B31806 })
        ->setFontBold(true);
    for (int place = 0; place < items.size(); ++place) {
        const auto cell = placeCell<ItemEquip>(*this, items[place]);
        cell->setScale(kCellScale);
        // Fills row by row: place 7 is column 2 of row 1, so its y is 182 + 92 = 274.
        cell->setPosition(kCells.x + place % kColumns * kColumnStep, kCells.y + place / kColumns * kRowStep);
    }
}
