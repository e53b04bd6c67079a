/*
 * Connects main events to the top bar. Each handler fetches the PanelTop view when its event
 * arrives and refreshes just the part concerned, while taps on icons are turned into panels to
 * open.
 */
#include "game/view/panel/main/top/CommandTop.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/view/panel/main/bottom/ItemMenu.h"
#include "game/view/panel/main/top/PanelTop.h"

namespace {

// The book is missing here because it depends on an unlock and is opened by an event, not by a
// panel name.
constexpr std::pair<int, std::string_view> kPanels[] = {
    { PanelTop::kSign, "PanelSign" },
    { PanelTop::kRecharge, "PanelPay" },
    { PanelTop::kMail, "PanelMail" },
    { PanelTop::kActivities, "PanelActivity" },
};

}

void CommandTop::init()
{
    m_listeners.add(MainEvent::CHANGE_NAME, { this, &CommandTop::nameChanged });
    m_listeners.add(MainEvent::UPDATE_HEAD, { this, &CommandTop::playerChanged });
    m_listeners.add(MainEvent::TOP_MENU_CLICK, { this, &CommandTop::iconTapped });
    m_listeners.add(MainEvent::UPDATE_TAG, { this, &CommandTop::tagChanged });
    m_listeners.add(MainEvent::PAY_UPDATE, { this, &CommandTop::paid });
    m_listeners.add(MainEvent::UPDATE_MENU_TAG, { this, &CommandTop::refreshTags });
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
    // Tags of other functions are ignored here.
    if (id != PanelTop::kSign && id != PanelTop::kMail && id != PanelTop::kActivities)
        return;
    // The icon list comes from the configuration, and finished activities are left out of it, so
    // the icon may be null.
    if (const auto icon = view<PanelTop>()->getTopMenu(std::to_string(id)))
        icon->setTag(data["tag"].toBool());
}

void CommandTop::paid(const Value&)
{
    const auto bar = view<PanelTop>();
    // update comes first, as it sets the icons' present tags again; the two checks then announce
    // fresh values for sign and mail.
    bar->update();
    bar->checkSignIcon();
    bar->checkMailIcon();
}

void CommandTop::refreshTags(const Value&) { view<PanelTop>()->checkActivityIcon(); }
