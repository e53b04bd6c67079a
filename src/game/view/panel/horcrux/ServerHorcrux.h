#pragma once

#include "game/base/ServerBase.h"

// The relic screen sends nothing itself; its pop-ups do.
class ServerHorcrux final : public ServerBase { };
