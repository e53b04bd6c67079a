/*
 * Draws a hero's stars and, below them, how far the fragments for the next star have come. init
 * builds the fixed parts once and has to run before show or lightUp. show may be called again for
 * any hero: it updates stars and bar and rebuilds what lies on the bar, which is a full sign, a
 * star-up sign with an effect, or the count with a small item cell. lightUp redraws only the stars
 * and plays an effect on the newest one.
 */
#include "game/view/panel/roleinfo/RoleStarBar.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/EquipData.h"
#include "game/data/ModelUser.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Bar.h"
#include "game/view/control/C_Star.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/control/Place.h"
#include "game/view/panel/roleinfo/RoleParts.h"
#include "platform/display/Image.h"

using namespace role;

namespace {

constexpr int kCountText = 30004;
constexpr int kPlaces = 5, kStarGap = 8; // Further stars colour the first places again.
constexpr Point kStars { 5, -3 }, kFirstStar { 20, 12 };
constexpr double kStarPitch = 40;
constexpr Rect kBar { -5, 42, 210, 28 }, kCount { -5, 38, 210, 36 }, kTouchArea { -15, 28, 230, 56 };
constexpr Point kMiddle { kBar.x + kBar.width / 2, kBar.y + kBar.height / 2 };
constexpr Point kCell { -2, 30 };
constexpr double kCellScale = 0.55, kCellShift = 15;
constexpr int kLongCount = 8, kCountSize = 25, kLongCountSize = 23;

// The place of the newest star within its colour: 4 stars give 4, 5 give 5, and 7 give 2 because
// the second colour starts over.
int starsOfTopTier(const AvatarData& hero)
{
    return std::clamp(hero.star > kPlaces ? hero.star - kPlaces : hero.star, 0, kPlaces);
}

}

RoleStarBar::RoleStarBar(Callback<void()> onTap)
    : m_onTap(std::move(onTap))
{
}

RoleStarBar::~RoleStarBar() = default;

void RoleStarBar::init()
{
    m_stars = make<C_Star>(0, kPlaces, kStarGap, "ui_bg_star_0001", "ui_bg_star_0000");
    m_stars->setPosition(kStars.x, kStars.y);
    addChild(m_stars);
    m_bar = make<C_Bar>("ui_bg_rolestarup_0000", "ui_bg_rolestarup_0001");
    m_bar->setPosition(kBar.x, kBar.y);
    addChild(m_bar);
    Place::stretched(*this, "ui_bg_rolestarup_0002", kBar);
    m_label = make<Container>();
    m_label->setTouchable(false);
    addChild(m_label);

    Place::tapArea(*this, kTouchArea, m_onTap)->name = "starBar";
}

void RoleStarBar::show(const AvatarData& hero)
{
    showStars(hero);
    const String fragment = fragmentOf(hero);
    const int held = userModel().getItemCountById(fragment), need = hero.getAvatarFragmentMax();
    // A need of -1 means there is no further star; held is then at least as large and the bar is
    // full. Otherwise 15 of 60 fragments give 0.25, and the lower limit of 1 keeps the divisor
    // from being zero.
    m_bar->percent(held >= need ? 1 : std::max(held, 0) / std::max<double>(need, 1));
    Tools::clearChildren(m_label.get());
    // This case has to come first, because any held count also passes the test against -1.
    if (need == -1) {
        Place::picture(*m_label, Config::UI_BG_ROLESTARFULL, kMiddle);
    } else if (held >= need) {
        Place::effect(*m_label, Config::EFFECT_ROLE_STARUPKEY, kMiddle);
        Place::picture(*m_label, Config::UI_BG_ROLESTARUP, kMiddle);
    } else {
        addCount(fragment, held, need);
    }
}

void RoleStarBar::showStars(const AvatarData& hero)
{
    m_stars->update(std::clamp(hero.star, 0, kPlaces), kPlaces);
    // With 7 stars all five places are lit first, then two of them are given the second skin.
    if (hero.star > kPlaces)
        m_stars->skin(starsOfTopTier(hero), "ui_bg_star_0002");
}

void RoleStarBar::addCount(const String& fragment, int held, int need)
{
    const String count = msg(kCountText, { held, need });
    // From eight characters on, the text gets a smaller font and the item cell moves 15 to the
    // left to make room.
    const bool isLong = Value(count).size() >= kLongCount;
    Place::label(*m_label, count, kCount,
        { .size = isLong ? kLongCountSize : kCountSize,
            .align = "center",
            .isBold = true,
            .isOutlined = true });
    addItemCell(*m_label, make<EquipData>(fragment, 1), { kCell.x - (isLong ? kCellShift : 0), kCell.y })
        ->setScale(kCellScale);
}

void RoleStarBar::lightUp(const AvatarData& hero)
{
    showStars(hero);
    // The effect sits on the newest star: with 7 stars its x is 20 + 40 * (2 - 1) = 60.
    Place::uiEffect(*this, "starup", { kFirstStar.x + kStarPitch * (starsOfTopTier(hero) - 1), kFirstStar.y },
        looping(kOnce));
}
