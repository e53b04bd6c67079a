/*
 * Answers questions about campaign progress, stage drops, relics and limited-time shops from two
 * sources: the player's own attrs and the config tables of gameModel(). Results are worked out
 * afresh on each call, so they follow attrs and serverTime without any cache to refresh. Progress
 * checks compare a stage with the frontier, while the list builders join config rows with ids,
 * indexes or the player's own values. The shop timers share secondsLeft, which takes server times
 * in milliseconds and gives seconds. Of these methods, only setShopRefreshCount writes to attrs.
 */
#include "game/base/Shorthand.h"
#include "game/data/EquipData.h"
#include "game/data/ModelUser.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/shop/MadmanShopData.h"
#include "platform/app/Clock.h"

// A frontier is [chapter id, position in its stage list]: the first stage that is not passed yet.
namespace {

constexpr int kUnlimitedTries = 99;
constexpr int kNormal = 0, kElite = 1;

// The id is the key of the table, not a field of the row, so it is added here. It goes into a copy
// to keep the shared config row as it was. An unknown id gives an empty value.
Value copyWithId(const Value& table, const String& id)
{
    const Value row = table[id];
    if (!row)
        return {};
    const Value copy = row.copyValues();
    copy.set("id", id);
    return copy;
}

// One less than the number in the chapter id, so chapter number 4 gives 3. Comparisons with a
// plain battleId2Int result have to allow for that shift.
int chapterIndex(const Value& frontier) { return ModelPVE::battleId2Int(frontier[0].toText()) - 1; }

// Elite stages list what they drop as [{item id: ...}, ...], the others plainly.
bool isDropped(const Value& combat, const String& itemId, bool isElite)
{
    if (!isElite)
        return combat["show_reward"].holds(itemId);
    for (const Value& entry : combat["advanced_reward"].items())
        if (entry[0].has(itemId))
            return true;
    return false;
}

}

String ModelUser::getUserBattleId() const { return attrs["combat"][0].toText(); }
String ModelUser::getUserAdvancedBattleId() const { return attrs["combat_advanced"][0].toText(); }
int ModelUser::getUserBattleIdIndex() const { return chapterIndex(attrs["combat"]); }
int ModelUser::getUserAdvancedBattleIdIndex() const { return chapterIndex(attrs["combat_advanced"]); }
int ModelUser::getUserCombatIndex() const { return attrs["combat"][1].toInt(); }
int ModelUser::getUserAdvancedCombatIndex() const { return attrs["combat_advanced"][1].toInt(); }

Value ModelUser::getBattleById(const String& battleId) const
{
    return copyWithId(gameModel().cfg_Battle, battleId);
}
Value ModelUser::getCombatById(const String& combatId) const
{
    return copyWithId(gameModel().cfg_Combat, combatId);
}

// The list is sorted by chapter number, so its order does not depend on that of the config keys.
Value ModelUser::getBattles() const
{
    std::vector<Value> chapters;
    for (const String& battleId : gameModel().cfg_Battle.keys()) {
        const Value chapter = getBattleById(battleId);
        chapter.set("index", ModelPVE::battleId2Int(battleId));
        chapters.push_back(chapter);
    }
    std::ranges::stable_sort(chapters, {}, [](const Value& chapter) { return chapter["index"].toInt(); });
    return Value::list(std::move(chapters));
}

// This is the position in the sorted list of getBattles, which need not equal the "index" field
// stored in the chapter. An unknown id gives -1.
int ModelUser::getBattleIndexById(const String& battleId) const
{
    const Value chapters = getBattles();
    for (int index = 0; index < chapters.size(); ++index)
        if (chapters[index]["id"] == battleId)
            return index;
    return -1;
}

int ModelUser::getCombatIndexById(const String& bid, const String& combatId) const
{
    return gameModel().cfg_Battle[bid]["combat"].indexOf(combatId);
}

Value ModelUser::getCombatsByBattleId(const String& battleId) const
{
    const Value combats = Value::list();
    for (const Value& combatId : gameModel().cfg_Battle[battleId]["combat"].items())
        combats.push(getCombatById(combatId.toText()));
    return combats;
}

int ModelUser::getCombatStar(const String& battleId, int type, int index) const
{
    return attrs["combat_info"][battleId][type]["score"][index].toInt();
}

// Counts only the stages that isCombat_B accepts. If the second and fourth stages of a chapter are
// such stages and the fourth is selected, the result is 1. It reads the chapter and the stage from
// battle(), and gives -1 when the selected stage is not among those counted.
int ModelUser::getCombatAdvancedIndex() const
{
    const String selected = battle().select["id"].toText();
    int index = 0;
    for (const Value& combatId : gameModel().cfg_Battle[battle().battleId]["combat"].items()) {
        if (!ModelPVE::isCombat_B(combatId.textView()))
            continue;
        if (combatId == selected)
            return index;
        ++index;
    }
    return -1;
}

int ModelUser::getCombatCountById(const String& battleId, int index) const
{
    const String combatId = gameModel().cfg_Battle[battleId]["combat"][index].toText();
    const Value progress = attrs["combat_info"][battleId];
    // A stage without "res", or a chapter without any stored progress, has no limit to count
    // against.
    if (!gameModel().cfg_Combat[combatId]["res"] || progress.isNone())
        return kUnlimitedTries;
    // The slot in the count list comes from the selection in battle(), so the stage has to be
    // selected before this is asked. With a limit of 5 and 2 tries used, 3 remain; a negative
    // stored count is taken as none used.
    const Value used = progress[kElite]["count"][getCombatAdvancedIndex()];
    return systemConstant("combat_advanced")[0].toInt() - std::max(used.toInt(), 0);
}

bool ModelUser::isCombatPass(const String& bid, const String& cid, int type) const
{
    const Value frontier = attrs[type == kElite ? "combat_advanced" : "combat"];
    const int reached = ModelPVE::battleId2Int(frontier[0].toText()), asked = ModelPVE::battleId2Int(bid);
    // The frontier itself is not passed, hence the strict comparison. With a frontier of chapter
    // 3, position 2, chapters 1 and 2 are passed entirely and chapter 3 at positions 0 and 1.
    return reached > asked || (reached == asked && frontier[1].toInt() > getCombatIndexById(bid, cid));
}

bool ModelUser::isAdvancedBattleOpen() const
{
    // The left side is one less than the chapter number, so the configured chapter must be
    // finished, not just reached. If it is number 3, a frontier in chapter 3 gives 2 and stays
    // closed, and one in chapter 4 gives 3 and opens.
    return getUserBattleIdIndex() >= ModelPVE::battleId2Int(systemConstant("combat_advanced")[10].toText());
}

int ModelUser::getCycleCountById(const String& pid) const { return attrs["cycle_pve_count"][pid].toInt(); }

Value ModelUser::getItemDropOut(const String& itemId) const
{
    // The item's type decides which reward list is searched: avatar fragments are looked up in the
    // elite rewards, other items in the normal ones.
    const bool isElite = EquipData::getType(itemId) == EquipConfig::AVATAR_FRAGMENT;
    std::vector<Value> sources;
    for (const auto& [battleId, chapter] : gameModel().cfg_Battle.entries())
        for (const Value& combat : chapter["combat"].items()) {
            const String combatId = combat.toText();
            if (!ModelPVE::isCombat_B(combatId)
                || !isDropped(gameModel().cfg_Combat[combatId], itemId, isElite))
                continue;
            sources.push_back(
                Value::record({ { "b", getBattleById(battleId.toText()) }, { "c", getCombatById(combatId) },
                    { "type", isElite ? kElite : kNormal }, { "sort", combatId.substr(1) } }));
        }
    // The ids are compared as numbers without their first character, so 9 comes before 10, which a
    // comparison of texts would reverse.
    std::ranges::stable_sort(sources, {}, [](const Value& source) { return source["sort"].toInt(); });
    return Value::list(std::move(sources));
}

Value ModelUser::getUserHorcrux() const
{
    std::vector<Value> relics;
    for (const auto& [relicId, own] : attrs["horcrux"].entries()) {
        const Value row = gameModel().getHorcrux(relicId.toText());
        // A relic that the config does not know is left out, as there would be no row to put the
        // player's values on.
        if (row.isNone())
            continue;
        for (const char* field : { "exp", "lv", "star", "unlock" })
            row.set(field, own[field]);
        relics.push_back(row);
    }
    std::ranges::stable_sort(relics, {}, [](const Value& relic) { return relic["index"].toInt(); });
    return Value::list(std::move(relics));
}

Value ModelUser::getMadmanShopList() const
{
    const Value offers = Value::list();
    for (const auto& [position, offer] : attrs["madman_shop"]["god"].entries()) {
        const auto goods = make<MadmanShopData>();
        goods->setGoods(position.toInt(), offer);
        offers.push(Value::owning(goods));
    }
    return offers;
}

// A missing start counts as now and leaves the full time, and a start in the future counts as no
// time passed. 60 minutes begun 600,000 ms ago leave 3600 - 600 = 3000 seconds. The result turns
// negative once the time is over, so callers test for more than 0.
int ModelUser::secondsLeft(double minutes, const Value& since) const
{
    const int passed = numberToInt((gameModel().serverTime - since.toNumber(gameModel().serverTime)) / 1000);
    return numberToInt(minutes * 60) - std::max(passed, 0);
}

int ModelUser::computeMadmanShopLeaveTime() const
{
    const Value opened = attrs["madman_shop"]["madman_time"];
    return opened ? secondsLeft(systemConstant("god")["params"][4].toNumber(0), opened) : 0;
}

bool ModelUser::isCanShowMadmanShop() const
{
    const int left = computeMadmanShopLeaveTime();
    return left == kStaysForGood || left > 0;
}

// The result is 0 when the shop is shut, the seconds left during a visit, or kStaysForGood.
// "unlock_lv" holds the player level first and the VIP level second, and both must be reached.
int ModelUser::computeRandomShopLeaveTime(const String& type) const
{
    const Value visit = attrs["shop"][type];
    const Value config = gameModel().cfg_Shop[type];
    const Value needed = config["unlock_lv"];
    if (visit.isNone() || needed.isNone() || !gameModel().getIsVip() || vip_Lv < needed[1].toInt()
        || lv < needed[0].toInt())
        return 0;
    // A visit that has a start time is answered by its timer, even for a player whose VIP level
    // would keep the shop for good.
    if (const Value since = visit["st"])
        return secondsLeft(config["duration"].toNumber(0), since);
    const Value settles = config["vip_no_duration"];
    return !settles.isNone() && vip_Lv >= settles.toInt() ? kStaysForGood : 0;
}

bool ModelUser::isCanShowRandomShop(const String& type) const
{
    const int left = computeRandomShopLeaveTime(type);
    return left == kStaysForGood || left > 0;
}

int ModelUser::getShopRefreshCount(const String& type) const { return attrs["shop"][type]["n"].toInt(); }

// Missing records are created from the outside in, so that the count has a place to be stored in.
void ModelUser::setShopRefreshCount(int count, const String& type)
{
    if (!attrs["shop"].isRecord())
        attrs.set("shop", Value::record());
    if (!attrs["shop"][type].isRecord())
        attrs["shop"].set(type, Value::record());
    attrs["shop"][type].set("n", count);
}

int ModelUser::getShopRefreshCost(const String& type) const
{
    const Value prices = gameModel().cfg_Shop[type]["refresh_price"][1];
    // Each refresh moves one price further, and the last price holds from then on. With prices 10,
    // 20 and 50 and five refreshes done, the index is min(5, 2) = 2 and the cost 50.
    return prices[std::min(getShopRefreshCount(type), prices.size() - 1)].toInt();
}

String ModelUser::getShopRefreshCostType(const String& type) const
{
    return gameModel().cfg_Shop[type]["refresh_price"][0].toText();
}

double ModelUser::getShopRefreshTime(const String& type) const
{
    return attrs["shop"][type]["t"].toNumber(0);
}

// Gives seconds. If the due hour is the current one or already past, the next day's is meant: at
// 21:30 with 9 due, 24 - 21 + 9 = 12 hours, less 30 minutes, makes 41,400 seconds. Seconds of the
// running minute are not taken off, so the result can be up to 59 too high.
double ModelUser::getShopRefreshTimeNext(const String& type) const
{
    const int due = Tools::getTimeByHours(gameModel().cfg_Shop[type]["refresh_time"]);
    const CalendarTime now = Clock::calendar(gameModel().serverTime);
    const int hours = now.hour < due ? due - now.hour : 24 - now.hour + due;
    return (hours * 60 - now.minute) * 60;
}
