#pragma once

#include "platform/display/Node.h"
#include "platform/display/Painter.h"

enum class SliceAxis { Horizontal, Vertical };

// A texture with its cuts; nodes share it, and it can be kept and put back.
class ThreeSliceTextures final : public Object {
public:
    // The sizes of the first and the middle region in texture units; the rest is the last.
    ThreeSliceTextures(
        Ref<Texture> texture, double first, double middle, SliceAxis axis = SliceAxis::Horizontal);

    const Ref<Texture>& texture() const { return m_texture; }
    double first() const { return m_first; }
    double middle() const { return m_middle; }
    SliceAxis axis() const { return m_axis; }

private:
    Ref<Texture> m_texture;
    double m_first, m_middle;
    SliceAxis m_axis;
};

class NineSliceTextures final : public Object {
public:
    NineSliceTextures(Ref<Texture> texture, Rect centre);

    const Ref<Texture>& texture() const { return m_texture; }
    const Rect& centre() const { return m_centre; } // Held to the texture.

private:
    Ref<Texture> m_texture;
    Rect m_centre;
};

// What both have in common: a box of its own, a tint and the smoothing.
class SliceNode : public Node {
public:
    uint32_t color() const { return m_color; }
    void setColor(uint32_t rgb) { m_color = rgb; }
    Rect measure() const override { return { 0, 0, m_width, m_height }; }

protected:
    bool hasBox() const override { return true; }
    void setBox(double width, double height) override;
    // Where the cuts lie in the texture's full units and in the box. Of three pieces the middle one
    // stretches.
    struct Cuts {
        std::array<double, 4> source, target;
        int pieces;
    };
    static Cuts cutInThree(
        double sourceLength, double first, double middle, double targetLength, double endScale);
    void drawPieces(Painter& painter, const Texture& texture, const Cuts& across, const Cuts& down) const;

    double m_width = 0, m_height = 0;
    uint32_t m_color = 0xFFFFFF;
};

// Only the middle stretches along the axis; the ends keep their proportions.
class ThreeSlice final : public SliceNode {
public:
    explicit ThreeSlice(Ref<ThreeSliceTextures> textures); // As large as the texture.

    const Ref<ThreeSliceTextures>& textures() const { return m_textures; }
    void setTextures(Ref<ThreeSliceTextures> textures) { m_textures = std::move(textures); } // The box stays.

    void dispose() override;
    void draw(Painter& painter) override;
    std::string_view typeName() const override { return "threeslice"; }
    String shownTexture() const override { return m_textures ? m_textures->texture()->name : String(); }

private:
    Ref<ThreeSliceTextures> m_textures;
};

// Corners keep their size, edges stretch along one side, the centre both ways.
class NineSlice final : public SliceNode {
public:
    explicit NineSlice(Ref<NineSliceTextures> textures); // As large as the texture.

    const Ref<NineSliceTextures>& textures() const { return m_textures; }
    void setTextures(Ref<NineSliceTextures> textures) { m_textures = std::move(textures); } // The box stays.

    void dispose() override;
    void draw(Painter& painter) override;
    std::string_view typeName() const override { return "nineslice"; }
    String shownTexture() const override { return m_textures ? m_textures->texture()->name : String(); }

private:
    Ref<NineSliceTextures> m_textures;
};
