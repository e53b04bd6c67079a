/*
 * Takes the player from configuration through login into the game, then polls for messages and
 * opens the daily panels. Input arrives as events through m_listeners, as named view actions
 * through viewMessage, and as server results through serverMessage and serverFailed; tables of
 * routes pick the method for all but the failures. The usual order is getconfig, configReceived,
 * getzone, login, loginReceived, and without a server configReceived gets the built-in
 * configuration. Work that must wait goes through later, wayOn or afterTutorial. The steps share
 * the models found by init, so init has to run first.
 */
#include "game/view/layer/game/CommandGame.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/CommandManager.h"
#include "game/manager/ViewManager.h"
#include "game/pf/PlatformFactory.h"
#include "game/utils/Config.h"
#include "game/utils/LocalStore.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/game/Game.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/activity/ModelActivity.h"
#include "game/view/panel/graveore/ModelGraveOre.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/shop/ModelRandomShop.h"
#include "game/view/panel/sign/ModelSign.h"
#include "game/view/panel/task/ModelTask.h"
#include "platform/app/Clock.h"
#include "platform/app/Loop.h"
#include "platform/native/HostService.h"

namespace {

constexpr int kNoChannelText = 1; // Of config.xml.
constexpr int kLostText = 20339;
constexpr int kMailIcon = 32;
constexpr int kNoticeSwitch = 107;
constexpr int kCalendar = 30, kCalendarOpens = 111, kActivities = 33, kActivitiesOpen = 112;
constexpr int kRoleEntered = 1; // Kind of role data.
constexpr double kMinuteMs = 60'000;

// The initializer runs for its side effect during static initialization: it leaves Game a function
// that registers this command together with ServerGame, so the caller need not name either class.
const bool isConnected = [] {
    Game::connectCommand
        = [](Game& root) { CommandManager::instance().regsiter<CommandGame, ServerGame>(root); };
    return true;
}();

bool isSameDay(double ms, double otherMs)
{
    // Compares calendar fields, not elapsed time: 23:59 and 00:01 two minutes later are different
    // days, while 00:01 and 23:59 of one date are the same.
    const CalendarTime day = Clock::calendar(ms), other = Clock::calendar(otherMs);
    return day.year == other.year && day.month == other.month && day.day == other.day;
}

}

// Listeners and routes

CommandGame::Routes CommandGame::listeners()
{
    static constexpr Route kListeners[] {
        { MainEvent::START_FIGHT, &CommandGame::START_FIGHT },
        { MainEvent::CLOSE_FIGHT, &CommandGame::CLOSE_FIGHT },
        { MainEvent::START_FIGHT_SERVER, &CommandGame::START_FIGHT_SERVER },
        { MainEvent::BREAK_ROLEINFO, &CommandGame::BREAK_ROLEINFO },
        { MainEvent::ENTER_GAME, &CommandGame::ENTER_GAME },
        { MainEvent::UPDATE_LVUP, &CommandGame::UPDATE_LVUP },
        { MainEvent::SHOW_AVATAR, &CommandGame::SHOW_AVATAR },
        { MainEvent::BREAK_PAY, &CommandGame::BREAK_PAY },
        { MainEvent::BREAK_GOLD, &CommandGame::BREAK_GOLD },
        { MainEvent::BREAK_ENERGY, &CommandGame::BREAK_ENERGY },
        { MainEvent::SHOW_REWARD, &CommandGame::SHOW_REWARD },
        { MainEvent::SHOW_REWARD_COMPLETE, &CommandGame::SHOW_REWARD_COMPLETE },
        { MainEvent::PVE_COMBAT_ADVANCED_BUY, &CommandGame::PVE_COMBAT_ADVANCED_BUY },
        { MainEvent::PVE_COMBAT_SWEEP, &CommandGame::PVE_COMBAT_SWEEP },
        { MainEvent::SHOW_SHOPINFO, &CommandGame::SHOW_SHOPINFO },
        { MainEvent::SHOP_BUY, &CommandGame::SHOP_BUY },
        { MainEvent::SHOW_SHOP, &CommandGame::SHOW_SHOP },
        { MainEvent::SHOW_WEB, &CommandGame::SHOW_WEB },
        { MainEvent::SHOW_READ, &CommandGame::SHOW_READ },
        { MainEvent::SHOW_WEB_CLOSE, &CommandGame::SHOW_WEB_CLOSE },
        { MainEvent::SAVE_TEAM, &CommandGame::SAVE_TEAM },
        { MainEvent::SHOW_TEAMINFO, &CommandGame::SHOW_TEAMINFO },
        { MainEvent::GET_THIEF, &CommandGame::GET_THIEF },
        { MainEvent::SELL_ITEM, &CommandGame::SELL_ITEM },
        { MainEvent::SHOW_EMBATTLE, &CommandGame::SHOW_EMBATTLE },
        { MainEvent::CHECK_SHOP_ISOPEN, &CommandGame::CHECK_SHOP_ISOPEN },
        { MainEvent::CHECK_GET_MSG, &CommandGame::CHECK_GET_MSG },
        { MainEvent::UPDATE_VIEW_OPENCLOSE, &CommandGame::UPDATE_VIEW_OPENCLOSE },
        { MainEvent::UPDATE_VIPLEVELUP, &CommandGame::UPDATE_VIPLEVELUP },
        { MainEvent::PAY, &CommandGame::PAY },
        { MainEvent::PVE_GET_GIFT, &CommandGame::PVE_GET_GIFT },
        { MainEvent::SHOW_GIFTS, &CommandGame::SHOW_GIFTS },
        { MainEvent::UPDATE_INITHOME, &CommandGame::checkSign },
        { MainEvent::PAY_GETCOIN, &CommandGame::PAY_GETCOIN },
        { MainEvent::CLOSE_GUIDE, &CommandGame::tutorialClosed },
    };
    return kListeners;
}

CommandGame::Routes CommandGame::viewActions()
{
    // get_msg leads to the same method as the CHECK_GET_MSG event, so a request from a view is
    // held to the poll interval too.
    static constexpr Route kActions[] {
        { "getconfig", &CommandGame::getconfig },
        { "getzone", &CommandGame::getzone },
        { "init_login", &CommandGame::init_login },
        { "login", &CommandGame::login },
        { "check_login", &CommandGame::check_login },
        { "get_msg", &CommandGame::CHECK_GET_MSG },
        { "buy_energy", &CommandGame::buyEnergy },
        { "combat_advanced_buy", &CommandGame::PVE_COMBAT_ADVANCED_BUY },
        { "combat_sweep", &CommandGame::PVE_COMBAT_SWEEP },
    };
    return kActions;
}

CommandGame::Routes CommandGame::startReplies()
{
    static constexpr Route kReplies[] {
        { "getconfig", &CommandGame::configReceived },
        { "login", &CommandGame::loginReceived },
        { "get_msg", &CommandGame::messagesReceived },
    };
    return kReplies;
}

void CommandGame::init()
{
    m_game = findModel<ModelGame>();
    m_user = findModel<ModelUser>();
    m_fight = findModel<ModelFight>();
    m_pve = findModel<ModelPVE>();
    m_guide = findModel<ModelGuide>();
    m_task = findModel<ModelTask>();
    m_merchants = findModel<ModelRandomShop>();
    // Added after the models are found, since the handlers use them without a check.
    for (const auto& [event, handle] : listeners())
        m_listeners.add(event, { this, handle });
}

void CommandGame::viewMessage(const String& action, const Value& data)
{
    // The first match ends the search, and an action without a route is dropped silently.
    for (const auto& [name, handle] : viewActions())
        if (name == action)
            return (this->*handle)(data);
}

void CommandGame::serverMessage(const String& action, const Value& reply)
{
    if (!isLive())
        return;
    // The tables are searched in this order, so a name listed twice would reach only the first
    // handler.
    for (const Routes routes : { startReplies(), battleReplies(), itemReplies(), payReplies() })
        for (const auto& [name, handle] : routes)
            if (name == action)
                return (this->*handle)(reply);
}

// Lets go of what waits for the reply. Whatever moves the player on waits for the calls under way: a logout
// that ended them has taken the game down by then, and the message that tells why is up.
void CommandGame::serverFailed(const String& action, const Value&)
{
    if (!isLive())
        return;
    if (action == "getconfig") {
        // Cleared at once although the message waits: if a new request sets the flag again in
        // between, configFailed sees it and stays quiet.
        m_isAskingConfig = false;
        later([this] { configFailed(); });
    } else if (action.starts_with("close_fight_")) {
        later([this] { leaveLostFight(); });
    } else if (action == "clear_fight") {
        later([this] {
            // Asked when the task runs, not when the call fails, because the battle may be over by
            // then.
            if (m_fight->isFight)
                quitFight();
        });
    } else if (isPayAction(action)) {
        m_game->deleteWait("wait_pay");
        receiptEnded();
    }
}

// What all topics use

Ref<Game> CommandGame::root() const { return view<Game>(); }

void CommandGame::send(ServerGame::Sender sender, const String& action, const Value& data)
{
    // Without a server object the request is dropped. Data that is not a record is replaced by an
    // empty record, so the sender gets a record in either case.
    if (const auto sends = server<ServerGame>())
        (sends->*sender)(action, data.isRecord() ? data : Value::record());
}

// Puts the task in the loop's queue instead of running it inside the current call. The queue holds
// only a weak reference, so a waiting task does not keep the command alive and is skipped if the
// command is gone or no longer live.
void CommandGame::later(std::function<void()> task)
{
    Loop::instance().post([self = Weak(this), task = std::move(task)] {
        if (const Ref<CommandGame> command = self.lock(); command && command->isLive())
            task();
    });
}

// Wraps a task so that it is due once, whether or not the callback is ever called. Copies of the
// callback share one Owed: a call takes the task out, and if the last copy goes away uncalled, the
// destructor hands the task to later().
Callback<void()> CommandGame::wayOn(std::function<void()> task)
{
    struct Owed {
        Weak<CommandGame> command;
        std::function<void()> task;
        ~Owed()
        {
            // Posted rather than run here, as the last copy may be dropped while its owner is
            // being torn down.
            if (task && command)
                command->later(std::move(task));
        }
    };
    const auto owed = std::make_shared<Owed>(Weak(this), std::move(task));
    return { this, [owed] {
                if (owed->task)
                    std::exchange(owed->task, nullptr)();
            } };
}

// Runs the task at once if the tutorial is over, or else keeps it until tutorialClosed finds that
// it is. Waiting tasks belong to one player, and getconfig drops them.
void CommandGame::afterTutorial(std::function<void()> task)
{
    if (m_guide->checkGuideIsOver())
        task();
    else
        m_afterTutorial.push_back(std::move(task));
}

void CommandGame::tutorialClosed(const Value&)
{
    later([this] { // The next one may follow at once.
        // Leaving early keeps the queue, so the tasks wait for the next call.
        if (!m_guide->checkGuideIsOver() || ViewManager::instance().isLoginMain())
            return;
        // The list is emptied first: a task that calls afterTutorial again adds to a fresh list,
        // not to the one being walked, and none runs twice.
        for (const auto& task : std::exchange(m_afterTutorial, {}))
            task();
    });
}

// Configuration

void CommandGame::getconfig(const Value&)
{
    m_afterTutorial.clear(); // Of the player who has left.
    const Value channel = PlatformFactory::instance().getConfig();
    if (channel.isNone()) {
        ViewManager::instance().clear();
        // The button of the notice starts getconfig over, so the player can go on once the channel
        // has its data.
        showNotice(m_game->strings[kNoChannelText].toText(), { this, [this] { getconfig(); } });
    } else if (m_game->onLine) {
        m_isAskingConfig = true;
        send(&ServerGame::send_Config, "getconfig", channel.copyValues());
    } else {
        m_game->serverTime = Clock::now(); // No server tells it, and zones open by it.
        // Wrapped like a reply, so that both ways meet in configReceived.
        configReceived(Value::record({ { "data", Game::CONFIG_JSON() } }));
    }
}

void CommandGame::configReceived(const Value& reply)
{
    m_isAskingConfig = false;
    m_game->applyConfig(reply["data"]);
    getzone();
}

// There is no way on from the loading screen without it, so the message that tells why asks again.
void CommandGame::configFailed()
{
    if (m_isAskingConfig) // A logout has done so already.
        return;
    // Repeats the text of the last open alert, or uses kLostText if none is open.
    const auto& open = ViewManager::instance().alerts();
    const String why = open.empty() ? msg(kLostText) : String(open.back().content);
    // wayOn brings the player on even if the alert goes away unanswered. The flag is checked once
    // more so that EXIT_GAME is not announced over a request already under way.
    const auto askAgain = wayOn([this] {
        if (!m_isAskingConfig)
            announce(MainEvent::EXIT_GAME);
    });
    ViewManager::instance().showAlert("", why, Value::list({ alertButton(askAgain) }), {}, true);
}

void CommandGame::getzone(const Value&)
{
    const Ref<Game> game = root();
    game->initGame();
    game->update_ServerName(m_game->getZoneNameByNumber(m_user->zone, false, true));
    // Read and cleared in one step, so one exit adds the flash once and a first start adds none.
    if (std::exchange(m_game->isExitGame, false))
        game->addDragonFlash();
}

// Login screen

void CommandGame::init_login(const Value&)
{
    m_game->deleteWait("init_login");
    root()->showAgree();
}

void CommandGame::SHOW_WEB(const Value& data)
{
    m_game->webView = m_game->serverAddress + Config::S_GATEWAY + data["address"].toText() + Config::S_TAG
        + m_game->appVersion;
    showPanel("PanelWeb");
    // SHOW_WEB_CLOSE ends this wait, so the name must be the same in both.
    m_game->addWait("web");
}

void CommandGame::SHOW_WEB_CLOSE(const Value&)
{
    m_game->deleteWait("web");
    const Ref<Game> game = root();
    if (game->_uiLayer) // Some screens of the city show their rules as a page.
        return;
    // After the agreement the notice page follows once: its own closing comes back here with
    // isAgree already false and goes on to the login. The flag is cleared even if the switch for
    // the notice is locked.
    if (std::exchange(m_game->isAgree, false) && m_user->getUnlock(kNoticeSwitch)) {
        announce(MainEvent::SHOW_WEB, Value::record({ { "address", Config::ADDRESS_NOTICE } }));
        return;
    }
    checkLogin();
    game->initBarrageLayer();
    game->addDragonFlash();
}

// Tells whether a login may be sent, and opens PanelLogin when an online player has no stored
// LOGIN_ID. Offline, a channel that is logged in is enough.
bool CommandGame::checkLogin()
{
    const auto channel = PlatformFactory::instance().getExtension();
    if (!channel || !channel->isLogin)
        return false;
    if (m_game->onLine && LocalStore::getString(LocalStore::LOGIN_ID, false).empty()) {
        showPanel("PanelLogin");
        return false;
    }
    return true;
}

void CommandGame::login(const Value&)
{
    const auto channel = PlatformFactory::instance().getExtension();
    if (channel && !channel->isLogin) {
        channel->login(); // The player presses again once it has answered.
        return;
    }
    if (!checkLogin())
        return;
    const String& token = m_game->notificationsIOS_token;
    // An empty token is sent as no value rather than as empty text.
    send(&ServerGame::send_Login, "login",
        Value::record({ { "session_key", LocalStore::getString(LocalStore::LOGIN_ID, false) },
            { "sessionid", LocalStore::getString(LocalStore::LOGIN_PWD, false) }, { "zone", m_user->zone },
            { "pf", m_game->pf }, { "ios_token", token.empty() ? Value() : Value(token) } }));
}

void CommandGame::loginReceived(const Value& reply)
{
    const Value data = reply["data"];
    // Comes first, as the zone name, the report to the channel and the choice of the next screen
    // are read from m_user.
    m_user->setUserData(data);
    m_user->zoneName = m_game->getZoneNameByNumber(m_user->zone, false);
    if (const auto channel = PlatformFactory::instance().getExtension()) {
        channel->isEnterGame = true;
        channel->setData(Value::list(
            { kRoleEntered, "1", m_user->zoneName, m_user->zone, m_user->name, m_user->lv, m_user->uid }));
    }
    m_game->pf_info = data["pf_info"];
    if (const auto analytics = PlatformFactory::isStoreOfIos() ? HostService::find("analytics") : nullptr)
        analytics->call("setAccount", Value::record({ { "uid", m_user->uid } }));

    const Ref<Game> game = root();
    // A player with a leader goes straight in. Without one, a negative begin_fight_guide opens the
    // guide layer, and zero, a positive number or a missing value opens the panel.
    if (!m_user->leader.empty()) {
        game->login();
        // Does nothing without _uiLayer, so it is called after game->login().
        checkSign();
        announce(MainEvent::CHECK_GET_MSG);
        resumePurchases();
        return;
    }
    game->clearGame();
    if (systemConstant("begin_fight_guide").toNumber(0) < 0) {
        game->initGuideLayer();
        return;
    }
    showPanel("PanelMoive");
}

void CommandGame::ENTER_GAME(const Value&)
{
    closePanel("PanelSelectName");
    // These are the steps that loginReceived leaves out for a player without a leader, apart from
    // checkSign.
    root()->login();
    announce(MainEvent::CHECK_GET_MSG);
    resumePurchases();
}

// Polls

void CommandGame::CHECK_GET_MSG(const Value&)
{
    // The constant counts minutes and the clock milliseconds: 5 becomes 300,000.
    const double delay = systemConstant("send_mail_delay").toNumber(0) * kMinuteMs;
    // A negative mailTime makes the poll due whatever the delay. At exactly the delay it still
    // waits.
    if (m_game->mailTime >= 0 && m_game->serverTime - m_game->mailTime <= delay)
        return;
    send(&ServerGame::send_Mail, "get_msg");
    // Stamped on sending, not on the reply, so further calls do not send again while an answer is
    // under way. A poll that fails is not repeated before the next interval.
    m_game->mailTime = m_game->serverTime;
}

void CommandGame::messagesReceived(const Value& reply)
{
    const Value data = reply["data"];
    m_user->new_Num = data["msg_new_num"].toNumber(0);
    announceTag(kMailIcon, m_user->new_Num > 0);

    const Value reports = data["grave_report"];
    if (reports.isEmpty())
        return;
    // Without a stored time, graveTimeOld keeps the value it has.
    if (const Value seen = LocalStore::getObject(LocalStore::GRAVEORE)["timer"]; !seen.isNone())
        m_user->graveTimeOld = seen.toNumber(0);
    // The last report in the list supplies the time. Empty lists have returned above, so size() -
    // 1 is a valid index.
    m_user->graveTime = reports[reports.size() - 1]["send_t"].toNumber(0);
    model<ModelGraveOre>().checkTag();
}

void CommandGame::UPDATE_VIEW_OPENCLOSE(const Value& data)
{
    // tutorialClosed checks for itself whether the tutorial is over, so a call that comes too
    // early leaves the queue as it is.
    if (!m_afterTutorial.empty())
        tutorialClosed(); // It may have ended in a battle.
    const std::string_view closed = data["cl"].textView();
    if (closed == "PanelPVE")
        checkSign();
    else if (closed == "PanelRoleRankUp")
        rankUpClosed();
    if (data["p"])
        checkDay();
}

// Many places show what is left for the day without asking. Only the server can say that it is another day,
// which begins some minutes after midnight.
void CommandGame::checkDay()
{
    const double startMs = systemConstant("delay_time").toNumber(0) * kMinuteMs;
    // Both times are moved back by the delay, so the day begins late: with 10 minutes, a poll at
    // 23:50 and a clock at 00:05 still share a day, and at 00:10 it has turned. Before the first
    // poll there is nothing to compare.
    const bool hasTurned
        = m_game->mailTime >= 0 && !isSameDay(m_game->mailTime - startMs, m_game->serverTime - startMs);
    // During a battle nothing is reset, so the turn of the day is still noticed by a later call.
    if (hasTurned && !root()->_fightLayer) {
        m_game->mailTime = -1; // The next poll is due at once.
        CHECK_GET_MSG({});
    }
}

// Once a day the check-in calendar or the activities open by themselves.
void CommandGame::checkSign(const Value&)
{
    // The cheap flag is tested first, and the stored record is read only when the tutorial is over
    // and the main screen is up.
    if (!m_game->isCheckSign || !m_guide->checkGuideIsOver() || !root()->_uiLayer || !isSignDue())
        return;
    String panel;
    // The calendar goes first; the activities get their turn only when it is locked or has nothing
    // to offer. If neither applies, nothing is marked as shown and a later call tries again.
    if (m_user->getUnlock(kCalendar) && m_user->getUnlock(kCalendarOpens) && model<ModelSign>().checkAllTag())
        panel = "PanelSign";
    else if (m_user->getUnlock(kActivities) && m_user->getUnlock(kActivitiesOpen)
        && !model<ModelActivity>().checkIsAllOver())
        panel = "PanelActivity";
    else
        return;
    // The flag stops further checks until it is set again, and the stored date does the same for
    // the rest of the day after a restart.
    m_game->isCheckSign = false;
    showPanel(panel);
    LocalStore::setObject(LocalStore::SIGNANDACTIVITY,
        Value::record({ { "show", true }, { "date", Value::date(m_game->serverTime) } }));
}

bool CommandGame::isSignDue() const
{
    const Value last = LocalStore::getObject(LocalStore::SIGNANDACTIVITY);
    // Due when nothing usable is stored or the stored day is another. The day turns at midnight
    // here, without the delay that checkDay allows for.
    return !last["show"] || !last["date"].isDate() || !isSameDay(last["date"].dateMs(), m_game->serverTime);
}
