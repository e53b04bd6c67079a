#include "game/utils/BuiltInTextures.h"

#include "game/base/Shorthand.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/display/Texture.h"
#include "platform/file/Assets.h"
#include "platform/file/Library.h"

namespace {

constexpr std::string_view kStaysLoaded = "ui_main_";

Ref<Texture> keep(const String& source, const Ref<Bitmap>& bitmap)
{
    const Ref<Texture> texture = Texture::fromBitmap(bitmap);
    texture->name = source;
    if (const auto game = findModel<ModelGame>(); game && game->assetManager) {
        game->assetManager->addTexture(source, texture);
        if (source.find(kStaysLoaded) == String::npos)
            game->bitmaps.insert(game->bitmaps.begin(), source);
    }
    return texture;
}

bool isWanted(const String& source)
{
    const auto game = findModel<ModelGame>();
    return game && game->assetManager && !game->assetManager->hasTexture(source);
}

}

Ref<Texture> builtInTexture(const String& source)
{
    const Ref<Bitmap> bitmap = source.empty() ? nullptr : ResourceLibrary::instance().image(source);
    return bitmap ? keep(source, bitmap) : nullptr;
}

bool loadBuiltInTexture(const String& source, const Callback<void()>& done)
{
    gameModel().checkBitmapIndex(source);
    const auto decoded = [source, done](Ref<Bitmap> bitmap) {
        if (bitmap && isWanted(source))
            keep(source, bitmap);
        done();
    };
    return isWanted(source) && ResourceLibrary::instance().loadImage(source, decoded);
}
