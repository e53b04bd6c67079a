/*
 * Sends the tapped border to the server unless it is the current one, and on the reply stores it,
 * tells the rest of the game and closes the panel.
 */
#include "game/view/panel/setting/modifyborder/CommandModifyBorder.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/view/panel/setting/modifyborder/ServerModifyBorder.h"

namespace {

constexpr int kSameText = 30271, kDoneText = 20767;

}

void CommandModifyBorder::init()
{
    m_listeners.add(MainEvent::SETTING_ITEMBORDER_CLICK, { this, &CommandModifyBorder::chosen });
}

void CommandModifyBorder::chosen(const Value& data)
{
    if (data == userModel().getBorder())
        toast(kSameText);
    else
        server<ServerModifyBorder>()->send_border("modifyborder", Value::record({ { "bid", data } }));
}

void CommandModifyBorder::serverMessage(const String&, const Value& reply)
{
    // The model is set before UPDATE_HEAD goes out, because listeners such as CommandSetting read
    // the border from it at once.
    if (const Value border = reply["data"]["border"]; border.isText())
        userModel().setBorder(border.toText());
    announce(MainEvent::UPDATE_HEAD);
    toast(kDoneText);
    closePanel("PanelModifyBorder");
}
