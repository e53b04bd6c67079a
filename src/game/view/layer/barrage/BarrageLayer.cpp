/*
 * Runs the comment stream over the screens, with the button that opens the bar for writing.
 * Screens name their type through openEnterBtn() and end it with closeEnterBtn(); checkShow() then
 * fetches comments or stops the stream. setOpen() alone changes m_isOpen, apart from clear(),
 * while m_bar lives on until its closing move is over. Button, bar and knob share one move slot:
 * showMoveTween() finishes the running move before it starts another, and endMove() is the common
 * end for moves that complete and moves that are cut short.
 */
#include "game/view/layer/barrage/BarrageLayer.h"

#include "game/base/Shorthand.h"
#include "game/manager/CommandManager.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Config.h"
#include "game/utils/FilterManager.h"
#include "game/utils/LocalStore.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/layer/barrage/BarrageBar.h"
#include "game/view/layer/barrage/BarrageManager.h"
#include "game/view/layer/barrage/CommandBarrage.h"
#include "game/view/layer/barrage/ServerBarrage.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/display/Slices.h"
#include "platform/display/Touch.h"
#include "platform/display/Tween.h"
#include "platform/text/Markup.h"

namespace {

constexpr std::string_view kColorKey = "barrage_color", kSwitchKey = "barrage_onoff";
constexpr int kBlankText = 21662, kLastColor = 3;

constexpr double kBarLeftX = -5, kBarRightX = 130, kBarAbove = 9, kBarAway = 1600;
constexpr double kFaded = 0.3, kNearLeft = -200, kNearRight = 900; // Moves that end beyond these fade out.
constexpr double kToastAbove = 80; // The native field would shine through it.
constexpr double kKnobSeconds = 0.05;
constexpr double kStreamStartSeconds = 5; // The first batch would replace a comment that came before it.
constexpr Rect kOwnPlateGrid { 30, 10, 50, 10 };

Value setting(std::string_view key) { return gameModel().cfg_barrage[key]; }

}

BarrageLayer::BarrageLayer()
    : _barrageContainer(make<Container>())
{
    // Comments passing over the screen must not take the touches meant for what lies below.
    _barrageContainer->setTouchable(false);
}

BarrageLayer::~BarrageLayer() = default;

bool BarrageLayer::isOffered() { return setting("barrage_on_off").toNumber(0) > 0; }

void BarrageLayer::init()
{
    // Comes before the first ask(), which does nothing without a command.
    CommandManager::instance().regsiter<CommandBarrage, ServerBarrage>(*this);
    addChild(_barrageContainer);
    _barrageBtn = Tools::getButton("", Config::UI_BG_BARRAGE2);
    addChild(_barrageBtn);
    _barrageBtn->name = "comment";
    _barrageBtn->setVisible(isOffered());
    _barrageBtn->on(TouchEvent::kType, this, &BarrageLayer::barrageClickHandler);
    ask(CommandBarrage::CHECK_BARRAGE_SHOW, Value::record());
    readChoices();
}

void BarrageLayer::clear()
{
    exitWaiting();
    // showInput() registered the click, so it is taken back only if the bar is open; a closing bar
    // has already done so.
    if (std::exchange(m_isOpen, false))
        ViewManager::instance().unregisterClick();
    if (m_bar)
        m_bar->removeInput();
    // Dropped without endMove(), whose callback could still add a native field or start the
    // waiting on a layer that is going.
    m_move.reset();
    m_bar = nullptr;
    BarrageManager::instance().reset();
    CommandManager::instance().unregister(*this);
    Component::clear();
}

void BarrageLayer::ask(const char* action, const Value& data)
{
    if (command())
        command()->viewDispatch(action, data);
}

void BarrageLayer::readChoices()
{
    if (!isOffered())
        return;
    endMove(); // It may open the bar.
    setOpen(false);
    const Value stored = LocalStore::getObject(kPlaceKey), first = setting("coordinate");
    // Each axis falls back to the configured place on its own when nothing is stored for it.
    placeButton({ stored["x"].toNumber(first[0].toNumber(0)), stored["y"].toNumber(first[1].toNumber(0)) });
    _selectColorIndex = std::clamp(LocalStore::getObject(kColorKey).toInt(), 0, kLastColor);
    // Without a stored choice the stream is on.
    const bool isOn = LocalStore::getObject(kSwitchKey).toNumber(1) != 0;
    if (std::exchange(m_iconIsOpen, isOn) != isOn)
        checkShow();
}

// The stream

void BarrageLayer::openEnterBtn(const String& type)
{
    if (!isOffered())
        return;
    _type = type;
    _barrageBtn->setEnabled(true);
    // In a fight the button is hidden and the bar closes with it, but the stream is still checked
    // below.
    _barrageBtn->setVisible(type != "fight");
    if (!_barrageBtn->visible())
        setOpen(false);
    checkShow();
}

void BarrageLayer::closeEnterBtn()
{
    // May be called before init() has made the button.
    if (!_barrageBtn || !isOffered())
        return;
    // An empty type also keeps setOpen() from opening the bar.
    _type.clear();
    _barrageBtn->setEnabled(false);
    _barrageBtn->setVisible(true);
    setOpen(false);
    checkShow();
}

void BarrageLayer::checkShow()
{
    _barrageContainer->setVisible(isStreaming());
    if (isStreaming()) {
        ask(CommandBarrage::GET_BARRAGE_MSG, Value::record({ { "type", _type } }));
    } else {
        BarrageManager::instance().stop();
        _barrageContainer->removeChildren(Disposal::Dispose);
    }
}

void BarrageLayer::setIconIsOpen(bool isOn)
{
    m_iconIsOpen = isOn;
    if (m_isOpen) {
        const Point goal = m_bar->knobPlace(isOn);
        // Keeps the knob's speed the same from wherever a drag left it: 27 of the 50 units take
        // 0.05 * 27 / 50 = 0.027 seconds.
        const double way = std::abs(goal.x - m_bar->knob().x());
        showMoveTween(m_bar->knob(), kKnobSeconds * way / BarrageBar::kKnobWay, goal);
        m_bar->showSwitch(isOn);
    }
    checkShow();
    LocalStore::setObject(kSwitchKey, isOn ? 1 : 0);
}

// The bar

void BarrageLayer::setOpen(bool isOpen)
{
    if (isOpen == m_isOpen || (isOpen && _type.empty()))
        return;
    // Finishes a running move while the old state still holds. Reopening during the closing slide
    // thus disposes of the old bar through barClosed() before showInput() makes a new one.
    endMove();
    m_isOpen = isOpen;
    if (isOpen)
        showInput();
    else
        closeInput();
}

void BarrageLayer::showInput()
{
    exitWaiting();
    const double stageWidth = gameModel().stageWidth, y = _barrageBtn->y() - kBarAbove;
    m_bar = make<BarrageBar>(*this, m_isRight ? BarrageBar::Side::Right : BarrageBar::Side::Left);
    // At the button's index, which puts the bar just behind the button.
    addChildAt(m_bar, childIndex(*_barrageBtn));
    m_bar->setPosition(m_isRight ? 2 * stageWidth : -stageWidth, y);
    // The field is added at the end of the slide, as it takes its place on the native layer only
    // once.
    showMoveTween(*m_bar, setting("barrage_btn_opentime").toNumber(0),
        { m_isRight ? kBarRightX : kBarLeftX, y }, { m_bar.get(), &BarrageBar::addInput });
    setSelectColor(_selectColorIndex);
    ViewManager::instance().registerClick({ this, [this] { setOpen(false); } });
}

void BarrageLayer::closeInput()
{
    // The field would stay where it is while the bar slides away.
    m_bar->removeInput();
    const double way = gameModel().stageWidth + kBarAway;
    showMoveTween(*m_bar, setting("barrage_btn_closetime").toNumber(0),
        { m_bar->x() + (m_isRight ? way : -way), m_bar->y() }, { this, &BarrageLayer::barClosed });
    ViewManager::instance().unregisterClick();
}

void BarrageLayer::barClosed()
{
    // m_bar is emptied first, so nothing started from here finds a bar that is gone.
    std::exchange(m_bar, nullptr)->removeFromParent(Disposal::Dispose);
    enterWaiting();
}

void BarrageLayer::setSelectColor(int index)
{
    _selectColorIndex = index;
    LocalStore::setObject(kColorKey, index);
    if (m_bar)
        m_bar->showColor(index);
}

void BarrageLayer::sendClickHandler()
{
    // While the bar slides out it is still there, but its field is not.
    if (!m_isOpen)
        return;
    m_bar->showColorList(false);
    const String text = FilterManager::instance().check(m_bar->typedText());
    if (text.empty()) {
        BarrageManager::instance().showText(msg(kBlankText), 0.5, m_bar->y() - kToastAbove);
        return;
    }
    // Only the line shown here is escaped, as it is drawn as markup; the server gets the filtered
    // text itself.
    const BarrageManager::Line line { escapeMarkup(text),
        static_cast<uint32_t>(setting("barrage_user_color")[_selectColorIndex].toInt()),
        Tools::getNineSliceImage("ui_bg_barrage_0001", kOwnPlateGrid) };
    if (m_iconIsOpen) {
        BarrageManager::instance().addMyBarrage(line);
    } else {
        setIconIsOpen(true);
        // The line is copied into the call, since the bar and its text are gone by then; the owner
        // ties the wait to this layer.
        delayedCall(kStreamStartSeconds, [line] { BarrageManager::instance().addMyBarrage(line); },
            { .owner = this });
    }
    // After the text was read, because closing removes the field.
    setOpen(false);
    ask(CommandBarrage::SAVE_BARRAGE_MSG,
        Value::record({ { "msg", text }, { "type", _type }, { "color", _selectColorIndex } }));
}

// Moves

void BarrageLayer::showMoveTween(Node& node, double seconds, Point goal, Callback<void()> onEnd)
{
    endMove();
    if (m_bar)
        m_bar->showColorList(false);
    // Already there: the callback runs at once, and neither a tween nor a fade starts.
    if (Point { node.x(), node.y() } == goal) {
        onEnd();
        return;
    }
    // A bar going to 130 comes in, from 0.3 to full; one leaving a stage 640 wide from -5 goes to
    // -2245 and fades from full to 0.3.
    const bool comes = goal.x > kNearLeft && goal.x < kNearRight;
    const double alpha = comes ? 1 : kFaded;
    node.setAlpha(comes ? kFaded : 1);
    const auto tween = Tween::to(node, seconds, { { "x", goal.x }, { "y", goal.y }, { "alpha", alpha } },
        { .onComplete = { this, &BarrageLayer::endMove } });
    m_move = Move { tween, Ref<Node>(&node), goal, alpha, std::move(onEnd) };
}

void BarrageLayer::endMove()
{
    // Emptied before the callback, which may start the next move; otherwise that one would be lost
    // or this one ended twice.
    const auto move = std::exchange(m_move, std::nullopt);
    if (!move)
        return;
    move->tween->cancel();
    // When cut short, the node jumps to its goal, so the callback finds it where a completed move
    // would have left it.
    move->node->setPosition(move->goal.x, move->goal.y);
    move->node->setAlpha(move->alpha);
    move->onEnd();
}
