/*
 * Runs the phase in which strokes hurt the rageWarrior of the battle. startRageWarrior needs a
 * battle with that unit set and builds the guide effect, the bar and the hidden combo counter.
 * injuredRageWarrior takes the strokes, limits their rate and hands the accepted ones to
 * CommandFight, whose rageMS the bar reads on each frame event. clearRage removes it all.
 */
#include "game/view/layer/fight/view/FightDrag.h"

#include "game/manager/EffectManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_TextField.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/fight/view/FightParts.h"
#include "game/view/layer/fight/view/FightUi.h"
#include "game/view/layer/fight/view/ProgressBar.h"
#include "game/view/layer/fight/view/WarriorSprite.h"
#include "platform/app/Clock.h"
#include "platform/display/Image.h"

namespace {

constexpr double kBarY = 44, kBarHeight = 10, kBarAlpha = 0.4;
constexpr double kBarOverhang = 100; // Its ends lie off the screen.
constexpr double kComboY = 170, kComboTurn = -0.2, kComboScale = 1.2;
constexpr int kNumberSize = 160;
constexpr Point kLabelPlace { 100, 10 };
constexpr double kLabelScale = 0.7;
constexpr double kNumberShift = 50, kComboX = 60, kComboShift = 40; // The shifts are for each digit.

}

void FightDrag::startRageWarrior()
{
    if (WarriorSprite* const figure = CommandFight::instance->rageWarrior->warriorSpr())
        rageGuideSpr = figure->popEffectTop(
            EffectManager::instance().getAttrs("fight_guide_rage"), m_screen.popSpr.get());
    if (rageGuideSpr)
        rageGuideSpr->setTouchable(false);
    // With no time stored, the first stroke is not held back by the cooldown.
    rageTime.reset();
    rageCombo = 0;

    rageBar = make<ProgressBar>(ProgressLook { "bar1", "barBg", {}, 0.05, 0.05 });
    rageBar->setAlpha(kBarAlpha);
    rageBar->setPosition(ModelFight::SCREEN_WIDTH / 2.0, kBarY);
    rageBar->setWidth(ModelFight::SCREEN_WIDTH + kBarOverhang);
    rageBar->setHeight(kBarHeight);
    rageBar->on("frame", { this, [this](Event&) { refreshRageBar(); } });
    m_screen.popSpr->addChild(rageBar);
    m_screen.fightUi->showBtns(false);
    addComboCounter();
}

void FightDrag::addComboCounter()
{
    rageComboSpr = make<Container>();
    rageComboSpr->setTouchable(false);
    rageComboSpr->setVisible(false);
    rageComboSpr->setY(kComboY);
    rageComboSpr->setRotation(kComboTurn);
    rageComboSpr->setScale(kComboScale);
    m_screen.popSpr->addChild(rageComboSpr);

    rageNumber = Tools::getTextField("00", -1, -1, kNumberSize, true, 0xFFFFFF);
    rageNumber->setFontName(Config::FONT_BITMAP2);
    rageComboSpr->addChild(rageNumber);

    const Ref<Image> label = Tools::getImage("fight_rage_combo", kLabelPlace.x, kLabelPlace.y);
    label->setColor(0xFF0000);
    Tools::setPivotCenter(*label, 0, 0.5);
    label->setScale(kLabelScale);
    rageComboSpr->addChild(label);
}

// The bar shows the part of the time that is left: 1 before the first stroke, 0.5 at half of
// INJURED_RAGE_MS.
void FightDrag::refreshRageBar()
{
    if (rageBar && CommandFight::instance)
        rageBar->refresh(static_cast<double>(CommandFight::instance->rageMS) / ModelFight::INJURED_RAGE_MS);
}

void FightDrag::injuredRageWarrior(double angle)
{
    // Battle and unit are held here, so both last until the end of the method even if a call below
    // lets go of them.
    const Ref<CommandFight> fight(CommandFight::instance);
    const Ref<Warrior> target = fight->rageWarrior;
    if (!target || fight->rageMS <= 0)
        return;
    // Only an untouched countdown equals the full time, so this happens once. The floor of 1 keeps
    // the start from reading as a countdown that has run out. It comes before the cooldown test.
    if (fight->rageMS == ModelFight::INJURED_RAGE_MS) // The first stroke starts the countdown.
        fight->rageMS = std::max(1, fight->rageMS - ModelFight::ACT_MS);
    const double now = Clock::sinceStart();
    // A stroke that comes too soon neither counts nor renews the cooldown, which runs from the
    // last accepted one.
    if (rageTime && now - *rageTime < ModelFight::INJURED_RAGE_CD_MS)
        return;
    rageTime = now;
    ++rageCombo;
    showCombo();
    fight->injuredRageWarrior(angle);
    if (WarriorSprite* const figure = target->warriorSpr())
        figure->doInjured();
    // The hint goes with the first accepted stroke; later calls find it null already.
    clearRageGuide();
}

// Each further digit moves the number 50 to the left inside the counter, away from the label, and
// the counter 40 to the right. Combo 7 puts them at 50 and 100, combo 12 at 0 and 140.
void FightDrag::showCombo()
{
    if (!rageComboSpr)
        return;
    const String number = std::to_string(rageCombo);
    const double digits = static_cast<double>(number.size());
    rageNumber->setText(number);
    rageNumber->setX(kLabelPlace.x - kNumberShift * digits);
    rageComboSpr->setVisible(true);
    rageComboSpr->setPosition(kComboX + kComboShift * digits, kComboY);
    EffectManager::instance().screenQuake(rageComboSpr.get(), Value::record({ { "t", 0.5 }, { "dis", 10 } }));
}

void FightDrag::clearRageBar()
{
    if (rageBar)
        rageBar->clear();
    discard(rageBar);
}

void FightDrag::clearRageGuide() { Tools::clearEffect(std::exchange(rageGuideSpr, nullptr).get()); }

// rageNumber is a child of rageComboSpr, so its reference is just dropped and the node leaves with
// its parent. The bar goes before the buttons return, as clearAim takes a standing bar as the sign
// to keep them hidden.
void FightDrag::clearRage()
{
    clearRageBar();
    rageNumber = nullptr;
    discard(rageSprite);
    discard(rageComboSpr);
    clearRageGuide();
    m_screen.fightUi->showBtns(true);
}
