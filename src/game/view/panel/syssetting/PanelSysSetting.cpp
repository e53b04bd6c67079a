/*
 * Builds the settings window as a column of buttons, each named after the action it sends to
 * CommandSysSetting. Which buttons appear depends on the platform channel, on unlocked functions
 * and on whether the window was opened during a fight. The command then calls back showSwitch to
 * give the switches their real text and icon.
 */
#include "game/view/panel/syssetting/PanelSysSetting.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/pf/EX_LOCAL.h"
#include "game/pf/PlatformFactory.h"
#include "game/view/control/Buttons.h"
#include "game/view/control/C_IconButton.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/panel/setting/ModelSetting.h"
#include "game/view/panel/syssetting/CommandSysSetting.h"

namespace {

const bool isRegistered = registerPanel<PanelSysSetting>("PanelSysSetting");

constexpr int kTitleText = 20293, kOnText = 20296, kOffText = 20297, kCodeText = 20298, kCentreText = 22559;
constexpr int kGiftCodes = 35; // Function

struct Switch {
    const char* action;
    int text;
    const char *onIcon, *offIcon;
};
constexpr Switch kSound { "sound", 20295, "ui_bg_setting_0005", "ui_bg_setting_0003" };
constexpr Switch kMusic { "music", 20294, "ui_bg_setting_0005", "ui_bg_setting_0003" };
constexpr Switch kArtifacts { "god", 20923, "ui_bg_setting_0007", "ui_bg_setting_0008" };

constexpr Point kSize { 430, 400 }, kButton { 208, 72 };
// The buttons advance by 77, at y 104, 181, 258 and 335. Artifacts and gift codes exclude each
// other, so four is the most, and the last ends at 407, inside the taller window.
constexpr double kHeightWithCentre = 440, kTop = 104, kGap = 5;

}

void PanelSysSetting::init()
{
    const auto channel = PlatformFactory::instance().getExtension();
    // A channel may be missing, which counts as having no user centre.
    const bool hasCentre = channel && channel->isUserCenter, isFight = model<ModelSetting>().isFight;
    initPop({ .title = msg(kTitleText),
        .w = kSize.x,
        .h = hasCentre ? kHeightWithCentre : kSize.y,
        .titleType = 1 });
    m_nextY = kTop;
    // The switches start with their "on" icon whatever their state; the dispatch at the end
    // corrects that.
    for (const Switch* const control : { &kSound, &kMusic, &kArtifacts })
        if (control != &kArtifacts || (isFight && ModelFight::ALLOW_GOD))
            addButton(control->action, control->onIcon, msg(control->text), C_Button::NORMAL2);
    if (!isFight && userModel().getUnlock(kGiftCodes))
        addButton("number", "ui_bg_setting_0002", msg(kCodeText), C_Button::NORMAL2);
    if (hasCentre)
        addButton("centre", "ui_bg_setting_0001", msg(kCentreText), "ui_bg_normal0_0001");
    // Must follow the buttons, since showSwitch finds them by name and skips those that do not
    // exist yet.
    CommandManager::instance().regsiter<CommandSysSetting>(*this)->viewDispatch("init", {});
}

void PanelSysSetting::clear()
{
    // The fight mark holds for one opening, so it is dropped here if the model still exists.
    if (const auto settings = findModel<ModelSetting>())
        settings->isFight = false;
    PanelBase::clear();
}

// The handler keeps the action pointer itself, not a copy of the text, so callers must pass
// strings that outlive the button, such as literals.
void PanelSysSetting::addButton(const char* action, const char* icon, const String& text, const char* skin)
{
    const auto button = placeIconButton(*this, { .icon = icon, .text = text, .skin = skin },
        { (kSize.x - kButton.x) / 2, m_nextY, kButton.x, kButton.y },
        { this, [this, action] { command()->viewDispatch(action, {}); } });
    button->name = action;
    m_nextY += kButton.y + kGap;
}

void PanelSysSetting::showSwitch(std::string_view action, bool isOn)
{
    const auto button = childByName<C_IconButton>(action);
    // The artifact switch is missing outside a fight, yet the command reports its state all the
    // same.
    if (!button)
        return;
    // The comparison is by content, as action is a string_view. Any name other than "sound" or
    // "music" is treated as the artifact switch.
    const Switch& control = action == kSound.action ? kSound : action == kMusic.action ? kMusic : kArtifacts;
    button->setText(msg(control.text) + " " + msg(isOn ? kOnText : kOffText));
    button->setIcon(isOn ? control.onIcon : control.offIcon);
}
