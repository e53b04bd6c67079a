/*
 * Keeps the player's state in step with the server. setUserData fills everything from the login
 * reply; later replies go through setData, where a short-lived Delta writes each known key into
 * the player and collects the texts to show. The values in a delta are new totals, not
 * differences, so gains are computed against what is held before it is overwritten. For the same
 * reason getRewards and getExpGain must be called before setData applies the delta. The level
 * flags set by a delta are turned into events once it is fully applied.
 */
#include "game/data/ModelUser.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/DuplicateHero.h"
#include "game/data/EquipData.h"
#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/manager/EffectManager.h"
#include "game/utils/Amount.h"
#include "game/utils/LocalStore.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/task/ModelTask.h"

namespace {

struct Currency {
    std::string_view key;
    int ModelUser::*held;
    int ModelUser::*old; // Held before the last delta; null where nobody asks.
    int gainText;
    int name;
};
// One row here serves the login, the deltas, the rewards and getMoneyByType alike, so a currency
// without a row is ignored by all four.
constexpr Currency kCurrencies[] {
    { "coin", &ModelUser::coin, &ModelUser::coinOld, 30104, 20103 },
    { "gold", &ModelUser::gold, &ModelUser::glodOld, 30103, 20102 },
    { "mark", &ModelUser::mark, &ModelUser::markOld, 30205, 20573 },
    { "soul", &ModelUser::soul, nullptr, 30205, 20722 },
    { "hell_token", &ModelUser::hell_token, nullptr, 30205, 21015 },
    { "horcrux_money", &ModelUser::horcrux_money, nullptr, 30205, 22547 },
};
constexpr int kItemGain = 30016, kHeroExpGain = 30107;

const Currency* findCurrency(std::string_view key)
{
    const auto place = std::ranges::find(kCurrencies, key, &Currency::key);
    return place == std::end(kCurrencies) ? nullptr : place;
}

// The server sends an empty table as a list.
Value table(const Value& value) { return value.isRecord() ? value : Value::record(); }

Value rewardEntry(const Value& id, const Value& count)
{
    return Value::record({ { "id", id }, { "count", count } });
}

// Element 1 of a quest counter is its value. False without such a counter.
bool setQuestCounter(const ModelUser& user, std::string_view kind, int value)
{
    const Value counter = user.task[kind];
    if (counter.size() < 2)
        return false;
    // The counter shares its list with the player's task table, so this changes the player
    // although the reference is const.
    counter.set(1, value);
    return true;
}

// Applies one delta to the player, in the delta's own order, and collects what to tell.
class Delta {
public:
    // A full set replaces whole tables, so it never announces gains, even when isGift is passed.
    Delta(ModelUser& user, const Value& data, bool isGift, bool isAllSet)
        : m_user(user)
        , m_data(data)
        , m_isGift(isGift && !isAllSet)
        , m_isAllSet(isAllSet)
    {
    }

    std::vector<String> apply()
    {
        // A key whose value is none is skipped and leaves the player's field as it was.
        for (const auto& [key, value] : m_data.entries())
            if (!value.isNone())
                take(key.textView(), value);
        return std::move(m_gains);
    }

private:
    // Keys without a branch are dropped. lv, vip_lv and energy_extra have none: they are read only
    // along with exp, vip_exp and energy.
    void take(std::string_view key, const Value& value)
    {
        if (const Currency* currency = findCurrency(key))
            takeMoney(*currency, amountToInt(value.toNumber()));
        else if (key == "god_task")
            m_user.god_task = value;
        else if (key == "exp")
            takeExp(value.toInt());
        else if (key == "vip_exp")
            takeVipExp(amountToInt(value.toNumber()));
        else if (key == "bag")
            takeBag(value);
        else if (key == "avatars")
            takeHeroes(value);
        else if (key == "energy")
            takeEnergy(value);
    }

    // Of a value that travels with another one.
    Value takeOut(const char* key) const
    {
        const Value value = m_data[key];
        // This erases the key from the caller's own delta, so whoever still needs the level must
        // read it before setData.
        m_data.erase(key);
        return value;
    }

    void takeMoney(const Currency& currency, int amount)
    {
        int& held = m_user.*currency.held;
        // With 100 held and 150 in the delta the gain is 50. The subtraction is done in 64 bits so
        // that two distant totals can't overflow.
        const int64_t gain = int64_t { amount } - held;
        if (currency.old)
            m_user.*currency.old = held;
        held = amount;
        if (m_isGift && gain > 0)
            m_gains.push_back(msg(currency.gainText, { gain }) + msg(currency.name));
    }

    // The level travels with the experience; a delta without it keeps the level.
    void takeExp(int exp)
    {
        const Value level = takeOut("lv");
        const int lv = level.isNone() ? m_user.lv : WarriorData::levelOf(level);
        // A full set must not look like progress: it raises no notice and leaves the old values
        // alone. Otherwise expOld follows each delta, while lvOld changes only when the level
        // rises.
        if (!m_isAllSet) {
            m_user.expOld = m_user.exp;
            if (lv > m_user.lv) {
                m_user.lvOld = m_user.lv;
                m_user.isUp = true;
            }
        }
        m_user.exp = exp;
        m_user.lv = lv;
        // Outside a full set the quest counter follows the level only if it already holds a value.
        if (m_isAllSet || m_user.task["level_up_v"][1])
            setQuestCounter(m_user, "level_up_v", lv);
    }

    void takeVipExp(int exp)
    {
        const Value level = takeOut("vip_lv");
        const int lv = level.isNone() ? m_user.vip_Lv : WarriorData::levelOf(level);
        m_user.vip_Exp = exp;
        if (lv > m_user.vip_Lv) {
            m_user.vip_lv_old = m_user.vip_Lv;
            m_user.isVipLevelUp = true;
        }
        m_user.vip_Lv = lv;
    }

    void takeBag(const Value& items)
    {
        // A full set swaps the whole table, so items it doesn't list are gone; a plain delta
        // touches only the items it names.
        if (m_isAllSet)
            m_user.bag = table(items);
        else
            for (const auto& [key, count] : items.entries())
                takeItem(key.toText(), count.toInt());
        // Sent once, after the last item is stored, so that listeners see the finished bag.
        announce(MainEvent::UPDATE_BAG);
    }

    void takeItem(const String& id, int count)
    {
        // The held count must be read before setBagItem overwrites it: 3 held and 5 in the delta
        // store 5 and announce 2.
        const int64_t gain = int64_t { count } - m_user.getItemCountById(id);
        m_user.setBagItem(id, count);
        if (!m_isGift || gain <= 0)
            return;
        const auto config = EquipData::getConfig(id);
        m_gains.push_back(msg(kItemGain, { config ? config->name : id, gain }));
    }

    void takeHeroes(const Value& heroes)
    {
        if (m_isAllSet) {
            m_user.avatars = table(heroes);
            return;
        }
        for (const auto& [key, raw] : heroes.entries())
            if (raw.isRecord())
                takeHero(key.toText(), raw);
    }

    void takeHero(const String& id, const Value& raw)
    {
        // Fetched before the new record replaces the old one, as it decides both the gain and
        // whether the hero is new.
        const Value held = m_user.avatars[id];
        const int gain = numberToInt(raw["exp"].toNumber(0) - held["exp"].toNumber(0));
        m_user.avatars.set(id, raw);
        // A hero already owned ends here; only a new one goes on to the quest counter.
        if (held) {
            if (m_isGift && gain > 0)
                m_gains.push_back(msg(kHeroExpGain, { gain }));
            return;
        }
        if (m_isGift)
            m_gains.push_back(msg(kItemGain, { heroName(id), 1 }));
        // The counter is raised before the quest tags are checked, so that they see the new hero.
        setQuestCounter(m_user, "avatar_num", m_user.task["avatar_num"][1].toInt() + 1);
        if (const auto quests = findModel<ModelTask>())
            quests->checkAllTag();
    }

    // The heroes to begin with bear the player's name.
    String heroName(const String& id) const
    {
        const auto& game = gameModel();
        if (game.cfg_SystemSimple["main_scene"]["init"].holds(id))
            return m_user.name;
        const auto config = WarriorData::getConfig(id);
        return config ? config->name : id;
    }

    void takeEnergy(const Value& reference)
    {
        // A value that can't be read as a number keeps the present reference.
        m_user.energy = reference.toNumber(m_user.energy);
        const Value extra = takeOut("energy_extra");
        if (!extra.isNone())
            m_user.attrs.set("energy_extra", extra);
    }

    ModelUser& m_user;
    // Held by reference: the delta's Value must outlive this object, which setData ensures by
    // using it within one statement.
    const Value& m_data;
    const bool m_isGift;
    const bool m_isAllSet;
    std::vector<String> m_gains;
};

}

ModelPVE& ModelUser::battle() { return model<ModelPVE>(); }

// The cast limits the assignment to the fields of UserSession, which return to their initial
// values.
void ModelUser::clear() { static_cast<UserSession&>(*this) = {}; }

void ModelUser::setUserData(const Value& value)
{
    add_Time = value["add_time"].toNumber(0);
    login_Time = value["login_time"].toNumber(0);
    energy = value["energy"].toNumber(0);
    attrs = table(value["attrs"]);
    avatars = table(value["avatars"]);
    bag = table(value["bag"]);
    records = value["records"];
    task = table(value["task"]);
    god_task = value["god_task"];
    hell = value["hell"];
    name = value["name"].toText();
    leader = value["leader"].toText();
    vip_Lv = WarriorData::levelOf(value["vip_lv"]);
    vip_Exp = amountToInt(value["vip_exp"].toNumber());
    lv = WarriorData::levelOf(value["lv"]);
    exp = value["exp"].toInt();
    for (const Currency& currency : kCurrencies)
        this->*currency.held = amountToInt(value[currency.key].toNumber());

    // The old values start equal to the new ones, so the first delta is compared with the login
    // and not with a former player. These lines must stay below the loop that fills the
    // currencies.
    markOld = mark;
    glodOld = gold;
    coinOld = coin;
    lvOld = lv;
    expOld = exp;
    vip_lv_old = vip_Lv;

    sessionid = value["sessionid"].toText();
    zone = value["zone"].toText();
    uid = value["uid"].toText();
    current_rank = value["current_rank"].toInt();
    pvp_rank = value["pvp_rank"].toInt();
    visitors = value["visitors"].isList() ? value["visitors"] : Value::list();
    // Read from attrs, which therefore has to be filled above.
    skillPoints = attrs["skill_point_add"]["n"].toInt();
    LocalStore::setString(LocalStore::ZONE, zone, false); // The next start offers the same zone.
}

void ModelUser::setData(const Value& data, bool isGift, bool isAllSet)
{
    const std::vector<String> gains = Delta(*this, data, isGift, isAllSet).apply();
    if (!gains.empty())
        EffectManager::instance().showTexts(gains);

    DispatchManager& bus = DispatchManager::instance();
    // During a fight isUp stays set, so the notice is not lost: a later call sends it unless the
    // flag was cleared meanwhile.
    const auto fight = findModel<ModelFight>();
    if (isUp && !(fight && fight->isFight)) { // After a battle its result screen tells.
        isUp = false; // First, as a listener may apply a delta itself.
        bus.dispatch(MainEvent::UPDATE_LVUP);
    }
    if (isVipLevelUp && isTaskVipUp) { // After a recharge the payment flow tells.
        isVipLevelUp = isTaskVipUp = false;
        bus.dispatch(MainEvent::UPDATE_VIPLEVELUP);
    }
}

// For a hero already owned the reward becomes fragments, and their number comes from
// fragmentsForDuplicate; the count passed in is then unused.
Value ModelUser::avatarReward(const String& heroId, int count) const
{
    if (!avatars[heroId])
        return rewardEntry(heroId, count);
    const HeroFragments fragments = fragmentsForDuplicate(heroId);
    return rewardEntry(fragments.id, fragments.count);
}

// With isSyn the values are totals and the result holds differences: coin 500 against 800 held
// gives -300. Without it they already are gains and are copied under their keys. Heroes are read
// from the key avatar, as id to count.
Value ModelUser::getRewards(const Value& data, bool isSyn) const
{
    const Value rewards = Value::list();
    for (const auto& [key, value] : data.entries()) {
        const std::string_view name = key.textView();
        if (!isSyn)
            rewards.push(rewardEntry(key, value));
        else if (const Currency* currency = findCurrency(name))
            rewards.push(rewardEntry(key, int64_t { amountToInt(value.toNumber()) } - this->*currency->held));
        else if (name == "exp")
            rewards.push(rewardEntry(key, numberToInt(getExpGain(data))));
        else if (name == "vip_lv")
            rewards.push(rewardEntry(key, int64_t { value.toInt() } - vip_Lv));
        else if (name == "energy") {
            // The extra that comes with the delta takes precedence over the stored one, as the
            // points must be those the player will have once it is applied.
            const Value extra = data.has("energy_extra") ? data["energy_extra"] : attrs["energy_extra"];
            rewards.push(rewardEntry(key, int64_t { energyAt(value.toNumber(energy), extra) } - getEnergy()));
        } else if (name == "bag")
            for (const auto& [id, count] : value.entries())
                rewards.push(rewardEntry(id, int64_t { count.toInt() } - getItemCountById(id.toText())));
        else if (name == "avatar")
            for (const auto& [id, count] : value.entries())
                rewards.push(avatarReward(id.toText(), count.toInt()));
    }
    return rewards;
}

int ModelUser::getItemCountById(const String& itemId) const { return bag[itemId].toInt(); }

Ref<EquipData> ModelUser::getItem(const String& itemId, const Value& tag) const
{
    const int count = getItemCountById(itemId);
    // setBagItem keeps no zeros, so a zero entry can only come from a table taken whole from a
    // reply; it gives null. An id that the bag doesn't list gives an item with count 0.
    if (count == 0 && bag.has(itemId))
        return nullptr;
    const auto item = make<EquipData>(itemId, count);
    item->tag = tag;
    return item;
}

ModelUser::Items ModelUser::getItems(const Value& tag) const { return getItemsByType(-1, tag); }

// A type of -1 means no filter. EquipConfig::AVATAR has the same value, so it can't be asked for
// by itself.
ModelUser::Items ModelUser::getItemsByType(int type, const Value& tag) const
{
    // Order and quality are worked out once per item here, not again in each comparison of the
    // sort.
    struct Row {
        int order, quality;
        Ref<EquipData> item;
    };
    std::vector<Row> rows;
    for (const auto& [key, value] : bag.entries()) {
        const String itemId = key.toText();
        const int count = value.toInt();
        if (count == 0 || (type != -1 && EquipData::getType(itemId) != type))
            continue;
        const auto item = make<EquipData>(itemId, count);
        item->tag = tag;
        rows.push_back({ item->order(), item->quality(), item });
    }
    // Order ascends, while quality and id stand on swapped sides and so descend. Ids are unique in
    // the bag, which leaves no ties.
    std::ranges::sort(rows, [](const Row& row, const Row& other) {
        return std::tie(row.order, other.quality, other.item->id)
            < std::tie(other.order, row.quality, row.item->id);
    });
    Items items;
    for (Row& row : rows)
        items.push_back(std::move(row.item));
    return items;
}

ModelUser::Items ModelUser::getItemsBySell() const
{
    Items items = getItemsByType(EquipConfig::CONSUMABLES);
    // The config must be tested first, since ids without a row have none.
    std::erase_if(items, [](const auto& item) { return !item->config || item->config->effect[0] != "sell"; });
    return items;
}

void ModelUser::setBagItem(const String& itemId, int num)
{
    // A count of zero removes the entry, so that bag.has tells whether the item is owned.
    if (num == 0)
        bag.erase(itemId);
    else
        bag.set(itemId, num);
}

int ModelUser::getMoneyByType(const String& type) const
{
    const Currency* currency = findCurrency(type);
    // horcrux_money gives 0 here, just like an unknown type, although the table lists it.
    return currency && type != "horcrux_money" ? this->*currency->held : 0;
}

int ModelUser::getExpMax(int level) const
{
    // The fixed table is read one place on, so level 10 uses entry 11. Where it has no entry the
    // quadratic formula takes over: coefficients 2, 3 and 5 would give 200 + 30 + 5 = 235.
    const Value fixed = systemConstant("up_exp")[level + 1];
    if (!fixed.isNone())
        return fixed.toInt();
    const Value formula = systemConstant("exp_config");
    const double factor = level;
    return numberToInt(
        formula[0].toNumber(0) * factor * factor + formula[1].toNumber(0) * factor + formula[2].toNumber(0));
}

// Experience counts within the level, and begins again with each.
double ModelUser::getExpGain(const Value& delta) const
{
    // From level 5 with 80 to level 7 with 10, where levels 5 and 6 take 100 and 120, the gain is
    // 10 - 80 + 100 + 120 = 150. If the level doesn't rise, the loop adds nothing.
    double gain = delta["exp"].toNumber() - exp;
    const int reached = WarriorData::levelOf(delta["lv"]);
    for (int level = lv; level < reached; ++level)
        gain += getExpMax(level);
    return gain;
}

// The cap sits in the same list as the three coefficients that getExpMax reads, just behind them.
int ModelUser::getLvMax() const { return systemConstant("exp_config")[3].toInt(); }

int ModelUser::getVipMax() const { return systemConstant("vip_config")[0].toInt(); }
