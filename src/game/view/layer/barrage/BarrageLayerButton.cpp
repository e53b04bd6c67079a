/*
 * Lets the player drag, tap and park the button at the side of the screen. barrageClickHandler()
 * turns a touch into a drag, which ends at the nearer side and stores the place, or a tap, which
 * opens or closes the bar. m_press carries the touch from phase to phase, while m_isRight and
 * m_isTucked tell how the button rests. At rest it counts idle seconds on the ticker and then
 * slides mostly out of sight; a new press ends the count.
 */
#include "game/view/layer/barrage/BarrageLayer.h"

#include "game/base/Shorthand.h"
#include "game/manager/TimeManager.h"
#include "game/utils/LocalStore.h"
#include "game/view/control/C_Button.h"
#include "game/view/layer/barrage/BarrageManager.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/display/Touch.h"

namespace {

constexpr std::string_view kTick = "barrageLayer_timetick";
constexpr const char* kNoChannelText = "此处不可发送弹幕";

constexpr double kLeastDrag = 6; // Across and down together.
constexpr double kOverEdge = 5, kTuckedPart = 0.6;
constexpr double kTuckSeconds = 0.05, kSnapSecondsPerUnit = 0.3 / 320;

}

double BarrageLayer::rightEdge() const { return gameModel().stageWidth - _barrageBtn->width(); }

// Only the side and the height of the place count. With a right edge of 560, an x of 300 lies past
// 280, so the button goes to 565.
void BarrageLayer::placeButton(Point place)
{
    m_isRight = place.x > rightEdge() / 2;
    m_isTucked = false;
    _barrageBtn->setPosition(m_isRight ? rightEdge() + kOverEdge : -kOverEdge, place.y);
    enterWaiting();
}

void BarrageLayer::barrageClickHandler(Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*_barrageBtn);
    // A press during a move is refused, and its later phases then end at the check of m_press.
    if (touch && touch->phase == TouchPhase::Began && !m_move) {
        exitWaiting();
        m_press = Press { touch->global, { _barrageBtn->x(), _barrageBtn->y() } };
    }
    if (!touch || !m_press)
        return;
    if (touch->phase == TouchPhase::Moved && !m_isOpen)
        dragButton({ touch->global.x - m_press->finger.x, touch->global.y - m_press->finger.y });
    if (touch->phase != TouchPhase::Ended)
        return;
    const Point start = std::exchange(m_press, std::nullopt)->button;
    // Measured by the button's own way, so a finger that moves while the button stays held at its
    // limits still taps.
    if (std::abs(_barrageBtn->x() - start.x) + std::abs(_barrageBtn->y() - start.y) >= kLeastDrag)
        dragEnd();
    else if (!touch->isBrokenOff)
        buttonTapped();
    else if (!m_isOpen)
        enterWaiting();
}

// It stands partly outside its area, so it only starts to follow a finger that surely drags.
void BarrageLayer::dragButton(Point way)
{
    m_press->isDrag = m_press->isDrag || std::abs(way.x) + std::abs(way.y) >= kLeastDrag;
    if (!m_press->isDrag)
        return;
    const Value margins = gameModel().cfg_barrage["barrage_btn_dragRect"];
    const double top = margins[0].toNumber(0);
    const double bottom = gameModel().stageHeight - _barrageBtn->height() - margins[1].toNumber(0);
    // The inner max keeps the bounds in order when the margins leave no room, as clamp needs.
    _barrageBtn->setPosition(std::clamp(m_press->button.x + way.x, 0.0, rightEdge()),
        std::clamp(m_press->button.y + way.y, top, std::max(top, bottom)));
}

void BarrageLayer::buttonTapped()
{
    if (!_barrageBtn->getEnabled()) {
        BarrageManager::instance().showText(kNoChannelText);
        enterWaiting();
    } else if (std::exchange(m_isTucked, false)) {
        enterWaiting(); // The channel may close before the bar opens.
        showMoveTween(*_barrageBtn, kTuckSeconds, { m_isRight ? rightEdge() : 0, _barrageBtn->y() },
            { this, [this] { setOpen(true); } });
    } else {
        setOpen(!m_isOpen);
    }
}

void BarrageLayer::dragEnd()
{
    const double middle = _barrageBtn->x() + _barrageBtn->width() / 2,
                 toRight = gameModel().stageWidth - middle;
    m_isRight = middle > toRight;
    m_isTucked = false;
    // The time grows with the way: a middle 160 units from its side takes 0.15 seconds.
    showMoveTween(*_barrageBtn, kSnapSecondsPerUnit * std::min(middle, toRight),
        { m_isRight ? rightEdge() + kOverEdge : -kOverEdge, _barrageBtn->y() },
        { this, &BarrageLayer::snapped });
}

void BarrageLayer::snapped()
{
    LocalStore::setObject(kPlaceKey, Value::record({ { "x", _barrageBtn->x() }, { "y", _barrageBtn->y() } }));
    enterWaiting();
}

// Left alone, the button tucks itself behind the edge.

void BarrageLayer::enterWaiting()
{
    // Drops the old start and tick, so waiting always begins at zero.
    exitWaiting();
    TimeManager::instance().registerTick(kTick, { this, &BarrageLayer::waitTick });
}

void BarrageLayer::exitWaiting()
{
    m_waitsSince.reset();
    TimeManager::instance().unregister(kTick);
}

void BarrageLayer::waitTick(int seconds)
{
    // The first tick gives the start. With a wait of 5 and a start at 100, the button tucks at
    // 106, not at 105.
    if (!m_waitsSince)
        m_waitsSince = seconds;
    if (seconds - *m_waitsSince > gameModel().cfg_barrage["barrage_wait_time"].toInt())
        ShowMin();
}

void BarrageLayer::ShowMin()
{
    exitWaiting();
    m_isTucked = true;
    // Of a button 80 wide, 48 units hide and 32 stay within reach.
    const double hidden = kTuckedPart * _barrageBtn->width();
    showMoveTween(
        *_barrageBtn, kTuckSeconds, { m_isRight ? rightEdge() + hidden : -hidden, _barrageBtn->y() });
}
