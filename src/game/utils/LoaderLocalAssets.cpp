#include "game/utils/LoaderLocalAssets.h"

#include "platform/file/Files.h"
#include "platform/file/Library.h"

LoaderLocalAssets& LoaderLocalAssets::getInstance()
{
    static const Ref<LoaderLocalAssets> instance = make<LoaderLocalAssets>();
    return *instance;
}

void LoaderLocalAssets::begin(const String& address)
{
    m_load.own(Files::loadBytes(address, [this](std::optional<Bytes>& bytes) {
        if (bytes)
            finish(std::move(*bytes));
        else
            fail();
    }));
}

void LoaderLocalAssets::finish(Bytes bytes)
{
    m_load.own(ResourceLibrary::instance().load(std::move(bytes), [this](bool isLibrary) {
        if (isLibrary)
            LoaderNetAssets::finish({});
        else
            fail();
    }));
}
