#pragma once

#include "platform/display/Bitmap.h"
#include "platform/display/Geometry.h"

// One picture of the GPU, shared by the textures cut from it. Works without a GPU: the renderer uploads it
// when it first draws it, and the pixels stay readable until then.
class TexturePage final : public Object {
public:
    explicit TexturePage(Ref<Bitmap> bitmap);
    TexturePage(int width, int height); // To be drawn by the renderer.
    ~TexturePage() override;

    int width() const { return m_width; }
    int height() const { return m_height; }

    // The renderer's side. The bitmap is dropped after the upload unless the page is kept (glyphs, tests).
    Ref<Bitmap> bitmap;
    bool keepsBitmap = false;
    bool isChanged = true; // The bitmap has news for the GPU.
    int changedTop = 0, changedBottom = 1 << 30; // Only these rows have, once the whole page was uploaded.
    unsigned gpuName = 0;
    uint64_t gpuGeneration = 0; // Of the graphics context that made the name.
    uint64_t gpuContent = 0; // Another number after each upload; 0 before the first.
    bool hasMipmaps = false; // Made when it is first drawn with trilinear smoothing.

    // Names that pages have left behind; the renderer deletes them.
    struct Abandoned {
        unsigned gpuName;
        uint64_t gpuGeneration;
    };
    static std::vector<Abandoned>& abandoned();

private:
    int m_width, m_height;
};

// A rectangle of a page. A trimmed texture stores less than it shows: an image of it measures the full size.
class Texture final : public Object {
public:
    static Ref<Texture> fromBitmap(Ref<Bitmap> bitmap);
    static Ref<Texture> fromColor(uint32_t rgb, double width, double height, double alpha = 1);
    // The region is in the parent's stored pixels; the frame says where they lie in the full picture: x and y
    // of the stored pixels' corner, width and height of the whole. With a density above 1 the frame measures
    // less than the pixels: so many of them make one unit.
    static Ref<Texture> part(const Texture& parent, Rect region, Rect frame, double density = 1);

    double width() const { return m_frame.width; } // Full size.
    double height() const { return m_frame.height; }
    double storedWidth() const { return m_region.width / m_density; }
    double storedHeight() const { return m_region.height / m_density; }
    double density() const { return m_density; } // Pixels of the page for each unit.
    Point storedOffset() const
    {
        return { m_frame.x, m_frame.y };
    } // Of the stored pixels in the full picture.
    String name; // The asset's, in dumps.

    const Rect& region() const { return m_region; } // On the page, in pixels.
    TexturePage& page() const { return *m_page; }

    // The region's edges on the page, from 0 to 1.
    struct Span {
        float left, top, right, bottom;
    };
    const Span& span() const { return m_span; }

    // Gives the pixels back early. A node that still shows the texture keeps it alive.
    void dispose();

    Texture(Ref<TexturePage> page, Rect region, Rect frame, double density = 1);
    ~Texture() override;
    static size_t liveCount();

private:
    Ref<TexturePage> m_page;
    Rect m_region;
    Rect m_frame;
    double m_density;
    Span m_span;
};
