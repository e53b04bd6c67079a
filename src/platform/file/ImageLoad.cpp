/*
 * Reads and decodes a picture in the job given to workThen and makes the Bitmap only in the
 * answer; a file that cannot be read takes the same way as a broken one, through an invalid
 * DecodedImage.
 */
#include "platform/app/Work.h"
#include "platform/display/ImageFile.h"
#include "platform/file/Files.h"
#include "platform/file/WholeFile.h"

Ref<Cancelable> Files::loadImage(std::string_view address, Callback<void(Ref<Bitmap>)> done)
{
    return workThen<DecodedImage>(
        [path = systemPath(address)] {
            const auto file = readWholeFile(path);
            return file ? decodeImage(*file) : DecodedImage();
        },
        [done = std::move(done)](DecodedImage& image) {
            done(image.isValid()
                    ? make<Bitmap>(image.width, image.height, std::move(image.premultipliedPixels))
                    : nullptr);
        });
}
