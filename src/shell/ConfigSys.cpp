/*
 * Derives platform flags, dialog font size and screen fit from raw names and sizes, keeping the
 * flags, the font size and the side band in shared static fields.
 */
#include "shell/ConfigSys.h"

namespace {

constexpr double kDesignWidth = 640, kLeastDesignHeight = 960;

}

void ConfigSys::checkPlatform(const String& code, const String& systemName)
{
    String system = systemName;
    std::ranges::transform(system, system.begin(), [](unsigned char c) { return std::tolower(c); });
    // A Windows system name outranks the code, and an unknown code counts as desktop, so exactly
    // one flag ends up set.
    const bool isWindows = system.find("windows") != String::npos;
    isIOS = !isWindows && code == "IOS";
    isAND = !isWindows && code == "AND";
    isWIN = !isIOS && !isAND;
}

bool ConfigSys::checkIPad(double width, double height)
{
    const int longer = static_cast<int>(std::max(width, height));
    const int shorter = static_cast<int>(std::min(width, height));
    return isIPad = 3 * longer == 4 * shorter;
}

void ConfigSys::checkFontSize(double width, double height)
{
    // A shorter side of 640 gives 24, one of 1080 gives 32.
    FONTSIZE = 24 + 8 * (static_cast<int>(std::ceil(std::min(width, height) / kDesignWidth)) - 1);
}

ConfigSys::Screen ConfigSys::checkAdaptPixels(double width, double height)
{
    // For 1920 x 1080, 360 is raised to 960 and the factor is 1.125, so 720 x 1080 is shown with
    // side bands of 600.
    const double design = std::max(std::ceil(kDesignWidth * height / width), kLeastDesignHeight);
    const double factor = std::min(width / kDesignWidth, height / design);
    const double shownWidth = kDesignWidth * factor, shownHeight = design * factor;
    isNotFullScreenX = (width - shownWidth) / 2;
    return { static_cast<int>(design),
        { isNotFullScreenX, (height - shownHeight) / 2, shownWidth, shownHeight } };
}
