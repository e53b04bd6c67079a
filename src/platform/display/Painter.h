#pragma once

#include "platform/display/Blend.h"
#include "platform/display/Geometry.h"
#include "platform/display/Texture.h"

#include <span>

class Node;
class Stage;

enum class Smoothing : uint8_t { None, Bilinear, Trilinear };

// Straight colours: red, green, blue as factors, 1 unchanged, and alpha.
struct Tint {
    float red = 1, green = 1, blue = 1, alpha = 1;
    static Tint rgb(uint32_t rgb, double alpha = 1)
    {
        return { ((rgb >> 16) & 255) / 255.0f, ((rgb >> 8) & 255) / 255.0f, (rgb & 255) / 255.0f, static_cast<float>(alpha) };
    }
    bool operator==(const Tint&) const = default;
};

// A corner of a quad in the node's own units, with its place on the texture's page from 0 to 1.
struct MeshVertex {
    float x, y, u, v;
    Tint tint;
};

// What a node's draw() speaks to. It gathers quads into batches; the renderer behind it sends them to the GPU.
class Painter {
public:
    virtual ~Painter() = default;

    // Draws a node with its transform, alpha, blend, filter, clip and mask.
    void drawNode(Node& node);

    // The texture at its full size, placed by `place` in the present node's units.
    void image(const Texture& texture, const Matrix& place, const Tint& tint = {}, Smoothing smoothing = Smoothing::Bilinear);
    // The same with a tint for each corner: top left, top right, bottom left, bottom right.
    void image(const Texture& texture, const Matrix& place, std::span<const Tint, 4> corners, Smoothing smoothing);
    // Quads of four vertices each: top left, top right, bottom left, bottom right.
    void quads(const Texture& texture, std::span<const MeshVertex> vertices, Smoothing smoothing = Smoothing::Bilinear);
    // A plain rectangle.
    void rect(const Rect& rect, const Tint& tint);

    // The present state; parts of a node (plates of a skeleton) may change it between save() and restore().
    struct State {
        Matrix matrix; // Own units to target pixels.
        float alpha = 1;
        Blend blend; // Resolved: never Auto; factors are the product of all ancestors'.
        std::string_view blendText; // The nearest one above that is not "auto".
    };
    const State& state() const { return m_state; }
    void setMatrix(const Matrix& matrix) { m_state.matrix = matrix; }
    void save();
    void restore();
    void applyAlpha(double alpha);
    void applyBlend(std::string_view text, const Blend& blend); // A text equal to the nearest above counts once.
    void applyFactors(float red, float green, float blue);
    // Particles draw with factors of their own.
    void setBlendFactors(unsigned source, unsigned destination); // Codes of the particle form; see Particles.
    void clearBlendFactors();

protected:
    State m_state;
};
