/*
 * Finds asset addresses among the keys of $assetsData and splits URLs into name and extension. A
 * search without a match gives an empty string or list.
 */
#include "game/utils/Tools.h"

#include "game/utils/Config.h"

Value Tools::$assetsData;
Value Tools::$configShell;

String Tools::getAssetsPath(const String& _src)
{
    // Sources without "assets/" are turned away before any lookup.
    if (_src.find("assets/") == String::npos)
        return {};
    // The static folder comes first and wins when both hold the file.
    for (const std::string_view folder : { APP_DIR_STATIC, APP_DIR_STORAGE }) {
        if (const String address = String(folder) + _src; $assetsData.has(address))
            return address;
    }
    return {};
}

String Tools::getAssetsPathByBitmap(const String& _src)
{
    // With several formats present, the order of ASSETS_TYPE_BITMAP decides.
    for (const std::string_view extension : ASSETS_TYPE_BITMAP) {
        if (const String address = getAssetsPath(_src + String(extension)); !address.empty())
            return address;
    }
    return {};
}

String Tools::getAssetsPathBySrc(const String& _src)
{
    for (const auto& [address, version] : $assetsData.entries()) {
        if (address.textView().find(_src) != std::string_view::npos)
            return address.toText();
    }
    return {};
}

std::vector<String> Tools::getAssetsArr(const Value& _assets, const std::vector<String>& _checkArr)
{
    std::vector<String> found;
    for (const auto& [address, version] : _assets.entries()) {
        // Entries with a negative version are left out; one without a number counts as 0 and
        // stays.
        if (version.toNumber(0) < 0)
            continue;
        for (const String& part : _checkArr) {
            // An address is listed once for each part it contains.
            if (address.textView().find(part) != std::string_view::npos)
                found.push_back(address.toText());
        }
    }
    return found;
}

String Tools::getBasenameFromUrl(const String& url)
{
    const auto groups = Config::REGEX_NAME.groups(url);
    return groups.empty() ? String() : groups[1];
}

String Tools::getExtensionFromUrl(const String& url)
{
    const auto groups = Config::REGEX_NAME.groups(url);
    return groups.empty() ? String() : groups[2];
}
