#include "game/view/panel/horcrux/ModelHorcrux.h"

#include "game/data/ModelUser.h"
#include "game/manager/ModelManager.h"
#include "game/view/layer/game/ModelGame.h"

namespace {

constexpr std::string_view kRelics[] = { "H01", "H11", "H21", "H31", "H41" };

void addTo(const Value& sum, const Value& stat, double bonus)
{
    sum.set(stat, sum[stat].toNumber(0) + std::ceil(bonus));
}

}

Value ModelHorcrux::getTotalAttributes() const
{
    const Value sum = Value::record();
    const auto game = ModelManager::instance().getModel<ModelGame>();
    const auto user = ModelManager::instance().getModel<ModelUser>();
    if (!game || !user)
        return sum;
    const Value factors = game->cfg_SystemSimple["hor"]["lv_attr"];
    const Value relics = user->attrs["horcrux"];
    for (const std::string_view id : kRelics) {
        const Value row = game->cfg_Horcrux[id];
        const Value relic = relics[id];
        if (row.isNone() || relic.isNone())
            continue;
        const double factor = factors[relic["lv"].toInt() - 1].toNumber(0);
        const Value base = row["attrs"];
        const Value unlockLevels = row["unlock_lv"];
        if (user->lv >= unlockLevels[0].toInt()) {
            for (const auto& [stat, value] : base.entries())
                addTo(sum, stat, value.toNumber(0) * factor);
        }
        if (user->lv >= unlockLevels[1].toInt()) {
            for (const auto& [stat, value] : relic["wash_add"].entries())
                addTo(sum, stat, std::min(value.toNumber(0), std::ceil(base[stat].toNumber(0) * factor)));
        }
    }
    return sum;
}
