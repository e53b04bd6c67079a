/*
 * Takes the game from the shell's hand-off to a running display tree, then follows the application
 * into and out of the background. init() keeps what the shell gave, and from there each step is
 * started by the callback of the one before: configuration, messages, channel login, display tree,
 * root. A failed load raises an event that carries a function to run that step again. m_load owns
 * the loads, and m_stage stays null until the login is done; a new start ends both first.
 */
#include "game/Main.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/CommandManager.h"
#include "game/manager/ModelManager.h"
#include "game/manager/SoundManager.h"
#include "game/manager/ViewManager.h"
#include "game/pf/PlatformFactory.h"
#include "game/utils/ConfigFile.h"
#include "game/utils/EventUtils.h"
#include "game/utils/LocalStore.h"
#include "game/utils/NotificationsIOS.h"
#include "game/utils/OSUtil.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/Game.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/app/Application.h"
#include "platform/display/Stage.h"
#include "platform/file/Files.h"
#include "platform/file/Library.h"
#include "platform/value/Json.h"
#include "shell/ConfigSys.h"

namespace {

// The stage is this wide in its own units whatever the screen, and the viewport scales it: one
// that is 1280 wide shows it at twice the size.
constexpr double kDesignWidth = 640;

}

Main& Main::instance()
{
    // One object serves each hand-off, so a second game meets the fields of the first.
    static const Ref<Main> instance = make<Main>();
    return *instance;
}

void Main::enter(std::span<const Value> arguments)
{
    // Positions past the end read as an empty value, so a shell that passes fewer arguments still
    // gets through. Only the stage is asserted.
    const auto argument = [&](size_t index) { return index < arguments.size() ? arguments[index] : Value(); };
    const auto stage = argument(1).as<NativeSprite>();
    assert(stage);
    instance().init(argument(0), *stage, argument(2), argument(3), argument(4).toText(),
        argument(5).as<Image>(), argument(6).toBool(), argument(7), argument(8).as<Sound>());
}

void Main::init(const Value& screen, NativeSprite& stage, const Value& shellConfig, const Value& manifest,
    const String& newVersion, Ref<Image> logo, bool isUpdateApp, const Value& clientSettings,
    Ref<Sound> music)
{
    // Comes first, as loads of the earlier game could otherwise report into the fields that are
    // set below.
    endEarlierGame();
    m_nativeStage = &stage;
    m_logo = std::move(logo);
    m_isUpdateApp = isUpdateApp;
    m_isTest = shellConfig["static"]["istest"].toInt() > 0;
    const Value port = screen["viewPort"];
    m_viewport = { port["x"].toNumber(0), port["y"].toNumber(0), port["width"].toNumber(0),
        port["height"].toNumber(0) };

    ModelManager& models = ModelManager::instance();
    models.registerModel<ModelGame>();
    models.registerModel<ModelUser>();
    m_game = models.getModel<ModelGame>();
    m_game->name = shellConfig["static"]["name"].toText();
    m_game->cfgLocalVersion = newVersion;
    m_game->music = std::move(music);
    fillModel(screen, clientSettings);
    // Needs the platform flags from fillModel() and also hands on m_isTest, so both are set by
    // now.
    if (m_game->isIOS)
        askDevice();
    addSideBars();
    // Must be set before loadConfig(), which looks up the configuration's path in the shell's
    // settings.
    Tools::$assetsData = manifest;
    Tools::$configShell = shellConfig;

    stage.on(ConfigSys::EVENT_STAGE_SET_MUSIC_POS, this, &Main::musicPositionGiven);
    if (m_game->isAND)
        stage.on(ConfigSys::EXIT_APP, this, &Main::quitAsked);
    loadConfig();
}

// The shell can start the game again in the same run.
void Main::endEarlierGame()
{
    m_load.cancelAll();
    CommandManager::instance().unregisterServer();
    // The field is emptied before the disposal, so handlers that test m_stage find none while the
    // old tree comes down. On the first start it is null and nothing more is done.
    const Ref<Stage> stage = std::exchange(m_stage, nullptr);
    if (!stage)
        return;
    ViewManager::instance().closeAlertAll();
    ViewManager::instance().clear();
    stage->dispose(); // Its root unregisters the feature models and the central command.
    // NetConnect::restartGame() may have set the current stage to null already, and a different
    // current stage is left alone.
    if (stage == Stage::current())
        Stage::setCurrent(nullptr);
}

void Main::fillModel(const Value& screen, const Value& clientSettings)
{
    m_game->isWIN = screen["isWIN"].toBool();
    m_game->isAND = screen["isAND"].toBool();
    m_game->isIOS = screen["isIOS"].toBool();
    m_game->isPad = screen["isIPad"].toBool();
    m_game->cfg_Client = clientSettings;
    m_game->stageWidth = kDesignWidth;
    // The width is fixed and only the height follows the screen; without a height from the shell
    // the stage is 640 by 960.
    m_game->stageHeight = screen["sh"].toNumber(960);
}

void Main::askDevice()
{
    m_game->mDeviceMAC = "";
    if (const auto device = HostService::find("advertising id"))
        m_game->mDeviceIDFA = device->call("identifier").toText();
    NotificationsIOS& notifications = NotificationsIOS::getInstance();
    notifications.init(m_isTest);
    // The listener is in place before subFun(), so that a token that comes at once is not missed.
    notifications.on(NotificationsIOS::EVENT_TOKEN,
        { this, [this](Event& event) {
             m_game->notificationsIOS_token = static_cast<EventUtils&>(event).mData["tokenId"].toText();
         } });
    notifications.subFun();
}

// The screen is wider than the game.
void Main::addSideBars()
{
    // A viewport that starts at the window's left edge leaves no room for bars, so the picture is
    // not even looked up.
    const Ref<Bitmap> picture = m_viewport.x > 0 ? ResourceLibrary::instance().image("side_bar") : nullptr;
    if (!picture)
        return;
    const auto texture = Texture::fromBitmap(picture);
    const Point window = Application::instance().windowSize();
    for (const bool isLeft : { true, false }) {
        const auto bar = make<Image>(texture);
        bar->name = isLeft ? "side_bar_left" : "side_bar_right";
        bar->setWidth(m_viewport.x);
        bar->setHeight(window.y);
        // The left bar is mirrored, so it reaches leftwards from its position. In a window 1000
        // wide with the viewport at 180 it covers 180 down to 0, and the right one covers 820 to
        // 1000.
        bar->setX(isLeft ? m_viewport.x : window.x - m_viewport.x);
        if (isLeft)
            bar->setScaleX(-bar->scaleX());
        bar->setTouchable(false);
        m_nativeStage->addChild(bar);
    }
}

// The steps of the start. Each waits for the one before.

String Main::configAddress() const
{
    // Off mobile, a config.xml on the desktop goes before the one that the shell names. A folder
    // that cannot be listed counts as empty.
    if (!OSUtil::isMobile()) {
        const auto files = Files::list("desktop:/");
        for (const Files::Entry& file : files ? *files : std::vector<Files::Entry>())
            if (file.name == "config.xml")
                return file.address;
    }
    return Tools::getAssetsPath(Tools::$configShell["cfg"]["config"].toText());
}

// The address is worked out anew at each try, so a retry also finds a desktop file that was put
// there meanwhile.
void Main::loadConfig() { m_load.own(Files::loadText(configAddress(), { this, &Main::configLoaded })); }

void Main::configLoaded(std::optional<String>& text)
{
    // A failed load becomes an empty value, so it ends in the same retry as a text without the
    // "game" part.
    const Value config = text ? readConfigFile(*text) : Value();
    if (!config["game"]) {
        offerRetry(&Main::loadConfig);
        return;
    }
    m_game->setEmbedConfig(config);
    // For an application that must be replaced the start ends here: no later step is called.
    if (m_isUpdateApp)
        showReinstall();
    else
        loadMessages();
}

void Main::showReinstall()
{
    if (const Value page = m_game->cfg_Client["app_update_download"][m_game->pf]) {
        MainEvent event(MainEvent::EVENT_SHOW_UPDATE_APP_DOWNLOAD, false, false, page);
        m_nativeStage->raise(event);
    }
}

void Main::loadMessages()
{
    const String address = Tools::getAssetsPath(Tools::$configShell["cfg"]["config_msg"].toText());
    m_load.own(Files::loadText(address, { this, &Main::messagesLoaded }));
}

void Main::messagesLoaded(std::optional<String>& text)
{
    // Text that is not JSON becomes an empty value and fails the test below, as does JSON that is
    // a list or a number.
    const Value messages = text ? readJson(*text).value_or(Value()) : Value();
    if (!messages.isRecord()) {
        offerRetry(&Main::loadMessages);
        return;
    }
    m_game->returnMsg = messages;
    initLogin();
}

// The shell's notice needs no text of the game.
void Main::offerRetry(void (Main::*step)())
{
    // The step is wrapped as a function for whoever shows the notice. Nothing is loaded again
    // until it is called.
    const Value retry = asFunction([this, step] { (this->*step)(); });
    MainEvent event(MainEvent::EVENT_NET_ERROR, false, false, Value::record({ { "fun", retry } }));
    m_nativeStage->raise(event);
}

void Main::initLogin()
{
    LocalStore::serverPrefix = m_game->serverAddress + "|" + m_game->pf;
    // With a channel the display tree waits for the login's callback; without one it starts at
    // once.
    if (EX_LOCAL* const channel = PlatformFactory::instance().getExtension())
        channel->login({ this, &Main::game_InitLogin });
    else
        game_InitLogin(); // The central command reports the missing channel on the game's own screen.
}

void Main::game_InitLogin()
{
    m_stage = make<Stage>(kDesignWidth, m_game->stageHeight);
    m_stage->setViewport(m_viewport);
    m_stage->setShowsRate(m_isTest);
    // The factory, the listener and the current stage are all set before start(), so the root
    // finds them however early it is made.
    m_stage->setRootFactory([] { return make<Game>(); });
    m_stage->on("root_created", this, &Main::rootCreated);
    Stage::setCurrent(m_stage);
    m_stage->start();

    tellAnalytics("start");
    Application& application = Application::instance();
    application.setKeepAwake(true);
    application.on(Application::kActivated, this, &Main::activated);
    application.on(Application::kDeactivated, this, &Main::deactivated);
    // On iOS no key handler is added. keyPressed() itself tells Android from the desktop.
    if (m_game->isWIN || m_game->isAND)
        application.on(Application::kKeyDown, this, &Main::keyPressed);
}

void Main::rootCreated(Event&)
{
    m_stage->off("root_created");
    // This reference keeps the picture alive after it has left its parent, until the game's root
    // has been given the texture. Without a logo the root gets null.
    const Ref<Image> logo = std::exchange(m_logo, nullptr);
    if (logo)
        logo->removeFromParent();
    refCast<Game>(Ref(m_stage->root()))->initGameSet(logo ? logo->texture() : nullptr);
}

// The application's life

void Main::activated(Event&)
{
    // After NetConnect::restartGame() m_stage can still hold a stage that was disposed. It is no
    // longer the current one, so it is not started again.
    if (m_stage && m_stage == Stage::current())
        m_stage->start();
    SoundManager& sounds = SoundManager::instance();
    sounds.goon();
    if (EX_LOCAL* const channel = PlatformFactory::instance().getExtension())
        channel->start();
    // With music switched off the shell is told to stop it. With music on but none there it is
    // asked to play from the kept position, and in the remaining case no event is sent.
    if (!sounds.isMusic())
        m_nativeStage->raise(ConfigSys::EVENT_SOUND_STOP);
    else if (!sounds.isMusicExisit())
        m_nativeStage->raise(
            ConfigSys::EVENT_SOUND_PLAY, Value::record({ { "pos", sounds.getMainMusicPos() } }));
    tellAnalytics("start");
}

void Main::deactivated(Event&)
{
    if (m_stage)
        m_stage->stop();
    SoundManager::instance().pause();
    if (EX_LOCAL* const channel = PlatformFactory::instance().getExtension())
        channel->stop();
    // Sent whether or not music is on; activated() asks for it again where it is wanted.
    m_nativeStage->raise(ConfigSys::EVENT_SOUND_STOP);
    tellAnalytics("stop");
}

void Main::tellAnalytics(const char* operation)
{
    // Where isStoreOfIos() does not hold, or the host has no such service, both "start" and "stop"
    // are dropped.
    const auto analytics = PlatformFactory::isStoreOfIos() ? HostService::find("analytics") : nullptr;
    if (analytics)
        analytics->call(operation,
            Value::record(
                { { "key", m_game->embedConfig["game"]["analytics"] }, { "channel", m_game->pf } }));
}

void Main::musicPositionGiven(Event& event)
{
    // An event without a position leaves the last known one as it is.
    if (const Value position = event.data["pos"])
        m_game->musicPosition = position.toNumber();
}

void Main::quitAsked(Event&)
{
    // The channel is told first, while the application still runs.
    if (EX_LOCAL* const channel = PlatformFactory::instance().getExtension())
        channel->exit();
    Application::instance().quit();
}
