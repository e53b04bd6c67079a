/*
 * Covers the game with a small box while answers are awaited, and gives up when the wait list has
 * stayed the same for a minute. init builds the box, fades it in, starts the timer and only then
 * listens for updates. The timer does not close the panel: it empties the model's list, which
 * decides about the panel.
 */
#include "game/view/panel/wait/PanelWait.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/app/Loop.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"

namespace {

const bool isRegistered = registerPanel<PanelWait>("PanelWait", { .hasNoMask = true });

constexpr int kWaitText = 20338;
constexpr double kLongestMs = 60'000; // Since the last change of the wait list.
constexpr double kFadeSeconds = 0.3;
constexpr double kWidth = 400, kHeight = 90;
constexpr double kEffectX = 75;
constexpr int kForEver = -1;

}

PanelWait::PanelWait() = default;
PanelWait::~PanelWait() = default;

void PanelWait::init()
{
    initScreen();
    m_box = make<Container>();
    m_box->setTouchable(false);
    m_box->setPosition((width() - kWidth) / 2, (height() - kHeight) / 2);
    addChild(m_box);

    const auto plate = Tools::getImage(Config::UI_BG_TEXT);
    plate->setWidth(kWidth);
    plate->setHeight(kHeight);
    m_box->addChild(plate);
    // Not from the effect table: the first wait is for the server's tables.
    Place::uiEffect(*m_box, "loading", { kEffectX, kHeight / 2 }, Value::record({ { "loop", kForEver } }));
    m_text = make<C_TextField>("", kWidth, kHeight, 25, 0xFFFFFF, "center", "center");
    m_box->addChild(m_text);
    showText();

    m_box->setAlpha(0);
    Tween::to(*m_box, kFadeSeconds, { { "alpha", 1 } });
    startTimer();
    DispatchManager::instance().registerListener(MainEvent::UPDATE_WAIT, this, &PanelWait::update);
}

void PanelWait::clear()
{
    // Listener, timer and tween all refer to this panel or its box, so they end before the base
    // class clears the rest.
    DispatchManager::instance().unregisterListener(MainEvent::UPDATE_WAIT, this, &PanelWait::update);
    if (m_timer)
        m_timer->cancel();
    if (m_box)
        removeTweensOf(*m_box);
    PanelBase::clear();
}

void PanelWait::update(const Value&)
{
    // An equal list leaves the timer running: announced again at 50 s it still ends at 60 s,
    // whereas a changed list at 50 s moves the end to 110 s.
    if (_gameModel->waiting != m_seen) // Background calls announce the list too.
        startTimer();
    showText();
}

void PanelWait::showText()
{
    // Looked up again at each update, so the fixed word gives way as soon as there is a message.
    const String text = msg(kWaitText);
    m_text->setText(text.empty() ? "loading" : text);
}

void PanelWait::startTimer()
{
    m_seen = _gameModel->waiting;
    if (m_timer)
        m_timer->cancel();
    m_timer = Timer::once(kLongestMs, { this, [game = _gameModel] { game->clearWait(); } });
}
