#pragma once

#include "platform/display/Geometry.h"
#include "platform/value/Value.h"

// What kind of machine this is, and the names that shell and game agree on.
class ConfigSys final {
public:
    ConfigSys() = delete;

    static inline bool isIPad = false; // The screen's sides are 4:3.
    static inline bool isIOS = false;
    static inline bool isAND = false;
    static inline bool isWIN = false; // A desktop.
    static inline double isNotFullScreenX = 0; // Width of a side band in pixels.
    static inline int FONTSIZE = 0; // Of the shell's dialogs.

    static constexpr std::string_view FONT_SYS = "SimSong";
    static constexpr const char* S_GATEWAY = "/gateway/";
    static constexpr const char* S_TAG = "?v=";
    static constexpr const char* S_INTERFACE = "http_api";

    // Events of the native stage
    static constexpr std::string_view EVENT_CHECK_UPDATE_SERVER_CFG = "event_check_update_server_cfg";
    static constexpr std::string_view EVENT_NET_ERROR = "event_net_error";
    static constexpr std::string_view NATIVE_STATUS_EXIT = "native_status_exit";
    static constexpr std::string_view EVENT_SOUND_PLAY = "event_sound_play";
    static constexpr std::string_view EVENT_SOUND_STOP = "event_sound_stop";
    static constexpr std::string_view EVENT_SHOW_UPDATE_APP_DOWNLOAD = "event_show_update_app_download";
    static constexpr std::string_view EVENT_SHOW_UPDATE = "event_show_update";
    static constexpr std::string_view EVENT_SHOW_UPDATE_PROGRESS = "event_show_update_progress";
    static constexpr std::string_view EVENT_STAGE_UPDATE_JSON_ASSETS = "event_stage_update_json_assets";
    static constexpr std::string_view EVENT_STAGE_SET_MUSIC_POS = "event_stage_set_music_pos";
    static constexpr std::string_view EXIT_APP = "exitApp";

    static void checkPlatform(const String& code, const String& systemName);
    static bool checkIPad(double width, double height);
    static void checkFontSize(double width, double height);

    // The height of the design screen, which is 640 wide, and where it lies on a screen of so many pixels.
    struct Screen {
        int designHeight;
        Rect viewPort;
    };
    static Screen checkAdaptPixels(double width, double height);
};
