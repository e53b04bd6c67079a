/*
 * Shows what text fields can do in bands from top to bottom: alignment, effects, paragraphs with
 * markup, and a font made of pictures. Each band first paints its ground and then puts its fields
 * on it. The last band draws its own glyphs, captures them as a bitmap and registers that as a
 * font before any field asks for it.
 */
#include "gallery/Gallery.h"

#include "platform/display/Quad.h"
#include "platform/display/Renderer.h"
#include "platform/text/TextField.h"

namespace {

constexpr uint32_t kParchment = 0xEAD9B0, kLacquer = 0x4A1F1A, kDusk = 0x6A5A80;

// Returns the field after adding it, so callers set the one property they want to show in the same
// statement.
Ref<TextField> add(
    Container& root, Rect box, std::string_view text, double size = 25, uint32_t color = 0x030205)
{
    const auto field = make<TextField>(box.width, box.height, text, kAppFont, size, color);
    field->setPosition(box.x, box.y);
    root.addChild(field);
    return field;
}

void addGround(Container& root, Rect place, uint32_t color)
{
    const auto ground = make<Quad>(place.width, place.height, color);
    ground->setPosition(place.x, place.y);
    root.addChild(ground);
}

void addAlignments(Container& root)
{
    addGround(root, { 0, 0, 640, 230 }, kParchment);
    int index = 0;
    for (const char* vertical : { "top", "center" }) {
        for (const char* horizontal : { "left", "center", "right" }) {
            // Index 4 gives the second column and row, at 220, 115. The 10.0 matters: a sum of
            // whole numbers would be a narrowing conversion inside the braces, which the compiler
            // rejects.
            const auto field = add(root, { 10.0 + index % 3 * 210, 10.0 + index / 3 * 105, 200, 95 },
                String("灯城英雄录\n") + horizontal + " " + vertical, 20);
            field->setHAlign(horizontal);
            field->setVAlign(vertical);
            field->setBorder(true);
            ++index;
        }
    }
}

void addEffects(Container& root)
{
    addGround(root, { 0, 230, 640, 250 }, kDusk);
    add(root, { 10, 240, 300, 40 }, "Lv.25 灯火阑珊 +1280", 25, 0xFFFFFF)->setGlow({});
    add(root, { 330, 240, 300, 40 }, "Lv.25 灯火阑珊 +1280", 25, 0xFFFFFF)->setShadow({});
    const auto title = add(root, { 10, 285, 300, 60 }, "暴击 98765", 46, 0xFFFFFF);
    title->setVertexColors(0xFFF3A0, 0xE0501E);
    title->setGlow({ .color = 0x3A0A06 });
    title->setBold(true);
    const auto fading = add(root, { 330, 285, 300, 60 }, "半透明 Fading", 40, 0xFFE080);
    fading->setGlow({});
    fading->setAlpha(0.5);
    // The step uses the size just drawn, since x changes before size does. Four characters take
    // about four sizes and the fifth is the gap, so sizes 15 to 35 start at x 10, 85, 185, 310 and
    // 460.
    for (int size = 15, x = 10; size <= 35; x += size * 5, size += 5)
        add(root, { static_cast<double>(x), 350, 300, 50 }, "英雄集结", size, 0xFFFFFF)->setGlow({});
    add(root, { 10, 400, 300, 40 }, "Bold 粗体 123", 25, 0xFFFFFF)->setBold(true);
    add(root, { 210, 400, 300, 40 }, "Italic 斜体 123", 25, 0xFFFFFF)->setItalic(true);
    add(root, { 420, 400, 300, 40 }, "Underline 下划线", 25, 0xFFFFFF)->setUnderline(true);
    add(root, { 10, 440, 620, 40 }, "Soft light 柔光", 25, 0xFFFFFF)
        ->setGlow({ .color = 0xFFB040, .blurX = 14, .blurY = 14, .strength = 3 });
    const auto hard = add(root, { 330, 440, 300, 40 }, "Loading 载入 45%", 25, 0xFFFFFF);
    hard->setGlow({ .blurX = 4, .blurY = 4, .strength = 10 });
}

void addParagraphs(Container& root)
{
    addGround(root, { 0, 480, 640, 480 }, kParchment);
    const auto wrapped = add(root, { 10, 490, 300, 200 },
        "夜幕降临，灯城的长街亮起万盏灯火。The heroes gather at the old bridge、等待出征的号角。", 22);
    wrapped->setBorder(true);
    // A width of 24 has room for one character of size 22, so wrapping alone makes the text run
    // downwards.
    add(root, { 330, 490, 24, 200 }, "竖排文字", 22)->setBorder(true);
    // The space before the equals sign, the bare less-than sign and the entity at the end belong
    // to the sample, as the markup reader has to cope with them. Keep them when changing the text.
    const auto markup = add(root, { 370, 490, 260, 200 },
        "<P ALIGN ='center'><FONT COLOR='#B01010' SIZE='30'>公告</FONT></P>"
        "获得<FONT COLOR='#1060C0'>(<B>灯芯</B> x3)</FONT>，请到<A HREF='shop'><U>商店</U></A>查看。"
        "<P ALIGN='right'><FONT SIZE='16'>— 城主</FONT></P>1 < 2 &amp; 3",
        22);
    markup->setMarkup(true);
    markup->setBorder(true);
    const auto scaled = add(root, { 10, 710, 300, 40 }, "Scaled by 1.7 放大", 20, kLacquer);
    scaled->setScale(1.7);
    const auto turned = add(root, { 420, 700, 300, 40 }, "Turned 旋转", 25, 0xFFFFFF);
    turned->setRotation(0.2);
    turned->setGlow({});
    // Two lines of size 22 need more than twice the box's height of 20. The border shows the box,
    // and so how far the text reaches beyond it.
    const auto overflowing = add(root, { 10, 780, 300, 20 }, "Text larger than its box\n仍然完整显示", 22);
    overflowing->setBorder(true);
    overflowing->setVAlign("center");
}

// Digits as pictures, here drawn by the app font.
void addPictureFont(Container& root)
{
    // The position of a character in this list is also its cell on the sheet, so the plus sign, at
    // position 10, starts at x 340.
    constexpr std::string_view kCharacters = "0123456789+";
    constexpr int kWidth = 34, kHeight = 60;
    // The sheet is not added to the page. It serves as the source of the capture below.
    const auto sheet = make<Container>();
    BitmapFontData data { .name = "Digits", .image = {}, .size = 50, .glyphs = {} };
    for (int i = 0; i < static_cast<int>(kCharacters.size()); ++i) {
        const auto digit
            = add(*sheet, { double(i * kWidth), 0, kWidth, kHeight }, kCharacters.substr(i, 1), 50, 0xFFFFFF);
        digit->setBold(true);
        digit->setHAlign("center");
        // A glyph moves the pen by 30 although its cell is 34 wide. The digit is centred in the
        // cell with room on both sides, which would otherwise spread the numbers apart.
        data.glyphs[kCharacters[i]]
            = { .x = i * kWidth, .y = 0, .width = kWidth, .height = kHeight, .dx = 0, .dy = -5, .step = 30 };
    }
    // Without a picture the band is left out, its ground included, and the rest of the page stands
    // as it is.
    const Ref<Bitmap> picture = captureNode(*sheet);
    if (!picture)
        return;
    // The font must be registered under this name before the fields below ask for it. The data is
    // moved in and must not be used afterwards.
    Fonts::add("Digits", make<BitmapFont>(std::move(data), Texture::fromBitmap(picture)));
    addGround(root, { 0, 850, 640, 110 }, kDusk);
    double x = 10;
    for (const double size : { 25, 38, 55 }) {
        // The sheet has pictures for 2, 9, 0 and the plus sign. The other characters of the sample
        // have none, so the line mixes both kinds.
        const auto field = add(root, { x, 860, 300, 90 }, "Lv.2龙+90", size, 0xFFE080);
        field->setFont("Digits");
        field->setVAlign("center");
        field->setGlow({});
        field->setVertexColors(0xFFFFFF, 0xFF8040);
        // The offset grows with the size just used, which puts the three fields at x 10, 125 and
        // about 300.
        x += size * 4.6;
    }
}

// The picture font comes last because its ground, from y 850 down, covers the lower end of the
// paragraphs' ground.
const GalleryPage page("text", [](Container& root) {
    addAlignments(root);
    addEffects(root);
    addParagraphs(root);
    addPictureFont(root);
});

}
