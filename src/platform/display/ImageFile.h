#pragma once

#include "platform/display/Bitmap.h"

#include <span>

constexpr int kMaxImageSide = 8192;

// Reads png and jpg; callable on workers. Not valid when the bytes are no such picture or a side is too long.
DecodedImage decodeImage(std::span<const uint8_t> file);

constexpr int kPngWriterVersion = 1; // As kAmf3WriterVersion.

// A png file of the picture.
std::vector<uint8_t> encodePng(const Bitmap& bitmap);
