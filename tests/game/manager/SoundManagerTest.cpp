/*
 * Checks which sounds a SoundManager starts, holds back, resumes or loads, without anything
 * audible. Silent files built in memory go into a fresh AssetManager, the manager under test plays
 * them by name, and the app records each start with its name and position. heard() turns that
 * record into names and empties it, so an assertion covers only what started since the last look.
 * The tests move time themselves, which is why positions can be compared in milliseconds.
 */
#include "tests/game/GameTest.h"

#include "game/manager/EffectManager.h"
#include "game/manager/SoundManager.h"
#include "game/utils/Tools.h"
#include "platform/app/Clock.h"
#include "platform/file/Assets.h"
#include "platform/file/Files.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// A silent sound file.
Bytes silence(double seconds)
{
    constexpr uint32_t kRate = 8000;
    // Two bytes per sample in a single channel, so 10 seconds give 80000 samples and 160000 bytes.
    const uint32_t size = static_cast<uint32_t>(seconds * kRate) * 2;
    Bytes file;
    const auto put = [&](uint32_t number, int bytes) {
        // WAV numbers are stored low byte first: 8000 is 0x1F40 and goes out as 40 1F.
        for (int byte = 0; byte < bytes; ++byte)
            file.push_back(static_cast<uint8_t>(number >> byte * 8));
    };
    const auto mark = [&](std::string_view text) { file.insert(file.end(), text.begin(), text.end()); };
    // The RIFF length leaves out its own first 8 bytes, hence 36 for the rest of the 44-byte
    // header plus the samples. The numbers after the format mark are its length 16, plain PCM and
    // one channel.
    mark("RIFF"), put(36 + size, 4), mark("WAVEfmt "), put(16, 4), put(1, 2), put(1, 2);
    put(kRate, 4), put(kRate * 2, 4), put(2, 2), put(16, 2), mark("data"), put(size, 4);
    // The added bytes are zero, which is silence for signed 16-bit samples.
    file.resize(file.size() + size);
    return file;
}

}

struct SoundManagerTest : GameTest {
    SoundManagerTest()
    {
        game.assetManager = make<AssetManager>();
        Tools::$assetsData = Value::record();
        add("main", 10);
        add("fight1", 10);
        app.step();
    }
    // The table is static and would carry the entries of putFile over into the next test.
    ~SoundManagerTest() override { Tools::$assetsData = {}; }

    void add(const String& name, double seconds)
    {
        game.assetManager->addSound(name, Sound::fromBytes(name, silence(seconds)));
    }
    // Makes a sound that exists on disk but is not loaded: the file is written and its path is
    // entered in the assets table. A failed write ends only this helper, not the test that called
    // it.
    static void putFile(const String& path, double seconds)
    {
        ASSERT_TRUE(Files::write("app-storage:/" + path, silence(seconds)));
        Tools::$assetsData.set("app-storage:/" + path, 1);
    }
    // What was played since the last look, by name.
    std::vector<String> heard()
    {
        std::vector<String> names;
        for (const auto& sound : app.recorded.sounds)
            names.push_back(sound.name);
        // Without this a later look would count the same starts again.
        app.recorded.sounds.clear();
        return names;
    }
};

TEST_F(SoundManagerTest, keepsTheSwitchesBetweenRuns)
{
    // Nothing is stored yet, so sound starts switched on, and the constructor already writes both
    // defaults to the store. The managers below are new ones that can know the switches only from
    // there.
    EXPECT_TRUE(make<SoundManager>()->isSound());
    EXPECT_EQ(LocalStore::getString("sound", false, true), "1");
    EXPECT_EQ(LocalStore::getString("music", false, true), "1");
    make<SoundManager>()->setMusic(false);
    EXPECT_FALSE(make<SoundManager>()->isMusic());
    EXPECT_TRUE(make<SoundManager>()->isSound());
}

TEST_F(SoundManagerTest, letsOneVoiceSpeakAtATime)
{
    add("a900_0", 2);
    add("a900_1", 2);
    struct Case {
        double afterMs;
        bool isBreak;
        bool isHeard;
    };
    // The first voice lasts 2 seconds. A second one is dropped after 1600 ms but heard after 1800
    // ms, so the hold ends a little before the voice does. With isBreak it is heard even after 100
    // ms. Each case takes a new manager, so no hold is left from the case before.
    for (const Case& each : { Case { 1600, false, false }, { 1800, false, true }, { 100, true, true } }) {
        const auto sounds = make<SoundManager>();
        sounds->playSound("A900_0", 1.4, true);
        Clock::advance(each.afterMs);
        sounds->playSound("A900_1", 1.4, true, each.isBreak);
        EXPECT_EQ(heard().size(), each.isHeard ? 2 : 1) << each.afterMs;
    }
}

TEST_F(SoundManagerTest, aVoiceThatWasStoppedStillKeepsOthersOff)
{
    add("intro", 10);
    add("a900_0", 2);
    const auto sounds = make<SoundManager>();
    sounds->playSound("intro", 1.4, true);
    app.run(1);
    // Stopping silences the voice but does not end its hold: only 1 of the 10 seconds has passed,
    // so the next voice is still dropped.
    sounds->stopSound(true);
    sounds->playSound("a900_0", 1.4, true);
    EXPECT_THAT(heard(), ElementsAre("intro"));
}

TEST_F(SoundManagerTest, loopsOneTrackAndGoesOnWhereItStopped)
{
    const auto sounds = make<SoundManager>();
    sounds->playMusic("Main");
    // Names are compared without regard to case, and asking for the track that is already playing
    // does not start it again.
    sounds->playMusic("main");
    EXPECT_THAT(heard(), ElementsAre("main"));
    // The track lasts 10 seconds, so by now its second round has started and is recorded as a new
    // start.
    app.run(10.1);
    EXPECT_THAT(heard(), ElementsAre("main"));

    app.run(3);
    sounds->pause();
    app.run(30);
    sounds->goon();
    ASSERT_EQ(app.recorded.sounds.size(), 1);
    // 10.1 and 3 seconds have been played, which is 3.1 seconds into the second round. The 30
    // seconds of pause do not count.
    EXPECT_NEAR(app.recorded.sounds[0].fromMs, 3100, 100);
    heard();

    sounds->pause();
    sounds->playMusic("fight1"); // Asked for by a reply that came meanwhile.
    sounds->goon();
    EXPECT_THAT(heard(), ElementsAre("fight1"));

    // The last argument is the position to start from, in milliseconds.
    sounds->playMusic("main", 0.8, true, false, 500);
    EXPECT_EQ(app.recorded.sounds.back().fromMs, 500);
}

TEST_F(SoundManagerTest, playsNoMusicWhileItIsOff)
{
    const auto sounds = make<SoundManager>();
    sounds->setMusic(false);
    sounds->playMusic("fight1");
    EXPECT_THAT(heard(), IsEmpty());
    // The request made while music was off is not kept. No track has played yet, so switching on
    // starts main.
    sounds->setMusic(true, true);
    EXPECT_THAT(heard(), ElementsAre("main"));

    sounds->playMusic("fight1");
    heard();
    app.run(1);
    sounds->setMusic(false);
    sounds->playMusic("main");
    // Now a track has played before, so switching on returns to fight1 where it stopped after 1
    // second, and the request for main is dropped again.
    sounds->setMusic(true, true);
    // Must come before heard(), which empties the record.
    EXPECT_NEAR(app.recorded.sounds.back().fromMs, 1000, 50);
    EXPECT_THAT(heard(), ElementsAre("fight1"));
}

TEST_F(SoundManagerTest, playsTheOnlyTrackThereIs)
{
    // With this setting the name passed to playMusic no longer matters. Both calls mean fight1, so
    // the second finds it already playing and there is one start.
    game.cfg_SystemSimple.set("only_music", "fight1");
    const auto sounds = make<SoundManager>();
    sounds->playMusic("main");
    sounds->playMusic("hell");
    EXPECT_THAT(heard(), ElementsAre("fight1"));
    app.run(1);
    EXPECT_NEAR(sounds->getMainMusicPos(), 1000, 50);
}

TEST_F(SoundManagerTest, loadsWhatIsNotThereYet)
{
    putFile("assets/sound/a901_0.mp3", 1);
    putFile("assets/sound/a901_1.mp3", 1);
    putFile("assets/audio/hell.mp3", 5);
    const auto sounds = make<SoundManager>();
    sounds->playAvatarSound("A901_0");
    sounds->playAvatarSound("A901_1"); // Comes too late for this load, so neither is heard.
    EXPECT_TRUE(app.runUntil([&] { return game.assetManager->hasSound("a901_1"); }));
    // One more step, so that a start triggered by the finished load would be in the record.
    app.step();
    EXPECT_THAT(heard(), IsEmpty());

    // Music differs from the voices above: it starts by itself once its file has loaded.
    sounds->playMusic("hell");
    EXPECT_TRUE(app.runUntil([&] { return !game.assetManager->isLoading(); }));
    EXPECT_THAT(heard(), ElementsAre("hell"));
}

TEST_F(SoundManagerTest, saysWhichSoundIsMissing)
{
    // The path is listed but no file is written for it, and the name is still reported as missing.
    Tools::$assetsData.set("app-storage:/assets/audio/test_/../../x.mp3", 1);
    const auto sounds = make<SoundManager>();
    sounds->playSound("Gong");
    EXPECT_EQ(EffectManager::instance().notices().back().info, "音效文件 gong 不存在");
    sounds->playSound("test_/../../x");
    EXPECT_EQ(EffectManager::instance().notices().back().info, "音效文件 test_/../../x 不存在");
    const size_t notices = EffectManager::instance().notices().size();
    // Voices are optional: a missing one adds no notice, and loadAvatarSounds still calls back, so
    // whoever waits for it can go on.
    sounds->playAvatarSound("a999_0");
    bool isReady = false;
    sounds->loadAvatarSounds(Value::record({ { "a999_0", 1 } }), [&] { isReady = true; });
    app.step();
    EXPECT_TRUE(isReady);
    EXPECT_EQ(EffectManager::instance().notices().size(), notices);
}
