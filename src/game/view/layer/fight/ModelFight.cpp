/*
 * Loads the tuning of battles, derives the screen layout from it, converts battle units to pixels
 * and works out what a battle earned. Tuning and layout are static, so one set serves every
 * caller. updatePixel reads LINE_Y and the screen size, so it has to run after updateAttrs and
 * after the size is stored; getPixelY and its relatives then use the scale and the ground that it
 * left. updateExpAndLv compares the player's present state with a delta and must therefore run
 * before that delta is applied.
 */
#include "game/view/layer/fight/ModelFight.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/manager/EffectManager.h"
#include "game/utils/LocalStore.h"
#include "game/utils/Tools.h"
#include "game/view/layer/effect/EffectTest.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/FightData.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/game/ModelGame.h"

#include <variant>

namespace {

constexpr const char* kGod = "god"; // The effect, and the key of the player's choice.
constexpr int kTopBand = 50, kBottomBand = 200, kBottomBandOfManyLines = 150;
constexpr int kIconDrop = 130; // From the top of the bottom band.
// The ground of a line, in pixels. With several lines each strip ends right below its place, so that their
// units stand closer together and farther up.
struct Ground {
    // LINE_Y battle units are spread over depth pixels, which gives PIXEL_Y: 250 over 1000 is
    // 0.25, and 190 over 1000 is 0.19. The lift is then subtracted from each vertical place.
    double depth;
    int lift;
};
constexpr Ground kWideGround { 250, 0 }, kNarrowGround { 190, 36 };
// Set by updatePixel and read by getPixelY. It must change together with PIXEL_Y, or units are
// scaled for one ground and placed for the other.
Ground ground = kWideGround;

// Ties a configuration key to the constant it sets. The variant keeps the constant's type, by
// which std::visit picks the matching take below.
struct Setting {
    const char* key;
    std::variant<int*, double*> constant;
};
// A new constant needs a line here to be configurable. "act_ms" is absent because its range has to
// be checked; updateAttrs handles it apart.
constexpr Setting kSettings[] {
    { "mp_skill0", &ModelFight::MP_SKILL0 },
    { "mp_skill1", &ModelFight::MP_SKILL1 },
    { "mp_kill", &ModelFight::MP_KILL },
    { "mp_injured", &ModelFight::MP_INJURED },
    { "mp_max_a", &ModelFight::MP_MAX_A },
    { "mp_max_b", &ModelFight::MP_MAX_B },
    { "bench_hp_a", &ModelFight::BENCH_HP_A },
    { "bench_hp_b", &ModelFight::BENCH_HP_B },
    { "bench_mp_a", &ModelFight::BENCH_MP_A },
    { "bench_mp_b", &ModelFight::BENCH_MP_B },
    { "fight_ms_a", &ModelFight::FIGHT_MS_A },
    { "fight_ms_b", &ModelFight::FIGHT_MS_B },
    { "super_auto_num", &ModelFight::SUPER_AUTO_NUM },
    { "super_auto_delay", &ModelFight::SUPER_AUTO_DELAY },
    { "broken_ms", &ModelFight::BROKEN_MS },
    { "broken_rate", &ModelFight::BROKEN_RATE },
    { "cd_init_rate", &ModelFight::CD_INIT_RATE },
    { "rank_rate", &ModelFight::RANK_RATE },
    { "pve_super_rate", &ModelFight::PVE_SUPER_RATE },
    { "last_rate", &ModelFight::LAST_RATE },
    { "injured_rate", &ModelFight::INJURED_RATE },
    { "min_crit_rate", &ModelFight::MIN_CRIT_RATE },
    { "max_crit_rate", &ModelFight::MAX_CRIT_RATE },
    { "skill_hit_add", &ModelFight::SKILL_HIT_ADD },
    { "skill_hit", &ModelFight::SKILL_HIT },
    { "miss_resistance_1", &ModelFight::MISS_RESISTANCE_1 },
    { "miss_resistance_0", &ModelFight::MISS_RESISTANCE_0 },
    { "crit_resistance_1", &ModelFight::CRIT_RESISTANCE_1 },
    { "crit_resistance_0", &ModelFight::CRIT_RESISTANCE_0 },
    { "suck_resistance_1", &ModelFight::SUCK_RESISTANCE_1 },
    { "suck_resistance_0", &ModelFight::SUCK_RESISTANCE_0 },
    { "anti_resistance_1", &ModelFight::ANTI_RESISTANCE_1 },
    { "anti_resistance_0", &ModelFight::ANTI_RESISTANCE_0 },
    { "will_resistance_1", &ModelFight::WILL_RESISTANCE_1 },
    { "will_resistance_0", &ModelFight::WILL_RESISTANCE_0 },
    { "dp_resistance_1", &ModelFight::DP_RESISTANCE_1 },
    { "dp_resistance_0", &ModelFight::DP_RESISTANCE_0 },
    { "line_x", &ModelFight::LINE_X },
    { "line_x_extension", &ModelFight::LINE_X_EXTENSION },
    { "line_y", &ModelFight::LINE_Y },
    { "bullet_life", &ModelFight::BULLET_LIFE },
    { "bullet_speed_up_dis", &ModelFight::BULLET_SPEED_UP_DIS },
    { "bullet_speed_down_dis", &ModelFight::BULLET_SPEED_DOWN_DIS },
    { "bullet_z_acc_speed", &ModelFight::BULLET_Z_ACC_SPEED },
    { "blow_rate", &ModelFight::BLOW_RATE },
    { "warrior_z_acc", &ModelFight::WARRIOR_Z_ACC },
    { "enter_time", &ModelFight::ENTER_TIME },
    { "move_time", &ModelFight::MOVE_TIME },
    { "move_time_add", &ModelFight::MOVE_TIME_ADD },
    { "guide_dis", &ModelFight::GUIDE_DIS },
    { "guide_rate", &ModelFight::GUIDE_RATE },
    { "bounce_dis", &ModelFight::BOUNCE_DIS },
    { "dragon_mp_max", &ModelFight::DRAGON_MP_MAX },
    { "dragon_ap_rate", &ModelFight::DRAGON_AP_RATE },
    { "skill_resistance_0", &ModelFight::SKILL_RESISTANCE_0 },
    { "warrior_height", &ModelFight::WARRIOR_HEIGHT },
    { "team_rate", &ModelFight::TEAM_RATE },
    { "bench_enter_time", &ModelFight::BENCH_ENTER_TIME },
    { "swap_cd_ms", &ModelFight::SWAP_CD_MS },
    { "swap_warm_ms", &ModelFight::SWAP_WARM_MS },
    { "swap_stop_ms", &ModelFight::SWAP_STOP_MS },
    { "injured_rage_ms", &ModelFight::INJURED_RAGE_MS },
    { "injured_rage_cd_ms", &ModelFight::INJURED_RAGE_CD_MS },
    { "injured_rage_damage_a", &ModelFight::INJURED_RAGE_DAMAGE_A },
    { "injured_rage_damage_b", &ModelFight::INJURED_RAGE_DAMAGE_B },
    { "rage_combo_rate", &ModelFight::RAGE_COMBO_RATE },
    { "test_warrior_lv", &ModelFight::TEST_WARRIOR_LV },
    { "test_warrior_slv", &ModelFight::TEST_WARRIOR_SLV },
    { "test_warrior_star", &ModelFight::TEST_WARRIOR_STAR },
    { "test_warrior_god", &ModelFight::TEST_WARRIOR_GOD },
    { "test_warrior_rank", &ModelFight::TEST_WARRIOR_RANK },
};

// A value that is no finite number leaves the constant alone, so infinity or NaN can't spread
// through the battle's formulas.
void take(double& constant, const Value& value)
{
    if (const double number = value.toNumber(); std::isfinite(number))
        constant = number;
}

// Here just a missing value keeps the constant; anything else is converted, even if it yields 0.
void take(int& constant, const Value& value)
{
    if (!value.isNone())
        constant = value.toInt();
}

}

ModelFight::ModelFight() = default;

ModelFight::~ModelFight() = default;

void ModelFight::clear()
{
    if (fightData)
        fightData->clear();
    fightData = nullptr;
}

// The sum is counted once and kept, so whoever replaces rewards has to set rewardNum below 0
// again. Empty rewards give 0, which is kept as well. Adding up in a double avoids overflow before
// i32 holds the result.
int ModelFight::getRewardNum()
{
    if (rewardNum < 0) {
        double sum = 0;
        for (const auto& [id, count] : rewards.entries())
            sum += count.toInt();
        rewardNum = i32(sum);
    }
    return rewardNum;
}

// Experience that the delta leaves out is no number, and so a gain of 0.
void ModelFight::updateExpAndLv(const Value& delta)
{
    ModelUser& user = userModel();
    exps = Value::list();
    // Without "avatars" the team is empty and so is exps, but roleExp below is still computed.
    const Value team = delta["avatars"].isRecord() ? user.getEmbattleId() : Value();
    for (const Value& row : team.items())
        for (const Value& id : row.items()) {
            const Value after = delta["avatars"][id];
            const auto hero = after ? user.getAvatarById(id.toText()) : nullptr;
            if (!hero)
                continue;
            const int need = hero->getExpMax();
            const bool isUp = after["lv"].toInt() > hero->lv;
            // Experience starts anew with a level, so a rise adds what the old level needed: from
            // 80 of 100 to 30 on the next level is 30 + 100 - 80 = 50. Without a rise, 80 to 95 is
            // 15.
            const int gain = i32(after["exp"].toNumber() + (isUp ? need : 0) - hero->exp);
            exps.push(Value::record({ { "id", id }, { "up", isUp ? 1 : 0 }, { "exp", gain },
                { "preexp", hero->exp }, { "premaxexp", need } }));
        }
    roleExp = i32(user.getExpGain(delta));
}

void ModelFight::updateAttrs()
{
    const auto game = findModel<ModelGame>();
    if (!game)
        return;
    const Value system = game->cfg_SystemSimple;
    Value config = system["fight_config"];
    // Test changes are laid over a copy, which keeps the loaded configuration itself unchanged.
    if (const Value changes = EffectTest::getTestObject(EffectTest::kFightConfig, "fight_config");
        changes.isRecord())
        config = Tools::coverObj(config.copyValues(), changes);
    for (const Setting& setting : kSettings)
        std::visit([&](auto* constant) { take(*constant, config[setting.key]); }, setting.constant);

    // A tick without length would never end a frame, and one above a second would stop all movement.
    if (const int tickMs = config["act_ms"].toInt(); tickMs >= 1 && tickMs <= 1000)
        ACT_MS = tickMs;
    // Whole division: 50 ms give 20 ticks a second, 30 ms give 33. The limits above rule out a
    // division by zero and a result below 1.
    ACT_NUM = 1000 / ACT_MS;

    // The list is replaced as a whole, so one that is shorter than the default leaves no old ranks
    // behind.
    if (const Value ranks = system["skill_unlock_rank"]; ranks.isList()) {
        SKILL_UNLOCK_RANK.clear();
        for (const Value& rank : ranks.items())
            SKILL_UNLOCK_RANK.push_back(rank.toInt());
    }
    take(HIGH_HP, system["specil_attr"]["hhp"]);
    take(LOW_HP, system["specil_attr"]["lhp"]);

    ALLOW_GOD = EffectManager::instance().getAttrs(kGod).toBool();
    if (!ALLOW_GOD)
        return;
    // No stored choice counts as yes. A stored 0 leaves SHOW_GOD as it is, which is false unless
    // something has set it.
    if (const Value choice = LocalStore::getObject(kGod, /*isAddUidAndZone*/ false, /*isGlobal*/ true);
        choice.isNone() || choice == 1)
        SHOW_GOD = true;
}

// Keeps three places in step: the flag, a battle under way and the stored choice. The two storage
// switches have to match those that updateAttrs reads with, or the choice would not be found
// again.
void ModelFight::setShowGod(bool value)
{
    SHOW_GOD = value;
    if (CommandFight::instance)
        CommandFight::instance->setGod(value);
    LocalStore::setObject(kGod, value ? 1 : 0, /*isAddUidAndZone*/ false, /*isGlobal*/ true);
}

void ModelFight::updatePixel(int lines)
{
    BOTTOM_HEIGHT = lines > 1 ? kBottomBandOfManyLines : kBottomBand;
    TOP_HEIGHT = kTopBand;
    FIGHT_WIDTH = SCREEN_WIDTH;
    FIGHT_HEIGHT = SCREEN_HEIGHT - TOP_HEIGHT - BOTTOM_HEIGHT;
    // On a screen 1138 high the icons stand at 1068 with one line and at 1118 with several, while
    // the fight's height grows from 888 to 938.
    ICON_Y = SCREEN_HEIGHT - (BOTTOM_HEIGHT - kIconDrop);
    ground = lines > 1 ? kNarrowGround : kWideGround;
    // LINE_Y comes from the configuration; the lower limit keeps 0 or less from giving an infinite
    // or reversed scale.
    PIXEL_Y = ground.depth / std::max(1, LINE_Y);
    // The 2 spare pixels keep the map a little wider than the screen at the smallest scale: 642 /
    // 1500 is 0.428, for a screen of 640.
    MIN_SCALE = (SCREEN_WIDTH + 2) / MAP_WIDTH;
}

// The middle of the line is 0: with LINE_X at 15000, x = 0 gives -700 and x = 15000 gives 700.
int ModelFight::getPixelX(double x) { return closest((i32(x) - LINE_X / 2.0) * PIXEL_X); }

// Height moves a place up, since PIXEL_Z is negative. On the wide ground y = 1000 lies at 250 - 50
// = 200, and with z = 1400 at 69.
int ModelFight::getPixelY(double y, double z)
{
    return closest(i32(y) * PIXEL_Y + i32(z) * PIXEL_Z + PIXEL_Y_OFFSET - ground.lift);
}

// Takes differences, not places, so offset and lift stay out. Both parts are cut to whole pixels
// first: x = 1000 and y = 400 at 0.25 give 93 and 100, and so 137.
int ModelFight::getPixelDis(double x, double y, double z)
{
    return closest(std::hypot(i32(i32(x) * PIXEL_X), i32(i32(y) * PIXEL_Y + i32(z) * PIXEL_Z)));
}

// In radians, for a screen whose y grows downward: a rise in z alone gives a negative angle.
double ModelFight::getPixelRotation(double x, double y, double z)
{
    return std::atan2(i32(y) * PIXEL_Y + i32(z) * PIXEL_Z, i32(x) * PIXEL_X);
}

// The names are depths, as PanelFight::getLineEffectObj writes them. The greatest depth is
// farthest back and so comes first.
int ModelFight::compareName(const Node& a, const Node& b)
{
    const double first = textToNumber(a.name), second = textToNumber(b.name);
    return (second > first) - (second < first);
}

int ModelFight::compareFocusRate(const Ref<Warrior>& a, const Ref<Warrior>& b)
{
    return (a->focusRate > b->focusRate) - (a->focusRate < b->focusRate);
}
