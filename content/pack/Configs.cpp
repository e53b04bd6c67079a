/*
 * Checks the settings, texts, tables and particle descriptions of the content and writes them
 * where the game looks for them. configSteps only names the steps; each one gets the Workshop when
 * it runs, reads its sources through it and writes its results through it. Checking and writing go
 * together, so a file found faulty here throws a SourceFault before it is written.
 */
#include "pack/Configs.h"

#include "platform/value/Json.h"
#include "platform/value/Xml.h"
#include "standin/World.h"

namespace fs = std::filesystem;

namespace {

// All settings of an emitter; those of the first line also with a "v" behind them, for the variance.
constexpr std::string_view kVarying = " ex ey life s1 s2 asp1 asp2 ea s r1 r2 ra ta maxr minr rps co1 co2 ";
constexpr std::string_view kFixed = " et maxp gx gy bfs bfd ";

// The spaces around each word make only whole words match, so "s" is not found inside "s1".
// "lifev" passes as "life" with its variance, but "etv" does not, because "et" is among the fixed
// ones.
bool isEmitterKey(const String& key)
{
    const auto stands = [](std::string_view keys, std::string_view wanted) {
        return keys.find(" " + String(wanted) + " ") != std::string_view::npos;
    };
    return stands(kFixed, key) || stands(kVarying, key)
        || (key.ends_with('v') && stands(kVarying, std::string_view(key).substr(0, key.size() - 1)));
}

XmlNode readXmlSource(const Source& source)
{
    auto root = readXml(source.text);
    if (!root)
        throw SourceFault(source.path, 1, "is no XML");
    return std::move(*root);
}

void copyConfigs(Workshop& workshop)
{
    for (const fs::path& file : workshop.list("config")) {
        Source source = workshop.read("config" / file);
        while (source.text.ends_with('\n')) // An empty line would be a word.
            source.text.pop_back();
        // Parsed only as a check; the text itself is what gets written.
        if (file.extension() == ".xml")
            readXmlSource(source);
        // The game knows the word list under this name, though it is plain text.
        const fs::path name = file.extension() == ".txt" ? file.stem().string() + ".json" : file.string();
        workshop.write("assets/config" / name, bytesOf(source.text));
    }
}

// Writes the parsed value anew, so the layout of the source does not matter.
void writeTexts(Workshop& workshop)
{
    workshop.write(
        "assets/config/config_msg.json", bytesOf(writeJson(workshop.read("texts/zh.json").json())));
}

// The results of these reads are dropped. What is written comes from World, which gets the content
// folder itself.
void writeTables(Workshop& workshop)
{
    for (const fs::path& file : workshop.list("tables"))
        if (file.extension() == ".json")
            (void)workshop.read("tables" / file).json(); // Names the line of a fault.
    (void)workshop.read("texts/zh.json");
    workshop.write(
        "assets/config/offline.amf3", World(workshop.folders().content).configReply()["cfg"].bytesRef());
}

void copyParticles(Workshop& workshop)
{
    for (const fs::path& file : workshop.list("particles")) {
        const Source source = workshop.read("particles" / file);
        const XmlNode root = readXmlSource(source);
        if (root.name != "emitter")
            source.fail(root.name, "a particle description is one <emitter>");
        // A misspelt setting stops the build here with its name.
        for (const auto& [key, value] : root.attributes)
            if (!isEmitterKey(key))
                source.fail(key + "=", "no emitter has a setting \"" + key + "\"");
        workshop.write("assets/particle" / file, bytesOf(source.text));
    }
}

}

std::vector<Step> configSteps(const PackFolders& folders)
{
    std::vector<Step> steps { { "config files", copyConfigs }, { "texts", writeTexts },
        { "tables", writeTables } };
    // Content without this folder gets no such step.
    if (fs::exists(folders.content / "particles"))
        steps.push_back({ "particles", copyParticles });
    return steps;
}
