/*
 * Reads the recipe of an instrument and computes its notes sample by sample. In play, pitch and
 * filter move once in every kStep samples; each sample then comes from a voice, a plucked string,
 * noise or a periodic wave, gets noise and the strike added, and passes the filter and last the
 * envelope. Phases, filter memory, string and noise are made anew for each note, so notes don't
 * influence each other.
 */
#include "pack/Instrument.h"

#include "pack/Sounds.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>

namespace {

constexpr double kTurn = 2 * std::numbers::pi;
constexpr size_t kStep = 16; // Samples between two looks at slow movements.

constexpr std::pair<std::string_view, Instrument::Wave> kWaves[] {
    { "sine", Instrument::Wave::Sine },
    { "triangle", Instrument::Wave::Triangle },
    { "square", Instrument::Wave::Square },
    { "saw", Instrument::Wave::Saw },
    { "noise", Instrument::Wave::Noise },
    { "pluck", Instrument::Wave::Pluck },
    { "voice", Instrument::Wave::Voice },
};

class Noise {
public:
    // The generator yields 1 to 2147483646, so the result stays just inside -1 and 1. The fixed
    // seed repeats the same noise for each note.
    double operator()() { return static_cast<double>(m_random()) / 1073741823.5 - 1; }

private:
    std::minstd_rand m_random { 7 };
};

// Rounds off a jump, which would be heard as a whistle.
double jump(double phase, double step)
{
    // The correction is -1 right after the jump and 1 right before it, and fades to 0 one step
    // away on either side. With a step of 0 neither branch is taken, so nothing is divided by 0.
    if (phase < step) {
        const double x = phase / step;
        return x + x - x * x - 1;
    }
    if (phase > 1 - step) {
        const double x = (phase - 1) / step;
        return x * x + x + x + 1;
    }
    return 0;
}

double waveAt(Instrument::Wave wave, double phase, double step)
{
    // Bending can push the phase below 0 or above 1; this brings it back into one turn.
    const double part = phase - std::floor(phase);
    switch (wave) {
    case Instrument::Wave::Triangle:
        return 1 - 4 * std::abs(part - 0.5);
    case Instrument::Wave::Square:
        // The square jumps up at 0 and down at 0.5, so the second correction is taken half a turn
        // away and subtracted.
        return 0.6
            * ((part < 0.5 ? 1 : -1) + jump(part, step) - jump(part < 0.5 ? part + 0.5 : part - 0.5, step));
    case Instrument::Wave::Saw:
        // The saw falls from 1 to -1 where the turn ends, so its correction is subtracted.
        return 0.8 * (2 * part - 1 - jump(part, step));
    default:
        // A pluck without a pitch comes here too; its phase stays 0 and the sine is silent.
        return std::sin(kTurn * part);
    }
}

// A plucked string: a wave that runs to and fro and loses a little each time.
class Cord {
public:
    // The loss for one round is chosen so that a thousandth is left after ringSeconds: 220 Hz for
    // 2 seconds are 440 rounds of about 0.984 each. The period must fit into the 4096 places of
    // the line, which is why play doesn't go below 20 Hz.
    Cord(double hertz, double ringSeconds)
        : m_loss(std::pow(10, -3 / (hertz * ringSeconds)))
    {
        // Plucked near one end, which hollows the tone, by something soft.
        const auto period = static_cast<size_t>(kSoundRate / hertz);
        Noise noise;
        double soft = 0, energy = 0;
        for (size_t i = 0; i < period; ++i) {
            soft += 0.55 * (noise() - soft);
            m_line[i] = soft;
        }
        const size_t place = std::max<size_t>(period / 6, 1);
        // Runs backwards, so that the sample subtracted is still the unchanged one.
        for (size_t i = period; i-- > place;)
            m_line[i] -= m_line[i - place];
        for (size_t i = 0; i < period; ++i)
            energy += m_line[i] * m_line[i];
        // Brings each pluck to the same mean loudness whatever its noise and period; the tiny
        // addend prevents a division by 0.
        const double factor = 0.75 / std::sqrt(energy / static_cast<double>(period) + 1e-9);
        for (size_t i = 0; i < period; ++i)
            m_line[i] *= factor;
        // Writing goes on behind the first period, so the first reads find the plucked wave.
        m_write = period;
    }

    double next(double hertz)
    {
        const double delay = kSoundRate / hertz - 0.5; // The mean of two neighbours takes the other half.
        auto whole = static_cast<size_t>(delay);
        double part = delay - static_cast<double>(whole);
        // Moves one whole sample into the fraction: a delay of 100.2 becomes 99 and 1.2. The
        // fraction thus stays between 0.3 and 1.3.
        if (part < 0.3) // Below, the filter would answer slowly.
            part += 1, --whole;
        const double in = at(whole), share = (1 - part) / (1 + part);
        // An all-pass filter: it delays by the fraction of a sample without changing the loudness
        // of any frequency, which keeps high notes in tune.
        m_fine = share * (in - m_fine) + m_lastIn;
        m_lastIn = in;
        // The mean of two neighbours dulls high frequencies more than low ones, so the brightness
        // dies first, as on a real string.
        const double out = m_loss * 0.5 * (m_fine + m_last);
        m_last = m_fine;
        m_line[m_write++ % m_line.size()] = out;
        return out;
    }

private:
    double at(size_t delay) const { return m_line[(m_write - delay) % m_line.size()]; }

    std::array<double, 4096> m_line {};
    size_t m_write = 0;
    double m_loss, m_fine = 0, m_lastIn = 0, m_last = 0;
};

double envelope(const Instrument& instrument, double length, double time)
{
    const auto held = [&](double at) {
        // With an attack of 0 this is never true, so there is no division by 0.
        if (at < instrument.attack)
            return at / instrument.attack;
        // A plucked string fades by itself and needs no decay here.
        if (instrument.wave == Instrument::Wave::Pluck || instrument.sustain >= 1)
            return 1.0;
        const double falling = (at - instrument.attack) / std::max(instrument.decay, 1e-4);
        // After the decay time about 5% of the way is left: a sustain of 0.4 has then been reached
        // to 0.43.
        return instrument.sustain + (1 - instrument.sustain) * std::exp(-3 * falling);
    };
    if (time < length)
        return held(time);
    const double rest = 1 - (time - length) / std::max(instrument.release, 1e-4);
    // The release starts from the level reached at the end, so a note that stops during its attack
    // doesn't jump. Squared, it falls to a quarter at half time.
    return held(length) * std::max(rest, 0.0) * std::max(rest, 0.0);
}

}

Instrument Instrument::read(const Source& recipe, const Value& json, std::string_view name)
{
    Instrument instrument;
    const String wave = json["wave"].toText("sine");
    const auto found = std::find_if(
        std::begin(kWaves), std::end(kWaves), [&](const auto& entry) { return entry.first == wave; });
    if (found == std::end(kWaves))
        recipe.fail(name, "there is no wave " + wave);
    instrument.wave = found->second;
    const std::pair<const char*, double*> numbers[] {
        { "attack", &instrument.attack },
        { "decay", &instrument.decay },
        { "sustain", &instrument.sustain },
        { "release", &instrument.release },
        { "spread", &instrument.spread },
        { "noise", &instrument.noise },
        { "throat", &instrument.mouth.size },
        { "breath", &instrument.mouth.breath },
        { "growl", &instrument.mouth.growl },
    };
    // A missing key keeps the instrument's own default, and negative numbers become 0.
    for (const auto& [key, number] : numbers)
        *number = std::max(json[key].toNumber(*number), 0.0);
    const std::tuple<const char*, double*, double*> pairs[] {
        { "bend", &instrument.ratio, &instrument.depth },
        { "vibrato", &instrument.vibratoRate, &instrument.vibratoDepth },
        { "strike", &instrument.strike, &instrument.strikeSeconds },
        { "drop", &instrument.drop, &instrument.dropSeconds },
    };
    // These may be negative, unlike the numbers above: a drop below 0 starts under the note and
    // rises to it.
    for (const auto& [key, first, second] : pairs) {
        *first = json[key].at(0).toNumber(*first);
        *second = json[key].at(1).toNumber(*second);
    }
    const Value cut = json["cut"];
    // One number holds the filter still, and a pair moves it from the first to the second. Without
    // a cut both are 0, which turns the filter off in play.
    instrument.cutFrom = cut.isNumeric() ? cut.toNumber() : cut.at(0).toNumber(0);
    instrument.cutTo = cut.isNumeric() ? cut.toNumber() : cut.at(1).toNumber(instrument.cutFrom);
    instrument.says = json["says"].toText("a");
    if (instrument.says.find_first_not_of(kLetters) != String::npos)
        recipe.fail(instrument.says, "a voice can't say that");
    return instrument;
}

std::vector<float> Instrument::play(double from, double to, double seconds) const
{
    // The release sounds after the given seconds, so the result is longer than the note.
    const double whole = seconds + release;
    std::vector<float> samples(static_cast<size_t>(whole * kSoundRate));
    // A voice is made as a whole beforehand; the loop below then reads its samples and replaces
    // them in place.
    if (wave == Wave::Voice && from > 0)
        samples = speak(says, mouth, from, to, whole);

    Noise noise;
    std::optional<Cord> string;
    // Higher strings ring for a shorter time: at 880 Hz the factor is about 0.62, so a decay of 2
    // seconds becomes 1.23.
    if (wave == Wave::Pluck && from > 0)
        string.emplace(std::clamp(from, 20.0, 8000.0), std::max(decay, 0.05) * std::pow(220 / from, 0.35));
    double phase = 0, bendPhase = 0, low = 0, lower = 0, pass = 1, pitch = 0, struck = strike;
    const double strikeLoss = std::exp(-3 / (std::max(strikeSeconds, 1e-4) * kSoundRate));
    for (size_t i = 0; i < samples.size(); ++i) {
        const double time = static_cast<double>(i) / kSoundRate;
        if (i % kStep == 0) {
            // The vibrato swells during the first third of a second.
            double semitones = vibratoDepth * std::sin(kTurn * vibratoRate * time) * std::min(time * 3, 1.0);
            if (drop != 0)
                semitones += drop * std::exp(-time / std::max(dropSeconds, 1e-4));
            // Glides by equal ratios, as the ear hears pitch: halfway from 220 to 880 is 440. A
            // start of 0 means no pitch and must not reach the division.
            pitch = from > 0 ? from * std::pow(to / from, std::min(time / seconds, 1.0)) : 0;
            pitch *= std::pow(2, semitones / 12);
            if (cutFrom > 0) {
                // The filter arrives at cutTo after two thirds of the whole time: from 4000 to
                // 1000 it passes 2000 at one third.
                const double cut = cutFrom * std::pow(cutTo / cutFrom, std::min(time / whole * 1.5, 1.0));
                pass = 1 - std::exp(-kTurn * std::min(cut, 18000.0) / kSoundRate);
            }
        }
        const double level = envelope(*this, seconds, time), step = pitch / kSoundRate;
        phase += step;
        double sample = 0;
        if (wave == Wave::Voice) {
            sample = samples[i];
        } else if (string) {
            sample = string->next(std::clamp(pitch, 20.0, 8000.0));
        } else if (wave == Wave::Noise) {
            sample = noise();
        } else {
            bendPhase += step * ratio;
            // The bend shifts the phase and shrinks with the level, so the tone grows plainer as
            // it fades. The depth is in radians, hence the division by a turn below.
            const double bend
                = depth != 0 ? depth * level * std::sin(kTurn * (bendPhase - std::floor(bendPhase))) : 0;
            sample = waveAt(wave, phase + bend / kTurn, step);
        }
        if (this->noise > 0)
            sample += this->noise * noise();
        if (struck > 1e-4) {
            sample += struck * noise();
            struck *= strikeLoss;
        }
        if (cutFrom > 0) {
            // Two equal filters in a row cut twice as steeply as one. The added noise and the
            // strike pass through them as well.
            low += pass * (sample - low);
            lower += pass * (low - lower);
            sample = lower;
        }
        // The envelope comes after the filter, so its end at 0 silences all parts of the sound.
        samples[i] = static_cast<float>(sample * level);
    }
    return samples;
}
