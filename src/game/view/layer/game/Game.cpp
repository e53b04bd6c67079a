/*
 * Starts and ends the root of the display tree. Start-up registers the feature models, fills
 * ModelGame from the shell's and the embedded configuration, builds the loading screen and sets
 * off the asset and library loading, whose callbacks carry on from there. Clearing takes the
 * listeners off first, then closes the screens, then empties the player's data, and drops the
 * feature models last. Actions for the central command leave through send.
 */
#include "game/view/layer/game/Game.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/CommandManager.h"
#include "game/manager/DispatchManager.h"
#include "game/manager/ParticleManager.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_HtmlText.h"
#include "game/view/layer/barrage/BarrageLayer.h"
#include "game/view/layer/effect/EffectLayer.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/GuideLayer.h"
#include "game/view/layer/ui/UiLayer.h"
#include "platform/app/Loop.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"
#include "platform/display/Slices.h"
#include "platform/display/Stage.h"
#include "platform/file/Assets.h"
#include "platform/file/Files.h"
#include "platform/native/NativeLayer.h"
#include "platform/skeleton/SkeletonClock.h"

namespace {

constexpr double kRootAlpha = 0.99999;
constexpr double kTopHeight = 93, kBottomHeight = 120;
constexpr double kDim = 0.65;
const String kOfflineConfig = "assets/config/offline.amf3";
constexpr std::string_view kShellPanelRemoved = "TipUpdatePanel_remove";

}

// ModelGame has to exist before this constructor runs, as the size of m_dim is read from it. For
// the same reason m_game must stay declared ahead of m_dim.
Game::Game()
    : m_game(findModel<ModelGame>())
    , m_user(findModel<ModelUser>())
    , m_dim(make<Quad>(m_game->stageWidth, m_game->stageHeight, 0, kDim))
{
}

Game::~Game() = default;

Value Game::CONFIG_JSON()
{
    // Without the file the record still has its cfg key, with an empty value in it.
    auto file = Files::read(String(Tools::APP_DIR_STATIC) + kOfflineConfig);
    return Value::record({ { "cfg", file ? Value::bytes(std::move(*file)) : Value() } });
}

// init_cfg makes the asset manager that the logo and the queue of loadAssets go into, and the logo
// has to be in there before init_Bg asks for it by name.
void Game::initGameSet(const Ref<Texture>& logo)
{
    setAlpha(kRootAlpha);
    registerModels();
    init_cfg();
    if (logo)
        m_game->assetManager->addTexture(Config::UI_MAIN_LOGO, logo);
    init_Bg();
    init_Loading();
    loadAssets();
    loadLibraries();
    CommandManager::instance().registerServer(
        m_game->serverAddress + Config::S_GATEWAY + Config::S_TAG + m_game->reviewVersion,
        Config::S_INTERFACE);
    if (connectCommand)
        connectCommand(*this);
    DispatchManager::instance().registerListener(MainEvent::CHANGE_SERVICE, this, &Game::zoneChanged);
    NativeLayer::instance().root().on(kShellPanelRemoved, this, &Game::shellPanelRemoved);
    on("frame", this, &Game::frame);
}

void Game::init_cfg()
{
    ViewManager::instance().registerLayers(nullptr, this);
    m_game->assetManager = make<AssetManager>();
    m_game->bitmaps.clear(); // Those of the one that an earlier game in this run had.
    if (m_game->music)
        m_game->assetManager->addSound(Config::MUSIC_FIGHT_2, m_game->music);

    m_game->topHeight = kTopHeight;
    m_game->bottomHeight = kBottomHeight;
    // What the top and bottom heights leave over: a stage 1136 high gives 1136 - 93 - 120 = 923.
    m_game->centerHeight = m_game->stageHeight - kTopHeight - kBottomHeight;

    const Value shell = Tools::$configShell["static"];
    m_game->appVersion = Tools::$assetsData[shell["version_curr_key"]].toText();
    m_game->reviewVersion = shell["review_version"].toText();
    m_game->strings = Value::record();
    // Turned from a list into a record, so that a text is found by its id.
    for (const Value& item : m_game->embedConfig["string"]["item"].items())
        m_game->strings.set(item["id"], item["value"]);
    m_game->loadingTips.clear();
    for (const Value& item : m_game->embedConfig["loadingtips"]["item"].items())
        m_game->loadingTips.push_back(item["value"].toText());

    stage()->setShowsRate(m_game->isTest);
    if (const Value folder = m_game->embedConfig["loader"]["particle"]; folder)
        ParticleManager::instance().initLoad(Tools::$assetsData, { folder.toText() });
}

// closeWaitingScreens still looks up ModelFight, so unregisterModels has to come after it.
void Game::clear()
{
    DispatchManager::instance().unregisterListener(MainEvent::CHANGE_SERVICE, this, &Game::zoneChanged);
    DispatchManager::instance().unregisterListener(MainEvent::EXIT_GAME, this, &Game::EXIT_GAME);
    NativeLayer::instance().root().off(kShellPanelRemoved, EventCallback(this, &Game::shellPanelRemoved));
    m_game->isExitGame = true; // The next game in this run begins like one after a logout.
    closeWaitingScreens();
    Component::clear(); // The panels go while their models still stand.
    forgetPlayer();
    CommandManager::instance().unregister(*this);
    unregisterModels();
}

void Game::frame(Event&) { SkeletonClock::global().advanceByRealTime(); }

void Game::shellPanelRemoved(Event&) { ViewManager::instance().closeAlert(); }

// Without a central command the action is dropped silently.
void Game::send(std::string_view action)
{
    if (const Ref<CommandBase> central = command())
        central->viewDispatch(String(action), {});
}
