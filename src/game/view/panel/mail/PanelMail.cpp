/*
 * Opens the mailbox, asks for the list and shows what CommandMail brings back. bind fills the rows
 * when the list arrives and again after a mail was read; removeMail takes a claimed one out
 * without building the rest again.
 */
#include "game/view/panel/mail/PanelMail.h"

#include "game/base/Shorthand.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/view/control/Place.h"
#include "game/view/panel/mail/CommandMail.h"
#include "game/view/panel/mail/ItemMail.h"
#include "game/view/panel/mail/ModelMail.h"
#include "game/view/panel/mail/ServerMail.h"

namespace {

const bool isRegistered = registerPanel<PanelMail>("PanelMail");

constexpr int kTitleText = 20024, kFrame = 201;
constexpr Rect kList { 20, 84, 580, 636 };

}

void PanelMail::init()
{
    // The command must be registered first, as it sends the request and receives its reply.
    const auto logic = CommandManager::instance().regsiter<CommandMail, ServerMail>(*this);
    initPop({ .title = msg(kTitleText), .bgType = kFrame });
    logic->viewDispatch("request_maillist", Value::record());
}

void PanelMail::bind(const Value& list)
{
    m_rows = Value::list();
    // Read mails stay, but those whose attachments are claimed are left out.
    for (const Value& mail : list.items())
        if (!check_data(mail["gift_dict"]) || mail["status"] != ModelMail::kDone)
            m_rows.push(mail);
    setList(kList.x, kList.y, kList.width, kList.height);
    setTimeList<ItemMail>(m_rows, { .autoMove = false });
}

void PanelMail::removeMail(const Value& mail)
{
    // A mail that has no row yet is erased from m_rows instead, so that it gets none later.
    if (const int row = getItemIndex(mail); row >= 0)
        removeItem({}, row);
    else if (const int waiting = m_rows.indexOf(mail); waiting >= 0)
        m_rows.erase(waiting);
}

bool PanelMail::check_data(const Value& gifts) { return ModelMail::hasGifts(gifts); }

void PanelMail::buysellSound() { Place::effect(*this, Config::SOUND_MAIL_GET, {}); }
