/*
 * Draws small scenes on the GPU and compares single pixels with values worked out by hand. The
 * Rendering fixture holds a stage of 64 x 64; tests fill it, often through put, take a picture
 * with shot and check it with EXPECT_PIXEL, which allows a difference of 2 per channel. Scenes
 * that need transparency or a window layout use captureNode or captureWindow instead. The Canvas
 * and ImageFile tests need no stage and read pixels or files directly, and the Painter test looks
 * at the vertices in a DrawList.
 */
#include "platform/display/Canvas.h"
#include "platform/display/Container.h"
#include "platform/display/DrawList.h"
#include "platform/display/Filter.h"
#include "platform/display/Image.h"
#include "platform/display/ImageFile.h"
#include "platform/display/Quad.h"
#include "platform/display/Renderer.h"
#include "platform/display/Slices.h"
#include "platform/display/Stage.h"

namespace {

struct Pixel {
    int red, green, blue, alpha = 255;
};

// Lets a failed EXPECT_PIXEL print both colours as numbers.
std::ostream& operator<<(std::ostream& out, const Pixel& pixel)
{
    return out << '(' << pixel.red << ", " << pixel.green << ", " << pixel.blue << ", " << pixel.alpha << ')';
}

// Rounding differs from one GPU to the next.
bool isNear(const Pixel& one, const Pixel& other)
{
    const auto isClose = [](int a, int b) { return std::abs(a - b) <= 2; };
    return isClose(one.red, other.red) && isClose(one.green, other.green) && isClose(one.blue, other.blue)
        && isClose(one.alpha, other.alpha);
}

Pixel pixelAt(const Bitmap& bitmap, int x, int y)
{
    // Four bytes a pixel, in the order red, green, blue, alpha. There is no range check, so x and
    // y must lie within the bitmap.
    const uint8_t* const pixel = bitmap.row(y) + x * 4;
    return { pixel[0], pixel[1], pixel[2], pixel[3] };
}

// EXPECT_PIXEL is given a braced list, which is no expression by itself and can't be handed on to
// EXPECT_PRED2. As the argument of this function it becomes a Pixel.
Pixel asPixel(Pixel pixel) { return pixel; }

#define EXPECT_PIXEL(bitmap, x, y, ...) EXPECT_PRED2(isNear, pixelAt(bitmap, x, y), asPixel(__VA_ARGS__))

Ref<Node> put(Container& parent, Ref<Node> node, double x = 0, double y = 0, std::string_view blend = "auto")
{
    node->setPosition(x, y);
    node->setBlend(blend);
    parent.addChild(node);
    return node;
}

class Rendering : public testing::Test {
protected:
    Ref<Bitmap> shot()
    {
        const auto bitmap = captureStage(*stage);
        EXPECT_TRUE(bitmap) << "no OpenGL ES 3 on this machine";
        // Without a picture the test has already failed above; the spare bitmap lets it run on
        // instead of following a null pointer.
        return bitmap ? bitmap : make<Bitmap>(64, 64);
    }

    Ref<Stage> stage = make<Stage>(64, 64);
};

}

TEST_F(Rendering, blendsAsTheFormulasSay)
{
    // Values over 255 are cut at the end: add at alpha 0.5 gives 64 + 240 = 304, so 255. Multiply
    // gives 128 * 128 / 255 = 64, and screen 128 + 128 - 64 = 192. A factor is not cut before
    // alpha is applied: 1 * 300 * 0.25 = 75, where cutting first would have given 64. An unknown
    // mode draws like normal.
    const struct {
        const char* blend;
        uint32_t source;
        double alpha;
        uint32_t backdrop;
        Pixel expected;
    } cases[] {
        { "auto", 0xFF8040, 1, 0x204060, { 255, 128, 64 } },
        { "normal", 0xFF8040, 0.5, 0x204060, { 144, 96, 80 } },
        { "add", 0x804020, 1, 0x204060, { 160, 128, 128 } },
        { "add", 0x804020, 0.5, 0xF04060, { 255, 96, 112 } },
        { "multiply", 0x8040FF, 1, 0x80FF60, { 64, 64, 96 } },
        { "multiply", 0x000000, 0.5, 0x80FF60, { 64, 128, 48 } },
        { "screen", 0x8040FF, 1, 0x804020, { 192, 112, 255 } },
        { "no-such-mode", 0xFF8040, 1, 0x204060, { 255, 128, 64 } },
        { "normal|0.5,0.5,0.5", 0xFF8040, 1, 0x204060, { 128, 64, 32 } },
        { "normal|300,1,1", 0x018040, 1, 0x204060, { 255, 128, 64 } },
        { "normal|300,300,300", 0x010100, 0.25, 0x000000, { 75, 75, 0 } },
        { "add|0.5,2,1", 0x804020, 1, 0x204060, { 96, 192, 128 } },
    };
    // One quad serves all the rows, so each row has to set colour, alpha and blend anew.
    const auto quad = make<Quad>(64, 64);
    stage->addChild(quad);
    for (const auto& row : cases) {
        SCOPED_TRACE(testing::Message() << row.blend << " at alpha " << row.alpha);
        stage->setColor(row.backdrop);
        quad->setColor(row.source);
        quad->setAlpha(row.alpha);
        quad->setBlend(row.blend);
        EXPECT_PIXEL(*shot(), 32, 32, row.expected);
    }
}

// A colour that fades may end a rounding error below 0.
TEST(Painter, countsANegativeColourAsNone)
{
    DrawList list;
    Painter(list).rect({ 0, 0, 8, 8 }, { -1e-7f, -0.0f, 1, 1 });
    // 0x3C00 is 1 as a half float. Red and green must come out as 0x0000: a negative zero would
    // leave its sign bit behind as 0x8000.
    EXPECT_EQ(list.vertices()->color, 0x3C00'3C00'0000'0000u); // Half floats, alpha first.
}

// Modes that look at the alpha of what is there need a ground that has some.
TEST_F(Rendering, blendsOnTransparentGround)
{
    // With both alphas at 0.5, normal ends at 0.5 + 0.5 * 0.5 = 0.75, which is 191. Erase keeps
    // half of the ground's alpha, 64, and none replaces the ground altogether. Below draws only
    // where the ground lets it through: 0.5 * 0.5 gives 64 of white, and alpha again 191.
    const struct {
        const char* blend;
        Pixel expected; // Of white at half alpha, over black at half alpha; premultiplied.
    } cases[] {
        { "normal", { 128, 128, 128, 191 } },
        { "erase", { 0, 0, 0, 64 } },
        { "none", { 128, 128, 128, 128 } },
        { "below", { 64, 64, 64, 191 } },
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.blend);
        const auto group = make<Container>();
        put(*group, make<Quad>(8, 8, 0x000000, 0.5));
        put(*group, make<Quad>(8, 8, 0xFFFFFF, 0.5), 0, 0, row.blend);
        // Captures the group by itself, since a picture of the stage is opaque and would hide the
        // alpha.
        const auto bitmap = captureNode(*group);
        ASSERT_TRUE(bitmap);
        EXPECT_PIXEL(*bitmap, 4, 4, row.expected);
    }
}

TEST_F(Rendering, multipliesFactorsDownTheTreeAndCountsEqualStringsOnce)
{
    // A string equal to the one in force above it isn't multiplied again, even with "auto" in
    // between. A plain "normal" in between ends that, so the last row gives 0.5 * 0.5, or 64. The
    // row with 300 gives 0.01 * 300 * 0.1 = 0.3, or 77, and would come out darker if the 3 in the
    // middle were cut to 1.
    const struct {
        std::vector<const char*> blends; // From the outermost container to the white rectangle.
        int expected;
    } cases[] {
        { { "normal|0.5,0.5,0.5", "auto" }, 128 },
        { { "normal|0.5,0.5,0.5", "normal" }, 128 },
        { { "normal|0.5,0.5,0.5", "normal|0.5,0.5,0.5" }, 128 },
        { { "normal|0.5,0.5,0.5", "auto", "normal|0.5,0.5,0.5" }, 128 },
        { { "normal|0.5,0.5,0.5", "normal|0.25,0.25,0.25" }, 32 },
        { { "normal|0.01,0.01,0.01", "normal|300,300,300", "normal|0.1,0.1,0.1" }, 77 },
        { { "normal|0.5,0.5,0.5", "normal", "normal|0.5,0.5,0.5" }, 64 },
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(testing::PrintToString(row.blends));
        stage->removeChildren();
        Container* parent = stage.get();
        // The last string is left for the quad, so a row with two strings makes one container.
        for (size_t i = 0; i + 1 < row.blends.size(); ++i)
            parent = static_cast<Container*>(put(*parent, make<Container>(), 0, 0, row.blends[i]).get());
        put(*parent, make<Quad>(64, 64), 0, 0, row.blends.back());
        const Pixel expected { row.expected, row.expected, row.expected };
        EXPECT_PIXEL(*shot(), 32, 32, expected);
        // Filter and mask take the container through other ways of drawing, which must arrive at
        // the same colour. The quad fills the stage, so the glow around it isn't seen.
        auto& outermost = static_cast<Container&>(*stage->childAt(0));
        outermost.setFilter(make<GlowFilter>());
        EXPECT_PIXEL(*shot(), 32, 32, expected); // Nothing is cut off on the way.
        outermost.setFilter(nullptr);
        outermost.setMask(make<Quad>(64, 64));
        EXPECT_PIXEL(*shot(), 32, 32, expected);
    }
}

TEST_F(Rendering, clipsToTheRectangleInTheContainersUnits)
{
    // A mirrored group at 64 shows 10 to 30 as 34 to 54. In the last row the quarter turn sends x,
    // y to -y, x, so the y range from -30 to -10 becomes x from 10 to 30.
    const struct {
        Rect clip;
        double x, scaleX, rotation;
        Rect seen; // In stage pixels.
    } cases[] {
        { { 10, 10, 20, 20 }, 0, 1, 0, { 10, 10, 20, 20 } },
        { { 10, 10, 1000, 1000 }, 0, 1, 0, { 10, 10, 54, 54 } },
        { { 30, 10, -20, 20 }, 0, 1, 0, { 10, 10, 20, 20 } }, // A negative width covers what is left of x.
        { { 10, 10, 20, 20 }, 64, -1, 0, { 34, 10, 20, 20 } },
        { { 5, 10, 10, 20 }, 0, 2, 0, { 10, 10, 20, 20 } },
        { { 10, 10, 0, 20 }, 0, 1, 0, {} },
        { { 10, -30, 20, 20 }, 0, 1, std::acos(0.0), { 10, 10, 20, 20 } },
    };
    const auto group = make<Container>();
    stage->addChild(group);
    // Large enough to cover the stage in all the rows, so that black can come from the clip alone.
    put(*group, make<Quad>(200, 200), -100, -100);
    for (const auto& row : cases) {
        SCOPED_TRACE(testing::PrintToString(&row - cases));
        group->setClip(make<ClipRect>(row.clip.x, row.clip.y, row.clip.width, row.clip.height));
        group->setX(row.x);
        group->setScaleX(row.scaleX);
        group->setRotation(row.rotation);
        const auto bitmap = shot();
        int wrong = 0;
        // Compares the whole stage, taking each pixel at its middle. That way an edge on a whole
        // number leaves no doubt about which side a pixel is on.
        for (int y = 0; y < 64; ++y)
            for (int x = 0; x < 64; ++x)
                wrong += (pixelAt(*bitmap, x, y).red > 0) != row.seen.contains({ x + 0.5, y + 0.5 });
        EXPECT_EQ(wrong, 0);
    }

    // The rectangle is shared, and nested clips intersect.
    const auto clip = make<ClipRect>(0, 0, 10, 64);
    group->setX(0);
    group->setScaleX(1);
    group->setRotation(0);
    group->setClip(clip);
    const auto outer = make<Container>();
    // Covers 20 to 40, while the inner clip ends at 10, so at first nothing is left to see.
    outer->setClip(make<ClipRect>(20, 0, 20, 64));
    outer->addChild(group);
    stage->addChild(outer);
    EXPECT_PIXEL(*shot(), 5, 32, { 0, 0, 0 });
    // Changes the object the group already holds. The two clips now share 20 to 30, which is why
    // 25 is white but 5 and 35 stay black.
    clip->width = 30;
    EXPECT_PIXEL(*shot(), 5, 32, { 0, 0, 0 });
    EXPECT_PIXEL(*shot(), 25, 32, { 255, 255, 255 });
    EXPECT_PIXEL(*shot(), 35, 32, { 0, 0, 0 });
}

TEST_F(Rendering, showsWhatIsUnderTheMaskOnly)
{
    const auto canvas = make<Canvas>(20, 20);
    // The circle turns out black where it is drawn below, yet it shows the red beneath it: the
    // mask works by its alpha, not by its colour.
    canvas->fillCircle({ 10, 10 }, 10, {});
    const auto mask = make<Image>(canvas->texture());
    mask->setPosition(10, 10);
    // A hidden image still serves as a mask.
    mask->setVisible(false);
    const auto group = make<Container>();
    group->setPosition(4, 4);
    put(*group, make<Quad>(60, 60, 0xFF0000));
    stage->addChild(group);

    const auto expectCircle = [&](int x, int y) {
        const auto bitmap = shot();
        EXPECT_PIXEL(*bitmap, x, y, { 255, 0, 0 });
        // 9 to the side and 9 up is 12.7 from the middle, outside the radius of 10 but inside the
        // image's square. A mask that used the plain rectangle would fail here.
        EXPECT_PIXEL(*bitmap, x - 9, y - 9, { 0, 0, 0 });
        EXPECT_PIXEL(*bitmap, x + 9, y - 9, { 0, 0, 0 });
        EXPECT_PIXEL(*bitmap, 60, 60, { 0, 0, 0 });
    };
    group->setMask(mask);
    expectCircle(24, 24); // Without a parent: in the container's space.
    mask->setVisible(true);
    stage->addChild(mask);
    expectCircle(20, 20); // At its own place, and not drawn itself.
    group->setMask(nullptr);
    // No longer a mask, the image is an ordinary child of the stage again, and its black circle
    // covers the red.
    EXPECT_PIXEL(*shot(), 20, 20, { 0, 0, 0 });
    EXPECT_PIXEL(*shot(), 60, 60, { 255, 0, 0 });
}

TEST_F(Rendering, showsTheLiveChildrenOfAFlattenedContainer)
{
    const auto group = make<Container>();
    const auto quad = make<Quad>(64, 64, 0xFF0000);
    group->addChild(quad);
    stage->addChild(group);
    group->flatten();
    EXPECT_PIXEL(*shot(), 32, 32, { 255, 0, 0 });
    // Changed after flatten on purpose: a picture frozen at that call would stay red. Tint and
    // alpha of the group then make 255 * 0.5 * 0.5 = 64.
    quad->setColor(0x00FF00);
    group->setBlend("normal|0.5,0.5,0.5");
    group->setAlpha(0.5);
    EXPECT_PIXEL(*shot(), 32, 32, { 0, 64, 0 });
}

TEST_F(Rendering, glowsLikeAnOutline)
{
    const auto quad = make<Quad>(20, 20);
    quad->setPosition(22, 22);
    quad->setFilter(make<GlowFilter>(0xFF0000, 1, 6, 6, 5));
    stage->addChild(quad);
    const auto bitmap = shot();
    EXPECT_PIXEL(*bitmap, 32, 32, { 255, 255, 255 });
    // The first column of the quad: the glow lies behind the content and doesn't colour its edge.
    EXPECT_PIXEL(*bitmap, 22, 32, { 255, 255, 255 });
    EXPECT_PIXEL(*bitmap, 21, 32, { 255, 0, 0 }); // Full colour beside the edge, nothing 6 units further out.
    EXPECT_GT(pixelAt(*bitmap, 20, 32).red, 100);
    EXPECT_LT(pixelAt(*bitmap, 17, 32).red, 60);
    EXPECT_PIXEL(*bitmap, 15, 32, { 0, 0, 0 });

    // Takes the place of the glow. Moved 10 to the right without blur, the shadow covers 32 to 52,
    // so it shows from 42 on, where the quad ends, and stops sharply before 53.
    quad->setFilter(make<ShadowFilter>(0x00FF00, 10, 0, 1, 0, 0, 1));
    const auto shadowed = shot();
    EXPECT_PIXEL(*shadowed, 40, 32, { 255, 255, 255 });
    EXPECT_PIXEL(*shadowed, 50, 32, { 0, 255, 0 });
    EXPECT_PIXEL(*shadowed, 53, 32, { 0, 0, 0 });
    EXPECT_PIXEL(*shadowed, 18, 32, { 0, 0, 0 });
}

TEST_F(Rendering, filtersColours)
{
    const auto group = make<Container>();
    put(*group, make<Quad>(32, 64, 0xFF0000));
    put(*group, make<Quad>(32, 64, 0x0000FF), 32);
    stage->addChild(group);
    const auto filter = make<ColorMatrixFilter>();
    group->setFilter(filter);
    // A new filter changes nothing until it is adjusted.
    EXPECT_PIXEL(*shot(), 10, 10, { 255, 0, 0 });
    filter->adjustSaturation(-1);
    const auto grey = shot();
    // Grey follows how bright each colour looks, not the mean of the channels: red counts 0.299,
    // or 76, and blue 0.114, or 29.
    EXPECT_PIXEL(*grey, 10, 10, { 76, 76, 76 });
    EXPECT_PIXEL(*grey, 50, 10, { 29, 29, 29 });
    filter->adjustBrightness(0.5); // After the grey.
    // Adjustments add up in the order of the calls: 76 + 127.5 makes 204. Brightened before the
    // grey, red would have been cut at 255 and come out differently.
    EXPECT_PIXEL(*shot(), 10, 10, { 204, 204, 204 });
    group->setAlpha(0.5);
    group->setBlend("normal|1,0.5,0");
    // The tint is applied to the filter's result: 204 * 0.5 = 102, then halved again for green and
    // 0 for blue. Tinted before the grey, all three channels would have come out equal.
    EXPECT_PIXEL(*shot(), 10, 10, { 102, 51, 0 }); // Tint and alpha stay in force.
    filter->reset();
    filter->adjustHue(1);
    group->setAlpha(1);
    group->setBlend("auto");
    const Pixel turned = pixelAt(*shot(), 10, 10);
    // The exact colour isn't checked, just that red, once the strongest channel, is now the
    // weakest.
    EXPECT_LT(turned.red, turned.green);
    EXPECT_LT(turned.red, turned.blue);
}

TEST_F(Rendering, keepsThePictureUnderAFilterWhileItStaysTheSame)
{
    const auto group = make<Container>();
    for (int i = 0; i < 20; ++i)
        put(*group, make<Quad>(10, 10, 0xFF0000), i);
    const auto filter = make<ColorMatrixFilter>();
    filter->cache();
    group->setFilter(filter);
    stage->addChild(group);
    // Draws one picture and tells how many quads that took, so calling it changes what the next
    // call can reuse.
    const auto countQuads = [&] {
        shot();
        return Renderer::current()->counts().quads;
    };
    countQuads();
    countQuads(); // The first time its textures were new.
    EXPECT_EQ(countQuads(), 0);
    group->setX(7);
    // Moving the group keeps the stored picture, which is simply shown elsewhere. The last child
    // now covers 26 to 36.
    EXPECT_EQ(countQuads(), 0);
    EXPECT_PIXEL(*shot(), 30, 5, { 255, 0, 0 });
    EXPECT_PIXEL(*shot(), 5, 5, { 0, 0, 0 });
    static_cast<Quad&>(*group->childAt(19)).setColor(0x00FF00);
    // One changed child makes the picture out of date, and all 20 are drawn again.
    EXPECT_EQ(countQuads(), 20);
    EXPECT_PIXEL(*shot(), 30, 5, { 0, 255, 0 });
    filter->adjustSaturation(-1);
    // No child changed this time, but the new grey must show all the same: 255 * 0.587 = 150.
    EXPECT_PIXEL(*shot(), 30, 5, { 150, 150, 150 });
}

TEST_F(Rendering, stretchesOnlyTheMiddleOfSlices)
{
    // Red, green, blue columns of 10; the placeholder is smaller than the cuts made for the real picture.
    const auto canvas = make<Canvas>(30, 10);
    canvas->fillRect({ 0, 0, 10, 10 }, { 0xFF0000 });
    canvas->fillRect({ 10, 0, 10, 10 }, { 0x00FF00 });
    canvas->fillRect({ 20, 0, 10, 10 }, { 0x0000FF });
    const auto three = make<ThreeSlice>(make<ThreeSliceTextures>(canvas->texture(), 10, 10));
    // The two ends keep their 10 units and the middle takes the other 40, so green runs from 10 to
    // 50. Scaling the whole picture would make red reach to 20 and fail at 12.
    three->setWidth(60);
    // For slices the width is a size of its own and isn't turned into a scale.
    EXPECT_EQ(three->scaleX(), 1);
    stage->addChild(three);
    const auto bitmap = shot();
    EXPECT_PIXEL(*bitmap, 8, 5, { 255, 0, 0 });
    EXPECT_PIXEL(*bitmap, 12, 5, { 0, 255, 0 });
    EXPECT_PIXEL(*bitmap, 47, 5, { 0, 255, 0 });
    EXPECT_PIXEL(*bitmap, 52, 5, { 0, 0, 255 });
    stage->removeChildren();

    // The middle starts at 65, 55, which is already below the placeholder's height of 30. Such
    // cuts must still give textures that can be drawn.
    const auto placeholder = make<NineSlice>(
        make<NineSliceTextures>(Texture::fromColor(0xFF0000, 80, 30), Rect { 65, 55, 100, 25 }));
    placeholder->setWidth(60);
    placeholder->setHeight(50);
    stage->addChild(placeholder);
    const auto red = shot();
    int count = 0;
    for (int y = 0; y < 64; ++y)
        for (int x = 0; x < 64; ++x)
            count += pixelAt(*red, x, y).red == 255;
    // Exactly the asked size: a gap between the slices would lower the count, and a piece sticking
    // out would raise it.
    EXPECT_EQ(count, 60 * 50);
}

TEST_F(Rendering, drawsTrimmedTexturesAtTheirFullSize)
{
    const auto canvas = make<Canvas>(40, 40);
    canvas->fillRect({ 20, 20, 10, 10 }, { 0x00FF00 });
    // The last rectangle says that the piece sits at 5, 15 in a full picture of 30 x 30. At scale
    // 2 the green therefore covers 10 to 30 across and 30 to 50 down, while the width counts the
    // empty border and is 60.
    const auto trimmed = Texture::part(*canvas->texture(), { 20, 20, 10, 10 }, { 5, 15, 30, 30 });
    const auto image = make<Image>(trimmed);
    image->setScale(2);
    EXPECT_EQ(image->width(), 60);
    stage->addChild(image);
    const auto bitmap = shot();
    EXPECT_PIXEL(*bitmap, 8, 40, { 0, 0, 0 });
    EXPECT_PIXEL(*bitmap, 11, 31, { 0, 255, 0 });
    EXPECT_PIXEL(*bitmap, 28, 48, { 0, 255, 0 });
    EXPECT_PIXEL(*bitmap, 31, 40, { 0, 0, 0 });
}

TEST_F(Rendering, keepsADrawingApartFromItsSource)
{
    const auto quad = make<Quad>(10.5, 10, 0xFF0000);
    quad->setScale(3);
    const auto texture = renderTexture(*quad);
    // 10.5 is rounded up so that the last half column isn't lost. The node's own scale of 3 is
    // left out, which the black pixel at y 21 confirms.
    EXPECT_EQ(texture->width(), 11);
    // Comes after the drawing, so the texture must stay red.
    quad->setColor(0x00FF00);
    put(*stage, make<Image>(texture), 10, 10);
    const auto bitmap = shot();
    EXPECT_PIXEL(*bitmap, 12, 12, { 255, 0, 0 });
    EXPECT_PIXEL(*bitmap, 12, 21, { 0, 0, 0 });
}

TEST_F(Rendering, capturesTheStageOpaqueAndANodeFromItsOwnCorner)
{
    stage->setColor(0x102030);
    const auto quad = put(*stage, make<Quad>(10, 10, 0xFF0000, 0.5), 30, 30);
    // At half size the quad covers 15 to 20. Its half red over the ground gives 127.5 + 8 = 136,
    // and the picture has no transparency left.
    const auto whole = captureStage(*stage, 0.5);
    ASSERT_TRUE(whole);
    EXPECT_EQ(whole->width(), 32);
    EXPECT_PIXEL(*whole, 2, 2, { 16, 32, 48 });
    EXPECT_PIXEL(*whole, 17, 17, { 136, 16, 24 });

    // Starts at the quad's corner although it stands at 30, 30, and leaves out the stage's colour.
    // The red is 128 because it is multiplied by alpha.
    const auto part = captureNode(*quad, 2);
    ASSERT_TRUE(part);
    EXPECT_EQ(part->width(), 20);
    EXPECT_PIXEL(*part, 1, 1, { 128, 0, 0, 128 });
}

TEST_F(Rendering, keepsTheStageInItsViewportAndTheLayerOnTop)
{
    // Shows 64 units on 32 pixels, so x 32 on the stage is 20 + 16 = 36 in the window.
    stage->setViewport({ 20, 10, 32, 32 });
    stage->setColor(0x0000FF);
    // Reaches far past the stage on purpose; what lies outside the viewport must be cut off.
    put(*stage, make<Quad>(500, 500, 0xFF0000), 32, -100);
    const auto layer = make<Container>();
    // The layer counts in window pixels and isn't held by the viewport: this bar stands left of
    // it, the next one over the stage.
    put(*layer, make<Quad>(4, 60, 0x00FF00), 10);
    put(*layer, make<Quad>(4, 60, 0x00FF00), 40);
    const auto bitmap = captureWindow(stage.get(), layer.get(), 80, 60, 0x404040);
    ASSERT_TRUE(bitmap);
    EXPECT_PIXEL(*bitmap, 21, 20, { 0, 0, 255 });
    EXPECT_PIXEL(*bitmap, 38, 20, { 255, 0, 0 });
    EXPECT_PIXEL(*bitmap, 42, 20, { 0, 255, 0 });
    EXPECT_PIXEL(*bitmap, 12, 50, { 0, 255, 0 });
    // The nearest pixels beyond the four sides; the viewport ends before 52 and 42.
    for (const Point outside : { Point { 19, 20 }, { 52, 20 }, { 38, 9 }, { 38, 42 } })
        EXPECT_PIXEL(*bitmap, int(outside.x), int(outside.y), { 64, 64, 64 });
}

TEST(Canvas, drawsErasesAndReads)
{
    const auto canvas = make<Canvas>(39.5, 20);
    EXPECT_EQ(canvas->width(), 40);
    canvas->fill({ 0x111111, 0.5 });
    canvas->eraseCircle({ 10, 10 }, 6);
    canvas->eraseRoundedRect({ 20, 2, 16, 16 }, 4, 4);
    // The top byte of a pixel is its alpha, followed by red, green and blue.
    EXPECT_EQ(canvas->pixel(0, 0) >> 24, 128u);
    EXPECT_EQ(canvas->pixel(10, 10), 0u);
    EXPECT_EQ(canvas->pixel(20, 2) >> 24, 128u); // Outside the round corner.
    EXPECT_EQ(canvas->pixel(28, 2), 0u);
    // Reading outside the canvas is allowed and gives 0.
    EXPECT_EQ(canvas->pixel(-1, 99), 0u);
    // The circle's edge runs through this pixel, so it is partly erased: less than 128, but more
    // than nothing.
    const uint32_t edge = canvas->pixel(14, 13) >> 24;
    EXPECT_GT(edge, 0u);
    EXPECT_LT(edge, 128u);

    const auto tile = make<Canvas>(2, 1);
    tile->fillRect({ 0, 0, 1, 1 }, { 0xFF0000 });
    tile->fillRect({ 1, 0, 1, 1 }, { 0x0000FF });
    canvas->fillTiled({ 5, 5, 4, 4 }, *tile->texture());
    // The pattern starts at the corner of the rectangle. Counted from the canvas's own corner, x 5
    // would be odd and so blue.
    EXPECT_EQ(canvas->pixel(5, 6), 0xFFFF0000u);
    EXPECT_EQ(canvas->pixel(8, 6), 0xFF0000FFu);
}

TEST(ImageFile, readsBackWhatItWritesAndRefusesTheRest)
{
    const auto canvas = make<Canvas>(30, 20);
    canvas->fillCircle({ 15, 10 }, 8, { 0x3366CC, 0.5 });
    auto file = encodePng(*canvas->bitmap());
    const auto image = decodeImage(file);
    ASSERT_TRUE(image.isValid());
    EXPECT_EQ(image.width, 30);
    // PNG stores colours that aren't multiplied by alpha, while the bitmap's are. Equal bytes at
    // alpha 0.5 show that nothing is lost on the way there and back.
    EXPECT_EQ(image.premultipliedPixels, canvas->bitmap()->pixels());

    EXPECT_FALSE(decodeImage(std::span(file).first(file.size() / 2)).isValid());
    EXPECT_FALSE(decodeImage({}).isValid());
    file[16] = 1; // A width of 16 million.
    // Must be refused by its size, as the data that follows is enough for 30 columns.
    EXPECT_FALSE(decodeImage(file).isValid());
}

TEST(ImageFile, readsJpeg)
{
    // 16 x 8 pixels, the left half light, the right half dark.
    const std::vector<uint8_t> file { 255, 216, 255, 219, 0, 67, 0, 16, 11, 12, 14, 12, 10, 16, 14, 13, 14,
        18, 17, 16, 19, 24, 40, 26, 24, 22, 22, 24, 49, 35, 37, 29, 40, 58, 51, 61, 60, 57, 51, 56, 55, 64,
        72, 92, 78, 64, 68, 87, 69, 55, 56, 80, 109, 81, 87, 95, 98, 103, 104, 103, 62, 77, 113, 121, 112,
        100, 120, 92, 101, 103, 99, 255, 192, 0, 11, 8, 0, 8, 0, 16, 1, 1, 17, 0, 255, 196, 0, 21, 0, 1, 1, 0,
        0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 6, 7, 255, 196, 0, 20, 16, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0,
        0, 0, 0, 0, 0, 255, 218, 0, 8, 1, 1, 0, 0, 63, 0, 72, 151, 191, 255, 217 };
    const auto image = decodeImage(file);
    ASSERT_TRUE(image.isValid());
    EXPECT_EQ(image.width, 16);
    EXPECT_EQ(image.height, 8);
    const uint8_t* const pixels = image.premultipliedPixels.data();
    // The first row, at x 2 and x 13, well away from the step between the halves. The tolerance of
    // 8 allows for JPEG's losses and for differences between decoders.
    EXPECT_NEAR(pixels[4 * 2], 200, 8);
    EXPECT_NEAR(pixels[4 * 13], 40, 8);
    EXPECT_EQ(pixels[4 * 13 + 3], 255);

    // Cut short anywhere, or with any byte spoilt, it gives a picture or none.
    for (size_t length = 0; length < file.size() - 6; ++length)
        EXPECT_FALSE(decodeImage(std::span(file).first(length)).isValid()) << length;
    // The results aren't looked at, since a spoilt byte may still give a picture. What counts is
    // that decodeImage returns for all of them.
    for (size_t i = 0; i < file.size(); ++i) {
        // A fresh copy each time, so that one byte at a time is wrong.
        auto spoilt = file;
        spoilt[i] ^= 0xFF;
        decodeImage(spoilt);
    }
}
