/*
 * Sends the new role's name and leader as ACTION_0005.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerSelectName final : public ServerBase {
public:
    void send_Name(const String& action, const Value& data) { sendMessage(ACTION_0005, action, data); }
};
