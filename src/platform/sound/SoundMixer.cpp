/*
 * Calls from the game become commands in a queue, which one sound thread empties; it opens the
 * device, decodes each voice in small parts and keeps up to four of them queued on an OpenAL
 * source. The mutex guards the queue and the hold and ending flags, while device, context and
 * voices belong to the thread. The first start creates the thread and closing ends it. In loopback
 * mode there is no thread: whoever asks for rendered samples runs the same steps and draws the mix
 * out.
 */
#define AL_ALEXT_PROTOTYPES
#include "platform/sound/SoundMixer.h"

#include "platform/app/Log.h"
#include "platform/sound/SoundFile.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>

namespace {

using Steady = std::chrono::steady_clock;

// Decoded ahead, so that a busy machine doesn't interrupt the sound: 4 x 46 ms at 44,100 frames a second.
constexpr size_t kBuffers = 4;
constexpr size_t kBufferFrames = 2048;
constexpr std::chrono::milliseconds kFeedPeriod(20);
constexpr std::chrono::seconds kReopenPeriod(30); // Each failing attempt fills the terminal with complaints.
constexpr double kLateMs
    = 60; // A sound that begins later than this, as the device was slow to open, skips the time.
constexpr float kMostGain = 4; // Unless raised, the device holds a gain of 1.4 to 1 without an error.
constexpr ALCsizei kLoopbackRate = 44100;
constexpr ALCsizei kLoopbackPart = 1024; // Less than what lies decoded.

// source is 0 while nothing of the voice lies on a device: before its first feeding, and after the
// device was closed. The reader keeps its place, so a later source goes on from there.
struct PlayingVoice {
    SoundMixer::Voice number;
    std::unique_ptr<SoundReader> reader;
    float gain;
    bool hasAll = false; // The reader has come to its end.
    ALuint source = 0;
    std::array<ALuint, kBuffers> buffers {};
    std::vector<ALuint> freeBuffers {};
};

// The time is taken when the caller makes the command, so that begin can tell how long a start has
// waited for the thread and the device.
struct Command {
    enum Kind { Start, SetVolume, Stop } kind;
    SoundMixer::Voice voice;
    double volume = 0;
    std::shared_ptr<const SoundFile> file {};
    double fromMs = 0;
    Steady::time_point time = Steady::now();
};

}

struct SoundMixer::State {
    // Shared with the game's thread
    std::mutex mutex;
    std::condition_variable commandCame;
    std::vector<Command> commands;
    Voice lastVoice = 0;
    bool isEnding = false;
    bool isHeld = false;
    std::thread thread;
    bool isLoopback = false;

    // The sound thread's own; without one, of whoever renders the loopback.
    ALCdevice* device = nullptr;
    ALCcontext* context = nullptr;
    Steady::time_point nextOpening {};
    bool hasComplained = false;
    std::vector<PlayingVoice> voices;
    std::vector<int16_t> samples = std::vector<int16_t>(kBufferFrames * 2);

    void give(Command command)
    {
        {
            const std::lock_guard lock(mutex);
            if (!isLoopback && !thread.joinable()) {
                // Only a start is worth a thread. Other commands before the first start, or after
                // close, have no voice to act on.
                if (command.kind != Command::Start)
                    return;
                // The new thread first waits for the mutex held here, so it finds this command
                // already in the queue.
                thread = std::thread([this] { run(); });
            }
            commands.push_back(std::move(command));
        }
        commandCame.notify_one();
    }

    void run()
    {
        std::unique_lock lock(mutex);
        for (bool stands = false; !isEnding;) {
            const auto hasNews = [&] { return isEnding || !commands.empty() || stands != isHeld; };
            // With no voice to feed, or all paused, only news can change something, so it sleeps
            // without a limit. Otherwise it wakes every 20 ms, well within the 186 ms decoded
            // ahead.
            if (voices.empty() || stands)
                commandCame.wait(lock, hasNews);
            else
                commandCame.wait_for(lock, kFeedPeriod, hasNews);
            // The queue is taken over whole and followed unlocked: opening a device or decoding
            // may take long, and the game must not wait for the mutex meanwhile.
            const auto news = std::exchange(commands, {});
            stands = isHeld;
            lock.unlock();
            openDevice();
            follow(news);
            stands ? pauseAll() : feedAll();
            lock.lock();
        }
        lock.unlock();
        closeDevice();
    }

    // Run on each pass; returns early while a connected device is open. The next try is timed from
    // this one even if it succeeds: a device lost 10 s after opening is replaced 20 s later at the
    // earliest, one lost after a minute at once.
    void openDevice()
    {
        ALCint isConnected = ALC_TRUE;
        if (device)
            alcGetIntegerv(device, ALC_CONNECTED, 1, &isConnected);
        if (!isConnected)
            closeDevice(); // Pulled out; the voices go on with the next one.
        if (device || Steady::now() < nextOpening)
            return;
        nextOpening = Steady::now() + kReopenPeriod;
        device = isLoopback ? alcLoopbackOpenDeviceSOFT(nullptr) : alcOpenDevice(nullptr);
        // The limiter keeps loud mixes from clipping; stereo sounds need no room around the listener's head.
        std::vector<ALCint> attributes { ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, ALC_HRTF_SOFT, ALC_FALSE };
        if (isLoopback)
            attributes.insert(attributes.end(),
                { ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_SHORT_SOFT,
                    ALC_FREQUENCY, kLoopbackRate });
        attributes.push_back(0);
        context = device ? alcCreateContext(device, attributes.data()) : nullptr;
        if (context && alcMakeContextCurrent(context))
            return;
        closeDevice();
        if (!std::exchange(hasComplained, true))
            logLine("sound", "no sound device; playing silently");
    }

    // Also clears up after a half-done opening, so each part may be missing. Sources go while
    // their context is still current, then the context, then the device; the voices stay in the
    // list.
    void closeDevice()
    {
        for (PlayingVoice& voice : voices)
            dropSource(voice);
        alcMakeContextCurrent(nullptr);
        if (context)
            alcDestroyContext(std::exchange(context, nullptr));
        if (device)
            alcCloseDevice(std::exchange(device, nullptr));
    }

    void follow(const std::vector<Command>& news)
    {
        for (const Command& command : news) {
            if (command.kind == Command::Start) {
                begin(command);
                continue;
            }
            const auto voice = std::find_if(voices.begin(), voices.end(),
                [&](const PlayingVoice& each) { return each.number == command.voice; });
            // The voice may have played to its end, or never begun.
            if (voice == voices.end())
                continue;
            if (command.kind == Command::Stop) {
                dropSource(*voice);
                voices.erase(voice);
            } else {
                voice->gain = static_cast<float>(command.volume);
                if (voice->source)
                    alSourcef(voice->source, AL_GAIN, voice->gain);
            }
        }
    }

    void begin(const Command& command)
    {
        if (!device)
            return; // What is heard of it later would come at the wrong time.
        auto reader = std::make_unique<SoundReader>(command.file->content);
        if (!reader->isOpen())
            return;
        const double lateMs = std::chrono::duration<double, std::milli>(Steady::now() - command.time).count();
        // Asked to start at 500 ms but 200 ms late, a sound begins at 700 ms, frame 30,870 at
        // 44,100 a second; 50 ms late, it still begins at 500. The loopback skips nothing.
        const double fromMs = command.fromMs + (lateMs > kLateMs && !isLoopback ? lateMs : 0);
        const auto frame = static_cast<int64_t>(fromMs * reader->rate() / 1000);
        if (frame >= reader->frames())
            return;
        if (frame > 0)
            reader->seek(frame);
        voices.push_back({ command.voice, std::move(reader), static_cast<float>(command.volume) });
    }

    void feedAll()
    {
        // Without a device the voices stay where they are and wait for the next opening.
        if (device)
            std::erase_if(voices, [this](PlayingVoice& voice) { return !feed(voice); });
    }

    // Feeding goes on with them.
    void pauseAll()
    {
        for (const PlayingVoice& voice : voices)
            if (voice.source)
                alSourcePause(voice.source);
    }

    // False once it has played to its end.
    bool feed(PlayingVoice& voice)
    {
        if (!voice.source && !makeSource(voice))
            return false;
        ALint done = 0;
        alGetSourcei(voice.source, AL_BUFFERS_PROCESSED, &done);
        for (; done > 0; --done) {
            ALuint buffer = 0;
            alSourceUnqueueBuffers(voice.source, 1, &buffer);
            voice.freeBuffers.push_back(buffer);
        }
        while (!voice.hasAll && !voice.freeBuffers.empty()) {
            const size_t frames = voice.reader->read(samples);
            // A short read marks the end. A sound of exactly 4096 frames gives two full parts and
            // then 0 frames, for which no buffer is queued.
            voice.hasAll = frames < kBufferFrames;
            if (frames == 0)
                break;
            const ALuint buffer = voice.freeBuffers.back();
            voice.freeBuffers.pop_back();
            alBufferData(buffer, AL_FORMAT_STEREO16, samples.data(), static_cast<ALsizei>(frames * 4),
                voice.reader->rate());
            alSourceQueueBuffers(voice.source, 1, &buffer);
        }
        // The end of reading is not the end of the sound: the voice is over only when all four
        // buffers have come back.
        if (voice.hasAll && voice.freeBuffers.size() == kBuffers) {
            dropSource(voice);
            return false;
        }
        ALint state = 0;
        alGetSourcei(voice.source, AL_SOURCE_STATE, &state);
        // This is also what lets a voice sound again after a hold.
        if (state != AL_PLAYING) // At the beginning, and when the machine was too busy to feed it.
            alSourcePlay(voice.source);
        return true;
    }

    bool makeSource(PlayingVoice& voice)
    {
        // Clears an error left by an earlier call, which would otherwise be taken for a failure of
        // alGenSources.
        alGetError();
        alGenSources(1, &voice.source);
        if (alGetError() != AL_NO_ERROR) {
            voice.source = 0;
            return false;
        }
        alGenBuffers(kBuffers, voice.buffers.data());
        voice.freeBuffers.assign(voice.buffers.begin(), voice.buffers.end());
        alSourcef(voice.source, AL_MAX_GAIN, kMostGain);
        alSourcef(voice.source, AL_GAIN, voice.gain);
        return true;
    }

    void dropSource(PlayingVoice& voice)
    {
        if (!voice.source)
            return;
        // The source goes first: OpenAL refuses to delete buffers that are still queued on one.
        alDeleteSources(1, &voice.source);
        alDeleteBuffers(kBuffers, voice.buffers.data());
        voice.source = 0;
    }
};

SoundMixer& SoundMixer::instance()
{
    // Channels may be stopped while the program ends, so the mixer stays; only its device goes.
    static SoundMixer& mixer = *new SoundMixer;
    static const struct Closer {
        ~Closer() { mixer.close(); }
    } closer;
    return mixer;
}

SoundMixer::SoundMixer()
    : m_state(new State)
{
}

// Numbers go on counting after close, so an old one doesn't come to mean a newer voice. One is
// handed out even if the sound is never heard.
SoundMixer::Voice SoundMixer::start(std::shared_ptr<const SoundFile> file, double fromMs, double volume)
{
    const Voice voice = ++m_state->lastVoice;
    m_state->give({ Command::Start, voice, volume, std::move(file), fromMs });
    return voice;
}

void SoundMixer::setVolume(Voice voice, double volume)
{
    m_state->give({ Command::SetVolume, voice, volume });
}

void SoundMixer::stop(Voice voice) { m_state->give({ Command::Stop, voice }); }

void SoundMixer::hold(bool isHeld)
{
    {
        const std::lock_guard lock(m_state->mutex);
        m_state->isHeld = isHeld;
    }
    m_state->commandCame.notify_one();
}

// The thread closes the device as it leaves run; closeDevice here does that work for a loopback,
// which has no thread. The voices are emptied only after the join, as until then they belong to
// the thread. Resetting nextOpening lets the next start try a device at once.
void SoundMixer::close()
{
    {
        const std::lock_guard lock(m_state->mutex);
        m_state->isEnding = true;
    }
    m_state->commandCame.notify_one();
    if (m_state->thread.joinable())
        m_state->thread.join();
    m_state->thread = {};
    m_state->closeDevice();
    m_state->voices.clear();
    m_state->commands.clear();
    m_state->nextOpening = {};
    m_state->isLoopback = false;
    m_state->isEnding = false;
}

void SoundMixer::useLoopback()
{
    close();
    m_state->isLoopback = true;
}

// Mixes on the calling thread. 100 ms are 4410 frames, drawn as four parts of 1024 and one of 314,
// with a feeding before each so that the queue is filled up again. If no device opens, the mix
// keeps its zeros, which is silence.
std::vector<int16_t> SoundMixer::renderLoopback(double ms)
{
    assert(m_state->isLoopback);
    auto frames = static_cast<ALCsizei>(std::lround(ms * kLoopbackRate / 1000));
    std::vector<int16_t> mix(static_cast<size_t>(frames) * 2);
    int16_t* target = mix.data();
    m_state->openDevice();
    m_state->follow(std::exchange(m_state->commands, {}));
    while (frames > 0 && m_state->device) {
        m_state->isHeld ? m_state->pauseAll() : m_state->feedAll();
        const ALCsizei part = std::min(frames, kLoopbackPart);
        alcRenderSamplesSOFT(m_state->device, target, part);
        target += part * 2;
        frames -= part;
    }
    return mix;
}
