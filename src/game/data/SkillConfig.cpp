/*
 * Reads a skill row once and works out on demand what the skill does at a level. The constructor
 * fills the fields, deriving from the id what the row leaves out; the getFinal methods then build
 * new tables from them. getFinalStepList joins the shared attributes with three kinds of growth,
 * by power, by level and by the caster's stats, while getFinalPassive uses the first two. getJobs
 * and getFinalDesc read those results, so a change to the growth reaches both.
 */
#include "game/data/SkillConfig.h"

#include "game/base/Shorthand.h"
#include "game/utils/Tools.h"
#include "game/view/layer/fight/ModelFight.h"

namespace {

int milliseconds(double seconds) { return numberToInt(seconds * 1000); }

int lastDigit(const String& id)
{
    // An id that is empty or ends in another character counts as ending in 0.
    return !id.empty() && id.back() >= '0' && id.back() <= '9' ? id.back() - '0' : 0;
}

// How much the "up" table counts at a level.
double upRate(int lv)
{
    const Value power = systemConstant("power");
    return Tools::toCeil(power["sk_a"].toNumber(0) * lv * lv + power["sk_b"].toNumber(0) * lv);
}

Value scaled(const Value& table, double rate)
{
    return table.isNone() ? Value() : Tools::coverObj(Value::record(), table, rate);
}

// Adds to what the target has; the factor of the step switches it off with 0.
void addExisting(const Value& target, const Value& add, double factor = 1)
{
    if (!add.isNone() && factor != 0)
        Tools::coverObj(target, add, factor, /*_mustExist*/ true);
}

// The share that a buff changes, from its value against the resistance.
std::optional<double> buffShare(std::string_view buff, double value)
{
    constexpr std::string_view kPlain[] = { "resistance0", "resistance1" };
    constexpr std::string_view kRaising[]
        = { "fast", "strong", "strong0", "strong1", "steel", "steel0", "steel1" };
    constexpr std::string_view kLowering[]
        = { "slow", "weak", "weak0", "weak1", "sunder", "sunder0", "sunder1" };
    const double full = ModelFight::SKILL_RESISTANCE_0;
    // A zero divisor yields 1, so both formulas below give a share of 0.
    const auto quotient = [](double a, double b) { return b != 0 ? a / b : 1; };
    if (std::ranges::count(kPlain, buff))
        return value;
    if (std::ranges::count(kRaising, buff))
        return quotient(full + value, full) - 1;
    // If full were 100, a value of 25 would give 125 / 100 - 1 = 0.25 above and 1 - 100 / 125 =
    // 0.2 here.
    if (std::ranges::count(kLowering, buff))
        return 1 - quotient(full, full + value);
    return {};
}

void roundNumbers(const Value& table)
{
    for (const auto& [key, value] : table.entries()) {
        if (value.isNumeric())
            table.set(key, fixedText(value.toNumber(), 0));
        else
            roundNumbers(value);
    }
}

}

SkillConfig::SkillConfig(const Value& rowOrSteps)
    : BaseConfig(rowOrSteps)
{
    if (rowOrSteps.isList()) {
        // A bare list of steps has no row to read, so the fields below keep their defaults.
        stepList = rowOrSteps;
        return;
    }
    const Value& row = rowOrSteps;
    const Value timing = row["pl"];
    warmup = milliseconds(timing[0].toNumber(0));
    cooldown = milliseconds(timing[1].toNumber(0));
    range = timing[2].toInt();
    air = row["air"].toInt();
    hpRate = row["hpr"].toNumber(0);
    cost = row["cost"].toInt();
    global = row["gl"];
    stepList = row["step"];
    passive = row["ps"];
    up = row["up"];
    lvup = row["lvup"];
    wrup = row["wrup"];

    // What the row leaves out follows from the id.
    const int digit = lastDigit(id);
    const auto given = [&](std::string_view key, int otherwise) {
        const Value value = row[key];
        return value.isNone() ? otherwise : value.toInt();
    };
    // The row's own "type" wins. Otherwise a leading D decides before the last digit: 1 is an
    // ultimate, 0 or no digit a basic attack, 2 to 9 an active skill.
    type = given("type",
        id.starts_with('D') ? kDragon
            : digit == 1    ? kUltimate
            : digit == 0    ? kBasic
                            : kActive);
    ball = given("ball", std::max(1, digit));
    if (type < kUltimate) {
        // Digit 2 goes to the front with 1000, while digit 3 gives 40 and digit 0 gives 10.
        // quietTime stays 0 for these types.
        priority = given("pri", digit == 2 ? 1000 : (digit + 1) * 10);
        return;
    }
    double seconds = 0;
    // The last step's delay is left out: delays of 0.2, 0.3 and 0.5 seconds give 500 milliseconds,
    // unless "qt" says otherwise.
    for (int i = 0; i + 1 < stepList.size(); ++i)
        seconds += stepList[i][0].toNumber(0);
    quietTime = milliseconds(row["qt"].toNumber(seconds));
}

Value SkillConfig::getFinalUp(int lv) const { return up.isNone() ? Value() : scaled(up, upRate(lv)); }
Value SkillConfig::getFinalLvUp(int lv) const { return scaled(lvup, lv); }

Value SkillConfig::getFinalWarriorUp(const SkillCaster* caster) const
{
    if (wrup.isNone() || !caster)
        return {};
    const Value sum = Value::record();
    for (const auto& [stat, table] : wrup.entries())
        Tools::coverObj(sum, table, caster->getInitKey(stat.textView()));
    return sum;
}

Value SkillConfig::getFinalPassive(int lv) const
{
    if (passive.isNone())
        return {};
    const Value result = passive.copyValues();
    addExisting(result, getFinalUp(lv));
    addExisting(result, getFinalLvUp(lv));
    return result;
}

Value SkillConfig::getFinalStepList(int lv, const SkillCaster* caster) const
{
    if (stepList.isNone())
        return {};
    const Value byPower = getFinalUp(lv);
    const Value byLevel = getFinalLvUp(lv);
    const Value byCaster = getFinalWarriorUp(caster);
    const Value steps = stepList.copyValues();
    for (const Value& step : steps.items()) {
        Value attributes = step[1];
        if (attributes.isNone())
            continue;
        // The shared attributes must be in place before the additions, which reach only what the
        // table already has. A new copy for each step keeps the steps apart.
        if (!global.isNone())
            attributes = Tools::coverObj(global.copyValues(), attributes);
        // A step can weigh each growth by its own factor; without one it counts once, and 0 turns
        // it off.
        addExisting(attributes, byPower, attributes["up"].toNumber(1));
        addExisting(attributes, byLevel, attributes["lvup"].toNumber(1));
        addExisting(attributes, byCaster, attributes["wrup"].toNumber(1));
        if (attributes["range"].isNone())
            attributes.set("range", range);
        // With shared attributes this is a new table, which the step does not hold until it is
        // set.
        step.set(1, attributes);
    }
    return steps;
}

std::vector<String> SkillConfig::getJobs() const
{
    const Value all = Value::record();
    for (const Value& step : getFinalStepList(1).items())
        Tools::coverObj(all, step[1], Tools::kKeepLarger);
    std::vector<String> kinds;
    for (const String kind : { "ap0", "ap1", "ap2", "ap3" }) {
        // One of "ap10", "ap11" or "ap12" is enough to list "ap1".
        if (all[kind + "0"] || all[kind + "1"] || all[kind + "2"])
            kinds.push_back(kind);
    }
    return kinds;
}

String SkillConfig::getFinalDesc(int lv) const
{
    if (desc.empty())
        return {};
    Value data = getFinalPassive(lv);
    if (data.isNone())
        data = Value::record();
    data.set("lv", lv + ModelFight::SKILL_HIT_ADD);
    if (const Value steps = getFinalStepList(lv); steps.size() > 0) {
        for (const Value& step : steps.items())
            Tools::coverObj(data, step[1], Tools::kKeepLarger);
        // Shares are computed from the full values, before roundNumbers drops the decimals.
        for (const auto& [buff, attributes] : data.entries()) {
            const Value values = attributes["vl"];
            if (!values[0].isNumeric())
                continue;
            if (const auto share = buffShare(buff.textView(), values[0].toNumber()))
                values.set(0, Tools::toPercentage(*share));
        }
    }
    roundNumbers(data);
    return Tools::formatString(desc, data);
}
