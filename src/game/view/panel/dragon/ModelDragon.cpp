/*
 * Joins the player's saved dragon state with the dragon table and the system constants, and
 * derives from them what the dragon screen shows and what heroes gain. The saved state holds the
 * slots of a dragon by position, and the table's columns are read at the same position, so slot
 * order must never be changed on one side alone. Both the described gains and the hero bonuses are
 * scaled through slotFactor. Records handed to the screen are filled as copies, which lets rows
 * write into them without touching the tables.
 */
#include "game/view/panel/dragon/ModelDragon.h"

#include "game/base/Shorthand.h"
#include "game/data/EquipData.h"
#include "game/data/ModelUser.h"
#include "game/data/StageKey.h"
#include "game/data/WarriorData.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/value/Sort.h"

namespace {

constexpr int kSlotCount = 4;
constexpr std::string_view kJobs[] { "j0", "j1", "j2", "j3" };

// Levels beyond the table go on with its highest.
double slotFactor(const Value& factors, int lv)
{
    if (const Value factor = factors[lv]; !factor.isNone())
        return factor.toNumber(0);
    // Keys come in no assumed order, so the scan looks for the highest. With entries 1: 1.0 and 5:
    // 1.4, level 9 gives 1.4, and so does level 3, which falls in the gap. An empty table gives 1,
    // which leaves the stats unscaled.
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

// A stat that is missing here still gets a line in getDesc, but with an empty name.
constexpr std::pair<std::string_view, int> kStatNames[] {
    { "p1", 20491 },
    { "p2", 20492 },
    { "p3", 20493 },
    { "hp0", 20494 },
    { "hp1", 20495 },
    { "hp2", 20236 },
    { "mp0", 20237 },
    { "mp1", 20238 },
    { "mp2", 20239 },
    { "cure", 20250 },
    { "ap0", 20240 },
    { "ap1", 20241 },
    { "dp0", 20242 },
    { "dp1", 20243 },
    { "cp1", 20505 },
    { "cp2", 20245 },
    { "cp3", 20246 },
    { "cp4", 20247 },
    { "anti0", 20248 },
    { "anti1", 20249 },
    { "suck0", 20251 },
    { "suck1", 20252 },
};

Value statLine(const Value& stat, const Value& value, double factor)
{
    return Value::record({ { "num", Tools::toCeil(value.toNumber(0) * factor) },
        { "msg", ModelDragon::desc_msg(stat.textView()) }, { "s", stat } });
}

bool isFood(const Value& id, const Value& count)
{
    // The first part of the effect marks the item as dragon food; the second is the experience
    // that one unit gives, read by the tile.
    return count.toInt() != 0 && gameModel().cfg_Consumables[id]["effect"][0] == "dragon";
}

String chapterOf(const Value& dragon) { return StageKey::parse(dragon["unlock"].toText()).chapter; }

// One line for all stats that gain the same.
Value folded(const Value& lines)
{
    // Sorting puts equal amounts next to each other, which the loop needs because it compares a
    // line with just the one before. Gains of p1 5, p3 8 and p2 5 become two lines: "p1,p2" with
    // 5, then p3 with 8. Ordering by name within an amount keeps the joined text stable.
    sortBy(lines, { { "num", SortAs::Number }, { "s", SortAs::TextWithoutCase } });
    const Value result = Value::list();
    for (const Value& line : lines.items()) {
        const Value last = result[result.size() - 1];
        if (last["num"] != line["num"])
            result.push(line);
        else
            for (const char* key : { "msg", "s" })
                last.set(key, last[key].toText() + "," + line[key].toText());
    }
    return result;
}

}

String ModelDragon::desc_msg(std::string_view stat)
{
    for (const auto& [name, text] : kStatNames)
        if (name == stat)
            return msg(text);
    return {};
}

Value ModelDragon::getDesc(const Value& slot) const
{
    const Value groups = Value::record(), normal = Value::list(), stats = slot["attr"];
    // A locked slot or one at level 0 returns a record without even the "normal" list, so callers
    // must not count on that key.
    if (slot["is_unlock"].toInt() == 0 || slot["lv"].toInt() <= 0)
        return groups;
    const double factor = slotFactor(systemConstant("dragon")["attr_up"], slot["lv"].toInt());
    for (const auto& [key, value] : stats.entries()) {
        // A plain number belongs to the dragon's normal gains. A nested record opens a group under
        // its own key, and entries in it that aren't numeric are left out.
        if (!value.isRecord()) {
            normal.push(statLine(key, value, factor));
            continue;
        }
        groups.set(key, Value::list());
        for (const auto& [stat, amount] : value.entries())
            if (amount.isNumeric())
                groups[key].push(statLine(stat, amount, factor));
    }
    // Joining is kept for slots that give at least one of p1, p2 and p3; other slots list their
    // stats one by one, in table order.
    groups.set("normal", stats.has("p1") || stats.has("p2") || stats.has("p3") ? folded(normal) : normal);
    return groups;
}

// Goes through the owned dragons whose add_index is the given job, adds up the scaled bonuses of
// their unlocked slots, and then lets the primary stats in that sum bring further stats by the
// job's own rates. No match leaves the sum empty. The VIP limit on usable slots plays no part
// here: what counts is is_unlock.
Attributes ModelDragon::getAttributes(const String& job, int) const
{
    Attributes sum;
    const ModelGame& game = gameModel();
    const Value factors = game.cfg_SystemSimple["dragon"]["attr_up"];
    for (const auto& [id, slots] : userModel().attrs["dragon"].entries()) {
        const Value row = game.cfg_Dragon[id];
        if (row["add_index"].textView() != job)
            continue;
        const Value stats = row["attr"];
        // The saved slots and the table's stats may differ in length; the shorter one ends the
        // loop.
        for (int i = 0; i < std::min(slots.size(), stats.size()); ++i) {
            const Value slot = slots[i];
            if (slot["is_unlock"].toInt() != 1)
                continue;
            Attributes bonus(stats[i]);
            bonus.mulNoAdd(slotFactor(factors, slot["lv"].toInt()), /*include1*/ false);
            sum.add(bonus);
        }
    }
    // The loop reads from sum and writes into a copy. Merging into sum itself would let what one
    // primary stat brings feed the primary stats that come after it.
    Attributes result = sum;
    for (const auto& [name, stat] : std::span(Attributes::stats()).first(Attributes::kPrimaryCount)) {
        if (sum.*stat != 0)
            result.merge(sum.*stat, WarriorData::getQuality(job, name), /*include1*/ false);
    }
    // Rounding waits until the end, so fractions from several slots add up first instead of being
    // rounded slot by slot.
    return std::move(result.ceil());
}

Value ModelDragon::getDragonMcName(const String& id) const
{
    const Value row = gameModel().cfg_Dragon[id];
    if (row.isNone())
        return {};
    const Value res = row["res"];
    // A row without a figure of its own uses its id as the figure's name.
    return res ? res : Value(id);
}

String ModelDragon::getDragonName(const String& id) const
{
    const Value row = getDragonInfoByIndex(id);
    return row ? msg(row["dragon_name"]) : id;
}

double ModelDragon::getLvExp(int lv) const
{
    const Value config = systemConstant("dragon");
    // The table is keyed by the level being reached: filling level 3 looks up "4". Widening to 64
    // bits before adding 1 keeps the largest int from overflowing.
    const Value need = config["up_exp"][std::to_string(int64_t { lv } + 1)];
    if (!need.isNone())
        return need.toNumber(0);
    const Value curve = config["exp_config"];
    // Levels outside the table follow a quadratic. With a curve of 2, 10 and 50, level 3 needs 18
    // + 30 + 50 = 98. The leading factor is a double, so lv * lv isn't computed in int.
    return curve[0].toNumber(0) * lv * lv + curve[1].toNumber(0) * lv + curve[2].toNumber(0);
}

bool ModelDragon::checkHaveDragonStuff() const
{
    for (const auto& [id, count] : userModel().bag.entries())
        if (isFood(id, count))
            return true;
    return false;
}

Value ModelDragon::getDragonStuffs() const
{
    const Value foods = Value::list();
    for (const auto& [id, count] : userModel().bag.entries()) {
        const auto stack = isFood(id, count) ? make<EquipData>(id.toText(), count.toInt()) : nullptr;
        // A stack without a config is left out, because the food tile reads config->effect without
        // a check. selectNum starts at 0 and is then kept by the tile.
        if (stack && stack->config)
            foods.push(Value::record({ { "equipData", Value::owning(stack) }, { "selectNum", 0 },
                { "quality", stack->quality() }, { "id", id }, { "select", 0 } }));
    }
    sortBy(foods, { { "id", SortAs::TextWithoutCase } });
    return foods;
}

void ModelDragon::checkTag() const
{
    // A slot at the level cap still counts while its bar has room, since food can fill that bar
    // without raising the level. Above the cap it doesn't count, however empty the bar is.
    const auto isHungry = [this](const Value& slot) {
        return slot["is_unlock"].toInt() == 1 && slot["lv"].toInt() <= levelCap()
            && slot["exp"].toNumber(0) < getLvExp(slot["lv"].toInt());
    };
    bool canFeed = false;
    if (checkHaveDragonStuff())
        for (const auto& [id, slots] : userModel().attrs["dragon"].entries())
            for (const Value& slot : slots.items())
                canFeed = canFeed || isHungry(slot);
    announceTag("dragon_tag", canFeed);
}

Value ModelDragon::getDragonOpenOrder() const
{
    // Drops the leading letter and reads the rest: "D04" gives 4. The check for empty text is
    // needed because substr(1) throws on an empty string.
    const auto numberIn = [](const String& name) { return name.empty() ? 0 : Value(name.substr(1)).toInt(); };
    std::vector<Value> dragons;
    for (const auto& [id, row] : gameModel().cfg_Dragon.entries()) {
        // Work on a copy: the three keys set below would otherwise end up in the shared table.
        const Value dragon = row.copyValues();
        dragon.set("key", id);
        dragon.set("order", Tools::fillString(numberIn(chapterOf(row)), 4));
        // Picture numbers start at 0, so figure D03 asks for picture 2, filled up to four digits.
        dragon.set("ui_name", Tools::fillString(numberIn(row["res"].toText(id.toText())) - 1.0, 4));
        dragons.push_back(dragon);
    }
    // The sort is stable, so dragons that open in the same chapter keep their table order and
    // their tabs don't change places.
    std::ranges::stable_sort(dragons, {}, [](const Value& dragon) { return dragon["order"].toInt(); });
    return Value::list(std::move(dragons));
}

bool ModelDragon::dragonIsOpen() const
{
    const StageKey unlock = StageKey::parse(getDragonOpenOrder()[0]["unlock"].toText());
    // The pair compares chapter first, then stage, and has to be strictly greater. With an unlock
    // at stage 5, a player at stage 5 of that chapter hasn't opened it, and one at stage 6 has. A
    // negative index means that there is no usable unlock stage, which reads as not open.
    return unlock.index >= 0
        && std::pair(userModel().getUserBattleId(), userModel().getUserCombatIndex())
        > std::pair(unlock.chapter, unlock.index);
}

Value ModelDragon::getUserDrogonId() const
{
    // This switch offers the same four dragons whatever the player owns, online or not.
    if (ModelFight::ALL_DRAGON)
        return Value::list({ "D01", "D02", "D03", "D04" });
    const Value owned = Value::list(), order = gameModel().onLine ? getDragonOpenOrder() : Value();
    for (const Value& dragon : order.items())
        if (userModel().attrs["dragon"].has(dragon["key"]))
            owned.push(dragon["key"]);
    return owned;
}

String ModelDragon::getDragonTagName(const String& id) const
{
    const String figure = getDragonMcName(id).toText();
    if (figure.empty())
        return {};
    return numbered(Config::UI_BG_DRAGON, Value(figure.substr(1)).toInt() - 1.0);
}

Value ModelDragon::getDragonInfoByIndex(const String& id) const { return gameModel().cfg_Dragon[id]; }

String ModelDragon::getDragonInfo(const String& id) const
{
    return getDragonInfoByIndex(id)["info"].toText();
}

int ModelDragon::getConfigDragonCount() const { return gameModel().cfg_Dragon.size(); }

int ModelDragon::getJobIcon(const String& job)
{
    const auto found = std::ranges::find(kJobs, job);
    // An unknown job falls back to 0, the icon of j0, so the result is always a valid position in
    // kJobs.
    return found == std::end(kJobs) ? 0 : static_cast<int>(found - kJobs);
}

ModelDragon::Counts ModelDragon::getUserDrogon() const
{
    const Value config = systemConstant("dragon"), vipLevels = config["attr_unlock"];
    Counts counts { .owned = 0, .onShow = getConfigDragonCount(), .usableSlots = 0 };
    for (const auto& [id, row] : gameModel().cfg_Dragon.entries())
        counts.owned += userModel().attrs["dragon"].has(id);
    // A limit of 0 or a missing one leaves the number of dragons as the table has it.
    if (const int limit = config["dragon_unlock"].toInt())
        counts.onShow = std::min(counts.onShow, limit);
    if (!gameModel().getIsVip()) {
        counts.usableSlots = std::min(vipLevels.size(), 1);
        return counts;
    }
    // Counting stops at the first VIP level the player hasn't reached, so the list must ascend.
    // With 0, 2, 4, 6 and VIP 4, three slots are usable. Players without VIP were given at most
    // the first slot above.
    while (
        counts.usableSlots < vipLevels.size() && vipLevels[counts.usableSlots].toInt() <= userModel().vip_Lv)
        ++counts.usableSlots;
    return counts;
}

void ModelDragon::getOpenDragonBattleInfo(int index)
{
    const String chapter = chapterOf(getDragonInfoByIndex("D" + Tools::fillString(index + 1, 2)));
    tabbarInfo
        = Value::record({ { "name", gameModel().cfg_Battle[chapter]["name"].toText() }, { "index", index } });
}

Value ModelDragon::getDragonDataById(const String& did) const
{
    const Value own = userModel().attrs["dragon"][did], row = getDragonInfoByIndex(did);
    const Value config = systemConstant("dragon"), slots = Value::list();
    for (int i = 0; own.isList() && i < std::min(own.size(), kSlotCount); ++i) {
        // An entry that isn't a record becomes an empty one instead of being skipped, so that a
        // row's position stays equal to its slot's index. The copy keeps the fields added below
        // out of the saved state.
        const Value slot = own[i].isRecord() ? own[i].copyValues() : Value::record();
        for (const char* key : { "name", "attr", "desc" })
            slot.set(key, row[key][i]);
        for (const char* key : { "attr_pay", "exp_gold", "attr_init_lv" })
            slot.set(key, config[key][i]);
        slot.set("dragon_name", row["dragon_name"]);
        slot.set("ui_name", Config::UI_BG_ + getDragonMcName(did).toText(did) + Tools::fillString(i, 4));
        slot.set("did", did);
        slot.set("index", i);
        slot.set("select", false);
        slot.set("id", "dragon");
        slots.push(slot);
    }
    return slots;
}

int ModelDragon::shownLevel(const Value& slot)
{
    // Counts from the slot's own starting level: with attr_init_lv 11, level 11 shows 1, level 13
    // shows 3, and level 10 or lower shows 0. Starting from 1.0 makes the sum a double, which
    // can't overflow like an int.
    return numberToInt(std::max(0.0, 1.0 + slot["lv"].toInt() - slot["attr_init_lv"].toInt()));
}
