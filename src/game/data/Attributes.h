#pragma once

#include "platform/value/Value.h"

#include <array>
#include <memory>
#include <optional>
#include <vector>

// The stat vector of units, heroes, items, ranks, artifacts, dragons and relics: numeric stats, two bonus
// sets that count only while a unit's hit points are high or low, and a mark for a special death. Copying
// takes the bonus sets along.
class Attributes final {
public:
    // Primary stats; the job turns them into the others.
    double p1 = 0, p2 = 0, p3 = 0;
    double hp0 = 0, hp1 = 0, hp2 = 0; // Maximum, recovery, per mille of heals received.
    double mp0 = 0, mp1 = 0, mp2 = 0,
           mp3 = 0; // Start, recovery, per mille saved by ultimates, added to the maximum.
    double cure = 0; // Per mille of heals cast.
    double ap0 = 0, ap1 = 0; // Attack of damage type 0, of types 1 to 3.
    double dp0 = 0, dp1 = 0; // Defence likewise.
    double cp1 = 0, cp2 = 0, cp3 = 0, cp4 = 0,
           cp5 = 0; // Critical hit, its bonus, dodge, debuff resistance, damage reduction.
    double anti0 = 0, anti1 = 0; // Reflection.
    double suck0 = 0, suck1 = 0; // Life steal.
    double idp0 = 0, idp1 = 0; // Share of the target's defence that is ignored.
    double sk0 = 0, sk1 = 0, sk2 = 0, sk3 = 0, sk4 = 0; // Bonus levels of the skill slots.
    double hpp = 0, mpp = 0; // Per mille at the start of a battle; hpp counts from full.

    std::unique_ptr<Attributes> hhp; // Counts while the hit points are high.
    std::unique_ptr<Attributes> lhp; // Counts while they are low.
    int blowDead = 0; // 1 when the death that ends a won battle plays without its finish.

    using Stat = double Attributes::*;
    static constexpr int kStatCount = 33;
    static constexpr int kPrimaryCount = 3;
    struct NamedStat {
        std::string_view name;
        Stat stat;
    };
    static const std::array<NamedStat, kStatCount>& stats(); // In the order above.
    static std::optional<Stat> statOf(std::string_view name);

    Attributes() = default;
    // Reads the stats of a record, never its bonus sets. One with "blowDead" draws a number from the battle's
    // generator.
    explicit Attributes(const Value& record);
    Attributes(const Attributes& other);
    Attributes(Attributes&&) noexcept = default;
    Attributes& operator=(const Attributes& other);
    Attributes& operator=(Attributes&&) noexcept = default;

    Attributes clone() const; // Without bonus sets.
    Attributes& ceil(); // Whole numbers: rounded to two decimals, then up.
    Attributes toInt() const { return std::move(clone().ceil()); }
    void clear(); // Keeps blowDead.

    // Adds the other's stats times the factor; bonus sets never take primary stats.
    void merge(double factor, const Attributes& other, bool include1);
    void merge(double factor, const Value& record, bool include1);
    void add(const Attributes& other) { merge(1, other, /*include1*/ true); }
    void add(const Value& record) { merge(1, record, /*include1*/ true); }
    void sub(const Attributes& other) { merge(-1, other, /*include1*/ true); }
    void sub(const Value& record) { merge(-1, record, /*include1*/ true); }

    void mul(double rate); // Each stat times (1 + rate).
    void mul(const Attributes& factors); // Factors of 0 leave a stat as it is.
    void mul(const Value& factors); // A record's factor of 0 makes it 0. A number is a rate.
    void mulToAttrs(const Attributes& factors); // Factors of 0 make it 0.
    void mulNoAdd(double factor, bool include1);
    void pve_A(double factor); // Elite stages: hit points, attack and defence ...
    void pve_B(double factor); // ... and the others.

    static constexpr int kLowHp = 1, kHighHp = 3; // Hit-point levels that have a bonus set.
    double getOneProperty(Stat stat, int hpLevel) const;
    double getOneProperty(std::string_view name, int hpLevel) const;

    double getPower() const; // Not rounded.

    // Texts of whole-number stats
    static int labelId(Stat stat); // The message that names it; mp3, hpp and mpp have none.
    String getAttrs(bool isHtmlText = true, double percent = 0) const; // A line for each stat above 0.
    std::vector<String> getTexts() const; // For item screens, negative stats too.
    std::vector<String> getHorcruxTexts() const; // For relic screens.
};
