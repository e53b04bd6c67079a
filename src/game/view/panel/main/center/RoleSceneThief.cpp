/*
 * Runs the thief through his stages: he appears, is hurt and flees, is caught, and leaves a box
 * that opens at a touch. addSneakReward enters at the last stage. The thief's isDead and the
 * model's sneakClick together decide whether a touch chases him, does nothing or opens the box.
 * m_sneak is null again once boxOpened has run.
 */
#include "game/view/panel/main/center/RoleScene.h"

#include "game/base/PanelLayers.h"
#include "game/base/Shorthand.h"
#include "game/manager/SoundManager.h"
#include "game/utils/Config.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/main/center/ItemRole.h"
#include "platform/app/Random.h"

namespace {

constexpr int kThiefName = 20757, kStillLively = 20825, kTooFar = 20827;
constexpr double kHurtSeconds = 0.5, kFallSeconds = 0.5, kOpeningSeconds = 1;

Value setting(const char* key) { return systemConstant("thief")[key]; }

}

// Reads the model's sneakPoint without a check, so callers must set it first.
void RoleScene::makeSneak()
{
    m_sneak = addWalker(ItemRole::kSneak, setting("show_id").toText());
    m_sneak->name = "thief";
    m_sneak->setTouch(true);
    m_sneak->on(TouchEvent::kType, this, &RoleScene::sneakTouched);
    m_sneak->setPosition(gameModel().sneakPoint->x, gameModel().sneakPoint->y);
}

// Half a screen from the player's figure.
Point RoleScene::newSneakPoint() const
{
    const ModelGame& game = gameModel();
    const double side = randomUnit() < 0.5 ? 1 : -1;
    // With the figure at 200 and a stage 960 wide, the left side gives -280, which is clamped to
    // 0.
    return { std::clamp(m_avatar->x() + side * game.stageWidth / 2, 0.0, game.sceneWidth), randomPlace().y };
}

void RoleScene::addSneak()
{
    gameModel().sneakPoint = newSneakPoint();
    makeSneak();
    m_sneak->energy = gameModel().sneakPower;
    m_sneak->headName(msg(kThiefName), 0, nameColor(ItemRole::kSneak));
    m_sneak->showMist();
    m_sneak->showSneakPop(ItemRole::kAppears);
    // A thief without energy appears tired and without the alarm sound.
    if (m_sneak->energy <= 0)
        m_sneak->play("tired");
    else
        SoundManager::instance().playSound(Config::SOUND_THIEF_APPEAR);
}

void RoleScene::addSneakReward()
{
    ModelGame& game = gameModel();
    // A point that is already set is kept, so the box comes back where it was left.
    if (!game.sneakPoint)
        game.sneakPoint = newSneakPoint();
    makeSneak();
    // The same state that a caught thief is in: no energy keeps injuredAndRun out, and isDead
    // makes a touch mean the box.
    m_sneak->energy = 0;
    m_sneak->isDead = true;
    m_sneak->sneakGift(false);
    offerBox();
}

bool RoleScene::isNearSneak() const
{
    // The border counts as near: with a range of 150, offsets of 90 and 120 give exactly 150 and
    // pass.
    return m_sneak
        && std::hypot(m_sneak->x() - m_avatar->x(), m_sneak->y() - m_avatar->y())
        <= setting("min_range").toNumber(0);
}

void RoleScene::injuredAndRun()
{
    // Energy is tested first, so a tired thief does not set the flag. Once set, it blocks further
    // hurts until flee resets it.
    if (m_sneak->energy <= 0 || std::exchange(m_isSneakHurt, true))
        return;
    m_sneak->play("injured");
    m_sneak->showSneakPop(ItemRole::kHurt);
    m_sneak->setDirection(m_sneak->x() < m_avatar->x() ? 1 : -1);
    SoundManager::instance().playSound(Config::SOUND_THIEF_FOUND);
    delayedCall(kHurtSeconds, { this, &RoleScene::flee }, { .owner = m_sneak.get() });
}

// Away from the player's figure, into the other half of the square.
void RoleScene::flee()
{
    m_isSneakHurt = false;
    // With a square 400 high and the figure at y 150, he runs to a y between 200 and 400; with the
    // figure at 250, to one between 0 and 200.
    const double way = setting("run_range")[0].toNumber(0), half = gameModel().sceneHeight / 2;
    m_sneak->play("run");
    m_sneak->moveTo(m_sneak->x() + (m_sneak->x() < m_avatar->x() ? -way : way),
        (m_avatar->y() <= half ? half : 0) + randomUnit() * half);
}

void RoleScene::catchSneak()
{
    SoundManager::instance().playSound(Config::SOUND_THIEF_TIRED);
    m_sneak->sneakGift(true);
    m_sneak->showSneakPop(ItemRole::kCaught);
    // Touch stays off until offerBox, so the box cannot be opened while he is falling.
    m_sneak->setTouch(false);
    m_sneak->isDead = true;
    m_sneak->clearName();
    gameModel().sneakReward = true;
    delayedCall(kFallSeconds, { this, &RoleScene::offerBox }, { .owner = this });
}

void RoleScene::offerBox()
{
    gameModel().sneakClick = true;
    m_sneak->setTouch(true);
    m_avatar->setTouch(false); // It may stand in front of the box.
}

void RoleScene::sneakTouched(Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*m_sneak, TouchPhase::Ended);
    if (!touch || touch->isBrokenOff)
        return;
    if (m_sneak->isDead) {
        if (gameModel().sneakClick)
            openBox();
        return;
    }
    if (!isNearSneak())
        moveTo(m_sneak->x(), m_sneak->y(), Marker::Hidden);
    // Distance matters only while he has energy; a tired thief draws the figure near without a
    // message.
    if (m_sneak->energy > 0)
        toast(isNearSneak() ? kStillLively : kTooFar);
}

void RoleScene::openBox()
{
    m_sneak->off(TouchEvent::kType); // A second finger may be on it already.
    m_sneak->play("cheer0");
    // The climb does not stop at the first match, so the outermost HostLayer is the one locked.
    for (Container* above = parent(); above; above = above->parent()) {
        if (dynamic_cast<HostLayer*>(above))
            m_lockedHome = above;
    }
    if (m_lockedHome)
        m_lockedHome->setTouchable(false);
    delayedCall(kOpeningSeconds, { this, &RoleScene::boxOpened }, { .owner = this });
}

void RoleScene::boxOpened()
{
    SoundManager::instance().playSound(Config::SOUND_THIEF_OPENBOX);
    unlockHome();
    m_avatar->setTouch(true);
    gameModel().sneakPoint = Point { m_sneak->x(), m_sneak->y() }; // For the box, should the claim fail.
    // The member is emptied before the callback, which therefore finds sneak() null. His place has
    // to be read before this.
    std::exchange(m_sneak, nullptr)->removeFromParent(Disposal::Dispose);
    onThiefBoxOpened();
}

void RoleScene::unlockHome()
{
    // The weak reference may have expired during the delay, and then there is nothing to unlock.
    if (const auto home = std::exchange(m_lockedHome, nullptr).lock())
        home->setTouchable(true);
}
