/*
 * Ends waves and battles and hands over the result. checkEnd() decides: a cleared wave with more
 * to come goes through waitScene(), forwardScene(), checkSceneWin() and nextScene(), while a
 * defeat or the last cleared wave sets winner and goes to endFight(). Much of this runs in delayed
 * steps, so each step checks sceneType, winner, isFight or m_hasUnits to see whether it still
 * applies. closeFight() comes last and either announces the result or shows it on the screen,
 * depending on the mode.
 */
#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/SoundManager.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/FightData.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/extend/FightActionManager.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/fight/view/FightDrag.h"
#include "game/view/layer/fight/view/FightLine.h"
#include "game/view/layer/fight/view/FightPop.h"
#include "game/view/layer/fight/view/FightUi.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/graveore/ModelGraveOre.h"
#include "game/view/panel/hell/ModelHellScene.h"
#include "game/view/panel/pve/ModelPVE.h"

namespace {

// Seconds of battle time
constexpr double kWaitTime = 0.5, kCurtainDelay = 0.5, kWalkTime = 1;
// The closing guide comes after 3.3 * 0.7 = 2.31 seconds, before the battle closes at 3.3.
constexpr double kSlowMotionTime = 1, kEndTime = 3.3, kEndGuideDelay = kEndTime * 0.7, kLandingTime = 0.5;

constexpr double kSlowMotion = 0.4;
constexpr double kLastKillFocus = 3;
// These differ from winner: 1 stays 1, but 2 becomes 0 and a time-out of 3 becomes 2. Sending
// winner itself would report a defeat as a time-out.
constexpr int kLost = 0, kWon = 1, kOutOfTime = 2; // As the server counts.

// Whatever it did or suffered is over.
void calmDown(Warrior& unit)
{
    unit.flushPops();
    unit.removeBuff(Warrior::Removal::KeepHeal);
    unit.toNormal({ .reset = true });
}

void kill(const WarriorList& units)
{
    // The callers pass copies of the lists, so a death that alters the team lists does not disturb
    // the loop.
    for (const auto& unit : units)
        unit->dead();
}

void celebrate(const WarriorList& units)
{
    for (const auto& unit : units) {
        unit->readyCheer();
        // Added before the result is recorded, so the shares reported for this mode contain it.
        if (CommandFight::fightType == ModelPVE::HELL)
            unit->addHp(unit->getKey(&Attributes::hp1));
    }
}

Value unitStates(const WarriorList& units)
{
    const Value states = Value::list();
    for (const auto& unit : units) {
        // Brings the stored shares up to date; otherwise the record would hold those of the last
        // time they were stored.
        unit->storeHpMpPoint();
        states.push(Value::record(
            { { "id", unit->id() }, { "hpp", unit->storeHpPoint }, { "mpp", unit->storeMpPoint } }));
    }
    return states;
}

}

bool CommandFight::checkEnd()
{
    if (winner != 0)
        return true;
    // The bench does not count, so a reserve has to step in before this check or the side has
    // lost. If both sides fall together, the player loses.
    const bool hasOwn = getTeamAliveNum(1, /*withBench*/ false) > 0;
    // Enemies matter while the wave is being fought. Between waves there may be none, and without
    // the test of sceneType the same wave would be finished again on each call. Losing the last
    // own fighter ends the battle in any state.
    if (hasOwn && (sceneType != kFighting || getTeamAliveNum(2, /*withBench*/ false) > 0))
        return false;
    if (hasOwn) {
        panel().fightUi->finishScene();
        // Waves count from 0: of three, wave 1 leads on to another, as 2 < 3, and wave 2 is the
        // last.
        if (currentScene + 1 < scene()) {
            waitScene();
            return false;
        }
    }
    winner = hasOwn ? 1 : 2;
    endFight();
    return true;
}

// Between waves

void CommandFight::waitScene()
{
    // Comes first because isSceneEnd() reads it: from here on swaps and transformations are
    // refused.
    sceneType = kWaiting;
    fightData()->readyMaps(currentScene + 1);
    m_cutScenes->clear();
    panel().fightDrag->clearScene();
    clearBulletList();
    endStrikes();
    for (const auto& unit : getLineList(1, kAll, kLiving)) {
        unit->showMpWarn(Warrior::kNoWarn);
        unit->zSpeed = 0;
        calmDown(*unit);
    }
    FightUi* const controls = panel().fightUi.get();
    PanelFight::delayCall({ controls, &FightUi::forwardScene }, kWaitTime);
    sceneWinGuide();
}

void CommandFight::forwardScene()
{
    // The state changes below, so a second call returns here and the next wave is not queued
    // twice.
    if (sceneType != kWaiting || winner != 0)
        return;
    panel().fightDrag->clearScene();
    PanelFight::delayCall({ &panel(), &PanelFight::switchOut }, kCurtainDelay);
    later(kWalkTime, &CommandFight::checkSceneWin);
    sceneType = kWalkingOn;
    for (const auto& unit : getLineList(1, kAll, kLiving, /*withBench*/ true)) {
        unit->addHp(unit->getKey(&Attributes::hp1));
        unit->addMp(unit->getKey(&Attributes::mp1));
        // Stored after the bonus, so that the shares taken into the next wave include it.
        unit->storeHpMpPoint();
        calmDown(*unit);
        // Must follow calmDown(), which strips buffs. nextScene() clears the buffs again when the
        // walk is over.
        unit->addBuff(Buff::SCENE, Value::record({ { "t", 1000 }, { "vl", Value::list({ 2000 }) } }));
    }
}

void CommandFight::checkSceneWin()
{
    // The battle may have been lost, closed or cleared during the walk.
    if (m_hasUnits && winner == 0 && fightData())
        nextScene();
}

void CommandFight::nextScene()
{
    ++currentScene;
    for (const auto& unit : getLineList(1, kAll, kLiving, /*withBench*/ true)) {
        unit->resetSkill();
        unit->removeBuff();
    }
    initScene();
    loadRes();
}

// The end

void CommandFight::endStrikes()
{
    // Does nothing when no dragon or ultimate is under way, so several steps of the end may call
    // it in turn.
    if (dragonNum > 0 || !dragonList.empty())
        clearDragon();
    if (superNum > 0 || !superList.empty())
        clearSuper();
}

void CommandFight::frameLastKill()
{
    // Needs a deadWarrior, which endFight() has checked. The slow motion lasts until
    // endFightCamera() sets the rate back to 1.
    PanelFight::lockFps = kSlowMotion;
    deadWarrior->focusRate = kLastKillFocus;
    panel().fightLine->cameraLine();
    stopKill();
}

void CommandFight::endFight()
{
    // Lets the end run once for each battle; a further call finds isFight false.
    if (!isFight)
        return;
    const bool isBlown = deadWarrior && deadWarrior->isBlowDead();
    if (isBlown) {
        endStrikes(); // Its cut-scene shows the battlefield, which an ultimate has darkened.
    } else if (winner != 1 && winner != 2) {
        // Reached on a time-out, and from replay() while nobody has won: there is no last kill to
        // frame, so the speed is set back at once.
        PanelFight::lockFps = 1;
        endStrikes();
    } else if (deadWarrior) {
        frameLastKill();
    }
    isFight = false;
    panel().fightDrag->clearDragObj();
    if (winner == 1) {
        PanelFight::delayCall({ this, [this] { sceneWinGuide(); } }, kEndGuideDelay);
        if (fightData() && fightData()->id != FightData::kTutorial)
            model<ModelGuide>().doneGuide(fightData()->id);
    }
    if (!isBlown) // Else the frames go on, for its cut-scene.
        endAction();
    settleUnits();
    clearBulletList();
    if (isBlown) {
        // The cut-scene comes instead of the steps below; neither the camera's return nor
        // closeFight() is queued here.
        m_cutScenes->addBlowAction();
        return;
    }
    later(kSlowMotionTime, &CommandFight::endFightCamera);
    PanelFight::delayCall({ this, [this] { closeFight(); } }, kEndTime);
}

void CommandFight::settleUnits()
{
    // With the bench, so that reserves who did not fight share the fate of their side.
    const auto living = [this](int team) { return getLineList(team, kAll, kLiving, /*withBench*/ true); };
    if (winner == 1) {
        celebrate(getTeamList(1));
        kill(getTeamList(2));
    } else if (winner == 2) {
        kill(living(1));
        celebrate(living(2));
    } else if (winner == kTimeOut && fightType == ModelPVE::HELL) {
        // Time-outs in other modes than these two leave both sides standing.
        kill(living(kAll));
    } else if (winner == kTimeOut && fightType == ModelPVE::GRAVEORE) {
        kill(living(1));
    }
    if (winner != 0) {
        // A time-out sounds like a defeat. With winner at 0, as on a replay in mid-battle, there
        // is no sound.
        const auto sound
            = [name = winner == 1 ? "combatwin" : "lose"] { SoundManager::instance().playSound(name); };
        PanelFight::delayCall({ this, sound }, kEndTime);
    }
    for (const auto& unit : getLineList(kAll, kAll, kLiving)) {
        calmDown(*unit);
        // The list held living units, but calmDown() has run since, so the hit points are read
        // again; the others are put back on the ground.
        if (unit->hp <= 0)
            continue;
        unit->z = 0;
        unit->refreshPos({ .time = kLandingTime });
    }
}

void CommandFight::endFightCamera()
{
    if (!m_hasUnits)
        return;
    endStrikes();
    allLineTo(NodeAction::Play);
    PanelFight::lockFps = 1;
    panel().fightLine->cameraLine();
}

int CommandFight::getEndStar() const
{
    // One star less for each unit lost, but at least one: 5 built and 4 alive give 2, and 1 alive
    // gives 3 - 4 = -1, raised to 1. More living than were built would give 4, cut to 3.
    const int lost = static_cast<int>(init1List.size()) - getTeamAliveNum(1);
    return std::clamp(3 - lost, 1, 3);
}

// The set-up of the first wave drops the delayed steps of the end.
void CommandFight::replay()
{
    if (isClear || !fightData())
        return;
    rageWarrior = nullptr;
    // Stops the ticks before the units and bullets they work on are cleared.
    endFight();
    clearWarriorList();
    clearBulletList();
    initMap();
}

// The result

Value CommandFight::resultRecord(int outcome) const
{
    const ModelPVE& campaign = model<ModelPVE>();
    const Value::Field sign { "sign", outcome == 1 ? kWon : outcome == 2 ? kLost : kOutOfTime };
    const Value::Field score { "score", outcome == 1 ? getEndStar() : 0 };
    const Value::Field index { "index", campaign.select["index"].toInt() };
    switch (fightType) {
    case ModelPVE::NORMAL:
    case ModelPVE::ADVANCED:
        return Value::record({ { "bid", campaign.battleId }, index, sign, score });
    case ModelPVE::GRAVE:
        return Value::record({ { "pid", campaign.cycleSel["id"] }, index, sign, score });
    case ModelPVE::GRAVEORE:
        // Taken from the lists as built, so the fallen and the bench are reported too, but not the
        // extra hero.
        return Value::record({ { "target_team_index", model<ModelGraveOre>().teamIndex },
            { "my_info", unitStates(init1List) }, { "target_info", unitStates(init2List) }, sign });
    case ModelPVE::DEVIL:
        return Value::record({ { "aid", campaign.aid }, sign });
    case ModelPVE::PVP:
        return Value::record({ { "rank", campaign.pvpRank }, { "ruid", campaign.pvpRuid }, sign });
    case ModelPVE::HELL:
        return Value::record({ { "my_info", unitStates(init1List) }, { "target_info", unitStates(init2List) },
            sign, { "stage", model<ModelHellScene>().currentFloor } });
    default:
        return Value::record({ sign }); // A mode that the server made up must end too.
    }
}

void CommandFight::closeFight(int outcome)
{
    if (!m_hasUnits) // The result has been handed over.
        return;
    if (outcome == -1)
        outcome = winner;
    PanelFight::lockFps = 1;
    if (fightType >= ModelPVE::NORMAL) {
        // An outcome of 0, when nobody has won yet, announces nothing.
        if (outcome >= 1 && outcome <= kTimeOut)
            announce(MainEvent::CLOSE_FIGHT, resultRecord(outcome));
    } else if (isFight) {
        // A battle still running is ended first. Unless a blow cut-scene takes over, endFight()
        // queues closeFight() again, and that pass finds isFight false and goes on to the branches
        // below.
        winner = outcome;
        endFight();
    } else if (fightType == ModelPVE::GUIDE && model<ModelGuide>().hasFightGuide()) {
        // A newcomer goes on, as after the tutorial's last step.
        announce(MainEvent::SAVE_GUIDE,
            Value::record({ { "gid", FightData::kTutorial }, { "code", ModelGuide::kFinished } }));
    } else {
        panel().fightPop->addCombatSign(outcome);
    }
}

void CommandFight::exit()
{
    // Announces the close without a result: -1 for the modes below NORMAL, 0 for the others.
    announce(MainEvent::CLOSE_FIGHT, Value::record({ { "fight", fightType < ModelPVE::NORMAL ? -1 : 0 } }));
}
