/*
 * Plays a recipe into one buffer of stereo samples. Each track is split into words; a word is
 * either the name of a phrase, which is unfolded in place, or notes that an instrument renders and
 * that are added to the buffer at the track's time. When the tracks are done, the buffer gets its
 * room, is folded into a loop or faded out, and is brought to its loudness. Faults in the recipe
 * are thrown with the line of the word at fault.
 */
#include "pack/Instrument.h"
#include "pack/Mixing.h"
#include "pack/Sounds.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>
#include <random>
#include <sstream>

namespace {

constexpr double kEffectDecibels = -16, kMusicDecibels = -20;

// "C4", "F#3", "Bb5", or a number of Hz; 0 when it is neither.
double pitch(std::string_view name)
{
    if (name.empty())
        return 0;
    if (std::isdigit(static_cast<unsigned char>(name[0])))
        return std::atof(String(name).c_str());
    // The place of a letter is its distance from C in semitones: C is 0, E 4, F 5, A 9. The gaps
    // are the black keys, so a space must not count as a name.
    constexpr std::string_view kSteps = "C D EF G A B";
    const size_t step = kSteps.find(name[0]);
    if (name[0] == ' ' || step == std::string_view::npos)
        return 0;
    int key = static_cast<int>(step);
    size_t position = 1;
    for (; position < name.size() && (name[position] == '#' || name[position] == 'b'); ++position)
        key += name[position] == '#' ? 1 : -1;
    // Exactly one digit, the octave, must follow the sharps and flats.
    if (position + 1 != name.size() || !std::isdigit(static_cast<unsigned char>(name[position])))
        return 0;
    // A4 has key 9 and gives 440. C4 lies 9 semitones lower and gives about 261.6, Bb5 has key 10
    // and gives about 932.3.
    return 440 * std::pow(2, (key - 9) / 12.0 + name[position] - '4');
}

// Serves for one call of make(), which moves the samples out. The members are initialised in the
// order of their declaration, and the beat needs the parsed recipe before it.
class Synthesiser {
public:
    Synthesiser(const Source& recipe, const Source& instruments)
        : m_recipe(recipe)
        , m_shared(instruments)
        , m_json(recipe.json())
        , m_sharedJson(instruments.json())
        , m_beat(60 / std::max(m_json["tempo"].toNumber(60), 1.0))
    {
    }

    std::vector<float> make()
    {
        double seconds = 0;
        for (const Value& track : m_json["tracks"].items())
            seconds = std::max(seconds, playTrack(track));
        const bool isLoop = m_json["loop"].toBool();
        if (!isLoop)
            seconds += m_json["tail"].toNumber(0.3);
        // A length given in the recipe wins over that of the longest track and its tail.
        seconds = m_json["seconds"].toNumber(seconds);
        // Written as a negation so that a NaN fails too.
        if (!(seconds > 0.01 && seconds < 600))
            m_recipe.fail("seconds", "a sound lasts from 0.01 to 600 seconds");
        // Whole frames times two, so the length is even: 1.5 s are 66150 frames and 132300
        // samples.
        const auto length = static_cast<size_t>(seconds * kSoundRate) * 2;
        // Notes that ring past the end are kept for now. A loop gets two more seconds, so that its
        // room has space to die away.
        m_samples.resize(std::max(m_samples.size(), length) + (isLoop ? 2 * kSoundRate * 2 : 0));
        if (const double share = m_json["room"].toNumber(0); share > 0)
            addRoom(m_samples, share);
        if (isLoop) // What rings on after the end is heard at the beginning of the next pass.
            for (size_t i = length; i < m_samples.size(); ++i)
                m_samples[i % length] += m_samples[i];
        m_samples.resize(length);
        if (!isLoop)
            fadeOut();
        setLoudness(m_samples, m_json["level"].toNumber(0) + (isLoop ? kMusicDecibels : kEffectDecibels));
        return std::move(m_samples);
    }

private:
    struct Track {
        const Instrument* instrument;
        double volume, pan, time;
    };

    // Answers when the track ends.
    double playTrack(const Value& json)
    {
        Track track { &instrument(json["instrument"].toText()), json["volume"].toNumber(0.5),
            std::clamp(json["pan"].toNumber(0), -1.0, 1.0), json["at"].toNumber(0) * m_beat };
        // The track's time runs on through the passes, so each begins where the last one ended.
        for (int pass = 0; pass < std::max(json["repeat"].toInt(), 1); ++pass)
            playWords(json["notes"].toText(), track, 0, 0);
        return track.time;
    }

    const Instrument& instrument(const String& name)
    {
        const auto known = m_instruments.find(name);
        if (known != m_instruments.end())
            return known->second;
        const bool isOwn = m_json["instruments"].has(name);
        if (!isOwn && !m_sharedJson.has(name))
            m_recipe.fail(name, "no instrument has this name");
        const Value json = isOwn ? m_json["instruments"][name] : m_sharedJson[name];
        // A map never moves its entries, so tracks and the keys of m_notes can hold the address of
        // an instrument. The recipe's own instruments go before shared ones of the same name.
        return m_instruments.emplace(name, Instrument::read(isOwn ? m_recipe : m_shared, json, name))
            .first->second;
    }

    // Unfolds phrases within phrases and adds up their shifts: "a^5" whose text holds "b^7" plays
    // b 12 semitones higher, at twice the frequency.
    void playWords(const String& text, Track& track, double semitones, int depth)
    {
        const Value phrases = m_json["phrases"];
        std::istringstream words(text);
        for (String word; words >> word;) {
            const size_t mark = word.find('^');
            const String name = word.substr(0, mark);
            if (word == "|")
                continue;
            if (!phrases.has(name)) {
                playWord(word, track, std::pow(2, semitones / 12));
                continue;
            }
            // Nine phrases can lie within each other; the tenth is taken for one that holds
            // itself, which would never end.
            if (depth > 8)
                m_recipe.fail(name, "a phrase holds itself: " + name);
            const double moved = mark == String::npos ? 0 : std::atof(word.c_str() + mark + 1);
            playWords(phrases[name].toText(), track, semitones + moved, depth + 1);
        }
    }

    // "C4:2", "C4+E4:1", "C4>C5:0.5", "x" for one beat without a pitch, "-:2" for a rest; "!" behind is
    // louder, "," softer.
    void playWord(const String& word, Track& track, double shift)
    {
        String notes = word;
        // Up to 5% louder or softer: 0.5 becomes 0.475 to 0.525. Rests draw a number too, so
        // replacing a note by a rest leaves the later ones as they were.
        double loudness = track.volume * (1 + 0.05 * random()); // No hand is a machine.
        // The marks stand behind the length and must go first: "C4:2!!" becomes "C4:2" at 1.96
        // times the loudness.
        for (; notes.ends_with('!') || notes.ends_with(','); notes.pop_back())
            loudness *= notes.ends_with('!') ? 1.4 : 0.6;
        double beats = 1;
        if (const size_t colon = notes.find(':'); colon != String::npos) {
            beats = std::atof(notes.c_str() + colon + 1);
            notes.resize(colon);
        }
        // A length that is no number reads as 0 and ends here.
        if (!(beats > 0 && beats < 1000))
            m_recipe.fail(word, "a note has no length: " + word);
        if (notes != "-") {
            std::istringstream parts(notes);
            // The parts of a chord all begin at the same time, as the track moves on only after
            // the loop.
            for (String part; std::getline(parts, part, '+');) {
                const size_t glide = part.find('>');
                double from = 0, to = 0;
                if (part != "x") {
                    from = pitch(part.substr(0, glide)) * shift;
                    to = glide == String::npos ? from : pitch(part.substr(glide + 1)) * shift;
                    if (from <= 0 || to <= 0)
                        m_recipe.fail(word, "there is no such note: " + word);
                }
                play(track, from, to, beats * m_beat, loudness);
            }
        }
        track.time += beats * m_beat;
    }

    void play(const Track& track, double from, double to, double seconds, double loudness)
    {
        const double spread = track.instrument->spread;
        if (spread <= 0)
            return mix(track, from, to, seconds, loudness, track.pan);
        // Two copies, each half the spread away, lie to the left and right. With a spread of 0.2
        // they are 0.2 semitones apart. At 0.7 each, their power together is about that of one.
        const double away = std::pow(2, spread / 24);
        mix(track, from / away, to / away, seconds, loudness * 0.7, std::max(track.pan - 0.6, -1.0));
        mix(track, from * away, to * away, seconds, loudness * 0.7, std::min(track.pan + 0.6, 1.0));
    }

    void mix(const Track& track, double from, double to, double seconds, double loudness, double pan)
    {
        // Music repeats itself, so the same note is made once.
        std::vector<float>& note = m_notes[{ track.instrument, from, to, std::lround(seconds * 1000) }];
        // Loudness and place are not in the key, as they are applied only below. Lengths count in
        // whole milliseconds.
        if (note.empty())
            note = track.instrument->play(from, to, seconds);
        const size_t begin = static_cast<size_t>(track.time * kSoundRate) * 2;
        if (m_samples.size() < begin + note.size() * 2)
            m_samples.resize(begin + note.size() * 2);
        // The squares of both sides add up to the same at any place: the middle gives 0.707 on
        // each, the far left 1 and 0.
        const auto left = static_cast<float>(std::cos((pan + 1) * std::numbers::pi / 4) * loudness);
        const auto right = static_cast<float>(std::sin((pan + 1) * std::numbers::pi / 4) * loudness);
        float* target = m_samples.data() + begin;
        for (const float sample : note) {
            *target++ += sample * left;
            *target++ += sample * right;
        }
    }

    void fadeOut()
    {
        const size_t fade = std::min<size_t>(m_samples.size() / 4, kSoundRate / 20);
        // Counts back from the end, and i / 2 * 2 gives both samples of a frame the same factor: 0
        // for the last frame, then 2 / fade.
        for (size_t i = 0; i < fade; ++i)
            m_samples[m_samples.size() - 1 - i] *= static_cast<float>(i / 2 * 2) / static_cast<float>(fade);
    }

    double random() { return static_cast<double>(m_random()) / 1073741823.5 - 1; }

    const Source &m_recipe, &m_shared;
    const Value m_json, m_sharedJson;
    const double m_beat; // Seconds.
    std::map<String, Instrument> m_instruments;
    std::map<std::tuple<const Instrument*, double, double, long>, std::vector<float>> m_notes;
    std::vector<float> m_samples;
    // A fixed seed, so that the same recipe gives the same sound on every run.
    std::minstd_rand m_random { 7 };
};

}

std::vector<float> synthesise(const Source& recipe, const Source& instruments)
{
    return Synthesiser(recipe, instruments).make();
}
