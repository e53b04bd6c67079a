/*
 * Builds the rows that the quest lists show, from the configuration tables and the user's records.
 * mainRows() and dailyRows() gather one row for each quest on offer, sort them by index so that
 * claimable ones come forward, and number them last. The small functions at the top decide what is
 * on offer and how a row is worded and placed. Times of day come from the server's time, turned
 * into an hour by Clock.
 */
#include "game/view/panel/task/ModelTask.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/data/StageKey.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/app/Clock.h"
#include "platform/value/Sort.h"

#include <optional>

namespace {

constexpr int kBehindComplete = 20; // Added to the place of a step that is still open.
constexpr const char* kMeals[] { ModelTask::LUNCH, ModelTask::SUPPER, ModelTask::MIDNIGHT_FOOD };

// A stage key leads to its combat in two steps: the chapter's list gives the combat's id at that
// index, and the id gives the entry.
Value stageOf(const Value& key)
{
    const StageKey stage = StageKey::parse(key.toText());
    return gameModel().cfg_Combat[gameModel().cfg_Battle[stage.chapter]["combat"][stage.index]];
}

// Nothing when the tables lack the place that it names.
std::optional<String> goalText(const String& kind, const Value& info, const Value& need, int count)
{
    // The prefix also covers the kinds that end in _times and _advanced, so they share one wording
    // rule.
    const bool isStage = kind.starts_with(ModelTask::COMBAT_MAIN);
    if (isStage || kind.starts_with(ModelTask::BATTLE_MAIN)) {
        const Value place = isStage ? stageOf(need[0]) : gameModel().cfg_Battle[need[0]];
        if (place.isNone())
            return {};
        return msg(info, { place["name"], count });
    }
    if (kind == ModelTask::AVATAR_UNLOCK)
        return msg(info, { Tools::getName(need[0].toText()) });
    if (kind == ModelTask::AVATAR_NUM_RANK) {
        const Value rank = systemConstant("rank_name")[need[0]]; // A message's id, or the name itself.
        return msg(info, { rank.toInt() ? msg(rank) : rank.toText(), count });
    }
    return msg(info, { count });
}

// None means that the player has no record of the quest, 1 that it is claimed. 0 leaves the choice
// of row to the kind, and another value gives a plain row in its place.
Value claimStateOf(const String& kind)
{
    return userModel().attrs["everyday_task"][kind][ModelTask::kIsClaimed];
}

bool isForVips(const Value& kind) { return kind == ModelTask::MON_CARD || kind == ModelTask::VIP_SWEEP; }

// unlock_lv holds the player's level and then the VIP level; the second counts only for the VIP
// kinds.
bool isDailyOnOffer(const String& kind, const Value& config)
{
    const ModelUser& user = userModel();
    return !user.attrs["everyday_task"][kind].isNone() && claimStateOf(kind).toInt() != 1
        && user.lv >= config["unlock_lv"][0].toInt()
        && (!isForVips(kind) || user.vip_Lv >= config["unlock_lv"][1].toInt());
}

enum class Stands { First, InItsPlace };

Value dailyRow(const String& kind, Stands stands)
{
    // A copy, because the fields set on the row must not end up in the configuration table.
    const Value row = gameModel().cfg_EverydayTask[kind].copyValues();
    row.set("type", kind);
    // Rows are sorted by ascending index, so 0 goes before those with a positive one.
    if (stands == Stands::First)
        row.set("index", 0);
    return row;
}

// With a need of 5, a count of 5 moves the row to the front, while a count of 3 leaves it at the
// table's index.
Value countedRow(const String& kind, int need)
{
    const int count = userModel().attrs["everyday_task"][kind][ModelTask::kCounter].toInt();
    const Value row = dailyRow(kind, count >= need ? Stands::First : Stands::InItsPlace);
    row.set("current_num", count);
    row.set("need_num", need);
    return row;
}

Value inOrder(const Value& rows)
{
    // Sorting has to come first, since selectindex is the row's final place.
    sortBy(rows, { { "index", SortAs::Number } });
    ModelTask::renumber(rows);
    return rows;
}

}

Value ModelTask::mainRow(const String& kind)
{
    const Value records = userModel().task, config = gameModel().cfg_Task[kind];
    const Value step = config["content"][records[kind][kStep]], condition = step["condition"];
    // A condition names another quest and a step that it must have passed: with [kind, 3], that
    // quest has to stand at step 4 or later.
    if (step.isNone() || userModel().lv < config["unlock_lv"].toInt()
        || (condition && records[condition[0]][kStep].toInt() <= condition[1].toInt()))
        return {};
    const Value need = step["need"];
    const int count = (need.isList() ? need[1] : need).toInt(), progress = records[kind][kProgress].toInt();
    const auto text = goalText(kind, config["info"], need, count);
    if (!text)
        return {};
    // A quest with index 5 sorts at 5 when its counter is full and at 25 while it is open.
    // Claimable rows therefore lead as long as the table's indexes differ by less than 20.
    return Value::record(
        { { "index", config["index"].toNumber(0) + (progress >= count ? 0 : kBehindComplete) },
            { "current_num", progress }, { "need_num", count }, { "data", config }, { "step", step },
            { "type", kind }, { "need", need }, { "str", *text } });
}

Value ModelTask::mainRows()
{
    const Value rows = Value::list();
    for (const String& kind : gameModel().cfg_Task.keys()) {
        if (const Value row = mainRow(kind))
            rows.push(row);
    }
    return inOrder(rows);
}

Value ModelTask::dailyRows()
{
    const Value rows = Value::list();
    bool hasMeal = false;
    for (const auto& [key, config] : gameModel().cfg_EverydayTask.entries()) {
        const String kind = key.toText();
        if (!isDailyOnOffer(kind, config))
            continue;
        Value row;
        // Claimed quests were skipped above, so this is a state other than 0 and 1. Such a row
        // shows no progress.
        if (claimStateOf(kind).toInt() != 0) {
            row = dailyRow(kind, Stands::InItsPlace);
        } else if (kind == MON_CARD) {
            // Listed until the card's end date, which still counts itself.
            if (gameModel().serverTime <= userModel().attrs["mon_card"].dateMs())
                row = dailyRow(kind, Stands::First);
        } else if (config["need"].toInt() > 0) {
            row = countedRow(kind, config["need"].toInt());
        } else if (config["hour"]) {
            // The meals share one row. The first meal on offer asks nextMealRow(), which looks at
            // all of them, and the later ones add nothing.
            if (!std::exchange(hasMeal, true))
                row = nextMealRow();
        } else if (kind == VIP_SWEEP) {
            row = dailyRow(kind, Stands::First);
        }
        if (row.isRecord())
            rows.push(row);
    }
    return inOrder(rows);
}

// Takes the first unclaimed meal that is being served or still to come. If lunch is from 12 to 14
// and supper from 18 to 20, lunch shows first at 13. Once it is claimed, or at 15, supper waits in
// its place. The order of kMeals must follow the day for this to work.
Value ModelTask::nextMealRow()
{
    times = Value::list();
    for (const char* kind : kMeals) {
        if (const Value hours = gameModel().cfg_EverydayTask[kind]["hour"])
            times.push(Value::list({ hours[0], hours[1], kind }));
    }
    const int hour = Clock::calendar(gameModel().serverTime).hour;
    for (const Value& meal : times.items()) {
        const String kind = meal[2].toText();
        if (claimStateOf(kind).isNone() || claimStateOf(kind).toInt() == 1)
            continue;
        // A meal begins with the same two hours as the table's list, so it can be passed as it is.
        if (isServed(meal))
            return dailyRow(kind, Stands::First);
        if (hour < meal[0].toInt())
            return dailyRow(kind, Stands::InItsPlace);
    }
    return {};
}

// The end hour is excluded: [12, 14] holds from 12:00 to 13:59. The end must be greater than the
// start, so a span over midnight would never match.
bool ModelTask::isServed(const Value& hours)
{
    const int hour = Clock::calendar(gameModel().serverTime).hour;
    return hour >= hours[0].toInt() && hour < hours[1].toInt();
}

bool ModelTask::isDailyRowClaimable(const Value& row)
{
    const int need = row["need_num"].toInt();
    // The test for a positive need keeps rows without a counter from passing as 0 of 0.
    return (need > 0 && row["current_num"].toInt() >= need) || (row["hour"] && isServed(row["hour"]))
        || (isForVips(row["type"]) && userModel().vip_Lv >= row["unlock_lv"][1].toInt());
}

int ModelTask::dailyAmount(const String& kind, const Value& amount)
{
    const int vip = userModel().vip_Lv;
    // From the VIP level that unlocks it, this gift is multiplied by the level plus one: 10 at
    // level 3 becomes 40.
    const bool grows = kind == VIP_SWEEP && vip >= gameModel().cfg_EverydayTask[kind]["unlock_lv"][1].toInt();
    return numberToInt(amount.toNumber(0) * (grows ? vip + 1.0 : 1));
}

// Has to run after each change to the order or number of rows, as the numbers do not follow by
// themselves.
void ModelTask::renumber(const Value& rows)
{
    for (const auto& [place, row] : rows.entries())
        row.set("selectindex", place);
}

// Finds the first row of the kind.
int ModelTask::placeOf(const Value& rows, const Value& kind)
{
    for (const auto& [place, row] : rows.entries()) {
        if (row["type"] == kind)
            return place.toInt();
    }
    return -1;
}
