/*
 * Sends a relic's level-up request to the server as ACTION_0125.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerHorcruxLevelup final : public ServerBase {
public:
    void horcrux_levelup(const String& action, const Value& data) { sendMessage(ACTION_0125, action, data); }
};
