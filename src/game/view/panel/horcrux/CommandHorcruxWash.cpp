/*
 * Sends the wash requests of a relic and applies their replies. viewMessage picks the server call
 * by action, and serverMessage stores the new states before any panel or listener redraws from
 * them. An accepted roll also plays a short save effect, during which isEffecting blocks further
 * requests until saveShown or clear() resets it.
 */
#include "game/view/panel/horcrux/CommandHorcruxWash.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/view/panel/horcrux/ModelHorcrux.h"
#include "game/view/panel/horcrux/PanelHorcruxWash.h"
#include "game/view/panel/horcrux/RelicParts.h"
#include "game/view/panel/horcrux/ServerHorcruxWash.h"

namespace {

constexpr double kSaveSeconds = 0.5;

}

void CommandHorcruxWash::clear()
{
    if (m_saveEnd)
        std::exchange(m_saveEnd, nullptr)->cancel();
    if (ModelHorcrux* const relics = findModel<ModelHorcrux>())
        relics->isEffecting = false;
    CommandBase::clear();
}

void CommandHorcruxWash::viewMessage(const String& action, const Value& row)
{
    if (relic::refuseWhileEffecting())
        return;
    ServerHorcruxWash& sender = *server<ServerHorcruxWash>();
    const Value params = Value::record({ { "hid", row["id"] } });
    // An action that matches none of the four sends nothing.
    if (action == HORCRUX_WASH)
        sender.horcrux_wash(action, params);
    else if (action == HORCRUX_WASH_VIP)
        sender.horcrux_wash_vip(action, params);
    else if (action == HORCRUX_WASH_AGREE)
        sender.horcrux_wash_agree(action, params);
    else if (action == HORCRUX_WASH_DISAGREE)
        sender.horcrux_wash_disagree(action, params);
}

void CommandHorcruxWash::serverMessage(const String& action, const Value& reply)
{
    const Value data = reply["data"];
    // The reply is keyed by relic id, so one message can update several relics, even when the
    // panel has been closed.
    for (const auto& [id, state] : data["horcrux"].entries())
        ModelHorcrux::setState(id, state);
    if (data["syn_data"].isRecord())
        userModel().setData(data["syn_data"]);

    const auto panel = view<PanelHorcruxWash>();
    if (panel && action == HORCRUX_WASH_AGREE) {
        panel->showSaveEffect();
        model<ModelHorcrux>().isEffecting = true;
        // A save still being shown gives way, so that its earlier end cannot cut the new effect
        // short.
        if (m_saveEnd)
            m_saveEnd->cancel();
        m_saveEnd = delayedCall(kSaveSeconds, { this, &CommandHorcruxWash::saveShown });
    } else if (panel) {
        panel->showWashAttribute();
    }
    // CommandHorcrux answers this by redrawing the relic screen's texts, since an accepted roll
    // changes the bonuses.
    if (action == HORCRUX_WASH_AGREE)
        announce(MainEvent::HORCRUX_WASH_CHANGE, Value::record());
    else if (action == HORCRUX_WASH_VIP)
        announce(MainEvent::UPDATE_HEAD, Value::record());
}

// Uses the view without a check, which relies on clear() having cancelled this call before the
// view goes.
void CommandHorcruxWash::saveShown()
{
    model<ModelHorcrux>().isEffecting = false;
    view<PanelHorcruxWash>()->showWashAttribute();
}
