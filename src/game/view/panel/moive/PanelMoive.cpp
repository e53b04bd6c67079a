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
#include "game/view/panel/moive/ItemMoiveFont.h"
#include "platform/display/Quad.h"
#include "platform/display/Touch.h"
#include "platform/display/Tween.h"

namespace {

const bool isRegistered = registerPanel<PanelMoive>("PanelMoive");

constexpr int kSkipText = 21705;

// Times are seconds.
struct Act {
    const char *overlay, *narration;
    int firstColumn, endColumn;
    double fadeIn, textStay, textFade, fadeOut;
};
constexpr Act kActs[] {
    { Config::EFFECT_MOIVE1, Config::SOUND_MOIVE1, 0, 4, 1.7, 1.2, 0.5, 1.5 },
    { Config::EFFECT_MOIVE2, Config::SOUND_MOIVE2, 4, 6, 2.3, 1.8, 0.5, 1.2 },
};
constexpr double kWipeSeconds[] { 2.4, 3.2, 1.9, 3.3, 2.4, 2.6 };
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
    m_film->setAlpha(0);
    m_overlays = Place::group(*this);
    m_text = Place::group(*this);
    addChild(make<Letterbox>());
    addSkip();
    // A voice that is not loaded when its turn comes stays silent.
    SoundManager::instance().loadAvatarSounds(
        Value::record({ { Config::SOUND_MOIVE1, true }, { Config::SOUND_MOIVE2, true } }));
    beginAct();
}

void PanelMoive::addSkip()
{
    const auto hint = Place::label(*this, msg(kSkipText),
        { width() - kHintMargin.x - kHintSize.x, height() - Letterbox::depth() - kHintMargin.y - kHintSize.y,
            kHintSize.x, kHintSize.y },
        { .size = 20, .align = "right" });
    hint->shadowFilter(Config::COLOR_BLACK);
    Tween::to(*hint, kPulseSeconds, { { "alpha", kPulseAlpha } }, { .repeatCount = 0, .reverses = true });

    const auto area = make<Quad>(width(), height() * kSkipShare, 0, 0);
    area->name = "skip";
    area->setY(height() - area->height());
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
    const Act& act = kActs[m_act];
    Tween::to(*m_film, act.fadeIn, { { "alpha", 1 } }, { .onComplete = { this, &PanelMoive::narrate } });
    removeTweensOf(*m_overlays);
    Tools::clearChildren(m_overlays.get());
    Place::effect(*m_overlays, act.overlay, { width() / 2, height() / 2 });
    m_overlays->setAlpha(0);
    Tween::to(*m_overlays, act.fadeIn, { { "alpha", 1 } });
}

void PanelMoive::narrate()
{
    SoundManager::instance().playSound(kActs[m_act].narration, 1, /*isAvatarSound*/ true, /*isBreak*/ true);
    alphaComplete();
}

void PanelMoive::alphaComplete()
{
    const Act& act = kActs[m_act];
    if (m_column == act.endColumn) {
        Tween::to(*m_text, act.textFade, { { "alpha", 0 } },
            { .delay = act.textStay, .onComplete = { this, &PanelMoive::moive_Complete } });
        return;
    }
    const auto column = make<ItemMoiveFont>(m_column, kWipeSeconds[m_column]);
    m_text->addChild(column);
    column->setPosition(
        width() - kColumnsRight - (m_column - act.firstColumn) * (column->width() + kColumnGap),
        Letterbox::depth() > 0 ? kColumnsTopBelowBand : kColumnsTop);
    column->start({ this, &PanelMoive::alphaComplete });
    ++m_column;
}

void PanelMoive::moive_Complete()
{
    m_text->removeChildren(Disposal::Dispose);
    const auto next = m_act + 1 < std::size(kActs) ? &PanelMoive::showComplete : &PanelMoive::breakComplete;
    Tween::to(*m_overlays, kOverlayFadeOut, { { "alpha", 0 } });
    Tween::to(*m_film, kActs[m_act].fadeOut, { { "alpha", 0 } }, { .onComplete = { this, next } });
}

void PanelMoive::showComplete()
{
    ++m_act;
    m_text->setAlpha(1);
    if (const auto movie = refCast<SkeletonSprite>(m_movie))
        movie->action("a2");
    beginAct();
}

// Not in clear(), which also runs when the game goes back to the login screen.
void PanelMoive::breakComplete()
{
    Tools::clearChildren(m_overlays.get());
    Tools::clearChildren(m_film.get());
    SoundManager::instance().stopSound(/*isAvatar*/ true);
    closePanel(className());
    showPanel("PanelSelectName");
}
