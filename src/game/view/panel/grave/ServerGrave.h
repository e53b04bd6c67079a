#pragma once

#include "game/base/ServerBase.h"

// The dungeon list's sender. A dungeon's battles go through the central command.
class ServerGrave final : public ServerBase { };
