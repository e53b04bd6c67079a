/*
 * Sends the reader's requests, blocks its input under a busy clip until the answer, and asks the
 * player what to do when a call fails. send() stores the callback under its action, and
 * serverMessage() takes it out and runs it. Failures arrive as events on the native root and go to
 * offerResend(), where "yes" repeats the call and "cancel" gives it up.
 */
#include "game/view/panel/read/ReadCommand.h"

#include "game/base/NetConnect.h"
#include "game/base/ServerBase.h"
#include "game/view/panel/read/PanelRead.h"
#include "game/view/panel/read/kit/KitUtils.h"
#include "platform/native/NativeClip.h"
#include "platform/native/NativeLayer.h"

ReadCommand::ReadCommand(Component& view, Ref<ServerBase> server)
    : CommandBase(view, std::move(server))
{
}

ReadCommand::~ReadCommand() = default;

void ReadCommand::init()
{
    NativeSprite& root = NativeLayer::instance().root();
    m_listening.listen(root, NetConnect::NET_CALL_FAILED, { this, &ReadCommand::offerResend });
    m_listening.listen(root, NetConnect::NET_RECALL, { this, &ReadCommand::offerResend });
    m_listening.listen(
        root, NetConnect::RETURN_CODE_FAILD, { this, [this](Event&) { readPanel->destroy(); } });
}

void ReadCommand::clear()
{
    // Listening ends first, because the handlers need readPanel. unblock() also has to come before
    // the pointer is emptied, or the children would not get their input back.
    m_listening.cancelAll();
    unblock();
    m_busy = nullptr;
    readPanel = nullptr;
    CommandBase::clear();
}

void ReadCommand::send(const String& method, const String& action, const Value& data, Reply callBack)
{
    // There is one callback for an action: sending the same action again before the answer
    // replaces the first.
    m_callBacks[action] = std::move(callBack);
    block();
    server()->sendMessage(method, action, data);
}

void ReadCommand::serverMessage(const String& action, const Value& data)
{
    // The entry is taken out before the callback runs, so the callback may send the same action
    // again without losing the new entry.
    if (const auto callBack = m_callBacks.extract(action))
        callBack.mapped()(data);
    unblock();
}

void ReadCommand::serverFailed(const String& action, const Value&)
{
    // By now the reader may be waiting for a later request.
    if (!m_givenUp.extract(action))
        unblock();
}

void ReadCommand::offerResend(Event& event)
{
    if (!readPanel->getSkin()) // Without its drawings the game has to ask, once the reader has closed.
        return;
    // Cancelling tells the game that the question is asked here, so the player does not get it
    // twice.
    event.cancel();
    const Value resend = event.data["fun"], envelope = event.data["args"][0];
    PanelReadAlert& alert
        = readPanel->showAlert(event.type == NetConnect::NET_RECALL ? "ui.recallPanelMC" : "ui.netFaildMC");
    alert.yes_btn->addEventListener(
        ComponentEvent::TRIGGERED, [resend, envelope](Event&) { resend.call(envelope); });
    alert.cancel_btn->addEventListener(
        ComponentEvent::TRIGGERED, { this, [this, envelope](Event&) { giveUp(envelope); } });
}

void ReadCommand::giveUp(const Value& envelope)
{
    // Remembered so that serverFailed() leaves the input alone when this action's end is told: it
    // has been freed here already.
    m_givenUp.insert(envelope["params"]["action"].toText());
    unblock();
}

void ReadCommand::block()
{
    // Alerts lie on the native root and not in the reader, so they can still be answered while its
    // children are blocked.
    readPanel->setChildrenTakeInput(false);
    if (!m_busy)
        m_busy = readPanel->getRes("ui.netingMC");
    Util::centerStage(*m_busy);
    m_busy->playFrom(1);
}

void ReadCommand::unblock()
{
    // The callback that ran just before may have closed the reader, which leaves this null.
    if (readPanel)
        readPanel->setChildrenTakeInput(true);
    if (m_busy) {
        m_busy->stop();
        m_busy->removeFromParent();
    }
}
