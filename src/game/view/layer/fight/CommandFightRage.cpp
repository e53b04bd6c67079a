/*
 * Carries one enemy's rage from the tap to the reward, as a chain of timed steps. readyRage notes
 * the unit, checkRage freezes the battle and turns the camera, and startRage lifts the figure
 * above a cover and lets swipes reach injuredRageWarrior. removeRage then starts the way out
 * through burstRage, clearBlackRage and clearRage, each planned by the one before. rageMS tells
 * the phase, 0 meaning that no rage is going on, and rageWarrior holds the unit until clearRage
 * gives it up.
 */
#include "game/base/Shorthand.h"
#include "game/manager/EffectManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/effect/EffectLayer.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/FightData.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/fight/view/FightDrag.h"
#include "game/view/layer/fight/view/FightLine.h"
#include "game/view/layer/fight/view/FightPop.h"
#include "game/view/layer/fight/view/WarriorSprite.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "platform/app/Random.h"

#include <numbers>

// The player taps a raging enemy, sees it alone before a bright cover, and cuts it by swipes while the battle
// stands still.
namespace {

// Seconds of battle time
constexpr double kOpeningTime = 0.3, kFadeTime = 0.2, kBurstTime = 1, kCoverFadeTime = 0.5, kReturnTime = 0.4;
constexpr double kLineReturnTime = 0.5, kOrbSpreadTime = 0.5;

constexpr double kTargetFocus = 6, kTargetZoom = 1.5, kTargetScale = 1.2;
constexpr double kFadeSpeed = 0.3;
constexpr int kTutorialSwipes = 19;
constexpr double kCutJitter = 25, kCutAngleJitter = 0.2;
constexpr Point kCrossOffset { -198, -350 };
constexpr int kOrbsOfEach[] { 3, 2, 2, 1, 1 }; // By the number of own fighters.
constexpr double kOrbRing = 100;

// Evenly spread between -reach and reach: a draw of 0.75 with reach 25 gives 12.5.
double jitter(double reach) { return (2 * randomUnit() - 1) * reach; }

void showCut(WarriorSprite& figure, double angle, Container* back, Container& front)
{
    figure.doMovement(WarriorSprite::INJURED, /*noRepeat*/ true);
    const Point offset { jitter(kCutJitter), jitter(kCutJitter) };
    // Offset and angle are drawn once and used for both effects, so that the part behind the
    // figure and the part before it form a single cut.
    angle += jitter(kCutAngleJitter);
    EffectManager& effects = EffectManager::instance();
    const Value behind = effects.getAttrs("fight_rage_bg"), before = effects.getAttrs("fight_rage_fg");
    behind.set("rota", angle);
    behind["ap"].set("rota", angle);
    before.set("rota", angle);
    // The rear container is missing once a pause has taken the cover's sprite away; the front part
    // is still shown.
    if (back)
        figure.popEffectTop(behind, back, offset);
    figure.popEffectTop(before, &front, offset);
}

Point placeOnScreen(const Node& figure) { return figure.toGlobal({}); }

void sendOrb(Point from, double angle, Node& receiver, Container& layer)
{
    EffectManager& effects = EffectManager::instance();
    const Value record = effects.getAttrs("god7");
    if (!record["xml"])
        return;
    record.set("ex", from.x); // The emitter flies and leaves a trail.
    record.set("ey", from.y);
    record.set("par", &layer);
    record.set("isg", 1);
    record.set("t", 6); // It ends even when the battle does, in the middle of its flight.
    const Ref<Node> orb = effects.addEffectOne(record);
    if (!orb)
        return;
    // The orb first flies outwards to a point on a ring around the target, for angle 0 that is 100
    // to the right, and from there curves to its receiver.
    const Point rest { from.x + std::cos(angle) * kOrbRing, from.y + std::sin(angle) * kOrbRing };
    const Value leg = Value::record({ { "d", 0.5 }, { "t", 1.2 }, { "dt", 1 }, { "agl", 10 }, { "ragl", 30 },
        { "through", 0 }, { "isg", 0 } });
    const Value flight = Value::record({ { "delay", 0.2 }, { "isg", 1 }, { "par", &layer },
        { "source", Value::list({ Value::record({ { "x", rest.x }, { "y", rest.y } }) }) },
        { "target", Value::list({ &receiver }) }, { "curve", Value::list({ leg }) } });
    // The curve starts only when the first tween is complete, because its source is the resting
    // point. The callback holds the orb by a plain pointer, so the orb is named along with it.
    PanelFight::addTween(*orb, kOrbSpreadTime, { { "emitterX", rest.x }, { "emitterY", rest.y } },
        { .onComplete = { orb.get(),
              [orb = orb.get(), flight] { EffectManager::instance().tweenCurve(*orb, flight); } } });
}

}

void CommandFight::readyRage(Warrior& unit)
{
    // Until checkRage opens the rage a later request replaces an earlier one; once it is open,
    // requests are dropped.
    if (rageMS == 0)
        rageWarrior = &unit;
}

// A request waits until its unit is on the ground.
void CommandFight::checkRage()
{
    if (!rageWarrior || rageMS != 0 || m_isRageOpen || !rageWarrior->canRage())
        return;
    Warrior& target = *rageWarrior;
    // A player who has tapped a raging enemy needs no lesson in it, so RAGE_1 is marked as done
    // for this unit and checkTapGuides will not begin it.
    finishFightGuide("RAGE_1", target.id());
    rageMS = kRageOpening;
    allStop();
    // Set before checkLine, which reads it for the line's focus rate. clearRage puts it back to 1.
    target.focusRate = kTargetFocus;
    checkLine(target.line, kOpeningTime);
    panel().fightLine->cameraLine(/*isInit*/ false, target.line, kTargetZoom);
    target.toNormal();
    if (WarriorSprite* const figure = target.warriorSpr())
        figure->stopMovement();
    later(kOpeningTime, &CommandFight::startRage);
}

void CommandFight::startRage()
{
    // The Ref keeps the unit alive through the calls below, even if one of them resets
    // rageWarrior. Without a target, as after clearWarriorList, the chain ends here.
    const Ref<Warrior> target = rageWarrior;
    if (!target)
        return;
    const bool isTaught = startFightGuide("RAGE_2", target->id()) && model<ModelGuide>().isGuide();
    // During the lesson the time is kHeld in place of the usual allowance, so that the player can
    // read and try.
    rageMS = isTaught ? kHeld : ModelFight::INJURED_RAGE_MS;
    target->play(); // The lesson has stopped everybody.
    m_isRageOpen = true;
    panel().fightPop->addBlack({}, Tools::getBlendMode({}, 2, 2, 2), 1);
    FightDrag& touches = *panel().fightDrag;
    touches.rageSprite = make<BaseSprite>();
    // Added before the figure is lifted into the same container, so it lies behind the figure;
    // showCut uses it for the rear half of a cut.
    panel().popSpr->addChild(touches.rageSprite);
    liftFigure(*target);
    target->clearTextPop();
    if (WarriorSprite* const figure = target->warriorSpr())
        figure->setScale(kTargetScale);
    touches.startRageWarrior();
}

void CommandFight::injuredRageWarrior(double angle)
{
    // This comes before the checks, so a swipe moves the tutorial on even when it does no damage.
    model<ModelGuide>().nextGuide();
    const Ref<Warrior> target = rageWarrior;
    if (rageMS <= 0 || !target || target->hp <= 0 || !fightData())
        return;
    // Worked out anew for each cut from the player's power: a share of it plus a fixed part,
    // rounded up.
    rageDamage = Tools::toCeil(
        fightData()->power1 * ModelFight::INJURED_RAGE_DAMAGE_A + ModelFight::INJURED_RAGE_DAMAGE_B);
    const FightDrag& touches = *panel().fightDrag;
    if (WarriorSprite* const figure = target->warriorSpr())
        showCut(*figure, angle, touches.rageSprite.get(), *panel().popSpr);
    target->injured(rageDamage, Value::record());
    // Only a time above the usual allowance, as in a held lesson, can end the rage here, and then
    // only with the target at 1 hit point or less and a combo of at least 19.
    if (target->hp <= 1 && rageMS > ModelFight::INJURED_RAGE_MS && touches.rageCombo >= kTutorialSwipes)
        removeRage();
}

void CommandFight::removeRage()
{
    // Taking the flag down at once makes a second call do nothing, so the closing steps cannot be
    // planned twice.
    if (!std::exchange(m_isRageOpen, false))
        return;
    rageMS = kRageClosing;
    const FightDrag& touches = *panel().fightDrag;
    if (!touches.rageSprite || !touches.rageComboSpr) { // A pause has taken them away.
        // With nothing left to fade or burst, the show is skipped, but the buff must still go and
        // the later steps must still run.
        rageWarrior->removeBuff(Buff::RAGE);
        clearBlackRage();
        return;
    }
    Tools::removeTweens(touches.rageComboSpr.get());
    PanelFight::addTween(*touches.rageComboSpr, kFadeTime, { { "alpha", 0.1 } });
    PanelFight::addTween(*touches.rageSprite, kFadeTime, { { "alpha", 0.3 } });
    // The fade plays slowed down. The former speed travels in the callback, as the shared value
    // has been overwritten by then.
    const double speed = std::exchange(PanelFight::lockFps, kFadeSpeed);
    PanelFight::delayCall({ this, [this, speed] { burstRage(speed); } }, kFadeTime);
}

void CommandFight::burstRage(double fps)
{
    const Ref<Warrior> target = rageWarrior;
    if (!target)
        return;
    PanelFight::lockFps = fps;
    target->removeBuff(Buff::RAGE);
    ModelFight::BLACK_RATE = ModelFight::kUsualBlackRate;
    // Planned before the check for the sprites, so that a missing figure or cover costs only the
    // show, and the battle still gets going again.
    later(kBurstTime, &CommandFight::clearBlackRage);

    WarriorSprite* const figure = target->warriorSpr();
    const FightDrag& touches = *panel().fightDrag;
    if (!figure || !touches.rageSprite || !touches.rageComboSpr)
        return;
    figure->doInjured();
    figure->injured(2);
    // removeRage faded this sprite to 0.3; it now carries the cross, so the old cuts are cleared
    // and it is made opaque again.
    touches.rageSprite->setAlpha(1);
    Tools::clearChildren(touches.rageSprite.get());
    touches.rageComboSpr->setAlpha(1);

    EffectManager& effects = EffectManager::instance();
    const Value quake = Value::record({ { "t", 0.5 }, { "dis", 150 } });
    // Taken before the quake begins to shake the figure, since the cross and the orbs are placed
    // by it.
    const Point place = placeOnScreen(*figure);
    effects.screenQuake(touches.rageSprite.get(), quake);
    effects.screenQuake(figure, quake);
    const Value cross = effects.getAttrs("vrask_rage_x");
    cross.set("x", place.x + kCrossOffset.x);
    cross.set("y", place.y + kCrossOffset.y);
    cross.set("par", touches.rageSprite);
    effects.addEffectOne(cross);
    const Value splash = effects.getAttrs("vrask_rage_bg");
    splash.set("par", touches.rageComboSpr);
    splash.set("i", touches.rageComboSpr->childCount());
    effects.addEffectOne(splash);

    // No orbs for the final kill. A target at 1 hit point still counts as living, so one other
    // enemy on the field makes 2 and the orbs fly.
    if (target->hp > 1 || getTeamAliveNum(2, /*withBench*/ false) > 1)
        sendOrbs({ place.x, place.y + target->getOffsetY(0.5) });
}

// Only a sight; the reward comes with clearRage.
void CommandFight::sendOrbs(Point from)
{
    const WarriorList fighters = getLineList(1, kAll, kLiving);
    Container* const layer = EffectManager::instance().layer();
    // The table ends at five fighters; with none or with more no orbs are sent, which also keeps
    // the index below in range.
    if (!layer || fighters.empty() || fighters.size() > std::size(kOrbsOfEach))
        return;
    // One draw serves all: three fighters get 2 or 3 orbs each, 6 or 9 together.
    const size_t each = kOrbsOfEach[fighters.size() - 1] + Tools::getRandom(0, 1),
                 count = each * fighters.size();
    for (size_t orb = 0; orb < count; ++orb)
        if (Node* const receiver = fighters[orb / each]->spr())
            sendOrb(from, 2 * std::numbers::pi * orb / count, *receiver, *layer);
}

void CommandFight::clearBlackRage()
{
    if (!rageWarrior)
        return;
    panel().fightPop->clearPause(kCoverFadeTime);
    panel().fightDrag->clearRage();
    rageWarrior->setTimeScale(1);
    rageWarrior->toNormal({ .add = true });
    later(kReturnTime, &CommandFight::clearRage);
}

void CommandFight::clearRage()
{
    m_isRageOpen = false;
    // The member is emptied while the local Ref keeps the unit, so a repeated call gives no second
    // reward and only tidies up.
    if (const Ref<Warrior> target = std::exchange(rageWarrior, nullptr)) {
        target->focusRate = 1;
        checkLine(target->line, kLineReturnTime);
        // A longer combo lowers the reduction and the floor is 0. If the rate were 0.05, a combo
        // of 8 would leave 0.6 and one of 20 nothing.
        double reduce = std::max(0.0, 1 - panel().fightDrag->rageCombo * ModelFight::RAGE_COMBO_RATE);
        // At 1 hit point or less the target counts as beaten and dies only here, after the show;
        // the reward is then not reduced, whatever the combo.
        if (target->hp <= 1) {
            startFightGuide("RAGE_3", target->id());
            target->dead();
            reduce = 0;
        }
        if (const Value reward = systemConstant("fight_rage"))
            for (const auto& unit : getLineList(1, kAll, kLiving))
                unit->addBuffs(reward, { .reduce = reduce });
    }
    // Kept until the death and the rewards are done: while it is not 0, readyRage refuses requests
    // that these may cause.
    rageMS = 0;
    if (isFight)
        allPlay();
    panel().fightPop->clearPause();
    panel().fightDrag->clearRage();
}
