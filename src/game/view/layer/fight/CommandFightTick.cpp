/*
 * Runs the battle in ticks of ACT_MS. Each frame checkAction() adds its share of time to extraMS,
 * spends it on as many whole ticks as fit, then lets camera and sprites catch up once. A tick goes
 * from rage and swap freezes through new strikes, the clock, hits, actions and bullets to the
 * bench, automatic ultimates and guides, and several of these stages can end it early. The counts
 * superNum and dragonNum decide who may act meanwhile. TickEnd::EndFrame and returnAction cut the
 * whole frame short, camera and sprites included.
 */
#include "game/base/Shorthand.h"
#include "game/manager/EffectManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/extend/FightActionManager.h"
#include "game/view/layer/fight/unit/Bullet.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/fight/view/FightLine.h"
#include "game/view/layer/fight/view/FightUi.h"
#include "platform/value/Division.h"

namespace {

constexpr int kRestedText = 35031, kRestedSeconds = 3;
constexpr int kFramesBetweenCameraMoves = 4;
constexpr double kDeadFocusLoss = -0.01; // Each frame.
constexpr double kUnitLag = 0.008,
                 kBulletLag = 0.0025; // Seconds that a sprite trails, for each ms of a tick.
constexpr double kHandSeconds = 0.6;

// Stops at 0 rather than going below, which lets callers test for exactly 0: with ticks of 50 ms,
// 120 becomes 70, 20, 0.
int afterTick(int ms) { return ms > ModelFight::ACT_MS ? ms - ModelFight::ACT_MS : 0; }

bool isRested(const Warrior& unit)
{
    return unit.hp >= unit.hpMax && unit.mpMax > 0 && unit.mp >= unit.mpMax && !unit.iconLock
        && unit.swapCDMS() == 0;
}

void showHand(const Warrior& unit)
{
    const Value hand = unit.icon ? EffectManager::instance().getAttrs("hand") : Value();
    hand.set("par", unit.icon);
    hand.set("t", kHandSeconds);
    EffectManager::instance().addEffectOne(hand);
}

}

// The battle's pace follows its frames, not the clock: a slow machine shows every tick, only later.
void CommandFight::checkAction(Event&)
{
    // No time is gathered while the fight is stopped, so no ticks are made up for afterwards.
    if (!PanelFight::isPlay || isClear)
        return;
    const Ref<PanelFight> screen(m_panel); // A cut-scene or a tutorial may close it.
    returnAction = false;
    ++frameNum;
    m_cutScenes->update(extraMS);
    if (returnAction)
        return;

    const auto isRunning = [this] { return winner == 0 && sceneType != kWaiting; };
    // What does not fill a tick is carried over: at 33 ms a frame and 50 ms a tick, extraMS goes
    // to 33, then 66, where a tick leaves 16, then 49, then 82, where the next leaves 32.
    if (isRunning())
        extraMS = i32(extraMS + ModelFight::FRAME_TIME * PanelFight::fps());
    while (extraMS >= ModelFight::ACT_MS && isRunning()) {
        if (!PanelFight::isPlay)
            return;
        // Taken off before tick(), because steps inside read extraMS < ACT_MS as the sign of the
        // frame's last tick and refresh the display only then.
        extraMS -= ModelFight::ACT_MS;
        const TickEnd end = tick();
        onTick();
        if (end == TickEnd::EndFrame || isClear)
            return;
    }
    followWithCamera();
    followWithSprites();
}

CommandFight::TickEnd CommandFight::tick()
{
    // rageMS is tested after countRage() has updated it; anything but 0 ends the tick here, before
    // strikes and clock.
    if (const TickEnd end = countRage(); rageMS != 0)
        return end;
    if (swapMS > 0) {
        countSwapFreeze();
        return TickEnd::GoOn;
    }
    countSwapCooldowns();
    checkExtraAvatar();
    ++actionNum;
    // Comes before the clock, which counts a new freeze down in the same tick: of 3 ticks set, 2
    // remain when act() runs.
    startStrikes();
    // In kWalkingOn neither the time limit nor the freezes count down.
    if (sceneType != kWalkingOn && !countClock())
        return TickEnd::EndFrame;
    landHits();
    act();
    if (returnAction)
        return TickEnd::EndFrame;
    for (int index = 0; index < line && superNum <= 0; ++index)
        autoPos(index);
    moveBullets();
    // swapBenchWarrior() stands last, so it is called only in an unfrozen, unfinished scene; when
    // it returns true, the steps below are left to a later tick.
    if (isSceneEnd() || superNum > 0 || dragonNum > 0 || swapBenchWarrior())
        return TickEnd::GoOn;

    restBench(1);
    restBench(2);
    // The two sides are looked at in different ticks: with SUPER_AUTO_NUM at 10, the own one at 1,
    // 11, 21 and the enemy at 2, 12, 22. actionNum also grows while a strike freezes the others,
    // so a check that falls into that time is left out.
    const int phase = wholeRemainder(actionNum, ModelFight::SUPER_AUTO_NUM);
    if (phase == 1 && checkOwnSupers() == TickEnd::EndFrame)
        return TickEnd::EndFrame;
    if (phase == 2)
        checkEnemySupers();
    return checkTapGuides() || checkHelp() || checkTimedGuide() ? TickEnd::EndFrame : TickEnd::GoOn;
}

// Its time runs from the first swipe on, which takes it below the full length.
CommandFight::TickEnd CommandFight::countRage()
{
    checkRage();
    if (rageMS > 0 && rageMS < ModelFight::INJURED_RAGE_MS)
        rageMS = afterTick(rageMS);
    if (rageMS <= 0)
        removeRage();
    // afterTick() yields nothing below 0, so a negative value was set elsewhere. It ends the whole
    // frame, a positive one just this tick.
    return rageMS < 0 ? TickEnd::EndFrame : TickEnd::GoOn;
}

void CommandFight::countSwapFreeze()
{
    swapMS = afterTick(swapMS);
    if (swapMS == 0)
        startFightGuide(swapTeam == 1 ? "SWAP_2" : "SWAP_4");
}

void CommandFight::countSwapCooldowns()
{
    if (useUserSwapCD) {
        for (const auto& unit : bench1List)
            unit->refreshSwapCD2();
    } else if (swapCDMS > 0) {
        swapCDMS = afterTick(swapCDMS);
    }
    if (frameNum % 2 == 0 && extraMS < ModelFight::ACT_MS)
        refreshSwapCD();
}

// The last one asked for starts first.
void CommandFight::startStrikes()
{
    // The Ref holds the unit while its strike starts, when the queue no longer does.
    const auto takeLast = [](WarriorList& queue) {
        const Ref<Warrior> unit = queue.back();
        queue.pop_back();
        return unit;
    };
    if (isSceneEnd())
        return;
    while (!dragonReadyList.empty())
        addDragon(*takeLast(dragonReadyList));
    // In a watched battle the freeze of one ultimate ends the loop, so they come one by one;
    // otherwise all that wait start together and share a freeze. None starts while a dragon
    // strikes.
    while (dragonNum <= 0 && !superReadyList.empty() && (autoMode != kWatched || superNum <= 0))
        addSuper(*takeLast(superReadyList));
}

// False once the time is up.
bool CommandFight::countClock()
{
    sceneMS = afterTick(sceneMS);
    if (sceneMS % 1000 == 0) {
        panel().uiFlatten();
        panel().fightUi->refreshCountdown(sceneMS / 1000);
    }
    if (sceneMS == 0) {
        winner = kTimeOut;
        endFight();
        return false;
    }
    // superNum stands still while a dragon strikes: from 3 and 5, three ticks make 0 and 5, and
    // the ultimate goes on from there.
    if (dragonNum > 0) {
        if (--dragonNum == 0)
            clearDragon();
    } else if (superNum > 0 && --superNum == 0) {
        clearSuper();
    }
    return true;
}

void CommandFight::landHits()
{
    for (const auto& unit : getLineList(kAll, kAll, kLiving))
        if (!isSceneEnd())
            unit->checkHits();
}

void CommandFight::act()
{
    if (dragonNum > 0) {
        for (const auto& dragon : WarriorList(dragonList))
            if (!isSceneEnd() && dragon->currSkillStep)
                dragon->checkCurrSkillStep();
        return;
    }
    for (const auto& unit : getLineList(kAll, kAll, kLiving)) {
        if (winner != 0 || sceneType == kWaiting || returnAction)
            return;
        if (superNum <= 0 || unit->isSuper())
            unit->checkAction();
    }
}

// The one rule for stopping, moving and drawing bullets: a dragon's always fly, an ultimate's
// unless a dragon strikes, the others when neither count runs.
bool CommandFight::mayMove(const Bullet& bullet) const
{
    return bullet.isDragon || (dragonNum <= 0 && (superNum <= 0 || bullet.isSuper));
}

void CommandFight::moveBullets()
{
    // Walks a copy, so bullets may leave the list on the way.
    for (const auto& bullet : std::vector(bulletList))
        if (!isSceneEnd() && mayMove(*bullet))
            bullet->checkAction();
}

// Enemies recover on the bench in the arena only.
void CommandFight::restBench(int team)
{
    // Once for each second of ticks, at 50 ms every 20th. The 64-bit product keeps a large
    // actionNum from overflowing.
    const bool recovers = int64_t { actionNum } * ModelFight::ACT_MS % 1000 == 0 && (team == 1 || isPVP());
    for (const auto& unit : getBenchList(team)) {
        unit->cooldown();
        if (!recovers || unit->hp <= 0)
            continue;
        unit->addHp(
            Tools::toCeil(unit->getKey(&Attributes::hp1) * ModelFight::BENCH_HP_A + ModelFight::BENCH_HP_B));
        unit->addMp(
            Tools::toCeil(unit->getKey(&Attributes::mp1) * ModelFight::BENCH_MP_A + ModelFight::BENCH_MP_B));
        if (team == 1 && isRested(*unit) && canTouchDrag())
            unit->showPop(msg(kRestedText), kRestedSeconds, /*onlyFirst*/ true);
    }
}

// Called once per check, not per tick. At -1 no count runs yet and one is begun; at 0 the unit is
// queued, and readySuper() takes it out of the count.
void CommandFight::countAutoSuper(Warrior& unit)
{
    if (unit.autoSuper == 0)
        readySuper(unit);
    else if (unit.autoSuper == -1)
        unit.resetAutoSuper();
    else
        unit.cooldownAutoSuper();
}

CommandFight::TickEnd CommandFight::checkOwnSupers()
{
    for (const auto& unit : getLineList(1, kAll, kLiving)) {
        const int state = unit->getMpWarnType();
        if (state != Warrior::kUltimateReady) {
            unit->noAutoSuper();
        } else if (autoMode != kManual && superReadyList.empty()) {
            // Shown first, since countAutoSuper() queues the unit right after. The queue is then
            // no longer empty, so the units that follow wait for a later check.
            if (unit->autoSuper == 0)
                showHand(*unit);
            countAutoSuper(*unit);
        }
        if (autoMode == kWatched || extraMS >= ModelFight::ACT_MS)
            continue;
        unit->showMpWarn(state);
        if (!PanelFight::isPlay) // A tutorial points at it.
            return TickEnd::EndFrame;
    }
    return TickEnd::GoOn;
}

void CommandFight::checkEnemySupers()
{
    for (const auto& unit : getLineList(2, kAll, kLiving)) {
        if (unit->getMpWarnType() != Warrior::kUltimateReady)
            continue;
        // The queue holds both sides' units. While one waits there, noAutoSuper() is called on
        // enemies that are ready, whereas ready units of the own side are left as they are.
        if (superReadyList.empty())
            countAutoSuper(*unit);
        else
            unit->noAutoSuper();
    }
}

void CommandFight::followWithCamera()
{
    const bool isFree = isFight && sceneType != kWaiting && dragonNum == 0 && superNum == 0 && rageMS == 0;
    // waitCamera asks for a move in every frame, even in a freeze.
    if (waitCamera || (isFree && frameNum % kFramesBetweenCameraMoves == 0))
        panel().fightLine->cameraLine();
}

void CommandFight::followWithSprites()
{
    for (const auto& unit : getTeamList()) {
        unit->checkPop();
        if (winner != 0)
            break;
        // The fallen no longer follow their position; they pass on -0.01 a frame, which adds up to
        // -1 over 100 frames.
        if (unit->hp <= 0) {
            unit->checkFocusRate(kDeadFocusLoss);
            continue;
        }
        unit->refreshPos({ .time = ModelFight::ACT_MS * kUnitLag });
        if (frameNum % 2 == 1 && rageMS == 0)
            unit->setTimeScale(1);
    }
    for (const auto& bullet : std::vector(bulletList))
        if (!isSceneEnd() && mayMove(*bullet))
            bullet->refreshPos(ModelFight::ACT_MS * kBulletLag);
}
