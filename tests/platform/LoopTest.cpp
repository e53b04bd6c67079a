/*
 * Checks the Loop that the process shares: jobs run on workers, while their answers and what was
 * posted run inside deliver(), in the order of asking. step() first waits with settle() until the
 * open questions are answered, then delivers once, so the tests can tell one delivery from the
 * next. The clock stands at test time meanwhile.
 */
#include "platform/app/Loop.h"

#include "platform/app/Clock.h"

#include <chrono>
#include <latch>
#include <stdexcept>
#include <thread>

namespace {

struct LoopTest : testing::Test {
    LoopTest() { Clock::useTestTime(0); }
    ~LoopTest() override { Clock::useRealTime(); }

    void step()
    {
        ASSERT_TRUE(loop.settle(10'000));
        loop.deliver();
    }

    Loop& loop = Loop::instance();
    std::vector<int> seen;
};

}

TEST_F(LoopTest, deliversInTheOrderOfAskingWhateverWorkerIsFaster)
{
    // The first job cannot end before the second, so its answer is ready last and must still come
    // first. This needs two workers at once.
    std::latch secondIsDone(1);
    loop.work([&]() -> Loop::Answer {
        secondIsDone.wait();
        return [&] { seen.push_back(1); };
    });
    loop.work([&]() -> Loop::Answer {
        secondIsDone.count_down();
        return [&] { seen.push_back(2); };
    });
    // What is told stands outside that order: asked before the post, it comes after it.
    loop.tell([&] { seen.push_back(4); });
    loop.post([&] { seen.push_back(3); });
    EXPECT_TRUE(seen.empty());
    step();
    EXPECT_EQ(seen, (std::vector { 1, 2, 3, 4 }));
}

TEST_F(LoopTest, whatAnAnswerStartsComesWithTheNextDelivery)
{
    loop.post([&] {
        seen.push_back(1);
        // Left for the next delivery, so that handlers which post again cannot keep deliver() from
        // returning.
        loop.post([&] { seen.push_back(2); });
    });
    step();
    EXPECT_EQ(seen, std::vector { 1 });
    step();
    EXPECT_EQ(seen, (std::vector { 1, 2 }));
}

TEST_F(LoopTest, goesOnAfterAFailedHandler)
{
    LogCapture::begin();
    loop.post([] { throw std::runtime_error("torn"); });
    // A failure on a worker is logged like one in a handler, and what was asked later still
    // arrives.
    loop.work([]() -> Loop::Answer { throw std::runtime_error("worn"); });
    loop.post([&] { seen.push_back(1); });
    step();
    LogCapture::end();
    EXPECT_EQ(seen, std::vector { 1 });
    EXPECT_THAT(
        String(LogCapture::text()), testing::AllOf(testing::HasSubstr("torn"), testing::HasSubstr("worn")));
}

TEST_F(LoopTest, cancelledWorkIsSilentEvenWhenItWasDone)
{
    const auto job = loop.work([&]() -> Loop::Answer { return [&] { seen.push_back(1); }; });
    ASSERT_TRUE(loop.settle(10'000));
    // Cancelled between the finished work and its delivery, which is the last moment when it can
    // help.
    job->cancel();
    loop.deliver();
    EXPECT_TRUE(seen.empty());
    EXPECT_EQ(loop.openTickets(), 0u);
}

TEST_F(LoopTest, waitsForOpenQuestionsButNotForThoseHeldBack)
{
    const auto held = loop.ask();
    // An open question lets settle() run into its time limit. Held back, it no longer counts.
    EXPECT_FALSE(loop.settle(1));
    loop.holdBack(held, true);
    step();
    std::thread other([&] {
        // A notice leaves the question open, and the answer closes it. The thread may come before
        // or after the hold is lifted; both must end in the same order.
        loop.notice(held, [&] { seen.push_back(1); });
        loop.answer(held, [&] { seen.push_back(2); });
    });
    loop.holdBack(held, false);
    step();
    other.join();
    EXPECT_EQ(seen, (std::vector { 1, 2 }));
}

TEST_F(LoopTest, anAnswerEndsTheWaiting)
{
    // Real time, since the test clock stands still. The wait must end with the answer, long before
    // its minute is over.
    const auto before = std::chrono::steady_clock::now();
    loop.work([&]() -> Loop::Answer { return [&] { seen.push_back(1); }; });
    loop.wait(60'000);
    loop.deliver();
    EXPECT_EQ(seen, std::vector { 1 });
    EXPECT_LT(std::chrono::steady_clock::now() - before, std::chrono::seconds(30));
}
