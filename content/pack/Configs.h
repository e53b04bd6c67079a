#pragma once

#include "pack/Workshop.h"

// assets/config/: what lies in config/, the texts as config_msg.json, and the tables for playing without a
// server as offline.amf3, in the form in which a server sends them. assets/particle/: the descriptions of
// particles/.
std::vector<Step> configSteps(const PackFolders& folders);
