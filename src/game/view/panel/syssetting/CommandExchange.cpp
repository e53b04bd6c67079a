/*
 * Sends a typed gift code, trimmed, to the server, and on the reply updates the player and shows
 * the rewards. Empty input sends nothing.
 */
#include "game/view/panel/syssetting/CommandExchange.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/utils/Tools.h"
#include "game/view/control/Popups.h"
#include "game/view/panel/syssetting/ServerExchange.h"

void CommandExchange::viewMessage(const String& action, const Value& data)
{
    if (!data.isEmpty())
        server<ServerExchange>()->sendExchange(
            action, Value::record({ { "code", Tools::trim(data.toText()) } }));
}

void CommandExchange::serverMessage(const String&, const Value& reply)
{
    const Value rewards = userModel().getRewards(reply["data"]["rewards"], /*isSyn*/ false);
    // The player's data is updated before UPDATE_HEAD is announced, so that listeners read the new
    // values.
    userModel().setData(reply["data"]["syn_data"]);
    closePanel("PanelExchange");
    showRewardWindow(rewards);
    announce(MainEvent::UPDATE_HEAD);
}
