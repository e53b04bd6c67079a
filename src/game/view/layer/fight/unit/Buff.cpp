/*
 * Holds the rules for each type of buff, and builds, merges and shows single buffs. The rule table
 * is indexed by Buff::Type: it tells mixBuff() what an equal newcomer changes, and the constructor
 * whether deBuffReduce shortens the duration. addEffects() hangs up to two nodes on the warrior's
 * sprite, one behind and one in front, and the buff keeps them until clear().
 */
#include "game/view/layer/fight/unit/Buff.h"

#include "game/manager/EffectManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/fight/view/WarriorSprite.h"

namespace {

// What becomes of a buff when an equal one comes.
enum Mixing { Stays, Longest, Stronger };
// Shortens marks the types whose duration deBuffReduce cuts.
enum Will { Lasts, Shortens };

// A row with just a name describes a buff that ignores an equal newcomer and is exempt from
// deBuffReduce.
struct Rule {
    std::string_view name;
    Mixing mixing = Stays;
    Will will = Lasts;
};

// In the order of the types.
constexpr std::array<Rule, Buff::kTypeCount> kRules { {
    { "invincible", Longest },
    { "resistance0" },
    { "resistance1" },
    { "resistance2" },
    { "resistance3" },
    { "amplify0" },
    { "amplify1" },
    { "amplify2" },
    { "amplify3" },
    { "immune" },
    { "bind", Longest, Shortens },
    { "stun", Longest, Shortens },
    { "frozen", Longest, Shortens },
    { "silence", Longest, Shortens },
    { "poison", Stronger },
    { "burn", Stronger },
    { "slow", Stronger, Shortens },
    { "weak", Stronger, Shortens },
    { "weak0", Stronger, Shortens },
    { "weak1", Stronger, Shortens },
    { "sunder", Stronger, Shortens },
    { "sunder0", Stronger, Shortens },
    { "sunder1", Stronger, Shortens },
    { "shield", Stronger },
    { "blind", Stronger, Shortens },
    { "rage", Longest },
    { "fast", Stronger },
    { "strong", Stronger },
    { "strong0", Stronger },
    { "strong1", Stronger },
    { "steel", Stronger },
    { "steel0", Stronger },
    { "steel1", Stronger },
    { "miss", Stronger },
    { "taunt", Longest },
    { "bless" },
    { "hide", Longest },
    { "attach" },
    { "enter" },
    { "move" },
    { "scene" },
    { "breakin" },
    { "curehp" },
} };

// Lists the types from 0 up to ATTACH, so a new type that sets may carry has to come before ATTACH
// in the enum, with its row at the same position in kRules.
constexpr auto kSetTypes = [] {
    std::array<Buff::Type, Buff::ATTACH + 1> types {};
    for (size_t i = 0; i < types.size(); ++i)
        types[i] = static_cast<Buff::Type>(i);
    return types;
}();

}

const std::span<const Buff::Type> Buff::BUFF_LIST = kSetTypes;

std::string_view Buff::nameOf(Type type) { return kRules[type].name; }

std::optional<Buff::Type> Buff::typeOf(std::string_view name)
{
    const auto rule = std::ranges::find(kRules, name, &Rule::name);
    if (rule == kRules.end())
        return {};
    // The position in the table is the type, which holds only while the rows follow the enum.
    return static_cast<Type>(rule - kRules.begin());
}

// The values are copied because mixBuff() writes into them. Without an effect name in "e", the
// type's own name is looked up instead.
Buff::Buff(Type buffType, const Value& record, double reduce, double deBuffReduce, String giver)
    : type(buffType)
    , valueList(record["vl"].copyValues())
    , id(record["id"].toText())
    , sign(numberToInt(record["sign"].toNumber(-1)))
    , deadly(record["deadly"].toInt())
    , rid(std::move(giver))
    , eid(record["e"].toText(nameOf(type)))
{
    // Without "t" the duration stays kForever. Otherwise the reductions multiply: 10 seconds with
    // 0.2 and 0.5 leave a stun 10 * 0.8 * 0.5 = 4 seconds, but "fast", which ignores the second,
    // 8.
    if (const Value seconds = record["t"]; !seconds.isNone())
        duration
            = Tools::toInt(seconds.toNumber() * ((1 - reduce) * (1 - getDeBuffReduce(deBuffReduce))) * 1000);
    // The states of a unit that enters, moves or changes scene have no look of their own.
    if (eid == "del" || eid == "enter" || eid == "move" || eid == "scene")
        eid.clear();
}

Buff::~Buff() = default;

double Buff::raising(int index) const
{
    // A value equal to SKILL_RESISTANCE_0 gives 2 here and 0.5 in lowering(), which for growing
    // values nears 0 without reaching it.
    return (ModelFight::SKILL_RESISTANCE_0 + value(index)) / ModelFight::SKILL_RESISTANCE_0;
}

double Buff::lowering() const
{
    return ModelFight::SKILL_RESISTANCE_0 / (ModelFight::SKILL_RESISTANCE_0 + value());
}

double Buff::getDeBuffReduce(double deBuffReduce) const
{
    return kRules[type].will == Shortens ? deBuffReduce : 0;
}

void Buff::mixBuff(const Buff& newBuff)
{
    // Take a Stronger buff of value 50 with 4000 left. A newcomer of 50 with 6000 extends it to
    // 6000, one of 80 with 2000 replaces value and duration although it is shorter, and one of 30
    // changes nothing.
    const Mixing mixing = kRules[type].mixing;
    if (mixing == Longest || (mixing == Stronger && newBuff.value() == value())) {
        duration = std::max(duration, newBuff.duration);
    } else if (mixing == Stronger && newBuff.value() > value()) {
        // A buff made without values has no list to write to. Just the first value is taken over;
        // any further ones stay as they were.
        if (!valueList.isList())
            valueList = Value::list();
        valueList.set(0, newBuff.value());
        duration = newBuff.duration;
    }
}

void Buff::addEffects(Warrior& unit)
{
    const WarriorSprite* const sprite = unit.warriorSpr();
    // hasAdd is still false when the sprite is missing, so a later call can try again.
    if (hasAdd || !sprite || !sprite->warrior)
        return;
    hasAdd = true;
    const Value attrs = EffectManager::instance().getAttrs(eid);
    // A record with neither "bg" nor "fg" is itself the effect, and "behind" picks its side.
    Value back = attrs["bg"], front = attrs["fg"];
    if (!back && !front)
        (attrs["behind"] ? back : front) = attrs;
    m_bgEffect = getEffect(back, sprite->bgSpr.get(), unit);
    m_fgEffect = getEffect(front, sprite->fgSpr.get(), unit);
}

Ref<Node> Buff::getEffect(const Value& attrs, Container* holder, const Warrior& unit) const
{
    if (!attrs.isRecord() || !holder)
        return nullptr;
    if (EffectManager::needResId(attrs["id"].toText()))
        attrs.set("rid", rid);
    if (attrs["loop"].isNone())
        attrs.set("loop", -1);
    // A missing scale and a scale of 0 both become 1.
    if (!attrs["sc"])
        attrs.set("sc", 1);
    attrs.set("isg", false);
    attrs.set("ap", Value::record({ { "sc", 0.5 } }));
    const Ref<Node> effect = EffectManager::instance().newDisplayObject(attrs);
    if (effect) {
        holder->addChild(effect);
        // Added to the record's own offset, so that the effect sits at the aligned height of this
        // unit's body.
        effect->setY(effect->y() + unit.getOffsetY(attrs["align"].toNumber(0.5)));
    }
    return effect;
}

void Buff::clear()
{
    // hasAdd stays set, so a cleared buff does not show its effects again.
    Tools::clearEffect(std::exchange(m_fgEffect, nullptr).get());
    Tools::clearEffect(std::exchange(m_bgEffect, nullptr).get());
    valueList = {};
    temp.reset();
}
