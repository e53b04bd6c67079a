#pragma once

#include "pack/Workshop.h"

// An mp3 for each recipe of sounds/: those in music/ and effects/ go to assets/audio/, the voices to
// assets/sound/.
std::vector<Step> soundSteps(const PackFolders& folders);

constexpr int kSoundRate = 44100;

// The samples of a recipe, left and right in turn, from -1 to 1. See the README of content/. The
// instruments are those that recipes share.
std::vector<float> synthesise(const Source& recipe, const Source& instruments = { {}, "{}" });
