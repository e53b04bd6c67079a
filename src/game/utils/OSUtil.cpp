/*
 * Matches the start of the system's name, so "Windows 10" gives WINDOW; an unmatched name counts
 * as iPhone.
 */
#include "game/utils/OSUtil.h"

#include "platform/app/Application.h"

std::string_view OSUtil::os()
{
    const String system = Application::instance().systemName();
    for (const std::string_view name : { WINDOW, MAC_OS, LINUX })
        if (system.starts_with(name))
            return name;
    return IPHONE;
}
