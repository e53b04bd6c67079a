/*
 * Runs the application for tests on a set clock, a seeded random source and folders of its own,
 * with the test itself as the host. Input is handed to the application first; step() then waits
 * for open questions, moves the clock and runs one pass, so tap(), drag() and pressKey() alternate
 * input with steps. Searches and dumps go through the stage and the top layer's node. The
 * constructor replaces state that the whole process shares and the destructor puts it back, in an
 * order that lets late answers still meet the test's surroundings.
 */
#include "platform/app/TestApp.h"

#include "platform/app/Clock.h"
#include "platform/app/Loop.h"
#include "platform/app/Random.h"
#include "platform/display/Scheduler.h"
#include "platform/display/Texture.h"
#include "platform/file/Files.h"
#include "platform/native/HostService.h"
#include "platform/native/NativeLayer.h"
#include "platform/skeleton/Skeleton.h"
#include "platform/sound/Sound.h"

#include <cstdlib>
#include <ostream>
#include <random>

namespace {

// The test clock stands still while a step waits, so only real time can end the wait for an answer
// that never comes.
constexpr double kMostWaitingMs = 10'000; // Real time.

// Not owned: it points into the living TestApp and is null again once that has ended.
Recorder* g_recorder = nullptr;

// A visible node under a hidden parent does not count as shown.
bool isShown(const Node& node)
{
    for (const Node* one = &node; one; one = one->parent())
        if (!one->visible())
            return false;
    return true;
}

// From the bottom up, or the other way round.
template <class Visit> void walkTree(Node& node, const Visit& visit, int depth = 0)
{
    visit(node, depth);
    if (const auto container = dynamic_cast<Container*>(&node))
        for (const Ref<Node>& child : container->children())
            walkTree(*child, visit, depth + 1);
}

// The node that lies on top and matches.
template <class Matches> Node* topmostMatch(Node& node, const Matches& matches)
{
    // Children are asked before their parent and the last one first, so a match inside a matching
    // container wins over the container.
    if (const auto container = dynamic_cast<Container*>(&node)) {
        const auto children = container->children();
        for (auto child = children.rbegin(); child != children.rend(); ++child)
            if (Node* const found = topmostMatch(**child, matches))
                return found;
    }
    return matches(node) ? &node : nullptr;
}

void appendNumber(String& text, double number)
{
    char buffer[32];
    // Rounds to tenths: 12.34 becomes 12.3, and -0.04 becomes 0, since adding 0.0 turns a negative
    // zero into a positive one. %g then keeps six digits, so 123456.7 reads 123457.
    const double rounded = std::round(number * 10) / 10 + 0.0; // No "-0".
    std::snprintf(buffer, sizeof buffer, "%g", rounded);
    text += buffer;
}

void appendQuoted(String& line, std::string_view text)
{
    line += '"';
    // Line breaks are written as \n so that a node keeps to one line of the dump; quotes within
    // the text stay as they are.
    for (const char character : text)
        line += character == '\n' ? String("\\n") : String(1, character);
    line += '"';
}

String describe(const Node& node, int depth)
{
    String line(depth * 2, ' ');
    line += node.typeName();
    if (!node.name.empty())
        line += " " + node.name;
    const Rect bounds = node.bounds(node.stage());
    line += " [";
    for (const double number : { bounds.x, bounds.y, bounds.width, bounds.height }) {
        if (line.back() != '[')
            line += ' ';
        appendNumber(line, number);
    }
    line += ']';
    if (!node.visible())
        line += " hidden";
    if (const String text = node.shownText(); !text.empty())
        appendQuoted(line += ' ', text);
    if (const String texture = node.shownTexture(); !texture.empty())
        line += " texture=" + texture;
    if (node.blend() != "auto")
        line += " blend=" + node.blend();
    return line;
}

// From the bottom up: the stage, then the top layer. find() goes through them backwards. Either
// may be absent, and then it is left out.
std::vector<Ref<Node>> trees()
{
    std::vector<Ref<Node>> found;
    if (Stage* const stage = Stage::current())
        found.emplace_back(stage);
    if (TopLayer* const layer = Application::instance().topLayer(); layer && layer->node())
        found.emplace_back(layer->node());
    return found;
}

}

Recorder* Recorder::current() { return g_recorder; }

void Recorder::setCurrent(Recorder* recorder) { g_recorder = recorder; }

TestApp::TestApp(TestAppOptions options)
    : system(std::move(options))
{
    // The recorder is set as long as a TestApp lives, so this catches a second one.
    assert(!Recorder::current());
    setenv("TZ", system.timeZone, 1);
    Clock::useTestTime(system.nowMs);
    // The generator gives 32 bits, so the product stays in [0, 1). The fixed seed makes each
    // TestApp begin with the same numbers.
    setRandomSource([generator = std::mt19937(1)]() mutable { return generator() * 0x1p-32; });
    Application::instance().reset();
    Application::instance().setHost(this);
    Recorder::setCurrent(&recorded);
    setFolders();
    NativeLayer::instance();
}

TestApp::~TestApp()
{
    // The reference holds the stage until it has been taken down and is no longer the current one.
    if (const Ref<Stage> stage = Stage::current()) {
        stage->stop();
        stage->removeChildren(Disposal::Dispose);
        stage->dispose();
        Stage::setCurrent(nullptr);
    }
    NativeLayer::instance().clear();
    HostService::removeAll();
    Scheduler::global().clear();
    SoundChannel::holdAll(false);
    Timer::cancelAll();
    // Answers that are under way must not reach the next test.
    for (int round = 0; round < 100 && Loop::instance().openTickets() > 0; ++round) {
        // A delivered answer may ask something new, hence the rounds. Each waits at most 100 ms,
        // about 10 seconds in all; tickets that are held back cause no waiting, but use up rounds.
        Loop::instance().settle(kMostWaitingMs / 100);
        Loop::instance().deliver();
    }
    // A ticket closes when its answer is queued, not when it is delivered, and what came through
    // tell() has none. So messages can be left though nothing is open.
    Loop::instance().deliver();
    // Host, recorder and test clock go only now, as the answers delivered above may still have
    // used them.
    Application::instance().reset();
    Application::instance().setHost(nullptr);
    Recorder::setCurrent(nullptr);
    setRandomSource({});
    Clock::useRealTime();
    unsetenv("TZ");
    Files::setFreeSpace({});
    for (const auto& [root, folder] : m_usualFolders)
        Files::setFolder(root, folder);
    // With an error code a failed removal does not throw out of the destructor.
    std::error_code error;
    std::filesystem::remove_all(m_folder, error);
}

void TestApp::setFolders()
{
    // mkdtemp() writes the name it chose over the X's, so it needs a buffer that can be changed.
    String name = (std::filesystem::temp_directory_path() / "lanternward-XXXXXX").string();
    if (const char* const made = mkdtemp(name.data()))
        m_folder = made;
    // Notes the folder in use before replacing it; the destructor restores just the roots noted
    // here. A storage folder from the options is not made under the test's own, so a later TestApp
    // can start with its contents.
    const auto set = [this](FileRoot root, const std::filesystem::path& folder) {
        m_usualFolders[root] = Files::folder(root);
        std::error_code error;
        std::filesystem::create_directories(folder, error);
        Files::setFolder(root, folder);
    };
    set(FileRoot::Storage, system.storage.empty() ? m_folder / "storage" : system.storage);
    set(FileRoot::Desktop, m_folder / "desktop");
    if (!system.application.empty())
        set(FileRoot::Application, system.application);
}

void TestApp::step(double seconds)
{
    // Waiting comes before the clock moves, so how fast a worker or file was in real time does not
    // change which step sees its answer. After the time limit the step goes on all the same.
    if (!Loop::instance().settle(kMostWaitingMs))
        logLine("test", "something asked for has not answered for 10 seconds");
    Clock::advance(seconds * 1000);
    Application::instance().pass(seconds, true);
}

void TestApp::run(double seconds)
{
    // The thousandth of a millisecond absorbs rounding: run(0.1) takes three steps of 33.3 ms, and
    // a sum just short of 100 must not cause a fourth. Parts of a frame count as a whole one, so
    // run(0.05) takes two.
    const double end = Clock::sinceStart() + seconds * 1000 - 0.001;
    while (Clock::sinceStart() < end)
        step();
}

bool TestApp::runUntil(const std::function<bool()>& condition, double maxSeconds)
{
    // The condition is looked at before the time, so one that already holds takes no step, and a
    // maximum of 0 still allows one step.
    const double end = Clock::sinceStart() + maxSeconds * 1000;
    while (!condition()) {
        if (Clock::sinceStart() > end)
            return false;
        step();
    }
    return true;
}

Stage& TestApp::startStage(Stage::RootFactory factory)
{
    const auto stage = make<Stage>(system.windowSize.x, system.windowSize.y);
    stage->setViewport({ 0, 0, system.windowSize.x, system.windowSize.y });
    if (factory)
        stage->setRootFactory(std::move(factory));
    Stage::setCurrent(stage);
    stage->start();
    return *stage;
}

void TestApp::touch(int id, TouchPhase phase, Point point)
{
    if (const Stage* const stage = Stage::current(); stage && !stage->viewport().isEmpty()) {
        // From stage units to window pixels. With a stage 640 wide and a viewport that begins at
        // 100 and is 320 wide, x = 50 becomes 100 + 50 * 320 / 640 = 125.
        const Rect& viewport = stage->viewport();
        point = { viewport.x + point.x * viewport.width / stage->stageWidth(),
            viewport.y + point.y * viewport.height / stage->stageHeight() };
    }
    Application::instance().touch(id, phase, point);
}

void TestApp::keyDown(int code) { Application::instance().key(KeyEvent(Application::kKeyDown, code)); }

void TestApp::keyUp(int code) { Application::instance().key(KeyEvent(Application::kKeyUp, code)); }

void TestApp::pressKey(int code)
{
    // The step between down and up lets a pass go by with the key held.
    keyDown(code);
    step();
    keyUp(code);
    step();
}

void TestApp::tap(Point point)
{
    touch(0, TouchPhase::Began, point);
    step();
    touch(0, TouchPhase::Ended, point);
    step();
}

void TestApp::drag(Point from, Point to, int steps)
{
    touch(0, TouchPhase::Began, from);
    step();
    for (int done = 1; done <= steps; ++done) {
        // From 0 to 100 in 5 steps the moves go to 20, 40, 60, 80 and 100, so the finger has
        // arrived before it is lifted. With 0 steps there is no move at all.
        const double part = static_cast<double>(done) / steps;
        touch(0, TouchPhase::Moved, { from.x + (to.x - from.x) * part, from.y + (to.y - from.y) * part });
        step();
    }
    touch(0, TouchPhase::Ended, to);
    step();
}

bool TestApp::tap(Node& node)
{
    // Measured against the root of the node's own tree, so the same check serves the stage and the
    // top layer.
    Node& top = node.topmost();
    const Rect bounds = node.bounds(&top);
    const Point centre { bounds.x + bounds.width / 2, bounds.y + bounds.height / 2 };
    if (!isShown(node)) {
        logLine("test", "not shown: " + describe(node, 0));
        return false;
    }
    // A label that lets touches through is tapped when what carries it gets them.
    const Node* const target = top.hit(centre);
    // A node counts as within itself; null is within nothing.
    const auto isWithin = [](const Node* inner, const Node* outer) {
        while (inner && inner != outer)
            inner = inner->parent();
        return inner != nullptr;
    };
    // So is one that lies on a ground beside it, in whatever hears the touches of both.
    const auto isGround = [&node](const Node& target) {
        // Climbs from the node to the first one that listens for touches. For an untouchable label
        // at index 1 of a button and a background at index 0, a hit on the background counts, as 0
        // < 1. A touchable node, or a ground that lies above the label's branch, does not.
        for (const Node* part = &node; part->parent() && !part->listensTo(TouchEvent::kType);
             part = part->parent()) {
            const Container& carrier = *part->parent();
            if (target.parent() == &carrier)
                return !node.touchable() && carrier.childIndex(target) < carrier.childIndex(*part);
        }
        return false;
    };
    // Every node lies within the root, so a hit on the bare root would pass the test after it; it
    // counts as a miss unless the root itself was meant.
    if (!target || (target == &top && &node != &top)
        || !(isWithin(target, &node) || isWithin(&node, target) || isGround(*target))) {
        logLine("test",
            "a tap on " + describe(node, 0) + " reaches " + (target ? describe(*target, 0) : "nothing"));
        return false;
    }
    // Asking for a stage first keeps a node without one from matching when there is no current
    // stage either.
    if (node.stage() && node.stage() == Stage::current())
        tap(centre);
    else { // On the top layer, whose units are pixels.
        Application::instance().touch(0, TouchPhase::Began, centre);
        step();
        Application::instance().touch(0, TouchPhase::Ended, centre);
        step();
    }
    return true;
}

bool TestApp::tapName(std::string_view name)
{
    // The reference keeps the node alive through the steps of the tap, which may take it out of
    // the tree.
    if (const Ref<Node> node = findName(name))
        return tap(*node);
    logLine("test", "no node is named " + String(name));
    return false;
}

bool TestApp::tapText(std::string_view text)
{
    if (const Ref<Node> node = findText(text))
        return tap(*node);
    logLine("test", "no node reads " + String(text));
    return false;
}

bool TestApp::pressAlert(int button)
{
    if (recorded.alerts.empty() || button < 0
        || button >= static_cast<int>(recorded.alerts.back().buttons.size()))
        return false;
    // The alert is taken off the list before its handler runs, so one that the handler opens is
    // not removed in its place. The press is posted and thus arrives in the step below, like other
    // answers.
    const auto press = std::move(recorded.alerts.back().press);
    recorded.alerts.pop_back();
    Loop::instance().post([press, button] {
        if (press)
            press(button);
    });
    step();
    return true;
}

Node* TestApp::find(const std::function<bool(const Node&)>& matches) const
{
    // Two rounds over all trees: a match that shows on the stage is preferred to a hidden one on
    // the top layer. Within a round the top layer comes first.
    const auto found = trees();
    for (auto tree = found.rbegin(); tree != found.rend(); ++tree)
        if (Node* const node
            = topmostMatch(**tree, [&](const Node& one) { return matches(one) && isShown(one); }))
            return node;
    for (auto tree = found.rbegin(); tree != found.rend(); ++tree)
        if (Node* const node = topmostMatch(**tree, matches))
            return node;
    return nullptr;
}

Node* TestApp::findName(std::string_view name) const
{
    return find([name](const Node& node) { return node.name == name; });
}

Node* TestApp::findText(std::string_view text) const
{
    return find([text](const Node& node) { return node.shownText() == text; });
}

void TestApp::walk(const std::function<void(Node&)>& visit) const
{
    for (const Ref<Node>& tree : trees())
        walkTree(*tree, [&](Node& node, int) { visit(node); });
}

String TestApp::dump() const
{
    String text;
    for (const Ref<Node>& tree : trees())
        walkTree(*tree, [&](const Node& node, int depth) { text += describe(node, depth) + '\n'; });
    return text;
}

TestApp::Counts TestApp::counts()
{
    // Filled by position, so the order must be that of the fields in Counts. The tweens are
    // whatever the global scheduler holds.
    return { Node::liveCount(), Texture::liveCount(), Skeleton::liveCount(), Scheduler::global().count(),
        Timer::liveCount(), EventTarget::listenerCount() };
}

std::ostream& operator<<(std::ostream& stream, const TestApp::Counts& counts)
{
    return stream << counts.nodes << " nodes, " << counts.textures << " textures, " << counts.skeletons
                  << " skeletons, " << counts.tweens << " tweens, " << counts.timers << " timers, "
                  << counts.listeners << " listeners";
}

void TestApp::setWindowSize(double width, double height)
{
    // No larger than the screen: 800 by 2000 on a screen of 1920 by 1080 gives 800 by 1080. The
    // size is stored before the application is told, so windowSize() already answers with the new
    // one.
    system.windowSize = { std::min(width, system.screenSize.x), std::min(height, system.screenSize.y) };
    Application::instance().windowResized();
}
