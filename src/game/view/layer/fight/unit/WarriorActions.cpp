/*
 * Runs a unit through a tick: falling, buffs, pace, the running action, then a new skill or a walk
 * toward the enemy's end. checkAction() leads, and several of its stages end the tick early. On
 * the normal path updateRate() refreshes lastRate before steps, cooldowns and strides are scaled
 * by it. A running currSkillStep holds back the next action and the walk until it ends, except
 * under a SCENE buff. useSuperSkill() sets that step itself, and later ticks carry it on through
 * checkCurrSkillStep().
 */
#include "game/view/layer/fight/unit/Warrior.h"

#include "game/base/Shorthand.h"
#include "game/utils/Tools.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/unit/Find.h"
#include "game/view/layer/fight/view/WarriorSprite.h"
#include "game/view/layer/guide/ModelGuide.h"

namespace {

constexpr int kRageHintMessage = 35030, kEnemyUltimateMessage = 35032;
constexpr int kRageHintFirstMs = 3000, kRageHintEveryMs = 10000;
constexpr double kVoiceDelay = 0.1;
constexpr int kRunStep = 10, kWalkStep = 5; // More than so much a tick shows as running, as walking.
constexpr double kDriftDistance = 25;
constexpr int kTransform = 1; // The type of an enemy's turn.

}

// The tick

void Warrior::checkAction()
{
    if (hp <= 0 || !m_hasBuffTable || isSceneWin)
        return;
    fall();
    if (hasBuff(Buff::SCENE)) {
        checkFocusRate();
        updateRate();
        return checkMove();
    }
    checkBuffs();
    if (hp <= 0) // Of poison.
        return;
    // A caster of an ultimate plays its step and nothing more: cooldowns and fightMs stand still,
    // and the pace remains the one that useSuperSkill() set.
    if (isSuper())
        return checkCurrSkillStep();
    for (const auto& skill : skillList) {
        if (skill)
            skill->cooldown();
    }
    updateFightMs();
    if (hasBuff(Buff::ENTER))
        return;
    checkFocusRate();
    updateRate();
    if (currSkillStep)
        return checkCurrSkillStep();

    cooldown();
    if (hasBuff(Buff::MOVE))
        return checkMove();
    // A unit that cannot act does not walk either; one that is bound may still use skills.
    if (!canAction() || checkSkill())
        return;
    if (hasBuff(Buff::BIND))
        stopMovement("run");
    else
        checkMove();
}

void Warrior::updateFightMs()
{
    fightMs += ModelFight::ACT_MS;
    if (team == 1 || !hasBuff(Buff::RAGE) || isWatched())
        return;
    // fightMs grows from 0 in steps of ACT_MS, so these equality tests can match only multiples of
    // it. The hints fall on 3000, 13000, 23000 ms and so on.
    if (fightMs == ModelFight::RAGE_GUIDE_MS)
        isRageLessonDue = true;
    else if (fightMs % kRageHintEveryMs == kRageHintFirstMs)
        showPop(msg(kRageHintMessage), 3);
}

// A plain tick draws the weight toward 1: 0.05 becomes 0.145, and 3 becomes 2. A positive add
// first lifts it to 1 at most, or leaves a higher weight as it was. A negative add stops at 0 and
// skips the pull.
void Warrior::checkFocusRate(double add)
{
    if (add < 0) {
        focusRate = std::max(0.0, focusRate + add);
        return;
    }
    if (add > 0)
        focusRate = std::min(std::max(1.0, focusRate), focusRate + add);
    focusRate = focusRate < 1 ? (1 + 9 * focusRate) / 10 : (1 + focusRate) / 2;
}

// Skills

bool Warrior::checkSkill()
{
    if (cd > 0 || CommandFight::instance->isSceneEnd())
        return false;
    for (const auto& skill : skillSortList) {
        if (!skill->checkUse())
            continue;
        addMp(ModelFight::MP_SKILL0);
        playMovement(skill->movementId());
        resetCd();
        if (skill->isSkill())
            PanelFight::delayCall({ this, [this] { playVoice(WarriorConfig::SOUND_SKILL1); } }, kVoiceDelay);
        return true;
    }
    return false;
}

void Warrior::checkCurrSkillStep()
{
    if (!currSkillStep)
        return;
    const Ref<Warrior> self(this); // A dragon leaves with the wave that it ends.
    const Ref<Skill> skill = currSkillStep->skill;
    currSkillStep->leftMs -= ModelFight::ACT_MS * lastRate;
    // Several steps can fall due in one tick. Time overrun is not carried into the next step,
    // which starts with its full length.
    while (currSkillStep->leftMs <= 0) {
        const int index = currSkillStep->index;
        if (index == 0 && skill->movement != Skill::kNoSlot)
            playMovement(skill->castId());
        skill->doStep(index);
        // doStep() may have ended the action, so currSkillStep is tested before it is read again;
        // that is also why index was copied.
        if (!currSkillStep || index + 1 >= skill->stepCount()) {
            addMp(ModelFight::MP_SKILL1);
            currSkillStep.reset();
            return stopMovement(skill->movementId());
        }
        currSkillStep = skill->getInitStep(index + 1);
    }
}

void Warrior::resetSkill()
{
    for (const auto& skill : skillList) {
        if (skill)
            skill->resetWarmup();
    }
}

// Cooldowns

void Warrior::resetCd(double rate)
{
    if (fightMs >= 0) {
        // A configured rate of 5 gives 10000 / 5 = 2000 ms, which the argument then scales: 0.5
        // makes it 1000.
        cd = Tools::toCeil(10000 / warriorConfig().rate * rate);
    } else if (const Value seconds = turn["t"]) {
        cd = i32(seconds.toNumber(0) * 1000);
        const Value scene = turn["scene"];
        // No scene set: the swap is free at once. Scene reached: it waits as long as the turn. Not
        // reached yet: locked for the wave.
        setSwapCDMS(scene.isNone()                                      ? 0
                : CommandFight::instance->currentScene >= scene.toInt() ? cd
                                                                        : kLocked);
    } else {
        cd = 0;
    }
}

void Warrior::cooldown()
{
    if (cd <= 0)
        return;
    if (fightMs < 0)
        return benchCooldown();
    double factor = 1;
    for (const auto& buff : buffs[Buff::RAGE])
        factor *= buff->raising(1);
    const int fighters = CommandFight::instance->getTeamAliveNum(team, /*withBench*/ false);
    // Each further fighter slows the side's actions. With a TEAM_RATE of 0.1, three fighters would
    // give 1 - 2 * 0.1 = 0.8.
    factor *= 1 - (fighters - 1) * ModelFight::TEAM_RATE;
    cd = i32(static_cast<double>(cd) - Tools::toCeil(ModelFight::ACT_MS * lastRate * factor));
}

void Warrior::benchCooldown()
{
    cd -= ModelFight::ACT_MS;
    if (cd > 0)
        return;
    CommandFight& fight = *CommandFight::instance;
    // retreat() sets cd from the turn again, so the next wait begins as the fight gets its new
    // reserve. While a swap cooldown is left, cd just stays at 0 or below.
    if (team == 1) {
        if (swapCDMS() != 0)
            return;
        retreat();
        fight.newReserve = this;
    } else if (fight.swapMS > 0) {
        cd = ModelFight::ACT_MS; // It tries again in the next tick.
    } else if (canTurn()) {
        fight.startFightGuide("SWAP_3");
        fight.turnBenchWarrior(nullptr, this);
    }
}

// Walking

void Warrior::checkMove()
{
    const auto hasEnemyInRange = [this] {
        const WarriorList enemies
            = CommandFight::instance->getLineList(otherTeam(), line, CommandFight::kLiving);
        return Find::getNearestWarrior(
            enemies, *this, { .bound = range, .checkZ = false, .takesFirst = true });
    };
    if (hasBuff(Buff::MOVE) || !hasEnemyInRange())
        walk();
    else if (yAimCd <= 0 && std::abs(y - yAim) > kDriftDistance)
        playMovement("move");
    else
        stopMovement("run");
}

void Warrior::walk()
{
    const double from = x;
    const double step = i32(static_cast<double>(warriorConfig().sp) / ModelFight::ACT_NUM * lastRate);
    x = i32(team == 1 ? from + step : from - step);
    finalX({ .in = true });
    // Measured after finalX(), so a unit held back by the enemy's front does not run on the spot.
    // A move of 5 stops the run, 6 shows as walking, 11 as running.
    if (const double moved = std::abs(x - from); moved > kWalkStep)
        playMovement(moved > kRunStep ? "run" : "move");
    else
        stopMovement("run");

    // The end counts as reached when the body's front edge lies exactly on it. The unit then goes
    // over to the line that checkReline() names, or leaves if there is none.
    if (team == 1 ? static_cast<double>(x) + radii != ModelFight::LINE_X : x != radii)
        return;
    if (const int other = CommandFight::instance->checkReline(otherTeam(), line); other != kNoValue)
        reline(other);
    else
        leaveLine();
}

void Warrior::checkMove(int distance)
{
    if (checkImmune("mov"))
        return;
    x = i32(x + (team == 1 ? 1.0 : -1.0) * distance);
    finalX({ .in = distance > 0, .out = distance <= 0 });
}

void Warrior::leaveLine()
{
    isSceneWin = true;
    hideRun();
    removeBuff();
    if (m_spr)
        PanelFight::addTween(*m_spr, 0.3, { { "alpha", 0 } }, { .easing = "easeOut" });
}

void Warrior::reline(int newLine)
{
    CommandFight& fight = *CommandFight::instance;
    // line has to change first, because the enemies fetched below are those of the new line; their
    // places are then limited anew with the newcomer at its start.
    const int oldLine = std::exchange(line, newLine);
    x = startX();
    for (const auto& enemy : fight.getLineList(otherTeam(), line, CommandFight::kLiving))
        enemy->finalX({ .in = true, .out = true });
    enter();
    removeBuffById("line");
    addBuffs(systemConstant("fight_reline"));
    fight.checkLine(oldLine, 1);
    fight.checkLine(line, 1);
}

// What it may do

bool Warrior::isFreeOf(std::initializer_list<Buff::Type> types) const
{
    return hp > 0 && m_hasBuffTable
        && std::ranges::none_of(types, [this](Buff::Type type) { return hasBuff(type); });
}

bool Warrior::canAction() const
{
    return z <= 0 && isFreeOf({ Buff::ENTER, Buff::MOVE, Buff::BREAKIN, Buff::FROZEN, Buff::STUN });
}

bool Warrior::canSkill() const { return canAction() && !hasBuff(Buff::SILENCE); }

bool Warrior::canSuper() const
{
    // Unlike canAction(), this lets BREAKIN pass and stops at SILENCE.
    return z <= 0 && isFreeOf({ Buff::ENTER, Buff::MOVE, Buff::FROZEN, Buff::STUN, Buff::SILENCE });
}

bool Warrior::canRage() const { return !isWatched() && z == 0 && hasBuff(Buff::RAGE); }

bool Warrior::canTurn() const
{
    return team == 2 && turn["type"].toInt() == kTransform && turn["n"].toInt() != 0
        && CommandFight::instance->swapMS <= 0;
}

bool Warrior::canAutoPos() const
{
    return isFreeOf({ Buff::ENTER, Buff::MOVE, Buff::STUN, Buff::BREAKIN, Buff::FROZEN, Buff::BIND })
        && !currSkillStep && !isSuper();
}

// The ultimate

int Warrior::getMpWarnType() const
{
    // Without superSkill both mp and mpMax are 0, which would otherwise pass as full.
    if (!superSkill || hp <= 0 || mp < mpMax)
        return kNoWarn;
    return superSkill->canEvent() ? kUltimateReady : kEnergyFull;
}

int Warrior::getQuietTime() const { return superSkill ? superSkill->skillConfig().quietTime : 0; }

bool Warrior::checkSuperSkill()
{
    if (isWatched() || getMpWarnType() != kUltimateReady)
        return false;
    CommandFight::instance->readySuper(*this);
    model<ModelGuide>().nextGuide();
    return true;
}

bool Warrior::checkRage()
{
    if (!canRage())
        return false;
    CommandFight::instance->readyRage(*this);
    model<ModelGuide>().nextGuide();
    return true;
}

void Warrior::useSuperSkill()
{
    assert(superSkill);
    CommandFight& fight = *CommandFight::instance;
    if (WarriorSprite* const sprite = warriorSpr())
        sprite->doMovement("a10");
    lastRate = 1;
    if (team == 2 && !isWatched()) { // Slowly and with a warning, so that the player can break it.
        lastRate = ModelFight::PVE_SUPER_RATE;
        showPop(msg(kEnemyUltimateMessage), 1);
    }
    currSkillStep = superSkill->getInitStep(0);
    superSkill->resetCooldown();
    // mp2 is the per-mille share of the cost that is spared: with mpMax 1000 and mp2 200, 1000 *
    // 0.8 = 800 is taken.
    addMp(-static_cast<double>(Tools::toCeil(mpMax * (1 - getKey(&Attributes::mp2) / 1000.0))));
    playVoice(WarriorConfig::SOUND_SKILL2);
    fight.finishFightGuide("SUPER_1", id());
    resetCd();
    if (team == 1) {
        chargeDragon();
        showMpWarn(kNoWarn);
    }
    showOnIcon("SUPER_USE", 1);
}

void Warrior::chargeDragon()
{
    CommandFight& fight = *CommandFight::instance;
    // A count below 0 means that ultimates do not charge the dragon.
    if (fight.mpList[0] < 0)
        return;
    ++fight.mpList[0];
    fight.checkDragon();
}

void Warrior::resetAutoSuper() { autoSuper = ModelFight::SUPER_AUTO_DELAY; }

void Warrior::cooldownAutoSuper()
{
    // Stops at 0, which stands for firing, and leaves the idle -1 alone.
    if (autoSuper > 0)
        --autoSuper;
}
