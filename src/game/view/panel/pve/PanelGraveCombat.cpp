/*
 * Opens the card for one GRAVE step: the constructor puts the arguments into ModelPVE, and init()
 * sets the mode there and adds a PanelCombatInfo, which is handed no arguments.
 */
#include "game/view/panel/pve/PanelGraveCombat.h"

#include "game/base/Shorthand.h"
#include "game/manager/PanelRegistry.h"
#include "game/view/control/C_Button.h"
#include "game/view/layer/guide/Tutorial.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/pve/PanelCombatInfo.h"

namespace {

const bool isRegistered
    = registerPanel<PanelGraveCombat>("PanelGraveCombat", { .isStage = true, .outlivesBattle = true });

}

PanelGraveCombat::PanelGraveCombat(const Value& args)
{
    // Without a record ModelPVE keeps its earlier selection, and the card opens on that.
    if (!args.isRecord())
        return;
    ModelPVE& pve = model<ModelPVE>();
    pve.pveFrom = args["comefrom"].toText();
    pve.select = args["select"];
    pve.cycleSel = args["cycleSel"];
}

void PanelGraveCombat::init()
{
    ModelPVE& pve = model<ModelPVE>();
    pve.m_playStarMc = pve.m_isMoved = false;
    pve.type = ModelPVE::GRAVE;
    Tutorial::advanceAny();
    initPop({ .w = -1, .h = PanelCombatInfo::kHeight, .bgType = -1, .closeType = 1 });
    _close->name = "back";
    addChild(make<PanelCombatInfo>());
}
