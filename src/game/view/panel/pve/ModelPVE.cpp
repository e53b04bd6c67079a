/*
 * Looks up chapters and stages in the battle table of the game's config. Chapters are ordered by
 * the number in their id and stages by their slot in the chapter's "combat" list. The first, last
 * and highest reachable chapter come from sortCfgBattleId, which sorts the table anew at each
 * call. The checks then compare plain numbers from battleId2Int, so an id that is not in the table
 * can still be placed before or after the real ones.
 */
#include "game/view/panel/pve/ModelPVE.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/value/Sort.h"

namespace {

const Value& chapters() { return gameModel().cfg_Battle; }

// Pads to two digits, as battleId2Int reads just two: 9 gives "B09" and 12 gives "B12".
String chapterId(int number) { return (number < 10 ? "B0" : "B") + std::to_string(number); }

}

void ModelPVE::clear()
{
    type = m_pre_select_type = NORMAL;
    m_map_mc = m_changeToMap = false;
    currentItem = {};
    resetValue();
}

void ModelPVE::resetValue()
{
    pveFrom = FROM_PVE;
    m_playStarMc = m_isMoved = m_backFromBattle = m_isPlayMc = false;
}

Value ModelPVE::getCurrentTeamIds(bool isUpdate)
{
    // The stored line-up stays until it is emptied or an update is asked for; a change of type
    // alone does not refresh it.
    if (isUpdate || currentItem.isNone())
        currentItem = userModel().getCurrentTeamIds(type);
    return currentItem;
}

int ModelPVE::battleId2Int(std::string_view battleId)
{
    // A missing character or one that is no digit counts as 0, so an empty id gives 0 and lies
    // before chapter 1.
    const auto digit = [&](size_t position) {
        const char letter = position < battleId.size() ? battleId[position] : '0';
        return letter >= '0' && letter <= '9' ? letter - '0' : 0;
    };
    return 10 * digit(1) + digit(2);
}

bool ModelPVE::isCombat_B(std::string_view combatId) { return combatId.find("C1") != std::string_view::npos; }

String ModelPVE::getPreBattleId(const String& battleId)
{
    // "B10" gives "B09"; "B01" would give 0 and is held at 1.
    return chapterId(std::max(battleId2Int(battleId) - 1, 1));
}

String ModelPVE::getAfterBattleId(const String& battleId) const
{
    // The number of chapters serves as the last chapter's number, which needs ids that run from 1
    // without gaps.
    return chapterId(std::min(battleId2Int(battleId) + 1, chapters().size()));
}

String ModelPVE::getMaxBattleId() const
{
    const Value sorted = sortCfgBattleId();
    return sorted[sorted.size() - 1]["battle_id"].toText();
}

String ModelPVE::getMaxBattleIdByLv() const
{
    String reached;
    for (const Value& chapter : sortCfgBattleId().items()) {
        // Stops at the first locked chapter, even if a later one asks for less. With unlock levels
        // 1, 10 and 20, a player of level 15 gets the second.
        if (!checkBattleIdIsOpenByLv(chapter["battle_id"].toText()))
            break;
        reached = chapter["battle_id"].toText();
    }
    return reached;
}

Value ModelPVE::sortCfgBattleId() const
{
    const Value sorted = Value::list();
    for (const String& id : chapters().keys())
        sorted.push(Value::record({ { "index", battleId2Int(id) }, { "battle_id", id } }));
    sortBy(sorted, { { "index", SortAs::Number } });
    return sorted;
}

Value ModelPVE::getBattleInfoFromCfg() const
{
    const Value rows = Value::list();
    for (const Value& chapter : sortCfgBattleId().items()) {
        // Index and battleId are set on the copy, to keep them out of the config's own row.
        const Value row = chapters()[chapter["battle_id"]].copyValues();
        row.set("index", chapter["index"]);
        row.set("battleId", chapter["battle_id"]);
        rows.push(row);
    }
    return rows;
}

Point ModelPVE::getBattleCfgPosByBattleId(const String& battleId) const
{
    const Value pos = chapters()[battleId]["pos"];
    return { pos[0].toNumber(0), pos[1].toNumber(0) };
}

Value ModelPVE::getBattleIDByCombatIdIndex(const String& combatId) const
{
    const Value stage = combatId;
    // The first chapter that lists the stage wins.
    for (const auto& [battleId, chapter] : chapters().entries())
        if (const int index = chapter["combat"].indexOf(stage); index >= 0)
            return Value::record({ { "battle_id", battleId }, { "index", index } });
    return {};
}

String ModelPVE::getCombatIdByBattleAndIndex(const String& battleId, int index) const
{
    return chapters()[battleId]["combat"][index].toText();
}

int ModelPVE::getStarIndexByBattleId(const String& battleId, const String& combatId) const
{
    // Tested first, because the count in getIndexByBigCombat runs on to the chapter's last big
    // stage when it does not meet the id.
    if (!chapters()[battleId]["combat"].holds(combatId))
        return 0;
    return std::max(getIndexByBigCombat(combatId, battleId), 0);
}

int ModelPVE::getIndexByBigCombat(const String& combatId, const String& battleId) const
{
    if (!isCombat_B(combatId) || !gameModel().cfg_Combat.has(combatId))
        return -1;
    const Value chapter = battleId.empty() ? getBattleIDByCombatIdIndex(combatId)["battle_id"] : battleId;
    int position = -1;
    for (const Value& id : chapters()[chapter]["combat"].items()) {
        // Adds 1 for a big stage and 0 for another. In a chapter of small, big, small, big, the
        // last one goes through -1, 0, 0 and ends at 1.
        position += isCombat_B(id.textView());
        if (id.textView() == combatId)
            break;
    }
    return position;
}

bool ModelPVE::checkBattleIdIsFirst(const String& battleId) const
{
    return sortCfgBattleId()[0]["index"] == battleId2Int(battleId);
}

bool ModelPVE::checkBattleIdIsEnd(const String& battleId) const
{
    return battleId2Int(battleId) == battleId2Int(getMaxBattleId());
}

bool ModelPVE::checkBattleIdIsMaxAtAll(const String& battleId) const
{
    return battleId2Int(battleId) > battleId2Int(getMaxBattleId());
}

bool ModelPVE::checkBattleIdIsMax(const String& battleId) const
{
    // When the level reaches no chapter the right side is 0, and the answer is true for any id.
    return battleId2Int(battleId) >= battleId2Int(getMaxBattleIdByLv());
}

bool ModelPVE::checkBattleIdIsOpenByLv(const String& battleId) const
{
    const Value row = chapters()[battleId];
    return row && row["unlock_lv"].toInt() <= userModel().lv;
}
