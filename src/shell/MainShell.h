#pragma once

#include "game/utils/LoaderNetAssets.h"
#include "platform/display/Image.h"
#include "platform/file/FolderLock.h"
#include "platform/file/Module.h"
#include "platform/native/NativeLayer.h"
#include "platform/sound/Sound.h"
#include "platform/value/Scope.h"
#include "shell/ConfigSys.h"
#include "shell/TipUpdatePanel.h"

// What runs first: shows the logo, brings the game's files up to date and opens the main module. It stays for
// the whole run to play the start music and to show notices that need no text of the game.
class MainShell final : public NativeSprite {
public:
    explicit MainShell(Value config); // The shell configuration as records.
    static Value embeddedConfig();

    void start(); // Once, on the native stage.
    void exitApp();
    void checkAppAssetsCfg(Event* event = nullptr); // The first step, and the way back in.

    static String getString(std::string_view key); // From the encrypted store.

    // Manifest and update: MainShellUpdate.cpp
    void initLocalCfg();
    void onCheckServerUpdateCfg();
    void reService(const Value& reply);
    void checkStartUpdateSpace();
    void startUpdate();
    void checkAssets();
    String onSaveAndUpdateLockJSONCfg(); // The error, as FileUtil gives it.
    static double versionFormate(const String& version); // NaN for what is no version.
    String formateProgressData(int finished, int count, double bytesLoaded, double bytesTotal) const;
    static String formateSize(double megabytes); // At most three decimals, cut.

    // Dialogs: MainShellDialogs.cpp
    void show_update();
    void show_spaceError();
    void show_updateProgress();
    void show_updateEnd();
    void show_updateError();
    void show_netError(const Value& texts = {});
    void show_updateFull(const String& page);
    void openPfDownLoadURL(const String& page);

    std::string_view typeName() const override { return "shell"; }

private:
    void checkScreen();
    void listen();
    void loadResources();
    void initLogo();
    void initGameLogo();
    void clearLogo();
    void soundPlay(double positionMs = 0);
    void soundStop(bool reportsPosition);
    void musicEnded(Event& event);
    bool isMusicOn() const { return getString("music") != "0"; }

    void keyPressed(Event& event);
    void quitAsked(Event& event);
    void onNATIVE_STATUS_EXIT(const Value& data = {});

    void setCfgFile();
    void queryFailed(const Value& reason = {});
    void claimIncoming(); // A folder for the files of this update.
    void fileLoaded(LoaderNetAssets::Request& request);
    bool saveFile(const String& path, const Bytes& content);
    void fileFailed();
    void loadCodeModule();
    void moduleOpened(ModuleEntry entry);

    String text(std::string_view key) const { return m_config["error"][key].toText(); }
    String setting(std::string_view key) const { return m_config["static"][key].toText(); }
    NativeSprite& nativeStage() const { return NativeLayer::instance().root(); }
    Ref<TipUpdatePanel> open(std::string_view title, const String& content, std::string_view button,
        Callback<void()> click, double gapY = 5);

    const Value m_config;
    Value m_screen; // The screen configuration.
    String m_serverAddress;

    Ref<Image> m_channelLogo, m_gameLogo;
    Ref<Sound> m_music;
    Ref<SoundChannel> m_playing; // Kept after a stop.
    Scope m_tasks;

    Value m_manifest;
    String m_newVersion;
    Value m_clientSettings;
    bool m_isUpdateApp = false;

    Value m_updateList; // Path to [version, KB, digest].
    std::vector<String> m_paths, m_addresses;
    double m_totalKb = 0;
    String m_incoming; // Address of the folder that gathers the files.
    std::unique_ptr<FolderLock> m_incomingLock;
    bool m_hasUpdated = false; // In this run.
    bool m_lacksSpace = false; // The disk was full in the middle; the update goes on from there.
    Ref<TipUpdatePanel> m_progress, m_reinstall;

    bool m_isLogoShown = false;
    bool m_isShellPhase = true;
    bool m_isGameStarted = false;
};
