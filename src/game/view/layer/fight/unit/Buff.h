#pragma once

#include "game/view/layer/fight/unit/Skill.h"

#include <array>
#include <optional>

// A lasting state of a battle unit. It is made from a record {t seconds, vl values, id, sign, deadly, e
// effect}; a buff set is a record of those by the names of their types.
class Buff final : public Object {
public:
    // The order is that in which a set is given. The last five are the battle's own; no set carries them.
    enum Type : uint8_t {
        INVINCIBLE,
        RESISTANCE0,
        RESISTANCE1,
        RESISTANCE2,
        RESISTANCE3,
        AMPLIFY0,
        AMPLIFY1,
        AMPLIFY2,
        AMPLIFY3,
        IMMUNE,
        BIND,
        STUN,
        FROZEN,
        SILENCE,
        POISON,
        BURN,
        SLOW,
        WEAK,
        WEAK0,
        WEAK1,
        SUNDER,
        SUNDER0,
        SUNDER1,
        SHIELD,
        BLIND,
        RAGE,
        FAST,
        STRONG,
        STRONG0,
        STRONG1,
        STEEL,
        STEEL0,
        STEEL1,
        MISS,
        TAUNT,
        BLESS,
        HIDE,
        ATTACH,
        ENTER, // Waits outside its line.
        MOVE, // Walks in.
        SCENE, // Walks on to the next wave.
        BREAKIN, // Staggers.
        CUREHP, // Shows a heal.
    };
    static constexpr int kTypeCount = CUREHP + 1;
    static constexpr int kForever = std::numeric_limits<int32_t>::max();
    static const std::span<const Type> BUFF_LIST; // What sets may carry.
    static constexpr std::array BUFF_SPECIAL_LIST { POISON, BURN, ATTACH }; // They act in every tick.
    static constexpr std::array BUFF_NO_REMOVE_LIST { CUREHP }; // They outlast the end of a wave.
    static constexpr std::array BUFF_NO_MIX_LIST { ATTACH }; // Each one given is a buff of its own.

    static std::string_view nameOf(Type type);
    static std::optional<Type> typeOf(std::string_view name);
    // RESISTANCE0 and kind 2 give RESISTANCE2.
    static Type ofKind(Type first, int kind) { return static_cast<Type>(first + kind); }

    // Both reductions are shares of the duration; the second counts for harmful types only. `giver` is the
    // name of a figure.
    Buff(Type buffType, const Value& record, double reduce = 0, double deBuffReduce = 0, String giver = {});
    ~Buff() override;

    const Type type;
    int duration = kForever; // Milliseconds left.
    Value valueList;
    String id; // Buffs of a type mix when their ids are equal.
    int sign = -1; // The kind of damage it belongs to.
    int deadly = 0; // 1 lets poison and burn kill.
    std::optional<SkillStep> temp; // Of an attached skill.

    double value(int index = 0) const { return valueList[index].toNumber(0); }
    double raising(int index = 0) const; // The factors of a per-mille value.
    double lowering() const;
    bool lists(std::string_view name) const { return valueList[1].holds(name); } // Of "immune" and "shield".

    double getDeBuffReduce(double deBuffReduce = 0) const;
    void mixBuff(const Buff& newBuff);
    void addEffects(Warrior& unit);
    void clear();

private:
    Ref<Node> getEffect(const Value& attrs, Container* holder, const Warrior& unit) const;

    String rid;
    String eid; // Empty shows nothing.
    bool hasAdd = false;
    Ref<Node> m_fgEffect, m_bgEffect;
};
