/*
 * Drives tweens, delayed calls and easings with a scheduler whose time moves when a test calls
 * advance(). The fixture's tweens move the x of one box, and heard() makes their start, repeat and
 * complete calls write words into the diary, so that a step can check the value and the order of
 * calls together. Several tests change the scheduler or dispose of nodes from inside its
 * callbacks. Delayed calls run on the same scheduler and end by handle, by owner or by count.
 */
#include "TestNodes.h"

#include "platform/app/Log.h"
#include "platform/display/Tween.h"

namespace {

class TweenTest : public testing::Test {
public:
    // Tells all calls of a tween by their names.
    TweenOptions heard(TweenOptions options = {})
    {
        // Replaces these three calls but leaves onUpdate as it was passed, so a test can add its
        // own.
        options.onStart = [this] { diary.write("start"); };
        options.onRepeat = [this] { diary.write("repeat"); };
        options.onComplete = [this] { diary.write("complete"); };
        return options;
    }
    Ref<Tween> tween(double seconds, double x, TweenOptions options = {})
    {
        return Tween::to(*node, seconds, { { "x", x } }, heard(std::move(options)), &scheduler);
    }

    Scheduler scheduler;
    const Ref<Box> node = make<Box>();
    EventDiary diary;
};

TEST_F(TweenTest, keepsItsTimes)
{
    struct Step {
        double seconds, x;
        std::string_view calls;
    };
    // The steps of a case add up. In "begun part-way" the delay of -0.1 counts as time already
    // gone, so the first 0.05 s lead to 0.15 of 0.2, which is 75. In "four passes with remainders"
    // 0.05 s fill one pass of 0.04 and leave 0.01, a quarter of the next pass: 25.
    const struct {
        std::string_view title;
        double seconds;
        TweenOptions options;
        std::vector<Step> steps;
    } cases[] {
        { "plain", 0.2, {},
            { { 0.05, 25, "start" }, { 0.1, 75, "" }, { 0.05, 100, "complete" }, { 1, 100, "" } } },
        { "delayed", 0.2, { .delay = 0.1 },
            { { 0.05, 0, "" }, { 0.05, 0, "start" }, { 0.1, 50, "" }, { 0.2, 100, "complete" } } },
        { "begun part-way", 0.2, { .delay = -0.1 }, { { 0.05, 75, "start" }, { 0.05, 100, "complete" } } },
        { "without length", 0, {}, { { 0.001, 100, "start complete" } } },
        { "below no length", -3, { .repeatCount = 3 }, { { 0.001, 100, "start repeat repeat complete" } } },
        { "there and back", 0.1, { .repeatCount = 2, .reverses = true },
            { { 0.05, 50, "start" }, { 0.1, 50, "repeat" }, { 0.05, 0, "complete" } } },
        { "there, back and there", 0.1, { .repeatCount = 3, .reverses = true },
            { { 0.25, 50, "start repeat repeat" }, { 0.05, 100, "complete" } } },
        { "four passes with remainders", 0.04, { .repeatCount = 4 },
            { { 0.05, 25, "start repeat" }, { 0.05, 50, "repeat" }, { 0.05, 75, "repeat" },
                { 0.01, 100, "complete" } } },
        { "at the very end of a pass", 0.1, { .repeatCount = 0 },
            { { 0.1, 100, "start repeat" }, { 0.05, 50, "" }, { 0.05, 100, "repeat" } } },
        { "endless without length", 0, { .repeatCount = 0 },
            { { 1, 100, "start repeat" }, { 1, 100, "repeat" } } },
    };
    for (const auto& [title, seconds, options, steps] : cases) {
        SCOPED_TRACE(title);
        node->setX(0);
        const auto moved = tween(seconds, 100, options);
        // Total time is the delay and one pass without the repeats: 0.04 for the case of four
        // passes, not 0.16.
        EXPECT_DOUBLE_EQ(moved->totalTime(), options.delay + seconds);
        // A step that ends exactly with a pass shows the end value, 100, and not the start of the
        // next pass. An endless tween without length makes one pass per advance, as otherwise
        // advance() could not return.
        for (const Step& step : steps) {
            scheduler.advance(step.seconds);
            EXPECT_NEAR(node->x(), step.x, 1e-6);
            EXPECT_EQ(diary.take(), step.calls);
        }
        // Endless tweens would go on moving the same box in the next case.
        scheduler.clear();
    }
}

TEST_F(TweenTest, tellsEasedProgressAndExactEnds)
{
    std::vector<double> progress;
    TweenOptions options { .easing = "easeIn", .repeatCount = 2, .reverses = true };
    options.onUpdate = [&](double value) {
        progress.push_back(value);
        diary.write("update");
    };
    const auto moved = tween(1, 0.1 + 0.2, std::move(options));
    // easeIn is the cube of the time: 0.5 * 0.5 * 0.5 = 0.125. The second advance is split where
    // the pass ends, so it tells exactly 1.0, then the repeat, then 0.125 again half-way back.
    scheduler.advance(0.5);
    scheduler.advance(1); // The end of the first pass, and half-way back.
    EXPECT_EQ(progress, (std::vector { 0.125, 1.0, 0.125 }));
    EXPECT_EQ(moved->progress(), 0.125);
    EXPECT_EQ(diary.take(), "start update update repeat update");
    scheduler.advance(0.5);
    EXPECT_EQ(node->x(), 0);
    EXPECT_EQ(diary.take(), "update complete");
}

TEST_F(TweenTest, readsStartValuesWhenTheDelayHasPassed)
{
    tween(0.1, 10);
    tween(0.1, 30, { .delay = 0.1 });
    tween(0.1, 0, { .delay = 0.2 });
    // The second tween sets out from 10, where the first one ended, and is at 20 half-way. Had it
    // read x when it was made, it would run from 0 and stand at 15. The third runs from 30 to 0.
    for (const double x : { 5, 10, 20, 30, 15, 0 }) {
        scheduler.advance(0.05);
        EXPECT_NEAR(node->x(), x, 1e-6);
    }
    EXPECT_EQ(scheduler.count(), 0u);
}

TEST_F(TweenTest, letsTheLaterTweenWin)
{
    tween(1, 10);
    tween(1, -10);
    scheduler.advance(0.5);
    // Half-way from 5 to -10 is 5 - 7.5 = -2.5.
    EXPECT_EQ(node->x(), -5 + 2.5); // Its start value is what the first one had just set.
    scheduler.advance(0.5);
    EXPECT_EQ(node->x(), -10);
}

TEST_F(TweenTest, movesRecordsAndClipsAndNamesWhatItCannotMove)
{
    const Value record = Value::record({ { "gold", 100 } });
    Tween::to(record, 1, { { "gold", 200.0 }, { "new", 4.0 } }, {}, &scheduler);
    const auto clip = make<ClipRect>(0, 0, 100, 10);
    Tween::to(*clip, 1, { { "width", 0.0 } }, {}, &scheduler);
    // Both complaints come while the tween is being made, so the text is read before any time
    // passes. The known field still moves: scale goes from 1 to 3 and stands at 2 after half the
    // time.
    LogCapture::begin();
    Tween::to(*node, 1, { { "wings", 2.0 }, { "scale", 3.0 } }, { .easing = "swoosh" }, &scheduler);
    EXPECT_THAT(
        LogCapture::text(), testing::AllOf(testing::HasSubstr("wings"), testing::HasSubstr("swoosh")));
    LogCapture::end();
    scheduler.advance(0.5);
    EXPECT_EQ(record["gold"], 150);
    EXPECT_EQ(clip->width, 50);
    EXPECT_EQ(node->scaleY(), 2);
    scheduler.advance(0.5);
    EXPECT_EQ(record["new"], 4);
}

TEST_F(TweenTest, movesByHand)
{
    const auto moved = Tween::unscheduled(*node, 1, { { "x", 10.0 } }, heard());
    EXPECT_TRUE(moved->isLive());
    // By hand, the result of advance() tells whether the tween goes on: true half-way, false on
    // the step that completes it.
    EXPECT_TRUE(moved->advance(0.5));
    EXPECT_EQ(node->x(), 5);
    EXPECT_FALSE(moved->advance(0.5));
    EXPECT_FALSE(moved->isLive());
    EXPECT_EQ(diary.take(), "start complete");
}

TEST_F(TweenTest, keepsItsTargetAliveOnlyWhileItRuns)
{
    const size_t liveBefore = Node::liveCount();
    // Nobody else holds the box after this statement, so the live count shows that the tween does.
    // remove() lets the box go even though the handle to the tween stays.
    const auto moved = Tween::to(*make<Box>(), 1, { { "x", 10.0 } }, {}, &scheduler);
    scheduler.advance(0.5);
    EXPECT_EQ(Node::liveCount(), liveBefore + 1);
    scheduler.remove(*moved);
    EXPECT_EQ(Node::liveCount(), liveBefore);
    scheduler.add(moved); // Nothing left to move.
    scheduler.advance(1);
    EXPECT_EQ(scheduler.count(), 0u);
}

TEST_F(TweenTest, goesOnWhenItIsAddedAgain)
{
    const auto moved = tween(1, 10);
    scheduler.advance(0.5);
    scheduler.remove(*moved);
    EXPECT_FALSE(scheduler.hasTarget(*node));
    scheduler.advance(0.5);
    // Time spent off the scheduler does not count, and adding twice is the same as adding once:
    // 0.5 + 0.25 of the way to 10 is 7.5.
    scheduler.add(moved);
    scheduler.add(moved);
    EXPECT_EQ(scheduler.count(), 1u);
    scheduler.advance(0.25);
    EXPECT_EQ(node->x(), 7.5);
    EXPECT_TRUE(scheduler.hasTarget(*node));
}

// Callbacks that change the scheduler which is just calling them.
TEST_F(TweenTest, letsCallbacksChangeTheScheduler)
{
    const struct {
        std::string_view title;
        void (*callback)(TweenTest&);
        std::string_view calls; // During that advance and during the next one.
    } cases[] {
        { "removes all of the target", [](TweenTest& test) { removeTweensOf(*test.node); }, "start | " },
        { "empties it and adds",
            [](TweenTest& test) {
                test.scheduler.clear();
                delayedCall(0, [&test] { test.diary.write("added"); }, { .scheduler = &test.scheduler });
            },
            "start | added" },
        { "adds", [](TweenTest& test) { test.tween(0, 1); },
            "start complete start complete | start complete" },
        { "advances again",
            [](TweenTest& test) {
                // The name marks that the nested advance has been made, since that advance may
                // come back to this callback.
                if (test.node->name.empty()) {
                    test.node->name = "once";
                    test.scheduler.advance(1);
                }
            },
            "start complete start complete | " },
    };
    for (const auto& entry : cases) {
        node->name.clear();
        TweenOptions options = heard();
        // The first tween alone calls back; the one added behind it shows what happens to a
        // bystander. After removeTweensOf() neither completes and the second does not even start.
        // What a callback adds waits for the next advance, hence "start | added".
        options.onUpdate = [&](double) { entry.callback(*this); };
        Tween::to(*node, 1, { { "x", 10.0 } }, std::move(options), &scheduler);
        tween(1, 5);
        scheduler.advance(1);
        diary.write("|");
        scheduler.advance(1);
        const String calls = diary.take();
        // A text that ends with the bar gets a blank, to match the way the cases write an empty
        // second half.
        EXPECT_EQ(calls + (calls.ends_with('|') ? " " : ""), entry.calls) << entry.title;
        scheduler.clear();
    }
}

TEST_F(TweenTest, isOffTheSchedulerWhenItCompletes)
{
    TweenOptions options;
    options.onComplete = [this] {
        EXPECT_FALSE(scheduler.hasTarget(*node));
        EXPECT_EQ(node->x(), 10);
        tween(1, 0);
    };
    Tween::to(*node, 1, { { "x", 10.0 } }, std::move(options), &scheduler);
    // The tween added in the callback gets nothing of the 4 s left over: x is still 10 after this
    // advance, and half-way to 0 only after the next 0.5 s.
    scheduler.advance(5);
    EXPECT_EQ(node->x(), 10);
    scheduler.advance(0.5);
    EXPECT_EQ(node->x(), 5);
}

TEST_F(TweenTest, goesOnAfterACallbackThatThrows)
{
    // The exception must stay inside advance(): if it got out, the test would fail and the tween
    // behind would not move.
    delayedCall(0.1, [] { throw std::runtime_error("from a test"); }, { .scheduler = &scheduler });
    tween(0.1, 10);
    scheduler.advance(0.1);
    EXPECT_EQ(node->x(), 10);
}

// Nodes that dispose themselves, their parent and each other in their own callbacks.
TEST_F(TweenTest, survivesNodesThatGoInTheirOwnCallbacks)
{
    const size_t liveBefore = Node::liveCount();
    {
        const auto stage = make<Stage>();
        auto parent = makeGroup("parent");
        stage->addChild(parent);
        // Plain pointers, so that this list keeps no box alive.
        std::vector<Node*> boxes;
        for (int i = 0; i < 6; ++i) {
            const auto box = make<Box>();
            boxes.push_back(box.get());
            parent->addChild(box);
        }
        const auto goes = [&](Node* who, Node* whose, double seconds) {
            TweenOptions options;
            options.onComplete = [this, who] {
                diary.write("gone");
                who->removeFromParent(Disposal::Dispose);
            };
            Tween::to(*whose, seconds, { { "alpha", 0.0 } }, std::move(options), &scheduler);
        };
        goes(boxes[0], boxes[0], 0.1);
        // Crossed over: the tween on box 2 disposes of box 1, whose own tween then ends without
        // its call. Together with box 0 that makes two "gone". Box 3 goes in its delayed call,
        // which writes nothing.
        goes(boxes[1], boxes[2], 0.1);
        goes(boxes[2], boxes[1], 0.1); // Went with the one before.
        delayedCall(0.1, [&] { boxes[3]->removeFromParent(Disposal::Dispose); },
            { .repeatCount = 0, .owner = boxes[3], .scheduler = &scheduler });
        // The end of the tween on box 4 takes the parent away, and box 5 with it, so the tween on
        // box 5 stays silent and one "gone" is all.
        goes(parent.get(), boxes[4], 0.2);
        goes(boxes[5], boxes[5], 0.2);
        parent = nullptr;
        scheduler.advance(0.1);
        EXPECT_EQ(diary.take(), "gone gone");
        scheduler.advance(0.1);
        EXPECT_EQ(diary.take(), "gone");
        EXPECT_EQ(scheduler.count(), 0u);
        EXPECT_EQ(stage->childCount(), 0);
    }
    EXPECT_EQ(Node::liveCount(), liveBefore);
}

TEST(DelayedCall, comesInTime)
{
    const struct {
        std::string_view title;
        double seconds;
        int repeatCount;
        double step;
        int steps, calls;
    } cases[] {
        { "missed by less than a microsecond", 0.3, 1, 1.0 / 30, 9, 1 },
        { "not yet", 0.3, 1, 1.0 / 30, 8, 0 },
        { "faster than the frames", 0.02, 0, 1.0 / 30, 30, 50 },
        { "slower than the frames", 1.0 / 30, 0, 1.0 / 60, 120, 60 },
        { "a few times", 0.02, 3, 1, 5, 3 },
        { "without length", 0, 0, 0.5, 4, 4 },
        { "a few times without length", 0, 3, 0.5, 4, 3 },
    };
    // Nine steps of 1/30 s may add up to slightly less than 0.3, and the call must come all the
    // same; eight steps reach 0.267 and bring none. With a call every 0.02 s, 30 steps make one
    // second and 50 calls, so a single advance can make several.
    for (const auto& [title, seconds, repeatCount, step, steps, calls] : cases) {
        Scheduler scheduler;
        int count = 0;
        const auto call
            = delayedCall(seconds, [&] { ++count; }, { .repeatCount = repeatCount, .scheduler = &scheduler });
        // An advance by nothing makes no call: the endless case without length counts 4 for its 4
        // steps.
        scheduler.advance(0);
        for (int i = 0; i < steps; ++i)
            scheduler.advance(step);
        EXPECT_EQ(count, calls) << title;
        EXPECT_EQ(call->isLive(), repeatCount == 0 || calls == 0) << title;
    }
}

TEST(DelayedCall, endsWithItsOwnerOrByHandle)
{
    Scheduler scheduler;
    int count = 0;
    const auto add = [&](Object* owner) {
        return delayedCall(
            0.1, [&] { ++count; }, { .repeatCount = 0, .owner = owner, .scheduler = &scheduler });
    };
    auto dead = make<Box>();
    const auto tidied = make<Box>();
    add(dead.get());
    add(tidied.get());
    const auto handle = add(nullptr);
    // A call does not keep its owner alive, so this frees the box and ends the call.
    // removeTweensOf() reaches the second call without being given the scheduler, and the third,
    // which has no owner, ends by its handle.
    dead = nullptr;
    removeTweensOf(*tidied);
    handle->cancel();
    scheduler.advance(1);
    EXPECT_EQ(count, 0);
    EXPECT_EQ(scheduler.count(), 0u);
}

TEST(DelayedCall, takesWhatItsClosureOwnsAlongWhenAllAreCleared)
{
    struct Owner : Object {
        Scope calls;
    };
    Scheduler scheduler;
    auto owner = make<Owner>();
    // After the test drops its own handle, this closure is the last holder of the owner, whose
    // scope holds calls 10 to 39. clear() therefore frees the owner, and the scope with it, in the
    // middle of its own work.
    delayedCall(1, [owner] { owner->calls.cancelAll(); }, { .scheduler = &scheduler });
    for (int i = 0; i < 40; ++i) {
        const auto call = delayedCall(1, [] {}, { .scheduler = &scheduler });
        if (i >= 10)
            owner->calls.own(call);
    }
    owner = nullptr;
    scheduler.clear();
    EXPECT_EQ(scheduler.count(), 0u);
}

TEST(Easing, isFoundInBothSpellings)
{
    const struct {
        std::string_view name;
        double quarter, threeQuarters;
    } cases[] {
        { "linear", 0.25, 0.75 },
        { "easeIn", 0.015625, 0.421875 },
        { "EASE_OUT", 0.578125, 0.984375 },
        { "easeInOut", 0.0625, 0.9375 },
        { "Ease_Out_In", 0.4375, 0.5625 },
        { "easeInQuart", 0.00390625, 0.31640625 },
        { "easeInBack", -0.0641365625, 0.1825903125 },
        { "EASE_OUT_BACK", 0.8174096875, 1.0641365625 },
        { "easeInBounce", 0.02734375, 0.52734375 },
        { "easeOutBounce", 0.47265625, 0.97265625 },
        { "easeOutElastic", 0.9116116523516815, 1.0055242717280199 },
    };
    // easeIn at 0.25 is the cube, 0.015625, and easeOut mirrors it: 1 - 0.75 cubed = 0.578125. On
    // the way a curve may leave the range from 0 to 1, as easeInBack does with -0.064, but the
    // loop below wants all 16 names to begin at 0 and end at 1.
    for (const auto& [name, quarter, threeQuarters] : cases) {
        ASSERT_TRUE(hasEasing(name)) << name;
        const Easing easing = easingByName(name);
        EXPECT_NEAR(easing(0.25), quarter, 1e-9) << name;
        EXPECT_NEAR(easing(0.75), threeQuarters, 1e-9) << name;
    }
    for (const std::string_view kind : { "", "Back", "Elastic", "Bounce" }) {
        for (const std::string_view way : { "easeIn", "easeOut", "easeInOut", "easeOutIn" }) {
            const String name = String(way) + String(kind);
            ASSERT_TRUE(hasEasing(name)) << name;
            const Easing easing = easingByName(name);
            EXPECT_NEAR(easing(0), 0, 1e-9) << name;
            EXPECT_NEAR(easing(1), 1, 1e-9) << name;
        }
    }
    // The whole name has to match; one letter too few or too many finds nothing.
    EXPECT_FALSE(hasEasing("easeOutBac"));
    EXPECT_FALSE(hasEasing("easeOutBacks"));
}

}
