#pragma once

#include "game/base/ServerBase.h"

class ServerShop final : public ServerBase {
public:
    void send_info(const String& action, const Value& data) { ask("user.shop_info", action, data); }
    void send_refresh(const String& action, const Value& data)
    {
        sendMessage("user.shop_refresh", action, data);
    }
};
