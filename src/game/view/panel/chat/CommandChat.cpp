/*
 * Stands between the chat panel, its server requests and the chat line. Actions from the view are
 * passed on by name; the history reply fills the model and then lets the panel build itself, while
 * replies to public messages refresh the free count and the cost. New rows either scroll the list
 * or raise the counter of unread ones. If the line is lost, the chat closes and the player is
 * asked whether to open it again.
 */
#include "game/view/panel/chat/CommandChat.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/ViewManager.h"
#include "game/view/panel/chat/ModelChat.h"
#include "game/view/panel/chat/PanelChat.h"
#include "game/view/panel/chat/ServerChat.h"
#include "game/view/panel/chat/socket/Server.h"
#include "platform/ui/List.h"

namespace {

constexpr int kLostQuestion = 20339;
constexpr std::string_view kLosses[] { ServerStatusEvent::CONNECT_CLOSE, ServerStatusEvent::CONNECT_FAIL };

}

void CommandChat::init()
{
    m_listeners.add(MainEvent::LIST_HAS_UPDATE, { this, &CommandChat::rowsAdded });
    for (const std::string_view loss : kLosses)
        Server::getInstance().on(loss, this, &CommandChat::lineLost);
}

void CommandChat::clear()
{
    // Mirrors init: the line outlives this command, so its handlers have to be taken off here.
    for (const std::string_view loss : kLosses)
        Server::getInstance().off(loss, this, &CommandChat::lineLost);
    CommandBase::clear();
}

void CommandChat::viewMessage(const String& action, const Value& data)
{
    ServerChat& sender = *server<ServerChat>();
    if (action == GET_INIT_CHAT)
        sender.get_init_chat(action, data);
    else if (action == SEND_ALLZONE_CHAT_EVENT)
        sender.send_allZone_chat(action, data);
    else if (action == SEND_ZONE_CHAT_EVENT)
        sender.send_world_chat(action, data);
    else if (action == SEND_PRIVATE_CHAT_EVENT)
        sender.send_private_chat(action, data);
}

void CommandChat::serverMessage(const String& action, const Value& reply)
{
    const Value data = reply["data"];
    if (action == GET_INIT_CHAT) {
        historyCame(data["record"]);
        return;
    }
    // Comes before the private messages are sorted out, so their replies update the user data too,
    // though they skip the cost refresh.
    if (data["syn_data"])
        userModel().setData(data["syn_data"]);
    if (action != SEND_PRIVATE_CHAT_EVENT)
        sent(data);
}

void CommandChat::serverFailed(const String& action, const Value&)
{
    if (action == GET_INIT_CHAT && view()) // It has no frame yet, and so no way out.
        closePanel("PanelChat");
}

void CommandChat::historyCame(const Value& record)
{
    ModelChat& chat = model<ModelChat>();
    // Has to come before the loop, which then adds the history channel by channel.
    chat.init();
    for (const int channel : { ModelChat::TYPE_ALL_ZONE, ModelChat::TYPE_ZONE, ModelChat::TYPE_PRIVATE }) {
        for (const Value& entry : record[ModelChat::kMethods[channel]].items()) {
            const auto message = make<ChatVo>();
            message->updateData(entry);
            chat.addData(channel, message);
        }
    }
    // The model is filled first, so initView finds the messages. The panel may have closed while
    // the reply was under way.
    if (const auto panel = view<PanelChat>())
        panel->initView();
}

void CommandChat::sent(const Value& data)
{
    if (data["chat_free_count"].isList())
        userModel().attrs.set("chat_free_count", data["chat_free_count"]);
    announce(MainEvent::UPDATE_HEAD);
    if (const auto panel = view<PanelChat>())
        panel->checkCostShow();
}

void CommandChat::rowsAdded(const Value& data)
{
    const auto panel = view<PanelChat>();
    if (!panel || !panel->_list)
        return;
    // The margin of 1 lets a fraction count as the end. With a maximum of 100, 99.5 scrolls on to
    // the new rows, while 98 leaves the reader in place and adds to the counter.
    if (panel->_list->scrollY() + 1 < data["maxPosition"].toNumber(0)) // Positions are whole units.
        panel->setNewsNum(panel->newsNum() + data["addNum"].toInt());
    else
        panel->scrollToEnd();
}

void CommandChat::lineLost(Event&)
{
    // Closing the panel may release this command while the method still runs, so a reference is
    // held until it returns.
    const Ref<CommandChat> alive(this);
    Server::getInstance().closeGameServer();
    closePanel("PanelChat");
    // The first button opens the chat again, which starts a new command; the second has no action
    // of its own.
    ViewManager::instance().showAlert("", msg(kLostQuestion),
        Value::list({ alertButton([] { showPanel("PanelChat"); }), alertButton() }), {},
        /*isSys*/ true);
}
