/*
 * Makes a spoken syllable out of numbers alone. The letters are first laid out over the wanted
 * time; then a pulsing throat and some noise run through four resonators whose pitches glide from
 * the shape of one letter to that of the next. Nothing is kept between calls and the noise is
 * seeded from the first pitch, so the same input gives the same samples.
 */
#include "pack/Mouth.h"

#include "pack/Sounds.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <random>

namespace {

constexpr size_t kFormants = 4;
constexpr size_t kStep = 32; // Samples between two looks at where the mouth is.

struct Shape {
    std::array<double, kFormants> formants; // Hz, where the mouth rings.
    double voice, breath; // How much of either passes.
    double seconds; // 0 for a vowel: it takes what the others leave.
};

// In the order of kLetters.
constexpr Shape kShapes[] {
    { { 780, 1220, 2600, 3500 }, 1, 0, 0 },
    { { 480, 1850, 2550, 3500 }, 1, 0, 0 },
    { { 300, 2250, 2950, 3600 }, 1, 0, 0 },
    { { 470, 860, 2500, 3400 }, 1, 0, 0 },
    { { 330, 720, 2350, 3300 }, 1, 0, 0 },
    { { 250, 1050, 2150, 3300 }, 0.4, 0, 0.07 },
    { { 260, 1500, 2450, 3300 }, 0.4, 0, 0.06 },
    { { 360, 1250, 2800, 3400 }, 0.6, 0, 0.05 },
    { { 320, 680, 2300, 3300 }, 0.7, 0, 0.06 },
    { { 290, 2250, 2950, 3600 }, 0.7, 0, 0.05 },
    { { 700, 1400, 2600, 3500 }, 0.15, 0.3, 0.04 },
    { { 280, 800, 2200, 3300 }, 0.25, 0.1, 0.03 },
    { { 280, 1700, 2600, 3300 }, 0.25, 0.2, 0.03 },
    { { 280, 2000, 2300, 3300 }, 0.25, 0.2, 0.03 },
    { { 500, 1800, 3200, 4600 }, 0, 0.5, 0.02 },
    { { 500, 1600, 2400, 3400 }, 0, 0.55, 0.025 },
    { { 400, 1900, 4300, 5600 }, 0, 0.4, 0.07 },
};
// This catches a letter without a row, but not rows in the wrong order.
static_assert(std::size(kShapes) == kLetters.size());

// The signs alternate because neighbouring resonators are in opposite phase between their peaks;
// with equal signs they would cancel each other there.
constexpr std::array<double, kFormants> kLoudness { 1, -0.55, 0.3, -0.16 };
constexpr std::array<double, kFormants> kWidthHz { 80, 110, 170, 260 };

struct Moment {
    double begin; // Seconds.
    const Shape* shape;
};

// Gives the start of each letter. Consonants have lengths of their own and vowels share what is
// left: "ha" in 0.3 seconds is 0.04 for the h and 0.26 for the a. An unknown letter empties the
// whole result.
std::vector<Moment> moments(std::string_view syllable, double seconds)
{
    double consonants = 0;
    int vowels = 0;
    for (const char letter : syllable) {
        const size_t index = kLetters.find(letter);
        if (index == std::string_view::npos)
            return {};
        consonants += kShapes[index].seconds;
        vowels += kShapes[index].seconds == 0;
    }
    // Consonants are shortened to fit into 70% of the time, which leaves room for vowels. "yao" in
    // 0.05 seconds gives the y 0.035 instead of 0.05. The tiny bound avoids dividing by zero when
    // there are only vowels.
    const double haste = std::min(1.0, 0.7 * seconds / std::max(consonants, 1e-9));
    std::vector<Moment> moments;
    double time = 0;
    for (const char letter : syllable) {
        const Shape& shape = kShapes[kLetters.find(letter)];
        moments.push_back({ time, &shape });
        time += shape.seconds == 0 ? (seconds - consonants * haste) / vowels : shape.seconds * haste;
    }
    return moments;
}

struct Resonator {
    double gain = 0, first = 0, second = 0;
    double in1 = 0, in2 = 0, out1 = 0, out2 = 0;

    // Sets the pitch and width but leaves the past samples alone, so it can be called while the
    // sound runs. The gain keeps the peak near 1 whatever the width.
    void tune(double hertz, double width)
    {
        const double radius = std::exp(-std::numbers::pi * width / kSoundRate);
        gain = (1 - radius * radius) / 2;
        first = 2 * radius * std::cos(2 * std::numbers::pi * std::min(hertz, 16000.0) / kSoundRate);
        second = -radius * radius;
    }
    double pass(double in)
    {
        const double out = gain * (in - in2) + first * out1 + second * out2;
        in2 = in1, in1 = in, out2 = out1, out1 = out;
        return out;
    }
};

}

std::vector<float> speak(
    std::string_view syllable, const Mouth& mouth, double fromHz, double toHz, double seconds)
{
    const std::vector<Moment> path = moments(syllable, seconds);
    if (path.empty())
        return {};
    std::minstd_rand random(static_cast<unsigned>(fromHz * 7) + 1);
    const auto noise = [&] { return static_cast<double>(random()) / 1073741823.5 - 1; };
    std::array<Resonator, kFormants> resonators;
    // The formants start in place, so the first letter does not glide in from elsewhere; the voice
    // swells from nothing, while breath is there at once.
    Shape now = *path.front().shape;
    now.voice = 0;
    std::vector<float> samples(static_cast<size_t>(seconds * kSoundRate));
    double phase = 0, soft = 0, airy = 0, wobble = 0, turn = 1;
    size_t at = 0;
    for (size_t i = 0; i < samples.size(); ++i) {
        const double time = static_cast<double>(i) / kSoundRate;
        // The look at sample 0 is needed: until tune has run, the resonators have no gain and stay
        // silent.
        if (i % kStep == 0) {
            while (at + 1 < path.size() && time >= path[at + 1].begin)
                ++at;
            // The mouth needs time to get from one shape to the next.
            const Shape& next = *path[at].shape;
            // The share follows from kStep, so the mouth keeps its pace of 18 ms if the step
            // changes.
            const double way = 1 - std::exp(-static_cast<double>(kStep) / kSoundRate / 0.018);
            for (size_t k = 0; k < kFormants; ++k) {
                now.formants[k] += way * (next.formants[k] - now.formants[k]);
                resonators[k].tune(now.formants[k] * mouth.size, kWidthHz[k] * (1 + mouth.growl * 0.4));
            }
            now.voice += way * (next.voice - now.voice);
            now.breath += way * 1.5 * (next.breath - now.breath);
            wobble += 0.02 * (noise() * 0.5 - wobble);
        }
        const double part = time / seconds;
        const double vibrato = 0.012 * std::sin(34 * time) * std::min(time * 3, 1.0);
        // The glide is even in musical steps, not in Hz: from 200 to 400 it passes about 283
        // halfway. Both pitches must be above 0.
        const double hertz = fromHz * std::pow(toHz / fromHz, part) * (1 + vibrato + wobble * 0.1);
        phase += hertz / kSoundRate;
        if (phase >= 1) {
            phase -= 1;
            // Drawn once for each beat of the throat, so a growl makes the beats uneven: at 1
            // their strength lies between 0.3 and 1.
            turn = mouth.growl > 0 ? 1 - mouth.growl * (0.35 + 0.35 * noise()) : 1;
        }
        // How the air changes while the throat opens and claps shut.
        const double open = phase / 0.62;
        // The curve sums to zero over the open part, so no constant offset builds up. It ends at
        // -1 and jumps to 0, and this snap is what rings the resonators.
        const double throat = open < 1 ? (2 * open - 3 * open * open) * turn : 0;
        soft += 0.42 * (throat - soft);
        airy += 0.5 * (noise() - airy);
        const double source = soft * now.voice + airy * (now.breath * 0.5 + mouth.breath * now.voice);
        double sample = soft * now.voice * 0.12;
        for (size_t k = 0; k < kFormants; ++k)
            sample += kLoudness[k] * resonators[k].pass(source);
        // Fades in over 12 ms and out over 90 ms, or over the last third of a sound shorter than
        // 0.27 seconds, to avoid clicks.
        const double end = std::min({ time / 0.012, (seconds - time) / std::min(0.09, seconds / 3), 1.0 });
        samples[i] = static_cast<float>(sample * end * (1 - 0.25 * part));
    }
    return samples;
}
