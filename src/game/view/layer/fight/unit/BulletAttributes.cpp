/*
 * Turns one step of a skill, read from a data record, into the numbers a hit carries, and works
 * out what they do to a given target. The constructor draws the random part of each attack once,
 * so repeated hits share the same base amounts. The chances and shares are different: they read
 * ratings and levels from the attacker and the target when called. Copies made by clone and
 * withBonus leave the original as it was and share its `worse`.
 */
#include "game/view/layer/fight/unit/BulletAttributes.h"

#include "game/utils/Random.h"
#include "game/utils/Tools.h"
#include "game/view/layer/fight/FightNumbers.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/unit/Warrior.h"

namespace {

constexpr int kDeepestBonus = 8; // A step may hold itself.

// By kind: flat amount, rate, bound of the random part.
constexpr const char* kAttackKeys[BulletAttributes::kKinds][3] = {
    { "ap00", "ap01", "ap02" },
    { "ap10", "ap11", "ap12" },
    { "ap20", "ap21", "ap22" },
    { "ap30", "ap31", "ap32" },
};

// What weakens with a fade, beside the attack.
constexpr std::array kAmounts {
    &BulletAttributes::cureHp,
    &BulletAttributes::cureMp,
    &BulletAttributes::cutHp,
    &BulletAttributes::cutHpp,
    &BulletAttributes::cutHppp,
    &BulletAttributes::cutMp,
    &BulletAttributes::mov,
    &BulletAttributes::blow,
};

// A rating counts for less against a higher level.
double ratingShare(double rating, int level, double base, double perLevel)
{
    // A rating of 100 against a resistance of 300 gives 100 / 400 = 0.25, and a higher rating
    // gains ever less. The max keeps the resistance from falling below perLevel when the level is
    // 0 or base is negative.
    return rating / (rating + std::max(perLevel, level * perLevel + base));
}

double withinOne(double share) { return std::min(1.0, std::max(0.0, share)); }

double stealShare(int rating, const Warrior& target)
{
    return ratingShare(rating, target.lv, ModelFight::SUCK_RESISTANCE_0, ModelFight::SUCK_RESISTANCE_1);
}

int reflected(int rating, const Warrior& attacker, int amount)
{
    const double share
        = ratingShare(rating, attacker.lv, ModelFight::ANTI_RESISTANCE_0, ModelFight::ANTI_RESISTANCE_1);
    return Tools::toCeil(withinOne(share) * amount);
}

// The sum is formed in double, where two ints cannot overflow.
void addTo(int& amount, int more) { amount = i32(static_cast<double>(amount) + more); }

// Merges into a copy, because the table may still belong to the step that other projectiles read.
Value merged(const Value& table, const Value& bonus) { return Tools::coverObj(table.copyValues(), bonus, 1); }

}

BulletAttributes::BulletAttributes(Warrior& attacker, const Value& step, int bonusDepth)
    : type(step["type"].toInt())
    , hitLv(i32(step["lv"].toNumber(0) + ModelFight::SKILL_HIT_ADD))
    , extraHit(step["hit"].toNumber(0))
    , extraCrit(step["crit"].toNumber(0))
    , suckHp(step["suckhp"].toNumber(0))
    , suckMp(step["suckmp"].toNumber(0))
    , purify(step["purify"])
    , buffs(step)
    , src(&attacker)
    , deadly(i32(step["deadly"].toNumber(1)))
    , breakin(step["breakin"].toNumber(1))
{
    const auto number = [&step](const char* key) { return step[key].toNumber(0); };
    const int attack0 = attacker.getAp0(), attack1 = attacker.getAp1();
    // Kind 0 grows with the first attack value, the other three with the second.
    for (int kind = 0; kind < kKinds; ++kind) {
        const auto [flat, rate, bound] = kAttackKeys[kind];
        ap[kind] = getAp(kind == 0 ? attack0 : attack1, number(rate), i32(number(flat)), i32(number(bound)));
    }
    // Neither call passes a bound, so healing has no random part.
    const int heal
        = i32(number("curehp") + getAp(attack0, number("cure0")) + getAp(attack1, number("cure1")));
    // The attacker's cure rating counts in thousandths: 200 turns a heal of 1000 into 1200.
    cureHp = Tools::toCeil(heal * (1 + attacker.getKey(&Attributes::cure) / 1000.0));
    cureMp = Tools::toCeil(number("curemp"));
    cutHp = Tools::toCeil(number("cuthp"));
    cutHpp = Tools::toCeil(number("cuthpp"));
    cutHppp = Tools::toCeil(number("cuthppp"));
    cutMp = Tools::toCeil(number("cutmp"));
    mov = Tools::toCeil(number("mov"));
    blow = Tools::toCeil(number("blow"));
    // The record holds a pair, the bonus step and its condition. Depth starts at 0 and grows by
    // one per level, so a step that contains itself ends after eight nested bonuses instead of
    // recursing forever.
    if (const Value bonus = step["worse"]; bonus && bonusDepth < kDeepestBonus) {
        worse = std::make_shared<BulletAttributes>(attacker, bonus[0], bonusDepth + 1);
        worseCondition = bonus[1];
    }
}

// Defaulted here, where Warrior is a complete type; the header only declares it.
BulletAttributes::BulletAttributes(const BulletAttributes&) = default;
BulletAttributes& BulletAttributes::operator=(const BulletAttributes&) = default;
BulletAttributes::~BulletAttributes() = default;

int BulletAttributes::getAp(int base, double rate, int flat, int bound)
{
    // Base 200 at rate 1.5 with 30 flat gives 330 before the random part.
    double amount = Tools::toCeil(base * rate + flat);
    // Adding 1.0 in double avoids an int overflow at the largest bound. Without a bound nothing is
    // drawn.
    if (bound > 0)
        amount += Random::getRandom(i32(bound + 1.0));
    return std::max(0, i32(amount));
}

// A fade of 0.25 turns an attack of 200 into 150. Only attacks and the listed amounts shrink;
// shares, buffs and the bonus behind `worse` keep their strength.
BulletAttributes BulletAttributes::clone(double fade) const
{
    BulletAttributes weaker = *this;
    for (int& amount : weaker.ap)
        amount = Tools::toCeil(amount * (1 - fade));
    for (const auto amount : kAmounts)
        weaker.*amount = Tools::toCeil(this->*amount * (1 - fade));
    return weaker;
}

BulletAttributes BulletAttributes::withBonus() const
{
    // The caller must make sure that there is a bonus and that worseCondition holds, as the
    // condition is not tested here. The result still carries `worse`, so a second call would add
    // it again.
    assert(worse);
    BulletAttributes sum = *this;
    for (int kind = 0; kind < kKinds; ++kind)
        addTo(sum.ap[kind], worse->ap[kind]);
    for (const auto amount : kAmounts)
        addTo(sum.*amount, (*worse).*amount);
    addTo(sum.type, worse->type);
    addTo(sum.hitLv, worse->hitLv);
    sum.extraHit += worse->extraHit;
    sum.extraCrit += worse->extraCrit;
    sum.suckHp += worse->suckHp;
    sum.suckMp += worse->suckMp;
    // The word "del" in the bonus drops the purify part altogether; otherwise the bonus is merged
    // over it.
    sum.purify = worse->purify == "del" ? Value() : merged(purify, worse->purify);
    sum.buffs = merged(buffs, worse->buffs);
    return sum;
}

// Chances

bool BulletAttributes::checkMiss(const Warrior& target) const
{
    if (target.team == src->team || target.hasBuff(Buff::STUN) || target.hasBuff(Buff::FROZEN)
        || target.hasBuff(Buff::BIND))
        return false;
    // Hit beyond the target's miss rating counts as 0, not as a negative rating.
    const int rating = std::max(0, i32(static_cast<double>(target.getMiss()) - src->getHit()));
    const double share
        = ratingShare(rating, src->lv, ModelFight::MISS_RESISTANCE_0, ModelFight::MISS_RESISTANCE_1);
    int chance = Tools::toCeil(std::max(0.0, share - extraHit) * 1000);
    if (type != SkillConfig::kBasic) {
        const double byLevel = (static_cast<double>(target.lv) - hitLv) / (target.lv + ModelFight::SKILL_HIT);
        // Skills other than basic ones add a part by level to half the rating's chance. With no
        // extraHit, a share of 0.25 gives 250, and a level part of 0.125 gives 125 + 125 = 250
        // thousandths.
        chance = Tools::toCeil(std::max(0.0, byLevel - extraHit) * 1000 + chance / 2.0);
    }
    return Random::getRandom() < chance;
}

bool BulletAttributes::checkCrit(const Warrior& target) const
{
    if (target.team == src->team)
        return false;
    const double share = ratingShare(
        src->getCritLv(), target.lv, ModelFight::CRIT_RESISTANCE_0, ModelFight::CRIT_RESISTANCE_1);
    int chance = Tools::toCeil(std::max(0.0, share + extraCrit) * 1000);
    // Halves the rating's part but keeps extraCrit whole: a share of 0.25 with 0.125 extra gives
    // 375, then (375 + 125) / 2 = 250, which is 125 + 125.
    if (type != SkillConfig::kBasic)
        chance = Tools::toCeil((chance + extraCrit * 1000) / 2);
    return Random::getRandom() < chance;
}

// Shares and amounts

double BulletAttributes::countSuck0Rate(const Warrior& target) const
{
    // The rating's share and the step's own share add up, and the sum is held between 0 and 1.
    return withinOne(stealShare(src->getKey(&Attributes::suck0), target) + suckHp);
}

double BulletAttributes::countSuck1Rate(const Warrior& target) const
{
    return withinOne(stealShare(src->getKey(&Attributes::suck1), target) + suckHp);
}

double BulletAttributes::countSuck2Rate() const { return withinOne(suckHp); }

int BulletAttributes::countAnti0(const Warrior& target) const
{
    // Roles are swapped here: the target's rating works against the attacker's level. The amount
    // is the raw attack, before fear, defence or a critical hit.
    return reflected(target.getKey(&Attributes::anti0), *src, ap[0]);
}

int BulletAttributes::countAnti1(const Warrior& target) const
{
    return reflected(target.getKey(&Attributes::anti1), *src, ap[1]);
}

double BulletAttributes::countDeBuffReduce(const Warrior& target) const
{
    return withinOne(ratingShare(target.getKey(&Attributes::cp4), src->lv, ModelFight::WILL_RESISTANCE_0,
        ModelFight::WILL_RESISTANCE_1));
}

int BulletAttributes::getDamage(int kind, Warrior& target, bool isCrit) const
{
    // Leaving first keeps a target from announcing resistance to a kind that the step does not
    // deal.
    if (ap[kind] == 0)
        return 0;
    // This does not end the calculation; the fear factor below decides how much is left.
    if (target.resists(kind))
        target.popResistance(kind);
    int damage = Tools::toCeil(ap[kind] * target.getFear(kind));
    if (damage == 0)
        return 0;
    // Ignoring 0.25 of a defence of 400 leaves 300.
    const double defence = i32(kind == 0 ? target.getDp0() * (1 - src->getIgnoreDp0())
                                         : target.getDp1() * (1 - src->getIgnoreDp1()));
    // A defence of 300 beside a level term of 900 takes off 300 / 1200, so 200 damage becomes 150.
    damage = Tools::toCeil(damage
        * (1 - defence / (defence + src->lv * ModelFight::DP_RESISTANCE_1 + ModelFight::DP_RESISTANCE_0)));
    if (!isCrit)
        return damage;
    // cp2 adds flat points to a critical hit, and MAX_CRIT_RATE caps the sum, so on a small hit
    // many of those points may be lost.
    return Tools::toCeil(std::min(damage * ModelFight::MAX_CRIT_RATE,
        damage * ModelFight::MIN_CRIT_RATE + src->getKey(&Attributes::cp2)));
}
