/*
 * Tracks the two visiting merchants. Their presence is noted before a battle and compared later,
 * so a notice is shown only for one who has come in between. During a stay, a tick per shop type
 * either calls the open shop's callback, which then does the counting, or counts durationSecDic
 * down itself. When the count runs out, the tick is ended and an event tells that the building is
 * no longer visible.
 */
#include "game/view/panel/shop/ModelRandomShop.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/TimeManager.h"
#include "game/view/layer/game/ModelGame.h"

namespace {

constexpr int kDogText = 20559, kBusinessmenText = 20561;

}

void ModelRandomShop::randomShopBattleBefore()
{
    isDogComeBattleBefore = userModel().isCanShowRandomShop(String(SHOP_DOG));
    isBusinessComeBattleBefore = userModel().isCanShowRandomShop(String(SHOP_BUSINESSMEN));
}

void ModelRandomShop::randomShopShow()
{
    if (!isDogComeBattleBefore && userModel().isCanShowRandomShop(String(SHOP_DOG)))
        showShopAlert(kDog, msg(kDogText), {});
    if (!isBusinessComeBattleBefore && userModel().isCanShowRandomShop(String(SHOP_BUSINESSMEN)))
        showShopAlert(kBusinessmen, msg(kBusinessmenText), {});
}

void ModelRandomShop::showShopAlert(int building, const String& text, const String& figure)
{
    gameModel().openShopId = building;
    if (building == kDog || building == kBusinessmen)
        isShowRandomShop = true;
    buildid = building;
    desc = text;
    id = figure;
    showPanel("PanelRandomShopAlert");
}

void ModelRandomShop::updateData(const Value& data)
{
    // Keys missing from the reply leave the player's stored state as it was.
    for (const char* key : { "shop", "madman_shop" })
        if (const Value state = data[key]; !state.isNone())
            userModel().attrs.set(key, state);
}

void ModelRandomShop::updateRandomShopState()
{
    for (const std::string_view shop : { SHOP_BUSINESSMEN, SHOP_DOG }) {
        const String type(shop);
        const int left = userModel().computeRandomShopLeaveTime(type);
        // One who never leaves needs no count, so a tick from a limited stay is ended.
        if (left == SHOP_FOREVRE) {
            endTimer(type);
        } else {
            startTimer(type, left);
            durationSecDic[type] = left;
        }
    }
}

void ModelRandomShop::startTimer(const String& type, int seconds)
{
    // With no time left a running tick is ended and none is started. An unknown type registers
    // nothing.
    if (seconds <= 0)
        endTimer(type);
    else if (type == SHOP_DOG)
        TimeManager::instance().registerTick(type, { this, &ModelRandomShop::tickDog });
    else if (type == SHOP_BUSINESSMEN)
        TimeManager::instance().registerTick(type, { this, &ModelRandomShop::tickBusinessmen });
}

void ModelRandomShop::endTimer(const String& type) { TimeManager::instance().unregister(type); }

void ModelRandomShop::tick(const String& type, int seconds)
{
    if (const auto open = timeUpdateCallbackDict.find(type);
        open != timeUpdateCallbackDict.end() && open->second) {
        const auto update = open->second; // It may end the stay and take itself out.
        update(seconds);
        return;
    }
    // With 2 left, two ticks bring it to 0 and the third ends the stay. A type without an entry
    // starts at 0 and ends on its first tick.
    int& left = durationSecDic[type];
    if (left > 0) {
        --left;
        return;
    }
    endStay(type);
}

void ModelRandomShop::endStay(const String& type)
{
    endTimer(type);
    announce(MainEvent::UPDATE_BUILD,
        Value::record({ { "id", type == SHOP_DOG ? kDog : kBusinessmen }, { "visible", 0 } }));
}

void ModelRandomShop::clear()
{
    endTimer(String(SHOP_DOG));
    endTimer(String(SHOP_BUSINESSMEN));
}
