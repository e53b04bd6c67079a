#pragma once

#include "platform/value/Value.h"

// One message of the chat. Its texts are another player's: plain, of one line, and no longer than fits.
class ChatVo final : public Object {
public:
    String type; // The method that brought it.
    String message;
    int time = 0; // Seconds since 1970.

    String uid, name, serverID;
    String headRes, headBorder; // Textures
    int userLevel = 0, vipLevel = 0;

    // To whom a private one goes.
    String tUid, tName, tServerID;
    int tUserLevel = 0, tVipLevel = 0;

    void updateData(const Value& record); // What is missing, empty or 0 there stays as it is.
    String getTimeDate() const; // "03.09  18:05"
    bool isOwn() const;
};
