/*
 * Keeps a warrior's buffs in one list per type, from arrival to expiry. Records become Buff
 * objects that go through addBuff(), which tests immunity, sets off the immediate effect and then
 * mixes or stores the buff. Whole types, ids and expired buffs are taken out through
 * removeBuff(Buff&), and when a type runs empty the sprite is brought up to date. On a tick
 * checkBuffs() lets the special buffs act before it counts down the durations.
 */
#include "game/view/layer/fight/unit/Warrior.h"

#include "game/utils/Random.h"
#include "game/view/layer/fight/FightNumbers.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/view/WarriorSprite.h"

namespace {

constexpr int kRefusedMessage = 35006;
constexpr uint32_t kRefusedColor = 0xAABB99;
constexpr double kHiddenAlpha = 0.6;

bool isAmong(Buff::Type type, std::span<const Buff::Type> types)
{
    return std::ranges::find(types, type) != types.end();
}

bool tints(Buff::Type type)
{
    return type == Buff::FROZEN || type == Buff::SLOW || type == Buff::POISON || type == Buff::RAGE;
}

}

Buff* Warrior::getBuff(Buff::Type type, std::string_view buffId) const
{
    for (const auto& buff : buffs[type]) {
        if (buff->id == buffId)
            return buff.get();
    }
    return nullptr;
}

// Adding

void Warrior::addBuffs(const Value& set, const BuffOptions& options)
{
    if (!set.isRecord())
        return;
    for (const Buff::Type type : Buff::BUFF_LIST) {
        const Value record = set[Buff::nameOf(type)];
        if (!record.isRecord() || (options.onlyForever && !record["t"].isNone()))
            continue;
        const auto buff = make<Buff>(type, record, options.reduce, options.deBuffReduce, options.rid);
        // A shared id lets removeBuffById() take out the whole set later.
        if (!options.id.empty())
            buff->id = options.id;
        addBuff(buff);
    }
}

void Warrior::addBuff(const Ref<Buff>& buff)
{
    if (!m_hasBuffTable || fightMs < 0)
        return;
    // Refusal has to come before startBuff(), or a warded stun would still break the action.
    if (checkImmune(*buff))
        return popMessage(kRefusedMessage, kRefusedColor);
    startBuff(*buff);
    // Types in BUFF_NO_MIX_LIST are stored side by side even when their ids are equal, so several
    // buffs may share type and id.
    if (Buff* const equal = getBuff(buff->type, buff->id);
        equal && !isAmong(buff->type, Buff::BUFF_NO_MIX_LIST))
        equal->mixBuff(*buff);
    else
        newBuff(buff);
}

// What a buff does at once, even if it then mixes with an older one.
void Warrior::startBuff(Buff& buff)
{
    switch (buff.type) {
    case Buff::SILENCE:
        if (currSkillStep && !currSkillStep->skill->isCommon())
            breakAction(Break::Hurt);
        break;
    case Buff::STUN:
    case Buff::BREAKIN:
    case Buff::FROZEN:
        breakAction(Break::Hurt);
        break;
    case Buff::SLOW:
        setPace(lastRate * buff.lowering());
        break;
    case Buff::ATTACH:
        // If no skill is created, temp is not set here, and runAttachedSkill() skips a buff
        // without it.
        if (const auto skill = Skill::create(buff.valueList[0], *this, Skill::kNoSlot, i32(buff.value(1))))
            buff.temp = skill->getInitStep(0);
        break;
    default:
        break;
    }
}

void Warrior::newBuff(const Ref<Buff>& buff)
{
    if (!warriorSpr())
        return;
    buffs[buff->type].push_back(buff);
    buff->addEffects(*this);
    if (tints(buff->type))
        refreshBlendMode();
    else if (buff->type == Buff::HIDE)
        fadeHidden(kHiddenAlpha);
}

// Removing

void Warrior::removeBuff(Removal removal)
{
    for (int i = 0; i < Buff::kTypeCount; ++i) {
        const auto type = static_cast<Buff::Type>(i);
        if (!hasBuff(type) || (removal == Removal::KeepHeal && isAmong(type, Buff::BUFF_NO_REMOVE_LIST)))
            continue;
        if (removal == Removal::All) {
            if (WarriorSprite* const sprite = madeSprite())
                sprite->clearFgBg();
            hideRun();
        }
        removeBuff(type);
    }
}

void Warrior::removeBuff(Buff::Type type)
{
    while (hasBuff(type))
        removeBuff(*buffs[type].front());
}

void Warrior::removeBuff(Buff& buff)
{
    // The list may hold the last reference, so this one keeps the buff alive for clear() after the
    // erase.
    const Ref<Buff> held(&buff);
    // A buff that has already left the list ends here, so its last effects do not run twice.
    if (std::erase(buffs[buff.type], held) == 0)
        return;
    buff.clear();
    if (!hasBuff(buff.type))
        deleteBuffType(buff.type);
}

void Warrior::removeBuffById(const String& buffId)
{
    for (int i = 0; i < Buff::kTypeCount; ++i) {
        while (Buff* const buff = getBuff(static_cast<Buff::Type>(i), buffId))
            removeBuff(*buff);
    }
}

// The last buff of the type has gone.
void Warrior::deleteBuffType(Buff::Type type)
{
    WarriorSprite* const sprite = madeSprite();
    if (!sprite)
        return;
    // Refreshed rather than cleared, since a buff of another tinting type may still be on.
    if (tints(type))
        refreshBlendMode();
    else if (type == Buff::HIDE)
        fadeHidden(1);
    else if (type == Buff::ENTER)
        enter();
    else if (type == Buff::STUN)
        sprite->refreshInjured();
}

// Immunity

bool Warrior::checkImmune(std::string_view name) const
{
    const auto wards = [name](const Ref<Buff>& buff) { return buff->lists(name); };
    const auto wardsByChance = [name](const Ref<Buff>& buff) {
        // A value of 0.25 wards on draws below 250. The draw comes before the name test, so it
        // uses up a random number even if the buff does not list the name.
        return Random::getRandom() < buff->value() * 1000 && buff->lists(name);
    };
    return !m_hasBuffTable || std::ranges::any_of(buffs[Buff::SHIELD], wards)
        || std::ranges::any_of(buffs[Buff::IMMUNE], wardsByChance);
}

bool Warrior::checkImmune(const Buff& buff) const
{
    if (checkImmune(Buff::nameOf(buff.type)))
        return true;
    // Only signs 0 and 1 have a resistance to ask; a value of 1 refuses the buff, 0.5 does not.
    if (buff.sign != 0 && buff.sign != 1)
        return false;
    return std::ranges::any_of(buffs[Buff::ofKind(Buff::RESISTANCE0, buff.sign)],
        [](const Ref<Buff>& resistance) { return resistance->value() >= 1; });
}

// Every tick

void Warrior::checkBuffs()
{
    checkSpecialBuffs();
    for (const BuffList& list : buffs) {
        // Walked by index because removeBuff() erases from this very list. The next buff then
        // slides into place i, so i moves on only if nothing was removed.
        for (size_t i = 0; i < list.size();) {
            Buff& buff = *list[i];
            // A duration of 2.5 ACT_MS falls to 1.5, then 0.5, and the third tick removes the
            // buff.
            if (buff.duration < ModelFight::ACT_MS) {
                removeBuff(buff);
            } else {
                buff.duration -= ModelFight::ACT_MS;
                ++i;
            }
        }
    }
}

void Warrior::checkSpecialBuffs()
{
    for (const Buff::Type type : Buff::BUFF_SPECIAL_LIST) {
        for (const auto& buff : BuffList(buffs[type])) { // What they do may add and remove buffs.
            // Without a "wr" in its record, the damage below counts as nobody's.
            if (type == Buff::ATTACH)
                runAttachedSkill(*buff);
            else
                injured(
                    i32(buff->value() / ModelFight::ACT_NUM), Value::record({ { "deadly", buff->deadly } }));
            if (hp <= 0)
                return;
        }
    }
}

void Warrior::runAttachedSkill(Buff& buff)
{
    if (!buff.temp)
        return;
    // doStep() may remove the buff and its temp, so the skill is held and the index copied
    // beforehand.
    const Ref<Skill> skill = buff.temp->skill;
    buff.temp->leftMs -= ModelFight::ACT_MS;
    // At most one round a tick, as its steps may all be without delay.
    for (int left = skill->stepCount(); left > 0 && buff.temp && buff.temp->leftMs <= 0; --left) {
        const int index = buff.temp->index;
        skill->doStep(index);
        // The steps go round as long as the buff lasts: with 3 of them, index 2 leads to (2 + 1) %
        // 3 = 0.
        if (buff.temp)
            buff.temp = skill->getInitStep((index + 1) % skill->stepCount());
    }
}
