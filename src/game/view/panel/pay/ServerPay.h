#pragma once

#include "game/base/ServerBase.h"

// Sends nothing: purchases go through the central command and the channel's adapter.
class ServerPay final : public ServerBase { };
