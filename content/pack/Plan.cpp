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

std::vector<Step> sheetSteps(const PackFolders& folders)
{
    std::vector<Step> steps;
    std::error_code error;
    for (const auto& entry : fs::directory_iterator(folders.content / "art", error)) {
        const String name = entry.path().filename().string();
        if (entry.is_directory())
            steps.push_back({ "sheet " + name,
                [name](Workshop& workshop) { makeSheet(workshop, fs::path("art") / name, name); } });
    }
    return steps;
}

}

bool makeContent(const PackFolders& folders, const String& only)
{
    std::vector<Step> steps;
    for (const auto& part :
        { librarySteps(folders), soundSteps(folders), sheetSteps(folders), fontSteps(folders),
            portraitSteps(folders), effectSteps(folders), figureSteps(folders), configSteps(folders) })
        steps.insert(steps.end(), part.begin(), part.end());
    return runSteps(steps, folders, only);
}
