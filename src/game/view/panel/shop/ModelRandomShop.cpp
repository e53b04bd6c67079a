#include "game/view/panel/shop/ModelRandomShop.h"

#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/manager/ModelManager.h"
#include "game/manager/TimeManager.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"

namespace {

constexpr int kDogText = 20559, kBusinessmenText = 20561;

ModelUser& user() { return *ModelManager::instance().getModel<ModelUser>(); }

}

void ModelRandomShop::randomShopBattleBefore()
{
    isDogComeBattleBefore = user().isCanShowRandomShop(String(SHOP_DOG));
    isBusinessComeBattleBefore = user().isCanShowRandomShop(String(SHOP_BUSINESSMEN));
}

void ModelRandomShop::randomShopShow()
{
    if (!isDogComeBattleBefore && user().isCanShowRandomShop(String(SHOP_DOG)))
        showShopAlert(kDog, Tools::getLanguageStr(kDogText), {});
    if (!isBusinessComeBattleBefore && user().isCanShowRandomShop(String(SHOP_BUSINESSMEN)))
        showShopAlert(kBusinessmen, Tools::getLanguageStr(kBusinessmenText), {});
}

void ModelRandomShop::showShopAlert(int building, const String& text, const String& figure)
{
    ModelManager::instance().getModel<ModelGame>()->openShopId = building;
    if (building == kDog || building == kBusinessmen)
        isShowRandomShop = true;
    buildid = building;
    desc = text;
    id = figure;
    ViewManager::instance().showPanel("PanelRandomShopAlert");
}

void ModelRandomShop::updateData(const Value& data)
{
    for (const char* key : { "shop", "madman_shop" })
        if (const Value state = data[key]; !state.isNone())
            user().attrs.set(key, state);
}

void ModelRandomShop::updateRandomShopState()
{
    for (const std::string_view shop : { SHOP_BUSINESSMEN, SHOP_DOG }) {
        const String type(shop);
        const int left = user().computeRandomShopLeaveTime(type);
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
    DispatchManager::instance().dispatch(MainEvent::UPDATE_BUILD,
        Value::record({ { "id", type == SHOP_DOG ? kDog : kBusinessmen }, { "visible", 0 } }));
}

void ModelRandomShop::clear()
{
    endTimer(String(SHOP_DOG));
    endTimer(String(SHOP_BUSINESSMEN));
}
