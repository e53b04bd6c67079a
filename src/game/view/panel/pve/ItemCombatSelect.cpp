/*
 * Draws a stage's icon with its stars and turns a tap into a request to scroll to that stage. init
 * shows the stars at once or, for the stage just played, hands them to star_anmition, which
 * reveals them one after another and ends in endCelebration. That step may announce a further
 * scroll, and until then isCelebrating is true. The item never changes the selection itself: it
 * reads ModelPVE and announces events.
 */
#include "game/view/panel/pve/ItemCombatSelect.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/EffectManager.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/ItemIcon.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/pve/StageParts.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"

using namespace StageParts;

namespace {

constexpr int kLockedText = 20914;

constexpr double kMiddle = ItemCombatSelect::kSize / 2;
constexpr double kStarStep = 30, kStarY = 114;
constexpr double kStarsBeginSeconds = 0.5, kStarSeconds = 0.3, kSparkSeconds = 0.5;
constexpr double kSparkScale = 0.4;

}

void ItemCombatSelect::init()
{
    const ModelPVE& pve = model<ModelPVE>();
    name = id();
    // Set before addPicture, which greys the picture by it.
    m_isOpen = pve.checkCombatIsPassByCombatId(id(), pve.type);
    if (pve.isFrontier(id()))
        Place::effectFrom(*this, Config::EFFECT_ITEM_PVE);
    addPicture();
    const int stars = std::clamp(data()["star"].toInt(), 0, ModelPVE::kAllStars);
    // Both are needed: the flag asks for the animation, the id picks the one stage that plays it.
    // Otherwise a stage without stars shows no empty ones either.
    if (pve.m_playStarMc && pve.m_preSelect["id"] == id())
        star_anmition(stars);
    else if (stars > 0)
        for (int position = 0; position < ModelPVE::kAllStars; ++position)
            addStar(position, position < stars);
    // The picture takes no touches, so this square over the whole item receives them.
    addChild(make<Quad>(kSize, kSize, 0, 0));
    on(TouchEvent::kType, this, &ItemCombatSelect::onTouch);
}

void ItemCombatSelect::addPicture()
{
    const String chapter = data()["battleId"].toText();
    const int order = model<ModelPVE>().getIndexByBigCombat(id(), chapter);
    const String unit = gameModel().cfg_Battle[chapter]["stage_icon"][order].toText();
    Ref<Node> picture = unit.empty() ? nullptr : Tools::getIcon(*this, unit);
    if (const auto portrait = refCast<ItemIcon>(picture))
        portrait->clearType();
    if (!picture) {
        // Used if the chapter names no icon for this stage. Unlike getIcon, which is given the
        // parent, getImage leaves adding the picture to the caller.
        picture = Tools::getImage(numbered(Config::UI_BG_PVE_COMBAT_, ModelPVE::isCombat_B(id()) ? 0 : 1));
        addChild(picture);
    }
    picture->setTouchable(false);
    // Rounded to whole pixels: the middle is 51.5, so a picture 80 wide would start at 11.5 and is
    // put at 12.
    picture->setPosition(
        std::round(kMiddle - picture->width() / 2), std::round(kMiddle - picture->height() / 2));
    if (!m_isOpen)
        Tools::setGrayFilter(*picture);
}

Ref<Node> ItemCombatSelect::addStar(int position, bool isEarned)
{
    // Positions 0, 1 and 2 lie at x 21.5, 51.5 and 81.5, so position 1 is in the middle.
    const auto star = Tools::getImage(
        numbered(Config::UI_BG_STAR2_, isEarned), kMiddle + (position - 1) * kStarStep, kStarY, true);
    addChild(star);
    return star;
}

void ItemCombatSelect::star_anmition(int stars)
{
    model<ModelPVE>().isCombatFirst = false;
    m_isCelebrating = true;
    double shownSeconds = 0;
    for (int position = 0; position < ModelPVE::kAllStars; ++position) {
        addStar(position, false);
        if (position >= stars)
            continue;
        // The earned star lies hidden over the empty one until its spark has played.
        const Ref<Node> star = addStar(position, true);
        star->setVisible(false);
        const Value spark = Value::record({ { "id", "starup" }, { "rid", "ui" }, { "par", this },
            { "x", star->x() }, { "y", star->y() }, { "sc", kSparkScale } });
        // The first spark starts at 0.8 s and its star shows at 1.3 s; the second pair follows at
        // 1.1 s and 1.6 s.
        const double sparkSeconds = kStarsBeginSeconds + kStarSeconds * (position + 1);
        shownSeconds = sparkSeconds + kSparkSeconds;
        delayedCall(
            sparkSeconds, [spark] { EffectManager::instance().addEffectOne(spark); }, { .owner = this });
        delayedCall(shownSeconds, [star] { star->setVisible(true); }, { .owner = this });
    }
    // shownSeconds still holds the time of the last earned star. With no star it is 0, and the
    // celebration ends without a wait.
    delayedCall(shownSeconds, { this, &ItemCombatSelect::endCelebration }, { .owner = this });
}

void ItemCombatSelect::endCelebration()
{
    m_isCelebrating = false;
    // Asked again because the flag may have been cleared while the stars appeared.
    if (model<ModelPVE>().m_playStarMc)
        announce(MainEvent::PVE_SCROLL_CHANGE_COMBAT, Value::record({ { "add", -1 } }));
}

void ItemCombatSelect::onTouch(Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*this, TouchPhase::Ended);
    if (!touch || touch->isBrokenOff || !Rect { 0, 0, kSize, kSize }.contains(touch->position(*this)))
        return;
    ModelPVE& pve = model<ModelPVE>();
    if (!m_isOpen) {
        toast(kLockedText);
    } else if (pve.select["id"] != id() && !pve.isAnimating()) {
        pve.m_change_type = false;
        // Tells the stage's place among those on show. The stage already selected, or a tap during
        // an animation, announces nothing.
        announce(MainEvent::PVE_SCROLL_COMBATINFO_SPR,
            Value::record({ { "selectIndex", pve.m_showCombatArr.indexOf(id()) } }));
    }
}
