/*
 * Builds a unit from a raw record and sums its stats. The constructor reads the record and looks
 * up the config by the id's first letter; initAttributes then adds level and star growth, rank and
 * equipment in turn, passing each through mergeAttributes, which converts primary stats by the job
 * table. Power is worked out from the resulting attributes and the skill levels, so it is
 * meaningful only after initAttributes. A null _config, from an id without a row, leaves the stats
 * at zero.
 */
#include "game/data/WarriorData.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarConfig.h"
#include "game/data/ModelUser.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/dragon/ModelDragon.h"
#include "game/view/panel/horcrux/ModelHorcrux.h"

namespace {

constexpr int kSlots = 8, kMostLevel = 1'000'000;

std::vector<int> numbers(const Value& list)
{
    std::vector<int> numbers;
    for (const Value& item : list.items())
        numbers.push_back(item.toInt());
    return numbers;
}

}

int WarriorData::levelOf(const Value& claimed) { return std::clamp(claimed.toInt(), 0, kMostLevel); }

WarriorData::WarriorData(const Value& raw)
    : WarriorData(raw, Unfinished())
{
    // A derived class that uses the other constructor directly has to call initAttributes itself,
    // since a virtual call made here would not reach its override.
    if (_config)
        initAttributes();
}

WarriorData::WarriorData(const Value& raw, Unfinished)
    : id(raw["id"].toText())
    , lv(levelOf(raw["lv"]))
    , star(raw["star"].toInt())
    , rank(raw["rank"].toInt())
    , boss(raw["boss"].toInt())
    , buffs(raw["buffs"])
    , god(raw["god"].toInt())
    , eff(raw["eff"])
    , _config(getConfig(id))
{
    if (const Value skin = raw["turn"])
        turn = skin;
    if (const Value levels = raw["skills"]; !levels.isNone()) {
        // A list that is present is taken as it is, even when empty, so a unit can have no learned
        // skills.
        skills = numbers(levels);
        return;
    }
    const Value unlockRanks = systemConstant("skill_unlock_rank");
    for (int i = 0; _config && i < static_cast<int>(_config->skills.size()); ++i) {
        // Entry i stands for skill i + 1, the basic attack being left out. Level 30 with "slv" -5
        // gives 25, and the result is at least 1.
        if (rank >= unlockRanks[i].toNumber())
            skills.push_back(std::max(1, numberToInt(lv + raw["slv"].toNumber(0))));
    }
}

Ref<WarriorConfig> WarriorData::getConfig(const String& id)
{
    if (id.empty())
        return {};
    const ModelGame& game = gameModel();
    switch (id[0]) {
    case 'W': {
        const Value row = game.cfg_Warrior[id];
        if (!row.isRecord())
            return {};
        row.set("id", id);
        return make<WarriorConfig>(row);
    }
    case 'D': {
        const auto dragons = findModel<ModelDragon>();
        const Value res = dragons ? dragons->getDragonMcName(id) : Value();
        // The dragon's only skill has the dragon's own id.
        return make<WarriorConfig>(
            Value::record({ { "id", id }, { "res", res }, { "skills", Value::list({ id }) } }));
    }
    case 'B':
        return make<WarriorConfig>(Value::record({ { "id", id } }));
    default: {
        const Value row = game.cfg_Avatar[id];
        if (!row.isRecord())
            return {};
        row.set("id", id);
        // The heroes to begin with are called as the player is.
        const String& player = userModel().name;
        if (!player.empty() && systemConstant("main_scene")["init"].holds(id))
            row.set("name", player);
        return make<AvatarConfig>(row);
    }
    }
}

Attributes WarriorData::getQuality(const String& job, std::string_view primary)
{
    return Attributes(systemConstant("job")[job][primary]);
}

void WarriorData::clear()
{
    id.clear();
    skills.clear();
    turn = buffs = eff = {};
    attributes = equipAttrs = Attributes();
}

Ref<WarriorData> WarriorData::clone() const
{
    // The copy computes its stats anew from toRaw. hp is not in that record and has to be carried
    // over by hand.
    const auto copy = make<WarriorData>(toRaw());
    copy->hp = hp;
    return copy;
}

Value WarriorData::toRaw() const
{
    // The levels are always written, so a copy takes them over instead of deriving them from the
    // rank.
    const Value levels = Value::list();
    for (const int level : skills)
        levels.push(level);
    return Value::record({ { "id", id }, { "lv", lv }, { "star", star }, { "rank", rank },
        { "skills", levels }, { "boss", boss }, { "buffs", buffs }, { "god", god } });
}

double WarriorData::getStarFactor() const { return systemConstant("star_fragment")[star][1].toNumber(1); }
double WarriorData::p1() const { return _config ? _config->p1 * getStarFactor() : 0; }
double WarriorData::p2() const { return _config ? _config->p2 * getStarFactor() : 0; }
double WarriorData::p3() const { return _config ? _config->p3 * getStarFactor() : 0; }
Attributes WarriorData::p10() const { return getQuality(_config ? _config->job : "", "p1"); }
Attributes WarriorData::p20() const { return getQuality(_config ? _config->job : "", "p2"); }
Attributes WarriorData::p30() const { return getQuality(_config ? _config->job : "", "p3"); }

Attributes& WarriorData::mergeAttributes(Attributes& value, bool isAdd) const
{
    if (isAdd) {
        value.p1 += p1() * lv;
        value.p2 += p2() * lv;
        value.p3 += p3() * lv;
        // Rounded before the conversion, so that the job's bonuses are reckoned from the rounded
        // primary stats.
        value.ceil();
    }
    if (_config) {
        const Value job = systemConstant("job")[_config->job];
        for (const auto& [name, stat] : std::span(Attributes::stats()).first(Attributes::kPrimaryCount)) {
            if (value.*stat != 0)
                value.merge(value.*stat, job[name], /*include1*/ false);
        }
    }
    return value.ceil();
}

Attributes WarriorData::getRankAttributes() const
{
    const auto current = getRank();
    // getRank builds a new record on each call, so its attributes can be moved out. Level growth
    // stays out here, as the callers add it separately.
    Attributes result = current ? std::move(current->attributes) : Attributes();
    return std::move(mergeAttributes(result, /*isAdd*/ false));
}

Attributes WarriorData::getLvAndStarAndRank() const
{
    Attributes result;
    mergeAttributes(result);
    result.add(getRankAttributes());
    return result;
}

void WarriorData::initAttributes(bool isClear)
{
    // Without clearing, the sums land on top of what is there; a second call would then count
    // everything twice.
    if (isClear)
        attributes = equipAttrs = Attributes();
    mergeAttributes(attributes);
    attributes.add(getRankAttributes());
    addEquips();
    attributes.ceil();
}

void WarriorData::addEquips()
{
    const std::vector<int> tiers = getEquipTiers();
    // tiers must not be longer than the config's equip list, and has to be empty without a config.
    for (size_t i = 0; i < tiers.size(); ++i)
        equipAttrs.add(Attributes(EquipData::getRow(getEquipRankId(_config->equip[i], tiers[i]))["attrs"]));
    // The conversion happens in equipAttrs itself, so it also holds the bonuses from the primary
    // stats of the equipment.
    attributes.add(mergeAttributes(equipAttrs, /*isAdd*/ false));
}

Attributes WarriorData::getHorcrux() const
{
    const auto relics = findModel<ModelHorcrux>();
    return relics ? Attributes(relics->getTotalAttributes()) : Attributes();
}

Attributes WarriorData::getDragon() const
{
    const auto dragons = findModel<ModelDragon>();
    return dragons && _config ? dragons->getAttributes(_config->job, _config->sex) : Attributes();
}

// A unit wears the tier above its rank everywhere.
std::vector<int> WarriorData::getEquipTiers() const
{
    const size_t slots = _config ? std::min<size_t>(_config->equip.size(), kSlots) : 0;
    // Added as a double, since rank comes unchecked from the record and an int sum could overflow.
    return std::vector<int>(slots, numberToInt(rank + 1.0));
}

std::vector<Ref<EquipData>> WarriorData::getEquips(const Value& viewTag) const
{
    std::vector<Ref<EquipData>> equips;
    const std::vector<int> tiers = getEquipTiers();
    for (size_t i = 0; i < tiers.size(); ++i) {
        const String equipId = getEquipRankId(_config->equip[i], tiers[i]);
        const auto equip = make<EquipData>(equipId, userModel().getItemCountById(equipId));
        equip->state = EquipData::kWorn;
        equip->index = static_cast<int>(i);
        equip->tag = viewTag;
        equips.push_back(equip);
    }
    return equips;
}

String WarriorData::getEquipRankId(const String& equipId, int tier) const
{
    return equipId.substr(0, EquipData::kLineLength) + Tools::fillString(tier, 2);
}

int WarriorData::power() const { return numberToInt(std::ceil(attributes.getPower() + getSkillPower())); }

int WarriorData::getSkillLevel(size_t skill) const
{
    // skills leaves out the basic attack, so skill 1 is entry 0.
    return skill > 0 && skill <= skills.size() ? skills[skill - 1] : 0;
}

int WarriorData::getSkillPower() const
{
    const Value weights = systemConstant("power");
    const double a = weights["sk_a"].toNumber(0);
    const double b = weights["sk_b"].toNumber(0);
    const double c = weights["sk_c"].toNumber(0);
    double sum = 0;
    for (size_t i = 1; _config && i < _config->skills.size(); ++i) {
        const double level = getSkillLevel(i);
        // Each skill is rounded by itself before summing. With a 0.5, b 2 and c 10, level 4 gives
        // 8 + 8 + 10 = 26; at level 0 only c remains.
        sum += Tools::toCeil(a * level * level + b * level + c);
    }
    return numberToInt(sum);
}

String WarriorData::getAttrs() const { return attributes.getAttrs(); }

int WarriorData::range() const
{
    // The lookup is kept until resetRange. A missing skill is stored as -1, because 0 means not
    // looked up; a skill whose reach is 0 is therefore looked up on every call.
    if (_range == 0) {
        const auto basic
            = _config && !_config->skills.empty() ? SkillData::getConfig(_config->skills[0]) : nullptr;
        _range = basic ? basic->range : -1;
    }
    return _range;
}
