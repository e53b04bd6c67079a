/*
 * Does the arithmetic on the stat vector: reading, copying, adding, scaling and rounding. Loops
 * run over kStats, a table of names and member pointers, while records come in by name through
 * statOf. The bonus sets hhp and lhp are vectors of the same type, created when something is first
 * merged or multiplied into them. The mul overloads differ in whether they take a rate or a
 * factor, and in what a 0 does.
 */
#include "game/data/Attributes.h"

#include "game/base/Shorthand.h"
#include "game/utils/Random.h"
#include "game/utils/Tools.h"

namespace {

using A = Attributes;

// The first kPrimaryCount entries must stay p1, p2 and p3, since merge and mulNoAdd skip them by
// position.
constexpr std::array<A::NamedStat, A::kStatCount> kStats { {
    { "p1", &A::p1 },
    { "p2", &A::p2 },
    { "p3", &A::p3 },
    { "hp0", &A::hp0 },
    { "hp1", &A::hp1 },
    { "hp2", &A::hp2 },
    { "mp0", &A::mp0 },
    { "mp1", &A::mp1 },
    { "mp2", &A::mp2 },
    { "mp3", &A::mp3 },
    { "cure", &A::cure },
    { "ap0", &A::ap0 },
    { "ap1", &A::ap1 },
    { "dp0", &A::dp0 },
    { "dp1", &A::dp1 },
    { "cp1", &A::cp1 },
    { "cp2", &A::cp2 },
    { "cp3", &A::cp3 },
    { "cp4", &A::cp4 },
    { "cp5", &A::cp5 },
    { "anti0", &A::anti0 },
    { "anti1", &A::anti1 },
    { "suck0", &A::suck0 },
    { "suck1", &A::suck1 },
    { "idp0", &A::idp0 },
    { "idp1", &A::idp1 },
    { "sk0", &A::sk0 },
    { "sk1", &A::sk1 },
    { "sk2", &A::sk2 },
    { "sk3", &A::sk3 },
    { "sk4", &A::sk4 },
    { "hpp", &A::hpp },
    { "mpp", &A::mpp },
} };

// Names are so short that each fits a number.
constexpr uint64_t packed(std::string_view name)
{
    // Shifts each character in as one byte: "hp0" becomes 0x687030. Eight characters fit; with
    // more, the first ones would drop out.
    uint64_t number = 0;
    for (const char c : name)
        number = number << 8 | static_cast<uint8_t>(c);
    return number;
}

// Runs parallel to kStats: a name's index here is its stat's index there.
constexpr auto kPackedNames = [] {
    std::array<uint64_t, A::kStatCount> names {};
    for (size_t i = 0; i < names.size(); ++i)
        names[i] = packed(kStats[i].name);
    return names;
}();

void mergeSet(std::unique_ptr<Attributes>& set, double factor, const auto& other)
{
    if (!set)
        set = std::make_unique<Attributes>();
    set->merge(factor, other, /*include1*/ false);
}

Attributes& setIn(std::unique_ptr<Attributes>& set)
{
    if (!set)
        set = std::make_unique<Attributes>();
    return *set;
}

// Most stats are whole already.
void makeWhole(double& stat)
{
    if (stat != std::trunc(stat) || std::abs(stat) > std::numeric_limits<int32_t>::max())
        stat = Tools::toCeil(stat);
}

}

const std::array<Attributes::NamedStat, Attributes::kStatCount>& Attributes::stats() { return kStats; }

std::optional<Attributes::Stat> Attributes::statOf(std::string_view name)
{
    // The longest stat names, such as "anti0", have five characters, so longer keys are turned
    // away before packing.
    if (name.size() > 5)
        return {};
    const auto found = std::ranges::find(kPackedNames, packed(name));
    if (found == kPackedNames.end())
        return {};
    return kStats[static_cast<size_t>(found - kPackedNames.begin())].stat;
}

Attributes::Attributes(const Value& record)
{
    // Keys that name no stat are passed over, "hhp" and "lhp" among them; add(record) is what
    // takes those in.
    for (const auto& [key, value] : record.entries()) {
        if (const auto stat = statOf(key.textView()))
            this->*(*stat) = value.toNumber(0);
    }
    // Records without the mark draw nothing and leave the random sequence as it was. With
    // "blowRondom" 0.3, a draw of 0.5 sets the mark and 0.2 doesn't.
    if (record["blowDead"])
        blowDead = Random::getRandom() > record["blowRondom"].toNumber();
}

Attributes::Attributes(const Attributes& other) { *this = other; }

Attributes& Attributes::operator=(const Attributes& other)
{
    if (this == &other)
        return *this;
    for (const auto& [name, stat] : kStats)
        this->*stat = other.*stat;
    hhp = other.hhp ? std::make_unique<Attributes>(*other.hhp) : nullptr;
    lhp = other.lhp ? std::make_unique<Attributes>(*other.lhp) : nullptr;
    blowDead = other.blowDead;
    return *this;
}

// The mark stays behind too: it is drawn once, for the unit itself, and copying draws nothing.
Attributes Attributes::clone() const
{
    Attributes copy;
    for (const auto& [name, stat] : kStats)
        copy.*stat = this->*stat;
    return copy;
}

Attributes& Attributes::ceil()
{
    for (const auto& [name, stat] : kStats)
        makeWhole(this->*stat);
    if (hhp)
        hhp->ceil();
    if (lhp)
        lhp->ceil();
    return *this;
}

void Attributes::clear()
{
    // Assigning a fresh object resets the mark along with the stats and sets, so it is put back
    // afterwards.
    const int mark = blowDead;
    *this = Attributes();
    blowDead = mark;
}

void Attributes::merge(double factor, const Attributes& other, bool include1)
{
    for (const auto& [name, stat] : std::span(kStats).subspan(include1 ? 0 : kPrimaryCount)) {
        if (other.*stat != 0)
            this->*stat += other.*stat * factor;
    }
    // The sets scale by the same factor, so sub on a unit without a set creates one with negative
    // stats.
    if (other.hhp)
        mergeSet(hhp, factor, *other.hhp);
    if (other.lhp)
        mergeSet(lhp, factor, *other.lhp);
}

void Attributes::merge(double factor, const Value& record, bool include1)
{
    for (const auto& [key, value] : record.entries()) {
        const std::string_view name = key.textView();
        if (const auto stat = statOf(name)) {
            // Keys come in any order here, so primary stats are told by their pointers, not by
            // position.
            if (include1 || (*stat != &A::p1 && *stat != &A::p2 && *stat != &A::p3))
                this->*(*stat) += value.toNumber(0) * factor;
        } else if (value.isRecord() && name == "hhp") {
            mergeSet(hhp, factor, value);
        } else if (value.isRecord() && name == "lhp") {
            mergeSet(lhp, factor, value);
        }
    }
}

// A rate of 0.2 turns 100 into 120, in the bonus sets too, save for their primary stats.
void Attributes::mul(double rate)
{
    if (std::isnan(rate))
        return;
    mulNoAdd(1 + rate, /*include1*/ true);
    if (hhp)
        hhp->mulNoAdd(1 + rate, /*include1*/ false);
    if (lhp)
        lhp->mulNoAdd(1 + rate, /*include1*/ false);
}

void Attributes::mul(const Attributes& factors)
{
    for (const auto& [name, stat] : kStats) {
        if (factors.*stat != 0)
            this->*stat *= factors.*stat;
    }
    // Inside a set a factor of 0 counts, unlike above: a stat that the factors' set lacks becomes
    // 0. A set created here starts with zeros and keeps them.
    if (factors.hhp)
        setIn(hhp).mulToAttrs(*factors.hhp);
    if (factors.lhp)
        setIn(lhp).mulToAttrs(*factors.lhp);
}

void Attributes::mul(const Value& factors)
{
    if (factors.isNumeric())
        return mul(factors.toNumber());
    for (const auto& [key, factor] : factors.entries()) {
        const std::string_view name = key.textView();
        if (const auto stat = statOf(name))
            this->*(*stat) *= factor.toNumber(1);
        else if (factor.isRecord() && name == "hhp")
            setIn(hhp).mul(factor);
        else if (factor.isRecord() && name == "lhp")
            setIn(lhp).mul(factor);
    }
}

// AvatarData relies on zero factors wiping stats, so that what is left is the artifacts' addition
// alone. The bonus sets stay untouched.
void Attributes::mulToAttrs(const Attributes& factors)
{
    for (const auto& [name, stat] : kStats)
        this->*stat *= factors.*stat;
    blowDead *= factors.blowDead;
}

void Attributes::mulNoAdd(double factor, bool include1)
{
    for (const auto& [name, stat] : std::span(kStats).subspan(include1 ? 0 : kPrimaryCount))
        this->*stat *= factor;
}

void Attributes::pve_A(double factor)
{
    for (const Stat stat : { &A::hp0, &A::hp1, &A::ap0, &A::ap1, &A::dp0, &A::dp1 })
        this->*stat *= factor;
}

// mp0, hpp and mpp are in neither this list nor the one of pve_A, so both calls leave them
// unscaled.
void Attributes::pve_B(double factor)
{
    for (const Stat stat : { &A::p1, &A::p2, &A::p3, &A::hp2, &A::mp1, &A::mp2, &A::mp3, &A::cure, &A::cp1,
             &A::cp2, &A::cp3, &A::cp4, &A::cp5, &A::anti0, &A::anti1, &A::suck0, &A::suck1, &A::sk0, &A::sk1,
             &A::sk2, &A::sk3, &A::sk4, &A::idp0, &A::idp1 })
        this->*stat *= factor;
}

double Attributes::getOneProperty(Stat stat, int hpLevel) const
{
    // With ap0 100 and 30 in lhp, level kLowHp gives 130 and level 2 gives 100.
    double value = this->*stat;
    if (hpLevel == kHighHp && hhp)
        value += (*hhp).*stat;
    else if (hpLevel == kLowHp && lhp)
        value += (*lhp).*stat;
    return value;
}

double Attributes::getOneProperty(std::string_view name, int hpLevel) const
{
    const auto stat = statOf(name);
    return stat ? getOneProperty(*stat, hpLevel) : 0;
}

double Attributes::getPower() const
{
    double power = 0;
    // Adds stat times weight for the names in the "power" constant; names that aren't stats add
    // nothing, and the bonus sets don't count.
    for (const auto& [key, weight] : systemConstant("power").entries()) {
        if (const auto stat = statOf(key.textView()))
            power += this->*(*stat) * weight.toNumber(0);
    }
    return power;
}
