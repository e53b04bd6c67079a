/*
 * Moves pixels between decoded images, which are bytes in the order red, green, blue, alpha, and
 * the 32-bit numbers that cairo draws on. A surface is made blank or from pixels, drawn on through
 * a context and read back as an image. Colours are multiplied by their alpha on both sides, so
 * only the order changes.
 */
#include "pack/Surface.h"

Surface makeSurface(int width, int height)
{
    return Surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height), cairo_surface_destroy);
}

// The pixels must hold width * height * 4 bytes, rows without gaps.
Surface makeSurface(int width, int height, const std::vector<uint8_t>& premultipliedPixels)
{
    Surface surface = makeSurface(width, height);
    unsigned char* const pixels = cairo_image_surface_get_data(surface.get());
    // Cairo may pad its rows, so each begins at y * stride.
    const int stride = cairo_image_surface_get_stride(surface.get());
    const uint8_t* source = premultipliedPixels.data();
    for (int y = 0; y < height; ++y) {
        const auto row = reinterpret_cast<uint32_t*>(pixels + static_cast<ptrdiff_t>(y) * stride);
        for (int x = 0; x < width; ++x, source += 4)
            row[x] = static_cast<uint32_t>(source[3]) << 24 | static_cast<uint32_t>(source[0]) << 16
                | static_cast<uint32_t>(source[1]) << 8 | source[2];
    }
    // Cairo must be told of pixels changed directly, or it may use an older copy.
    cairo_surface_mark_dirty(surface.get());
    return surface;
}

DrawingContext drawOn(const Surface& surface) { return { cairo_create(surface.get()), cairo_destroy }; }

DecodedImage imageOf(const Surface& surface)
{
    // Completes pending drawing before the memory is read.
    cairo_surface_flush(surface.get());
    DecodedImage image { cairo_image_surface_get_width(surface.get()),
        cairo_image_surface_get_height(surface.get()), {} };
    image.premultipliedPixels.resize(static_cast<size_t>(image.width) * image.height * 4);
    const unsigned char* const pixels = cairo_image_surface_get_data(surface.get());
    const int stride = cairo_image_surface_get_stride(surface.get());
    uint8_t* out = image.premultipliedPixels.data();
    for (int y = 0; y < image.height; ++y) {
        const auto row = reinterpret_cast<const uint32_t*>(pixels + static_cast<ptrdiff_t>(y) * stride);
        for (int x = 0; x < image.width; ++x, out += 4) {
            // 0xFF102030 gives 10, 20, 30, FF in hex.
            out[0] = static_cast<uint8_t>(row[x] >> 16);
            out[1] = static_cast<uint8_t>(row[x] >> 8);
            out[2] = static_cast<uint8_t>(row[x]);
            out[3] = static_cast<uint8_t>(row[x] >> 24);
        }
    }
    return image;
}
