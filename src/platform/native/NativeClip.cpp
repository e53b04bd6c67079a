/*
 * Builds clips from the records of the resource library and turns their frames. A record becomes
 * one node, made once with its frame range and placements; one that names another symbol brings a
 * nested clip, and a single budget goes through the whole recursion. After that, goTo() sets the
 * frame, lets showFrame() add, remove and place the parts, and then runs that frame's callback.
 * Handlers may turn or dispose the clip in the middle of this, so the shared state is looked at
 * anew after them.
 */
#include "platform/native/NativeClip.h"

#include "platform/app/Log.h"
#include "platform/display/Image.h"
#include "platform/file/Library.h"

namespace {

constexpr int kMostFrames = 100'000;
// Of one symbol with all in it: a library that holds itself must not build for ever.
constexpr int kDeepest = 32;
constexpr int kMostParts = 20'000;

double number(const Value& value, double missing)
{
    const double result = value.isNone() ? missing : value.toNumber();
    // A NaN or an infinity would spoil positions and sizes, so it counts as missing.
    return std::isfinite(result) ? result : missing;
}

int whole(const Value& value, int missing) { return value.isNone() ? missing : value.toInt(); }

uint32_t color(const Value& value) { return static_cast<uint32_t>(value.toInt()) & 0xFFFFFF; }

// One for all clips that show the picture at the same time.
Ref<Texture> pictureNamed(const String& name)
{
    // Holds only weak references: a texture goes with its last holder, and the picture is then
    // asked for again at the next use.
    static auto& shown = *new std::map<String, Weak<Texture>>;
    Weak<Texture>& known = shown[name];
    if (const auto texture = known.lock())
        return texture;
    const auto bitmap = ResourceLibrary::instance().sharedImage(name);
    if (!bitmap)
        return nullptr;
    const auto texture = Texture::fromBitmap(bitmap);
    texture->name = name;
    known = texture;
    return texture;
}

// [width, height, four radii, fill, alpha]
Ref<Node> makeBox(const Value& box)
{
    const auto shape
        = make<NativeShape>(number(box[0], 0), number(box[1], 0), 0, color(box[6]), number(box[7], 1));
    shape->setRadii({ number(box[2], 0), number(box[3], 0), number(box[4], 0), number(box[5], 0) });
    return shape;
}

// [width, height, font, size, colour, alignment, text]
Ref<Node> makeText(const Value& text)
{
    const auto field = make<NativeText>(number(text[0], 0), number(text[1], 0), text[6].toText(),
        text[2].toText(), number(text[3], 25), color(text[4]));
    field->setHAlign(text[5].toText());
    return field;
}

}

// Shared by all nested builds of one outer make(). The outermost symbol builds at depth 1, so one
// at depth 33 is the first to be refused its parts.
struct NativeClip::Budget {
    int depth = 0;
    int parts = 0;
    bool isSpent = false;
};

NativeClip::NativeClip(String symbolName)
    : m_symbolName(std::move(symbolName))
{
}

Ref<NativeClip> NativeClip::make(std::string_view symbolName)
{
    Budget budget;
    return make(symbolName, budget);
}

Ref<NativeClip> NativeClip::make(std::string_view symbolName, Budget& budget)
{
    const Value symbol = ResourceLibrary::instance().symbol(symbolName);
    if (!symbol.isRecord()) {
        logLine("native", "no library has the symbol " + String(symbolName));
        return nullptr;
    }
    const auto clip = ::make<NativeClip>(String(symbolName));
    ++budget.depth;
    clip->build(symbol, budget);
    --budget.depth;
    return clip;
}

void NativeClip::build(const Value& symbol, Budget& budget)
{
    m_lastFrame = std::clamp(symbol["last"].toInt(), 1, kMostFrames);
    const Value parts = symbol["parts"];
    for (int index = 0; index < parts.size() && !budget.isSpent; ++index) {
        // Setting isSpent also ends the loops of the enclosing symbols, as they share the budget;
        // what was built before stays in the clip.
        if (budget.depth > kDeepest || ++budget.parts > kMostParts) {
            logLine("native", "the symbol " + m_symbolName + " holds too much");
            budget.isSpent = true;
            break;
        }
        const Value record = parts[index];
        Part part;
        part.node = makeContent(record, budget);
        if (!part.node)
            continue;
        part.node->name = record["id"].toText();
        part.from = whole(record["from"], 1);
        part.to = whole(record["to"], m_lastFrame);
        const Value placements = record["put"];
        for (int at = 0; at < placements.size(); ++at) {
            const Value placement = placements[at], transform = placement[1];
            // A scale or alpha left out counts as 1, so the part is neither shrunk nor hidden by
            // it.
            part.placements.push_back(
                { placement[0].toInt(), number(transform[0], 0), number(transform[1], 0),
                    number(transform[2], 0), number(transform[3], 0), number(transform[4], 0),
                    number(transform[5], 1), number(transform[6], 1), number(placement[2], 1) });
        }
        m_parts.push_back(std::move(part));
    }
    // Frame 1 needs this call, as goTo(1) returns early on a new clip.
    showFrame();
}

Ref<Node> NativeClip::makeContent(const Value& record, Budget& budget)
{
    if (const Value symbol = record["symbol"]; symbol.isText())
        return make(symbol.toText(), budget);
    if (const Value image = record["image"]; image.isText())
        return ::make<Image>(pictureNamed(image.toText()));
    if (const Value box = record["box"]; box.isList())
        return makeBox(box);
    if (const Value text = record["text"]; text.isList())
        return makeText(text);
    return nullptr;
}

// Playing

void NativeClip::play()
{
    // A second call must not add the listener again. A clip of one frame counts as playing but
    // needs no frame events.
    if (std::exchange(m_isPlaying, true) || m_lastFrame == 1)
        return;
    on("frame", this, &NativeClip::advance);
}

void NativeClip::stop()
{
    m_isPlaying = false;
    off("frame", this, &NativeClip::advance);
}

void NativeClip::advance(Event&) { goTo(m_frame < m_lastFrame ? m_frame + 1 : 1); }

void NativeClip::goTo(int frame)
{
    frame = std::clamp(frame, 1, m_lastFrame);
    if (frame == m_frame)
        return;
    const Ref<NativeClip> self(this);
    m_frame = frame;
    showFrame();
    if (m_frame != frame) // A handler went on to another one.
        return;
    if (const auto callback = m_callbacks.find(frame); callback != m_callbacks.end())
        callback->second();
}

void NativeClip::playFrom(int frame)
{
    // Before the move, so that a callback on the frame it comes to can still stop the clip.
    play();
    goTo(frame);
}

void NativeClip::stopAt(int frame)
{
    stop();
    goTo(frame);
}

void NativeClip::setFrameCallback(int frame, Callback<void()> callback)
{
    if (callback)
        m_callbacks[frame] = std::move(callback);
    else
        m_callbacks.erase(frame);
}

// Handlers of "added" and "removed" may turn to another frame or dispose the clip: then that holds.
void NativeClip::showFrame()
{
    const int frame = m_frame;
    const auto holds = [&](size_t index) { return m_frame == frame && index < m_parts.size(); };
    for (size_t index = 0; holds(index); ++index) {
        const bool isOn = frame >= m_parts[index].from && frame <= m_parts[index].to;
        if (isOn)
            place(m_parts[index]);
        // Stored before the child list changes, so that a showFrame() called from a handler starts
        // from the right state.
        if (std::exchange(m_parts[index].isOn, isOn) == isOn)
            continue;
        // Held here, as a dispose() from a handler empties m_parts.
        const Ref<Node> node = m_parts[index].node;
        // A part that code has moved to another parent is left there, both when its frames end and
        // when they begin.
        if (!isOn && node->parent() == this)
            removeChild(*node);
        else if (isOn && !node->parent())
            addChildAt(node, indexAbove(index));
    }
}

// Above the nearest part below it that shows.
int NativeClip::indexAbove(size_t part) const
{
    // With parts 0 and 2 showing, part 1 finds part 0 at child index 0 and goes in at 1.
    while (part-- > 0)
        if (const int index = childIndex(*m_parts[part].node); index >= 0)
            return index + 1;
    return 0;
}

void NativeClip::place(Part& part) const
{
    // The first placement holds even before its own frame. With placements from frames 1, 5 and 9,
    // frame 7 takes index 1.
    int placement = part.placements.empty() ? -1 : 0;
    for (int next = 1; next < static_cast<int>(part.placements.size()); ++next)
        if (part.placements[next].frame <= m_frame)
            placement = next;
    // Returns too for a part without placements, where both are -1, so the list is not read at -1.
    if (std::exchange(part.placement, placement) == placement)
        return;
    const Placement& put = part.placements[placement];
    Node& node = *part.node;
    node.setPosition(put.x, put.y);
    node.setRotation(put.turn);
    node.setSkewX(put.skewX);
    node.setSkewY(put.skewY);
    node.setScaleX(put.scaleX);
    node.setScaleY(put.scaleY);
    node.setAlpha(put.alpha);
}

Node* NativeClip::part(std::string_view name) const
{
    for (const Part& part : m_parts)
        if (part.node->name == name)
            return part.node.get();
    return nullptr;
}

void NativeClip::dispose()
{
    const Ref<NativeClip> self(this);
    stop();
    m_callbacks.clear();
    // Emptied before the nodes go, so that a showFrame() still under way ends its loop.
    const auto parts = std::exchange(m_parts, {});
    NativeSprite::dispose();
    // Parts whose frames are off are not among the children, so they are disposed here, unless
    // code has given them another parent.
    for (const Part& part : parts)
        if (!part.isOn && !part.node->parent())
            part.node->dispose();
}

bool NativeClip::perform(NodeAction action)
{
    if (action == NodeAction::Clear)
        return false;
    action == NodeAction::Play ? play() : stop();
    return true;
}
