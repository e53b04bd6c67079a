/*
 * Grants one reward per day and, for a high enough "vip_lv", the same reward a second time.
 * checkIn takes the first and, if the level suffices, finishes the day at once; otherwise
 * claimDouble can finish it later that day. Both work on the record under "check_in", whose m and
 * n pick the day's row in the table. newDay opens each day by rebuilding that record.
 */
#include "platform/app/Clock.h"
#include "standin/Feature.h"

// The monthly check-in. The record's n counts a day once nothing of it is left to claim.
namespace {

constexpr int kDone = 10023;

Value recordOf(const Player& player) { return player.attrs()["check_in"]; }
Value today(const Player& player)
{
    // Follows n, so it names the next day's row as soon as finishDay has raised n.
    return player.tables()["check_in"][recordOf(player)["m"]][recordOf(player)["n"]];
}
bool reachesDouble(const Player& player)
{
    return player.record()["vip_lv"].toInt() >= today(player)["vip_double"].toInt();
}

void finishDay(Player& player)
{
    // A "vip_double" of 0 means no second reward, yet every level reaches it, so the day is still
    // finished here. The gain must come before n is raised, or the next row's reward would be
    // given.
    if (today(player)["vip_double"])
        player.gain(today(player)["reward"]);
    recordOf(player).set("had_vip", true);
    recordOf(player).set("n", recordOf(player)["n"].toInt() + 1);
}

Value changed(Player& player)
{
    return Value::record({ { "check_in", recordOf(player) }, { "syn_data", player.syn() } });
}

Value checkIn(Player& player, const Value&)
{
    if (recordOf(player)["had_normal"] || !today(player))
        throw Refusal { kDone };
    player.gain(today(player)["reward"]);
    recordOf(player).set("had_normal", true);
    if (reachesDouble(player))
        finishDay(player);
    return changed(player);
}

Value claimDouble(Player& player, const Value&)
{
    if (!recordOf(player)["had_normal"] || recordOf(player)["had_vip"])
        throw Refusal { kDone };
    if (!reachesDouble(player))
        throw Refusal { kOwnText, "贵宾等级还不够。" };
    finishDay(player);
    return changed(player);
}

void newDay(Player& player)
{
    const Value before = recordOf(player);
    const CalendarTime now = player.dayOf(Clock::now()), then = player.dayOf(before["t"].toNumber(0));
    const bool isSameMonth = now.year == then.year && now.month == then.month;
    // A day taken without its double is counted now: n 4 with had_normal alone gives 5. With
    // had_vip set, finishDay has already counted it.
    const int done = before["n"].toInt() + (before["had_normal"] && !before["had_vip"]);
    player.attrs().set("check_in",
        Value::record({ { "m", now.month }, { "n", isSameMonth ? done : 0 }, { "had_normal", false },
            { "had_vip", false }, { "t", Value::date(Clock::now()) } }));
}

// On the 15th n becomes 14, as if every earlier day had been claimed.
void grow(Player& player) { recordOf(player).set("n", player.dayOf(Clock::now()).day - 1); }

const Feature kCheckIn { { { "user.check_in", checkIn }, { "user.check_in_vip", claimDouble } },
    { .begin = newDay, .grow = grow, .newDay = newDay } };

}
