/*
 * Draws the pictures of a folder and packs them into sheets, each a png with an xml that tells
 * where its cuts lie. makeSheet() first collects wishes, from the drawings themselves and then
 * from sheet.json, draws them in parallel and passes the results to writeSheet(). That function
 * can be called by itself with pictures from elsewhere. The order of the pictures is kept
 * throughout, since places in the atlas are matched to them by index.
 */
#include "pack/Sheets.h"

#include "pack/Atlas.h"
#include "pack/Texts.h"
#include "platform/display/ImageFile.h"

namespace fs = std::filesystem;

namespace {

struct Wish {
    // The name of the cut in the sheet, and what "from" looks for.
    String name;
    fs::path drawing;
    Colours colours;
};

bool isDrawing(const fs::path& file)
{
    return file.extension() == ".svg" || file.extension() == ".png" || file.extension() == ".jpg";
}

}

void makeSheet(Workshop& workshop, const fs::path& folder, const String& name)
{
    double density = 2;
    Colours colours;
    std::vector<Wish> wishes;
    const auto files = workshop.list(folder);
    for (const fs::path& file : files)
        if (isDrawing(file))
            wishes.push_back({ file.stem(), folder / file, {} });
    if (workshop.has(folder / "sheet.json")) {
        const Source source = workshop.read(folder / "sheet.json");
        const Value settings = source.json();
        density = settings["density"].toNumber(density);
        if (density < 1 || density > 4)
            source.fail("density", "must be from 1 to 4");
        colours = readColours(settings["colours"]);
        for (const auto& [key, entry] : settings["also"].entries()) {
            const String from = entry["from"].toText();
            // Entries made above are searched as well, so one can build on another.
            const auto model = std::find_if(
                wishes.begin(), wishes.end(), [&](const Wish& wish) { return wish.name == from; });
            if (model == wishes.end())
                source.fail(from, "no picture of this name stands above or in the folder");
            // Starts as a copy of the model, whose colours are then replaced token by token. It
            // has to be complete before push_back(), which can move the list and leave model
            // pointing nowhere.
            Wish wish { key.toText(), model->drawing, model->colours };
            for (auto& [token, colour] : readColours(entry["colours"]))
                wish.colours[token] = colour;
            wishes.push_back(std::move(wish));
        }
    }

    // Has its full size from the start, so that each task writes to a slot of its own and needs no
    // lock.
    std::vector<std::pair<String, Picture>> pictures(wishes.size());
    inParallel(wishes.size(), [&](size_t index) {
        Wish& wish = wishes[index];
        // insert() skips tokens that are there already, so a picture's own colours win over those
        // of the sheet.
        wish.colours.insert(colours.begin(), colours.end());
        pictures[index] = { wish.name, workshop.draw(wish.drawing, wish.colours, density) };
    });
    writeSheet(workshop, name, pictures);
}

void writeSheet(
    Workshop& workshop, const String& name, const std::vector<std::pair<String, Picture>>& pictures)
{
    std::vector<std::pair<String, const Picture*>> entries;
    for (const auto& [id, picture] : pictures)
        entries.emplace_back(id, &picture);
    const Atlas atlas = packAtlas(entries);

    for (size_t page = 0; page < atlas.pages.size(); ++page) {
        // A single page keeps the plain name; two pages become name-1 and name-2.
        const String file = atlas.pages.size() == 1 ? name : name + "-" + std::to_string(page + 1);
        // The first picture's density is written for the whole sheet, so the pictures given must
        // share one.
        String xml = "<sheet image=\"" + escapeXml(file) + ".png\" density=\""
            + numberToText(pictures[0].second.density) + "\">\n";
        for (size_t i = 0; i < pictures.size(); ++i) {
            if (atlas.places[i].page != static_cast<int>(page))
                continue;
            const auto& [id, picture] = pictures[i];
            // Place and size in the page's pixels, then how far trimming moved the corner within
            // the full box: a corner at -7 in a box that starts at -10 gives a trimX of 3.
            const std::pair<const char*, double> numbers[] {
                { "x", atlas.places[i].x },
                { "y", atlas.places[i].y },
                { "w", picture.width },
                { "h", picture.height },
                { "trimX", picture.corner.x - picture.box.x },
                { "trimY", picture.corner.y - picture.box.y },
                { "fullW", picture.box.width },
                { "fullH", picture.box.height },
            };
            xml += "<cut name=\"" + escapeXml(id) + "\"";
            for (const auto& [key, number] : numbers)
                xml += " " + String(key) + "=\"" + numberToText(number) + "\"";
            xml += "/>\n";
        }
        xml += "</sheet>\n";
        workshop.write("assets/texture/" + file + ".png", encodePng(*atlas.pages[page]));
        workshop.write("assets/texture/" + file + ".xml", bytesOf(xml));
    }
}
