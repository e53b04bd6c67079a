#pragma once

#include "platform/display/Blend.h"
#include "platform/display/Geometry.h"
#include "platform/display/Texture.h"

#include <span>

class Container;
class DrawList;
class Node;

enum class Smoothing : uint8_t { None, Bilinear, Trilinear };

// Straight colours: red, green, blue as factors, 1 unchanged, and alpha.
struct Tint {
    float red = 1, green = 1, blue = 1, alpha = 1;
    static Tint rgb(uint32_t rgb, double alpha = 1)
    {
        return { ((rgb >> 16) & 255) / 255.0f, ((rgb >> 8) & 255) / 255.0f, (rgb & 255) / 255.0f,
            static_cast<float>(alpha) };
    }
    bool operator==(const Tint&) const = default;
};

// A corner of a quad in the node's own units, with its place on the texture's page from 0 to 1.
struct MeshVertex {
    float x, y, u, v;
    Tint tint;
};

// What a node's draw() speaks to. It turns the tree into a list of batches, which the renderer sends to the
// GPU.
class Painter {
public:
    explicit Painter(DrawList& list, const Matrix& matrix = {});
    ~Painter();
    Painter(const Painter&) = delete;
    Painter& operator=(const Painter&) = delete;

    // Draws a node with its transform, alpha, blend, filter, clip and mask.
    void drawNode(Node& node);
    // The same at another place; it is drawn even if it is invisible itself.
    void drawNodeAt(Node& node, const Matrix& place);

    // The texture at its full size, in the present node's units.
    void image(const Texture& texture, const Tint& tint = {}, Smoothing smoothing = Smoothing::Bilinear)
    {
        addImage(texture, m_state.matrix, tint, smoothing);
    }
    // Placed by `place` in the present node's units.
    void image(const Texture& texture, const Matrix& place, const Tint& tint = {},
        Smoothing smoothing = Smoothing::Bilinear)
    {
        addImage(texture, place.then(m_state.matrix), tint, smoothing);
    }
    // The same with a tint for each corner: top left, top right, bottom left, bottom right.
    void image(
        const Texture& texture, const Matrix& place, std::span<const Tint, 4> corners, Smoothing smoothing);
    // Quads of four vertices each: top left, top right, bottom left, bottom right.
    void quads(const Texture& texture, std::span<const MeshVertex> vertices,
        Smoothing smoothing = Smoothing::Bilinear);
    // A plain rectangle.
    void rect(const Rect& rect, const Tint& tint);

    // The present state; parts of a node (plates of a skeleton) may change it between save() and restore().
    struct State {
        Matrix matrix; // Own units to target pixels.
        float alpha = 1;
        Blend blend { BlendMode::Normal }; // Resolved: never Auto; factors are the product of all ancestors'.
        uint8_t blendFactors = 0; // What the GPU is told.
        uint32_t clip = 0;
        std::string_view blendText; // The nearest one above that is not "auto".
    };
    const State& state() const { return m_state; }
    void setMatrix(const Matrix& matrix) { m_state.matrix = matrix; }
    void save() { m_saved.push_back(m_state); }
    void restore();
    void applyAlpha(double alpha) { m_state.alpha *= static_cast<float>(alpha); }
    void applyBlend(
        std::string_view text, const Blend& blend); // A text equal to the nearest above counts once.
    void applyFactors(float red, float green, float blue);
    // Particles draw with factors of their own, in the codes of their description: 0 zero, 1 one, 2 source
    // colour, 3 source alpha, 4 destination colour, 5 destination alpha, 12 to 15 one minus 2 to 5, any other
    // one.
    void setBlendFactors(unsigned source, unsigned destination);

    // Cuts what is drawn until restore(); under rotation the bounding rectangle serves. False when nothing is
    // left.
    bool clip(const Rect& rect);

private:
    friend class Container;

    void addImage(const Texture& texture, const Matrix& matrix, const Tint& tint, Smoothing smoothing);
    void drawFiltered(Node& node, const Matrix& outer);
    void drawMasked(Container& container, Node& mask);

    DrawList& m_list;
    State m_state;
    std::vector<State> m_saved;
};
