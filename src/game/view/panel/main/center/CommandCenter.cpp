/*
 * Decides what stands in the city and hands it to PanelCenter. On "showscreen" the configured
 * buildings are filtered, sorted and passed on, and the two merchants are then added or removed by
 * the player's state. Role, name and level events refresh the figure, and a separate action looks
 * for the thief. Building records are made afresh from the configuration on each use, so a
 * visibility set here lives only in the record handed to the panel.
 */
#include "game/view/panel/main/center/CommandCenter.h"

#include "game/base/Shorthand.h"
#include "game/data/ItemBuildData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/main/center/PanelCenter.h"
#include "game/view/panel/main/center/RoleScene.h"
#include "game/view/panel/shop/ModelRandomShop.h"
#include "platform/app/Random.h"

namespace {

constexpr int kThief = 34; // Function

constexpr std::pair<int, std::string_view> kMerchants[] = {
    { ModelRandomShop::kDog, ModelRandomShop::SHOP_DOG },
    { ModelRandomShop::kBusinessmen, ModelRandomShop::SHOP_BUSINESSMEN },
};

RoleScene::Buildings configuredBuildings()
{
    RoleScene::Buildings buildings;
    for (const Value& item : gameModel().embedConfig["build"]["item"].items()) {
        buildings.push_back(make<ItemBuildData>());
        buildings.back()->setData(item, systemConstant("build"));
    }
    return buildings;
}

}

void CommandCenter::init()
{
    model<ModelRandomShop>().updateRandomShopState();
    m_listeners.add(MainEvent::UPDATE_ROLE, { this, &CommandCenter::portraitChanged });
    m_listeners.add(MainEvent::CHANGE_NAME, { this, &CommandCenter::nameChanged });
    m_listeners.add(MainEvent::UPDATE_LVUP, { this, &CommandCenter::levelRose });
    m_listeners.add(MainEvent::UPDATE_BUILD, { this, &CommandCenter::merchantsChanged });
}

void CommandCenter::viewMessage(const String& action, const Value&)
{
    if (action == "showscreen")
        showBuildings();
    else if (action == "check_thief")
        checkThief();
    else if (action == "thief")
        announce(MainEvent::GET_THIEF);
}

void CommandCenter::showBuildings()
{
    RoleScene::Buildings buildings = configuredBuildings();
    std::erase_if(buildings, [](const auto& building) { return !building->visible; });
    // The sort is stable, so buildings with the same index keep their order from the
    // configuration.
    std::ranges::stable_sort(buildings, {}, &ItemBuildData::index);
    view<PanelCenter>()->initBuild(std::move(buildings));
    // Follows initBuild because it updates single buildings in the panel that initBuild has just
    // filled.
    merchantsChanged({});
}

void CommandCenter::showBuilding(int id, bool isVisible)
{
    // An id that is not configured changes nothing.
    for (const auto& building : configuredBuildings()) {
        if (building->id != id)
            continue;
        building->visible = isVisible;
        view<PanelCenter>()->updateBuild(building);
    }
}

void CommandCenter::merchantsChanged(const Value& data)
{
    // A message with visible 0 hides just the building it names. Otherwise both merchants are
    // checked against the player's state, whichever of them the message was about.
    if (data["visible"] == 0) {
        showBuilding(data["id"].toInt(), false);
        return;
    }
    for (const auto& [building, shop] : kMerchants)
        showBuilding(building, userModel().isCanShowRandomShop(String(shop)));
}

void CommandCenter::checkThief()
{
    if (!userModel().getUnlock(kThief))
        return;
    ModelGame& game = gameModel();
    // Comes before the tests below, which read the thief's state from the same model.
    game.getLocalSneak();
    // A reward takes precedence over the thief himself, and he is placed only when sneakTime is 0.
    // At most one of the three steps is taken in a call.
    if (game.sneakReward)
        view<PanelCenter>()->addSneakReward();
    else if (game.sneakTime == 0)
        view<PanelCenter>()->addSneak();
    else if (randomUnit() < systemConstant("thief")["pro"].toNumber(0))
        game.checkSneak(); // If he is due, he comes at the next return home.
}

void CommandCenter::portraitChanged(const Value&) { view<PanelCenter>()->updateRole(); }

void CommandCenter::nameChanged(const Value&) { view<PanelCenter>()->updateRoleName(); }

void CommandCenter::levelRose(const Value&)
{
    view<PanelCenter>()->updateRoleName();
    view<PanelCenter>()->addSceneGuide();
}
