/*
 * Fills a message box with a text and a row of buttons and passes the answer on to the caller's
 * callbacks. show() lays everything out, or raises the message as an event on the native root
 * while there are no message texts. Later a button ends in pressed() and a tap on the box in
 * alert_Click; both hand their callbacks to closeAlert, and only a button can move the guide on.
 */
#include "game/view/control/C_Alert.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_HtmlText.h"
#include "game/view/control/Popups.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "platform/display/Quad.h"
#include "platform/display/Touch.h"
#include "platform/native/NativeLayer.h"

namespace {

constexpr double kTextWidth = 400, kTextHeight = 150;
constexpr int kTextSize = 25, kSmallestText = 10;
constexpr uint32_t kTextColor = 0x171717;
constexpr double kButtonWidth = 125, kButtonMargin = 10;
constexpr int kConfirm = 20045, kCancel = 20060;
constexpr int kGuideOfItsOwn = 10; // Goes on by itself.

// In config.xml, for the time before the message texts.
constexpr const char* kNetworkTitle = "3";
constexpr const char* kNetworkText = "20339";

}

void C_Alert::init()
{
    initScreen();
    // show() puts the mask's position at the middle of the box, which fits only with a central
    // pivot.
    Tools::setPivotCenter(*_mask);
}

void C_Alert::clear()
{
    PanelBase::clear();
    removeChildren(Disposal::Dispose);
}

bool C_Alert::show(const String& title, const String& content, const Value& btns, const Value& fun,
    const String& align, int lineMax)
{
    if (_gameModel->returnMsg.isNone()) {
        showInShell(title, content, btns);
        return false;
    }
    m_fun = fun;
    initAlert(btns.isEmpty() ? FrameTap::Closes : FrameTap::Ignored);
    if (_mask)
        _mask->setPosition(width() / 2, height() / 2);
    const auto text
        = make<C_HtmlText>(lineMax > 0 ? Tools::formatColor(content, {}, kTextSize, lineMax) : content,
            kTextWidth, kTextHeight, kTextSize, kTextColor, align, "center");
    text->setPosition((width() - kTextWidth) / 2, (height() - kTextHeight) / 2);
    addChild(text);
    // The server's own texts are of any length.
    for (int size = kTextSize - 1; lineMax > 0 && size >= kSmallestText; --size) {
        if (text->textBounds().height <= kTextHeight)
            break;
        text->setText(Tools::formatColor(content, {}, size, lineMax * kTextSize / size));
    }
    addButtons(btns);
    return true;
}

// The event carries the first button's fun alone, without its args; other buttons and the box's
// own fun are not passed on.
void C_Alert::showInShell(const String& title, const String& content, const Value& btns) const
{
    _gameModel->clearWait();
    const Value& strings = _gameModel->strings;
    MainEvent error(MainEvent::EVENT_NET_ERROR, false, false,
        Value::record(
            { { "fun", btns[0]["fun"] }, { "title", title.empty() ? strings[kNetworkTitle] : Value(title) },
                { "content", content.empty() ? strings[kNetworkText] : Value(content) } }));
    NativeLayer::instance().root().raise(error);
}

void C_Alert::addButtons(const Value& btns)
{
    // One gap more than there are buttons: in a box 600 wide, two buttons are centred on 200 and
    // 400, so the first starts at 137.5.
    const double step = width() / (btns.size() + 1);
    for (int i = 0; i < btns.size(); ++i) {
        const Value record = btns[i];
        const String text = record["text"].toText();
        const auto button
            = Tools::getButton(text.empty() ? msg(i == 0 ? kConfirm : kCancel) : text, C_Button::NORMAL1);
        addChild(button);
        button->setWidth(kButtonWidth);
        button->setPosition((i + 1) * step - kButtonWidth / 2, height() - button->height() - kButtonMargin);
        button->on("triggered", { this, [this, record](Event&) { pressed(record); } });
        ignoreSecondTap(*button);
    }
}

void C_Alert::pressed(const Value& button)
{
    // Only the first press counts; another one would run the callbacks and move the guide a second
    // time.
    if (std::exchange(m_isAnswered, true))
        return;
    // The lambda holds copies of the record and of m_fun, so it needs nothing from the box when it
    // runs. The button's own fun comes before the common one.
    ViewManager::instance().closeAlert([button, fun = m_fun] {
        std::vector<Value> arguments;
        for (const Value& argument : button["args"].items())
            arguments.push_back(argument);
        button["fun"].call(arguments);
        fun.call();
    });
    if (!isSystem && _guideModel && _guideModel->guide && _guideModel->guide->id != kGuideOfItsOwn)
        _guideModel->nextGuide();
}

void C_Alert::alert_Click(Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*_bg, TouchPhase::Ended);
    if (touch && !touch->isBrokenOff)
        ViewManager::instance().closeAlert([fun = m_fun] { fun.call(); });
}

// While the box grows and shrinks, what blocks the screen keeps its size.

void C_Alert::setScaleX(double scale)
{
    PanelBase::setScaleX(scale);
    // A scale of 0.5 gives the mask 2, and the two cancel out. At 0 the mask keeps its last scale,
    // as there is nothing to divide by.
    if (_mask && scale != 0)
        _mask->setScaleX(1 / scale);
}

void C_Alert::setScaleY(double scale)
{
    PanelBase::setScaleY(scale);
    if (_mask && scale != 0)
        _mask->setScaleY(1 / scale);
}
