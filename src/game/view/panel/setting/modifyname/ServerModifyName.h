/*
 * Sends the name change request under its fixed action code.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerModifyName final : public ServerBase {
public:
    void send_Name(const String& action, const Value& data) { sendMessage(ACTION_0045, action, data); }
};
