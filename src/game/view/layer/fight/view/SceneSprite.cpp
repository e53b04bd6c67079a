/*
 * Draws the strip of wave points for a battle and slides an arrow along it. The constructor lays
 * the bar, a point for each wave and the arrow at the left end, then calls nextScene at once, so
 * the arrow already heads for wave 1. Later calls move it on by one until the last wave, and
 * finishScene marks the wave reached.
 */
#include "game/view/layer/fight/view/SceneSprite.h"

#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/layer/fight/ModelFight.h"
#include "platform/display/Image.h"
#include "platform/display/Slices.h"
#include "platform/display/Tween.h"

namespace {

constexpr double kLength = 0.8; // Of the screen's width.
constexpr double kThickness = 10, kEnds = 0.1, kBarAlpha = 0.7;
constexpr double kArrowY = -15, kArrowSeconds = 1;

}

SceneSprite::SceneSprite(int num)
    : m_num(num)
    , m_length(i32(ModelFight::FIGHT_WIDTH * kLength))
{
    assert(num > 0);
    setTouchable(false);
    m_bg = Tools::getThreeSliceImage(Config::UI_BG_BAR_, kEnds, 0, -m_length / 2.0, -kThickness / 2);
    m_bg->setWidth(m_length);
    m_bg->setHeight(kThickness);
    m_bg->setAlpha(kBarAlpha);
    addChild(m_bg);
    for (int wave = 1; wave <= m_num; ++wave)
        Place::picture(*this, "ui_bg_fight_point", { placeOf(wave), 0 });
    m_arrow = Place::picture(*this, "ui_bg_fight_location", { placeOf(0), kArrowY });
    nextScene();
}

// Spreads the waves over the bar's length around the middle. Of 4 waves on a length of 800, wave 0
// lies at -400, wave 1 at -200 and wave 4 at 400.
double SceneSprite::placeOf(int wave) const { return (wave - m_num / 2.0) / m_num * m_length; }

void SceneSprite::nextScene()
{
    if (m_curr < m_num)
        Tween::to(*m_arrow, kArrowSeconds, { { "x", placeOf(++m_curr) } });
}

void SceneSprite::finishScene()
{
    const Ref<Image> mark = Place::picture(*this, Config::UI_BG_SELECT, { placeOf(m_curr), 0 }, 3);
    mark->setAlpha(0.5);
    Tween::to(*mark, 0.5, { { "scale", 1 }, { "alpha", 1 } }, { .delay = 0.1, .easing = "easeOutBack" });
}
