#include "gallery/game/GamePage.h"

#include "game/data/ModelUser.h"
#include "game/manager/ModelManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/file/Assets.h"
#include "platform/file/Files.h"
#include "standin/World.h"

namespace {

void listFiles(const String& folder, const Value& manifest)
{
    for (const auto& entry : Files::list(folder).value_or(std::vector<Files::Entry>())) {
        const String address = folder + "/" + entry.name;
        if (entry.isFolder)
            listFiles(address, manifest);
        else
            manifest.set(address, 0);
    }
}

template <class Model> Model& model()
{
    const auto known = ModelManager::instance().getModel<Model>();
    return known ? *known : *ModelManager::instance().registerModel<Model>();
}

void enterSampleWorld(const Callback<void()>& entered)
{
    auto& game = model<ModelGame>();
    game.applyConfig(Value::record({ { "cfg", World::sample().tables() } }));
    game.assetManager = make<AssetManager>();
    auto& user = model<ModelUser>();
    user.lv = 30;
    user.gold = 128'600;
    user.coin = 2'450;

    Tools::$assetsData = Value::record();
    listFiles("app:/assets", Tools::$assetsData);
    for (const String& address :
        Tools::getAssetsArr(Tools::$assetsData, { "assets/texture/", "assets/font/", "assets/particle/" }))
        game.assetManager->enqueue(address);
    game.assetManager->loadQueue([entered](double progress) {
        if (progress == 1)
            entered();
    });
}

}

GamePage::GamePage(std::string name, const Build& build, double captureSeconds)
    : GalleryPage(
        std::move(name),
        [build](Container& page) {
            enterSampleWorld({ &page, [&page, build] { build(page); } });
        },
        captureSeconds)
{
}
