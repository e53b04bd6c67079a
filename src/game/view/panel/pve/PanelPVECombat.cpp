/*
 * Makes a stage record the current selection in ModelPVE and puts up the strip of stages. The
 * constructor has to store the record first, because init() then builds a PanelCombatSelect
 * without handing it a stage. Both also steer the tutorial: the constructor calls wait(false) at a
 * held step, and init() moves on a tutorial that is at any other step.
 */
#include "game/view/panel/pve/PanelPVECombat.h"

#include "game/base/Shorthand.h"
#include "game/manager/PanelRegistry.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/pve/PanelCombatSelect.h"
#include "game/view/panel/pve/StageParts.h"

namespace {

const bool isRegistered
    = registerPanel<PanelPVECombat>("PanelPVECombat", { .isStage = true, .outlivesBattle = true });

constexpr Point kSize { 640, 880 };
constexpr double kStripY = 30;
constexpr Point kBack { 540, 24 };

// Tutorial ids that follow a battle; their first step waits until the strip has moved on.
constexpr int kHeldInOpening = 3;
constexpr std::array kHeldIds { 5, 7, 9, 12, 15 };

void selectStage(const Value& stage)
{
    ModelPVE& pve = model<ModelPVE>();
    pve.select = stage;
    pve.battleId = stage["battleId"].toText();
    pve.combatId = stage["id"].toText();
    pve.type = pve.m_pre_select_type = stage["type_key"].toInt();
    pve.m_combat_selectIndex = stage["select_key"].toInt();
    // A stage without an origin of its own keeps the one from before.
    if (const String origin = stage["from_key"].toText(); origin != ModelPVE::FROM_NULL)
        pve.pveFrom = origin;
    // Set but not cleared here, so a stage without new stars leaves a flag that is already up.
    if (stage[ModelPVE::kNewStars])
        pve.m_playStarMc = true;
    pve.m_selectBattle = pve.getBattleInfoByID(pve.battleId, pve.type);
    pve.sex = ModelPVE::kAnySex; // A dungeon may have left its own.
}

}

PanelPVECombat::PanelPVECombat(const Value& stage)
{
    // Without a record the panel opens on what ModelPVE already holds.
    if (stage.isRecord())
        selectStage(stage);
    if (isAtHeldStep())
        _guideModel->wait(false);
}

bool PanelPVECombat::isAtHeldStep() const
{
    // Id 3 counts only in group "A", the ids of the list in every group.
    const auto guide = _guideModel->guide;
    return guide && guide->step == 0
        && ((guide->id == kHeldInOpening && guide->group == "A")
            || std::ranges::count(kHeldIds, guide->id) > 0);
}

void PanelPVECombat::init()
{
    // At a held step neither branch runs, so the tutorial stays where it is.
    if (!_guideModel->isGuide())
        StageParts::startEliteGuideIfDue();
    else if (!isAtHeldStep())
        _guideModel->nextGuide();
    initPop({ .w = kSize.x, .h = kSize.y, .bgType = -1, .closeType = 1 });
    const auto strip = make<PanelCombatSelect>();
    strip->setY(kStripY);
    addChild(strip);
    StageParts::placeBackButton(*this, kBack);
}
