#pragma once

#include "pack/Workshop.h"

// assets/font/: a bitmap font for each file of fonts/:
//   {"size": 64, "characters": "0123456789", "names": {"tables/dragon.json": "name"},
//    "fill": ["#ffffff", "#d8c8a8"], "outline": "#2b1418", "width": 5, "slant": 8, "spacing": -2}
// "names" adds the characters of all values under that key, or of the texts whose ids they are.
std::vector<Step> fontSteps(const PackFolders& folders);
