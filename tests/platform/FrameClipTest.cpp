/*
 * Plays frame clips on a scheduler that the tests advance by hand, and checks the frame shown, the
 * completion event and how a clip leaves the scheduler. add() builds a clip, counts its
 * completions and schedules its animation, so no real time is involved.
 */
#include "platform/display/FrameClip.h"

namespace {

// Each frame is one pixel wider than the last, so a clip's width tells which frame it shows.
std::vector<Ref<Texture>> makeFrames(int count)
{
    std::vector<Ref<Texture>> frames;
    for (int i = 0; i < count; ++i)
        frames.push_back(Texture::fromColor(0xFFFFFF, 10 + i, 10));
    return frames;
}

class FrameClipTest : public testing::Test {
protected:
    Ref<FrameClip> add(int frames, int rate, bool loops)
    {
        const auto clip = make<FrameClip>(makeFrames(frames), rate);
        clip->setLoops(loops);
        clip->on(FrameClip::kComplete, [this](Event&) { ++completions; });
        scheduler->add(clip->animation());
        return clip;
    }

    const Ref<Scheduler> scheduler = make<Scheduler>();
    int completions = 0;
};

}

TEST_F(FrameClipTest, showsWholeFramesASecondAndLoops)
{
    const auto clip = add(3, 10, true);
    std::vector<int> seen;
    for (int i = 0; i < 10; ++i) {
        scheduler->advance(0.05);
        seen.push_back(clip->currentFrame());
    }
    EXPECT_THAT(seen, testing::ElementsAre(0, 1, 1, 2, 2, 0, 0, 1, 1, 2));
    EXPECT_EQ(clip->width(), 12);
    // 0.5 seconds have passed already, so this makes 100.6, or 1006 frame changes; 1006 modulo 3
    // is 1.
    scheduler->advance(100.1);
    EXPECT_EQ(clip->currentFrame(), 1);
    EXPECT_EQ(completions, 0);
}

TEST_F(FrameClipTest, completesOnceAndPlaysOnFromWhereItWasHeld)
{
    const auto clip = add(3, 10, false);
    scheduler->advance(0.1);
    clip->stop();
    scheduler->advance(1);
    EXPECT_EQ(clip->currentFrame(), 1);
    clip->play();
    scheduler->advance(0.1);
    EXPECT_EQ(clip->currentFrame(), 2);
    EXPECT_EQ(completions, 0); // The last frame is shown as long as the others.
    scheduler->advance(5);
    scheduler->advance(5);
    EXPECT_EQ(completions, 1);
    EXPECT_EQ(clip->currentFrame(), 2);
    // Playing a completed clip starts it over, unlike one that was stopped halfway.
    clip->play();
    EXPECT_EQ(clip->currentFrame(), 0);
}

TEST_F(FrameClipTest, neverCompletesWithoutFramesToChange)
{
    for (const int count : { 0, 1 }) {
        const auto clip = add(count, 0, false);
        scheduler->advance(10);
        EXPECT_EQ(clip->width(), count * 10);
    }
    EXPECT_EQ(completions, 0);
}

TEST_F(FrameClipTest, leavesItsSchedulerWhenItGoes)
{
    auto clip = add(3, 10, false);
    clip->on(
        FrameClip::kComplete, [&](Event&) { clip = nullptr; }); // The last reference, in its own callback.
    // This one loops and would never end by itself, so only dispose() can take it off the
    // scheduler.
    const auto disposed = add(3, 10, true);
    disposed->dispose();
    scheduler->advance(1);
    scheduler->advance(1);
    EXPECT_EQ(scheduler->count(), 0u);
}
