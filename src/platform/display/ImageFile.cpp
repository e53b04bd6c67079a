/*
 * Reads PNG and JPEG files into RGBA pixels with premultiplied alpha, and writes a bitmap as PNG.
 * The decoder is chosen by the first bytes of the file, and a file that can't be read gives an
 * empty image. Both decoders check the size in the header before they reserve memory for pixels.
 * JPEG errors leave the library by a long jump, which shapes how that half is split into
 * functions.
 */
#include "platform/display/ImageFile.h"

#include <csetjmp>
#include <cstdio>

#include <jpeglib.h>

#include <jerror.h>
#include <png.h>

namespace {

constexpr int kMaxScans = 200; // A small file can ask for thousands of passes over a large picture.

bool isAllowedSize(unsigned width, unsigned height)
{
    return width > 0 && height > 0 && width <= unsigned { kMaxImageSide }
    && height <= unsigned { kMaxImageSide };
}

void premultiply(std::vector<uint8_t>& pixels)
{
    for (size_t i = 0; i + 3 < pixels.size(); i += 4) {
        const unsigned alpha = pixels[i + 3];
        if (alpha == 255)
            continue;
        for (size_t color = i; color < i + 3; ++color) {
            // Divides by 255 with rounding, without a division: 200 at alpha 128 gives 25728, then
            // (25728 + 100) >> 8 = 100.
            const unsigned product = pixels[color] * alpha + 128;
            pixels[color] = static_cast<uint8_t>((product + (product >> 8)) >> 8);
        }
    }
}

DecodedImage decodePng(std::span<const uint8_t> file)
{
    png_image header {};
    header.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&header, file.data(), file.size()))
        return {};
    if (!isAllowedSize(header.width, header.height)) {
        // Needed on this way out only; png_image_finish_read frees the reader itself, even when it
        // fails.
        png_image_free(&header);
        return {};
    }
    // Set before the buffer is made, as PNG_IMAGE_SIZE depends on the format.
    header.format = PNG_FORMAT_RGBA;
    DecodedImage image { static_cast<int>(header.width), static_cast<int>(header.height),
        std::vector<uint8_t>(PNG_IMAGE_SIZE(header)) };
    if (!png_image_finish_read(&header, nullptr, image.premultipliedPixels.data(), 0, nullptr))
        return {};
    premultiply(image.premultipliedPixels);
    return image;
}

// All that the callbacks need; they find it through client_data. It belongs to decodeJpeg, so it
// outlives a jump out of readJpeg.
struct JpegReader {
    jpeg_decompress_struct info;
    jpeg_error_mgr errors;
    jpeg_progress_mgr progress;
    std::jmp_buf failed;
};

// Nothing with a destructor may live here, as errors jump out of it.
bool readJpeg(JpegReader& reader, std::span<const uint8_t> file, DecodedImage& image)
{
    auto& info = reader.info;
    // The callbacks jump back to here, so this has to stand before the first call into the
    // library.
    if (setjmp(reader.failed))
        return false;
    jpeg_create_decompress(&info);
    // Creating clears the struct except for err and client_data, so this can't be set earlier.
    info.progress = &reader.progress;
    jpeg_mem_src(&info, file.data(), file.size());
    if (jpeg_read_header(&info, TRUE) != JPEG_HEADER_OK
        || !isAllowedSize(info.image_width, info.image_height))
        return false;
    // Comes after the header, which sets a default. The library fills alpha with 255, so these
    // pixels need no premultiplying.
    info.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&info);
    image.width = static_cast<int>(info.output_width);
    image.height = static_cast<int>(info.output_height);
    const size_t stride = size_t(info.output_width) * 4;
    image.premultipliedPixels.resize(stride * info.output_height);
    while (info.output_scanline < info.output_height) {
        JSAMPROW row = image.premultipliedPixels.data() + stride * info.output_scanline;
        jpeg_read_scanlines(&info, &row, 1);
    }
    return true;
}

DecodedImage decodeJpeg(std::span<const uint8_t> file)
{
    JpegReader reader {};
    reader.info.err = jpeg_std_error(&reader.errors);
    reader.info.client_data = &reader;
    reader.errors.output_message = [](j_common_ptr) {};
    // Other warnings are passed over and the picture is kept.
    reader.errors.emit_message = [](j_common_ptr info, int) {
        if (info->err->msg_code == JWRN_JPEG_EOF) // Cut short; the rest would come out grey.
            std::longjmp(static_cast<JpegReader*>(info->client_data)->failed, 1);
    };
    // The library requires that error_exit does not return.
    reader.errors.error_exit
        = [](j_common_ptr info) { std::longjmp(static_cast<JpegReader*>(info->client_data)->failed, 1); };
    // Called as the scans are read, so a file with too many is given up midway.
    reader.progress.progress_monitor = [](j_common_ptr info) {
        auto* const reader = static_cast<JpegReader*>(info->client_data);
        if (reader->info.input_scan_number > kMaxScans)
            std::longjmp(reader->failed, 1);
    };
    DecodedImage image;
    const bool isRead = readJpeg(reader, file, image);
    // Runs after a failure too. As the reader starts out zeroed, this works even if creating it
    // failed.
    jpeg_destroy_decompress(&reader.info);
    return isRead ? std::move(image) : DecodedImage {};
}

}

DecodedImage decodeImage(std::span<const uint8_t> file)
{
    constexpr uint8_t kPng[] { 0x89, 'P', 'N', 'G' }, kJpeg[] { 0xFF, 0xD8 };
    const auto begins = [&](std::span<const uint8_t> mark) {
        return file.size() > mark.size() && std::equal(mark.begin(), mark.end(), file.begin());
    };
    return begins(kPng) ? decodePng(file) : begins(kJpeg) ? decodeJpeg(file) : DecodedImage {};
}

std::vector<uint8_t> encodePng(const Bitmap& bitmap)
{
    std::vector<uint8_t> straight = bitmap.pixels();
    // PNG wants straight colours. Alpha 0 would divide by zero and 255 changes nothing, so both
    // are skipped. The way back is not exact: 200 at alpha 128 was stored as 100 and returns as
    // 199. The limit of 255 catches colours greater than their alpha.
    for (size_t i = 0; i + 3 < straight.size(); i += 4)
        if (const unsigned alpha = straight[i + 3]; alpha && alpha < 255)
            for (size_t color = i; color < i + 3; ++color)
                straight[color]
                    = static_cast<uint8_t>(std::min(255u, (straight[color] * 255u + alpha / 2) / alpha));
    png_image header {};
    header.version = PNG_IMAGE_VERSION;
    header.width = static_cast<png_uint_32>(bitmap.width());
    header.height = static_cast<png_uint_32>(bitmap.height());
    header.format = PNG_FORMAT_RGBA;
    header.flags = PNG_IMAGE_FLAG_FAST;
    // The upper bound for this picture; writing replaces it with the true size, to which the file
    // is then cut. A failure leaves the result empty.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(header);
    std::vector<uint8_t> file(size);
    if (!png_image_write_to_memory(&header, file.data(), &size, 0, straight.data(), 0, nullptr))
        size = 0;
    file.resize(size);
    return file;
}
