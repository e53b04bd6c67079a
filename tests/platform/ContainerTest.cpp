/*
 * Checks how a display tree changes and how it tells its nodes: the order of "added" and
 * "removed", handlers that alter the tree while it is being told, child order, disposal, tweens,
 * frame events and layout. Two groups, home and away, stand on the stage, and the tests hang small
 * trees below them. The diary writes down the events it listens for, and take() hands over that
 * text and empties it, so an expectation covers just what happened since the previous take().
 */
#include "TestNodes.h"

#include "platform/display/Tween.h"

#include <random>

namespace {

class ContainerTest : public StageTest {
public:
    ContainerTest()
    {
        stage->addChild(home);
        stage->addChild(away);
    }

    // group(a, inner(b), c), with everything in it heard.
    Ref<Container> makeTree()
    {
        const auto group = makeGroup("group",
            { make<Box>(1, 1, "a"), makeGroup("inner", { make<Box>(1, 1, "b") }), make<Box>(1, 1, "c") });
        diary.listenBelow(*group, { "added", "removed" });
        return group;
    }

    const Ref<Container> home = makeGroup("home"), away = makeGroup("away");
};

String names(const Container& container)
{
    String text;
    for (const Ref<Node>& child : container.childrenView())
        text += child->name;
    return text;
}

// Depth first: a node is told before its children, and a child's whole subtree before the next
// sibling, so b comes before c.
constexpr std::string_view kAllAdded = "added:group added:a added:inner added:b added:c";
constexpr std::string_view kAllRemoved = "removed:group removed:a removed:inner removed:b removed:c";

TEST_F(ContainerTest, tellsTheWholeSubtreeOnceParentsFirst)
{
    const auto group = makeTree();
    const auto holder = makeGroup("holder", { group });
    EXPECT_EQ(diary.take(), "");
    home->addChild(holder);
    EXPECT_EQ(diary.take(), kAllAdded);
    home->addChild(holder); // Only moves it.
    holder->setChildIndex(*group, 5);
    EXPECT_EQ(diary.take(), "");
    away->addChild(holder);
    EXPECT_EQ(diary.take(), String(kAllRemoved) + " " + String(kAllAdded));
    away->removeFromParent();
    EXPECT_EQ(diary.take(), kAllRemoved);
    EXPECT_EQ(group->stage(), nullptr);
    EXPECT_EQ(group->parent(), holder.get());
}

// The event goes out before the link is cut, so a handler still sees the old parent and, even for
// b two levels down, the stage. Afterwards only the group's own link is gone: b is still below
// inner, and inner below the group.
TEST_F(ContainerTest, stillHasParentAndStageDuringRemoved)
{
    const auto group = makeTree();
    home->addChild(group);
    const Node* const deep = group->childByName<Container>("inner")->childByName("b");
    group->on("removed", [&](Event&) {
        EXPECT_EQ(group->parent(), home.get());
        EXPECT_EQ(deep->stage(), stage.get());
    });
    home->removeChildren();
    EXPECT_EQ(group->parent(), nullptr);
    EXPECT_EQ(deep->stage(), nullptr);
    EXPECT_EQ(deep->parent()->parent(), group.get());
}

// What a handler does with the tree while the tree is told of it.
TEST_F(ContainerTest, letsHandlersChangeAnything)
{
    struct Scene {
        ContainerTest& test;
        Container& group;
        Container& inner;
        Node& a;
        Node& c;
    };
    // A node hears "removed" only if it heard "added" before, and each once per stay. In the
    // second case a's handler takes the group out when only the group and a were told, so those
    // two hear "removed", inner, b and c hear nothing, and the later removal is silent. In the
    // fourth case c moves below inner before its turn and is told there, after b.
    const struct {
        std::string_view title, node, event;
        void (*handler)(Scene&);
        std::string_view added, removed; // What is heard on adding the group and on removing it.
    } cases[] {
        { "a child takes itself out", "a", "added", [](Scene& scene) { scene.a.removeFromParent(); },
            "added:group added:a removed:a added:inner added:b added:c",
            "removed:group removed:inner removed:b removed:c" },
        { "the group leaves while it is told", "a", "added",
            [](Scene& scene) { scene.group.removeFromParent(); },
            "added:group added:a removed:group removed:a", "" },
        { "the group is disposed while it is told", "a", "added",
            [](Scene& scene) { scene.group.removeFromParent(Disposal::Dispose); },
            "added:group added:a removed:group removed:a", "" },
        { "a child goes below one that was not told yet", "a", "added",
            [](Scene& scene) { scene.inner.addChild(&scene.c); },
            "added:group added:a added:inner added:b added:c",
            "removed:group removed:a removed:inner removed:b removed:c" },
        { "the parent fills itself", "group", "added",
            [](Scene& scene) {
                const auto more = make<Box>(1, 1, "more");
                scene.test.diary.listenBelow(*more, { "added", "removed" });
                // The group's children are told after its own handlers have run, so the box at
                // index 0 is told once, ahead of a.
                scene.group.addChildAt(more, 0);
            },
            "added:group added:more added:a added:inner added:b added:c",
            "removed:group removed:more removed:a removed:inner removed:b removed:c" },
        { "the parent empties itself when it goes", "group", "removed",
            [](Scene& scene) { scene.group.removeChildren(Disposal::Dispose); }, kAllAdded, kAllRemoved },
        { "a child is kept elsewhere when its parent goes", "group", "removed",
            [](Scene& scene) { scene.test.away->addChild(&scene.c); }, kAllAdded,
            "removed:group removed:c added:c removed:a removed:inner removed:b" },
        { "a removed handler removes again", "a", "removed",
            [](Scene& scene) { scene.group.removeFromParent(); }, kAllAdded,
            "removed:group removed:a removed:inner removed:b removed:c" },
        { "a sibling is disposed by another", "a", "removed",
            [](Scene& scene) { scene.inner.removeFromParent(Disposal::Dispose); }, kAllAdded,
            "removed:group removed:a removed:inner removed:b removed:c" },
    };
    for (const auto& entry : cases) {
        SCOPED_TRACE(entry.title);
        const auto group = makeTree();
        auto& inner = *group->childByName<Container>("inner");
        const Ref<Node> a = group->childByName("a"), c = group->childByName("c");
        Scene scene { *this, *group, inner, *a, *c };
        Node& listener = entry.node == "a" ? *a : *group;
        // Registered after the diary's listeners, so the event is written down before the handler
        // changes the tree.
        listener.on(entry.event, [&](Event&) { entry.handler(scene); });
        home->addChild(group);
        EXPECT_EQ(diary.take(), entry.added);
        home->removeChild(*group);
        EXPECT_EQ(diary.take(), entry.removed);
        EXPECT_EQ(group->parent(), nullptr);
        EXPECT_EQ(group->stage(), nullptr);
        EXPECT_EQ(home->childCount(), 0);
        away->removeChildren();
        diary.take();
    }
}

// Whatever handlers do to the tree while it changes, each stay is told by one "added" and one "removed".
TEST_F(ContainerTest, staysConsistentUnderRandomHandlers)
{
    std::minstd_rand random(7);
    const auto below = [&](size_t count) { return random() % count; };
    std::vector<Ref<Container>> nodes;
    std::vector<int> stays;
    // How many handlers deep the current change is. answer() stops at 4, as each change can raise
    // events whose handlers change the tree again.
    int nested = 0;
    // Makes one random change: a removal in one case of six, an emptying in one of six, otherwise
    // an insertion at index 0 to 3. Both containers may be the same, or one may be above the
    // other, so insertions that must be refused are tried too.
    const auto changeSomething = [&] {
        Container& node = *nodes[below(nodes.size())];
        Container& other = below(8) ? *nodes[below(nodes.size())] : *home;
        const auto disposal = below(2) ? Disposal::Dispose : Disposal::Keep;
        switch (below(6)) {
        case 0:
            node.removeFromParent(disposal);
            break;
        case 1:
            other.removeChildren(disposal);
            break;
        default:
            other.addChildAt(&node, static_cast<int>(below(4)));
        }
    };
    const auto answer = [&] {
        if (nested == 4 || below(3) != 0)
            return;
        ++nested;
        changeSomething();
        --nested;
    };
    // Old listeners go first, or a node heard twice would count each event double. The index is
    // captured by value because the handlers outlive this call.
    const auto hear = [&](size_t i) {
        nodes[i]->offAll();
        nodes[i]->on("added", [&, i](Event&) {
            EXPECT_EQ(++stays[i], 1);
            answer();
        });
        nodes[i]->on("removed", [&, i](Event&) {
            EXPECT_EQ(--stays[i], 0);
            EXPECT_NE(nodes[i]->stage(), nullptr);
            answer();
        });
    };
    for (size_t i = 0; i < 30; ++i) {
        nodes.push_back(make<Container>());
        stays.push_back(0);
    }
    for (int round = 0; round < 3000 && !HasFailure(); ++round) {
        // Disposal drops listeners, so each round begins with all of them off the stage and heard again.
        if (round % 10 == 0) {
            // Listeners still in place may answer these removals with new changes. So the nodes
            // are taken out, home is emptied, and each node is taken out once more just before it
            // is heard afresh.
            for (const auto& node : nodes)
                node->removeFromParent();
            home->removeChildren();
            for (size_t i = 0; i < nodes.size(); ++i) {
                nodes[i]->removeFromParent();
                hear(i);
                stays[i] = 0;
            }
        }
        changeSomething();
        for (size_t i = 0; i < nodes.size(); ++i) {
            const bool isOnStage = stage->contains(*nodes[i]);
            EXPECT_EQ(nodes[i]->stage() != nullptr, isOnStage);
            const bool isHeard = nodes[i]->listensTo("added");
            // A node that lost its listeners to disposal no longer counts, so its number is
            // compared with itself until the next fresh start.
            EXPECT_EQ(stays[i], isHeard ? int(isOnStage) : stays[i]) << "round " << round << ", node " << i;
            const Container* const parent = nodes[i]->parent();
            EXPECT_TRUE(!parent || parent->childAt(parent->childIndex(*nodes[i])) == nodes[i].get());
        }
    }
    for (const auto& node : nodes)
        node->offAll();
}

TEST_F(ContainerTest, leavesANodeWhereItsHandlerPutIt)
{
    const auto group = makeTree();
    home->addChild(group);
    diary.take();
    const EventCallback flee = [&](Event&) { away->addChild(group); };
    group->on("removed", flee);
    // The handler moves the group to away in the middle of this call, and the disposal must then
    // give way: the group keeps its three children and its listeners. It hears "removed" once,
    // although home is asked to let it go twice.
    home->removeChild(*group, Disposal::Dispose);
    group->off("removed", flee);
    EXPECT_EQ(group->parent(), away.get());
    EXPECT_EQ(group->childCount(), 3);
    EXPECT_EQ(diary.take(), "removed:group removed:a removed:inner removed:b removed:c " + String(kAllAdded));
}

TEST_F(ContainerTest, survivesAHandlerThatThrows)
{
    const auto group = makeTree();
    // An exception from one handler must neither keep the other nodes from being told nor stop the
    // change itself.
    group->on("added", [](Event&) { throw std::runtime_error("from a test"); });
    group->on("removed", [](Event&) { throw std::runtime_error("from a test"); });
    home->addChild(group);
    EXPECT_EQ(diary.take(), kAllAdded);
    home->removeChild(*group);
    EXPECT_EQ(diary.take(), kAllRemoved);
    EXPECT_EQ(home->childCount(), 0);
}

TEST_F(ContainerTest, ordersItsChildren)
{
    const auto a = make<Box>(1, 1, "a"), b = make<Box>(1, 1, "b"), c = make<Box>(1, 1, "c");
    // Indexes outside the range are clamped: 7 puts a into the empty group, -3 puts b before it,
    // and 1 puts c between them, which gives "bca".
    home->addChildAt(a, 7);
    home->addChildAt(b, -3);
    home->addChildAt(c, 1);
    EXPECT_EQ(names(*home), "bca");
    home->setChildIndex(*b, 9);
    EXPECT_EQ(names(*home), "cab");
    // For a child that is already here, the index counts after it is taken out: "cab" without b is
    // "ca", and index 1 gives "cba".
    home->addChildAt(b, 1);
    EXPECT_EQ(names(*home), "cba");
    home->addChild(c);
    EXPECT_EQ(names(*home), "bac");
    a->setY(1);
    // The sign of the result decides. Only a has a y of 1; b and c are equal and keep their order,
    // so "bac" becomes "bca".
    home->sortChildren([](Node& left, Node& right) { return left.y() - right.y(); });
    EXPECT_EQ(names(*home), "bca");
    away->removeChild(*a);
    home->removeChildAt(3);
    home->removeChildAt(0);
    EXPECT_EQ(names(*home), "ca");
    EXPECT_EQ(home->childIndex(*b), -1);
}

TEST_F(ContainerTest, refusesItsOwnAncestors)
{
    const auto inner = makeGroup("inner");
    home->addChild(inner);
    // None of these may go below inner: its parent, itself, the stage above both, or null. A
    // refused child also stays where it was, so home keeps its parent.
    inner->addChild(home);
    inner->addChild(inner);
    inner->addChild(stage);
    inner->addChild(nullptr);
    EXPECT_EQ(inner->childCount(), 0);
    EXPECT_EQ(home->parent(), stage.get());
}

// Puts its children into a holder, as scrolling containers do.
class Frame final : public Container {
public:
    // The holder is a member with an initialiser, so it exists before this body runs. addChildAt()
    // has to let it through to the container itself, as passing it on would mean adding the holder
    // to itself.
    explicit Frame(EventDiary& diary)
        : m_diary(diary)
    {
        addChildAt(m_holder, 0);
    }
    void addChild(Ref<Node> child) override
    {
        m_diary.write("add");
        addChildAt(std::move(child), childCount());
    }
    void addChildAt(Ref<Node> child, int index) override
    {
        if (child == m_holder)
            Container::addChildAt(std::move(child), index);
        else
            m_holder->addChildAt(std::move(child), index);
    }
    void removeChild(Node& child, Disposal disposal) override
    {
        m_diary.write("remove");
        Container::removeChild(child, disposal);
    }
    Container& holder() { return *m_holder; }

private:
    EventDiary& m_diary;
    const Ref<Container> m_holder = makeGroup("holder");
};

TEST_F(ContainerTest, goesThroughOverriddenAddingAndRemoving)
{
    const auto frame = make<Frame>(diary);
    home->addChild(frame);
    const auto box = make<Box>();
    frame->addChild(box);
    EXPECT_EQ(diary.take(), "add");
    EXPECT_EQ(box->parent(), &frame->holder());

    const Ref<Node> holder(&frame->holder());
    away->addChild(holder);
    EXPECT_EQ(diary.take(), "remove");
    frame->addChildAt(holder, 0);
    holder->removeFromParent();
    EXPECT_EQ(diary.take(), "remove");
    frame->addChildAt(holder, 0);
    // From here on the override is not used: setChildIndex(), removeChildAt(), removeChildren()
    // and dispose() write nothing. The holder is put back after each removal so that the next call
    // has something to remove.
    frame->setChildIndex(*holder, 0);
    frame->removeChildAt(0);
    frame->addChildAt(holder, 0);
    frame->removeChildren();
    frame->addChildAt(holder, 0);
    frame->dispose();
    EXPECT_EQ(diary.take(), "");
    EXPECT_EQ(holder->parent(), nullptr);
}

TEST_F(ContainerTest, disposesWhatIsBelowAndStaysInItsParent)
{
    const size_t liveBefore = Node::liveCount();
    const auto group = makeTree();
    home->addChild(group);
    diary.take();
    group->dispose();
    EXPECT_EQ(diary.take(), "removed:a removed:inner removed:b removed:c");
    EXPECT_EQ(Node::liveCount(), liveBefore + 1);
    EXPECT_EQ(group->parent(), home.get());
    group->dispose();
    group->addChild(make<Box>());
    EXPECT_EQ(group->childAt(0)->stage(), stage.get());
    group->removeFromParent();
    EXPECT_EQ(diary.take(), ""); // Its listeners went too.
}

TEST_F(ContainerTest, endsTheTweensOfWhatItRemovesWithDisposal)
{
    Scheduler battle;
    const auto group = makeTree();
    home->addChild(group);
    const Ref<Node> a = group->childByName("a");
    const auto clip = make<ClipRect>(0, 0, 10, 10);
    const auto complete = [&](std::string_view who) {
        return TweenOptions { .onComplete = [this, who] { diary.write(who); } };
    };
    // This one runs on a scheduler of its own, to show that disposal ends tweens there as well as
    // on the global one.
    Tween::to(*a, 1, { { "x", 10 } }, complete("below"), &battle);
    Tween::to(*group, 1, { { "x", 10 } }, complete("group"));
    Tween::to(*home, 1, { { "x", 10 } }, complete("home"));
    Tween::to(*clip, 1, { { "x", 10 } }, complete("clip"));
    delayedCall(1, [this] { diary.write("call"); }, { .owner = a.get() });
    diary.take();
    home->removeChild(*group, Disposal::Dispose);
    diary.take();
    Scheduler::global().advance(2);
    battle.advance(2);
    EXPECT_EQ(diary.take(), "home clip");
    EXPECT_EQ(a->x(), 0);
}

TEST_F(ContainerTest, raisesFrameEventsParentsFirstHiddenToo)
{
    const auto a = make<Box>(1, 1, "a"), b = make<Box>(1, 1, "b");
    diary.listen(*a, "frame");
    home->addChild(a);
    diary.listen(*b, "frame");
    diary.listen(*home, "frame");
    home->setVisible(false);
    a->on("frame", [&](Event& event) {
        EXPECT_NEAR(event.data.toNumber(), 0.05, 1e-12); // Since the last frame event.
        away->addChild(b); // Waits for the next one.
    });
    // No frame event comes from this pass, but its time counts: the next event reports 0.02 + 0.03
    // = 0.05.
    stage->pass(0.02, false);
    stage->pass(0.03, true);
    EXPECT_EQ(diary.take(), "frame:home frame:a");

    a->off("frame");
    // Home now comes after away among the stage's children, yet it is told before b, which is one
    // level deeper. So depth sets the order, not the place among siblings.
    home->removeFromParent();
    stage->addChild(home);
    stage->pass(0.05, true);
    EXPECT_EQ(diary.take(), "frame:home frame:b");
    home->on("frame", [&](Event&) { b->removeFromParent(Disposal::Dispose); });
    stage->pass(0.05, true);
    EXPECT_EQ(diary.take(), "frame:home");
}

TEST_F(ContainerTest, standsStillWhenStopped)
{
    diary.listen(*home, "frame");
    const auto tween = Tween::to(*home, 1, { { "x", 10 } });
    // The first pass moves x to 1 and its handler stops the stage, so the second pass must move
    // nothing. After start() the tween goes on from there to 2, with no jump for the pass it
    // missed.
    home->on("frame", [this](Event&) { stage->stop(); });
    stage->pass(0.1, true);
    stage->pass(0.1, true);
    EXPECT_EQ(diary.take(), "frame:home");
    EXPECT_NEAR(home->x(), 1, 1e-9);
    stage->start();
    EXPECT_TRUE(stage->awaitsFirstPass());
    stage->pass(0.1, false);
    EXPECT_FALSE(stage->awaitsFirstPass());
    EXPECT_NEAR(home->x(), 2, 1e-9);
    tween->cancel();
}

TEST_F(ContainerTest, makesTheRootInTheFirstPass)
{
    const auto other = make<Stage>();
    other->setRootFactory([] { return makeGroup("root"); });
    other->start();
    other->on("root_created", [&](Event& event) { diary.write(event.data.as<Container>()->name); });
    EXPECT_EQ(other->root(), nullptr);
    other->pass(0.1, true);
    other->pass(0.1, true);
    EXPECT_EQ(diary.take(), "root");
    diary.listen(*other->root(), "removed");
    other->dispose();
    EXPECT_EQ(diary.take(), "removed:root");
}

TEST_F(ContainerTest, laysOutParentsFirstAndWhatThatCallsFor)
{
    const auto row = make<Box>(1, 1, "row");
    home->addChild(row);
    struct Layouter final : Object {
        EventDiary* diary;
        void layOut() { diary->write("row"); }
    };
    Layouter layouter;
    layouter.diary = &diary;
    const Callback<void()> layOutRow(&layouter, &Layouter::layOut);
    stage->requestLayout(*row, layOutRow);
    // Runs first although the row asked earlier, because parents are laid out before what is below
    // them. The three requests for the row end in two layouts, both after home's.
    stage->requestLayout(*home, [&] {
        diary.write("home");
        stage->requestLayout(*row, layOutRow);
    });
    stage->requestLayout(*row, layOutRow);
    stage->layOut();
    EXPECT_EQ(diary.take(), "home row row");
    stage->layOut();
    EXPECT_EQ(diary.take(), "");

    int endless = 0;
    const std::function<void()> again = [&] {
        // Asks for itself again on every run, so layOut() has to give up after a bounded number of
        // runs instead of looping forever.
        ++endless;
        stage->requestLayout(*row, again);
    };
    again();
    stage->layOut();
    EXPECT_LT(endless, 100);
}

}
