/*
 * Shows what today's check-in pays, taking the day from ModelSign's table by the record's month
 * and position. A day with a VIP level gets a taller window with a second row for the doubled
 * reward, unless isVipAward says that the second reward is itself on show. Heroes are also passed
 * to ModelOpenAward and announced, so that they get their own display. Closing clears isVipAward
 * for the next opening.
 */
#include "game/view/panel/sign/PanelSignInfo.h"

#include "game/base/Shorthand.h"
#include "game/data/DuplicateHero.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Cells.h"
#include "game/view/control/ItemReward.h"
#include "game/view/control/Place.h"
#include "game/view/control/Rewards.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/openaward/ModelOpenAward.h"
#include "game/view/panel/sign/ModelSign.h"

namespace {

const bool isRegistered = registerPanel<PanelSignInfo>("PanelSignInfo");

constexpr int kTitleText = 20818, kConfirmText = 20045, kDoublePaidText = 30130, kDoubleOfferText = 30042;
constexpr double kWidth = 570, kHeight = 389, kDoubleHeight = 520;
constexpr Rect kPlateGrid { 65, 55, 20, 20 };
constexpr Rect kTitle { 0, 22, kWidth, 40 }, kDoubleLine { 0, 222, kWidth, 40 };
constexpr double kOnlyCellY = 120, kFirstCellY = 84, kSecondCellY = 276, kCellPitch = 120;
constexpr Point kButton { 135, 66 };
constexpr double kButtonMargin = 24;

// What a hero brings who is there already.
Reward asFragments(const String& hero)
{
    // The pair is unpacked first and rebuilt as a Reward, the type addCell takes.
    const auto [id, count] = fragmentsForDuplicate(hero);
    return { id, count };
}

void showHero(const String& hero)
{
    ModelOpenAward& showcase = model<ModelOpenAward>();
    // Both fields must be set before the announcement, so that whoever answers it finds this hero.
    // isHas tells whether the hero was owned before this reward.
    showcase.currentAvatar = hero;
    showcase.isHas = userModel().avatars.has(hero);
    announce(MainEvent::SHOW_AVATAR);
}

}

void PanelSignInfo::init()
{
    const ModelSign& sign = model<ModelSign>();
    const Value day = sign.cfg_check_in[sign.new_info_check["m"]][ModelSign::todayOf(sign.new_info_check)];
    // Zero means a single row, and is forced when the second reward is on show.
    const int vip = sign.isVipAward ? 0 : day["vip_double"].toInt();
    initPop({ .w = kWidth,
        .h = vip > 0 ? kDoubleHeight : kHeight,
        .source = Config::UI_BG_GUIDE1,
        .rect = kPlateGrid });
    _close->setVisible(false);
    const auto light = Place::group(*this, { kWidth / 2, 0 });
    // The light is added after the window's background, so it is moved to the back.
    setChildIndex(*light, 0);
    Place::effect(*light, "reward", {});
    Place::effect(*light, Config::SOUND_REWARD, {});
    Place::label(*this, msg(kTitleText), kTitle, { .color = 0x030205, .align = "center" });
    Place::button(*this, msg(kConfirmText), C_Button::NORMAL1,
        { (kWidth - kButton.x) / 2, height() - kButton.y - kButtonMargin, kButton.x, kButton.y },
        [] { closePanel("PanelSignInfo"); })
        ->name
        = "close";
    if (vip > 0) {
        Place::label(*this, msg(userModel().vip_Lv >= vip ? kDoublePaidText : kDoubleOfferText, { vip }),
            kDoubleLine, { .color = Config::COLOR_EC3737, .align = "center", .isBold = true });
    }

    // x is the middle of a cell, and the row is centred: one reward sits at 285, two at 225 and
    // 345.
    double x = (kWidth - (day["reward"].size() - 1) * kCellPitch) / 2;
    for (const auto& [id, count] : day["reward"].entries()) {
        const Reward reward { id.toText(), count.toInt() };
        const bool isHero = _gameModel->cfg_Avatar.has(id);
        const Reward again = isHero ? asFragments(reward.id) : reward;
        // A hero the player owns is shown as fragments. For a new one the first row shows the hero
        // and the second row fragments, because by then the first reward has brought the hero.
        // Other rewards are the same in both rows.
        addCell(userModel().avatars.has(id) ? again : reward, { x, vip > 0 ? kFirstCellY : kOnlyCellY });
        if (vip > 0)
            addCell(again, { x, kSecondCellY });
        if (isHero)
            showHero(reward.id);
        x += kCellPitch;
    }
}

void PanelSignInfo::addCell(const Reward& reward, Point top)
{
    const auto cell = placeCell<ItemReward>(*this,
        Value::record({ { "id", reward.id }, { "count", reward.count },
            { "index", Tools::getCostIndex(reward.id) }, { "style", ItemReward::kNameBelow } }));
    // The cell's width is known once it is placed, so it is centred on top.x afterwards.
    cell->setPosition(top.x - cell->width() / 2, top.y);
}

void PanelSignInfo::clear()
{
    // The model may be gone already when the panel closes. A flag left set would hide the second
    // row next time.
    if (const auto sign = findModel<ModelSign>())
        sign->isVipAward = false;
    PanelBase::clear();
}
