/*
 * Shows a walking figure whose skeleton may arrive later than it is asked for. setSkin() stores a
 * config and a res as data, init() sizes the figure and requests the skeleton, and skeletonBuilt()
 * adds it with a touch box; until then a wanted action and the touch setting wait in members.
 * moveTo() sets a target, update() takes one step towards it, and applyPerspective() refits the
 * scale and the name plate. The thief also loses energy as he runs and turns back at the edges.
 */
#include "game/view/panel/main/center/ItemRole.h"

#include "game/base/Shorthand.h"
#include "game/data/WarriorConfig.h"
#include "game/data/WarriorData.h"
#include "game/manager/SkeletonManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_TextField.h"
#include "game/view/control/C_TextPop.h"
#include "game/view/control/ItemAvatar.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/app/Random.h"
#include "platform/display/Quad.h"
#include "platform/skeleton/Skeleton.h"
#include "platform/skeleton/SkeletonClock.h"

namespace {

constexpr const char *kStand = "stand", *kAnyUnit = "A900";
constexpr double kTouchShare = 0.12, kFoot = 0.9;
constexpr Point kUnknownSize { 100, 130 }, kDragonSize { 400, 560 };

// Half of the longest step, 7.5, is less than kArrived, so a walker cannot hop to and fro over its
// target. A thief 8 short of it steps 15, lands 7 beyond and has arrived at the next update().
constexpr double kArrived = 8, kOwnStep = 11, kThiefStep = 15, kStrollStep = 5;
constexpr double kThiefSide = 20, kThiefTop = 10, kThiefTurn = 20, kThiefRebound = 200;
constexpr double kBoxSeconds = 1;

constexpr double kNameWidth = 220, kNameHeight = 30, kNameAbove = 45;
constexpr int kTextSize = 20, kSpeechLine = 8, kThiefSpeechSeconds = 2;
constexpr uint32_t kInk = 0x030205;
constexpr double kBubbleX = 40, kBubbleGap = 20, kBubbleLower = 50, kTopBubbleLower = 80,
                 kHighestBubble = -288;

int sign(double number) { return (number > 0) - (number < 0); }

}

String ItemRole::speech(const Value& message)
{
    return Tools::formatFontColor(Tools::formatLineMax(msg(message), kSpeechLine), kInk, kTextSize);
}

// The scene's height is copied here and later divides y, so the model must hold it before a walker
// is made.
ItemRole::ItemRole(std::string_view type, const String& unit)
    : type(type)
{
    const Value scales = systemConstant("main_scene")["scale"];
    m_topScale = scales[0].toNumber(1);
    m_bottomScale = scales[1].toNumber(1);
    m_sceneHeight = gameModel().sceneHeight;
    setSkin(unit);
}

ItemRole::~ItemRole() = default;

// Only the table of units names skeletons: the id may be another player's choice.
void ItemRole::setSkin(const String& unit)
{
    const auto config = WarriorData::getConfig(unit);
    setData(
        Value::record({ { "config", Value::owning(config) }, { "res", config ? config->res : String() } }));
}

void ItemRole::init()
{
    const String res = data()["res"].toText();
    if (const auto config = data()["config"].as<WarriorConfig>())
        m_size = { config->width * kTouchShare, config->height * kTouchShare };
    else
        m_size = res.empty() ? kUnknownSize : kDragonSize;
    // The text outlives clear(), so the next init() restores the plate. The size must be known by
    // now, as it sets the plate's height.
    if (m_nameText)
        headName(*m_nameText, 0, m_nameColor);
    // A skeleton that was overtaken is dropped: the answer to request 1 no longer fits once
    // clear() has made the counter 2 and the next init() 3.
    const auto built = [this, request = ++m_request](Ref<Skeleton> skeleton) {
        if (skeleton && request == m_request)
            skeletonBuilt(skeleton);
    };
    SkeletonManager::instance().getArmature(res.empty() ? kAnyUnit : res, {}, { this, built });
}

void ItemRole::clear()
{
    ++m_request;
    ItemBase::clear();
    m_skeleton = nullptr;
    m_touchBox = nullptr;
    m_plate = nullptr;
    m_bubble = nullptr;
}

void ItemRole::skeletonBuilt(const Ref<Skeleton>& skeleton)
{
    m_skeleton = skeleton;
    m_skeleton->setTouchable(false);
    m_skeleton->on(Skeleton::kComplete, this, &ItemRole::animationEnded);
    addChildAt(m_skeleton, 0);
    SkeletonClock::global().add(*m_skeleton);
    m_touchBox = make<Quad>(m_size.x, m_size.y, 0, 0);
    Tools::setPivotCenter(*m_touchBox, 0.5, isDragon() ? 0.5 : kFoot);
    m_touchBox->setTouchable(m_isTouch);
    m_touchBox->on(TouchEvent::kType, this, &ItemRole::touched);
    addChild(m_touchBox);
    applyPerspective();
    // The waiting action is used once and replaced by "stand". m_skeleton has to be set first, or
    // play() would just store the action again.
    play(std::exchange(actionName, kStand));
}

// Animations

bool ItemRole::checkAnimationName(std::string_view animation) const
{
    return m_skeleton && m_skeleton->hasAction(animation);
}

const String& ItemRole::animationName() const { return m_skeleton ? m_skeleton->actionName() : actionName; }

void ItemRole::play(const String& animation)
{
    if (!m_skeleton)
        actionName = animation;
    else if (animation != animationName() && !m_skeleton->start(animation) && animationName() != kStand)
        m_skeleton->start(kStand);
}

void ItemRole::animationEnded(Event& event)
{
    // An action ending in 0 is followed by its twin ending in 1. The three named below are left as
    // they end; others lead to "stand", from which update() resumes the walk if there is still a
    // target.
    const String ended = event.data.toText();
    if (ended.ends_with('0'))
        play(ended.substr(0, ended.size() - 1) + "1");
    else if (ended != "tired" && ended != "dead" && ended != "gift")
        play(kStand);
}

void ItemRole::setTouch(bool isTouch)
{
    m_isTouch = isTouch;
    if (m_touchBox)
        m_touchBox->setTouchable(isTouch);
}

void ItemRole::touched(Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*m_touchBox, TouchPhase::Ended);
    if (!touch || touch->isBrokenOff || type == kSneak)
        return;
    const String action(isDragon() ? ItemAvatar::MOVEMENT_DRAGON : ItemAvatar::MOVEMENT_NPC[m_tapAction]);
    // The next tap takes the next action, wrapping round at the end. If the skeleton lacks this
    // one, the list begins again at 0.
    m_tapAction = checkAnimationName(action) ? (m_tapAction + 1) % ItemAvatar::MOVEMENT_NPC.size() : 0;
    play(action);
}

// Walking

void ItemRole::setPosition(double x, double y)
{
    Node::setPosition(x, y);
    applyPerspective();
}

void ItemRole::moveTo(double x, double y)
{
    target = Point { x, y };
    checkDirection();
}

void ItemRole::checkDirection() { setDirection(x() > target->x ? -1 : 1); }

void ItemRole::setDirection(int direction)
{
    m_direction = direction;
    applyPerspective();
}

void ItemRole::update()
{
    if (!target)
        return;
    const double dx = target->x - x(), dy = target->y - y();
    if (std::hypot(dx, dy) < kArrived) {
        target.reset();
        play(kStand);
        return;
    }
    const bool runs = type == kSneak || (type == kSelf && checkAnimationName("run"));
    play(runs ? "run" : "move");
    const double length = type == kSelf ? kOwnStep : type == kSneak ? kThiefStep : kStrollStep;
    // The angle comes from distances without sign, and sign() restores the direction. With dx -30,
    // dy 40 and a step of 11 the parts are 6.6 and 8.8 before they are made whole, and the figure
    // goes left and down.
    const double angle = std::atan2(std::abs(dy), std::abs(dx));
    const int across = numberToInt(length * std::cos(angle)), along = numberToInt(length * std::sin(angle));
    // Node's version will do here: tire() may still move the thief, and the perspective is applied
    // once at the end.
    Node::setPosition(x() + sign(dx) * across, y() + sign(dy) * along);
    if (type == kSneak && !isDead)
        tire(across);
    applyPerspective();
}

void ItemRole::tire(int way)
{
    // Stops at 0: a step of 15 leaves 25 of 40, but 0 of 10. The way up or down costs nothing.
    energy = std::max(energy, way) - way;
    if (energy > 0) {
        checkSneakPoint();
        checkDirection();
        return;
    }
    // Replaces the "run" that update() has just asked for. With the target gone the next update()
    // returns at once, so he stays tired.
    play("tired");
    clearName();
    target.reset();
    gameModel().sneakPower = 0;
}

// At an edge of the square he turns back.
void ItemRole::checkSneakPoint()
{
    const double width = gameModel().sceneWidth;
    const double margin = systemConstant("thief")["run_range"][1].toNumber(0);
    // He is put back on the edge and given a goal inside: with a width of 2000, a margin of 100
    // and a random 0.5, he turns at 1980 and heads for 1800.
    if (x() >= width - kThiefSide) {
        setX(width - kThiefSide);
        target->x = width - randomUnit() * kThiefRebound - margin;
    } else if (x() <= kThiefSide) {
        setX(kThiefSide);
        target->x = margin + randomUnit() * kThiefRebound;
    }
    if (y() >= m_sceneHeight) {
        setY(m_sceneHeight);
        target->y = m_sceneHeight - kThiefTurn;
    } else if (y() <= kThiefTop) {
        setY(kThiefTop);
        target->y = kThiefTurn;
    }
}

void ItemRole::applyPerspective()
{
    if (!m_skeleton)
        return;
    // Linear between the two scales: 0.6 at the top and 1 at the bottom give 0.8 halfway. The
    // plate is no part of the skeleton, so it is neither mirrored nor scaled, just moved: for a
    // height of 130, to -149.
    const double scale = m_topScale + y() / m_sceneHeight * (m_bottomScale - m_topScale);
    m_skeleton->setScaleX(scale * m_direction);
    m_skeleton->setScaleY(scale);
    if (m_plate)
        m_plate->setY(-m_size.y * scale - kNameAbove);
}

// Around it

void ItemRole::headName(const String& text, int, uint32_t color)
{
    m_nameText = text;
    m_nameColor = color;
    if (m_plate) {
        m_plate->setText(text);
        return;
    }
    m_plate = make<C_TextField>(text, kNameWidth, kNameHeight, kTextSize, color, "center");
    m_plate->setFontBold(true);
    m_plate->filterColor(kInk);
    m_plate->setPosition(-kNameWidth / 2, -m_size.y - kNameAbove);
    addChild(m_plate);
    applyPerspective();
}

void ItemRole::clearName()
{
    // Forgotten as well, or the next init() would bring the name back.
    m_nameText.reset();
    Tools::clearDisplayObject(std::exchange(m_plate, nullptr));
}

void ItemRole::showPop(const String& text, int seconds, std::string_view direction, Callback<void()> fun,
    double w, double x, double y)
{
    if (!m_bubble) {
        m_bubble = make<C_TextPop>(w, direction);
        addChild(m_bubble);
    }
    m_bubble->show(text, seconds, std::move(fun));
    // For a height of 130 the bubble sits at -80. On top, one 100 high goes to -150, while one 300
    // high would reach -350 and is held at -288.
    Point at { kBubbleX, kBubbleLower - m_size.y };
    if (direction == C_TextPop::TEXTPOP_RIGHT)
        at.x = -m_bubble->width() - kBubbleGap;
    else if (direction == C_TextPop::TEXTPOP_TOP)
        at = { -m_bubble->width() / 2,
            std::max(kTopBubbleLower - m_size.y - m_bubble->height(), kHighestBubble) };
    // The defaults, x -1 and y 0, stand for the place worked out above.
    m_bubble->setPosition(x >= 0 ? x : at.x, y < 0 ? y : at.y);
}

void ItemRole::showSneakPop(int kind)
{
    const Value lines = systemConstant("thief")["show_pop"][kind];
    if (!lines.isEmpty())
        showPop(speech(lines[numberToInt(randomUnit() * lines.size())]), kThiefSpeechSeconds);
}

void ItemRole::showMist() { Place::effectFrom(*this, Config::EFFECT_THIEF); }

void ItemRole::sneakGift(bool isPlayDead)
{
    // animationEnded() does not follow either action with "stand", so he is still in it when the
    // box appears a second later.
    play(isPlayDead ? "dead" : "gift");
    delayedCall(kBoxSeconds, [this] { Place::effectFrom(*this, "thief_box"); }, { .owner = this });
}
