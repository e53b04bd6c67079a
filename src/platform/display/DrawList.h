#pragma once

#include "platform/display/Filter.h"
#include "platform/display/Painter.h"

#include <limits>

class Stage;

// A corner on its way to the GPU. Colours are half floats, factors and alpha multiplied in.
struct DrawVertex {
    float x, y; // Pixels of the target.
    float u, v;
    uint64_t color;
    uint32_t unit;
};

// Whole pixels; the right and lower edges are outside.
struct PixelRect {
    int left = 0, top = 0, right = 0, bottom = 0;

    static constexpr int kFar = 1 << 15;
    static constexpr PixelRect everything() { return { -kFar, -kFar, kFar, kFar }; }
    int width() const { return right - left; }
    int height() const { return bottom - top; }
    bool isEmpty() const { return right <= left || bottom <= top; }
    PixelRect intersection(const PixelRect& other) const
    {
        return { std::max(left, other.left), std::max(top, other.top), std::min(right, other.right),
            std::min(bottom, other.bottom) };
    }
    void add(const PixelRect& other);
    PixelRect grown(int x, int y) const { return { left - x, top - y, right + x, bottom + y }; }
    bool operator==(const PixelRect&) const = default;
};

// What one picture consists of, in order: quads by batches, and layers that are drawn apart and then laid
// over what is there. Painters fill it, the renderer plays it.
class DrawList {
public:
    static constexpr int kMaxUnits = 8; // Textures of one batch.

    struct Unit {
        Ref<TexturePage> page;
        Smoothing smoothing;
    };
    enum class Kind : uint8_t { Quads, BeginLayer, EndLayer };
    struct Command {
        Kind kind;
        uint8_t blend; // Factor codes: source x 16 + destination.
        uint8_t unitCount;
        uint32_t clip;
        uint32_t first; // Quad, or the layer.
        uint32_t count; // Of quads.
        uint32_t firstUnit;
    };
    struct Layer {
        enum class Use : uint8_t { Group, Filter, Mask } use = Use::Group;
        FilterEffect effect; // In pixels.
        float red = 1, green = 1, blue = 1, alpha = 1; // Of the whole layer.
        PixelRect content; // Where it has pixels; a mask takes the place of its parent.
        uint32_t begin = 0, end = 0; // Its commands.
        PixelRect grown() const; // With what the filter adds around the content.
    };

    DrawList();
    ~DrawList();
    DrawList(const DrawList&) = delete;
    DrawList& operator=(const DrawList&) = delete;

    void clear();

    // Room for quads of four vertices; `unit` is to be written into each.
    DrawVertex* addQuads(
        TexturePage& page, Smoothing smoothing, uint8_t blend, uint32_t clip, uint32_t count, uint32_t& unit)
    {
        if (m_blend != blend || m_clip != clip) [[unlikely]]
            beginBatch(blend, clip);
        if (m_page != &page || m_smoothing != smoothing) [[unlikely]]
            chooseUnit(page, smoothing);
        if (static_cast<size_t>(m_end - m_next) < size_t(count) * 4) [[unlikely]]
            grow(count);
        unit = m_unit;
        DrawVertex* const result = m_next;
        m_next += size_t(count) * 4;
        return result;
    }

    uint32_t addClip(const PixelRect& clip);
    uint32_t beginLayer(const Layer& layer);
    void endLayer(uint32_t index, uint8_t blend, uint32_t clip);
    void finish(); // Before it is played.

    // Equal for layers that look the same, wherever they lie; 0 when that can't be told yet.
    uint64_t fingerprint(const Layer& layer) const;

    const std::vector<Command>& commands() const { return m_commands; }
    const std::vector<Unit>& units() const { return m_units; }
    const std::vector<Layer>& layers() const { return m_layers; }
    const PixelRect& clip(uint32_t index) const { return m_clips[index]; }
    const DrawVertex* vertices() const { return m_vertices; }
    uint32_t quadCount() const { return static_cast<uint32_t>((m_next - m_vertices) / 4); }

private:
    static constexpr uint32_t kNone = std::numeric_limits<uint32_t>::max();

    void closeBatch();
    void beginBatch(uint8_t blend, uint32_t clip);
    void chooseUnit(TexturePage& page, Smoothing smoothing);
    void grow(uint32_t count);
    PixelRect extent(uint32_t begin, uint32_t end) const;

    DrawVertex* m_vertices = nullptr;
    DrawVertex* m_next = nullptr;
    DrawVertex* m_end = nullptr;

    // Of the batch that takes quads now.
    const TexturePage* m_page = nullptr;
    uint32_t m_unit = 0;
    uint32_t m_clip = kNone;
    uint8_t m_blend = 0;
    Smoothing m_smoothing = Smoothing::None;
    bool m_isOpen = false;

    std::vector<Command> m_commands;
    std::vector<Unit> m_units;
    std::vector<Layer> m_layers;
    std::vector<PixelRect> m_clips;
};

// What a window shows: the stage in its viewport, and nothing of it outside, with the layer on top. Either
// may be null.
void listWindow(DrawList& list, Stage* stage, Node* layer);
