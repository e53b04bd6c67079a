#pragma once

#include <epoxy/gl.h>

#include <memory>
#include <vector>

// Textures to draw into, kept from frame to frame.
class LayerPool {
public:
    struct Layer {
        GLuint texture = 0, framebuffer = 0;
        int width = 0, height = 0; // At least what was asked for.
        bool isTaken = false;
        unsigned lastFrame = 0;
    };

    ~LayerPool();
    Layer& take(int width, int height);
    void giveBack(Layer& layer) { layer.isTaken = false; }
    void endFrame(); // Drops what has not been used for a while.

private:
    std::vector<std::unique_ptr<Layer>> m_layers;
    unsigned m_frame = 0;
};
