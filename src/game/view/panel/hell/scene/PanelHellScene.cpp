/*
 * Leads the player through a room as a chain of steps. nextMap shows the room kept in the model,
 * createUser places the figure where the run stands, showEventPanel offers the event, and after
 * the result the figure walks to the middle, where the arrows appear. Each walk or wait names the
 * step that follows it, so control passes from callback to callback, and m_state tells which input
 * counts meanwhile. Leaving by a corner ends in makeNextMap, which sends the next room and waits
 * until nextMap or jumpNextMap is called.
 */
#include "game/view/panel/hell/scene/PanelHellScene.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/SoundManager.h"
#include "game/manager/TimeManager.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/ItemAvatar.h"
#include "game/view/control/Place.h"
#include "game/view/control/Popups.h"
#include "game/view/control/Strip.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/hell/ModelHellScene.h"
#include "game/view/panel/hell/scene/CommandHellScene.h"
#include "game/view/panel/hell/scene/HellBoard.h"
#include "game/view/panel/hell/scene/PanelHellSceneOperate.h"
#include "game/view/panel/hell/scene/ServerHellScene.h"
#include "platform/app/Application.h"
#include "platform/app/Random.h"
#include "platform/display/Quad.h"

namespace {

const bool isRegistered
    = registerPanel<PanelHellScene>("PanelHellScene", { .hidesMenu = true, .hidesHome = true });

using Model = ModelHellScene;
using Operate = PanelHellSceneOperate;

constexpr std::string_view kTick = "hellScene_timetick";
constexpr int kLeastSilence = 15, kAmbientSounds = 4;
constexpr double kWalkInSeconds = 0.5, kToCentreSeconds = 0.3, kWalkOutSeconds = 0.8;
constexpr double kEntryShare = 0.8; // Of the entry effect, before the figure shows.

constexpr Point kTitle { 320, 50 };
constexpr Rect kFloorBar { 348, 31, 90, 38 }, kClose { 556, 14, 72, 72 };
constexpr double kFloorBarEnd = 19, kFloorScale = 1.2;
constexpr int kFloorSize = 25;

}

PanelHellScene::PanelHellScene()
    : m_run(model<Model>())
{
}

PanelHellScene::~PanelHellScene() = default;

void PanelHellScene::init()
{
    // Has to come before makeNextMap, which sends its step through this command.
    CommandManager::instance().regsiter<CommandHellScene, ServerHellScene>(*this);
    // Ground and way out stand from the start, as the server may refuse the first step.
    initScreen({}, 0);
    m_board = make<HellBoard>();
    addChild(m_board);
    // Starts fully transparent; nextMap sets the alpha of the floor. It lies above the board but
    // below the title and dialogs, which are added later and stay bright.
    m_darkness = Tools::getQuad(numberToInt(width()), numberToInt(height()), 0, 0, 0, 0);
    addChild(m_darkness);
    setClip(make<ClipRect>(0, 0, width(), height()));
    _close = Place::button(*this, "", "ui_bg_close_0000", kClose, { this, [this] { leave(); } });
    _close->name = "close";

    // Three ways to start: a jump and a new run (floor 0) only send a step and leave title and
    // dialogs to a later initView, while a run that already has a room shows it at once. The
    // exchange uses up the jump, so the next panel does not repeat it.
    if (std::exchange(m_run.isJump, false)) {
        makeNextMap(CommandHellScene::JUMP_EVENT, 0);
    } else if (m_run.currentFloor == 0) {
        m_run.isFirstGo = true;
        makeNextMap(CommandHellScene::INIT_CHANG_STAGE, 0);
    } else {
        // In this order, as nextMap does nothing until initView has run.
        initView();
        nextMap();
    }
}

void PanelHellScene::clear()
{
    // Set first, so that a walk or a reply which still arrives during or after the teardown finds
    // it and stops.
    m_isClosed = true;
    removeTweensOf(*m_board);
    m_listeners.clear();
    TimeManager::instance().unregister(kTick);
    // Null when the panel is closed before initView.
    if (m_operate)
        m_operate->destroy();
    PanelBase::clear();
}

void PanelHellScene::close_Click(Event&) { leave(); }

void PanelHellScene::leave(const Value&)
{
    closePanel(className());
    SoundManager::instance().playMusic(gameModel().getSoundCfg());
}

void PanelHellScene::initView()
{
    if (m_isClosed || std::exchange(m_isBuilt, true))
        return;
    addTitle();
    m_operate = make<Operate>();
    addChild(m_operate);
    resetClose();
    SoundManager::instance().playMusic("hell");
    Operate::advanceTutorial();

    // The events are numbered in the order of kWaysOut, so its first entry must be the one for
    // corner 1. Each handler captures its own number.
    for (int corner = 1; const std::string_view event : Operate::kWaysOut)
        m_listeners.add(event, { this, [this, corner = corner++](const Value&) { walkOut(corner); } });
    m_listeners.add(MainEvent::HELL_PASS, { this, &PanelHellScene::leave });
    m_listeners.add(MainEvent::CLOSE_REWARD, { this, &PanelHellScene::rewardClosed });
    TimeManager::instance().registerTick(kTick, { this, &PanelHellScene::tick });
}

void PanelHellScene::addTitle()
{
    Place::picture(*this, Config::UI_BG_HELL_TITLE, kTitle);
    placeStrip(*this, "ui_bg_text1_", kFloorBarEnd, kFloorBar);
    // The box is divided by the scale that the label gets afterwards: 90 / 1.2 = 75 wide, which
    // shows as 90 again.
    m_floor = Place::label(*this, "",
        { kFloorBar.x, kFloorBar.y, kFloorBar.width / kFloorScale, kFloorBar.height / kFloorScale },
        { .size = kFloorSize, .align = "center" });
    m_floor->setFontName(Config::FONT_BITMAP);
    m_floor->setScale(kFloorScale);
}

// One step waits at a time. The board is its owner, which is why nextMap and clear call
// removeTweensOf on the board.
void PanelHellScene::later(double seconds, Callback<void()> step)
{
    if (m_pending)
        m_pending->cancel();
    m_pending = delayedCall(seconds, std::move(step), { .owner = m_board.get() });
}

// With nothing to show no window opens, and none will close.
void PanelHellScene::showGains(const Value& gains, Step next)
{
    if (!gains.isEmpty())
        showRewardWindow(gains);
    // Asks for the window itself and not for the gains: while one is open the next step waits for
    // CLOSE_REWARD, otherwise it runs now.
    if (ViewManager::instance().exisit("PanelReward"))
        m_afterReward = next;
    else
        (this->*next)();
}

void PanelHellScene::rewardClosed(const Value&)
{
    // Emptied before the call, so a second closing does nothing and the step itself may set a new
    // one.
    if (const Step next = std::exchange(m_afterReward, nullptr))
        (this->*next)();
}

void PanelHellScene::tick(int second)
{
    // The first tick only sets a time. Later ones play one of "hellbg1" to "hellbg4" when that
    // time is reached and set the next 15 to 29 seconds ahead. While the application is inactive
    // the sound is left out, but the timing goes on.
    if (m_soundSecond && second < *m_soundSecond)
        return;
    if (m_soundSecond && Application::instance().isActive())
        SoundManager::instance().playSound(
            "hellbg" + std::to_string(numberToInt(kAmbientSounds * randomUnit()) + 1));
    m_soundSecond = second + numberToInt(kLeastSilence * (1 + randomUnit()));
}

// Rooms

void PanelHellScene::makeNextMap(const char* action, int leftBy)
{
    const HellMap next = HellMap::makeNext(m_run, leftBy);
    // The model has the new entry before the step is sent, so nextMap does not take the position
    // in the old room for one in the new.
    setCurrentPosition(next.initPosition);
    m_state = State::Waiting;
    command()->viewDispatch(action, Value::record({ { "pos", next.getWriteMapData() } }));
}

void PanelHellScene::jumpNextMap(const Value& rewards)
{
    initView();
    m_floor->setText(std::to_string(m_run.currentFloor));
    showGains(rewards, &PanelHellScene::nextMap);
}

void PanelHellScene::nextMap()
{
    if (m_isClosed || !m_isBuilt)
        return;
    m_state = State::Placing;
    // A reward step or delayed step left from the last room would otherwise act on this one.
    m_afterReward = nullptr;
    removeTweensOf(*m_board);
    m_operate->hideAll();
    m_map = HellMap::read(m_run.currentMapStr);
    // The model's position may be that in another room, or of another player.
    if (m_run.eventIsComplete)
        setCurrentPosition(Model::POSITION_CENTER);
    else if (m_run.currentPosition == Model::halfwayOf(m_map.entry()))
        setCurrentPosition(m_run.currentPosition);
    else
        setCurrentPosition(m_map.initPosition);

    m_floor->setText(std::to_string(m_run.currentFloor));
    // Each floor's row in "stage_map" holds the ornament kinds at 0, read by HellMap, and this
    // alpha at 1.
    m_darkness->setAlpha(_gameModel->cfg_Hell["stage_map"][m_run.currentFloor][1].toNumber(0));
    m_board->showRoom(m_map, m_run.currentEventType() == Operate::EVENT_BATTLE);
    if (m_run.eventIsComplete)
        m_board->closeFence();
    else
        addCentreItem();

    if (std::exchange(m_run.isFirstGo, false)) {
        m_board->addFlash(Config::EFFECT_HELL_ENTER, m_map.initPosition);
        // An entry effect of 2 seconds would bring the figure in after 1.6.
        later(kEntryShare * effectSeconds(Config::EFFECT_HELL_ENTER), { this, &PanelHellScene::createUser });
    } else {
        createUser();
    }
}

// Walking

void PanelHellScene::setCurrentPosition(const String& position)
{
    m_currentPosition = position;
    // Also written to the model, which outlives the panel, so that a panel made anew can go on
    // from the same place.
    m_run.currentPosition = m_currentPosition;
}

void PanelHellScene::createUser()
{
    // The figure has to stand before walk is called, which uses it without a check.
    m_board->placeUser(userModel().getPortraitId(), m_currentPosition);
    const String halfway = Model::halfwayOf(m_map.entry());
    if (m_currentPosition == Model::POSITION_CENTER)
        showArrows();
    else if (m_currentPosition == halfway)
        showEventPanel();
    else
        walk(State::WalkingIn, kWalkInSeconds, halfway, &PanelHellScene::showEventPanel);
}

// The state changes at the start and the position only on arrival, so a walk that is broken off
// leaves the position from which it began.
void PanelHellScene::walk(State state, double seconds, const String& goal, Step onArrival)
{
    m_state = state;
    const auto arrive = [this, goal, onArrival] {
        if (m_isClosed)
            return;
        setCurrentPosition(goal);
        (this->*onArrival)();
    };
    HellBoard::avatarMoveTo(*m_board->user(), seconds, *Model::getRolePositionPoint(goal), { this, arrive });
}

void PanelHellScene::walkToCentre()
{
    walk(State::WalkingToCentre, kToCentreSeconds, Model::POSITION_CENTER, &PanelHellScene::showArrows);
}

void PanelHellScene::showArrows()
{
    m_state = State::Choosing;
    m_operate->showArrow(Model::getArrowShowType(m_map.initPosition, m_map.currentRoad));
}

void PanelHellScene::walkOut(int corner)
{
    // Arrow events count only while a choice is open; one that comes during a walk or while
    // waiting is ignored.
    if (m_state == State::Choosing)
        walk(State::WalkingOut, kWalkOutSeconds, Model::positionOf(corner), &PanelHellScene::cornerReached);
}

void PanelHellScene::cornerReached()
{
    // The battle is the last event of a floor, so leaving its room asks for the next floor, and
    // leaving any other for the next event.
    const bool isFloorOver = m_run.currentEventType() == Operate::EVENT_BATTLE;
    makeNextMap(isFloorOver ? CommandHellScene::CHANG_STAGE : CommandHellScene::CHANG_EVENT,
        Model::cornerOf(m_currentPosition));
}
