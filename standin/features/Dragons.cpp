/*
 * Keeps each dragon as a list of four slots with a level and experience. callDragons adds the
 * dragons that a campaign stage brings, with all slots locked; unlock then opens slots in order,
 * and feed and levelUp raise them. These three requests go through Slot, which looks up the slot
 * and its settings and refuses if there is none. Slot::grow holds the levelling rule that feed and
 * levelUp share, with the player's level as the cap.
 */
#include "standin/Dragons.h"

#include "standin/Feature.h"

// Dragons: the campaign brings them; their slots are unlocked, fed and raised.
namespace {

constexpr int kSlotCount = 4, kPlayerLevelsPerLevel = 10;
constexpr int kNoFood = 20640, kOutOfTurn = 20641, kFull = 20642;

// Level 0 stands for a locked slot: "is_unlock" is derived from the level, so an opened slot needs
// at least level 1.
Value slotState(int lv, double exp = 0)
{
    return Value::record({ { "lv", lv }, { "exp", exp }, { "is_unlock", lv > 0 ? 1 : 0 } });
}

Value newDragon()
{
    const Value slots = Value::list();
    while (slots.size() < kSlotCount)
        slots.push(slotState(0));
    return slots;
}

// One request's view of a slot, with "did" choosing the dragon and "index" the slot. The cap is a
// tenth of the player's level, rounded down: level 37 allows slots up to 3.
struct Slot {
    Slot(const Player& player, const Value& params)
        : config(player.constant("dragon"))
        , slots(player.attrs()["dragon"][params["did"].toText()])
        , index(params["index"].toInt())
        , state(slots[index])
        , cap(player.lv() / kPlayerLevelsPerLevel)
    {
        if (state.isNone())
            throw Refusal { kOwnText, "这条龙还没有现身。" };
    }

    int lv() const { return state["lv"].toInt(); }
    int setting(const char* key) const { return config[key][index].toInt(); }
    // Experience needed to leave the current level. The table's entry for the next level counts;
    // without one the curve a, b, c gives (a * lv + b) * lv + c, so 2, 3, 5 at level 4 make 49.
    double need() const
    {
        const Value curve = config["exp_config"];
        return config["up_exp"][lv() + 1].toNumber(
            (curve[0].toNumber() * lv() + curve[1].toNumber()) * lv() + curve[2].toNumber());
    }
    // Takes the experience, as far as the cap lets it; gives what was left over.
    double grow(double gain) const
    {
        if (!state["is_unlock"])
            throw Refusal { kOutOfTurn };
        // Say exp is 30, gain 100, the needs 50 at level 1 and 60 at level 2, and the cap 2. The
        // 130 pay 50 for level 2, leaving 80; the cap stops the loop, 60 are stored and 20
        // returned. need() follows the level, so it must be subtracted before the level is raised.
        double exp = state["exp"].toNumber() + gain;
        for (; exp >= need() && lv() < cap; state.set("lv", lv() + 1))
            exp -= need();
        // At the cap a full bar is kept, so levelUp can turn it into a level once the player's own
        // level has raised the cap.
        state.set("exp", std::min(exp, need()));
        return std::max(exp - need(), 0.0);
    }

    // Keep this order: members are initialised as declared, and state is read from slots and
    // index.
    Value config, slots;
    int index;
    Value state;
    int cap;
};

Value unlock(Player& player, const Value& params)
{
    const Slot slot(player, params);
    // The first slot needs no predecessor; each later one needs the slot before it open.
    if (slot.state["is_unlock"] || (slot.index > 0 && !slot.slots[slot.index - 1]["is_unlock"]))
        throw Refusal { kOutOfTurn };
    if (slot.setting("attr_init_lv") > slot.cap
        || slot.setting("attr_unlock") > player.record()["vip_lv"].toInt())
        throw Refusal { kOwnText, "这片龙鳞还不能唤醒。" };
    player.pay("coin", slot.setting("attr_pay"));
    // This replaces the slot's entry. slot.state was read before, so the answer below takes the
    // entry from slots again.
    slot.slots.set(slot.index, slotState(slot.setting("attr_init_lv")));
    return Value::record({ { "dragon", slot.slots[slot.index] }, { "syn_data", player.syn() } });
}

Value feed(Player& player, const Value& params)
{
    const Slot slot(player, params);
    double gain = 0;
    for (const auto& [id, count] : params["items"].entries()) {
        const Value effect = player.tables()["consumables"][id]["effect"];
        if (effect[0] != "dragon" || count.toInt() <= 0)
            throw Refusal { kNoFood };
        player.pay(id.toText(), count.toInt());
        gain += effect[1].toNumber() * count.toInt();
    }
    // Gold is charged for the experience taken, not for all that was fed: a gain of 100 with 20
    // left over and "exp_gold" 5 costs 400. The food is paid in full.
    const double taken = gain - slot.grow(gain);
    // Food that adds nothing means the slot is full; no food at all, or food worth 0, gets the
    // other code.
    if (taken <= 0)
        throw Refusal { gain > 0 ? kFull : kNoFood };
    player.pay("gold", numberToInt(taken * slot.setting("exp_gold")));
    return Value::record({ { "dragon", slot.state }, { "syn_data", player.syn() } });
}

Value levelUp(Player& player, const Value& params)
{
    const Slot slot(player, params);
    const int before = slot.lv();
    // Adds nothing, but lets the loop spend experience already stored. An unchanged level means
    // too little experience below the cap, or the cap itself.
    slot.grow(0);
    if (slot.lv() == before)
        throw Refusal { before < slot.cap ? kNoFood : kFull };
    return Value::record({ { "dragon", slot.state } });
}

void begin(Player& player) { player.attrs().set("dragon", Value::record()); }

// Those of the first three chapters; the first has been looked after.
void grow(Player& player)
{
    const Value dragons = player.attrs()["dragon"];
    for (const char* id : { "D01", "D02", "D03" })
        dragons.set(id, newDragon());
    dragons["D01"].set(0, slotState(1, 30));
    dragons["D01"].set(1, slotState(2));
    player.gain(Value::record({ { "I4401", 40 }, { "I4402", 12 }, { "I4403", 2 } }));
}

const Feature kDragons { {
                             { "user.dragon_unlock", unlock },
                             { "user.dragon_feed", feed },
                             { "user.dragon_lv_up", levelUp },
                         },
    { .begin = begin, .grow = grow } };

}

void callDragons(Player& player, const String& chapter, int stage, const Value& reply)
{
    const Value owned = player.attrs()["dragon"], joined = Value::list();
    for (const auto& [id, row] : player.tables()["dragon"].entries()) {
        // Stage 5 of chapter "3" matches "3#5". Dragons already owned are skipped, so winning a
        // stage again doesn't wipe their slots.
        if (row["unlock"] == chapter + "#" + std::to_string(stage) && !owned.has(id)) {
            owned.set(id, newDragon());
            joined.push(id);
        }
    }
    if (joined.isEmpty())
        return;
    // The reply gets every owned dragon, while "dragon_ids" names just the new ones.
    reply.set("dragon", owned);
    reply.set("dragon_ids", joined);
}
