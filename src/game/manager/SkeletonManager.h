#pragma once

#include "platform/skeleton/SkeletonFactory.h"
#include "platform/value/Callback.h"

#include <deque>

class Skeleton;

// Loads skeleton packages and builds skeletons from them. It keeps 20 packages, and always those that the
// game needs from its start.
class SkeletonManager final : public Object {
public:
    static constexpr size_t kKept = 20;
    using Built = Callback<void(Ref<Skeleton>)>; // Null when the package lacks it or cannot be loaded.

    static SkeletonManager& instance();

    static bool hasRes(const String& fileName); // Also a file of a package: "A900/texture.png".

    // Without a name the skeleton is the one called like the package. A package that is held answers in this
    // very call, others later. False, and a notice, when there is no such package; nothing follows then.
    bool getArmature(const String& fileName, const String& elementName = {}, const Built& fun = {},
        const String& animationName = {});
    // Whether the package is held; also true, so that nobody waits, when there is none. `isLoad` loads it, or
    // counts as a use. A package that is held answers without a skeleton.
    bool check(const String& fileName, const String& elementName = {}, bool isLoad = false,
        const Built& fun = {}, const String& animationName = {});
    // From what is held; null when nothing has it. Without a package the libraries are searched first.
    Ref<Skeleton> buildArmature(
        const String& fileName, const String& elementName = {}, const String& animationName = {});

    void addTextureAtlas(
        const Ref<SkeletonData>& skeletons, const Ref<SkeletonAtlas>& atlas, const String& name);
    void clear(const String& name);
    void clearDargon(bool _all = true); // Down to 20; otherwise drops one at most.
    const std::deque<String>& packages() const { return m_packages; } // The last used one first.

    String getRandomLibRes(); // The id of an effect; "" while the library has none.

private:
    bool holds(const String& name) const;
    bool decode(const String& name);

    SkeletonFactory m_factory;
    std::deque<String> m_packages;
    std::map<String, String> m_libraryOf; // By the skeleton's name.
};
