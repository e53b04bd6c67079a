/*
 * Shows an animated unit whose skeleton arrives through a callback, and lets taps and callers play
 * its actions. Wishes that come first, such as a scale, a rate or an action, are kept in members,
 * and skeletonBuilt hands them on. Three layers hold the magic behind, skeleton and wing in the
 * middle, and touch area, name and bubble in front; they exist from init to clear. When an action
 * completes, actionEnded starts its second half, or ends the action and calls the waiting
 * callbacks.
 */
#include "game/view/control/ItemAvatar.h"

#include "game/data/WarriorData.h"
#include "game/manager/EffectManager.h"
#include "game/manager/SkeletonManager.h"
#include "game/manager/SoundManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_TextField.h"
#include "game/view/control/C_TextPop.h"
#include "platform/display/Quad.h"
#include "platform/skeleton/Skeleton.h"
#include "platform/skeleton/SkeletonClock.h"

namespace {

const char* const kStand = "stand";
const char* const kAnyUnit = "A900"; // Stands in for units without a figure of their own.
constexpr double kTouchShare = 0.15; // Of the size that the configuration gives.
constexpr Point kUnknownSize { 100, 130 }, kDragonSize { 400, 560 };
constexpr double kFeet = 0.92; // Where in the touch area a unit stands.
constexpr uint32_t kAreaColor = 0x00FF00; // Never seen.

constexpr double kVoiceVolume = 0.8;
constexpr const char *kFirstDragon = "D01", *kFirstDragonVoice = Config::SOUND_DRAGON_D01,
                     *kDragonVoice = Config::SOUND_DRAGON;

constexpr int kNameHeight = 30, kNameSize = 20, kNameLower = 60;
constexpr uint32_t kOutline = 0x030205;

constexpr double kBubbleX = 40, kBubbleGap = 20, kBubbleLower = 50, kTopBubbleLower = 80;
constexpr double kHighestBubble = -288, kGuideBubbleY = -150;
constexpr double kAnyHeight = -1e9;

// Turns a first half into its second, such as a10 into a11. The last character is cut off unseen,
// so callers pass names that end in 0.
String partner(const String& name) { return name.substr(0, name.size() - 1) + "1"; }

}

// Building

ItemAvatar::ItemAvatar() = default;
ItemAvatar::~ItemAvatar() = default;

void ItemAvatar::init()
{
    m_back = make<Container>();
    m_middle = make<Container>();
    m_front = make<Container>();
    for (const auto& layer : { m_back, m_middle, m_front })
        addChild(layer);

    const WarriorConfig* const unit = config();
    // A width of 650 gives 97, as the fraction is cut off. Unless a size is set below, the -1 of
    // an unknown unit keeps skeletonBuilt from making a touch area.
    m_touchWidth = unit ? static_cast<int>(unit->width * kTouchShare) : -1;
    m_touchHeight = unit ? static_cast<int>(unit->height * kTouchShare) : -1;
    const String name = res();
    if (name.empty() || name.find('D') != String::npos) {
        const Point size = name.empty() ? kUnknownSize : kDragonSize;
        m_touchWidth = static_cast<int>(size.x);
        m_touchHeight = static_cast<int>(size.y);
    }
    load(name.empty() ? kAnyUnit : name);
}

void ItemAvatar::clear()
{
    // Makes a load still under way outdated, so its skeleton is disposed of when it comes and not
    // put into layers that are gone.
    ++m_request;
    removeTweensOf(*this);
    Tools::clearDisplayObject(
        std::exchange(m_wing, nullptr), std::exchange(m_power, nullptr), std::exchange(m_magic, nullptr));
    releaseSkeleton();
    Tools::clearChildren(this);
    m_back = m_middle = m_front = nullptr;
    m_hitArea = nullptr;
    m_name = nullptr;
    m_bubble = nullptr;
    // What would have ended these is gone.
    m_done = {};
    m_isAction = isMove = false;
    m_isTime = m_isRunOver = true;
    ItemBase::clear();
}

WarriorConfig* ItemAvatar::config() const { return data()["config"].as<WarriorConfig>(); }

void ItemAvatar::load(const String& package)
{
    // Two loads in a row carry, for example, the numbers 1 and 2. If the first answer comes last,
    // 1 no longer matches m_request and its skeleton is disposed of, so it cannot replace the
    // newer one.
    SkeletonManager::instance().getArmature(
        package, {}, { this, [this, request = ++m_request](Ref<Skeleton> skeleton) {
                          if (request == m_request)
                              skeletonBuilt(skeleton);
                          else if (skeleton)
                              skeleton->dispose();
                      } });
}

void ItemAvatar::releaseSkeleton()
{
    // Has to come before the exchange, because stop finds the skeleton through m_skeleton.
    stop();
    if (const Ref<Skeleton> skeleton = std::exchange(m_skeleton, nullptr))
        skeleton->removeFromParent(Disposal::Dispose);
}

void ItemAvatar::skeletonBuilt(const Ref<Skeleton>& skeleton)
{
    // A failed load leaves the present skeleton in place. A successful one replaces it here and
    // not in setSkin, so the figure is not empty while the new one loads.
    if (!skeleton)
        return;
    releaseSkeleton();
    m_skeleton = skeleton;
    m_skeleton->setTouchable(false);
    m_middle->addChild(m_skeleton);
    if (!m_hitArea && m_touchWidth > 0 && m_touchHeight > 0) {
        // At a scale of 1 and a height of 100 the area reaches 92 above the figure's origin and 8
        // below; a dragon's is centred on it.
        addHitArea(res().find('D') == String::npos ? kFeet : 0.5);
        m_hitArea->setScaleX(m_figureScaleX);
        m_hitArea->setScaleY(m_figureScaleY);
    }
    applySettings();
    if (m_isIdleAsked)
        random(m_idle);
    placeName();
    m_skeleton->on(Skeleton::kComplete, this, &ItemAvatar::actionEnded);
    if (m_isFlash) {
        start();
        // A play that found no skeleton kept the name in m_asked and called its callback at once,
        // so none is passed here.
        play(m_asked.empty() ? kStand : m_asked);
    }
}

// The setters store their value and forward it once there is something to act on. Passing them
// their own stored values carries these to the new skeleton.
void ItemAvatar::applySettings()
{
    setFlash(m_isFlash);
    setTouch(m_isTouch);
    setGray(m_isGray);
    setRate(m_rate);
    setScaleX(m_figureScaleX);
    setScaleY(m_figureScaleY);
    setBlend(m_figureBlend);
}

void ItemAvatar::setSkin(const String& id)
{
    stop();
    String package = kAnyUnit;
    // An unknown id changes neither data nor touch size and loads A900. A known unit without a
    // package of its own also shows A900, but with its own data and size.
    if (const auto unit = WarriorData::getConfig(id)) {
        _data = Value::record({ { "config", Value::owning(unit) }, { "res", unit->res } });
        m_touchWidth = static_cast<int>(unit->width * kTouchShare);
        m_touchHeight = static_cast<int>(unit->height * kTouchShare);
        if (SkeletonManager::hasRes(unit->res))
            package = unit->res;
    }
    load(package);
    m_isAction = false;
}

// Actions

void ItemAvatar::start()
{
    if (m_skeleton)
        SkeletonClock::global().add(*m_skeleton);
}

void ItemAvatar::stop()
{
    if (m_skeleton)
        SkeletonClock::global().remove(*m_skeleton);
}

const String& ItemAvatar::animationName() const
{
    static const String none;
    return m_skeleton ? m_skeleton->actionName() : none;
}

void ItemAvatar::play(const String& name, Callback<void()> fun)
{
    m_asked = name;
    m_done = std::move(fun);
    if (!m_skeleton || m_skeleton->actionName() == name)
        std::exchange(m_done, {})();
    else
        startAction(name);
}

void ItemAvatar::startAction(const String& name)
{
    if (m_skeleton->start(name))
        return;
    // Move and run replace each other. For other missing actions a unit stands, while a dragon
    // without a10 tries a11 first. A dragon's missing action that does not end in 0 starts
    // nothing.
    if (name == "move" || name == "run") {
        m_skeleton->start(name == "move" ? "run" : "move");
        return;
    }
    if (!isDragon())
        m_skeleton->start(kStand);
    else if (name.ends_with('0') && !m_skeleton->start(partner(name)))
        m_skeleton->start(kStand);
}

void ItemAvatar::actionEnded(Event& event)
{
    const String name = event.data.toText();
    const bool isFirstHalf = name.ends_with('0');
    // For a10 this starts a11 and returns, so the callbacks wait for the end of a11.
    if (isFirstHalf && m_skeleton->hasAction(partner(name))) {
        m_skeleton->start(partner(name), SkeletonRun::Once);
        return;
    }
    // A thief keeps the last pose of an action such as dead and is not made to stand, unless a
    // first half had no second.
    if (isFirstHalf || m_type != SNEAK)
        m_skeleton->start(kStand);
    m_isAction = false;
    // The callbacks may release the figure; this reference keeps it alive until both have run.
    const Ref<Node> self(this);
    const auto done = std::exchange(m_done, {}); // The idle callback may play the next action.
    m_idle();
    done();
}

void ItemAvatar::action()
{
    if (!m_skeleton)
        return;
    if (isDragon()) {
        const String name(MOVEMENT_DRAGON);
        if (!m_skeleton->start(name, SkeletonRun::Once))
            m_skeleton->start(partner(name), SkeletonRun::Once);
        return;
    }
    // The search starts after the action played last and skips those the skeleton lacks. With
    // m_nextAction at 3 and just cheer0 and a00 there, it tries a20 and a30, starts cheer0 and
    // leaves 1 for the next call, which starts a00.
    for (size_t i = 0; i < MOVEMENT_NPC.size(); ++i) {
        const size_t index = (m_nextAction + i) % MOVEMENT_NPC.size();
        if (m_skeleton->start(MOVEMENT_NPC[index], SkeletonRun::Once)) {
            m_nextAction = (index + 1) % MOVEMENT_NPC.size();
            return;
        }
    }
}

void ItemAvatar::random(Callback<void()> fun)
{
    // Remembered, so that skeletonBuilt asks again for a new skeleton; the callback is kept even
    // when no action can be started now.
    m_isIdleAsked = true;
    m_idle = std::move(fun);
    if (!m_skeleton || m_skeleton->actionCount() <= 2)
        return;
    std::vector<std::string_view> choices;
    for (const std::string_view name : MOVEMENT_NPC) {
        if (m_skeleton->hasAction(name) && name != m_skeleton->actionName())
            choices.push_back(name);
    }
    if (!choices.empty()) {
        const int last = static_cast<int>(choices.size()) - 1;
        m_skeleton->start(choices[static_cast<size_t>(Tools::getRandom(0, last))], SkeletonRun::Once);
    }
}

// Touches

void ItemAvatar::addHitArea(double pivotY)
{
    m_hitArea = Tools::getQuad(m_touchWidth, m_touchHeight, kAreaColor, 0, 0, 0);
    m_hitArea->setPivot(m_touchWidth / 2.0, m_touchHeight * pivotY);
    m_hitArea->setTouchable(true);
    m_hitArea->on(TouchEvent::kType, this, &ItemAvatar::onTouch);
    m_front->addChild(m_hitArea);
}

void ItemAvatar::clickRectangle(int w, int h)
{
    m_touchWidth = w;
    m_touchHeight = h;
    // Before there is an area the size alone is kept, and skeletonBuilt makes the area from it.
    // init sets the size anew, so this has to be called after it.
    if (!m_hitArea)
        return;
    m_hitArea->removeFromParent(Disposal::Dispose);
    addHitArea(0.9);
}

std::optional<Rect> ItemAvatar::getRect() const
{
    if (!m_hitArea)
        return {};
    return Rect { x() - m_touchWidth * m_figureScaleX / 2, y() - m_touchHeight * m_figureScaleY,
        m_hitArea->width(), m_hitArea->height() + 40 };
}

void ItemAvatar::setTouch(bool isTouch)
{
    m_isTouch = isTouch;
    if (m_hitArea)
        m_hitArea->setTouchable(isTouch);
}

void ItemAvatar::onTouch(Event& event)
{
    if (m_isAction || !isRandom || isMove
        || !static_cast<TouchEvent&>(event).touch(*m_hitArea, TouchPhase::Began))
        return;
    m_isAction = true;
    action();
    if (isSound)
        speak();
}

void ItemAvatar::speak() const
{
    if (isDragon())
        SoundManager::instance().playSound(
            res() == kFirstDragon ? kFirstDragonVoice : kDragonVoice, kVoiceVolume, true);
    else if (const auto unit = config())
        SoundManager::instance().playAvatarSound(unit->getSound(WarriorConfig::SOUND_TALK));
}

// Looks

void ItemAvatar::setScaleX(double scale)
{
    m_figureScaleX = scale;
    if (!m_skeleton)
        return;
    m_skeleton->setScaleX(scale);
    if (m_hitArea)
        m_hitArea->setScaleX(scale);
}

void ItemAvatar::setScaleY(double scale)
{
    m_figureScaleY = scale;
    if (!m_skeleton)
        return;
    m_skeleton->setScaleY(scale);
    if (m_hitArea)
        m_hitArea->setScaleY(scale);
    placeName();
}

void ItemAvatar::setBlend(std::string_view text)
{
    m_figureBlend = text;
    if (m_skeleton)
        m_skeleton->setBlend(text);
}

void ItemAvatar::setGray(bool isGray)
{
    m_isGray = isGray;
    // The touch area is made after a skeleton is in place, and clear lets go of both, so this test
    // also covers m_skeleton.
    if (m_hitArea)
        m_skeleton->setBlend(isGray ? "normal|0.3,0.3,0.3" : "normal|1,1,1");
}

void ItemAvatar::setFlash(bool isFlash)
{
    m_isFlash = isFlash;
    if (!m_hitArea)
        return;
    if (isFlash) {
        start();
    } else {
        // Standing is started before the clock lets the skeleton go, so the figure does not freeze
        // in the middle of another action.
        play(kStand);
        stop();
    }
}

void ItemAvatar::setRate(double rate)
{
    m_rate = rate;
    if (m_hitArea)
        m_skeleton->setTimeScale(rate);
}

// Around it

void ItemAvatar::headName(const String& name, uint32_t color)
{
    clearName();
    if (!m_front)
        return;
    m_name = Tools::getTextField(name, -1, kNameHeight, kNameSize, true, color);
    m_name->filterColor(kOutline);
    m_front->addChild(m_name);
    placeName();
}

void ItemAvatar::clearName() { Tools::clearDisplayObject(std::exchange(m_name, nullptr)); }

void ItemAvatar::placeName()
{
    if (m_name)
        m_name->setPosition(0, -m_touchHeight + m_figureScaleY + kNameLower);
}

C_TextPop& ItemAvatar::bubble(double w, std::string_view direction, std::string_view skin)
{
    // The skin is a child of the bubble, so a bubble without children has no skin, and its show
    // would do nothing.
    if (m_bubble && !m_bubble->childCount()) // It ended when the figure left the stage.
        Tools::clearDisplayObject(std::exchange(m_bubble, nullptr));
    if (!m_bubble) {
        m_bubble = make<C_TextPop>(w, direction, skin);
        m_front->addChild(m_bubble);
    }
    return *m_bubble;
}

void ItemAvatar::placeBubble(std::string_view direction, double highest)
{
    const double w = m_bubble->width();
    if (direction == C_TextPop::TEXTPOP_LEFT) {
        m_bubble->setX(kBubbleX);
    } else if (direction == C_TextPop::TEXTPOP_RIGHT) {
        m_bubble->setX(-w - kBubbleGap);
    } else if (direction == C_TextPop::TEXTPOP_TOP) {
        m_bubble->setX(-w / 2);
        // Needs the height that show works out, so show comes first. With a touch height of 130
        // and a bubble of 150 the result is -200; a bubble of 300 would give -350 and is held at
        // -288 by the limit from showPop.
        m_bubble->setY(std::max(-m_touchHeight - m_bubble->height() + kTopBubbleLower, highest));
    }
}

void ItemAvatar::showPop(const String& text, int time, std::string_view direction, Callback<void()> fun,
    double w, double x, double y)
{
    if (!m_front)
        return;
    C_TextPop& pop = bubble(w, direction, C_TextPop::TEXTPOP_1);
    pop.show(text, time, std::move(fun));
    pop.setY(-m_touchHeight + kBubbleLower);
    placeBubble(direction, kHighestBubble);
    // An x from 0 up and a y below 0 replace the position; the defaults of -1 and 0 leave it.
    // showGuidePop adds its x and y instead.
    if (x >= 0)
        pop.setX(x);
    if (y < 0)
        pop.setY(y);
}

void ItemAvatar::showGuidePop(const String& text, int type, int time, std::string_view direction,
    Callback<void()> fun, double w, double x, double y)
{
    // Types other than the two known ones need a bubble that is already there.
    if (!m_front || (!m_bubble && type != kChatBubble && type != kGuideBubble))
        return;
    C_TextPop& pop = bubble(w, direction, type == kGuideBubble ? C_TextPop::TEXTPOP_2 : C_TextPop::TEXTPOP_1);
    pop.setY(kGuideBubbleY);
    pop.show(text, time, std::move(fun));
    placeBubble(direction, kAnyHeight);
    pop.setPosition(pop.x() + x, pop.y() + y);
}

void ItemAvatar::showEffect()
{
    EffectManager& effects = EffectManager::instance();
    if (!m_power && m_front)
        m_power
            = effects.addEffectOne(Value::record({ { "id", "power" }, { "rid", "ui" }, { "par", m_front } }));
    if (!m_magic && m_back)
        m_magic = effects.addEffectOne(
            Value::record({ { "id", "magic" }, { "rid", "ui" }, { "sc", 0.8 }, { "par", m_back } }));
}

void ItemAvatar::showMist()
{
    const Value attrs = EffectManager::instance().getAttrs(Config::EFFECT_THIEF);
    if (!m_front || !attrs.isRecord())
        return;
    attrs.set("par", m_front);
    EffectManager::instance().addEffectOne(attrs);
}

void ItemAvatar::setWing()
{
    if (!m_middle)
        return;
    Tools::clearDisplayObject(std::exchange(m_wing, nullptr));
    m_wing = EffectManager::instance().addEffectOne(Value::record({ { "id", "e701" }, { "loop", 1 },
        { "x", 0 }, { "y", -m_touchHeight / 2.0 + 20 }, { "par", m_middle } }));
    // Index 0 puts the wing behind the skeleton, and a skeleton that skeletonBuilt adds later
    // lands on top of it as well.
    if (m_wing)
        m_middle->setChildIndex(*m_wing, 0);
}
