/*
 * Moves a figure towards a target step by step and adds the thief's flight to it. seek and flee
 * store a target and a velocity; update then takes a step, tests the thief's stamina, the arrival
 * and the edges, and turns and scales the skeleton for its new place. Steering reckons with
 * m_position, which setX and setY keep equal to the node's place. After an arrival update does
 * nothing until seek or flee gives a new target.
 */
#include "game/view/control/ItemAvatar.h"

#include "game/base/Shorthand.h"
#include "game/manager/EffectManager.h"
#include "game/manager/SoundManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/app/Random.h"
#include "platform/display/Tween.h"
#include "platform/skeleton/Skeleton.h"

// Not the city's walkers and thief: those are ItemRole and RoleSceneThief.cpp. But for the place, nothing in
// the game calls this.

namespace {

constexpr double kOwnSpeed = 12, kOthersSpeed = 5;
constexpr double kArrival = 10; // A target is reached when it is nearer than this on both axes.
constexpr double kLongestPause = 10; // Seconds
constexpr double kWinceSeconds = 0.5;
constexpr double kBottomMargin = 50, kTopPlace = 100; // Where in the scene a thief runs.
constexpr uint32_t kSpeechColor = 0x030205;
constexpr int kSpeechSize = 20, kSpeechLine = 8, kSpeechSeconds = 2;
constexpr int kWhenFound = 1, kWhenEscaped = 2; // What a thief says.

Value thief(std::string_view key) { return systemConstant("thief")[key]; }

}

void ItemAvatar::setX(double x)
{
    ItemBase::setX(x);
    m_position.x = x;
}

void ItemAvatar::setY(double y)
{
    ItemBase::setY(y);
    m_position.y = y;
}

void ItemAvatar::setType(int type)
{
    m_type = type;
    if (type == SELF)
        maxSpeed = kOwnSpeed;
    else if (type == PLAYER)
        maxSpeed = kOthersSpeed;
    else if (type == SNEAK)
        maxSpeed = thief("speed").toNumber(0);
}

// Steering

void ItemAvatar::seek(const Vector2D& target)
{
    m_isArrived = false;
    m_target = target;
    // The direction is brought to a length of 1 first: a target 30 right and 40 below at a speed
    // of 10 gives (6, 8).
    velocity = target.subtract(m_position).normalize().multiply(maxSpeed);
}

void ItemAvatar::flee(const Vector2D& target)
{
    m_isArrived = false;
    m_target = target;
    const Vector2D towards = target.subtract(m_position).normalize().multiply(maxSpeed);
    // Takes the step towards the target away from twice the present velocity. A figure at rest
    // with the target to its right and a speed of 5 gets -5 on x; walk cuts longer results down to
    // maxSpeed.
    velocity = velocity.multiply(2).subtract(towards);
}

void ItemAvatar::pursue(const ItemAvatar& other)
{
    // The frames needed to reach the other one: 100 away at a speed of 5 makes 20, so the point is
    // 20 of its steps ahead. The test avoids a division by a speed of 0.
    const double frames = maxSpeed > 0 ? m_position.dist(other.m_position) / maxSpeed : 0;
    flee(other.m_position.add(other.velocity.multiply(frames)));
}

// Each frame

void ItemAvatar::update()
{
    if ((m_type == SNEAK && (m_isRunOver || isDead)) || m_isArrived || !m_target || !m_isTime || !m_skeleton)
        return;
    // The action is started on the first frame of a walk and not again on the next ones. A thief's
    // is started by injuredAndRun.
    if (!isMove) {
        isMove = true;
        if (m_type == PLAYER)
            play("move");
        else if (m_type == SELF)
            play("run");
    }
    walk();
}

void ItemAvatar::walk()
{
    velocity.truncate(maxSpeed);
    m_position = m_position.add(velocity);
    if (m_type == SNEAK) {
        // A stamina of 100 at 20 a frame is used up in the fifth step, and the thief collapses
        // there, before arrival is tested.
        m_stamina -= velocity.length();
        if (m_stamina <= 0) {
            collapse();
            return;
        }
    }
    if (checkArrival())
        return;
    checkEdges();
    setPosition(m_position);
    look(velocity.x);
}

void ItemAvatar::collapse()
{
    m_stamina = 0;
    m_isRunOver = m_isArrived = true;
    isMove = m_isAction = false;
    play("tired");
    clearName();
    isDead = true;
    gameModel().sneakPower = 0;
}

bool ItemAvatar::checkArrival()
{
    if (std::abs(m_target->x - m_position.x) >= kArrival || std::abs(m_target->y - m_position.y) >= kArrival)
        return false;
    setPosition(*m_target);
    m_isArrived = true;
    m_isAction = isMove = false;
    if (m_type == SNEAK) {
        if (!isDead) {
            m_isRunOver = true;
            play("stand");
            showSneakPop(kWhenEscaped);
        }
        return true;
    }
    play("stand");
    m_isTime = m_type != PLAYER;
    if (!m_isTime)
        delayedCall(randomUnit() * kLongestPause, { this, [this] { m_isTime = true; } }, { .owner = this });
    return true;
}

void ItemAvatar::checkEdges()
{
    const double w = gameModel().sceneWidth, h = gameModel().sceneHeight;
    std::optional<double> newX, newY;
    if (m_type == SNEAK) {
        const double bottom = h - kBottomMargin;
        const double reach = thief("run_range")[1].toNumber(0);
        const bool isFinderLow = m_finder && m_finder->y() > h / 2;
        // Past a side edge the thief turns back by the configured reach and makes for the part of
        // the scene where its finder is not. Crossing the top or bottom too replaces that height.
        if (m_position.x > w || m_position.x < 0) {
            newX = m_position.x > w ? w - reach : reach;
            newY = isFinderLow ? kTopPlace : bottom;
        }
        if (m_position.y > bottom || m_position.y < 0)
            newY = m_position.y > bottom ? bottom - reach : reach;
        // Clamped before the seeks below, as they take the direction from m_position.
        m_position = { std::clamp(m_position.x, 0.0, w), std::clamp(m_position.y, 0.0, bottom) };
    } else if (m_type == PLAYER) {
        const Vector2D inside { std::clamp(m_position.x, 0.0, w), std::clamp(m_position.y, 0.0, h) };
        if (!inside.equals(m_position)) {
            newX = randomUnit() * w;
            newY = randomUnit() * h;
        }
        m_position = inside;
    }
    if (newX)
        seek({ *newX, m_target->y });
    // Reads the m_target that the first seek has just set, so with both values given the target is
    // (newX, newY).
    if (newY)
        seek({ m_target->x, *newY });
}

// Looks

void ItemAvatar::look(double directionX)
{
    if (!m_skeleton)
        return;
    // copysign keeps the size and sets the direction; applyPerspective then keeps that sign while
    // it changes the size.
    m_skeleton->setScaleX(std::copysign(m_skeleton->scaleX(), directionX < 0 ? -1 : 1));
    applyPerspective();
}

double ItemAvatar::getScale(double y) const
{
    const double height = parent() ? parent()->height() : 0;
    if (height <= 0)
        return 1;
    const Value scale = systemConstant("main_scene")["scale"];
    const double top = scale[0].toNumber(1), bottom = scale[1].toNumber(1);
    // With 0.5 for the top and 1 for the bottom, a figure halfway down gets 0.75.
    return y / height * (bottom - top) + top;
}

void ItemAvatar::applyPerspective()
{
    const double scale = getScale(y());
    m_skeleton->setScaleX(std::copysign(scale, m_skeleton->scaleX()));
    m_skeleton->setScaleY(scale);
    m_figureScaleY = scale;
}

void ItemAvatar::moveComplete(bool isRandomPause)
{
    m_isAction = false;
    play("stand");
    // isMove stays true during the pause, so taps are ignored until it ends.
    if (isRandomPause)
        delayedCall(randomUnit() * kLongestPause, { this, [this] { isMove = false; } }, { .owner = this });
    else
        isMove = false;
}

// The thief

void ItemAvatar::energyBar(double value) { m_stamina = value; }

void ItemAvatar::injuredAndRun(const ItemAvatar& finder)
{
    // A run in progress is not restarted. Stamina has to be set with energyBar before the run, or
    // its first step ends in collapse.
    if (isDead || !m_isRunOver)
        return;
    m_isRunOver = false;
    m_finder = &finder;
    // Points to the finder, so the thief faces it while wincing and then runs the other way:
    // standing at 500 with the finder at 200 and a reach of 300, it heads for 800.
    const int direction = finder.x() < x() ? -1 : 1;
    look(direction);
    play("injured");
    SoundManager::instance().playSound(Config::SOUND_THIEF_FOUND);
    showSneakPop(kWhenFound);
    const auto run = [this, direction] {
        play("run");
        const double reach = thief("run_range")[0].toNumber(0);
        seek({ x() - reach * direction,
            direction == 1 ? gameModel().sceneHeight - kBottomMargin : kTopPlace });
    };
    delayedCall(kWinceSeconds, { this, run }, { .owner = this });
}

void ItemAvatar::showSneakPop(int kind)
{
    const Value texts = thief("show_pop")[kind];
    if (texts.isEmpty())
        return;
    const Value text = texts[Tools::getRandom(0, texts.size() - 1)];
    showPop(Tools::formatColor(msg(text), Value::list({ kSpeechColor }), kSpeechSize, kSpeechLine),
        kSpeechSeconds);
}

void ItemAvatar::sneakGift(bool isPlayDead)
{
    // The box appears when the action has ended, or at once without a skeleton. A thief stays in
    // the last pose, as actionEnded does not make it stand after these actions.
    play(isPlayDead ? "dead" : "gift", { this, [this] {
                                            const Value box = EffectManager::instance().getAttrs("thief_box");
                                            if (!m_front || !box.isRecord())
                                                return;
                                            box.set("par", m_front);
                                            EffectManager::instance().addEffectOne(box);
                                        } });
}
