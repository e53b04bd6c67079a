/*
 * Builds the home screen and scrolls it. init() stacks the far layers, the ground and the scene.
 * The scene shifts itself to keep the player's figure in view, step() hands its x to the ground,
 * and the far layers move by a fraction of that. Touches on the ground become goals for the
 * figure. Calls from outside about buildings, the thief or the portrait are passed on to the
 * scene, so they need init() to have run.
 */
#include "game/view/panel/main/center/PanelCenter.h"

#include "game/base/Shorthand.h"
#include "game/data/ItemBuildData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/CommandManager.h"
#include "game/manager/DispatchManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/SkeletonManager.h"
#include "game/manager/SoundManager.h"
#include "game/manager/ViewManager.h"
#include "game/utils/BuiltInTextures.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/main/center/CommandCenter.h"
#include "game/view/panel/main/center/ItemBuild.h"
#include "game/view/panel/main/center/ItemRole.h"
#include "game/view/panel/main/center/MapScene.h"
#include "game/view/panel/main/center/RoleScene.h"
#include "platform/app/Application.h"
#include "platform/app/Clock.h"
#include "platform/display/Image.h"

namespace {

const bool isRegistered = registerPanel<PanelCenter>("PanelCenter");

// What the next screens open with and takes longest to decode: the campaign, the summons and the way into a
// battle. Workers do it while the player looks at the city.
constexpr const char* kNextPictures[] { Config::UI_BG_PVEMAP, "ui_bm_wagerbg1", "ui_bm_wagerbg2",
    "ui_bm_wagerbg3", "ui_bm_wagerbg4", Config::UI_BM_LOADING, Config::UI_FIGHT_END_BG };

constexpr double kTallSquare = 370, kShortSquare = 315;
constexpr double kTallHillsY = 100, kShortHillsY = 30, kRoofsLower = 230;
constexpr double kShortestStepMs = 10, kRestMs = 5000;
constexpr double kHandAboveGate = 135;

}

PanelCenter::PanelCenter() = default;
PanelCenter::~PanelCenter() = default;

void PanelCenter::init()
{
    CommandManager::instance().regsiter<CommandCenter>(*this);
    SoundManager::instance().playMusic(_gameModel->getSoundCfg()); // Home may be reached from the tower.
    for (const char* picture : kNextPictures)
        loadBuiltInTexture(picture, {});
    _gameModel->clearBitmap(); // Those that are still there count as just used, so they stay.
    SkeletonManager::instance().clearDargon();
    m_tidyAtMs = Clock::sinceStart() + kRestMs;
    // Children added later are drawn on top, so the farthest go in first.
    addFarLayers();
    // Set before the ground and the scene are made: MapScene sizes its area by it, and the walkers
    // copy it.
    _gameModel->sceneHeight = MapScene::isTallStage() ? kTallSquare : kShortSquare;
    m_ground = make<MapScene>();
    m_ground->setY(-_gameModel->topHeight);
    addChild(m_ground);
    m_scene = make<RoleScene>();
    // The scene's top lies on that of the walking area, so a figure's y runs from 0 to
    // sceneHeight.
    m_scene->setY(m_ground->y() + m_ground->getGrids().y());
    m_scene->onThiefBoxOpened = { this, &PanelCenter::sneakReward };
    addChild(m_scene);
    m_ground->setX(m_scene->x());
    placeFarLayers();
    on("frame", this, &PanelCenter::step);
    m_ground->on(TouchEvent::kType, this, &PanelCenter::groundTouched);

    command()->viewDispatch("showscreen", {});
    command()->viewDispatch("check_thief", {});
    DispatchManager::instance().registerListener(MainEvent::UPDATE_INIT_MENU, this, &PanelCenter::placeHand);
    announce(MainEvent::CHECK_GET_MSG);
    _guideModel->cityReached();
}

void PanelCenter::clear()
{
    // Otherwise the manager would go on calling placeHand() on a panel that has been cleared.
    DispatchManager::instance().unregisterListener(
        MainEvent::UPDATE_INIT_MENU, this, &PanelCenter::placeHand);
    off("frame");
    PanelBase::clear();
}

void PanelCenter::addFarLayers()
{
    // The divisor falls from 6 to 2 towards the viewer, so nearer layers move faster. The clouds
    // lie between the second and the third.
    addFarLayer(Config::UI_MAIN_FG, -_gameModel->topHeight, 6);
    addFarLayer(Config::UI_MAIN_LG, -_gameModel->topHeight, 5);
    Place::effectFrom(*this, "cloud");
    const double y = MapScene::isTallStage() ? kTallHillsY : kShortHillsY;
    addFarLayer(Config::UI_MAIN_MG, y, 4);
    addFarLayer(Config::UI_MAIN_TG, y + kRoofsLower, 2);
}

void PanelCenter::addFarLayer(const char* picture, double y, int distance)
{
    m_farLayers.push_back({ Tools::getImage(picture, 0, y), distance });
    addChild(m_farLayers.back().picture);
}

void PanelCenter::placeFarLayers()
{
    // With the ground at -700, a layer of distance 6 stands at -116 and one of distance 2 at -350.
    for (const FarLayer& layer : m_farLayers)
        layer.picture->setX(std::trunc(m_ground->x() / layer.distance));
}

void PanelCenter::step(Event&)
{
    // Figures go a fixed length per step, so this also limits their speed. At 120 frames a second,
    // 8.3 ms apart, about every second frame makes a step.
    if (Clock::sinceStart() - m_steppedMs < kShortestStepMs)
        return;
    m_scene->update();
    placeFarLayers();
    m_ground->setX(m_scene->x());
    m_steppedMs = Clock::sinceStart();
    tidyAtRest();
}

// The login and each battle leave gaps in the heap. They are handed back when no screen waits for it.
void PanelCenter::tidyAtRest()
{
    if (!m_tidyAtMs)
        return;
    // While checkScene() holds, the moment moves 5 seconds ahead. Once the memory is released,
    // m_tidyAtMs stays empty until the next init().
    if (ViewManager::instance().checkScene()) {
        m_tidyAtMs = Clock::sinceStart() + kRestMs;
    } else if (Clock::sinceStart() >= *m_tidyAtMs) {
        m_tidyAtMs.reset();
        Application::instance().releaseMemory();
    }
}

void PanelCenter::groundTouched(Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*m_ground);
    if (!touch || touch->isBrokenOff)
        return;
    // Goals are in the scene's coordinates. Those outside are brought to the nearest edge: an x of
    // -30 becomes 0.
    const Point at = touch->position(*m_scene);
    const double x = std::clamp(at.x, 0.0, _gameModel->sceneWidth);
    const double y = std::clamp(at.y, 0.0, _gameModel->sceneHeight);
    // Dragging leads the figure along without a ring; lifting the finger sets the last goal with
    // one, unless a guide is running.
    if (touch->phase == TouchPhase::Began)
        announce(MainEvent::SHOW_BOTTOMMENU, Value::record({ { "tag", -1 } }));
    else if (touch->phase == TouchPhase::Moved)
        m_scene->moveTo(x, y, RoleScene::Marker::Hidden);
    else if (touch->phase == TouchPhase::Ended && !_guideModel->isGuide())
        m_scene->moveTo(x, y, RoleScene::Marker::Shown);
}

void PanelCenter::placeHand(const Value& data)
{
    // The hand is placed in the coordinates of the gate's parent. If there is no gate yet, it is
    // hidden, just as it is outside the hand guide.
    const ItemBuild* const gate = m_scene->getBuild(ItemBuild::kGate);
    if (gate && _guideModel->isHandGuide())
        _guideModel->showHandGuide(
            gate->parent(), gate->x(), gate->y() - kHandAboveGate, data["tag"].toBool());
    else
        _guideModel->hideHandGuide();
}

void PanelCenter::initBuild(std::vector<Ref<ItemBuildData>> list) { m_scene->initBuild(std::move(list)); }

void PanelCenter::updateBuild(const Ref<ItemBuildData>& record) { m_scene->updateBuild(record); }

void PanelCenter::addSceneGuide() { m_scene->addSceneGuide(); }

void PanelCenter::addSneak() { m_scene->addSneak(); }

void PanelCenter::addSneakReward() { m_scene->addSneakReward(); }

// Also runs when the scene reports that the thief's box was opened; the claim itself is left to
// the command.
void PanelCenter::sneakReward() { command()->viewDispatch("thief", {}); }

void PanelCenter::updateRole() { m_scene->avatar().setSkin(userModel().getPortraitId()); }

void PanelCenter::updateRoleName() { m_scene->showName(Config::COLOR_YELLOW); }
