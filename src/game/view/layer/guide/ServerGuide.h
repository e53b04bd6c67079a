/*
 * Sends a tutorial's action and its data to the server under ACTION_0054.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerGuide final : public ServerBase {
public:
    void send_SaveGuide(const String& action, const Value& data) { sendMessage(ACTION_0054, action, data); }
};
