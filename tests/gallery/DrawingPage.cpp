/*
 * Defines two gallery pages of 640 by 960 that show what the renderer draws. The page "drawing"
 * stacks rows for blends, filters, transforms, slices and cuts, one function to a row, while
 * "blends" shows how the blend of a group combines with those of its children. The pictures are
 * painted in code with Canvas, so the pages load no image files. Most rows share one lantern
 * texture, and put() places each node on top of those added before.
 */
#include "gallery/Gallery.h"

#include "platform/display/Canvas.h"
#include "platform/display/Filter.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"
#include "platform/display/Slices.h"
#include "platform/text/TextField.h"

namespace {

// Three shapes, each narrower and brighter, share the middle line x = 40 and so look like a glow;
// the two caps go over their ends.
Ref<Texture> drawLantern()
{
    const auto canvas = make<Canvas>(80, 100);
    canvas->fillRoundedRect({ 10, 15, 60, 70 }, 30, 34, { 0xD03010 });
    canvas->fillRoundedRect({ 22, 15, 36, 70 }, 18, 34, { 0xF06020 });
    canvas->fillRoundedRect({ 34, 15, 12, 70 }, 6, 34, { 0xFFB050 });
    for (const int y : { 8, 82 })
        canvas->fillRoundedRect({ 25, double(y), 30, 10 }, 4, 4, { 0x402010 });
    return canvas->texture();
}

Ref<Texture> drawStripes()
{
    const auto canvas = make<Canvas>(640, 100);
    // The 32 stripes of 20 fill the width of 640. Red rises by 8 a stripe while green falls and
    // blue stays: stripe 1 is 0x08F780.
    for (uint32_t i = 0; i < 32; ++i)
        canvas->fillRect({ i * 20.0, 0, 20, 100 }, { i * 8 << 16 | (255 - i * 8) << 8 | 0x80 });
    return canvas->texture();
}

Ref<Texture> drawPanel()
{
    const auto canvas = make<Canvas>(60, 60);
    // Each layer is 3 smaller on every side and its radius shrinks by 3 too, so the borders keep
    // their width round the corners. The largest radius, 16, fits into the 20 that showSlices()
    // cuts off as corners.
    canvas->fillRoundedRect({ 0, 0, 60, 60 }, 16, 16, { 0x3A2010 });
    canvas->fillRoundedRect({ 3, 3, 54, 54 }, 13, 13, { 0xD8A850 });
    canvas->fillRoundedRect({ 6, 6, 48, 48 }, 10, 10, { 0xF0E0C0 });
    return canvas->texture();
}

void put(Container& root, const Ref<Node>& node, double x, double y)
{
    node->setPosition(x, y);
    root.addChild(node);
}

void showBlends(Container& root, const Ref<Texture>& lantern)
{
    // The stripes lie beneath so that each blend meets many colours. Eight lanterns, each 80 wide,
    // cover them exactly.
    put(root, make<Image>(drawStripes()), 0, 0);
    int x = 0;
    for (const char* const blend :
        { "normal", "add", "multiply", "screen", "erase", "none", "normal|300,1,1", "add|0,2,4" }) {
        const auto image = make<Image>(lantern);
        image->setBlend(blend);
        put(root, image, 80 * x++, 0);
    }
}

void showFilters(Container& root, const Ref<Texture>& lantern)
{
    const auto grey = make<ColorMatrixFilter>(), turned = make<ColorMatrixFilter>(),
               coarse = make<ColorMatrixFilter>();
    grey->adjustSaturation(-1);
    turned->adjustHue(0.7);
    coarse->adjustBrightness(0.3);
    coarse->setResolution(0.25);
    int x = 0;
    for (const Ref<Filter>& filter : std::initializer_list<Ref<Filter>> {
             make<GlowFilter>(0xFFFF00, 1, 6, 6, 5), make<GlowFilter>(0x00FFFF, 1, 24, 24, 2),
             make<ShadowFilter>(0, 10, 45, 0.8, 6, 6, 1), grey, turned, coarse }) {
        const auto image = make<Image>(lantern);
        image->setFilter(filter);
        // Steps of 105 leave 25 between lanterns for glows and shadows. The sixth ends at 615,
        // still within the page.
        put(root, image, 10 + 105 * x++, 120);
    }
}

void showTransforms(Container& root, const Ref<Texture>& lantern)
{
    for (int i = 0; i < 12; ++i) {
        const auto image = make<Image>(lantern);
        // The pivot is the middle of the 80 by 100 lantern, so it turns and shrinks in place and
        // the position below means its centre.
        image->setPivot(40, 50);
        image->setRotation(i * 0.52);
        // Both factors stay above 0 up to the last lantern, which has a scale of 0.12 and an alpha
        // of 0.34.
        image->setScale(1 - i * 0.08);
        image->setAlpha(1 - i * 0.06);
        // Neighbours alternate, so the two kinds of smoothing can be compared at nearly the same
        // size.
        image->setSmoothing(i % 2 ? Smoothing::Trilinear : Smoothing::Bilinear);
        put(root, image, 40 + i * 50, 300);
    }
}

void showSlices(Container& root)
{
    const auto corners = make<Image>(Texture::fromColor(0xFFFFFF, 120, 100));
    corners->setCornerColor(0, 0xFF0000);
    corners->setCornerColor(1, 0x00FF00);
    corners->setCornerColor(2, 0x0000FF);
    corners->setCornerAlpha(3, 0);
    put(root, corners, 10, 370);

    const auto panel = drawPanel();
    // The middle square of the 60 by 60 panel is the part that stretches; the 20 around it on each
    // side holds the rounded corners.
    const auto nine = make<NineSlice>(make<NineSliceTextures>(panel, Rect { 20, 20, 20, 20 }));
    nine->setWidth(300);
    nine->setHeight(100);
    nine->setFilter(make<ShadowFilter>(0, 4, 90, 0.6, 10, 10, 1));
    put(root, nine, 150, 370);
    const auto three = make<ThreeSlice>(make<ThreeSliceTextures>(panel, 20, 20));
    three->setWidth(160);
    // Lower than the panel's own 60, so this also shows a slice being shrunk in height.
    three->setHeight(40);
    put(root, three, 470, 370);
    // Cuts made for a larger picture than the one that came.
    const auto placeholder = make<NineSlice>(
        make<NineSliceTextures>(Texture::fromColor(0xFF0000, 80, 30), Rect { 65, 55, 100, 25 }));
    placeholder->setWidth(160);
    placeholder->setHeight(50);
    put(root, placeholder, 470, 420);
}

void showCuts(Container& root, const Ref<Texture>& lantern)
{
    const auto addRow = [&](Container& group) {
        // Lanterns 80 wide at steps of 50 overlap, which makes it visible whether a group's alpha
        // applies to the whole or to each child.
        for (int i = 0; i < 4; ++i)
            put(group, make<Image>(lantern), i * 50, 0);
    };
    const auto clipped = make<Container>();
    clipped->setClip(make<ClipRect>(20, 20, 140, 60));
    addRow(*clipped);
    put(root, clipped, 20, 500);

    const auto canvas = make<Canvas>(50, 25);
    canvas->fillCircle({ 12, 12 }, 12, {});
    canvas->fillCircle({ 36, 12 }, 12, {});
    const auto mask = make<Image>(canvas->texture());
    // The mask is painted small, at 50 by 25, and covers 200 by 100 after scaling, with circles of
    // radius 48.
    mask->setScale(4);
    const auto masked = make<Container>();
    masked->setMask(mask);
    // Mask, filter and alpha are set on the same group on purpose, to show them working together.
    masked->setFilter(make<GlowFilter>(0xFFFFFF));
    masked->setAlpha(0.8);
    addRow(*masked);
    put(root, masked, 320, 500);

    // A hole in the dark, drawn at a quarter of the size.
    const auto dark = make<Canvas>(160, 80);
    dark->fill({ 0x111111, 0.7 });
    dark->eraseRoundedRect({ 20, 20, 50, 30 }, 6, 6);
    dark->eraseCircle({ 110, 40 }, 25);
    const auto ground = make<Image>(drawStripes());
    ground->setHeight(320);
    put(root, ground, 0, 640);
    const auto shade = make<Image>(dark->texture());
    // Brings 160 by 80 up to 640 by 320, the size of the stretched stripes beneath, which show
    // through the two holes.
    shade->setScale(4);
    put(root, shade, 0, 640);
}

// Factors of groups multiply with those inside; what is cut off is only the colour of the pixel.
const GalleryPage blends("blends", [](Container& root) {
    // Five columns take 630, and with the group placed at 5 they are centred on the page.
    constexpr int kColumn = 126;
    put(root, make<Quad>(640, 960, 0x303848), 0, 0);
    const auto lantern = drawLantern();
    double y = 35;
    const auto addText = [&root](Rect box, std::string_view text, double size, uint32_t color) {
        const auto field = make<TextField>(box.width, box.height, text, kAppFont, size, color);
        field->setHAlign(HAlign::Center);
        put(root, field, box.x, box.y);
    };
    // Adds one row: a heading with the group's blend, the group itself and a label under each
    // lantern. Labels go to the root, not the group, so its blend, filter or mask leaves them
    // readable. The returned reference stays valid because the root holds the group.
    const auto show = [&](std::string_view outer, std::initializer_list<const char*> inner) -> Container& {
        addText({ 0, y - 25, 640, 24 }, outer, 16, 0xFFD080);
        const auto group = make<Container>();
        group->setBlend(outer);
        int column = 0;
        for (const char* const blend : inner) {
            const auto image = make<Image>(lantern);
            image->setBlend(blend);
            put(*group, image, column * kColumn + (kColumn - image->width()) / 2, 0);
            addText({ 5.0 + column * kColumn, y + 98, kColumn, 20 }, blend, 13, 0xFFFFFF);
            ++column;
        }
        put(root, group, 5, y);
        // Moves on for the next call, so the order of the calls is the order on the page. Six rows
        // from 35 put the last at 810, and its labels end at 928.
        y += 155;
        return *group;
    };
    // The same row is drawn three times below, plain, with a filter and with a mask, so that any
    // difference between those ways of drawing shows.
    const auto bright
        = { "normal|300,300,300", "normal|100,100,100", "normal|100,0,0", "add|50,50,50", "auto" };
    show("normal|.5,.5,.5", { "auto", "normal|.5,.5,.5", "normal", "normal|.5,.5,1", "add" });
    // Here 300 times .01 gives 3 for the second lantern, though its own factor alone would make it
    // almost black.
    show("normal|300,300,300", { "auto", "normal|.01,.01,.01", "normal|1,0,0", "add", "erase" });
    // The other way round: .01 times 100 is 1, so the second lantern should look untouched. If the
    // inner result were cut off at full brightness first, it would come out nearly black.
    show("normal|.01,.01,.01", bright);
    show("normal|.01,.01,.01", bright).setFilter(make<GlowFilter>(0xFFFFFF, 1, 6, 6, 5));
    show("normal|.01,.01,.01", bright).setMask(make<Quad>(640, 60));
    const auto grey = make<ColorMatrixFilter>();
    grey->adjustSaturation(-1);
    show("normal|1,.8,.3", { "auto", "normal|2,2,2", "normal|1,0,0", "add", "screen" }).setFilter(grey);
});

// What the renderer can do, row by row.
const GalleryPage page("drawing", [](Container& root) {
    // Goes in first, as the background; anything added before it would be hidden.
    put(root, make<Quad>(640, 960, 0x303848), 0, 0);
    const auto lantern = drawLantern();
    showBlends(root, lantern);
    showFilters(root, lantern);
    showTransforms(root, lantern);
    showSlices(root);
    showCuts(root, lantern);
});

}
