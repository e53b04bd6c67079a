#pragma once

#include "platform/value/Object.h"

#include <cstdint>
#include <vector>

// Pixels in memory: RGBA, a byte each, colours premultiplied by alpha, rows from the top.
class Bitmap final : public Object {
public:
    Bitmap(int width, int height)
        : m_width(width)
        , m_height(height)
        , m_pixels(static_cast<size_t>(width) * height * 4)
    {
    }
    Bitmap(int width, int height, std::vector<uint8_t> premultipliedPixels)
        : m_width(width)
        , m_height(height)
        , m_pixels(std::move(premultipliedPixels))
    {
    }

    int width() const { return m_width; }
    int height() const { return m_height; }
    uint8_t* row(int y) { return m_pixels.data() + static_cast<size_t>(y) * m_width * 4; }
    const uint8_t* row(int y) const { return m_pixels.data() + static_cast<size_t>(y) * m_width * 4; }
    const std::vector<uint8_t>& pixels() const { return m_pixels; }

private:
    int m_width, m_height;
    std::vector<uint8_t> m_pixels;
};

// What workers decode into; becomes a Bitmap on the game thread.
struct DecodedImage {
    int width = 0, height = 0;
    std::vector<uint8_t> premultipliedPixels;
    bool isValid() const { return width > 0; }
};
