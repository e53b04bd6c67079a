#pragma once

#include "platform/display/Texture.h"
#include "platform/sound/Sound.h"
#include "platform/value/Scope.h"
#include "platform/value/Xml.h"

// Textures, sounds, fonts and XML by name. A name is the file's, without folder, extension and query; within
// a kind a new asset replaces the old one. Recognised are png, jpg, mp3, ttf, otf and xml; of the latter
// <sheet image> of <cut name x y w h trimX trimY fullW fullH> cuts a picture into textures, and <glyphs>
// makes a bitmap font of one. A sheet of density 2 has two pixels for each unit: x, y, w and h are pixels,
// the rest is in units.
class AssetManager final : public Object {
public:
    AssetManager();
    ~AssetManager() override;

    // What is queued during a load waits for the next one.
    void enqueue(std::string_view address);
    // Progress runs from 0 to 1 and reports 1 exactly once, last; the next load may start in that very call.
    // Files that fail are logged and count as done. Asked for during a load, the next one follows it.
    void loadQueue(Callback<void(double)> progress);
    bool isLoading() const;

    // Null for a missing name, with one log line for each.
    Ref<Texture> texture(std::string_view name) const; // Regions of sheets included.
    Ref<Sound> sound(std::string_view name) const;
    const XmlNode* xml(std::string_view name) const; // Valid until an asset of this name replaces it.

    std::vector<Ref<Texture>> textures(std::string_view prefix) const; // In ascending order of their names.
    std::vector<String> textureNames(std::string_view prefix = {}) const;
    bool hasTexture(std::string_view name) const;
    bool hasSound(std::string_view name) const;

    void addTexture(std::string_view name, Ref<Texture> texture);
    void removeTexture(std::string_view name); // Nodes that show it keep it.
    void addSound(std::string_view name, Ref<Sound> sound);
    void removeSound(std::string_view name);

    // Logs once that content lacks something. With LANTERNWARD_MISSING set to a file, or one given here, each
    // is also added to it as a line, "texture bag_01".
    static void noteMissing(std::string_view kind, std::string_view name);
    static void recordMissing(const String& systemPath);

private:
    struct Load;
    struct State;
    std::unique_ptr<State> m_state;
};
