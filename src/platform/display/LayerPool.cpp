/*
 * Lends out textures with framebuffers to draw into and reuses them over frames. take() hands out
 * a free layer of the same rounded size or makes one, giveBack() only frees it for the next taker,
 * and endFrame() deletes what has lain unused too long. Creating and deleting call OpenGL, so the
 * context must be current, also in the destructor.
 */
#include "platform/display/LayerPool.h"

namespace {

constexpr int kStep = 64; // Sizes are rounded up, so that layers that grow and shrink find theirs again.
constexpr unsigned kKeptFrames = 120;

// For example 64 stays 64 and 65 becomes 128.
int roundedUp(int size) { return (size + kStep - 1) / kStep * kStep; }

void drop(LayerPool::Layer& layer)
{
    glDeleteFramebuffers(1, &layer.framebuffer);
    glDeleteTextures(1, &layer.texture);
}

}

LayerPool::~LayerPool()
{
    for (const auto& layer : m_layers)
        drop(*layer);
}

LayerPool::Layer& LayerPool::take(int width, int height)
{
    width = roundedUp(width);
    height = roundedUp(height);
    const auto free = std::find_if(m_layers.begin(), m_layers.end(),
        [&](auto& layer) { return !layer->isTaken && layer->width == width && layer->height == height; });
    Layer& layer = free != m_layers.end() ? **free : *m_layers.emplace_back(std::make_unique<Layer>());
    if (!layer.texture) {
        layer.width = width;
        layer.height = height;
        glGenTextures(1, &layer.texture);
        glActiveTexture(GL_TEXTURE0);
        glBindTexture(GL_TEXTURE_2D, layer.texture);
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, width, height);
        glGenFramebuffers(1, &layer.framebuffer);
        // A new layer stays bound here, a reused one is not bound at all, so callers can't rely on
        // either.
        glBindFramebuffer(GL_FRAMEBUFFER, layer.framebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, layer.texture, 0);
    }
    layer.isTaken = true;
    layer.lastFrame = m_frame;
    return layer;
}

void LayerPool::endFrame()
{
    ++m_frame;
    std::erase_if(m_layers, [this](auto& layer) {
        if (layer->isTaken || m_frame - layer->lastFrame <= kKeptFrames)
            return false;
        drop(*layer);
        return true;
    });
}
