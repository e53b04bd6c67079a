#include "game/utils/Tools.h"
#include "game/view/control/C_NativeText.h"
#include "game/view/control/C_NativeWebView.h"
#include "platform/native/WebView.h"
#include "tests/game/PanelTest.h"

namespace {

class WebPageTest : public PanelTest {
protected:
    // Runs after the members are built, so the page exists already when this wait begins. The
    // failure test expects the wait to be gone.
    WebPageTest() { game.addWait("web"); }

    // A failed ASSERT leaves only this helper, not the test that called it.
    void openHost(const char* name)
    {
        plain(name, PanelBase::PANEL_TOP);
        views.showPanel(name);
        app.step();
        ASSERT_TRUE(views.exisit(name));
    }

    // The initializer also sets the game's address, and as the first of these members it does so
    // before the page is constructed.
    const String server = game.serverAddress = "https://lanternward.test";
    int loaded = 0, moved = 0;
    // The address names the gateway folder twice; location() is expected to answer it with one of
    // the two removed.
    const Ref<C_NativeWebView> page = make<C_NativeWebView>(
        "https://lanternward.test/gateway/gateway/rules.html", Rect { 20, 80, 600, 800 },
        [this] { ++loaded; }, [this] { ++moved; });
    // Takes the newest live view, which is the page's own only because this member is declared
    // after page.
    const Ref<WebView> view = WebView::live().back();
};

TEST_F(WebPageTest, showsOnceTheFirstPageIsThere)
{
    EXPECT_EQ(page->location(), "https://lanternward.test/gateway/rules.html");
    EXPECT_FALSE(view->parent());
    // The view port changes while the view is still detached, and the new rectangle must hold once
    // it is shown.
    page->setViewPort({ 20, 100, 600, 700 });
    view->tellCompleted();
    EXPECT_TRUE(view->parent());
    EXPECT_EQ(view->rect(), (Rect { 20, 100, 600, 700 }));
    view->tellLocation("https://pay.test/?return_game=1");
    // A second completed page must not call the loaded callback again, so the count stays at 1.
    // The move in between is counted on its own.
    view->tellCompleted();
    EXPECT_EQ(loaded, 1);
    EXPECT_EQ(moved, 1);
    EXPECT_EQ(page->location(), "https://pay.test/?return_game=1");
    page->clear();
    EXPECT_FALSE(view->parent());
    EXPECT_EQ(page->location(), "");
}

// The payment page has no close button of its own.
TEST_F(WebPageTest, aFailedPageClosesWhateverScreenShowsIt)
{
    for (const char* const host : { "PanelWeb", "PanelWebPay" }) {
        SCOPED_TRACE(host);
        openHost(host);
        view->tellFailed();
        app.run(1);
        EXPECT_FALSE(views.exisit(host));
        ASSERT_EQ(views.alerts().size(), 1u);
        EXPECT_EQ(views.alerts()[0].content, Tools::getLanguageStr(10223));
        EXPECT_TRUE(game.waiting.empty());
        // Leaves no alert behind, since the next host expects exactly one.
        views.closeAlertAll();
    }
}

TEST_F(WebPageTest, aFieldLiesOnItsFrame)
{
    app.startStage([] { return make<Container>(); }).setViewport({ 40, 0, 1280, 1920 });
    const auto field = make<C_NativeText>(290, 40, 30, 100, 200);
    NativeLayer::instance().root().addChild(field);
    // The stage is drawn at twice its size and begins 40 pixels from the left: 40 + 100 * 2 = 240,
    // 200 * 2 = 400, and 290 by 40 becomes 580 by 80.
    EXPECT_EQ(field->pixelRect(), (Rect { 240, 400, 580, 80 }));
}

}
