/*
 * Runs the application in an SDL window with an OpenGL ES 3 context. runInWindow() opens the
 * window, calls the caller's start function and then turns the loop until the application quits.
 * Each turn hands SDL's events to the application as touches, keys and text, lets it pass, draws
 * if the window can be seen, and spends the rest of the frame's time waiting for answers.
 * Positions reach the application in drawable pixels, while SDL places and sizes windows in the
 * desktop's units; pixels() leads from one to the other.
 */
#include "platform/app/Window.h"

#include "platform/app/Application.h"
#include "platform/app/Clock.h"
#include "platform/app/Loop.h"
#include "platform/app/Pace.h"
#include "platform/display/Bitmap.h"
#include "platform/display/Renderer.h"
#include "platform/display/Stage.h"
#include "platform/native/NativeLayer.h"
#include "platform/native/System.h"

#include <SDL2/SDL.h>
#include <sys/utsname.h>

namespace {

// Title bar and borders, where the desktop does not tell them before the window stands.
constexpr double kFrameHeight = 40;
constexpr double kFrameWidth = 4;

// Letters give their capital's code, so SDLK_c becomes 67. Keys without a code give 0, which
// handleKey() drops.
int keyCode(SDL_Keycode key)
{
    if ((key >= SDLK_a && key <= SDLK_z))
        return key - SDLK_a + 'A';
    // SDL's codes for digits are already their characters.
    if (key >= SDLK_0 && key <= SDLK_9)
        return key;
    if (key >= SDLK_F1 && key <= SDLK_F12)
        return KeyCode::F1 + (key - SDLK_F1);
    // SDL numbers the keypad from 1 to 9 with 0 after the 9, so this range leaves out 0, which
    // stands in the table below. Keypad 3 gives 99.
    if (key >= SDLK_KP_1 && key <= SDLK_KP_9)
        return 97 + (key - SDLK_KP_1);
    static const std::unordered_map<SDL_Keycode, int> others {
        { SDLK_BACKSPACE, KeyCode::Backspace },
        { SDLK_TAB, KeyCode::Tab },
        { SDLK_RETURN, KeyCode::Enter },
        { SDLK_KP_ENTER, KeyCode::Enter },
        { SDLK_LSHIFT, KeyCode::Shift },
        { SDLK_RSHIFT, KeyCode::Shift },
        { SDLK_LCTRL, KeyCode::Control },
        { SDLK_RCTRL, KeyCode::Control },
        { SDLK_LALT, KeyCode::Alt },
        { SDLK_RALT, KeyCode::Alt },
        { SDLK_ESCAPE, KeyCode::Escape },
        { SDLK_SPACE, KeyCode::Space },
        { SDLK_PAGEUP, KeyCode::PageUp },
        { SDLK_PAGEDOWN, KeyCode::PageDown },
        { SDLK_END, KeyCode::End },
        { SDLK_HOME, KeyCode::Home },
        { SDLK_LEFT, KeyCode::Left },
        { SDLK_UP, KeyCode::Up },
        { SDLK_RIGHT, KeyCode::Right },
        { SDLK_DOWN, KeyCode::Down },
        { SDLK_INSERT, KeyCode::Insert },
        { SDLK_DELETE, KeyCode::Delete },
        { SDLK_KP_0, 96 },
        { SDLK_KP_PLUS, KeyCode::NumpadPlus },
        { SDLK_KP_MINUS, KeyCode::NumpadMinus },
        { SDLK_EQUALS, KeyCode::Equals },
        { SDLK_MINUS, KeyCode::Minus },
        { SDLK_BACKQUOTE, KeyCode::Backquote },
        { SDLK_AC_BACK, KeyCode::Back },
    };
    const auto found = others.find(key);
    return found == others.end() ? 0 : found->second;
}

// SDL falls back to drivers that show nothing; then the game would play unseen.
bool isUnseen()
{
    const char* const driver = SDL_GetCurrentVideoDriver();
    const char* const wanted = SDL_getenv("SDL_VIDEODRIVER");
    const auto hidesAll = [](std::string_view name) { return name == "offscreen" || name == "dummy"; };
    // A driver that shows nothing is accepted only if the environment asks for such a driver, as a
    // run without a desktop may do.
    return !driver || (hidesAll(driver) && !(wanted && hidesAll(wanted)));
}

void complain(const String& text) { std::fprintf(stderr, "Lanternward: %s\n", text.c_str()); }

class Window final : public Host {
public:
    explicit Window(const WindowOptions& options)
        : m_options(options)
    {
    }
    // Also runs after open() failed halfway, so each part may still be null. The order matters:
    // the host is taken back before anything it uses goes, the renderer goes while its GL context
    // exists, the context before its window, and SDL itself last.
    ~Window() override
    {
        Application::instance().setHost(nullptr);
        m_renderer.reset();
        if (m_context)
            SDL_GL_DeleteContext(m_context);
        if (m_window)
            SDL_DestroyWindow(m_window);
        SDL_FreeCursor(m_arrow);
        SDL_FreeCursor(m_hand);
        SDL_Quit();
    }

    bool open();
    void run();

    Point windowSize() const override;
    void setWindowSize(double width, double height) override;
    void setIcon(const Bitmap& picture) override;
    Point screenSize() const override;
    String platformCode() const override { return "LNX"; }
    String systemName() const override;
    bool hasMultiTouch() const override { return SDL_GetNumTouchDevices() > 0; }
    void setKeepAwake(bool isAwake) override { isAwake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver(); }
    void setHandCursor(bool isHand) override { SDL_SetCursor(isHand ? m_hand : m_arrow); }
    void minimize() override { SDL_MinimizeWindow(m_window); }
    void openAddress(const String& address) override { openInBrowser(address); }
    String clipboard() const override;
    void setClipboard(const String& text) override { SDL_SetClipboardText(text.c_str()); }
    void setTextInput(std::optional<Rect> caret) override;

private:
    SDL_Rect freeArea() const; // What panels leave of the desktop; empty where it does not tell.
    Point fitted(double width, double height) const;
    void place() const;
    Point pixels(double x, double y) const; // From the desktop's units.
    void handle(const SDL_Event& event);
    void handleWindow(const SDL_WindowEvent& event);
    void handleKey(const SDL_KeyboardEvent& event);
    void handleFinger(const SDL_TouchFingerEvent& event);
    void findLostPress();
    void draw();

    const WindowOptions m_options;
    SDL_Window* m_window = nullptr;
    SDL_GLContext m_context = nullptr;
    std::unique_ptr<Renderer> m_renderer;
    SDL_Cursor* m_arrow = nullptr;
    SDL_Cursor* m_hand = nullptr;
    std::map<SDL_FingerID, int> m_fingers; // To small numbers; 0 is the mouse.
    // Follows the window's events. While it is false, run() still lets the application pass but
    // neither draws nor swaps.
    bool m_isSeen = true;
    bool m_lacksPress = false; // See findLostPress().
};

bool Window::open()
{
    // Fingers and mouse are handled apart. If SDL also made mouse events out of touches, one tap
    // would reach the application twice, as the mouse and as a finger.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    // Long compositions then come whole as SDL_TEXTEDITING_EXT, which handle() must free.
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1"); // Until the game asks to keep awake.
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    SDL_SetHint(SDL_HINT_APP_NAME, m_options.title.c_str());
    if (SDL_Init(SDL_INIT_VIDEO) != 0 || isUnseen()) {
        complain("no display found. Start it from a desktop session; without one,\n"
                 "\"xvfb-run -s '-screen 0 1280x1100x24' ./run\" plays it unseen.");
        return false;
    }
    // These must be set before the window is created, because SDL chooses the window's pixel
    // format by them.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    // There is no window yet, so the size is fitted to the first display.
    const Point size = fitted(m_options.width, m_options.height);
    m_window = SDL_CreateWindow(m_options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
        static_cast<int>(size.x), static_cast<int>(size.y), SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI);
    // SDL centred the window on the whole display; this moves it to the middle of the part that
    // panels leave free.
    if (m_window)
        place();
    m_context = m_window ? SDL_GL_CreateContext(m_window) : nullptr;
    if (!m_context) {
        complain(String("this machine offers no OpenGL ES 3 (") + SDL_GetError()
            + "). The package libgl1-mesa-dri brings one that runs everywhere.");
        return false;
    }
    // Applies to the current context, so it has to follow the context's creation.
    SDL_GL_SetSwapInterval(1);
    SDL_StopTextInput(); // On only while a field has the focus.
    m_arrow = SDL_CreateSystemCursor(SDL_SYSTEM_CURSOR_ARROW);
    m_hand = SDL_CreateSystemCursor(SDL_SYSTEM_CURSOR_HAND);
    // Creating the context also made it current, so the renderer can use GL from here on. The host
    // is registered last, when all that its methods need is there.
    m_renderer = std::make_unique<Renderer>();
    Application::instance().setHost(this);
    return true;
}

void Window::run()
{
    Application& application = Application::instance();
    Pace pace(Clock::sinceStart());
    while (!application.isQuitting()) {
        for (SDL_Event event; SDL_PollEvent(&event);)
            handle(event);
        // Asked after the queue is empty, so that a button event of this same turn has already
        // cleared the flag.
        if (m_lacksPress)
            findLostPress();
        const Pace::Pass pass = pace.begin(Clock::sinceStart());
        application.pass(pass.seconds, pass.hasFrame);
        if (m_isSeen)
            draw();
        // The swap may block until the display is ready, so the pace gets one time before it and
        // another after it.
        pace.drawn(Clock::sinceStart());
        if (m_isSeen)
            SDL_GL_SwapWindow(m_window);
        pace.end(Clock::sinceStart());
        // Answers come while it waits, so that a chain of loads is not bound to the frame rate.
        for (double rest; (rest = pace.msToNext(Clock::sinceStart())) > 0 && !application.isQuitting();) {
            // The remaining time is asked anew after each delivery, and an answer that makes the
            // application quit ends the waiting at once.
            Loop::instance().wait(rest);
            Loop::instance().deliver();
        }
    }
}

void Window::draw()
{
    const Point size = windowSize();
    TopLayer* const layer = Application::instance().topLayer();
    guarded("drawing", [&] {
        m_renderer->drawFrame(Stage::current(), layer ? layer->node() : nullptr, static_cast<int>(size.x),
            static_cast<int>(size.y), layer ? layer->background() : 0);
    });
}

// In drawable pixels, not the desktop's units: on a display of double density a window 640 units
// wide answers 1280.
Point Window::windowSize() const
{
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(m_window, &width, &height);
    return { static_cast<double>(width), static_cast<double>(height) };
}

// Takes the desktop's units, unlike windowSize(). The window is placed again because a new size
// would otherwise leave it off the middle.
void Window::setWindowSize(double width, double height)
{
    const Point size = fitted(width, height);
    SDL_SetWindowSize(m_window, static_cast<int>(size.x), static_cast<int>(size.y));
    place();
}

void Window::setIcon(const Bitmap& picture)
{
    std::vector<uint8_t> pixels = picture.pixels();
    // A colour of 64 with alpha 128 becomes 64 * 255 / 128 = 127. Where alpha is 0 the divisor is
    // 1, and the colours, being 0 as well, stay so.
    for (size_t pixel = 0; pixel < pixels.size(); pixel += 4) // The system takes them not premultiplied.
        for (size_t color = pixel; color < pixel + 3; ++color)
            pixels[color] = static_cast<uint8_t>(pixels[color] * 255 / std::max<int>(pixels[pixel + 3], 1));
    // The surface only borrows the memory of pixels, which therefore has to live until the surface
    // is freed. SDL keeps its own copy of the icon, so both may go afterwards.
    SDL_Surface* const icon = SDL_CreateRGBSurfaceWithFormatFrom(
        pixels.data(), picture.width(), picture.height(), 32, 4 * picture.width(), SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(m_window, icon);
    SDL_FreeSurface(icon);
}

SDL_Rect Window::freeArea() const
{
    SDL_Rect area {};
    // SDL answers a negative index when it cannot tell the display; the first one is taken then.
    const int display = m_window ? std::max(0, SDL_GetWindowDisplayIndex(m_window)) : 0;
    return SDL_GetDisplayUsableBounds(display, &area) == 0 && area.w > 0 && area.h > 0 ? area : SDL_Rect {};
}

// The same proportions, within what the desktop leaves free. A height rounded for itself could be too large
// for the width, and the picture would get bands.
Point Window::fitted(double width, double height) const
{
    const SDL_Rect area = freeArea();
    if (area.w == 0)
        return { width, height };
    // Never enlarges. For 640 x 960 in a free area of 1366 x 728 the height decides: (728 - 40) /
    // 960 is about 0.717, the width becomes 458, and the height follows from that width as 458 *
    // 960 / 640 = 687.
    const double scale = std::min({ 1.0, (area.w - kFrameWidth) / width, (area.h - kFrameHeight) / height });
    const double fittedWidth = std::max(1.0, std::floor(width * scale));
    return { fittedWidth, std::max(1.0, std::floor(fittedWidth * height / width)) };
}

// With its frame in the middle of what the desktop leaves free. The frame's sizes are 0 until the window
// stands; till then the place is the frame's own.
void Window::place() const
{
    const SDL_Rect area = freeArea();
    if (area.w == 0)
        return;
    int width = 0, height = 0, top = 0, left = 0, bottom = 0, right = 0;
    SDL_GetWindowSize(m_window, &width, &height);
    SDL_GetWindowBordersSize(m_window, &top, &left, &bottom, &right);
    // While the borders are unknown they count as 0, so the usual height is reserved at least.
    const int frame = std::max(static_cast<int>(kFrameHeight), top + bottom);
    // The position is that of the content, so the left and top borders are added. A window of 640
    // x 960 with a title bar of 30 in a free area of 1920 x 1040 at the origin goes to x = 1280 /
    // 2 = 640 and y = 30 + (1040 - 40 - 960) / 2 = 50. Where the window is larger than the area,
    // the 0 keeps its title bar within reach.
    SDL_SetWindowPosition(m_window, area.x + left + std::max(0, area.w - left - width - right) / 2,
        area.y + top + std::max(0, area.h - frame - height) / 2);
}

Point Window::screenSize() const
{
    SDL_DisplayMode mode {};
    // Without a known desktop mode the window's own size stands in.
    if (SDL_GetDesktopDisplayMode(std::max(0, SDL_GetWindowDisplayIndex(m_window)), &mode) != 0)
        return windowSize();
    return { static_cast<double>(mode.w), static_cast<double>(mode.h) };
}

String Window::systemName() const
{
    utsname names {};
    if (uname(&names) != 0)
        return "Linux";
    return String(names.sysname) + " " + names.release;
}

String Window::clipboard() const
{
    char* const text = SDL_GetClipboardText();
    const String result = text ? text : "";
    // SDL leaves the text to its caller, so it is freed once the result holds a copy.
    SDL_free(text);
    return result;
}

// No caret means that no field has the focus. With one, a repeated call just moves the rectangle
// by which input methods place their list of candidates.
void Window::setTextInput(std::optional<Rect> caret)
{
    if (!caret) {
        SDL_StopTextInput();
        return;
    }
    // Pixels for one unit of the desktop. The caret comes in pixels and SDL wants units, so x =
    // 300 becomes 150 at double density. The sizes are rounded up so that a thin caret does not
    // shrink to nothing.
    const double scale = pixels(1, 0).x;
    const SDL_Rect rect { static_cast<int>(caret->x / scale), static_cast<int>(caret->y / scale),
        static_cast<int>(std::ceil(caret->width / scale)),
        static_cast<int>(std::ceil(caret->height / scale)) };
    SDL_SetTextInputRect(&rect);
    if (!SDL_IsTextInputActive())
        SDL_StartTextInput();
}

// With a window of 640 units and 1280 pixels, x = 100 becomes 200. The lower bound of 1 avoids
// dividing by zero.
Point Window::pixels(double x, double y) const
{
    int width = 1, height = 1;
    SDL_GetWindowSize(m_window, &width, &height);
    const Point size = windowSize();
    return { x * size.x / std::max(1, width), y * size.y / std::max(1, height) };
}

void Window::handle(const SDL_Event& event)
{
    Application& application = Application::instance();
    switch (event.type) {
    case SDL_QUIT:
        application.askToQuit();
        break;
    case SDL_WINDOWEVENT:
        handleWindow(event.window);
        break;
    case SDL_MOUSEMOTION: {
        // Only the left button counts as a touch; moving with another one held is still hovering.
        const bool isPressed = event.motion.state & SDL_BUTTON_LMASK;
        application.touch(
            0, isPressed ? TouchPhase::Moved : TouchPhase::Hover, pixels(event.motion.x, event.motion.y));
        break;
    }
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        if (event.button.button != SDL_BUTTON_LEFT)
            break;
        // SDL does report this button's events again, so findLostPress() must not make up a press
        // as well.
        m_lacksPress = false;
        application.touch(0, event.type == SDL_MOUSEBUTTONDOWN ? TouchPhase::Began : TouchPhase::Ended,
            pixels(event.button.x, event.button.y));
        break;
    case SDL_MOUSEWHEEL: {
        int x = 0, y = 0;
        // The place of the scrolling is where the mouse is now. SDL counts turning the wheel away
        // from the user as positive, hence the changed sign of the vertical part.
        SDL_GetMouseState(&x, &y);
        application.scroll(pixels(x, y), event.wheel.preciseX, -event.wheel.preciseY);
        break;
    }
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
        handleFinger(event.tfinger);
        break;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        handleKey(event.key);
        break;
    case SDL_TEXTINPUT:
        application.type(event.text.text);
        break;
    case SDL_TEXTEDITING:
        application.compose(event.edit.text, event.edit.start);
        break;
    case SDL_TEXTEDITING_EXT: // A longer one, which is ours to free.
        application.compose(event.editExt.text, event.editExt.start);
        SDL_free(event.editExt.text);
        break;
    }
}

void Window::handleWindow(const SDL_WindowEvent& event)
{
    Application& application = Application::instance();
    switch (event.event) {
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_HIDDEN:
        m_isSeen = false;
        application.setActive(false);
        break;
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_SHOWN:
        m_isSeen = true;
        application.setActive(true);
        break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
        // Told on each loss of focus, while the application stays active behind other windows
        // unless the options say otherwise.
        application.focusLost();
        if (m_options.deactivatesOnFocusLoss)
            application.setActive(false);
        break;
    case SDL_WINDOWEVENT_FOCUS_GAINED:
        // Left button down for SDL but up for the desktop: it was let go elsewhere. If both say
        // down, the press is still going on and nothing is lacking.
        m_lacksPress = SDL_GetMouseState(nullptr, nullptr) & ~SDL_GetGlobalMouseState(nullptr, nullptr)
            & SDL_BUTTON_LMASK;
        application.setActive(true);
        break;
    case SDL_WINDOWEVENT_SIZE_CHANGED:
        application.windowResized();
        break;
    }
}

void Window::handleKey(const SDL_KeyboardEvent& event)
{
    const int code = keyCode(event.keysym.sym);
    if (!code)
        return;
    // A held key sends further SDL_KEYDOWN events, which are passed on like the first.
    KeyEvent key(event.type == SDL_KEYDOWN ? Application::kKeyDown : Application::kKeyUp, code);
    key.control = event.keysym.mod & KMOD_CTRL;
    key.alt = event.keysym.mod & KMOD_ALT;
    key.shift = event.keysym.mod & KMOD_SHIFT;
    Application::instance().key(std::move(key));
}

// A button that was let go over another window is still down for SDL, which tells nobody of its next press.
void Window::findLostPress()
{
    // The flag stays set until the button is down and the mouse is over this window, so run() asks
    // again in its next turn.
    if (!(SDL_GetGlobalMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK) || SDL_GetMouseFocus() != m_window)
        return;
    m_lacksPress = false;
    int x = 0, y = 0;
    SDL_GetMouseState(&x, &y);
    // Stands in for the event that SDL did not send; the release then comes in the usual way.
    Application::instance().touch(0, TouchPhase::Began, pixels(x, y));
}

void Window::handleFinger(const SDL_TouchFingerEvent& event)
{
    if (event.type == SDL_FINGERDOWN) {
        // The smallest number not in use, from 1 because 0 is the mouse. With 1 and 3 down the
        // next finger gets 2.
        int id = 1;
        while (std::any_of(
            m_fingers.begin(), m_fingers.end(), [id](const auto& one) { return one.second == id; }))
            ++id;
        m_fingers[event.fingerId] = id;
    }
    const auto finger = m_fingers.find(event.fingerId);
    // A finger whose start was not seen has no number, so its movements are ignored.
    if (finger == m_fingers.end())
        return;
    const Point size = windowSize();
    const TouchPhase phase = event.type == SDL_FINGERDOWN ? TouchPhase::Began
        : event.type == SDL_FINGERUP                      ? TouchPhase::Ended
                                                          : TouchPhase::Moved;
    // SDL gives a finger's place as a share of the window: 0.5 in a width of 1280 is 640.
    Application::instance().touch(finger->second, phase, { event.x * size.x, event.y * size.y });
    // Only now, since the touch above still reads the number from this entry.
    if (phase == TouchPhase::Ended)
        m_fingers.erase(finger);
}

}

// The window is destroyed on both ways out. The start function runs after the host is registered,
// so it can already ask for sizes.
int runInWindow(const WindowOptions& options, const std::function<void()>& begin)
{
    Window window(options);
    if (!window.open())
        return 1;
    NativeLayer::instance();
    guarded("start", begin);
    window.run();
    return 0;
}
