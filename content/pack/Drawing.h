#pragma once

#include "pack/Source.h"
#include "platform/display/Bitmap.h"
#include "platform/display/Geometry.h"
#include "platform/value/ByteView.h"

#include <map>

// Fills for the colour tokens of a drawing: "robe" for var(--robe).
using Colours = std::map<String, String, std::less<>>;

// A drawing in pixels, cut to what shows.
struct Picture {
    int width = 0, height = 0;
    std::vector<uint8_t> premultipliedPixels;
    double density = 1; // Pixels for each unit.
    Point corner; // Of the pixels, from the drawing's own point 0,0, in units.
    Rect box; // Of the whole drawing, from the same point.

    bool isEmpty() const { return width == 0; }
    Bytes pack() const;
    static std::optional<Picture> unpack(ByteView bytes);
};

// Of an image that fills the box.
Picture cutToContent(const DecodedImage& image, double density, const Rect& box);

// The whole drawing again, what was cut off included.
Ref<Bitmap> wholeBitmap(const Picture& picture);

// The drawing with its tokens replaced. A token with "-dark", "-deep" or "-light" behind its name is a shade
// of the token; one without a colour takes what stands after the comma: var(--robe, #804020).
String fillTokens(const Source& drawing, const Colours& colours);

// SVG; one unit of the view box is one unit on the screen.
Picture renderDrawing(const Source& drawing, const String& filledText, double density);
Picture readPhoto(const Source& file, double density); // png or jpg that already has its pixels.
