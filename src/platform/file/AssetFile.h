#pragma once

#include "platform/display/Bitmap.h"
#include "platform/sound/Sound.h"
#include "platform/text/BitmapFontReader.h"
#include "platform/value/Xml.h"

#include <filesystem>
#include <variant>

// What a worker makes of one asset file.
struct AssetFile {
    struct Font {
        std::vector<uint8_t> content;
    };
    struct Sheet {
        XmlNode cuts;
    };
    // Nothing stands for a file that cannot be used.
    std::variant<std::monostate, DecodedImage, std::shared_ptr<const SoundFile>, Font, Sheet, BitmapFontData,
        XmlNode>
        content;
    std::string problem;
};

AssetFile readAssetFile(const std::filesystem::path& path, std::string_view extension);
