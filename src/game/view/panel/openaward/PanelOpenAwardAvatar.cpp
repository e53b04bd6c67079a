/*
 * Runs the show of a won hero as a chain in which each step starts the next at a tween's end or by
 * a timer: portrait, stars, fade, burst, figure, then a prompt that waits for a tap. init takes
 * the hero's id and the owned flag from ModelOpenAward, so both must be set before the panel
 * opens. The timers go through later and belong to m_scene. The closing tap announces
 * OPENAWARD_SHOW_AVATAR_GOON, on which panelGetReward goes on with its cards.
 */
#include "game/view/panel/openaward/PanelOpenAwardAvatar.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarConfig.h"
#include "game/data/AvatarData.h"
#include "game/event/MainEvent.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/SoundManager.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_TextField.h"
#include "game/view/control/ItemAvatar.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/openaward/ModelOpenAward.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"
#include "platform/display/Touch.h"
#include "platform/display/Tween.h"

namespace {

const bool isRegistered = registerPanel<PanelOpenAwardAvatar>("PanelOpenAwardAvatar");

constexpr int kPromptText = 21535, kOwnedText = 20148;
constexpr int kGuideId = 13, kGuideStep = 5; // Waits for the end of the show.

constexpr double kMargin = 20; // So that the shaking bares no edge.
constexpr double kVeilAlpha = 0.6, kFadedAlpha = 0.2;
constexpr double kPortraitScale = 1.2, kFigureScale = 2;
constexpr double kStarStep = 77, kStarRise = 30, kStarFrom = 5;
// With eight stars the outer two stand 7 * 77 = 539 apart.
constexpr int kMostStars = 8;
constexpr double kFootRise = 10;
// From the top of the band.
constexpr double kOwnedNameY = 40, kPromptY = 160;
constexpr double kNameGap = 8, kLineHeight = 34;
constexpr int kNameSize = 35;
constexpr uint32_t kOwnedColor = 0xEFC293;

constexpr double kGrowSeconds = 0.3, kStarSeconds = 0.4, kStarGapSeconds = 0.3, kFadeSeconds = 0.2;
constexpr double kBurstSeconds = 0.3, kCheerSeconds = 1, kTextSeconds = 0.5, kPulseSeconds = 1;
constexpr std::string_view kElastic = "easeInOutElastic";

}

PanelOpenAwardAvatar::PanelOpenAwardAvatar() = default;
PanelOpenAwardAvatar::~PanelOpenAwardAvatar() = default;

void PanelOpenAwardAvatar::init()
{
    const ModelOpenAward& summoning = model<ModelOpenAward>();
    // Copied, because clear resets the model's flag, while addName and check go by this one.
    m_isOwned = summoning.isHas;
    initPop({ .w = _gameModel->stageWidth, .h = _gameModel->stageHeight, .bgType = -1 });
    _close->setVisible(false); // Hidden, not left out: a pop-up without one closes at a tap beside it.
    addBackdrop();
    // Without a table row m_hero stays null and the show is skipped. check must therefore do
    // without m_hero; it leads to the tap that closes the panel.
    if (!_gameModel->cfg_Avatar[summoning.currentAvatar]) {
        check();
        return;
    }
    m_hero = make<AvatarData>(Value::record({ { "id", summoning.currentAvatar } }));
    addPortrait();
    addName();
}

void PanelOpenAwardAvatar::clear()
{
    PanelBase::clear();
    // The flag holds for one show. The lookup may find no model, hence the test.
    if (const auto summoning = findModel<ModelOpenAward>())
        summoning->isHas = false;
}

void PanelOpenAwardAvatar::later(double seconds, Callback<void()> step)
{
    // Needs m_scene as the owner, so addBackdrop has to run before the first call.
    delayedCall(seconds, std::move(step), { .owner = m_scene.get() });
}

// The burst, the glow and the figure share this point, 10 above the band's top edge.
Point PanelOpenAwardAvatar::footPoint() const { return { width() / 2, m_band->y() - kFootRise }; }

void PanelOpenAwardAvatar::addBackdrop()
{
    m_picture = Place::stretched(
        *this, Config::UI_BM_CHESSBG, { 0, -kMargin, width() + kMargin, height() + kMargin });
    // enableTap listens on this picture, so it has to take touches; m_scene lies over it and lets
    // them through.
    m_picture->setTouchable(true);

    m_scene = Place::group(*this);
    m_scene->setTouchable(false);
    // Takes the picture's size and offset, so that it dims the picture up to its edges.
    const auto veil = make<Quad>(m_picture->width(), m_picture->height(), 0, kVeilAlpha);
    veil->setY(-kMargin);
    m_scene->addChild(veil);
    Place::effectFrom(*m_scene, Config::EFFECT_WAGER_RAIN);

    // Added after m_scene, so the band covers what the scene shows there.
    m_band = Tools::getImage(Config::UI_BM_BOTTOMBG);
    m_band->setWidth(width());
    m_band->setY(height() - m_band->height());
    addChild(m_band);
}

void PanelOpenAwardAvatar::addPortrait()
{
    // The group's origin is the middle of the panel, so the portrait grows from there. With the
    // picture at 1.2 inside, going from 0.5 to 1 shows it at 0.6 and then at 1.2.
    m_portrait = Place::group(*m_scene, { width() / 2, height() / 2 });
    Place::picture(*m_portrait, m_hero->bigRes(), {}, kPortraitScale);
    m_portrait->setScale(0.5);
    Tween::to(*m_portrait, kGrowSeconds, { { "scaleX", 1 }, { "scaleY", 1 } },
        { .easing = kElastic, .onComplete = { this, &PanelOpenAwardAvatar::showStar } });
}

void PanelOpenAwardAvatar::addName()
{
    const auto job = Tools::getImage(numbered(Config::UI_BG_ROLETYPE_, m_hero->getType()));
    addChild(job);
    const auto label
        = Place::label(*this, m_hero->getName(), { 0, 0, width(), job->height() }, { .size = kNameSize });
    // Set before textBounds is read, since the font changes the width.
    label->setFontName(Config::FONT_BITMAP);

    // For an owned hero the name keeps a fixed distance from the band's top; otherwise it is
    // centred in the band.
    const double y = m_band->y() + (m_isOwned ? kOwnedNameY : (m_band->height() - job->height()) / 2);
    // Centres icon, gap and text as one. The label is as wide as the panel, so the text's own
    // bounds count: in a width of 640, an icon of 50 and a text of 142 make 200, which puts the
    // icon at 220 and the label at 278.
    job->setPosition((width() - job->width() - kNameGap - label->textBounds().width) / 2, y);
    label->setPosition(job->x() + job->width() + kNameGap, y);
}

void PanelOpenAwardAvatar::showStar()
{
    const int count = std::clamp(_gameModel->cfg_Avatar[m_hero->id]["starMin"].toInt(), 0, kMostStars);
    // 30 above the portrait's top. This runs when the growing has ended, so the height is the
    // final one.
    const double y = (height() - m_portrait->height()) / 2 - kStarRise;
    for (int i = 0; i < count; ++i) {
        // Spreads the row evenly about the middle: three stars stand at -77, 0 and 77, two at
        // -38.5 and 38.5. The 2.0 keeps that half.
        const Point place { width() / 2 + (i - (count - 1) / 2.0) * kStarStep, y };
        const auto star = Place::picture(*m_scene, Config::UI_BG_WAGER_STAR, place, kStarFrom);
        star->setAlpha(0);
        Tween::to(*star, kStarSeconds, { { "scaleX", 1 }, { "scaleY", 1 }, { "alpha", 1 } },
            { .delay = i * kStarGapSeconds, .easing = kElastic });
        // Comes 0.1 s before the star has settled: the first one's tween lasts until 0.4 s, its
        // effect starts at 0.3 s.
        later((i + 1) * kStarGapSeconds, [this, place] { Place::effectFrom(*m_scene, "wager_rock", place); });
    }
    // The wait outlasts the last star. Of three, the last starts at 0.6 s and ends at 1.0 s, and
    // the fade begins at 1.2 s; with a single star both fall on 0.4 s.
    if (count == 0)
        fadePortrait();
    else
        later(count * kStarSeconds, { this, &PanelOpenAwardAvatar::fadePortrait });
}

void PanelOpenAwardAvatar::fadePortrait()
{
    // The portrait stays in the scene, faint; showFigure looks up its index to place the figure.
    Tween::to(*m_portrait, kFadeSeconds, { { "alpha", kFadedAlpha } },
        { .onComplete = { this, &PanelOpenAwardAvatar::showBurst } });
}

void PanelOpenAwardAvatar::showBurst()
{
    Place::effect(*m_scene, Config::EFFECT_ROLECREATE, footPoint());
    later(kBurstSeconds, { this, &PanelOpenAwardAvatar::showFigure });
}

// It steps out of the burst, so it stands below it.
void PanelOpenAwardAvatar::showFigure()
{
    const auto ground = make<Container>();
    // Just above the portrait, which also puts it below the stars.
    m_scene->addChildAt(ground, m_scene->childIndex(*m_portrait) + 1);
    Place::uiEffect(*ground, "glow", footPoint(), Value::record({ { "loop", -1 }, { "sc", 2 } }));
    // Added after the glow, so that the figure stands in front of it.
    const auto figure = Tools::getWarrior(m_hero->id, footPoint().x, footPoint().y);
    ground->addChild(figure);
    figure->setScale(kFigureScale);
    figure->play("cheer0");

    constexpr double kVolume = 1.4;
    constexpr bool kBreaksOthers = true;
    SoundManager::instance().playAvatarSound(m_hero->config()->getSound(0), kVolume, kBreaksOthers);
    later(kCheerSeconds, { this, &PanelOpenAwardAvatar::check });
}

void PanelOpenAwardAvatar::check()
{
    // Reached from showFigure, or straight from init for an unknown hero.
    const auto prompt
        = Place::label(*this, msg(kPromptText), { 0, m_band->y() + kPromptY, width(), kLineHeight },
            { .size = 20, .align = "center", .isOutlined = true });
    prompt->setAlpha(0);
    Tween::to(*prompt, kTextSeconds, { { "alpha", 1 } });
    // Waits until the fade-in is over, so that the two tweens don't pull at the same alpha.
    Tween::to(*prompt, kPulseSeconds, { { "alpha", 0.25 } },
        { .delay = kTextSeconds, .repeatCount = 0, .reverses = true });
    // For a new hero the tap works at once; for an owned one it waits until the notice has faded
    // in.
    if (!m_isOwned) {
        enableTap();
        return;
    }
    const auto notice = Place::label(*this, msg(kOwnedText), { 0, m_band->y(), width(), m_band->height() },
        { .color = kOwnedColor, .align = "center", .isOutlined = true });
    notice->setAlpha(0);
    Tween::to(*notice, kTextSeconds, { { "alpha", 0.5 } },
        { .onComplete = { this, &PanelOpenAwardAvatar::enableTap } });
}

void PanelOpenAwardAvatar::enableTap()
{
    m_picture->on(TouchEvent::kType, this, &PanelOpenAwardAvatar::touched);
}

void PanelOpenAwardAvatar::touched(Event& event)
{
    // Reacts to the release, not to the press.
    const auto touch = static_cast<TouchEvent&>(event).touch(*m_picture, TouchPhase::Ended);
    if (!touch || touch->isBrokenOff)
        return;
    // The callback captures nothing, so it doesn't lean on the panel that is being closed.
    ViewManager::instance().closePanel(className(), [] {
        announce(MainEvent::OPENAWARD_SHOW_AVATAR_GOON, Value::record());
        ModelGuide& tutorial = model<ModelGuide>();
        if (tutorial.guide && tutorial.guide->id == kGuideId && tutorial.guide->step == kGuideStep)
            tutorial.nextGuide();
    });
}
