#pragma once

#include "platform/display/Container.h"
#include "platform/display/Scheduler.h"
#include "platform/display/Tween.h"
#include "platform/skeleton/SkeletonClock.h"

// The battle screen, as far as effects and timers need to know it.
class PanelFight {
public:
    static inline PanelFight* instance = nullptr; // Null while there is no battle.
    static inline bool isStart = false; // From the start of a battle until its scene is cleared.
    static inline bool isFastest = false;
    static inline bool isPlay = false; // False pauses it.

    virtual ~PanelFight() = default;
    virtual void settleFight() { } // The battle is over: its units and layers go, while the screen stays.

    // Both run with the battle's speed, and stand while it is paused.
    static Scheduler& scheduler()
    {
        static const Ref<Scheduler> scheduler = make<Scheduler>();
        return *scheduler;
    }
    static SkeletonClock& clock()
    {
        static const Ref<SkeletonClock> clock = make<SkeletonClock>();
        return *clock;
    }
    // One without length shows its end at once.
    static void addTween(const Ref<Tween>& tween)
    {
        if (tween->totalTime() > 0)
            scheduler().add(tween);
        else
            tween->advance(0);
    }

    Ref<Container> mapStage; // Holds all layers of the battle.
};
