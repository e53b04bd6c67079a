/*
 * These tests load assets from a temporary application folder and look them up by name. Content
 * goes in through put(), addresses go into an asset manager's queue, and deliver() is called until
 * the manager has finished, since results arrive just when the loop hands them over. Besides the
 * kinds of asset, they cover sheets cut from a picture, fonts that take their picture away from
 * the textures, progress despite failures, and a manager dropped while loading. The last test does
 * the same for the resource library, which is one instance shared by the program.
 */
#include "platform/file/Assets.h"
#include "TestFolders.h"
#include "ToneMp3.h"
#include "platform/app/Log.h"
#include "platform/app/Loop.h"
#include "platform/display/ImageFile.h"
#include "platform/file/Library.h"
#include "platform/file/WholeFile.h"
#include "platform/text/Fonts.h"
#include "platform/value/Amf3.h"
#include "platform/value/Compression.h"

using testing::ElementsAre;

namespace {

// Each pixel of the picture tells where it stands.
Bytes picture(int width, int height)
{
    Bitmap bitmap(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            // Red holds x and green y, cut to a byte, so a position is unambiguous up to 255. Full
            // alpha keeps the colours as they are.
            uint8_t* const pixel = bitmap.row(y) + x * 4;
            pixel[0] = static_cast<uint8_t>(x), pixel[1] = static_cast<uint8_t>(y), pixel[3] = 255;
        }
    return encodePng(bitmap);
}

struct AssetsTest : testing::Test {
    AssetsTest() { LogCapture::begin(); }
    ~AssetsTest() override { LogCapture::end(); }

    // Files land below `app` in the test's folder, which is where `app:/` addresses are looked up.
    void put(const String& path, ByteView content)
    {
        ASSERT_TRUE(writeWholeFile(folders.path() / "app" / path, content));
    }
    // First waits until the work under way has settled, then runs the callbacks that are due.
    // Without the second step a finished load would stay unnoticed.
    static void deliver()
    {
        ASSERT_TRUE(Loop::instance().settle(10'000));
        Loop::instance().deliver();
    }
    void load(std::initializer_list<const char*> addresses)
    {
        for (const char* address : addresses)
            assets->enqueue(address);
        assets->loadQueue([](double) {});
        // One delivery may not be enough, since what arrives can lead to further loading, as a
        // sheet does to its picture.
        while (assets->isLoading())
            deliver();
    }

    TestFolders folders;
    const Ref<AssetManager> assets = make<AssetManager>();
};

TEST_F(AssetsTest, findsAssetsOfEachKindByName)
{
    put("a/hero.png", picture(4, 3));
    put("a/Bell.mp3", kToneMp3);
    put("a/fire.xml", bytesOf("<emitter maxp='20'/>"));
    // The name is that of the file without folder, ending and query: hero.png?7 is found as
    // `hero`. Capitals count, so `bell` does not find Bell.
    load({ "app:/a/hero.png?7", "app:/a/Bell.mp3", "app:/a/fire.xml" });
    ASSERT_TRUE(assets->texture("hero"));
    EXPECT_EQ(assets->texture("hero")->width(), 4);
    ASSERT_TRUE(assets->sound("Bell"));
    EXPECT_FALSE(assets->hasSound("bell"));
    ASSERT_TRUE(assets->xml("fire"));
    EXPECT_EQ(assets->xml("fire")->attribute("maxp"), "20");

    put("b/hero.png", picture(9, 3));
    // A second asset of the same name takes the place of the first, here seen by its width.
    load({ "app:/b/hero.png" });
    EXPECT_EQ(assets->texture("hero")->width(), 9);
    assets->removeTexture("hero");
    EXPECT_FALSE(assets->hasTexture("hero"));
}

TEST_F(AssetsTest, cutsSheetsWhereverTheirPictureStandsInTheQueue)
{
    put("t/ui.png", picture(20, 10));
    // The cut `outside` would reach to 18 + 6 = 24 in a picture 20 wide and must be left out. The
    // frames are listed in the wrong order on purpose for the lookup by prefix below.
    put("t/ui.xml",
        bytesOf("<sheet image='ui.png'>"
                "<cut name='walk0002' x='5' y='2' w='6' h='4'/>"
                "<cut name='walk0001' x='0' y='0' w='5' h='5' trimX='2' trimY='3' fullW='10' fullH='12'/>"
                "<cut name='outside' x='18' y='0' w='6' h='4'/></sheet>"));
    put("t/other.png", picture(2, 2));
    const std::vector<std::vector<const char*>> queues {
        { "app:/t/ui.png", "app:/t/ui.xml", "app:/t/ui.png", "app:/t/other.png" },
        { "app:/t/other.png", "app:/t/ui.xml", "app:/t/ui.png" },
        { "app:/t/ui.xml", "app:/t/other.png" }, // The picture is found all the same.
    };
    for (const auto& queue : queues) {
        const auto fresh = make<AssetManager>();
        for (const char* address : queue)
            fresh->enqueue(address);
        fresh->loadQueue([](double) {});
        while (fresh->isLoading())
            deliver();
        // The whole picture is not kept as a texture called `ui`; just its cuts have names.
        EXPECT_THAT(fresh->textureNames(), ElementsAre("other", "walk0001", "walk0002"));
        const auto walk = fresh->textures("walk");
        // The frames come sorted by name, so walk[0] is walk0001 with its trim and full size,
        // although the sheet names walk0002 first.
        ASSERT_EQ(walk.size(), 2u);
        EXPECT_EQ(walk[0]->width(), 10);
        EXPECT_EQ(walk[0]->storedOffset().y, 3);
        EXPECT_EQ(walk[1]->region().x, 5);
        // Both frames are views of one page, not pictures of their own.
        EXPECT_EQ(&walk[0]->page(), &walk[1]->page());
    }
}

TEST_F(AssetsTest, registersBitmapFonts)
{
    put("f/digits.xml",
        bytesOf("<glyphs name='Red' image='digits.png' size='20'>"
                "<glyph c='1' x='3' y='0' w='5' h='9' step='6'/></glyphs>"));
    put("f/digits.png", picture(30, 10));
    load({ "app:/f/digits.png", "app:/f/digits.xml" });
    ASSERT_TRUE(Fonts::has("Red"));
    EXPECT_EQ(Fonts::family("Red").bitmap->picture().width(), 30);
    // The picture now belongs to the font and is no longer offered as a texture.
    EXPECT_FALSE(assets->hasTexture("digits"));
    // Fonts are registered for the whole program and would otherwise outlast this test.
    Fonts::remove("Red");
}

TEST_F(AssetsTest, progressEndsWithOneWhateverFails)
{
    put("good.png", picture(2, 2));
    put("bad.png", bytesOf("no picture"));
    std::vector<double> progress;
    bool wasLoadingAtTheEnd = true;
    int nextLoads = 0;
    for (const char* address : { "app:/good.png", "app:/bad.png", "app:/missing.mp3", "app:/../x.png" })
        assets->enqueue(address);
    assets->loadQueue([&](double done) {
        progress.push_back(done);
        // Enqueued in the middle of a load, this waits for the next one: progress still goes in
        // quarters, for the four addresses queued at first.
        assets->enqueue("app:/bad.png");
        if (done < 1)
            return;
        // By the last report the manager must already count as idle, so that the callback can
        // start the next load at once, as it does below.
        wasLoadingAtTheEnd = assets->isLoading();
        assets->loadQueue([&](double) { ++nextLoads; });
    });
    // loadQueue() reports nothing before it returns; even a bad address is told later, by the
    // loop.
    EXPECT_TRUE(progress.empty());
    while (nextLoads == 0)
        deliver();
    EXPECT_THAT(progress, ElementsAre(0.25, 0.5, 0.75, 1));
    EXPECT_FALSE(wasLoadingAtTheEnd);

    std::vector<double> ofNothing;
    assets->loadQueue([&](double done) { ofNothing.push_back(done); });
    // An empty queue is a load as well: it stays under way until the loop delivers, then reports 1
    // a single time.
    EXPECT_TRUE(assets->isLoading());
    deliver();
    EXPECT_THAT(ofNothing, ElementsAre(1));
}

TEST_F(AssetsTest, dropsALoadWithItsManager)
{
    put("good.png", picture(2, 2));
    auto manager = make<AssetManager>();
    manager->enqueue("app:/good.png");
    // The callback must never run, because the load goes with the last reference to its manager,
    // before anything is delivered.
    manager->loadQueue([](double) { FAIL(); });
    manager = nullptr;
    deliver();
}

TEST_F(AssetsTest, notesEachMissingNameOnce)
{
    const auto file = folders.path() / "missing";
    // Starts the notes in this file; the empty path further down ends them, so that other tests
    // leave no trace in it.
    AssetManager::recordMissing(file.string());
    EXPECT_FALSE(assets->texture("nobody"));
    EXPECT_FALSE(assets->texture("nobody"));
    EXPECT_FALSE(assets->sound("nobody"));
    AssetManager::recordMissing("");
    // The kind belongs to the note: `nobody` is written once as a texture, though asked for twice,
    // and once as a sound.
    EXPECT_EQ(textOf(*readWholeFile(file)), "texture nobody\nsound nobody\n");
}

TEST_F(AssetsTest, librariesGiveBitmapsOfTheirOwn)
{
    auto& library = ResourceLibrary::instance();
    // A library is a record in AMF3, deflated.
    const auto file = [](const Value& content) { return deflateBytes(*writeAmf3(content)); };
    const Value images = Value::record({ { "title", Value::bytes(picture(6, 5)) } });
    const Value symbols = Value::record({ { "Page", Value::record({ { "last", 3 } }) } });
    std::vector<bool> answers;
    const auto note = [&](bool isLibrary) { answers.push_back(isLibrary); };
    library.load(file(Value::record({ { "images", images }, { "symbols", symbols } })), note);
    deliver();
    library.load(
        file(Value::record({ { "fonts", Value::record({ { "App", Value::bytes({ 1 }) } }) } })), note);
    deliver();
    // Twenty equal bytes are no library. The answer is false, and what the first two loads brought
    // is still there below.
    library.load(Bytes(20, 7), note);
    deliver();
    EXPECT_THAT(answers, ElementsAre(true, true, false));
    const auto title = library.image("title");
    ASSERT_TRUE(title);
    EXPECT_EQ(title->width(), 6);
    // image() makes a new bitmap at each call, which the caller may change, while sharedImage()
    // hands out the same one again.
    EXPECT_NE(title, library.image("title"));
    EXPECT_EQ(library.sharedImage("title"), library.sharedImage("title"));
    EXPECT_FALSE(library.image("test_nothing"));
    EXPECT_EQ(library.symbol("Page")["last"], 3);
    EXPECT_EQ(library.font("App").size(), 1);
    library.clear();
}

}
