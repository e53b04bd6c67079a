/*
 * Plays the intro as a chain in which the end of one tween starts the next step. beginAct fades
 * the film in, narrate starts the voice, and alphaComplete wipes in column after column until
 * moive_Complete fades the act out. From there showComplete goes on to the next act and
 * breakComplete closes the panel. A tap on the skip area jumps straight to breakComplete.
 * _bigIndex picks the act's entries in the tables, and _index counts the columns.
 */
#include "game/view/panel/moive/PanelMoive.h"

#include "game/base/Shorthand.h"
#include "game/manager/EffectManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/SoundManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Letterbox.h"
#include "game/view/control/Place.h"
#include "game/view/layer/effect/SkeletonSprite.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/moive/ItemMoiveFont.h"
#include "platform/display/Quad.h"
#include "platform/display/Touch.h"
#include "platform/display/Tween.h"

namespace {

const bool isRegistered = registerPanel<PanelMoive>("PanelMoive");

constexpr int kSkipText = 21705;

// By act
constexpr const char* kOverlays[] { Config::EFFECT_MOIVE1, Config::EFFECT_MOIVE2 };
constexpr const char* kNarrations[] { Config::SOUND_MOIVE1, Config::SOUND_MOIVE2 };

constexpr double kOverlayFadeOut = 1.5, kPulseSeconds = 1, kPulseAlpha = 0.25;
constexpr int kHoldsLastPose = -2;

constexpr double kColumnsRight = 70, kColumnGap = 20, kColumnsTop = 50, kColumnsTopBelowBand = 120;
constexpr Point kHintMargin { 40, 20 }, kHintSize { 300, 26 };
constexpr double kSkipShare = 0.15;

}

void PanelMoive::init()
{
    initScreen({}, Config::COLOR_BLACK);
    m_film = Place::group(*this);
    m_movie = EffectManager::instance().addEffectOne(Value::record(
        { { "id", Config::BONE_MOIVE }, { "rid", Config::BONE_MOIVE }, { "loop", kHoldsLastPose },
            { "isg", 1 }, { "x", width() / 2 }, { "y", height() / 2 }, { "par", m_film } }));
    // Starts unseen, as beginAct fades the film in.
    m_film->setAlpha(0);
    // The order of adding is the order of drawing: text over the film, overlays over the text,
    // then the letterbox, with the skip area last and therefore on top.
    m_text = Place::group(*this);
    m_overlays = Place::group(*this);
    addChild(make<Letterbox>());
    addSkip();
    // A voice that is not loaded when its turn comes stays silent.
    SoundManager::instance().loadAvatarSounds(
        Value::record({ { Config::SOUND_MOIVE1, true }, { Config::SOUND_MOIVE2, true } }));
    beginAct();
}

void PanelMoive::clear()
{
    PanelBase::clear();
    // The natural end and a skip both close the panel and so pass here; only leaving the game
    // keeps the role from being created next.
    if (!_gameModel->isExitGame)
        showPanel("PanelSelectName");
}

void PanelMoive::addSkip()
{
    const auto hint = Place::label(*this, msg(kSkipText),
        { width() - kHintMargin.x - kHintSize.x, height() - Letterbox::depth() - kHintMargin.y - kHintSize.y,
            kHintSize.x, kHintSize.y },
        { .size = 20, .align = "right" });
    hint->shadowFilter(Config::COLOR_BLACK);
    Tween::to(*hint, kPulseSeconds, { { "alpha", kPulseAlpha } }, { .repeatCount = 0, .reverses = true });

    // With a height of 640 the area is 96 high and starts at y 544.
    const auto area = make<Quad>(width(), height() * kSkipShare, 0, 0);
    area->name = "skip";
    area->setY(height() - area->height());
    // The listener belongs to the area, so it holds a plain pointer; a Ref would make the area
    // keep itself alive.
    area->on(TouchEvent::kType, { this, [this, area = area.get()](Event& event) {
                                     const auto touch
                                         = static_cast<TouchEvent&>(event).touch(*area, TouchPhase::Ended);
                                     if (touch && !touch->isBrokenOff)
                                         breakComplete();
                                 } });
    addChild(area);
}

void PanelMoive::beginAct()
{
    // Each act has a pair in the table: act 0 reads entries 0 and 1, act 1 entries 2 and 3.
    const double fadeIn = _mask[2 * _bigIndex];
    Tween::to(*m_film, fadeIn, { { "alpha", 1 } }, { .onComplete = { this, &PanelMoive::narrate } });
    // A fade-out left over from the last act would work against the new fade-in.
    removeTweensOf(*m_overlays);
    Tools::clearChildren(m_overlays.get());
    Place::effectFrom(*m_overlays, kOverlays[_bigIndex]);
    m_overlays->setAlpha(0);
    Tween::to(*m_overlays, fadeIn, { { "alpha", 1 } });
}

void PanelMoive::narrate()
{
    SoundManager::instance().playSound(kNarrations[_bigIndex], 1, /*isAvatarSound*/ true, /*isBreak*/ true);
    alphaComplete();
}

void PanelMoive::alphaComplete()
{
    // The table holds running totals, so the first act's text ends at 4 and the second's at 6.
    if (_index == _config[_bigIndex]) {
        Tween::to(*m_text, _fontStay[_bigIndex][1], { { "alpha", 0 } },
            { .delay = _fontStay[_bigIndex][0], .onComplete = { this, &PanelMoive::moive_Complete } });
        return;
    }
    // The place within the act: column 5 in the second act is 5 - 4 = 1, which has a wipe of 2.6
    // seconds.
    const int place = _index - (_bigIndex == 0 ? 0 : _config[_bigIndex - 1]);
    const auto column = make<ItemMoiveFont>(_index, _fontTime[_bigIndex][place]);
    m_text->addChild(column);
    // Columns go from right to left. With a width of 960 and columns 40 wide they stand at 890,
    // 830 and 770.
    column->setPosition(width() - kColumnsRight - place * (column->width() + kColumnGap),
        Letterbox::depth() > 0 ? kColumnsTopBelowBand : kColumnsTop);
    // The end of the wipe calls this method again, by then with the index moved on.
    column->start({ this, &PanelMoive::alphaComplete });
    ++_index;
}

void PanelMoive::moive_Complete()
{
    m_text->removeChildren(Disposal::Dispose);
    // Act 0 has a successor, as 1 is less than 2; after act 1 the panel closes.
    const auto next
        = _bigIndex + 1 < std::size(_config) ? &PanelMoive::showComplete : &PanelMoive::breakComplete;
    Tween::to(*m_overlays, kOverlayFadeOut, { { "alpha", 0 } });
    Tween::to(*m_film, _mask[2 * _bigIndex + 1], { { "alpha", 0 } }, { .onComplete = { this, next } });
}

void PanelMoive::showComplete()
{
    ++_bigIndex;
    // The layer was faded to 0 with the last act's text, and new columns would stay unseen in it.
    m_text->setAlpha(1);
    if (const auto movie = refCast<SkeletonSprite>(m_movie))
        movie->action("a2");
    beginAct();
}

// Reached from the last fade or from a tap in the middle of an act, so it stops a voice that may
// still be speaking.
void PanelMoive::breakComplete()
{
    Tools::clearChildren(m_overlays.get());
    Tools::clearChildren(m_film.get());
    SoundManager::instance().stopSound(/*isAvatar*/ true);
    closePanel(className());
}
