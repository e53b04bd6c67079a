/*
 * Keeps a display list of its own above the tree and gives it input. The stage holds the root, the
 * drawer of text inputs and the alerts, bottom to top, and a hit test on it decides who gets a
 * pointer. A press notes in m_pointers whether the touch belongs to this layer or to the tree, and
 * touch() holds to that until the release, which may end in a click. Keys and text go by focus().
 * Handlers run in the middle of these steps and may remove nodes, clear the layer or move the
 * focus, so nodes are held by Ref and their stage is tested again.
 */
#include "platform/native/NativeLayer.h"

#include "platform/app/Loop.h"
#include "platform/display/Painter.h"
#include "platform/display/Stage.h"
#include "platform/native/TextInput.h"
#include "platform/native/WebView.h"

namespace {

// Text inputs are children of whatever their owners put them in, but lie above all of it.
class Fields final : public Node {
public:
    // Whether it and all that holds it have the property.
    static bool all(const Node& input, bool (Node::*property)() const)
    {
        // This node reaches the inputs without passing their ancestors, so a hidden or untouchable
        // one has to be found here.
        const Node* node = &input;
        while (node && (node->*property)())
            node = node->parent();
        return !node;
    }

    Rect measure() const override { return {}; }
    Node* hit(Point point) override
    {
        const auto inputs = TextInput::shown();
        // From the back, since draw() goes from the front and the last one drawn lies on top.
        for (auto input = inputs.rbegin(); input != inputs.rend(); ++input)
            if ((*input)->pixelRect().contains(point) && all(**input, &Node::visible)
                && all(**input, &Node::touchable))
                return input->get();
        return nullptr;
    }
    void draw(Painter& painter) override
    {
        for (const Ref<TextInput>& input : TextInput::shown())
            if (all(*input, &Node::visible))
                input->drawOnTop(painter);
    }
    std::string_view typeName() const override { return "inputs"; }
};

FocusNode* focusNodeAbove(Node* node)
{
    for (; node; node = node->parent())
        if (const auto found = dynamic_cast<FocusNode*>(node))
            return found;
    return nullptr;
}

}

NativeLayer& NativeLayer::instance()
{
    static NativeLayer& layer = *new NativeLayer;
    if (!Application::instance().topLayer())
        Application::instance().setTopLayer(&layer);
    return layer;
}

NativeLayer::NativeLayer()
    : m_stage(make<Stage>())
    , m_root(make<NativeSprite>())
    , m_fields(make<Fields>())
    , m_alerts(make<Container>())
{
    m_stage->addChild(m_root);
    m_stage->addChild(m_fields);
    m_stage->addChild(m_alerts);
}

double NativeLayer::width() const { return Application::instance().windowSize().x; }

double NativeLayer::height() const { return Application::instance().windowSize().y; }

void NativeLayer::clear()
{
    // The node is not told that it lost the focus. The root object lives on, so its own switches
    // are set back below.
    m_focus = nullptr;
    m_root->dispose();
    m_root->setVisible(true);
    m_root->setTouchable(true);
    m_alerts->removeChildren(Disposal::Dispose);
    m_pointers.clear();
    m_keysDown.clear();
    m_caret.reset();
    m_background = 0;
    m_sinceFrame = 0;
}

Node* NativeLayer::node() { return m_root->childCount() > 0 || hasAlert() ? m_stage.get() : nullptr; }

void NativeLayer::pass(double seconds, bool hasFrame)
{
    const Point size = Application::instance().windowSize();
    m_stage->setStageSize(size.x, size.y);
    m_stage->setViewport({ 0, 0, size.x, size.y });
    WebView::pollAll();
    // Passes without a frame add up: 0.01, 0.01 and then 0.013 with a frame raise it with 0.033
    // seconds.
    m_sinceFrame += seconds;
    if (hasFrame)
        m_stage->raiseFrame(std::exchange(m_sinceFrame, 0));
    // After the frame handlers, so that the caret is told from where things now lie.
    m_stage->layOut();
    tellCaret();
}

// Pointers

void NativeLayer::interruptInput()
{
    setFocus(nullptr);
    interruptTouches();
}

void NativeLayer::breakOffTouches()
{
    if (std::ranges::none_of(m_pointers, [](const auto& entry) { return entry.second.isDown; }))
        return;
    interruptTouches();
    // Unlike after interruptInput(), a finger still on the screen no longer counts as down, and
    // its further moves are handled like those of a free pointer.
    for (auto& [id, pointer] : m_pointers)
        pointer.isDown = pointer.isOurs = false;
}

void NativeLayer::interruptTouches()
{
    constexpr Point kNowhere { -1e6, -1e6 };
    for (auto& [id, pointer] : m_pointers) {
        if (!pointer.isDown)
            continue;
        pointer.isOurs = true; // The tree hears no more of it.
        pointer.pressed = nullptr;
        // Taken out first, so the field hears of the end once, at a point far off the window.
        if (const Ref<FocusNode> field = std::exchange(pointer.field, nullptr).lock())
            guarded("native", [&] { field->pointed(TouchPhase::Ended, kNowhere); });
    }
    if (Stage* const tree = Stage::current())
        tree->interruptTouches();
}

Node* NativeLayer::hit(Point point)
{
    Node* const target = m_stage->hit(point);
    // The stage answers for itself where no node lies; that counts as nothing.
    return target == m_stage.get() ? nullptr : target;
}

bool NativeLayer::touch(int id, TouchPhase phase, Point point)
{
    if (phase == TouchPhase::Began)
        return press(id, point);

    // Handlers may bring on further touches or clear the layer, so nothing of the map is held.
    const Pointer pointer = m_pointers[id];
    const Ref<FocusNode> field(pointer.isDown ? pointer.field.lock() : nullptr);
    // While the tree has the touch, no node here is entered; only the root, if no alert is up,
    // still hears the moves and the release.
    const bool belongsToTree = pointer.isDown && !pointer.isOurs;
    const Ref<Node> target(belongsToTree ? nullptr : hit(point));
    const bool isEnd = phase == TouchPhase::Ended;
    if (!belongsToTree)
        moveOver(id, target.get(), point, pointer.isDown && !isEnd);
    raise(target.get(), isEnd ? PointerEvent::kRelease : PointerEvent::kMove, id, point,
        pointer.isDown && !isEnd);
    // The field follows the pointer outside its own area until the release; without a press, the
    // one under a hovering pointer hears instead.
    if (field && field->stage() == m_stage)
        guarded("native", [&] { field->pointed(phase, point); });
    else if (FocusNode* const under = phase == TouchPhase::Hover ? focusNodeAbove(target.get()) : nullptr)
        guarded("native", [&] { under->pointed(phase, point); });
    if (!isEnd)
        return pointer.isDown ? pointer.isOurs : target != nullptr;

    // Looked up anew, and set before the click, so that its handlers find the pointer up.
    m_pointers[id].isDown = m_pointers[id].isOurs = false;
    click(id, pointer.pressed.lock(), target, point);
    if (id != 0) { // A lifted finger is nowhere.
        // Before the erase, as moveOver() reads the entry and would make a new one.
        moveOver(id, nullptr, point, false);
        m_pointers.erase(id);
    }
    return pointer.isOurs;
}

bool NativeLayer::press(int id, Point point)
{
    // The field with the focus loses it before anybody hears of the press; its handlers may change what lies
    // here.
    if (const Ref<FocusNode> focused { focus() }; focused && focusNodeAbove(hit(point)) != focused.get())
        setFocus(nullptr);
    const Ref<Node> target(hit(point));
    const Ref<FocusNode> field(focusNodeAbove(target.get()));
    // Filled in before the first event, since a handler may clear the map and leave this reference
    // dangling.
    Pointer& pointer = m_pointers[id];
    pointer.pressed = target;
    pointer.field = field;
    pointer.isOurs = target != nullptr;
    pointer.isDown = true;
    if (target)
        moveOver(id, target.get(), point, true);
    raise(target.get(), PointerEvent::kPress, id, point, true);
    if (field && field->stage() == m_stage && field->acceptsFocus()) {
        setFocus(field.get());
        guarded("native", [&] { field->pointed(TouchPhase::Began, point); });
    }
    return target != nullptr;
}

// On what was pressed and released, or on what holds both.
void NativeLayer::click(int id, const Ref<Node>& pressed, const Ref<Node>& released, Point point)
{
    // With both on this stage, the climb below ends at the stage at the latest.
    if (!pressed || !released || pressed->stage() != m_stage || released->stage() != m_stage)
        return;
    Node* node = pressed.get();
    // Pressed on a button's label and released on its edge, the click goes to the button. If only
    // the root or the stage holds both, there is none.
    while (!node->asContainer() || !node->asContainer()->contains(*released)) {
        if (node == released)
            break;
        node = node->parent();
    }
    if (node != m_root.get() && node != m_stage.get())
        raise(node, PointerEvent::kClick, id, point, false);
}

void NativeLayer::moveOver(int id, Node* node, Point point, bool isPressed)
{
    const Ref<Node> left = m_pointers[id].over.lock();
    if (left == node)
        return;
    const Ref<Node> entered(node);
    // Stored before the events, so that a move made by their handlers compares with the new node.
    m_pointers[id].over = entered;
    if (left && left->stage() == m_stage)
        raise(left.get(), PointerEvent::kLeave, id, point, isPressed);
    if (entered && entered->stage() == m_stage)
        raise(entered.get(), PointerEvent::kEnter, id, point, isPressed);
}

void NativeLayer::raise(Node* node, std::string_view type, int id, Point point, bool isPressed)
{
    // Under an alert the root is not spoken to.
    const Ref<Node> target(node || hasAlert() ? node : m_root.get());
    if (!target)
        return;
    PointerEvent event(type, id, point, isPressed);
    guarded("native", [&] { target->raise(event); });
}

bool NativeLayer::scrolled(Point point, double notchesRight, double notchesDown)
{
    const Ref<Node> target(hit(point));
    if (const Ref<FocusNode> field { focusNodeAbove(target.get()) })
        field->scrolled(point, notchesRight, notchesDown);
    else if (target)
        target->raiseBubbling(
            Application::kWheel, Value::record({ { "right", notchesRight }, { "down", notchesDown } }));
    return target != nullptr;
}

bool NativeLayer::wantsHandCursor(Point point)
{
    for (const Node* node = hit(point); node; node = node->parent())
        if (node->showsHandCursor)
            return true;
    return false;
}

bool NativeLayer::covers(Point point) { return hit(point) != nullptr; }

// Focus and keys

FocusNode* NativeLayer::focus() const
{
    FocusNode* const node = m_focus.get();
    // A node off the stage counts as having no focus, though m_focus may still point to it.
    return node && node->stage() == m_stage ? node : nullptr;
}

void NativeLayer::setFocus(FocusNode* node)
{
    const Ref<FocusNode> before(focus()), next(node);
    if (before == next || (next && (next->stage() != m_stage || !next->visible())))
        return;
    m_focus = next;
    if (before)
        guarded("native", [&] { before->focusChanged(false); });
    // The handler of the node before may have moved the focus on; then this one hears nothing.
    if (next && focus() == next.get())
        guarded("native", [&] { next->focusChanged(true); });
}

bool NativeLayer::key(KeyEvent& event)
{
    const Ref<FocusNode> field(hasAlert() ? nullptr : focus());
    const bool isDown = event.type == Application::kKeyDown;
    // A release goes the way of its press: a key held since before the focus came is not taken,
    // and one pressed in a field is, even if the focus has gone since.
    const bool isOurs = isDown ? field || hasAlert() : m_keysDown.erase(event.code) > 0;
    if (isDown && isOurs)
        m_keysDown.insert(event.code);
    if (isOurs && field)
        field->key(event);
    return isOurs;
}

bool NativeLayer::typed(const String& text)
{
    const Ref<FocusNode> field(hasAlert() ? nullptr : focus());
    if (field)
        field->typed(text);
    return field != nullptr;
}

bool NativeLayer::composing(const String& text, int caret)
{
    const Ref<FocusNode> field(hasAlert() ? nullptr : focus());
    if (field)
        field->composing(text, caret);
    return field != nullptr;
}

void NativeLayer::tellCaret()
{
    // Under an alert the system is told of no caret, though the field may keep the focus.
    const FocusNode* const field = hasAlert() ? nullptr : focus();
    const std::optional<Rect> caret = field ? field->caret() : std::nullopt;
    if (std::exchange(m_caret, caret) != caret)
        Application::instance().setTextInput(caret);
}
