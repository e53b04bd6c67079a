/*
 * Keeps a texture, its shown size and a tint for each corner, and picks the simplest painter call
 * that can show them. The setters keep the even-tint flag up to date so that draw need not compare
 * corners.
 */
#include "platform/display/Image.h"

Image::Image(Ref<Texture> texture) { setTexture(std::move(texture)); }

void Image::setTexture(Ref<Texture> texture, ImageSize size)
{
    m_texture = std::move(texture);
    if (size == ImageSize::OfTexture) {
        m_width = m_texture ? m_texture->width() : 0;
        m_height = m_texture ? m_texture->height() : 0;
    }
}

void Image::setColor(uint32_t rgb)
{
    for (int corner = 0; corner < 4; ++corner)
        setCornerColor(corner, rgb);
}

void Image::setCornerColor(int corner, uint32_t rgb)
{
    m_colors[corner] = rgb;
    // The tint is rebuilt from the colour, so the corner's alpha is handed on.
    m_tints[corner] = Tint::rgb(rgb, m_tints[corner].alpha);
    tintsChanged();
}

void Image::setCornerAlpha(int corner, double alpha)
{
    m_tints[corner].alpha = static_cast<float>(std::clamp(alpha, 0.0, 1.0));
    tintsChanged();
}

// Must follow every change of a tint: with a stale flag, draw would paint all corners like the
// first.
void Image::tintsChanged()
{
    m_isEvenlyTinted
        = std::all_of(m_tints.begin(), m_tints.end(), [this](auto& tint) { return tint == m_tints[0]; });
}

void Image::dispose()
{
    setTexture(nullptr);
    Node::dispose();
}

void Image::draw(Painter& painter)
{
    if (!m_texture)
        return;
    const bool isFullSize = m_width == m_texture->width() && m_height == m_texture->height();
    if (isFullSize && m_isEvenlyTinted) [[likely]]
        return painter.image(*m_texture, m_tints[0], m_smoothing);
    // The sizes are divisors below.
    if (m_texture->width() <= 0 || m_texture->height() <= 0)
        return;
    // Stretches the texture to the shown size: 200 over a texture 100 wide gives a = 2.
    const Matrix place { .a = m_width / m_texture->width(), .d = m_height / m_texture->height() };
    if (m_isEvenlyTinted)
        painter.image(*m_texture, place, m_tints[0], m_smoothing);
    else
        painter.image(*m_texture, place, m_tints, m_smoothing);
}
