/*
 * Covers the stage with a backdrop and a shade, and lays the player's currencies over them. While
 * the panel stands, MASK_TOPICON takes the currencies away or brings them back, so code that uses
 * m_currencies must expect null. The listener that init registers is taken off again in clear.
 */
#include "game/view/panel/main/PanelMask.h"

#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/PanelTopIcon.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"

namespace {

const bool isRegistered = registerPanel<PanelMask>("PanelMask");

constexpr uint32_t kShade = 0x030205;
constexpr double kShadeAlpha = 0.3;
constexpr double kCurrencyGap = 3;
constexpr Point kCurrencies { 6, 6 }; // At the left: the right corner is for the screens' way back.

}

PanelMask::PanelMask() = default;
PanelMask::~PanelMask() = default;

void PanelMask::init()
{
    const auto backdrop = Tools::getImage(Config::UI_MAIN_MASK);
    backdrop->setWidth(_gameModel->stageWidth);
    backdrop->setHeight(_gameModel->stageHeight);
    backdrop->setBlend("none");
    backdrop->setTouchable(true);
    addChild(backdrop);
    // Added after the backdrop and before the currencies, so the shade darkens the one and not the
    // other.
    addChild(make<Quad>(_gameModel->stageWidth, _gameModel->stageHeight, kShade, kShadeAlpha));
    showCurrencies({});
    DispatchManager::instance().registerListener(MainEvent::MASK_TOPICON, this, &PanelMask::showCurrencies);
}

void PanelMask::clear()
{
    DispatchManager::instance().unregisterListener(MainEvent::MASK_TOPICON, this, &PanelMask::showCurrencies);
    m_currencies = nullptr;
    PanelBase::clear();
}

void PanelMask::setVisible(bool isVisible)
{
    PanelBase::setVisible(isVisible);
    if (!m_currencies)
        return;
    // The icons are refreshed on hiding as well as on showing.
    m_currencies->updateEn();
    m_currencies->updateCoin();
    m_currencies->updateGold();
}

void PanelMask::showCurrencies(const Value& data)
{
    if (data["isDelete"]) {
        Tools::clearDisplayObject(std::exchange(m_currencies, nullptr));
    } else if (!m_currencies) {
        // Made only when absent, so a repeated message to show them adds no second set. After a
        // removal the icons are built from scratch.
        m_currencies = make<PanelTopIcon>(PanelTopIcon::TOPICON_ALL, kCurrencyGap);
        addChild(m_currencies);
        m_currencies->setPosition(kCurrencies.x, kCurrencies.y);
    }
}
