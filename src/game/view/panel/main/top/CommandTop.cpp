#include "game/view/panel/main/top/CommandTop.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/view/panel/main/bottom/ItemMenu.h"
#include "game/view/panel/main/top/PanelTop.h"

namespace {

constexpr std::pair<int, std::string_view> kPanels[] = {
    { PanelTop::kSign, "PanelSign" },
    { PanelTop::kRecharge, "PanelPay" },
    { PanelTop::kMail, "PanelMail" },
    { PanelTop::kActivities, "PanelActivity" },
};

}

std::span<const CommandTop::Listener> CommandTop::listeners()
{
    static constexpr Listener kListeners[] = {
        { MainEvent::CHANGE_NAME, &CommandTop::nameChanged },
        { MainEvent::UPDATE_HEAD, &CommandTop::playerChanged },
        { MainEvent::TOP_MENU_CLICK, &CommandTop::iconTapped },
        { MainEvent::UPDATE_TAG, &CommandTop::tagChanged },
        { MainEvent::PAY_UPDATE, &CommandTop::paid },
        { MainEvent::UPDATE_MENU_TAG, &CommandTop::refreshTags },
    };
    return kListeners;
}

void CommandTop::init()
{
    for (const auto& [event, method] : listeners())
        DispatchManager::instance().registerListener(event, this, method);
}

void CommandTop::clear()
{
    for (const auto& [event, method] : listeners())
        DispatchManager::instance().unregisterListener(event, this, method);
    CommandBase::clear();
}

void CommandTop::nameChanged(const Value&) { view<PanelTop>()->updateName(); }

void CommandTop::playerChanged(const Value&)
{
    const auto bar = view<PanelTop>();
    bar->updateLv();
    bar->updateHead();
    bar->updateVip();
}

void CommandTop::iconTapped(const Value& data)
{
    const Value id = data["id"];
    if (id == PanelTop::kBook && userModel().getUnlock(PanelTop::kBook, true))
        announce(MainEvent::SHOW_READ, Value::record());
    for (const auto& [function, panel] : kPanels) {
        if (id == function)
            showPanel(panel);
    }
}

void CommandTop::tagChanged(const Value& data)
{
    const int id = data["id"].toInt();
    if (id != PanelTop::kSign && id != PanelTop::kMail && id != PanelTop::kActivities)
        return;
    if (const auto icon = view<PanelTop>()->getTopMenu(std::to_string(id)))
        icon->setTag(data["tag"].toBool());
}

void CommandTop::paid(const Value&)
{
    const auto bar = view<PanelTop>();
    bar->update();
    bar->checkSignIcon();
    bar->checkMailIcon();
}

void CommandTop::refreshTags(const Value&) { view<PanelTop>()->checkActivityIcon(); }
