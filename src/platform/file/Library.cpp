/*
 * Unpacks library files into three records and hands out their content by name. load inflates in a
 * job, then parses and merges in the answer, so names are found only after that. Pictures stay as
 * png or jpg bytes until image or loadImage decodes them. sharedImage builds on image and
 * remembers its bitmaps weakly, so the cache alone keeps none alive.
 */
#include "platform/file/Library.h"

#include "platform/app/Log.h"
#include "platform/app/Work.h"
#include "platform/display/ImageFile.h"
#include "platform/file/Assets.h"
#include "platform/value/Amf3.h"
#include "platform/value/Compression.h"

namespace {

Ref<Bitmap> bitmapOf(std::string_view name, DecodedImage image)
{
    if (!image.isValid()) {
        logLine("library", String(name) + " is no picture");
        return nullptr;
    }
    return make<Bitmap>(image.width, image.height, std::move(image.premultipliedPixels));
}

}

ResourceLibrary& ResourceLibrary::instance()
{
    static ResourceLibrary library;
    return library;
}

Ref<Cancelable> ResourceLibrary::load(Bytes file, Callback<void(bool)> done)
{
    return workThen<std::optional<Bytes>>([file = std::move(file)] { return inflateBytes(file); },
        [this, done = std::move(done)](std::optional<Bytes>& inflated) {
            const auto library = inflated ? readAmf3(*inflated) : std::nullopt;
            const bool isLibrary = library && library->isRecord();
            // A file that fails to inflate or parse changes nothing; what earlier libraries
            // brought stays.
            if (isLibrary) {
                take((*library)["fonts"], m_fonts);
                take((*library)["images"], m_images);
                take((*library)["symbols"], m_symbols);
                // A new picture may now stand under an old name, so sharedImage has to decode
                // afresh. Bitmaps already handed out stay as they are.
                m_shared.clear();
            } else {
                logLine("library", "a file is no library");
            }
            done(isLibrary);
        });
}

void ResourceLibrary::take(const Value& entries, const Value& all)
{
    // Merges name by name: with "a" and "b" present, a library holding "b" and "c" replaces "b",
    // adds "c" and leaves "a".
    for (const auto& [name, entry] : entries.entries())
        all.set(name, entry);
}

Ref<Bitmap> ResourceLibrary::image(std::string_view name) const
{
    const Value file = m_images[name];
    if (!file.isBytes()) {
        AssetManager::noteMissing("picture", name);
        return nullptr;
    }
    return bitmapOf(name, decodeImage(file.bytesRef()));
}

Ref<Cancelable> ResourceLibrary::loadImage(std::string_view name, Callback<void(Ref<Bitmap>)> done) const
{
    const Value file = m_images[name];
    // Unlike image, this logs nothing for a missing name; the caller must check for null, as done
    // will not run.
    if (!file.isBytes())
        return nullptr;
    // The name is copied, because the caller's view may be gone when the answer comes.
    return workThen<DecodedImage>([bytes = file.bytesRef()] { return decodeImage(bytes); },
        [name = String(name), done = std::move(done)](
            DecodedImage& image) { done(bitmapOf(name, std::move(image))); });
}

Ref<Bitmap> ResourceLibrary::sharedImage(std::string_view name) const
{
    // An entry may outlive its bitmap; then lock gives null and the picture is decoded again
    // below.
    if (const auto found = m_shared.find(name); found != m_shared.end())
        if (const auto bitmap = found->second.lock())
            return bitmap;
    const auto bitmap = image(name);
    // A failure is stored as an empty link, which never locks, so the next call tries again.
    m_shared[String(name)] = bitmap;
    return bitmap;
}

Value ResourceLibrary::font(std::string_view name) const { return m_fonts[name]; }
Value ResourceLibrary::symbol(std::string_view name) const { return m_symbols[name]; }

void ResourceLibrary::clear()
{
    m_fonts.clear();
    m_images.clear();
    m_symbols.clear();
    m_shared.clear();
}
