#pragma once

#include "platform/value/Value.h"

// Hands data to the developer as a file.
class SingleFlie final {
public:
    SingleFlie() = delete;

    static constexpr const char* FILE_NAME = "config.dat"; // Of the configuration dump.

    // Offers it as JSON in the save dialog. True at once, whatever is chosen there.
    static bool save(const Value& data, const String& fileName);
};
