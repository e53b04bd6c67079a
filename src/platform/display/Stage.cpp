/*
 * Keeps the root of the display tree and drives it. Each pass makes the root if it is due,
 * delivers touches, advances the global scheduler and then raises the frame event, in this order.
 * Layout requests gather separately until layOut runs them. Callbacks may stop or dispose the
 * stage or change its lists, so state is checked again between steps and nodes are locked before
 * they are called.
 */
#include "platform/display/Stage.h"

#include "platform/app/Loop.h"
#include "platform/display/Scheduler.h"

#include <tuple>

namespace {

// Layouts that call for further layouts are done in the same pass, but never without end.
constexpr int kLayoutRounds = 16;

Ref<Stage>& currentStage()
{
    static auto& stage
        = *new Ref<Stage>; // Never destroyed: nodes need what is gone by the end of the program.
    return stage;
}

}

Stage::Stage(double width, double height)
    : m_stageWidth(width)
    , m_stageHeight(height)
    , m_viewport { 0, 0, width, height }
{
    // The stage counts as standing on itself, so the checks of m_stage before frame events and
    // layouts let it through too.
    m_stage = this;
    m_isAnnounced = true;
}

Stage::~Stage() = default;

Stage* Stage::current() { return currentStage().get(); }

void Stage::setCurrent(Ref<Stage> stage) { currentStage() = std::move(stage); }

void Stage::setRootFactory(RootFactory factory) { m_factory = std::move(factory); }

void Stage::setStageSize(double width, double height)
{
    m_stageWidth = width;
    m_stageHeight = height;
}

void Stage::setViewport(Rect viewport) { m_viewport = viewport; }

void Stage::start()
{
    if (std::exchange(m_isRunning, true))
        return;
    // Holds until the next pass has delivered its touches. Time from before the start is not
    // counted into the first frame.
    m_awaitsFirstPass = true;
    m_sinceFrame = 0;
}

void Stage::stop()
{
    m_isRunning = false;
    m_queue.clear();
}

void Stage::dispose()
{
    // Letting go of children and root may drop the last reference to the stage.
    const Ref<Stage> self(this);
    stop();
    Container::dispose();
    m_root = nullptr;
    m_factory = nullptr;
    m_layouts.clear();
    m_frameListeners.clear();
    // Others may still hold these touches, so they are cut off from the nodes.
    for (const Ref<Touch>& touch : std::exchange(m_touches, {})) {
        touch->target = nullptr;
        touch->m_chain.clear();
    }
}

// Passes

void Stage::pass(double elapsedSeconds, bool hasFrame)
{
    // A callback that calls pass again gets nothing, so passes never nest.
    if (!m_isRunning || m_isPassing)
        return;
    const Ref<Stage> self(this);
    m_isPassing = true;
    if (!m_root && m_factory)
        guarded("display", [this] { makeRoot(); });
    deliverTouches();
    m_awaitsFirstPass = false;
    if (m_isRunning)
        Scheduler::global().advance(elapsedSeconds);
    // Passes without a frame add up: two of 0.008 with a frame only in the second raise it with
    // 0.016. The scheduler gets its time in each pass.
    m_sinceFrame += elapsedSeconds;
    if (m_isRunning && hasFrame)
        raiseFrame(std::exchange(m_sinceFrame, 0));
    m_isPassing = false;
}

void Stage::makeRoot()
{
    // The factory is taken out before the call, so one that fails or answers null is not asked
    // again. The root is added before the event, so listeners find it in the tree.
    m_root = std::exchange(m_factory, nullptr)();
    if (!m_root)
        return;
    addChild(m_root);
    raise("root_created", Value(m_root));
}

void Stage::registerFrameListener(Node& node)
{
    static uint64_t entries = 0;
    // 0 means not signed up. Numbers are shared by all stages and never reused, so an old list
    // entry can't pass for a newer one of the same node.
    if (node.m_frameEntry)
        return;
    node.m_frameEntry = ++entries;
    m_frameListeners.push_back({ &node, node.m_frameEntry, node.depth() });
}

void Stage::raiseFrame(double seconds)
{
    std::erase_if(m_frameListeners, [](const FrameListener& listener) {
        Node* const node = listener.node.get();
        if (!node || node->m_frameEntry != listener.entry)
            return true;
        // Lets the node sign up again later, now that its entry goes.
        if (!node->m_hearsFrame)
            node->m_frameEntry = 0;
        return !node->m_hearsFrame;
    });
    // Parents first. A node keeps its depth while it stays, so mostly nothing moves here.
    const auto isHigher
        = [](const FrameListener& left, const FrameListener& right) { return left.depth < right.depth; };
    // Stable, so nodes of equal depth hear the frame in the order they signed up.
    if (!std::is_sorted(m_frameListeners.begin(), m_frameListeners.end(), isHigher))
        std::stable_sort(m_frameListeners.begin(), m_frameListeners.end(), isHigher);

    // Those that sign up meanwhile stand behind and wait for the next frame.
    for (size_t i = 0, count = m_frameListeners.size(); i < count && i < m_frameListeners.size(); ++i) {
        // Found by index, as a listener may make the list grow or clear it. A node that signed up
        // anew meanwhile has another number and waits for its new entry.
        const Ref<Node> node = m_frameListeners[i].node.lock();
        if (node && node->m_stage == this && node->m_frameEntry == m_frameListeners[i].entry)
            guarded("display", [&] { node->raise("frame", seconds); });
    }
}

void Stage::requestLayout(Node& node, Callback<void()> layout)
{
    m_layouts.push_back({ &node, std::move(layout) });
}

void Stage::layOut()
{
    const Ref<Stage> self(this);
    for (int round = 0; round < kLayoutRounds && !m_layouts.empty(); ++round) {
        std::vector<std::pair<int, Layout>> layouts;
        std::set<std::tuple<const void*, const void*, std::uintptr_t, std::uintptr_t>> known;
        // Taking the list leaves an empty one, where requests made by the callbacks gather for the
        // next round. What is left after the last round waits for the next call.
        for (Layout& layout : std::exchange(m_layouts, {})) {
            const Node* const node = layout.node.get();
            const CallbackIdentity& identity = layout.callback.identity();
            // The same method of the same object is called once per node and round; the first
            // request counts.
            if (node && known.emplace(node, identity.object, identity.method[0], identity.method[1]).second)
                layouts.emplace_back(node->depth(), std::move(layout));
        }
        std::stable_sort(layouts.begin(), layouts.end(),
            [](const auto& left, const auto& right) { return left.first < right.first; });
        // An earlier layout may have removed or freed this node.
        for (const auto& [depth, layout] : layouts)
            if (const Ref<Node> node = layout.node.lock(); node && node->m_stage == this)
                guarded("layout", [&call = layout.callback] { call(); });
    }
}

Node* Stage::hit(Point local)
{
    Node* const target = Container::hit(local);
    // A touch that meets no child goes to the stage, so the answer is never null.
    return target ? target : this;
}

Rect Stage::measure() const { return { 0, 0, m_stageWidth, m_stageHeight }; }
