#include "game/view/panel/web/PanelWebPay.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/view/control/C_NativeWebView.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"

namespace {

const bool isRegistered = registerPanel<PanelWebPay>("PanelWebPay");

constexpr std::string_view kReturnMarker = "return_game=1";
constexpr Point kSize { 600, 800 };
constexpr Rect kWayBack { 504, -70, 96, 66 };
constexpr double kLongestWaitSeconds = 60; // Like that for any other answer.

}

PanelWebPay::PanelWebPay() = default;
PanelWebPay::~PanelWebPay() = default;

void PanelWebPay::init()
{
    initPop({ .w = kSize.x, .h = kSize.y });
    _close->setVisible(
        false); // A pop-up without one closes at a tap beside it, and nothing would be credited.
    m_wayBack = Place::button(*this, "", Config::UI_BG_BACK, kWayBack, { this, &PanelWebPay::comeBack });
    m_wayBack->name = "close";
    m_wayBack->setVisible(false);
    delayedCall(kLongestWaitSeconds, [this] { m_wayBack->setVisible(true); }, { .owner = m_wayBack.get() });
    const Point origin = getOriginPoint();
    m_view = make<C_NativeWebView>(_gameModel->webView, Rect { origin.x, origin.y, kSize.x, kSize.y },
        Callback<void()>(this, &PanelWebPay::loaded), Callback<void()>(this, &PanelWebPay::locationChanged));
}

void PanelWebPay::clear()
{
    if (const auto view = std::exchange(m_view, nullptr))
        view->clear();
    PanelBase::clear();
}

// From here on the site leads back. The system's browser cannot tell when the player is done.
void PanelWebPay::loaded()
{
    removeTweensOf(*m_wayBack);
    m_wayBack->setVisible(m_view->needsBrowser());
}

void PanelWebPay::locationChanged()
{
    if (m_view && m_view->location().find(kReturnMarker) != String::npos)
        comeBack();
}

void PanelWebPay::comeBack()
{
    if (std::exchange(m_isBack, true))
        return;
    const Ref<PanelWebPay> self(this);
    std::exchange(m_view, nullptr)->clear(); // At once: what the site does next no longer matters.
    closePanel(className());
    announce(MainEvent::PAY_GETCOIN);
}
