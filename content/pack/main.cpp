/*
 * Turns a command line into one run of the asset build and, if asked, a picture of the result. The
 * three folders come first and by position; a loop then sorts the other words into five options
 * and a list of names. The build runs before any drawing, and the exit code is 0 for success, 1
 * for faults and 2 for wrong usage.
 */
#include "pack/Plan.h"
#include "pack/Preview.h"

#include <cstdio>
#include <cstring>

namespace {

constexpr const char* kUsage = R"(pack CONTENT APP CACHE [--only WORD]
    makes the assets out of the readable sources; WORD picks the steps that hold it
pack CONTENT APP CACHE --sheet FILE.png [NAME...]
    makes them, then draws them side by side: figures, effects, textures, or single names
pack CONTENT APP CACHE --figure NAME [--motion ACT] --frames FILE.png
    makes the package and draws a film strip of its skeletons
)";

}

int main(int count, char** words)
{
    if (count < 4) {
        std::fputs(kUsage, stderr);
        return 2;
    }
    const PackFolders folders { words[1], words[2], words[3] };
    String only, sheet, figure, motion, frames;
    std::vector<String> names;
    for (int i = 4; i < count; ++i) {
        const std::string_view word = words[i];
        String* const target = word == "--only" ? &only
            : word == "--sheet"                 ? &sheet
            : word == "--figure"                ? &figure
            : word == "--motion"                ? &motion
            : word == "--frames"                ? &frames
                                                : nullptr;
        if (!target && word.starts_with("--")) {
            std::fputs(kUsage, stderr);
            return 2;
        }
        // An option takes the next word whatever it looks like: "--only --sheet" sets the word to
        // "--sheet". As the last word it has no value and stays empty.
        if (!target)
            names.emplace_back(word);
        else if (++i < count)
            *target = words[i];
    }

    try {
        // A figure's name takes the place of the word from --only. Faults in the build do not stop
        // the drawing, but they still decide the exit code.
        const bool isSound = makeContent(folders, figure.empty() ? only : figure);
        if (!sheet.empty())
            drawSheet(folders, names, sheet);
        if (!figure.empty())
            drawFrames(folders, figure, motion, frames.empty() ? "frames.png" : frames);
        return isSound ? 0 : 1;
    } catch (const std::exception& fault) {
        std::fprintf(stderr, "%s\n", fault.what());
        return 1;
    }
}
