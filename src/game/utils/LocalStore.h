#pragma once

#include "platform/value/Value.h"

// What the client remembers between runs, encrypted on disk. A key stands for one player (the defaults), for
// one server (isAddUidAndZone off) or for the whole device (isGlobal on too). Never logs keys or values.
class LocalStore final {
public:
    LocalStore() = delete;

    static constexpr std::string_view LOGIN_ID = "session_key";
    static constexpr std::string_view LOGIN_PWD = "sessionid";
    static constexpr std::string_view LIST_LOGIN_UID = "list_login_uid";
    static constexpr std::string_view LIST_LOGIN_PWD = "list_login_pwd";
    static constexpr std::string_view ZONE = "zone";
    static constexpr std::string_view AGREE = "agreement"; // Behind the resource version and "|".
    static constexpr std::string_view LOADING_TIP = "loading_tip";
    static constexpr std::string_view MUSIC = "music";
    static constexpr std::string_view SOUND = "sound";
    static constexpr std::string_view TEAM1 = "team1";
    static constexpr std::string_view TEAM2 = "team2"; // Followed by the dungeon's id.
    static constexpr std::string_view TEAM3 = "team3";
    static constexpr std::string_view TEAM4 = "team4";
    static constexpr std::string_view TEAM5 = "team5";
    static constexpr std::string_view TEAM6 = "team6";
    static constexpr std::string_view TEAM7 = "team7";
    static constexpr std::string_view AUTO_EMBATTLE = "auto_embattle";
    static constexpr std::string_view SCENE_GUIDE = "scene_guide";
    static constexpr std::string_view THIEF = "thief";
    static constexpr std::string_view ACTIVITY = "activity";
    static constexpr std::string_view SIGNANDACTIVITY = "signandactivity";
    static constexpr std::string_view GRAVEORE = "graveore";

    static String serverPrefix; // The server's address, "|" and the channel id.

    static void setString(
        std::string_view key, std::string_view value, bool isAddUidAndZone = true, bool isGlobal = false);
    static void setObject(
        std::string_view key, const Value& value, bool isAddUidAndZone = true, bool isGlobal = false);
    static String getString(
        std::string_view key, bool isAddUidAndZone = true, bool isGlobal = false); // "" when missing.
    static Value getObject(
        std::string_view key, bool isAddUidAndZone = true, bool isGlobal = false); // None when missing.

    // The accounts used on this server, the latest first, and their passwords.
    static void setListUID(const String& id);
    static Value getListUID();
    static void setListPWD(const String& id, const String& password);
    static Value getListPWD();
    static Value getListPWDvalue(const String& id);

    static void clear(); // Everything, of all players.
};
