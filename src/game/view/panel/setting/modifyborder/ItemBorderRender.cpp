/*
 * Draws one border entry: a title and, if there is a picture, the border with a mask, perhaps a
 * lock, and a tap area over it. A tap announces the border for CommandModifyBorder to pick up; on
 * a locked one it only tells the player why.
 */
#include "game/view/panel/setting/modifyborder/ItemBorderRender.h"

#include "game/base/PanelBase.h"
#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/SoundManager.h"
#include "game/utils/Config.h"
#include "game/view/control/Place.h"

namespace {

constexpr int kArenaLockedText = 20781, kLockedText = 20308;

constexpr double kWidth = 420, kTitleHeight = 60;
constexpr Rect kPicture { 148, 62, 124, 124 };
constexpr double kLockInset = 22;

}

double ItemBorderRender::width() const { return kWidth; }
// With a picture the item reaches to 62 + 124 = 186, without one it is the 60 of the title.
double ItemBorderRender::height() const { return data().has("border") ? kPicture.bottom() : kTitleHeight; }

void ItemBorderRender::init()
{
    const auto title
        = PanelBase::getTitle(data()["txt"].toText(), 1, 0, Config::COLOR_WHITE, /*isCenter*/ true);
    title->setPosition(kWidth / 2, kTitleHeight / 2);
    addChild(title);
    if (!data().has("border"))
        return;
    const Point middle { kWidth / 2, kPicture.y + kPicture.height / 2 };
    Place::picture(*this, data()["border"].toText(), middle);
    Place::picture(*this, Config::UI_BG_HEADMASK, middle);
    // The lock sits 22 in from the lower right corner, at 250, 164.
    if (data()["islock"])
        Place::picture(
            *this, "ui_bg_setting_0006", { kPicture.right() - kLockInset, kPicture.bottom() - kLockInset });
    Place::tapArea(*this, kPicture, { this, &ItemBorderRender::tapped })->name = data()["type"].toText();
}

void ItemBorderRender::tapped()
{
    SoundManager::instance().clickSound();
    // The type picks the message: "pvp" has its own, other locked borders share one.
    if (data()["islock"])
        toast(data()["type"] == "pvp" ? kArenaLockedText : kLockedText);
    else
        announce(MainEvent::SETTING_ITEMBORDER_CLICK, data()["border"]);
}
