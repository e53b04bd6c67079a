/*
 * Builds and updates the small panel that goes with a unit: job icon, hit point bar and energy
 * bar. The constructor makes the icon alone; refreshHp and refreshMp make their bars at the first
 * call and then hand each fraction on to ProgressBar. Bosses get other textures and sizes and a
 * layered hit point bar. showSuper needs the energy bar to exist, and after clear the refresh
 * methods do nothing, as the warrior is gone.
 */
#include "game/view/layer/fight/view/WarriorBar.h"

#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/fight/view/FightParts.h"
#include "game/view/layer/fight/view/ProgressBar.h"
#include "platform/display/Image.h"

namespace {

constexpr double kWidthOfBody = 0.6;
constexpr double kIconSize = 40, kBossIconSize = 34, kBossFrameSize = 55;
constexpr double kIconOverlap = 9, kPivot = 16;
constexpr double kIconDown = 4, kIconAside = 3; // With an energy bar, and without one.
constexpr double kIdleEnergyAlpha = 0.6;
constexpr double kFadeSeconds = 0.5;

String brightness(double factor) { return Tools::getBlendMode({}, factor, factor, factor); }

Ref<Image> square(const String& texture, double size, Point place)
{
    const Ref<Image> picture = Tools::getImage(texture, place.x, place.y, true);
    picture->setWidth(size);
    picture->setHeight(size);
    return picture;
}

int widthOf(const Warrior& unit)
{
    return i32(ModelFight::PIXEL_X * unit.warriorConfig().width / ModelFight::WARRIOR_SCALE * kWidthOfBody);
}

}

WarriorBar::WarriorBar(Warrior& unit, int width)
    : warrior(&unit)
    , widthBase(width != 0 ? width : widthOf(unit))
{
    setTouchable(false);
    addJobIcon();
}

WarriorBar::~WarriorBar() = default;

// The second character of the job picks the texture, so "21" gives 1. A job of one character or
// none gives 0.
String WarriorBar::jobTexture(const Warrior& warrior, const String& prefix)
{
    const String& job = warrior.warriorConfig().job;
    return numbered(prefix, job.size() > 1 ? job.substr(1, 1) : "0");
}

void WarriorBar::addJobIcon()
{
    const bool isBoss = warrior->boss != 0;
    const double size = isBoss ? kBossIconSize : kIconSize;
    // Half the bar and half the icon, less the overlap: a width of 100 and a size of 40 give 70 -
    // 9 = 61.
    const double x = (widthBase + size) / 2 - kIconOverlap;
    const Point place = warrior->superSkill ? Point { x, kIconDown } : Point { x + kIconAside, 0 };
    jobIcon = square(
        jobTexture(*warrior.get(), isBoss ? Config::UI_BG_ROLETYPE_NOBORDER_ : Config::UI_BG_ROLETYPE_), size,
        place);
    addChild(jobIcon);
    jobRight = true;
    setPivotX(kPivot);
    if (isBoss)
        addChild(square("fight_boss_ball_fg", kBossFrameSize, { place.x + 1, place.y }));
}

// The place is that of its middle. Mirrored, it fills from the icon's end.
void WarriorBar::addBar(const Ref<ProgressBar>& bar, const Rect& place)
{
    bar->setWidth(place.width);
    bar->setHeight(place.height);
    bar->setScaleX(-bar->scaleX());
    bar->setPosition(place.x, place.y);
    // At index 0 a new bar goes behind the icon and behind a bar made before it.
    addChildAt(bar, 0);
}

void WarriorBar::addHpBar()
{
    const double width = widthBase;
    if (warrior->boss == 0) {
        hpBar = make<ProgressBar>(
            ProgressLook { warrior->team == 1 ? "bar1" : "bar2", "barBg", "bar3", 0.09, 0.03 });
        addBar(hpBar, { width * 0.09 - 5, 0, width, 20 });
        return;
    }
    hpBar = make<ProgressBar>(ProgressLook { "fight_boss_hp_fg", "fight_boss_hp_bg", "fight_boss_hp_fg", 0.15,
        0.08, warrior->bossAttrs["bar"].toInt() });
    hpBar->tweenType = 1;
    addBar(hpBar, { width * 0.13 - 12, 0, width * 1.06 + 10, 25 });
}

void WarriorBar::addMpBar()
{
    const double width = widthBase;
    if (warrior->boss == 0) {
        mpBar = make<ProgressBar>(ProgressLook { "bar3", "barBg", {}, 0.08, 0.03 });
        addBar(mpBar, { width * 0.12 - 5, 12, width * 0.9, 12 });
    } else {
        mpBar = make<ProgressBar>(ProgressLook { "fight_boss_mp_fg", "fight_boss_mp_bg", {}, 0.1, 0.06 });
        addBar(mpBar, { width * 0.15 - 10, 13, width * 0.9, 12 });
    }
    mpBar->setAlpha(kIdleEnergyAlpha);
}

void WarriorBar::refreshHp(double fraction, bool force)
{
    if (!warrior)
        return;
    if (!hpBar)
        addHpBar();
    hpBar->refresh(fraction, force);
}

void WarriorBar::refreshMp(double fraction, bool force)
{
    // Units without a super skill get no energy bar here, so showSuper does nothing for them
    // either.
    if (!warrior || !warrior->superSkill)
        return;
    if (!mpBar)
        addMpBar();
    mpBar->refresh(fraction, force);
}

// Brightens the whole panel by steps: 2 when the ultimate is ready, 1.5 at full energy, otherwise
// 1. The warning effect stays only while the ultimate is ready, and a repeated call keeps the one
// there is.
void WarriorBar::showSuper(int type)
{
    if (!mpBar)
        return;
    const bool isReady = type == Warrior::kUltimateReady, isFull = type == Warrior::kEnergyFull;
    setBlend(brightness(isReady ? 2 : isFull ? 1.5 : 1));
    mpBar->setAlpha(isReady || isFull ? 1 : kIdleEnergyAlpha);
    if (!isReady)
        discard(superShow);
    else if (!superShow)
        superShow = addFightEffect("fight_super_warn", *this);
}

void WarriorBar::hide(double delay)
{
    // An earlier fade would otherwise go on changing the alpha.
    Tools::removeTweens(this);
    if (delay > 0)
        PanelFight::addTween(
            *this, kFadeSeconds, { { "alpha", 0 } }, { .delay = delay, .easing = "easeInOut" });
    else
        setAlpha(0);
}

// showSuper sets the panel's blend itself, so the darkening to 0.5 has to follow it. The refreshes
// to 0 come without force, so the last loss can still glow.
void WarriorBar::dead()
{
    hide();
    showSuper(Warrior::kNoWarn);
    setBlend(brightness(0.5));
    refreshHp(0);
    refreshMp(0);
}

// The warrior goes too: were it kept, the next refreshHp would find no bar and build a new one.
void WarriorBar::clear()
{
    Tools::clearChildren(this);
    hpBar = mpBar = nullptr;
    superShow = nullptr;
    jobIcon = nullptr;
    warrior = nullptr;
}
