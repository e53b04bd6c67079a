/*
 * Computes a hero's stats in layers and answers what hero screens ask: texts, equipment states,
 * whether a rank-up is possible. initAttributes adds the layers in a fixed order and leaves the
 * artifacts' part in godAttrs, which getAttrs later takes off with the other bonuses to show the
 * hero's own part. Artifact stars, gold and materials are read from the shared user model at call
 * time, so a new star shows in the stats after the next initAttributes.
 */
#include "game/data/AvatarData.h"

#include "game/base/Shorthand.h"
#include "game/data/GodConfig.h"
#include "game/data/ModelUser.h"
#include "game/utils/Tools.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "platform/value/TextUnits.h"

#include <numeric>

namespace {

using A = Attributes;

// "名：100[ +20]": the hero's own part, then what equipment, artifacts, dragons and relics add.
String statLine(A::Stat stat, double total, double bonus)
{
    constexpr int kValue = 60045;
    const bool isSkill
        = stat == &A::sk0 || stat == &A::sk1 || stat == &A::sk2 || stat == &A::sk3 || stat == &A::sk4;
    const String name = msg(A::labelId(stat));
    // A label message that has no place for a value comes out the same with and without one; then
    // the value is appended by kValue.
    const auto withValue = [&](double value) {
        const String filled = msg(A::labelId(stat), { value }); // Skills may name their level.
        return filled != name ? filled : name + msg(kValue, { value });
    };
    // A total of 120 with a bonus of 20 gives own 100 and the text 100[ +20]; a total of 20 with
    // the same bonus leaves 0 and shows just [20].
    const double own = Tools::toInt(total - bonus);
    if (own > 0 && bonus > 0)
        return withValue(own) + "[" + (isSkill ? "   +" : " +") + numberToText(bonus) + "]\n";
    if (total == 0)
        return {};
    if (own == 0 && bonus > 0)
        return name + "：[" + numberToText(bonus) + "]\n";
    return withValue(total) + "\n";
}

bool isInBag(const Value& materials)
{
    // Materials without entries count as being in the bag.
    for (const auto& [item, count] : materials.entries()) {
        if (userModel().getItemCountById(item.toText()) < count.toNumber(0))
            return false;
    }
    return true;
}

}

AvatarData::AvatarData(const Value& raw)
    : WarriorData(raw, Unfinished())
    , exp(raw["exp"].toInt())
{
    for (const Value& tier : raw["s_rank"].items())
        s_rank.push_back(tier.toInt());
    if (raw["skills"].isNone())
        skills.clear(); // Only monsters take theirs from the rank.
    // Called here because a virtual call from the base constructor wouldn't reach this class, and
    // s_rank has to be filled first.
    initAttributes();
}

Ref<WarriorData> AvatarData::clone() const
{
    // Goes through toRaw and the constructor, so the stats are computed anew; the fields set below
    // are carried over by hand.
    const auto copy = make<AvatarData>(toRaw());
    copy->lock = lock;
    copy->leader = leader;
    copy->isCom = isCom;
    copy->select = select;
    copy->hp = hp;
    return copy;
}

Value AvatarData::toRaw() const
{
    const Value raw = WarriorData::toRaw();
    const Value tiers = Value::list();
    for (const int tier : s_rank)
        tiers.push(tier);
    raw.set("s_rank", tiers);
    raw.set("exp", exp);
    return raw;
}

void AvatarData::initAttributes(bool isClear)
{
    if (isClear)
        attributes = equipAttrs = godAttrs = Attributes();
    mergeAttributes(attributes);
    attributes.add(getRankAttributes());

    // Artifacts multiply what the hero is without equipment.
    godAttrs = attributes.clone();
    // Stats with no artifact factor become 0, so godAttrs holds just the addition: hp0 1000 with
    // factor 0.1 leaves 100, for 1100 in all.
    godAttrs.mulToAttrs(getGodAttributes());
    // ceil changes godAttrs itself, so the kept bonus equals the one added here.
    attributes.add(godAttrs.ceil());

    // Comes after the artifacts, which would otherwise multiply equipment, dragons and relics too.
    addEquips();
    attributes.add(getDragon());
    attributes.add(getHorcrux());
    attributes.ceil();
}

Attributes AvatarData::getGodAttributes() const
{
    Attributes factors;
    const auto artifacts = findModel<ModelGodMain>();
    if (!artifacts)
        return factors;
    const Value starFactors = artifacts->getAllGodConfig()["attr"];
    const Value stars = userModel().attrs["god"];
    for (const String& godId : artifacts->getAvatarGodsByAId(id)) {
        const double factor = starFactors[stars[godId].toInt()].toNumber(0);
        // Factors of several artifacts add up: a star factor of 0.5 on hp0 0.2 gives 0.1, and two
        // such artifacts 0.2.
        if (const auto artifact = factor != 0 ? GodConfig::get_Config(godId) : nullptr)
            factors.merge(factor, artifact->attributes, /*include1*/ true);
    }
    return factors;
}

Attributes AvatarData::getGodAttrById(const String& godId) const
{
    const auto artifact = GodConfig::get_Config(godId);
    if (!artifact)
        return {};
    Attributes result = std::move(artifact->attributes);
    result.mul(userModel().attrs["god"][godId].toNumber(0) / 100);
    return result;
}

Attributes AvatarData::getEquipAndForgeAndDragonAndGod() const
{
    Attributes bonus = godAttrs;
    bonus.add(equipAttrs);
    bonus.add(getHorcrux());
    bonus.add(getDragon());
    return bonus;
}

std::vector<int> AvatarData::getEquipTiers() const
{
    // The smaller size keeps the range inside s_rank; without a config the result is empty.
    const size_t slots = _config ? std::min(_config->equip.size(), s_rank.size()) : 0;
    return { s_rank.begin(), s_rank.begin() + static_cast<ptrdiff_t>(slots) };
}

std::vector<Ref<EquipData>> AvatarData::getEquips(const Value& viewTag) const
{
    const auto equips = WarriorData::getEquips(viewTag);
    for (size_t i = 0; i < equips.size(); ++i) {
        // Tiers above the rank keep the state from the base class. The index serves both lists, so
        // equips must stay in slot order.
        if (s_rank[i] <= rank)
            equips[i]->state = getEquipIsUp(*equips[i]) ? EquipData::kCanBeMade : EquipData::kLacksMaterials;
    }
    return equips;
}

bool AvatarData::getEquipIsUp(const EquipData& equip)
{
    return equip.type() == EquipConfig::EQUIP && equip.config && isInBag(equip.config->need);
}

int AvatarData::rankQuality() const { return systemConstant("equip_fragment")[rank + 1][3].toInt(); }
String AvatarData::bigRes() const { return res() + "_"; }
int AvatarData::getLvMax() const
{
    return std::max(userModel().lv, systemConstant("avatar_exp_config")[3].toInt());
}
int AvatarData::getRankMax() const { return systemConstant("rank_max").toInt(); }

String AvatarData::getRankName(bool isAll, bool isUp, bool isColor, int size, bool isEnter) const
{
    constexpr int kFirstRank = 20061;
    constexpr int kFirstStep = 20072;
    const int shown = rank + (isUp ? 1 : 0);
    String text = msg(kFirstRank + shown);
    if (isAll) {
        text += msg(kFirstStep + std::accumulate(s_rank.begin(), s_rank.end(), 0));
        if (isEnter) {
            String column;
            // Goes by character, not by byte, so multi-byte ones stay whole.
            for (const char32_t character : toCharacters(text)) {
                if (!column.empty())
                    column += '\n';
                appendCharacter(column, character);
            }
            text = column;
        }
    }
    // Colour comes last, so the line breaks above don't split its markup.
    return isColor ? Tools::formatFontColor(text, getBandColor(getRankBand(shown)), size) : text;
}

bool AvatarData::getRankUpIsOk() const
{
    if (rank >= getRankMax())
        return false;
    const auto current = getRank();
    if (!current || lv < current->lv || userModel().gold < current->gold || !isInBag(current->need))
        return false;
    // Comes last since it builds the equipment list; an empty list passes.
    return std::ranges::all_of(
        getEquips(), [](const auto& equip) { return equip->state == EquipData::kWorn; });
}

String AvatarData::getAttrs() const
{
    constexpr int kGrowthValue = 60043;
    String text;
    const auto addGrowth = [&](int label, double growth) {
        text += "{" + msg(label) + "：}(" + msg(kGrowthValue, { roundTo(growth, 2) }) + ")\n";
    };
    addGrowth(60054, p1());
    addGrowth(60055, p2());
    addGrowth(60056, p3());

    const Attributes bonus = getEquipAndForgeAndDragonAndGod();
    // mp3, hpp and mpp can't join this list, since labelId has no entry for them.
    for (const A::Stat stat : { &A::p1, &A::p2, &A::p3, &A::hp0, &A::hp1, &A::mp0, &A::mp1, &A::ap0, &A::ap1,
             &A::dp0, &A::dp1, &A::cp1, &A::cp2, &A::cp3, &A::cp4, &A::cp5, &A::anti0, &A::anti1, &A::suck0,
             &A::suck1, &A::sk0, &A::sk1, &A::sk2, &A::sk3, &A::sk4, &A::cure, &A::hp2 })
        text += statLine(stat, attributes.*stat, bonus.*stat);
    return text;
}
