/*
 * Turns vector drawings and photos into Pictures, which hold only the part that shows and remember
 * where it lay. For a drawing, fillTokens first puts real colours in place of its tokens, and
 * renderDrawing then has librsvg draw the filled text. Photos are only decoded. Both ways end in
 * cutToContent, which trims the empty margin. pack and unpack turn a Picture into bytes and back,
 * and wholeBitmap sets it at its old place in the full box again.
 */
#include "pack/Drawing.h"

#include "pack/Surface.h"
#include "platform/display/ImageFile.h"
#include "platform/value/Amf3.h"
#include "platform/value/Compression.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <librsvg/rsvg.h>
#include <memory>

namespace {

constexpr int kMostPixels = 4096; // On a side.

struct Shade {
    std::string_view suffix;
    int toward; // Black or white.
    double share;
};
constexpr Shade kShades[] { { "-light", 255, 0.28 }, { "-dark", 0, 0.22 }, { "-deep", 0, 0.45 } };

std::optional<std::array<int, 3>> parseColour(std::string_view text)
{
    unsigned number = 0;
    if (text.size() != 7 || text[0] != '#'
        || std::from_chars(text.data() + 1, text.data() + 7, number, 16).ptr != text.data() + 7)
        return std::nullopt;
    return std::array<int, 3> { static_cast<int>(number >> 16), static_cast<int>(number >> 8 & 255),
        static_cast<int>(number & 255) };
}

// Moves each part by the share toward black or white. "#c86400" with "-dark" keeps 78 percent: 200
// becomes 156, 100 becomes 78, so the result is "#9c4e00". The result lies between the part and 0
// or 255, so two hex digits are enough. A colour in another form than #rrggbb comes back
// unchanged.
String shaded(const String& colour, const Shade& shade)
{
    const auto parts = parseColour(colour);
    if (!parts)
        return colour;
    String result = "#";
    for (const int part : *parts) {
        const int mixed = static_cast<int>(std::lround(part + (shade.toward - part) * shade.share));
        result += "0123456789abcdef"[mixed >> 4];
        result += "0123456789abcdef"[mixed & 15];
    }
    return result;
}

// A colour given under the full name goes before a derived one. Otherwise the last suffix is taken
// off and the rest looked up in the same way, so "red-light-dark" is red made lighter, then
// darker.
std::optional<String> colourOf(std::string_view token, const Colours& colours)
{
    if (const auto found = colours.find(token); found != colours.end())
        return found->second;
    for (const Shade& shade : kShades)
        if (token.ends_with(shade.suffix))
            if (const auto base = colourOf(token.substr(0, token.size() - shade.suffix.size()), colours))
                return shaded(*base, shade);
    return std::nullopt;
}

// The columns or rows that show, with one more at each side where the picture goes on.
struct Extent {
    // The end is the first one that no longer belongs to it.
    int from, to;
};

// If 3 to 5 of 10 show, the answer is 2 to 7. If none shows, both ends meet at the length and the
// last one alone remains, so an empty picture still has a pixel.
template <class Shows> Extent extent(int length, const Shows& shows)
{
    int from = 0, to = length;
    while (from < to && !shows(from))
        ++from;
    while (to > from && !shows(to - 1))
        --to;
    return { std::max(from - 1, 0), std::min(to + 1, length) };
}

// Picks the line out of the library's message, or stays with 1 if it has none, and cuts off what
// stands before the actual complaint.
[[noreturn]] void failDrawing(const Source& drawing, const GError* error)
{
    std::string_view message = error ? error->message : "cannot be drawn";
    int line = 1;
    if (const size_t place = message.find("line "); place != std::string_view::npos)
        std::from_chars(message.data() + place + 5, message.data() + message.size(), line);
    constexpr std::string_view kBegin = "of data: ";
    if (const size_t place = message.find(kBegin); place != std::string_view::npos)
        message.remove_prefix(place + kBegin.size());
    while (message.ends_with('\n'))
        message.remove_suffix(1);
    throw SourceFault(drawing.path, line, message);
}

}

// The corner is kept in units of the drawing, not in pixels: with density 2, ten columns cut off
// at the left move it by 5.
Picture cutToContent(const DecodedImage& image, double density, const Rect& box)
{
    const auto alpha = [&](int x, int y) {
        return image.premultipliedPixels[(static_cast<size_t>(y) * image.width + x) * 4 + 3];
    };
    const Extent rows = extent(image.height, [&](int y) {
        for (int x = 0; x < image.width; ++x)
            if (alpha(x, y))
                return true;
        return false;
    });
    // Rows outside the extent just found are empty, so they need no second look.
    const Extent columns = extent(image.width, [&](int x) {
        for (int y = rows.from; y < rows.to; ++y)
            if (alpha(x, y))
                return true;
        return false;
    });
    Picture picture { .density = density,
        .corner = { box.x + columns.from / density, box.y + rows.from / density },
        .box = box };
    picture.width = std::max(columns.to - columns.from, 1);
    picture.height = std::max(rows.to - rows.from, 1);
    for (int y = 0; y < picture.height; ++y) {
        const auto row = image.premultipliedPixels.begin()
            + (static_cast<ptrdiff_t>(rows.from + y) * image.width + columns.from) * 4;
        picture.premultipliedPixels.insert(picture.premultipliedPixels.end(), row, row + picture.width * 4);
    }
    return picture;
}

// unpack reads these values by their position, so the two must change together. The pixels come
// last here, at index 9, though they are the third field of a Picture.
Bytes Picture::pack() const
{
    const Value record = Value::list({ width, height, density, corner.x, corner.y, box.x, box.y, box.width,
        box.height, Value::bytes(premultipliedPixels) });
    return deflateBytes(*writeAmf3(record));
}

std::optional<Picture> Picture::unpack(ByteView bytes)
{
    const auto inflated = inflateBytes(bytes);
    const auto record = inflated ? readAmf3(*inflated) : std::nullopt;
    if (!record || !record->at(9).isBytes())
        return std::nullopt;
    const auto number = [&](int index) { return record->at(index).toNumber(0); };
    Picture picture { record->at(0).toInt(), record->at(1).toInt(), record->at(9).bytesRef(), number(2),
        { number(3), number(4) }, { number(5), number(6), number(7), number(8) } };
    // A picture of 10 x 5 must bring 200 bytes; the row arithmetic of wholeBitmap counts on it.
    if (picture.premultipliedPixels.size() != static_cast<size_t>(picture.width) * picture.height * 4)
        return std::nullopt;
    return picture;
}

Ref<Bitmap> wholeBitmap(const Picture& picture)
{
    const auto pixels = [&](double units) { return static_cast<int>(std::lround(units * picture.density)); };
    const int left = pixels(picture.corner.x - picture.box.x), top = pixels(picture.corner.y - picture.box.y);
    // Rounding can make the box smaller than what was drawn. A box 10.1 wide at density 2 rounds
    // to 20, but renderDrawing draws 21 columns; the larger number keeps the copy inside the
    // bitmap.
    const auto bitmap = make<Bitmap>(std::max(pixels(picture.box.width), left + picture.width),
        std::max(pixels(picture.box.height), top + picture.height));
    for (int y = 0; y < picture.height; ++y)
        std::copy_n(picture.premultipliedPixels.begin() + static_cast<ptrdiff_t>(y) * picture.width * 4,
            picture.width * 4, bitmap->row(top + y) + left * 4);
    return bitmap;
}

// Replaces each var(--name) or var(--name, other). A known colour wins, then the text after the
// comma, and with neither the drawing fails. A token reaches to the first closing bracket.
String fillTokens(const Source& drawing, const Colours& colours)
{
    constexpr std::string_view kOpening = "var(--";
    const String& text = drawing.text;
    String filled;
    size_t done = 0;
    for (size_t place; (place = text.find(kOpening, done)) != String::npos;) {
        const size_t end = text.find(')', place);
        const size_t comma = std::min(text.find(',', place), end);
        if (end == String::npos)
            drawing.fail(text.substr(place, 20), "a colour token has no end");
        const String token = text.substr(place + kOpening.size(), comma - place - kOpening.size());
        filled.append(text, done, place - done);
        if (const auto colour = colourOf(token, colours))
            filled += *colour;
        else if (comma < end)
            filled.append(text, comma + 1, end - comma - 1);
        else
            drawing.fail(text.substr(place, end - place), "no colour is given for " + token);
        // Goes on behind the token in the source text, so what was put in is not searched again.
        done = end + 1;
    }
    filled.append(text, done);
    return filled;
}

// The picture comes from the filled text; the source serves to name the place of a fault.
Picture renderDrawing(const Source& drawing, const String& filledText, double density)
{
    GError* error = nullptr;
    const std::unique_ptr<RsvgHandle, void (*)(void*)> handle(
        rsvg_handle_new_from_data(
            reinterpret_cast<const guint8*>(filledText.data()), filledText.size(), &error),
        g_object_unref);
    if (!handle)
        failDrawing(drawing, error);

    gboolean hasWidth, hasHeight, hasBox;
    RsvgLength statedWidth, statedHeight;
    RsvgRectangle box;
    rsvg_handle_get_intrinsic_dimensions(
        handle.get(), &hasWidth, &statedWidth, &hasHeight, &statedHeight, &hasBox, &box);
    // The size comes from the viewBox alone; a stated width or height is not used.
    if (!hasBox)
        drawing.fail("<svg", "the drawing has no viewBox");
    // Rounds up so that no part of a pixel is lost, but lets a hundredth pass: 100.005 gives 100,
    // not 101.
    const int width = static_cast<int>(std::ceil(box.width * density - 0.01));
    const int height = static_cast<int>(std::ceil(box.height * density - 0.01));
    if (width < 1 || height < 1 || width > kMostPixels || height > kMostPixels)
        drawing.fail("viewBox", "the drawing is empty or too large");
    const Surface surface = makeSurface(width, height);
    // The whole viewBox is scaled onto the surface from its corner; where the box itself begins
    // goes only into the Picture.
    const RsvgRectangle viewport { 0, 0, box.width * density, box.height * density };
    if (!rsvg_handle_render_document(handle.get(), drawOn(surface).get(), &viewport, &error))
        failDrawing(drawing, error);
    return cutToContent(imageOf(surface), density, { box.x, box.y, box.width, box.height });
}

// A photo has no units of its own, so its box starts at 0, 0 and is its pixels divided by the
// density: 300 pixels at density 2 are 150 wide.
Picture readPhoto(const Source& file, double density)
{
    const DecodedImage image = decodeImage(bytesOf(file.text));
    if (!image.isValid())
        throw SourceFault(file.path, 1, "is no picture");
    return cutToContent(image, density, { 0, 0, image.width / density, image.height / density });
}
