/*
 * Times the work of one frame with 200 moving figures and, beside it, that of SDL's renderer with
 * the same number of pictures. Crowd builds the scene once, outside the measured loop. In the loop
 * its clock moves the figures on and the Renderer draws the stage they stand on. The SDL half uses
 * no scene at all and works out each place and angle as it goes.
 */
#include "../tests/platform/TestFigure.h"
#include "bench/Measure.h"
#include "platform/display/Renderer.h"
#include "platform/display/Stage.h"
#include "platform/skeleton/SkeletonClock.h"

#include <benchmark/benchmark.h>

// Two hundred figures of fifteen plates, all playing, up to the moment when the frame is handed to the
// driver, against SDL's renderer with as many turned pictures. The driver drops what it gets.

namespace {

constexpr int kFigures = 200, kPlates = 15;

// Twenty figures in a row, 32 apart, in ten rows 90 apart: number 45 stands at x 160, y 280. The
// clock goes on by 0.01 s after each one joins, so the first is 2 s into its movement and the last
// 0.01 s, and they do not move in step.
struct Crowd {
    Crowd()
    {
        SkeletonFactory factory;
        TestFigure::add(factory, "figure");
        for (int i = 0; i < kFigures; ++i) {
            const auto figure = factory.build("figure");
            figure->setPosition(i % 20 * 32, 100 + i / 20 * 90);
            figure->setScale(0.5);
            figure->start(i % 3 ? "run" : "stand");
            clock->add(*figure);
            clock->advance(0.01);
            stage->addChild(figure);
        }
    }
    const Ref<SkeletonClock> clock = make<SkeletonClock>();
    const Ref<Stage> stage = make<Stage>(kWidth, kHeight);
};

void drawPlayingFigures(benchmark::State& state)
{
    SDL_Window* const window = openWindow();
    const SDL_GLContext context = SDL_GL_CreateContext(window);
    if (!context)
        return state.SkipWithError(SDL_GetError());
    {
        // The block ends the renderer and the crowd while the GL context still exists.
        Renderer renderer;
        const Crowd crowd;
        for (auto _ : state) {
            crowd.clock->advance(1.0 / 60);
            renderer.drawFrame(crowd.stage.get(), nullptr, kWidth, kHeight);
        }
        state.counters["quads"] = renderer.counts().quads;
        state.counters["draws"] = renderer.counts().drawCalls;
    }
    SDL_GL_DeleteContext(context);
    SDL_DestroyWindow(window);
}
BENCHMARK(drawPlayingFigures)->Unit(benchmark::kMicrosecond);

void drawAsManyPicturesWithSdl(benchmark::State& state)
{
    SDL_Window* const window = openWindow();
    SDL_Renderer* const renderer = SDL_CreateRenderer(window, -1, SDL_RENDERER_ACCELERATED);
    if (!renderer)
        return state.SkipWithError(SDL_GetError());
    SDL_Texture* const texture
        = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ABGR8888, SDL_TEXTUREACCESS_STATIC, 512, 512);
    SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
    double angle = 0;
    for (auto _ : state) {
        SDL_RenderClear(renderer);
        for (int i = 0; i < kFigures * kPlates; ++i) {
            const SDL_Rect cell { i % 4 * 128, i / 4 % 4 * 128, 24, 50 };
            const SDL_FRect place { float(i % 60 * 10), float(i / 60 * 18), 24, 50 };
            // The angle runs on over all frames, so neighbours differ by 0.7 degrees.
            SDL_RenderCopyExF(renderer, texture, &cell, &place, angle += 0.7, nullptr, SDL_FLIP_NONE);
        }
        // SDL collects its commands; without the flush the loop would time little more than the
        // collecting.
        SDL_RenderFlush(renderer);
    }
    SDL_DestroyTexture(texture);
    SDL_DestroyRenderer(renderer);
    SDL_DestroyWindow(window);
}
BENCHMARK(drawAsManyPicturesWithSdl)->Unit(benchmark::kMicrosecond);

}
