#pragma once

#include "platform/display/Image.h"
#include "platform/native/NativeNodes.h"
#include "platform/sound/Sound.h"
#include "platform/value/Scope.h"

class ModelGame;
class Stage;

// The main module's entry: takes over from the shell, reads the configuration, lets the channel log in,
// starts the display tree with the game's root, and then answers the application's coming and going.
class Main final : public Object {
public:
    static Main& instance();

    // What the module exports. The shell calls it at each hand-off with the arguments of init().
    static void enter(std::span<const Value> arguments);

    void init(const Value& screen, NativeSprite& stage, const Value& shellConfig, const Value& manifest,
        const String& newVersion, Ref<Image> logo, bool isUpdateApp, const Value& clientSettings,
        Ref<Sound> music);
    void game_InitLogin(); // Starts the display tree.

private:
    void endEarlierGame();
    void fillModel(const Value& screen, const Value& clientSettings);
    void askDevice();
    void addSideBars();
    String configAddress() const;

    void loadConfig();
    void configLoaded(std::optional<String>& text);
    void showReinstall();
    void loadMessages();
    void messagesLoaded(std::optional<String>& text);
    void offerRetry(void (Main::*step)());
    void initLogin();

    void rootCreated(Event& event);
    void activated(Event& event);
    void deactivated(Event& event);
    void musicPositionGiven(Event& event);
    void quitAsked(Event& event);
    void tellAnalytics(const char* operation);

    // Keys: MainKeys.cpp
    void keyPressed(Event& event);
    void askToLeave();
    bool developerKey(int code);
    void developerKeyWithAlt(int code);
    void changeDisplayScale(double step);
    void toggleMonitor();

    Ref<ModelGame> m_game;
    Ref<NativeSprite> m_nativeStage;
    Ref<Image> m_logo;
    Ref<Stage> m_stage;
    Ref<Node> m_monitor;
    Scope m_load;
    Rect m_viewport;
    bool m_isTest = false;
    bool m_isUpdateApp = false;
};
