/*
 * Turns packages and atlases, registered under keys, into skeletons. A build finds the record by
 * name, settles on an atlas and perhaps a lender of actions, and wraps a model that is shared
 * between skeletons made from the same three. Models are cached twice: by the addresses of their
 * sources, and by the names asked for, which spares the search. Adding a source drops the cache by
 * name, removing one drops both, and skeletons already built hold on to their model.
 */
#include "platform/skeleton/SkeletonFactory.h"

#include "platform/app/Log.h"
#include "platform/skeleton/Skeleton.h"
#include "platform/skeleton/SkeletonModel.h"

// Models

const Ref<SkeletonModel>& SkeletonModel::empty()
{
    // The Ref is allocated and never freed, so it outlasts whatever is destroyed at exit. Its data
    // is a single blank Puppet.
    static const auto& model = *new Ref<SkeletonModel>(
        make<SkeletonModel>(make<SkeletonData>(std::vector<Puppet>(1)), 0, std::vector<Face>()));
    return model;
}

// The result points into the list behind m_acts and is good only while that list stands.
const Puppet::Act* SkeletonModel::act(std::string_view name) const
{
    for (const Puppet::Act& act : *m_acts)
        if (act.id == name)
            return &act;
    return nullptr;
}

// Atlases

Ref<SkeletonAtlas> SkeletonAtlas::read(ByteView packed, const Texture& image)
{
    const auto cuts = readSkeletonCuts(packed);
    return cuts ? make<SkeletonAtlas>(*cuts, image) : nullptr;
}

Ref<SkeletonAtlas> SkeletonAtlas::read(const Value& record, const Texture& image)
{
    const auto cuts = readSkeletonCuts(record);
    return cuts ? make<SkeletonAtlas>(*cuts, image) : nullptr;
}

SkeletonAtlas::SkeletonAtlas(const SkeletonCuts& cuts, const Texture& image)
{
    for (const SkeletonCut& cut : cuts.cuts) {
        // A region past the right or bottom edge is left out, and texture() then gives null for
        // its name. In an image 256 wide, one that starts at 200 and is 60 wide ends at 260 and is
        // skipped; one that ends at 256 stays.
        if (cut.region.right() > image.storedWidth() || cut.region.bottom() > image.storedHeight())
            continue;
        const auto texture = Texture::part(image, cut.region, cut.frame);
        texture->name = cut.name;
        m_textures.emplace(cut.name, texture);
    }
}

Ref<Texture> SkeletonAtlas::texture(const String& name) const
{
    const auto found = m_textures.find(name);
    return found == m_textures.end() ? nullptr : found->second;
}

// Factory

SkeletonFactory::SkeletonFactory() = default;

SkeletonFactory::~SkeletonFactory() = default;

// Models are known by the addresses of what they were made from, so they go when any of that may go. They are
// made anew at the next need.

void SkeletonFactory::addData(const String& key, Ref<SkeletonData> data)
{
    // Replacing goes through removal, so that models of the old package are dropped as well. Null
    // data just removes.
    removeData(key);
    if (data)
        m_data[key] = std::move(data);
    // Even a package under a new key can change what a search by name finds first. Models by
    // address stay right, since their sources are still here.
    m_modelsByName.clear();
}

void SkeletonFactory::addAtlas(const String& key, Ref<SkeletonAtlas> atlas)
{
    removeAtlas(key);
    if (atlas)
        m_atlases[key] = std::move(atlas);
    // The new atlas may hold more of a skeleton's pictures than the one chosen before, so atlasFor
    // has to choose again.
    m_modelsByName.clear();
}

void SkeletonFactory::removeData(const String& key)
{
    if (!m_data.erase(key))
        return;
    m_modelsByName.clear();
    m_models.clear();
}

void SkeletonFactory::removeAtlas(const String& key)
{
    if (!m_atlases.erase(key))
        return;
    m_modelsByName.clear();
    m_models.clear();
}

std::vector<String> SkeletonFactory::names(const String& dataKey) const
{
    const auto data = m_data.find(dataKey);
    return data == m_data.end() ? std::vector<String>() : data->second->names();
}

Ref<Skeleton> SkeletonFactory::build(
    std::string_view name, const String& dataKey, const String& atlasKey, std::string_view actionsOf)
{
    const auto data = m_data.find(dataKey);
    const auto atlas = m_atlases.find(atlasKey);
    if (data == m_data.end() || atlas == m_atlases.end())
        return nullptr;
    const int puppet = data->second->indexOf(name);
    if (puppet < 0)
        return nullptr;
    // The lender is sought in all packages, not just this one. If it is not found, the skeleton is
    // still built, without borrowed actions.
    return make<Skeleton>(model({ data->second, puppet }, atlas->second, findLender(actionsOf)));
}

Ref<Skeleton> SkeletonFactory::build(std::string_view name, std::string_view actionsOf)
{
    // The line break keeps pairs apart that would otherwise join to the same text, such as "ab"
    // with "c" and "a" with "bc".
    const String key = String(name) + '\n' + String(actionsOf);
    const auto known = m_modelsByName.find(key);
    if (known != m_modelsByName.end())
        return make<Skeleton>(known->second);
    const Found found = find(name);
    const Ref<SkeletonAtlas> atlas = found.data ? atlasFor(found) : nullptr;
    if (!atlas)
        return nullptr;
    const auto model = this->model(found, atlas, findLender(actionsOf));
    m_modelsByName.emplace(key, model);
    return make<Skeleton>(model);
}

SkeletonFactory::Found SkeletonFactory::find(std::string_view name) const
{
    for (const auto& [key, data] : m_data) {
        const int puppet = data->indexOf(name);
        if (puppet >= 0)
            return { data, puppet };
    }
    return {};
}

SkeletonFactory::Found SkeletonFactory::findLender(std::string_view name) const
{
    if (name.empty())
        return {};
    Found lender = find(name);
    if (!lender.data)
        logLine("skeleton", "no actions of " + String(name));
    return lender;
}

Ref<SkeletonAtlas> SkeletonFactory::atlasFor(const Found& found) const
{
    std::vector<const String*> cuts;
    // Inner skeletons use the same atlas, so their cuts count too. The recursion ends only if no
    // skeleton shows itself, directly or through others.
    const std::function<void(const Puppet&)> collect = [&](const Puppet& puppet) {
        for (const Puppet::Face& face : puppet.faces) {
            if (face.puppet >= 0)
                collect(found.data->puppets()[face.puppet]);
            else if (!face.cut.empty())
                cuts.push_back(&face.cut);
        }
    };
    collect(found.data->puppets()[found.puppet]);

    Ref<SkeletonAtlas> best;
    long most = cuts.empty() ? -1 : 0; // Without pictures any atlas will do.
    for (const auto& [key, atlas] : m_atlases) {
        const long count = std::count_if(
            cuts.begin(), cuts.end(), [&atlas](const String* cut) { return atlas->has(*cut); });
        // On a tie the atlas met first stays. From a start of 0 an atlas needs at least one of the
        // cuts; from -1 a count of 0 is enough. One with 3 of 5 cuts can win, as missing pictures
        // do not stop a build.
        if (count > most) {
            most = count;
            best = atlas;
        }
    }
    return best;
}

Ref<SkeletonModel> SkeletonFactory::model(
    const Found& found, const Ref<SkeletonAtlas>& atlas, const Found& lender)
{
    const Puppet& puppet = found.data->puppets()[found.puppet];
    const Puppet* const lending = lender.data ? &lender.data->puppets()[lender.puppet] : nullptr;
    const std::array<const void*, 3> key { &puppet, atlas.get(), lending };
    const auto known = m_models.find(key);
    if (known != m_models.end())
        return known->second;

    std::vector<SkeletonModel::Face> faces;
    // Faces keep their order, so the face indices of plates and looks fit this list too. A region
    // gets its texture, null if the atlas lacks it; an inner skeleton gets a model on the same
    // atlas. The empty lender there means that borrowed actions reach the outer skeleton alone.
    for (const Puppet::Face& face : puppet.faces)
        faces.push_back({ face.puppet < 0 ? atlas->texture(face.cut) : nullptr,
            face.puppet < 0 ? nullptr : model({ found.data, face.puppet }, atlas, {}), face.put });
    const auto result = lending
        ? make<SkeletonModel>(found.data, found.puppet, std::move(faces), puppet.borrowActs(*lending))
        : make<SkeletonModel>(found.data, found.puppet, std::move(faces));
    m_models.emplace(key, result);
    return result;
}
