#pragma once

#include "platform/value/ByteView.h"
#include "platform/value/Scope.h"

#include <optional>

struct SoundFile; // The encoded bytes and what is known about them; workers may make and read it.

// One sound being played. Raises "ended" once at its natural end, from the loop, and never after a stop.
class SoundChannel final : public EventTarget {
public:
    static constexpr std::string_view kEnded = "ended";

    SoundChannel() = default;
    ~SoundChannel() override;

    double positionMs() const; // Stays where it stopped.
    double volume() const { return m_volume; }
    void setVolume(double volume); // Linear. 1.4 is louder than the file, held below clipping.
    void stop();
    bool isPlaying() const { return m_isPlaying; }

    // All stand still and go on later from there, those that begin meanwhile too.
    static void holdAll(bool isHeld);

private:
    friend class Sound;
    void run();
    void end();
    void leave();

    double m_lengthMs = 0;
    double m_fromMs = 0;
    double m_startedAtMs = 0;
    double m_volume = 1;
    uint64_t m_voice = 0;
    bool m_isPlaying = false;
    Ref<Cancelable> m_timer;
};

// An mp3 or other sound file, decoded while it plays. Plays any number of times at once.
class Sound final : public Object {
public:
    static Ref<Sound> fromBytes(String name, Bytes file); // Null for what is no sound.
    Sound(String name, std::shared_ptr<const SoundFile> file);

    const String& name() const { return m_name; }
    double lengthMs() const;

    // Null when no further channel can be had. The channel plays on when nobody holds it.
    Ref<SoundChannel> play(double fromMs = 0, double volume = 1);

private:
    String m_name;
    std::shared_ptr<const SoundFile> m_file;
};

// On a worker: what Sound is made from. Null for what is no sound.
std::shared_ptr<const SoundFile> readSoundFile(Bytes file);

// Positions follow the application's clock, with and without a device. With a test clock nothing is heard.
namespace SoundOutput {

void closeDevice(); // Back to the beginning.

// In place of a device: the mix comes as 16-bit stereo samples at 44,100 a second.
void useLoopback();
std::vector<int16_t> renderLoopback(double ms);

}
