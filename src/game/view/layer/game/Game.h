#pragma once

#include "game/base/PanelLayers.h"

class AssetManager;
class BarrageLayer;
class Bitmap;
class C_Button;
class C_HtmlText;
class C_TextField;
class EffectLayer;
class GuideLayer;
class Image;
class ModelGame;
class ModelUser;
class Quad;
class ThreeSlice;
class Timer;
class UiLayer;

// The root of the display tree: the loading screen, the login screen, the layers of the game, and the order
// of whatever stands on it. One source file for each of these. Spellings are given.
class Game final : public RootLayer {
public:
    Game();
    ~Game() override;

    // The central command signs up here; it knows the root, and the root only hands it actions.
    using Connect = Ref<CommandBase> (*)(Game&);
    static inline Connect connectCommand = nullptr;

    static const String& CONFIG_JSON(); // The configuration of the offline mode.

    // Set-up and loading screen: Game.cpp, GameLoading.cpp
    void initGameSet(const Ref<Bitmap>& logo); // Once, when the tree has made this root.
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
    void registerModels();
    void init_cfg();
    void init_Bg();
    void init_Loading();
    void addReviewButton();
    Ref<Image> addBackground(const String& texture);
    String getLoadingTip() const;

    // Steps of the loading, each starting the next
    void loadLibraries();
    void libraryLoaded(int index, int count);
    void loadAssets();
    void assetsProgress(double ratio);
    void loadPackage();
    void packageLoaded();
    void loadingDone();
    void setProgress(double percent);

    void addAccountButton();
    void addAgreementLink();
    void addZoneBar();
    void addEnterButton();
    void addLoginParticles();
    void zoneChanged(const Value& data);
    void shellPanelRemoved(Event& event);
    void resetGame();

    void frame(Event& event);
    void maskTouched(Event& event);
    void placeMaskUnder(Node& child);
    PanelBase* topPanel() const; // At most the comments stand above it.
    void send(std::string_view action, const Value& data = {}); // To the central command.
    void stopLoadingCaption();

    ModelGame* const m_game;
    ModelUser* const m_user;
    Ref<Bitmap> m_logo;

    // Loading and login screen
    Ref<Image> m_background, m_logoImage, m_barFrame, m_tipPlate;
    Ref<Container> m_barFill; // Clipped to the progress.
    Ref<C_TextField> m_version, m_percent, m_tip;
    Ref<C_Button> m_review, m_account, m_enter;
    Ref<C_TextField> m_agreement;
    Ref<ThreeSlice> m_zoneBar;
    Ref<C_HtmlText> m_zone;
    Ref<Node> m_loginEffect, m_loginParticles;
    Ref<Animatable> m_particlesLater;
    double _loadingW = 0; // Of the full bar.
    int _count = 0; // Skeleton packages that are done.
    Ref<Cancelable> m_load;

    Ref<Quad> m_dim;
    Ref<Image> m_fightLoading;
    Ref<C_TextField> m_fightCaption;
    int m_dots = 0;
    Ref<Timer> m_captionTimer;
    Ref<Node> m_buySell;
};
