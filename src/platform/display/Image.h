#pragma once

#include "platform/display/Node.h"
#include "platform/display/Painter.h"

// Whether an image takes the size of a new texture or keeps its own.
enum class ImageSize { OfTexture, Kept };

// Shows a texture. Corners count 0 top left, 1 top right, 2 bottom left, 3 bottom right.
class Image : public Node {
public:
    explicit Image(Ref<Texture> texture = nullptr); // Without a texture it measures 0 x 0.

    const Ref<Texture>& texture() const { return m_texture; }
    void setTexture(Ref<Texture> texture, ImageSize size = ImageSize::OfTexture);

    uint32_t color() const { return cornerColor(0); }
    void setColor(uint32_t rgb); // All four corners.
    uint32_t cornerColor(int corner) const { return m_colors[corner]; }
    void setCornerColor(int corner, uint32_t rgb);
    void setCornerAlpha(int corner, double alpha);

    void setSmoothing(Smoothing smoothing) { m_smoothing = smoothing; }

    void dispose() override;
    Rect measure() const override { return { 0, 0, m_width, m_height }; }
    void draw(Painter& painter) override;
    std::string_view typeName() const override { return "image"; }
    String shownTexture() const override { return m_texture ? m_texture->name : String(); }

private:
    void tintsChanged();

    Ref<Texture> m_texture;
    double m_width = 0, m_height = 0;
    std::array<Tint, 4> m_tints;
    std::array<uint32_t, 4> m_colors { 0xFFFFFF, 0xFFFFFF, 0xFFFFFF, 0xFFFFFF };
    Smoothing m_smoothing = Smoothing::Bilinear;
    bool m_isEvenlyTinted = true;
};
