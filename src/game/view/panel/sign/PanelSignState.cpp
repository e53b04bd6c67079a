/*
 * Shows the check-in rules as one centred text, in a larger window for VIP players.
 */
#include "game/view/panel/sign/PanelSignState.h"

#include "game/base/Shorthand.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"

namespace {

const bool isRegistered = registerPanel<PanelSignState>("PanelSignState");

constexpr int kRulesText = 30119;
constexpr Point kSize { 400, 250 }, kVipSize { 500, 320 };
constexpr double kTextWidth = 400;
constexpr int kTextSize = 25, kLineLength = 15;

}

void PanelSignState::init()
{
    const Point size = _gameModel->getIsVip() ? kVipSize : kSize;
    initPop({ .w = size.x, .h = size.y, .bgType = 4, .isClose = false });
    setTouchable(false);
    // The division is between integers and drops the rest: a delay_time of 150 gives 2.
    const String rules = msg(kRulesText, { systemConstant("delay_time").toInt() / 60 });
    // The text keeps its width of 400 in both windows, starting at x 0 in the small one and at 50
    // in the VIP one.
    Place::label(*this,
        Tools::formatColor(rules, Value::list({ 0xFFFFFF, 0xE4C97C }), kTextSize, kLineLength),
        { (size.x - kTextWidth) / 2, 0, kTextWidth, size.y }, { .align = "center", .isMarkup = true });
}
