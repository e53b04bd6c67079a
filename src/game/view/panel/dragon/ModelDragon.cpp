#include "game/view/panel/dragon/ModelDragon.h"

#include "game/data/ModelUser.h"
#include "game/data/WarriorData.h"
#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/manager/ModelManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"

namespace {

// Levels beyond the table go on with its highest.
double slotFactor(const Value& factors, int lv)
{
    if (const Value factor = factors[lv]; !factor.isNone())
        return factor.toNumber(0);
    int highest = std::numeric_limits<int>::min();
    double factor = 1;
    for (const auto& [level, value] : factors.entries()) {
        if (level.toInt() > highest) {
            highest = level.toInt();
            factor = value.toNumber(0);
        }
    }
    return factor;
}

}

Attributes ModelDragon::getAttributes(const String& job, int) const
{
    const auto game = ModelManager::instance().getModel<ModelGame>();
    const auto user = ModelManager::instance().getModel<ModelUser>();
    Attributes sum;
    if (!game || !user)
        return sum;
    const Value factors = game->cfg_SystemSimple["dragon"]["attr_up"];
    for (const auto& [id, slots] : user->attrs["dragon"].entries()) {
        const Value row = game->cfg_Dragon[id];
        if (row["add_index"].textView() != job)
            continue;
        const Value stats = row["attr"];
        for (int i = 0; i < std::min(slots.size(), stats.size()); ++i) {
            const Value slot = slots[i];
            if (slot["is_unlock"].toInt() != 1)
                continue;
            Attributes bonus(stats[i]);
            bonus.mulNoAdd(slotFactor(factors, slot["lv"].toInt()), /*include1*/ false);
            sum.add(bonus);
        }
    }
    Attributes result = sum;
    for (const auto& [name, stat] : std::span(Attributes::stats()).first(Attributes::kPrimaryCount)) {
        if (sum.*stat != 0)
            result.merge(sum.*stat, WarriorData::getQuality(job, name), /*include1*/ false);
    }
    return std::move(result.ceil());
}

Value ModelDragon::getDragonMcName(const String& id) const
{
    const auto game = ModelManager::instance().getModel<ModelGame>();
    const Value row = game ? game->cfg_Dragon[id] : Value();
    if (row.isNone())
        return {};
    const Value res = row["res"];
    return res ? res : Value(id);
}

String ModelDragon::getDragonName(const String& id) const
{
    const auto game = ModelManager::instance().getModel<ModelGame>();
    const Value row = game->cfg_Dragon[id];
    return row ? Tools::getLanguageStr(row["dragon_name"]) : id;
}

double ModelDragon::getLvExp(int lv) const
{
    const Value config = ModelManager::instance().getModel<ModelGame>()->cfg_SystemSimple["dragon"];
    const Value need = config["up_exp"][std::to_string(lv + 1)];
    if (!need.isNone())
        return need.toNumber(0);
    const Value curve = config["exp_config"];
    return curve[0].toNumber(0) * lv * lv + curve[1].toNumber(0) * lv + curve[2].toNumber(0);
}

bool ModelDragon::checkHaveDragonStuff() const
{
    const auto game = ModelManager::instance().getModel<ModelGame>();
    for (const auto& [id, count] : ModelManager::instance().getModel<ModelUser>()->bag.entries())
        if (count.toInt() != 0 && game->cfg_Consumables[id]["effect"][0] == "dragon")
            return true;
    return false;
}

void ModelDragon::checkTag() const
{
    const auto user = ModelManager::instance().getModel<ModelUser>();
    const auto isHungry = [&](const Value& slot) {
        return slot["is_unlock"].toInt() == 1 && slot["lv"].toInt() <= user->lv / 10.0
            && slot["exp"].toNumber(0) < getLvExp(slot["lv"].toInt());
    };
    bool canFeed = false;
    if (checkHaveDragonStuff())
        for (const auto& [id, slots] : user->attrs["dragon"].entries())
            for (const Value& slot : slots.items())
                canFeed = canFeed || isHungry(slot);
    DispatchManager::instance().dispatch(
        MainEvent::UPDATE_TAG, Value::record({ { "id", "dragon_tag" }, { "tag", canFeed } }));
}
