#pragma once

#include "platform/display/Texture.h"
#include "platform/sound/Sound.h"
#include "platform/value/Scope.h"
#include "platform/value/Xml.h"

#include <map>
#include <set>

// Textures, sounds, bitmap fonts and XML by name. A name is the file's, without folder, extension and query;
// within a kind a new asset replaces the old one.
class AssetManager final : public Object {
public:
    AssetManager();
    ~AssetManager() override;

    // Loading. What is queued during a load waits for the next one.
    void enqueue(std::string_view address);
    // Progress runs from 0 to 1 and reports 1 exactly once, last; the next load may start in that very call.
    void loadQueue(Callback<void(double)> progress);
    bool isLoading() const;

    // Null for a missing name, with one log line for each.
    Ref<Texture> texture(std::string_view name) const; // Regions of atlases included.
    std::vector<Ref<Texture>> textures(std::string_view prefix) const; // In ascending order of their names.
    std::vector<String> textureNames(std::string_view prefix = {}) const;
    Ref<Sound> sound(std::string_view name) const;
    const XmlNode* xml(std::string_view name) const; // Valid until an asset of this name replaces it.

    // The same without a complaint.
    bool hasTexture(std::string_view name) const;
    bool hasSound(std::string_view name) const;
    bool hasXml(std::string_view name) const;

    void addTexture(std::string_view name, Ref<Texture> texture);
    void removeTexture(std::string_view name); // Nodes that show it keep it.
    void addSound(std::string_view name, Ref<Sound> sound);
    void removeSound(std::string_view name);

    // Every name that could not be given is added to this file, "texture bag_01" a line. Also set by
    // LANTERNWARD_MISSING.
    static void recordMissing(const std::string& systemPath);

private:
    struct Load;
    struct State;
    std::unique_ptr<State> m_state;
};
