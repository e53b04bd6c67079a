/*
 * Builds and tears down the layers around a login, and shows the loading picture of a battle.
 * login drops the old layers, makes new ones from the bottom up and starts the tutorial battle if
 * it is due; initGuideLayer renews only the guide and effect layers and makes the same check. Both
 * rely on addChild raising a layer to the top, so the order of the calls becomes the order on
 * screen. loadFight and updateLoading share the caption, its timer and the count of dots.
 */
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/EffectManager.h"
#include "game/manager/GuideManager.h"
#include "game/manager/SoundManager.h"
#include "game/utils/Config.h"
#include "game/utils/LocalStore.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_TextField.h"
#include "game/view/layer/barrage/BarrageLayer.h"
#include "game/view/layer/barrage/BarrageManager.h"
#include "game/view/layer/effect/EffectLayer.h"
#include "game/view/layer/game/Game.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/GuideLayer.h"
#include "game/view/layer/ui/UiLayer.h"
#include "platform/app/Loop.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"
#include "platform/native/NativeLayer.h"
#include "shell/ConfigSys.h"

namespace {

constexpr double kMusicVolume = 0.8;
constexpr int kLoadingText = 22101;
constexpr double kCaptionWidth = 500, kCaptionFromBottom = 150;
constexpr int kCaptionFont = 55;
constexpr double kDotMs = 500;
constexpr int kMostDots = 3;

bool isTutorialBattleDue() { return GuideManager::instance().checkGuide("A", 0); }

void startTutorialBattle(UiLayer* city)
{
    if (city)
        city->clear();
    announce(MainEvent::START_FIGHT, 0);
}

template <class T> void drop(Ref<T>& layer)
{
    // The member is null before disposal starts, so code that runs during it no longer finds the
    // old layer, while `gone` keeps the object alive to the end. A null layer is left as it is.
    if (const Ref<T> gone = std::exchange(layer, nullptr))
        gone->removeFromParent(Disposal::Dispose);
}

}

void Game::login()
{
    m_game->localThief = LocalStore::getObject(LocalStore::THIEF);
    // checkSceneGuide(false) appends to this list, so an old one must go first or its hints would
    // stand twice.
    m_game->sceneGuide = Value::list();
    m_game->checkSceneGuide(false);
    // The shell hands back in this very call where its music stood.
    NativeLayer::instance().root().raise(ConfigSys::EVENT_SOUND_STOP, Value::record({ { "play", 1 } }));
    SoundManager::instance().playMusic(
        m_game->getSoundCfg(), kMusicVolume, true, false, m_game->musicPosition);

    clearLogin();
    _guideLayer = make<GuideLayer>();
    addChild(_guideLayer);
    Tools::clearDisplayObject(std::exchange(m_loginEffect, nullptr));
    const bool isBattleFirst = isTutorialBattleDue();
    if (!isBattleFirst)
        clearGame();

    _uiLayer = make<UiLayer>();
    addChild(_uiLayer);
    // Added a second time to raise it above the UiLayer, which has just gone on top.
    addChild(_guideLayer);
    _effectLayer = make<EffectLayer>();
    addChild(_effectLayer);
    // clearLogin leaves the barrage layer alone, so one that already exists is raised and used
    // again.
    if (_barrageLayer) {
        addChild(_barrageLayer);
        BarrageManager::instance().init(_barrageLayer->_barrageContainer);
    } else {
        initBarrageLayer();
    }
    if (isBattleFirst)
        startTutorialBattle(_uiLayer.get());
    announce(MainEvent::UPDATE_VIEW_OPENCLOSE, Value::record({ { "p", Value(this) } }));
}

void Game::initGuideLayer()
{
    drop(_guideLayer);
    drop(_effectLayer);
    _guideLayer = make<GuideLayer>();
    addChild(_guideLayer);
    _effectLayer = make<EffectLayer>();
    addChild(_effectLayer);
    if (isTutorialBattleDue()) {
        startTutorialBattle(_uiLayer.get());
        return;
    }
    clearGame();
    if (m_user->leader.empty())
        showPanel("PanelMoive");
}

void Game::clearLogin()
{
    drop(_fightLayer);
    drop(_uiLayer);
    drop(_effectLayer);
    drop(_guideLayer);
    m_dim->setVisible(true);
    Tools::gc();
}

void Game::loadFight(bool isAdd, bool isFirstFight)
{
    if (!isAdd) {
        // The timer stops before the caption goes, because updateLoading uses the caption without
        // asking whether it is there.
        if (m_captionTimer)
            m_captionTimer->cancel();
        drop(m_fightLoading);
        drop(m_fightCaption);
        return;
    }
    // A repeated call while the picture stands does nothing; otherwise a second picture, caption
    // and timer would replace the ones the members hold.
    if (m_fightLoading)
        return;
    m_dots = 0;
    m_fightLoading = addBackground(isFirstFight ? Config::UI_MAIN_INDEX : Config::UI_BM_LOADING);
    if (isFirstFight)
        return;
    m_fightCaption = make<C_TextField>(
        msg(kLoadingText), kCaptionWidth, C_TextField::kEstimated, kCaptionFont, 0xFFFFFF, "center");
    m_fightCaption->setFontName(Config::FONT_BITMAP);
    // On a stage of 640 by 960 this gives x = (640 - 500) / 2 = 70 and y = 960 - 150 = 810.
    m_fightCaption->setPosition(
        (m_game->stageWidth - kCaptionWidth) / 2, m_game->stageHeight - kCaptionFromBottom);
    _loading->addChild(m_fightCaption);
    m_captionTimer = Timer::repeating(kDotMs, { this, &Game::updateLoading });
}

void Game::updateLoading()
{
    // Runs 1, 2, 3, 0 and round again, so at 500 ms a step the cycle takes two seconds.
    m_dots = m_dots < kMostDots ? m_dots + 1 : 0;
    m_fightCaption->setText(msg(kLoadingText) + String(m_dots, '.'));
}

void Game::buysellSound()
{
    const Value record = EffectManager::instance().getAttrs(Config::SOUND_BUY_SELL);
    if (!record.isRecord())
        return;
    record.set("par", Value(this));
    EffectManager::instance().addEffectOne(record);
}
