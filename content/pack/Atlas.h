#pragma once

#include "pack/Drawing.h"

// Pictures side by side on pages of at most 2048 x 2048, two pixels apart.
struct Atlas {
    struct Place {
        int page, x, y;
    };
    std::vector<Place> places; // Of the pictures, in their order.
    std::vector<Ref<Bitmap>> pages;
};

constexpr int kAtlasSide = 2048;

// Throws a SourceFault when a picture is larger than a page.
Atlas packAtlas(const std::vector<std::pair<String, const Picture*>>& pictures);
