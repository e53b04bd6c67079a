/*
 * Passes the panel's getrank on to ServerRank and puts the rows of the reply into ModelRank for
 * the panel.
 */
#include "game/view/panel/rank/CommandRank.h"

#include "game/base/Shorthand.h"
#include "game/view/panel/rank/ModelRank.h"
#include "game/view/panel/rank/PanelRank.h"
#include "game/view/panel/rank/ServerRank.h"

void CommandRank::viewMessage(const String& action, const Value& data)
{
    if (action == "getrank")
        server<ServerRank>()->send_get_rank(action, data);
}

void CommandRank::serverMessage(const String&, const Value& reply)
{
    const auto panel = view<PanelRank>();
    // The panel may be gone when the reply arrives.
    if (!panel)
        return;
    const Value rows = Value::list();
    for (const Value& row : reply["data"]["all_rank"].items()) {
        if (row.isRecord())
            rows.push(row);
    }
    // Stored first, as check() reads the rows from the model.
    model<ModelRank>().currentRankData = rows;
    panel->check();
}
