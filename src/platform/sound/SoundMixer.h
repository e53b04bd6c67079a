#pragma once

#include "platform/value/Value.h"

struct SoundFile;

// Plays voices on the sound device, in a thread of its own that decodes and feeds them. What it hears of it,
// the game does not wait for: positions and ends follow the application's clock.
class SoundMixer {
public:
    static SoundMixer& instance();

    using Voice = uint64_t;
    Voice start(std::shared_ptr<const SoundFile> file, double fromMs, double volume);
    void setVolume(Voice voice, double volume);
    void stop(Voice voice);
    void hold(bool isHeld); // All voices, those that start meanwhile too.

    void useLoopback();
    std::vector<int16_t> renderLoopback(double ms);
    void close(); // Ends the thread and closes the device; the next start opens it again.

private:
    SoundMixer();
    ~SoundMixer() = delete;

    struct State;
    State* m_state;
};
