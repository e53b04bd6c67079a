/*
 * Drives the component kit of the reader with bare drawn skins and simulated touches. Components
 * that are touched stand on the root of NativeLayer, and app.step or app.run moves the clock on so
 * that presses, holds and repeats take their course. The shared counter tallies whichever event a
 * test listens for, so an exact count proves that something was told once or not at all.
 */
#include "game/view/panel/read/kit/Buttons.h"
#include "game/view/panel/read/kit/KitUtils.h"
#include "game/view/panel/read/kit/LayoutContainer.h"
#include "platform/native/NativeLayer.h"
#include "tests/game/GameTest.h"

namespace {

// The 100 by 60 shape gives the sprite an area to hit, and the touch points in the tests are
// reckoned from that size. It is child 0, so further children start at 1.
Ref<NativeSprite> drawn(const String& name = {}, std::initializer_list<Ref<Node>> children = {})
{
    const auto sprite = make<NativeSprite>();
    sprite->name = name;
    sprite->addChild(make<NativeShape>(100, 60));
    for (const Ref<Node>& child : children)
        sprite->addChild(child);
    return sprite;
}

// Declared names are matched with the names of the skin's children. A field typed as a button gets
// the drawn sprite wrapped in a new button, while a sprite field takes the sprite itself.
struct Form final : ComponentBase {
    Form()
    {
        declare("ok", ok, "control");
        declare("plain", plain);
        declare("deep", deep);
        declare("taken", taken);
    }
    Ref<ButtonBase> ok;
    Ref<NativeSprite> plain, deep, taken;
};

class ReadKit : public GameTest {
protected:
    template <class T> Ref<T> shown(double x = 0)
    {
        const auto component = makeSkinned<T>(drawn());
        component->setX(x);
        NativeLayer::instance().root().addChild(component);
        return component;
    }
    void touch(TouchPhase phase, Point point, double seconds = 0.01)
    {
        app.touch(0, phase, point);
        app.step(seconds);
    }
    EventCallback counter = [this](Event&) { ++count; };
    int count = 0;
};

}

TEST_F(ReadKit, aComponentBindsDirectChildrenAndStandsWhereItsSkinStood)
{
    // Of the two children named plain the first is bound. The sprite deep sits inside that one, so
    // it is no direct child and its field stays empty.
    const auto ok = drawn("ok"), first = drawn("plain", { drawn("deep") }), own = drawn();
    ok->setPosition(30, 40);
    const auto skin = drawn("form", { ok, first, drawn("plain"), drawn("taken") });
    const auto form = make<Form>();
    // A field filled before setSkin is not bound again, and destroy leaves it alone too.
    form->taken = own;
    form->setSkin(skin);

    EXPECT_EQ(form->plain, first);
    EXPECT_FALSE(form->deep);
    EXPECT_EQ(form->taken, own);
    // The button takes over the slot, name and position of the sprite, whose own offset goes back
    // to 0; otherwise the 40 would count twice.
    ASSERT_EQ(skin->childAt(1), form->ok.get());
    EXPECT_EQ(form->ok->name, "ok");
    EXPECT_EQ(form->ok->y(), 40);
    EXPECT_EQ(ok->y(), 0);
    EXPECT_EQ(Reflector::getVariableNames(*form, "control").at(0).toString(), "[name:ok type:ButtonBase]");

    SearchUtil::setPropertyByChild(*form, "selected", true);
    EXPECT_EQ(SearchUtil::findChildByProperty(*form, "currState", 2), form->ok.get());
    EXPECT_FALSE(SearchUtil::findChildByProperty(*form, "name", "deep", 2));
    EXPECT_EQ(SearchUtil::findParentByClass<Form>(*ok), form.get());

    // This reference keeps the button alive past the form's destroy, so that its state can still
    // be asked.
    const Ref<ButtonBase> button = form->ok;
    button->addEventListener("test", counter);
    form->destroy();
    button->raise("test");
    EXPECT_EQ(count, 0);
    EXPECT_TRUE(button->destroyed());
    EXPECT_FALSE(form->ok || form->plain || form->childCount());
    EXPECT_EQ(form->taken, own);
}

TEST_F(ReadKit, aTapIsShortNearAndStaysInside)
{
    // The press starts at x 50: a release 19 away is a tap, one 20 away is not. Straying 27 to y
    // 57 spoils the tap even though the finger comes back. Held for 0.2 s plus the 0.01 s step of
    // the press, it exceeds limitTime, which is in milliseconds.
    const struct {
        Point via, release;
        double heldSeconds;
        bool isTap;
    } cases[] {
        { { 50, 30 }, { 69, 30 }, 0.1, true },
        { { 50, 30 }, { 70, 30 }, 0.1, false },
        { { 50, 57 }, { 50, 30 }, 0.1, false },
        { { 50, 30 }, { 50, 30 }, 0.2, false },
    };
    const auto button = shown<ButtonBase>();
    button->limitTime = 200;
    button->addEventListener(ComponentEvent::TRIGGERED, counter);
    for (const bool stops : { false, true })
        for (const auto& [via, release, heldSeconds, isTap] : cases) {
            button->isStopPropagation = stops;
            count = 0;
            touch(TouchPhase::Began, { 50, 30 });
            touch(TouchPhase::Moved, via, heldSeconds);
            touch(TouchPhase::Ended, release);
            EXPECT_EQ(count, isTap) << release.x << " " << via.y << " " << heldSeconds;
            EXPECT_EQ(button->currState(), ButtonBase::UP_STATE);
        }
}

TEST_F(ReadKit, aHeldButtonRepeatsUntilItIsLetGoAnywhere)
{
    const auto button = shown<ButtonBase>();
    button->setAutoRepeat(true);
    button->addEventListener(ComponentEvent::BUTTON_DOWN, counter);
    touch(TouchPhase::Began, { 50, 30 });
    app.run(0.45);
    // Only the press itself has told so far. The repeats begin after a pause and then come fast,
    // about eleven in the next 0.45 s.
    EXPECT_EQ(count, 1);
    app.run(0.45);
    touch(TouchPhase::Ended, { 400, 400 });
    const int repeated = count;
    EXPECT_NEAR(repeated, 12, 2);
    app.run(1);
    EXPECT_EQ(count, repeated);
}

TEST_F(ReadKit, aGroupTellsEachChangeOnce)
{
    const auto one = shown<RadioButton>(), two = shown<RadioButton>(200), stranger = shown<RadioButton>(400);
    const auto group = make<RadioButtonGroup>();
    group->addEventListener(RadioButtonGroup::CHANGE, counter);
    one->setSelected(true);
    group->addRadioButton(*one);
    two->setGroup(group.get());
    // The button selected beforehand brings its selection into the group, which is the one change;
    // the unselected one adds none.
    EXPECT_EQ(count, 1);
    // The first tap selects two, the second finds it selected already, and the third hits the
    // stranger, which is in no group. Only the first is a change.
    for (const double x : { 250, 250, 450 })
        app.tap({ x, 30 });
    group->setSelection(stranger.get());
    EXPECT_EQ(count, 2);
    EXPECT_EQ(group->selection(), two.get());
    EXPECT_EQ(one->currState(), 1);
    EXPECT_EQ(two->currState(), 2);
    two->destroy();
    EXPECT_EQ(group->numRadioButtons(), 1);
}

TEST_F(ReadKit, aGridPlacesMovesAndDropsItsViews)
{
    const auto grid = make<LayoutContainer>();
    NativeLayer::instance().root().addChild(grid);
    grid->setRenderItem([] { return makeSkinned<ComponentBase>(drawn()); });
    grid->setBreakLen(2);
    grid->setItemData(Value::list({ "a", "b" }));
    grid->addItem("b");
    EXPECT_EQ(grid->length(), 2) << "It only moves to the end.";
    // Column 1 of row 2: cells of 100 by 60 with a gap of 10 give x = 1 * 110 and y = 2 * 70.
    const Ref<Node> far = grid->addItemAt2("c", 1, 2);
    EXPECT_EQ((Point { far->x(), far->y() }), (Point { 110, 140 }));
    EXPECT_EQ(grid->addItemAt("c", 0), far);
    EXPECT_EQ(grid->itemData().toText(), "c,a,b");

    Value clicked;
    grid->addEventListener(LayoutContainerEvent::ITEM_CLICK, [&](Event& event) { clicked = event.data; });
    // The list is c,a,b with two in a row, so b starts the second row and covers y 70 to 130.
    app.tap({ 50, 100 });
    EXPECT_EQ(clicked, "b");

    grid->addEventListener(LayoutContainerEvent::REMOVE_ITEM, counter);
    EXPECT_FALSE(grid->removeItemAt(9));
    EXPECT_EQ(count, 0);
    grid->replaceAt("d", 0);
    EXPECT_TRUE(refCast<ComponentBase>(far)->destroyed());
    grid->sortFunction = [](const Value& a, const Value& b) { return b.toText().compare(a.toText()); };
    grid->removeItem("a");
    EXPECT_EQ(grid->itemData().toText(), "d,b");
    // Replacing c told one removal and removing a told the other; the index 9, out of range, told
    // none.
    EXPECT_EQ(count, 2);
}
