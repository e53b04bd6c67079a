#include "platform/app/Log.h"

#include <cstdio>
#include <mutex>

namespace {

struct Capture {
    std::mutex mutex; // Workers log too.
    bool isOn = false;
    std::string lines;
};

// Never destroyed: the last lines come while the program ends.
Capture& capture()
{
    static Capture& instance = *new Capture;
    return instance;
}

}

void logLine(std::string_view area, std::string_view text)
{
    std::string line;
    line.reserve(area.size() + text.size() + 3);
    line.append(area).append(": ").append(text);
    // Names from outside must not forge lines of their own or steer a terminal.
    for (char& character : line)
        if (static_cast<unsigned char>(character) < ' ' || character == 127)
            character = ' ';
    line += '\n';

    const std::lock_guard lock(capture().mutex);
    if (capture().isOn)
        capture().lines += line;
    else
        std::fwrite(line.data(), 1, line.size(), stderr);
}

void LogCapture::begin()
{
    const std::lock_guard lock(capture().mutex);
    capture().isOn = true;
    capture().lines.clear();
}

std::string_view LogCapture::text()
{
    const std::lock_guard lock(capture().mutex);
    return capture().lines;
}

void LogCapture::end()
{
    const std::lock_guard lock(capture().mutex);
    capture().isOn = false;
}
