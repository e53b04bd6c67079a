/*
 * Plays generated tones and a small MP3 and checks both the events of a channel and the loudness
 * of the mix. Two things move separately here: step() moves the test clock, on which positions and
 * endings depend, while listen() draws samples from the loopback output and leaves that clock
 * alone. A test that needs both has to call both. The fixture sets up global state, namely clock,
 * recorder, timers and device, and puts it back afterwards.
 */
#include "platform/sound/Sound.h"
#include "ToneMp3.h"
#include "platform/app/Clock.h"
#include "platform/app/Loop.h"
#include "platform/app/Recorder.h"

using namespace testing;

namespace {

constexpr double kStepMs = 1000.0 / 30;
constexpr int kRate = 44100;

// A sound file of one tone.
Bytes tone(double seconds, double loudness, int channels = 2)
{
    const auto frames = static_cast<uint32_t>(seconds * kRate);
    const uint32_t size = frames * static_cast<uint32_t>(channels) * 2;
    Bytes file;
    // Writes the lowest byte first: 44100 is 0xAC44 and becomes 44 AC 00 00. A negative sample
    // wraps around on its cast to unsigned, and its two low bytes are then the right two's
    // complement.
    const auto put = [&](uint32_t number, int bytes) {
        for (int byte = 0; byte < bytes; ++byte)
            file.push_back(static_cast<uint8_t>(number >> byte * 8));
    };
    const auto mark = [&](std::string_view text) { file.insert(file.end(), text.begin(), text.end()); };
    mark("RIFF"), put(36 + size, 4), mark("WAVEfmt "), put(16, 4), put(1, 2);
    put(static_cast<uint32_t>(channels), 2), put(kRate, 4),
        put(kRate * 2 * static_cast<uint32_t>(channels), 4);
    put(static_cast<uint32_t>(channels) * 2, 2), put(16, 2), mark("data"), put(size, 4);
    for (uint32_t frame = 0; frame < frames; ++frame) {
        // At 441 Hz a period is exactly 100 frames long.
        const double value = loudness * std::sin(2 * M_PI * 441 * frame / kRate);
        for (int channel = 0; channel < channels; ++channel)
            put(static_cast<uint32_t>(std::lround(value * 32767)), 2);
    }
    return file;
}

struct SoundTest : Test {
    SoundTest()
    {
        Clock::useTestTime(1.6e12);
        Recorder::setCurrent(&recorder);
    }
    ~SoundTest() override
    {
        // The recorder is a member and dies after this body, so the global pointer to it has to be
        // cleared here.
        Timer::cancelAll();
        SoundOutput::closeDevice();
        Recorder::setCurrent(nullptr);
        Clock::useRealTime();
    }

    static void step(double ms = kStepMs)
    {
        Clock::advance(ms);
        Timer::fireDue();
    }
    // Height of the tone that comes out of the mix in the next time, from 0 to 1.
    static double listen(double ms)
    {
        double sum = 0;
        const auto mix = SoundOutput::renderLoopback(ms);
        for (const int16_t sample : mix)
            sum += static_cast<double>(sample) * sample;
        return std::sqrt(2 * sum / static_cast<double>(mix.size())) / 32768;
    }

    Recorder recorder;
};

TEST_F(SoundTest, runsOnTheClockAndEndsOnce)
{
    const auto sound = Sound::fromBytes("bell", { std::begin(kToneMp3), std::end(kToneMp3) });
    ASSERT_TRUE(sound);
    EXPECT_NEAR(sound->lengthMs(), 250, 1);

    int ended = 0;
    const auto channel = sound->play(100, 0.8);
    channel->on(SoundChannel::kEnded, [&](Event&) { ++ended; });
    step();
    // The start position counts: 100 ms plus one step is 133.3. From there 150 ms are left, so the
    // fifth step passes the end, and the further ones must neither raise the event again nor move
    // the position past the length.
    EXPECT_NEAR(channel->positionMs(), 100 + kStepMs, 0.01);
    for (int count = 0; count < 10; ++count)
        step();
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(channel->positionMs(), sound->lengthMs());
    ASSERT_EQ(recorder.sounds.size(), 1u);
    EXPECT_EQ(recorder.sounds[0].name, "bell");
    EXPECT_EQ(recorder.sounds[0].fromMs, 100);
}

TEST_F(SoundTest, aStoppedChannelKeepsPositionAndVolumeAndNeverEnds)
{
    const auto sound = Sound::fromBytes("a", tone(0.2, 0.5));
    const auto channel = sound->play(0, 1.4);
    channel->on(SoundChannel::kEnded, [](Event&) { FAIL(); });
    step();
    channel->setVolume(0.5);
    channel->stop();
    // Comes after the stop and is therefore ignored, so the volume stays at 0.5.
    channel->setVolume(1);
    step(1000);
    EXPECT_NEAR(channel->positionMs(), kStepMs, 0.01);
    EXPECT_EQ(channel->volume(), 0.5);
}

TEST_F(SoundTest, heldChannelsStandStillAndGoOnFromThere)
{
    SoundOutput::useLoopback();
    const auto sound = Sound::fromBytes("a", tone(0.5, 0.25));
    int ended = 0;
    const auto first = sound->play();
    listen(100);
    step(100);
    SoundChannel::holdAll(true);
    const auto second = sound->play();
    for (const auto& channel : { first, second })
        channel->on(SoundChannel::kEnded, [&](Event&) { ++ended; });
    // Gives the output time to fade before silence is measured. The same is done after the hold is
    // lifted.
    listen(50);
    EXPECT_LT(listen(100), 0.001);
    step(5000);
    EXPECT_NEAR(first->positionMs(), 100, 0.01);
    EXPECT_EQ(second->positionMs(), 0);

    SoundChannel::holdAll(false);
    listen(50);
    // One tone alone reaches 0.25, so more than 0.4 takes two.
    EXPECT_GT(listen(100), 0.4); // Both.
    // The first goes on from 100 and passes its end at 500, while the second, held from its start,
    // is at 450 and needs the last 50.
    step(450);
    EXPECT_EQ(ended, 1);
    step(50);
    EXPECT_EQ(ended, 2);
}

TEST_F(SoundTest, aStartBeyondTheEndEndsFromTheLoop)
{
    const auto sound = Sound::fromBytes("a", tone(0.2, 0.5));
    int ended = 0;
    // The end is not told inside play(), which leaves the caller time to add a handler. A step of
    // 0 ms is enough for it.
    sound->play(5000)->on(SoundChannel::kEnded, [&](Event&) { ++ended; });
    EXPECT_EQ(ended, 0);
    step(0);
    EXPECT_EQ(ended, 1);
}

TEST_F(SoundTest, whatIsNoSoundGivesNone)
{
    Bytes cut = tone(0.2, 0.5);
    // Cuts inside the header, ahead of any samples.
    cut.resize(30);
    for (const Bytes& file : { Bytes(), Bytes(5000, 0xFF), cut })
        EXPECT_FALSE(Sound::fromBytes("a", file));
}

TEST_F(SoundTest, mixesWithTheVolumeAskedFor)
{
    SoundOutput::useLoopback();
    const auto sound = Sound::fromBytes("a", tone(2, 0.25));
    const auto mono = Sound::fromBytes("mono", tone(2, 0.25, 1));
    // The first element gives the list its type, and the braced ones follow it. The mono tone has
    // to come out as high as the stereo one.
    for (const auto& [played, volume] :
        { std::pair(sound, 1.0), { sound, 1.4 }, { sound, 0.5 }, { mono, 1.0 } }) {
        const auto channel = played->play(1000, volume);
        listen(50); // The device fades in.
        EXPECT_NEAR(listen(100), 0.25 * volume, 0.01) << played->name() << " at " << volume;
        channel->stop();
        listen(50);
        EXPECT_LT(listen(50), 0.001);
    }
}

TEST_F(SoundTest, loudSoundsAreHeldBelowClipping)
{
    SoundOutput::useLoopback();
    const auto sound = Sound::fromBytes("voice", tone(2, 0.95));
    // Each would reach 0.95 * 1.4 = 1.33, and both together 2.66, far above full scale. Cut to a
    // square shape, listen() would give about 1.41.
    sound->play(0, 1.4);
    sound->play(0, 1.4);
    listen(100);
    // A tone with its tops cut off would be louder than any whole one.
    EXPECT_NEAR(listen(500), 0.95, 0.06);
}

TEST_F(SoundTest, playsToTheVeryEnd)
{
    SoundOutput::useLoopback();
    Sound::fromBytes("a", tone(1, 0.5))->play();
    // No step is made, so the clock stands still and the silence after 1000 ms has to come from
    // the mix itself.
    listen(900);
    EXPECT_NEAR(listen(90), 0.5, 0.02);
    listen(20);
    EXPECT_LT(listen(50), 0.001);
}

}
