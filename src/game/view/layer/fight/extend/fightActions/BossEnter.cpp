/*
 * Plays a boss's entrance as five queued steps: let the wave walk in, wait until the boss has lost
 * its ENTER buff, dim and freeze the battle, show the boss, and hand everything back. The current
 * step is called each frame, so the steps that set timers do so on their first call and are ended
 * by a timer. Finishing and cancelling both lead to giveBack(), which reads _boss and m_isHolding
 * to undo just as much as has been taken.
 */
#include "game/view/layer/fight/extend/fightActions/BossEnter.h"

#include "game/base/Shorthand.h"
#include "game/manager/EffectManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/fight/view/FightDrag.h"
#include "game/view/layer/fight/view/FightLine.h"
#include "game/view/layer/fight/view/FightPop.h"
#include "game/view/layer/fight/view/WarriorSprite.h"
#include "game/view/layer/game/ModelGame.h"

namespace {

constexpr double kWalkInTime = 2;
constexpr double kLiftTime = 0.2, kWarningTime = 0.4, kRoarTime = 2.2,
                 kShowTime = 3.8; // From the dimming on.
constexpr double kBossFocus = 4, kBossZoom = 1.2;
constexpr double kStepTime = 0.3, kSideMargin = 20;

// At the end of its line the camera cannot show all of it. So it comes forward, and is back when the show
// ends.
void stepIntoView(WarriorSprite& figure)
{
    if (!figure.body())
        return;
    const double right = figure.body()->bounds(figure.parent()).right();
    // The distance by which the right edge and its margin pass the stage: an edge at 1000 on a
    // stage 960 wide gives 1000 + 20 - 960 = 60.
    const double way = right + kSideMargin - gameModel().stageWidth, home = figure.pivotX();
    if (!(way > 0))
        return;
    // A larger pivot moves the figure left. The pivot is in the figure's own units, so the way is
    // divided by its scale: 60 at scale 1.2 shifts it by 50.
    PanelFight::addTween(
        figure, kStepTime, { { "pivotX", home + way / figure.getScaleX() } }, { .easing = "easeOut" });
    // This is set kLiftTime into the show, so the delay is 3.8 - 0.2 - 0.3 = 3.3 seconds and the
    // figure is home just as the step completes.
    PanelFight::addTween(figure, kStepTime, { { "pivotX", home } },
        { .delay = kShowTime - kLiftTime - kStepTime, .easing = "easeInOut" });
}

}

BossEnter::BossEnter() = default;

BossEnter::~BossEnter() = default;

void BossEnter::start()
{
    CutScene::start();
    const WarriorList& enemies = commandFight()->team2List;
    const auto boss = std::ranges::find_if(
        enemies, [](const auto& unit) { return unit->boss && unit->bossAttrs["enter"]; });
    // Leaves before touch is disabled or a step is queued, so there is nothing to give back.
    if (boss == enemies.end()) {
        _isFinish = true;
        return;
    }
    _boss = *boss;
    commandFight()->panel().setTouchable(false);
    addStep([this] { wait(); });
    addStep([this] { waitForBoss(); });
    addStep([this] { dim(); });
    addStep([this] { show(); });
    addStep([this] {
        giveBack();
        completeStep();
    });
}

void BossEnter::cannel()
{
    // The queue and timers go first. Otherwise a delayed call from show() could still run after
    // giveBack() has emptied _boss.
    CutScene::cannel();
    giveBack();
}

void BossEnter::wait()
{
    if (isFirstCall())
        later(kWalkInTime, [this] { completeStep(); });
}

// The battle's time follows the frames, and a boss of long reach comes last.
void BossEnter::waitForBoss()
{
    if (!_boss->hasBuff(Buff::ENTER))
        completeStep();
}

void BossEnter::dim()
{
    CommandFight& fight = *commandFight();
    // Nothing is held yet at this point, so cancelling merely frees the boss and turns touch on
    // again.
    if (_boss->hp <= 0) { // It fell on its way in.
        cannel();
        return;
    }
    fight.panel().fightPop->addBlack();
    fight.allStop();
    fight.rageMS = kHeld;
    m_isHolding = true;
    completeStep();
}

void BossEnter::show()
{
    // The step stays current until its last timer fires. Without this test the timers would be set
    // anew each frame.
    if (!isFirstCall())
        return;
    _boss->focusRate = kBossFocus;
    commandFight()->panel().fightLine->cameraLine(/*isInit*/ false, _boss->line, kBossZoom);
    later(kLiftTime, [this] {
        _boss->toNormal();
        commandFight()->liftFigure(*_boss);
        if (WarriorSprite* const figure = _boss->warriorSpr()) {
            figure->stopMovement();
            stepIntoView(*figure);
        }
    });
    later(kWarningTime, [this] { showWarning(); });
    later(kRoarTime, [this] {
        if (WarriorSprite* const figure = _boss->warriorSpr())
            figure->doMovement(WarriorSprite::CHEER0);
    });
    later(kShowTime, [this] { completeStep(); });
}

void BossEnter::showWarning()
{
    EffectManager& effects = EffectManager::instance();
    if (WarriorSprite* const figure = _boss->warriorSpr()) {
        const Value warning = effects.getAttrs(Config::EFFECT_BOSS_WARNING);
        warning.set("par", figure);
        effects.addEffectOne(warning);
    }
    // The banner hangs in a holder of its own, which lets giveBack() remove it even in the middle
    // of its animation.
    _enterAnimation = make<BaseSprite>();
    _enterAnimation->setX(gameModel().stageWidth / 2);
    commandFight()->panel().popSpr->addChild(_enterAnimation);
    const Value banner = effects.getAttrs(Config::EFFECT_BOSS_ENTER);
    banner.set("y", gameModel().stageHeight / 2);
    banner.set("par", _enterAnimation);
    effects.addEffectOne(banner);
}

// Also when it is broken off, at whatever step.
void BossEnter::giveBack()
{
    // Emptying _boss first makes a second call harmless, for instance a cancel after the last
    // step. The local reference keeps the warrior alive meanwhile.
    const Ref<Warrior> boss = std::exchange(_boss, nullptr);
    if (!boss)
        return;
    CommandFight& fight = *commandFight();
    fight.panel().setTouchable(true);
    Tools::clearDisplayObject(std::exchange(_enterAnimation, nullptr));
    // A cancel before the dimming ends here, because the battle was never stopped.
    if (!std::exchange(m_isHolding, false))
        return;
    Tools::removeTweens(boss->spr());
    boss->setTimeScale(1);
    boss->toNormal({ .add = true });
    if (fight.isFight)
        fight.allPlay();
    fight.panel().fightPop->clearPause();
    fight.panel().fightDrag->clearRage();
    fight.rageMS = 0;
}
