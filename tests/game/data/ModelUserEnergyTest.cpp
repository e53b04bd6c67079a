/*
 * Checks the values the user model derives from time, level and VIP tables: energy, skill points,
 * feature locks, currency checks and experience previews. SetUp fixes the server time, so elapsed
 * time is whatever a test subtracts from it. Energy and skill points are stored with a moment and
 * grow only when read, which is why the tests move the stored moment and never wait.
 */
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/ViewManager.h"
#include "tests/game/data/PlayerTest.h"

namespace {

constexpr double kMinute = 60'000;

class EnergyTest : public PlayerTest {
protected:
    void SetUp() override
    {
        user.setUserData(
            json(R"({"uid": "u1", "zone": "1", "leader": "A900", "lv": 40, "gold": 99, "attrs": {},
            "avatars": {"A900": {"lv": 1, "exp": 0, "star": 1}}})"));
        // Set after setUserData and before the tests store moments relative to it; changing it
        // later would shift the elapsed times.
        game.serverTime = 1e12;
        setConstant("energy_config", "[60, 1, 6, 200, 3, 10, 50]");
    }
    static String text(int id, std::initializer_list<Value> arguments = {})
    {
        return Tools::getLanguageStr(id, arguments);
    }
    void setTables(std::string_view vip) { game.cfg_Vip = json(vip); }
};

}

TEST_F(EnergyTest, growsByWholePeriodsUpToTheCap)
{
    struct Case {
        double minutesAgo;
        int extra, energy, next, full;
    };
    // The figures fit one point in 6 minutes and a cap of 100 at level 40. After 31.5 minutes
    // there are 5 points, the next is 4.5 minutes or 270 seconds away, and the 94 after it bring
    // the wait to 270 + 94 * 360 = 34,110. Extra points come on top of the cap, and a negative
    // extra counts as 0.
    const Case cases[] = {
        { 31.5, 0, 5, 270, 34'110 },
        { 600, 80, 150, 0, 0 },
        { 6 * 99 + 5, 0, 99, 60, 60 },
        { 0, 120, 50, 360, 50 * 360 }, // No more than 50 extra points count.
        { 6 * 60, 50, 110, 0, 0 },
        { 31.5, -3, 5, 270, 34'110 },
    };
    for (const Case& one : cases) {
        // Energy is stored as the moment it would have been empty, so an earlier moment means more
        // points.
        user.energy = game.serverTime - one.minutesAgo * kMinute;
        user.attrs.set("energy_extra", one.extra);
        EXPECT_EQ(user.getEnergy(), one.energy) << one.minutesAgo;
        EXPECT_EQ(user.getEnergyRegain(), one.next) << one.minutesAgo;
        EXPECT_EQ(user.getEnergyRegain(true), one.full) << one.minutesAgo;
    }
}

TEST_F(EnergyTest, countsBoughtEnergyInPoints)
{
    user.energy = game.serverTime - 60 * kMinute; // 10 points.
    // The new moment is worth 20 points and the extra 5 more, so 25 less the 10 held gives 15.
    // Subtracting the raw moments would give milliseconds.
    const Value delta = Value::record(
        { { "energy", Value::date(game.serverTime - 120 * kMinute) }, { "energy_extra", 5 } });
    EXPECT_EQ(user.getRewards(delta)[0]["count"].toInt(), 15);
}

TEST_F(EnergyTest, opensFeaturesByLevelOrSwitch)
{
    // For 1, 2 and 3 the size of the number is a level, 0 keeps the feature shut, and the sign
    // picks the toast. For 105 and 106 the sign alone decides: 99 is open at level 1, -1 is shut
    // at level 60. A function without an entry, like 7, is shut without a toast.
    setConstant("unlock", R"({"1": [0], "2": [-15], "3": [15], "105": [99], "106": [-1]})");
    struct Case {
        int function, level;
        bool isOpen;
        String toast;
    };
    const Case cases[] = {
        { 1, 60, false, "" },
        { 2, 14, false, text(20333, { -15 }) },
        { 2, 15, true, "" },
        { 3, 14, false, text(30141, { 15 }) },
        { 3, 15, true, "" },
        { 105, 1, true, "" },
        { 106, 60, false, "" },
        { 7, 60, false, "" },
    };
    for (const Case& one : cases) {
        user.lv = one.level;
        const String toast
            = toastOf([&] { EXPECT_EQ(user.getUnlock(one.function, true), one.isOpen) << one.function; });
        EXPECT_EQ(toast, one.toast) << one.function << " at " << one.level;
    }
}

TEST_F(EnergyTest, offersTheExchangeToAPlayerWhoIsShort)
{
    setConstant("unlock", R"({"38": [1], "31": [0]})");
    const auto exchanges = countEvents(MainEvent::BREAK_GOLD);
    EXPECT_TRUE(user.checkCurrency(99, "gold"));
    EXPECT_TRUE(user.checkCurrency(1000, "score")) << "Nobody counts it.";
    // One gold short of 100 is refused and raises an alert; its first button sends the exchange
    // event. Holding exactly the amount, as with 99 above, is enough.
    EXPECT_FALSE(user.checkCurrency(100, "gold"));
    ASSERT_EQ(ViewManager::instance().alerts().size(), 1u);
    ViewManager::instance().alerts()[0].buttons[0]["fun"].call();
    EXPECT_EQ(*exchanges, 1);

    // With false as the last argument the shortage is told by a toast.
    EXPECT_EQ(toastOf([&] { EXPECT_FALSE(user.checkCurrency(100, "gold", false)); }), text(20256));
    const String closed = toastOf([&] { EXPECT_FALSE(user.checkCurrency(1, "coin")); });
    EXPECT_EQ(closed, text(20257)) << "Recharge is not open yet.";
}

TEST_F(EnergyTest, growsSkillPointsBelowTheCapAndKeepsThoseAbove)
{
    setConstant("skill_point", R"({"max": 15, "add_interval": 30, "lv_add": 5, "lv_add_max": 20})");
    setTables(R"({"4": {"skill_point_add": 5}})");
    user.vip_Lv = 4;
    // The cap is 15 plus 5 from VIP 4. 100 minutes hold three whole intervals of 30, so 8 becomes
    // 11; 10,000 minutes stop at 20. A stored 25 is neither grown nor cut, and a moment in the
    // future adds nothing.
    for (const auto& [stored, minutesAgo, now] : { std::tuple(8, 100, 11), std::tuple(8, 10'000, 20),
             std::tuple(25, 100, 25), std::tuple(8, -100, 8) }) {
        user.attrs.set("skill_point_add",
            Value::record({ { "n", stored }, { "t", game.serverTime - minutesAgo * kMinute } }));
        EXPECT_EQ(user.getSkillPoints(), now) << stored << ", " << minutesAgo;
    }
    // The moment is still the future one from the last round of the loop, so 18 does not grow
    // before the grant.
    user.attrs["skill_point_add"].set("n", 18);
    user.setSkillPointsMax(3);
    // skillPoints holds the count from before the grant, while getSkillPoints already includes it.
    EXPECT_EQ(user.skillPoints, 18);
    EXPECT_EQ(user.getSkillPoints(), 23) << "One grant passes the limit, the others are lost.";
    user.attrs.set(
        "skill_point_add", Value::record({ { "n", 8 }, { "t", game.serverTime - 100 * kMinute } }));
    user.setSkillPointsMax(1);
    EXPECT_EQ(user.skillPoints, 11);
    // The grant goes to the stored count and the moment stays: 8 + 5 = 13, and the three intervals
    // then grow it to 16.
    EXPECT_EQ(user.getSkillPoints(), 16);
    user.attrs.set(
        "skill_point_add", Value::record({ { "n", 18 }, { "t", game.serverTime - 100 * kMinute } }));
    user.setSkillPointsMax(1);
    EXPECT_EQ(user.skillPoints, 20);
    // Growth alone stops at 20, but the grant is added to the stored 18, giving 23 and not 25.
    EXPECT_EQ(user.getSkillPoints(), 23) << "The stored count is still below the limit.";
}

TEST_F(EnergyTest, takesTheNearestVipLevelThatHasANeed)
{
    setTables(
        R"({"1": {"need_exp": 10}, "2": {"need_exp": 50}, "3": {"need_exp": 0}, "4": {"need_exp": 200}})");
    setConstant("task_money_rate", "1");
    // Level 3 has a need of 0 and falls back to level 2, whose 50 is expected as 500. Level 9 is
    // past the table and takes level 4; below level 1 there is nothing to fall back to, so 0.
    for (const auto& [level, need] :
        { std::pair(0, 0), std::pair(3, 500), std::pair(4, 2000), std::pair(9, 2000) })
        EXPECT_EQ(user.getVipNeed(level), need) << level;
}

TEST_F(EnergyTest, renewsTheFirstRechargeOfferWithTheZone)
{
    setConstant("is_fist_pay_gift", "1");
    game.cfg_Zone = json(R"({"1": ["", "", "", "spring"], "2": []})");
    EXPECT_FALSE(user.firstPayIsReset()) << "Never taken.";
    user.attrs.set("pay_first", "winter");
    EXPECT_TRUE(user.firstPayIsReset());
    // The offer is renewed when the stored mark differs from element 3 of the zone's row. Zone 2
    // has no such element, so nothing is renewed there.
    user.attrs.set("pay_first", "spring");
    EXPECT_FALSE(user.firstPayIsReset());
    user.zone = "2";
    EXPECT_FALSE(user.firstPayIsReset());
}

TEST_F(EnergyTest, previewsExperienceUpToTheCap)
{
    setConstant("avatar_exp_config", "[0, 0, 0, 3]");
    setConstant("avatar_up_exp", R"({"2": 100, "3": 200, "4": 300})");
    user.lv = 3;
    struct Case {
        int added, level, exp;
    };
    // Filling a level exactly does not raise it: 100 stays at level 1, 101 gives level 2 with 1
    // left. 500 pays 100 and 200 and keeps 200 at level 3. There the growth ends, and the surplus
    // is cut to the 300 that level 4 needs.
    for (const Case& one :
        { Case { 100, 1, 100 }, { 101, 2, 1 }, { 500, 3, 200 }, { 2'000'000'000, 3, 300 } }) {
        const auto hero = user.getAvatarByExp("A900", one.added);
        EXPECT_EQ(hero->lv, one.level) << one.added;
        EXPECT_EQ(hero->exp, one.exp) << one.added;
    }
    setConstant("avatar_up_exp", R"({"2": 0})");
    EXPECT_EQ(user.getAvatarByExp("A900", 50)->lv, 1) << "A level without a need ends the table.";
    // The preview works on a hero of its own, so the owned one keeps its level.
    EXPECT_EQ(user.avatars["A900"]["lv"].toInt(), 1);
    EXPECT_FALSE(user.getAvatarByExp("A001", 50));
}
