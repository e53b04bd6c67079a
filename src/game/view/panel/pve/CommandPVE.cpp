/*
 * Stores the chosen mode in the model and in the map's opening arguments, then updates the map.
 */
#include "game/view/panel/pve/CommandPVE.h"

#include "game/base/Shorthand.h"
#include "game/manager/ViewManager.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/pve/PanelPVE.h"

void CommandPVE::viewMessage(const String& action, const Value& data)
{
    const auto map = view<PanelPVE>();
    if (!map || (action != "init" && action != "change_tab"))
        return;
    ModelPVE& pve = model<ModelPVE>();
    pve.m_max_x = pve.m_current_x = 0;
    pve.type = pve.m_pre_select_type = data["index"].toInt();
    // The map comes back on this tab.
    ViewManager::instance().setArgs("pve_select_from", pve.pveFrom,
        Value::record({ { "pve_select_from", pve.pveFrom }, { "pve_select_type", pve.type } }));
    // The flag is touched by "change_tab" alone: the first change passes false and sets it, later
    // ones pass true, and "init" passes false.
    map->updateMapSpr(action == "change_tab" && std::exchange(pve.m_map_mc, true));
}
