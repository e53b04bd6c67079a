/*
 * Plays sounds as channels that are timed by the application's clock, while the mixer only makes
 * them heard. Sound::play enters a channel in g_playing and starts a timer for the rest of its
 * length; position and end come from the clock, so they are the same without a voice. A hold
 * replaces the timers by references in g_held, and its end starts new timers from the positions
 * kept.
 */
#include "platform/sound/Sound.h"

#include "platform/app/Clock.h"
#include "platform/app/Loop.h"
#include "platform/app/Recorder.h"
#include "platform/sound/SoundFile.h"
#include "platform/sound/SoundMixer.h"

namespace {

constexpr int kMostChannels = 64;
constexpr double kMostVolume = 4;

enum class Output { Device, Loopback };
Output g_output = Output::Device;
// Never destroyed: channels may stop while the program ends.
auto& g_playing = *new std::vector<SoundChannel*>;
auto& g_held = *new std::vector<Ref<SoundChannel>>; // No timer keeps them alive meanwhile.
bool g_isHeld = false;

bool isHeard()
{
    // A device knows nothing of a clock that is stepped.
    return g_output == Output::Loopback || !Clock::isTestTime();
}

// Negative volumes and NaN become 0, and 9 becomes 4.
double heldVolume(double volume) { return volume > 0 ? std::min(volume, kMostVolume) : 0; }

}

Ref<Sound> Sound::fromBytes(String name, Bytes file)
{
    auto read = readSoundFile(std::move(file));
    return read ? make<Sound>(std::move(name), std::move(read)) : nullptr;
}

Sound::Sound(String name, std::shared_ptr<const SoundFile> file)
    : m_name(std::move(name))
    , m_file(std::move(file))
{
}

double Sound::lengthMs() const { return m_file->lengthMs; }

Ref<SoundChannel> Sound::play(double fromMs, double volume)
{
    // Negative starts and NaN become 0. A start past the end becomes the end: such a channel gets
    // no voice and its timer has 0 ms to run.
    fromMs = fromMs > 0 ? std::min(fromMs, lengthMs()) : 0;
    volume = heldVolume(volume);
    // Noted before the limit on channels, so sounds that get no channel are recorded too.
    if (const auto recorder = Recorder::current())
        recorder->sounds.push_back({ m_name, volume, fromMs });
    if (g_playing.size() >= kMostChannels)
        return nullptr;

    const auto channel = make<SoundChannel>();
    channel->m_lengthMs = lengthMs();
    channel->m_fromMs = fromMs;
    channel->m_volume = volume;
    channel->m_isPlaying = true;
    // A plain pointer that keeps nothing alive; end() and leave() take it out again.
    g_playing.push_back(channel.get());
    if (g_isHeld)
        g_held.push_back(channel);
    else
        channel->run();
    // Without a voice m_voice stays 0, and later calls then pass the mixer by.
    if (isHeard() && fromMs < lengthMs())
        channel->m_voice = SoundMixer::instance().start(m_file, fromMs, volume);
    return channel;
}

SoundChannel::~SoundChannel()
{
    if (m_isPlaying)
        leave(); // Its timer was ended from outside.
}

void SoundChannel::holdAll(bool isHeld)
{
    if (g_isHeld == isHeld)
        return;
    if (isHeld) {
        g_held.assign(g_playing.begin(), g_playing.end());
        for (const Ref<SoundChannel>& channel : g_held) {
            // Must be read while g_isHeld is still false, as positionMs() would otherwise give the
            // old starting point.
            channel->m_fromMs = channel->positionMs();
            channel->m_timer->cancel();
        }
    }
    g_isHeld = isHeld;
    SoundMixer::instance().hold(isHeld);
    // Channels stopped during the hold are still in the list but are not run again.
    if (!isHeld)
        for (const Ref<SoundChannel>& channel : std::exchange(g_held, {}))
            if (channel->m_isPlaying)
                channel->run();
}

// The timer keeps the channel alive while it plays.
void SoundChannel::run()
{
    m_startedAtMs = Clock::sinceStart();
    // A sound of 3000 ms that goes on from 1000 ends in 2000.
    m_timer = Timer::once(m_lengthMs - m_fromMs, [self = Ref(this)] { self->end(); });
}

void SoundChannel::leave()
{
    m_isPlaying = false;
    std::erase(g_playing, this);
    if (m_voice)
        SoundMixer::instance().stop(m_voice);
}

double SoundChannel::positionMs() const
{
    // When stopped, ended or held, m_fromMs is itself the position.
    if (!m_isPlaying || g_isHeld)
        return m_fromMs;
    // Begun from 1000 at clock time 5000, the position at 5400 is 1400. The cap is for a timer
    // that comes late.
    return std::min(m_fromMs + Clock::sinceStart() - m_startedAtMs, m_lengthMs);
}

void SoundChannel::setVolume(double volume)
{
    if (!m_isPlaying)
        return;
    m_volume = heldVolume(volume);
    if (m_voice)
        SoundMixer::instance().setVolume(m_voice, m_volume);
}

void SoundChannel::stop()
{
    if (!m_isPlaying)
        return;
    // The timer may hold the last reference, so cancelling it could destroy the channel in the
    // middle of this call.
    const Ref<SoundChannel> self(this);
    // Before leave(), which clears m_isPlaying and with it the way to the running position.
    m_fromMs = positionMs();
    leave();
    if (m_timer)
        m_timer->cancel();
}

void SoundChannel::end()
{
    m_fromMs = m_lengthMs;
    m_isPlaying = false;
    std::erase(g_playing, this);
    // Comes last, so a listener finds the channel finished and its place free for another sound.
    raise(kEnded);
}

void SoundOutput::closeDevice()
{
    SoundMixer::instance().close();
    g_output = Output::Device;
}

void SoundOutput::useLoopback()
{
    SoundMixer::instance().useLoopback();
    g_output = Output::Loopback;
}

std::vector<int16_t> SoundOutput::renderLoopback(double ms)
{
    return SoundMixer::instance().renderLoopback(ms);
}
