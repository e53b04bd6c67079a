/*
 * Splits an address into a root and a path below it, and joins the two again. Both directions read
 * the same table of prefixes, so a new root needs its row there. Names and extensions come from
 * the text of the address alone; no disk is touched here.
 */
#include "platform/file/FilePath.h"

#include <algorithm>
#include <array>
#include <utility>

namespace {

constexpr std::array<std::pair<std::string_view, FileRoot>, 3> kRoots { {
    { "app:/", FileRoot::Application },
    { "app-storage:/", FileRoot::Storage },
    { "desktop:/", FileRoot::Desktop },
} };

std::string_view fileName(std::string_view address)
{
    // The query goes first, as it may hold "/" or "." itself: "app:/a.png?v=1/2" gives "a.png".
    address = address.substr(0, address.find('?'));
    const size_t slash = address.rfind('/');
    return slash == std::string_view::npos ? address : address.substr(slash + 1);
}

}

std::optional<FileAddress> parseFileAddress(std::string_view address)
{
    const auto root = std::find_if(
        kRoots.begin(), kRoots.end(), [&](const auto& each) { return address.starts_with(each.first); });
    if (root == kRoots.end())
        return {};
    std::string_view path = address.substr(root->first.size());
    if (path.starts_with('/') || path.find("..") != std::string_view::npos
        || path.find('\\') != std::string_view::npos || path.find('\0') != std::string_view::npos)
        return {};
    while (path.ends_with('/'))
        path.remove_suffix(1);
    return FileAddress { root->second, std::string(path) };
}

std::string addressText(FileRoot root, std::string_view path)
{
    const auto found = std::find_if(
        kRoots.begin(), kRoots.end(), [root](const auto& each) { return each.second == root; });
    return std::string(found->first) + std::string(path);
}

std::string assetName(std::string_view address)
{
    const std::string_view name = fileName(address);
    // Only the last dot counts: "map.v2.png" gives "map.v2". Without a dot the whole name stays.
    return std::string(name.substr(0, name.rfind('.')));
}

std::string fileExtension(std::string_view address)
{
    const std::string_view name = fileName(address);
    const size_t dot = name.rfind('.');
    std::string extension(dot == std::string_view::npos ? std::string_view() : name.substr(dot + 1));
    for (char& letter : extension)
        if (letter >= 'A' && letter <= 'Z')
            letter += 'a' - 'A';
    return extension;
}
