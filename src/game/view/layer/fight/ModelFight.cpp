#include "game/view/layer/fight/ModelFight.h"

#include "game/manager/ModelManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/effect/EffectTest.h"
#include "game/view/layer/game/ModelGame.h"

namespace {

void take(double& constant, const Value& value)
{
    if (!value.isNone())
        constant = value.toNumber(constant);
}

void take(int& constant, const Value& value)
{
    if (!value.isNone())
        constant = value.toInt();
}

}

void ModelFight::updateAttrs()
{
    const auto game = ModelManager::instance().getModel<ModelGame>();
    if (!game)
        return;
    Value config = game->cfg_SystemSimple["fight_config"];
    if (const Value changes = EffectTest::getTestObject(EffectTest::kFightConfig, "fight_config");
        changes.isRecord())
        config = Tools::coverObj(config.copyValues(), changes);
    take(SKILL_HIT_ADD, config["skill_hit_add"]);
    take(SKILL_RESISTANCE_0, config["skill_resistance_0"]);

    const Value levels = game->cfg_SystemSimple["specil_attr"];
    take(HIGH_HP, levels["hhp"]);
    take(LOW_HP, levels["lhp"]);
}
