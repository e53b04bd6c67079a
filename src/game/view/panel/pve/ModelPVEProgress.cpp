/*
 * Measures progress by comparing a stage's chapter number and slot with those of the frontier in
 * the given mode; the passed, open and frontier checks are readings of that one comparison. Stars
 * and tries are stored for big stages alone, so getBattleInfoByID spreads them to one entry for
 * each slot. getCombatStarAndCount picks a stage's entry by its slot, and getCombatInfoByID joins
 * it with the stage's place into the record that the card works on.
 */
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/pve/ModelPVE.h"

#include <compare>

namespace {

// Where a stage lies, seen from the frontier. Unordered for an unknown stage and a mode without a frontier.
std::partial_ordering againstFrontier(const ModelPVE& pve, const String& combatId, int mode)
{
    const Value place = pve.getBattleIDByCombatIdIndex(combatId), frontier = pve.getUserBattleId(mode);
    if (!place || !frontier)
        return std::partial_ordering::unordered;
    // The chapter decides first and the slot only within it: (2, 9) lies before (3, 0).
    return std::pair(ModelPVE::battleId2Int(place["battle_id"].textView()), place["index"].toInt())
        <=> std::pair(frontier["battle_Index"].toInt(), frontier["combat_Index"].toInt());
}

const char* starsField(int mode)
{
    return mode == ModelPVE::ADVANCED ? "advanced_score_arr" : "normal_score_arr";
}

}

Value ModelPVE::getUserBattleId(int mode) const
{
    if (mode != NORMAL && mode != ADVANCED)
        return {};
    // Stored as chapter id and slot: ["B03", 4] gives battle_Index 3, combat_Index 4 and the fifth
    // stage of that chapter as combat_ID.
    const Value frontier = userModel().attrs[mode == ADVANCED ? "combat_advanced" : "combat"];
    const String chapter = frontier[0].toText();
    const Value row = gameModel().cfg_Battle[chapter];
    return Value::record({ { "battle_ID", chapter }, { "battle_Index", battleId2Int(chapter) },
        { "combat_Index", frontier[1].toInt() },
        { "combat_ID", row.isNone() ? Value("") : row["combat"][frontier[1].toInt()] } });
}

bool ModelPVE::checkBattleIdIsFinished(const String& battleId, int mode) const
{
    // The frontier's own chapter is not finished yet, hence the strict comparison.
    return battleId2Int(battleId) < getUserBattleId(mode)["battle_Index"].toInt();
}

bool ModelPVE::checkBattleCanChange(const String& battleId, int mode) const
{
    const int number = battleId2Int(battleId);
    // An id without a number gives 0 and is refused. The frontier's own chapter may be entered;
    // for the elite mode the same chapter must also be finished in the normal one.
    return number > 0 && number <= getUserBattleId(mode)["battle_Index"].toInt()
        && (mode != ADVANCED || checkBattleIdIsFinished(battleId, NORMAL));
}

bool ModelPVE::checkCombatIdIsPass(const String& combatId, int mode) const
{
    // An unordered result is neither less nor equal, so an unknown stage or a mode without a
    // frontier gives false here and in the two checks like it.
    return std::is_lt(againstFrontier(*this, combatId, mode));
}

bool ModelPVE::checkCombatIsPassByCombatId(const String& combatId, int mode) const
{
    return std::is_lteq(againstFrontier(*this, combatId, mode));
}

bool ModelPVE::checkCombatIdIsOpen(const String& combatId, int mode) const
{
    return checkCombatIsPassByCombatId(combatId, mode)
        && (mode != ADVANCED || userModel().isAdvancedBattleOpen());
}

bool ModelPVE::isFrontier(const String& combatId) const
{
    return std::is_eq(againstFrontier(*this, combatId, type));
}

Value ModelPVE::getBattleInfoByID(const String& battleId, int includeUserData) const
{
    const Value row = gameModel().cfg_Battle[battleId];
    if (!row) {
        Tools::debug({ "no chapter", battleId });
        return {};
    }
    const Value info = Value::record({ { "battle_id", battleId } });
    for (const char* field : { "name", "desc", "unlock_lv", "combat" })
        info.set(field, row[field]);
    // Without a campaign mode the caller gets the config fields alone, with no lists of stars or
    // tries.
    if (includeUserData != NORMAL && includeUserData != ADVANCED)
        return info;

    const Value progress = userModel().attrs["combat_info"][battleId][includeUserData];
    const Value stars = Value::list(), tries = Value::list();
    int big = 0;
    for (const Value& combatId : row["combat"].items()) {
        // The saved lists have entries for big stages alone, and big steps through them. Slots
        // small, big, small, big with scores [3, 2] become [none, 3, none, 2].
        const bool isCounted = progress && isCombat_B(combatId.textView());
        stars.push(isCounted ? progress["score"][big] : Value());
        tries.push(isCounted ? progress["count"][big].toInt() : 0);
        big += isCounted;
    }
    info.set(starsField(includeUserData), stars);
    if (includeUserData == ADVANCED)
        info.set("advanced_count_arr", tries);
    return info;
}

Value ModelPVE::getCombatInfoByID(const String& combatId, int mode) const
{
    const Value stage = userModel().getCombatById(combatId);
    if (!stage) {
        Tools::debug({ "no stage", combatId });
        return {};
    }
    const Value place = getBattleIDByCombatIdIndex(combatId);
    stage.set("battle", place);
    stage.set("battleId", place["battle_id"]);
    stage.set("index", place["index"]);
    // The mode is part of the key, which keeps the normal and the elite record of one stage apart.
    stage.set("only_key", place["battle_id"].toText() + "_" + combatId + "_" + std::to_string(mode));
    stage.set("type_key", mode);
    // Slot and origin are defaults here; PanelCombatInfo puts its own values over them.
    stage.set("select_key", 0);
    stage.set("from_key", FROM_NULL);
    // Adds the star, and for the elite mode the tries used; for a mode outside the campaign there
    // is nothing to add.
    for (const auto& [field, value] : getCombatStarAndCount(combatId, mode).entries())
        stage.set(field, value);
    return stage;
}

Value ModelPVE::getDefaultSelectCombatData(const String& battleId) const
{
    const bool isFinished = checkBattleIdIsFinished(battleId, type);
    const Value frontier = getUserBattleId(type)["combat_ID"];
    // A finished chapter offers its first big stage, another one the frontier's stage. A chapter
    // beyond the frontier matches nothing and gives none.
    for (const Value& id : gameModel().cfg_Battle[battleId]["combat"].items())
        if (isFinished ? isCombat_B(id.textView()) : id == frontier)
            return getCombatInfoByID(id.toText(), type);
    return {};
}

Value ModelPVE::getCombatStarAndCount(const String& combatId, int mode) const
{
    const Value result = Value::record(), place = getBattleIDByCombatIdIndex(combatId);
    if (!place || (mode != NORMAL && mode != ADVANCED))
        return result;
    const Value chapter = getBattleInfoByID(place["battle_id"].toText(), mode);
    // The chapter's lists have one entry for each slot, so the stage's index fits them without
    // counting big stages.
    result.set("star", chapter[starsField(mode)][place["index"]]);
    if (mode == ADVANCED)
        result.set("advanced_count", chapter["advanced_count_arr"][place["index"]]);
    return result;
}

int ModelPVE::getLastCount(const String& combatId, int mode) const
{
    const int used = getCombatStarAndCount(combatId, mode)["advanced_count"].toInt();
    // With 3 tries a day and 2 used, 1 is left. A negative count is taken as 0, so that it can't
    // raise the result above the daily number; the result itself may fall below 0, and callers
    // have to test for that.
    return systemConstant("combat_advanced")[0].toInt() - std::max(used, 0);
}

bool ModelPVE::checkFullStarPass(const String& battleId, int mode) const
{
    const Value chapter = getBattleInfoByID(battleId, mode);
    // Stages that are not big carry no stars and are passed over, as they would otherwise keep a
    // chapter from being full.
    for (const auto& [index, id] : chapter["combat"].entries())
        if (isCombat_B(id.textView()) && chapter[starsField(mode)][index].toInt() != kAllStars)
            return false;
    // An unknown chapter has no stages to fail the loop, so it is turned down here.
    return !chapter.isNone();
}

bool ModelPVE::checkHadGetGift(const String& battleId, int mode) const
{
    return userModel().attrs["combat_star_reward"][mode].holds(battleId);
}

bool ModelPVE::checkCombatIsInActivity(const String& combatId, int mode, std::string_view key) const
{
    const ModelGame& game = gameModel();
    const auto instant = [&](const char* field) {
        return Tools::getDate(game.cfg_PloySystemSimple[key][field].toNumber(0), true).dateMs();
    };
    // The start belongs to the activity, the end does not. The stage must be passed as well; being
    // the frontier is not enough.
    return instant("start_time") <= game.serverTime && game.serverTime < instant("end_time")
        && checkCombatIdIsPass(combatId, mode);
}

double ModelPVE::getActivityCount(std::string_view id, std::string_view key) const
{
    // The factor applies to the id "energy" alone and is 1 if the config gives none; for other ids
    // the result is 1.
    const Value factor = gameModel().cfg_PloySystemSimple[key]["energy"];
    return id == "energy" ? factor.toNumber(1) : 1; // 0 makes it free.
}
