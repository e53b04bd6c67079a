/*
 * Drives the book reader by touch, wheel and key, and checks what the player sees, what reaches
 * the server and what stays on the device. The reader lies in the native layer, and the stage
 * stands still while it is open. Closing it has to set the stage running again and leave no native
 * node behind. Chapters and the list come from the server or from what an earlier step has stored,
 * so the order of steps within a test matters. The last test plays the reader by chance.
 */
#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/EffectManager.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/read/BookContent.h"
#include "game/view/panel/read/Bookmark.h"
#include "game/view/panel/read/Catalog.h"
#include "game/view/panel/read/PanelRead.h"
#include "platform/file/Files.h"
#include "platform/file/Library.h"
#include "platform/native/NativeClip.h"
#include "platform/native/NativeLayer.h"
#include "tests/journeys/RandomPlay.h"

namespace {

constexpr const char *kFirst = "第一章　借火的人", *kSecond = "第二章　二两心事", *kLast = "作者的话";
constexpr const char *kAdd = "user.add_bookmark", *kDelete = "user.del_bookmark";

class ReadJourney : public Journey {
protected:
    void openReader()
    {
        // Taken before the panel opens, since expectClosed compares with it. Without an openReader
        // before it, that check would compare with 0.
        m_nativeCount = NativeLayer::instance().root().childCount();
        tapName("menu_18");
        ASSERT_TRUE(isOpen("PanelRead"));
    }
    void expectClosed()
    {
        EXPECT_EQ(NativeLayer::instance().root().childCount(), m_nativeCount);
        EXPECT_TRUE(Stage::current()->isRunning());
    }
    // Looked up anew in each call, because a test may close the reader and open it again. The call
    // to at throws when none is open.
    PanelRead& reader() { return *app.findAll<PanelRead>().at(0); }
    BookContent& page() { return *reader().content_1; }
    String title() { return page().chapter_txt->text(); }
    Point middle() const { return { 320, app.system.windowSize.y / 2 }; }
    void drag(double right, double down)
    {
        app.drag(middle(), { middle().x + right, middle().y + down }, 2);
        app.run(0.4);
    }
    void turnWheel(double notches)
    {
        Application::instance().scroll(middle(), 0, notches);
        app.step();
    }
    void choose(const String& chapter)
    {
        tap("目录");
        tapOn(*app.findText(chapter));
    }
    void tapOn(Node& node) // Whatever lies above it.
    {
        const Rect box = node.bounds(&node.topmost());
        app.tap({ box.x + box.width / 2, box.y + box.height / 2 });
        app.run(0.4);
    }
    void setting(const char* button)
    {
        // The tap on the page brings up the bar that holds the button.
        app.tap(middle());
        tapName(button);
    }
    int tip() // 0 while none shows.
    {
        // Each tip has its own frame in the clip, so the frame number can be compared with
        // ReadPanelTips directly.
        const auto texts = app.find<NativeClip>("tips_mc");
        return texts ? texts->currentFrame() : 0;
    }
    void serveList(const String& lines)
    {
        // The lines are captured by value, as the handler runs after the caller's string may be
        // gone.
        server.http().serve(
            "/book/bookmark.txt", [lines](const ServerRequest&) { return ServerReply::text(lines); });
    }

private:
    int m_nativeCount = 0;
};

}

TEST_F(ReadJourney, aChapterIsReadMarkedAndOpenedAgainWithTheServerOff)
{
    // Without earlier bookmarks the tab shows its empty state, and the one set below becomes
    // item_0.
    startGrown([](Player& player) { player.attrs().erase("bookmark"); });
    openReader();
    EXPECT_FALSE(Stage::current()->isRunning());
    EXPECT_EQ(title(), kLast);
    // A turn needs more than 100 across: 101 asks for the next chapter here, even with 100 of
    // upward movement in it, while the drag of exactly 100 further down leaves the chapter as it
    // is.
    drag(-101, -100);
    EXPECT_EQ(tip(), ReadPanelTips::NoLaterChapter);
    see("newest");
    app.run(2);
    tap("书签");
    see("no-bookmarks");
    tap("目录");
    see("chapters");
    choose(kFirst);
    drag(101, 0);
    EXPECT_EQ(tip(), ReadPanelTips::NoEarlierChapter);
    drag(-100, 0);
    EXPECT_EQ(title(), kFirst);
    // The tip has to be gone before the scrolling below, whose loop stops at any tip.
    app.run(2);
    drag(-101, 0);
    ASSERT_EQ(title(), kSecond);
    const String text = page().content_txt->text();
    EXPECT_THAT(text, testing::HasSubstr("老秤"));

    drag(0, -51);
    EXPECT_EQ(page().scrollPosition(), 51);
    // The loop stops at a tip as well, so one that shows before the end of the text is caught
    // right after it.
    while (page().scrollPosition() < page().greatestPosition() && tip() == 0)
        drag(0, -290);
    EXPECT_EQ(tip(), 0);
    see("end");
    // The text is at its end already, so the same 51 that scrolled it before now bring the tip.
    drag(0, -51);
    EXPECT_EQ(tip(), ReadPanelTips::EndOfChapter);
    app.run(2);

    setting("bookmark_btn");
    EXPECT_TRUE(reader().content_3->visible());
    EXPECT_EQ(server.received(kAdd).at(0)["params"]["cid"], "10000002");
    tapName("close_btn");
    expectClosed();

    openReader();
    EXPECT_EQ(title(), kSecond);
    // From here on nothing comes from the server. The third chapter has not been read yet and
    // stays empty, while the second is shown from what was stored when it was read.
    server.http().refuse(true);
    drag(-150, 0);
    EXPECT_EQ(page().content_txt->text(), "");
    see("waiting");
    tap("书签");
    tapName("item_0");
    EXPECT_EQ(page().content_txt->text(), text);
    EXPECT_TRUE(page().mark_mc->visible());
    tapName("head_mc");
    see("marked");
    tapName("close_btn");

    openReader(); // Without even the list.
    tap("书签");
    tapName("item_0");
    setting("bookmark_btn");
    tapName("cancel_btn");
    tapName("close_btn");
    expectClosed();
}

TEST_F(ReadJourney, theWheelScrollsItsTextAndTheSpaceBarOpensNothing)
{
    startGrown();
    openReader();
    choose(kFirst);
    turnWheel(2);
    // Two notches make 160, so one moves the text by 80.
    EXPECT_EQ(page().scrollPosition(), 160);
    app.pressKey(KeyCode::Space);
    EXPECT_FALSE(EffectManager::instance().getTest()) << "Under the book its boxes would take the touches.";
}

TEST_F(ReadJourney, settingsShowAtOnceAndEndWithTheTab)
{
    startGrown();
    openReader();
    setting("mode_btn");
    tapName("size_btn2");
    EXPECT_EQ(page().content_txt->size(), 31);
    see("settings");
    // Cancel takes the preview back: the size falls from 31 to 27 and the background returns to
    // frame 1.
    tapName("cancel_btn");
    EXPECT_EQ(page().content_txt->size(), 27);
    EXPECT_EQ(reader().bg_mc->currentFrame(), 1);

    setting("mode_btn");
    tapName("yes_btn");
    see("night");
    // Leaving the page for the chapter list ends the night mode confirmed above, which the colour
    // of the text shows.
    tap("目录");
    EXPECT_EQ(page().content_txt->color(), 0x180C03u);
    tapName("tab_btn1");
    setting("full_btn");
    tapName("yes_btn");
    see("full");
    EXPECT_FALSE(app.tapName("close_btn"));
    drag(150, 0);
    EXPECT_EQ(page().id(), "10000007");

    // Coming back to the app must not set the stage running under the open reader.
    app.setActive(false);
    app.setActive(true);
    app.step();
    EXPECT_FALSE(Stage::current()->isRunning());
    app.tap(middle());
    announce(MainEvent::EXIT_GAME); // With the box open over the full screen.
    expectClosed();
}

TEST_F(ReadJourney, itCoversAWiderWindowAndStandsInTheMiddle)
{
    startGrown();
    app.system.windowSize.x = 900;
    // 290 on either side of the 320 make up the 900, so the stage stands in the middle and the
    // reader has to cover more than the stage does.
    Stage::current()->setViewport({ 290, 0, 320, app.system.windowSize.y / 2 });
    announce(MainEvent::SHOW_READ);
    app.run(0.5);
    // Half of 900 is 450, where the middle of the skin has to lie.
    EXPECT_EQ(reader().getSkin()->toGlobal({ 315, 0 }).x, 450);
    for (const Point corner : { Point { 1, 1 }, Point { 899, app.system.windowSize.y - 1 } })
        EXPECT_TRUE(NativeLayer::instance().covers(corner));

    page().showContent(1);
    app.run(1);
    app.drag({ 320, 500 }, { 320, 400 }, 2);
    EXPECT_NEAR(page().scrollPosition(), 100, 0.1) << "The text keeps to the finger.";
}

TEST_F(ReadJourney, fiveBookmarksAtMostAndEachCanBeTakenOut)
{
    // The grown player has a mark on the first chapter already, hence the tip MarkedAlready below.
    // With these three it makes four, which leaves room for one.
    startGrown([](Player& player) {
        for (const char* const id : { "10000002", "10000003", "10000004" })
            player.attrs()["bookmark"].push(Value::list({ id, "一个长得在书签上怎么也写不下的章节名字" }));
    });
    openReader();
    choose(kFirst);
    setting("bookmark_btn");
    EXPECT_EQ(tip(), ReadPanelTips::MarkedAlready);
    tapName("cancel_btn");
    choose(kLast);
    setting("bookmark_btn");
    app.run(2);
    see("bookmarks");
    tapName("tab_btn1");
    // The last chapter is marked by now, yet the tip speaks of the full list: the count is looked
    // at before the double.
    setting("bookmark_btn");
    EXPECT_EQ(tip(), ReadPanelTips::BookmarksFull);
    // Of three tries one was sent. The double and the sixth are turned down without asking the
    // server.
    EXPECT_EQ(server.received(kAdd).size(), 1u);
    tapName("cancel_btn");

    tap("书签");
    app.run(2);
    tapOn(*app.findAll<BookmarkItem>().at(1)->delete_btn);
    see("delete");
    tapName("yes_btn");
    EXPECT_EQ(server.received(kDelete).at(0)["params"]["_index"], 1);
    EXPECT_EQ(app.findAll<BookmarkItem>().back()->bookmark_txt->text(), "4:");
    // A removal is sent by position, so the lists of client and server have to stay the same,
    // entry by entry.
    const String kept = Bookmark::userBookMark().toText();
    server.withPlayer([&](Player& player) { EXPECT_EQ(player.attrs()["bookmark"].toText(), kept); });
}

TEST_F(ReadJourney, failedRequestsAreAskedAboutAndARefusalClosesIt)
{
    startGrown();
    openReader();
    // Used up in this order: the first sending waits a minute for its answer, the second gets an
    // error status and the third goes through.
    server.http().expect({ .fault = Fault::Delay, .at = kAdd, .delayMs = 60'000 });
    server.http().expect({ .fault = Fault::Status, .at = kAdd });
    setting("bookmark_btn");
    see("busy");
    // While the request is under way, a tap where the close button lies must do nothing.
    tapOn(*reader().close_btn);
    ASSERT_TRUE(isOpen("PanelRead"));
    app.run(gameModel().isResend + 1);
    see("late");
    tap("重试");
    see("failed");
    tap("重试");
    EXPECT_EQ(app.findAll<BookmarkItem>().size(), 2u);

    const auto deleteFirst = [this] {
        tapOn(*app.findAll<BookmarkItem>().at(0)->delete_btn);
        tapName("yes_btn");
    };
    server.http().expect({ .fault = Fault::Status, .at = kDelete });
    deleteFirst();
    tapName("cancel_btn");
    server.refuse(kDelete, { 10000, "不行" });
    deleteFirst();
    expectClosed();
    EXPECT_TRUE(waitFor("不行"));
    // The first removal was given up after its failure and the second refused, so both marks are
    // still there.
    EXPECT_EQ(Bookmark::userBookMark().size(), 2);
}

TEST_F(ReadJourney, aChapterThatComesLateCoversNoQuestion)
{
    startGrown();
    openReader();
    setting("full_btn");
    tapName("yes_btn");
    server.http().expect({ .fault = Fault::HoldBack, .at = "/book/10000007.txt" });
    drag(150, 0);
    ASSERT_EQ(page().content_txt->text(), "");
    // The reference keeps the box alive after closing, so that it can be asked whether it was
    // destroyed.
    const Ref<PanelReadAlert> question(&reader().showAlert("ui.recallPanelMC"));
    server.http().releaseAnswers();
    ASSERT_TRUE(app.runUntil([this] { return !page().content_txt->text().empty(); }));
    // The tap goes to a place on the screen, so a chapter lying over the box would take it and the
    // box would stay.
    tapOn(*question->cancel_btn);
    EXPECT_TRUE(question->destroyed());
}

TEST_F(ReadJourney, aLongListScrollsAndBadChaptersLeaveNoFile)
{
    String lines;
    for (int number = 1001; number < 1030; ++number)
        lines += "100--0-0" + std::to_string(number).substr(1) + "||第" + std::to_string(number - 1000)
            + "回\n";
    serveList(lines + "../--.-./ab||坏\n");
    startGrown();
    const int requests = server.http().requestCount();
    openReader();
    EXPECT_EQ(title(), "坏");
    // The one new request is for the list. An id that becomes ../../ab without its dashes is not
    // asked for, though its title shows.
    EXPECT_EQ(server.http().requestCount(), requests + 1);

    tap("目录");
    const auto topRow = [this] { return app.find<NativeText>("text_0")->text(); };
    turnWheel(1);
    EXPECT_EQ(topRow(), "第3回");
    turnWheel(-1);
    drag(0, -40);
    EXPECT_EQ(topRow(), "第4回");
    EXPECT_FALSE(reader().content_2->new_icon_mc->visible());
    see("scrolled");
    const Point thumb = reader().content_2->thumb->toGlobal({ 15, 40 });
    app.drag(thumb, { thumb.x, thumb.y + 600 });
    EXPECT_EQ(topRow(), "第19回");
    drag(0, 300);

    // A chapter that cannot be stored is not shown either, and not even its folder is left. With
    // space again, the same choice further down loads it.
    Files::setFreeSpace(0);
    choose("第2回");
    Files::setFreeSpace({});
    EXPECT_EQ(page().content_txt->text(), "");
    EXPECT_FALSE(Files::list("app-storage:/read"));
    server.http().serve("/book/10000003.txt",
        [](const ServerRequest&) { return ServerReply::text("<html>请先登录本店的网络</html>"); });
    choose("第3回");
    EXPECT_EQ(page().content_txt->text(), "") << "That is no chapter.";
    EXPECT_FALSE(Files::list("app-storage:/read"));
    choose("第2回");
    EXPECT_NE(page().content_txt->text(), "");

    tapName("close_btn");
    // A web page in place of the list must not make the reader forget the place, which the next
    // opening checks.
    serveList("<html>请先登录本店的网络</html>");
    openReader();
    tapName("close_btn");
    serveList(lines);
    openReader();
    EXPECT_EQ(title(), "第2回") << "The place is kept.";
}

TEST_F(ReadJourney, withoutItsDrawingsItLeavesTheScreenFree)
{
    // The drawings have to be forgotten as well as removed from the disk, or those already loaded
    // would still be found.
    ResourceLibrary::instance().clear();
    std::filesystem::remove(folders.path() / "app/assets/readPanel.lib");
    startGrown();
    tapName("menu_18");
    EXPECT_FALSE(isOpen("PanelRead"));
    EXPECT_TRUE(Stage::current()->isRunning());
}

TEST_F(ReadJourney, thePosterOpensOnlyWebAddresses)
{
    startGrown([](Player&) {
        systemConstant("book_down").push(gameModel().pf);
        systemConstant("unlock").set("0", Value::list({ 1 })); // The icon's gate.
    });
    for (const Ref<Node>& node : app.findAll<Node>())
        if (node->shownTexture() == "ui_bg_bookdown_icon")
            tap(*node);
    ASSERT_TRUE(isOpen("PanelBookDown"));
    see("poster");
    const Value configured = systemConstant("copyright_down");
    // All three are tried in turn, and only the configured one may be handed on to be opened.
    for (const Value& address : { configured, Value("file:///bin/sh"), Value("") }) {
        gameModel().cfg_SystemSimple.set("copyright_down", address);
        tapName("download");
    }
    EXPECT_THAT(app.recorded.openedAddresses, testing::ElementsAre(configured.toText()));
}

using ReadByChance = RandomPlay;

TEST_F(ReadByChance, reachesOtherChaptersAndTheWayOut)
{
    seed(1);
    startGrown();
    for (int round = 0; round < 20; ++round) {
        // The 15 actions may have ended anywhere, so the next round begins with the way back.
        ASSERT_TRUE(findWayHome());
        announce(MainEvent::SHOW_READ);
        app.run(0.5);
        play(15);
    }
    // More than one stored chapter shows that play got beyond the one the reader opens with.
    EXPECT_GT(Files::list("app-storage:/read").value().size(), 1u);
}
