#include "game/view/layer/fight/ModelFight.h"

#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/manager/ModelManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/effect/EffectTest.h"
#include "game/view/layer/fight/FightData.h"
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

ModelFight::ModelFight() = default;

ModelFight::~ModelFight() = default;

void ModelFight::clear()
{
    if (fightData)
        fightData->clear();
    fightData = nullptr;
}

void ModelFight::updateExpAndLv(const Value& delta)
{
    const auto user = ModelManager::instance().getModel<ModelUser>();
    exps = Value::list();
    const Value team = delta["avatars"].isRecord() ? user->getEmbattleId() : Value();
    for (const Value& row : team.items())
        for (const Value& id : row.items()) {
            const Value after = delta["avatars"][id];
            const auto hero = after ? user->getAvatarById(id.toText()) : nullptr;
            if (!hero)
                continue;
            const int need = hero->getExpMax();
            const bool isUp = after["lv"].toInt() > hero->lv;
            const int gain = after["exp"].toInt() + (isUp ? need : 0) - hero->exp;
            exps.push(Value::record({ { "id", id }, { "up", isUp ? 1 : 0 }, { "exp", gain },
                { "preexp", hero->exp }, { "premaxexp", need } }));
        }

    const Value exp = delta["exp"];
    const bool isUp = delta["lv"].toInt() > user->lv;
    roleExp = exp.isNone() ? 0 : exp.toInt() + (isUp ? user->getExpMax() : 0) - user->exp;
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
