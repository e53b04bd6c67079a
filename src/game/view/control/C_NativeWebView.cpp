/*
 * Keeps a native web view above the display tree and converts its rectangle from tree units to
 * pixels by the stage's current scale and offset. The constructor creates the view and its
 * listeners; the first completed event runs refresh(), which puts the view on the native layer and
 * calls the completion callback. Living pages are held in one list, through which placeAll()
 * positions them again. After clear() the object remains without a view, and its methods test for
 * that.
 */
#include "game/view/control/C_NativeWebView.h"

#include "game/base/Shorthand.h"
#include "game/manager/ViewManager.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/display/Stage.h"
#include "platform/native/WebView.h"

namespace {

constexpr std::string_view kPages = "PanelWeb", kPayment = "PanelWebPay";
constexpr int kFailedText = 10223;
const char* const kWait = "web";

// Pages lie beside the gateway that their addresses lead through.
String withoutGateway(String address)
{
    // "a/gateway/b" becomes "a/b". Only the first occurrence is cut, and an address without one
    // stays as it is.
    constexpr std::string_view kGateway = "gateway/";
    if (const size_t place = address.find(kGateway); place != String::npos)
        address.erase(place, kGateway.size());
    return address;
}

double contentScale()
{
    const Stage* const stage = Stage::current();
    return stage ? stage->contentScale() : 1;
}

Rect inPixels(const Rect& rect)
{
    // With a scale of 2 and a viewport at x 10, a rectangle at x 50 and 100 wide lands at pixel
    // 110 and is 200 wide.
    const Stage* const stage = Stage::current();
    const Rect view = stage ? stage->viewport() : Rect();
    const double scale = contentScale();
    return { rect.x * scale + view.x, rect.y * scale + view.y, rect.width * scale, rect.height * scale };
}

void showFailure() { showNotice(msg(kFailedText)); }

std::vector<C_NativeWebView*>& livePages()
{
    // Allocated once and never freed, so a page destroyed while the program exits can still take
    // itself off the list.
    static auto& pages = *new std::vector<C_NativeWebView*>;
    return pages;
}

}

C_NativeWebView::C_NativeWebView(
    const String& address, const Rect& rect, Callback<void()> complete, Callback<void()> locationChange)
    : m_rect(rect)
    , m_complete(std::move(complete))
    , m_locationChange(std::move(locationChange))
    , m_view(make<WebView>(withoutGateway(address), inPixels(rect), contentScale()))
{
    m_view->on(WebView::kCompleted, this, &C_NativeWebView::onCompleted);
    m_view->on(WebView::kLocationChanged, this, &C_NativeWebView::onLocation);
    m_view->on(WebView::kFailed, this, &C_NativeWebView::onFailed);
    livePages().push_back(this);
}

C_NativeWebView::~C_NativeWebView()
{
    // The list holds plain pointers, so a page has to leave it before it is gone, or placeAll()
    // would follow a dangling one.
    std::erase(livePages(), this);
    if (m_view) {
        m_view->removeFromParent();
        m_view->dispose();
    }
}

String C_NativeWebView::location() const { return m_view ? m_view->address() : String(); }

bool C_NativeWebView::needsBrowser() const { return m_view && m_view->showsMessage(); }

void C_NativeWebView::setViewPort(const Rect& rect)
{
    // Kept in tree units and even without a view, because placeAll() converts the same rectangle
    // again under a new scale.
    m_rect = rect;
    if (m_view)
        m_view->setRect(inPixels(rect));
}

void C_NativeWebView::placeAll()
{
    for (C_NativeWebView* const page : livePages())
        page->setViewPort(page->m_rect);
}

void C_NativeWebView::refresh()
{
    if (!m_view)
        return;
    // From now on onCompleted() ignores further completed events, so going on to another page
    // doesn't repeat the callback.
    m_isLoaded = true;
    m_view->setRect(inPixels(m_rect));
    m_view->setVisible(ViewManager::instance().alerts().empty()); // It would cover the message box.
    NativeLayer::instance().root().addChild(m_view);
    m_complete();
}

void C_NativeWebView::clear()
{
    // The member is emptied before the view is taken down, so a second call, or the destructor
    // after it, finds nothing left to dispose of.
    if (const Ref<WebView> view = std::exchange(m_view, nullptr)) {
        view->removeFromParent();
        view->dispose();
    }
    Component::clear();
}

void C_NativeWebView::onCompleted(Event&)
{
    if (!m_isLoaded)
        refresh();
}

void C_NativeWebView::onLocation(Event&) { m_locationChange(); }

// The page is of no use any more, and one that takes payments has no other way out.
void C_NativeWebView::onFailed(Event&)
{
    if (const auto game = findModel<ModelGame>())
        game->deleteWait(kWait);
    // At most one panel is closed, and the notice is passed along as a callback. The lambda
    // captures nothing, so it doesn't depend on this page still existing when it runs.
    if (ViewManager::instance().exisit(kPages))
        ViewManager::instance().closePanel(kPages, [] { showFailure(); });
    else if (ViewManager::instance().exisit(kPayment))
        ViewManager::instance().closePanel(kPayment, [] { showFailure(); });
}
