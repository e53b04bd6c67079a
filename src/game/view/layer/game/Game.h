#pragma once

#include "game/base/PanelLayers.h"

class BarrageLayer;
class C_Button;
class C_HtmlText;
class C_TextField;
class EffectLayer;
class GuideLayer;
class Image;
class ModelGame;
class ModelUser;
class Quad;
class Texture;
class ThreeSlice;
class Timer;
class UiLayer;

// The root of the display tree: the loading screen, the login screen, the layers of the game, and the order
// of whatever stands on it. One source file for each of these.
class Game final : public RootLayer {
public:
    Game();
    ~Game() override;

    // The central command signs up here and registers itself with the root, which only hands it actions.
    static inline void (*connectCommand)(Game&) = nullptr;

    static Value CONFIG_JSON(); // The configuration of the offline mode, as the server would send it.

    // Set-up and loading screen: Game.cpp, GameLoading.cpp
    void initGameSet(const Ref<Texture>& logo); // Once, when the tree has made this root.
    void clear() override;

    // Login screen: GameLogin.cpp
    void initGame(); // Once the configuration is in.
    void update_ServerName(const String& text);
    void showAgree(); // Agreement, then notice, then the login check.
    void addDragonFlash();
    void initBarrageLayer();
    void clearGame(); // What is left of the loading and login screens.
    void EXIT_GAME(const Value& data = {}); // Back to a new login screen.

    // Layers of the game: GamePlay.cpp
    void login(); // Into the city.
    void initGuideLayer(); // A new player, whose tutorial battle comes first.
    void clearLogin();
    void loadFight(bool isAdd = true, bool isFirstFight = false); // The loading screen of a battle.
    void updateLoading();
    void buysellSound();

    // Order of the children: GameOrder.cpp. Whatever is put on the root or taken off goes through these.
    void addChild(Ref<Node> child) override;
    void removeChild(Node& child, Disposal disposal = Disposal::Keep) override;
    const Ref<Quad>& mask() const { return m_dim; } // Under top-most panels. No mask of a container.
    Node* barrageLayer() const override;

    std::string_view typeName() const override { return "game"; }

    Ref<UiLayer> _uiLayer; // Null before the first login.
    Ref<GuideLayer> _guideLayer;
    Ref<EffectLayer> _effectLayer;
    Ref<BarrageLayer> _barrageLayer; // Once there, it stays for the run.
    Ref<PanelBase> _fightLayer; // The battle screen, set and forgotten by the central command.
    Ref<Container> _loading; // Carries the loading and login screens, and the loading screen of a battle.

private:
    static void registerModels();
    static void renewModels(); // Most are then as the root made them.
    static void unregisterModels();
    void init_cfg();
    void init_Bg();
    void init_Loading();
    void addReviewButton();
    Ref<Image> addBackground(const String& texture); // To the loading sprite, in the middle of the stage.
    String getLoadingTip() const;

    // Steps of the loading, each starting the next
    void loadLibraries();
    void libraryLoaded();
    void skipLibrary();
    void loadWords();
    void wordsLoaded();
    void loadAssets();
    void assetsLoading(double ratio);
    void showAssets();
    void loadPackage();
    void packageLoaded();
    void loadingDone();
    void setProgress(int percent);

    void addAccountButton();
    void addAgreementLink();
    void addZoneBar();
    void addEnterButton();
    void addLoginParticles();
    void zoneTouched(Event& event);
    void zoneChanged(const Value& data);
    void shellPanelRemoved(Event& event);
    void resetGame();
    void closeWaitingScreens(); // For a battle, an answer or the login.
    // What models keep across logins. Only when no screen is left, as they write to the models when they go.
    void forgetPlayer();

    void frame(Event& event);
    void addTopPanel(const Ref<PanelBase>& panel);
    void removeTopPanel(PanelBase& panel, Disposal disposal);
    void maskTouched(Event& event);
    void toTop(Ref<Node> child) { addChildAt(std::move(child), childCount()); }
    void toBottom(Ref<Node> child) { addChildAt(std::move(child), 0); }
    PanelBase* topPanel() const; // At most the comments stand above it.
    void send(std::string_view action); // To the central command.

    ModelGame* const m_game;
    ModelUser* const m_user;

    // Loading and login screen
    Ref<Image> m_background, m_logoImage, m_barFrame, m_tipPlate;
    Ref<Container> m_barFill; // Clipped to the progress.
    Ref<C_TextField> m_version, m_percent, m_tip, m_agreement;
    Ref<C_Button> m_review, m_account, m_enter;
    Ref<ThreeSlice> m_zoneBar;
    Ref<C_HtmlText> m_zone;
    Ref<Node> m_loginEffect, m_loginParticles;
    Ref<Animatable> m_particlesLater;
    double _loadingW = 0; // Of the full bar.
    double m_assetsRatio = 0; // Loaded so far.
    bool m_hasWords = false; // The libraries before them too.
    int _count = 0; // Skeleton packages that are done.

    const Ref<Quad> m_dim;
    Ref<Image> m_fightLoading;
    Ref<C_TextField> m_fightCaption;
    int m_dots = 0;
    Ref<Timer> m_captionTimer;
};
