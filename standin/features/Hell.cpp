/*
 * Leads the player through a tower of 18 floors, one room at a time. The run lies in the player's
 * record: "stage" holds floor and room, "events" the floor's rooms, "battle" its opponent and
 * "avatars" the heroes' condition. changeStage or jump enters a floor, act settles a room's event,
 * changeEvent moves to the next room, and start and settle handle the battle that ends the floor.
 * "event_over" ties these together: it is cleared on entering a room and, apart from "item" rooms,
 * must be set before the player may go on.
 */
#include "game/utils/RangeKeys.h"
#include "standin/Feature.h"
#include "standin/Guards.h"
#include "standin/Stats.h"

// The hell tower. A floor's rooms follow from the run's seed; every third floor has a boss, the others a
// rival.
namespace {

constexpr int kHell = 6, kTopFloor = 18, kBossEvery = 3, kFull = 1000;
constexpr int kGrownFloor = 9;
constexpr int kFloor = 0, kRoom = 1; // Of "stage".
constexpr int kAtTopText = 21011, kNotNowText = 67701, kNoResetText = 67702;

Value rules(const Player& player) { return player.tables()["hell"]; }
Value run(const Player& player) { return player.record()["hell"]; }
int floorOf(const Player& player) { return run(player)["stage"][kFloor].toInt(); }
int roomOf(const Player& player) { return run(player)["stage"][kRoom].toInt(); }
// Empty text before the first floor, as a new run has no events; act relies on this to refuse
// there.
String eventOf(const Player& player) { return run(player)["events"][roomOf(player)].toText(); }

// The first floor has every kind of room; the others two or three before their battle.
Value makeEvents(int seed, int floor)
{
    // Run 3, floor 7 gives 307. Floors stay below 100, so no two floors of any runs share a
    // number. The same run and floor thus give the same rooms again, as long as the order of the
    // draws below is kept.
    std::mt19937 generator(static_cast<unsigned>(seed * 100 + floor));
    const auto draw = [&](unsigned count) { return generator() % count; };
    const String spring = "recover#" + std::to_string(draw(4) + 1),
                 group = "af#" + std::to_string(draw(2) + 1);
    const Value events = Value::list({ "gold", spring, group + "#" + std::to_string(draw(11)), "item" });
    // One or two of the four rooms go. The draw uses the shrinking size, so the index stays in
    // range, and the rooms left keep their order.
    if (floor > 1)
        for (unsigned left = 1 + draw(2); left > 0; --left)
            events.erase(draw(static_cast<unsigned>(events.size())));
    // The battle must stay last: changeEvent refuses to leave it, which keeps the room number
    // within the list.
    events.push("battle");
    return events;
}

Value makeBattle(Player& player, int floor)
{
    // Opponents start well below the player and close in by one level per floor: player level 50
    // on floor 9 meets 35. Low players meet level 1 at least.
    const int lv = std::max(player.lv() - 24 + floor, 1);
    if (floor % kBossEvery != 0) {
        std::vector<String> heroes = allHeroes(player);
        const Value team = drawTeam(player, lv, heroes);
        return Value::record({ { "type", "pvp" }, { "uid", std::to_string(9000 + floor) },
            { "cid", floor < kTopFloor / 2 ? "C4001" : "C4002" }, { "name", drawName(player) }, { "lv", lv },
            { "portrait", team[0][0]["id"] }, { "team", team }, { "extra", Value::list() },
            { "power", powerOfRivals(player, team) } });
    }
    // Floor 6 has boss "W102" and floor 18 "W106". The same id serves as the battle's uid, by
    // which start finds the boss's combat.
    const String boss = "W10" + std::to_string(floor / kBossEvery);
    const Value units = Value::list({ Value::record({ { "id", "W003" }, { "lv", lv } }),
        Value::record({ { "id", boss }, { "lv", lv }, { "boss", 1 } }),
        Value::record({ { "id", "W005" }, { "lv", lv } }) });
    for (const Value& unit : units.items())
        unit.set("rank", usualRank(lv));
    const Value line = Value::list({ "M08", Value::list({ units, Value::list() }) });
    return Value::record({ { "type", "boss" }, { "uid", boss }, { "team", Value::list({ line }) },
        { "extra", Value::list() } });
}

void newRun(Player& player)
{
    // The counter lives in the notes because the record of the run is replaced below. Raising it
    // gives the new run other rooms.
    player.notes.set("hell_seed", player.notes["hell_seed"].toInt() + 1);
    // Floor 0 means that the tower has not been entered yet: changeStage asks for no victory
    // there, and jump works from there alone.
    player.record().set("hell",
        Value::record({ { "stage", Value::list({ 0, 0, "" }) }, { "event_over", false },
            { "events", Value::list() }, { "avatars", Value::record() }, { "battle", Value::record() } }));
}

void enterRoom(Player& player, int floor, int room, const Value& map)
{
    // The third entry is the position the client sent, kept as text.
    run(player).set("stage", Value::list({ floor, room, map.toText() }));
    run(player).set("event_over", false);
}

void enterFloor(Player& player, int floor, const Value& map)
{
    run(player).set("events", makeEvents(player.notes["hell_seed"].toInt(), floor));
    // The opponent is made once, on entering, and stays the same through repeated attempts, even
    // if the player's level changes meanwhile.
    run(player).set("battle", makeBattle(player, floor));
    enterRoom(player, floor, 0, map);
    // The highest floor of all runs; a new run doesn't lower it, and it limits jump.
    player.attrs().set("hell_max_stage", std::max(player.attrs()["hell_max_stage"].toInt(), floor));
    player.attrs().set("hell_first_guide", 1);
}

Value battleRewards(const Player& player, int floor)
{
    // Floor 5 gives 20 tokens and 5000 gold, or 40 and 10000 with "hell_double".
    const int factor = player.vip()["hell_double"] ? 2 : 1;
    return Value::record({ { "hell_token", (10 + 2 * floor) * factor }, { "gold", 1000 * floor * factor } });
}

// Entrance

Value info(Player& player, const Value&)
{
    return Value::record({ { "hell", run(player) }, { "hell_reset", player.attrs()["hell_reset"] },
        { "hell_first_guide", player.attrs()["hell_first_guide"] } });
}

Value reset(Player& player, const Value& params)
{
    const int used = player.attrs()["hell_reset"].toInt();
    const Value vip = player.vip();
    // The vip row adds resets to the daily number. A reset drops the current run wherever it
    // stands, the heroes' condition included.
    if (used >= rules(player)["reset_count"].toInt() + vip["hell_rest"].toInt())
        throw Refusal { kNoResetText };
    player.attrs().set("hell_reset", used + 1);
    newRun(player);
    return info(player, params);
}

// Steps

Value changeStage(Player& player, const Value& params)
{
    const int floor = floorOf(player);
    if (floor == kTopFloor)
        throw Refusal { kAtTopText };
    // From floor 1 on, the player must stand in the battle room and have won there.
    if (floor > 0 && (eventOf(player) != "battle" || !run(player)["event_over"]))
        throw Refusal { kNotNowText };
    enterFloor(player, floor + 1, params["pos"]);
    // A run's first step is answered in a form of its own.
    const Value reply = floor == 0 ? run(player).copyValues() : Value::record({ { "hell", run(player) } });
    reply.set("hell_max_stage", player.attrs()["hell_max_stage"]);
    return reply;
}

Value changeEvent(Player& player, const Value& params)
{
    // An "item" room may be left without act; the other rooms must be over first. On floor 0 the
    // empty event is refused here too.
    if (eventOf(player) == "battle" || (eventOf(player) != "item" && !run(player)["event_over"]))
        throw Refusal { kNotNowText };
    enterRoom(player, floorOf(player), roomOf(player) + 1, params["pos"]);
    return run(player);
}

Value jump(Player& player, const Value& params)
{
    // The floor allowed for the player's level, but never beyond the highest one reached. A result
    // of 0 leaves nowhere to jump.
    const int floor = std::min(entryInRange(rules(player)["stage_jump"], player.lv()).toInt(),
        player.attrs()["hell_max_stage"].toInt());
    if (floorOf(player) != 0 || floor == 0)
        throw Refusal { kNotNowText };
    player.pay("coin", rules(player)["stage"][floor]["jump_coin"].toInt());
    const Value rewards = Value::record();
    // Pays the battles of the floors passed over, not of the floor entered, whose battle is still
    // to come. A jump to floor 4 gives 12 + 14 + 16 = 42 tokens and 6000 gold, before any
    // doubling.
    for (int passed = 1; passed < floor; ++passed)
        for (const auto& [id, count] : battleRewards(player, passed).entries())
            rewards.set(id, rewards[id].toInt() + count.toInt());
    player.gain(rewards);
    enterFloor(player, floor, params["pos"]);
    return Value::record(
        { { "hell", run(player) }, { "total_rewards", rewards }, { "syn_data", player.syn() } });
}

// Events

// It does nothing for the fallen.
void drink(Player& player, const Value& spring)
{
    const Value heroes = run(player)["avatars"];
    // The spring names a value without its final "p": "hp" leads to "hpp".
    const String key = spring[0].toText() + "p";
    for (const String& id : player.record()["avatars"].keys()) {
        // A hero without an entry has not been hurt in this run. The entry is needed before the
        // check below, which would otherwise take the hero for fallen.
        if (!heroes[id])
            heroes.set(id, Value::record({ { "hpp", kFull }, { "mpp", 0 } }));
        if (heroes[id]["hpp"].toInt() > 0)
            heroes[id].set(key, std::min(heroes[id][key].toInt() + spring[1].toInt(), kFull));
    }
}

Value act(Player& player, const Value& params)
{
    // The request must name the current room, so one repeated after moving on is refused.
    const String event = eventOf(player);
    if (event.empty() || event == "battle" || run(player)["event_over"]
        || params["event_index"] != roomOf(player))
        throw Refusal { kNotNowText };
    // Set before the outcome is known: a wrong answer in an "af" room also closes it, without
    // tokens.
    run(player).set("event_over", true);
    const Value reply = Value::record({ { "event_over", true } }), records = rules(player)["event_ids"];
    // "af#2#7" is cut at its last #: "af#2" finds the record and "7" the entry that "extra" must
    // equal. Events without a # never use the cut.
    const size_t cut = event.rfind('#');
    if (event == "gold") {
        player.gain("gold", 500 * floorOf(player));
        reply.set("syn_data", player.syn());
    } else if (event.starts_with("recover")) {
        drink(player, records[event]);
        reply.set("hell_avatars", run(player)["avatars"]);
    } else if (event.starts_with("af")
        && params["extra"] == records[event.substr(0, cut)][0][event.substr(cut + 1)]) {
        player.gain("hell_token", 5 + floorOf(player));
        reply.set("syn_data", player.syn());
    }
    return reply;
}

// Battles

Value start(Player& player, const Value& params)
{
    if (eventOf(player) != "battle" || run(player)["event_over"])
        throw Refusal { kNotNowText };
    const Value battle = run(player)["battle"];
    const bool isBoss = battle["type"] == "boss";
    const Value combat = isBoss ? rules(player)["hell_boss"][battle["uid"]]["cid"] : battle["cid"];
    // A boss's team is wrapped in a line behind "M08", so its units are taken from inside; a
    // rival's team is passed as it is. Both sides get their condition from earlier fights along
    // with it.
    const Value described = describeAssault(player, kHell, "M09", params["myteam"], run(player)["avatars"],
        isBoss ? battle["team"][0][1] : battle["team"], battle["extra"]);
    described.set("id", combat);
    described.set("name", "幽冥塔 [第" + std::to_string(floorOf(player)) + "层]");
    // "extra" is empty when the battle is made, and settle hands it to noteWounds. While it is
    // still empty, the opponents start with the "mpp" of the combat's table row.
    if (battle["extra"].isEmpty())
        for (const Value& unit : described["scene"][0]["line"][0]["team2"].items())
            unit.set("mpp", player.tables()["combat"][combat]["extra2"]["add"]["mpp"].toInt());
    return Value::record({ { "stage", floorOf(player) }, { "init_data", described } });
}

Value settle(Player& player, const Value& params)
{
    const Value state = run(player);
    if (eventOf(player) != "battle" || state["event_over"])
        throw Refusal { kNotNowText };
    // Both sides' condition is noted before the result is looked at, so a lost fight counts as
    // well.
    noteHeroes(state["avatars"], params["my_info"]);
    noteWounds(state["battle"]["extra"], params["target_info"]);
    // When time is up both sides have fallen, and the way is free.
    const bool isWon = params["sign"].toInt() != 0;
    const Value rewards = isWon ? battleRewards(player, floorOf(player)) : Value();
    player.gain(rewards);
    // After a defeat this stays false, so start allows another attempt at the same battle.
    state.set("event_over", isWon);
    return Value::record({ { "syn_data", player.syn() }, { "rewards", rewards }, { "event_over", isWon },
        { "hell_avatars", state["avatars"] }, { "battle", state["battle"] } });
}

// Just the resets are renewed; a run goes on over the turn of the day.
void newDay(Player& player) { player.attrs().set("hell_reset", 0); }

void begin(Player& player)
{
    newDay(player);
    player.attrs().set("hell_max_stage", 0);
    newRun(player);
}

void grow(Player& player)
{
    // Lets jump go as far as floor 9, if the player's level allows it. The run itself stays at
    // floor 0, where jump is possible.
    player.attrs().set("hell_max_stage", kGrownFloor);
    player.attrs().set("hell_first_guide", 1);
}

const Feature kTower {
    {
        { "user.hell_info", info },
        { "user.hell_reset", reset },
        { "user.hell_change_stage", changeStage },
        { "user.hell_change_event", changeEvent },
        { "user.hell_jump", jump },
        { "user.hell_event_action", act },
        { "user.pk_combat_hell_init", start },
        { "user.pk_combat_hell", settle },
    },
    { .begin = begin, .grow = grow, .newDay = newDay },
};

}
