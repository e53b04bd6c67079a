/*
 * These tests write small source files into a temporary folder, run the real packing over them,
 * and check what it made. Most results are judged through the platform's own readers (the asset
 * manager, the skeleton factory, the library, the font and sound readers), so writer and reader
 * have to agree on each format. The fixture holds the folders: a test calls write() for its
 * sources, then pack(), which hands back the faults, then made() for the bytes. The last test
 * leaves makeContent() aside and drives runSteps() with steps of its own, to see which of them run
 * again.
 */
#include "pack/Plan.h"
#include "pack/Sounds.h"
#include "platform/app/TestApp.h"
#include "platform/display/ImageFile.h"
#include "platform/file/Assets.h"
#include "platform/file/Library.h"
#include "platform/file/WholeFile.h"
#include "platform/skeleton/Skeleton.h"
#include "platform/skeleton/SkeletonClock.h"
#include "platform/skeleton/SkeletonFactory.h"
#include "platform/sound/SoundFile.h"
#include "platform/text/BitmapFontReader.h"
#include "platform/text/Fonts.h"

#include <numbers>

namespace fs = std::filesystem;

namespace {

// A folder of sources, and what `pack` makes of them.
class PackTest : public testing::Test {
protected:
    PackTest()
    {
        // Both tables exist before each test, so a test adds just the sources it is about. A later
        // write to the same path replaces the table, as the figure test does with the looks.
        write("tables/looks.json", "{}");
        write("texts/zh.json", R"({"1": "灯"})");
    }
    ~PackTest() override { fs::remove_all(m_folder); }

    void write(const fs::path& path, std::string_view text)
    {
        // A failed ASSERT leaves this helper but not the test that called it, which goes on to
        // pack without the file.
        ASSERT_TRUE(writeWholeFile(folders.content / path, bytesOf(text)));
    }

    // What it prints on stderr.
    String pack()
    {
        // The capture has to begin before makeContent() and is ended by GetCapturedStderr(), so
        // pack() can be called again within one test, as the loop over the faults does.
        testing::internal::CaptureStderr();
        const bool isSound = makeContent(folders);
        const String faults = testing::internal::GetCapturedStderr();
        // Success and silence must go together: a failure without a message is as wrong here as a
        // message beside a success.
        EXPECT_EQ(isSound, faults.empty()) << faults;
        return faults;
    }

    // A missing file gives empty bytes, so a reader refuses them and the test fails at its own
    // check.
    Bytes made(const fs::path& path) { return readWholeFile(folders.app / path).value_or(Bytes()); }

private:
    static fs::path newFolder()
    {
        // mkdtemp() writes the letters it chose over the six X's, so it needs a buffer of its own
        // that can be changed, and it returns that same buffer. The returned path copies the text
        // before the buffer goes.
        String pattern = (fs::temp_directory_path() / "pack-XXXXXX").string();
        return mkdtemp(pattern.data());
    }
    // Stays above `folders`, whose paths are built from it: members are initialised in the order
    // they are declared.
    const fs::path m_folder = newFolder();

protected:
    const PackFolders folders { m_folder / "content", m_folder / "app", m_folder / "cache" };
};

String drawing(const char* box, const char* content)
{
    return String("<svg xmlns='http://www.w3.org/2000/svg' viewBox='") + box + "'>\n" + content + "\n</svg>";
}

// The square lies around the origin and is red unless a look gives `robe` another colour.
const String kSquare
    = drawing("-4 -4 8 8", "<rect x='-4' y='-4' width='8' height='8' fill='var(--robe, #ff0000)'/>");

// The figure test takes its numbers from here: the arm is 50 above the body, `stand` brings it to
// 40 degrees after half a second, and the lamp hangs from the arm and is named under `plumb`.
constexpr std::string_view kRig = R"({
    "joints": {"body": ["", 0, 0], "arm": ["body", 10, -50, 30], "lamp": ["arm", 0, 20]},
    "plumb": ["lamp"],
    "plates": {"arm": {"on": "arm", "picture": "sleeve/*"}, "lamp": {"on": "lamp", "picture": "lamp/*"}},
    "parts": {"sleeve": "plain", "lamp": "round"},
    "portrait": {"pose": {}, "head": ["body", 0, 0, 80], "whole": ["body", 0, 0, 80, 80]},
    "acts": {"stand": {"seconds": 1, "loop": true, "poses": [[0, {}], [0.5, {"arm": 40}]]}}
})";

}

TEST_F(PackTest, texturesMeasureUnitsAndKeepTheirTrim)
{
    write("art/ui/badge.svg",
        drawing("0 0 40 20", "<rect x='10' y='5' width='8' height='6' fill='var(--ink, #00ff00)'/>"));
    // badge2 has no drawing of its own. It is badge again with `ink` replaced, so both must have
    // the same measures and differ in colour.
    write("art/ui/sheet.json", R"({"also": {"badge2": {"from": "badge", "colours": {"ink": "#0000ff"}}}})");
    ASSERT_EQ(pack(), "");

    // The packed folder becomes the application's folder, so that `app:/` addresses lead to what
    // pack() has just made.
    TestApp app({ .application = folders.app });
    const auto assets = make<AssetManager>();
    assets->enqueue("app:/assets/texture/ui.xml");
    assets->loadQueue([](double) {});
    ASSERT_TRUE(app.runUntil([&] { return !assets->isLoading(); }));
    // The number is the place of the colour's byte in a pixel of red, green, blue and alpha: 1 is
    // the green the drawing falls back on, 2 the blue from the sheet.
    for (const auto& [name, colour] : { std::pair("badge", 1), { "badge2", 2 } }) {
        const auto texture = assets->texture(name);
        ASSERT_TRUE(texture);
        EXPECT_EQ(texture->width(), 40);
        EXPECT_EQ(texture->height(), 20);
        // The rectangle has two pixels for each unit; one clear pixel around it smooths its edge.
        EXPECT_EQ(texture->storedOffset().x, 9.5);
        // 8 units are 16 pixels, and 18 with a clear one on either side, which makes 9 units. The
        // offset follows in the same way: 10 units less half a unit is 9.5.
        EXPECT_EQ(texture->storedWidth(), 9);
        const Rect& region = texture->region();
        // The region is counted in pixels of the page, at four bytes each. The middle is looked at
        // because the smoothed edge would not have the full colour.
        const uint8_t* const middle
            = texture->page().bitmap->row(static_cast<int>(region.y + region.height / 2))
            + static_cast<int>(region.x + region.width / 2) * 4;
        EXPECT_EQ(middle[colour], 255);
        EXPECT_EQ(middle[3], 255);
    }
}

TEST_F(PackTest, figuresStandOnTheirRigInTheColoursOfTheirLooks)
{
    write("tables/looks.json", R"({"A1": {"robe": ["#0000ff"]}, "A2": {}})");
    write("figures/figures.json", R"({"A1": {"size": 2, "shape": {"body": {"tall": 1.5}}}})");
    write("figures/rigs/human.json", kRig);
    write("figures/portrait.svg", drawing("0 0 86 86", "<rect width='86' height='86'/>"));
    write("figures/parts/sleeve/plain.svg", kSquare);
    write("figures/parts/lamp/round.svg", kSquare);
    ASSERT_EQ(pack(), "");

    const auto image = decodeImage(made("assets/bone/A1/texture.png"));
    ASSERT_TRUE(image.isValid());
    const auto texture
        = Texture::fromBitmap(make<Bitmap>(image.width, image.height, image.premultipliedPixels));
    // Byte 6 is the third byte of the second pixel (4 + 2). With the fallback red of the square it
    // would not be 255.
    EXPECT_EQ(texture->page().bitmap->row(1)[6], 255); // Blue.
    SkeletonFactory factory;
    factory.addData("A1", SkeletonData::read(made("assets/bone/A1/skeleton.amf3")));
    factory.addAtlas("A1", SkeletonAtlas::read(made("assets/bone/A1/texture.amf3"), *texture));
    const auto figure = factory.build("A1", "A1", "A1");
    ASSERT_TRUE(figure);
    // The rig's -50 is doubled by the size and stretched by `tall`: -50 * 2 * 1.5 = -150.
    EXPECT_NEAR(figure->joint("arm").y(), -50 * 2 * 1.5, 0.01);

    // The arm swings; what hangs from it keeps hanging.
    const auto clock = make<SkeletonClock>();
    figure->start("stand");
    clock->add(*figure);
    // Read before the first advance, because the check at the end is about how far the arm has
    // turned since then and not about its angle at rest.
    const double before = figure->joint("arm").skewX();
    // Ten steps of 0.05 make the half second at which the pose reaches 40 degrees. The lamp is
    // checked at each step, since it could swing on the way and still end upright.
    for (int i = 0; i < 10; ++i) {
        clock->advance(0.05);
        EXPECT_NEAR(figure->joint("lamp").skewX(), 0, 0.03);
    }
    EXPECT_NEAR(figure->joint("arm").skewX() - before, 40 * std::numbers::pi / 180, 0.01);
    EXPECT_FALSE(made("assets/texture/portraits.xml").empty());
}

TEST_F(PackTest, librariesAndFontsAreReadByTheClient)
{
    write("libraries/main/library.json", R"({"fonts": {"GameFont": "regular"}})");
    write("libraries/main/images/ui_bm_tile.svg", kSquare);
    // The seventh entry of `box` is a colour written as text, which the client must find as the
    // number 0xFF8000.
    write("libraries/main/symbols/box.json",
        R"({"last": 2, "parts": [{"id": "a", "box": [8, 8, 0, 0, 0, 0, "#ff8000", 1]}]})");
    write("fonts/Digits.json", R"({"size": 40, "characters": "17"})");
    ASSERT_EQ(pack(), "");

    TestApp app({ .application = folders.app });
    bool isLibrary = false;
    auto& library = ResourceLibrary::instance();
    // The callback sets the flag just for a good library, so the wait below also fails when the
    // library is refused.
    const auto load = library.load(made("assets/mod/main.lib"), [&](bool isGood) { isLibrary = isGood; });
    ASSERT_TRUE(app.runUntil([&] { return isLibrary; }));
    EXPECT_EQ(library.image("ui_bm_tile")->width(), 8);
    EXPECT_EQ(library.symbol("box")["parts"].at(0)["box"].at(6).toInt(), 0xFF8000);
    EXPECT_TRUE(Fonts::add("GameFont", library.font("GameFont").bytesRef()));
    // The library is one instance for the whole program. It is emptied after the font's bytes have
    // been used, so that later tests don't find this content.
    library.clear();

    const auto digits = readBitmapFont(textOf(made("assets/font/Digits.xml")));
    ASSERT_TRUE(digits);
    ASSERT_EQ(digits->glyphs.size(), 2u);
    const auto& one = digits->glyphs.at(U'1');
    EXPECT_GT(one.height, 25); // A digit is about 0.75 of the size high, and stands on the baseline at 0.88.
    EXPECT_NEAR(one.dy + static_cast<float>(one.height), 0.88 * 40, 5);
}

TEST_F(PackTest, soundsLastAsLongAsTheirRecipeSays)
{
    write("sounds/effects/chime.json", R"({"tempo": 120, "seconds": 1.5,
        "instruments": {"bell": {"wave": "sine"}}, "tracks": [{"instrument": "bell", "notes": "A4:2 -"}]})");
    ASSERT_EQ(pack(), "");
    // The recipe asks for 1.5 seconds, which the encoded file has to keep to the millisecond, so
    // padding from the encoder would show here.
    const auto sound = readSoundFile(made("assets/audio/chime.mp3"));
    ASSERT_TRUE(sound);
    EXPECT_NEAR(sound->lengthMs, 1500, 1);

    // The note is as high as it is called: 440 Hz crosses zero 880 times a second.
    const auto samples = synthesise({ "chime",
        R"({"tempo": 60, "tail": 0, "instruments": {"a": {}}, "tracks": [{"instrument": "a", "notes": "A4"}]})" });
    // Counts changes of sign between samples two places apart, so just the even places are read.
    // It starts at 2 to have a sample before it. One note at tempo 60 lasts a second.
    int crossings = 0;
    for (size_t i = 2; i < samples.size(); i += 2)
        crossings += (samples[i] < 0) != (samples[i - 2] < 0);
    EXPECT_NEAR(crossings, 880, 2);
}

TEST_F(PackTest, unitsSayTheLinesOfTheirTemper)
{
    write("sounds/voices.json",
        R"({"tempers": {"glad": ["ha/0>3:0.2 -:0.1 yo/3:0.3", "", "m/0:0.4"], "keeper": "lo/0:0.2"},
        "voices": {"A1": {"temper": "glad", "slow": 2}, "shop": {"temper": "keeper"}}})");
    ASSERT_EQ(pack(), "");
    const auto line = readSoundFile(made("assets/sound/a1_0.mp3"));
    ASSERT_TRUE(line);
    // The sounds and the pause last 0.2 + 0.1 + 0.3 = 0.6 seconds, and `slow` doubles that to 1.2.
    EXPECT_NEAR(line->lengthMs, 1200, 1);
    EXPECT_TRUE(fs::exists(folders.app / "assets/sound/a1_2.mp3"));
    // An empty line makes no file but keeps its number, so the third line is still a1_2. A temper
    // that is one text instead of a list gives a file without a number, as for the shop.
    EXPECT_FALSE(fs::exists(folders.app / "assets/sound/a1_1.mp3"));
    EXPECT_TRUE(fs::exists(folders.app / "assets/sound/shop.mp3"));
}

TEST_F(PackTest, faultsNameFileAndLine)
{
    const struct {
        String file, text, fault;
    } cases[] {
        { "art/a/x.svg", drawing("0 0 4 4", "<rect>"), "x.svg:3: " },
        { "art/a/x.svg", drawing("0 0 4 4", "\n<rect fill='var(--no)'/>"),
            "x.svg:3: no colour is given for no" },
        { "art/a/sheet.json", "{\n\"density\": 2,\n\"also\": [}", "sheet.json:3: " },
        { "art/a/sheet.json", "{\"also\": {\n\"b\": {\"from\": \"c\"}}}", "sheet.json:2: " },
        { "effects/ui/e.json",
            "{\"joints\": {\"a\": [\"\"]},\n\"acts\": {\"play\": {\"seconds\": 1, \"poses\": [\n[0, {\"b\": "
            "10}]]}}}",
            "e.json:3: there is no joint or plate" },
        { "particles/p.xml", "<emitter maxp='3'\nspeed='4'/>", "p.xml:2: " },
        { "sounds/effects/s.json",
            "{\"instruments\": {\"a\": {}},\n\"tracks\": [{\"instrument\": \"a\", \"notes\": \"A4 H9\"}]}",
            "s.json:2: " },
        { "sounds/voices.json",
            "{\"tempers\": {\"glad\": [\"ha/1:0.2\",\n\"xa/1:0.2\"]}, \"voices\": {\"A1\": {\"temper\": "
            "\"glad\"}}}",
            "voices.json:2: " },
    };
    for (const auto& [file, text, fault] : cases) {
        write(file, text);
        EXPECT_THAT(pack(), testing::HasSubstr(fault)) << text;
        // The broken file must go before the next round, or its fault would be reported again
        // beside the next one.
        fs::remove(folders.content / file);
    }
}

TEST_F(PackTest, makesOnlyWhatHasChangedAndRemovesWhatIsGone)
{
    write("a.txt", "1");
    write("b.txt", "1");
    String log;
    // A step that copies name.txt to name and notes that it ran. The name is captured by value,
    // because the step outlives this call; the log is shared by reference.
    const auto copy = [&](const char* name) {
        return Step { name, [&log, name](Workshop& workshop) {
                         const Source source = workshop.read(String(name) + ".txt");
                         log += name;
                         workshop.write(name, bytesOf(source.text));
                     } };
    };
    const auto run = [&](const std::vector<Step>& steps) {
        log.clear();
        EXPECT_TRUE(runSteps(steps, folders));
        // Sorted, so that the result tells which steps ran and not in which order.
        std::sort(log.begin(), log.end());
        return log;
    };
    EXPECT_EQ(run({ copy("a"), copy("b") }), "ab");
    EXPECT_EQ(run({ copy("a"), copy("b") }), "");
    fs::remove(folders.app / "a"); // Somebody cleaned up.
    // The source of a is unchanged, but its output is gone, and that alone is reason enough to
    // make it again. The step for b stays idle.
    EXPECT_EQ(run({ copy("a"), copy("b") }), "a");
    // Leaving out the step for b runs nothing, yet takes away the file that b made earlier.
    EXPECT_EQ(run({ copy("a") }), "");
    EXPECT_TRUE(fs::exists(folders.app / "a"));
    EXPECT_FALSE(fs::exists(folders.app / "b"));
}
