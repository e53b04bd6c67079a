#pragma once

#include "platform/display/Texture.h"
#include "platform/skeleton/SkeletonData.h"

#include <functional>
#include <map>
#include <unordered_map>

class Skeleton;
class SkeletonModel;

// The pictures of a skeleton package.
class SkeletonAtlas final : public Object {
public:
    // Null when the record is no atlas. Regions outside the image are left out.
    [[nodiscard]] static Ref<SkeletonAtlas> read(ByteView packed, const Texture& image);
    [[nodiscard]] static Ref<SkeletonAtlas> read(const Value& record, const Texture& image);

    SkeletonAtlas(const SkeletonCuts& cuts, const Texture& image);

    Ref<Texture> texture(const String& name) const; // Null for none.
    bool has(const String& name) const { return m_textures.contains(name); }

private:
    std::unordered_map<String, Ref<Texture>> m_textures;
};

// Holds skeleton data and atlases under keys and builds skeletons from them, at once and without files.
// Skeletons that were built go on whatever is removed.
class SkeletonFactory final {
public:
    SkeletonFactory();
    ~SkeletonFactory();
    SkeletonFactory(const SkeletonFactory&) = delete;
    SkeletonFactory& operator=(const SkeletonFactory&) = delete;

    // What stood under the key is replaced.
    void addData(const String& key, Ref<SkeletonData> data);
    void addAtlas(const String& key, Ref<SkeletonAtlas> atlas);
    bool hasData(const String& key) const { return m_data.contains(key); }
    bool hasAtlas(const String& key) const { return m_atlases.contains(key); }
    // Their memory goes with the last skeleton that uses them.
    void removeData(const String& key);
    void removeAtlas(const String& key);

    // The package's skeletons in the order of the file; none for an unknown key.
    std::vector<String> names(const String& dataKey) const;

    // Null when the skeleton or a key is unknown. With `actionsOf` it has the actions of that skeleton, found
    // in any data held; while there is none of the name it keeps its own.
    Ref<Skeleton> build(std::string_view name, const String& dataKey, const String& atlasKey,
        std::string_view actionsOf = {});
    // From any data held, with the atlas that has its pictures.
    Ref<Skeleton> build(std::string_view name, std::string_view actionsOf = {});

private:
    struct Found {
        Ref<SkeletonData> data;
        int puppet = -1;
    };
    Found find(std::string_view name) const;
    Found findLender(std::string_view name) const;
    Ref<SkeletonAtlas> atlasFor(const Found& found) const; // The one that has most of its pictures.
    Ref<SkeletonModel> model(const Found& found, const Ref<SkeletonAtlas>& atlas, const Found& lender);

    std::map<String, Ref<SkeletonData>> m_data;
    std::map<String, Ref<SkeletonAtlas>> m_atlases;
    // What skeletons of one kind share, by data, atlas and lender of the actions.
    std::map<std::array<const void*, 3>, Ref<SkeletonModel>> m_models;
    // The way from a bare name to its model, until anything is added or removed.
    std::map<String, Ref<SkeletonModel>, std::less<>> m_modelsByName;
};
