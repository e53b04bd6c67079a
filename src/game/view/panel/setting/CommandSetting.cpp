/*
 * Acts on the button names that PanelSetting dispatches: it opens a panel, or asks before it
 * announces EXIT_GAME. It also has the card redrawn on "init" and whenever the bus reports a new
 * name or head.
 */
#include "game/view/panel/setting/CommandSetting.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/ViewManager.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/setting/PanelSetting.h"

namespace {

constexpr int kExitTitle = 20059, kExitText = 20303;
constexpr int kVipPage = 1;

// The first names must match those that PanelSetting::init gives its buttons.
constexpr std::pair<std::string_view, std::string_view> kOpens[] {
    { "changeUsrBtn", "PanelModifyName" },
    { "changeHeadBtn", "PanelModifyHead" },
    { "changeBorderBtn", "PanelModifyBorder" },
    { "settingBtn", "PanelSysSetting" },
    { "showvipinfo", "PanelPay" },
};

}

void CommandSetting::init()
{
    m_listeners.add(MainEvent::CHANGE_NAME, { this, &CommandSetting::showInfo });
    m_listeners.add(MainEvent::UPDATE_HEAD, { this, &CommandSetting::showInfo });
}

void CommandSetting::viewMessage(const String& action, const Value&)
{
    if (action == "init")
        showInfo();
    else if (action == "exitBtn")
        ViewManager::instance().showAlert(msg(kExitTitle), msg(kExitText),
            Value::list({ alertButton([] { announce(MainEvent::EXIT_GAME); }), alertButton() }));
    else if (action == "showvipinfo")
        gameModel().isPayIndex = kVipPage;
    // Runs after the chain above, not instead of it: "showvipinfo" first sets isPayIndex and then
    // opens PanelPay here. "init" and "exitBtn" match no entry.
    for (const auto& [button, panel] : kOpens)
        if (action == button)
            showPanel(panel);
}

void CommandSetting::showInfo(const Value&)
{
    // Does nothing when there is no card to update.
    if (const auto card = view<PanelSetting>())
        card->updateInfoData();
}
