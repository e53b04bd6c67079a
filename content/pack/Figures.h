#pragma once

#include "pack/Workshop.h"

// A package for every unit of tables/looks.json, out of figures/. figures.json tells which rig, parts and
// motions each has; those that it leaves out get the common rig's own parts in the colours of their looks.
std::vector<Step> figureSteps(const PackFolders& folders);

// Two sheets of portraits: the heads of all units, under their ids, and the heroes in full, as "A900_". The
// rig says what to show: "portrait": {"pose": {...}, "head": [joint, x, y, side], "whole": [joint, x, y, w,
// h]}.
std::vector<Step> portraitSteps(const PackFolders& folders);

// A package for each folder of effects/, with a skeleton for each of its files.
std::vector<Step> effectSteps(const PackFolders& folders);
