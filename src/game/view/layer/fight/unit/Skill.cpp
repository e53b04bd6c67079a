/*
 * Runs one skill of a unit, from the test whether it can be used to the projectiles it puts into
 * the fight. checkUse stores step 0 in the owner and starts the cooldown; doStep later carries out
 * a step by finding targets and firing at them. The passive part goes another way: usePassive
 * raises attributes of the initial teams, and updatePassiveBuffs gives or takes an aura among the
 * current units. Apart from construction and cooldown, most of this needs a running CommandFight.
 */
#include "game/view/layer/fight/unit/Skill.h"

#include "game/data/WarriorData.h"
#include "game/manager/EffectManager.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/unit/Bullet.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/fight/view/WarriorSprite.h"

namespace {

// The values are those written as "aim" in the skill data, so their order must stay.
enum Aim { Self = -1, Enemies, Own, Everybody, OwnOthers };

void multiply(const Value& attrs, const char* key, double factor)
{
    // A missing key counts as 1, so the factor itself is stored.
    attrs.set(key, attrs[key].toNumber(1) * factor);
}

}

Ref<Skill> Skill::create(const Value& idOrRow, Warrior& owner, int slot, int level)
{
    const Ref<SkillConfig> config = idOrRow.isRecord() || idOrRow.isList()
        ? make<SkillConfig>(idOrRow)
        : SkillData::getConfig(idOrRow.toText());
    return config ? make<Skill>(config, owner, slot, level) : nullptr;
}

Skill::Skill(Ref<SkillConfig> config, Warrior& owner, int slot, int level)
    : warrior(&owner)
    , lv(std::max(0, level))
    , movement(owner.isDragon() ? kNoSlot : slot)
    , finalStepList(config->getFinalStepList(lv, &owner))
    , finalPassive(config->getFinalPassive(lv))
{
    // Moved only now, because the initializers above still read config. resetWarmup below in turn
    // needs m_config to be set.
    m_config = std::move(config);
    // Anything but a list becomes empty, which leaves canEvent no step to start.
    if (!finalStepList.isList())
        finalStepList = {};
    resetWarmup();
}

void Skill::clear()
{
    finalStepList = {};
    finalPassive = {};
    warrior = nullptr;
}

// Movement 3 gives "a30" here and "a31" for the cast.
String Skill::movementId() const { return "a" + std::to_string(movement) + "0"; }
String Skill::castId() const { return "a" + std::to_string(movement) + "1"; }

// The count may run below 0, which canEvent also takes as ready.
void Skill::cooldown() { cd = i32(static_cast<double>(cd) - ModelFight::ACT_MS); }

// Use

bool Skill::canEvent() const
{
    if (!warrior || !CommandFight::instance || stepCount() == 0 || cd > 0)
        return false;
    if (!(isCommon() ? warrior->canAction() : isSuper() ? warrior->canSuper() : warrior->canSkill()))
        return false;
    const SkillConfig& config = skillConfig();
    // A rate of 0.3 asks for at least that share of hit points, -0.3 for at most 0.3, and 0 sets
    // no condition.
    if (config.hpRate > 0 ? warrior->hpRate() < config.hpRate
                          : config.hpRate < 0 && warrior->hpRate() > -config.hpRate)
        return false;
    // The search for a target comes last, after the cheaper tests, and a range of 0 or less needs
    // none.
    return config.range <= 0
        || warrior->findAim(
            CommandFight::instance->getTeamList(warrior->otherTeam()), config.range, config.air);
}

bool Skill::checkUse()
{
    if (!canEvent())
        return false;
    warrior->currSkillStep = getInitStep(0);
    warrior->checkFocusRate(1);
    resetCooldown();
    return true;
}

SkillStep Skill::getInitStep(int index)
{
    if (index == 0)
        showPreEffects();
    // The delay is turned into milliseconds: 0.4 becomes 400.
    return { this, index, finalStepList[index][0].toNumber(0) * 1000 };
}

void Skill::showPreEffects() const
{
    WarriorSprite* const sprite = warrior ? warrior->warriorSpr() : nullptr;
    if (!sprite)
        return;
    EffectManager& effects = EffectManager::instance();
    // Dragons have no slot and so get no halo, and neither do basic skills. The "pre" effects
    // further down are not bound to this.
    if (movement != kNoSlot && !isCommon()) {
        const Value halo = effects.getAttrs(isSuper() ? "SUPER_PRE_EFF" : "SKILL_PRE_HALE");
        if (isSuper())
            multiply(halo, "rate", warrior->lastRate);
        multiply(halo, "sc", sprite->scale);
        sprite->addEffects(halo);
    }
    const Value pre = effects.getAttrs(skillConfig().global["e"].toText())["pre"];
    if (pre.isRecord() && sprite->bgSpr) {
        pre.set("par", sprite->bgSpr);
        pre.set("a1", warrior);
        effects.addEffects(pre);
    }
}

void Skill::doStep(int index, BaseUnit* target)
{
    if (const Value attrs = finalStepList[index][1]; attrs.isRecord())
        useStep(attrs, target);
}

void Skill::useStep(const Value& attrs, BaseUnit* target)
{
    const Ref<Warrior> owner = warrior; // A hit may end the wave, and a dragon with it.
    if (!owner)
        return;
    const AimList aimed = getAimList(attrs["aim"].toInt(), Lists::Current);
    attrs.set("team", aimed.team);
    // A given target comes first, then a fixed reach; only without both are targets searched for.
    if (target)
        return fireBullet(*owner, *target, attrs);
    if (const Value reach = attrs["reach"]; !reach.isNone())
        return fireBullet(*owner, reach.toNumber(0), attrs);

    const WarriorList targets = owner->findAimList(
        aimed.units, attrs["range"].toInt(), skillConfig().air, getSortFun(attrs["sort"].toInt()));
    attrs.set("type", skillConfig().type);
    attrs.set("lv", lv);
    // Counts targets beyond the first: 2 fires at up to three, and a negative number still allows
    // one.
    const size_t extra = std::max(0, attrs["sct"].toInt());
    for (size_t i = 0; i < targets.size() && i <= extra; ++i)
        fireBullet(*owner, *targets[i], attrs);
}

void Skill::fireBullet(Warrior& owner, double reach, const Value& attrs)
{
    // A bare unit stands in as the target, so that a point on the ground can be shot at like a
    // warrior.
    const auto point = make<BaseUnit>();
    point->team = owner.otherTeam();
    point->height = ModelFight::WARRIOR_HEIGHT;
    // Ahead depends on the side: from x 500 a reach of 100 leads to 400 for team 2 and to 600
    // otherwise. Only a reach of 0 keeps the owner's y.
    point->setPos(owner.line, i32(owner.x + (owner.team == 2 ? -reach : reach)), reach == 0 ? owner.y : 0);
    attrs.set("team", point->team);
    fireBullet(owner, *point, attrs);
}

void Skill::fireBullet(Warrior& owner, BaseUnit& target, const Value& attrs)
{
    CommandFight& fight = *CommandFight::instance;
    const auto bullet = make<Bullet>(owner, target, attrs);
    // A projectile may already be spent once constructed, and then it never enters the fight.
    if (bullet->isSpent())
        return;
    bullet->isDragon = fight.dragonNum > 0 && owner.isDragon();
    bullet->isSuper = !bullet->isDragon && owner.isSuper();
    fight.addBullet(bullet);
}

// The passive part

void Skill::usePassive()
{
    if (!finalPassive.isRecord())
        return;
    Attributes bonus(finalPassive);
    const String& job = warrior->warriorConfig().job;
    // The pairs hold copies of the points, so merging into bonus does not change the values still
    // to come.
    for (const auto& [name, points] :
        { std::pair { "p1", bonus.p1 }, { "p2", bonus.p2 }, { "p3", bonus.p3 } }) {
        if (points != 0)
            bonus.merge(points, WarriorData::getQuality(job, name), /*include1*/ false);
    }
    // Rounding waits until all points are merged, so fractions add up first.
    bonus.ceil();
    for (const auto& unit : getAimList(i32(finalPassive["aim"].toNumber(Self)), Lists::Initial).units)
        unit->addFinalAttrs(bonus);
}

void Skill::updatePassiveBuffs(bool isAdd, Warrior* newcomer)
{
    const Value aura = finalPassive["buffs"];
    if (!aura)
        return;
    // The id is built from the unit's id and key, so removal can find what this owner gave and
    // leave the auras of others.
    const BuffOptions options { .rid = warrior->res(),
        .id = warrior->id() + "_" + std::to_string(warrior->key),
        .onlyForever = newcomer != nullptr };
    for (const auto& unit : getAimList(i32(finalPassive["aim"].toNumber(Self)), Lists::Current).units) {
        // A newcomer gets the aura alone, and only if it is among those aimed at; the others keep
        // what they have.
        if (newcomer && unit != newcomer)
            continue;
        if (isAdd)
            unit->addBuffs(aura, options);
        else
            unit->removeBuffById(options.id);
    }
}

// Whom it aims at

Skill::AimList Skill::getAimList(int aim, Lists lists) const
{
    const CommandFight& fight = *CommandFight::instance;
    const auto side = [&fight, lists](int team) {
        return AimList { lists == Lists::Initial ? fight.getInitTeamList(team) : fight.getTeamList(team),
            team };
    };
    switch (aim) {
    case Self:
        return { { warrior }, warrior->team };
    case Enemies:
        return side(warrior->otherTeam());
    case Own:
        return side(warrior->team);
    case Everybody:
        return side(CommandFight::kAll);
    case OwnOthers: {
        AimList others = side(warrior->team);
        // Removes the owner from this result's own list, not from the team.
        std::erase(others.units, warrior);
        return others;
    }
    default:
        // An unknown aim yields no units, so nothing is fired or granted.
        return {};
    }
}

Skill::Comparator Skill::getSortFun(int sort)
{
    // From -1 on.
    constexpr std::array<Comparator, 7> kOrders {
        &Warrior::sortOnRnd,
        &Warrior::sortOnNear,
        &Warrior::sortOnFar,
        &Warrior::sortOnHpLoss,
        &Warrior::sortOnHpLossRate,
        &Warrior::sortOnAp0,
        &Warrior::sortOnAp1,
    };
    // Shifted by one because the orders start at -1: that picks sortOnRnd, 0 sortOnNear and 5
    // sortOnAp1. Values outside give null.
    return sort >= -1 && sort < std::ssize(kOrders) - 1 ? kOrders[sort + 1] : nullptr;
}

int Skill::sortOnPri(const Ref<Skill>& a, const Ref<Skill>& b)
{
    const int first = a->skillConfig().priority, second = b->skillConfig().priority;
    // Higher priority sorts first: 5 against 3 gives 0 - 1 = -1. Comparing instead of subtracting
    // cannot overflow.
    return (first < second) - (first > second);
}
