/*
 * Takes the player from a request for the chat to a logged-in line. open connects, connected sends
 * the login, and received accepts or refuses the answer; after that a tick sends heartbeats until
 * the line goes. m_state guards this path, so an event that does not fit the current step is
 * ignored. m_isAwaited is separate: it remembers that the player still waits for the panel, which
 * may have to hold back for a tutorial.
 */
#include "game/view/panel/chat/ChatSession.h"

#include "game/base/NetConnect.h"
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/CommandManager.h"
#include "game/manager/TimeManager.h"
#include "game/manager/ViewManager.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/chat/socket/Server.h"
#include "platform/app/Clock.h"

namespace {

constexpr const char* kWaitReason = "chat_socket";
constexpr std::string_view kTick = "chat_timetick";
constexpr int kTryAgain = 21614;
constexpr int kServerText = 10000, kFirstFatal = 100000, kRestart = 100001;

}

ChatSession& ChatSession::instance()
{
    static const Ref<ChatSession> session = make<ChatSession>();
    return *session;
}

bool ChatSession::isLoggedIn() const { return m_state == State::In && Server::getInstance().getConnected(); }

void ChatSession::open()
{
    Server& line = Server::getInstance();
    m_isAwaited = !line.getConnected();
    if (!m_isAwaited) { // The login may still be unanswered, but what is said goes as requests.
        showPanel("PanelChat");
        return;
    }
    line.on(ServerStatusEvent::CONNECT_SUCCESS, this, &ChatSession::connected);
    line.on(ServerStatusEvent::CONNECT_FAIL, this, &ChatSession::lost);
    line.on(ServerStatusEvent::CONNECT_CLOSE, this, &ChatSession::lost);
    line.on(ServerEvent::RECEIVE_DATA, this, &ChatSession::received);
    // Set before connecting, since connected and lost ignore events that do not fit the state,
    // even one reported at once.
    m_state = State::LoggingIn;
    gameModel().addWait(kWaitReason);
    const Value address = gameModel().cfg_Client["chat_server"];
    line.connectGameServer(address[0].toText(), address[1].toInt());
}

void ChatSession::connected(Event&)
{
    if (m_state != State::LoggingIn)
        return;
    // The wait covers the connecting only; the login is answered without it.
    gameModel().deleteWait(kWaitReason);
    Server::getInstance().send(Value::record(
        { { "uid", userModel().uid }, { "key", userModel().sessionid }, { "method", "login" } }));
}

void ChatSession::received(Event& event)
{
    if (m_state != State::LoggingIn)
        return;
    const Value message = event.data;
    if (message["method"] == "err") {
        // Closes before the alert, so the state is already Out when a refusal is shown.
        close();
        refused(message["code"].toInt(), message["data"]["msg"].toText());
    } else if (message["method"] == "login" && message["status"] == "ok") {
        m_state = State::In;
        // Starts from the current period, so the first heartbeat goes out when the next one
        // begins.
        m_lastBeat = currentBeat(static_cast<int>(Clock::sinceStart() / 1000));
        TimeManager::instance().registerTick(kTick, { this, &ChatSession::beat });
        m_isAwaited &= !ViewManager::instance().isLoginMain(); // A battle may have begun meanwhile.
        showChat();
    }
}

void ChatSession::refused(int code, const String& serverText)
{
    // Tested first, because 100001 is also above kFirstFatal and would otherwise get the exit
    // button. 100000 does get it, 10000 shows the server's own words, and other codes show the
    // game's text for that number.
    if (code == kRestart) {
        if (const Ref<NetConnect> channel = CommandManager::instance().channel())
            channel->restartGame();
        return;
    }
    const Value button
        = code >= kFirstFatal ? alertButton([] { announce(MainEvent::EXIT_GAME); }) : alertButton();
    ViewManager::instance().showAlert(
        "", code == kServerText ? serverText : msg(code), Value::list({ button }), {}, true);
}

void ChatSession::lost(Event&)
{
    // A failure and a close may both be reported for one line; the second finds Out and shows no
    // further notice.
    if (m_state == State::Out)
        return;
    m_state = State::Out;
    TimeManager::instance().unregister(kTick);
    gameModel().deleteWait(kWaitReason);
    toast(kTryAgain);
}

void ChatSession::close()
{
    // Changed before the line is closed, so that lost does not take our own closing for a broken
    // connection.
    m_state = State::Out;
    Server::getInstance().closeGameServer();
}

// A tutorial that has begun meanwhile goes first: the chat would cover what it points at.
void ChatSession::showChat()
{
    if (m_isAwaited && !model<ModelGuide>().isGuide()) {
        // Cleared before showing, so that the ticks, which call this again and again, open the
        // panel once per request.
        m_isAwaited = false;
        showPanel("PanelChat");
    }
}

int ChatSession::currentBeat(int seconds)
{
    const int period = systemConstant("chat")["chat_heart_time"].toInt();
    // Numbers the heartbeat periods: with 30 seconds, 59 gives 1 and 60 gives 2. Without a
    // positive period the number stays 0, and no heartbeat is sent.
    return period > 0 ? seconds / period : 0;
}

void ChatSession::beat(int seconds)
{
    if (!isLoggedIn()) {
        TimeManager::instance().unregister(kTick); // The line was closed from this side.
        return;
    }
    showChat();
    // Ticks come a little late, so that a second may be passed over, and another one told twice.
    const int lastBeat = std::exchange(m_lastBeat, currentBeat(seconds));
    // Comparing periods instead of testing for an exact second still works if ticks jump from 59
    // to 61, and a repeated 61 sends nothing more.
    if (lastBeat != m_lastBeat)
        Server::getInstance().send(Value::record({ { "method", "heartbeat" } }));
}
