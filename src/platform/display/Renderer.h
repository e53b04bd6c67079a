#pragma once

#include "platform/display/Bitmap.h"
#include "platform/display/Geometry.h"

#include <memory>
#include <optional>

class DrawList;
class Node;
class Stage;
class Texture;
class TexturePage;

// Draws on the OpenGL ES 3 context that was current when it was made. A process has one at a time.
class Renderer {
public:
    Renderer();
    ~Renderer(); // While the context still stands.

    // The window's renderer. Without a window one is made at first need on an offscreen context, so that
    // pictures can be taken in tests; null when the machine offers no OpenGL ES 3.
    static Renderer* current();

    // Draws the stage into its viewport and the layer over it, in pixels from the top left, into the
    // framebuffer that is bound. Either may be null. Swapping is the caller's.
    void drawFrame(Stage* stage, Node* layer, int width, int height, uint32_t background = 0);

    // Numbers of the last frame.
    struct Counts {
        int drawCalls = 0;
        int quads = 0;
        int layers = 0; // Filters and masks.
    };
    const Counts& counts() const;

    // For what draws in this folder. Without a ground colour the picture is transparent where nothing is
    // drawn.
    Ref<Bitmap> drawToBitmap(
        const DrawList& list, int width, int height, std::optional<uint32_t> ground = {});
    bool drawToPage(const DrawList& list, TexturePage& page);
    Ref<Bitmap> readPage(const TexturePage& page); // What the GPU holds; null when it holds nothing.

private:
    struct State;
    std::unique_ptr<State> m_state;
};

// The stage on its colour, stage size x factor. Null without OpenGL.
Ref<Bitmap> captureStage(Stage& stage, double factor = 1);
// What a window of this size would show: the stage in its viewport and the layer over it.
Ref<Bitmap> captureWindow(Stage* stage, Node* layer, int width, int height, uint32_t background = 0);
// A node on a transparent ground, its bounds x factor, the top left of the bounds at the origin. Null without
// OpenGL or when the node has no area.
Ref<Bitmap> captureNode(Node& node, double factor = 1);

// Any node drawn at its own unscaled size, moved by the offset; each side is rounded up. Later changes of the
// node do not reach the texture.
Ref<Texture> renderTexture(Node& node, Point offset = {});
// The same with a size of its own.
Ref<Texture> renderTexture(Node& node, double width, double height, Point offset = {});
