#pragma once

#include "pack/Mouth.h"
#include "pack/Source.h"

// What a recipe says about an instrument; see the README of content/.
struct Instrument {
    enum class Wave { Sine, Triangle, Square, Saw, Noise, Pluck, Voice };
    Wave wave = Wave::Sine;
    // Seconds; the level that is held is from 0 to 1. A string rings as long as its decay says.
    double attack = 0.005, decay = 0.1, sustain = 0.6, release = 0.1;
    double cutFrom = 0, cutTo = 0; // A low-pass, in Hz; 0 is none.
    double ratio = 0, depth = 0; // Of a second wave that bends the first: bells and gongs.
    double vibratoRate = 0, vibratoDepth = 0; // Hz, semitones.
    double spread = 0; // Semitones between two voices, one at each side.
    double noise = 0; // Breath or dust mixed in.
    double strike = 0, strikeSeconds = 0.01; // A short noise as it is hit.
    double drop = 0, dropSeconds = 0.03; // Semitones that a skin falls after the stroke.
    String says; // The syllable of a voice.
    Mouth mouth;

    static Instrument read(const Source& recipe, const Value& json, std::string_view name);

    // From one pitch to another (Hz, 0 for none), at full volume.
    std::vector<float> play(double from, double to, double seconds) const;
};
