/*
 * Carries a hit from arrival to lost hit points. addHit() settles invincibility and dodging, then
 * passes the record to beHit() at once or queues it in hits for checkHits() to count down.
 * applyHit() moves, purifies, buffs, drains energy and heals before countDamage() works out the
 * damage, which injured() sends through the shields and takes from hp, calling dead() when none is
 * left. Along the way one pop record collects the text, size and colours to be shown. The attack,
 * defence and resistance rates come from the buffs held at that moment.
 */
#include "game/view/layer/fight/unit/Warrior.h"

#include "game/base/Shorthand.h"
#include "game/utils/Random.h"
#include "game/utils/Tools.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/view/WarriorSprite.h"

namespace {

constexpr int kCritMessage = 35002, kDodgeMessage = 35003, kFearedMessage = 35012;
constexpr int kTextSize = 30, kCritSize = 40, kGainSize = 25, kAsideSize = 20;
constexpr int kAboveNumbers = -30;
constexpr uint32_t kDodgeColor = 0xCCCCCC, kAbsorbedColor = 0xEEEEDD, kHurtColor = 0xDD4050;
constexpr uint32_t kHealColor = 0x33FF33, kEnergyColor = 0xFFFF80;

struct Colors {
    uint32_t fill, glyphs;
};
constexpr Colors kUltimateColors { 0xFFFF44, 0xFF8844 };
constexpr Colors kCritColors { 0xFFF030, 0xFF0000 };
constexpr Colors kDeathColors { 0xFF80CC, 0xFF0080 };

// By kind of damage.
constexpr struct {
    int message;
    uint32_t color;
} kResistanceTexts[BulletAttributes::kKinds] = {
    { 35004, 0xAAAAAA },
    { 35005, 0xFF8080 },
    { 35008, 0x80FF80 },
    { 35009, 0x8080FF },
};

void setColors(const Value& pop, Colors colors)
{
    pop.set("co", colors.fill);
    pop.set("cot", colors.glyphs);
}

// A text without a size keeps the default one.
void grow(const Value& pop, int steps)
{
    if (const Value size = pop["size"])
        pop.set("size", size.toInt() + steps * ModelFight::POP_SIZE_CHANGE);
}

void append(const Value& pop, const String& text) { pop.set("info", pop["info"].toText() + text); }

Value recordOr(const Value& pop) { return pop.isRecord() ? pop : Value::record(); }

// Strictly between 0 and 1: 0.25 means a quarter of the maximum, while 1 is already an amount in
// points.
bool isShare(double amount) { return amount > 0 && amount < 1; }

bool belongs(const Warrior& unit, const Value& condition, int depthLeft)
{
    if (condition.isList()) {
        for (const Value& member : condition.items()) {
            // One matching member is enough. A depth of 4 still reaches names inside four nested
            // lists; deeper ones count as no match.
            if (depthLeft > 0 && belongs(unit, member, depthLeft - 1))
                return true;
        }
        return false;
    }
    if (!condition.isText())
        return false;
    const std::string_view name = condition.textView();
    if (name == "lhp" || name == "hhp")
        return unit.getHpLevel() == (name == "lhp" ? Attributes::kLowHp : Attributes::kHighHp);
    const auto type = Buff::typeOf(name);
    return name == unit.warriorConfig().job || (type && unit.hasBuff(*type));
}

}

struct Warrior::Damage {
    int total = 0;
    int stolen = 0; // Heals the attacker.
    int reflected = 0;
};

// Attack and defence

double Warrior::buffRate(double rate, Buff::Type lowering, Buff::Type raising) const
{
    // The factors multiply: 0.8 and 0.5 leave 0.4 of the rate.
    for (const auto& buff : buffs[lowering])
        rate *= buff->lowering();
    for (const auto& buff : buffs[raising])
        rate *= buff->raising();
    return rate;
}

double Warrior::getApRate(int kind) const
{
    const double rate = buffRate(1, Buff::WEAK, Buff::STRONG);
    // Kinds 2 and 3 go by WEAK and STRONG alone.
    if (kind != 0 && kind != 1)
        return rate;
    return buffRate(rate, Buff::ofKind(Buff::WEAK0, kind), Buff::ofKind(Buff::STRONG0, kind));
}

double Warrior::getDpRate(int kind) const
{
    const double rate = buffRate(1, Buff::SUNDER, Buff::STEEL);
    if (kind != 0 && kind != 1)
        return rate;
    return buffRate(rate, Buff::ofKind(Buff::SUNDER0, kind), Buff::ofKind(Buff::STEEL0, kind));
}

int Warrior::getAp0() const { return std::max(0, Tools::toInt(getKey(&Attributes::ap0) * getApRate(0))); }
int Warrior::getAp1() const { return std::max(0, Tools::toInt(getKey(&Attributes::ap1) * getApRate(1))); }
int Warrior::getDp0() const { return std::max(0, Tools::toInt(getKey(&Attributes::dp0) * getDpRate(0))); }
int Warrior::getDp1() const { return std::max(0, Tools::toInt(getKey(&Attributes::dp1) * getDpRate(1))); }

int Warrior::getMiss() const
{
    int rating = getKey(&Attributes::cp3);
    // Made an integer after each buff, so the fractions of several buffs do not add up.
    for (const auto& buff : buffs[Buff::MISS])
        rating = i32(rating + buff->value());
    return rating;
}

int Warrior::getHit() const
{
    int rating = 0;
    for (const auto& buff : buffs[Buff::BLIND])
        rating = i32(rating - buff->value());
    return rating;
}

double Warrior::getFearBase(int kind) const
{
    const double factor
        = systemConstant("job")[warriorConfig().job]["fear"]["ap" + std::to_string(kind)].toNumber(0);
    // A job without a factor, or with 0, is neutral.
    return factor != 0 ? factor : 1;
}

bool Warrior::resists(int kind) const
{
    // One buff must do it alone; two of 0.5 are not full resistance.
    return std::ranges::any_of(buffs[Buff::ofKind(Buff::RESISTANCE0, kind)],
        [](const Ref<Buff>& buff) { return buff->value() == 1; });
}

void Warrior::popResistance(int kind)
{
    popMessage(kResistanceTexts[kind].message, kResistanceTexts[kind].color, kAboveNumbers);
}

double Warrior::getFear(int kind) const
{
    if (resists(kind))
        return 0;
    // What the resistances leave is multiplied: 0.2 and 0.5 give 0.8 * 0.5 = 0.4, an amplifier of
    // 1.5 makes that 0.6, and a job factor of 1.2 makes it 0.72.
    double factor = 1;
    for (const auto& buff : buffs[Buff::ofKind(Buff::RESISTANCE0, kind)])
        factor *= 1 - buff->value();
    for (const auto& buff : buffs[Buff::ofKind(Buff::AMPLIFY0, kind)])
        factor *= buff->raising();
    return factor * getFearBase(kind);
}

bool Warrior::checkBelong(const Value& condition) const
{
    constexpr int kDeepestList = 4; // A list may hold itself.
    return belongs(*this, condition, kDeepestList);
}

// A hit

bool Warrior::addHit(const BulletAttributes& record, double delayS)
{
    // False tells the caller that nothing landed, on invincibility as on a dodge; a hit that is
    // only queued counts as true.
    if (isInvincible())
        return false;
    CommandFight& fight = *CommandFight::instance;
    const bool isOwn = &record.getSrcWarrior() == this;
    if (fight.superNum != 0 || fight.dragonNum != 0) {
        fight.waitCamera = true;
        focusRate = isOwn ? 1.2 : 1.5;
    } else if (!isOwn) {
        checkFocusRate(1);
    }
    // Dodging is decided on arrival, not when a delayed hit falls due.
    if (record.checkMiss(*this)) {
        popMessage(kDodgeMessage, kDodgeColor, kAboveNumbers);
        if (WarriorSprite* const sprite = warriorSpr())
            sprite->miss();
        return false;
    }
    if (delayS > 0)
        hits.push_back({ delayS * 1000, record });
    else
        beHit(record);
    return true;
}

void Warrior::checkHits()
{
    std::vector<PendingHit> due; // Taken out first, as a hit may empty the list.
    for (PendingHit& hit : hits) {
        hit.leftMs -= ModelFight::ACT_MS;
        if (hit.leftMs <= 0)
            due.push_back(hit);
    }
    std::erase_if(hits, [](const PendingHit& hit) { return hit.leftMs <= 0; });
    // Hits after a fatal one still run; injured(), addHp() and addMp() return early once hp is 0
    // or less.
    for (const PendingHit& hit : due)
        beHit(hit.record);
}

void Warrior::beHit(const BulletAttributes& record)
{
    const Value pop = Value::record({ { "wr", &record.getSrcWarrior() }, { "deadly", record.getDeadly() },
        { "breakin", record.getBreakinRate() }, { "size", kTextSize }, { "info", "" } });
    // checkImmune() may draw a random number, so asking checkBelong() before it would shift the
    // draws that follow.
    if (record.worse && !checkImmune("worse") && checkBelong(record.worseCondition)) {
        grow(pop, 1);
        applyHit(record.withBonus(), pop);
    } else {
        applyHit(record, pop);
    }
}

// The order is that of the random draws, on which replays rely.
void Warrior::applyHit(const BulletAttributes& record, const Value& pop)
{
    const Ref<Warrior> attacker = &record.getSrcWarrior();
    const double will = record.countDeBuffReduce(*this);
    const bool isCrit = record.checkCrit(*this);
    if (record.mov != 0 && hp > 0)
        checkMove(record.mov);
    if (record.blow != 0 && hp > 0) // Another hit of this tick may have laid it down.
        blow(record.blow);
    // Goes before addBuffs(), so a hit cannot strip the buffs it brings itself.
    purify(record.purify);
    addBuffs(record.buffs, { .deBuffReduce = will, .rid = attacker->res() });
    changeEnergy(record);
    addHp(record.cureHp);

    // The healing of this same hit already tells here: cutHppp takes its share of the healed hp.
    const Damage damage = countDamage(record, isCrit, pop);
    // Follows countDamage(), so the look of a crit replaces what markUltimate() chose, while the
    // feared message stays in front of the text.
    if (isCrit) {
        append(pop, msg(kCritMessage));
        setColors(pop, kCritColors);
        pop.set("size", kCritSize);
        pop.set("t", 0.7);
    }
    injured(damage.total, pop);
    // A shield still up after injured() has taken the whole blow, so nothing is drained.
    if (damage.stolen != 0 && !hasBuff(Buff::SHIELD))
        attacker->addHp(damage.stolen, Value::record({ { "no", 1 } }));
    // Goes straight to injured(), so it is not reflected again. With deadly 0 it leaves the
    // attacker at least 1 hp, and with breakin 0 it does not stagger.
    if (damage.reflected != 0)
        attacker->injured(damage.reflected,
            Value::record(
                { { "d", 0.4 }, { "wr", this }, { "deadly", 0 }, { "size", kAsideSize }, { "breakin", 0 } }));
}

void Warrior::purify(const Value& rule)
{
    if (!rule || checkImmune("purify"))
        return;
    // The rule holds a chance and a list of type names. With 0.3, a held type loses all its buffs
    // on a draw below 300; types not held use no draw.
    for (const Value& name : rule[1].items()) {
        const auto type = Buff::typeOf(name.textView());
        if (type && hasBuff(*type) && Random::getRandom() < rule[0].toNumber(0) * 1000)
            removeBuff(*type);
    }
}

void Warrior::changeEnergy(const BulletAttributes& record)
{
    if (record.cutMp != 0 && !checkImmune("cutmp")) {
        // The empty record makes addMp() show the change as text; without a record it works
        // silently.
        addMp(-static_cast<double>(record.cutMp), Value::record());
        // Counted from the cut asked for: 100 with a suckMp of 0.5 gives the attacker 50, even if
        // there was less to lose.
        if (record.suckMp != 0 && !checkImmune("suckmp"))
            record.getSrcWarrior().addMp(Tools::toCeil(record.cutMp * record.suckMp), Value::record());
    }
    if (record.cureMp != 0)
        addMp(record.cureMp, Value::record());
}

Warrior::Damage Warrior::countDamage(const BulletAttributes& record, bool isCrit, const Value& pop)
{
    std::array<int, BulletAttributes::kKinds> byKind {};
    for (int kind = 0; kind < BulletAttributes::kKinds; ++kind)
        byKind[kind] = record.getDamage(kind, *this, isCrit);
    if (record.type == SkillConfig::kUltimate || record.type == SkillConfig::kDragon)
        markUltimate(byKind, pop);

    const double physical = byKind[0];
    const double elemental = static_cast<double>(byKind[1]) + byKind[2] + byKind[3];
    double cut = record.cutHp;
    // Both cuts are per thousand, cutHpp of the maximum and cutHppp of what is left: 50 takes 100
    // of an hpMax of 2000 and 40 of an hp of 800. A boss is spared these two, but not cutHp.
    if (boss == 0) {
        cut += Tools::toCeil(static_cast<double>(hpMax) * record.cutHpp / 1000);
        cut += Tools::toCeil(static_cast<double>(hp) * record.cutHppp / 1000);
    }
    if (cut != 0 && checkImmune("cuthp"))
        cut = 0;

    Damage damage { .total = i32(physical + elemental + cut) };
    // cp5 is a flat reduction: 170 less 30 leaves 140. A hit that does damage keeps at least 1,
    // and a total of 0 stays 0.
    if (damage.total > 0)
        damage.total = std::max(1, i32(static_cast<double>(damage.total) - getKey(&Attributes::cp5)));
    damage.stolen = Tools::toCeil(physical * record.countSuck0Rate(*this)
        + elemental * record.countSuck1Rate(*this) + cut * record.countSuck2Rate());
    if (damage.stolen != 0 && checkImmune("suckhp"))
        damage.stolen = 0;
    damage.reflected = i32(static_cast<double>(record.countAnti0(*this)) + record.countAnti1(*this));
    if (damage.reflected != 0 && checkImmune("antihp"))
        damage.reflected = 0;
    return damage;
}

void Warrior::markUltimate(const std::array<int, BulletAttributes::kKinds>& byKind, const Value& pop) const
{
    if (const int most = std::ranges::max(byKind); most > 0) {
        // On a tie, kinds 1, 2 and 3 go before 0: { 40, 40, 10, 0 } is kind 1.
        const int kind = byKind[1] == most ? 1 : byKind[2] == most ? 2 : byKind[3] == most ? 3 : 0;
        if (getFear(kind) > 0 && getFearBase(kind) > 1)
            pop.set("info", msg(kFearedMessage) + pop["info"].toText());
    }
    grow(pop, 2);
    pop.set("t", 0.8);
    setColors(pop, kUltimateColors);
}

// Hit points and energy

void Warrior::injured(int damage, const Value& givenPop)
{
    if (damage <= 0 || isInvincible() || CommandFight::instance->isSceneEnd())
        return;
    damage = std::max(1, i32(damage * ModelFight::INJURED_RATE));
    const Value pop = recordOr(givenPop);
    const Ref<Warrior> attacker = pop["wr"].as<Warrior>();
    // Logged before the shields take their part.
    if (attacker)
        attacker->logDamage = i32(static_cast<double>(attacker->logDamage) + damage);
    removeBuff(Buff::MOVE);

    const std::optional<int> passed = passShields(damage);
    if (!passed) {
        if (attacker)
            showAbsorbed(pop);
        return;
    }
    const double share = static_cast<double>(*passed) / hpMax;
    if (share * pop["breakin"].toNumber(1) >= ModelFight::BROKEN_RATE) {
        stagger();
        grow(pop, 3);
    }
    hp -= *passed;
    // Without "deadly" an attacker may kill and anything else may not: hp 30 less 50 is then held
    // at 1 instead of -20.
    if (pop["deadly"].toNumber(attacker ? 1 : 0) == 0)
        hp = std::max(1, hp);
    if (attacker || hp <= 0)
        showInjury(*passed, share, pop);
    // Has to follow showInjury(), so that the last text is added before dead() calls flushPops().
    if (hp <= 0)
        dead(attacker.get());
    refreshHp();
}

// None when a shield takes it all; one that breaks lets at least 1 through.
std::optional<int> Warrior::passShields(int damage)
{
    // A blow of 100 on shields of 30 and 50 breaks both, with 70 and then 20 left, and 20 pass. A
    // shield hit for exactly its value breaks too.
    while (damage > 0 && hasBuff(Buff::SHIELD)) {
        Buff& shield = *buffs[Buff::SHIELD].front();
        const double left = shield.value() - damage;
        if (left > 0) {
            shield.valueList.set(0, left);
            return {};
        }
        damage = i32(-left);
        removeBuff(shield);
    }
    return std::max(1, damage);
}

void Warrior::stagger()
{
    // A super skill under way is not interrupted; otherwise startBuff() breaks the action when the
    // buff arrives.
    if (!currSkillStep || !currSkillStep->skill->isSuper())
        addBuff(Buff::BREAKIN, Value::record({ { "t", ModelFight::BROKEN_MS / 1000.0 } }));
}

void Warrior::showAbsorbed(const Value& pop)
{
    grow(pop, -1);
    append(pop, "0");
    pop.set("co", kAbsorbedColor);
    addPop(pop);
}

void Warrior::showInjury(int damage, double share, const Value& pop)
{
    addMp(share * ModelFight::MP_INJURED);
    if (WarriorSprite* const sprite = warriorSpr())
        sprite->injured(std::min(1.0, share / ModelFight::BROKEN_RATE));
    append(pop, fomateDamage(damage));
    // Death replaces the colours of a crit or an ultimate; the plain hurt colour only fills a gap.
    if (hp <= 0) {
        grow(pop, 1);
        setColors(pop, kDeathColors);
        CommandFight::instance->waitCamera = true;
        focusRate = 1.2;
    } else if (!pop["co"]) {
        pop.set("co", kHurtColor);
    }
    addPop(pop);
}

void Warrior::addHp(double amount, const Value& givenPop)
{
    if (amount == 0 || hp <= 0)
        return;
    // Only amounts in points are raised by hp2: 200 with an hp2 of 150 heals 230.
    amount *= isShare(amount) ? hpMax : 1 + getKey(&Attributes::hp2) / 1000.0;
    // Capped at what is missing, so a warrior in full health gets no text and no CUREHP buff.
    const int gain = std::min(Tools::toCeil(amount), hpMax - hp);
    if (gain <= 0)
        return;
    hp += gain;
    const Value pop = recordOr(givenPop);
    if (!pop["no"])
        addBuff(Buff::CUREHP, Value::record({ { "t", 1 } }));
    pop.set("size", pop["no"] ? kAsideSize : kGainSize);
    pop.set("co", kHealColor);
    pop.set("info", "+" + fomateDamage(gain));
    if (static_cast<double>(gain) / hpMax >= ModelFight::BROKEN_RATE)
        grow(pop, 2);
    addPop(pop);
    refreshHp();
}

void Warrior::addMp(double amount, const Value& pop)
{
    if (amount == 0 || hp <= 0 || mpMax == 0)
        return;
    const int points = Tools::toCeil(isShare(amount) ? amount * mpMax : amount);
    // Keeps mp between 0 and mpMax: with an mp of 30, a loss of 50 becomes -30.
    const int change = points > 0 ? std::min(points, mpMax - mp) : std::max(points, -mp);
    if (change == 0)
        return;
    mp += change;
    if (pop.isRecord()) {
        pop.set("co", kEnergyColor);
        pop.set("size", kGainSize);
        pop.set("info", (change > 0 ? "+" : "-") + fomateDamage(std::abs(change)));
        addPop(pop);
    }
    refreshMp();
}

// Shortens large numbers: 999 stays as it is, 1250 becomes 1千2 and 12500 becomes 1万2. From 100000
// on the last digit is dropped, so 250000 is 25万.
String Warrior::fomateDamage(int value)
{
    if (value < 1000)
        return std::to_string(value);
    const int unit = value >= 10000 ? 10000 : 1000;
    const int rest = value % unit, tenth = unit / 10;
    // A rest of a tenth of the unit or less shows no digit: 1100 gives 1千.
    const String digit = value < 100000 && rest > tenth ? std::to_string(rest / tenth) : "";
    return std::to_string(value / unit) + (unit == 1000 ? "千" : "万") + digit;
}
