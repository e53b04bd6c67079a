/*
 * Estimates the gold and relic money of a mining trip from three teams and the duration chosen in
 * ModelGraveOre. The summed team powers, capped, are raised to a power and multiplied by a
 * quadratic in the minutes.
 */
#include "game/view/panel/pve/MineYield.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/utils/RangeKeys.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/graveore/ModelGraveOre.h"
#include "game/view/panel/pve/StageRules.h"

int MineYield::getTeamLvStandard()
{
    return entryInRange(systemConstant("grave")["teamlv_standard"], userModel().lv).toInt();
}

MineYield MineYield::of(const Value& teams)
{
    const Value terms = systemConstant("grave");
    const String& duration = model<ModelGraveOre>().currentId;
    MineYield yield { .standard = getTeamLvStandard() };
    const double most
        = (1 + gameModel().getVip(userModel().vip_Lv)["grave_standard"].toNumber(0)) * yield.standard;
    double counted = 0;
    for (size_t team = 0; team < yield.powers.size(); ++team) {
        yield.powers[team] = StageRules::sumPower(teams[team]);
        // With a standard of 1000 and a VIP bonus of 0.2, a team of 1500 counts as 1200 and one of
        // 900 as 900; powers keeps the uncapped sums.
        counted += std::trunc(std::min<double>(yield.powers[team], most));
    }

    const Value curve = terms["detail"][duration];
    const double minutes = Value(duration).toInt();
    const double base = std::pow(counted, terms["output_base"].toNumber(0))
        * (curve[1].toNumber(0) * minutes * minutes + curve[2].toNumber(0) * minutes + curve[3].toNumber(0));
    yield.isDoubled = userModel().attrs["grave_use_count"][duration].toInt() < terms["output_double"].toInt();
    const auto amount = [&](const char* currency) {
        // Rounds up before doubling: 10.2 becomes 11 and then 22, not 21.
        return numberToInt(
            std::ceil(base * terms["output_type"][currency].toNumber(0)) * (yield.isDoubled ? 2 : 1));
    };
    yield.gold = amount("gold");
    yield.relicMoney = amount("horcrux_money");
    return yield;
}
