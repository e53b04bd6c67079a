/*
 * Turns the tables of looks and figures into packages with skeletons, and the same skeletons into
 * sheets of portraits. The functions at the end only look through the content folder and return
 * steps; the work is done when a step is called with a workshop. Both paths meet in addFigure,
 * which joins a unit's look, its figure entry and its rig in a package: makeFigure writes that
 * package out, while makePortraits only takes a shot of it. Effects go a shorter way, since an
 * effect's file serves as its own rig.
 */
#include "pack/Figures.h"

#include "pack/Puppets.h"
#include "pack/Sheets.h"
#include "pack/Shot.h"
#include "pack/Texts.h"

#include <algorithm>
#include <set>

namespace fs = std::filesystem;

namespace {

const fs::path kLooks = "tables/looks.json";
const fs::path kFigures = "figures/figures.json";
constexpr const char* kCommonRig = "human";
constexpr const char* kPortrait = "portrait";

Colours coloursOf(const Value& look)
{
    const Value robe = look["robe"];
    Colours colours { { "skin", look["skin"].toText() }, { "hair", look["hair_colour"].toText() },
        { "robe", robe.at(0).toText() }, { "cloth", robe.at(1).toText() },
        { "accent", robe.at(2).toText() } };
    // A token dropped here has no colour, so a drawing can fall back on what stands after its
    // comma, as in var(--accent, #804020).
    std::erase_if(colours, [](const auto& entry) { return entry.second.empty(); });
    return colours;
}

// Adds the unit's skeleton and answers with its rig, whose portrait pose may become an act as well.
Source addFigure(
    PuppetPackage& package, Workshop& workshop, const String& id, double density, const char* pose = nullptr)
{
    const Source figures = workshop.read(kFigures);
    const Value figure = figures.json()[id];
    // A unit with no entry of its own ends up here as well: it gets the common rig, and the reads
    // below leave the look's defaults as they are.
    const String rigName = figure["rig"].toText(kCommonRig);
    const fs::path rigFile = fs::path("figures/rigs") / (rigName + ".json");
    // Asked before reading, so that the fault is laid to the figures table, where the wrong name
    // stands.
    if (!workshop.has(rigFile))
        figures.fail(rigName, "there is no such rig");
    const Source rig = workshop.read(rigFile);

    PuppetLook look {
        .id = id, .pictures = "figures/parts", .motions = "figures/motions", .density = density
    };
    // The look's colours go in first and the figure's own replace them token by token. With robe
    // #aa0000 in the look and #0000aa in the figure, the robe is #0000aa.
    look.colours = coloursOf(workshop.read(kLooks).json()[id]);
    for (const auto& [token, colour] : readColours(figure["colours"]))
        look.colours[token] = colour;
    // Unknown keys are faults, so a slip such as "part" for "parts" can't go unnoticed. The four
    // names let through at the end are read outside this loop; a new key has to be named here too.
    for (const auto& [key, value] : figure.entries()) {
        const String name = key.toText();
        if (name == "parts")
            look.parts = value;
        else if (name == "acts")
            look.acts = value;
        else if (name == "size")
            look.size = value.toNumber(1);
        else if (name != "rig" && name != "build" && name != "shape" && name != "colours")
            figures.fail(name, "is nothing that a figure has");
    }
    look.shape = Value::record();
    if (const String build = figure["build"].toText(); !build.empty()) {
        const Value builds = rig.json()["builds"];
        if (!builds.has(build))
            figures.fail(build, "the rig has no such build");
        // The loop below sets joints in this record, so it starts from a copy of the build's
        // values.
        look.shape = builds[build].copyValues();
    }
    // A joint named by the figure replaces the build's whole entry for it; the others keep what
    // the build says.
    for (const auto& [joint, shape] : figure["shape"].entries())
        look.shape.set(joint, shape);

    // Adds an act under the name of the pose, one second long with the rig's portrait pose as its
    // only one. An act of the same name in the figure gives way to it.
    if (pose) {
        look.acts = look.acts.copyValues();
        look.acts.set(pose,
            Value::record({ { "seconds", 1 },
                { "poses", Value::list({ Value::list({ 0, rig.json()["portrait"]["pose"] }) }) } }));
    }
    package.add(rig, look, figures);
    return rig;
}

// Passes no pose, so the portrait act stays out of the package that is written.
void makeFigure(Workshop& workshop, const String& id)
{
    PuppetPackage package(workshop);
    addFigure(package, workshop, id, 2);
    package.write(id);
}

// All json files of one folder go into a single package under the folder's name, one skeleton for
// each; size and density may differ from file to file.
void makeEffects(Workshop& workshop, const String& name)
{
    const fs::path folder = fs::path("effects") / name;
    const bool isLibrary = name.starts_with("lib"); // Found by the effect's id alone.
    PuppetPackage package(workshop);
    for (const fs::path& file : workshop.list(folder)) {
        if (file.extension() != ".json")
            continue;
        const Source source = workshop.read(folder / file);
        const Value effect = source.json();
        // The file hit.json becomes "effect/hit" in a library folder and plain "hit" elsewhere.
        // The folder is not part of the id, so file names must differ across the library folders
        // too.
        const PuppetLook look { .id = (isLibrary ? "effect/" : "") + file.stem().string(),
            .pictures = "effects/pictures",
            .colours = readColours(effect["colours"]),
            .size = effect["size"].toNumber(1),
            .density = effect["density"].toNumber(2) };
        package.add(source, look, source);
    }
    package.write(name);
}

// A table that doesn't exist counts as empty, so listing the steps works without it.
std::vector<String> keysOf(const fs::path& file, const PackFolders& folders)
{
    return fs::exists(folders.content / file) ? Workshop(folders).read(file).json().keys()
                                              : std::vector<String>();
}

// An id that stands in both tables comes once, and the set's sorting gives steps and sheets the
// same order on each run.
std::set<String> figureIds(const PackFolders& folders)
{
    std::set<String> ids;
    for (const fs::path& file : { kLooks, kFigures })
        for (String& id : keysOf(file, folders))
            ids.insert(std::move(id));
    return ids;
}

struct Framing {
    const char* sheet;
    const char* key; // Of the rig's "portrait".
    const char* suffix; // Of the texture's name.
    double width, height; // Of the texture, in units.
    double density;
    double partDensity; // What the parts need to be as sharp, since they are shown enlarged.
    const char* ground; // A drawing behind the figure, or none.
};
// 86 units at density 2 make a texture of 172 x 172 pixels.
constexpr Framing kHead { "portraits", "head", "", 86, 86, 2, 2.4, "figures/portrait.svg" };
// 440 x 560 units at density 1.5 make 660 x 840 pixels. The suffix keeps "A900_" apart from the
// head "A900".
constexpr Framing kWhole { "heroes", "whole", "_", 440, 560, 1.5, 4.5, nullptr };

void makePortraits(Workshop& workshop, const std::vector<String>& ids, const Framing& framing)
{
    // Has its full size before the work is shared out: each task writes only the slot of its own
    // index, which needs no lock and keeps the order of the ids.
    std::vector<std::pair<String, Picture>> pictures(ids.size());
    inParallel(ids.size(), [&](size_t index) {
        PuppetPackage package(workshop);
        const Source rig = addFigure(package, workshop, ids[index], framing.partDensity, kPortrait);
        const Value frame = rig.json()["portrait"][framing.key];
        // Joint, x, y and width are required. A fifth entry is the height; without it the frame is
        // a square.
        if (frame.size() < 4)
            rig.fail("portrait", "the rig doesn't say what a portrait shows");
        // The frame grows with the figure, so that units of any size fill their portraits alike: a
        // side of 80 becomes 120 for a figure of size 1.5. The default has to match the one in
        // addFigure.
        const double size = workshop.read(kFigures).json()[ids[index]]["size"].toNumber(1);
        const double width = frame.at(3).toNumber(1) * size;
        PuppetShot shot { .act = kPortrait,
            .joint = frame.at(0).toText(),
            .frame = { frame.at(1).toNumber(0) * size, frame.at(2).toNumber(0) * size, width,
                frame.at(4).isNone() ? width : frame.at(4).toNumber() * size },
            .width = framing.width,
            .height = framing.height,
            .density = framing.density };
        // The ground takes the colours of the look alone; those that the figure sets for itself
        // don't reach it.
        if (framing.ground)
            shot.ground = workshop.draw(
                framing.ground, coloursOf(workshop.read(kLooks).json()[ids[index]]), framing.density);
        pictures[index] = { ids[index] + framing.suffix, shoot(package, rig, shot) };
    });
    writeSheet(workshop, framing.sheet, pictures);
}

}

std::vector<Step> portraitSteps(const PackFolders& folders)
{
    std::vector<String> all, heroes;
    for (const String& id : figureIds(folders)) {
        all.push_back(id);
        // Such an id goes on both sheets, the others only on that of the heads.
        if (id.starts_with('A'))
            heroes.push_back(id);
    }
    return { { "portraits", [all](Workshop& workshop) { makePortraits(workshop, all, kHead); } },
        { "heroes", [heroes](Workshop& workshop) { makePortraits(workshop, heroes, kWhole); } } };
}

std::vector<Step> figureSteps(const PackFolders& folders)
{
    std::vector<Step> steps;
    // The step holds its own copy of the id, because the set is gone by the time the step is
    // called.
    for (const String& id : figureIds(folders))
        steps.push_back({ "figure " + id, [id](Workshop& workshop) { makeFigure(workshop, id); } });
    return steps;
}

std::vector<Step> effectSteps(const PackFolders& folders)
{
    std::vector<Step> steps;
    // With an error code, a missing folder gives an empty loop and no steps instead of an
    // exception.
    std::error_code error;
    for (const auto& entry : fs::directory_iterator(folders.content / "effects", error)) {
        const String name = entry.path().filename().string();
        // The folder "pictures" holds the drawings that makeEffects names as the source for its
        // effects, so it is no package itself.
        if (entry.is_directory() && name != "pictures")
            steps.push_back(
                { "effects " + name, [name](Workshop& workshop) { makeEffects(workshop, name); } });
    }
    return steps;
}
