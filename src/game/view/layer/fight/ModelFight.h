#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

class FightData;

// The tuning of battles, and the battle under way with its results. Results stay until the next battle that
// sets them.
class ModelFight final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "FightModel";

    ModelFight();
    ~ModelFight() override;

    bool isFight = false; // From the start of a battle until its settlement.
    Ref<FightData> fightData; // Null between battles.
    Value rewards; // Item id to count; what the battle may drop.
    int star = 0; // Of the stage, after the battle.
    int money = 0; // Gold won.
    int sign = 0; // 1 won, 0 lost, 2 out of time.
    Value exps = Value::list(); // By hero: {id, up, exp, preexp, premaxexp}
    int roleExp = 0; // Won by the player.

    void clear() override;

    // What the line-up and the player gained, by a delta that is not applied yet.
    void updateExpAndLv(const Value& delta);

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
