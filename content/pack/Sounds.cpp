#include "pack/Sounds.h"

#include <algorithm>
#include <cstring>
#include <sndfile.h>

namespace fs = std::filesystem;

namespace {

struct Memory {
    Bytes content;
    sf_count_t position = 0;
};

SF_VIRTUAL_IO memoryAccess()
{
    const auto of = [](void* memory) -> Memory& { return *static_cast<Memory*>(memory); };
    static const auto memoryOf = of;
    return {
        [](void* user) { return static_cast<sf_count_t>(memoryOf(user).content.size()); },
        [](sf_count_t offset, int whence, void* user) {
            Memory& memory = memoryOf(user);
            const sf_count_t base = whence == SEEK_SET ? 0
                : whence == SEEK_CUR                   ? memory.position
                                                       : static_cast<sf_count_t>(memory.content.size());
            return memory.position = std::max<sf_count_t>(base + offset, 0);
        },
        [](void* target, sf_count_t count, void* user) {
            Memory& memory = memoryOf(user);
            count = std::clamp<sf_count_t>(
                static_cast<sf_count_t>(memory.content.size()) - memory.position, 0, count);
            std::memcpy(target, memory.content.data() + memory.position, static_cast<size_t>(count));
            memory.position += count;
            return count;
        },
        [](const void* source, sf_count_t count, void* user) {
            Memory& memory = memoryOf(user);
            memory.content.resize(
                std::max(memory.content.size(), static_cast<size_t>(memory.position + count)));
            std::memcpy(memory.content.data() + memory.position, source, static_cast<size_t>(count));
            memory.position += count;
            return count;
        },
        [](void* user) { return memoryOf(user).position; },
    };
}

Bytes encodeMp3(const std::vector<float>& samples)
{
    Memory memory;
    SF_VIRTUAL_IO access = memoryAccess();
    SF_INFO info {};
    info.samplerate = kSoundRate;
    info.channels = 2;
    info.format = SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III;
    SNDFILE* const file = sf_open_virtual(&access, SFM_WRITE, &info, &memory);
    if (!file)
        throw SourceFault(String("no mp3 can be written: ") + sf_strerror(nullptr));
    double quality = 0.35; // 0 is the best.
    sf_command(file, SFC_SET_COMPRESSION_LEVEL, &quality, sizeof quality);
    const auto frames = static_cast<sf_count_t>(samples.size() / 2);
    const bool isWhole = sf_writef_float(file, samples.data(), frames) == frames;
    if (sf_close(file) != 0 || !isWhole)
        throw SourceFault("an mp3 could not be written");
    return std::move(memory.content);
}

}

std::vector<Step> soundSteps(const PackFolders& folders)
{
    std::vector<Step> steps;
    for (const auto& [kind, target] :
        { std::pair("music", "audio"), { "effects", "audio" }, { "voices", "sound" } }) {
        const fs::path folder = fs::path("sounds") / kind;
        for (const fs::path& file : Workshop(folders).list(folder)) {
            if (file.extension() != ".json")
                continue;
            const fs::path output = fs::path("assets") / target / (file.stem().string() + ".mp3");
            steps.push_back(
                { "sound " + file.stem().string(), [source = folder / file, output](Workshop& workshop) {
                     workshop.write(output, encodeMp3(synthesise(workshop.read(source))));
                 } });
        }
    }
    return steps;
}
