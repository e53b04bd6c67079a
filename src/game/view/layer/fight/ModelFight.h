#pragma once

#include "game/base/ModelBase.h"
#include "game/view/layer/fight/FightNumbers.h"
#include "platform/value/Value.h"

class FightData;
class Node;
class Warrior;

// The tuning and the layout of battles, and the battle under way with its results. Results stay until the
// next battle that sets them. Lengths are battle units unless they are called pixels.
class ModelFight final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "FightModel";

    ModelFight();
    ~ModelFight() override;

    bool isFight = false; // From the start of a battle until its settlement.
    Ref<FightData> fightData; // Null between battles.
    Value rewards; // Item id to count; what the battle may drop.
    int rewardNum = -1; // Their sum; below 0 it is not counted yet.
    int star = 0; // Of the stage, after the battle.
    int money = 0; // Gold won.
    int sign = 0; // 1 won, 0 lost, 2 out of time.
    Value exps = Value::list(); // By hero: {id, up, exp, preexp, premaxexp}
    int roleExp = 0; // Won by the player.
    Value teams; // The line-up that the player confirmed: [front ids, bench ids].

    void clear() override;
    int getRewardNum();

    // What the line-up and the player gained, by a delta that is not applied yet.
    void updateExpAndLv(const Value& delta);

    // Takes what the configuration sets; the rest stays as it was.
    static void updateAttrs();
    static void setShowGod(bool value); // Remembered on this device.
    static void updatePixel(int lines);

    // Places on the screen, from the middle of a line. Arguments are cut to whole numbers.
    static int getPixelX(double x);
    static int getPixelY(double y = 0, double z = 0);
    static int getPixelDis(double x, double y = 0, double z = 0);
    static double getPixelRotation(double x, double y = 0, double z = 0);
    static int getLinePixelY(int /*line*/ = 0) { return 0; } // Each line has a holder of its own.
    static double getDepth(double x, double y, double z) { return y * DEPTH_Y + x * DEPTH_X + z; }

    static int compareName(const Node& a, const Node& b); // Names as numbers, the greatest first.
    static int compareFocusRate(const Ref<Warrior>& a, const Ref<Warrior>& b); // The smallest first.

    // Tuning. "fight_config" sets each under its name in lower case. Energy below 1 is a share of the
    // maximum.
    static inline int ACT_MS = 50; // Length of a tick.
    static inline double MP_SKILL0 = 0.05; // For starting a skill,
    static inline double MP_SKILL1 = 0.05; // for ending one,
    static inline double MP_KILL = 0.2; // for a kill,
    static inline double MP_INJURED = 0.7; // for each share of hit points lost.
    static inline double MP_MAX_A = 20; // Of the maximum: by level,
    static inline double MP_MAX_B = 1000; // and fixed.
    static inline double BENCH_HP_A = 0.1; // Each second on the bench: recovery stat × A + B.
    static inline double BENCH_HP_B = 20;
    static inline double BENCH_MP_A = 0.1;
    static inline double BENCH_MP_B = 20;
    static inline int FIGHT_MS_A = 30000; // Time limit: waves × A + B.
    static inline int FIGHT_MS_B = 60000;
    static inline int SUPER_AUTO_NUM = 5; // Ticks between tries of automatic ultimates.
    static inline int SUPER_AUTO_DELAY = 2; // Tries that a ready one waits.
    static inline int BROKEN_MS = 500; // Length of an interruption,
    static inline double BROKEN_RATE = 0.12; // and the share of hit points that causes one.
    static inline double CD_INIT_RATE = 0.5; // Of the usual interval, before the first action.
    static inline double RANK_RATE = 0.02; // Speed for each rank.
    static inline double PVE_SUPER_RATE = 0.5; // Speed of the first step of an enemy's ultimate.
    static inline double LAST_RATE = 0.8; // Weight of the past in the smoothed speed.
    static inline double INJURED_RATE = 1; // On all damage.
    static inline double MIN_CRIT_RATE = 1.8;
    static inline double MAX_CRIT_RATE = 5;
    static inline double SKILL_HIT_ADD = 10; // A skill hits as if it were this many levels higher.
    static inline double SKILL_HIT = 10;
    static inline double MISS_RESISTANCE_1 = 60; // Chances are v / (v + level × _1 + _0).
    static inline double MISS_RESISTANCE_0 = -1950;
    static inline double CRIT_RESISTANCE_1 = 35;
    static inline double CRIT_RESISTANCE_0 = -250;
    static inline double SUCK_RESISTANCE_1 = 65;
    static inline double SUCK_RESISTANCE_0 = -2750;
    static inline double ANTI_RESISTANCE_1 = 75;
    static inline double ANTI_RESISTANCE_0 = -2200;
    static inline double WILL_RESISTANCE_1 = 30;
    static inline double WILL_RESISTANCE_0 = -1200;
    static inline double DP_RESISTANCE_1 = 40;
    static inline double DP_RESISTANCE_0 = 70;
    static inline int LINE_X = 15000; // Length of a line.
    static inline int LINE_X_EXTENSION = 0; // Margin at both ends.
    static inline int LINE_Y = 1000; // Half its depth.
    static inline int BULLET_LIFE = 50; // Ticks.
    static inline int BULLET_SPEED_UP_DIS = 5000;
    static inline int BULLET_SPEED_DOWN_DIS = 3000;
    static inline int BULLET_Z_ACC_SPEED = -100;
    static inline double BLOW_RATE = 0.2;
    static inline int WARRIOR_Z_ACC = -2000;
    static inline double ENTER_TIME = 0.8; // Seconds between entries.
    static inline double MOVE_TIME = 0.6; // Seconds of walking in, for each unit of the side,
    static inline double MOVE_TIME_ADD = 0.2; // and for each place in the row.
    static inline int GUIDE_DIS = 5000; // Homing projectiles.
    static inline double GUIDE_RATE = 10;
    static inline int BOUNCE_DIS = 5000;
    static inline int DRAGON_MP_MAX = 5; // Deaths and own ultimates until a dragon is offered.
    static inline double DRAGON_AP_RATE = 0.1; // Its attack, of the own side's power.
    static inline int SKILL_RESISTANCE_0 = 1000; // Buff values count against it.
    static inline int WARRIOR_HEIGHT = 1400;
    static inline double TEAM_RATE = 0.1; // Each comrade slows the cool-down by it.
    static inline double BENCH_ENTER_TIME = 0.5; // Seconds.
    static inline int SWAP_CD_MS = 10000;
    static inline int SWAP_WARM_MS = 5000;
    static inline int SWAP_STOP_MS = 1500;
    static inline int INJURED_RAGE_MS = 3000; // Length of the rage game.
    static inline int INJURED_RAGE_CD_MS = 100; // Between counted swipes, in real time.
    static inline double INJURED_RAGE_DAMAGE_A = 0.01; // A swipe deals power × A + B.
    static inline double INJURED_RAGE_DAMAGE_B = 1;
    static inline double RAGE_COMBO_RATE = 0.1; // Share of the reward for each swipe.
    static inline int TEST_WARRIOR_LV = 50;
    static inline int TEST_WARRIOR_SLV = 0;
    static inline int TEST_WARRIOR_STAR = 3;
    static inline int TEST_WARRIOR_GOD = 1;
    static inline int TEST_WARRIOR_RANK = 6;

    // Tuning from other places
    static inline int ACT_NUM = 20; // Ticks in a second; at least 1.
    static inline double HIGH_HP = 0.7; // Shares of full hit points from which a unit counts as well
    static inline double LOW_HP = 0.3; // or badly off.
    static inline std::vector<int> SKILL_UNLOCK_RANK { 0, 1, 3, 6, 10 }; // From skill 1 on.

    static constexpr int RAGE_GUIDE_MS = 5000;
    static constexpr int TURN_STOP_MS = 2700; // An enemy's transformation.
    static constexpr int FRAME_TIME = 33; // Battle ms of a frame at speed 1.
    static constexpr int AIM_Y_CD = 15; // Ticks of rest at the depth that a unit aimed at.
    static constexpr int POP_CD = 4; // Ticks between the texts of a unit.
    static constexpr int POP_SIZE_CHANGE = 5;
    static constexpr int POP_SIZE_MAX = 60;
    static constexpr double WARRIOR_SPR_RATE = 1;

    // Layout, in pixels
    static inline int SCREEN_WIDTH = 640;
    static inline int SCREEN_HEIGHT = 1138;
    static inline int TOP_HEIGHT = 50;
    static inline int BOTTOM_HEIGHT = 200;
    static inline double FIGHT_WIDTH = 640;
    static inline double FIGHT_HEIGHT = 888;
    static inline int ICON_Y = 1068; // Of the bench.
    static constexpr int BOTTOM_BENCH_WIDTH = 122;
    static constexpr int FIGHT_SIDE = 15;
    static constexpr int AUTO_BTN_WH = 100; // Nothing reads it.
    static constexpr int MULT_BOTTOM_HEIGHT = 120;
    static constexpr double MAP_WIDTH = 1500;
    static constexpr int CAMERA_SIDE_PIXEL = 50;
    static constexpr int MAP_Y_OFFSET = 0;
    static constexpr double PIXEL_X = (MAP_WIDTH - 2 * CAMERA_SIDE_PIXEL) / 15000; // Whatever LINE_X is.
    static constexpr double PIXEL_Z = -PIXEL_X;
    static inline double PIXEL_Y = 0.25;
    static constexpr int PIXEL_Y_OFFSET = -50;
    static constexpr double MAX_SCALE = 1.05; // Of a line's camera.
    static inline double MIN_SCALE = 0.428;
    static constexpr double WARRIOR_SCALE = 0.7;
    static constexpr double PERSPECTIVE = 0.1; // Units grow by it toward the near edge.
    static constexpr double DEPTH_X = 0.0001;
    static constexpr int DEPTH_Y = -10000;

    // What is shown
    static inline int SHOW_LV = 9; // 9 is everything.
    static inline int FILTER_LV = 0; // Colours one kind of effects: 0 none, 5 all.
    static constexpr bool NEW_TYPE = true; // Nothing reads it: there is one set of rules.
    static constexpr double kUsualBlackRate = 0.5;
    static inline double BLACK_RATE = kUsualBlackRate; // Colour factor of what stands in the dark.
    static inline bool ALLOW_GOD = false; // There is a glow for artifacts,
    static inline bool SHOW_GOD = false; // and the player wants to see it.

    // For developers
    static inline int ALL_DRAGON = 0; // 1 to 5: all dragons, one after so many events less one.
    static inline String SHOW_MAP; // Unless empty, the map of every line.
    static inline bool SHOW_BUTTON = true;
};
