/*
 * Puts the login screen on the loading sprite and takes it down again. initGame swaps the loading
 * bar for the login controls and sends init_login; their handlers turn touches into panels or into
 * actions for the central command. showAgree leads through the agreement to the notice or the
 * login check, and with the check come the comments layer and the animated effects. clearGame
 * removes the parts of both screens and calls off the particles still to come.
 */
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/EffectManager.h"
#include "game/manager/SkeletonManager.h"
#include "game/manager/SoundManager.h"
#include "game/pf/PlatformFactory.h"
#include "game/utils/BuiltInTextures.h"
#include "game/utils/Config.h"
#include "game/utils/LocalStore.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_HtmlText.h"
#include "game/view/layer/barrage/BarrageLayer.h"
#include "game/view/layer/barrage/BarrageManager.h"
#include "game/view/layer/game/Game.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/chat/socket/Server.h"
#include "platform/display/Image.h"
#include "platform/display/Slices.h"
#include "platform/native/NativeLayer.h"
#include "platform/skeleton/SkeletonClock.h"
#include "shell/ConfigSys.h"

namespace {

constexpr int kEnterText = 20009, kAccountText = 20011, kAgreementText = 20231, kHintText = 20819,
              kNewPlayerZoneText = 30274;
constexpr int kAgreementSwitch = 106, kNoticeSwitch = 107;

constexpr int kFont = 25, kSmallHintFont = 22;
constexpr uint32_t kInk = 0x030205, kWhite = 0xFFFFFF, kHintColor = 0xCCCBC6, kEnterColor = 0x982E0A;
constexpr double kLogoFadeSeconds = 0.5, kParticlesAfterSeconds = 0.5;

constexpr Point kAccountSize { 165, 39 };
constexpr double kAccountTop = 15;
constexpr Point kAgreementPlace { 20, 10 }, kAgreementArea { 180, 80 };
constexpr double kZoneFromBottom = 260, kZoneHeight = 70, kZoneTextWidth = 520, kZonePadding = 80;
constexpr Point kEnterSize { 200, 75 };
constexpr double kEnterGap = 10;
constexpr double kEffectRise = 1.5;

// Decoded while the player looks at the login screen.
constexpr const char* kCityPictures[] { Config::UI_MAIN_BG, Config::UI_MAIN_FG, Config::UI_MAIN_LG,
    Config::UI_MAIN_MG, Config::UI_MAIN_TG, Config::UI_MAIN_MASK };

constexpr int kLineMax = 1000; // The zone stands on one line.

// The third colour of a set is that of text in [ ].
String bracketed(const String& zone)
{
    // A round bracket is looked for first, a curly one if there is none: S5(new) becomes
    // [S5](new).
    size_t end = zone.find('(');
    if (end == String::npos)
        end = zone.find('{');
    return end == String::npos ? "[" + zone : "[" + zone.substr(0, end) + "]" + zone.substr(end);
}

// Each member is null before its object is cleared, so code that runs during the clearing no
// longer finds it. A member that is null already, like m_account without a channel, is passed on
// as null.
template <class... Parts> void drop(Ref<Parts>&... parts)
{
    (Tools::clearDisplayObject(std::exchange(parts, nullptr)), ...);
}

}

// The background, the version and the review button stay from the loading screen, and the logo
// fades. Older login parts are dropped along with the bar, so that a second run does not leave two
// of each.
void Game::initGame()
{
    SkeletonClock::global().clear();
    drop(m_percent, m_barFrame, m_barFill, m_tip, m_tipPlate, m_loginEffect, m_loginParticles, m_account,
        m_agreement, m_zoneBar, m_zone, m_enter);
    if (m_logoImage)
        Tween::to(*m_logoImage, kLogoFadeSeconds, { { "alpha", 0 } },
            { .onComplete = { this, [this] { drop(m_logoImage); } } });

    addAccountButton();
    addAgreementLink();
    addZoneBar();
    addEnterButton();
    EffectManager::instance().tweenAppear(m_enter.get());
    EffectManager::instance().tweenAppear(m_zone.get());

    m_game->addWait("init_login");
    send("init_login");
    m_game->clearBitmap();
    SkeletonManager::instance().clearDargon();
    for (const char* picture : kCityPictures)
        loadBuiltInTexture(picture, {});
}

// Without a channel, or with one whose isChangeId is off, m_account stays null.
void Game::addAccountButton()
{
    const auto channel = PlatformFactory::instance().getExtension();
    if (!channel || !channel->isChangeId)
        return;
    m_account = Tools::getButton(msg(kAccountText), Config::UI_BG_CHANGEID);
    m_account->setFontSize(kFont);
    m_account->setWidth(kAccountSize.x);
    m_account->setHeight(kAccountSize.y);
    m_account->textOffset(2, 1);
    m_account->setPosition(m_game->stageWidth - kAccountSize.x, kAccountTop);
    m_account->on("triggered", [](Event&) {
        if (const auto adapter = PlatformFactory::instance().getExtension())
            adapter->callChangeId([] { showPanel("PanelLogin"); });
    });
    _loading->addChild(m_account);
}

void Game::addAgreementLink()
{
    // While this switch is off, showAgree takes the agreement as accepted.
    if (!m_user->getUnlock(kAgreementSwitch))
        return;
    m_agreement = make<C_TextField>(
        msg(kAgreementText), C_TextField::kEstimated, C_TextField::kEstimated, kFont, kWhite);
    m_agreement->setPosition(kAgreementPlace.x, kAgreementPlace.y);
    m_agreement->setUnderline(true);
    m_agreement->addClickRect(kAgreementArea.x, kAgreementArea.y);
    m_agreement->on("triggered", [](Event&) {
        announce(MainEvent::SHOW_WEB, Value::record({ { "address", Config::ADDRESS_AGREE } }));
    });
    _loading->addChild(m_agreement);
    m_agreement->filterColor(kInk);
}

void Game::addZoneBar()
{
    // On a stage 1136 high the top is 876; addEnterButton works from the same line and gets 876 +
    // 70 + 10 = 956.
    const double top = m_game->stageHeight - kZoneFromBottom;
    m_zoneBar = Tools::getThreeSliceImage("ui_bg_0002", 50, 100);
    m_zoneBar->setHeight(kZoneHeight);
    m_zoneBar->setTouchable(true);
    m_zoneBar->setPosition((m_game->stageWidth - m_zoneBar->width()) / 2, top);
    m_zoneBar->on(TouchEvent::kType, this, &Game::zoneTouched);
    _loading->addChild(m_zoneBar);

    m_zone = make<C_HtmlText>("", kZoneTextWidth, kZoneHeight, kFont, kInk, "center", "center");
    m_zone->setPosition((m_game->stageWidth - kZoneTextWidth) / 2, top);
    m_zone->name = "zone";
    _loading->addChild(m_zone);
}

void Game::zoneTouched(Event& event)
{
    // Acts on a touch that ends, not on its start, and not on one that was broken off.
    const auto touch = static_cast<TouchEvent&>(event).touch(*m_zoneBar, TouchPhase::Ended);
    if (touch && !touch->isBrokenOff)
        showPanel("PanelServiceList");
}

void Game::addEnterButton()
{
    m_enter = Tools::getButton(msg(kEnterText), C_Button::NORMAL3);
    m_enter->setFontColor(kEnterColor);
    m_enter->setFontSize(kFont);
    m_enter->setWidth(kEnterSize.x);
    m_enter->setHeight(kEnterSize.y);
    m_enter->setPosition((m_game->stageWidth - kEnterSize.x) / 2,
        m_game->stageHeight - kZoneFromBottom + kZoneHeight + kEnterGap);
    m_enter->on("triggered", { this, [this](Event&) { send("login"); } });
    _loading->addChild(m_enter);
}

// m_zone and m_zoneBar are made and dropped together, so one check covers both. Without the login
// screen the channel is not told of the zone either.
void Game::update_ServerName(const String& text)
{
    if (!m_zone)
        return;
    // No stored zone marks a new player, who gets a text of their own around the zone and the
    // larger hint.
    const bool isNew = LocalStore::getString(LocalStore::ZONE, false).empty();
    const String zone = bracketed(text);
    const String shown = isNew ? msg(kNewPlayerZoneText, { zone }) : zone;
    m_zone->setText(Tools::formatColor(shown, Config::COLOR_SERVERNAME, kFont, kLineMax) + "   "
        + Tools::formatFontColor(msg(kHintText), kHintColor, isNew ? kFont : kSmallHintFont));
    // The width has to be set before the bar is centred by it: a text 300 wide gives 380, and on a
    // stage of 640 the bar then starts at 130.
    m_zoneBar->setWidth(m_zone->textBounds().width + kZonePadding);
    m_zoneBar->setX((m_game->stageWidth - m_zoneBar->width()) / 2);

    if (const auto channel = PlatformFactory::instance().getExtension())
        channel->setData(Value::list({ 2, "1", m_game->getZoneNameByNumber(m_user->zone, false), m_user->zone,
            m_user->name, m_user->lv }));
}

// The data of the message is not used; the zone is read from ModelUser, which must hold the new
// one by then.
void Game::zoneChanged(const Value&)
{
    update_ServerName(m_game->getZoneNameByNumber(m_user->zone, false, true));
}

// Each call takes one step. An agreement that is still open is shown and sets isAgree. Once it is
// accepted, or with its switch off, a set isAgree is cleared and leads to the notice or, with the
// notice switched off, to the login check. If isAgree is clear by then, the call opens no page and
// sends no check.
void Game::showAgree()
{
    const auto show = [](const char* address) {
        announce(MainEvent::SHOW_WEB, Value::record({ { "address", address } }));
    };
    const bool isAccepted = !m_user->getUnlock(kAgreementSwitch) || m_game->getAgreement() == "agree";
    if (!isAccepted) {
        m_game->isAgree = true;
        show(Config::ADDRESS_AGREE);
    } else if (std::exchange(m_game->isAgree, false)) {
        if (m_user->getUnlock(kNoticeSwitch)) {
            show(Config::ADDRESS_NOTICE);
        } else {
            send("check_login");
            initBarrageLayer();
            addDragonFlash();
        }
    }
    if (!SoundManager::instance().isMusic())
        NativeLayer::instance().root().raise(ConfigSys::EVENT_SOUND_STOP);
}

void Game::addDragonFlash()
{
    drop(m_loginEffect);
    m_loginEffect = EffectManager::instance().addEffectOne(Value::record(
        { { "id", "login" }, { "rid", "index" }, { "loop", -2 }, { "x", m_game->stageWidth / 2 },
            { "y", m_game->stageHeight / 2 - kEffectRise }, { "par", _loading } }));
    // A second call within the half second would otherwise leave two particle calls waiting.
    if (m_particlesLater)
        m_particlesLater->cancel();
    m_particlesLater
        = delayedCall(kParticlesAfterSeconds, { this, &Game::addLoginParticles }, { .owner = this });
}

void Game::addLoginParticles()
{
    drop(m_loginParticles);
    const Value record = EffectManager::instance().getAttrs("login");
    if (!record.isRecord())
        return;
    record.set("par", _loading);
    m_loginParticles = EffectManager::instance().addEffectOne(record);
    // Both must be children of the loading sprite before their indexes there mean anything. The
    // particles take the index of the flash and so lie behind it.
    if (m_loginParticles && m_loginParticles->parent() == _loading.get() && m_loginEffect
        && m_loginEffect->parent() == _loading.get())
        _loading->setChildIndex(*m_loginParticles, _loading->childIndex(*m_loginEffect));
}

// clearGame leaves this layer alone, so the check keeps a second login from adding another.
void Game::initBarrageLayer()
{
    if (_barrageLayer)
        return;
    _barrageLayer = make<BarrageLayer>();
    addChild(_barrageLayer);
    BarrageManager::instance().init(_barrageLayer->_barrageContainer);
}

void Game::clearGame()
{
    Server::getInstance().closeGameServer();
    // Otherwise addLoginParticles could still put its effect on the loading sprite after the
    // screen is gone.
    if (m_particlesLater)
        m_particlesLater->cancel();
    drop(m_background, m_logoImage, m_version, m_percent, m_barFrame, m_barFill, m_tip, m_tipPlate, m_enter,
        m_account, m_zoneBar, m_zone, m_agreement, m_loginEffect, m_loginParticles, m_review);
}
