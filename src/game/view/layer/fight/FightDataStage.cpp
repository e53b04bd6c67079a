/*
 * Turns one stage record of the tables into the fields of FightData that a battle starts from.
 * setPVEData copies the plain fields, then walks the entries of the stage's "line" list and builds
 * teams for each. A team starts as WarriorData, read from the tables or fetched from the player's
 * line-up; updateWarriorData then applies boss, stage and skill adjustments, and getPlayerObj
 * flattens the unit into a record. The type has to be settled first, because it decides where the
 * own side comes from and whether enemies are raised to elites.
 */
#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/utils/Tools.h"
#include "game/view/layer/fight/FightData.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "platform/value/Sort.h"

// Descriptions that the client builds from a stage of the tables.
namespace {

using Units = std::vector<Ref<WarriorData>>;
enum class Side { Own, Enemy };
enum class Row { Front, Bench };

constexpr int kMap = 0, kEnemies = 1, kOwn = 2; // Of a stage's line entry.
constexpr int kEliteStats = 7, kEliteLevelFactor = 8, kEliteLevels = 9; // Of "combat_advanced".
constexpr int kFull = 1000;
constexpr Attributes::Stat kSkillBonuses[] { &Attributes::sk0, &Attributes::sk1, &Attributes::sk2,
    &Attributes::sk3, &Attributes::sk4 };
// Each name serves twice: as the key in a unit's record and as the name given to
// Attributes::statOf. That result is dereferenced without a check, so a name has to be known there
// before it may be listed here.
constexpr std::string_view kRecordStats[] { "hp0", "hp1", "hp2", "mp0", "mp1", "mp2", "mp3", "cure", "ap0",
    "ap1", "dp0", "dp1", "cp1", "cp2", "cp3", "cp4", "cp5", "anti0", "anti1", "suck0", "suck1", "idp0",
    "idp1" };

// Factors come before additions, and the rounding up comes last: 103 with "mul" 1.1 and "add" 5
// becomes 118.3 and then 119. An extra that is no record changes nothing, not even the rounding.
void setExtraAttrs(WarriorData& unit, const Value& extra)
{
    if (!extra.isRecord())
        return;
    if (const Value factors = extra["mul"]; factors.isRecord())
        unit.attributes.mul(Attributes(factors));
    else if (factors)
        unit.attributes.mul(factors);
    if (const Value more = extra["add"])
        unit.attributes.add(more);
    unit.attributes.ceil();
    // These replace what the unit has instead of adding to it, so when several extras are applied
    // in a row, the last one with the key wins.
    if (const Value buffs = extra["buffs"])
        unit.buffs = buffs;
    if (const Value turn = extra["turn"])
        unit.turn = turn;
}

// The order counts, since a later factor also scales earlier additions: a stat of 100 with 10
// added by "extra_all" and doubled by "extra2" gives 220, not 210.
void updateWarriorData(WarriorData& unit, Side side, Row row, int entry, const Value& stage)
{
    if (const Value boss = unit.boss ? gameModel().cfg_Boss[unit.boss] : Value()) {
        if (boss["mul"])
            unit.attributes.mul(boss["mul"]);
        if (boss["add"])
            unit.attributes.add(boss["add"]);
    }
    setExtraAttrs(unit, stage["extra_all"]);
    if (side == Side::Own) {
        setExtraAttrs(unit, stage["extra1"]);
        if (row == Row::Bench && model<ModelGuide>().hasAGuide())
            setExtraAttrs(unit, stage["extra_bench"]);
    } else {
        setExtraAttrs(unit, stage["extra2"]);
        // Indexed like stage["line"], so each entry can strengthen its own enemies.
        setExtraAttrs(unit, stage["extra_scene"][entry]);
    }
    // Comes last because every extra before it can still change sk0 to sk4. The smaller of both
    // sizes covers units with fewer skills than bonuses, and the reverse.
    for (size_t slot = 0; slot < std::min(unit.skills.size(), std::size(kSkillBonuses)); ++slot)
        unit.skills[slot] = i32(unit.skills[slot] + unit.attributes.*kSkillBonuses[slot]);
}

Value getPlayerObj(const WarriorData& unit)
{
    const Attributes& stats = unit.attributes;
    const Value record = Value::record({ { "id", unit.id }, { "res", unit.res() }, { "lv", unit.lv },
        { "star", unit.star }, { "rank", unit.rank },
        { "skills", Value::list(std::vector<Value>(unit.skills.begin(), unit.skills.end())) },
        { "boss", unit.boss }, { "god", unit.god } });
    for (const auto& [key, value] :
        { Value::Field("turn", unit.turn), Value::Field("buffs", unit.buffs), Value::Field("eff", unit.eff) })
        if (value)
            record.set(key, value.copyValues());
    for (const std::string_view name : kRecordStats)
        record.set(name, stats.**Attributes::statOf(name));

    // The maximum grows with the level: with 20 and 1000, level 50 has 2000. An mp0 of 500 is then
    // 250 thousandths, and an mpp of 100 lifts the start to 350. A negative mpp counts as 0.
    const int energyMax = Tools::toCeil(ModelFight::MP_MAX_A * unit.lv + ModelFight::MP_MAX_B);
    const int energy = Tools::toCeil(i32(std::max(0.0, stats.mpp)) + stats.mp0 / energyMax * kFull);
    record.set("hpp", std::min(kFull, i32(kFull + stats.hpp)));
    record.set("mpp", std::clamp(energy, 0, kFull));
    return record;
}

Ref<WarriorData> readUnit(const Value& entry)
{
    // A copy, because the id is rewritten below and the table's entry has to stay as it is.
    const Value own = entry.copyValues();
    own.set("id", Tools::formatWarriorId(entry["id"].toText()));
    const auto unit = make<WarriorData>(own);
    // The entry is its own extra: "mul", "add", "buffs" and "turn" may stand right beside the id.
    setExtraAttrs(*unit, own);
    return unit;
}

void makeElite(WarriorData& unit)
{
    const Value elite = systemConstant("combat_advanced");
    // With factor 1.25 and 5 levels, level 21 becomes 31.25 and is cut to 31. The level is set
    // before initAttributes, so that the attributes are set up for the new one.
    unit.lv = i32(elite[kEliteLevelFactor].toNumber(1) * unit.lv + elite[kEliteLevels].toNumber(0));
    unit.initAttributes();
    unit.attributes.pve_A(elite[kEliteStats].toNumber(1));
}

// Of a pair [front, bench]. In front the shortest reach comes first.
Units getMonster(const Value& rows, Row row, int type)
{
    Units units;
    for (const Value& entry : rows[static_cast<int>(row)].items()) {
        units.push_back(readUnit(entry));
        if (type == ModelPVE::ADVANCED && units.back()->config())
            makeElite(*units.back());
    }
    // Units without a configuration have no range to ask for and get -1. The sort is stable, so
    // reaches of 900, 300, 300 become 300, 300, 900 with the equal ones in table order.
    const auto reach = [](const Ref<WarriorData>& unit) { return unit->config() ? unit->range() : -1.0; };
    if (row == Row::Front)
        sortWith(units, [&](const auto& a, const auto& b) { return reach(a) - reach(b); });
    return units;
}

// The bench gives up its last unit first.
Units getMyTeam(Row row)
{
    ModelUser& user = userModel();
    const Value lineUp = user.getEmbattleId(ModelUser::kCurrentMode, /*checkGod*/ true);
    Units units;
    // Ids without a hero are skipped, so the row closes up and a position in the result need not
    // match the place in the line-up.
    for (const Value& id : lineUp[static_cast<int>(row)].items())
        if (const auto hero = user.getAvatarById(id.toText(), /*checkGod*/ true))
            units.push_back(hero);
    if (row == Row::Bench)
        std::ranges::reverse(units);
    return units;
}

struct Team {
    Value records = Value::list();
    double power = 0;
};

Team setExtraTeam(Side side, Row row, int entry, const Value& stage, int type)
{
    const Value line = stage["line"][entry];
    // An own side without rows of its own falls back to the enemies' rows. For types from NORMAL
    // on this choice doesn't matter to the own side, which comes from the player's line-up.
    const Value rows = side == Side::Own && line[kOwn] ? line[kOwn] : line[kEnemies];
    const bool isLineUp = side == Side::Own && type >= ModelPVE::NORMAL;
    Team team;
    for (const auto& unit : isLineUp ? getMyTeam(row) : getMonster(rows, row, type)) {
        updateWarriorData(*unit, side, row, entry, stage);
        // Power is taken after the adjustments above, so it includes the extras of the stage.
        team.power += unit->config() ? unit->power() : 0;
        team.records.push(getPlayerObj(*unit));
    }
    return team;
}

Value describeExtraAvatar(const Value& wish)
{
    const Value extra = wish.copyValues();
    if (const Value entry = extra["a"]) {
        const auto hero = readUnit(entry);
        // The empty stage leaves out all stage extras; boss values and skill bonuses still apply.
        updateWarriorData(*hero, Side::Own, Row::Front, 0, {});
        extra.set("a", getPlayerObj(*hero));
    }
    return extra;
}

// NORMAL and ADVANCED stages must have earned full stars; three other types offer it at once, and
// the rest not at all.
bool offersAutoFight(const String& id, int type)
{
    if (type == ModelPVE::NORMAL || type == ModelPVE::ADVANCED)
        return ModelPVE::isCombat_B(id)
            && model<ModelPVE>().getCombatStarAndCount(id, type)["star"].toInt() >= ModelPVE::kAllStars;
    return type == ModelPVE::GRAVE || type == ModelPVE::DEVIL || type == ModelPVE::FIGHT;
}

}

void FightData::setPVEData(const Value& stage)
{
    const ModelPVE& campaign = model<ModelPVE>();
    id = stage["id"].toText();
    type = stage["type"].isNone() ? campaign.type : stage["type"].toInt();
    name = stage["name"].toText();
    name1 = stage["name1"].toText();
    if (type == ModelPVE::DEVIL)
        name1 = Tools::replaceString(campaign.select["name"].toText(), Value::list({ userModel().name }));
    seed = stage["seed"].toInt();
    autoFight = offersAutoFight(id, type) ? 1 : 0;
    extraAvatar = describeExtraAvatar(stage["extra_avatar"]);
    extraDragon = stage["extra_dragon"].copyValues();
    power1 = 0;
    scene = Value::list();

    // Three entries give one scene with three lines if parallel, and own teams are built for each
    // line. Otherwise they give three scenes of one line each, and the teams built at entry 0
    // serve throughout.
    const bool isParallel = stage["scene"] == 1;
    const int entries = stage["line"].isList() ? stage["line"].size() : 0;
    Team front, bench;
    for (int entry = 0; entry < entries; ++entry) {
        if (entry == 0 || isParallel) {
            front = setExtraTeam(Side::Own, Row::Front, entry, stage, type);
            bench = setExtraTeam(Side::Own, Row::Bench, entry, stage, type);
        }
        // Later lines of a parallel stage don't count toward the own power.
        if (entry == 0)
            power1 = i32(front.power + bench.power);
        if (entry == 0 || !isParallel)
            scene.push(Value::record({ { "line", Value::list() } }));
        scene[scene.size() - 1]["line"].push(Value::record(
            { { "map", stage["line"][entry][kMap] }, { "team1", front.records }, { "bench1", bench.records },
                { "team2", setExtraTeam(Side::Enemy, Row::Front, entry, stage, type).records },
                { "bench2", setExtraTeam(Side::Enemy, Row::Bench, entry, stage, type).records } }));
    }
}
