/*
 * Runs the start screen until the game module takes over. start() sets platform and screen values,
 * listens to stage events and loads music and pictures; checkAppAssetsCfg() then leads through an
 * optional channel logo to the game logo, the music and initLocalCfg(). loadCodeModule() opens the
 * main module, and moduleOpened() either hands it the collected state or falls back to an update.
 * Two phase flags decide whether the shell answers the back key and quit requests.
 */
#include "shell/MainShell.h"

#include "EmbeddedConfig.h"
#include "game/utils/ConfigFile.h"
#include "game/utils/FileUtil.h"
#include "platform/app/Loop.h"
#include "platform/file/Files.h"
#include "platform/file/Library.h"
#include "platform/native/Alert.h"
#include "platform/store/Store.h"
#include "shell/RemotingConnect.h"

namespace {

constexpr uint32_t kBackground = 0x181818;
constexpr double kChannelLogoMs = 2000;
constexpr double kMusicVolume = 0.8;
constexpr std::string_view kPictures = "app:/assets/start.lib", kMusic = "app:/assets/audio/main.mp3";

// Packs the first three bytes of a four-byte pixel, the first one highest: 24, 24, 24 gives
// 0x181818. A point beyond the right or bottom edge gives the default background.
uint32_t colorAt(const Bitmap& bitmap, int x, int y)
{
    if (x >= bitmap.width() || y >= bitmap.height())
        return kBackground;
    const uint8_t* const pixel = bitmap.row(y) + x * 4;
    return static_cast<uint32_t>(pixel[0] << 16 | pixel[1] << 8 | pixel[2]);
}

void centre(Node& node, Point screen)
{
    node.setPosition(std::trunc((screen.x - node.width()) / 2), std::trunc((screen.y - node.height()) / 2));
}

}

Value MainShell::embeddedConfig() { return readConfigFile(kEmbeddedConfig); }

MainShell::MainShell(Value config)
    : m_config(std::move(config))
    , m_serverAddress(setting("server_address"))
    , m_newVersion(setting("review_version"))
{
}

void MainShell::start()
{
    NativeLayer::instance().setBackground(kBackground);
    Application& application = Application::instance();
    application.setKeepAwake(true);
    // checkScreen() reads isWIN and listen() reads isAND, so the flags must be set before both.
    ConfigSys::checkPlatform(application.platformCode(), application.systemName());
    checkScreen();
    listen();
    loadResources();
}

void MainShell::checkScreen()
{
    Application& application = Application::instance();
    const Point device = application.screenSize();
    ConfigSys::checkIPad(device.x, device.y);
    ConfigSys::checkFontSize(device.x, device.y);
    Point shown = device;
    if (ConfigSys::isWIN) {
        const Value window = FileUtil::readXML("winCfg.xml", false, true)["cfg"];
        if (const double width = window["w"].toNumber(0), height = window["h"].toNumber(0);
            width > 0 && height > 0)
            application.setWindowSize(width, height);
        // An absent or empty server entry is false here and leaves the configured address in
        // place.
        if (const Value server = window["server"])
            m_serverAddress = server.toText();
        shown = application.windowSize();
        ConfigSys::checkFontSize(
            shown.x, shown.y); // Dialogs lie in the window, however large the desktop is.
    }
    const auto [designHeight, port] = ConfigSys::checkAdaptPixels(shown.x, shown.y);
    const Value viewPort = Value::record(
        { { "x", port.x }, { "y", port.y }, { "width", port.width }, { "height", port.height } });
    // Becomes the first argument of the game module. initGameLogo() also takes sh from it, so it
    // must be filled before a logo is shown.
    m_screen = Value::record({ { "sw", 640 }, { "sh", designHeight }, { "viewPort", viewPort },
        { "screenGap", port.x }, { "isIPad", ConfigSys::isIPad }, { "isIOS", ConfigSys::isIOS },
        { "isAND", ConfigSys::isAND }, { "isWIN", ConfigSys::isWIN },
        { "isNotFullScreenX", ConfigSys::isNotFullScreenX }, { "sys", application.platformCode() } });
}

void MainShell::listen()
{
    NativeSprite& stage = nativeStage();
    const auto hear = [this, &stage](std::string_view type, std::function<void(Event&)> heard) {
        stage.on(type, EventCallback(this, std::move(heard)));
    };
    hear(ConfigSys::EVENT_CHECK_UPDATE_SERVER_CFG, [this](Event& event) { checkAppAssetsCfg(&event); });
    hear(ConfigSys::EVENT_NET_ERROR, [this](Event& event) { show_netError(event.data); });
    hear(ConfigSys::NATIVE_STATUS_EXIT, [this](Event& event) { onNATIVE_STATUS_EXIT(event.data); });
    hear(ConfigSys::EVENT_SOUND_PLAY, [this](Event& event) { soundPlay(event.data["pos"].toNumber(0)); });
    // Here "play" asks for the position to be reported before the music stops; it starts nothing.
    hear(ConfigSys::EVENT_SOUND_STOP, [this](Event& event) { soundStop(event.data["play"].toBool()); });
    hear(ConfigSys::EVENT_SHOW_UPDATE_APP_DOWNLOAD,
        [this](Event& event) { show_updateFull(event.data.toText()); });
    hear(ConfigSys::EVENT_SHOW_UPDATE, [this](Event&) { show_update(); });
    hear(ConfigSys::EVENT_SHOW_UPDATE_PROGRESS, [this](Event&) { show_updateProgress(); });
    hear(ConfigSys::EVENT_STAGE_UPDATE_JSON_ASSETS, [this](Event&) { onSaveAndUpdateLockJSONCfg(); });
    stage.on(ConfigSys::EXIT_APP, this, &MainShell::quitAsked);
    if (ConfigSys::isAND)
        Application::instance().on(Application::kKeyDown, this, &MainShell::keyPressed);
}

void MainShell::loadResources()
{
    // Each step starts in the callback of the one before, and a failed load does not break the
    // chain: without music m_music stays unset and soundPlay() starts nothing, and missing
    // pictures are passed on as empty bytes. Music comes first because initGameLogo() plays it.
    m_tasks.own(Files::loadBytes(kMusic, { this, [this](std::optional<Bytes>& file) {
                                              if (file)
                                                  m_music = Sound::fromBytes("main", std::move(*file));
                                              m_tasks.own(Files::loadBytes(kPictures,
                                                  { this, [this](std::optional<Bytes>& pictures) {
                                                       m_tasks.own(ResourceLibrary::instance().load(
                                                           pictures ? std::move(*pictures) : Bytes(),
                                                           { this, [this](bool) { checkAppAssetsCfg(); } }));
                                                   } }));
                                          } }));
}

// Runs after the first loading and again whenever the stage event asks for it; the event itself is
// not used.
void MainShell::checkAppAssetsCfg(Event*)
{
    if (const Ref<Bitmap> icon = ResourceLibrary::instance().image("window_icon"))
        Application::instance().setIcon(*icon);
    m_isShellPhase = true;
    if (!parent()) // The game has cleared the stage.
        nativeStage().addChildAt(Ref<Node>(this), 0);
    NativeLayer::instance().setBackground(kBackground);
    initLogo();
}

// Logos

void MainShell::initLogo()
{
    // The channel logo needs a configured name and a picture. Once the game logo has been shown it
    // is skipped, so a later pass goes straight to the game logo.
    const Ref<Bitmap> picture = setting("pf_logo").empty() || m_isLogoShown
        ? nullptr
        : ResourceLibrary::instance().image("pf_logo");
    if (!picture) {
        initGameLogo();
        return;
    }
    m_channelLogo = make<Image>(Texture::fromBitmap(picture));
    centre(*m_channelLogo,
        ConfigSys::isWIN ? Application::instance().windowSize() : Application::instance().screenSize());
    addChild(m_channelLogo);
    NativeLayer::instance().setBackground(colorAt(*picture, 1, 1));
    m_tasks.own(Timer::once(kChannelLogoMs, { this, &MainShell::initGameLogo }));
}

void MainShell::clearLogo()
{
    // A logo already handed to the game is no longer held here, so this leaves it on the stage.
    for (Ref<Image>* logo : { &m_channelLogo, &m_gameLogo })
        if (const Ref<Image> old = std::exchange(*logo, nullptr))
            old->removeFromParent();
}

void MainShell::initGameLogo()
{
    clearLogo();
    NativeLayer::instance().setBackground(kBackground);
    const Point screen = Application::instance().windowSize();
    // Made even without a picture, since moduleOpened() passes it on.
    m_gameLogo = make<Image>();
    if (const Ref<Bitmap> picture = ResourceLibrary::instance().image("ui_main_logo"))
        m_gameLogo->setTexture(Texture::fromBitmap(picture));
    // Turns design units into window pixels: a window 1080 high with sh 960 gives 1.125.
    m_gameLogo->setScale(screen.y / m_screen["sh"].toNumber());
    centre(*m_gameLogo, screen);
    addChild(m_gameLogo);
    m_isLogoShown = true;
    soundPlay();
    initLocalCfg();
}

// Music

void MainShell::soundPlay(double positionMs)
{
    if (m_playing)
        m_playing->stop();
    // The music switch counts only for a start from 0; a resume at a later position ignores it.
    // The old channel is stopped even if nothing new starts.
    if (!m_music || (positionMs == 0 && !isMusicOn()))
        return;
    m_playing = m_music->play(positionMs, kMusicVolume);
    if (m_playing)
        m_playing->on(SoundChannel::kEnded, this, &MainShell::musicEnded);
}

void MainShell::soundStop(bool reportsPosition)
{
    if (!m_playing)
        return;
    // Reported before the stop; a listener can send the same pos back with EVENT_SOUND_PLAY to
    // resume there.
    if (reportsPosition)
        nativeStage().raise(
            ConfigSys::EVENT_STAGE_SET_MUSIC_POS, Value::record({ { "pos", m_playing->positionMs() } }));
    m_playing->stop();
}

void MainShell::musicEnded(Event&) { soundPlay(); }

String MainShell::getString(std::string_view key)
{
    const auto stored = Store::instance().get(key);
    return stored ? String(textOf(*stored)) : String();
}

// Leaving

void MainShell::exitApp() { nativeStage().raise(ConfigSys::EXIT_APP); }

// On phones the game answers this itself, once it runs.
void MainShell::quitAsked(Event&)
{
    // Outside the shell phase only Android leaves the answer to the game; iOS and desktop still
    // quit here.
    if (m_isShellPhase || !ConfigSys::isAND)
        Application::instance().quit();
}

void MainShell::keyPressed(Event& event)
{
    if (!m_isShellPhase || m_isGameStarted || static_cast<KeyEvent&>(event).code != KeyCode::Back)
        return;
    event.cancel();
    onNATIVE_STATUS_EXIT();
}

void MainShell::onNATIVE_STATUS_EXIT(const Value& data)
{
    // No data brings up the question, as does an error above 0; a record with error 0 or without
    // that field shows nothing.
    if (data.isNone() || data["error"].toInt() > 0)
        Alert::show("", text("nativeContent"),
            { { text("btnCancel"), {} }, { text("btn"), { this, &MainShell::exitApp } } });
}

// The main module

void MainShell::loadCodeModule()
{
    const String name = setting("code_main");
    // A module listed in the manifest under app:/ opens from there, any other from app storage.
    const bool isShipped = m_manifest.has("app:/" + name);
    m_tasks.own(
        Module::open((isShipped ? "app:/" : "app-storage:/") + name, { this, &MainShell::moduleOpened }));
}

void MainShell::moduleOpened(ModuleEntry entry)
{
    // m_hasUpdated keeps this from going round in circles: a copy that still fails after an update
    // takes the branch below, as does a shipped module.
    if (!entry && !m_hasUpdated && !m_manifest.has("app:/" + setting("code_main"))) {
        // A copy that came by an earlier update does not go with the program that was installed since.
        setCfgFile();
        onCheckServerUpdateCfg();
        return;
    }
    if (!entry) {
        // An installation that is made anew must not find the same copy again.
        Files::remove("app-storage:/" + setting("json_base_assets"));
        show_updateFull(m_clientSettings["app_update_download"][setting("pf")].toText());
        return;
    }
    // Set before entry() runs, so that keyPressed() and quitAsked() already treat the game as
    // running.
    m_isGameStarted = true;
    m_isShellPhase = false;
    RpcStaticCall::closeNet();
    // The module takes these by position, so the order must match what it expects. The stage goes
    // as a weak handle. The logo goes as an owning one because the shell gives up its reference
    // here; the music is shared, so soundPlay() still works afterwards.
    const std::array<Value, 9> arguments { m_screen, Value(&nativeStage()), m_config, m_manifest,
        m_newVersion, Value::owning(std::exchange(m_gameLogo, nullptr)), m_isUpdateApp, m_clientSettings,
        m_music ? Value::owning(m_music) : Value() };
    entry(arguments);
}
