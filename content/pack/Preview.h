#pragma once

#include "pack/Workshop.h"

// Pictures of what was made, drawn by the game's own renderer, so that art can be looked at.

// All that matches a name or the beginning of one, side by side; "figures", "effects" and "textures" stand
// for all of a kind. What is too much for one picture goes on in FILE-2.png.
void drawSheet(
    const PackFolders& folders, const std::vector<String>& names, const std::filesystem::path& file);

// A row for each motion of a package's skeletons, or only for the one that is named.
void drawFrames(const PackFolders& folders, const String& package, const String& motion,
    const std::filesystem::path& file);
