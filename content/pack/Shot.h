#pragma once

#include "pack/Puppets.h"

// What of a figure a picture shows, and how large.
struct PuppetShot {
    String act; // Its first pose.
    String joint; // The frame's own point 0,0.
    Rect frame; // Its middle, width and height, in the figure's units.
    double width, height; // Of the picture, in units.
    double density;
    Picture ground {}; // Behind the figure; it cuts the figure off where it is clear.
};

// The package's first skeleton. The rig is blamed for what the shot wants of it.
Picture shoot(const PuppetPackage& package, const Source& rig, const PuppetShot& shot);
