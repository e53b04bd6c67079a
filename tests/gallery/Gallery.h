#pragma once

#include "platform/display/Container.h"

#include <functional>

// A page of the gallery: things to look at on the screen of 640 x 960. It registers itself in a file of its
// own:
//     static const GalleryPage page("buttons", [](Container& root) { root.addChild(…); });
class GalleryPage {
public:
    using Build = std::function<void(Container& root)>;

    // A captured picture shows the page after so many seconds.
    GalleryPage(std::string name, Build build, double captureSeconds = 0.2);

    std::string name;
    Build build;
    double captureSeconds;
};
