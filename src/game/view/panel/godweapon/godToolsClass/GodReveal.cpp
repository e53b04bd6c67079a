/*
 * Runs a timed show in three stages. init() darkens the stage, grows the artifact and starts the
 * letters; after kShowSeconds a delayed call starts flyAway(), which fades the name and spins the
 * artifact towards the goal; when that tween completes, end() removes the component and reports to
 * m_onEnd.
 */
#include "game/view/panel/godweapon/godToolsClass/GodReveal.h"

#include "game/base/Shorthand.h"
#include "game/utils/Config.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/godweapon/godToolsClass/GodParts.h"
#include "platform/display/Quad.h"
#include "platform/display/Tween.h"
#include "platform/value/TextUnits.h"

#include <numbers>

using namespace GodParts;

namespace {

constexpr double kMaskAlpha = 0.7;
constexpr double kLetterBox = 80, kLetterY = 200, kWideStep = 120, kStep = 60;
constexpr int kLetterSize = 60;
constexpr double kFirstLetterSeconds = 0.5, kNextLetterSeconds = 0.2, kLetterSeconds = 0.5;
constexpr Point kArtifact { 330, 425 };
constexpr double kGrowSeconds = 0.8, kShowSeconds = 2.2, kFlightSeconds = 0.5;

}

GodReveal::GodReveal(String gid, String artifactName, Point goal, Callback<void()> onEnd)
    : m_gid(std::move(gid))
    , m_artifactName(std::move(artifactName))
    , m_goal(goal)
    , m_onEnd(std::move(onEnd))
{
}

void GodReveal::init()
{
    const auto mask = make<Quad>(gameModel().stageWidth, gameModel().stageHeight, 0, kMaskAlpha);
    // The stage's origin in this component's own coordinates. The mask starts there, so it covers
    // the whole stage even when the parent is offset.
    const Point corner = toLocal({});
    mask->setPosition(corner.x, corner.y);
    addChild(mask);

    m_artifact = Place::group(*this, kArtifact);
    Place::glow(*m_artifact, {});
    effect(*m_artifact, m_gid);
    m_artifact->setScale(0.2);
    m_artifact->setAlpha(0);
    Tween::to(*m_artifact, kGrowSeconds, { { "scaleX", 1 }, { "scaleY", 1 }, { "alpha", 1 } },
        { .easing = "easeIn" });
    addName();
    delayedCall(kShowSeconds, { this, &GodReveal::flyAway }, { .owner = this });
}

void GodReveal::addName()
{
    m_letters = Place::group(*this, { 0, kLetterY });
    // Splits by character and not by byte, so a letter of several bytes stays whole and the count
    // is right for the centring.
    const std::u32string letters = toCharacters(m_artifactName);
    const auto count = static_cast<double>(letters.size());
    double index = 0;
    for (const char32_t character : letters) {
        const String text = fromCharacters({ &character, 1 });
        // The letters start wide apart and close up. For three of them the start is (640 - 360) /
        // 2 + 80 = 220, then 340 and 460; the targets below are 270, 330 and 390. The targets
        // centre on 330 for a name of any length, which is also the artifact's x.
        const Rect box { (kHall.x - kWideStep * count) / 2 + kLetterBox + kWideStep * index, 0, kLetterBox,
            kLetterBox };
        const auto letter = Place::label(*m_letters, text, box, { .size = kLetterSize, .align = "center" });
        letter->setFontName(Config::FONT_BITMAP);
        letter->setPivot(kLetterBox / 2, kLetterBox / 2);
        letter->setScale(2);
        letter->setAlpha(0.7);
        letter->setVisible(false);
        const double x = (kHall.x - kStep * count) / 2 + kLetterBox / 2 + kStep * index;
        Tween::to(*letter, kLetterSeconds, { { "scaleX", 1 }, { "scaleY", 1 }, { "alpha", 1 }, { "x", x } },
            { .delay = kFirstLetterSeconds + kNextLetterSeconds * index++,
                .easing = "easeOutElastic",
                .onStart = { letter.get(), [shown = letter.get()] { shown->setVisible(true); } } });
    }
}

void GodReveal::flyAway()
{
    Tween::to(*m_letters, kFlightSeconds, { { "alpha", 0 } });
    Tween::to(*m_artifact, kFlightSeconds,
        { { "scaleX", 0 }, { "scaleY", 0 }, { "alpha", 0 }, { "rotation", 4 * std::numbers::pi },
            { "x", m_goal.x }, { "y", m_goal.y } },
        { .easing = "easeOut", .onComplete = { this, &GodReveal::end } });
}

void GodReveal::end()
{
    removeFromParent(Disposal::Dispose);
    m_onEnd();
}
