/*
 * Builds the notice of a new VIP level: the old badge, an arrow picture and the larger new badge,
 * then two tip lines and a button. Both levels are read from the user model when the panel opens.
 * The button closes the notice and leads to the pay panel, whether that is already open or not.
 */
#include "game/view/panel/roleinfo/PanelVipLevelUp.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"

namespace {

const bool isRegistered = registerPanel<PanelVipLevelUp>("PanelVipLevelUp");

constexpr int kTipTexts[] { 20954, 20955 };
constexpr int kBenefitsText = 20779;
constexpr int kVipPage = 1;

constexpr double kHeight = 415;
constexpr double kBadgesY = 96, kOldX = 112, kNewX = 338, kOldScale = 1.5, kNewScale = 1.7;
constexpr Rect kFirstTip { 45, 144, 360, 54 }, kButton { 130, 274, 190, 68 };
constexpr double kTipGap = 8, kTipIconX = 80;

}

void PanelVipLevelUp::init()
{
    initNotice(Config::UI_BM_VIPLEVELUP, kHeight);
    addBadge(userModel().vip_lv_old, kOldX, kOldScale);
    Place::picture(*this, Config::UI_BG_UP0, { kWidth / 2, kBadgesY });
    addBadge(userModel().vip_Lv, kNewX, kNewScale);

    // The same rectangle moves down for each tip: the first starts at 144, the second at 144 + 54
    // + 8 = 206.
    Rect tip = kFirstTip;
    for (const int text : kTipTexts) {
        Place::stretched(*this, Config::UI_BG_VIPUP, tip);
        Place::picture(*this, Config::UI_BG_NEW2, { kTipIconX, tip.y + tip.height / 2 });
        Place::label(*this, msg(text), tip, { .size = 23, .color = Config::COLOR_GOLD, .align = "center" });
        tip.y += tip.height + kTipGap;
    }
    Place::button(
        *this, msg(kBenefitsText), C_Button::NORMAL3, kButton, { this, &PanelVipLevelUp::showBenefits })
        ->setFontColor(Config::COLOR_5D2800);
    Place::effectFrom(*Place::group(*this), Config::EFFECT_VIP_UP);
}

void PanelVipLevelUp::addBadge(int level, double x, double scale)
{
    const auto badge = Tools::getVipIcon(level);
    // A level may have no icon; its place then stays empty.
    if (!badge)
        return;
    Tools::setPivotCenter(*badge);
    badge->setScale(scale);
    badge->setPosition(x, kBadgesY);
    addChild(badge);
}

void PanelVipLevelUp::showBenefits()
{
    closePanel(className());
    // An open pay panel is told by event to turn to the benefits. Otherwise the page has to be set
    // before showPanel, so that the new panel finds it when it is built.
    if (ViewManager::instance().exisit("PanelPay")) {
        announce(MainEvent::PAY_SHOW_INFO);
        return;
    }
    _gameModel->isPayIndex = kVipPage;
    showPanel("PanelPay");
}
