#pragma once

#include <algorithm>
#include <string_view>

// Whether an id that came from outside may become part of an asset's name. Others count as missing. Tested
// before any prefix is added.
inline bool isAssetId(std::string_view id)
{
    return !id.empty() && std::all_of(id.begin(), id.end(), [](unsigned char letter) {
        return (letter >= '0' && letter <= '9') || (letter >= 'A' && letter <= 'Z')
            || (letter >= 'a' && letter <= 'z') || letter == '_' || letter == '-';
    });
}
