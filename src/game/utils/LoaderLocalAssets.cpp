#include "game/utils/LoaderLocalAssets.h"

#include "platform/app/Log.h"
#include "platform/file/Files.h"
#include "platform/file/Library.h"

LoaderLocalAssets& LoaderLocalAssets::getInstance()
{
    static const Ref<LoaderLocalAssets> loader = make<LoaderLocalAssets>();
    return *loader;
}

void LoaderLocalAssets::loadArray(std::vector<String> paths)
{
    if (m_load)
        m_load->cancel();
    m_paths = std::move(paths);
    mArrIndex = 0;
    mArrMax = static_cast<int>(m_paths.size());
    loadNext();
}

void LoaderLocalAssets::loadNext()
{
    if (mArrIndex < mArrMax)
        m_load = Files::loadBytes(m_paths[mArrIndex], { this, &LoaderLocalAssets::fileLoaded });
}

void LoaderLocalAssets::fileLoaded(std::optional<Bytes>& file)
{
    if (file)
        m_load
            = ResourceLibrary::instance().load(std::move(*file), { this, &LoaderLocalAssets::libraryLoaded });
    else
        libraryLoaded(false);
}

void LoaderLocalAssets::libraryLoaded(bool isUsable)
{
    if (!isUsable)
        logLine("libraries", "cannot use " + m_paths[mArrIndex]);
    ++mArrIndex;
    const int done = mArrIndex;
    mComplete();
    if (done == mArrIndex) // Else another list has begun.
        loadNext();
}
