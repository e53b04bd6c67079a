/*
 * Draws the same ten thousand sprites through the client's own Renderer and through SDL's, so that
 * the two can be compared. Window, atlas, sprites, movement and warm-up come from shared functions
 * and are equal on both sides. The first keeps a tree of images on a stage and changes their
 * properties, the second makes one copy call for each sprite.
 */
#include "bench/Measure.h"
#include "platform/display/Canvas.h"
#include "platform/display/Container.h"
#include "platform/display/Image.h"
#include "platform/display/Renderer.h"
#include "platform/display/Stage.h"

#include <benchmark/benchmark.h>

// Ten thousand moving, turned and tinted images of one atlas, up to the moment when the frame is handed to
// the driver. The GPU itself is left out on both sides: the driver drops what it gets.

namespace {

constexpr int kCount = 10000;
constexpr int kCell = 32, kColumns = 8;

struct Sprite {
    double x, y, angle; // Degrees.
    uint32_t color;
    int cell;
};

std::vector<Sprite> makeSprites()
{
    std::vector<Sprite> sprites;
    uint32_t seed = 1;
    // A linear congruential generator in wrapping 32-bit arithmetic. The division keeps the upper
    // 16 bits, as the lower ones repeat soon; the first result is 15496, which makes an x of 136.
    // With the fixed seed both benchmarks get the same sprites. below may be 65536 at most.
    const auto next = [&](uint32_t below) { return (seed = seed * 1664525 + 1013904223) / 65536 % below; };
    // Values inside braces are worked out from left to right, so the draws have a fixed order. The
    // colour's lowest byte stays 0.
    for (int i = 0; i < kCount; ++i)
        sprites.push_back({ double(next(kWidth)), double(next(kHeight)), double(next(360)), next(65536) * 256,
            int(next(64)) });
    return sprites;
}

void move(Sprite& sprite)
{
    // A sprite at 639 moves to 640.5 and starts again at 0 in the next frame.
    sprite.x = sprite.x < kWidth ? sprite.x + 1.5 : 0;
    sprite.angle += 3;
}

Ref<Canvas> makeAtlas()
{
    const auto canvas = make<Canvas>(kCell * kColumns, kCell * kColumns);
    // Circle 10 lies in column 2 of row 1, with its centre at 80, 48 and a radius of 16. White
    // lets the tint decide the colour.
    for (int i = 0; i < kColumns * kColumns; ++i)
        canvas->fillCircle(
            { (i % kColumns + 0.5) * kCell, (i / kColumns + 0.5) * kCell }, kCell / 2.0, { 0xFFFFFF });
    return canvas;
}

// The first frames still make buffers and shaders.
template <class Frame> void measureFrames(benchmark::State& state, Frame frame)
{
    for (int i = 0; i < 10; ++i)
        frame();
    for (auto _ : state)
        frame();
}

void drawImagesOfOneAtlas(benchmark::State& state)
{
    SDL_Window* const window = openWindow();
    const SDL_GLContext context = SDL_GL_CreateContext(window);
    if (!context)
        return state.SkipWithError(SDL_GetError());
    {
        // The block ends renderer, textures and images before the context is deleted.
        Renderer renderer;
        const auto stage = make<Stage>(kWidth, kHeight);
        const auto atlas = makeAtlas()->texture();
        std::vector<Ref<Texture>> cells;
        // All 64 cells are parts of one texture, so changing the cell does not call for another
        // texture.
        for (int i = 0; i < kColumns * kColumns; ++i)
            cells.push_back(Texture::part(*atlas,
                { double(i % kColumns * kCell), double(i / kColumns * kCell), kCell, kCell },
                { 0, 0, kCell, kCell }));
        auto sprites = makeSprites();
        std::vector<Ref<Image>> images;
        for (const Sprite& sprite : sprites) {
            const auto image = images.emplace_back(make<Image>(cells[sprite.cell]));
            // The pivot is the middle, so position and rotation refer to the centre, as in the SDL
            // version.
            image->setPivot(kCell / 2, kCell / 2);
            image->setColor(sprite.color);
            image->setAlpha(0.8);
            stage->addChild(image);
        }
        measureFrames(state, [&] {
            for (int i = 0; i < kCount; ++i) {
                move(sprites[i]);
                images[i]->setPosition(sprites[i].x, sprites[i].y);
                // Images turn in radians: 90 degrees become about 1.571.
                images[i]->setRotation(sprites[i].angle * (3.14159265 / 180));
            }
            renderer.drawFrame(stage.get(), nullptr, kWidth, kHeight);
        });
    }
    SDL_GL_DeleteContext(context);
    SDL_DestroyWindow(window);
}
BENCHMARK(drawImagesOfOneAtlas)->Unit(benchmark::kMicrosecond);

void drawImagesOfOneAtlasWithSdl(benchmark::State& state)
{
    SDL_Window* const window = openWindow();
    SDL_Renderer* const renderer = SDL_CreateRenderer(window, -1, SDL_RENDERER_ACCELERATED);
    SDL_RendererInfo info {};
    // SDL may choose another renderer than the one hinted at, which would make the comparison
    // meaningless.
    if (!renderer || SDL_GetRendererInfo(renderer, &info) || std::string_view(info.name) != "opengles2")
        return state.SkipWithError("SDL gives no OpenGL ES renderer");
    const auto atlas = makeAtlas();
    SDL_Texture* const texture = SDL_CreateTexture(
        renderer, SDL_PIXELFORMAT_ABGR8888, SDL_TEXTUREACCESS_STATIC, atlas->width(), atlas->height());
    // The last argument is the length of a row in bytes: 256 pixels of 4 bytes are 1024.
    SDL_UpdateTexture(texture, nullptr, atlas->bitmap()->row(0), atlas->width() * 4);
    SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
    auto sprites = makeSprites();
    measureFrames(state, [&] {
        SDL_RenderClear(renderer);
        for (Sprite& sprite : sprites) {
            move(sprite);
            // Cell 10 starts at 64, 32 in the atlas.
            const SDL_Rect cell { sprite.cell % kColumns * kCell, sprite.cell / kColumns * kCell, kCell,
                kCell };
            const SDL_FRect place { float(sprite.x) - kCell / 2, float(sprite.y) - kCell / 2, kCell, kCell };
            // Each argument is cut to its lowest byte: 0x123400 gives 0x12, 0x34 and 0.
            SDL_SetTextureColorMod(texture, sprite.color >> 16, sprite.color >> 8, sprite.color);
            // 204 of 255 is the 0.8 that the images have.
            SDL_SetTextureAlphaMod(texture, 204);
            // Without a given centre SDL turns the sprite about the middle of its place, in
            // degrees.
            SDL_RenderCopyExF(renderer, texture, &cell, &place, sprite.angle, nullptr, SDL_FLIP_NONE);
        }
        // SDL gathers copies in a queue. The flush hands them to the driver within the measured
        // frame, without showing a picture.
        SDL_RenderFlush(renderer);
    });
    // The texture goes first, because destroying the renderer frees its textures too.
    SDL_DestroyTexture(texture);
    SDL_DestroyRenderer(renderer);
    SDL_DestroyWindow(window);
}
BENCHMARK(drawImagesOfOneAtlasWithSdl)->Unit(benchmark::kMicrosecond);

}
