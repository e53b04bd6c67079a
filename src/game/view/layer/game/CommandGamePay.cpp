/*
 * Takes a purchase from the tap on a price to the reward window. A table of channels turns one set
 * of purchase facts into the argument list of the current store; PAY hands that list over, and the
 * store's answer comes back through pay_Complete. Success leads to a server request whose reply,
 * routed by payReplies, lets credited update the player and collect gifts in the shared payReward
 * list, which payShow later empties into a reward notice. On iOS, receipts queue up and go to the
 * server one at a time, each leaving the queue once its turn has ended. The daily energy purchase,
 * paid in coins, is handled here as well.
 */
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/ViewManager.h"
#include "game/pf/EX_HASKIN.h"
#include "game/pf/EX_KVD.h"
#include "game/pf/EX_MIRROK.h"
#include "game/pf/EX_NIMBRA.h"
#include "game/pf/EX_PELLAN.h"
#include "game/pf/EX_RAVESH.h"
#include "game/pf/EX_ULVEN.h"
#include "game/pf/PlatformFactory.h"
#include "game/utils/LocalStore.h"
#include "game/view/layer/game/CommandGame.h"
#include "game/view/layer/game/Game.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/shop/ModelRandomShop.h"
#include "platform/app/Clock.h"
#include "platform/native/Alert.h"
#include "platform/native/HostService.h"

// Each store wants the same few facts of a purchase in its own order and form.
namespace {

constexpr int kCoinText = 20103, kBoughtText = 20140, kNoticeTitle = 20631, kConfirmText = 20045,
              kRewardTitle = 20953, kYuanForCoinsText = 35166;
constexpr int kNoMoreTodayText = 20278, kFullText = 20284, kBuyEnergyText = 30149, kEnergyText = 20343;
constexpr int kCoinsPerYuan = 10;
// Searched for inside the kind a store reports, so a longer kind that contains this word counts as
// success too.
constexpr std::string_view kCreditedKind = "SUCCESS";
constexpr size_t kShortOrderId = 30;

// Lives only while orderOf runs: the two references at its end point at the live game and user
// models, so an Order must not be kept for later. orderOf fills it with designated initializers,
// so the fields there must follow the order of declaration here.
struct Order {
    Value pid;
    // The same price in two units: a price of 6 gives 6 yuan and 600 fen. Stores differ in which
    // one they take, and in whether they take it as a number or as text.
    int yuan, fen;
    double coins;
    String coinName, product, orderId, productName;
    String loginKey, server;
    const ModelGame& game;
    const ModelUser& user;

    String yuanText() const { return std::to_string(yuan); }
    String fenText() const { return std::to_string(fen); }
    String coinsText() const { return numberToText(coins); }
};

// One row per channel. The id serves both as the value compared with the game's pf and as the
// action name under which the credit reply arrives.
struct Channel {
    std::string_view id;
    bool waits; // The game is busy until the store answers.
    // A plain function pointer, which lambdas without captures convert to; this lets the whole
    // table be constexpr.
    Value (*arguments)(const Order& order);
};

Value onlyPid(const Order& order) { return order.pid; }
// For the two channels whose payment runs on a web page: the store gets an empty list and PAY asks
// the server for the page instead.
Value nothing(const Order&) { return Value::list(); }

using Factory = PlatformFactory;

// The lists are positional, so neither the order of the values nor their types (number or text)
// may be changed for tidiness. A new row is enough to make isPayAction accept the id, to route its
// reply to credited and to let PAY run; without a row PAY does nothing.
constexpr Channel kChannels[] {
    { Factory::PF_LOCAL, true, onlyPid },
    { Factory::PF_IOS, true, onlyPid },
    { Factory::PF_VRASKIOS, true, onlyPid },
    { Factory::PF_PELLAN, true,
        [](const Order& o) {
            return Value::list({ false, o.loginKey, o.game.pf_info["id"], o.fenText(), "10", o.product, o.pid,
                o.server + EX_PELLAN::NOTIFY_URL, o.game.name, o.user.name, o.user.uid, o.orderId,
                o.user.zone, o.user.zone });
        } },
    { Factory::PF_MORVANE, true,
        [](const Order& o) {
            return Value::list(
                { o.orderId, o.yuanText(), std::to_string(o.user.coin), std::to_string(o.user.vip_Lv),
                    std::to_string(o.user.lv), "", o.user.name, o.loginKey, o.user.zone, "" });
        } },
    { Factory::PF_DESKARO, true,
        [](const Order& o) {
            return Value::list({ o.orderId, o.product, o.fenText(), "" });
        } },
    { Factory::PF_FENTRILO, true,
        [](const Order& o) {
            return Value::list({ o.game.name, o.product, o.fenText(), o.orderId });
        } },
    { Factory::PF_OSKEL, true,
        [](const Order& o) {
            return Value::list({ "0", o.yuan, o.product, o.orderId, 1 });
        } },
    { Factory::PF_TIRMAN, true,
        [](const Order& o) {
            return Value::list({ o.yuan, o.product, o.product, o.orderId });
        } },
    { Factory::PF_RAVESH, true,
        [](const Order& o) {
            return Value::list(
                { o.fenText(), o.orderId, o.server + EX_RAVESH::NOTIFY_URL, "0", o.product, "" });
        } },
    { Factory::PF_GOLVAR, false,
        [](const Order& o) {
            return Value::list({ o.yuan, o.user.zone, o.coinName,
                msg(kYuanForCoinsText, { o.yuan, o.coinName }), o.coins, o.orderId });
        } },
    { Factory::PF_QZNIMBRA, true,
        [](const Order& o) {
            return Value::list({ o.server + EX_NIMBRA::NOTIFY_URL, o.orderId, o.yuanText(), o.coinName,
                o.product, "21600", o.pid, "RMB" });
        } },
    { Factory::PF_HASKIN, true,
        [](const Order& o) {
            return Value::list(
                { o.orderId, o.product, o.productName, o.fenText(), o.server + EX_HASKIN::NOTIFY_URL });
        } },
    { Factory::PF_QZULVEN, true,
        [](const Order& o) {
            return Value::list({ o.fenText(), o.orderId, o.coinName, o.coinName,
                o.server + EX_ULVEN::NOTIFY_URL, o.coinsText() });
        } },
    { Factory::PF_SORVELX, true,
        [](const Order& o) {
            // The price goes out as text with two decimals, 6 yuan becoming "6.00". The order id
            // is cut to its first 30 characters; a shorter one passes whole, and a longer one
            // loses the end of its time part first.
            return Value::list({ o.game.name, "", "", o.yuanText() + ".00", o.product,
                o.orderId.substr(0, kShortOrderId), o.product, "" });
        } },
    { Factory::PF_QUENBY, true,
        [](const Order& o) {
            return Value::list(
                { true, o.yuan, 0, o.user.uid, o.user.name, o.user.lv, o.orderId, "", o.orderId });
        } },
    { Factory::PF_KVD, true,
        [](const Order& o) {
            return Value::list({ "0", o.user.uid, EX_KVD::kServer, o.orderId, o.yuan });
        } },
    { Factory::PF_QZPX, true,
        [](const Order& o) {
            return Value::list({ o.yuanText(), o.product, o.orderId, o.orderId });
        } },
    { Factory::PF_TBN, false,
        [](const Order& o) {
            return Value::list({ o.orderId, o.yuan, o.product, o.pid, o.coinName });
        } },
    { Factory::PF_ZOLVE, true,
        [](const Order& o) {
            return Value::list({ o.orderId, o.coinName, o.product, o.fenText(), std::to_string(o.user.coin),
                std::to_string(o.user.vip_Lv), std::to_string(o.user.lv), o.game.name, o.user.uid,
                o.user.name, o.user.zone });
        } },
    { Factory::PF_VELTA, true,
        [](const Order& o) {
            return Value::list({ o.yuan, o.orderId, o.coinName });
        } },
    { Factory::PF_BRAMMEL, true,
        [](const Order& o) {
            // Coins are reckoned here from the whole yuan, so they stay an integer: 6 yuan give
            // 60. The coins field of the order is a double.
            return Value::list(
                { o.coinName, "10", o.coinName, o.yuan, "0.1", o.yuan * kCoinsPerYuan, o.orderId, false });
        } },
    { Factory::PF_TESSIN, false,
        [](const Order& o) {
            return Value::list({ "1", o.yuan, o.orderId });
        } },
    { Factory::PF_MIRROK, false,
        [](const Order& o) {
            return Value::list({ o.user.name, o.user.zone, "", numberToText(o.user.add_Time), o.game.name,
                o.server + EX_MIRROK::NOTIFY_URL, "ok", "1", o.yuanText(), o.orderId });
        } },
    { Factory::PF_QZ88, false, nothing },
    { Factory::PF_QZBOOK, false, nothing },
};

// Returns null for an id without a row, which callers use as the test for a known payment channel.
const Channel* findChannel(std::string_view id)
{
    const auto channel = std::ranges::find(kChannels, id, &Channel::id);
    return channel == std::end(kChannels) ? nullptr : channel;
}

bool isOnPage(std::string_view channel)
{
    return channel == Factory::PF_QZ88 || channel == Factory::PF_QZBOOK;
}

// Of the editions for iOS; null on systems without it.
void report(std::string_view what, const Value& charge)
{
    if (const auto analytics = HostService::find("analytics"))
        analytics->call(what, charge);
}

}

bool CommandGame::isPayAction(std::string_view action)
{
    // Covers three groups: the local order, requests for a payment page, known by their prefix,
    // and the credit replies named after a channel.
    return action == "local_pay" || action.starts_with("init_qz") || findChannel(action);
}

CommandGame::Routes CommandGame::payReplies()
{
    // The credit of a purchase comes back under the channel's id.
    static const std::vector<Route> kReplies = [] {
        // The fixed routes come first, then one per channel, all ending in credited. The list is
        // static, so it is built on the first call and reused afterwards.
        std::vector<Route> replies {
            { "local_pay", &CommandGame::localOrdered },
            { "init_qz88", &CommandGame::pageReceived },
            { "init_qzbook", &CommandGame::pageReceived },
            { "buy_energy", &CommandGame::energyBought },
        };
        for (const Channel& channel : kChannels)
            replies.push_back({ channel.id, &CommandGame::credited });
        return replies;
    }();
    return kReplies;
}

// Purchase

Value CommandGame::orderOf(const Value& data) const
{
    // The price list entry is itself a list: yuan at index 0, the product name at index 7. A price
    // that isn't a number counts as 0.
    const Value price = data["data"]["data"][0];
    const double yuan = price.toNumber(0), coins = yuan * kCoinsPerYuan;
    const String coinName = msg(kCoinText), pid = data["pid"].toText();
    // For 6 yuan the product text is "60" followed by the coin name. The order id joins user,
    // zone, pid and the current time with underscores; the time is what tells two purchases of the
    // same item apart.
    const Order order { .pid = data["pid"],
        .yuan = numberToInt(yuan),
        .fen = numberToInt(yuan * 100 + 1e-6), // 0.29 yuan are 29 fen.
        .coins = coins,
        .coinName = coinName,
        .product = numberToText(coins) + coinName,
        .orderId = m_user->uid + "_" + m_user->zone + "_" + pid + "_" + numberToText(Clock::now()),
        .productName = data["data"]["data"][7].toText(),
        .loginKey = LocalStore::getString(LocalStore::LOGIN_ID, false),
        .server = m_game->serverAddress,
        .game = *m_game,
        .user = *m_user };
    // Needs a pf that has a row in the table, as the result is used without a test. PAY makes that
    // check before it calls.
    return findChannel(m_game->pf)->arguments(order);
}

void CommandGame::PAY(const Value& data)
{
    const auto store = PlatformFactory::instance().getExtension();
    const Channel* const channel = findChannel(m_game->pf);
    if (!store || !channel)
        return;
    // Set before the store is called, so that an answer arriving during the call already finds the
    // wait to clear.
    if (channel->waits)
        m_game->addWait("wait_pay");
    // The first callback takes the store's verdict on the payment, the second the end of the
    // purchase, when rewards may be shown.
    store->buy(orderOf(data), { this, &CommandGame::pay_Complete }, { this, &CommandGame::pay_Finish });
    // The reply to this request brings the address or content for the web view and is handled by
    // pageReceived, not by credited.
    if (isOnPage(channel->id))
        send(&ServerGame::send_QZ88Pay, "init_" + m_game->pf, Value::record({ { "pid", data["pid"] } }));
}

void CommandGame::pay_Complete(const String& kind, const Value& data)
{
    // The store can answer long after the purchase began, when this object may no longer be in
    // use.
    if (!isLive())
        return;
    // Nothing was paid as far as the game can tell, so only the wait is lifted. In the other
    // branches it stays up while the server is asked for the credit.
    if (kind.find(kCreditedKind) == String::npos) {
        m_game->clearWait();
    } else if (Factory::isStoreOfIos()) {
        // Keyed by identifier, so a purchase that the store offers twice takes one place in the
        // queue.
        m_receipts.set(data["identifier"], data);
        sendReceipt();
    } else if (m_game->pf == Factory::PF_LOCAL) {
        // Here the data of the callback is the pid itself. The local order has to be placed first;
        // its reply reaches localOrdered, which then asks for the credit.
        send(&ServerGame::send_PayLocal, "local_pay", Value::record({ { "pid", data } }));
    } else {
        PAY_GETCOIN({});
    }
}

// The request channel takes one of them at a time.
void CommandGame::sendReceipt()
{
    // A non-empty m_sentReceipt means that a receipt is under way. Returning early loses nothing,
    // since the receipts stay in m_receipts until a later call.
    if (!m_sentReceipt.empty() || m_receipts.isEmpty() || !root()->_uiLayer) // None at the login screen.
        return;
    m_sentReceipt = m_receipts.keys().front();
    // The receipt stays in the queue while it is being sent; receiptEnded removes it.
    const Value purchase = m_receipts[m_sentReceipt];
    // The store's data carries only the pid, so the price for the report is looked up in the pay
    // configuration.
    const double yuan = m_game->cfg_Pay[purchase["pid"]][0].toNumber(0);
    report("chargeRequested",
        Value::record({ { "orderId", m_sentReceipt }, { "pid", purchase["pid"] }, { "price", yuan },
            { "currency", "CNY" }, { "coins", yuan * kCoinsPerYuan }, { "paymentType", "苹果官方" } }));
    send(&ServerGame::send_ApplePay, m_game->pf,
        Value::record({ { "identifier", m_sentReceipt }, { "mac", "" }, { "receipt", purchase["receipt"] },
            { "pid", purchase["pid"] } }));
}

// One that was not credited stays with the adapter until the next login.
void CommandGame::receiptEnded()
{
    // The exchange empties m_sentReceipt in the same step that yields the key to erase. Without
    // that, the guard in sendReceipt would hold back the receipts still waiting.
    m_receipts.erase(std::exchange(m_sentReceipt, {}));
    later([this] { sendReceipt(); });
}

void CommandGame::resumePurchases()
{
    // On iOS payUpdate only appends to this list, so it has to start empty before old purchases
    // are offered again.
    m_game->payReward = Value::list();
    // Uses the same callbacks as PAY, so an unfinished purchase takes the ordinary path from
    // pay_Complete onwards.
    if (const auto store = PlatformFactory::instance().getExtension())
        store->offerUnfinished({ this, &CommandGame::pay_Complete }, { this, &CommandGame::pay_Finish });
}

void CommandGame::localOrdered(const Value&) { PAY_GETCOIN({}); }

// Sent under the channel's id, which is why the reply lands in credited.
void CommandGame::PAY_GETCOIN(const Value&) { send(&ServerGame::send_PayFinish, m_game->pf); }

void CommandGame::pageReceived(const Value& reply)
{
    m_game->webView = reply["data"].toText();
    showPanel("PanelWebPay");
}

// Credit

void CommandGame::credited(const Value& reply)
{
    const Value data = reply["data"];
    // The reply holds only some of these entries; a missing one must not overwrite what the player
    // already has.
    for (const char* key : { "spend_gift", "amass_buy" })
        if (!data[key].isNone())
            m_user->attrs.set(key, data[key]);
    if (!data["new_num"].isNone())
        m_user->new_Num = data["new_num"].toNumber(0);
    // Has to precede the end of the purchase below, because payShow reads the rewards that this
    // call collects.
    payUpdate(data);

    const auto store = PlatformFactory::instance().getExtension();
    if (!store)
        return;
    if (Factory::isStoreOfIos()) {
        // The identifier comes from the parameters returned with the reply, and so names the
        // receipt that was credited.
        const String identifier = reply["params"]["identifier"].toText();
        report("chargeDone", Value::record({ { "orderId", identifier } }));
        // The wait is left up on this path; it is cleared when the player confirms the notice in
        // pay_Finish.
        store->finish(identifier); // Completes in its own time.
        receiptEnded();
        return;
    }
    // Calls a copy, so the callable lives until it returns even if comCall is replaced during the
    // call.
    const auto complete = store->comCall;
    complete();
    m_game->clearWait();
}

void CommandGame::payUpdate(const Value& data)
{
    // Names for the two bare flags passed to setData. A reply without syn_data is taken to hold
    // the full state, which replaces the old one instead of being merged.
    constexpr bool kIsGift = false, kReplacesAll = true;
    if (!data["syn_data"].isNone())
        m_user->setData(data["syn_data"]);
    else
        m_user->setData(data["syn_all_data"], kIsGift, kReplacesAll);

    const Value attrs = m_user->attrs;
    for (const char* key : { "shop", "mon_card", "pay_first" })
        if (!data[key].isNone())
            attrs.set(key, data[key]);
    // The type belongs to pay_first and is taken over only together with it.
    if (!data["pay_first"].isNone())
        attrs.set("pay_first_type", data["pay_first_type"]);

    if (!Factory::isStoreOfIos()) // There the gifts of an earlier receipt may still wait for their notice.
        m_game->payReward = Value::list();
    // One purchase can bring several gifts with several rewards each; they are flattened into a
    // single list. On iOS two receipts credited before the first notice is confirmed thus share
    // one reward window.
    for (const Value& gift : data["gifts"].items())
        for (const Value& reward : m_user->getRewards(gift["rewards_dict"], /*isSyn*/ false).items())
            m_game->payReward.push(reward);
    announce(MainEvent::UPDATE_BUILD);
    m_merchants->updateRandomShopState();
}

void CommandGame::pay_Finish()
{
    if (!isLive())
        return;
    if (!Factory::isStoreOfIos()) {
        payShow();
        return;
    }
    // The notice may outlast this object, hence the second check. Rewards wait until it is closed,
    // so the two windows don't overlap.
    const auto dismissed = [this] {
        if (!isLive())
            return;
        m_game->clearWait();
        payShow();
    };
    Alert::show(msg(kNoticeTitle), msg(kBoughtText), { { msg(kConfirmText), { this, dismissed } } });
}

void CommandGame::payShow()
{
    // Emptied as it is read, so a second call, as after two notices on iOS, shows no reward twice.
    const Value rewards = std::exchange(m_game->payReward, Value::list());
    // The rewards are captured by value, since payReward is already empty when a tutorial ends and
    // the window opens. The announcements below don't wait for that.
    if (!rewards.isEmpty())
        afterTutorial([rewards] {
            announce(MainEvent::SHOW_REWARD,
                Value::record({ { "data", rewards }, { "title", msg(kRewardTitle) } }));
        });
    announce(MainEvent::UPDATE_HEAD);
    announce(MainEvent::PAY_UPDATE);
    // The flag is cleared while it is read, so one rise in level is announced once.
    if (std::exchange(m_user->isVipLevelUp, false))
        announce(MainEvent::UPDATE_VIPLEVELUP);
}

// Energy

void CommandGame::BREAK_ENERGY(const Value&)
{
    checkDay();
    constexpr int kMost = 3, kMostExtra = 6, kBought = 7;
    const Value config = systemConstant("energy_config"), prices = systemConstant("energy_price");
    const int count = m_user->attrs["energy_buy"].toInt();
    // The count of purchases already made is held against the player's own limit before the energy
    // level is looked at.
    if (count >= m_user->getEnergyBuyMax()) {
        toast(kNoMoreTodayText);
        return;
    }
    // Full means that ordinary and extra energy together reach the sum of both limits; with limits
    // of 100 and 50, a player holding 120 and 30 is turned away.
    if (m_user->getEnergy() + m_user->getEnergyExt() >= config[kMost].toInt() + config[kMostExtra].toInt()) {
        toast(kFullText);
        return;
    }
    // The price rises with the count and then stays at the last entry: with prices 10, 20, 30, a
    // count of 1 costs 20 and a count of 5 costs 30. The list needs at least one entry.
    const int price = prices[std::min(count, prices.size() - 1)].toInt();
    const String energy = config[kBought].toText() + msg(kEnergyText);
    // Captures the price shown in the question, so the check on confirming uses the same amount.
    const auto buy = [this, price] { confirmEnergy(price); };
    // In a tutorial an ordinary question would lie under the mask, and move the steps on.
    ViewManager::instance().showAlert("", msg(kBuyEnergyText, { price, energy, count }),
        Value::list({ alertButton({ this, buy }), alertButton() }), {}, /*isSys*/ m_guide->isGuide());
}

void CommandGame::confirmEnergy(int price)
{
    // A tutorial must not lead away to the recharge screen, so with too few coins the purchase
    // just doesn't go ahead.
    const bool offersRecharge = !m_guide->isGuide();
    if (isLive() && m_user->checkCurrency(price, "coin", offersRecharge))
        buyEnergy({});
}

void CommandGame::energyBought(const Value& reply)
{
    m_user->setData(reply["data"]["syn_data"]);
    // Stored for the next BREAK_ENERGY, which picks both the price and the daily limit check from
    // this count.
    m_user->attrs.set("energy_buy", reply["data"]["energy_buy"]);
    announce(MainEvent::UPDATE_HEAD);
    toast(kBoughtText);
}
