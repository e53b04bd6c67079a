#pragma once

#include "pack/Workshop.h"

// One sheet of textures from all drawings of a folder, as assets/texture/<name>.xml and .png. What stands in
// the folder's sheet.json: "density" (pixels for each unit, else 2), and "also", pictures made from others
// with colours of their own: {"item_0002": {"from": "item_0001", "colours": {"glass": "#ff8000"}}}.
void makeSheet(Workshop& workshop, const std::filesystem::path& folder, const String& name);

// The same for pictures that are there already.
void writeSheet(
    Workshop& workshop, const String& name, const std::vector<std::pair<String, Picture>>& pictures);
