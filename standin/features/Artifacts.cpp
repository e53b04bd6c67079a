/*
 * Gives out artifacts, raises their stars, recasts them and pays for the quests tied to them. The
 * artifacts owned are a map from id to stars in the attributes; the quests are a map from id to
 * [step, progress] in the player's record. Progress is not kept up as heroes change: countQuests
 * works it out anew for replies and claims, after adding quests for artifacts that have none.
 */
#include "standin/Feature.h"

#include <cmath>

// Artifacts and their quests. A quest begins with its artifact, and stays when that is recast.

namespace {

constexpr int kAllStars = 22002, kNoArtifact = 22017, kNoOther = 22018, kNotYet = 22113;
constexpr const char* kFirstArtifact = "G0005"; // The tutorial's.
constexpr int kLevelsPerStar = 10;

Value owned(const Player& player) { return player.attrs()["god"]; }
Value quests(const Player& player) { return player.record()["god_task"]; }
String summonStone(const Player& player) { return player.constant("god")["price"][0].toText(); }
String starStone(const Player& player) { return player.constant("god")["price_up"][0].toText(); }

int starCost(const Player& player, const String& gid, int star)
{
    const double factor = player.tables()["god"][gid]["price_up"].toNumber();
    // Rounding to six places first keeps floating-point noise from costing a stone: 100 * 1.1
    // comes out slightly above 110, and std::ceil alone would make it 111.
    return numberToInt(
        std::ceil(roundTo(player.constant("god")["price_up"][1][star].toNumber() * factor, 6)));
}

// Quests

int progress(const Player& player, const String& gid, const Value& step)
{
    int count = 0;
    for (const Value& id : player.tables()["god"][gid]["avatar"].items()) {
        // Either leader's id in the table stands for the one in the player's record.
        const bool isLeader = id == "A900" || id == "A910";
        const Value hero = player.hero((isLeader ? player.record()["leader"] : id).toText());
        const Value reached = hero[step["type"] == "avatar_rank" ? "rank" : "star"];
        // avatar_num asks only that the hero is owned; other types want a rank or star of at least
        // need[0].
        count += hero && (step["type"] == "avatar_num" || reached.toInt() >= step["need"][0].toInt());
    }
    return count;
}

Value countQuests(Player& player)
{
    for (const String& gid : owned(player).keys()) {
        if (!quests(player).has(gid))
            quests(player).set(gid, Value::list({ 0, 0 }));
    }
    // This includes quests whose artifact was recast. Past the last step the table has no row and
    // the progress is 0.
    for (const auto& [gid, state] : quests(player).entries()) {
        const Value step = player.tables()["god_task"][gid][state[0]];
        state.set(1, step ? progress(player, gid.toText(), step) : 0);
    }
    return quests(player);
}

Value questInfo(Player& player, const Value&)
{
    return Value::record({ { "god_task", countQuests(player) } });
}

Value claim(Player& player, const Value& params)
{
    const String gid = params["gid"].toText();
    const Value state = countQuests(player)[gid];
    const Value step = player.tables()["god_task"][gid][params["step"]];
    // As a list, need is the level to reach and then the number of heroes: [3, 2] wants two heroes
    // at 3 or more. Otherwise it is the number itself.
    const Value need = step["need"].isList() ? step["need"][1] : step["need"];
    // The step sent must be the current one, so a repeated claim fails once the step has moved on.
    if (!state || !step || state[0] != params["step"] || state[1].toInt() < need.toInt())
        throw Refusal { kNotYet };
    player.gain(step["gift"]);
    state.set(0, state[0].toInt() + 1);
    return Value::record({ { "task", countQuests(player) }, { "syn_data", player.syn() } });
}

// Artifacts

// One that an owned hero lacks; empty when there is none, or no room for it.
String pickArtifact(Player& player)
{
    // There is one price for each summon, so the length of the price list is also the most that
    // can be owned.
    if (owned(player).size() >= player.constant("god")["price"][1].size())
        return {};
    if (owned(player).isEmpty())
        return kFirstArtifact;
    std::vector<String> lacking;
    for (const String& hero : player.record()["avatars"].keys()) {
        for (const Value& gid : player.tables()["avatar"][hero]["gods"].items()) {
            // An artifact that several heroes lack is listed once for each, and so is drawn more
            // often: 3 of 5 entries give it 3 chances in 5.
            if (!owned(player).has(gid))
                lacking.push_back(gid.toText());
        }
    }
    return lacking.empty() ? String()
                           : lacking[static_cast<size_t>(player.chance(static_cast<int>(lacking.size())))];
}

int starOf(const Player& player, const String& gid)
{
    if (!owned(player).has(gid))
        throw Refusal { kNoArtifact };
    return owned(player)[gid].toInt();
}

Value answer(Player& player, const char* key, const Value& value)
{
    return Value::record({ { key, value }, { "god", owned(player) }, { "god_task", countQuests(player) },
        { "syn_data", player.syn() } });
}

// Each comes with star stones: those for its first star, and more the more are owned.
Value summon(Player& player, const Value&)
{
    const String gid = pickArtifact(player);
    if (gid.empty())
        return answer(player, "new_god", {});
    // The number owned selects the price, so it is read before the new artifact is added.
    const int cost = player.constant("god")["price"][1][owned(player).size()].toInt();
    if (cost > 0)
        player.pay(summonStone(player), cost);
    owned(player).set(gid, 0);
    // With a summon cost of 2 and a first star at 10 stones this gives 10 + 3 * 2 = 16.
    player.gain(starStone(player), starCost(player, gid, 0) + 3 * cost);
    return answer(player, "new_god", gid);
}

Value raiseStar(Player& player, const Value& params)
{
    const String gid = params["gid"].toText();
    const int star = starOf(player, gid);
    if (star >= player.constant("god")["price_up"][1].size())
        throw Refusal { kAllStars };
    // At level 29 the division gives 2, so one star may become two, but two stars have to wait for
    // level 30.
    if (player.lv() / kLevelsPerStar <= star)
        throw Refusal { kOwnText, "队伍等级还不够" };
    player.pay(starStone(player), starCost(player, gid, star));
    owned(player).set(gid, star + 1);
    return answer(player, "g", Value::record({ { gid, star + 1 } }));
}

// The star stones come back, and a summon stone for each star.
Value recast(Player& player, const Value& params)
{
    const String gid = params["gid"].toText();
    const int stars = starOf(player, gid);
    // Picked while the old artifact is still owned, so that it cannot replace itself. When
    // pickArtifact finds the price list used up, the recast is refused as well.
    const String other = pickArtifact(player);
    if (other.empty())
        throw Refusal { kNoOther };
    const double factor = player.constant("god")["recast"][stars].toNumber();
    player.pay("coin", numberToInt(factor * player.tables()["god"][gid]["coin"].toNumber()));
    // Two stars return the costs at index 0 and 1, and two summon stones.
    for (int star = 0; star < stars; ++star) {
        player.gain(starStone(player), starCost(player, gid, star));
        player.gain(summonStone(player), 1);
    }
    owned(player).erase(gid);
    owned(player).set(other, 0);
    return answer(player, "new_g", other);
}

void begin(Player& player)
{
    player.attrs().set("god", Value::record());
    player.record().set("god_task", Value::record());
}

void grow(Player& player)
{
    player.attrs().set("god", Value::record({ { kFirstArtifact, 2 }, { "G0008", 1 }, { "G0007", 0 } }));
    quests(player).set(kFirstArtifact, Value::list({ 1, 0 }));
    countQuests(player);
    player.gain(summonStone(player), 30);
    player.gain(starStone(player), 60);
}

const Feature kArtifacts { {
                               { "user.god_buy", summon },
                               { "user.god_up", raiseStar },
                               { "user.god_recast", recast },
                               { "user.god_task_info", questInfo },
                               { "user.god_task_done", claim },
                           },
    { .begin = begin, .grow = grow } };

}
