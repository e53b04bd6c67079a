/*
 * Routes the entrance's messages between the panel, the server and the run model. The panel
 * dispatches an action, the request goes out under that same action, and serverMessage stores the
 * reply before it tells the panel to redraw. The two choices of the jump pop-up arrive as events
 * instead and end in walkIn, as does the panel's own wish to enter.
 */
#include "game/view/panel/hell/CommandHell.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/view/panel/hell/ModelHellScene.h"
#include "game/view/panel/hell/PanelHellMain.h"
#include "game/view/panel/hell/ServerHell.h"

void CommandHell::init()
{
    m_listeners.add(MainEvent::HELL_CLEAN_GO, { this, &CommandHell::walkIn });
    m_listeners.add(MainEvent::HELL_CLEAN_COST, { this, &CommandHell::jump });
}

void CommandHell::viewMessage(const String& action, const Value&)
{
    if (action == INIT)
        server<ServerHell>()->send_HellInitData(action);
    else if (action == RESET)
        server<ServerHell>()->send_HellReset(action);
    else if (action == SHOW_HELLSCENE)
        walkIn();
}

void CommandHell::serverMessage(const String& action, const Value& reply)
{
    const Value data = reply["data"], attrs = userModel().attrs;
    if (data.has("hell_reset"))
        attrs.set("hell_reset", data["hell_reset"]);
    // Copied only when it converts to true, whereas hell_reset is copied whenever it is present,
    // so a count of 0 gets through.
    if (data["hell_first_guide"])
        attrs.set("hell_first_guide", data["hell_first_guide"]);
    model<ModelHellScene>().replaceRun(data["hell"]);

    // The panel may be gone by the time the reply comes; the model has been updated either way.
    const auto panel = view<PanelHellMain>();
    if (panel && action == INIT)
        panel->initDataView();
    else if (panel)
        panel->updateReset();
}

void CommandHell::walkIn(const Value&)
{
    const Ref<CommandBase> self(this); // The entrance closes.
    showPanel("PanelHellScene");
}

void CommandHell::jump(const Value&)
{
    // Set before the scene opens, so that the flag is already there when the scene starts.
    model<ModelHellScene>().isJump = true;
    walkIn();
}
