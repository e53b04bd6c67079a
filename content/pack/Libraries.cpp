/*
 * Turns each folder below libraries/ into a step that gathers fonts, images and symbols into one
 * record and writes it as a single packed file. Listing the steps only takes down the folder
 * names; the content is read when a step runs makeLibrary with its Workshop. Fonts pass through a
 * cache on disk, and symbols have their colours turned into numbers on the way.
 */
#include "pack/Libraries.h"

#include "pack/FontOutlines.h"
#include "pack/Texts.h"
#include "platform/display/ImageFile.h"
#include "platform/file/WholeFile.h"
#include "platform/value/Digest.h"
#include "platform/value/TextUnits.h"

#include <charconv>

namespace fs = std::filesystem;

namespace {

// Cutting takes a second, and the characters seldom change.
Bytes fontFile(Workshop& workshop, FontOutlines::Weight weight)
{
    // Sorted and without duplicates, the same set of characters gives the same hash wherever they
    // stand in the texts, so moving words around leads to no new cut.
    std::u32string characters = commonCharacters() + toCharacters(workshop.read("texts/zh.json").text);
    std::sort(characters.begin(), characters.end());
    characters.erase(std::unique(characters.begin(), characters.end()), characters.end());

    const ByteView wanted { reinterpret_cast<const uint8_t*>(characters.data()),
        characters.size() * sizeof(char32_t) };
    // The path of the font file goes into the hash beside the characters, so weights with
    // different files get entries of their own. A change to cutFont does not alter this name.
    const fs::path kept
        = workshop.folders().cache / "fonts" / sha256(sha256(wanted) + FontOutlines::file(weight).string());
    if (auto file = readWholeFile(kept))
        return std::move(*file);
    // A failed write is ignored on purpose: the font is already in hand, and the next run merely
    // cuts it again.
    Bytes file = cutFont(weight, characters);
    (void)writeWholeFile(kept, file);
    return file;
}

// Colours are numbers there.
Value withColours(const Value& value)
{
    // Works in place: the results of the inner calls are dropped, so nested records and lists must
    // share their content with the value they came from. "#ff8000" becomes 16744448; text such as
    // "#ff80zz" stays as it is, because the parse must reach the seventh character.
    for (const auto& [key, entry] : value.entries()) {
        const std::string_view text = entry.textView();
        unsigned colour = 0;
        if (text.size() == 7 && text[0] == '#'
            && std::from_chars(text.data() + 1, text.data() + 7, colour, 16).ptr == text.data() + 7)
            value.set(key, colour);
        else if (entry.isList() || entry.isRecord())
            withColours(entry);
    }
    return value;
}

void makeLibrary(Workshop& workshop, const String& name)
{
    const fs::path folder = fs::path("libraries") / name;
    const Value fonts = Value::record(), images = Value::record(), symbols = Value::record();
    String file = "assets/mod/" + name + ".lib";
    if (workshop.has(folder / "library.json")) {
        const Source source = workshop.read(folder / "library.json");
        const Value settings = source.json();
        file = settings["file"].toText(file);
        for (const auto& [font, weight] : settings["fonts"].entries()) {
            if (weight.textView() != "regular" && weight.textView() != "bold")
                source.fail(font.textView(), "a font is \"regular\" or \"bold\"");
            fonts.set(font,
                Value::bytes(fontFile(workshop,
                    weight.textView() == "bold" ? FontOutlines::Weight::Bold
                                                : FontOutlines::Weight::Regular)));
        }
    }
    // Images are keyed by their name without the extension, so two files that differ only in it
    // claim the same key. An SVG is drawn and stored as PNG; other files go in byte for byte.
    for (const fs::path& image : workshop.list(folder / "images")) {
        const fs::path path = folder / "images" / image;
        if (image.extension() == ".svg") {
            images.set(
                image.stem().string(), Value::bytes(encodePng(*wholeBitmap(workshop.draw(path, {}, 1)))));
        } else {
            const Source photo = workshop.read(path);
            const ByteView content = bytesOf(photo.text);
            images.set(image.stem().string(), Value::bytes(Bytes(content.begin(), content.end())));
        }
    }
    for (const fs::path& symbol : workshop.list(folder / "symbols"))
        if (symbol.extension() == ".json")
            symbols.set(
                symbol.stem().string(), withColours(workshop.read(folder / "symbols" / symbol).json()));
    const Value library = Value::record({ { "fonts", fonts }, { "images", images }, { "symbols", symbols } });
    workshop.write(file, packValue(library, Packing::Stored));
}

}

std::vector<Step> librarySteps(const PackFolders& folders)
{
    std::vector<Step> steps;
    // With an error code, a folder that cannot be opened gives an empty loop, and so no steps,
    // instead of an exception.
    std::error_code error;
    for (const auto& entry : fs::directory_iterator(folders.content / "libraries", error)) {
        const String name = entry.path().filename().string();
        if (entry.is_directory())
            steps.push_back(
                { "library " + name, [name](Workshop& workshop) { makeLibrary(workshop, name); } });
    }
    return steps;
}
