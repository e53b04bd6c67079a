#pragma once

#include "platform/display/Container.h"
#include "platform/text/TextField.h"

#include <array>

// What the native layer has beside the nodes of the display tree: Container, Image, Quad and all others work
// there too. "Takes no input" is `touchable` false for a node with all below it.

// A container that can take its children's input for itself.
class NativeSprite : public Container {
public:
    void setChildrenTakeInput(bool takeInput)
    {
        m_childrenTakeInput = takeInput;
    } // Off: it is hit in their place.

    Node* hit(Point local) override;
    std::string_view typeName() const override { return "sprite"; }

private:
    bool m_childrenTakeInput = true;
};

// A rectangle with a radius for each corner, filled and outlined.
class NativeShape final : public Node {
public:
    // 0 top left, 1 top right, 2 bottom left, 3 bottom right.
    using Radii = std::array<double, 4>;

    NativeShape(
        double width, double height, double radius = 0, uint32_t fill = 0xFFFFFF, double fillAlpha = 1);
    ~NativeShape() override;

    const Radii& radii() const { return m_radii; }
    void setRadii(const Radii& radii); // Shrunk where they don't fit.
    void setFill(uint32_t rgb) { m_fillTop = m_fillBottom = rgb; }
    void setFill(uint32_t top, uint32_t bottom) // Shaded from top to bottom.
    {
        m_fillTop = top;
        m_fillBottom = bottom;
    }
    void setOutline(double thickness, uint32_t rgb = 0, double alpha = 1); // Inside the edge; 0: none.
    void setOutlineShade(uint32_t top, uint32_t bottom);

    Rect measure() const override { return { 0, 0, m_width, m_height }; }
    void draw(Painter& painter) override;
    std::string_view typeName() const override { return "shape"; }

private:
    bool hasBox() const override { return true; }
    void setBox(double width, double height) override;
    struct Corners;
    const Corners& corners();

    double m_width, m_height;
    Radii m_radii;
    uint32_t m_fillTop, m_fillBottom;
    double m_fillAlpha;
    double m_thickness = 0;
    uint32_t m_outlineTop = 0, m_outlineBottom = 0;
    double m_outlineAlpha = 1;
    Ref<Corners> m_corners;
    std::array<double, 7> m_cornersKey {};
};

// How the box of a text follows what it holds.
enum class TextFit : uint8_t {
    Fixed,
    Down, // As tall as its lines.
    Text, // As large as its text, which wraps nowhere.
};

// A text of the layer. It takes input, unlike fields of the tree.
class NativeText final : public TextField {
public:
    NativeText(double width, double height, std::string_view text = {}, std::string_view font = kAppFont,
        double size = 25, uint32_t color = 0, TextFit fit = TextFit::Fixed);

    void setFit(TextFit fit);

    Rect measure() const override;
    void draw(Painter& painter) override;

private:
    double markupScale() const override { return 1; } // The layer's units are pixels.

    TextFit m_fit;
};
