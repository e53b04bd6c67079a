/*
 * Turns the entered name and the hero held in ModelSelectName into a request for a new role, and
 * enters the game on a good reply. create() runs on CREATE_NAME, and serverMessage() takes the
 * answer. The latter reads name and leader from the params in the reply, not from the model.
 */
#include "game/view/panel/selectname/CommandSelectName.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/ViewManager.h"
#include "game/pf/EX_LOCAL.h"
#include "game/pf/PlatformFactory.h"
#include "game/utils/Tools.h"
#include "game/view/panel/selectname/ModelSelectName.h"
#include "game/view/panel/selectname/ServerSelectName.h"

namespace {

constexpr int kNoNameText = 20302, kFailureText = 10000;
constexpr int kRoleCreated = 2; // For the store channel.

}

void CommandSelectName::init()
{
    m_listeners.add(MainEvent::CREATE_NAME, { this, &CommandSelectName::create });
}

void CommandSelectName::create(const Value& data)
{
    const String name = data["name"].toText(), leader = model<ModelSelectName>().selectId;
    if (name.empty())
        ViewManager::instance().showAlert("", msg(kNoNameText));
    else if (!leader.empty())
        server<ServerSelectName>()->send_Name(
            "gamestart", Value::record({ { "name", Tools::trim(name) }, { "leader_aid", leader } }));
}

void CommandSelectName::serverMessage(const String&, const Value& reply)
{
    const Value data = reply["data"], params = reply["params"];
    const String leader = params["leader_aid"].toText();
    // Tested before anything is changed, so on failure both panels stay open and the user's data
    // is as it was.
    if (!data["avatars"].isRecord() || !data["avatars"][leader].isRecord()) {
        showNotice(msg(kFailureText)); // There is no playing without the leader.
        return;
    }
    closePanel("PanelSelectName");
    closePanel("PanelSelectNameInput");
    ModelUser& user = userModel();
    user.avatars = data["avatars"];
    user.name = params["name"].toText();
    user.leader = leader;
    user.attrs.set("portrait", data["portrait"]);
    // Comes after the user's data is filled in, so that listeners find the new name, leader and
    // heroes.
    announce(MainEvent::ENTER_GAME);
    if (const auto channel = PlatformFactory::instance().getExtension())
        channel->setData(
            Value::list({ kRoleCreated, "1", user.zoneName, user.zone, user.name, user.lv, user.uid }));
}
