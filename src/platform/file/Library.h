#pragma once

#include "platform/display/Bitmap.h"
#include "platform/value/Scope.h"

#include <map>

// Pictures, fonts and symbols that come in library files, found by name once their file is loaded. A library
// holds no code: it is deflated AMF3 of {fonts: name to font file, images: name to png or jpg, symbols: name
// to symbol record}.
class ResourceLibrary {
public:
    static ResourceLibrary& instance();

    // Answers whether the bytes were a library. Later libraries replace names of earlier ones.
    Ref<Cancelable> load(Bytes file, Callback<void(bool)> done);

    // A bitmap of its own each time; null for a missing name.
    Ref<Bitmap> image(std::string_view name) const;
    // The same from a worker, with null for a broken picture. Answers null, and never calls, for a missing
    // name.
    Ref<Cancelable> loadImage(std::string_view name, Callback<void(Ref<Bitmap>)> done) const;
    // One bitmap for all who hold it at the same time. Not to be changed.
    Ref<Bitmap> sharedImage(std::string_view name) const;
    Value font(std::string_view name) const; // The font file's bytes, or none.
    Value symbol(std::string_view name) const; // The record, or none.

    void clear();

private:
    ResourceLibrary() = default;
    static void take(const Value& entries, const Value& all);

    Value m_fonts = Value::record();
    Value m_images = Value::record();
    Value m_symbols = Value::record();
    mutable std::map<String, Weak<Bitmap>, std::less<>> m_shared;
};
