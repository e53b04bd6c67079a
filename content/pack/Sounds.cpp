/*
 * Makes the game's mp3 files: music and effects from their JSON scores, and voices from lines of
 * written syllables. soundSteps() just lists the work as steps, which read their sources when they
 * run. Both kinds of sound end as stereo samples in encodeMp3(), which writes through libsndfile
 * into memory, so that the workshop alone touches files. Voice lines are collected first and then
 * spoken and encoded in parallel.
 */
#include "pack/Sounds.h"

#include "pack/Mixing.h"
#include "pack/Mouth.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <sndfile.h>
#include <sstream>

namespace fs = std::filesystem;

namespace {

constexpr const char *kInstruments = "sounds/instruments.json", *kVoices = "sounds/voices.json";
constexpr double kVoiceDecibels = -19; // They are played above full volume.

// A file held in memory, with the place where the next read or write starts.
struct Memory {
    Bytes content;
    sf_count_t position = 0;
};

// The functions stand in the order that libsndfile's struct asks for: length, seek, read, write,
// tell.
SF_VIRTUAL_IO memoryAccess()
{
    // Static, so that the functions below can use it without capturing it; a lambda that captures
    // can't become a plain function pointer.
    static const auto memoryOf = [](void* memory) -> Memory& { return *static_cast<Memory*>(memory); };
    return {
        [](void* user) { return static_cast<sf_count_t>(memoryOf(user).content.size()); },
        [](sf_count_t offset, int whence, void* user) {
            Memory& memory = memoryOf(user);
            const sf_count_t base = whence == SEEK_SET ? 0
                : whence == SEEK_CUR                   ? memory.position
                                                       : static_cast<sf_count_t>(memory.content.size());
            // A place before the start becomes 0, while one past the end is allowed.
            return memory.position = std::max<sf_count_t>(base + offset, 0);
        },
        [](void* target, sf_count_t count, void* user) {
            Memory& memory = memoryOf(user);
            // Reads no more than is left: at position 8 of 10 bytes a request for 5 gives 2, and
            // past the end it gives 0.
            count = std::clamp<sf_count_t>(
                static_cast<sf_count_t>(memory.content.size()) - memory.position, 0, count);
            std::memcpy(target, memory.content.data() + memory.position, static_cast<size_t>(count));
            memory.position += count;
            return count;
        },
        [](const void* source, sf_count_t count, void* user) {
            Memory& memory = memoryOf(user);
            // Grows the content if needed but doesn't shorten it, so bytes can be written over in
            // the middle and those after them stay.
            memory.content.resize(
                std::max(memory.content.size(), static_cast<size_t>(memory.position + count)));
            std::memcpy(memory.content.data() + memory.position, source, static_cast<size_t>(count));
            memory.position += count;
            return count;
        },
        [](void* user) { return memoryOf(user).position; },
    };
}

// Samples stand left and right in turn.
Bytes encodeMp3(std::vector<float> samples)
{
    // Stops at the first pair that differs. Sound that is the same on both sides is stored as one
    // channel.
    bool isMono = true;
    for (size_t i = 0; i + 1 < samples.size() && isMono; i += 2)
        isMono = std::abs(samples[i] - samples[i + 1]) < 1e-5f;
    if (isMono) {
        // Works in place, since the sample read is never before the one written.
        for (size_t i = 0; i < samples.size() / 2; ++i)
            samples[i] = samples[i * 2];
        samples.resize(samples.size() / 2);
    }
    Memory memory;
    SF_VIRTUAL_IO access = memoryAccess();
    SF_INFO info {};
    info.samplerate = kSoundRate;
    info.channels = isMono ? 1 : 2;
    info.format = SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III;
    SNDFILE* const file = sf_open_virtual(&access, SFM_WRITE, &info, &memory);
    if (!file)
        throw SourceFault(String("no mp3 can be written: ") + sf_strerror(nullptr));
    double quality = 0.6; // 0 is the best.
    // Has to be set before the first samples are written.
    sf_command(file, SFC_SET_COMPRESSION_LEVEL, &quality, sizeof quality);
    // A frame is one sample for each channel, so stereo has half as many frames as samples.
    const auto frames = static_cast<sf_count_t>(samples.size()) / info.channels;
    const bool isWhole = sf_writef_float(file, samples.data(), frames) == frames;
    // Closing comes first in the condition, so that the file is also closed after a short write.
    // It writes out what is still held back, and the content is complete only then.
    if (sf_close(file) != 0 || !isWhole)
        throw SourceFault("an mp3 could not be written");
    return std::move(memory.content);
}

// What a voice says: "ha/2>5:0.2" is the syllable "ha", from 2 to 5 semitones above the voice's pitch, in 0.2
// seconds; "-:0.1" is a pause.
std::vector<float> speakLine(const Source& source, const String& line, const Value& voice)
{
    const Mouth mouth { voice["throat"].toNumber(1), voice["breath"].toNumber(0.06),
        voice["growl"].toNumber(0) };
    const double pitch = voice["pitch"].toNumber(180), slow = voice["slow"].toNumber(1);
    std::vector<float> samples;
    std::istringstream words(line);
    for (String word; words >> word;) {
        const size_t slash = word.find('/'), colon = word.find(':'), glide = word.find('>');
        // The voice's slowness stretches times that are written, not the 0.2 used without one:
        // "ha:0.3" at slow 1.5 lasts 0.45 seconds.
        const double seconds = colon == String::npos ? 0.2 : std::atof(word.c_str() + colon + 1) * slow;
        // Put as a negation, so that a time that is no number fails too.
        if (!(seconds > 0.01 && seconds < 10))
            source.fail(word, "this takes no time: " + word);
        if (word[0] == '-') {
            // New samples are zero, thus silent. Doubling after the rounding keeps left and right
            // in pairs.
            samples.resize(samples.size() + static_cast<size_t>(seconds * kSoundRate) * 2);
            continue;
        }
        // atof() stops at the first character that isn't part of a number, so "2>5:0.2" reads as
        // 2. Without ">" the pitch stays where it starts.
        const double from = slash == String::npos ? 0 : std::atof(word.c_str() + slash + 1);
        const double to = glide == String::npos ? from : std::atof(word.c_str() + glide + 1);
        // Twelve semitones double the pitch: 180 with a 12 becomes 360. A sign that isn't found
        // has the largest position, so the syllable ends at whichever comes first, or with the
        // word.
        const std::vector<float> syllable = speak(word.substr(0, std::min(slash, colon)), mouth,
            pitch * std::pow(2, from / 12), pitch * std::pow(2, to / 12), seconds);
        if (syllable.empty())
            source.fail(word, "a voice can't say that: " + word);
        // The same sample on both sides, which encodeMp3() turns back into one channel.
        for (const float sample : syllable)
            samples.insert(samples.end(), { sample, sample });
    }
    if (!samples.empty())
        setLoudness(samples, kVoiceDecibels);
    return samples;
}

// The lines of a temper are numbered, so that hero A001 says a001_0 to a001_4; a single one has no number.
void makeVoices(Workshop& workshop)
{
    const Source source = workshop.read(kVoices);
    const Value json = source.json(), voices = json["voices"];
    // One mp3 to make: its file name without extension, what is said and the voice that says it.
    struct Line {
        String name, text;
        Value voice;
    };
    std::vector<Line> lines;
    for (const String& name : voices.keys()) {
        const Value voice = voices[name], said = json["tempers"][voice["temper"].toText()];
        String file = name;
        std::transform(file.begin(), file.end(), file.begin(),
            [](unsigned char letter) { return std::tolower(letter); });
        // A temper is one text or a list. One that is missing or empty is a fault of the voice
        // that names it.
        if (said.isText())
            lines.push_back({ file, said.toText(), voice });
        else if (said.size() == 0)
            source.fail(name, name + " has no temper");
        // An empty text is skipped but keeps its number: if the second of three is empty, files _0
        // and _2 are made.
        for (int i = 0; !said.isText() && i < said.size(); ++i)
            if (!said.at(i).toText().empty())
                lines.push_back({ file + "_" + std::to_string(i), said.at(i).toText(), voice });
    }
    inParallel(lines.size(), [&](size_t index) {
        const Line& line = lines[index];
        workshop.write(
            "assets/sound/" + line.name + ".mp3", encodeMp3(speakLine(source, line.text, line.voice)));
    });
}

}

std::vector<Step> soundSteps(const PackFolders& folders)
{
    std::vector<Step> steps;
    // Both kinds go to the same folder under their bare names, so a name must not be used in both.
    for (const char* kind : { "music", "effects" }) {
        const fs::path folder = fs::path("sounds") / kind;
        for (const fs::path& file : Workshop(folders).list(folder)) {
            if (file.extension() != ".json")
                continue;
            const String name = file.stem().string();
            // Path and name are captured as copies, because the step runs after this loop has
            // ended.
            steps.push_back({ "sound " + name, [source = folder / file, name](Workshop& workshop) {
                                 // Without a file of instruments the score gets an empty record in
                                 // its place.
                                 const Source instruments = workshop.has(kInstruments)
                                     ? workshop.read(kInstruments)
                                     : Source { {}, "{}" };
                                 workshop.write("assets/audio/" + name + ".mp3",
                                     encodeMp3(synthesise(workshop.read(source), instruments)));
                             } });
        }
    }
    if (Workshop(folders).has(kVoices))
        steps.push_back({ "sound of voices", makeVoices });
    return steps;
}
