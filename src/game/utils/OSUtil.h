#pragma once

#include "platform/value/Object.h"

// The operating system, as far as the game cares. Android devices say Linux and count as mobile.
class OSUtil final {
public:
    OSUtil() = delete;

    static constexpr std::string_view WINDOW = "Window";
    static constexpr std::string_view MAC_OS = "Mac OS";
    static constexpr std::string_view LINUX = "Linux";
    static constexpr std::string_view IPHONE = "iPhone";

    static std::string_view os();
    static bool isMobile() { return os() != WINDOW; }
};
