/*
 * Sends the id of the tapped portrait to the server unless it is the current one, and on the reply
 * stores it, tells the rest of the game and closes the panel.
 */
#include "game/view/panel/setting/modifyhead/CommandModifyHead.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/view/panel/setting/modifyhead/ServerModifyHead.h"

namespace {

constexpr int kSameText = 30270, kDoneText = 20309;

}

void CommandModifyHead::init()
{
    m_listeners.add(MainEvent::SETTING_ITEMHEAD_CLICK, { this, &CommandModifyHead::chosen });
}

void CommandModifyHead::chosen(const Value& data)
{
    if (data["id"] == userModel().attrs["portrait"])
        toast(kSameText);
    else
        server<ServerModifyHead>()->send_head("modifyhead", Value::record({ { "aid", data["id"] } }));
}

void CommandModifyHead::serverMessage(const String&, const Value& reply)
{
    // The portrait is stored before the two announcements, so that listeners find the new one in
    // the model.
    if (const Value portrait = reply["data"]["portrait"]; portrait.isText())
        userModel().attrs.set("portrait", portrait);
    announce(MainEvent::UPDATE_HEAD);
    announce(MainEvent::UPDATE_ROLE);
    toast(kDoneText);
    closePanel("PanelModifyHead");
}
