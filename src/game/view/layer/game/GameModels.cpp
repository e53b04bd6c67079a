/*
 * Keeps one table of the feature models and drives their life from it. Each entry pairs an id with
 * a function that makes the model and one that renews it; registering, renewing and unregistering
 * walk the same table. Start-up registers the models, a logout renews them in place, and clearing
 * the root unregisters them. ModelGame and ModelUser are not in the table; forgetPlayer clears
 * those.
 */
#include "game/manager/ModelManager.h"
#include "game/view/layer/fight/FightData.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/game/Game.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/activity/ModelActivity.h"
#include "game/view/panel/bag/ModelBag.h"
#include "game/view/panel/bingo/ModelBingo.h"
#include "game/view/panel/chat/ModelChat.h"
#include "game/view/panel/chess/ModelChess.h"
#include "game/view/panel/dogbusinessmenshop/ModelBusinessmen.h"
#include "game/view/panel/dragon/ModelDragon.h"
#include "game/view/panel/friend/ModelFriend.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "game/view/panel/godweapon/ModelGodTask.h"
#include "game/view/panel/goldbuy/ModelGoldBuy.h"
#include "game/view/panel/graveore/ModelGraveOre.h"
#include "game/view/panel/hell/ModelHellScene.h"
#include "game/view/panel/horcrux/ModelHorcrux.h"
#include "game/view/panel/mail/ModelMail.h"
#include "game/view/panel/openaward/ModelOpenAward.h"
#include "game/view/panel/pay/ModelPay.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/rank/ModelRank.h"
#include "game/view/panel/roleinfo/ModelRole.h"
#include "game/view/panel/selectname/ModelSelectName.h"
#include "game/view/panel/servicelist/ModelServiceList.h"
#include "game/view/panel/setting/ModelSetting.h"
#include "game/view/panel/shop/ModelRandomShop.h"
#include "game/view/panel/shop/ModelRefleshShop.h"
#include "game/view/panel/shop/ModelShop.h"
#include "game/view/panel/sign/ModelSign.h"
#include "game/view/panel/task/ModelTask.h"

namespace {

struct FeatureModel {
    // A view, not a copy: the text behind it has to outlive the table.
    std::string_view id;
    Ref<ModelBase> (*create)();
    void (*renew)(ModelBase& model); // Null for one that lasts.
};

// Commands and panels keep a model for the whole run, so it takes the state of a new one.
template <class Model> void renew(ModelBase& model)
{
    model.clear();
    // The state of a fresh model is copied into the old object, so pointers to it stay valid.
    // Model therefore has to be copy-assignable, and a model of another type under this id makes
    // the cast throw std::bad_cast.
    dynamic_cast<Model&>(model) = *make<Model>();
}

// The lambda captures nothing, so it turns into a plain function pointer and the table can be
// constexpr.
template <class Model> constexpr FeatureModel feature()
{
    return { Model::IDENTITY, [] { return Ref<ModelBase>(make<Model>()); }, renew<Model> };
}

// It lists all anew before anybody sees it, and keeps the rest for whoever comes next.
template <class Model> constexpr FeatureModel lasting()
{
    // Made like the others, but the null makes renewModels pass it over.
    return { Model::IDENTITY, feature<Model>().create, nullptr };
}

// Of the features, one each while the root stands. The request channel needs the first one.
constexpr FeatureModel kModels[] = {
    feature<ModelGuide>(),
    feature<ModelFight>(),
    feature<ModelSelectName>(),
    feature<ModelOpenAward>(),
    feature<ModelSign>(),
    feature<ModelRole>(),
    feature<ModelBag>(),
    lasting<ModelMail>(),
    lasting<ModelChat>(),
    feature<ModelFriend>(),
    feature<ModelGodMain>(),
    feature<ModelGodTask>(),
    feature<ModelPVE>(),
    lasting<ModelTask>(),
    feature<ModelRandomShop>(),
    feature<ModelDragon>(),
    feature<ModelShop>(),
    feature<ModelRefleshShop>(),
    feature<ModelBusinessmen>(),
    feature<ModelBingo>(),
    feature<ModelPay>(),
    feature<ModelGoldBuy>(),
    feature<ModelServiceList>(),
    feature<ModelSetting>(),
    feature<ModelHellScene>(),
    feature<ModelActivity>(),
    feature<ModelChess>(),
    feature<ModelRank>(),
    feature<ModelHorcrux>(),
    feature<ModelGraveOre>(),
};

}

// Creates new objects in table order; initGameSet does this ahead of registerServer.
void Game::registerModels()
{
    for (const FeatureModel& model : kModels)
        ModelManager::instance().registerModel(model.id, model.create());
}

void Game::renewModels()
{
    // An id without a registered model is skipped, as is an entry without a renew function.
    for (const FeatureModel& feature : kModels)
        if (ModelBase* const model = ModelManager::instance().getModel(feature.id); model && feature.renew)
            feature.renew(*model);
}

// Takes out the lasting ones too, so the next root starts with new models throughout.
void Game::unregisterModels()
{
    for (const FeatureModel& model : kModels)
        ModelManager::instance().unregister(model.id);
}
