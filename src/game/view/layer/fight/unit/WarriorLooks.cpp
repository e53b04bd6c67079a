/*
 * Shows a unit on the battlefield: its sprite, movement, tints, dust and texts. warriorSpr makes
 * the sprite when it is first asked for, while madeSprite only returns what exists, so the choice
 * between them decides whether a call may create one; both can give null. enter hangs the sprite
 * into the layer of its line and lets refreshPos place it, and clearLooks takes down the sprite
 * and the effects around it. Queued texts wait in popList until checkPop or flushPops shows them.
 */
#include "game/view/layer/fight/unit/Warrior.h"

#include "game/base/Shorthand.h"
#include "game/manager/EffectManager.h"
#include "game/manager/SkeletonManager.h"
#include "game/manager/SoundManager.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_TextPop.h"
#include "game/view/layer/effect/ParticleSprite.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/FightData.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/view/FightDrag.h"
#include "game/view/layer/fight/view/WarriorBar.h"
#include "game/view/layer/fight/view/WarriorSprite.h"

namespace {

constexpr double kFadeInTime = 0.5, kHideFadeTime = 0.3, kCheerDelay = 1.7;
constexpr double kPopInterval = 0.15;
constexpr int kMessageSize = 30;

// The speech bubble
constexpr double kBubbleWidth = 160;
constexpr double kBubbleLeftOfIcon = 10, kBubbleAboveIcon = 190;
constexpr double kBubbleBesideBar = 0.35, kBubbleAtBar = 0.95; // Of the bar's width and y.

}

// The sprite

WarriorSprite* Warrior::madeSprite() const { return static_cast<WarriorSprite*>(m_spr.get()); }

WarriorSprite* Warrior::warriorSpr()
{
    // A cleared unit must not get a new sprite from a late call, and a ball has none at all, so
    // callers have to expect null.
    if (!m_spr && !m_isCleared && !isBall()) {
        const auto sprite = make<WarriorSprite>(Value::record({ { "wr", this },
            { "id", SkeletonManager::hasRes(res()) ? res() : FightData::kStandIn }, { "isg", isGlobal },
            { "ct", touchType }, { "anm", animationName.empty() ? Value() : Value(animationName) } }));
        // Stored before load(), so that a call of warriorSpr during the loading finds this sprite
        // and doesn't make a second one.
        m_spr = sprite;
        sprite->load();
    }
    return madeSprite();
}

Node* Warrior::healthBar() const { return m_spr ? madeSprite()->warriorBar.get() : nullptr; }

bool Warrior::isInView()
{
    WarriorSprite* const sprite = warriorSpr();
    // Up to a third of the body may lie beyond the left edge: one that is 90 wide counts as soon
    // as its x is above -30. The right edge isn't tested.
    return sprite && sprite->updateBodyRect() && sprite->bodyRect->x + sprite->bodyRect->width / 3 > 0;
}

int Warrior::getOffsetY(double align) const
{
    // Made whole before the scaling as well as after it, so the result can differ from a single
    // conversion at the end.
    return i32(i32(warriorConfig().height * align) * ModelFight::PIXEL_Z);
}

void Warrior::enter(double delay)
{
    const PanelFight* const screen = PanelFight::instance;
    WarriorSprite* const sprite = warriorSpr();
    if (!sprite || !screen || !screen->hasLine(line))
        return;
    screen->getLineWarrior(line).addChild(sprite);
    sprite->setScaleX(sprite->scaleX()); // It may have been made before its unit had a side to face.
    clearTextPop();
    refreshPos({ .ease = "linear", .delay = delay });
    sprite->showOthers();
}

// Goes one of three ways. Without a time the sprite is set down at once and fades in; a living
// unit glides there, with dust if it runs forward; a fallen one moves with separate tweens for x
// and y.
void Warrior::refreshPos(const SpriteMove& move)
{
    WarriorSprite* const sprite = warriorSpr();
    if (!sprite)
        return;
    // The move may give another x or z than the unit's own, and neither is stored in the unit
    // here. The y is taken from the unit in each case.
    const int toZ = move.z.value_or(z);
    const double toX = ModelFight::getPixelX(move.x.value_or(x)), toY = ModelFight::getPixelY(y, toZ);
    if (move.time <= 0) {
        // A tween left from an earlier move would pull the sprite away from the position set next.
        PanelFight::scheduler().removeTarget(*sprite);
        sprite->setPosition(toX, toY);
        sprite->setAlpha(0);
        PanelFight::addTween(
            *sprite, kFadeInTime, { { "alpha", 1 } }, { .delay = move.delay, .easing = move.ease });
    } else if (hp > 0) {
        // Dust needs the ground and more than one pixel forwards, which is to the right for team 1
        // and to the left for team 2. From 100 to 130 team 1 gets 30 and raises dust; team 2 gets
        // -30, a step back, and raises none.
        showRun(toZ == 0 && (toX - sprite->x()) * (team == 1 ? 1 : -1) > 1);
        PanelFight::addTween(*sprite, move.time, { { "x", toX }, { "y", toY } }, { .easing = move.ease });
    } else {
        hideRun();
        PanelFight::scheduler().removeTarget(*sprite);
        // Only the height follows move.ease, which bends the path of the fall; x keeps the tween's
        // default.
        PanelFight::addTween(*sprite, move.time, { { "x", toX } });
        PanelFight::addTween(*sprite, move.time, { { "y", toY } }, { .easing = move.ease });
    }
    if (hasBuff(Buff::ENTER))
        sprite->setAlpha(0);
    sprite->setShadow(toZ);
    // The aim of a drag depends on where this unit stands, so it is worked out again after the
    // move.
    if (FightDrag* const drag = touchLayer(); drag && drag->aimWarrior == this)
        drag->refreshAim();
}

void Warrior::clearLooks()
{
    clearTextPop();
    hideRun();
    if (pathPs)
        std::exchange(pathPs, nullptr)->clear();
    // The member is emptied first, so the loop walks a list that nothing can change through
    // godPsList meanwhile.
    for (const auto& glow : std::exchange(godPsList, {}))
        glow->clear();
    if (WarriorSprite* const sprite = madeSprite())
        sprite->clear();
}

// Its animations

void Warrior::playMovement(const String& name)
{
    if (WarriorSprite* const sprite = madeSprite())
        sprite->playMovement(name);
}

void Warrior::stopMovement(const String& name)
{
    if (WarriorSprite* const sprite = madeSprite())
        sprite->stopMovement(name);
}

void Warrior::setTimeScale(double rate)
{
    WarriorSprite* const sprite = warriorSpr();
    if (!sprite)
        return;
    // A dead unit takes the rate as it is passed, so neither a pause nor a freeze holds up its
    // animation.
    if (hp > 0) {
        const CommandFight& fight = *CommandFight::instance;
        // Dragons come before ultimates: with both counts above 0, a unit that is super but no
        // dragon stands still too.
        const bool isFrozen = fight.dragonNum > 0 ? !isDragon() : fight.superNum > 0 && !isSuper();
        rate = !PanelFight::isPlay || isFrozen ? 0 : rate * lastRate * ModelFight::WARRIOR_SPR_RATE;
    }
    sprite->setTimeScale(rate);
}

void Warrior::play()
{
    WarriorSprite* const sprite = warriorSpr();
    if (!sprite)
        return;
    sprite->play();
    // Set on the sprite itself, past the pause and freeze rules of Warrior::setTimeScale.
    sprite->setTimeScale(1);
    // The dead, and everyone after a won scene, keep the alpha they have.
    if (hp > 0 && !isSceneWin)
        sprite->setAlpha(1);
}

void Warrior::stop()
{
    WarriorSprite* const sprite = warriorSpr();
    if (!sprite)
        return;
    showRun(false);
    sprite->stop();
    sprite->setTimeScale(0);
    if (hp > 0 && !isSceneWin)
        sprite->setAlpha(1);
}

void Warrior::toNormal(NormalOptions options)
{
    // A negative fightMs means the bench, where a unit is passed over unless it is to be added to
    // its line.
    WarriorSprite* const sprite = fightMs >= 0 || options.add ? warriorSpr() : nullptr;
    if (!sprite || !sprite->body())
        return;
    sprite->setScale(1);
    play();
    sprite->refreshBlendMode();
    if (options.reset) {
        lastRate = 1;
        sprite->setTimeScale(1);
        breakAction(Break::Stop);
    }
    if (const PanelFight* const screen = PanelFight::instance;
        options.add && screen && screen->hasLine(line)) {
        sprite->setPivot(0, 0);
        screen->getLineWarrior(line).addChild(sprite);
        clearTextPop(); // The move has emptied it.
    }
}

void Warrior::readyCheer()
{
    if (hp <= 0)
        return;
    // Back on the ground, since a unit may have been in the air when the fight ended.
    z = 0;
    showRun(false);
    PanelFight::delayCall({ this, &Warrior::cheer }, kCheerDelay);
}

void Warrior::cheer()
{
    breakAction(Break::Quietly);
    // The sprite may be gone after the 1.7 seconds of delay, and none is made for a cheer.
    if (WarriorSprite* const sprite = madeSprite())
        sprite->doMovement(WarriorSprite::CHEER0);
}

void Warrior::playVoice(int kind) const
{
    SoundManager::instance().playAvatarSound(warriorConfig().getSound(kind));
}

// Tints, dust and glow

void Warrior::refreshBlendMode()
{
    if (WarriorSprite* const sprite = madeSprite())
        sprite->refreshBlendMode();
}

void Warrior::fadeHidden(double alpha)
{
    if (const WarriorSprite* const sprite = madeSprite(); sprite && sprite->body())
        PanelFight::addTween(*sprite->body(), kHideFadeTime, { { "alpha", alpha } });
}

void Warrior::showRun(bool isShown)
{
    EffectManager& effects = EffectManager::instance();
    if (isSceneWin) {
        hideRun();
    } else if (!isShown) {
        // runPs is null from here on, so the next showRun(true) makes new dust, whereas a repeated
        // one keeps what there is.
        effects.clearEffect(std::exchange(runPs, nullptr).get());
    } else if (!runPs && m_spr && m_spr->parent()) {
        const Value dust = effects.getAttrs("run");
        dust.set("par", m_spr);
        dust.set("ap", Value::record({ { "t", 1 } }));
        runPs = effects.addEffectOne(dust);
    }
}

void Warrior::hideRun() { Tools::clearDisplayObject(std::exchange(runPs, nullptr)); }

void Warrior::setGod(bool isShown)
{
    // The recorded glows end in both cases, before showGod runs, so switching it on twice doesn't
    // pile them up.
    for (const auto& glow : std::exchange(godPsList, {}))
        glow->clearTween();
    if (WarriorSprite* const sprite = madeSprite(); sprite && isShown)
        sprite->showGod();
}

void Warrior::showMpWarn(int type)
{
    if (!superSkill || isWatched() || team == 2 || type == mpWarnType)
        return;
    // Remembered at once, so that the same type returns above next time. If the tutorial can't
    // start yet, the type is set back to kEnergyFull; a later call with kUltimateReady is then no
    // repeat and tries again.
    mpWarnType = type;
    WarriorSprite* const sprite = warriorSpr();
    if (hp < 0 || !sprite)
        return;
    CommandFight& fight = *CommandFight::instance;
    if (type != kUltimateReady) {
        sprite->refreshBlendMode();
    } else if (fight.canFightGuide("SUPER_1", id())) {
        // The tutorial points at it, so it waits until it has come onto the screen and can be tapped.
        if (fight.takesTouches() && isInView())
            fight.startFightGuide("SUPER_1", id());
        else
            type = mpWarnType = kEnergyFull;
    }
    // One bar stands over the fighter and one on the bench icon; either can be null.
    for (WarriorBar* const bar : { sprite->warriorBar.get(), warriorBar.get() }) {
        if (bar)
            bar->showSuper(type);
    }
}

// Floating texts

void Warrior::popMessage(int message, uint32_t color, int offsetY)
{
    addPop(Value::record(
        { { "info", msg(message) }, { "co", color }, { "size", kMessageSize }, { "y", offsetY } }));
}

void Warrior::addPop(const Value& pop)
{
    // Texts of the bench would wait for nothing: only fighters show theirs.
    if (!popList || !pop["info"] || fightMs < 0)
        return;
    pop.set("wr", this);
    // Only a text whose "d" isn't 0 is queued. How large it is doesn't matter here, as checkPop
    // spaces the queue by its own count.
    if (pop["d"].toNumber() == 0)
        showOverHead(pop);
    else
        popList->push_back(pop);
}

void Warrior::showOverHead(const Value& pop)
{
    // A text that finds no bar over the unit is dropped, not kept for later.
    if (const PanelFight* const screen = PanelFight::instance; screen && screen->infoSpr && healthBar())
        screen->infoSpr->popText(pop);
}

// A call either counts down or shows one text. If POP_CD were 3, a text would come on the first
// call, the next three would count, and the fifth would show the next text.
void Warrior::checkPop()
{
    if (popCd > 0) {
        --popCd;
    } else if (popList && !popList->empty()) {
        showOverHead(popList->front());
        popList->pop_front();
        popCd = ModelFight::POP_CD;
    }
}

void Warrior::flushPops()
{
    if (!popList)
        return;
    int count = 0;
    // The queue is emptied at once and its texts are spread over time: the first has a delay of 0,
    // the second 0.15 and the third 0.3 seconds. Each call holds its own pop, so it doesn't depend
    // on the list any more.
    for (const Value& pop : std::exchange(*popList, {}))
        PanelFight::delayCall({ this, [this, pop] { showOverHead(pop); } }, count++ * kPopInterval);
    popCd = ModelFight::POP_CD;
}

// The speech bubble

void Warrior::showPop(const String& text, int seconds, bool onlyFirst)
{
    const bool isOnBench = fightMs < 0;
    const WarriorSprite* const sprite = madeSprite();
    if (hp <= 0 || text.empty() || (onlyFirst && textPop))
        return;
    // healthBar() has to be asked first: it is null without a sprite, and only then may
    // sprite->main be read.
    if (isOnBench ? !icon || isWatched() : !healthBar() || !sprite->main)
        return;
    // The side of the bubble is settled when it is made. A unit that changes between bench and
    // field therefore needs clearTextPop in between, as enter and toNormal do it.
    if (!textPop)
        textPop = make<C_TextPop>(kBubbleWidth,
            isOnBench       ? C_TextPop::TEXTPOP_TOP
                : team == 1 ? C_TextPop::TEXTPOP_LEFT
                            : C_TextPop::TEXTPOP_RIGHT);
    if (team == 2) // Its figure is mirrored.
        textPop->setScaleX(-1);
    Container& holder = isOnBench ? *icon : *sprite->main;
    if (textPop->parent() != &holder)
        holder.addChild(textPop);
    // On the field the mirrored bubble of team 2 is moved by its own width as well: with a bubble
    // of 160 and a bar of 100, team 1 gets x 35 and team 2 gets 195.
    if (isOnBench)
        textPop->setPosition(-kBubbleLeftOfIcon - textPop->width() / 2, -kBubbleAboveIcon);
    else
        textPop->setPosition((team == 2 ? textPop->width() : 0) + healthBar()->width() * kBubbleBesideBar,
            healthBar()->y() * kBubbleAtBar);
    textPop->show(text, seconds);
}

void Warrior::clearTextPop() { Tools::clearDisplayObject(std::exchange(textPop, nullptr)); }
