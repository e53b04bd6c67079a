/*
 * Loads skeleton packages, keeps them decoded and builds skeletons from them. A request is checked
 * against the manifest, its three files go through LoaderManager as one group, decode() passes
 * their content to the factory, and buildArmature() builds from there. m_packages is both the list
 * of what is held and the order of dropping: new packages enter at the front and clearDargon()
 * takes from the back. What addTextureAtlas() enters under a package's name, clear() has to take
 * out again, so the two must change together.
 */
#include "game/manager/SkeletonManager.h"

#include "game/base/Shorthand.h"
#include "game/manager/EffectManager.h"
#include "game/manager/LoaderManager.h"
#include "game/utils/AssetId.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/app/Random.h"
#include "platform/file/Assets.h"
#include "platform/skeleton/Skeleton.h"

namespace {

constexpr std::string_view kFolder = "assets/bone/";
constexpr std::string_view kLibrary = "lib"; // What the names of libraries begin with.
constexpr std::string_view kEffect = "effect/";
const String kNoPackage = "没有骨骼文件";

// The suffixes keep a package's data and atlas apart: "A900" gives "A900A" and "A900B".
String dataKey(const String& name) { return name + "A"; }
String atlasKey(const String& name) { return name + "B"; }
String fileOf(const String& name, std::string_view file)
{
    return String(kFolder) + name + "/" + String(file);
}

// Skeleton, picture and atlas. What the manifest lacks has an address that cannot be loaded.
std::array<String, 3> filesOf(const String& name)
{
    const auto known
        = [](const String& address, const String& file) { return address.empty() ? file : address; };
    // The picture is looked up without its extension; ".png" is added only for the fallback
    // address.
    const String skeleton = fileOf(name, "skeleton.amf3"), picture = fileOf(name, "texture"),
                 atlas = fileOf(name, "texture.amf3");
    return { known(Tools::getAssetsPath(skeleton), skeleton),
        known(Tools::getAssetsPathByBitmap(picture), picture + ".png"),
        known(Tools::getAssetsPath(atlas), atlas) };
}

void forgetFiles(const String& name)
{
    for (const String& file : filesOf(name))
        LoaderManager::instance().clear(file);
}

bool isPinned(const String& name)
{
    const auto game = findModel<ModelGame>();
    return game && std::count(game->mTextureNoDispose.begin(), game->mTextureNoDispose.end(), name);
}

// "A900/texture.png": both halves are plain.
bool isPackageFile(const String& name)
{
    // For "A900/texture.png" slash is 4 and point is 12, so the parts tested are "png", "A900" and
    // the 7 letters of "texture". Without a slash, the whole name before the point has to be
    // plain.
    const size_t slash = name.find('/'), point = name.rfind('.');
    return point != String::npos && isAssetId(name.substr(point + 1))
        && (slash == String::npos ? isAssetId(name.substr(0, point))
                                  : slash < point && isAssetId(name.substr(0, slash))
                    && isAssetId(name.substr(slash + 1, point - slash - 1)));
}

}

SkeletonManager& SkeletonManager::instance()
{
    static const Ref<SkeletonManager> manager = make<SkeletonManager>();
    return *manager;
}

bool SkeletonManager::hasRes(const String& fileName)
{
    // A bare package name counts as present when its skeleton file is listed; picture and atlas
    // are not looked up here.
    if (isAssetId(fileName))
        return !Tools::getAssetsPath(fileOf(fileName, "skeleton.amf3")).empty();
    return isPackageFile(fileName) && !Tools::getAssetsPath(String(kFolder) + fileName).empty();
}

// Getting

bool SkeletonManager::getArmature(
    const String& fileName, const String& elementName, const Built& fun, const String& animationName)
{
    if (!hasRes(fileName) || (!animationName.empty() && !hasRes(animationName))) {
        const String& missing = hasRes(fileName) ? animationName : fileName;
        AssetManager::noteMissing("skeleton", missing);
        EffectManager::instance().addBarrage(kNoPackage + missing);
        return false;
    }
    if (holds(fileName)) {
        if (fun)
            fun(buildArmature(fileName, elementName, animationName));
        return true;
    }
    const auto files = filesOf(fileName);
    // The order is that of filesOf(): skeleton, picture, atlas. The group bears the package's
    // name, and its answer comes even if files failed, so the callback has to test the result
    // itself.
    LoaderManager::instance().loadQueue(fileName,
        { { files[0], LoaderManager::LOADER_XML }, { files[1], LoaderManager::LOADER_IMG },
            { files[2], LoaderManager::LOADER_XML } },
        { this, [=, this](LoaderManager::Group&) {
             // Several requests may wait for the same package. The first answer decodes it and
             // gives the files' content back, so later ones must find it held and not decode
             // again.
             const bool isThere = holds(fileName) || decode(fileName);
             if (fun)
                 fun(isThere ? buildArmature(fileName, elementName, animationName) : nullptr);
         } });
    return true;
}

bool SkeletonManager::check(const String& fileName, const String& elementName, bool isLoad, const Built& fun,
    const String& animationName)
{
    if (holds(fileName)) {
        if (isLoad) {
            // Moves the package to the front, which puts off its removal. getArmature() leaves the
            // order alone when the package is held.
            std::erase(m_packages, fileName);
            m_packages.push_front(fileName);
        }
        if (fun)
            fun(nullptr);
        return true;
    }
    // Here the package is not held. Without isLoad the answer is false; with it, a started load
    // gives false, "wait", and a package that does not exist gives true.
    return isLoad && !getArmature(fileName, elementName, fun, animationName);
}

Ref<Skeleton> SkeletonManager::buildArmature(
    const String& fileName, const String& elementName, const String& animationName)
{
    String package = fileName;
    // An element without a package is looked up among the libraries' skeletons; if none has it,
    // the factory searches by the element's name alone.
    if (package.empty()) {
        const auto library = m_libraryOf.find(elementName);
        if (library == m_libraryOf.end())
            return m_factory.build(elementName);
        package = library->second;
    }
    return m_factory.build(
        elementName.empty() ? package : elementName, dataKey(package), atlasKey(package), animationName);
}

String SkeletonManager::getRandomLibRes()
{
    std::vector<String> names = m_factory.names(dataKey(String(kLibrary)));
    // Starts at a random name but still looks at each one once, so an effect is found if there is
    // one. With 5 names and 0.5 the offset is 2, and the search runs 2, 3, 4, 0, 1. An empty list
    // gives offset 0.
    std::rotate(names.begin(), names.begin() + static_cast<int>(randomUnit() * names.size()), names.end());
    for (String& name : names) {
        if (const size_t place = name.find(kEffect); place != String::npos)
            return name.erase(place, kEffect.size());
    }
    return {};
}

// Holding

bool SkeletonManager::holds(const String& name) const
{
    return std::find(m_packages.begin(), m_packages.end(), name) != m_packages.end();
}

// Takes over the files that have been loaded; what is spoilt is loaded anew next time.
bool SkeletonManager::decode(const String& name)
{
    const auto files = filesOf(name);
    std::array<Ref<LoaderManager::Source>, 3> sources;
    // A file that was never asked for, or was forgotten, gives null here, hence the tests before
    // anything is read.
    std::transform(files.begin(), files.end(), sources.begin(),
        [](const String& file) { return LoaderManager::instance().getSource(file); });

    Ref<SkeletonData> skeletons;
    Ref<SkeletonAtlas> atlas;
    if (sources[0] && sources[1] && sources[2] && sources[1]->picture) {
        skeletons = SkeletonData::read(sources[0]->bytes);
        atlas = SkeletonAtlas::read(sources[2]->bytes, *Texture::fromBitmap(sources[1]->picture));
    }
    // Comes after reading, as it gives the content back. It is done on failure too.
    for (const String& file : files)
        LoaderManager::instance().removeLoader(file);
    if (!skeletons || !atlas) {
        forgetFiles(name);
        return false;
    }
    addTextureAtlas(skeletons, atlas, name);
    return true;
}

void SkeletonManager::addTextureAtlas(
    const Ref<SkeletonData>& skeletons, const Ref<SkeletonAtlas>& atlas, const String& name)
{
    m_factory.addData(dataKey(name), skeletons);
    m_factory.addAtlas(atlasKey(name), atlas);
    // Remembers which library holds a skeleton, for calls without a package. If two libraries
    // share a skeleton name, the one added last wins.
    if (name.starts_with(kLibrary))
        for (const String& skeleton : skeletons->names())
            m_libraryOf[skeleton] = name;
    // Erasing first keeps the name in the list once when a package is added again.
    std::erase(m_packages, name);
    m_packages.push_front(name);
}

void SkeletonManager::clear(const String& name)
{
    const String package = name; // It may be the list's own.
    std::erase(m_packages, package);
    std::erase_if(m_libraryOf, [&](const auto& entry) { return entry.second == package; });
    m_factory.removeAtlas(atlasKey(package));
    m_factory.removeData(dataKey(package));
    // LoaderManager still counts the files as loaded after their content was given back; without
    // this a later request would not fetch them again.
    forgetFiles(package);
}

void SkeletonManager::clearDargon(bool _all)
{
    // One round at most, as pinned packages alone may be more than are kept.
    for (size_t step = _all ? m_packages.size() : 1; step > 0 && m_packages.size() > kKept; --step) {
        const String last = m_packages.back();
        if (isPinned(last)) {
            m_packages.pop_back();
            m_packages.push_front(last);
        } else {
            clear(last);
        }
    }
}
