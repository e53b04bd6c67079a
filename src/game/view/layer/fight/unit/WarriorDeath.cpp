/*
 * Settles who can be hit, how a warrior is thrown about and how it leaves the fight. dead() is the
 * hub: it marks the death by zeroing storeHpPoint, tries to bring on a bench warrior, lets the
 * fight judge its end, then knocks the body back, clears the buffs, rewards the killer, drops
 * boxes and fades the body. The order matters, because later steps read what earlier ones set. The
 * rest keeps the bars in step with hit points and energy and reacts when hit points run low.
 */
#include "game/view/layer/fight/unit/Warrior.h"

#include "game/base/Shorthand.h"
#include "game/manager/EffectManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/effect/ParticleSprite.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/unit/Bullet.h"
#include "game/view/layer/fight/view/FightUi.h"
#include "game/view/layer/fight/view/WarriorBar.h"
#include "game/view/layer/fight/view/WarriorSprite.h"
#include "game/view/layer/guide/ModelGuide.h"

#include <numeric>

namespace {

constexpr int kLowHpMessage = 35033;
constexpr int kCampaign = 0;
constexpr int kDeathBlow = 400, kDeathPush = -700;
constexpr double kRiseTime = 0.1, kFallTime = 0.2; // Of the body that is knocked back.
constexpr double kHaloFadeTime = 1, kLyingTime = 1.8, kBodyFadeTime = 0.6;
constexpr Point kBag { 530, 80 };
constexpr int kMostBoxes = 100; // The count is the server's.

}

// Without a searcher only the states that shut out everybody count. With one, a bullet also cannot
// hit the same warrior twice, while the searcher's own team is not stopped by INVINCIBLE or HIDE.
bool Warrior::isInvincible(const BaseUnit* searcher) const
{
    if (hp <= 0 || fightMs < 0 || isBall() || isDragon() || hasBuff(Buff::ENTER) || hasBuff(Buff::SCENE))
        return true;
    if (!searcher)
        return false;
    const Bullet* const bullet = searcher->asBullet();
    if (bullet && bullet->hasHit(*this))
        return true;
    if (searcher->team == team)
        return false;
    // HIDE does not protect from a bullet with aoe set; INVINCIBLE does.
    return hasBuff(Buff::INVINCIBLE) || (hasBuff(Buff::HIDE) && !(bullet && bullet->aoe != 0));
}

// Knock-backs

void Warrior::breakAction(Break kind)
{
    if (WarriorSprite* const sprite = madeSprite(); sprite && kind == Break::Hurt)
        sprite->doInjured();
    else if (kind == Break::Stop)
        stopMovement({});
    hideRun();
    if (currSkillStep) {
        currSkillStep.reset();
        resetCd();
    }
}

void Warrior::blow(int strength)
{
    if (checkImmune("blow"))
        return;
    breakAction(Break::Hurt);
    const double lift = Tools::toInt(strength * ModelFight::BLOW_RATE * 4);
    if (lift < 0) {
        z = std::max(0, i32(z + lift));
        zSpeed = std::min(zSpeed, lift * 0.2);
    } else {
        // Blows add up as squares, so one in mid-air gains less height: a lift of 30 at height 40
        // gives 50, not 70.
        z = i32(std::sqrt(lift * lift + static_cast<double>(z) * z));
        zSpeed = std::max(zSpeed, lift * 0.2);
    }
}

int Warrior::fall()
{
    if (z == 0)
        return 0;
    zSpeed += static_cast<double>(ModelFight::WARRIOR_Z_ACC) / ModelFight::ACT_MS;
    z = std::max(0, i32(z + zSpeed));
    if (WarriorSprite* const sprite = madeSprite(); sprite && z == 0)
        sprite->refreshInjured();
    return z;
}

bool Warrior::finalX(Limits limits)
{
    const CommandFight& fight = *CommandFight::instance;
    const int before = x;
    if (limits.out) {
        const bool isWon = line < std::ssize(fight.lineWinnerList) && fight.lineWinnerList[line] != 0;
        // A line with a winner is open to its very ends. Elsewhere, with a margin of 60, an x of
        // 20 becomes 60 and the result is false.
        const double margin = isWon ? 0 : static_cast<double>(ModelFight::LINE_X_EXTENSION) + radii;
        x = i32(std::max(margin, std::min<double>(x, ModelFight::LINE_X - margin)));
    }
    if (limits.in)
        x = fight.getFinalX(team, line, x, radii);
    return x == before;
}

// Death

bool Warrior::isBlowDead() const
{
    return CommandFight::instance && CommandFight::instance->winner == 1 && storeHpPoint <= 0
        && initAttrs.blowDead;
}

void Warrior::dead(Warrior* killer)
{
    // storeHpPoint is zeroed below, so a second call for the same death does nothing.
    if (storeHpPoint <= 0)
        return;
    CommandFight& fight = *CommandFight::instance;
    chargeDragon(); // The death that decides the wave counts, too; its dragon can be called in the next.
    storeHpPoint = storeMpPoint = 0;
    toNormal({ .reset = true });
    // 0 or a positive rest becomes -1, while -50 stays.
    hp = std::min(hp, -1);
    mp = 0;
    WarriorSprite* const sprite = warriorSpr();
    if (sprite && sprite->warriorBar)
        sprite->warriorBar->dead();
    showMpWarn(kNoWarn);
    const bool hasTurned = turnOnDeath();
    fight.deadWarrior = this;
    fight.checkEnd();

    // isBlowDead() reads fight.winner, so it is asked after checkEnd(), which may settle the
    // winner.
    if (!hasTurned && !isBlowDead())
        knockBack();
    // knockBack() drops the step through blow(), but not when it is skipped or the blow is
    // refused.
    currSkillStep.reset();
    if (sprite && !isBlowDead())
        sprite->doMovement(WarriorSprite::DEAD, /*noRepeat*/ true);
    if (!isExtra())
        fight.checkBench(team, line);
    fight.checkLine(line, 1);
    flushPops();
    // Comes after knockBack(), whose blow() still asks the immunity buffs.
    removeBuff();
    retreat(Figure::Keep);
    focusRate = 1;
    greyIcon();
    if (pathPs)
        pathPs->clearTween();
    setGod(false);

    // A buff that kills names no attacker, so there may be nobody to reward.
    if (killer)
        killer->addMp(ModelFight::MP_KILL);
    drop();
    playVoice(WarriorConfig::SOUND_DEAD);
    fadeBody();
}

bool Warrior::turnOnDeath()
{
    // A nonzero rate is for refreshHp(), which turns the warrior while it still lives.
    if (!canTurn() || turn["hprate"].toNumber() != 0)
        return false;
    hp = 1; // Only the living can turn.
    const bool hasTurned = CommandFight::instance->turnBenchWarrior(this, nullptr);
    hp = -1;
    return hasTurned;
}

// The body rises to halfway between its old and new place, then falls. If the push takes x from
// 900 to 200, it is at 550 after 0.1 s and on the ground 0.2 s later.
void Warrior::knockBack()
{
    const int from = x;
    blow(kDeathBlow);
    checkMove(kDeathPush);
    refreshPos({ .x = std::midpoint(from, x), .time = kRiseTime });
    PanelFight::delayCall(
        { this, [this] { refreshPos({ .z = 0, .time = kFallTime, .ease = "easeIn" }); } }, kRiseTime);
}

void Warrior::fadeBody()
{
    WarriorSprite* const sprite = madeSprite();
    if (!sprite || !sprite->body())
        return;
    if (sprite->haloSpr)
        PanelFight::addTween(*sprite->haloSpr, kHaloFadeTime, { { "alpha", 0 } }, { .easing = "easeOut" });
    sprite->body()->setAlpha(1);
    // The body lies for 1.8 s and fades for 0.6 s, so it is gone after 2.4 s. One that
    // isBlowDead() is not cleared from here.
    if (!isBlowDead())
        PanelFight::delayCall({ this, &Warrior::deadClear }, kLyingTime);
}

void Warrior::deadClear()
{
    if (m_spr)
        PanelFight::addTween(*m_spr, kBodyFadeTime, { { "alpha", 0 } },
            { .easing = "easeInOut", .onComplete = [sprite = m_spr.get()] { Tools::clearEffect(sprite); } });
}

void Warrior::drop()
{
    PanelFight* const screen = PanelFight::instance;
    if (dropNum <= 0 || team == 1 || !screen)
        return;
    const Value boxes = Value::list();
    // dropNum is zeroed at once, so the boxes fall only once. Of 250 boxes, 100 fall and the rest
    // are given up.
    for (int left = std::min(std::exchange(dropNum, 0), kMostBoxes); left > 0; --left)
        boxes.push(Value::record({ { "id", "box" }, { "rid", "ui" }, { "loop", 1 } }));
    // The boxes land later, when the panel may be gone.
    const auto landed = [hud = Weak<FightUi>(screen->fightUi)] {
        if (hud)
            hud->refreshBag();
    };
    EffectManager::instance().drops(boxes,
        Value::record(
            { { "par", screen->uiSpr }, { "wr", this }, { "x2", kBag.x }, { "y2", kBag.y }, { "sx", 0 },
                { "sy", 0 }, { "ay", 0 }, { "d", 0 }, { "t", 0.7 }, { "fun", asFunction(landed) } }));
}

// Bars, and what low hit points set off

void Warrior::refreshHp(Refresh refresh)
{
    const double share = std::max(0.0, hpRate());
    if (warriorBar)
        warriorBar->refreshHp(share, refresh == Refresh::AtOnce);
    if (WarriorSprite* const sprite = warriorSpr())
        sprite->refreshHp(share, refresh == Refresh::AtOnce);

    const bool isLow = share > 0 && share < ModelFight::LOW_HP;
    if (team == 1 && isLow && CommandFight::fightType == kCampaign)
        offerHelp();
    // With a rate of 0.3, a share of 0.25 is low enough to turn. A rate of 0 is never undercut, as
    // share is at least 0; turnOnDeath() serves that case.
    if (canTurn() && share < turn["hprate"].toNumber(0) && canSuper())
        CommandFight::instance->turnBenchWarrior(this, nullptr);
    if (isLow && isAvatar() && fightMs > 0 && !textPop)
        showPop(msg(kLowHpMessage), 1, /*onlyFirst*/ true);
}

// A beginner is shown the ultimate, anybody else gets the stage's dragon.
void Warrior::offerHelp()
{
    CommandFight& fight = *CommandFight::instance;
    if (!model<ModelGuide>().hasAGuide())
        fight.checkDragon(/*isExtra*/ true);
    else if (fightMs >= 0 && getMpWarnType() == kUltimateReady)
        fight.heroInDanger = this;
}

void Warrior::refreshMp(Refresh refresh)
{
    const double share = std::max(0.0, mpRate());
    const bool isForced = refresh == Refresh::AtOnce;
    if (warriorBar) {
        warriorBar->refreshMp(share, isForced);
        // A warning of this rank or higher is not shown again unless the refresh is AtOnce.
        if (share == 1 && (mpWarnType < kEnergyFull || isForced))
            showMpWarn(kEnergyFull);
    }
    if (WarriorSprite* const sprite = warriorSpr())
        sprite->refreshMp(share, isForced);
}
