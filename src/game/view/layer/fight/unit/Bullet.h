#pragma once

#include "game/view/layer/fight/unit/BaseUnit.h"
#include "game/view/layer/fight/unit/BulletAttributes.h"

// Carries a step of a skill to its targets, be it a shot, a beam, a blow or a heal. Its flight is in
// Bullet.cpp, what it shows in BulletLooks.cpp. Speeds are battle units a second.
class Bullet final : public BaseUnit {
public:
    static constexpr int PATH_FLASH = 1, PATH_RETURN = 2, PATH_LASER = 3;
    static constexpr double FLASH_WIDTH = 200, LASER_WIDTH = 200; // Pixels at scale 1.
    static constexpr int kInstant = std::numeric_limits<int32_t>::max();

    // Aims and makes its first hit test, so it may be spent at once.
    Bullet(Warrior& owner, BaseUnit& aim, const Value& attrs);
    ~Bullet() override;

    const Ref<Warrior> source;
    Ref<BaseUnit> target;
    int aimTeam = 0; // -1 is both.
    int fireX = 0, fireY = 0, fireZ = 0; // Where the present leg of its flight began.
    int rangeMax = 0; // Of one leg.
    int baseSpeed = kInstant;
    int xSpeed = 0, ySpeed = 0, zSpeed = 0;
    int xAccSpeed = 0, zAccSpeed = 0; // Added every tick.
    double zSpeedFloat = 0; // Lift for its speed to the right, given once. A shot to the left sinks by it.
    double guide = 0; // Strength of homing.
    int flat = 0, free = 0, aoe = 0, bounce = 0;
    int bang = 1; // Bursts left.
    double fade = 0; // Share that each further hit loses.
    double delay = 0; // Seconds from a hit to its effect.
    BulletAttributes bAttrs;
    WarriorList hitList; // Hit directly.
    int life = 0; // Ticks left in this leg.
    bool isDragon = false, isSuper = false; // Such ones fly while the battle is frozen.

    bool isSpent() const { return m_isSpent; }
    bool hasHit(const Warrior& unit) const;
    WarriorList getTargetList() const;
    const Bullet* asBullet() const override { return this; }

    void checkAction(); // One tick.
    void toBang(); // The last burst.
    void clearTween(double time = 0.3); // Spends it; it leaves the battle after that much real time.
    void clear() override;

    // Looks
    Container& bulletSpr(); // Made at first use.
    bool behind = false; // Its sprite belongs behind the units.
    void refreshPos(double time = 0); // Below 0 also ends the sprite's tweens.
    void stop();
    void play();

private:
    void placeAtFirePoint(const Value& attrs);
    void resetBullet();
    void aimAt();
    int speedOver(double distance) const;
    void move();
    bool fall();
    void checkGuide();
    void checkHit();
    Warrior* findHit() const;
    void bounceOn();
    bool retarget(int distance);
    void hitAoe(Warrior* unit);
    void hitTarget(Warrior& unit, const BulletAttributes& record, double effectDelay);

    void showFireEffects() const;
    void showEffects(std::string_view series, const Warrior* unit, double effectDelay = 0) const;
    double placeImpact(const Value& attrs, const Warrior* unit) const; // Gives its depth.
    void signEffect(const Value& attrs) const;
    void addParticlePath(const Value& attrs);
    void addPath(const Value& attrs);
    void addFlash();
    void addPathPiece(const Value& attrs);
    void putOnLayer(const Value& attrs) const;
    int pathKind() const { return m_pathAttrs["w"].toInt(); }
    void addBody(const Value& attrs);
    void refreshRotation();
    void refreshLaser(double time);
    void refreshTrail();
    void resetPathCd();
    void cooldownPath();
    void removePath();
    void removeLooks();
    void perform(NodeAction action);

    bool m_isSpent = false;
    bool m_isCleared = false;
    Value effectAttrs;
    Value m_pathAttrs; // None without a path, and once it is let go.
    Ref<Node> bulletDo;
    std::vector<Ref<Node>> pathList;
    Ref<Node> pathParticleSprite;
    int pathCd = 0; // Milliseconds to the next piece of a trail.
    double rotaType = 0; // 0 faces the flight; more spins by so many degrees a frame.
};
