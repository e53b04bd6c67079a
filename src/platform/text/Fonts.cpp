/*
 * Maps aliases to font files or picture fonts and resolves an alias to the faces to try in turn.
 * Both add() functions and remove() edit one table and then call changed(), which drops the
 * resolved families and raises the generation. family() resolves an alias when first asked after a
 * change and caches the result.
 */
#include "platform/text/Fonts.h"

#include "platform/app/Log.h"
#include "platform/text/FontFace.h"

namespace {

struct Entry {
    Ref<FontFace> face;
    Ref<BitmapFont> bitmap;
};

struct Registry {
    std::map<String, Entry, std::less<>> fonts;
    std::map<String, Fonts::Family, std::less<>> families; // Made at need.
    Ref<FontFace> builtIn;
    bool hasTriedBuiltIn = false;
    uint32_t generation = 1;

    // Families hold bare pointers to what `fonts` owns, so an edit of that map must be followed by
    // this before a family is asked for again.
    void changed()
    {
        families.clear();
        ++generation;
    }
};

Registry& registry()
{
    static Registry& instance = *new Registry; // Fields at the end of the process may still ask.
    return instance;
}

FontFace* builtIn()
{
    Registry& fonts = registry();
    // The flag is set before loading, so a missing file is tried and logged once, not at every
    // lookup.
    if (!std::exchange(fonts.hasTriedBuiltIn, true)) {
        fonts.builtIn = FontFace::fromFile(LANTERNWARD_BUILT_IN_FONT, LANTERNWARD_BUILT_IN_FONT_FACE);
        if (!fonts.builtIn)
            logLine(
                "text", "The built-in font is missing; texts stay invisible until the app font is loaded.");
    }
    return fonts.builtIn.get();
}

}

bool Fonts::add(std::string_view alias, std::vector<uint8_t> file, int face)
{
    Ref<FontFace> font = FontFace::fromBytes(std::move(file), face);
    if (!font) {
        logLine("text", "Not a font: " + String(alias));
        return false;
    }
    registry().fonts.insert_or_assign(String(alias), Entry { std::move(font), nullptr });
    registry().changed();
    return true;
}

void Fonts::add(std::string_view alias, Ref<BitmapFont> font)
{
    registry().fonts.insert_or_assign(String(alias), Entry { nullptr, std::move(font) });
    registry().changed();
}

void Fonts::remove(std::string_view alias)
{
    const auto found = registry().fonts.find(alias);
    if (found == registry().fonts.end())
        return;
    registry().fonts.erase(found);
    registry().changed();
}

bool Fonts::has(std::string_view alias) { return registry().fonts.contains(alias); }

const Fonts::Family& Fonts::family(std::string_view alias)
{
    Registry& fonts = registry();
    if (const auto known = fonts.families.find(alias); known != fonts.families.end())
        return known->second;

    Family family;
    int count = 0;
    // Asked for the app font itself, the alias and the fallback give the same face; it is kept
    // once and the built-in one moves up. Three calls at most fit the array.
    const auto addFace = [&family, &count](FontFace* face) {
        if (face && std::find(family.faces, family.faces + count, face) == family.faces + count)
            family.faces[count++] = face;
    };
    if (const auto found = fonts.fonts.find(alias); found != fonts.fonts.end()) {
        family.bitmap = found->second.bitmap.get();
        addFace(found->second.face.get());
    }
    if (const auto app = fonts.fonts.find(kAppFont); app != fonts.fonts.end())
        addFace(app->second.face.get());
    addFace(builtIn());
    // An unknown alias is cached too. The reference holds until changed() clears the map.
    return fonts.families.emplace(alias, family).first->second;
}

uint32_t Fonts::generation() { return registry().generation; }
