/*
 * Plays the events of the rooms, from what waits in the middle to the result. addCentreItem sets
 * out chest, spring or boss when the room is shown, while the quiz hero and the rival appear only
 * once the figure has come halfway and showEventPanel runs. The options go to m_operate. When the
 * result is in, showActionEventOver picks the ending by kind, and those of chest, spring and quiz
 * all lead to walkToCentre. Waits for an effect go through later, which holds a single step.
 */
#include "game/base/Shorthand.h"
#include "game/manager/EffectManager.h"
#include "game/manager/SoundManager.h"
#include "game/utils/Config.h"
#include "game/utils/RangeKeys.h"
#include "game/utils/Tools.h"
#include "game/view/control/ItemAvatar.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/hell/ModelHellScene.h"
#include "game/view/panel/hell/scene/HellBoard.h"
#include "game/view/panel/hell/scene/PanelHellScene.h"
#include "game/view/panel/hell/scene/PanelHellSceneOperate.h"

namespace {

using Operate = PanelHellSceneOperate;

constexpr int kChestText = 21101, kOpenText = 21102;
constexpr int kHpSpringText = 21103, kHpOptionText = 21104, kMpSpringText = 21105, kMpOptionText = 21106;
constexpr int kWhoText = 21100, kRightText = 21107, kWrongText = 21108, kQuizText = 21109;
constexpr int kRivalText = 21110, kLookAtRivalText = 21112, kFightRivalText = 21113;
constexpr int kFirstTauntText = 21114, kLastTauntText = 21116;
constexpr int kBossText = 21111, kLookAtBossText = 21117, kFightBossText = 21118;

constexpr const char* kCentre = ModelHellScene::POSITION_CENTER;
constexpr const char* kChest = "W996";
constexpr double kBossScale = 0.8;
constexpr double kRivalShare = 0.3; // Of its effect, before the rival shows.
constexpr double kRevealSeconds = 1.5;
constexpr Point kSpringOnFigure { 0, -50 };

// What is not for energy is for hit points.
String springKind(const ModelHellScene& run) { return run.spring()[0] == "mp" ? "mp" : "hp"; }

}

// The length of the effect from its attributes; 0 when there is none, so that a step waiting for
// it is not held up.
double PanelHellScene::effectSeconds(const String& id)
{
    return EffectManager::instance().getAttrs(id)["dap"]["t"].toNumber(0);
}

void PanelHellScene::addCentreItem()
{
    const String kind = m_run.currentEventType();
    if (kind == Operate::EVENT_GOLD)
        m_board->addChest(kChest).play("gift");
    else if (kind == Operate::EVENT_RECOVER)
        m_spring = m_board->addEffect("hell_" + springKind(m_run), kCentre);
    else if (kind == Operate::EVENT_BATTLE && m_run.battleType() == "boss")
        addBoss();
}

void PanelHellScene::addBoss()
{
    // The boss's ground is shown even without boss data; only the figure and its words then stay
    // away.
    m_board->addEffect(Config::EFFECT_HELL_BOSSBG, kCentre);
    const Value boss = m_run.bossData();
    if (!boss)
        return;
    m_board->addGuest(boss["id"].toText(), kBossScale);
    if (const Value words = Tools::getRandomElement(boss["message"]["pop"], /*isValue*/ true))
        m_board->say(msg(words));
}

// Reached on arrival halfway, or at once when the room is shown again at that point. The fence
// then closes the entry behind the figure. A kind without a dialog goes straight on to the middle,
// so the run does not get stuck there.
void PanelHellScene::showEventPanel()
{
    m_state = State::AtEvent;
    m_board->closeFence();
    const String kind = m_run.currentEventType();
    if (kind == Operate::EVENT_GOLD)
        m_operate->showOptionDialog(kind, msg(kChestText), Value::list({ msg(kOpenText) }));
    else if (kind == Operate::EVENT_RECOVER)
        askAtSpring();
    else if (kind == Operate::EVENT_AF)
        askQuiz();
    else if (kind == Operate::EVENT_BATTLE)
        challenge();
    else
        walkToCentre();
}

void PanelHellScene::askAtSpring()
{
    const bool isHp = springKind(m_run) == "hp";
    m_operate->showOptionDialog(Operate::EVENT_RECOVER, msg(isHp ? kHpSpringText : kMpSpringText),
        Value::list({ msg(isHp ? kHpOptionText : kMpOptionText) }));
}

void PanelHellScene::askQuiz()
{
    m_board->addFlash(Config::EFFECT_HELL_HERO_ON, kCentre);
    // The hero stays under this blend while the question is open; revealHero sets it back to
    // "auto".
    m_board->addGuest(m_run.quizHero(), HellBoard::kFigureScale).setBlend("normal|0,0,0");
    m_board->say(msg(kWhoText));
    // The answers are hero ids, which the dialog shows as tiles instead of buttons.
    m_operate->showOptionDialog(Operate::EVENT_AF, msg(kQuizText), m_run.quizAnswers());
}

void PanelHellScene::challenge()
{
    // The boss has stood there since addCentreItem, so its dialog opens at once. A rival is
    // announced by a flash first and steps in after 30% of it: 0.3 seconds of a flash that lasts
    // 1.
    if (m_run.battleType() == "boss") {
        m_operate->showBossDialog(msg(kBossText), { msg(kLookAtBossText), msg(kFightBossText) });
        return;
    }
    m_board->addFlash(Config::EFFECT_HELL_ENEMY_ON, kCentre);
    later(kRivalShare * effectSeconds(Config::EFFECT_HELL_ENEMY_ON), { this, &PanelHellScene::rivalStepsIn });
}

void PanelHellScene::rivalStepsIn()
{
    const auto color = static_cast<uint32_t>(systemConstant("main_scene")["color"][0].toInt());
    m_board->addGuest(m_run.battle["portrait"].toText(), HellBoard::kFigureScale)
        .headName(m_run.battle["name"].toText(), color);
    m_board->say(msg(Tools::getRandom(kFirstTauntText, kLastTauntText)));
    m_operate->showBossDialog(msg(kRivalText), { msg(kLookAtRivalText), msg(kFightRivalText) });
}

// Results

void PanelHellScene::showActionEventOver(const Value& gains)
{
    // A result counts only while the figure is at the event. One that comes after closing, or
    // while it walks, is dropped.
    if (m_isClosed || m_state != State::AtEvent)
        return;
    const String kind = m_run.currentEventType();
    // The endings of chest and quiz work on the guest without a check of their own, so both are
    // chosen only when there is one.
    if (kind == Operate::EVENT_GOLD && m_board->guest())
        openChest(gains);
    else if (kind == Operate::EVENT_RECOVER)
        useSpring();
    else if (kind == Operate::EVENT_AF && m_board->guest())
        revealHero(gains);
    else
        nextMap(); // The reply tells of another room.
}

void PanelHellScene::openChest(const Value& gains)
{
    // Runs after this method has returned, hence the copy of gains. The chest goes first, then the
    // gains are shown, and the walk follows once their window is closed.
    const auto hand = [this, gains] {
        m_board->removeGuest();
        showGains(gains, &PanelHellScene::walkToCentre);
    };
    SoundManager::instance().playSound(Config::SOUND_HELL_BOXOPEN);
    // Not within the chest's own animation.
    m_board->guest()->play("cheer0", { this, [this, hand] { later(0, { this, hand }); } });
}

void PanelHellScene::useSpring()
{
    const String effect = "hell_" + springKind(m_run) + "on";
    // The member is emptied along with the effect, so no handle to a cleared spring remains. The
    // second effect then plays in full before springWorks.
    EffectManager::instance().clearEffect(std::exchange(m_spring, nullptr).get());
    m_board->addFlash(effect, kCentre);
    later(effectSeconds(effect), { this, &PanelHellScene::springWorks });
}

void PanelHellScene::springWorks()
{
    const String kind = springKind(m_run);
    // Hangs on the figure and not on the board, so it moves along on the walk to the middle.
    Place::effect(*m_board->user(), "hell_" + kind + "self", kSpringOnFigure);
    walkToCentre();
    // The second value of the spring selects a range in the table "hp_level" or "mp_level", and
    // the first entry of that range is the text to show. Without one there is no message.
    if (const Value told = entryInRange(_gameModel->cfg_Hell[kind + "_level"], m_run.spring()[1].toInt())[0])
        toast(msg(told));
}

void PanelHellScene::revealHero(const Value& gains)
{
    // Empty gains stand for a wrong answer. showGains then opens no window and goes on by itself.
    m_board->say(msg(gains ? kRightText : kWrongText));
    m_board->guest()->setBlend("auto");
    const auto vanish = [this, gains] {
        m_board->addFlash(Config::EFFECT_HELL_HERO_OFF, kCentre);
        // Takes the bubble with the verdict away too, so the text can be read for the 1.5 seconds
        // before.
        m_board->removeGuest();
        showGains(gains, &PanelHellScene::walkToCentre);
    };
    later(kRevealSeconds, { this, vanish });
}
