/*
 * Builds one row of the tier list: a title with the goal, the rewards below it, and stamps for its
 * state. init places the title, then the cells, whose number sets the row's height. Only a claimed
 * row goes further, greying its cells and stamping each one.
 */
#include "game/view/panel/activity/ItemActivityAmass.h"

#include "game/base/Shorthand.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/ItemCell.h"
#include "game/view/control/Place.h"
#include "game/view/control/Rewards.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/activity/ModelActivity.h"

namespace {

constexpr int kDayText = 35136, kRechargeText = 35130, kSpendingText = 35133, kTailText = 35131;
constexpr Point kTitle { ItemActivityAmass::kWidth / 2, 23 };
constexpr double kAbove = 50, kBelow = 30;
constexpr double kIconScale = 0.75, kStampScale = 0.72, kStampOffset = 40;
constexpr LabelStyle kTitleStyle { .size = 22 };

}

void ItemActivityAmass::init()
{
    const int state = data()["type"].toInt();
    addTitle(state);
    const auto cells
        = Rewards::place(*this, Rewards::sorted(data()["gift"], Tools::getCostIndex), { kTitle.x, kAbove });
    // height() gives 0 until this line has run, so a list can place the row only after init.
    m_height = kAbove + Rewards::heightOf(cells.size()) + kBelow;
    if (state != ModelActivity::kClaimed)
        return;
    for (const auto& cell : cells) {
        Tools::setGrayFilter(*cell);
        Place::picture(*this, Config::UI_BG_ACTIVITY_GET,
            { cell->x() + ItemCell::kSize / 2, cell->y() + ItemCell::kSize / 2 });
    }
}

void ItemActivityAmass::addTitle(int state)
{
    Place::picture(*this,
        state == ModelActivity::kClaimed ? "ui_bg_activity_line_0001" : "ui_bg_activity_line_0000", kTitle);
    // The row's data has no kind, so _showGiftId must be set before rows are built.
    const String& kind = model<ModelActivity>()._showGiftId;
    const Value goal = data()["index"];
    PlacedLine title(*this, kTitle);
    if (kind == ModelActivity::kLogin) {
        title.text(msg(kDayText, { goal }), kTitleStyle);
    } else {
        // Recharge goals pass through getMoney before they are shown; spending goals are shown as
        // they stand.
        const String amount = kind == ModelActivity::kRecharge
            ? msg(kRechargeText, { gameModel().getMoney(goal) })
            : msg(kSpendingText, { goal });
        title.text(amount, kTitleStyle).iconOf("coin", kIconScale).text(msg(kTailText), kTitleStyle);
    }
    title.centre();
    // A claimed tier was also reached, so both states get the stamp.
    if (state != ModelActivity::kNotMet) {
        Place::picture(*this, Config::UI_BG_ACTIVITY_COMPLETE,
            { kTitle.x + title.width() / 2 + kStampOffset, kTitle.y }, kStampScale);
    }
}
