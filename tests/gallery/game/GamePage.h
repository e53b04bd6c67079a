#pragma once

#include "gallery/Gallery.h"

// A page of the game's own controls or screens: a player in the sample world, and the pictures that `content`
// has packed beside this program.
class GamePage : public GalleryPage {
public:
    GamePage(std::string name, const Build& build, double captureSeconds = 1);
};
