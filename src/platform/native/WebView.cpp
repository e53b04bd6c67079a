/*
 * Shows a web page as a node. A WebEngine runs the page, and pollAll() lets each live view handle
 * the engine's events and copy its newest picture into a texture, which draw() stretches over the
 * box; input goes the other way, straight to the engine. Much hangs on m_engine: it is null under
 * a Recorder, after a failed start, after a failure other than the page's own and after dispose(),
 * and input is then not passed on. Events go out through the tell methods, which m_isClosed
 * silences.
 */
#include "platform/native/WebView.h"

#include "platform/app/Loop.h"
#include "platform/app/Recorder.h"
#include "platform/display/Painter.h"
#include "platform/native/Lacquer.h"

namespace {

constexpr std::string_view kMessage = "这里不能直接显示网页，\n请用系统浏览器打开。";
constexpr std::string_view kOpen = "打开浏览器";

std::vector<WebView*>& liveViews()
{
    // Never freed, so a view destroyed while the program exits can still take itself out of the
    // list.
    static auto& views = *new std::vector<WebView*>;
    return views;
}

// Rounds to whole pixels, but never below 1: 0.3 gives 1, 480.5 gives 481.
int pixels(double length) { return std::max(1, static_cast<int>(std::lround(length))); }

std::optional<WebKey> webKey(int code)
{
    static constexpr std::pair<int, WebKey> kKeys[] {
        { KeyCode::Backspace, WebKey::Backspace },
        { KeyCode::Tab, WebKey::Tab },
        { KeyCode::Enter, WebKey::Enter },
        { KeyCode::Escape, WebKey::Escape },
        { KeyCode::Home, WebKey::Home },
        { KeyCode::Left, WebKey::Left },
        { KeyCode::Up, WebKey::Up },
        { KeyCode::Right, WebKey::Right },
        { KeyCode::Down, WebKey::Down },
        { KeyCode::PageUp, WebKey::PageUp },
        { KeyCode::PageDown, WebKey::PageDown },
        { KeyCode::End, WebKey::End },
        { KeyCode::Delete, WebKey::Delete },
    };
    for (const auto& [known, key] : kKeys)
        if (known == code)
            return key;
    // None for other codes, which key() then drops.
    return {};
}

}

WebView::WebView(String address, Rect rect, double scale)
    : m_address(std::move(address))
    , m_width(rect.width)
    , m_height(rect.height)
    , m_scale(scale)
{
    Node::setX(rect.x);
    Node::setY(rect.y);
    liveViews().push_back(this);
    start();
}

WebView::~WebView() { std::erase(liveViews(), this); }

// Copies the bare pointers into counted references, so that a caller's loop survives views being
// made or destroyed in its course.
std::vector<Ref<WebView>> WebView::live() { return { liveViews().begin(), liveViews().end() }; }

void WebView::start()
{
    // Under a Recorder no engine is made, and events come only from calls to the tell methods.
    if (Recorder::current())
        return;
    // While the box has no area, the page is laid out for the whole window; setBox() gives the
    // engine the true size later.
    const bool hasSize = m_width > 0 && m_height > 0;
    const Point window = Application::instance().windowSize();
    m_engine = std::make_unique<WebEngine>(WebEngine::Options { .address = m_address,
                                               .width = pixels(hasSize ? m_width : window.x),
                                               .height = pixels(hasSize ? m_height : window.y),
                                               .scale = m_scale,
                                               .program = {} },
        WebEngine::Notices { .completed = [this] { tellCompleted(); },
            .locationChanged = [this](const std::string& location) { tellLocation(location); },
            .failed = [this](WebFailure failure) { failed(failure); } });
    const WebStart started = m_engine->start();
    if (started == WebStart::Started)
        return;
    // The posted call holds only a weak reference, as the view may be gone by the time the loop
    // runs it.
    m_engine.reset();
    // The owner listens only after this constructor.
    Loop::instance().post([view = Weak<WebView>(this), started] {
        if (const auto self = view.lock())
            started == WebStart::NoEngine ? self->tellNoEngine() : self->tellFailed();
    });
}

void WebView::dispose()
{
    // Keeps the view alive to the end of this method, whoever lets go of it meanwhile.
    const Ref<WebView> self(this);
    // Set before anything is torn down, so that no tell method raises an event from here on, not
    // even through the call start() may have posted.
    m_isClosed = true;
    m_engine.reset();
    m_picture = nullptr;
    FocusNode::dispose();
}

// What happens to the page

void WebView::pollAll()
{
    for (const Ref<WebView>& view : live())
        view->poll();
}

void WebView::poll()
{
    if (!m_engine)
        return;
    // A notice that arrives in here may dispose the view or drop the engine, hence the second test
    // of m_engine below. Off stage no picture is copied, but events still come.
    guarded("web", [this] { m_engine->poll(); });
    if (m_engine && m_engine->isRunning() && stage())
        takePicture();
}

void WebView::tellCompleted()
{
    if (!m_isClosed)
        raise(kCompleted);
}

void WebView::tellLocation(String address)
{
    if (m_isClosed)
        return;
    // Stored before the event is raised, so that a listener asking for address() gets the new one.
    m_address = std::move(address);
    raise(kLocationChanged);
}

void WebView::tellFailed()
{
    if (!m_isClosed)
        raise(kFailed);
}

void WebView::tellNoEngine()
{
    if (m_isClosed)
        return;
    m_showsMessage = true;
    layOutMessage();
    // Comes last, as a listener may dispose the view. The owner hears of a completed load, just as
    // with a real page.
    raise(kCompleted);
}

// A page failure keeps the engine, which can still go on; after any other the engine is dropped.
// NoEngine leads to the message and a completed event, the rest to a failed event.
void WebView::failed(WebFailure failure)
{
    const Ref<WebView> self(this);
    if (failure != WebFailure::Page)
        m_engine.reset();
    failure == WebFailure::NoEngine ? tellNoEngine() : tellFailed();
}

// Looks

void WebView::setRect(Rect rect)
{
    Node::setX(rect.x);
    Node::setY(rect.y);
    setBox(rect.width, rect.height);
}

void WebView::setBox(double width, double height)
{
    // An unchanged size must stop here, since each resize makes the engine set up a new canvas.
    if (width == m_width && height == m_height)
        return;
    m_width = width;
    m_height = height;
    if (m_engine)
        m_engine->resize(pixels(width), pixels(height), m_scale);
    if (m_showsMessage)
        layOutMessage();
}

void WebView::layOutMessage()
{
    // The message is rebuilt from nothing for each size, so the former panel, text and button have
    // to go first.
    removeChildren(Disposal::Dispose);
    if (m_width <= 0 || m_height <= 0)
        return;
    // The tighter side decides: a box of 1120 by 300 gives min(2, 1) = 1. With a text 60 high, top
    // is (300 - 60 - 62 - 34) / 2 = 72 and the button starts at 72 + 60 + 34 = 166, which leaves
    // 72 below it as well.
    const double scale = std::min(m_width / 560, m_height / 300);
    const double buttonWidth = 220 * scale, buttonHeight = 62 * scale;
    addChild(make<LacquerPanel>(m_width, m_height, scale));
    const auto text = makeLacquerText(kMessage, m_width, 26 * scale, false);
    const double top = std::round((m_height - text->height() - buttonHeight - 34 * scale) / 2);
    text->setPosition(0, top);
    addChild(text);
    const auto button = make<LacquerButton>(kOpen, LacquerButton::Kind::Main, buttonWidth, buttonHeight,
        scale, Callback<void()>(this, [this] { Application::instance().openAddress(m_address); }));
    button->setPosition(
        std::round((m_width - buttonWidth) / 2), std::round(top + text->height() + 34 * scale));
    addChild(button);
}

void WebView::takePicture()
{
    const WebPicture picture = m_engine->picture();
    if (picture.count == m_pictureCount || !picture.pixels)
        return;
    // The changed area tells only the difference from the picture just before. Copying just that
    // area therefore needs the directly preceding picture in a bitmap of the same size; going from
    // count 3 to 5 would lose what changed in 4, so everything is copied.
    const bool isNext = m_picture && picture.count == m_pictureCount + 1 && m_picture->page().bitmap
        && m_picture->page().width() == picture.width && m_picture->page().height() == picture.height;
    m_pictureCount = picture.count;
    const size_t rowBytes = static_cast<size_t>(picture.width) * 4;
    if (!isNext) {
        m_picture = Texture::fromBitmap(make<Bitmap>(picture.width, picture.height,
            std::vector(picture.pixels, picture.pixels + rowBytes * static_cast<size_t>(picture.height))));
        // The next picture is written into this same bitmap, so it must still be there.
        m_picture->page().keepsBitmap = true;
        return;
    }
    TexturePage& page = m_picture->page();
    // Whole rows are copied, whatever the changed columns. The limits keep the copy inside the
    // bitmap, and an empty range copies nothing.
    const int top = std::clamp(picture.changedY, 0, picture.height);
    const int bottom = std::clamp(picture.changedY + picture.changedHeight, top, picture.height);
    if (top < bottom)
        std::memcpy(page.bitmap->row(top), picture.pixels + rowBytes * static_cast<size_t>(top),
            rowBytes * static_cast<size_t>(bottom - top));
    // What has not been drawn since is still news.
    page.changedTop = page.isChanged ? std::min(page.changedTop, top) : top;
    // Rows still waiting to be drawn are joined with the new ones: 10 to 20 and then 40 to 50
    // become 10 to 50.
    page.changedBottom = page.isChanged ? std::max(page.changedBottom, bottom) : bottom;
    page.isChanged = true;
}

void WebView::draw(Painter& painter)
{
    // The picture may lag behind the box after a resize, so it is stretched: 800 pixels in a box
    // 400 wide are drawn at 0.5.
    if (m_picture && !m_showsMessage)
        painter.image(
            *m_picture, { m_width / m_picture->width(), 0, 0, m_height / m_picture->height(), 0, 0 });
    FocusNode::draw(painter);
}

// Input

Node* WebView::hit(Point local)
{
    // Children come first, so that the message's button gets its clicks before the view itself.
    Node* const child = FocusNode::hit(local);
    return child ? child : Node::hit(local);
}

void WebView::pointed(TouchPhase phase, Point point)
{
    if (!m_engine)
        return;
    const Point at = toLocal(point);
    if (phase == TouchPhase::Began)
        m_engine->press(at.x, at.y);
    else if (phase == TouchPhase::Ended)
        m_engine->release(at.x, at.y);
    else
        m_engine->move(at.x, at.y);
}

void WebView::key(KeyEvent& event)
{
    // Control with a letter is sent as the small letter, so 'A' becomes 'a'. A letter without
    // control is looked up in the table like any other code; its character arrives through
    // typed().
    const bool isLetter = event.code >= 'A' && event.code <= 'Z';
    const std::optional<WebKey> key
        = isLetter && event.control ? WebKey(event.code - 'A' + 'a') : webKey(event.code);
    if (m_engine && key)
        m_engine->key(*key, event.type == Application::kKeyDown, { event.shift, event.control });
}

void WebView::typed(const String& text)
{
    if (m_engine)
        m_engine->text(text);
}

bool WebView::scrolled(Point point, double notchesRight, double notchesDown)
{
    const Point at = toLocal(point);
    if (m_engine)
        m_engine->scroll(at.x, at.y, notchesRight, notchesDown);
    return true;
}

// The page doesn't tell where its caret is.
std::optional<Rect> WebView::caret() const
{
    if (!m_engine)
        return {};
    return Rect { Node::x() + m_width / 2, Node::y() + m_height / 2, 1, 1 };
}
