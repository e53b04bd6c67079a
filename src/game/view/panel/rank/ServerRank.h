/*
 * Sends the request for a ranking's rows as ACTION_0095.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerRank final : public ServerBase {
public:
    void send_get_rank(const String& action, const Value& data) { ask(ACTION_0095, action, data); }
};
