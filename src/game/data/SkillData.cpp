/*
 * Builds a skill's record from its id, where a test row goes before the one in cfg_Skill, and
 * answers from the system tables what its next level costs and how its level is shown.
 */
#include "game/data/SkillData.h"

#include "game/base/Shorthand.h"
#include "game/view/layer/effect/EffectTest.h"
#include "game/view/layer/game/ModelGame.h"

SkillData::SkillData(String skillId, int level)
    : id(std::move(skillId))
    , lv(level)
    , config(getConfig(id))
{
}

Ref<SkillConfig> SkillData::getConfig(const String& id)
{
    Value row = EffectTest::getTestObject(EffectTest::kSkills, id);
    if (!row.isRecord())
        row = gameModel().cfg_Skill[id];
    if (!row.isRecord())
        return {};
    row.set("id", id);
    return make<SkillConfig>(row);
}

int SkillData::getRange() const { return config ? config->range : 0; }

String SkillData::getRankName() const
{
    constexpr int kFirstRank = 20061;
    // index must be 1 or more. With an entry of 2 the message is 20063.
    return msg(kFirstRank + systemConstant("skill_unlock_rank")[index - 1].toInt());
}

int SkillData::getUpCost() const
{
    for (const Value& band : systemConstant("skill_up").items()) {
        const String levels = band[0].toText(); // "11-25"
        const size_t dash = levels.find('-');
        if (dash == String::npos)
            continue;
        const double low = textToNumber(std::string_view(levels).substr(0, dash));
        const double high = textToNumber(std::string_view(levels).substr(dash + 1));
        // A band that holds 100 and 50 asks 100 * 12 + 50 = 1250 at level 12.
        if (low <= lv && lv <= high)
            return numberToInt(band[1][0].toNumber(0) * lv + band[1][1].toNumber(0));
    }
    return -1;
}

int SkillData::getLvShow() const
{
    const Value first = systemConstant("skill_init_lv")[index - 1];
    // A skill that begins at level 11 shows level 13 as 3.
    return lv - (first.isNone() ? 1 : first.toInt()) + 1;
}

String SkillData::getDesc() const { return config ? config->getFinalDesc(lv) : String(); }
