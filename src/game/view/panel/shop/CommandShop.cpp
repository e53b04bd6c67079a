/*
 * Drives one open shop: it requests the stock, handles paid refreshes, takes in purchases and
 * counts down a visiting merchant. Replies change ModelShop first and then the screen, which is
 * bound again from the model's list. The shop's type is taken once at the start and used for the
 * requests and cost lookups, so it must be in the model before this command starts. Handlers of
 * replies and events look the screen up before touching it, since it may have closed meanwhile.
 */
#include "game/view/panel/shop/CommandShop.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_HeadSayPop.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/shop/ModelRandomShop.h"
#include "game/view/panel/shop/ModelShop.h"
#include "game/view/panel/shop/PanelShop.h"
#include "game/view/panel/shop/ServerShop.h"

namespace {

constexpr int kBoughtText = 20140, kRefreshedText = 20334, kRefreshQuestion = 30163;
constexpr int kQuestionLine = 16;

}

void CommandShop::init()
{
    m_type = model<ModelShop>().type;
    m_listeners.add(MainEvent::SHOP_BUY_COMPLETE, { this, &CommandShop::bought });
    m_listeners.add(MainEvent::PAY_UPDATE, { this, &CommandShop::paid });
}

void CommandShop::clear()
{
    // The callback is bound to this command, so it must go before the command does.
    // ModelRandomShop::tick then carries the count on without a screen.
    if (const auto merchants = findModel<ModelRandomShop>(); merchants && server())
        merchants->timeUpdateCallbackDict.erase(m_type);
    CommandBase::clear();
}

void CommandShop::viewMessage(const String& action, const Value&)
{
    if (action == "init")
        startStay();
    if (action == "init" || action == "auto_refresh")
        server<ServerShop>()->send_info("info", params());
    else if (action == "refresh")
        askRefresh();
}

void CommandShop::serverMessage(const String& action, const Value& reply)
{
    if (action == "refresh" && findModel<ModelShop>()) {
        refreshed(reply["data"]);
    } else if (const auto screen = view<PanelShop>(); screen && action == "info") {
        ModelShop& shop = model<ModelShop>();
        shop.setStock(reply["data"]);
        closePanel("PanelGoodsInfo"); // It orders by the slot, which has other goods now.
        screen->bind(shop.list);
        screen->say().comein();
    }
}

void CommandShop::askRefresh()
{
    if (renewIfDue())
        return;
    const ModelUser& user = userModel();
    const String price = std::to_string(user.getShopRefreshCost(m_type))
        + Tools::getCostTypeStr(user.getShopRefreshCostType(m_type));
    // A stock that renews meanwhile has come for nothing.
    const auto refreshSame = [this, stock = model<ModelShop>().list] {
        // Time passes while the question is open, so both conditions are checked again on the
        // answer. setStock builds a new list for each reply, so a different list means the price
        // was asked for goods that are gone.
        if (stock.isSame(model<ModelShop>().list) && !renewIfDue())
            refresh();
    };
    constexpr bool kIsSystem = false;
    ViewManager::instance().showAlert("", msg(kRefreshQuestion, { price, user.getShopRefreshCount(m_type) }),
        Value::list({ alertButton({ this, refreshSame }), alertButton() }), {}, kIsSystem, kQuestionLine);
}

bool CommandShop::renewIfDue()
{
    const auto screen = view<PanelShop>();
    const bool isDue = screen && gameModel().serverTime >= model<ModelShop>().renewsAt;
    if (isDue)
        screen->renew();
    return isDue;
}

void CommandShop::refresh()
{
    const ModelUser& user = userModel();
    if (view() && user.checkCurrency(user.getShopRefreshCost(m_type), user.getShopRefreshCostType(m_type)))
        server<ServerShop>()->send_refresh("refresh", params());
}

void CommandShop::refreshed(const Value& data)
{
    // The count and the balance belong to the player, so they are stored even when the shop has
    // closed; only the steps after the check need the screen.
    userModel().setShopRefreshCount(data["info"]["n"].toInt(), m_type);
    userModel().setData(data["syn_data"]);
    announce(MainEvent::UPDATE_HEAD);
    const auto screen = view<PanelShop>();
    if (!screen)
        return;
    ModelShop& shop = model<ModelShop>();
    shop.setStock(data);
    screen->bind(shop.list);
    screen->updateCost();
    toast(kRefreshedText);
    screen->say().refresh();
}

void CommandShop::bought(const Value& reply)
{
    const auto screen = view<PanelShop>();
    if (!screen)
        return;
    screen->updateCost();
    // A reply without a type falls back to this shop's own. One for another shop updates the purse
    // and nothing more.
    if (reply["params"]["type"].toText(m_type) != m_type)
        return;
    toast(kBoughtText);
    ModelShop& shop = model<ModelShop>();
    shop.setBought(reply["data"]["info"]["b"]);
    screen->bind(shop.list);
    if (shop.isSoldOut())
        screen->say().sellout();
    else
        screen->say().buy();
}

// From some VIP level on a merchant never leaves, and the count of his stay has ended.
void CommandShop::paid(const Value&)
{
    const auto screen = view<PanelShop>();
    if (screen && userModel().computeRandomShopLeaveTime(m_type) == ModelRandomShop::SHOP_FOREVRE)
        screen->showRefreshHour();
}

// A merchant who stays for good, or has gone already, is a shop like any other.
void CommandShop::startStay()
{
    if (m_type != ModelShop::SHOP_DOG && m_type != ModelShop::SHOP_BUSINESSMEN)
        return;
    ModelRandomShop& merchants = model<ModelRandomShop>();
    // The stay is stored even when it is not positive. SHOP_FOREVRE, -99999, stops at the check
    // below, so no count is started for it.
    const int stay = merchants.durationSecDic[m_type] = userModel().computeRandomShopLeaveTime(m_type);
    if (stay <= 0)
        return;
    view<PanelShop>()->updateRandomShopState();
    merchants.startTimer(m_type, stay);
    merchants.timeUpdateCallbackDict[m_type] = { this, &CommandShop::countStay };
    // Called once by hand, so that the time shows at once and not only from the first tick.
    countStay(0);
}

void CommandShop::countStay(int)
{
    const auto screen = view<PanelShop>();
    if (!screen)
        return;
    ModelRandomShop& merchants = model<ModelRandomShop>();
    int& left = merchants.durationSecDic[m_type];
    screen->updateRandomShopTimer(Tools::formatTime(std::max(left, 0)));
    // With 2 left the calls show 2, 1 and 0, then 0 once more with left at -1, and that last call
    // ends the stay. The clamp above is for display only.
    if (left >= 0) {
        --left;
        return;
    }
    screen->randomShopTimeEnd();
    merchants.timeUpdateCallbackDict.erase(m_type);
    merchants.endStay(m_type);
}
