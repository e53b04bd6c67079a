/*
 * Sends the dragon requests. Unlocking, feeding and raising go out under separate action tags, and
 * the caller's action and data are passed on unchanged.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerDragon final : public ServerBase {
public:
    // Each is its own action tag.
    static constexpr std::string_view kUnlock = ACTION_0064, kFeed = ACTION_0065, kLevelUp = ACTION_0079;

    void dragon_open(const String& action, const Value& data) { sendMessage(kUnlock, action, data); }
    void dragon_feed(const String& action, const Value& data) { sendMessage(kFeed, action, data); }
    void dragon_lv_up(const String& action, const Value& data) { sendMessage(kLevelUp, action, data); }
};
