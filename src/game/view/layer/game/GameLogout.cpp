/*
 * Takes the player from a running game back to a new login screen. EXIT_GAME hands the music over
 * to the shell and, where isLoginSDK is set, goes through the channel's login first. resetGame
 * then closes the screens, empties the models and asks for the configuration again, as the end of
 * the loading does.
 */
#include "game/base/NetConnect.h"
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/CommandManager.h"
#include "game/manager/SoundManager.h"
#include "game/manager/ViewManager.h"
#include "game/pf/PlatformFactory.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/game/Game.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/native/NativeLayer.h"
#include "shell/ConfigSys.h"

namespace {

// Late answers would fill the models of whoever logs in next.
void dropCalls()
{
    if (NetConnect* const server = CommandManager::instance().channel())
        server->dropCalls();
}

}

void Game::EXIT_GAME(const Value&)
{
    SoundManager& sounds = SoundManager::instance();
    sounds.stopMusic();
    NativeSprite& shell = NativeLayer::instance().root();
    if (sounds.isMusic())
        shell.raise(ConfigSys::EVENT_SOUND_PLAY, Value::record({ { "pos", sounds.getMainMusicPos() } }));
    else
        shell.raise(ConfigSys::EVENT_SOUND_STOP);

    const auto channel = PlatformFactory::instance().getExtension();
    // The flag is cleared as it is read. With a channel the reset waits for its callback, and
    // until then the old screens stay.
    if (std::exchange(m_game->isLoginSDK, false) && channel)
        channel->login({ this, &Game::resetGame });
    else
        resetGame();
}

// Screens go before the models are emptied, and getconfig comes after the second dropCalls, which
// would discard it.
void Game::resetGame()
{
    dropCalls();
    m_game->isExitGame = true;
    closeWaitingScreens();
    clearLogin();
    init_Bg();
    ViewManager::instance().clear();
    forgetPlayer();
    renewModels();
    dropCalls(); // Some screens send something as they close.
    send("getconfig");
    announce(MainEvent::UPDATE_VIEW_OPENCLOSE);
}

void Game::closeWaitingScreens()
{
    if (const auto fight = findModel<ModelFight>())
        fight->isFight = false;
    m_game->clearWait();
    loadFight(false);
    clearGame();
}

void Game::forgetPlayer()
{
    m_game->setLocalSneak(false); // The store keeps it under the player's id.
    m_game->clear();
    m_user->clear();
}
