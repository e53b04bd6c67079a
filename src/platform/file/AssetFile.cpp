/*
 * Reads one file whole and turns it into the content that its extension calls for. A failure comes
 * back as empty content with the end of a sentence in problem, which the caller puts behind the
 * address in the log.
 */
#include "platform/file/AssetFile.h"

#include "platform/display/ImageFile.h"
#include "platform/file/WholeFile.h"

namespace {

AssetFile readXmlAsset(std::string_view text)
{
    auto root = readXml(text);
    if (!root)
        return { {}, "is no XML" };
    if (root->name == "sheet")
        return { AssetFile::Sheet { std::move(*root) }, {} };
    if (root->name != "glyphs")
        return { std::move(*root), {} };
    // Bitmap fonts have a reader of their own that starts from the text, so the parsed tree serves
    // only to recognise them.
    auto font = readBitmapFont(text);
    if (!font)
        return { {}, "is no bitmap font" };
    return { std::move(*font), {} };
}

}

AssetFile readAssetFile(const std::filesystem::path& path, std::string_view extension)
{
    auto file = readWholeFile(path);
    if (!file)
        return { {}, "cannot be read" };
    // Compared as given: an extension in capitals matches none of these.
    if (extension == "png" || extension == "jpg") {
        DecodedImage image = decodeImage(*file);
        if (!image.isValid())
            return { {}, "is no picture" };
        return { std::move(image), {} };
    }
    if (extension == "mp3") {
        auto sound = readSoundFile(std::move(*file));
        if (!sound)
            return { {}, "is no sound" };
        return { std::move(sound), {} };
    }
    if (extension == "ttf" || extension == "otf")
        return { AssetFile::Font { std::move(*file) }, {} };
    if (extension == "xml")
        return readXmlAsset(textOf(*file));
    return { {}, "is of no known kind" };
}
