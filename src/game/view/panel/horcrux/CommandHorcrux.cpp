/*
 * Connects the relic screen to its pop-ups through bus events and times the celebration of a new
 * level. HORCRUX_LEVEL_UP closes the level-up pop-up, starts the effect and schedules two delayed
 * calls, one to swap the emblem and one to end the celebration. ModelHorcrux::isEffecting stays
 * true between start and end, so whatever ends the celebration early has to reset it, as clear()
 * does.
 */
#include "game/view/panel/horcrux/CommandHorcrux.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/EffectManager.h"
#include "game/utils/Config.h"
#include "game/view/panel/horcrux/ModelHorcrux.h"
#include "game/view/panel/horcrux/PanelHorcrux.h"

namespace {

constexpr const char* kLevelupPanel = "PanelHorcruxLevelup";
constexpr const char* kLevelEffect = Config::EFFECT_HORCRUX_LEVELOVER;

}

void CommandHorcrux::init()
{
    PanelHorcrux* const panel = view<PanelHorcrux>().get();
    m_listeners.add(MainEvent::HORCRUX_TURN_PAGE_EVENT,
        { panel, [panel](const Value& data) { panel->turnPage(data["id"]); } });
    m_listeners.add(MainEvent::HORCRUX_LEVEL_UP, { this, &CommandHorcrux::levelGained });
    m_listeners.add(
        MainEvent::HORCRUX_WASH_CHANGE, { panel, [panel](const Value&) { panel->updateLevelup(); } });
    m_listeners.add(MainEvent::UPDATE_LVUP, { panel, [panel](const Value&) { panel->updateTabShow(); } });
}

void CommandHorcrux::clear()
{
    cancelCelebration();
    if (ModelHorcrux* const relics = findModel<ModelHorcrux>())
        relics->isEffecting = false;
    CommandBase::clear();
}

// Each handle is emptied before its call is cancelled, so running this twice, or with nothing
// pending, does nothing.
void CommandHorcrux::cancelCelebration()
{
    for (const auto pending : { &m_emblemChange, &m_end })
        if (const auto call = std::exchange(*pending, nullptr))
            call->cancel();
}

void CommandHorcrux::levelGained(const Value&)
{
    // The pop-up goes first, because its command resets isEffecting when cleared, and that must
    // not undo the true set below.
    closePanel(kLevelupPanel);
    const auto panel = view<PanelHorcrux>();
    if (!panel)
        return;
    cancelCelebration();
    panel->updateLevelup();
    panel->showCelebration(kLevelEffect);
    model<ModelHorcrux>().isEffecting = true;
    const Value effect = EffectManager::instance().getAttrs(kLevelEffect);
    // The texts already show the new level, while the emblem waits for the moment the effect
    // names.
    m_emblemChange = delayedCall(effect["effect"].toNumber(0), { panel.get(), &PanelHorcrux::updateEffect });
    m_end = delayedCall(effect["t"].toNumber(0), { this, &CommandHorcrux::celebrationEnded });
}

void CommandHorcrux::celebrationEnded()
{
    const auto panel = view<PanelHorcrux>();
    panel->endCelebration();
    model<ModelHorcrux>().isEffecting = false;
    // With a limit of 10, reaching level 9 reopens the pop-up and reaching level 10 does not.
    if (ModelHorcrux::levelOf(panel->row()["id"]) < ModelHorcrux::levelLimit())
        showPanel(kLevelupPanel, panel->row());
    else
        relic::releaseGuide(); // No pop-up comes that would do it.
}
