/*
 * Builds the calendar window and lets its command fill it. init registers the command, gives
 * ModelSign its own copy of the check-in table and places the fixed parts, then dispatches
 * "show_sign_list". The days and the count arrive through bind and update_sign_day, which can be
 * called again to refresh them.
 */
#include "game/view/panel/sign/PanelSign.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/sign/CommandSign.h"
#include "game/view/panel/sign/ItemSign.h"
#include "game/view/panel/sign/ModelSign.h"
#include "game/view/panel/sign/ServerSign.h"

namespace {

// Registering is a side effect of initialising this constant; the name is the one panels are
// opened and closed by.
const bool isRegistered = registerPanel<PanelSign>("PanelSign");

constexpr int kTitleText = 30009, kCountText = 30010, kRulesText = 20101;
constexpr double kWidth = 630, kHeight = 820;
constexpr Rect kHeaderPlate { 30, 92, 380, 44 }, kHeader { 46, 92, 380, 44 }, kRules { 480, 82, 116, 60 };
constexpr Rect kFrame { 22, 148, 586, 646 }, kGrid { 10, 156, 598, 630 };
constexpr int kHeaderSize = 25, kHeaderLine = 15;
constexpr int kColumns = 5, kLinesInView = 5;

}

void PanelSign::init()
{
    const auto command = CommandManager::instance().regsiter<CommandSign, ServerSign>(*this);
    // Must come before a day's reward is shown, as PanelSignInfo looks the day up in this copy.
    model<ModelSign>().cfg_check_in = _gameModel->cfg_CheckIn.copyValues();
    initPop({ .title = msg(kTitleText, { userModel().attrs["check_in"]["m"].toInt() }),
        .w = kWidth,
        .h = kHeight });
    Place::stretched(*this, Config::UI_BG_HALF, kHeaderPlate);
    m_header = Place::label(*this, "", kHeader, { .isMarkup = true, .isOutlined = true });
    Place::button(*this, msg(kRulesText), C_Button::NORMAL1, kRules,
        { command.get(), [command = command.get()] { command->viewDispatch("show_info", {}); } });
    const auto frame = getSpecialBg(102, kFrame.width, kFrame.height);
    frame->setPosition(kFrame.x, kFrame.y);
    addChild(frame);
    resetClose();
    // Comes last, since filling the calendar needs the header label and the table copied above.
    command->viewDispatch("show_sign_list", Value::record());
}

void PanelSign::bind(const Value& days)
{
    const int today = ModelSign::todayOf(model<ModelSign>().new_info_check);
    // Five rows of five show positions 0 to 24, so the list scrolls from position 25 on. The
    // second test keeps the index inside the list when the month has no further day.
    const bool isOutOfView = today >= kColumns * kLinesInView && today < days.size();
    setList(kGrid.x, kGrid.y, kGrid.width, kGrid.height, tiledRowsLayout());
    setTimeList<ItemSign>(days, { .scrollToIndex = isOutOfView ? today : -1, .autoMove = false });
}

void PanelSign::update_sign_day(int count)
{
    m_header->setText(Tools::formatColor(
        msg(kCountText, { count }), Value::list({ 0xDBC85F, 0xFFFFFF }), kHeaderSize, kHeaderLine));
}
