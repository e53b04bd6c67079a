/*
 * Takes in the server's configuration and answers questions about it. applyConfig unpacks a reply,
 * stores its tables in the fields that kTables names, and then derives the open zones and, where
 * needed, the player's zone. The getters read the current tables at each call and so follow a new
 * configuration at once, while zoneConfig and zoneList stand as setZones last built them.
 * getVipInfo builds its text by walking kBenefits and asking shows() about each line, which
 * compares a level with those below it.
 */
#include "game/view/layer/game/ModelGame.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/utils/Amount.h"
#include "game/utils/LocalStore.h"
#include "game/utils/Tools.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/single/SingleFlie.h"
#include "platform/value/Amf3.h"
#include "platform/value/Compression.h"
#include "platform/value/Sort.h"
#include "platform/value/TextUnits.h"

namespace {

// Ties a key of the reply to a member of ModelGame, so that one loop in applyConfig can fill them
// all. A new table needs a field in the class and a row in kTables; without the row its content is
// ignored.
struct Table {
    std::string_view key;
    Value ModelGame::*field;
};

constexpr Table kTables[] {
    { "zone_config", &ModelGame::cfg_Zone },
    { "system_simple", &ModelGame::cfg_SystemSimple },
    { "return_msg_config", &ModelGame::returnMsg },
    { "wager_normal", &ModelGame::cfg_WagerNormal },
    { "avatar", &ModelGame::cfg_Avatar },
    { "warrior", &ModelGame::cfg_Warrior },
    { "equip", &ModelGame::cfg_Equip },
    { "equip_material", &ModelGame::cfg_EquipFragment },
    { "avatar_fragment", &ModelGame::cfg_AvatarFragment },
    { "consumables", &ModelGame::cfg_Consumables },
    { "wager_festival", &ModelGame::cfg_WagerFestival },
    { "wager_cycle", &ModelGame::cfg_WagerCycle },
    { "skill", &ModelGame::cfg_Skill },
    { "rank", &ModelGame::cfg_Rank },
    { "god", &ModelGame::cfg_God },
    { "shop", &ModelGame::cfg_Shop },
    { "battle", &ModelGame::cfg_Battle },
    { "combat", &ModelGame::cfg_Combat },
    { "task", &ModelGame::cfg_Task },
    { "everyday_task", &ModelGame::cfg_EverydayTask },
    { "special_effect", &ModelGame::cfg_Effect },
    { "boss", &ModelGame::cfg_Boss },
    { "check_in", &ModelGame::cfg_CheckIn },
    { "horcrux", &ModelGame::cfg_Horcrux },
    { "cycle_pve", &ModelGame::cfg_CyclePve },
    { "guide", &ModelGame::cfg_Guide },
    { "map", &ModelGame::cfg_Map },
    { "uname", &ModelGame::cfg_Uname },
    { "pay_config", &ModelGame::cfg_Pay },
    { "client_config", &ModelGame::cfg_Client },
    { "dragon", &ModelGame::cfg_Dragon },
    { "vip", &ModelGame::cfg_Vip },
    { "ploy_system_simple", &ModelGame::cfg_PloySystemSimple },
    { "hell", &ModelGame::cfg_Hell },
    { "barrage", &ModelGame::cfg_barrage },
    { "universe", &ModelGame::cfg_universe },
    { "god_task", &ModelGame::cfg_godTask },
};

constexpr int kZonesOnAPage = 10;
constexpr int kNewZoneText = 30002, kZoneText = 30003, kNumberedZoneText = 30236;

// Content that is not bytes passes through as it is. Bytes are inflated and read as AMF3, and a
// failure in either step gives an empty Value, which applyConfig then refuses because it is no
// record.
Value unpacked(const Value& cfg)
{
    if (!cfg.isBytes())
        return cfg;
    const auto bytes = inflateBytes(cfg.bytesRef());
    return bytes ? readAmf3(*bytes).value_or(Value()) : Value();
}

// Reads the end of an id as a number: "3-12" has four units, so the cut starts at 2 and gives 12.
// An id shorter than two units is read whole.
int lastTwo(const String& id) { return Value(cutUnits(id, std::max(textUnits(id) - 2, 0))).toInt(); }

int zoneNumber(const String& id)
{
    const size_t mark = id.find('s');
    if (mark == String::npos)
        return lastTwo(id);
    // Takes what stands between the first 's' and the next: in "s12s3" the marks are at 0 and 3,
    // so two characters from 1 give 12. With no second 's' the count becomes huge and substr stops
    // at the end of the text.
    return Value(id.substr(mark + 1, id.find('s', mark + 1) - mark - 1)).toInt();
}

// What a line of the benefits of a VIP level needs in order to show.
enum class Shows { FirstOne, First, Washed, Always, Changed };

struct Benefit {
    std::string_view key;
    int text;
    Shows shows;
};

// The order of the rows is the order of the lines in the text of getVipInfo.
constexpr Benefit kBenefits[] {
    { "combat_sweep_time", 65002, Shows::FirstOne },
    { "combat_sweep_times", 65013, Shows::FirstOne },
    { "horcrux_up", 65018, Shows::FirstOne },
    { "w3", 65037, Shows::FirstOne },
    { "shop_businessmen", 65020, Shows::FirstOne },
    { "shop_dog", 65025, Shows::FirstOne },
    { "border_base", 65001, Shows::FirstOne },
    { "horcrux_wash", 65003, Shows::Washed },
    { "dragon", 65028, Shows::Changed },
    { "energy_buy", 65004, Shows::Always },
    { "gold_buy", 65005, Shows::Changed },
    { "skill_point_buy", 65007, Shows::Always },
    { "combat_advanced_buy", 65008, Shows::Always },
    { "pvp_count", 65010, Shows::Changed },
    { "pvp_buy_count", 65011, Shows::Always },
    { "universe_count", 65034, Shows::Always },
    { "free_count", 65039, Shows::Changed },
    { "zone_free_count", 65040, Shows::Changed },
    { "hell_double", 65035, Shows::First },
    { "skill_point_add", 65014, Shows::Changed },
    { "grave_team_plus", 65042, Shows::Changed },
    { "grave_battle_count", 65044, Shows::Changed },
    { "grave_standard", 65043, Shows::Changed },
    { "hell_rest", 65036, Shows::First },
};
constexpr int kQuestText = 65041, kRechargeText = 65031, kAllBeforeText = 65029;
constexpr int kHighestChecked = 15;

bool shows(const ModelGame& game, const Benefit& benefit, const Value& value, int lv)
{
    // At level 1 this asks for level 0, which may have no row; the cases below that use the result
    // allow for that.
    const Value below = game.getVip(lv - 1);
    const Value valueBelow = below[benefit.key];
    switch (benefit.shows) {
    case Shows::FirstOne:
        return value == 1 && !game.checkBeforeVipIsOpen(lv, String(benefit.key));
    case Shows::First:
        return value && !game.checkBeforeVipIsOpen(lv, String(benefit.key));
    case Shows::Washed:
        // Shows only at the step up to 2: the level below must have the benefit with some other
        // value. A level that follows another 2 stays silent.
        return value == 2 && lv > 1 && valueBelow && valueBelow != 2;
    case Shows::Always:
        return value.toBool();
    case Shows::Changed:
        // A count of 5 shows if the level below has 3, but not if it has 5 as well. Level 1 has
        // nothing to be compared with and shows any value that is not zero.
        return value && (lv == 1 || (!below.isNone() && value != valueBelow));
    }
    return false;
}

}

// Nothing is touched until the tables have proved readable, so a refused reply leaves the old
// configuration whole.
bool ModelGame::applyConfig(const Value& data)
{
    const Value tables = unpacked(data["cfg"]);
    if (!tables.isRecord())
        return false;
    if (isSave)
        SingleFlie::save(tables, SingleFlie::FILE_NAME);
    if (const Value version = data["cfg_version"])
        cfgVersion = version.toText();
    for (const Table& table : kTables) {
        // A table that the reply leaves out keeps its earlier content, so a reply may carry only
        // some of them.
        if (const Value content = tables[table.key]; !content.isNone())
            this->*table.field = content;
    }
    // Must follow the loop, since it reads cfg_Zone, and come before the choice of a zone below,
    // which reads the zoneList it fills.
    zoneConfig = setZones();
    // Only 1 and -1 decide; with any other value isTest stays as setEmbedConfig or an earlier
    // configuration left it.
    if (const Value test = cfg_SystemSimple["all_test"]; test == 1 || test == -1)
        isTest = test == 1;
    ModelFight::updateAttrs();
    if (const auto user = findModel<ModelUser>(); user && onLine) {
        const String last = LocalStore::getString(LocalStore::ZONE, false);
        const Value page = zoneList[zoneList.size() - 1];
        // The zone kept in the store wins. Without one the player gets the last entry of the last
        // page, the open zone with the highest index, and with no open zone user->zone stays as it
        // was.
        if (!last.empty())
            user->zone = last;
        else if (!page.isEmpty())
            user->zone = page[page.size() - 1]["id"].toText();
    }
    return true;
}

// Returns the open zones by date and fills zoneList with the same entries by index, cut into
// pages. It depends on serverTime, so a zone that opens later appears only when this runs again.
Value ModelGame::setZones()
{
    const Value open = Value::list();
    for (const auto& [key, row] : cfg_Zone.entries()) {
        const double openingMs = Tools::instantOf(row[1]);
        if (!row[1].isDate() || serverTime < openingMs)
            continue;
        const String id = key.toText();
        // "3-12" gives "3"; an id without a dash is its own group, because substr then takes
        // everything.
        const String group = id.substr(0, id.find('-'));
        // Only open zones get this far, and the maximum includes the earlier value, so zoneLength
        // can grow from call to call but not shrink here.
        zoneLength = std::max(zoneLength, Value(group).toInt());
        // The name is either one text for all languages or a record with a text for each.
        const String local = (row[0].isText() ? row[0] : row[0][language]).toText();
        const Value entry = Value::record({ { "id", id }, { "bigid", group },
            { "name", msg(row[2] == 0 ? kNewZoneText : kZoneText, { local }) }, { "showname", local },
            { "status", row[2] }, { "sort", row[2] }, { "date", openingMs }, { "index", lastTwo(id) } });
        if (!language.empty())
            entry.set(language, local);
        open.push(entry);
    }
    sortBy(open, { { "index", SortAs::Number } });
    zoneList = Value::list();
    for (int i = 0; i < open.size(); ++i) {
        // A new page starts at 0, 10, 20 and so on: 23 zones make pages of 10, 10 and 3.
        if (i % kZonesOnAPage == 0)
            zoneList.push(Value::list());
        zoneList[zoneList.size() - 1].push(open[i]);
    }
    // Sorted anew only after the pages are filled; they hold their own order by index, which this
    // does not disturb.
    sortBy(open, { { "date", SortAs::Number }, { "sort", SortAs::Number, SortOrder::Descending } });
    return open;
}

// Reads the raw table, so it also finds zones that have not opened yet, which getZoneNameByNumber
// does not.
Value ModelGame::getZone(const String& zone) const { return cfg_Zone[zone]; }

String ModelGame::getZoneNameByNumber(const String& value, bool isAddSign, bool isAddNum) const
{
    if (value.empty())
        return {};
    for (const Value& zone : zoneConfig.items()) {
        if (zone["id"].textView() != value)
            continue;
        // isAddSign takes precedence: isAddNum has an effect only when isAddSign is false.
        if (isAddSign)
            return zone["name"].toText();
        const String name = zone["showname"].toText();
        return isAddNum ? msg(kNumberedZoneText, { zoneNumber(value) }) + "   " + name : name;
    }
    return {};
}

// Lists the products on sale for this player, highest order first. With no player the level counts
// as 0 and nothing as bought.
Value ModelGame::getPay() const
{
    const auto user = findModel<ModelUser>();
    const bool isReset = user && user->firstPayIsReset();
    const Value bought = Tools::ObjectToArray(user ? user->attrs["pay_first_type"] : Value(), true);
    const int lv = user ? user->lv : 0;
    const Value products = Value::list();
    for (const auto& [id, row] : cfg_Pay.entries()) {
        const int cardLv = row[6].toInt();
        // With month cards on, a product whose row[6] is 20 is hidden below level 20; with them
        // off it is hidden from everyone. A product with 0 there shows either way for levels from
        // 0 up.
        if (getIsMoncard() ? lv < cardLv : cardLv > 0)
            continue;
        const bool hasBonus = row[3].toNumber(0) > 0;
        // Becomes 0 while the first-purchase bonus is still to be had, and for every product after
        // a reset. Otherwise it is 1: no bonus, or this id already bought.
        const int pay = !isReset && (!hasBonus || bought.holds(id));
        // The row is cloned, so a caller can change its data without altering cfg_Pay.
        products.push(Value::record({ { "data", Tools::clone(row) }, { "id", id }, { "order", row[2] },
            { "sort", row[4] }, { "firstpay", row[3] }, { "pay", pay },
            { "ishot", (hasBonus && pay == 0) || row[4].toNumber(0) > 0 } }));
    }
    sortBy(products, { { "order", SortAs::Number, SortOrder::Descending } });
    return products;
}

int ModelGame::getMoney(const Value& value) const
{
    // The factor is a double, so the product is not formed in int: 5 at a rate of 0.5 gives 5 * 10
    // * 0.5 = 25.
    return amountToInt(value.toInt() * 10.0 * getMoneyRate());
}

double ModelGame::getMoneyRate() const { return cfg_SystemSimple["task_money_rate"].toNumber(0); }

bool ModelGame::getIsVip() const { return cfg_Client["is_vip"] == 1; }

bool ModelGame::getIsFirstPayGift() const { return cfg_SystemSimple["is_fist_pay_gift"] == 1; }

bool ModelGame::getIsMoncard() const { return cfg_SystemSimple["is_mon_card"] == 1; }

bool ModelGame::getSkillPointRecover() const
{
    return cfg_SystemSimple["skill_point"]["lv_recover"].toBool();
}

String ModelGame::getSoundCfg() const { return cfg_SystemSimple["main_music"].toText(); }

String ModelGame::getOnlyMusic() const { return cfg_SystemSimple["only_music"].toText(); }

bool ModelGame::checkIsBookdown() const { return cfg_SystemSimple["book_down"].holds(pf); }

Value ModelGame::getVip(const Value& value) const { return cfg_Vip[value.toText()]; }

String ModelGame::getVipInfo(int value, bool isTiele) const
{
    const Value row = getVip(value);
    const auto user = findModel<ModelUser>();
    if (row.isNone() || !user)
        return {};
    // Held between 1 and the highest level the player's model allows; where the two limits clash,
    // 1 wins.
    const int lv = std::max(std::min(value, user->getVipMax()), 1);
    String info;
    const auto addLine
        = [&info](int text, std::initializer_list<Value> arguments) { info += msg(text, arguments) + "\n"; };
    if (isTiele) {
        // Levels above 2 name what must be paid, while 1 and 2 name a quest, and only if
        // getVipTaskCfg finds one.
        if (lv > 2)
            addLine(kRechargeText, { user->getVipNeed(lv) });
        else if (const Value quest = getVipTaskCfg(lv); !quest.isNone())
            addLine(kQuestText, { quest["need"], lv });
        if (lv > 1)
            addLine(kAllBeforeText, { lv - 1 });
    }
    for (const Benefit& benefit : kBenefits) {
        const Value count = row[benefit.key];
        if (!shows(*this, benefit, count, lv))
            continue;
        // This line prints the total from the player's model instead of the row's own count.
        if (benefit.key == "skill_point_add")
            addLine(benefit.text, { user->getVipPointsMax(lv) });
        else if (benefit.key == "grave_standard")
            addLine(benefit.text, { roundTo(count.toNumber(0) * 100, 2) });
        else
            addLine(benefit.text, { count });
    }
    return info;
}

// Searches every step without stopping, so the last match wins. Steps whose gift has no vip_lv are
// passed over, and with no match the result is none.
Value ModelGame::getVipTaskCfg(int lv) const
{
    Value found;
    for (const Value& step : cfg_Task["level_up_v"]["content"].items()) {
        if (const Value gift = step["gift"]; gift.has("vip_lv") && gift["vip_lv"] == lv)
            found = Value::record({ { "need", step["need"].toInt() }, { "vip_lv", lv } });
    }
    return found;
}

bool ModelGame::checkBeforeVipIsOpen(int vipLv, const String& _type) const
{
    // Level 1 has nothing below it. Levels above 15 also answer false, without a look at the
    // table.
    if (vipLv <= 1 || vipLv > kHighestChecked || _type.empty())
        return false;
    // For level 4 this tries 1, 2 and 3 and stops at the first that has the benefit.
    for (int lv = 1; lv < vipLv; ++lv) {
        if (getVip(lv)[_type])
            return true;
    }
    return false;
}

Value ModelGame::getHorcrux(const String& id) const
{
    const Value row = cfg_Horcrux[id];
    // Written into the table's own row, which the caller then shares: changes to the result change
    // cfg_Horcrux.
    row.set("id", id);
    return row;
}

Value ModelGame::getCycle(const String& id) const
{
    // Works on a clone, unlike getHorcrux, so neither the id nor a caller's changes reach
    // cfg_CyclePve.
    const Value row = Tools::clone(cfg_CyclePve[id]);
    row.set("id", id);
    return row;
}
