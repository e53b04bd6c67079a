/*
 * Carries one level-up attempt to the server and brings the reply into the player's data and onto
 * the screens. viewMessage holds a running tutorial, and serverMessage or serverFailed lets it go
 * again, except after a shown level gain, where the celebration started by HORCRUX_LEVEL_UP takes
 * over. The data is stored whether or not the pop-up is still open.
 */
#include "game/view/panel/horcrux/CommandHorcruxLevelup.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/ViewManager.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/horcrux/ModelHorcrux.h"
#include "game/view/panel/horcrux/PanelHorcrux.h"
#include "game/view/panel/horcrux/PanelHorcruxLevelup.h"
#include "game/view/panel/horcrux/RelicParts.h"
#include "game/view/panel/horcrux/ServerHorcruxLevelup.h"

void CommandHorcruxLevelup::clear()
{
    if (ModelHorcrux* const relics = findModel<ModelHorcrux>(); relics && view())
        relics->isEffecting = false;
    CommandBase::clear();
}

void CommandHorcruxLevelup::viewMessage(const String& action, const Value& row)
{
    if (ModelGuide* const tutorial = relic::runningGuide())
        tutorial->wait();
    server<ServerHorcruxLevelup>()->horcrux_levelup(action, Value::record({ { "hid", row["id"] } }));
}

// The reply belongs to the relic that was asked about, whatever shows by now.
void CommandHorcruxLevelup::serverMessage(const String&, const Value& reply)
{
    const Value id = reply["params"]["hid"], data = reply["data"];
    const auto luck = [&id] { return ModelHorcrux::stateOf(id)["lv_luck"].toNumber(0); };
    // Level and luck must be read before setState replaces the record. If luck was 30 and the
    // reply brings 45, the pop-up is told 15.
    const int levelBefore = ModelHorcrux::levelOf(id);
    const double luckBefore = luck();
    ModelHorcrux::setState(id, data["horcrux"]);
    if (data["syn_data"].isRecord())
        userModel().setData(data["syn_data"]);

    const auto panel = view<PanelHorcruxLevelup>();
    // The pop-up may have been closed or opened for another relic since the request, and then it
    // must not show this gain.
    const bool isShown = panel && panel->relicId() == id;
    if (isShown && ModelHorcrux::levelOf(id) > levelBefore) {
        announce(MainEvent::HORCRUX_LEVEL_UP, Value::record()); // A tutorial is held through the celebration.
        return;
    }
    relic::releaseGuide();
    if (isShown) {
        panel->updateLevelup(luck() - luckBefore);
        return;
    }
    // The relic screen behind is refreshed instead, and a pop-up for another relic may send again.
    if (const auto screen = refCast<PanelHorcrux>(ViewManager::instance().checkExisit("PanelHorcrux")))
        screen->updateLevelup();
    if (panel) {
        panel->isCanLevelup = true;
        panel->updateView();
    }
}

void CommandHorcruxLevelup::serverFailed(const String&, const Value&) { relic::releaseGuide(); }
