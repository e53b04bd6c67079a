#pragma once

#include "game/data/BaseConfig.h"
#include "platform/display/Container.h"

#include <limits>

class Bullet;
class Warrior;

using WarriorList = std::vector<Ref<Warrior>>;

// A part of a battle that may own a display object and a configuration record.
class BaseDisplayModule : public Object {
public:
    Container* spr() const { return m_spr.get(); } // Null before it is made and after clear().
    virtual void clear();

protected:
    Ref<Container> m_spr;
    Ref<BaseConfig> m_config;
};

// Whatever stands on the battlefield: a unit, a projectile, or, as it is, a bare point to aim at. Lengths are
// battle units. x runs along the line from the player's end, y across it toward the viewer, z upward.
class BaseUnit : public BaseDisplayModule {
public:
    static constexpr int kOutOfReach = std::numeric_limits<int32_t>::max();

    enum class Reach { Touch, TouchAtAnyHeight, Area }; // What a projectile's distance is asked for.

    int team = 0; // 1 the player's, 2 the enemy.
    int line = 0;
    int x = 0;
    double y = 0;
    int z = 0;
    int radii = 0; // Half of the body's width.
    int height = 0;

    int focusZ() const { return numberToInt(height * 0.5 + z); } // The body's middle.
    double maxZ() const { return static_cast<double>(height) + z; }
    int otherTeam() const { return 3 - team; }
    double depth() const; // The smaller is drawn in front.
    void setPos(int newLine, int newX, double newY, int newZ = 0);

    // Toward whoever searches; null asks whether anything at all can hit it.
    virtual bool isInvincible(const BaseUnit* searcher = nullptr) const;
    // From a unit's centre or a projectile's edge to this one's edge; below 0 while they overlap.
    int checkDistance(const BaseUnit& source, Reach reach = Reach::Touch) const;

    Value formateEffectAttrs(const Value& attrs) const; // Writes the unit's place into the effect record.
    void popEffectOne(const Value& attrs) const;

    virtual const Warrior* asWarrior() const { return nullptr; }
    virtual const Bullet* asBullet() const { return nullptr; }

protected:
    // Moves the record's offsets to a point of the battlefield, never below the ground there.
    static void placeEffect(const Value& attrs, int atX, int atY, int atHeight);
    static void showInLine(int atLine, const Value& attrs, double atDepth);
};
