/*
 * Runs the battle's screen and its time. init builds the layers and parts and registers
 * CommandFight; from then on each "frame" event goes through onFrame, which scales the elapsed
 * seconds by fps() and moves the battle's scheduler and skeleton clock. Pausing, locking, dragging
 * and the chosen speed all act through that one factor. initScene creates a strip for each line,
 * and the getLine functions need it to have run. clearScene removes the strips, settleFight ends
 * the action but leaves the map, and clear takes down the whole panel.
 */
#include "game/view/layer/fight/PanelFight.h"

#include "game/base/Shorthand.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Tools.h"
#include "game/view/layer/effect/EffectTest.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/fight/view/FightDrag.h"
#include "game/view/layer/fight/view/FightLine.h"
#include "game/view/layer/fight/view/FightLineFg.h"
#include "game/view/layer/fight/view/FightParts.h"
#include "game/view/layer/fight/view/FightPop.h"
#include "game/view/layer/fight/view/FightUi.h"
#include "game/view/layer/fight/view/MapSprite.h"
#include "game/view/layer/fight/view/WarriorSprite.h"
#include "game/view/layer/game/ModelGame.h"

namespace {

// Runs when the program starts, which makes the panel known by its name; the value itself doesn't
// matter.
const bool isRegistered = registerPanel<PanelFight>("PanelFight");

constexpr double kDragSpeed = 0.5;
constexpr double kGreatestSpeed = 20;
constexpr int kRearLayer = 2, kFrontLayer = -1; // Of an effect's "behind".
constexpr double kEffectDepth = 500000; // How far an effect stands behind or before a unit on its spot.
constexpr double kFirstCurtainAlpha = 0.7;
constexpr double kTitleHeight = 0.45; // Of the screen.
constexpr double kMapNameTop = 0.15, kMapNameStep = 0.05;
constexpr int kRandomWaves = -2; // What a screen without a battle description shows.

// Steps of 1, 0, 2 and 30 become 1, 2 and 20. If none is left the previous list stays, since fps()
// indexes it without a check. The default must equal a step exactly, or the first step is chosen.
void readSpeeds()
{
    std::vector<double> steps;
    for (const Value& step : systemConstant("fight_fps_list").items())
        if (const double speed = step.toNumber(0); speed > 0)
            steps.push_back(std::min(speed, kGreatestSpeed));
    if (!steps.empty())
        PanelFight::FPS_LIST = std::move(steps);
    PanelFight::DEFAULT_FPS = systemConstant("fight_default_fps").toNumber(0);
    const auto& list = PanelFight::FPS_LIST;
    const auto found = std::ranges::find(list, PanelFight::DEFAULT_FPS);
    PanelFight::fpsLv = found == list.end() ? 0 : static_cast<int>(found - list.begin());
}

// Figures belong to their units, which may go on to the next wave.
void releaseFigures(Container& layer)
{
    for (const Ref<Node>& child : layer.children())
        if (dynamic_cast<WarriorSprite*>(child.get()))
            layer.removeChild(*child);
}

void showMapName(BaseSprite& layer, int line, const PanelFight::MapReference& map)
{
    layer.popText(Value::record({ { "info", String(map.fx ? "翻转" : "") + "地图ID:" + map.id },
        { "x", ModelFight::SCREEN_WIDTH * 0.5 },
        { "y", ModelFight::SCREEN_HEIGHT * (kMapNameTop + kMapNameStep * line) }, { "size", 15 },
        { "co", 0xFFFF00 }, { "t", 2 } }));
}

// When scene() is 1 there is a single title. Otherwise the first two waves have their own, and
// every wave from the third on gets the boss title.
const char* titleOf(const CommandFight& fight)
{
    if (fight.scene() == 1)
        return "fight_scene_0";
    return fight.currentScene == 0 ? "fight_scene_1"
        : fight.currentScene == 1  ? "fight_scene_2"
                                   : "fight_scene_boss";
}

}

// Locked to normal speed until startFight unlocks it.
PanelFight::PanelFight()
{
    lockFps = 1;
    readSpeeds();
}

PanelFight::~PanelFight()
{
    // A newer panel may have taken the place already and must keep it.
    if (instance == this)
        instance = nullptr;
}

// Battle time

double PanelFight::fps()
{
    // A speed of 0 is how pausing works: onFrame then leaves both battle clocks standing. A hidden
    // stage stands still in the same way.
    if (!instance || !isPlay || !instance->mapStage->visible())
        return 0;
    // A lock of 0 or more overrides both drag and choice, so kUnlocked has to be negative.
    if (lockFps >= 0)
        return lockFps;
    // A drag slows the battle to 0.5 whatever the chosen step; it does not multiply it.
    return instance->fightDrag->src ? kDragSpeed : FPS_LIST[fpsLv];
}

bool PanelFight::isFastest() { return fpsLv == std::ssize(FPS_LIST) - 1; }

// Asks for the speed in effect, so a lock or a drag can make it false even at the fastest step.
bool PanelFight::isFast() { return fps() > 1; }

// One scheduler for the whole run of the program. It outlives each panel, so clear and clearScene
// have to empty it.
Scheduler& PanelFight::scheduler()
{
    static const Ref<Scheduler> scheduler = make<Scheduler>();
    return *scheduler;
}

SkeletonClock& PanelFight::clock()
{
    static const Ref<SkeletonClock> clock = make<SkeletonClock>();
    return *clock;
}

// A length above 0 runs in battle time. With 0 the goals are reached at once, and a negative
// length first removes the target's other tweens, so that none of them pulls it away again.
void PanelFight::addTween(const Ref<Tween>& tween)
{
    if (tween->totalTime() > 0) {
        scheduler().add(tween);
        return;
    }
    if (tween->totalTime() < 0 && tween->target())
        scheduler().removeTarget(*tween->target());
    tween->advance(1);
}

// Made without a scheduler, so that the overload above alone decides whether battle time drives
// it.
void PanelFight::addTween(Object& target, double seconds, Tween::Goals goals, TweenOptions options)
{
    addTween(Tween::unscheduled(target, seconds, std::move(goals), std::move(options)));
}

// Without a positive delay the call happens before this method returns, so callers must be ready
// for its effects right away.
void PanelFight::delayCall(const Callback<void()>& call, double delay)
{
    if (delay > 0)
        delayedCall(delay, call, { .scheduler = &scheduler() });
    else
        call();
}

void PanelFight::onFrame(Event& event)
{
    // Advances even while the battle is paused, because it follows real time and not fps().
    SkeletonClock::global().advanceByRealTime();
    // A frame of 0.03 seconds at speed 2 moves the battle by 0.06.
    if (const double seconds = event.data.toNumber(0) * fps(); seconds != 0) {
        scheduler().advance(seconds);
        clock().advance(seconds);
    }
}

// play, autoPlay and stop all rest on this: they do nothing before startFight, after the
// settlement or once the controller is cleared, and may then use both instances without checks.
bool PanelFight::canTurn()
{
    return isStart && instance && CommandFight::instance && !CommandFight::instance->isClear;
}

void PanelFight::play()
{
    if (isPlay || !canTurn())
        return;
    isPlay = true;
    CommandFight::instance->allPlay();
}

// Unlike play, this resumes just those whose turn it is. While superNum is not 0 these are the
// units of superList, walked as a copy because play may change the list. While a dragon or the
// rage game is on, no unit is resumed, yet battle time runs again.
void PanelFight::autoPlay()
{
    if (isPlay || !canTurn())
        return;
    isPlay = true;
    CommandFight& fight = *CommandFight::instance;
    if (fight.superNum != 0)
        for (const Ref<Warrior>& caster : WarriorList(fight.superList))
            caster->play();
    else if (fight.dragonNum == 0 && fight.rageMS == 0)
        fight.allPlay();
}

// Also ends what a drag shows, since a paused battle can't carry it on.
void PanelFight::stop()
{
    if (!isPlay || !canTurn())
        return;
    isPlay = false;
    CommandFight::instance->allStop();
    instance->fightDrag->clearScene();
}

// Life

void PanelFight::init()
{
    instance = this;
    // Stored before the controller and the parts are created, so that their layout can rely on the
    // real size.
    ModelFight::SCREEN_WIDTH = i32(_gameModel->stageWidth);
    ModelFight::SCREEN_HEIGHT = i32(_gameModel->stageHeight);
    m_fight = CommandManager::instance().regsiter<CommandFight>(*this);

    mapStage = make<BaseSprite>(BaseSprite::Touches::Taken);
    // Children added later lie above earlier ones, so the two loops below also fix the order:
    // main, effects and info at the bottom, then drag, controls and pop.
    const auto addLayer = [this](BaseSprite::Touches touches) {
        const auto layer = make<BaseSprite>(touches);
        mapStage->addChild(layer);
        return layer;
    };
    for (Ref<BaseSprite>* const layer : { &mainSpr, &effectSpr, &infoSpr })
        *layer = addLayer(BaseSprite::Touches::Passed);
    for (Ref<BaseSprite>* const layer : { &dragSpr, &uiSpr, &popSpr })
        *layer = addLayer(BaseSprite::Touches::Taken);
    fightLine = make<FightLine>(*this);
    fightUi = make<FightUi>(*this);
    fightLineFg = make<FightLineFg>(*this);
    fightPop = make<FightPop>(*this);
    fightDrag = make<FightDrag>(*this);

    // Hidden until initScene, which also keeps fps() at 0.
    mapStage->setVisible(false);
    addChild(mapStage);
    mapStage->on("frame", this, &PanelFight::onFrame);
    m_fight->viewDispatch("startfight", Value::record({ { "sign", kRandomWaves } }));
}

void PanelFight::clear()
{
    // A null controller marks a panel that was never set up or is already cleared, so a second
    // call does nothing.
    if (!m_fight)
        return;
    clearScene();
    clearUi();
    PanelBase::clear(); // Clears the controller, which still needs the layers.
    m_fight = nullptr;
    Tools::clearChildren(this);
    // Emptied again after clearScene: the scheduler lives on, and a call added in between would
    // later reach nodes that are gone.
    scheduler().clear();
    if (instance == this)
        instance = nullptr;
}

// Both are needed: isStart lets canTurn agree, and the unlocking lets the chosen speed take
// effect.
void PanelFight::startFight()
{
    isStart = true;
    lockFps = kUnlocked;
}

void PanelFight::uiFlatten()
{
    if (fightUi->flattenSpr)
        fightUi->flattenSpr->flatten();
}

void PanelFight::clearScene()
{
    // The next wave opens running at speed 1, and neither play nor stop works until startFight.
    isPlay = true;
    isStart = false;
    lockFps = 1;
    // Emptied before anything is taken down, so that no tween or delayed call acts on removed
    // nodes.
    scheduler().clear();
    clock().clear();
    mapStage->setVisible(false);
    mapStage->setClip(nullptr);
    mapStage->setScale(1);
    mapStage->setY(0);
    mapStage->setPivotY(0);

    // The exchange empties the list first, so hasLine is false from here on, while the old layers
    // stay alive until their figures are out.
    for (const LineLayers& layers : std::exchange(lineMainList, {}))
        releaseFigures(*layers.warriors);
    lineMaskList.clear();
    fightLine->clear();
    fightLineFg->clear();
    fightPop->clear();
    switchDelete();
    if (m_fight)
        m_fight->clearWarriorFgBg();
    // Has to come before the loop below, or the figures would be cleared along with the layer.
    releaseFigures(*popSpr);
    for (const Ref<BaseSprite>& layer : { mainSpr, effectSpr, infoSpr, popSpr })
        layer->clear();
}

void PanelFight::clearUi()
{
    fightDrag->clear();
    fightUi->clear();
    uiSpr->clear();
}

// Ends the fight while its scene stays: mainSpr is not among the cleared layers, so the map
// remains until clearScene. The lock at 1 lets remaining movements run at normal speed.
void PanelFight::settleFight()
{
    lockFps = 1;
    isStart = false;
    if (!m_fight)
        return;
    m_fight->endAction();
    m_fight->clearWarriorList();
    fightPop->clear();
    clearUi();
    for (const Ref<BaseSprite>& layer : { effectSpr, infoSpr, popSpr, dragSpr })
        layer->clear();
}

// Lines

PanelFight::MapReference PanelFight::formatMap(const String& map)
{
    // A leading minus mirrors the map: "-12" is map 12 flipped, "12" is the same map as drawn.
    const bool isMirrored = map.starts_with('-');
    return { isMirrored ? map.substr(1) : map, isMirrored };
}

void PanelFight::initScene(int lines)
{
    lineMainList.clear();
    lineMaskList.clear();
    for (int line = 0; line < lines; ++line)
        addStrip(line, lines);
    // The curtain is put up before the stage becomes visible, so the bare strips don't show for a
    // moment.
    switchStop();
    mapStage->setVisible(true);
}

void PanelFight::addStrip(int line, int lines)
{
    const LineLayers layers { make<MapSprite>(), make<BaseSprite>(), make<BaseSprite>(), make<BaseSprite>(),
        make<MapSprite>() };
    // Strips start 1 pixel high. With two lines the first then begins at -50 with a height of 51,
    // and the second has 121. A single line takes the first branch and gets no extra at the
    // bottom.
    const LineStrip strip { make<Container>(), make<Container>(),
        make<ClipRect>(0, lines > 1 ? -ModelFight::MAP_Y_OFFSET : 0, ModelFight::FIGHT_WIDTH, 1) };
    if (line == 0) {
        strip.rect->y -= ModelFight::TOP_HEIGHT;
        strip.rect->height += ModelFight::TOP_HEIGHT;
    } else if (line == lines - 1) {
        strip.rect->height += ModelFight::MULT_BOTTOM_HEIGHT;
    }
    lineMainList.push_back(layers);
    lineMaskList.push_back(strip);

    // From back to front: map, rear effects, units, front effects, foreground. Another order would
    // let the ground cover the units.
    for (const Ref<Node>& layer :
        std::initializer_list<Ref<Node>> { layers.bg, layers.rear, layers.warriors, layers.front, layers.fg })
        strip.camera->addChild(layer);
    strip.camera->setX(ModelFight::MAP_WIDTH / 2);
    strip.strip->addChild(strip.camera);
    // The clip belongs to the strip and not to the camera, so the window stays put while the
    // camera moves or scales.
    strip.strip->setClip(strip.rect);
    mainSpr->addChild(strip.strip);
}

void PanelFight::initBgAndFg()
{
    for (int line = 0; m_fight && hasLine(line); ++line)
        loadMap(line);
}

void PanelFight::loadMap(int line)
{
    const MapReference map = formatMap(m_fight->getMap(line));
    // A test map replaces the configured one entirely; the two are not mixed.
    Value table = EffectTest::getTestObject(TestOverrides::Maps, map.id);
    if (!table.isList())
        table = _gameModel->cfg_Map[map.id];

    const Value back = Value::list(), front = Value::list();
    for (const Value& layer : table.items()) {
        if (!layer.isRecord())
            continue;
        // A copy, since a missing depth is filled in here. Depths of 0.8, none and 2 go to the
        // front, the back and the back, as a missing or zero depth becomes 1.
        const Value record = layer.copyValues();
        if (record["depth"].toNumber(0) == 0)
            record.set("depth", 1);
        (record["depth"].toNumber(1) < 1 ? front : back).push(record);
    }
    MapSprite &bg = getLineBg(line), &fg = getLineFg(line);
    bg.init(back);
    fg.init(front);
    fg.addEdge();
    if (map.fx) {
        bg.setScaleX(-1);
        fg.setScaleX(-1);
    }
    if (_gameModel->isTest && ModelFight::SHOW_BUTTON)
        showMapName(*infoSpr, line, map);
}

bool PanelFight::hasLine(int line) const { return line >= 0 && line < std::ssize(lineMainList); }

// The camera, which moves and scales, whereas getLineMask gives the fixed strip around it. The
// assertion is gone in builds with NDEBUG, so callers have to make sure that the line exists.
Container& PanelFight::getLineMain(int line) const
{
    assert(hasLine(line));
    return *lineMaskList[line].camera;
}

Container& PanelFight::getLineMask(int line) const
{
    assert(hasLine(line));
    return *lineMaskList[line].strip;
}

const PanelFight::LineLayers& PanelFight::layersOf(int line) const
{
    assert(hasLine(line));
    return lineMainList[line];
}

MapSprite& PanelFight::getLineBg(int line) const { return *layersOf(line).bg; }

MapSprite& PanelFight::getLineFg(int line) const { return *layersOf(line).fg; }

BaseSprite& PanelFight::getLineWarrior(int line) const { return *layersOf(line).warriors; }

BaseSprite& PanelFight::getLineBullet(int line, bool behind) const
{
    return behind ? *layersOf(line).rear : *layersOf(line).front;
}

// Only 2 and -1 lead to layers of their own. Any other value puts the effect among the units,
// where getLineEffectObj sorts it by depth.
BaseSprite& PanelFight::getLineEffectParent(int line, int behind) const
{
    if (behind == kRearLayer || behind == kFrontLayer)
        return getLineBullet(line, behind == kRearLayer);
    return getLineWarrior(line);
}

// Fills in the given record itself and returns it. Without a record or an existing line it passes
// the value back unchanged.
Value PanelFight::getLineEffectObj(int line, const Value& record, double depth) const
{
    if (!record.isRecord() || !hasLine(line))
        return record;
    if (record["isg"].isNone())
        record.set("isg", 0);
    const int behind = record["behind"].toInt();
    record.set("behind", behind);
    BaseSprite& parent = getLineEffectParent(line, behind);
    record.set("par", &parent);
    if (&parent == &getLineWarrior(line)) {
        // A greater depth lies farther back. At DEPTH_Y of -10000 the shift equals 50 units of y:
        // for a unit at y = 100, with depth -1000000, an effect behind it gets -500000 and one
        // before it -1500000.
        depth += behind != 0 ? kEffectDepth : -kEffectDepth;
        record.set("i", m_fight->getIndexInLineWarrior(line, depth));
        // The depth becomes the name because ModelFight::compareName sorts by names read as
        // numbers.
        record.set("name", numberToText(depth));
    }
    return record;
}

void PanelFight::clearWarriorSpr()
{
    for (const LineLayers& layers : lineMainList)
        layers.warriors->clear();
}

// Between waves

void PanelFight::switchNew()
{
    // One curtain serves all waves until switchDelete, so its animations follow each other on the
    // same sprite.
    if (switchSkeleton)
        return;
    const Ref<Node> curtain = addFightEffect(
        "fight_switch", *mapStage, Point { ModelFight::SCREEN_WIDTH / 2.0, ModelFight::SCREEN_HEIGHT / 2.0 });
    switchSkeleton = refCast<SkeletonSprite>(curtain);
    if (!switchSkeleton) // What cannot open would hide the battle for good.
        Tools::clearDisplayObject(curtain);
}

// Creates the curtain when needed. If that fails the battle goes on without one.
void PanelFight::showSwitch(const String& animation, double alpha)
{
    switchNew();
    if (!switchSkeleton)
        return;
    switchSkeleton->setAlpha(alpha);
    mapStage->setFirst(*switchSkeleton);
    switchSkeleton->playAnimation(animation);
}

// The first wave's curtain lets the scene show through at 0.7; later ones are opaque.
void PanelFight::switchStop() { showSwitch("move1", m_fight->currentScene == 0 ? kFirstCurtainAlpha : 1); }

void PanelFight::switchIn() { showSwitch("stand", m_fight->currentScene == 0 ? kFirstCurtainAlpha : 1); }

void PanelFight::switchOut() { showSwitch("move0", 1); }

void PanelFight::switchDelete()
{
    // The member is null before the curtain is cleared, so the next showSwitch makes a new one
    // instead of using a cleared sprite.
    if (const Ref<SkeletonSprite> curtain = std::exchange(switchSkeleton, nullptr))
        curtain->clear();
}

void PanelFight::startActionScene()
{
    // The title goes into infoSpr, which clearScene empties, so it can't linger into the next
    // wave.
    addFightEffect(titleOf(*m_fight), *infoSpr,
        Point { ModelFight::SCREEN_WIDTH / 2.0, ModelFight::SCREEN_HEIGHT * kTitleHeight });
    fightUi->nextScene();
}
