/*
 * Builds a day of the check-in calendar in layers: a button at the bottom, then the reward tiles,
 * the VIP badge, a veil and a pointing hand where something can be claimed. What is drawn depends
 * on the day's index compared with the record in ModelSign, so that record must be set before init
 * runs. A tap announces either a check-in or a wish to see the reward, after storing in ModelSign
 * what goes with it.
 */
#include "game/view/panel/sign/ItemSign.h"

#include "game/base/Shorthand.h"
#include "game/data/EquipData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/ItemCell.h"
#include "game/view/control/Place.h"
#include "game/view/panel/sign/ModelSign.h"
#include "platform/display/Quad.h"
#include "platform/ui/ScrollContainer.h"

#include <numbers>

namespace {

constexpr int kVipText = 30082, kDoubleText = 20644;
constexpr double kTile = ItemCell::kSize, kMargin = (ItemSign::kSize - kTile) / 2;
constexpr Point kMiddle { ItemSign::kSize / 2, ItemSign::kSize / 2 }, kStamp { 70, 78 };
constexpr Rect kHeroCount { 0, 60, 86, 30 }, kVipLine { -40, -17, 80, 18 }, kDoubleLine { -40, -2, 80, 18 };
constexpr Point kBadgeMiddle { 25, 25 };
constexpr double kBadgeTilt = -47 * std::numbers::pi / 180;
constexpr int kBadgeSize = 13, kUnknownSize = 90;
constexpr double kVeilRadius = 10, kGlowScale = 2.5, kHandScale = 0.6;

}

void ItemSign::init()
{
    const Value reward = data()["reward"];
    const auto button = Place::button(
        *this, "", Config::UI_BG_SIGN, { 0, 0, kSize, kSize }, { this, [this] { tapped(); } });
    // A blank cell keeps the button as mere background, and the return below leaves it without a
    // name or tiles.
    button->setTouchable(!reward.isNone());
    if (reward.isNone())
        return;
    button->name = "day_" + data()["index"].toText();

    const State state = this->state();
    // Added before the tiles, so this veil lies behind the reward; those for Claimed and
    // DoublePending are added later and cover it.
    if (state == State::Open)
        addVeil(0xDBBC62, 0.8);
    const auto tiles = Place::group(*this, { kMargin, kMargin });
    // The tiles lie over the button and must let its taps through.
    tiles->setTouchable(false);
    // childCount is read before the new group joins, so the tiles start at x 0, then kTile, and so
    // on.
    for (const auto& [id, count] : reward.entries())
        addTile(*Place::group(*tiles, { tiles->childCount() * kTile, 0 }), id.toText(), count.toInt(), state);
    if (reward.size() > 1) { // Side by side, in the room of one.
        // Two tiles at scale 1/2 are together kTile wide but half as high, so y moves down to keep
        // them centred in the cell.
        tiles->setScale(1.0 / reward.size());
        tiles->setY(kMiddle.y - kTile / reward.size() / 2);
    }
    const int vip = data()["vip_double"].toInt();
    if (vip > 0)
        addVipBadge(vip);

    if (state == State::Claimed) {
        addVeil(0x000000, 0.5);
        Place::picture(*this, Config::UI_BG_SIGNGET, kStamp);
    } else if (state == State::DoublePending) {
        addVeil(0x8E04F7, 0.5);
    }
    // At the second stage the hand appears if the player's VIP level reaches the one the day asks
    // for.
    if (state == State::Open || (state == State::DoublePending && userModel().vip_Lv >= vip)) {
        const auto hand = Place::group(*this, kMiddle);
        hand->name = "hand";
        hand->setTouchable(false);
        hand->setScale(kHandScale);
        Place::effect(*hand, "hand", {});
    }
}

ItemSign::State ItemSign::state() const
{
    const Value record = model<ModelSign>().new_info_check;
    const int index = data()["index"].toInt(), done = record["n"].toInt();
    if (index < done)
        return State::Claimed;
    // Once both parts are done, n includes today: with n 5 and both flags set, index 4 is Claimed
    // and index 5 is tomorrow, so Ahead. With n 4 and had_normal alone, index 4 is DoublePending.
    if (index > done || record["had_vip"])
        return State::Ahead;
    return record["had_normal"] ? State::DoublePending : State::Open;
}

void ItemSign::addTile(Container& place, const String& id, int count, State state)
{
    const int type = EquipData::getType(id);
    // Gold and coin have no equipment type yet do have icons; any other unknown id gets a plain
    // square.
    if (type == EquipConfig::UNDEFINE && id != "gold" && id != "coin") {
        place.addChild(Tools::getQuad(kUnknownSize, kUnknownSize));
        return;
    }
    const bool isHero = type == EquipConfig::AVATAR;
    if (isHero && state != State::Claimed)
        Place::effect(
            place, Config::EFFECT_ITEM11, { kTile / 2, kTile / 2 }, Value::record({ { "sc", kGlowScale } }));
    Tools::getIcon(place, id, count, /*isSmall*/ false, /*isTouch*/ false, /*isStar*/ true);
    if (isHero && count > 1)
        Place::label(
            place, "x" + std::to_string(count), kHeroCount, { .align = "right", .isOutlined = true });
}

void ItemSign::addVipBadge(int level)
{
    addChild(Tools::getImage("ui_bg_signtitle_0000"));
    // Both lines are 80 wide and start at -40, so they turn about their own middle.
    const auto lines = Place::group(*this, kBadgeMiddle);
    lines->setRotation(kBadgeTilt);
    Place::label(*lines, Tools::formatColor(msg(kVipText, { level }), Config::COLOR_W_Y_W_W, kBadgeSize),
        kVipLine, { .size = kBadgeSize, .align = "center", .isMarkup = true, .isBold = true });
    Place::label(*lines, msg(kDoubleText), kDoubleLine, { .size = kBadgeSize, .align = "center" });
}

void ItemSign::addVeil(uint32_t color, double alpha)
{
    const auto veil = Tools::getRoundRect(kSize, kSize, kVeilRadius, color);
    veil->setAlpha(alpha);
    veil->setTouchable(false);
    addChild(veil);
}

void ItemSign::tapped()
{
    if (ScrollContainer::isScrollingAround(*this))
        return;
    ModelSign& sign = model<ModelSign>();
    const Value day = data();
    // With both parts done, todayOf gives the day just finished, so a tap on that Claimed cell
    // still takes this branch.
    if (day["index"] == ModelSign::todayOf(sign.new_info_check)) {
        sign.current_vip = std::max(day["vip_double"].toInt(), 0);
        announce(MainEvent::SIGN_CHECK_IN, day);
        return;
    }
    // Tells PanelSignData to take id and count from the day's reward.
    day.set("issign", true);
    sign.current_giftData = day;
    announce(MainEvent::SIGN_CURRENT_GIFTDATA, Value::record({ { "data", day } }));
}
