/*
 * Paints two numbers as small rectangles, one for each lit dot, so no font is needed: first the
 * frame rate, measured over a window of at least half a second, then the draw calls it is given.
 */
#include "platform/display/RateReadout.h"

#include "platform/app/Clock.h"
#include "platform/display/Painter.h"

namespace {

// Five rows of three dots, the top left one highest.
constexpr uint16_t kDigits[] { 0b111101101101111, 0b010110010010111, 0b111001111100111, 0b111001111001111,
    0b101101111001001, 0b111100111001111, 0b111100111101111, 0b111001001001001, 0b111101111101111,
    0b111101111001111 };
constexpr double kDot = 4, kMargin = 6;

double drawNumber(Painter& painter, int number, double x, double y)
{
    for (const char digit : std::to_string(std::clamp(number, 0, 99999))) {
        // Bit 14 is the top left dot. Dot 4, the middle of the second row, is reached by a shift
        // of 10.
        for (int dot = 0; dot < 15; ++dot)
            if (kDigits[digit - '0'] >> (14 - dot) & 1)
                painter.rect({ x + dot % 3 * kDot, y + dot / 3 * kDot, kDot, kDot }, Tint::rgb(0xFFFFFF));
        x += 4 * kDot;
    }
    return x;
}

}

void RateReadout::draw(Painter& painter, int drawCalls)
{
    ++m_frames;
    const double now = Clock::sinceStart();
    if (now - m_sinceMs >= 500) {
        // 30 frames in 500 ms give 30 * 1000 / 500 = 60.
        m_rate = static_cast<int>(std::lround(m_frames * 1000 / (now - m_sinceMs)));
        m_sinceMs = now;
        m_frames = 0;
    }
    painter.rect({ 0, 0, 36 * kDot, 5 * kDot + 2 * kMargin }, Tint::rgb(0, 0.6));
    const double x = drawNumber(painter, m_rate, kMargin, kMargin);
    drawNumber(painter, drawCalls, x + 3 * kDot, kMargin);
}
