/*
 * Hands action and data unchanged to ask() under ACTION_0070.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerService final : public ServerBase {
public:
    void send_myZones(const String& action, const Value& data) { ask(ACTION_0070, action, data); }
};
