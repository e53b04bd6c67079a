/*
 * Records quads as vertices, groups them into batches and nests these in layers, for a renderer to
 * play back. A batch shares one blend, one clip and a limited set of texture units; a change that
 * does not fit closes it and opens another. Layers are marked by a begin and an end command, and
 * their pixel extent is measured when they end. finish() must come last, since an open batch does
 * not have its count yet.
 */
#include "platform/display/DrawList.h"

#include <bit>
#include <cstdlib>
#include <new>

namespace {

constexpr size_t kFirstVertices = 4096;

// Limits the value before the cast, as converting a float outside the range of int is undefined.
// The order of the arguments also turns NaN into kFar.
int toPixel(float value)
{
    return static_cast<int>(std::max<float>(-PixelRect::kFar, std::min<float>(PixelRect::kFar, value)));
}

// A running hash in which the order of the values counts.
class Fingerprint {
public:
    void add(uint64_t value) { m_value = std::rotl((m_value ^ value) * 0x9E3779B97F4A7C15, 29); }
    void add(float value) { add(uint64_t { std::bit_cast<uint32_t>(value) }); }
    // Of two pictures a pixel apart the places differ in their last digits.
    void addPlace(float x, float y)
    {
        const auto rounded = [](float value) {
            // Steps of 1/64 pixel: 10 and 10.001 both become 640. The limit keeps the product
            // within 32 bits.
            return static_cast<uint32_t>(std::lround(std::max(-1e6f, std::min(1e6f, value)) * 64));
        };
        add(uint64_t { rounded(x) } << 32 | rounded(y));
    }
    // Never 0, because DrawList::fingerprint() returns 0 when it has no answer.
    uint64_t value() const { return m_value | 1; }

private:
    uint64_t m_value = 1;
};

}

void PixelRect::add(const PixelRect& other)
{
    if (other.isEmpty())
        return;
    // An empty rectangle must not take part in the union, or its corner would stretch the result.
    if (isEmpty()) {
        *this = other;
        return;
    }
    *this = { std::min(left, other.left), std::min(top, other.top), std::max(right, other.right),
        std::max(bottom, other.bottom) };
}

PixelRect DrawList::Layer::grown() const
{
    if (use != Use::Filter || effect.kind != FilterEffect::Kind::Glow)
        return content;
    const auto reach = [](float blur, float offset) {
        // The same room on both sides, whichever way the offset points: blur 8 with offset -4
        // gives 12 + 1 = 13 pixels.
        return static_cast<int>(std::ceil(std::min(blur + std::abs(offset), 1000.0f))) + 1;
    };
    return content.grown(reach(effect.blurX, effect.offsetX), reach(effect.blurY, effect.offsetY));
}

DrawList::DrawList() { clear(); }

DrawList::~DrawList() { std::free(m_vertices); }

void DrawList::clear()
{
    // The vertex memory is kept for the next use of the list.
    m_next = m_vertices;
    m_isOpen = false;
    m_clip = kNone;
    m_page = nullptr;
    m_commands.clear();
    m_units.clear();
    m_layers.clear();
    // Clip 0 is thus no clip at all, and addClip() can rely on the list having a last entry.
    m_clips.assign(1, PixelRect::everything());
}

void DrawList::grow(uint32_t count)
{
    const size_t used = m_next - m_vertices;
    // Room for count more quads of four vertices, at least doubled: 4096 used and 1 quad more
    // gives 8192, while 2000 quads more give 12096.
    const size_t capacity = std::max({ kFirstVertices, used * 2, used + size_t(count) * 4 });
    // On failure the old block stays valid and is still owned by m_vertices, so the result is
    // checked before it is stored.
    void* const memory = std::realloc(m_vertices, capacity * sizeof(DrawVertex));
    if (!memory)
        throw std::bad_alloc();
    m_vertices = static_cast<DrawVertex*>(memory);
    // The block may have moved, so both pointers are set anew, and other pointers into the old
    // vertices no longer hold.
    m_next = m_vertices + used;
    m_end = m_vertices + capacity;
}

uint32_t DrawList::addClip(const PixelRect& clip)
{
    // Compares with the latest clip only; an equal one further back gets a second entry.
    if (m_clips.back() != clip)
        m_clips.push_back(clip);
    return static_cast<uint32_t>(m_clips.size() - 1);
}

void DrawList::closeBatch()
{
    if (m_isOpen) {
        auto& batch = m_commands.back();
        // The count and the units are known only now; beginBatch() has entered 0 for both. A batch
        // without quads is dropped.
        batch.count = quadCount() - batch.first;
        batch.unitCount = static_cast<uint8_t>(m_units.size() - batch.firstUnit);
        if (!batch.count)
            m_commands.pop_back();
    }
    m_isOpen = false;
    // Forgets the clip and the page of the closed batch, so that they are not taken for those of
    // the next.
    m_clip = kNone;
    m_page = nullptr;
}

void DrawList::beginBatch(uint8_t blend, uint32_t clip)
{
    closeBatch();
    m_commands.push_back(
        { Kind::Quads, blend, 0, clip, quadCount(), 0, static_cast<uint32_t>(m_units.size()) });
    m_isOpen = true;
    m_blend = blend;
    m_clip = clip;
}

// Needs an open batch. A unit is a page together with its smoothing, so one page used with two
// smoothings takes two units.
void DrawList::chooseUnit(TexturePage& page, Smoothing smoothing)
{
    const uint32_t first = m_commands.back().firstUnit;
    uint32_t unit = 0;
    const auto count = static_cast<uint32_t>(m_units.size()) - first;
    while (unit < count
        && !(m_units[first + unit].page == &page && m_units[first + unit].smoothing == smoothing))
        ++unit;
    if (unit == kMaxUnits) {
        // All units are taken: goes on in a new batch with the same blend and clip, where this
        // page gets unit 0.
        beginBatch(m_blend, m_clip);
        unit = 0;
    }
    // The search ended past the batch's last unit, so the pair is new.
    if (m_commands.back().firstUnit + unit == m_units.size())
        m_units.push_back({ &page, smoothing });
    m_page = &page;
    m_smoothing = smoothing;
    m_unit = unit;
}

uint32_t DrawList::beginLayer(const Layer& layer)
{
    // Quads from before the layer must not share a batch with those inside it.
    closeBatch();
    const auto index = static_cast<uint32_t>(m_layers.size());
    m_layers.push_back(layer);
    // The index of the begin command itself; the layer's content starts one after it.
    m_layers.back().begin = static_cast<uint32_t>(m_commands.size());
    m_commands.push_back({ Kind::BeginLayer, 0, 0, 0, index, 0, 0 });
    return index;
}

// Layers must end from the inside out, as extent() relies on the end and the content of inner
// layers.
void DrawList::endLayer(uint32_t index, uint8_t blend, uint32_t clip)
{
    closeBatch();
    auto& layer = m_layers[index];
    layer.end = static_cast<uint32_t>(m_commands.size());
    layer.content = extent(layer.begin + 1, layer.end);
    m_commands.push_back({ Kind::EndLayer, blend, 0, clip, index, 0, 0 });
}

void DrawList::finish() { closeBatch(); }

// The pixels that the commands can reach.
PixelRect DrawList::extent(uint32_t begin, uint32_t end) const
{
    PixelRect all;
    for (uint32_t i = begin; i < end; ++i) {
        const auto& command = m_commands[i];
        if (command.kind == Kind::BeginLayer) {
            const auto& layer = m_layers[command.first];
            // Jumps to the end command, which holds the blend and clip for the whole layer; its
            // content was measured when it ended. The loop then steps past it.
            i = layer.end;
            // A mask puts no pixels of its own into the picture.
            if (layer.use != Layer::Use::Mask)
                all.add(layer.grown().intersection(clip(m_commands[i].clip)));
            continue;
        }
        // Starts inside out, so that the first vertex sets all four sides.
        float left = PixelRect::kFar, top = left, right = -left, bottom = -left;
        const DrawVertex* const first = m_vertices + size_t(command.first) * 4;
        for (const DrawVertex* vertex = first; vertex != first + size_t(command.count) * 4; ++vertex) {
            left = std::min(left, vertex->x);
            right = std::max(right, vertex->x);
            top = std::min(top, vertex->y);
            bottom = std::max(bottom, vertex->y);
        }
        // Rounds outwards, so that partly covered pixels count: 10.3 to 20.2 becomes 10 to 21.
        const PixelRect box { toPixel(std::floor(left)), toPixel(std::floor(top)), toPixel(std::ceil(right)),
            toPixel(std::ceil(bottom)) };
        all.add(box.intersection(clip(command.clip)));
    }
    return all;
}

// Two layers with the same content give the same value even at different places, because positions
// are taken from the content's top left corner. The list must be closed up to the layer's end.
uint64_t DrawList::fingerprint(const Layer& layer) const
{
    Fingerprint print;
    const auto originX = static_cast<float>(layer.content.left),
               originY = static_cast<float>(layer.content.top);
    const auto addClip = [&](uint32_t index) {
        const PixelRect& clip = m_clips[index];
        // The unlimited clip is the same everywhere; subtracting the origin would make it depend
        // on the layer's place.
        const bool isNone = clip == PixelRect::everything();
        print.addPlace(isNone ? 0 : static_cast<float>(clip.left) - originX,
            isNone ? 0 : static_cast<float>(clip.top) - originY);
        print.addPlace(static_cast<float>(clip.width()), static_cast<float>(clip.height()));
    };
    print.addPlace(static_cast<float>(layer.content.width()), static_cast<float>(layer.content.height()));
    // Leaves out the layer's own begin and end commands, so its own effect, blend and clip do not
    // count.
    for (uint32_t i = layer.begin + 1; i < layer.end; ++i) {
        const Command& command = m_commands[i];
        print.add(uint64_t { command.blend } << 8 | static_cast<uint64_t>(command.kind));
        addClip(command.clip);
        if (command.kind != Kind::Quads) {
            // For an inner layer only the settings are added here; its quads follow as the loop
            // goes on.
            const Layer& inner = m_layers[command.first];
            const FilterEffect& effect = inner.effect;
            for (const float value : { inner.red, inner.green, inner.blue, inner.alpha, effect.resolution,
                     effect.red, effect.green, effect.blue, effect.alpha, effect.blurX, effect.blurY,
                     effect.strength, effect.offsetX, effect.offsetY })
                print.add(value);
            for (const float value : effect.matrix)
                print.add(value);
            print.add(static_cast<uint64_t>(inner.use) << 8 | static_cast<uint64_t>(effect.kind));
            continue;
        }
        for (uint32_t unit = command.firstUnit; unit < command.firstUnit + command.unitCount; ++unit) {
            const TexturePage& page = *m_units[unit].page;
            // Such a page has no settled content to identify it by, so there is no fingerprint for
            // the layer.
            if (!page.gpuContent || page.isChanged)
                return 0;
            print.add(page.gpuContent << 8 | static_cast<uint64_t>(m_units[unit].smoothing));
        }
        const DrawVertex* const first = m_vertices + size_t(command.first) * 4;
        for (const DrawVertex* vertex = first; vertex != first + size_t(command.count) * 4; ++vertex) {
            // A vertex at x 110 with content from 100, and one at 135 with content from 125, both
            // count as 10.
            print.addPlace(vertex->x - originX, vertex->y - originY);
            print.add(vertex->u);
            print.add(vertex->v);
            print.add(vertex->color + vertex->unit);
        }
    }
    return print.value();
}
