#pragma once

#include "pack/Workshop.h"

// A resource library for each folder of libraries/: its images/ by their names, its symbols/ as the native
// layer has them, with colours as "#ff8000". In its library.json: "file" (else assets/mod/<name>.lib) and
// "fonts", names of the system font's weights, cut to the characters that the game needs: {"GameFont":
// "regular"}.
std::vector<Step> librarySteps(const PackFolders& folders);
