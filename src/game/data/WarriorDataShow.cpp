/*
 * Answers what screens show of a unit from its star, rank, level and config together with the
 * system tables. Two offsets recur: the config's skill list begins with the basic attack while the
 * unlock ranks begin with the skill after it, and star costs are read from the row of the next
 * star. In the rank table zeros mark new colour bands and other numbers the steps within a band.
 */
#include "game/data/WarriorData.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarConfig.h"
#include "game/utils/Tools.h"

// What the screens show of a unit: skills, stars, ranks and names.

namespace {

constexpr int kFragments = 0, kGold = 3; // Columns of the star table.

// Everything that it takes to reach the star with which a hero begins.
double sumToFirstStar(const WarriorConfig* config, int column)
{
    // Adds up the rows to starMin inclusive. With starMin 2 and amounts of 10, 20 and 40 for stars
    // 1 to 3 the sum is 30; a unit that is no hero gets 0.
    double sum = 0;
    if (const auto hero = dynamic_cast<const AvatarConfig*>(config))
        for (const auto& [star, row] : systemConstant("star_fragment").entries())
            sum += star.toInt() <= hero->starMin ? row[column].toNumber(0) : 0;
    return sum;
}

}

std::vector<Ref<SkillData>> WarriorData::getSkills(const Value& viewTag) const
{
    std::vector<Ref<SkillData>> all;
    const Value unlockRanks = systemConstant("skill_unlock_rank");
    for (size_t i = 1; _config && i < _config->skills.size(); ++i) {
        const auto skill = make<SkillData>(_config->skills[i], getSkillLevel(i));
        skill->tag = viewTag;
        skill->index = static_cast<int>(i);
        skill->isLock = rank < unlockRanks[i - 1].toNumber();
        // The skill is held back once its shown level has caught up with the unit's level.
        skill->isMax = lv <= skill->getLvShow();
        all.push_back(skill);
    }
    return all;
}

std::vector<Ref<SkillData>> WarriorData::getSkillDataList() const
{
    std::vector<Ref<SkillData>> all;
    for (size_t i = 0; _config && i < _config->skills.size(); ++i) {
        const String& skill = _config->skills[i];
        // An empty id keeps its place as null, so that positions match the config.
        all.push_back(skill.empty() ? nullptr : make<SkillData>(skill, getSkillLevel(i)));
    }
    return all;
}

Ref<SkillData> WarriorData::getUnlockRankSkill() const
{
    const Value unlockRanks = systemConstant("skill_unlock_rank");
    const auto all = getSkills();
    for (int i = unlockRanks.size() - 1; i >= 0; --i) {
        // getSkills has already dropped the basic attack, so entry i here matches its entry i. If
        // several entries share the rank, the last one decides.
        if (unlockRanks[i].toNumber() == rank)
            return i < static_cast<int>(all.size()) ? all[static_cast<size_t>(i)] : nullptr;
    }
    return {};
}

int WarriorData::starMax() const
{
    int highest = 0;
    for (const auto& [number, row] : systemConstant("star_fragment").entries())
        highest = std::max(highest, number.toInt());
    return highest;
}

int WarriorData::getAvatarFragmentMax(bool isAdd) const
{
    if (star >= starMax())
        return -1;
    // At star 2 the row of star 3 is read; the check above covers the top.
    return isAdd ? numberToInt(sumToFirstStar(config(), kFragments))
                 : systemConstant("star_fragment")[star + 1][kFragments].toInt();
}

int WarriorData::getUpPrice(bool isUnlock) const
{
    return isUnlock ? numberToInt(sumToFirstStar(config(), kGold))
                    : systemConstant("star_fragment")[star + 1][kGold].toInt();
}

String WarriorData::getRankId() const { return getRankIdOf(rank); }
Ref<RankConfig> WarriorData::getRank() const { return RankConfig::getConfig(getRankId()); }
Ref<RankConfig> WarriorData::getRankBefore() const
{
    return rank > 0 ? RankConfig::getConfig(getRankIdOf(rank - 1)) : nullptr;
}

String WarriorData::getRankIdOf(int number) const
{
    return _config ? _config->ranks + Tools::fillString(number, 2) : String();
}

int WarriorData::getRankShow() const { return getRankBand(rank); }

int WarriorData::getRankBand(int rank)
{
    const Value steps = systemConstant("rank_quality");
    int band = 0;
    // Counts the zeros up to the rank. For 0, 0, 1, 0, 1 a rank of 3 gives three, and a rank past
    // the end counts as the last entry.
    for (int i = std::min(rank, steps.size() - 1); i >= 0; --i)
        band += steps[i].toNumber() == 0;
    return band;
}

uint32_t WarriorData::getBandColor(int band)
{
    constexpr std::array<uint32_t, 5> kColors { 0xFFFFFF, 0x499600, 0x008FBE, 0xD801C1, 0xFFCC5E };
    // Band 0 takes the first colour and anything above 5 the last.
    return kColors[static_cast<size_t>(std::clamp<int>(band, 1, kColors.size()) - 1)];
}

int WarriorData::getExpMax() const
{
    // A fixed entry for the next level goes before the curve. With 2, 10 and 5 the curve gives 800
    // + 200 + 5 = 1005 at level 20.
    const Value fixed = systemConstant("avatar_up_exp")[lv + 1];
    if (!fixed.isNone())
        return fixed.toInt();
    const Value curve = systemConstant("avatar_exp_config");
    const double level = lv;
    return numberToInt(
        curve[0].toNumber(0) * level * level + curve[1].toNumber(0) * level + curve[2].toNumber(0));
}

int WarriorData::getType() const
{
    constexpr std::string_view kJobs[] = { J0, J1, J2, J3 };
    const auto found = std::ranges::find(kJobs, _config ? std::string_view(_config->job) : J0);
    // An unknown or empty job counts as type 0.
    return found == std::end(kJobs) ? 0 : static_cast<int>(found - kJobs);
}

String WarriorData::getTypeName() const
{
    return _config ? systemConstant("job")[_config->job]["name"].toText() : String();
}

String WarriorData::getFearString() const
{
    constexpr int kFearText = 35129;
    const Value jobs = systemConstant("job");
    std::vector<std::pair<double, String>> lines;
    for (const auto& [key, rate] : jobs[_config ? _config->job : String()]["fear"].entries()) {
        const std::string_view damage = key.textView(); // "ap2" is dealt by "j2".
        // A key whose third character is not 0 to 3 names no job and is skipped.
        if (damage.size() < 3 || damage[2] < '0' || damage[2] > '3')
            continue;
        const String name = jobs[String("j") + damage[2]]["name"].toText();
        const String percent = numberToText(roundTo(rate.toNumber(0) * 100, 2)) + "%";
        lines.emplace_back(rate.toNumber(0), msg(kFearText, { name, percent }) + "\n");
    }
    // Highest rate first; equal rates keep the order of the table.
    std::ranges::stable_sort(lines, std::greater(), &std::pair<double, String>::first);
    String text;
    for (const auto& [rate, line] : lines)
        text += line;
    return text;
}

String WarriorData::getName(bool isAdd, int size) const
{
    String name = _config ? _config->name : String();
    const int step = systemConstant("rank_quality")[rank].toInt();
    // A step of 0 starts a band and gets no suffix.
    if (isAdd && step != 0)
        name += Tools::formatFontColor(" +" + std::to_string(step), getBandColor(getRankShow()), size);
    return name;
}
