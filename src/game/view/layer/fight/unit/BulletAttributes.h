#pragma once

#include "platform/value/Value.h"

#include <array>
#include <memory>

class Warrior;

// What a hit does to whom it reaches, fixed by the attacker's strength at the moment of firing.
class BulletAttributes final {
public:
    static constexpr int kKinds = 4; // Of damage. Kind 0 meets defence 0, all others defence 1.

    BulletAttributes(Warrior& attacker, const Value& step, int bonusDepth = 0);
    BulletAttributes(const BulletAttributes&);
    BulletAttributes& operator=(const BulletAttributes&);
    ~BulletAttributes();

    int type = 0; // Of the skill.
    int hitLv = 0;
    double extraHit = 0, extraCrit = 0; // Shares.
    std::array<int, kKinds> ap {}; // Attack by kind.
    double suckHp = 0, suckMp = 0; // Shares.
    int cureHp = 0, cureMp = 0;
    int cutHp = 0, cutHpp = 0,
        cutHppp = 0; // Past all defence: points, per mille of full, of present hit points.
    int cutMp = 0;
    int mov = 0, blow = 0;
    Value purify; // [chance, names of buff types]
    std::shared_ptr<const BulletAttributes> worse; // Added when ...
    Value worseCondition; // ... the target belongs to this.
    Value buffs; // A buff set; shared with the step, so never written.

    Warrior& getSrcWarrior() const { return *src; }
    int getDeadly() const { return deadly; }
    double getBreakinRate() const { return breakin; }

    BulletAttributes clone(double fade = 0) const; // Weaker by that share.
    BulletAttributes withBonus() const; // With `worse` added.

    // Each draws once, unless the answer is certain.
    bool checkMiss(const Warrior& target) const;
    bool checkCrit(const Warrior& target) const;

    double countSuck0Rate(const Warrior& target) const;
    double countSuck1Rate(const Warrior& target) const;
    double countSuck2Rate() const;
    int countAnti0(const Warrior& target) const;
    int countAnti1(const Warrior& target) const;
    double countDeBuffReduce(const Warrior& target) const;
    int getDamage(int kind, Warrior& target, bool isCrit) const; // A target that is immune says so.

private:
    static int getAp(int base, double rate, int flat = 0, int bound = 0);

    Ref<Warrior> src;
    int deadly = 1;
    double breakin = 1;
};
