/*
 * Tracks main and daily quests and gives their rewards. notice runs a deed through the kCounted
 * table and adds the result to both sorts of quest; refresh then rebuilds the main records from
 * the player's present state and the conditions of the steps. The two claims check the records,
 * give the gift, and move a main quest on by one step or mark a daily one as claimed. All of this
 * changes the records in place inside the player.
 */
#include "platform/app/Clock.h"
#include "standin/Battle.h"
#include "standin/Feature.h"

// Main and daily quests. A main quest's record is [step, progress, is on offer], a daily one's [count, is
// claimed]. Progress is counted from the player's deeds, or read off what the player has.
namespace {

// The first three are places in a main record, the last two in a daily one.
constexpr int kStep = 0, kProgress = 1, kIsOpen = 2, kCounter = 0, kIsClaimed = 1;
constexpr int kNotComplete = 20126;

int once(const Deed&) { return 1; }
int ifWon(const Deed& deed) { return deed.params["sign"] == kWin; }
// A call without a "sign" counts too; only a sign of 0 does not.
int ifNotLost(const Deed& deed) { return !deed.params.has("sign") || deed.params["sign"].toInt() != 0; }
// A sweep with three rewards gives 3 here and 0 in eliteSweeps, or 0 here and 3 there if its type
// is 1. So the two "combat" rows of a sweep never count it twice.
int sweeps(const Deed& deed) { return deed.params["type"] == 1 ? 0 : deed.data["rewards"].size(); }
int eliteSweeps(const Deed& deed) { return deed.data["rewards"].size() - sweeps(deed); }
int draws(const Deed& deed) { return deed.params["times"].toInt(); }

// Which calls count for which quests. A kind may be a main one, a daily one, or both.
const struct {
    std::string_view method, kind;
    int (*count)(const Deed&);
} kCounted[] {
    { "user.pk_combat_main", "combat", ifWon },
    { "user.pk_combat_main", "combat_main_times", ifWon },
    { "user.pk_combat_advanced", "combat", ifWon },
    { "user.pk_combat_advanced", "combat_advanced", ifWon },
    { "user.pk_combat_advanced", "combat_main_times_advanced", ifWon },
    { "user.combat_sweep", "combat", sweeps },
    { "user.combat_sweep", "combat_main_times", sweeps },
    { "user.combat_sweep", "combat", eliteSweeps },
    { "user.combat_sweep", "combat_advanced", eliteSweeps },
    { "user.combat_sweep", "combat_main_times_advanced", eliteSweeps },
    { "user.pk_combat_cycle", "pve_cycle", ifWon },
    { "user.pk_combat_pvp", "pvp", once },
    { "user.pk_combat_hell", "hell", ifNotLost },
    { "user.pk_combat_grave_init", "grave", once },
    { "user.wager", "wager_use", draws },
    { "user.universe_use", "universe_use", once },
    { "user.skill_point_use", "skill_up", once },
    { "user.rank_up", "rank_up_use", ifNotLost },
    { "user.gold_buy", "gold_buy", once },
    { "user.horcrux_level_up", "horcrux_exp", once },
};

Value mainQuests(const Player& player) { return player.record()["task"]; }
Value dailyQuests(const Player& player) { return player.attrs()["everyday_task"]; }

Value stepOf(const Player& player, const Value& kind)
{
    return player.tables()["task"][kind]["content"][mainQuests(player)[kind][kStep]];
}

// A need is either a plain count or a list of [target, count].
int countOf(const Value& need) { return (need.isList() ? need[1] : need).toInt(); }

// A place is a chapter, or a chapter, "#" and a stage's index.
bool isPassed(const Value& frontier, const String& place)
{
    // Chapters are three characters long and compare as text. With a frontier of chapter C02 and
    // index 4, the places C01 and C02#3 are passed, but C02#4 and C02 itself are not.
    const String chapter = place.substr(0, 3), reached = frontier[0].toText();
    return chapter < reached
        || (chapter == reached && place != chapter && Value(place.substr(4)).toInt() < frontier[1].toInt());
}

int heroesOfRank(const Player& player, int rank)
{
    int count = 0;
    for (const auto& [id, hero] : player.record()["avatars"].entries())
        count += hero["rank"].toInt() >= rank;
    return count;
}

// Kinds that depend on what the player has are read afresh, with a yes or no as 1 or 0. The rest
// fall through to the stored count, which refresh then writes back unchanged.
int progressOf(const Player& player, const String& kind, const Value& need)
{
    if (kind.starts_with("level_up"))
        return player.lv();
    if (kind == "avatar_num")
        return player.record()["avatars"].size();
    if (kind == "avatar_num_rank")
        return heroesOfRank(player, need[0].toInt());
    if (kind == "avatar_unlock")
        return player.record()["avatars"].has(need[0]);
    if (kind.starts_with("battle_main") || kind == "combat_main" || kind == "combat_main_advanced")
        return isPassed(
            player.attrs()[kind.ends_with("advanced") ? "combat_advanced" : "combat"], need[0].toText());
    return mainQuests(player)[kind][kProgress].toInt();
}

void refresh(Player& player)
{
    for (const String& kind : player.tables()["task"].keys()) {
        const int place = mainQuests(player)[kind][kStep].toInt();
        const Value step = player.tables()["task"][kind]["content"][place], condition = step["condition"];
        // A condition is [kind, step] and holds once that quest has moved past the step: with a 2
        // there, it must stand at 3 or later. Past the end of its chain a quest has no step, so it
        // is not on offer and its progress is 0.
        const bool isOpen
            = step && (!condition || mainQuests(player)[condition[0]][kStep].toInt() > condition[1].toInt());
        const int progress = step ? progressOf(player, kind, step["need"]) : 0;
        // Puts a new list in place of the old one, so a record fetched before a refresh is out of
        // date. The step itself is carried over, which is why the order of the kinds does not
        // matter.
        mainQuests(player).set(kind, Value::list({ place, progress, isOpen ? 1 : 0 }));
    }
}

void notice(Player& player, const Deed& deed)
{
    const String stage = deed.params["bid"].toText() + "#" + deed.params["index"].toText();
    // One call may match several rows, and each of them counts, so there is no early exit.
    for (const auto& [method, kind, count] : kCounted) {
        if (method != deed.method)
            continue;
        const Value daily = dailyQuests(player)[kind], main = mainQuests(player)[kind];
        daily.set(kCounter, daily[kCounter].toInt() + count(deed));
        // A need with a target takes only calls for that very stage, written as bid, "#" and
        // index; a plain count takes them all. The daily counter has no such test.
        if (const Value need = stepOf(player, kind)["need"]; !need.isList() || need[0] == stage)
            main.set(kProgress, main[kProgress].toInt() + count(deed));
    }
    // Runs even if no row matched, since the deed may have changed the level, the heroes or the
    // frontier.
    refresh(player);
}

Value claimMain(Player& player, const Value& params)
{
    // Must come before the record is fetched, because it replaces the records and brings progress
    // up to date.
    refresh(player);
    const Value kind = params["type"], record = mainQuests(player)[kind], step = stepOf(player, kind);
    if (!record[kIsOpen] || player.lv() < player.tables()["task"][kind]["unlock_lv"].toInt()
        || record[kProgress].toInt() < countOf(step["need"]))
        throw Refusal { kNotComplete };
    player.gain(step["gift"]);
    record.set(kStep, record[kStep].toInt() + 1);
    // A plain count is kept: after a step that needs 5, a next one that needs 10 already has 5.
    if (step["need"].isList()) // The next step has a target of its own.
        record.set(kProgress, 0);
    return Value::record({ { "task", mainQuests(player) }, { "syn_data", player.syn() } });
}

bool isDailyDone(const Player& player, const Value& kind, const Value& row)
{
    if (kind == "mon_card")
        return Clock::now() <= player.attrs()["mon_card"].dateMs();
    const int hour = Clock::calendar(Clock::now()).hour;
    // A row with hours is a time window and ignores the counter. The end is excluded: [12, 14]
    // holds from 12:00 to 13:59.
    if (row["hour"])
        return hour >= row["hour"][0].toInt() && hour < row["hour"][1].toInt();
    return dailyQuests(player)[kind][kCounter].toInt() >= row["need"].toInt();
}

Value claimDaily(Player& player, const Value& params)
{
    const Value kind = params["type"], row = player.tables()["everyday_task"][kind];
    const int vip = player.record()["vip_lv"].toInt();
    // "unlock_lv" holds the player's level and then the VIP level. The row is tested first, as the
    // later tests read from it.
    if (!row || dailyQuests(player)[kind][kIsClaimed] || player.lv() < row["unlock_lv"][0].toInt()
        || vip < row["unlock_lv"][1].toInt() || !isDailyDone(player, kind, row))
        throw Refusal { kNotComplete };
    // Only "vip_sweep" grows with the VIP level: at level 3 an amount of 5 becomes 20.
    for (const auto& [id, amount] : row["gift"].entries())
        player.gain(id.toText(), amount.toInt() * (kind == "vip_sweep" ? vip + 1 : 1));
    dailyQuests(player)[kind].set(kIsClaimed, 1);
    return Value::record({ { "syn_data", player.syn() } });
}

// Replaces all daily records, so a reward that was not claimed is gone the next day. It also
// serves as begin, which creates them.
void newDay(Player& player)
{
    player.attrs().set("everyday_task", Value::record());
    for (const String& kind : player.tables()["everyday_task"].keys())
        dailyQuests(player).set(kind, Value::list({ 0, 0 }));
}

// The last step but one of the long chains waits to be claimed.
void grow(Player& player)
{
    for (const char* kind : { "combat_main", "battle_main", "level_up", "level_up_v", "avatar_num" }) {
        const int steps = player.tables()["task"][kind]["content"].size();
        // In a chain of 10 steps this is index 8. The progress of 0 is only a start: all five
        // kinds are read off the player's state, so the next refresh fills it in.
        mainQuests(player).set(kind, Value::list({ steps - 2, 0, 1 }));
    }
}

const Feature kQuests {
    {
        { "user.task_info",
            [](Player& player, const Value&) {
                return Value::record({ { "task", mainQuests(player) } });
            } },
        { "user.task_done", claimMain },
        { "user.everyday_task_info",
            [](Player& player, const Value&) {
                return Value::record({ { "everyday_task", dailyQuests(player) } });
            } },
        { "user.everyday_task_done", claimDaily },
    },
    { .begin = newDay, .grow = grow, .newDay = newDay, .notice = notice },
};

}
