#include "pack/Sounds.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>
#include <sstream>

namespace {

constexpr double kTurn = 2 * std::numbers::pi;

enum class Wave { Sine, Triangle, Square, Saw, Noise, Pluck };
constexpr std::pair<std::string_view, Wave> kWaves[] {
    { "sine", Wave::Sine },
    { "triangle", Wave::Triangle },
    { "square", Wave::Square },
    { "saw", Wave::Saw },
    { "noise", Wave::Noise },
    { "pluck", Wave::Pluck },
};

struct Instrument {
    Wave wave = Wave::Sine;
    double attack = 0.005, decay = 0.1, sustain = 0.6,
           release = 0.1; // Seconds; the level is held from 0 to 1.
    double cutFrom = 0, cutTo = 0; // A low-pass, in Hz; 0 is none.
    double ratio = 0, depth = 0; // Of a second wave that bends the first: bells and gongs.
    double vibratoRate = 0, vibratoDepth = 0; // Hz, semitones.
    double spread = 0; // Semitones between two voices, one at each side.
    double noise = 0; // Breath or dust mixed in.
};

struct Note {
    double from = 0, to = 0; // Hz; it glides when they differ.
    double begin = 0, length = 0; // Seconds.
    double volume = 1;
};

// "C4", "F#3", "Bb5", or a number of Hz; 0 when it is neither.
double pitch(std::string_view name)
{
    if (name.empty())
        return 0;
    if (std::isdigit(static_cast<unsigned char>(name[0])))
        return std::atof(String(name).c_str());
    constexpr std::string_view kSteps = "C D EF G A B";
    const size_t step = kSteps.find(name[0]);
    if (name[0] == ' ' || step == std::string_view::npos)
        return 0;
    int key = static_cast<int>(step);
    size_t position = 1;
    for (; position < name.size() && (name[position] == '#' || name[position] == 'b'); ++position)
        key += name[position] == '#' ? 1 : -1;
    if (position + 1 != name.size() || !std::isdigit(static_cast<unsigned char>(name[position])))
        return 0;
    return 440 * std::pow(2, (key - 9) / 12.0 + name[position] - '4');
}

class Synthesiser {
public:
    explicit Synthesiser(const Source& recipe)
        : m_recipe(recipe)
        , m_json(recipe.json())
    {
    }

    std::vector<float> make()
    {
        const double beat = 60 / m_json["tempo"].toNumber(60);
        double seconds = 0;
        for (const Value& track : m_json["tracks"].items())
            seconds = std::max(seconds, playTrack(track, beat));
        const bool isLoop = m_json["loop"].toBool();
        if (!isLoop)
            seconds += m_json["tail"].toNumber(0.3);
        seconds = m_json["seconds"].toNumber(seconds);
        if (!(seconds > 0.01 && seconds < 600))
            m_recipe.fail("seconds", "a sound lasts from 0.01 to 600 seconds");
        const auto length = static_cast<size_t>(seconds * kSoundRate) * 2;
        m_samples.resize(std::max(m_samples.size(), length));
        addRoom(m_json["room"].toNumber(0), isLoop ? length : 0);
        if (isLoop) // What rings on after the end is heard at the beginning of the next pass.
            for (size_t i = length; i < m_samples.size(); ++i)
                m_samples[i % length] += m_samples[i];
        m_samples.resize(length);
        finish(isLoop);
        return std::move(m_samples);
    }

private:
    // Answers when the track ends.
    double playTrack(const Value& track, double beat)
    {
        const String name = track["instrument"].toText();
        if (!m_json["instruments"].has(name))
            m_recipe.fail(name, "no instrument has this name");
        const Instrument instrument = readInstrument(m_json["instruments"][name]);
        const double pan = std::clamp(track["pan"].toNumber(0), -1.0, 1.0);
        const double volume = track["volume"].toNumber(0.5);
        double time = track["at"].toNumber(0) * beat;
        for (int pass = 0; pass < std::max(track["repeat"].toInt(), 1); ++pass) {
            std::istringstream words(track["notes"].toText());
            for (String word; words >> word;)
                if (word != "|")
                    time = playWord(word, instrument, time, beat, pan, volume);
        }
        return time;
    }

    // "C4:2", "C4+E4:1", "C4>C5:0.5", "x" for one beat without a pitch, "-:2" for a rest; "!" behind is
    // louder.
    double playWord(
        const String& word, const Instrument& instrument, double time, double beat, double pan, double volume)
    {
        String notes = word;
        double loudness = volume;
        for (; notes.ends_with('!'); notes.pop_back())
            loudness *= 1.4;
        double beats = 1;
        if (const size_t colon = notes.find(':'); colon != String::npos) {
            beats = std::atof(notes.c_str() + colon + 1);
            notes.resize(colon);
        }
        if (!(beats > 0 && beats < 1000))
            m_recipe.fail(word, "a note has no length: " + word);
        if (notes != "-") {
            std::istringstream parts(notes);
            for (String part; std::getline(parts, part, '+');) {
                const size_t glide = part.find('>');
                Note note { 0, 0, time, beats * beat, loudness };
                if (part != "x") {
                    note.from = pitch(part.substr(0, glide));
                    note.to = glide == String::npos ? note.from : pitch(part.substr(glide + 1));
                    if (note.from <= 0 || note.to <= 0)
                        m_recipe.fail(word, "there is no such note: " + word);
                }
                play(instrument, note, pan);
            }
        }
        return time + beats * beat;
    }

    Instrument readInstrument(const Value& json) const
    {
        Instrument instrument;
        const String wave = json["wave"].toText("sine");
        const auto found = std::find_if(
            std::begin(kWaves), std::end(kWaves), [&](const auto& entry) { return entry.first == wave; });
        if (found == std::end(kWaves))
            m_recipe.fail(wave, "there is no such wave");
        instrument.wave = found->second;
        const std::pair<const char*, double*> numbers[] {
            { "attack", &instrument.attack },
            { "decay", &instrument.decay },
            { "sustain", &instrument.sustain },
            { "release", &instrument.release },
            { "spread", &instrument.spread },
            { "noise", &instrument.noise },
        };
        for (const auto& [key, number] : numbers)
            *number = std::max(json[key].toNumber(*number), 0.0);
        const Value cut = json["cut"], bend = json["bend"], vibrato = json["vibrato"];
        instrument.cutFrom = cut.isNumeric() ? cut.toNumber() : cut.at(0).toNumber(0);
        instrument.cutTo = cut.isNumeric() ? cut.toNumber() : cut.at(1).toNumber(instrument.cutFrom);
        instrument.ratio = bend.at(0).toNumber(0);
        instrument.depth = bend.at(1).toNumber(0);
        instrument.vibratoRate = vibrato.at(0).toNumber(0);
        instrument.vibratoDepth = vibrato.at(1).toNumber(0);
        return instrument;
    }

    void play(const Instrument& instrument, const Note& note, double pan)
    {
        if (instrument.spread > 0) {
            voice(instrument, note, std::max(pan - 0.6, -1.0), std::pow(2, -instrument.spread / 24), 0.7);
            voice(instrument, note, std::min(pan + 0.6, 1.0), std::pow(2, instrument.spread / 24), 0.7);
        } else {
            voice(instrument, note, pan, 1, 1);
        }
    }

    void voice(const Instrument& instrument, const Note& note, double pan, double detune, double share)
    {
        const double seconds = note.length + instrument.release;
        const auto begin = static_cast<size_t>(note.begin * kSoundRate);
        const auto length = static_cast<size_t>(seconds * kSoundRate);
        if (m_samples.size() < (begin + length) * 2)
            m_samples.resize((begin + length) * 2);
        const double left = std::cos((pan + 1) * std::numbers::pi / 4) * note.volume * share;
        const double right = std::sin((pan + 1) * std::numbers::pi / 4) * note.volume * share;

        std::vector<double> string; // A plucked one, as a ring that wears out.
        if (instrument.wave == Wave::Pluck) {
            string.resize(static_cast<size_t>(
                std::clamp(kSoundRate / std::max(note.from * detune, 20.0), 2.0, 4000.0)));
            for (double& sample : string)
                sample = random();
        }
        double phase = 0, bendPhase = 0, low = 0, lower = 0;
        for (size_t i = 0; i < length; ++i) {
            const double time = static_cast<double>(i) / kSoundRate, way = std::min(time / note.length, 1.0);
            double pitch = note.from > 0 ? note.from * std::pow(note.to / note.from, way) * detune : 0;
            if (instrument.vibratoDepth > 0)
                pitch *= std::pow(2,
                    instrument.vibratoDepth / 12 * std::sin(kTurn * instrument.vibratoRate * time)
                        * std::min(time * 4, 1.0));
            phase += pitch / kSoundRate;
            bendPhase += pitch * instrument.ratio / kSoundRate;
            const double level = envelope(instrument, note.length, time);
            double sample = 0;
            if (instrument.wave == Wave::Pluck) {
                double& here = string[i % string.size()];
                sample = here;
                here = 0.498 * (here + string[(i + 1) % string.size()]);
            } else {
                sample = wave(
                    instrument.wave, phase + instrument.depth * level * std::sin(kTurn * bendPhase) / kTurn);
            }
            if (instrument.noise > 0)
                sample += instrument.noise * random();
            if (instrument.cutFrom > 0) {
                const double cut = instrument.cutFrom
                    * std::pow(instrument.cutTo / instrument.cutFrom, std::min(time / seconds * 1.5, 1.0));
                const double pass = 1 - std::exp(-kTurn * std::min(cut, 18000.0) / kSoundRate);
                low += pass * (sample - low);
                lower += pass * (low - lower);
                sample = lower;
            }
            m_samples[(begin + i) * 2] += static_cast<float>(sample * level * left);
            m_samples[(begin + i) * 2 + 1] += static_cast<float>(sample * level * right);
        }
    }

    double wave(Wave wave, double phase)
    {
        const double part = phase - std::floor(phase);
        switch (wave) {
        case Wave::Triangle:
            return 1 - 4 * std::abs(part - 0.5);
        case Wave::Square:
            return part < 0.5 ? 0.6 : -0.6;
        case Wave::Saw:
            return 0.8 * (2 * part - 1);
        case Wave::Noise:
            return random();
        default:
            return std::sin(kTurn * part);
        }
    }

    static double envelope(const Instrument& instrument, double length, double time)
    {
        const auto held = [&](double at) {
            if (at < instrument.attack)
                return at / instrument.attack;
            const double falling = (at - instrument.attack) / std::max(instrument.decay, 1e-4);
            return instrument.sustain + (1 - instrument.sustain) * std::exp(-3 * falling);
        };
        if (time < length)
            return held(time);
        const double rest = 1 - (time - length) / std::max(instrument.release, 1e-4);
        return held(length) * std::max(rest, 0.0) * std::max(rest, 0.0);
    }

    // A few echoes that die away; what a loop's echoes leave over rings on behind its end.
    void addRoom(double share, size_t loopLength)
    {
        if (share <= 0)
            return;
        const size_t dry = std::max(m_samples.size(), loopLength);
        m_samples.resize(dry + (loopLength ? 4 * kSoundRate : 0));
        std::vector<float> wet(m_samples.size());
        for (const double seconds : { 0.0297, 0.0371, 0.0411, 0.0437 }) {
            const size_t delay = static_cast<size_t>(seconds * kSoundRate) * 2;
            std::vector<float> comb(m_samples.size());
            for (size_t i = delay; i < comb.size(); ++i) // The sides swap on their way.
                comb[i] = m_samples[i - delay] + 0.78f * comb[(i - delay) ^ 1];
            for (size_t i = 0; i < comb.size(); ++i)
                wet[i] += comb[i] * 0.25f;
        }
        for (size_t i = 0; i < m_samples.size(); ++i)
            m_samples[i] += static_cast<float>(share) * wet[i];
    }

    // As loud as the recipe wants, and without a click at the ends.
    void finish(bool isLoop)
    {
        float peak = 1e-6f;
        for (const float sample : m_samples)
            peak = std::max(peak, std::abs(sample));
        const float factor = static_cast<float>(std::clamp(m_json["level"].toNumber(0.8), 0.0, 1.0)) / peak;
        const size_t fade = isLoop ? 0 : std::min<size_t>(m_samples.size() / 4, kSoundRate / 50);
        for (size_t i = 0; i < m_samples.size(); ++i) {
            const size_t left = (m_samples.size() - 1 - i) / 2;
            m_samples[i] *= factor * (left < fade ? static_cast<float>(left) / static_cast<float>(fade) : 1);
        }
    }

    double random() { return static_cast<double>(m_random()) / 2147483648.0 - 1; }

    const Source& m_recipe;
    const Value m_json;
    std::vector<float> m_samples;
    std::mt19937 m_random { 7 };
};

}

std::vector<float> synthesise(const Source& recipe) { return Synthesiser(recipe).make(); }
