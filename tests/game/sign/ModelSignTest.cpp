/*
 * Checks how the sign-in calendar turns a month's record, the configured rewards and the player's
 * vip level into today's place, the number shown and the open badge.
 */
#include "game/view/panel/sign/ModelSign.h"

#include "tests/game/data/PlayerTest.h"

using ModelSignTest = PlayerTest;

TEST_F(ModelSignTest, tellsWhatIsOpenToday)
{
    game.onLine = true;
    game.cfg_CheckIn = json(R"({"8": [{}, {}, {"vip_double": 3}]})");
    const struct {
        // Done becomes n, which leaves out a day claimed by half: with 2 and had_normal the count
        // is 3, while today stays at index 2. With both shares taken n is 3, and today steps back
        // to 2.
        int month, done;
        bool hadNormal, hadVip;
        int vip, today, count;
        bool isOpen;
    } cases[] {
        { 8, 2, false, false, 0, 2, 2, true },
        { 8, 2, true, false, 2, 2, 3, false },
        { 8, 2, true, false, 3, 2, 3, true },
        { 8, 1, true, false, 9, 1, 2, false }, // A day without a double.
        { 8, 3, true, true, 3, 2, 3, false },
        { 8, 3, false, false, 3, 3, 3, false }, // The month is used up.
        { 9, 0, false, false, 3, 0, 0, false },
    };
    for (const auto& one : cases) {
        const Value record = Value::record({ { "m", one.month }, { "n", one.done },
            { "had_normal", one.hadNormal }, { "had_vip", one.hadVip } });
        user.attrs.set("check_in", record);
        user.vip_Lv = one.vip;
        SCOPED_TRACE(&one - cases);
        EXPECT_EQ(ModelSign::todayOf(record), one.today);
        EXPECT_EQ(ModelSign::countOf(record), one.count);
        EXPECT_EQ(model<ModelSign>().checkAllTag(), one.isOpen);
    }
}
