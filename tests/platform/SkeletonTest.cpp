/*
 * Builds figures from a small package written as JSON and a picture painted in code, then moves
 * them by a clock that the tests advance by hand. The fixture hands the package and the atlas to a
 * factory, builds one figure, adds it to the clock and notes its completions; the tests start
 * actions, let time pass and compare joints, bounds, colours and events. The last tests do without
 * the fixture and give SkeletonData::read altered, damaged and oversized packages, which it must
 * refuse or survive.
 */
#include "platform/skeleton/Skeleton.h"
#include "platform/display/Quad.h"
#include "platform/display/Renderer.h"
#include "platform/display/Scheduler.h"
#include "platform/display/Stage.h"
#include "platform/skeleton/SkeletonClock.h"
#include "platform/skeleton/SkeletonFactory.h"
#include "platform/value/Amf3.h"
#include "platform/value/Compression.h"
#include "platform/value/Json.h"

#include <random>

namespace {

using testing::ElementsAre;

// "figure": a red picture of 10 x 10 at (10, 20), and a green one on an arm 40 to its right.
// "holder" has a figure for a picture. "lender" has other joints, but for the arm.
constexpr std::string_view kPackage = R"({"form": 1, "puppets": [
{"id": "figure",
 "joints": [{"id": "body", "on": -1, "rest": [10, 20]}, {"id": "arm", "on": 0, "rest": [40, 0]}, {"id": "tip", "on": 1}],
 "plates": [
    {"id": "body", "on": 0, "faces": [{"cut": "red"}, {"cut": "blue"}]},
    {"id": "arm", "on": 1, "faces": [{"cut": "green"}]}],
 "acts": [
    {"id": "walk", "span": 1, "turns": 1, "move": {"body": [[0, [0]], [1, [100]]]}},
    {"id": "idle", "span": 1, "turns": 0, "move": {"body": [[0, [0]], [1, [10]]]}},
    {"id": "twice", "span": 0.5, "turns": 2, "move": {"body": [[0, [50, 0, 0, 0, 0, 3]]]}},
    {"id": "soft", "span": 2, "turns": 1, "fade": 0.5, "move": {"body": [[0, [80, 0, 6.2831853]]]}},
    {"id": "jump", "span": 1, "turns": 1, "move": {"body": [[0, [0], "easeIn"], [1, [80]]]}},
    {"id": "look", "span": 1, "turns": 0,
     "show": {"body": [[0, 0], [0.5, 1, 1, 0.5, 0.5, 0.5]]},
     "move": {"arm": [[0, [-40]]]}, "stack": [[0.25, [1, 0]]]}]},
{"id": "holder",
 "joints": [{"id": "hand", "on": -1, "rest": [100, 0]}],
 "plates": [{"id": "held", "on": 0, "faces": [{"puppet": "figure"}, {"cut": "red"}]}],
 "acts": [{"id": "hold", "span": 1, "turns": 0}, {"id": "drop", "span": 1, "turns": 1, "show": {"held": [[0, 1]]}}]},
{"id": "lender",
 "joints": [{"id": "head", "on": -1}, {"id": "arm", "on": 0}],
 "acts": [{"id": "wave", "span": 1, "turns": 0, "move": {"head": [[0, [500]]], "arm": [[0, [0, 30]]]}}]}
]})";

// The offsets 0, 10 and 20 must agree with the loops in makeAtlas, which paint ten columns each of
// red, green and blue.
constexpr std::string_view kCuts = R"({"form": 1, "w": 32, "h": 16, "cuts":
{"red": [0, 0, 10, 10], "green": [10, 0, 10, 10], "blue": [20, 0, 6, 6, 2, 2, 10, 10]}})";

Ref<SkeletonAtlas> makeAtlas()
{
    const auto picture = make<Bitmap>(32, 16);
    for (int y = 0; y < 10; ++y)
        for (int x = 0; x < 30; ++x) {
            // Of a pixel's four bytes, x / 10 picks the one to fill: at x = 25 it is 2, the blue
            // one. Byte 3 is the alpha.
            picture->row(y)[x * 4 + x / 10] = 255;
            picture->row(y)[x * 4 + 3] = 255;
        }
    return SkeletonAtlas::read(*readJson(kCuts), *Texture::fromBitmap(picture));
}

class Skeletons : public testing::Test {
protected:
    Skeletons()
    {
        factory.addData("dataA", SkeletonData::read(*readJson(kPackage)));
        factory.addAtlas("dataB", makeAtlas());
        figure = factory.build("figure", "dataA", "dataB");
        clock->add(*figure);
        figure->on(Skeleton::kComplete, [this](Event& event) { completed.push_back(event.data.toText()); });
    }

    // The body rests at x = 10 and an action's move is added to that, so a walk that goes to 100
    // ends at 110.
    double bodyX() { return figure->joint("body").x(); }

    SkeletonFactory factory;
    Ref<Skeleton> figure;
    Ref<SkeletonClock> clock = make<SkeletonClock>();
    std::vector<String> completed;
};

TEST_F(Skeletons, standInTheirRestPoseAtOnce)
{
    EXPECT_EQ(figure->bounds(nullptr), (Rect { 10, 20, 50, 10 }));
    EXPECT_EQ(figure->joint("tip").x(), 50);
    EXPECT_FALSE(figure->touchable());
    EXPECT_EQ(figure->actionName(), "");
    figure->setWidth(100);
    EXPECT_EQ(figure->scaleX(), 2);
}

TEST_F(Skeletons, showTheFirstPoseOfAnActionWithoutAClock)
{
    // Off the clock, start itself must set the pose, and at full strength: 10 + 50 = 60, then 10 +
    // 80 = 90 although "soft" has a fade. An unknown name is refused and leaves the action in
    // force alone.
    figure->leaveClock();
    EXPECT_TRUE(figure->start("twice"));
    EXPECT_EQ(bodyX(), 60);
    EXPECT_TRUE(figure->start("soft"));
    EXPECT_EQ(bodyX(), 90);
    EXPECT_FALSE(figure->start("unknown"));
    EXPECT_EQ(figure->actionName(), "soft");
}

TEST_F(Skeletons, completeOnceWhenTheLastPassEnds)
{
    // Own takes the turns from the package, Once makes one pass whatever they are: "twice" lasts 2
    // x 0.5 = 1 second or just 0.5. "idle" has 0 turns, which means endless, and isEndless says so
    // even while it runs once.
    const struct {
        const char* action;
        SkeletonRun run;
        double seconds; // Until it completes; 0: never.
        double lastX;
        bool isEndless;
    } cases[] = {
        { "walk", SkeletonRun::Own, 1, 110, false },
        { "twice", SkeletonRun::Own, 1, 60, false },
        { "twice", SkeletonRun::Once, 0.5, 60, false },
        { "idle", SkeletonRun::Once, 1, 20, true },
        { "idle", SkeletonRun::Own, 0, 10, true },
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.action);
        completed.clear();
        figure->start(each.action, each.run);
        EXPECT_EQ(figure->isEndless(), each.isEndless);
        // The completion must come on the last frame and not before, though thirty steps of 1/30
        // need not add up to exactly 1 in floating point. An endless action is watched for 300
        // frames, ten whole passes, and so is back at its start.
        const int frames = each.seconds > 0 ? static_cast<int>(std::lround(each.seconds * 30)) : 300;
        for (int frame = 1; frame < frames; ++frame)
            clock->advance(1.0 / 30);
        EXPECT_THAT(completed, ElementsAre());
        EXPECT_TRUE(figure->isPlaying());
        clock->advance(1.0 / 30);
        EXPECT_EQ(completed.size(), each.seconds > 0);
        EXPECT_EQ(figure->isPlaying(), each.seconds == 0);
        EXPECT_NEAR(bodyX(), each.lastX, 1e-3);

        figure->resume();
        clock->advance(5);
        EXPECT_EQ(completed.size(), each.seconds > 0);
        EXPECT_EQ(figure->actionName(), each.action);
    }
}

TEST_F(Skeletons, letTheCompletionHandlerDoAnything)
{
    const std::pair<const char*, std::function<void()>> cases[] = {
        { "starts it again", [this] { figure->start("walk"); } },
        { "starts another", [this] { figure->start("idle"); } },
        { "stops", [this] { figure->stop(); } },
        { "leaves the clock", [this] { figure->leaveClock(); } },
        { "disposes", [this] { figure->dispose(); } },
        { "drops the last reference", [this] { figure = nullptr; } },
        { "clears the clock", [this] { clock->clear(); } },
    };
    for (const auto& [name, handler] : cases) {
        SCOPED_TRACE(name);
        figure = factory.build("figure");
        // The listener refers to the function in the list of cases, which thus outlives a figure
        // that its own handler drops in the middle of the call.
        figure->on(Skeleton::kComplete, [&handler = handler](Event&) { handler(); });
        clock->add(*figure);
        figure->start("walk");
        // This ends the walk and runs the handler within the call. Half a second later, a walk
        // begun there stands at 10 + 50 = 60 and an idle at 10 + 5 = 15.
        clock->advance(1);
        clock->advance(0.5);
        if (figure && figure->isPlaying()) {
            EXPECT_NEAR(bodyX(), figure->actionName() == "walk" ? 60 : 15, 1e-3);
        }
    }
}

TEST_F(Skeletons, stopAndResumeWithWhatTheyHold)
{
    const auto holder = factory.build("holder");
    clock->add(*holder);
    // The hand's 100 and the body's 10 give 110, and from there the held figure walks 100 units a
    // second. It obeys the holder's stop and time scale: 0.2 seconds at 0.5 count as 0.1 and add
    // 10.
    const auto left = [&] { return holder->bounds(nullptr).x; };
    EXPECT_EQ(left(), 110); // The held figure plays its first action.
    clock->advance(0.2);
    EXPECT_NEAR(left(), 130, 1e-3);
    holder->stop();
    clock->advance(0.2);
    EXPECT_NEAR(left(), 130, 1e-3);
    holder->resume();
    holder->setTimeScale(0.5);
    clock->advance(0.2);
    EXPECT_NEAR(left(), 140, 1e-3);
    holder->setTimeScale(0);
    clock->advance(1);
    EXPECT_NEAR(left(), 140, 1e-3);

    holder->start("drop");
    EXPECT_EQ(holder->bounds(nullptr), (Rect { 100, 0, 10, 10 }));
    holder->start("hold");
    EXPECT_EQ(left(), 110) << "a face that comes up begins anew";
}

TEST_F(Skeletons, fadeInOnlyOnAClock)
{
    figure->start("soft");
    EXPECT_EQ(bodyX(), 10);
    // Half of the fade has passed, so the body is halfway from 10 to 90. The skew key is a full
    // circle; blending it plainly would show half a turn here.
    clock->advance(0.25);
    EXPECT_NEAR(bodyX(), 50, 1e-3);
    EXPECT_NEAR(figure->joint("body").skewY(), 0, 1e-3) << "a whole turn is no way to go";
    clock->advance(0.25);
    EXPECT_NEAR(bodyX(), 90, 1e-3);

    // Leaving the clock during a fade must not freeze the figure between two poses; it takes the
    // new one in full.
    figure->start("walk");
    figure->start("soft");
    figure->leaveClock();
    EXPECT_EQ(bodyX(), 90);
}

TEST_F(Skeletons, followEasingAndWeight)
{
    figure->start("jump");
    clock->advance(0.5);
    EXPECT_NEAR(bodyX(), 10 + 80 * 0.125, 1e-3);
    // Weight scales the distance from the rest pose, even above 1: at 2 the move of 50 gives 10 +
    // 100 = 110 and the scale of 3 gives 1 + 2 x 2 = 5. It works at once, without the clock, and
    // each start sets it back to 1.
    for (const auto& [weight, x, scale] :
        { std::tuple(0.0, 10.0, 1.0), { 0.5, 35.0, 2.0 }, { 2.0, 110.0, 5.0 } }) {
        figure->start("twice");
        EXPECT_EQ(figure->weight(), 1);
        figure->setWeight(weight);
        EXPECT_EQ(bodyX(), x);
        EXPECT_EQ(figure->joint("body").scaleX(), scale);
    }
}

TEST_F(Skeletons, tellTheirJointsInTheirOwnSpace)
{
    std::vector<String> names;
    for (const SkeletonJoint& joint : figure->joints())
        names.push_back(joint.name());
    EXPECT_THAT(names, ElementsAre("body", "arm", "tip"));
    EXPECT_FALSE(figure->joint("unknown"));

    SkeletonJoint arm = figure->joint("arm");
    // A joint's own scale outlasts the start of an action and passes down to the joints on it: the
    // arm goes from 10 + 40 to 10 + 2 x 40 = 90.
    figure->joint("body").setOwnScale(2, 3);
    for (const char* action : { "walk", "idle" }) {
        figure->start(action);
        EXPECT_EQ(arm.x(), 90);
        EXPECT_EQ(arm.scaleX(), 2);
        EXPECT_EQ(arm.scaleY(), 3);
    }
    // The handle does not keep its figure alive: once that is gone it turns false, reads as 0 and
    // ignores what is set.
    figure = nullptr;
    EXPECT_FALSE(arm);
    EXPECT_EQ(arm.x(), 0);
    arm.setOwnScale(2);
}

TEST_F(Skeletons, showAnyNodeInPlaceOfAPicture)
{
    const auto stage = make<Stage>();
    stage->addChild(figure);
    const auto lamp = make<Quad>(4, 4);
    std::vector<String> events;
    for (const char* type : { "added", "removed" })
        lamp->on(type, [&](Event& event) { events.push_back(event.type); });

    SkeletonJoint arm = figure->joint("arm");
    // The lamp replaces the green picture at x = 50, so the bounds end at 54 and are 44 wide.
    // Setting null later brings the green one back and takes the lamp out.
    arm.setPicture(lamp);
    EXPECT_EQ(arm.picture(), lamp.get());
    EXPECT_EQ(figure->bounds(nullptr), (Rect { 10, 20, 44, 10 }));
    figure->start("walk");
    clock->advance(0.5);
    EXPECT_NEAR(lamp->toGlobal({}).x, 100, 1e-3);

    arm.setPicture(nullptr);
    EXPECT_EQ(arm.picture(), nullptr);
    EXPECT_EQ(figure->unscaledWidth(), 50);
    EXPECT_THAT(events, ElementsAre("added", "removed"));
    stage->dispose();
}

TEST_F(Skeletons, drawFacesTintsAndOrder)
{
    const auto colorAt = [this](int x) {
        const auto picture = captureNode(*figure);
        const uint8_t* const pixel = picture ? picture->row(5) + x * 4 : nullptr;
        return pixel ? pixel[0] << 16 | pixel[1] << 8 | pixel[2] : -1;
    };
    // The seconds add up to 0, 0.25 and 0.5. At 0.25 the body comes to the top with its tint
    // halfway from 1 to 0.5: 255 x 0.75 = 191, or 0xBF. At 0.5 the blue face shows at half
    // strength, 0x80.
    const struct {
        double seconds;
        int color;
    } cases[] = { { 0, 0x00FF00 }, { 0.25, 0xBF0000 }, { 0.25, 0x000080 } };
    EXPECT_EQ(colorAt(5), 0xFF0000);
    EXPECT_EQ(colorAt(45), 0x00FF00);
    figure->start("look"); // The arm lies over the body, then below it, which then turns into another.
    for (const auto& each : cases) {
        clock->advance(each.seconds);
        EXPECT_EQ(colorAt(5), each.color);
    }
}

TEST_F(Skeletons, borrowActionsByJointNames)
{
    const auto borrower = factory.build("figure", "dataA", "dataB", "lender");
    EXPECT_THAT(borrower->actionNames(), ElementsAre("wave"));
    borrower->start("wave");
    // The figure has no joint called "head", so the 500 meant for it go nowhere; the arm matches
    // by name and moves down from 20 to 50.
    EXPECT_EQ(borrower->joint("body").x(), 10);
    EXPECT_EQ(borrower->joint("arm").y(), 50);
    EXPECT_TRUE(factory.build("figure", "unknown")->hasAction("walk"));
}

TEST_F(Skeletons, areBuiltFromWhatTheFactoryHolds)
{
    EXPECT_THAT(factory.names("dataA"), ElementsAre("figure", "holder", "lender"));
    EXPECT_FALSE(factory.build("unknown"));
    EXPECT_FALSE(factory.build("figure", "dataA", "dataA"));
    factory.removeAtlas("dataB");
    EXPECT_FALSE(factory.build("figure"));
    factory.removeData("dataA");
    EXPECT_FALSE(factory.hasData("dataA"));
    // A figure already built goes on playing after its data and atlas have left the factory.
    figure->start("walk");
    clock->advance(0.5);
    EXPECT_EQ(figure->bounds(nullptr).width, 50);
}

TEST_F(Skeletons, mayLeaveTheClockWhileItMoves)
{
    std::vector<Ref<Skeleton>> others;
    for (int i = 0; i < 40; ++i) {
        clock->add(*others.emplace_back(factory.build("figure")));
        others.back()->start("walk");
    }
    figure->start("twice");
    const auto late = factory.build("figure");
    late->start("walk");
    // This runs while the clock is moving its figures. Of 41 on it, one is disposed, one removed
    // and one dropped, which leaves 38; late, though added twice, counts once and makes 39. The
    // removed one is not moved any more and late waits for the next advance, so both stand at 10.
    figure->on(Skeleton::kComplete, [&](Event&) {
        others[0]->dispose();
        clock->remove(*others[1]);
        others[2] = nullptr;
        clock->add(*late);
        clock->add(*late);
    });
    clock->advance(1);
    EXPECT_EQ(clock->count(), 39u);
    EXPECT_EQ(others[1]->joint("body").x(), 10);
    EXPECT_EQ(others[3]->joint("body").x(), 110);
    EXPECT_EQ(late->joint("body").x(), 10);

    clock->clear();
    EXPECT_FALSE(clock->contains(*late));
}

TEST_F(Skeletons, moveByTheTimeOfThePasses)
{
    figure->start("walk");
    // The second call in a pass must add nothing: 2 x 0.25 seconds give 10 + 50 = 60, where
    // counting each call would give 110.
    for (int pass = 0; pass < 2; ++pass) {
        Scheduler::global().advance(0.25);
        clock->advanceByRealTime();
        clock->advanceByRealTime();
    }
    EXPECT_NEAR(bodyX(), 60, 1e-3);
}

// Each case puts one thing in place of another.
TEST(SkeletonPackage, refusesWhatIsMalformed)
{
    // Among the rules broken here: a joint hangs on an earlier one, so the arm at index 1 cannot
    // be on 1; indexes of joints, faces and plates must exist; key times do not run backwards; a
    // stack names no plate twice; and no puppet holds itself, directly or, as figure and holder
    // would, through another.
    const struct {
        const char *find, *put;
    } cases[] = {
        { R"("form": 1)", R"("form": 2)" },
        { R"("form": 1)", R"("form": null)" },
        { R"("on": 0, "rest": [40, 0])", R"("on": 1)" },
        { R"("on": 0, "rest": [40, 0])", R"("on": 1e300)" },
        { R"([10, 20])", R"([1e300])" },
        { R"([10, 20])", R"("10")" },
        { R"("on": 1, "faces")", R"("on": 3, "faces")" },
        { R"("on": 1, "faces")", R"("face": 1, "on": 1, "faces")" },
        { R"([0.5, 1, 1)", R"([0.5, 2, 1)" },
        { R"([0, 0], [0.5)", R"([0.6, 0], [0.5)" },
        { R"([1, 0]]])", R"([1, 2]]])" },
        { R"([1, 0]]])", R"([1, 1]]])" },
        { R"("turns": 1)", R"("turns": -1)" },
        { R"("span": 1)", R"("span": -1)" },
        { R"({"cut": "blue"})", R"({"puppet": "holder"})" },
        { R"({"cut": "blue"})", R"({"puppet": "figure"})" },
        { R"("puppets": [)", R"("puppets": [7, )" },
    };
    ASSERT_TRUE(SkeletonData::read(*readJson(kPackage)));
    for (const auto& each : cases) {
        String text(kPackage);
        const size_t place = text.find(each.find);
        ASSERT_NE(place, String::npos) << each.find;
        const auto record = readJson(text.replace(place, std::strlen(each.find), each.put));
        // The altered text must still be valid JSON, or the refusal below would say nothing about
        // SkeletonData.
        ASSERT_TRUE(record) << each.put;
        EXPECT_FALSE(SkeletonData::read(*record)) << each.find << " -> " << each.put;
    }
}

TEST(SkeletonPackage, survivesDamagedBytes)
{
    const Bytes record = *writeAmf3(*readJson(kPackage));
    ASSERT_TRUE(SkeletonData::read(deflateBytes(record)));
    // The fixed seed damages the same bytes in every run. They are damaged before they are
    // deflated, so unpacking succeeds and the reader itself meets the damage.
    std::minstd_rand random(7);
    for (int round = 0; round < 3000; ++round) {
        Bytes damaged = record;
        for (int i = 0; i < 3; ++i)
            damaged[random() % damaged.size()] = static_cast<uint8_t>(random());
        SkeletonFactory factory;
        factory.addData("data", SkeletonData::read(deflateBytes(damaged)));
        factory.addAtlas("atlas", makeAtlas());
        for (const String& name : factory.names("data"))
            if (const auto figure = factory.build(name, "data", "atlas"))
                for (const String& action : figure->actionNames()) {
                    // Nothing is compared here: whatever the reader lets through must be playable
                    // and measurable without a crash.
                    figure->start(action);
                    (void)figure->width();
                }
    }
}

// A list that is named again and again costs few bytes and much memory.
TEST(SkeletonPackage, refusesWhatGrowsBeyondMeasure)
{
    // 2000 actions that name one list of 2000 keys would unfold to 4 million keys.
    const Value keys = Value::list(), acts = Value::list();
    for (int i = 0; i < 2000; ++i)
        keys.push(Value::list({ i }));
    const Value act
        = Value::record({ { "id", "walk" }, { "span", 1 }, { "move", Value::record({ { "body", keys } }) } });
    for (int i = 0; i < 2000; ++i)
        acts.push(act);
    const Value joints = Value::list({ Value::record({ { "id", "body" }, { "on", -1 } }) });
    const Value puppet = Value::record({ { "id", "figure" }, { "joints", joints }, { "acts", acts } });
    EXPECT_FALSE(
        SkeletonData::read(Value::record({ { "form", 1 }, { "puppets", Value::list({ puppet }) } })));

    // Each of these holds the one before it thirty times.
    const Value puppets = Value::list({ Value::record({ { "id", "0" }, { "joints", joints } }) });
    // Level 6 would unfold to 30 to the sixth power, 729 million copies of puppet "0". None of
    // them holds itself, so looking for circles is not enough; the total has to be limited.
    for (int level = 1; level < 7; ++level) {
        const Value face = Value::record({ { "puppet", std::to_string(level - 1) } });
        const Value plate = Value::record(
            { { "id", "" }, { "on", 0 }, { "faces", Value::list(std::vector<Value>(30, face)) } });
        puppets.push(Value::record(
            { { "id", std::to_string(level) }, { "joints", joints }, { "plates", Value::list({ plate }) } }));
    }
    EXPECT_FALSE(SkeletonData::read(Value::record({ { "form", 1 }, { "puppets", puppets } })));
}

}
