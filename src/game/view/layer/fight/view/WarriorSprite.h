#pragma once

#include "game/view/layer/effect/SkeletonSprite.h"

#include <optional>

class Quad;
class Warrior;
class WarriorBar;

// The figure of a battle unit, with its bar, halo and effects. It shows what happens and decides nothing.
// Record: "wr" the unit, "id" its skeleton, "isg", "ct" the touch type, "anm", "fun" called once it is set
// up. Call load() right after the making; until the skeleton has come, what needs it does nothing.
class WarriorSprite final : public SkeletonSprite {
public:
    static constexpr const char* STAND = "stand";
    static constexpr const char* RUN = "run";
    static constexpr const char* MOVE = "move";
    static constexpr const char* INJURED = "injured";
    static constexpr const char* DEAD = "dead";
    static constexpr const char* CHEER0 = "cheer0";
    static constexpr const char* CHEER1 = "cheer1";
    // The action and the follow-up of the skill in each slot; slot 1 is the ultimate.
    static constexpr const char *A00 = "a00", *A01 = "a01";
    static constexpr const char *A10 = "a10", *A11 = "a11";
    static constexpr const char *A20 = "a20", *A21 = "a21";
    static constexpr const char *A30 = "a30", *A31 = "a31";
    static constexpr const char *A40 = "a40", *A41 = "a41";
    static constexpr const char* SHADOW = "shadow"; // A bone.

    using Movements = std::vector<String>;
    static const Movements MOVEMENT_PRIORITY; // The highest rank first.
    static const Movements MOVEMENT_FINAL;
    static const Movements MOVEMENT_MOVE;
    static const Movements MOVEMENT_SHOW;
    static const Movements MOVEMENT_NPC;
    static const Movements MOVEMENT_DRAGON;
    static const Movements MOVEMENT_TEST;

    static constexpr int kBattleUnit = 0, kViewerFigure = 1; // Touch types.

    explicit WarriorSprite(const Value& attrs);
    ~WarriorSprite() override;

    // Life: WarriorSprite.cpp
    void loader_Complete(const Ref<Skeleton>& skeleton) override;
    void addedToStageHandler() override;
    void remove() override { } // It moves between layers.
    void clear() override;
    void clearFgBg();
    Skeleton* body() const { return armature.get(); }

    // Size and place
    void setScale(double factor = 1); // Of the figure inside; the sprite's own scale stays.
    double scaleX() const override; // Without the sign by which enemies face left.
    void setScaleX(double scale) override;
    double getScaleX() const { return m_scaleX; }
    int shadow() const { return shadowZ; } // Nothing asks for it.
    void setShadow(int z);
    bool updateBodyRect();
    Ref<Node> popEffectTop(const Value& attrs, Container* par = nullptr, Point offset = {});
    void addEffects(const Value& attrs);
    void refreshHp(double per, bool isForce = false);
    void refreshMp(double per, bool isForce = false);

    // Animations: WarriorSpriteMovements.cpp
    void start() override;
    void superStart();
    void playAll();
    void armMovementHandler(Event& event) override;
    bool playMovement(const String& name); // Only over one of a lower rank.
    void doMovement(const String& name, bool noRepeat = false);
    void stopMovement(const String& name = {});
    void doInjured();
    void refreshInjured();

    // Looks: WarriorSpriteLooks.cpp
    void injured(double power = 1);
    void miss();
    void refreshBlendMode();
    void setBlendMode(const String& blend);
    void play() override;
    void stop() override;
    void refreshDragTarget(bool isShow);
    void clearDragTarget();
    void setBoss();
    void setGod();
    void showGod();
    void showOthers();
    void refreshOthers(Event* event = nullptr); // Without an event the particles jump to their places.
    static Point getRandom(const SkeletonJoint& bone);

    // The developers' unit viewer: WarriorSpriteViewer.cpp
    void onTouchEvent(Event& event);
    void checkBan();
    void showBan();
    void randomAction(const Movements& list = MOVEMENT_SHOW);
    void nextAction(const Movements& list = {}); // Without a list: all that the skeleton has.

    std::string_view typeName() const override { return "unit"; }

    Weak<Warrior> warrior;
    Ref<Container> dragArrowSpr; // On the layer of the controls.
    Ref<Node> dragArrow, dragRing;
    Ref<Container> fgSpr, bgSpr; // Effects in front of the body and behind it.
    Ref<WarriorBar> warriorBar; // Null for dragons and viewer figures.
    Ref<Container> haloSpr;
    Ref<Node> haloBoss;
    Ref<Quad> touchQuad;
    double scale = 1; // A boss's size.
    bool autoNext = true;
    int touchType = kBattleUnit;
    std::vector<SkeletonJoint> godBoneList;
    double temp = 0; // Phase of the pulses.
    int shadowZ = 0;
    std::optional<Rect> bodyRect; // On the screen, as last measured.

protected:
    bool isUnit() const override { return true; }

private:
    static constexpr double kHaloSquash = 0.55; // The halo lies on the ground.

    void addHolders();
    void addTouchQuad();
    void addEffect(const Value& part, Container& holder);
    void performInHolders(NodeAction action);
    bool isDragon() const;
    void showTrail();
    void blink();
    void addDragTarget();
    void placeDragArrow();
    void onFrame(Event& event);
    void pulse();
    void moveGodParticles(double seconds);
    void pulseBody();

    Value _fun;
};
