/*
 * Makes a bitmap font from a short description: it gathers the characters, draws each as an SVG
 * letter with outline and gradient, renders the letters and packs them on one page. The result is
 * a PNG and an XML file that tells where each letter lies and how to set it. Letters, pictures and
 * places run in step, so one index serves all three. The characters come from a set, which keeps
 * out duplicates and sorts them by code.
 */
#include "pack/Fonts.h"

#include "pack/Atlas.h"
#include "pack/FontOutlines.h"
#include "pack/Texts.h"
#include "platform/display/ImageFile.h"
#include "platform/value/TextUnits.h"

#include <set>

namespace fs = std::filesystem;

namespace {

constexpr double kBaseline = 0.88; // Below the top of a line's square, by the size.

// The slant is in degrees; the other numbers are pixels, as the letters are rendered at density 1.
// makeFont fills the fields by position, so their order matters.
struct FontStyle {
    double size, width, slant, spacing;
    String top, bottom, outline;
};

void addCharacters(std::string_view text, std::set<char32_t>& characters)
{
    for (const char32_t character : toCharacters(text))
        characters.insert(character);
    // Spaces and line ends have nothing to draw and get no letter.
    characters.erase(U' ');
    characters.erase(U'\n');
}

// Goes down through tables of any depth until it meets the key; what lies under the key is taken
// as names and not searched further.
void addNames(const Value& table, const String& key, const Value& texts, std::set<char32_t>& characters)
{
    for (const auto& [name, value] : table.entries()) {
        if (name.toText() != key) {
            addNames(value, key, texts, characters);
            continue;
        }
        // A single name is wrapped in a list, so that "name": "x" and "name": ["x", "y"] go
        // through the same loop.
        const Value names = value.isList() || value.isRecord() ? value : Value::list({ value });
        for (const auto& [index, entry] : names.entries()) {
            const String text = entry.toText();
            // An entry that is the id of a text stands for that text; any other is taken
            // literally.
            addCharacters(texts.has(text) ? texts[text].toText() : text, characters);
        }
    }
}

// A letter in outline and fill, its pen on the baseline at 0,0.
String letterDrawing(const FontOutlines::Glyph& glyph, const FontStyle& style)
{
    // Half of the stroke lies outside the shape, and one more pixel leaves room for soft edges: a
    // width of 5 gives a margin of 3.5.
    const double scale = style.size / 1000, margin = style.width / 2 + 1;
    const double lean = std::tan(style.slant * 3.14159265 / 180);
    const auto number = [](double value) { return numberToText(std::round(value * 100) / 100); };
    // Slanting moves a point sideways by its height: at a lean of 0.14, a top of -700 goes 98 to
    // the right and a bottom of 200 goes 28 to the left. The upright edge is compared as well, and
    // whole numbers keep the box on the pixel grid.
    const double left = std::floor(std::min(glyph.left - glyph.bottom * lean, glyph.left) * scale - margin);
    const double right = std::ceil(std::max(glyph.right - glyph.top * lean, glyph.right) * scale + margin);
    const double top = std::floor(glyph.top * scale - margin),
                 bottom = std::ceil(glyph.bottom * scale + margin);
    const String path = "<path transform=\"matrix(" + numberToText(scale) + " 0 "
        + numberToText(-lean * scale) + " " + numberToText(scale) + " 0 0)\" d=\"" + glyph.path + "\" ";
    // The same path is drawn twice, and the fill covers the inner half of the stroke. The
    // transform shrinks the stroke too, so its width is divided by the scale: 5 at size 64 is
    // written as 78.13. The gradient runs between fixed heights of the glyph's units, so tall and
    // low letters share the same shading along a line.
    return "<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"" + number(left) + " " + number(top) + " "
        + number(right - left) + " " + number(bottom - top)
        + "\"><defs><linearGradient id=\"f\" gradientUnits=\"userSpaceOnUse\" x1=\"0\" x2=\"0\" y1=\"-840\" "
          "y2=\"60\">"
          "<stop stop-color=\""
        + style.top + "\"/><stop offset=\"1\" stop-color=\"" + style.bottom + "\"/></linearGradient></defs>"
        + path + "fill=\"none\" stroke=\"" + style.outline + "\" stroke-linejoin=\"round\" stroke-width=\""
        + number(style.width / scale) + "\"/>" + path + "fill=\"url(#f)\"/></svg>";
}

void makeFont(Workshop& workshop, const fs::path& file)
{
    const Source source = workshop.read("fonts" / file);
    const Value json = source.json();
    const FontStyle style { json["size"].toNumber(48), json["width"].toNumber(4), json["slant"].toNumber(0),
        json["spacing"].toNumber(0), json["fill"].at(0).toText("#ffffff"),
        json["fill"].at(1).toText("#ffffff"), json["outline"].toText("#000000") };
    std::set<char32_t> characters;
    addCharacters(json["characters"].textView(), characters);
    const Value texts = workshop.read("texts/zh.json").json();
    // Each entry pairs the path of a table with the key to look for in it.
    for (const auto& [table, key] : json["names"].entries())
        addNames(workshop.read(table.toText()).json(), key.toText(), texts, characters);

    struct Letter {
        char32_t character;
        double step;
        Picture picture;
    };
    std::vector<Letter> letters;
    const FontOutlines outlines(FontOutlines::Weight::Bold);
    for (const char32_t character : characters) {
        // Characters that the font lacks are left out without a fault.
        if (const auto glyph = outlines.glyph(character)) {
            // A step of 600 at size 64 with a spacing of -2 gives 38.4 - 2 = 36.4.
            const double step = glyph->step * style.size / 1000 + style.spacing;
            // Carries the path of the description, so that a fault in the drawing points to it.
            const Source letter { source.path, letterDrawing(*glyph, style) };
            letters.push_back({ character, step, renderDrawing(letter, letter.text, 1) });
        }
    }

    std::vector<std::pair<String, const Picture*>> pictures;
    // These are pointers into the letters, which must not grow or move from here on.
    for (const Letter& letter : letters)
        pictures.emplace_back(fromCharacters({ &letter.character, 1 }), &letter.picture);
    const Atlas atlas = packAtlas(pictures);
    // The XML names a single image and only the first page is written, so any other number of
    // pages is a fault.
    if (atlas.pages.size() != 1)
        source.fail("size",
            "the letters must fill one page of 2048 x 2048 pixels, not "
                + std::to_string(atlas.pages.size()));
    const String name = file.stem().string();
    String xml = "<glyphs name=\"" + escapeXml(name) + "\" image=\"" + escapeXml(name) + ".png\" size=\""
        + numberToText(style.size) + "\">\n";
    for (size_t i = 0; i < letters.size(); ++i) {
        const auto& [character, step, picture] = letters[i];
        xml += "<glyph c=\"" + escapeXml(pictures[i].first) + "\"";
        // The corner is measured from the pen, while dy counts from the top of the line: at size
        // 64 the baseline lies at 56.32, so a corner 50 above it gives 6.32.
        const std::pair<const char*, double> numbers[] {
            { "x", atlas.places[i].x },
            { "y", atlas.places[i].y },
            { "w", picture.width },
            { "h", picture.height },
            { "dx", picture.corner.x },
            { "dy", kBaseline * style.size + picture.corner.y },
            { "step", step },
        };
        for (const auto& [key, number] : numbers)
            xml += " " + String(key) + "=\"" + numberToText(std::round(number * 100) / 100) + "\"";
        xml += "/>\n";
    }
    // Written only after the page check, so a font that fails it leaves no new files.
    workshop.write("assets/font/" + name + ".png", encodePng(*atlas.pages[0]));
    workshop.write("assets/font/" + name + ".xml", bytesOf(xml + "</glyphs>\n"));
}

}

std::vector<Step> fontSteps(const PackFolders& folders)
{
    std::vector<Step> steps;
    // A missing folder gives no steps instead of an exception.
    std::error_code error;
    for (const auto& entry : fs::directory_iterator(folders.content / "fonts", error)) {
        const fs::path file = entry.path().filename();
        if (file.extension() == ".json")
            steps.push_back(
                { "font " + file.stem().string(), [file](Workshop& workshop) { makeFont(workshop, file); } });
    }
    return steps;
}
