/*
 * Runs a battle from its data to its clear-down. viewMessage() finds the data and the seed,
 * initMap() resets the whole battle, and initScene() sets up one wave: both teams for the first,
 * only new enemies for later ones. loadRes() polls on frames until the assets are there; then
 * readyFight(), startFight() and startAction() follow, and checkAction takes over the frames.
 * Delayed steps look at m_hasUnits, since units may be gone when they run. The loot is shared out
 * among waves, then among the enemies of each.
 */
#include "game/view/layer/fight/CommandFight.h"

#include "game/base/ServerBase.h"
#include "game/base/Shorthand.h"
#include "game/manager/EffectManager.h"
#include "game/manager/SkeletonManager.h"
#include "game/utils/Random.h"
#include "game/view/layer/fight/FightData.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/extend/FightActionManager.h"
#include "game/view/layer/fight/unit/Bullet.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/fight/view/FightDrag.h"
#include "game/view/layer/fight/view/FightLine.h"
#include "game/view/layer/fight/view/FightLineFg.h"
#include "game/view/layer/fight/view/FightUi.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/dragon/ModelDragon.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "platform/app/Random.h"

namespace {

constexpr int kFramesBetweenPolls = 6;
constexpr double kStartDelay = 0.5, kTitleDelay = 0.2, kCurtainTime = 0.5;
constexpr int kMostBoxes = 200; // The server tells the number, and each box is a skeleton on its own flight.

}

CommandFight::CommandFight(Component& view, Ref<ServerBase> server)
    : CommandBase(view, std::move(server))
    , m_panel(&dynamic_cast<PanelFight&>(view))
    , m_cutScenes(make<FightActionManager>())
{
}

CommandFight::~CommandFight()
{
    // A newer battle may have put itself there already, and must not be removed.
    if (instance == this)
        instance = nullptr;
}

bool CommandFight::isPVE()
{
    // PVP is excluded by name, while the other types rely on the order of the constants.
    return fightType >= ModelPVE::GUIDE && fightType <= ModelPVE::HELL && fightType != ModelPVE::PVP;
}

bool CommandFight::isPVP() { return fightType == ModelPVE::PVP || fightType == kTestPVP; }

bool CommandFight::canDrop() { return fightType >= ModelPVE::FIGHT && fightType <= ModelPVE::GRAVEORE; }

bool CommandFight::canDragon() { return fightType >= ModelPVE::GUIDE && fightType <= ModelPVE::ADVANCED; }

bool CommandFight::showIcon() { return ModelFight::SHOW_MAP.empty(); }

bool CommandFight::takesTouches() const
{
    return isFight && autoMode != kWatched && !isSceneEnd() && swapMS == 0 && rageMS == 0
        && panel().touchable();
}

bool CommandFight::canTouchDrag() const
{
    // While a guide runs, dragging also needs the guide's consent.
    return takesTouches() && (!guide || model<ModelGuide>().isGuide());
}

PanelFight& CommandFight::panel() const { return *m_panel; }

FightData* CommandFight::fightData() const
{
    const auto battles = findModel<ModelFight>();
    return battles ? battles->fightData.get() : nullptr;
}

int CommandFight::scene() const { return fightData() ? fightData()->scene.size() : 0; }

String CommandFight::getName() const { return fightData() ? fightData()->getName() : String(); }

String CommandFight::getMap(int lineIndex) const
{
    if (!showIcon() || !fightData())
        return ModelFight::SHOW_MAP;
    return fightData()->getLine(currentScene, lineIndex)["map"].toText();
}

int CommandFight::getStar() const
{
    // Other types answer 0 without reading the battle data; these two need it to be set.
    if (fightType != ModelPVE::NORMAL && fightType != ModelPVE::ADVANCED)
        return 0;
    return model<ModelPVE>().getCombatStarAndCount(fightData()->id, fightType)["star"].toInt();
}

void CommandFight::later(double seconds, Step step) { PanelFight::delayCall({ this, step }, seconds); }

// Steps that concern units lapse when the units are cleared before their time.
void CommandFight::later(double seconds, Warrior& unit, void (CommandFight::*step)(Warrior&))
{
    // The Ref keeps the unit alive until the delay is over, even if the lists have dropped it by
    // then.
    const auto call = [this, step, unit = Ref(&unit)] {
        if (m_hasUnits)
            (this->*step)(*unit);
    };
    PanelFight::delayCall({ this, call }, seconds);
}

void CommandFight::later(
    double seconds, Warrior& unit, Warrior& other, void (CommandFight::*step)(Warrior&, Warrior&))
{
    const auto call = [this, step, unit = Ref(&unit), other = Ref(&other)] {
        if (m_hasUnits)
            (this->*step)(*unit, *other);
    };
    PanelFight::delayCall({ this, call }, seconds);
}

// Set-up

void CommandFight::init() { useUserSwapCD = systemConstant("swapcd").toBool(); }

void CommandFight::viewMessage(const String& action, const Value& data)
{
    if (action != "startfight")
        return;
    // Without data the last battle's is used again.
    if (!data.isNone())
        lastData = data;
    ModelFight& battles = model<ModelFight>();
    // Data already in the model comes first, then test data for an id, and random data last.
    if (!battles.fightData && lastData["id"])
        battles.fightData = FightData::getTestData(lastData["id"].toText(), lastData["type"].toInt());
    else if (!battles.fightData)
        battles.fightData = FightData::getRandomData(lastData["sign"].toInt(), lastData["num"].toInt());
    if (!battles.fightData) {
        exit(); // The screen is empty, and has no button to leave it by.
        return;
    }
    fightType = battles.fightData->type;
    if (fightType == ModelPVE::FIGHT && testPVP)
        fightType = kTestPVP;
    // A seed of 0 stands for none, and one is drawn here. It is kept in initSeed because initMap()
    // sets both streams from it.
    initSeed = battles.fightData->seed != 0 ? battles.fightData->seed : i32(randomUnit() * kHeld);
    battles.rewardNum = -1;
    initMap();
}

void CommandFight::initMap()
{
    isClear = false;
    instance = this;
    line = fightData()->getLineLength();
    winner = 0;
    currentScene = 0;
    // Both streams start over before anything draws from them, so a replay gets the same numbers.
    Random::seed = Random::seed2 = initSeed;
    Random::seedNum = 0;
    guideDones.clear();
    newReserve = heroInDanger = nullptr;
    newDragon.clear();
    // Guides need a type other than ADVANCED and PVP that is either negative or has no stars yet.
    canGuide = fightType != ModelPVE::ADVANCED && !isPVP() && (fightType < 0 || getStar() == 0);
    initDragons();
    autoMode = isPVP() ? kWatched : fightType == ModelPVE::GUIDE ? kAutoFight : kManual;
    // Must come before initScene(), which hands this wave's share of the boxes to the enemies.
    readySceneDrop();
    lineFocusRate.assign(line, 1);
    lineWinnerList.assign(line, 0);
    // A replay begins as the first run did.
    swapCDMS = 0;
    panel().fightDrag->rageCombo = 0;
    initScene();
    loadRes();
    checkDragon();
}

void CommandFight::initScene()
{
    // Stops the frames of the wave before, so that checkAction doesn't run while the lists are
    // rebuilt.
    endAction();
    ModelFight::updatePixel(line);
    ModelFight::BLACK_RATE = ModelFight::kUsualBlackRate;
    panel().clearScene();
    panel().initScene(line);
    panel().initBgAndFg();
    panel().fightLineFg->init();

    const bool isFirst = currentScene == 0;
    if (isFirst) {
        buildFirstWave();
    } else {
        // The player's units stay from wave to wave; only their swap times are reset.
        swapCDMS = 0;
        for (const auto& unit : getTeamList())
            unit->setSwapCDMS(0);
    }
    buildTeam(2);
    // Set once both teams stand, as checkLoad() and the delayed steps take it as leave to touch
    // units.
    m_hasUnits = true;
    for (int index = 0; index < line; ++index)
        checkLine(index);
    panel().fightLine->refreshLine(0);
    panel().fightLine->cameraLine(/*isInit*/ true);
    if (isFirst) {
        playMusic();
        panel().fightUi->addWarriorIcon();
        // Only here, because later waves keep what the bench has. In a battle that is just watched
        // there is no warm-up.
        for (const auto& unit : getBenchList())
            unit->setSwapCDMS(autoMode == kWatched ? 0 : ModelFight::SWAP_WARM_MS);
    }

    // Opened again for each wave, as addBullet() turns projectiles away while it is false.
    m_takesBullets = true;
    for (WarriorList* list : { &superList, &superReadyList, &dragonList, &dragonReadyList })
        list->clear();
    sceneType = kFighting;
    initExtraAvatar();
    readyWarriorDrop();
    rageMS = extraMS = frameNum = actionNum = superNum = dragonNum = 0;
    initSceneGuide();
}

void CommandFight::buildFirstWave()
{
    // The time covers all waves: three of them give 3 * FIGHT_MS_A + FIGHT_MS_B. The product is
    // made in double, so it can't overflow an int.
    sceneMS = i32(static_cast<double>(ModelFight::FIGHT_MS_A) * scene() + ModelFight::FIGHT_MS_B);
    panel().clearUi();
    initUi();
    panel().clearWarriorSpr();
    buildTeam(1);
}

void CommandFight::initUi()
{
    panel().fightUi->init();
    panel().fightDrag->init();
    panel().fightUi->refreshCountdown(sceneMS / 1000);
}

// Null for a unit that the tables lack.
Ref<Warrior> CommandFight::buildWarrior(const Value& record)
{
    // Works on a copy, so that the key and the level below don't end up in the battle data, which
    // later runs read again.
    const Value own = record.isRecord() ? record.copyValues() : Value::record();
    own.set("key", warriorKeyNum++);
    if (own["lv"].isNone())
        own.set("lv", 1); // Without a level it would only be shown.
    const auto unit = make<Warrior>(own["id"].toText(), own);
    return unit->hasConfig() ? unit : nullptr;
}

// The order is fixed, as building a unit may draw from the generator.
void CommandFight::buildTeam(int team)
{
    WarriorList& all = team == 1 ? init1List : init2List;
    WarriorList& front = team == 1 ? team1List : team2List;
    WarriorList& bench = team == 1 ? bench1List : bench2List;
    // The list is emptied before its units are cleared, so nothing called from there finds a
    // half-cleared list.
    for (const auto& unit : std::exchange(all, {}))
        unit->clear();
    front.clear();
    bench.clear();
    for (int index = 0; index < line; ++index)
        for (const auto& [key, row] : { std::pair("team", &front), std::pair("bench", &bench) }) {
            // Team 1 reads "team1" and "bench1" of the line, front units first.
            const Value records = fightData()->getLine(currentScene, index)[key + std::to_string(team)];
            int place = 0;
            for (const Value& record : records.items()) {
                const Ref<Warrior> unit = buildWarrior(record);
                // A unit that fails takes no place: if the second of three is lacking, the others
                // get 0 and 1.
                if (!unit)
                    continue;
                unit->team = team;
                unit->line = index;
                unit->enterIndex = place++;
                all.push_back(unit);
                row->push_back(unit);
            }
        }
}

// Loading and start

void CommandFight::loadRes()
{
    // The first check raises it to 0, which counts as a poll, so loaded assets start the battle
    // without waiting for a frame.
    loadNum = -1;
    if (!checkLoad())
        panel().mapStage->on("frame", this, &CommandFight::pollLoad);
}

void CommandFight::pollLoad(Event&) { checkLoad(); }

bool CommandFight::checkLoad()
{
    // After the first poll, five calls return here and the sixth asks again.
    if (isClear || !m_hasUnits || !fightData() || ++loadNum % kFramesBetweenPolls != 0)
        return false;
    // In tests with all dragons, their skeletons must be there too; each failed check also asks
    // for the missing one to be loaded.
    if (gameModel().isTest && ModelFight::ALL_DRAGON)
        for (const String& id : dragonIdInitList)
            if (const String figure = model<ModelDragon>().getDragonMcName(id).toText();
                !SkeletonManager::instance().check(figure, {}, /*isLoad*/ true))
                return false;
    if (!fightData()->checkLoad())
        return false;
    loadComplete();
    return true;
}

void CommandFight::loadComplete()
{
    panel().mapStage->off("frame", this, &CommandFight::pollLoad);
    readyFight();
}

void CommandFight::readyFight()
{
    sortTeam();
    isClear = false;
    const WarriorList all = getInitTeamList();
    // Each loop finishes for all units before the next begins, so a later step can count on the
    // earlier one being done for allies and enemies alike.
    for (const auto& unit : all)
        unit->readyFinalAttrs();
    for (const auto& unit : all)
        unit->readyPassive();
    // The stored share of one who fell in an earlier wave rounds to 0, which would count as not yet dead.
    for (const auto& unit : all)
        if (unit->hp >= 0)
            unit->readyHpMp();

    // Gathered only after the loop above, as the filter leaves out the dead.
    const WarriorList fighters = getLineList(kAll, kAll, kNotDead);
    for (const auto& unit : fighters)
        unit->ready();
    for (const auto& unit : fighters)
        unit->updatePassiveBuffs(/*isAdd*/ true);
    for (const auto& unit : getBenchList())
        unit->resetCd();
    refreshSwapCD();
    later(kStartDelay, &CommandFight::startFight);
}

void CommandFight::startFight()
{
    // The plain later() doesn't look at the units, and they may have been cleared during the
    // delay.
    if (!m_hasUnits)
        return;
    isFight = true;
    // Has to follow isFight; when it reports an end, neither the panel nor the frames are started.
    if (checkEnd())
        return;
    panel().startFight();
    startAction();
}

void CommandFight::startAction()
{
    model<ModelGuide>().skipGuide();
    PanelFight& screen = panel();
    screen.mapStage->on("frame", this, &CommandFight::checkAction);
    screen.switchIn();
    // The title comes at 0.2 s, before switchDelete() at 0.5 s.
    PanelFight::delayCall({ &screen, &PanelFight::startActionScene }, kTitleDelay);
    PanelFight::delayCall({ &screen, &PanelFight::switchDelete }, kCurtainTime);
    m_cutScenes->init(*this);
}

void CommandFight::endAction()
{
    isFight = false;
    warriorKeyNum = 0;
    swapMS = 0;
    returnAction = true;
    m_cutScenes->clear(); // Nothing would move them on.
    clearRage();
    panel().mapStage->off("frame", this, &CommandFight::checkAction);
}

// Loot. It draws from the second stream only, so that it never shifts the fight.

void CommandFight::readySceneDrop()
{
    // At least one entry, because back() and readyWarriorDrop() read the list even if there are no
    // waves.
    const int waves = std::max(1, scene());
    sceneDropList.assign(waves, 0);
    if (!canDrop())
        return;
    const int boxes = fightType == ModelPVE::FIGHT ? 2 + i32(randomUnit() * 10)
                                                   : std::min(model<ModelFight>().getRewardNum(), kMostBoxes);
    if (boxes <= 0)
        return;
    int left = boxes;
    for (int wave = 0; wave < waves - 1; ++wave) {
        // With 3 waves, 25 boxes and draws of 500, each of the first two gets 500 / 2200 * 25 =
        // 5.68, cut to 5, and the last gets the other 15.
        sceneDropList[wave] = i32(Random::getRandom2() / ((waves - 0.8) * 1000) * boxes);
        left -= sceneDropList[wave];
    }
    sceneDropList.back() = left;
}

// Gives each box to an enemy by lot, weighted with the root of its power, so four times the power
// means about twice the chance.
void CommandFight::readyWarriorDrop()
{
    const WarriorList enemies = getTeamList(2, /*withBench*/ true);
    std::vector<int> bounds;
    int total = 0;
    for (const auto& unit : enemies)
        bounds.push_back(total = i32(total + std::sqrt(std::max(0.0, unit->initAttrs.getPower()))));
    for (int box = 0; box < sceneDropList[currentScene]; ++box) {
        // Finds the first bound above the draw: with 10 and 30, a 9 goes to the first enemy and a
        // 10 to the second. Without enemies, or with a draw at the total, the box goes to nobody.
        const auto bound = std::ranges::upper_bound(bounds, Random::getRandom2(total));
        if (bound != bounds.end())
            ++enemies[bound - bounds.begin()]->dropNum;
    }
}

// Projectiles

void CommandFight::addBullet(const Ref<Bullet>& bullet)
{
    if (!m_takesBullets) // Its first hit has ended the wave; its particles are on the line already.
        return bullet->clear();
    bulletList.push_back(bullet);
    // Placed before it is added to the layer, so it doesn't show at an old position.
    bullet->refreshPos();
    // On a line the panel lacks, the projectile stays in the list but isn't shown.
    if (panel().hasLine(bullet->line))
        panel().getLineBullet(bullet->line, bullet->behind).addChild(&bullet->bulletSpr());
}

void CommandFight::removeBullet(Bullet& bullet)
{
    if (bullet.spr())
        bullet.spr()->removeFromParent();
    // The list may hold the last reference, so a caller that still needs the bullet must keep its
    // own.
    std::erase(bulletList, &bullet);
}

// Clear-down

void CommandFight::clearFight()
{
    if (isClear)
        return;
    // Set before the work starts, so that a call made during it returns above. It also stops
    // checkLoad(), and initMap() takes it back.
    isClear = true;
    rageWarrior = nullptr;
    // Comes first, so that no frame runs checkAction on lists that are being emptied.
    endAction();
    panel().mapStage->off("frame", this, &CommandFight::pollLoad);
    EffectManager::instance().hideTest();
    panel().clearScene();
    dragonIdList = dragonIdExtraList = dragonIdInitList = {};
    guideDones.clear();
    guide = guideScene = nullptr;
    newReserve = heroInDanger = nullptr;
    clearWarriorList();
    clearBulletList();
    clearModel();
    ModelFight::BLACK_RATE = ModelFight::kUsualBlackRate;
}

void CommandFight::clear()
{
    // Giving up instance or the base class's clear-down may release the last reference.
    const Ref<CommandFight> self(this);
    clearFight();
    if (instance == this)
        instance = nullptr;
    CommandBase::clear();
}
