/*
 * Fetches the zones in which the player has roles and picks what the chooser shows first: those
 * roles if there are some, otherwise a group of zones. The reply and the selection are kept in
 * ModelServiceList, and the views are told through the bus. SERVICE_CHANGE_ZONES also comes back
 * to changeZones(), which updates the panel.
 */
#include "game/view/panel/servicelist/CommandServiceList.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/utils/LocalStore.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/servicelist/ModelServiceList.h"
#include "game/view/panel/servicelist/PanelServiceList.h"
#include "game/view/panel/servicelist/ServerService.h"

void CommandServiceList::init()
{
    m_listeners.add(MainEvent::SERVICE_CHANGE_ZONES, { this, &CommandServiceList::changeZones });
}

void CommandServiceList::viewMessage(const String& action, const Value&)
{
    if (action != "getmylist")
        return;
    server<ServerService>()->send_myZones(action,
        Value::record({ { "session_key", LocalStore::getString(LocalStore::LOGIN_ID, false) },
            { "sessionid", LocalStore::getString(LocalStore::LOGIN_PWD, false) },
            { "pf", gameModel().pf } }));
}

void CommandServiceList::serverMessage(const String& action, const Value& reply)
{
    const auto model = findModel<ModelServiceList>();
    if (action != "getmylist" || !model)
        return;
    model->myService = reply;
    if (!view())
        return; // The chooser has closed; the next one asks again.
    auto& bus = DispatchManager::instance();
    if (!reply["data"].isEmpty()) {
        // Set before the events go out, so that their listeners find the new selection.
        model->bigIndex = 0;
        bus.dispatch(MainEvent::SERVICE_SHOWMY, reply);
        bus.dispatch(MainEvent::SERVICE_CHANGE_ZONES);
        return;
    }
    const int groups = gameModel().zoneList.size();
    if (groups == 0)
        return;
    // Row 0 stands for the player's own roles, so row 1 is the first group row. It goes with the
    // last group: of 5 groups, zoneIndex 4.
    model->bigIndex = 1;
    model->zoneIndex = groups - 1;
    bus.dispatch(MainEvent::SERVICE_CHANGE_ZONES, Value::record({ { "index", model->zoneIndex } }));
}

void CommandServiceList::changeZones(const Value& data)
{
    // An event without data means the player's own roles, so the panel is also told whether there
    // was a record.
    if (const auto panel = view<PanelServiceList>())
        panel->updateBg(data["index"].toInt(), data.isRecord());
}
