/*
 * Works in place on stereo samples: one function adds an echo, the other brings the whole sound to
 * a wanted loudness. The echo comes from eight delay lines that feed one another, the even ones
 * fed from the left and the odd ones from the right. The loudness is measured first and then
 * reached with one factor for all samples.
 */
#include "pack/Mixing.h"

#include "pack/Sounds.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

void addRoom(std::vector<float>& samples, double share)
{
    constexpr std::array<size_t, 8> kPaths { 1153, 1327, 1481, 1699, 1873, 2039, 2267, 2473 }; // Samples.
    constexpr float kSeconds = 1.5f;
    std::array<std::vector<float>, 8> lines;
    std::array<float, 8> loss {}, dull {};
    for (size_t k = 0; k < lines.size(); ++k) {
        lines[k].resize(kPaths[k]);
        // A longer line loses more on each pass, so that all of them have fallen by 60 dB, to a
        // thousandth, after kSeconds.
        loss[k] = std::pow(10.0f, -3 * static_cast<float>(kPaths[k]) / kSoundRate / kSeconds);
    }
    std::array<size_t, 8> places {};
    for (size_t i = 0; i + 1 < samples.size(); i += 2) {
        std::array<float, 8> out;
        float sum = 0, left = 0, right = 0;
        for (size_t k = 0; k < lines.size(); ++k) {
            dull[k] += 0.45f * (lines[k][places[k]] - dull[k]); // Walls swallow the high ones first.
            out[k] = dull[k] * loss[k];
            sum += out[k];
            (k % 2 ? right : left) += k % 4 < 2 ? out[k] : -out[k];
        }
        for (size_t k = 0; k < lines.size(); ++k) { // Every wall answers all the others.
            // The 0.25 is 2 / 8: with eight lines this mix keeps the energy, and only loss and
            // dull let the echo fade. Another number of lines needs another factor.
            lines[k][places[k]] = out[k] - sum * 0.25f + samples[i + k % 2] * 0.5f;
            places[k] = places[k] + 1 == kPaths[k] ? 0 : places[k] + 1;
        }
        samples[i] += static_cast<float>(share) * left;
        samples[i + 1] += static_cast<float>(share) * right;
    }
}

void setLoudness(std::vector<float>& samples, double decibels)
{
    // Blocks of a tenth of a second, without the lowest tones, which the ear hardly hears; only loud ones
    // count.
    constexpr size_t kBlock = kSoundRate / 10 * 2;
    const double pass = 1 - std::exp(-2 * std::numbers::pi * 90 / kSoundRate);
    std::vector<double> blocks((samples.size() + kBlock - 1) / kBlock);
    std::array<double, 2> low {};
    for (size_t i = 0; i < samples.size(); ++i) {
        low[i % 2] += pass * (samples[i] - low[i % 2]);
        const double heard = samples[i] - low[i % 2];
        blocks[i / kBlock] += heard * heard / kBlock;
    }
    const double loudest = *std::max_element(blocks.begin(), blocks.end());
    // Blocks more than 10 dB below the loudest are left out, so pauses and long tails do not make
    // the sound seem quieter than it is.
    double sum = 0, count = 0;
    for (const double block : blocks)
        if (block >= loudest * 0.1)
            sum += block, ++count;
    // Silence has no loudness to scale, and the factor would divide by zero.
    if (loudest <= 0)
        return;
    const auto factor = static_cast<float>(std::pow(10, decibels / 20) / std::sqrt(sum / count));
    constexpr float kKnee = 0.45f, kRoom = 0.32f;
    for (float& sample : samples) {
        sample *= factor;
        // Up to 0.45 a sample stays as it is; above, it nears 0.77 (knee plus room) without
        // passing it. A scaled 0.77 comes out as about 0.69.
        const float above = std::abs(sample) - kKnee;
        if (above > 0)
            sample = std::copysign(kKnee + kRoom * std::tanh(above / kRoom), sample);
    }
}
