#include "pack/Figures.h"

#include "pack/Puppets.h"
#include "pack/Texts.h"

#include <algorithm>
#include <set>

namespace fs = std::filesystem;

namespace {

const fs::path kLooks = "tables/looks.json";
const fs::path kFigures = "figures/figures.json";
constexpr const char* kCommonRig = "human";

Colours coloursOf(const Value& look)
{
    const Value robe = look["robe"];
    Colours colours { { "skin", look["skin"].toText() }, { "hair", look["hair_colour"].toText() },
        { "robe", robe.at(0).toText() }, { "cloth", robe.at(1).toText() },
        { "accent", robe.at(2).toText() } };
    std::erase_if(colours, [](const auto& entry) { return entry.second.empty(); });
    return colours;
}

void makeFigure(Workshop& workshop, const String& id)
{
    const Source figures = workshop.read(kFigures);
    const Value figure = figures.json()[id];
    const String rigName = figure["rig"].toText(kCommonRig);
    const fs::path rigFile = fs::path("figures/rigs") / (rigName + ".json");
    if (!workshop.has(rigFile))
        figures.fail(rigName, "there is no such rig");
    const Source rig = workshop.read(rigFile);

    PuppetLook look { .id = id, .pictures = "figures/parts", .motions = "figures/motions" };
    look.colours = coloursOf(workshop.read(kLooks).json()[id]);
    for (const auto& [token, colour] : readColours(figure["colours"]))
        look.colours[token] = colour;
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
        look.shape = builds[build].copyValues();
    }
    for (const auto& [joint, shape] : figure["shape"].entries())
        look.shape.set(joint, shape);

    PuppetPackage package(workshop);
    package.add(rig, look, figures);
    package.write(id);
}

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
        const PuppetLook look { .id = (isLibrary ? "effect/" : "") + file.stem().string(),
            .pictures = "effects/pictures",
            .motions = "effects/motions",
            .colours = readColours(effect["colours"]),
            .size = effect["size"].toNumber(1),
            .density = effect["density"].toNumber(2) };
        package.add(source, look, source);
    }
    package.write(name);
}

std::vector<String> keysOf(const fs::path& file, const PackFolders& folders)
{
    return fs::exists(folders.content / file) ? Workshop(folders).read(file).json().keys()
                                              : std::vector<String>();
}

}

std::vector<Step> figureSteps(const PackFolders& folders)
{
    std::set<String> ids;
    for (const fs::path& file : { kLooks, kFigures })
        for (String& id : keysOf(file, folders))
            ids.insert(std::move(id));
    std::vector<Step> steps;
    for (const String& id : ids)
        steps.push_back({ "figure " + id, [id](Workshop& workshop) { makeFigure(workshop, id); } });
    return steps;
}

std::vector<Step> effectSteps(const PackFolders& folders)
{
    std::vector<Step> steps;
    std::error_code error;
    for (const auto& entry : fs::directory_iterator(folders.content / "effects", error)) {
        const String name = entry.path().filename().string();
        if (entry.is_directory() && name != "pictures" && name != "motions")
            steps.push_back(
                { "effects " + name, [name](Workshop& workshop) { makeEffects(workshop, name); } });
    }
    return steps;
}
