/*
 * Works out the costs and limits of a battle from its stage record, the mode in ModelPVE and the
 * elite entries of the system constants. checkEnergy() and checkTries() decide whether it may
 * start, while shownEnergy() gives the figure for display and rounds differently from leftOver(),
 * on which checkEnergy() rests.
 */
#include "game/view/panel/pve/StageRules.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/pve/ModelPVE.h"

namespace {

constexpr const char* kSale = "battle_energy";
constexpr int kNoMoreEnergyText = 21542, kNoTriesText = 10059;

double saleFactor(const Value& stage)
{
    return StageRules::isOnSale(stage) ? model<ModelPVE>().getActivityCount("energy", kSale) : 1;
}

// After the battle. Dungeons count their runs in place of energy.
double leftOver(const Value& stage)
{
    const ModelPVE& pve = model<ModelPVE>();
    if (pve.type == ModelPVE::GRAVE)
        return pve.cycleSel["max_count"].toNumber(0)
            - userModel().getCycleCountById(pve.cycleSel["id"].toText());
    // The elite factor applies in ADVANCED mode only, and the product is not cut to a whole
    // number.
    const double factor = pve.type == ModelPVE::ADVANCED ? StageRules::elite(StageRules::Elite::Energy) : 1;
    return userModel().getEnergy() - stage["energy"].toNumber(0) * factor * saleFactor(stage);
}

}

double StageRules::elite(Elite entry)
{
    return systemConstant("combat_advanced")[static_cast<int>(entry)].toNumber(0);
}

int StageRules::scaledIfElite(const Value& amount, Elite factor)
{
    return numberToInt(
        amount.toNumber(0) * (model<ModelPVE>().type == ModelPVE::ADVANCED ? elite(factor) : 1));
}

bool StageRules::isOnSale(const Value& stage)
{
    const ModelPVE& pve = model<ModelPVE>();
    return pve.checkCombatIsInActivity(stage["id"].toText(), pve.type, kSale);
}

int StageRules::shownEnergy(const Value& stage)
{
    // Cut twice: 5 energy at an elite factor of 1.5 gives 7, and a sale at 0.5 makes that 3.
    return numberToInt(scaledIfElite(stage["energy"], Elite::Energy) * saleFactor(stage));
}

int StageRules::lowestVipLevelWith(std::string_view privilege)
{
    std::optional<int> lowest;
    // The rows may come in any order. If no level has the privilege the result is 0.
    for (const auto& [level, row] : gameModel().cfg_Vip.entries())
        if (row[privilege] == 1)
            lowest = std::min(level.toInt(), lowest.value_or(level.toInt()));
    return lowest.value_or(0);
}

int StageRules::countHeroes(const Value& lineUp) { return lineUp[0].size() + lineUp[1].size(); }

int StageRules::sumPower(const Value& lineUp)
{
    // Ids for which the user has no hero add nothing. The sum is cut once, at the end.
    double power = 0;
    for (const Value& row : lineUp.items())
        for (const Value& id : row.items())
            if (const auto hero = userModel().getAvatarById(id.toText()))
                power += hero->power();
    return numberToInt(power);
}

bool StageRules::checkEnergy(const Value& stage)
{
    // Cutting towards zero forgives a shortfall of less than one: 3 energy against a cost of 3.75
    // leaves -0.75, which becomes 0 and passes.
    if (std::trunc(leftOver(stage)) >= 0)
        return true;
    // Only a player who can still buy energy gets the BREAK_ENERGY event.
    if (userModel().attrs["energy_buy"].toInt() >= userModel().getEnergyBuyMax())
        toast(kNoMoreEnergyText);
    else
        announce(MainEvent::BREAK_ENERGY);
    return false;
}

bool StageRules::checkTries(const Value& stage)
{
    const ModelPVE& pve = model<ModelPVE>();
    // Only the elite mode limits tries; in other modes the count is not even looked up.
    if (pve.type != ModelPVE::ADVANCED || pve.getLastCount(stage["id"].toText(), pve.type) > 0)
        return true;
    toast(kNoTriesText);
    return false;
}
