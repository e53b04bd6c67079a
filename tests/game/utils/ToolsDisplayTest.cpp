/*
 * Checks the helpers that build and place display objects from texture names and ids: frames,
 * slices, clips, badges and icons. Pictures are registered first and then looked up by name. The
 * objects go under the shared root, where parents, child counts and indexes show what a helper
 * did.
 */
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/ItemEquip.h"
#include "platform/display/FrameClip.h"
#include "platform/display/Quad.h"
#include "platform/display/Slices.h"
#include "tests/game/control/ControlTest.h"

namespace {

class ToolsDisplayTest : public ControlTest { };

TEST_F(ToolsDisplayTest, findsTheFirstFrameAndElseARedBox)
{
    addPicture("fire0000", 12, 12);
    EXPECT_EQ(Tools::getTexture("fire")->width(), 12);
    // The second turn shows that the box, 80 wide, was not stored under the missing name.
    for (int times = 0; times < 2; ++times) {
        EXPECT_EQ(Tools::getTexture("test_none")->width(), 80);
        EXPECT_FALSE(game.assetManager->hasTexture("test_none"));
    }
    EXPECT_FALSE(Tools::getFrameClip("test_none"));
}

TEST_F(ToolsDisplayTest, sizesOfThreeSlices)
{
    addPicture("strip", 100, 20);
    struct Case {
        double first, second, firstPart, middle;
    };
    // The strip is 100 wide. Values below 1 are shares of it, and the second then marks where the
    // middle ends: 0.3 and 0.6 leave 30. In pixels the second is the middle's width. At 0 the
    // middle is what two equal ends leave, as in 100 - 2 * 25.
    for (const Case& c : { Case { 0.25, 0, 25, 50 }, Case { 30, 0, 30, 40 }, Case { 0.3, 0.6, 30, 30 },
             Case { 20, 55, 20, 55 } }) {
        const auto textures = Tools::getThreeSliceImage("strip", c.first, c.second)->textures();
        EXPECT_EQ(textures->first(), c.firstPart);
        EXPECT_EQ(textures->middle(), c.middle);
    }
}

TEST_F(ToolsDisplayTest, aClipThatRemovesItselfIsGoneAfterOneRun)
{
    addPicture("fire0000", 12, 12);
    addPicture("fire0001", 12, 12);
    const auto clip = put(Tools::getFrameClip("fire", 0, 0, 10, true));
    // Two frames at 10 a second take 0.2 seconds: the clip is still there at 0.1 and gone by 0.4.
    app.run(0.1);
    EXPECT_TRUE(clip->parent());
    app.run(0.3);
    EXPECT_FALSE(clip->parent());
}

TEST_F(ToolsDisplayTest, placesCountFromTheTop)
{
    for (int child = 0; child < 3; ++child)
        root->addChild(make<Container>());
    const Ref<Node> under = make<Container>();
    Tools::addDisplay(under, root.get(), 1);
    // childIndex counts from the bottom, so one place below the top of four is index 2. Place 9 is
    // deeper than the list and ends at the bottom, which lifts under to 3.
    EXPECT_EQ(root->childIndex(*under), 2);
    Tools::addDisplay(make<Container>(), root.get(), 9);
    EXPECT_EQ(root->childIndex(*under), 3);
    const Ref<Node> leaving = make<Container>();
    leaving->name = "del";
    Tools::addDisplay(leaving, root.get());
    EXPECT_FALSE(leaving->parent());
}

TEST_F(ToolsDisplayTest, oneBadgeAtATime)
{
    EXPECT_TRUE(Tools::setTag(root.get()));
    EXPECT_FALSE(Tools::setTag(root.get()));
    EXPECT_EQ(root->childCount(), 1);
    EXPECT_TRUE(Tools::setTag(root.get(), true));
    EXPECT_EQ(root->childCount(), 0);
}

TEST_F(ToolsDisplayTest, releasingATreeLeavesNothing)
{
    const auto before = TestApp::counts();
    {
        // The inner block lets these handles go before the counts are compared.
        const auto tree = put(make<Container>());
        const auto inner = make<Container>();
        tree->addChild(inner);
        inner->addChild(Tools::getButton("go", C_Button::NORMAL1));
        inner->addChild(Tools::getQuad(0, -5));
        Tools::clearDisplayObject(tree, Ref<Node>());
        EXPECT_EQ(inner->childCount(), 0);
        Tools::clearDisplayObject(tree);
    }
    EXPECT_EQ(TestApp::counts(), before);
}

TEST_F(ToolsDisplayTest, iconsByKindOfId)
{
    EXPECT_TRUE(refCast<ItemEquip>(Tools::getIcon(*root, "gold", 5)));
    EXPECT_EQ(Tools::getIcon(*root, "gold", 5, true)->shownTexture(), "ui_bg_icon_0000");
    // An id without an icon must not leave a half-made child in root.
    const int count = root->childCount();
    for (const char* const id : { "wager", "hor_wash", "nonsense", "" })
        EXPECT_FALSE(Tools::getIcon(*root, id)) << id;
    EXPECT_EQ(root->childCount(), count);
    EXPECT_TRUE(Tools::getVipIcon(0));
    EXPECT_FALSE(Tools::getVipIcon(999));
}

}
