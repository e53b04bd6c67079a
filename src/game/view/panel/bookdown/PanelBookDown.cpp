/*
 * Puts up a poster under a frame, with a button that opens the configured address outside the
 * game.
 */
#include "game/view/panel/bookdown/PanelBookDown.h"

#include "game/base/Shorthand.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "platform/app/Application.h"

namespace {

const bool isRegistered = registerPanel<PanelBookDown>("PanelBookDown");

constexpr double kWidth = 640, kHeight = 770;
constexpr int kBackground = 201;
constexpr double kButtonMargin = 52; // To the poster's lower edge.

void openBookPage()
{
    // The address is looked up at the press. If the constant is missing, empty or not text, the
    // press does nothing.
    if (const Value address = systemConstant("copyright_down"); address.isText() && address)
        Application::instance().openAddress(address.toText());
}

}

void PanelBookDown::init()
{
    initPop({ .w = kWidth, .h = kHeight, .bgType = kBackground });
    const auto poster = Place::picture(*this, Config::UI_BG_BOOKDOWN, { kWidth / 2, kHeight / 2 });
    const auto frame = Tools::getNineSliceImage("ui_bg_mask_0001");
    frame->setWidth(kWidth);
    frame->setHeight(kHeight);
    addChild(frame);

    const auto button = Tools::getButton("", Config::UI_BG_BOOKDOWN_BTN);
    button->name = "download";
    // The poster is centred, so its lower edge is at (770 + its height) / 2. For a height of 700
    // that is 735, and the button ends 52 above it, at 683.
    button->setPosition(
        (kWidth - button->width()) / 2, (kHeight + poster->height()) / 2 - kButtonMargin - button->height());
    button->on("triggered", [](Event&) { openBookPage(); });
    addChild(button);
    resetClose();
}
