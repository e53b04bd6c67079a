/*
 * Turns the mailbox's requests and events into server calls and writes the replies into the mail
 * model, the user data and the open panels. Requests go out through viewMessage; a reply comes to
 * serverMessage under the same action and is handed to listCame, claimed or wasRead. These change
 * the model first and then update the mailbox from it, if it is still there.
 */
#include "game/view/panel/mail/CommandMail.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/dragon/ModelDragon.h"
#include "game/view/panel/mail/ModelMail.h"
#include "game/view/panel/mail/PanelMail.h"
#include "game/view/panel/mail/ServerMail.h"

namespace {

constexpr const char* kWaitReason = "send_mail"; // The channel shows no wait for this call, as for others.
constexpr int kMailIcon = 32, kClaimedText = 20821;

// Only the query for red dots lights the dot again.
void takeUnread(const Value& data)
{
    userModel().new_Num = data["new_num"].toNumber(0);
    if (userModel().new_Num <= 0)
        announceTag(kMailIcon, false);
}

}

void CommandMail::init()
{
    m_listeners.add(MainEvent::MAIL_SHOW_AWARD, { this, &CommandMail::showAward });
    m_listeners.add(MainEvent::MAIL_SHOW_MSG, { this, &CommandMail::showText });
    m_listeners.add(MainEvent::MAIL_READ_MSG, { this, &CommandMail::read });
    m_listeners.add(MainEvent::MAIL_MSG_GIFT, { this, &CommandMail::claim });
}

void CommandMail::viewMessage(const String& action, const Value& data)
{
    if (action == "request_maillist") {
        // Both listCame and serverFailed must take this wait away under the same reason, or it
        // would stay up.
        gameModel().addWait(kWaitReason);
        server<ServerMail>()->send_Mail(action, data);
    } else if (action == "showaward" || action == "showmsg") {
        // Set before the panel is opened, because PanelMailInfo chooses its layout by it in init.
        model<ModelMail>().isAward = action == "showaward";
        showPanel("PanelMailInfo");
    } else if (action == "get_gift") {
        server<ServerMail>()->send_MailGift(action, data);
    } else if (action == "readmsg") {
        server<ServerMail>()->send_ReadMail(action, data);
    }
}

void CommandMail::serverMessage(const String& action, const Value& reply)
{
    if (action == "request_maillist")
        listCame(reply["data"]);
    else if (action == "get_gift")
        claimed(reply["params"]["gk"].toText(), reply["data"]);
    else if (action == "readmsg")
        wasRead(reply["params"]["msg_id"].toText(), reply["data"]);
}

void CommandMail::serverFailed(const String& action, const Value&)
{
    if (action == "request_maillist")
        gameModel().deleteWait(kWaitReason);
}

void CommandMail::listCame(const Value& data)
{
    gameModel().deleteWait(kWaitReason);
    takeUnread(data);
    ModelMail& mails = model<ModelMail>();
    mails.setMails(data["gift_msg"]);
    // setMails drops claimed and expired gifts, so the list can be empty although the server still
    // counted mails; the count then follows the list.
    if (mails.awards.isEmpty())
        userModel().new_Num = 0;
    if (const auto mailbox = view<PanelMail>())
        mailbox->bind(mails.awards);
}

void CommandMail::claimed(const String& id, const Value& data)
{
    closePanel("PanelMailInfo");
    takeUnread(data);
    ModelMail& mails = model<ModelMail>();
    mails.update_AwardsItem(id, ModelMail::kDone);
    // Taken out of the model but kept here, since removeMail needs the record to find its row.
    const Value mail = mails.remove(id);
    toast(kClaimedText);
    if (data["syn_all_data"])
        userModel().setData(data["syn_all_data"], /*isGift*/ false, /*isAllSet*/ true);
    else
        userModel().setData(data["syn_data"]);
    // Comes after setData, so that whoever redraws on this event reads the new user data.
    announce(MainEvent::UPDATE_HEAD);
    if (const auto mailbox = view<PanelMail>()) {
        mailbox->buysellSound();
        mailbox->removeMail(mail);
    }
    model<ModelDragon>().checkTag();
}

void CommandMail::wasRead(const String& id, const Value& data)
{
    takeUnread(data);
    ModelMail& mails = model<ModelMail>();
    mails.update_AwardsItem(id, ModelMail::kDone);
    // The mail just read now has status 1 and moves behind the new ones, so the rows are bound
    // afresh.
    mails.sort();
    if (const auto mailbox = view<PanelMail>())
        mailbox->bind(mails.awards);
}
