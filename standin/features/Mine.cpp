/*
 * Runs the player's own mine and the robbing of invented ones. For the own mine, hang fixes the
 * output at the start and collect pays the part earned; the robber's visit is worked out by
 * robberies when a request next asks about it, not by a timer. For the others, search draws a
 * target into "grave_battle", start opens a battle against one of its teams and settle books the
 * result, in that order. Both sides write to the same list of reports.
 */
#include "game/utils/RangeKeys.h"
#include "platform/app/Clock.h"
#include "standin/Feature.h"
#include "standin/Guards.h"
#include "standin/Stats.h"

#include <cmath>

// The player's mine, and the mines of made-up players. A robber calls when a mine is half done: he gets
// nothing of the shortest kind, and his share of the others.
namespace {

constexpr int kMine = 3, kMostReports = 20, kSafeMinutes = 60;
constexpr double kMinuteMs = 60'000;
constexpr int kTooEarlyText = 22722, kSearchOverText = 22736, kBattleOverText = 22737, kNoBattlesText = 22738;
constexpr int kAllBeatenText = 22739, kNotNowText = 67701;

Value rules(const Player& player) { return player.constant("grave"); }
Value now() { return Value::date(Clock::now()); }
double minutesSince(const Value& time) { return (Clock::now() - time.toNumber()) / kMinuteMs; }

// Returns the count with this use included, so callers compare or index with numbers from 1.
int countUp(const Value& record, const Value& key)
{
    record.set(key, record[key].toInt() + 1);
    return record[key].toInt();
}

// Reports

Value self(const Player& player)
{
    const Value role = player.record();
    return Value::record({ { "uid", role["uid"] }, { "name", role["name"] }, { "lv", player.lv() },
        { "portrait", role["leader"] }, { "border", player.attrs()["border"] } });
}

Value stranger(Player& player)
{
    const String name = drawName(player);
    // The name picks the face, so the same name keeps its portrait as long as the list of heroes
    // is the same.
    const std::vector<String> faces = allHeroes(player); // One for each name.
    return Value::record(
        { { "uid", "9100" }, { "name", name }, { "lv", std::max(player.lv() - 3 + player.chance(7), 1) },
            { "portrait", faces[std::hash<String>()(name) % faces.size()] },
            { "border", player.constant("border_base")[0] } });
}

// Without loot the robbery has failed.
void report(
    Player& player, const Value& attacker, const Value& defender, const Value& loot, double minutesAgo = 0)
{
    // Expects the list that begin creates.
    const Value reports = player.notes["grave_reports"];
    reports.push(Value::record({ { "attack", attacker }, { "defence", defender },
        { "is_success", !loot.isNone() }, { "attack_show_reward", loot }, { "defence_show_fail", loot },
        { "send_t", Value::date(Clock::now() - minutesAgo * kMinuteMs) } }));
    // New reports go to the end, so the first is the one that was added earliest.
    if (reports.size() > kMostReports)
        reports.erase(0);
}

// The player's mine

// Of the outputs that grow with time.
Value share(const Player& player, const Value& output, double part)
{
    const Value amounts = Value::record();
    // Extras in the output are left out, because only the types under "output_type" are walked.
    // Rounding to six places comes before rounding up, since 100 * 0.07 is 7.000000000000001 in
    // doubles and would otherwise pay 8.
    for (const String& type : rules(player)["output_type"].keys())
        amounts.set(type, numberToInt(std::ceil(roundTo(output[type].toNumber(0) * part, 6))));
    return amounts;
}

// The power is raised to the configured exponent and multiplied by a quadratic in the minutes,
// whose factors are entries 1 to 3 of the kind's row. Entry 0 is the time that collect wants to
// have passed.
Value outputOf(const Player& player, const Value& minutes, double power)
{
    const Value terms = rules(player), curve = terms["detail"][minutes], output = Value::record();
    const double time = minutes.toInt();
    const double base = std::pow(power, terms["output_base"].toNumber(0))
        * (curve[1].toNumber(0) * time * time + curve[2].toNumber(0) * time + curve[3].toNumber(0));
    for (const auto& [type, rate] : terms["output_type"].entries())
        output.set(type, numberToInt(std::ceil(base * rate.toNumber(0))));
    return output;
}

Value hang(Player& player, const Value& params)
{
    const Value minutes = params["type"], terms = rules(player);
    const double standard = entryInRange(terms["teamlv_standard"], player.lv()).toNumber(0)
        * (1 + player.vip()["grave_standard"].toNumber(0));
    int power = 0;
    // The standard for the team level limits each team by itself: with a standard of 5000, teams
    // of 7000 and 3000 count as 8000.
    for (const Value& team : params["teams"].items())
        power += std::min(powerOfHeroes(player, team), numberToInt(standard));
    // One mine at a time, of a kind that the table knows, and with some power in it. Refused here,
    // a request does not use up a doubled output below.
    if (!player.attrs()["grave"].isEmpty() || !terms["detail"][minutes] || power == 0)
        throw Refusal { kNotNowText };
    const Value output = outputOf(player, minutes, power);
    // Counted for each kind of mine separately, so the day's first uses of one kind are doubled
    // whatever was done with another.
    if (countUp(player.attrs()["grave_use_count"], minutes) <= terms["output_double"].toInt())
        for (const auto& [type, amount] : output.entries())
            output.set(type, 2 * amount.toInt());
    // Added after the doubling, which therefore does not touch the extras. The division drops
    // broken pairs of hours: 480 minutes count 4 times, 60 minutes not at all.
    for (const auto& [type, perTwoHours] : terms["output_extra_base"].entries())
        if (const int amount = minutes.toInt() / 120 * perTwoHours.toInt(); amount > 0)
            output.set(type, amount);
    const Value mine = Value::record({ { "mode", minutes }, { "t", now() }, { "output", output } });
    player.attrs().set("grave", mine);
    player.attrs().set("grave_operation", 1);
    // Clears the verdict on the last mine; with it in place, robberies would repeat that one and
    // no robber would call at the new mine.
    player.notes.erase("grave_robbed");
    return Value::record({ { "grave", mine } });
}

// What a robber has taken: all that the owner will miss.
Value stolenFrom(const Player& player, const Value& output)
{
    // Taken as the difference from the rounded share that is left, so both add up to the output:
    // with 101 and a loss of 0.2, 81 are left and 20 are stolen.
    const Value left = share(player, output, 1 - rules(player)["fail"].toNumber(0)), stolen = Value::record();
    for (const auto& [type, amount] : left.entries())
        stolen.set(type, output[type].toInt() - amount.toInt());
    return stolen;
}

int robberies(Player& player)
{
    const Value mine = player.attrs()["grave"];
    const double sinceHalfTime = minutesSince(mine["t"]) - mine["mode"].toInt() / 2.0;
    // The note is written for a failed robbery too, as 0, so a mine gets one visit and one report
    // however often this is asked.
    if (!player.notes.has("grave_robbed") && sinceHalfTime >= 0) {
        const bool isRobbed = mine["mode"].toInt() > kSafeMinutes;
        player.notes.set("grave_robbed", isRobbed ? 1 : 0);
        // Dated back to half time: for a mine of 480 minutes first asked about after 300, the
        // report is an hour old.
        report(player, stranger(player), self(player),
            isRobbed ? stolenFrom(player, mine["output"]) : Value(), sinceHalfTime);
    }
    return player.notes["grave_robbed"].toInt();
}

Value info(Player& player, const Value&) { return Value::record({ { "robed_count", robberies(player) } }); }

Value reports(Player& player, const Value&)
{
    robberies(player);
    return Value::record({ { "msg", player.notes["grave_reports"] } });
}

// The city's red points tell of a robbery that nobody has looked at.
void notice(Player& player, const Deed& deed)
{
    if (deed.method != "user.syn_red_point")
        return;
    // Asked first, so that a robbery due by now is already in the list.
    robberies(player);
    deed.data.set("grave_report", player.notes["grave_reports"]);
}

Value collect(Player& player, const Value&)
{
    const Value mine = player.attrs()["grave"], terms = rules(player);
    if (mine.isEmpty())
        throw Refusal { kNotNowText };
    const double minutes = minutesSince(mine["t"]);
    if (minutes <= terms["detail"][mine["mode"]][0].toNumber(0))
        throw Refusal { kTooEarlyText };
    // Rounded to three places, so a mine that is a few seconds short counts as done: 479.9 of 480
    // minutes give 1. That exact 1 is what the extras below are tested against.
    const double done = std::min(roundTo(minutes / mine["mode"].toInt(), 3), 1.0);
    // Must come before the mine is cleared, as it reads the mine; it also files the report if
    // nobody has asked since half time.
    const int robbed = robberies(player);
    // A robbery takes a fixed part of the whole, not of what is done: at 0.5 done and a loss of
    // 0.2, 0.3 is paid. A robbed owner still gets at least "fail_min_base".
    const double part = std::max(
        done - robbed * terms["fail"].toNumber(0), robbed > 0 ? terms["fail_min_base"].toNumber(0) : 0);
    player.gain(share(player, mine["output"], part));
    for (const String& type : terms["output_extra_base"].keys())
        if (done == 1 && mine["output"][type])
            player.gain(type, mine["output"][type].toInt());
    player.attrs().set("grave", Value::record());
    return Value::record({ { "grave", player.attrs()["grave"] },
        { "grave_use_count", player.attrs()["grave_use_count"] }, { "syn_data", player.syn() } });
}

// Robbery

// The targets have two, three and one team, in turn. Each guards its part of the loot, which "rob_output"
// tells.
Value search(Player& player, const Value&)
{
    // The first, second and third search use these rows, and the fourth begins again. Each row
    // needs at least one true, as the loot is divided by the number of teams.
    static constexpr bool kManned[][3] { { true, false, true }, { true, true, true },
        { true, false, false } };
    const Value costs = rules(player)["search_cost"];
    const int searches = countUp(player.attrs(), "grave_search_count");
    // The last price holds for further searches: with three prices, the fifth search pays the
    // third.
    player.pay("gold", costs[std::min(searches, costs.size()) - 1].toInt());

    const Value target = stranger(player), teams = Value::record();
    std::vector<String> heroes = allHeroes(player); // One guards in one team only.
    int power = 0, teamCount = 0;
    for (const bool isManned : kManned[(searches - 1) % std::ssize(kManned)]) {
        const Value team = isManned
            ? drawTeam(player, std::max(target["lv"].toInt() - 16 - player.chance(6), 1), heroes)
            : Value::list({ Value::list(), Value::list() });
        // Numbered from 1, and unmanned places are entered too, so the client's index fits. Their
        // power must be 0 for isStanding to pass them over.
        teams.set(teams.size() + 1, Value::record({ { "p", powerOfRivals(player, team) }, { "t", team } }));
        power += powerOfRivals(player, team);
        teamCount += isManned;
    }
    target.set("zone", player.record()["zone"]);
    target.set("team", teams);
    // Reckoned as a mine of 480 minutes worked by all the guards' power together. With a loss of
    // 0.3 and three teams, beating one brings 0.1 of it.
    target.set("rob_output",
        share(player, outputOf(player, "480", power), rules(player)["fail"].toNumber(0) / teamCount));
    target.set("search_t", now());
    target.set("army_status", Value::record());
    target.set("my_status", Value::record());
    // Replaces the former target along with its wounds and its time limits.
    player.attrs().set("grave_battle", target);
    return Value::record(
        { { "grave_battle", target }, { "grave_search_count", searches }, { "syn_data", player.syn() } });
}

bool isStanding(const Value& team) { return team["p"].toInt() > 0 && !team["o"]; }

// Changes nothing, so a refused attack starts no clock and uses up no battle.
void checkMayAttack(const Player& player, const Value& index)
{
    const Value target = player.attrs()["grave_battle"], limits = rules(player)["limit_time"];
    const Value vip = player.vip();
    if (!isStanding(target["team"][index]))
        throw Refusal { kAllBeatenText };
    if (player.attrs()["grave_battle_count"].toInt()
        >= rules(player)["rob_times_base"].toInt() + vip["grave_battle_count"].toInt())
        throw Refusal { kNoBattlesText };
    // The first limit runs from the search to the first battle; once that has begun, the second
    // one counts instead.
    if (target["battle_t"].isNone() && minutesSince(target["search_t"]) >= limits[0].toNumber(0))
        throw Refusal { kSearchOverText };
    // Before the first battle there is no "battle_t", and this comparison has to come out false
    // then, or no target could be attacked.
    if (minutesSince(target["battle_t"]) >= limits[1].toNumber(0))
        throw Refusal { kBattleOverText };
}

Value start(Player& player, const Value& params)
{
    const Value target = player.attrs()["grave_battle"], index = params["target_team_index"];
    checkMayAttack(player, index);
    // Set by the first battle only, so attacks on further teams share its time.
    if (target["battle_t"].isNone())
        target.set("battle_t", now());
    // The wounds noted by settle go in on both sides, so a second attack meets the team as the
    // last one left it.
    const Value described = describeAssault(player, kMine, "M04", params["myteam"], target["my_status"],
        target["team"][index]["t"], target["army_status"][index]);
    described.set("name", "劫矿 {" + target["name"].toText() + "}");
    // Counted at the start, so a battle that is broken off is used up too.
    return Value::record({ { "battle_t", target["battle_t"] },
        { "grave_battle_count", countUp(player.attrs(), "grave_battle_count") },
        { "init_data", described } });
}

Value settle(Player& player, const Value& params)
{
    const Value target = player.attrs()["grave_battle"], index = params["target_team_index"];
    // Tested again here, so that reporting the same victory twice does not bring the loot twice.
    if (!isStanding(target["team"][index]))
        throw Refusal { kAllBeatenText };
    noteHeroes(target["my_status"], params["my_info"]);
    // noteWounds writes into this list, so the team's first battle has to create it.
    if (!target["army_status"][index])
        target["army_status"].set(index, Value::list());
    noteWounds(target["army_status"][index], params["target_info"]);

    const bool isWon = params["sign"] == kWin;
    // A beaten team is out, while one that won stays standing with its wounds and can be attacked
    // again.
    target["team"][index].set("o", isWon);
    const Value loot = isWon ? target["rob_output"] : Value(), owner = Value::record();
    // After a defeat the loot is none, which gain has to accept; the same none marks the report as
    // a failure.
    player.gain(loot);
    for (const char* key : { "name", "lv", "portrait", "border" })
        owner.set(key, target[key]);
    report(player, self(player), owner, loot);
    return Value::record(
        { { "syn_data", player.syn() }, { "grave_battle", target }, { "is_rob_success", isWon } });
}

void newDay(Player& player)
{
    // Brings back the doubled outputs. A running mine and a target already found are not touched
    // by the new day.
    player.attrs().set("grave_use_count", Value::record());
    player.attrs().set("grave_search_count", 0);
    player.attrs().set("grave_battle_count", 0);
}

void begin(Player& player)
{
    newDay(player);
    player.attrs().set("grave", Value::record());
    player.attrs().set("grave_battle", Value::record());
    player.notes.set("grave_reports", Value::list());
}

void grow(Player& player)
{
    // Filed from oldest to newest, as report drops from the front. The last one has no loot, so it
    // shows a robber who was beaten off.
    const Value loot = Value::record({ { "gold", 4200 }, { "horcrux_money", 84 } });
    player.attrs().set("grave_operation", 1);
    report(player, stranger(player), self(player), loot, 3000);
    report(player, self(player), stranger(player), loot, 400);
    report(player, stranger(player), self(player), {}, 25);
}

const Feature kMines {
    {
        { "user.grave_hang", hang },
        { "user.grave_info", info },
        { "user.grave_hang_over", collect },
        { "user.grave_report", reports },
        { "user.grave_search", search },
        { "user.pk_combat_grave_init", start },
        { "user.pk_combat_grave", settle },
    },
    { .begin = begin, .grow = grow, .newDay = newDay, .notice = notice },
};

}
