#pragma once

#include "game/view/layer/effect/StageLeave.h"
#include "platform/display/Container.h"
#include "platform/display/Scheduler.h"
#include "platform/skeleton/Skeleton.h"

class SkeletonClock;

// Shows a skeleton as an effect record tells: from a library, or from a package that is loaded when needed.
// Off the stage for 0.3 s it fades and ends. Event: "dragon_action_complete", when the record asks for it.
class SkeletonSprite : public Container {
public:
    static constexpr std::string_view kActionComplete = "dragon_action_complete";

    explicit SkeletonSprite(const Value& attrs);
    // Call it once, right after the making: a skeleton that is held already arrives in this very call, and
    // reaches the subclass.
    void load();

    Value attrs; // None once it is cleared.
    Ref<Skeleton> armature; // Null before it is loaded and after the end.
    Ref<Container> main; // Holds the skeleton, and whatever a subclass adds.
    bool isComplete = false; // Loaded and set up.

    virtual void loader_Complete(const Ref<Skeleton>& skeleton); // Null when there is none.
    virtual void setTimeScale(double rate = 1);
    virtual void setWeight(double value = 1); // Of this action and all later ones.
    virtual void start();
    virtual void autoStart();
    // An action that was stopped goes on; `isForce` starts it anew. Before the skeleton is loaded the name is
    // kept.
    virtual void playAnimation(const String& name, bool isForce = false);
    virtual void action(const String& name);
    virtual void play();
    virtual void stop(); // It darkens until it plays again.
    virtual void armMovementHandler(Event& event); // An action has ended.
    virtual void removeArmatureEvent();
    virtual void addedToStageHandler();
    virtual void remove();
    virtual void clearTween(double fadeTime = 0.3);
    virtual void clear();

    bool perform(NodeAction action) override;
    std::string_view typeName() const override { return "skeletoneffect"; }

protected:
    virtual bool isUnit() const { return false; } // Of a battle; those are never hidden.
    const String& animationName() const { return m_animationName; } // What start() plays.
    SkeletonClock& clock() const { return *m_clock; }

private:
    void skeletonBuilt(Ref<Skeleton> skeleton);
    void giveBlendBack();
    void armatureEvent(Event& event);
    void addedEvent(Event& event);

    String m_animationName;
    SkeletonClock* m_clock; // The battle's or the global one; both outlive it.
    std::optional<double> m_weight;
    std::optional<String> m_lastBlendMode;
    StageLeave m_leave { *this, { this, [this] { remove(); } }, { this, [this] { clearTween(); } } };
};
