/*
 * Builds a small symbol library in memory and checks how clips made from it show, move and play
 * their parts. The fixture packs the symbols the way the library reads them, as deflated AMF3, and
 * loads them before each test. Clips are then made by symbol name, and a frame decides which parts
 * are children at that moment. The library is shared by the whole process, so it is cleared again
 * after each test.
 */
#include "platform/native/NativeClip.h"

#include "TestNodes.h"

#include "platform/app/TestApp.h"
#include "platform/file/Library.h"
#include "platform/native/NativeLayer.h"
#include "platform/value/Amf3.h"
#include "platform/value/Compression.h"

namespace {

Value list(std::initializer_list<Value> items) { return Value::list(items); }

// The part shows from frame "from" to frame "to", both included. Each entry of "put" holds a
// frame, a placement and an alpha that apply from that frame on.
Value box(const char* name, Value from, Value to, Value put = {})
{
    return Value::record({ { "id", name }, { "from", from }, { "to", to }, { "put", put },
        { "box", list({ 100, 40, 8, 8, 8, 8, 0xCC2200, 1 }) } });
}

struct SymbolTest : testing::Test {
    SymbolTest()
    {
        // Without "from" and "to" the label shows on all the frames tested here.
        const Value label
            = Value::record({ { "id", "label" }, { "put", list({ list({ 1, list({ 10, 5 }), 0.5 }) }) },
                { "text", list({ 80, 30, "AppFont", 20, 0xFFFFFF, "center", "灯" }) } });
        const Value lamp = Value::record({ { "last", 2 }, { "parts", list({ box("on", 2, 2) }) } });
        const Value button = Value::record({ { "last", 4 },
            { "parts",
                list({ box("ground", 1, 4),
                    box("mark", 2, 3,
                        list({ list({ 2, list({ 20, 0 }), 1 }),
                            list({ 3, list({ 30, 0, 0, 0, 0, -2 }), 1 }) })),
                    label, Value::record({ { "id", "lamp" }, { "symbol", "ui.lamp" } }) }) } });
        // Contains itself twice, so building it without a limit would never finish.
        const Value itself = Value::record({ { "parts",
            list({ Value::record({ { "symbol", "itself" } }),
                Value::record({ { "symbol", "itself" } }) }) } });
        const Value symbols
            = Value::record({ { "ui.button", button }, { "ui.lamp", lamp }, { "itself", itself } });
        ResourceLibrary::instance().load(
            deflateBytes(*writeAmf3(Value::record({ { "symbols", symbols } }))), [](bool) {});
        // The symbols are used only after this step, which lets the loading come to its end.
        app.step();
    }
    ~SymbolTest() override { ResourceLibrary::instance().clear(); }

    static String names(const Container& container)
    {
        String all;
        for (const Ref<Node>& child : container.children())
            all += (all.empty() ? "" : " ") + child->name;
        return all;
    }

    TestApp app;
};

TEST_F(SymbolTest, showsThePartsOfItsFrame)
{
    const auto clip = NativeClip::make("ui.button"), other = NativeClip::make("ui.button");
    ASSERT_TRUE(clip && other);
    EXPECT_EQ(names(*clip), "ground label lamp");
    EXPECT_EQ(clip->lastFrame(), 4);
    // The part can be had while its frame is not showing and is no child yet. Frame 3 then adds
    // this same node, between "ground" and "label" as in the list of parts.
    Node* const mark = clip->part("mark");
    clip->stopAt(3);
    EXPECT_EQ(names(*clip), "ground mark label lamp");
    EXPECT_EQ(clip->childByName("mark"), mark);
    EXPECT_EQ(mark->x(), 30);
    EXPECT_EQ(mark->scaleX(), -2);
    EXPECT_EQ(names(*other), "ground label lamp");

    // What the program has moved stays where it is.
    clip->part("label")->setX(70);
    // A frame past the end is brought back to the last one, 4.
    clip->stopAt(99);
    EXPECT_EQ(clip->currentFrame(), 4);
    EXPECT_EQ(clip->part("label")->x(), 70);
    EXPECT_EQ(clip->part("label")->alpha(), 0.5);
    EXPECT_EQ(clip->part<NativeClip>("lamp")->symbolName(), "ui.lamp");
}

TEST_F(SymbolTest, playsOneFrameAtATimeOnceItIsToldTo)
{
    const auto clip = NativeClip::make("ui.button");
    NativeLayer::instance().root().addChild(clip);
    app.step();
    EXPECT_EQ(clip->currentFrame(), 1);
    std::vector<int> frames;
    // The frame number is captured by copy, as the loop variable is gone when the callback runs.
    for (const int frame : { 1, 3, 4 })
        clip->setFrameCallback(frame, [&, frame] { frames.push_back(frame); });
    clip->play();
    app.step();
    EXPECT_EQ(clip->currentFrame(), 2);
    // Playing does not pass on to a nested clip, which stays on its first frame.
    EXPECT_EQ(clip->part<NativeClip>("lamp")->currentFrame(), 1);
    for (int step = 0; step < 3; ++step)
        app.step();
    EXPECT_EQ(clip->currentFrame(), 1);
    // After frame 4 it starts over at 1. The callback of frame 1 did not run when play() was
    // called there, but only when the clip came round to it.
    EXPECT_THAT(frames, testing::ElementsAre(3, 4, 1));

    // The clip disposes of itself inside its own callback, and the stepping around it has to bear
    // that. The local reference keeps the object alive for the check.
    clip->setFrameCallback(4, [&] { clip->removeFromParent(Disposal::Dispose); });
    clip->stopAt(4);
    app.step();
    EXPECT_EQ(clip->childCount(), 0);
}

TEST_F(SymbolTest, survivesWhatALibraryMayHold)
{
    EXPECT_FALSE(NativeClip::make("nothing"));
    EXPECT_TRUE(NativeClip::make("itself"));
}

}
