#include "game/view/panel/pve/ModelPVE.h"

#include "game/data/ModelUser.h"
#include "game/manager/ModelManager.h"
#include "game/view/layer/game/ModelGame.h"

namespace {

const ModelGame& game() { return *ModelManager::instance().getModel<ModelGame>(); }
const ModelUser& user() { return *ModelManager::instance().getModel<ModelUser>(); }

}

void ModelPVE::clear() { type = NORMAL; }

int ModelPVE::battleId2Int(std::string_view battleId)
{
    const auto digit = [&](size_t position) {
        const char letter = position < battleId.size() ? battleId[position] : '0';
        return letter >= '0' && letter <= '9' ? letter - '0' : 0;
    };
    return 10 * digit(1) + digit(2);
}

bool ModelPVE::isCombat_B(std::string_view combatId) { return combatId.find("C1") != std::string_view::npos; }

Value ModelPVE::getUserBattleId(int mode) const
{
    if (mode != NORMAL && mode != ADVANCED)
        return {};
    const Value frontier = user().attrs[mode == ADVANCED ? "combat_advanced" : "combat"];
    const String chapter = frontier[0].toText();
    const Value row = game().cfg_Battle[chapter];
    return Value::record({ { "battle_ID", chapter }, { "battle_Index", battleId2Int(chapter) },
        { "combat_Index", frontier[1].toInt() },
        { "combat_ID", row.isNone() ? Value("") : row["combat"][frontier[1].toInt()] } });
}

bool ModelPVE::checkBattleIsOpen(const String& battleId) const
{
    const Value row = game().cfg_Battle[battleId];
    return row && row["unlock_lv"].toInt() <= user().lv;
}

bool ModelPVE::checkCombatIdIsPass(const String& combatId, int mode) const
{
    const Value place = getBattleIDByCombatIdIndex(combatId);
    return place && user().isCombatPass(place["battle_id"].toText(), combatId, mode);
}

Value ModelPVE::getBattleIDByCombatIdIndex(const String& combatId) const
{
    for (const auto& [battleId, chapter] : game().cfg_Battle.entries())
        if (const int index = chapter["combat"].indexOf(combatId); index >= 0)
            return Value::record({ { "battle_id", battleId }, { "index", index } });
    return {};
}

Value ModelPVE::getBattleInfoByID(const String& battleId, int includeUserData) const
{
    const Value row = game().cfg_Battle[battleId];
    if (!row)
        return {};
    const Value info = Value::record({ { "battle_id", battleId } });
    for (const char* field : { "name", "desc", "unlock_lv", "combat" })
        info.set(field, row[field]);
    if (includeUserData != NORMAL && includeUserData != ADVANCED)
        return info;

    const Value progress = user().attrs["combat_info"][battleId][includeUserData];
    const Value stars = Value::list(), tries = Value::list();
    int big = 0;
    for (const Value& combatId : row["combat"].items()) {
        const bool isCounted = progress && isCombat_B(combatId.textView());
        stars.push(isCounted ? progress["score"][big] : Value());
        tries.push(isCounted ? progress["count"][big].toInt() : 0);
        big += isCounted;
    }
    info.set(includeUserData == ADVANCED ? "advanced_score_arr" : "normal_score_arr", stars);
    if (includeUserData == ADVANCED)
        info.set("advanced_count_arr", tries);
    return info;
}

String ModelPVE::getPreBattleId(const String& battleId)
{
    const int number = std::max(battleId2Int(battleId) - 1, 1);
    return (number < 10 ? "B0" : "B") + std::to_string(number);
}

int ModelPVE::getStarIndexByBattleId(const String& battleId, const String& combatId) const
{
    int big = 0;
    for (const Value& id : game().cfg_Battle[battleId]["combat"].items()) {
        if (!isCombat_B(id.textView()))
            continue;
        if (id == combatId)
            return big;
        ++big;
    }
    return 0;
}
