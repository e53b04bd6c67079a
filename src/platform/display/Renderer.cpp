/*
 * Plays recorded lists of draw commands through OpenGL ES into a window, a bitmap or a texture
 * page. The caller of play() clears the target first; play() then uploads the vertices once and
 * walks the commands. Quads go to the topmost target, a layer's begin pushes a target from the
 * pool, and its end pops it and draws it into the one below. State notes what is bound and blended
 * in order to skip calls, so code that changes these behind its back must reset the notes.
 * Textures and renderers are matched by a generation number.
 */
#include "platform/display/Renderer.h"

#include "platform/app/Log.h"
#include "platform/display/DrawList.h"
#include "platform/display/GpuProgram.h"
#include "platform/display/LayerPool.h"
#include "platform/display/OffscreenContext.h"
#include "platform/display/Shaders.h"

#include <bit>
#include <cstddef>

namespace {

Renderer* s_current = nullptr;
// Grows with each State. A page that carries another number has a texture name from another State,
// which must be neither used nor deleted here.
uint64_t s_generation = 0;
uint64_t s_contents = 0; // Numbers given to what pages hold.
// True only while current() makes a renderer of its own; State copies it into keepsBitmaps during
// that time.
bool s_isOffscreen = false;

// The source's code is in the upper four bits and the destination's in the lower four, as
// setBlend() takes them apart.
constexpr uint8_t kCopy = 0x10; // One, zero.

GLenum glFactor(unsigned code)
{
    switch (code) {
    case 0:
        return GL_ZERO;
    case 2:
        return GL_SRC_COLOR;
    case 3:
        return GL_SRC_ALPHA;
    case 4:
        return GL_DST_COLOR;
    case 5:
        return GL_DST_ALPHA;
    case 12:
        return GL_ONE_MINUS_SRC_COLOR;
    case 13:
        return GL_ONE_MINUS_SRC_ALPHA;
    case 14:
        return GL_ONE_MINUS_DST_COLOR;
    case 15:
        return GL_ONE_MINUS_DST_ALPHA;
    default:
        return GL_ONE;
    }
}

bool isSoftwareRenderer()
{
    // Without a current context glGetString gives null, which is read as an empty name and so as
    // hardware.
    const auto* const text = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    const std::string_view name = text ? text : "";
    return name.find("llvmpipe") != name.npos || name.find("softpipe") != name.npos
        || name.find("SwiftShader") != name.npos;
}

// What is being drawn into.
struct Target {
    GLuint framebuffer = 0;
    int width = 0, height = 0; // In its own pixels.
    PixelRect area; // The part of the picture that it shows.
    float scale = 1; // Own pixels to one of the picture.
    bool isUpsideDown = false; // As windows are.
    bool isOpaque = false; // Its alpha stays 1.
    // Null for a root. Texture coordinates are worked out from the layer's own width and height,
    // not from the two above.
    LayerPool::Layer* layer = nullptr;
    // 0 sends the layer back to the pool at its end.
    uint64_t fingerprint = 0; // Of a layer that is to be kept.
};

// The content of a layer, kept for as long as it looks the same.
struct KeptLayer {
    LayerPool::Layer* layer;
    unsigned lastFrame;
};
// An entry last used in frame 100 goes back to the pool when the count reaches 161.
constexpr unsigned kKeptFrames = 60;
// Compared with the layer's grown area in pixels of the picture, before any scale.
constexpr int kMaxKeptSide = 2048;

struct BatchProgram {
    GpuProgram program;
    GLint view, pages;

    explicit BatchProgram(int units)
        : program(Shaders::batchVertex(), Shaders::batchFragment(units))
        , view(program.uniform("view"))
        , pages(program.uniform("pages"))
    {
        // glUniform calls reach the program in use, so it is chosen first. The program remembers
        // the values: sampler i reads texture unit i from here on. drawBatch() later points
        // `single` at other units, but leaves the larger programs as they are.
        program.use();
        std::array<GLint, DrawList::kMaxUnits> numbers {};
        for (int i = 0; i < units; ++i)
            numbers[i] = i;
        glUniform1iv(pages, units, numbers.data());
    }
};

struct LayerProgram {
    GpuProgram program;
    GLint view, area, source, tint;

    explicit LayerProgram(const std::string& fragment)
        : program(Shaders::layerVertex(), fragment)
        , view(program.uniform("view"))
        , area(program.uniform("area"))
        , source(program.uniform("source"))
        , tint(program.uniform("tint"))
    {
        // The units are settled here once: drawLayer() binds the layer's texture on 0 and
        // drawGlow() the blurred one on 1.
        program.use();
        glUniform1i(program.uniform("layer"), 0);
        glUniform1i(program.uniform("blurred"), 1);
    }
};

}

struct Renderer::State {
    State();
    ~State();

    void play(const DrawList& list, const Target& root);
    void deleteAbandoned() const;
    void upload(TexturePage& page) const;
    void bindUnit(int unit, const DrawList::Unit& source);
    void drawBatch(const DrawList& list, const DrawList::Command& batch);
    void drawQuads(uint32_t first, uint32_t count);
    uint32_t beginLayer(const DrawList& list, uint32_t index);
    void endLayer(const DrawList& list, const DrawList::Command& command);
    void aim(const Target& target);
    void setBlend(uint8_t factors);
    void setClip(const PixelRect& clip);
    void drawLayer(const LayerProgram& program, const Target& source, const PixelRect& area);
    void drawGlow(const Target& source, const FilterEffect& effect, const DrawList::Layer& layer,
        const PixelRect& area, uint8_t blend, const PixelRect& clip);
    void endFrame();
    void blur(const LayerPool::Layer& from, const Target& to, bool isAcross, float width);
    void needIndices(uint32_t quads);
    void uploadVertices(const DrawList& list);

    const uint64_t generation = ++s_generation;
    const bool keepsBitmaps = s_isOffscreen; // A window's context may follow, and it starts without pictures.
    // emptyArray has no attributes; drawLayer() binds it, as its four corners take no vertex data.
    // The index buffer is shared by all stores.
    GLuint emptyArray = 0, indexBuffer = 0;
    // Taken in turn, as the GPU may still read the last ones.
    struct VertexStore {
        GLuint array = 0, buffer = 0;
        size_t capacity = 0; // In bytes.
        // Set by play() after its last draw, and null while the store has not been used.
        GLsync lastUse = nullptr;
    };
    std::array<VertexStore, 4> stores;
    size_t store = 0;
    uint32_t indexedQuads = 0;
    std::array<GLuint, 3> samplers {};
    const BatchProgram single { 1 }, four { 4 }, eight { 8 };
    const LayerProgram copy { Shaders::copyFragment() }, matrix { Shaders::matrixFragment() },
        blurred { Shaders::blurFragment() }, glow { Shaders::glowFragment() };
    GLint maxSide = 0;
    const bool isSoftware = isSoftwareRenderer(); // It would read all textures of a batch for every pixel.
    LayerPool pool;
    // By fingerprint. These layers stay out of the pool until endFrame() finds them unused for too
    // long.
    std::unordered_map<uint64_t, KeptLayer> kept;
    unsigned frame = 0;

    // While a list is played.
    std::vector<Target> targets;
    std::array<float, 4> view {};
    // What bindUnit() has put on each unit. Whoever binds a texture by other means must empty the
    // entry, or a binding that is needed will be skipped.
    std::array<DrawList::Unit, DrawList::kMaxUnits> bound;
    // No byte of factors equals -1, so the first setBlend() of a list is sent for certain.
    int blend = -1;

    DrawList list;
    Counts counts;
};

Renderer::State::State()
{
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &maxSide);
    glGenVertexArrays(1, &emptyArray);
    glGenBuffers(1, &indexBuffer);
    for (VertexStore& store : stores) {
        glGenVertexArrays(1, &store.array);
        glGenBuffers(1, &store.buffer);
        // The array is bound first because it records what follows: the index buffer, and at each
        // pointer call the buffer then bound to GL_ARRAY_BUFFER.
        glBindVertexArray(store.array);
        glBindBuffer(GL_ARRAY_BUFFER, store.buffer);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
        const auto field = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
        for (GLuint i = 0; i < 4; ++i)
            glEnableVertexAttribArray(i);
        glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(DrawVertex), field(offsetof(DrawVertex, x)));
        glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(DrawVertex), field(offsetof(DrawVertex, u)));
        glVertexAttribPointer(
            2, 4, GL_HALF_FLOAT, GL_FALSE, sizeof(DrawVertex), field(offsetof(DrawVertex, color)));
        glVertexAttribIPointer(3, 1, GL_UNSIGNED_INT, sizeof(DrawVertex), field(offsetof(DrawVertex, unit)));
    }

    glGenSamplers(3, samplers.data());
    // In the order of Smoothing, whose value serves as the index in bindUnit(). Mipmaps play no
    // part in enlarging, so the last two enlarge alike.
    const GLint reductions[] { GL_NEAREST, GL_LINEAR, GL_LINEAR_MIPMAP_LINEAR };
    for (int i = 0; i < 3; ++i) {
        glSamplerParameteri(samplers[i], GL_TEXTURE_MIN_FILTER, reductions[i]);
        glSamplerParameteri(samplers[i], GL_TEXTURE_MAG_FILTER, i ? GL_LINEAR : GL_NEAREST);
        glSamplerParameteri(samplers[i], GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glSamplerParameteri(samplers[i], GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    }
}

Renderer::State::~State()
{
    deleteAbandoned();
    glDeleteSamplers(3, samplers.data());
    for (const VertexStore& store : stores) {
        glDeleteVertexArrays(1, &store.array);
        glDeleteBuffers(1, &store.buffer);
        // A store that was never used has a null fence, which glDeleteSync ignores.
        glDeleteSync(store.lastUse);
    }
    glDeleteBuffers(1, &indexBuffer);
    glDeleteVertexArrays(1, &emptyArray);
}

Renderer::Renderer()
    : m_state(std::make_unique<State>())
{
    s_current = this;
}

Renderer::~Renderer()
{
    // A newer renderer may have taken the place already, and then it stays current.
    if (s_current == this)
        s_current = nullptr;
}

// Gives the renderer made last, or tries once to make one with a context that has no window. A
// failed try is not repeated: later calls give null until a renderer is made elsewhere.
Renderer* Renderer::current()
{
    static bool hasTried = false;
    if (!s_current && !hasTried) {
        hasTried = true;
        s_isOffscreen = true;
        if (makeOffscreenContext())
            new Renderer; // Lives as long as its context: to the end.
        else
            logLine("display", "no OpenGL ES 3: pictures can't be taken");
        s_isOffscreen = false;
    }
    return s_current;
}

const Renderer::Counts& Renderer::counts() const { return m_state->counts; }

void Renderer::drawFrame(Stage* stage, Node* layer, int width, int height, uint32_t background)
{
    auto& list = m_state->list;
    list.clear();
    listWindow(list, stage, layer);

    // The window's framebuffer is whatever is bound on entry; it is not taken to be 0.
    GLint framebuffer = 0;
    glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &framebuffer);
    // glClear obeys the scissor and the colour mask, so a leftover of either would keep part of
    // the old picture.
    glDisable(GL_SCISSOR_TEST);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    const Tint ground = Tint::rgb(background);
    glClearColor(ground.red, ground.green, ground.blue, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    m_state->play(list,
        { .framebuffer = static_cast<GLuint>(framebuffer),
            .width = width,
            .height = height,
            .area = { 0, 0, width, height },
            .isUpsideDown = true,
            .isOpaque = true });
    list.clear(); // Lets go of pages.
    m_state->endFrame();
}

// Gives null for a side of 0 or less and for one over the GPU's limit. Without a ground the
// picture starts fully transparent; with one it is opaque and play() leaves alpha at 1.
Ref<Bitmap> Renderer::drawToBitmap(
    const DrawList& list, int width, int height, std::optional<uint32_t> ground)
{
    if (width <= 0 || height <= 0 || width > m_state->maxSide || height > m_state->maxSide)
        return nullptr;
    auto& layer = m_state->pool.take(width, height);
    glBindFramebuffer(GL_FRAMEBUFFER, layer.framebuffer);
    glDisable(GL_SCISSOR_TEST);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    const Tint color = Tint::rgb(ground.value_or(0));
    glClearColor(color.red, color.green, color.blue, ground ? 1 : 0);
    glClear(GL_COLOR_BUFFER_BIT);
    m_state->play(list,
        { .framebuffer = layer.framebuffer,
            .width = width,
            .height = height,
            .area = { 0, 0, width, height },
            .isOpaque = ground.has_value() });
    auto bitmap = make<Bitmap>(width, height);
    // play() and the layers bind framebuffers of their own, so the one to read is bound again. It
    // must be read before giveBack(), after which another user may draw over it.
    glBindFramebuffer(GL_FRAMEBUFFER, layer.framebuffer);
    glPixelStorei(GL_PACK_ALIGNMENT, 4);
    // This target is not upside down, so its row 0 is the picture's top and the rows need no
    // turning.
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, bitmap->row(0));
    m_state->pool.giveBack(layer);
    m_state->endFrame();
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    return bitmap;
}

bool Renderer::drawToPage(const DrawList& list, TexturePage& page)
{
    if (page.width() > m_state->maxSide || page.height() > m_state->maxSide)
        return false;
    // With this renderer the picture is kept as a bitmap and the page gets no texture here, so
    // upload() can send it later in whatever context follows.
    if (m_state->keepsBitmaps) {
        page.bitmap = drawToBitmap(list, page.width(), page.height());
        return true;
    }
    // Expects a page without a texture in this context, as the name is written over.
    glGenTextures(1, &page.gpuName);
    page.gpuGeneration = m_state->generation;
    page.gpuContent = ++s_contents;
    page.isChanged = false;
    // Binding behind bindUnit()'s back does no harm here, since play() empties its notes before it
    // draws.
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, page.gpuName);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, page.width(), page.height());
    GLuint framebuffer = 0;
    glGenFramebuffers(1, &framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, page.gpuName, 0);
    glDisable(GL_SCISSOR_TEST);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
    m_state->play(list,
        { .framebuffer = framebuffer,
            .width = page.width(),
            .height = page.height(),
            .area = { 0, 0, page.width(), page.height() } });
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    // Only the framebuffer goes; the texture that it drew into stays with the page.
    glDeleteFramebuffers(1, &framebuffer);
    return true;
}

// Gives null unless the page has a texture of this very State, even if it has a bitmap.
Ref<Bitmap> Renderer::readPage(const TexturePage& page)
{
    if (!page.gpuName || page.gpuGeneration != m_state->generation)
        return nullptr;
    auto bitmap = make<Bitmap>(page.width(), page.height());
    GLuint framebuffer = 0;
    glGenFramebuffers(1, &framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    // OpenGL ES has no call that reads a texture directly, so it is attached to a framebuffer for
    // glReadPixels.
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, page.gpuName, 0);
    glPixelStorei(GL_PACK_ALIGNMENT, 4);
    glReadPixels(0, 0, page.width(), page.height(), GL_RGBA, GL_UNSIGNED_BYTE, bitmap->row(0));
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glDeleteFramebuffers(1, &framebuffer);
    return bitmap;
}

void Renderer::State::endFrame()
{
    // Taking a bitmap counts as a frame too. The unsigned difference below stays right even when
    // the count wraps round to 0.
    ++frame;
    std::erase_if(kept, [this](auto& entry) {
        if (frame - entry.second.lastFrame <= kKeptFrames)
            return false;
        pool.giveBack(*entry.second.layer);
        return true;
    });
    pool.endFrame();
}

// Must run while this State's context is current. Pages of another generation are dropped from the
// list without a GL call, since their numbers could name living textures here.
void Renderer::State::deleteAbandoned() const
{
    for (const auto& page : TexturePage::abandoned())
        if (page.gpuGeneration == generation)
            glDeleteTextures(1, &page.gpuName);
    TexturePage::abandoned().clear();
}

// Needs a store's vertex array to be bound, because the binding of GL_ELEMENT_ARRAY_BUFFER belongs
// to the array.
void Renderer::State::needIndices(uint32_t quads)
{
    if (quads <= indexedQuads)
        return;
    // At least doubles, so that slowly growing lists seldom rebuild it: 5000 quads after 4096 make
    // room for 8192.
    indexedQuads = std::max(quads, std::max(indexedQuads * 2, 4096u));
    std::vector<uint32_t> indices;
    indices.reserve(size_t(indexedQuads) * 6);
    // Quad 1 has the vertices 4 to 7 and gives 4, 5, 6 and 6, 5, 7: two triangles that share the
    // side from top right to bottom left.
    for (uint32_t corner = 0; corner < indexedQuads * 4; corner += 4)
        for (const uint32_t i : { 0, 1, 2, 2, 1, 3 })
            indices.push_back(corner + i);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof indices[0]),
        indices.data(), GL_STATIC_DRAW);
}

void Renderer::State::uploadVertices(const DrawList& list)
{
    store = (store + 1) % stores.size();
    VertexStore& present = stores[store];
    // Bound before needIndices(), which relies on it, and left bound for the batches of this list.
    glBindVertexArray(present.array);
    needIndices(list.quadCount());
    glBindBuffer(GL_ARRAY_BUFFER, present.buffer);
    // The mapping below is unsynchronized, so this wait, of a second at most, is what guards
    // vertices that the GPU still reads.
    if (present.lastUse) { // Long past as a rule. Drivers that are left to see to it themselves take new
                           // memory each time.
        glClientWaitSync(present.lastUse, GL_SYNC_FLUSH_COMMANDS_BIT, 1'000'000'000);
        glDeleteSync(std::exchange(present.lastUse, nullptr));
    }
    const size_t size = size_t(list.quadCount()) * 4 * sizeof(DrawVertex);
    if (size > present.capacity) {
        // Half as much again is added: a list of 1000 quads leaves room for 1500 in this store.
        present.capacity = size + size / 2;
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(present.capacity), nullptr, GL_STREAM_DRAW);
    }
    // Mapping a range of length 0 is an error in GL.
    if (!size)
        return;
    if (void* const room = glMapBufferRange(GL_ARRAY_BUFFER, 0, static_cast<GLsizeiptr>(size),
            GL_MAP_WRITE_BIT | GL_MAP_UNSYNCHRONIZED_BIT)) {
        std::memcpy(room, list.vertices(), size);
        glUnmapBuffer(GL_ARRAY_BUFFER);
    }
}

// Draws the list onto a root that the caller has cleared. Layers must be properly nested, as each
// end pops the target that its begin has pushed.
void Renderer::State::play(const DrawList& list, const Target& root)
{
    deleteAbandoned();
    counts = {};
    // Other code may have bound textures or changed the blending since the last list, so nothing
    // noted then is relied on.
    bound = {};
    blend = -1;
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_STENCIL_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    glEnable(GL_SCISSOR_TEST);
    uploadVertices(list);

    targets.assign(1, root);
    aim(root);
    const auto& commands = list.commands();
    // beginLayer() may move i, and the loop then adds 1. For a layer that ends at command 9, an
    // answer of 9 passes over its end as well, while 8 goes on with the end.
    for (uint32_t i = 0; i < commands.size(); ++i) {
        if (commands[i].kind == DrawList::Kind::Quads)
            drawBatch(list, commands[i]);
        else if (commands[i].kind == DrawList::Kind::BeginLayer)
            i = beginLayer(list, i);
        else
            endLayer(list, commands[i]);
    }

    // Has to come after the last draw: once it is reached, the GPU is done with this store's
    // vertices.
    stores[store].lastUse = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
    bound = {}; // Lets go of pages.
    // A sampler bound to a unit overrides the texture's own settings, and one left behind would
    // change what other code draws.
    for (GLuint unit = 0; unit < DrawList::kMaxUnits; ++unit)
        glBindSampler(unit, 0);
    glActiveTexture(GL_TEXTURE0);
    glBindVertexArray(0);
    glDisable(GL_SCISSOR_TEST);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
}

void Renderer::State::aim(const Target& target)
{
    glBindFramebuffer(GL_FRAMEBUFFER, target.framebuffer);
    glViewport(0, 0, target.width, target.height);
    // An opaque target was cleared to alpha 1; with alpha writes shut off, no blending can lower
    // it.
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, target.isOpaque ? GL_FALSE : GL_TRUE);
    const float x = 2 * target.scale / static_cast<float>(target.width);
    const float y = (target.isUpsideDown ? -2 : 2) * target.scale / static_cast<float>(target.height);
    // Factors, then offsets, from the picture to GL's -1 to 1. With a width of 200, scale 1 and an
    // area from 50, the factor is 0.01 and the offset -1.5: 50 becomes -1 and 250 becomes 1. In a
    // window y is turned, so the top becomes 1.
    view = { x, y, -1 - x * static_cast<float>(target.area.left),
        (target.isUpsideDown ? 1.0f : -1.0f) - y * static_cast<float>(target.area.top) };
}

void Renderer::State::setBlend(uint8_t factors)
{
    if (blend == factors)
        return;
    blend = factors;
    // 0x1D, for example, is split into 1 and 13: GL_ONE and GL_ONE_MINUS_SRC_ALPHA.
    glBlendFunc(glFactor(factors >> 4), glFactor(factors & 15));
}

void Renderer::State::setClip(const PixelRect& clip)
{
    // The rectangle comes in the picture's pixels and is turned into those of the topmost target,
    // so targets must be up to date before this call.
    const Target& target = targets.back();
    const PixelRect cut = clip.intersection(target.area);
    const auto own = [&](int distance) {
        return static_cast<int>(std::lround(static_cast<float>(distance) * target.scale));
    };
    const int left = own(cut.left - target.area.left), top = own(cut.top - target.area.top);
    // An edge shared with the area goes to the target's very edge, because beginLayer() rounds
    // sizes up. A width of 101 at scale 0.25 makes 26 pixels, but own() gives 25 and would cut off
    // the last column.
    const int right = cut.right == target.area.right ? target.width : own(cut.right - target.area.left);
    const int bottom = cut.bottom == target.area.bottom ? target.height : own(cut.bottom - target.area.top);
    // GL counts rows from the lowest, which in a window is the picture's bottom: rows 100 to 300
    // of 600 start at 300. GL refuses negative sizes, hence the 0.
    glScissor(left, target.isUpsideDown ? target.height - bottom : top, std::max(right - left, 0),
        std::max(bottom - top, 0));
}

// Sends the page's pixels to the GPU if it has news.
void Renderer::State::upload(TexturePage& page) const
{
    const bool isKnown = page.gpuName && page.gpuGeneration == generation;
    // A change without a bitmap has nothing to send, so the texture stays as it is.
    if (isKnown && !(page.isChanged && page.bitmap))
        return;
    int top = 0, bottom = page.height();
    if (!isKnown) {
        glGenTextures(1, &page.gpuName);
        page.gpuGeneration = generation;
        page.hasMipmaps = false;
    }
    glBindTexture(GL_TEXTURE_2D, page.gpuName);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    if (!isKnown)
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, page.width(), page.height(), 0, GL_RGBA, GL_UNSIGNED_BYTE,
            page.bitmap ? page.bitmap->row(0) : nullptr);
    else {
        // Only changed rows are sent, held within the page: 10 to 700 in a page of 512 rows sends
        // 10 to 511.
        top = std::clamp(page.changedTop, 0, page.height());
        bottom = std::clamp(page.changedBottom, top, page.height());
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, top, page.width(), bottom - top, GL_RGBA, GL_UNSIGNED_BYTE,
            page.bitmap->row(top));
    }
    // The smaller levels are still those of the old pixels.
    if (page.hasMipmaps)
        glGenerateMipmap(GL_TEXTURE_2D);
    // A number not given before, by which new pixels can be told from the old.
    page.gpuContent = ++s_contents;
    page.isChanged = false;
    // The GPU has the pixels now, so the bitmap's memory can go unless the page or this renderer
    // needs it again.
    if (!page.keepsBitmap && !keepsBitmaps)
        page.bitmap = nullptr;
}

void Renderer::State::bindUnit(int unit, const DrawList::Unit& source)
{
    auto& present = bound[unit];
    TexturePage& page = *source.page;
    // A page that is bound already may have new pixels, which must still be sent.
    if (present.page == source.page && present.smoothing == source.smoothing && !page.isChanged)
        return;
    // Comes before upload(), which binds the page on whichever unit is active.
    glActiveTexture(GL_TEXTURE0 + unit);
    upload(page);
    glBindTexture(GL_TEXTURE_2D, page.gpuName);
    // Made at the first trilinear use; from then on the flag has upload() renew them with the
    // pixels.
    if (source.smoothing == Smoothing::Trilinear && !page.hasMipmaps) {
        glGenerateMipmap(GL_TEXTURE_2D);
        page.hasMipmaps = true;
    }
    // Smoothing belongs to the unit and not to the texture, so one page can be drawn in different
    // ways in a batch.
    glBindSampler(unit, samplers[static_cast<size_t>(source.smoothing)]);
    present = source;
}

void Renderer::State::drawBatch(const DrawList& list, const DrawList::Command& batch)
{
    // Tested before any binding, so that a batch out of sight doesn't send its pages to the GPU.
    if (list.clip(batch.clip).intersection(targets.back().area).isEmpty())
        return;
    for (int i = 0; i < batch.unitCount; ++i)
        bindUnit(i, list.units()[batch.firstUnit + i]);
    setBlend(batch.blend);
    setClip(list.clip(batch.clip));
    const bool isByTexture = batch.unitCount == 1 || isSoftware;
    // A batch of three units takes `four`, one of six takes `eight`.
    const auto& program = isByTexture ? single : batch.unitCount <= 4 ? four : eight;
    program.program.use();
    glUniform4fv(program.view, 1, view.data());
    if (!isByTexture)
        return drawQuads(batch.first, batch.count);
    const DrawVertex* const corners = list.vertices() + size_t(batch.first) * 4;
    // Without a choice of textures in the shader, the batch is cut into runs of neighbours with
    // the same unit, so the order of drawing is kept: units 0, 0, 1, 0 make three draws. A batch
    // of one unit is a single run. A quad's first vertex speaks for all four.
    for (uint32_t quad = 0; quad < batch.count;) {
        const uint32_t first = quad, unit = corners[size_t(first) * 4].unit;
        quad = batch.count;
        if (batch.unitCount > 1)
            for (quad = first + 1; quad < batch.count && corners[size_t(quad) * 4].unit == unit;)
                ++quad;
        glUniform1i(program.pages, static_cast<GLint>(unit));
        drawQuads(batch.first + first, quad - first);
    }
}

void Renderer::State::drawQuads(uint32_t first, uint32_t count)
{
    // Six indices of 4 bytes a quad, counted from the start of the list: quad 10 begins at byte
    // 240.
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(count * 6), GL_UNSIGNED_INT,
        reinterpret_cast<const void*>(size_t(first) * 6 * sizeof(uint32_t)));
    ++counts.drawCalls;
    counts.quads += static_cast<int>(count);
}

// Answers the command to go on after: the layer's end if none of it can be seen, the one before if it is
// known.
uint32_t Renderer::State::beginLayer(const DrawList& list, uint32_t command)
{
    const uint32_t index = list.commands()[command].first;
    const auto& layer = list.layers()[index];
    const Target& parent = targets.back();
    // A mask keeps this area and scale, while other layers are cut down to what they need.
    Target target { .area = parent.area, .scale = parent.scale };
    if (layer.use != DrawList::Layer::Use::Mask) {
        // The clip of the end command counts, since the finished layer is drawn with it.
        const PixelRect seen = parent.area.intersection(list.clip(list.commands()[layer.end].clip));
        const PixelRect grown = layer.grown();
        const int aroundX = layer.content.left - grown.left, aroundY = layer.content.top - grown.top;
        // Content just out of sight can still throw its glow into sight, so the seen part is
        // widened by the filter's growth. With a growth of 10, a seen part from 0 to 100 needs the
        // content from -10 to 110.
        target.area = seen.isEmpty() ? seen : grown.intersection(seen.grown(aroundX, aroundY));
        if (target.area.isEmpty() || layer.content.isEmpty())
            return layer.end;
        if (layer.use == DrawList::Layer::Use::Filter)
            target.scale *= layer.effect.resolution;
        if (layer.effect.isCached && std::max(grown.width(), grown.height()) <= kMaxKeptSide) {
            target.area = grown; // Also what is out of sight now.
            target.fingerprint = list.fingerprint(layer);
            if (target.fingerprint) // The same content at another scale is another picture.
                target.fingerprint ^= std::bit_cast<uint32_t>(target.scale);
        }
        // Lowers the scale where the longer side would pass the GPU's limit less 64: with a limit
        // of 4096, a side of 8064 gets at most 4032 / 8064 = 0.5.
        const float largest = static_cast<float>(std::max(target.area.width(), target.area.height()));
        target.scale = std::min(target.scale, static_cast<float>(maxSide - 64) / largest);
    }
    // Rounded up so that a part of a pixel at the edge isn't lost, and at least 1, even for an
    // empty area.
    target.width
        = std::max(1, static_cast<int>(std::ceil(static_cast<float>(target.area.width()) * target.scale)));
    target.height
        = std::max(1, static_cast<int>(std::ceil(static_cast<float>(target.area.height()) * target.scale)));
    // A fingerprint of 0 is never found, as endLayer() keeps nothing under it.
    if (const auto found = kept.find(target.fingerprint); found != kept.end()) {
        found->second.lastFrame = frame;
        target.layer = found->second.layer;
        // Pushed without a framebuffer, as nothing is drawn into it: endLayer() expects an entry
        // to pop and needs its texture.
        targets.push_back(target);
        return layer.end - 1;
    }
    target.layer = &pool.take(target.width, target.height);
    target.framebuffer = target.layer->framebuffer;
    bound[0] = {}; // Making a layer binds it.
    targets.push_back(target);
    aim(target);
    // The pool's layer may hold old pixels. With the scissor off the whole texture is cleared,
    // also beyond the part in use, where a blur may read.
    glDisable(GL_SCISSOR_TEST);
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
    glEnable(GL_SCISSOR_TEST);
    ++counts.layers;
    return command;
}

void Renderer::State::endLayer(const DrawList& list, const DrawList::Command& command)
{
    // A copy, because the entry is gone after pop_back().
    const Target source = targets.back();
    const auto& layer = list.layers()[command.first];
    targets.pop_back();
    const PixelRect& clip = list.clip(command.clip);
    const bool isFilter = layer.use == DrawList::Layer::Use::Filter;
    if (isFilter && layer.effect.kind == FilterEffect::Kind::Glow)
        drawGlow(source, layer.effect, layer, source.area, command.blend, clip);
    else {
        const LayerProgram& program = isFilter ? matrix : copy;
        program.program.use();
        if (isFilter) {
            const auto& values = layer.effect.matrix;
            std::array<float, 16> colors; // By columns.
            std::array<float, 4> offsets;
            // The filter has four rows of four factors and an offset, while GL takes the factors
            // by columns: values[1], row 0 and column 1, goes to colors[4], and values[4] to
            // offsets[0].
            for (int row = 0; row < 4; ++row) {
                for (int column = 0; column < 4; ++column)
                    colors[column * 4 + row] = values[row * 5 + column];
                offsets[row] = values[row * 5 + 4];
            }
            glUniformMatrix4fv(program.program.uniform("colors"), 1, GL_FALSE, colors.data());
            glUniform4fv(program.program.uniform("offsets"), 1, offsets.data());
        }
        // The pop above has made the parent the topmost target again, which this and setClip()
        // rely on.
        aim(targets.back());
        setBlend(command.blend);
        setClip(clip);
        // Alpha scales the colours as well: red 1 at alpha 0.5 is sent as 0.5.
        glUniform4f(program.tint, layer.red * layer.alpha, layer.green * layer.alpha,
            layer.blue * layer.alpha, layer.alpha);
        drawLayer(program, source, source.area);
    }
    // A kept layer must not go back to the pool, whose next user would draw over it. For one found
    // in `kept` this only writes the same entry again.
    if (source.fingerprint)
        kept.insert_or_assign(source.fingerprint, KeptLayer { source.layer, frame });
    else
        pool.giveBack(*source.layer);
}

// The layer's texture on its own place of the present target.
void Renderer::State::drawLayer(const LayerProgram& program, const Target& source, const PixelRect& area)
{
    // The caller must have put the program to use, aimed at the target and set blend and tint; the
    // scissor is the caller's affair too.
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, source.layer->texture);
    // At equal scales pixels fall on pixels and the nearest one keeps them sharp; otherwise
    // neighbours are mixed.
    glBindSampler(0, samplers[source.scale == targets.back().scale ? 0 : 1]);
    bound[0] = {};
    // From the picture to texture coordinates. With scale 1, an area from 100 and a layer 256
    // wide, 228 becomes 228 / 256 - 100 / 256 = 0.5.
    const float x = source.scale / static_cast<float>(source.layer->width);
    const float y = source.scale / static_cast<float>(source.layer->height);
    glUniform4fv(program.view, 1, view.data());
    glUniform4f(program.area, static_cast<float>(area.left), static_cast<float>(area.top),
        static_cast<float>(area.right), static_cast<float>(area.bottom));
    glUniform4f(program.source, x, y, -x * static_cast<float>(source.area.left),
        -y * static_cast<float>(source.area.top));
    glBindVertexArray(emptyArray);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
    // uploadVertices() binds the store once for the whole list, so the next batch relies on
    // getting it back.
    glBindVertexArray(stores[store].array);
    ++counts.drawCalls;
}

void Renderer::State::drawGlow(const Target& source, const FilterEffect& effect, const DrawList::Layer& layer,
    const PixelRect& area, uint8_t blendFactors, const PixelRect& clip)
{
    Target across = source, down = source;
    // Each pass needs a layer of its own, as a texture can't be read while it is drawn into.
    // Blurring across and then down takes far fewer reads than a square of samples.
    across.layer = &pool.take(source.width, source.height);
    down.layer = &pool.take(source.width, source.height);
    across.framebuffer = across.layer->framebuffer;
    down.framebuffer = down.layer->framebuffer;
    // Copying overwrites whatever the two layers held, so they need no clearing; the scissor is
    // off so that this holds for the whole texture.
    setBlend(kCopy);
    glDisable(GL_SCISSOR_TEST);
    blur(*source.layer, across, true, effect.blurX * source.scale);
    blur(*across.layer, down, false, effect.blurY * source.scale);
    glEnable(GL_SCISSOR_TEST);

    const GpuProgram& program = glow.program;
    program.use();
    // blur() has aimed at its own layers and changed the program, so everything is set anew for
    // the parent.
    aim(targets.back());
    setBlend(blendFactors);
    setClip(clip);
    glUniform4f(
        glow.tint, layer.red * layer.alpha, layer.green * layer.alpha, layer.blue * layer.alpha, layer.alpha);
    glUniform4f(program.uniform("glow"), effect.red, effect.green, effect.blue, effect.alpha);
    glUniform1f(program.uniform("strength"), effect.strength);
    // In texture coordinates: an offset of 4 at scale 1 in a layer 256 wide is 1 / 64.
    glUniform2f(program.uniform("offset"),
        effect.offsetX * source.scale / static_cast<float>(source.layer->width),
        effect.offsetY * source.scale / static_cast<float>(source.layer->height));
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D, down.layer->texture);
    glBindSampler(1, samplers[1]);
    // Unit 1 no longer has the page noted there, and bindUnit() must not skip it in a later batch.
    bound[1] = {};
    drawLayer(glow, source, area);
    pool.giveBack(*across.layer);
    pool.giveBack(*down.layer);
}

// Weights fall as a bell curve that spreads like a box of this width.
void Renderer::State::blur(const LayerPool::Layer& from, const Target& to, bool isAcross, float width)
{
    // A box of width w has a standard deviation of w divided by the root of 12, or 0.2887 w.
    constexpr float kBoxToBell = 0.2887f;
    constexpr float kMaxReach = 24;
    // Kept above 0, as `fall` divides by its square.
    const float bell = std::max(width * kBoxToBell, 0.01f);
    const float reach = std::min(std::ceil(bell * 3), kMaxReach);
    // Three deviations are covered, with the reach held at 24. A width of 60 gives a bell of 17.3
    // and would need 52, so the stride grows to about 2.17 and still spans them.
    const float stride = std::max(bell * 3 / reach, 1.0f);

    // Every pixel of the texture: the next pass reads beyond the edge.
    Target whole = to;
    whole.width = to.layer->width;
    whole.height = to.layer->height;
    whole.area = { 0, 0, whole.width, whole.height };
    whole.scale = 1;
    aim(whole);
    const GpuProgram& program = blurred.program;
    program.use();
    glUniform2f(program.uniform("stride"), isAcross ? stride / static_cast<float>(whole.width) : 0,
        isAcross ? 0 : stride / static_cast<float>(whole.height));
    // A width of 0 must leave this direction as it is; the smallest bell alone would still give a
    // reach of 1.
    glUniform1i(program.uniform("reach"), width > 0 ? static_cast<int>(reach) : 0);
    // The bell curve's exponent at one stride from the middle; at i strides it is i * i times as
    // large.
    glUniform1f(program.uniform("fall"), stride * stride / (2 * bell * bell));
    Target source = whole;
    // A copy, because `from` is const and a Target's pointer is not; it is needed only until the
    // draw is done.
    LayerPool::Layer layer = from;
    source.layer = &layer;
    // drawLayer() compares scales with the topmost target, so this one has to be on the stack
    // while it draws.
    targets.push_back(whole);
    drawLayer(blurred, source, whole.area);
    targets.pop_back();
}
