#pragma once

#include "pack/Workshop.h"

// Makes all assets that have changed; with a word only the steps that hold it. False after faults.
bool makeContent(const PackFolders& folders, const String& only = {});
