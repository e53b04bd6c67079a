/*
 * Runs a real window, feeds it made-up SDL events and checks which key and touch events the
 * platform layer hands back. The setup callback given to runInWindow builds the stage and the
 * listeners, and from then on the frame listener drives the test: it pushes the input on the
 * second frame and a quit on the fourth. The handlers append to one string, which is compared
 * after the loop has returned.
 */
#include "platform/app/Window.h"
#include "platform/app/Application.h"
#include "platform/app/Loop.h"
#include "platform/display/Quad.h"
#include "platform/display/Stage.h"

#include <SDL2/SDL_events.h>
#include <cstdlib>
#include <dlfcn.h>

namespace {

// The tests link the platform alone; SDL is loaded with it.
void push(SDL_Event event)
{
    // SDL has to be loaded before the first call, since this searches what the process has loaded
    // already. SDL_PushEvent copies the event into its queue, so the address of a parameter will
    // do.
    reinterpret_cast<int (*)(SDL_Event*)>(dlsym(RTLD_DEFAULT, "SDL_PushEvent"))(&event);
}

void pushKey(SDL_Keycode key, uint16_t modifiers)
{
    SDL_Event event {};
    event.type = SDL_KEYDOWN;
    event.key.keysym.sym = key;
    event.key.keysym.mod = modifiers;
    push(event);
}

void pushButton(uint32_t type, int x, int y)
{
    SDL_Event event {};
    event.type = type;
    event.button.button = SDL_BUTTON_LEFT;
    event.button.x = x;
    event.button.y = y;
    push(event);
}

}

TEST(Window, showsTheTreeAndBringsItsInput)
{
    if (!getenv("DISPLAY"))
        GTEST_SKIP() << "needs a display";
    // Unloaded at the end, the driver's memory would look like a leak.
    dlopen("/usr/lib/x86_64-linux-gnu/dri/swrast_dri.so", RTLD_NOW | RTLD_NODELETE);

    Application& application = Application::instance();
    String seen;
    int frames = 0;
    Ref<Stage> stage;
    // The size asked for is 2:3 and higher than the screen, so the checks see a window that was
    // shrunk but kept its shape.
    const int code = runInWindow({ .title = "Test", .width = 3200, .height = 4800 }, [&] {
        const Point size = application.windowSize();
        EXPECT_LT(size.y, application.screenSize().y);
        EXPECT_NEAR(size.x / size.y, 2.0 / 3, 0.01);
        EXPECT_LE(size.y * 2, size.x * 3); // Any higher, and the picture would get bands.
        stage = make<Stage>();
        stage->setViewport({ 0, 0, size.x, size.y });
        stage->setRootFactory([&] {
            const auto root = make<Container>();
            root->addChild(make<Quad>(640, 960, 0x804020));
            root->on(TouchEvent::kType, [&](Event& event) {
                const auto& touch = static_cast<TouchEvent&>(event).touches().front();
                // Half the window's width comes back as 640 / 2 = 320, whatever the window's real
                // size. The release adds nothing, as its phase is not Began.
                if (touch->phase == TouchPhase::Began)
                    seen += "at " + std::to_string(std::lround(touch->global.x)) + " ";
            });
            return root;
        });
        Stage::setCurrent(stage);
        stage->start();
        Timer::once(20'000, [&] { application.quit(); }); // Should the events get lost.
        application.on(Application::kKeyDown, [&](Event& event) {
            const auto& key = static_cast<KeyEvent&>(event);
            // Ctrl+Q becomes "81c ", Alt+F5 "116a " and the keypad's minus "109 ".
            seen += std::to_string(key.code) + (key.control ? "c" : "") + (key.alt ? "a " : " ");
        });
        stage->on("frame", [&](Event&) {
            // The quit follows two frames later, which leaves the loop time to deliver the input
            // first.
            if (++frames == 2) {
                pushKey(SDLK_q, KMOD_LCTRL);
                pushKey(SDLK_F5, KMOD_LALT);
                pushKey(SDLK_KP_MINUS, 0);
                const Point size = application.windowSize();
                pushButton(SDL_MOUSEBUTTONDOWN, static_cast<int>(size.x / 2), 10);
                pushButton(SDL_MOUSEBUTTONUP, static_cast<int>(size.x / 2), 10);
            } else if (frames == 4) {
                SDL_Event quit {};
                quit.type = SDL_QUIT;
                push(quit);
            }
        });
    });
    EXPECT_EQ(code, 0);
    EXPECT_EQ(seen, "81c 116a 109 at 320 ");
    // The callbacks refer to locals of this test, and the 20 second timer is still pending after a
    // normal quit.
    Timer::cancelAll();
    stage->dispose();
    Stage::setCurrent(nullptr);
    application.reset();
}
