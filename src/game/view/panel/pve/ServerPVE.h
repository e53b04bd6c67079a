#pragma once

#include "game/base/ServerBase.h"

// The world map's sender. The campaign's requests all go through the central command.
class ServerPVE final : public ServerBase { };
