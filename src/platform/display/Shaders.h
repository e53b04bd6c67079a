#pragma once

#include <string>

// Programs of the renderer. All colours are premultiplied.
namespace Shaders {

// Quads of a batch with up to so many textures.
std::string batchVertex();
std::string batchFragment(int units);

// A rectangle of the target, filled from one or two layers.
std::string layerVertex();
std::string copyFragment();
std::string matrixFragment();
std::string blurFragment(); // One direction; keeps only alpha.
std::string glowFragment();

}
