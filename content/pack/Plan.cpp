/*
 * Joins the steps for all kinds of content into one list and passes it to runSteps along with the
 * caller's choice. Art folders are listed here: each gets a step that makes its sheet, and one
 * more step compares the file names of all of them.
 */
#include "pack/Plan.h"

#include "pack/Configs.h"
#include "pack/Figures.h"
#include "pack/Fonts.h"
#include "pack/Libraries.h"
#include "pack/Sheets.h"
#include "pack/Sounds.h"

#include <algorithm>

namespace fs = std::filesystem;

namespace {

// The game knows textures by their names alone.
void checkNames(Workshop& workshop, const std::vector<String>& sheets)
{
    // Keyed by the name without folder and extension, so the same stem in two folders meets here,
    // and the fault can name the earlier file.
    std::map<String, fs::path> known;
    for (const String& sheet : sheets)
        for (const fs::path& file : workshop.list(fs::path("art") / sheet))
            if (const auto [other, isNew] = known.emplace(file.stem(), sheet / file);
                !isNew && file.extension() != ".json")
                throw SourceFault(workshop.folders().content / "art" / sheet / file, 1,
                    "art/" + other->second.string() + " has the same name");
}

std::vector<Step> sheetSteps(const PackFolders& folders)
{
    std::vector<Step> steps;
    std::vector<String> sheets;
    std::error_code error;
    for (const auto& entry : fs::directory_iterator(folders.content / "art", error)) {
        const String name = entry.path().filename().string();
        if (!entry.is_directory())
            continue;
        sheets.push_back(name);
        steps.push_back({ "sheet " + name,
            [name](Workshop& workshop) { makeSheet(workshop, fs::path("art") / name, name); } });
    }
    // The order of a directory listing is not fixed. Sorting keeps the title of the step, and
    // which of two files gets the blame, the same on every machine.
    std::sort(sheets.begin(), sheets.end());
    String title = "names of";
    for (const String& sheet : sheets)
        title += " " + sheet;
    steps.push_back({ title, [sheets](Workshop& workshop) { checkNames(workshop, sheets); } });
    return steps;
}

}

bool makeContent(const PackFolders& folders, const String& only)
{
    std::vector<Step> steps;
    // The lists are made from left to right, and their steps keep that order.
    for (const auto& part :
        { librarySteps(folders), soundSteps(folders), sheetSteps(folders), fontSteps(folders),
            portraitSteps(folders), effectSteps(folders), figureSteps(folders), configSteps(folders) })
        steps.insert(steps.end(), part.begin(), part.end());
    return runSteps(steps, folders, only);
}
