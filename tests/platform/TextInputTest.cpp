/*
 * Checks single characters against patterns, then drives text inputs through a test application
 * with keys, typed text, touches and a clipboard. The fixture starts a stage, puts inputs on the
 * native layer and counts their change events. Tests give an input the focus, act through helpers
 * that end with a step of the application, and compare text, events or the caret's rectangle,
 * which the application holds while an input has the focus.
 */
#include "platform/native/TextInput.h"

#include "platform/app/TestApp.h"

using testing::ElementsAre;

namespace {

TEST(AllowedCharacters, readsRangesAndSingleCharacters)
{
    // The ?-— in here is a range from U+003F to U+2014. It lets both brackets and the bar through,
    // while the slash, the plus and the double quote lie below it.
    constexpr std::string_view kComment = "[一-龥]|[0-9a-zA-Z]|[,.#@，。!！$%~？?-— —、《》*()：:]";
    // A hyphen makes a range only between two characters; at either end it stands for itself.
    // Brackets and bars are mere notation unless a range takes them in: blank to ] covers U+0020
    // to U+005D, and ^ is the next one, U+005E. An empty pattern sets no limit.
    const struct {
        std::string_view pattern, allowed, refused;
    } cases[] {
        { "[a-zA-Z0-9@._]", "azAZ09@._", "[]|-灯 " },
        { " -]", " Z[\\]", "^_a" },
        { "{-}", "{|}", "~z" },
        { "-a", "-a", "b" },
        { "[a-z-]", "az-", "[]A" },
        { "a|b", "ab", "|" },
        { "[一-龥]", "一灯龥", "a1" },
        { kComment, "灯a9,。[]|—", "/+\"" },
        { "", "灯 |\"", "" },
    };
    for (const auto& [pattern, allowed, refused] : cases) {
        const AllowedCharacters characters(pattern);
        for (const char32_t character : toCharacters(allowed))
            EXPECT_TRUE(characters.allows(character)) << pattern << " U+" << std::hex << uint32_t(character);
        for (const char32_t character : toCharacters(refused))
            EXPECT_FALSE(characters.allows(character)) << pattern << " U+" << std::hex << uint32_t(character);
    }
}

struct TextInputTest : testing::Test {
    TextInputTest() { app.startStage(); }

    // With the default place and one line, the field covers 100 to 400 across and 100 to 140 down.
    Ref<TextInput> add(TextInput::Lines lines = TextInput::Lines::One, double width = 300, double y = 100)
    {
        const auto input
            = make<TextInput>(width, lines == TextInput::Lines::One ? 40 : 200, 25, 100, y, 0, lines);
        NativeLayer::instance().root().addChild(input);
        input->on(TextInput::kChange, [this](Event&) { ++changes; });
        return input;
    }
    Ref<TextInput> addFocused(std::string_view text = {}, TextInput::Lines lines = TextInput::Lines::One)
    {
        const auto input = add(lines);
        input->setText(text);
        input->takeFocus();
        return input;
    }
    // Ends with a step, so that the checks after it see what the key has done.
    void press(int code, bool control = false, bool shift = false)
    {
        KeyEvent event(Application::kKeyDown, code);
        event.control = control;
        event.shift = shift;
        app.keyDown(event);
        app.keyUp(code);
        app.step();
    }
    void type(String text)
    {
        app.type(std::move(text));
        app.step();
    }

    TestApp app;
    int changes = 0;
};

TEST_F(TextInputTest, liesOverItsPlaceOnTheTree)
{
    app.startStage().setViewport({ 40, 0, 1280, 1920 });
    const auto input = make<TextInput>(290, 40, 30, 100, 200);
    NativeLayer::instance().root().addChild(input);
    // Two pixels to a unit and a shift of 40: 100 * 2 + 40 = 240, 200 * 2 = 400, and 290 by 40
    // becomes 580 by 80.
    EXPECT_EQ(input->pixelRect(), (Rect { 240, 400, 580, 80 }));
    EXPECT_EQ(input->width(), 290);
    Stage::current()->setViewport({ 0, 0, 640, 960 });
    TextInput::placeAll();
    EXPECT_EQ(input->pixelRect(), (Rect { 100, 200, 290, 40 }));
}

TEST_F(TextInputTest, limitsHoldForWhatThePlayerEnters)
{
    const auto input = addFocused();
    input->setMaxLength(5);
    input->setAllowed("a-z灯🏮");
    // The capital and the digit are dropped and the rest goes in, as one change.
    type("aB1b");
    EXPECT_EQ(input->text(), "ab");
    // The hyphen is refused, being only the range sign of the pattern, and so is the line break.
    // Two characters are there already, c and the lantern make five, and def finds no room.
    app.clipboardText = "c-\n🏮def"; // The lantern takes two.
    press('V', true);
    EXPECT_EQ(input->text(), "abc🏮");
    // The field is full, so nothing changes and no event is sent.
    type("x");
    EXPECT_EQ(changes, 2);
    // Text set by code passes by both the limit and the pattern and sends no change event.
    input->setText("TEXT OF THE GAME");
    EXPECT_EQ(input->text(), "TEXT OF THE GAME");
    EXPECT_EQ(changes, 2);
}

TEST_F(TextInputTest, whatIsComposedCountsOnceItIsConfirmed)
{
    const auto input = addFocused("城城");
    input->setMaxLength(3);
    // Puts the caret between the two characters, as it stood at the end.
    press(KeyCode::Left);
    const Rect before = *app.textInput;
    // The 8 characters being composed are shown and push the caret's rectangle to the right, while
    // text() stays as it was.
    Application::instance().compose("deng huo", 8);
    app.step();
    EXPECT_GT(app.textInput->x, before.x + 50);
    EXPECT_EQ(input->text(), "城城");
    press(KeyCode::Backspace); // Belongs to the input method.
    EXPECT_EQ(changes, 0);
    // One of the three places is free, so only the first of the two characters goes in.
    type("灯火");
    EXPECT_EQ(input->text(), "城灯城");
    EXPECT_EQ(changes, 1);
}

TEST_F(TextInputTest, editsWithTheKeyboard)
{
    struct Key {
        int code;
        bool control = false, shift = false;
    };
    // The bar marks where the caret ended up and replaces a selection. In the fourth case control
    // and left goes before the second word, and with shift selects the first word and its blank,
    // so only the bar and the second word remain. The lantern, two units long, is deleted whole
    // from either side.
    const struct {
        const char* text;
        std::vector<Key> keys;
        const char* result; // Then "|" is typed.
    } cases[] {
        { "灯城", { { KeyCode::Left } }, "灯|城" },
        { "a🏮b", { { KeyCode::Left }, { KeyCode::Backspace } }, "a|b" },
        { "a🏮b", { { KeyCode::Home }, { KeyCode::Right }, { KeyCode::Delete } }, "a|b" },
        { "one two", { { KeyCode::Left, true }, { KeyCode::Left, true, true } }, "|two" },
        { "one two", { { KeyCode::Backspace, true } }, "one |" },
        { "one two", { { 'A', true } }, "|" },
        { "one", { { KeyCode::Home, false, true }, { KeyCode::Right } }, "one|" },
        { "one\ntwo", { { KeyCode::Up } }, "one|\ntwo" },
        { "one\ntwo", { { KeyCode::Home }, { KeyCode::Enter } }, "one\n\n|two" },
    };
    // Up and Enter need several lines. One input can serve all cases, since setText puts the caret
    // at the end again.
    const auto input = addFocused("", TextInput::Lines::Several);
    for (const auto& [text, keys, result] : cases) {
        input->setText(text);
        for (const Key& key : keys)
            press(key.code, key.control, key.shift);
        type("|");
        EXPECT_EQ(input->text(), result) << text;
    }
}

TEST_F(TextInputTest, aPressElsewhereTakesTheFocusFirst)
{
    std::vector<String> events;
    // The second lies 200 below the first, and the touch at 320, 800 misses both.
    const auto first = add(), second = add(TextInput::Lines::One, 300, 300);
    for (const auto type : { TextInput::kFocusIn, TextInput::kFocusOut }) {
        first->on(type, [&](Event& event) { events.push_back("1 " + event.type); });
        second->on(type, [&](Event& event) { events.push_back("2 " + event.type); });
    }
    Stage::current()->on("touch", [&](Event&) { events.emplace_back("tree"); });
    EXPECT_TRUE(app.tap(*first));
    EXPECT_TRUE(app.textInput);
    EXPECT_TRUE(app.tap(*second));
    app.touch(0, TouchPhase::Began, { 320, 800 });
    app.step();
    // The old focus goes before the new one comes, and before the stage hears of the touch.
    EXPECT_THAT(events, ElementsAre("1 focusIn", "1 focusOut", "2 focusIn", "2 focusOut", "tree"));
    EXPECT_FALSE(app.textInput);

    second->takeFocus();
    second->removeFromParent();
    app.step();
    EXPECT_FALSE(app.textInput);
    // Coming back to the tree does not bring the focus back.
    NativeLayer::instance().root().addChild(second);
    EXPECT_FALSE(second->hasFocus());
    TextInput::setAllVisible(false);
    EXPECT_EQ(NativeLayer::instance().hit({ 110, 110 }), nullptr);
    TextInput::setAllVisible(true);
    NativeLayer::instance().root().setVisible(false); // Inputs lie on top, yet go with what holds them.
    EXPECT_EQ(NativeLayer::instance().hit({ 110, 110 }), nullptr);
    NativeLayer::instance().root().setVisible(true);
    EXPECT_EQ(NativeLayer::instance().hit({ 110, 110 }), first.get());
}

TEST_F(TextInputTest, keysOfAFieldStayWithIt)
{
    std::vector<int> heard, keys;
    Application::instance().on(
        Application::kKeyDown, [&](Event& event) { heard.push_back(static_cast<KeyEvent&>(event).code); });
    const auto input = addFocused("abc");
    input->on(TextInput::kKeyDown, [&](Event& event) {
        const auto& key = static_cast<KeyEvent&>(event);
        // Keys pressed with control are noted as negative codes.
        keys.push_back(key.control ? -key.code : key.code);
    });
    press('Z', true);
    // The field keeps this press from the application, which hears only the one after the focus is
    // given up.
    press(KeyCode::Space);
    input->giveUpFocus();
    press(KeyCode::Space);
    EXPECT_THAT(keys, ElementsAre(-'Z', KeyCode::Space));
    EXPECT_THAT(heard, ElementsAre(KeyCode::Space));
}

TEST_F(TextInputTest, copiesTheSelectionUnlessItIsMasked)
{
    const auto input = addFocused("secret");
    input->setMasked(true);
    EXPECT_EQ(input->shownText(), "••••••");
    // Selects the text, and the selection outlasts the mask: the second cut below needs no new
    // one.
    press('A', true);
    press('X', true);
    EXPECT_EQ(app.clipboardText, "");
    EXPECT_EQ(input->text(), "secret");
    input->setMasked(false);
    press('X', true);
    EXPECT_EQ(app.clipboardText, "secret");
    EXPECT_EQ(input->text(), "");
}

TEST_F(TextInputTest, scrollsWithTheCaret)
{
    for (const auto lines : { TextInput::Lines::One, TextInput::Lines::Several }) {
        const auto input = addFocused("", lines);
        String text;
        // Makes 150 characters of size 25 for a field 300 wide, far more than one line can show.
        for (int line = 0; line < 30; ++line)
            text += "灯火阑珊 ";
        type(text);
        for (const int key : { KeyCode::Left, KeyCode::Home, KeyCode::End, KeyCode::Up }) {
            press(key, key != KeyCode::Up);
            const Rect box = input->pixelRect(), caret = *app.textInput;
            // The caret must lie within the field, give or take a pixel.
            EXPECT_TRUE(caret.x >= box.x && caret.right() <= box.right() + 1) << key;
            EXPECT_TRUE(caret.y >= box.y - 1 && caret.bottom() <= box.bottom() + 1) << key;
        }
        // Both inputs take the same place, so the first goes before the second comes.
        input->removeFromParent();
    }
}

}
