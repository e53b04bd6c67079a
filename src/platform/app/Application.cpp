/*
 * Collects what the host reports and hands it out once per pass, so that listeners run at a fixed
 * point instead of in the middle of a system callback. The public input methods only append to
 * m_input; deliverInput later picks the matching deliver for each entry. The top layer is asked
 * first, and what it does not take goes on to the stage or to the application's listeners.
 * Requests to the system go the other way, to m_host, and have a fallback or no effect while there
 * is none.
 */
#include "platform/app/Application.h"

#include "platform/app/Clock.h"
#include "platform/app/Loop.h"
#include "platform/app/Memory.h"
#include "platform/display/Stage.h"
#include "platform/native/web/WebChannel.h"
#include "platform/sound/Sound.h"

namespace {

// Takes away the viewport's offset, then scales. With a viewport at x 100, 320 wide, and a stage
// 640 wide, pixel 260 becomes (260 - 100) * 640 / 320 = 320. An empty viewport would mean dividing
// by zero, so the point stays as it is.
Point toStage(const Stage& stage, Point pixels)
{
    const Rect& viewport = stage.viewport();
    if (viewport.isEmpty())
        return pixels;
    return { (pixels.x - viewport.x) * stage.stageWidth() / viewport.width,
        (pixels.y - viewport.y) * stage.stageHeight() / viewport.height };
}

}

Application& Application::instance()
{
    // The detached reference is not given back, so the object is still there while other static
    // objects are destroyed at exit.
    static Application& application = *make<Application>().detach();
    return application;
}

Point Application::windowSize() const { return m_host ? m_host->windowSize() : Point { 640, 960 }; }

void Application::setWindowSize(double width, double height)
{
    if (m_host && width >= 1 && height >= 1)
        m_host->setWindowSize(width, height);
}

void Application::setIcon(const Bitmap& picture)
{
    if (m_host)
        m_host->setIcon(picture);
}

Point Application::screenSize() const { return m_host ? m_host->screenSize() : windowSize(); }

String Application::platformCode() const { return m_host ? m_host->platformCode() : "LNX"; }

String Application::systemName() const { return m_host ? m_host->systemName() : "Linux"; }

bool Application::hasMultiTouch() const { return m_host && m_host->hasMultiTouch(); }

void Application::setKeepAwake(bool isAwake)
{
    // The wish is kept apart from what the host is told, which also depends on m_isActive. Calling
    // this again with the stored wish after a change of activity brings the host up to date.
    m_keepsAwake = isAwake;
    if (m_host)
        m_host->setKeepAwake(isAwake && m_isActive);
}

void Application::openAddress(const String& address)
{
    if (m_host && isWebAddress(address))
        m_host->openAddress(address);
}

String Application::clipboard() const { return m_host ? m_host->clipboard() : String(); }

void Application::setClipboard(const String& text)
{
    if (m_host)
        m_host->setClipboard(text);
}

void Application::setTextInput(std::optional<Rect> caret)
{
    if (m_host)
        m_host->setTextInput(caret);
}

void Application::releaseMemory() { returnFreeMemory(); }

void Application::touch(int id, TouchPhase phase, Point point)
{
    m_input.push_back(TouchInput { id, phase, point });
}

void Application::key(KeyEvent event) { m_input.push_back(std::move(event)); }

void Application::type(String text) { m_input.push_back(TypedInput { std::move(text) }); }

void Application::compose(String text, int caret)
{
    m_input.push_back(Composition { std::move(text), caret });
}

void Application::scroll(Point point, double notchesRight, double notchesDown)
{
    m_input.push_back(ScrollInput { point, notchesRight, notchesDown });
}

void Application::setActive(bool isActive)
{
    m_input.push_back(Notice { isActive ? Notice::Activated : Notice::Deactivated });
}

void Application::focusLost() { m_input.push_back(Notice { Notice::FocusLost }); }

void Application::askToQuit() { m_input.push_back(Notice { Notice::QuitAsked }); }

void Application::windowResized() { m_input.push_back(Notice { Notice::Resized }); }

void Application::pass(double seconds, bool hasFrame)
{
    Loop::instance().deliver();
    Timer::fireDue();
    deliverInput();
    // The stage is held for the length of its pass and looked up again for the layout, since the
    // code run in between may have put another in its place.
    if (const Ref<Stage> stage = Stage::current()) {
        // Time that passed before the start is none of the tree's. Tests mean what they say.
        const bool isFirst = stage->awaitsFirstPass() && !Clock::isTestTime();
        // The first pass counts as one frame, however long loading took, and is treated as having
        // a frame.
        stage->pass(isFirst ? 1.0 / Stage::kFrameRate : seconds, isFirst || hasFrame);
    }
    if (m_topLayer)
        guarded("top layer", [&] { m_topLayer->pass(seconds, hasFrame); });
    if (const Ref<Stage> stage = Stage::current())
        stage->layOut();
    // After the layout, so that the hit test meets the nodes where they now stand, even if the
    // mouse itself has not moved.
    if (hasFrame && m_pointer)
        updateCursor();
}

void Application::reset()
{
    // Host and top layer stay set; whoever set them has to take them away.
    offAll();
    m_input.clear();
    m_layerTouches.clear();
    m_pointer.reset();
    m_isActive = true;
    m_isQuitting = false;
    m_keepsAwake = false;
    m_showsHandCursor = false;
}

void Application::deliverInput()
{
    // The queue is swapped out first: input added by a listener waits for the next pass, and the
    // loop never walks a vector that is growing. Each entry is guarded on its own.
    for (Input& input : std::exchange(m_input, {}))
        guarded("input", [&] { std::visit([this](auto& one) { deliver(one); }, input); });
}

void Application::deliver(const TouchInput& input)
{
    if (input.phase == TouchPhase::Hover || input.id == 0)
        m_pointer = input.point;

    const bool isTaken = m_topLayer && m_topLayer->touch(input.id, input.phase, input.point);
    // Read before the id is erased, so the end of a touch that began on the layer is kept from the
    // stage too. If touch 3 begins on the layer and slides off it, the stage sees neither its
    // moves nor its end.
    const bool wasLayers = m_layerTouches.contains(input.id);
    if (input.phase == TouchPhase::Began && isTaken)
        m_layerTouches.insert(input.id);
    else if (input.phase == TouchPhase::Ended)
        m_layerTouches.erase(input.id);
    if (isTaken || wasLayers)
        return;
    if (Stage* const stage = Stage::current())
        stage->pushTouch(input.id, input.phase, toStage(*stage, input.point));
}

void Application::deliver(KeyEvent& input)
{
    if (m_topLayer && m_topLayer->key(input))
        return;
    // Back minimises the window only on the press, and only if raise answers false.
    if (!raise(input) && input.code == KeyCode::Back && input.type == kKeyDown && m_host)
        m_host->minimize();
}

void Application::deliver(const TypedInput& input)
{
    if (m_topLayer)
        m_topLayer->typed(input.text);
}

void Application::deliver(const Composition& input)
{
    if (m_topLayer)
        m_topLayer->composing(input.text, input.caret);
}

void Application::deliver(const ScrollInput& input)
{
    if (m_topLayer && m_topLayer->scrolled(input.point, input.right, input.down))
        return;
    Stage* const stage = Stage::current();
    if (!stage || !stage->isRunning())
        return;
    // The reference keeps the node alive while the event bubbles, as a listener may remove it from
    // the tree.
    if (const Ref<Node> node { stage->hit(toStage(*stage, input.point)) })
        node->raiseBubbling(kWheel, Value::record({ { "right", input.right }, { "down", input.down } }));
}

void Application::deliver(const Notice& notice)
{
    switch (notice.kind) {
    case Notice::Activated:
    case Notice::Deactivated:
        if (std::exchange(m_isActive, notice.kind == Notice::Activated) == m_isActive)
            break;
        setKeepAwake(m_keepsAwake);
        SoundChannel::holdAll(!m_isActive);
        raise(m_isActive ? kActivated : kDeactivated);
        break;
    case Notice::FocusLost:
        // An id left in the set would keep the next touch with the same id from the stage, even
        // one that begins beside the layer.
        m_layerTouches.clear();
        if (m_topLayer)
            m_topLayer->breakOffTouches();
        break;
    case Notice::QuitAsked: {
        // A listener can cancel the event to keep the program running; if raise answers false, the
        // program quits.
        Event event(kQuitAsked);
        event.cancelable = true;
        if (!raise(event))
            quit();
        break;
    }
    case Notice::Resized:
        raise(kResized);
        break;
    }
}

void Application::updateCursor()
{
    // The layer's wish comes first. Otherwise, unless the layer covers the point, the node hit or
    // one of its ancestors can ask for the hand, so a label inside a button need not ask itself.
    bool isHand = m_topLayer && m_topLayer->wantsHandCursor(*m_pointer);
    if (Stage* const stage = Stage::current();
        stage && !isHand && stage->isRunning() && !(m_topLayer && m_topLayer->covers(*m_pointer))) {
        for (const Node* node = stage->hit(toStage(*stage, *m_pointer)); node && !isHand;
             node = node->parent())
            isHand = node->showsHandCursor;
    }
    // The host hears only of changes, not of each frame.
    if (std::exchange(m_showsHandCursor, isHand) != isHand && m_host)
        m_host->setHandCursor(isHand);
}
