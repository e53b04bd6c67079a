#include "game/base/NetConnect.h"

#include "game/base/Shorthand.h"
#include "game/base/TestServer.h"
#include "game/event/MainEvent.h"
#include "game/manager/SoundManager.h"
#include "game/manager/TimeManager.h"
#include "game/manager/ViewManager.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "platform/app/Clock.h"
#include "platform/app/Log.h"
#include "platform/app/Loop.h"
#include "platform/app/Random.h"
#include "platform/display/Stage.h"
#include "platform/native/NativeLayer.h"
#include "platform/net/Remoting.h"

namespace {

constexpr std::string_view kTickName = "netserver_time";
constexpr double kTickMs = 1000;
constexpr double kKeptReplies = 0.3; // Of the packet-loss test.

constexpr int kLostText = 20339, kCallFailedText = 10223;
constexpr std::string_view kOffline = "未连接服务器，不能发送";

// Return codes that are more than the id of a message.
constexpr int kServerText = 10000, kTutorialGoesOn = 10099;
constexpr int kFirstLogoutCode = 100000;
constexpr int kLoginAgain = 100000, kRestart = 100001, kNewConfig = 100002, kServerTextAndLogout = 100003;

// Background calls never show the busy indicator: the comments, an app store's receipt, the list of mails.
// All but the last also fail without a word.
constexpr std::string_view kMailList = ServerBase::ACTION_0008;
constexpr std::string_view kBackground[] { ServerBase::ACTION_0110, ServerBase::ACTION_0111,
    ServerBase::ACTION_0112, ServerBase::ACTION_0113, ServerBase::ACTION_0051, kMailList };
// Ordinary calls that the client makes by itself, so no step of a tutorial waits for them: such a step is
// done, and whether anything is new.
constexpr std::string_view kUnasked[] { ServerBase::ACTION_0054, ServerBase::ACTION_0132 };

template <size_t count> bool isIn(const std::string_view (&methods)[count], std::string_view method)
{
    return std::ranges::find(methods, method) != std::end(methods);
}
bool isBackground(std::string_view method) { return isIn(kBackground, method); }
bool isSilent(std::string_view method) { return method != kMailList && isBackground(method); }

String methodOf(const Value& message) { return message["method"].toText(); }

void trace(std::string_view what, const Value& envelope)
{
    // Never the data: it may hold passwords.
    logLine("net", String(what) + methodOf(envelope) + " " + envelope["actionid"].toText());
}

const Value kCloses = Value::record();

Value button(const Value& function) { return Value::record({ { "fun", function } }); }

Value exitButton()
{
    return alertButton([] { announce(MainEvent::EXIT_GAME); });
}

// Lives as long as a prompt can still send its call again.
class Prompt final : public Object { };

enum class Alert : bool { Ordinary, System };

void showAlert(const String& text, std::initializer_list<Value> buttons, Alert kind = Alert::System)
{
    ViewManager::instance().showAlert("", text, Value::list(buttons), {}, kind == Alert::System);
}

String serverText(const Value& reply, int code)
{
    const String text = reply["data"]["msg"].toText();
    return text.empty() ? msg(code) : text;
}

ModelGuide* runningGuide()
{
    const auto guide = findModel<ModelGuide>();
    return guide && guide->isGuide() ? guide : nullptr;
}

}

NetConnect::NetConnect()
    : m_modelGame(findModel<ModelGame>())
    , m_serverTime(m_modelGame->serverTime)
{
}

NetConnect::~NetConnect() = default;

void NetConnect::connect(const String& address, const String& service)
{
    if (!m_modelGame->onLine)
        return;
    m_service = service;
    m_connection = make<RemotingConnection>();
    m_connection->on(RemotingConnection::kStatus, this, &NetConnect::statusChanged);
    m_connection->connect(address);
    m_countedMs = Clock::withSleep();
    TimeManager::instance().registerTick(kTickName, { this, &NetConnect::tick });
}

void NetConnect::clear()
{
    if (m_connection) {
        m_connection->offAll();
        m_connection->close();
        m_connection = nullptr;
        TimeManager::instance().unregister(kTickName);
    }
    dropCalls();
}

void NetConnect::dropCalls()
{
    m_currentMethod.clear();
    const auto offers = std::exchange(m_offers, {});
    for (const auto& [method, record] : std::exchange(m_pending, {})) {
        m_modelGame->deleteWait(method);
        if (!record.isAnswered)
            endWithoutSuccess(record);
    }
    for (const Offer& offer : offers)
        endWithoutSuccess(offer.record);
}

void NetConnect::setServerTime(double ms)
{
    m_serverTime = ms;
    m_modelGame->serverTime = ms;
    // A reply on waking already tells the time that the next tick would add.
    m_countedMs = std::max(m_countedMs, Clock::withSleep() - kTickMs);
}

// Sending

void NetConnect::call(const Value& envelope, Ref<ServerBase> sender)
{
    if (!envelope.isRecord())
        return;
    if (m_pending.contains(methodOf(envelope)))
        m_modelGame->checkWait();
    else
        start({ envelope, std::move(sender) });
}

void NetConnect::start(const Pending& record)
{
    // Each sending has its own copy, so that a late failure of an earlier one is told apart.
    const Value envelope = record.envelope.copyValues();
    const String method = methodOf(envelope);
    m_pending[method] = { envelope, record.sender };

    if (!m_modelGame->onLine) {
        if (const Value answer = TestServer::getReData(method)) {
            serverCall(answer);
            return;
        }
        m_pending.erase(method);
        endWithoutSuccess(record);
        showAlert(String(kOffline) + method, { kCloses });
        return;
    }
    if (!m_connection) { // Closed; a command of the retired game still had it.
        m_pending.erase(method);
        endWithoutSuccess(record);
        return;
    }
    m_modelGame->curMethod = method;
    if (const auto stage = Stage::current(); !isBackground(method) && stage && stage->isRunning())
        m_modelGame->addWait(method);
    if (!isSilent(method))
        m_currentMethod = method;
    m_connection->call(m_service, envelope,
        { this, [this, envelope](const Value& reply) { answered(envelope, reply); } },
        [method](const Value&) { logLine("net", "the server could not handle " + method); });
}

// Replies

// What was sent again is still the same action, and on a slow line only the first sending's answer may come.
void NetConnect::answered(const Value& envelope, const Value& reply)
{
    const auto place = m_pending.find(methodOf(envelope));
    if (place != m_pending.end() && place->second.envelope["actionid"] == envelope["actionid"])
        serverCall(reply);
}

void NetConnect::serverCall(const Value& reply)
{
    const Ref<NetConnect> alive(this);
    const String method = methodOf(reply);
    if (!m_pending.contains(method))
        return;
    if (reply["return_code"].toInt() == 0)
        succeed(method, reply);
    else
        refuse(method, reply);
}

void NetConnect::succeed(const String& method, const Value& reply)
{
    Pending& entry = m_pending.find(method)->second;
    if (m_currentMethod == method)
        m_currentMethod.clear();
    m_modelGame->deleteWait(method);
    if (m_modelGame->isLost && randomUnit() > kKeptReplies) {
        const Pending record = entry;
        m_pending.erase(method);
        start(record);
        trace("delete: ", record.envelope);
        return;
    }
    // The method stays pending until its command is done, however that ends.
    entry.isAnswered = true;
    const Pending record = entry;
    guarded("net", [&] { record.sender->receiveMessage(reply); });
    forget(record);
    trace("return: ", record.envelope);
}

void NetConnect::refuse(const String& method, const Value& reply)
{
    Pending& entry = m_pending.find(method)->second;
    entry.isAnswered = true;
    const Pending record = entry;
    const int code = reply["return_code"].toInt();
    logLine("net", "refused: " + method + " with " + std::to_string(code));

    MainEvent refused(RETURN_CODE_FAILD);
    NativeLayer::instance().root().raise(refused);
    m_modelGame->clearWait();
    forget(record);
    if (code != kNewConfig || isSilent(method))
        endWithoutSuccess(record);
    if (!isSilent(method))
        explainCode(record, code, reply);
}

void NetConnect::explainCode(const Pending& record, int code, const Value& reply)
{
    switch (code) {
    case kRestart:
        restartGame();
        return;
    case kNewConfig:
        showAlert(serverText(reply, code),
            { exitButton(),
                button(offerResend(
                    record, [this, version = reply["data"]["cfg_version"]](const Value& envelope) {
                        m_modelGame->cfgVersion = version.toText();
                        envelope.set("cfg_version", version);
                    })) });
        return;
    case kServerTextAndLogout:
        showAlert(serverText(reply, code), { exitButton() });
        return;
    case kServerText:
        showAlert(serverText(reply, code), { kCloses });
        return;
    case kTutorialGoesOn:
        if (const auto guide = runningGuide())
            guide->noWait();
        break;
    case kLoginAgain:
        m_modelGame->isLoginSDK = true;
        break;
    default:
        break;
    }
    showAlert(msg(code), { code >= kFirstLogoutCode ? exitButton() : kCloses });
}

// The shell tests for updates and starts the game again in this run.
void NetConnect::restartGame()
{
    SoundManager::instance().stopMusic(/*_musicNull*/ true);
    clear();
    ViewManager::instance().closeAlertAll();
    ViewManager::instance().clear();
    if (const Ref<Stage> stage = Stage::current()) {
        stage->dispose();
        Stage::setCurrent(nullptr);
    }
    NativeSprite& root = NativeLayer::instance().root();
    root.removeChildren(Disposal::Dispose);
    MainEvent check(MainEvent::EVENT_CHECK_UPDATE_SERVER_CFG, false, false, Value(&root));
    root.raise(check);
}

// Waiting and sending again

void NetConnect::tick(int)
{
    const Ref<NetConnect> alive(this);
    advanceClock();
    endLostOffers();
    std::vector<String> expired;
    for (auto& [method, record] : m_pending) {
        if (record.waitedTicks >= m_modelGame->isResend)
            expired.push_back(method);
        else
            ++record.waitedTicks;
    }
    for (const String& method : expired)
        expire(method);
}

// No tick comes while the computer sleeps, and after a long pause some are left out. One that comes nearly in
// time stands for a whole second, so that no countdown wavers.
void NetConnect::advanceClock()
{
    const double passed = std::max(0.0, Clock::withSleep() - m_countedMs);
    const double step = passed > kTickMs / 2 && passed < 2 * kTickMs ? kTickMs : passed;
    m_countedMs += step;
    setServerTime(m_serverTime + step);
}

void NetConnect::expire(const String& method)
{
    const auto place = m_pending.find(method);
    if (place == m_pending.end())
        return;
    const Pending record = place->second;
    m_pending.erase(place);
    if (isSilent(method)) {
        m_modelGame->deleteWait(method);
        endWithoutSuccess(record);
        return;
    }
    m_modelGame->clearWait();
    promptResend(record, NET_RECALL, kLostText);
}

Value NetConnect::offerResend(const Pending& record, Change change)
{
    const auto holder = make<Prompt>();
    m_offers.push_back({ holder.get(), record });
    return Value::function(
        [channel = Weak(this), holder, change = std::move(change)](std::span<const Value>) {
            if (const Ref<NetConnect> alive = channel.lock())
                alive->resend(holder.get(), change);
            return Value();
        });
}

void NetConnect::promptResend(const Pending& record, std::string_view event, int text)
{
    const Value again = offerResend(record);
    MainEvent prompt(event, false, true,
        Value::record({ { "fun", again }, { "args", Value::list({ record.envelope }) } }));
    if (NativeLayer::instance().root().raise(prompt))
        return;
    // An ordinary alert lies under the tutorial, which may be blocking touches for this very call.
    const bool isSystem = event == NET_RECALL || runningGuide();
    showAlert(msg(text), { button(again) }, isSystem ? Alert::System : Alert::Ordinary);
}

void NetConnect::resend(const Object* holder, const Change& change)
{
    const auto place
        = std::ranges::find(m_offers, holder, [](const Offer& offer) { return offer.holder.get(); });
    if (place == m_offers.end())
        return;
    const Pending record = place->record;
    m_offers.erase(place);
    if (change)
        change(record.envelope);
    const String method = methodOf(record.envelope);
    m_modelGame->deleteWait(method);
    if (m_pending.contains(method)) // The player did not wait for this one.
        endWithoutSuccess(record);
    else
        start(record);
}

// The prompt has gone without an answer, or another one took its place.
void NetConnect::endLostOffers()
{
    std::vector<Pending> lost;
    std::erase_if(m_offers, [&](const Offer& offer) {
        if (offer.holder)
            return false;
        lost.push_back(offer.record);
        return true;
    });
    for (const Pending& record : lost)
        endWithoutSuccess(record);
}

void NetConnect::endWithoutSuccess(const Pending& record)
{
    record.sender->failMessage(record.envelope);
    const String method = methodOf(record.envelope);
    if (const auto guide = runningGuide(); guide && !isBackground(method) && !isIn(kUnasked, method))
        guide->requestFailed();
}

NetConnect::Calls::iterator NetConnect::find(const Value& envelope)
{
    const auto place = m_pending.find(methodOf(envelope));
    return place != m_pending.end() && place->second.envelope.isSame(envelope) ? place : m_pending.end();
}

void NetConnect::forget(const Pending& record)
{
    if (const auto place = find(record.envelope); place != m_pending.end())
        m_pending.erase(place);
}

// Transport

void NetConnect::statusChanged(Event& event)
{
    const Ref<NetConnect> alive(this);
    const String code = event.data["code"].toText();
    if (code == RemotingConnection::kCallFailed)
        callFailed(event.data["request"]);
    else if (code == RemotingConnection::kConnectionFailed)
        raiseNetError();
}

void NetConnect::callFailed(const Value& request)
{
    const auto place = find(request);
    if (place == m_pending.end())
        return; // Given up before, and perhaps sent again.
    m_modelGame->clearWait();
    // Only for the call that the player waits for; the others end by their time-out.
    if (place->first != m_currentMethod)
        return;
    const Pending record = place->second;
    m_pending.erase(place);
    promptResend(record, NET_CALL_FAILED, kCallFailedText);
}

void NetConnect::raiseNetError()
{
    m_modelGame->clearWait();
    MainEvent error(MainEvent::EVENT_NET_ERROR, false, false, exitButton());
    NativeLayer::instance().root().raise(error);
}
