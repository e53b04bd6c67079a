/*
 * Shows one duration that a mine can run for, and starts the way to the formation screen when its
 * clock is pressed. init() draws the hours, the clock and, for a duration with a multiplied yield,
 * a badge with a sparkle that a timer renews. choose() hands the duration to ModelGraveOre, where
 * it is kept while the player sets up a team.
 */
#include "game/view/panel/graveore/ToolsClass/GraveOreFindSelectIcon.h"

#include "game/base/Shorthand.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/TouchArea.h"
#include "game/view/panel/graveore/ToolsClass/MineParts.h"
#include "platform/display/Tween.h"

namespace {

constexpr double kMiddle = GraveOreFindSelectIcon::kWidth / 2;
constexpr Rect kHours { 0, 6, 72, 44 }, kClock { kMiddle - 64, 56, 128, 128 };
constexpr Point kHoursUnit { 108, 28 }, kBadge { kMiddle, 200 };
constexpr int kHoursSize = 30;
constexpr double kSparkleSeconds = 3;

}

GraveOreFindSelectIcon::GraveOreFindSelectIcon(String minutes, int position)
    : m_minutes(std::move(minutes))
    , m_position(position)
{
}

void GraveOreFindSelectIcon::init()
{
    addHours();
    Place::stretched(*this, numbered(Config::UI_BG_GRAVE_CLOCK, m_position), kClock);
    placeTouchArea(*this, kClock, { this, &GraveOreFindSelectIcon::choose })->name = "duration " + m_minutes;
    // Only a factor above 1 earns the badge. The first sparkle comes after 3 seconds, and the
    // timer is owned by this icon.
    if (model<ModelGraveOre>().getFindGetDouble(m_minutes) > 1) {
        Place::picture(*this, "ui_bg_double_reward0000", kBadge);
        delayedCall(
            kSparkleSeconds, { this, &GraveOreFindSelectIcon::sparkle }, { .repeatCount = 0, .owner = this });
    }
}

void GraveOreFindSelectIcon::addHours()
{
    // Whole hours only, by integer division: "480" gives 8, and "90" would give 1.
    Place::label(*this, std::to_string(Value(m_minutes).toInt() / 60), kHours,
        { .size = kHoursSize, .align = "right" })
        ->setFontName(Config::FONT_BITMAP);
    Place::picture(*this, numbered(Config::UI_BG_GRAVE_TIME_, 0), kHoursUnit);
}

void GraveOreFindSelectIcon::sparkle()
{
    // Removes the holder of the last run, as otherwise each run would leave another effect on the
    // badge.
    Tools::clearDisplayObject(m_sparkle);
    const auto holder = Place::group(*this, kBadge);
    holder->setTouchable(false);
    Place::effectFrom(*holder, Config::EFFECT_TOMBDOUBLE);
    m_sparkle = holder;
}

void GraveOreFindSelectIcon::choose()
{
    // The duration has to be stored first, because showFormation() passes on only the sign type.
    model<ModelGraveOre>().currentId = m_minutes;
    MineParts::showFormation(0);
}
