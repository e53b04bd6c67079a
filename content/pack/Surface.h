#pragma once

#include "platform/display/Bitmap.h"

#include <cairo.h>
#include <memory>

// Pixels that cairo draws on. It keeps each as one number, alpha first.
using Surface = std::unique_ptr<cairo_surface_t, void (*)(cairo_surface_t*)>;
using DrawingContext = std::unique_ptr<cairo_t, void (*)(cairo_t*)>;

Surface makeSurface(int width, int height);
Surface makeSurface(int width, int height, const std::vector<uint8_t>& premultipliedPixels);
DrawingContext drawOn(const Surface& surface);
DecodedImage imageOf(const Surface& surface);
