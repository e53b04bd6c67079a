/*
 * Supplies the recharge screen with its products. The "init" message and each PAY_UPDATE lead to
 * askProducts, which on iOS consults the store first, and then to showProducts, which binds the
 * list to the screen. The wait named by kWait spans the time between the two.
 */
#include "game/view/panel/pay/CommandPay.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/pf/EX_IOS.h"
#include "game/pf/PlatformFactory.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/pay/PanelPay.h"

namespace {

const String kWait = "pay_list";

}

void CommandPay::init() { m_listeners.add(MainEvent::PAY_UPDATE, { this, &CommandPay::purchased }); }

void CommandPay::clear()
{
    if (const auto game = findModel<ModelGame>(); game && server()) {
        game->isPayIndex = 0;
        // The screen may close before the products have come, so a wait still pending is lifted
        // here.
        if (std::ranges::count(game->waiting, kWait))
            game->deleteWait(kWait);
    }
    CommandBase::clear();
}

void CommandPay::viewMessage(const String& action, const Value&)
{
    if (action == "init")
        askProducts();
}

// The store of iOS sells only what it has been asked about.
void CommandPay::askProducts()
{
    gameModel().addWait(kWait);
    // Null when the platform's extension isn't the iOS one; the products are then shown without
    // asking.
    const auto store = dynamic_cast<EX_IOS*>(PlatformFactory::instance().getExtension());
    if (!store) {
        showProducts();
        return;
    }
    const Value ids = Value::list();
    for (const Value& product : gameModel().getPay().items())
        ids.push(product["id"]);
    store->showList(ids, { this, &CommandPay::showProducts });
}

void CommandPay::showProducts()
{
    // The store answers later, and the screen may be gone by then.
    const auto screen = view<PanelPay>();
    if (!screen)
        return;
    gameModel().deleteWait(kWait);
    screen->bind(gameModel().getPay());
}

void CommandPay::purchased(const Value&)
{
    const auto screen = view<PanelPay>();
    if (!screen)
        return;
    screen->update();
    askProducts();
    screen->showPop();
}
