/*
 * Checks how display nodes are placed, measured, converted between spaces and stopped. A blend
 * string is first read into a mode and three factors. The Node tests then go from single nodes,
 * whose matrix is built from its parts and taken apart again, to nested containers, where the
 * matrices on the way are combined. Results that pass through sines and cosines are compared by
 * expectNear, which allows 1e-9.
 */
#include "TestNodes.h"

#include <numbers>

namespace {

constexpr double kQuarter = std::numbers::pi / 2;

void expectNear(Point point, Point expected)
{
    EXPECT_NEAR(point.x, expected.x, 1e-9);
    EXPECT_NEAR(point.y, expected.y, 1e-9);
}

void expectNear(const Rect& rect, const Rect& expected)
{
    expectNear(Point { rect.x, rect.y }, { expected.x, expected.y });
    expectNear(Point { rect.width, rect.height }, { expected.width, expected.height });
}

TEST(Blend, readsModeAndFactors)
{
    // What can't be read falls back piece by piece: an unknown mode counts as Normal, and a
    // missing or unreadable factor as 1. A negative factor becomes 0, but 300 stays 300, as there
    // is no upper limit of 1.
    const struct {
        std::string_view text;
        Blend expected;
    } cases[] {
        { "auto", { BlendMode::Auto } },
        { "add|1,0.5,300", { BlendMode::Add, 1, 0.5, 300 } },
        { "multiply|2", { BlendMode::Multiply, 2, 1, 1 } },
        { "glossy|0.5, 0.25 ,x", { BlendMode::Normal, 0.5, 0.25, 1 } },
        { "|nan,-1,inf", { BlendMode::Normal, 1, 0, 1 } },
        { "", { BlendMode::Normal } },
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(parseBlend(text), expected) << text;
    EXPECT_TRUE(isBlendMode("below"));
    // Takes the bare mode name; a string with factors behind it is no mode.
    EXPECT_FALSE(isBlendMode("add|1,1,1"));
}

TEST(Node, transformsByPivotScaleSkewRotationAndPosition)
{
    Box node;
    node.setPosition(100, 50);
    node.setPivot(10, 0);
    node.setScaleX(2);
    node.setRotation(kQuarter);
    // The pivot lands on the position. The point one unit to its right is doubled to 2 and then
    // turned a quarter, so it comes out 2 below, at 100, 52.
    expectNear(node.matrix().apply({ 10, 0 }), { 100, 50 });
    expectNear(node.matrix().apply({ 11, 0 }), { 100, 52 });
    expectNear(node.matrix().apply({ 10, 1 }), { 99, 50 });

    Box leaning;
    leaning.setSkewX(std::numbers::pi / 6); // The top goes to the right.
    // Skew turns the y axis and keeps its length: 2 units at 30 degrees give 1 across and the root
    // of 3 up. A plain shear would have left y at -2.
    expectNear(leaning.matrix().apply({ 0, -2 }), { 1, -std::sqrt(3) });
    expectNear(leaning.matrix().apply({ 1, 0 }), { 1, 0 });
}

TEST(Node, takesAMatrixApartIntoWhatGivesItAgain)
{
    // A single mirrored axis shows as a negative scale with rotation 0, while both axes reversed
    // are read as half a turn with positive scales. In the last row the axes aren't at right
    // angles: the scales are the axes' lengths, rotation stays 0 and skew has to hold the rest.
    const struct {
        Matrix matrix;
        double scaleX, scaleY, rotation;
    } cases[] {
        { { 2, 0, 0, 3, 5, 6 }, 2, 3, 0 },
        { { -2, 0, 0, 3, 5, 6 }, -2, 3, 0 },
        { { 2, 0, 0, -3, 5, 6 }, 2, -3, 0 },
        { { 0, 1, -1, 0, 0, 0 }, 1, 1, kQuarter },
        { { -1, 0, 0, -1, 0, 0 }, 1, 1, std::numbers::pi },
        { { 0, 2, 0, 0, 1, 1 }, 2, 0, kQuarter },
        { { 1, 0.5, -0.25, 2, 1, 1 }, std::hypot(1, 0.5), std::hypot(0.25, 2), 0 },
    };
    for (const auto& [matrix, scaleX, scaleY, rotation] : cases) {
        Box node;
        // With a pivot other than 0 the position can't simply be copied from the matrix; it has to
        // make up for the pivot.
        node.setPivot(4, 4);
        node.setMatrix(matrix);
        EXPECT_NEAR(node.scaleX(), scaleX, 1e-9);
        EXPECT_NEAR(node.scaleY(), scaleY, 1e-9);
        EXPECT_NEAR(node.rotation(), rotation, 1e-9);
        // Exact, unlike the check after the two setX calls, where rounding from the parts comes
        // in.
        EXPECT_EQ(node.matrix(), matrix);
        node.setX(node.x() + 1); // From the parts again.
        node.setX(node.x() - 1);
        expectNear(node.matrix().apply({ 3, 7 }), matrix.apply({ 3, 7 }));
    }
}

TEST(Node, setsItsSizeByScaleAndKeepsTheSign)
{
    Box node(40, 20);
    node.setScaleX(-1);
    node.setWidth(100);
    // 100 / 40 gives 2.5, and the sign of the old scale is kept. It even outlives the width of 0
    // below: 80 then gives -2, not 2.
    EXPECT_DOUBLE_EQ(node.scaleX(), -2.5);
    EXPECT_DOUBLE_EQ(node.width(), 100);
    node.setWidth(0);
    node.setWidth(80);
    EXPECT_DOUBLE_EQ(node.scaleX(), -2);
    EXPECT_DOUBLE_EQ(node.unscaledWidth(), 40);

    Container empty;
    empty.setScale(3);
    empty.setHeight(50);
    // An empty container has no height to divide by, so the scale stays at 3.
    EXPECT_DOUBLE_EQ(empty.scaleY(), 3);
    EXPECT_DOUBLE_EQ(empty.height(), 0);
}

TEST(Node, ignoresWhatIsNoNumber)
{
    const double none = Value().toNumber();
    Box node;
    node.setPosition(3, 4);
    node.setX(none);
    node.setWidth(none);
    node.setAlpha(none);
    // A node without a parent is its own topmost, so the bounds are in its own space and start at
    // 0, 0 rather than at 3, 4.
    EXPECT_EQ(node.bounds(&node.topmost()), (Rect { 0, 0, 10, 10 }));
    EXPECT_EQ(node.x(), 3);
    // Alpha differs from x here: it doesn't keep its old value but becomes 0.
    EXPECT_EQ(node.alpha(), 0);
}

TEST(Node, measuresHiddenChildrenWithinTheClip)
{
    const auto inner = make<Box>(30, 10);
    inner->setPosition(10, 5);
    inner->setVisible(false);
    const auto nothing = make<Container>();
    nothing->setPosition(-500, 0);
    const auto group = makeGroup("group", { inner, nothing });
    group->setPosition(100, 0);
    group->setScale(2);
    const auto parent = makeGroup("parent", { group });
    // 100 + 2 * 10 = 120 and 2 * 5 = 10, with the size doubled. The empty container at -500 adds
    // nothing, though the hidden box counts.
    EXPECT_EQ(parent->measure(), (Rect { 120, 10, 60, 20 }));
    EXPECT_EQ(group->bounds(nullptr), (Rect { 10, 5, 30, 10 }));
    EXPECT_EQ(parent->bounds(inner.get()), (Rect { 0, 0, 30, 10 }));

    const auto clip = make<ClipRect>(20, 0, -10, 100); // Covers 10 to 20.
    group->setClip(clip);
    EXPECT_EQ(parent->measure(), (Rect { 120, 10, 20, 20 }));
    // The group holds this same object, so the change works without another setClip.
    clip->width = 0;
    EXPECT_EQ(group->width(), 0);
}

TEST(Node, measuresTurnedContentExactly)
{
    const auto box = make<Box>(10, 10);
    box->setRotation(-kQuarter / 2);
    const auto group = makeGroup("group", { box });
    group->setRotation(kQuarter / 2);
    const auto parent = makeGroup("parent", { group });
    // The two turns cancel out. Measuring the group's upright bounds and turning those would give
    // 20 x 20 instead, because the sides grow by the root of 2 twice.
    expectNear(parent->measure(), { 0, 0, 10, 10 });
}

TEST(Node, convertsPointsAlsoThroughScaleZero)
{
    const auto box = make<Box>();
    const auto group = makeGroup("group", { box });
    const auto other = make<Box>();
    const auto popup = makeGroup("popup", { group, other });
    group->setPosition(10, 20);
    group->setScale(4);
    other->setX(2);
    expectNear(box->toGlobal({ 1, 1 }), { 14, 24 });
    expectNear(box->toLocal({ 14, 24 }), { 1, 1 });

    const auto root = makeGroup("root", { popup });
    popup->setScale(0); // As when it opens: its children still know where they stand among themselves.
    // The way leads up to popup, which both share, and down again, so popup's own scale of 0 isn't
    // used: 10 - 2 = 8.
    expectNear(box->matrixTo(other.get()).apply({ 0, 0 }), { 8, 20 });
    // Scale 0 has no inverse. The converted point must then lie outside the box, or a closed popup
    // could be hit.
    EXPECT_FALSE(box->measure().contains(box->toLocal({ 0, 0 })));
    EXPECT_EQ(root->hit({ 0, 0 }), nullptr);
}

TEST(Node, keepsItsPlaceOnScreenInAnotherParent)
{
    const auto box = make<Box>();
    box->setPosition(3, 4);
    const auto from = makeGroup("from", { box }), to = makeGroup("to");
    const auto root = makeGroup("root", { from, to });
    from->setRotation(1);
    to->setPosition(50, 60);
    to->setScale(0.5);
    const Point before = box->toGlobal({ 5, 5 });
    // Taken while the box still hangs in its old parent, since addChild changes what its matrix is
    // relative to.
    const Matrix place = box->matrixTo(to.get());
    to->addChild(box);
    box->setMatrix(place);
    expectNear(box->toGlobal({ 5, 5 }), before);
}

TEST(Node, performsAnActionOnEverythingBelowChildrenFirst)
{
    struct Player final : Container {
        explicit Player(EventDiary& diary, std::string_view playerName)
            : diary(diary)
        {
            name = playerName;
        }
        bool perform(NodeAction action) override
        {
            if (action != NodeAction::Stop)
                return false;
            // Written before the removal, as the test itself keeps no reference to "first" and
            // "second". The walk must also bear children that leave their parent while it runs.
            diary.write(name);
            removeFromParent(Disposal::Dispose);
            return true;
        }
        EventDiary& diary;
    };
    // Declared before the players, which refer to it, so it outlives them.
    EventDiary diary;
    const auto outer = make<Player>(diary, "outer");
    outer->addChild(make<Player>(diary, "first"));
    outer->addChild(makeGroup("group", { make<Player>(diary, "second") }));
    Node::performBelow(*outer, NodeAction::Play);
    Node::performBelow(*outer, NodeAction::Stop);
    EXPECT_EQ(diary.take(), "first second outer");
}

}
