#pragma once

#include "game/base/ModelBase.h"

// The tuning of battles, and the battle under way.
class ModelFight final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "FightModel";

    bool isFight = false; // From the start of a battle until its settlement.

    // Shares of full hit points from which a unit counts as well or badly off
    static inline double HIGH_HP = 0.7;
    static inline double LOW_HP = 0.3;

    static inline double SKILL_HIT_ADD = 10; // A skill hits as if it were this many levels higher.
    static inline int SKILL_RESISTANCE_0 = 1000; // Buff values count against it.

    // What is shown
    static inline int SHOW_LV = 9; // 9 is everything.
    static inline int FILTER_LV = 0; // Colours one kind of effects: 0 none, 5 all.
    static inline double BLACK_RATE = 0.5; // Colour factor of what stands in the dark.
    static constexpr int POP_SIZE_MAX = 60;
    static inline int SCREEN_WIDTH = 640;
    static inline int SCREEN_HEIGHT = 1138;

    // Takes what the configuration sets; the rest stays as it was.
    static void updateAttrs();
};
