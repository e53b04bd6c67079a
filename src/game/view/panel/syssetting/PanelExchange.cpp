/*
 * Builds the gift code pop-up: a prompt, an input field and two buttons. Confirming hands the
 * field's text to CommandExchange and leaves the pop-up open; the command closes it when the
 * server's reply arrives, while cancelling closes it at once.
 */
#include "game/view/panel/syssetting/PanelExchange.h"

#include "game/base/Shorthand.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/view/control/C_InputBox.h"
#include "game/view/control/Place.h"
#include "game/view/panel/syssetting/CommandExchange.h"
#include "game/view/panel/syssetting/ServerExchange.h"

namespace {

const bool isRegistered = registerPanel<PanelExchange>("PanelExchange", { .hasInputs = true });

constexpr int kPromptText = 20311, kConfirmText = 20045, kCancelText = 20060;
constexpr int kLongestCode = 10;

constexpr Point kSize { 460, 260 }, kField { 255, 40 };
constexpr Rect kPrompt { 0, 28, 460, 40 }, kFrame { 63, 82, 333, 60 };
// Both buttons keep 50 from their side of the 460-wide window, with 30 between them.
constexpr Rect kConfirm { 50, 170, 165, 60 }, kCancel { 245, 170, 165, 60 };

}

void PanelExchange::init()
{
    CommandManager::instance().regsiter<CommandExchange, ServerExchange>(*this);
    initPop({ .w = kSize.x, .h = kSize.y, .bgType = 2, .isClose = false });
    Place::label(*this, msg(kPromptText), kPrompt, { .color = Config::COLOR_GOLD, .align = "center" });
    const auto input = make<C_InputBox>(kFrame, kField, 25);
    addChild(input);
    input->field().setMaxChars(kLongestCode);
    input->field().setVisible(false); // Until the pop-up has grown.
    // The raw pointer avoids a second owner; the input is a child of this panel, which also owns
    // the handler. The text is read at the tap, not here.
    const auto confirm
        = [this, input = input.get()] { command()->viewDispatch("sendExchange", input->field().text()); };
    Place::button(*this, msg(kConfirmText), C_Button::NORMAL1, kConfirm, { this, confirm });
    Place::button(
        *this, msg(kCancelText), C_Button::NORMAL2, kCancel, { this, [this] { closePanel(className()); } });
}
