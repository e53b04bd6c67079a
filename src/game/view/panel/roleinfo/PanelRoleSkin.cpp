/*
 * Shows the selected hero's large portrait with a glow behind the hero screen, and swaps it with a
 * fade when another hero is selected. The swap runs as a chain: ROLE_UPDATESKIN fades the old
 * portrait out, bringInNext lets the new one rise from the bottom edge, and settle records whom
 * the panel now shows. The shared isSkinComplete flag is raised when a swap starts and lowered by
 * settle or clear.
 */
#include "game/view/panel/roleinfo/PanelRoleSkin.h"

#include "game/event/MainEvent.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"

namespace {

const bool isRegistered = registerPanel<PanelRoleSkin>("PanelRoleSkin");

constexpr double kPanelHeight = 500; // Of the hero screen under it.
constexpr double kOverlap = 20;
constexpr double kLift = 45; // Of the hero screen; the backdrop still has to reach the stage's bottom.
constexpr double kUsualStage = 960, kTallStageDrop = 50;
constexpr Point kWomanGlow { 0, 0 }, kManGlow { 320, 520 };
constexpr double kFadeSeconds = 0.5;
constexpr uint32_t kSkyColor = 0x17193C;

int sexOf(const AvatarData& hero) { return hero.config() && hero.config()->sex != 0; }

}

PanelRoleSkin::PanelRoleSkin() = default;
PanelRoleSkin::~PanelRoleSkin() = default;

void PanelRoleSkin::init()
{
    const double w = _gameModel->stageWidth, h = _gameModel->stageHeight;
    // With a stage height of 960 this gives min(460, 480) - 20 = 440, so stageTop is -10 and m_top
    // too. With 1136 it gives 568 - 20 = 548, stageTop is -44 and m_top 6, which leaves the 50
    // above the picture for the sky.
    const double ownHeight = std::min(h - kPanelHeight, h / 2) - kOverlap;
    initNode(w, ownHeight, -1);
    const double stageTop = (ownHeight + kPanelHeight - h) / 2;
    m_top = stageTop + (h > kUsualStage ? kTallStageDrop : 0);

    const auto backdrop = make<Quad>(w, h + kLift, 0);
    backdrop->setY(stageTop);
    addChild(backdrop);
    const auto sky = make<Quad>(w, kTallStageDrop, kSkyColor); // Tall stages show a little above the picture.
    sky->setY(m_top - kTallStageDrop);
    addChild(sky);
    Place::stretched(*this, Config::UI_BM_SKIN, { 0, m_top, w, h - kPanelHeight })->setBlend("none");
    m_holder = Place::group(*this);
    m_glow = Place::group(*this);
    addPortrait(m_top);
    settle();
    listen(MainEvent::ROLE_UPDATESKIN, { this, &PanelRoleSkin::ROLE_UPDATESKIN });
}

void PanelRoleSkin::clear()
{
    // A panel closed in the middle of a swap must not leave the flag raised.
    if (const auto all = findModel<ModelRole>())
        all->isSkinComplete = false;
    PanelRoleTab::clear();
}

void PanelRoleSkin::addPortrait(double top)
{
    m_holder->removeChildren(Disposal::Dispose);
    m_portrait = Tools::getImage(hero().bigRes(), width() / 2, top);
    m_portrait->setPivotX(m_portrait->width() / 2);
    m_holder->addChild(m_portrait);
}

void PanelRoleSkin::settle()
{
    m_id = hero().id;
    m_sex = sexOf(hero());
    // The glow is kept while the sex stays the same; ROLE_UPDATESKIN empties the group only when
    // it changes.
    if (m_glow->childCount() == 0)
        Place::effect(*m_glow, m_sex == 0 ? Config::EFFECT_AVATARSHOW_W : Config::EFFECT_AVATARSHOW_M,
            m_sex == 0 ? kWomanGlow : kManGlow);
    heroes().isSkinComplete = false;
}

void PanelRoleSkin::ROLE_UPDATESKIN(const Value&)
{
    // m_id is the hero last settled on, so a repeated event for the same hero starts no fade.
    if (m_id == hero().id)
        return;
    heroes().isSkinComplete = true;
    if (sexOf(hero()) != m_sex)
        Tools::clearChildren(m_glow.get());
    Tween::to(*m_portrait, kFadeSeconds, { { "alpha", 0 } },
        { .easing = "easeOut", .onComplete = { this, &PanelRoleSkin::bringInNext } });
}

void PanelRoleSkin::bringInNext()
{
    addPortrait(height());
    m_portrait->setAlpha(0);
    Tween::to(*m_portrait, kFadeSeconds, { { "alpha", 1 }, { "y", m_top } },
        { .easing = "easeOut", .onComplete = { this, &PanelRoleSkin::settle } });
}
