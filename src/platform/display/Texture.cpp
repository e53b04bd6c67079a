/*
 * Makes textures as rectangles of shared pages and looks after what a page leaves behind. Textures
 * cut from one picture hold the same TexturePage, so its pixels go when the last of them does. A
 * page that has a GPU name does not delete it but puts it on the abandoned() list with its
 * generation.
 */
#include "platform/display/Texture.h"

namespace {

size_t s_liveCount = 0;

uint8_t toByte(double unit) { return static_cast<uint8_t>(std::clamp(unit, 0.0, 1.0) * 255 + 0.5); }

}

// The sizes are read from the member, as the parameter has been moved from by then.
TexturePage::TexturePage(Ref<Bitmap> bitmap)
    : bitmap(std::move(bitmap))
    , m_width(this->bitmap->width())
    , m_height(this->bitmap->height())
{
}

TexturePage::TexturePage(int width, int height)
    : m_width(width)
    , m_height(height)
{
}

TexturePage::~TexturePage()
{
    if (gpuName)
        abandoned().push_back({ gpuName, gpuGeneration });
}

std::vector<TexturePage::Abandoned>& TexturePage::abandoned()
{
    static auto& names
        = *new std::vector<Abandoned>; // Pages may go after everything else at the end of the program.
    return names;
}

Ref<Texture> Texture::fromBitmap(Ref<Bitmap> bitmap)
{
    // Measured before the bitmap is moved into the page.
    const Rect whole { 0, 0, static_cast<double>(bitmap->width()), static_cast<double>(bitmap->height()) };
    return make<Texture>(make<TexturePage>(std::move(bitmap)), whole, whole);
}

// One pixel is enough: what lies beyond a page's edge shows the colour of the edge.
Ref<Texture> Texture::fromColor(uint32_t rgb, double width, double height, double alpha)
{
    auto bitmap = make<Bitmap>(1, 1);
    // Colours are stored multiplied by alpha: 0xFF8000 at alpha 0.5 gives the bytes 128, 64, 0 and
    // 128.
    for (int i = 0; i < 3; ++i)
        bitmap->row(0)[i] = toByte(((rgb >> (16 - 8 * i)) & 255) / 255.0 * std::clamp(alpha, 0.0, 1.0));
    bitmap->row(0)[3] = toByte(alpha);
    const Rect whole { 0, 0, std::max(width, 0.0), std::max(height, 0.0) };
    return make<Texture>(make<TexturePage>(std::move(bitmap)), whole, whole);
}

Ref<Texture> Texture::part(const Texture& parent, Rect region, Rect frame, double density)
{
    // Densities multiply: in a parent of density 2 whose region starts at 100, a part at x 10 and
    // 30 wide starts at 120, is 60 wide and has twice its own density.
    const double pixels = parent.m_density;
    return make<Texture>(parent.m_page,
        Rect { parent.m_region.x + region.x * pixels, parent.m_region.y + region.y * pixels,
            region.width * pixels, region.height * pixels },
        frame, density * pixels);
}

Texture::Texture(Ref<TexturePage> page, Rect region, Rect frame, double density)
    : m_page(std::move(page))
    , m_region(region)
    , m_frame(frame)
    , m_density(density)
    , m_span { static_cast<float>(region.x / m_page->width()),
        static_cast<float>(region.y / m_page->height()), static_cast<float>(region.right() / m_page->width()),
        static_cast<float>(region.bottom() / m_page->height()) }
{
    ++s_liveCount;
}

Texture::~Texture() { --s_liveCount; }

void Texture::dispose()
{
    // Whoever else holds it may still show it.
    if (referenceCount() == 1 && m_page->referenceCount() == 1 && (m_page->bitmap || m_page->gpuName))
        m_page = make<TexturePage>(make<Bitmap>(1, 1));
}

size_t Texture::liveCount() { return s_liveCount; }
