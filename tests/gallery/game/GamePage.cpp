/*
 * Prepares a sample player and the game's pictures before a gallery page draws its content. The
 * constructor only wraps the page's builder; when the gallery builds the page, the models are
 * filled first, then the queued assets, the picture library and one skeleton load in turn, each
 * step starting from the callback of the one before. The page's own builder runs last, so it can
 * count on the models and pictures being there.
 */
#include "gallery/game/GamePage.h"

#include "game/data/ModelUser.h"
#include "game/manager/ModelManager.h"
#include "game/manager/SkeletonManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/bag/ModelBag.h"
#include "game/view/panel/dragon/ModelDragon.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "game/view/panel/horcrux/ModelHorcrux.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "platform/file/Assets.h"
#include "platform/file/Files.h"
#include "platform/file/Library.h"
#include "platform/skeleton/Skeleton.h"
#include "standin/World.h"

namespace {

// Walks the folders recursively and uses each file's full path as a key; the 0 is only a
// placeholder. A folder that can't be listed adds nothing.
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

// Reuses a registered model, so a page built later in the same run works on the same objects as
// the one before.
template <class Model> Model& model()
{
    const auto known = ModelManager::instance().getModel<Model>();
    return known ? *known : *ModelManager::instance().registerModel<Model>();
}

// The large ones, which come in a library, and the common effects.
void loadPictures(const Callback<void()>& loaded)
{
    ResourceLibrary::instance().load(
        Files::read("app:/assets/mod/main.lib").value_or(Bytes()), [loaded](bool) {
            // The skeleton itself isn't used; its arrival is the signal to go on.
            const auto done = [loaded](const Ref<Skeleton>&) { loaded(); };
            SkeletonManager::instance().getArmature("lib", "", done);
        });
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
    model<ModelPVE>();
    model<ModelBag>();
    model<ModelDragon>();
    model<ModelGodMain>();
    model<ModelHorcrux>();

    Tools::$assetsData = Value::record();
    listFiles("app:/assets", Tools::$assetsData);
    for (const String& address :
        Tools::getAssetsArr(Tools::$assetsData, { "assets/texture/", "assets/font/", "assets/particle/" }))
        game.assetManager->enqueue(address);
    // Only a progress of exactly 1 starts the next stage, so partial reports are passed over.
    game.assetManager->loadQueue([entered](double progress) {
        if (progress == 1)
            loadPictures(entered);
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
