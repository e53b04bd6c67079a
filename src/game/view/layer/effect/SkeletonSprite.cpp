/*
 * Shows a skeleton on the stage from loading to disposal. load() gets it from a package or a
 * library, and both ways end in loader_Complete(), which puts it into main and calls
 * addedToStageHandler() at once or on the "added" event. That one listens for ended actions and
 * calls start(); armMovementHandler() then decides whether to go on, hold, repeat or clear. A none
 * value in attrs marks the end, and late calls check for it.
 */
#include "game/view/layer/effect/SkeletonSprite.h"

#include "game/manager/EffectManager.h"
#include "game/manager/SkeletonManager.h"
#include "game/utils/AssetId.h"
#include "game/utils/Tools.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"

namespace {

constexpr int kHold = -2; // Of "loop": the last pose stays.
constexpr int kHidesSkeletons = 2; // Of the developers' display levels.

}

SkeletonSprite::SkeletonSprite(const Value& attrs)
    : attrs(attrs)
    , m_animationName(attrs["act"].toText())
    , m_clock(!attrs["isg"] && PanelFight::instance ? &PanelFight::clock() : &SkeletonClock::global())
{
    setTouchable(false);
}

void SkeletonSprite::load()
{
    const String id = attrs["id"].toText(), package = attrs["rid"].toText();
    if (!package.empty())
        SkeletonManager::instance().getArmature(
            package, id, { this, &SkeletonSprite::skeletonBuilt }, attrs["anm"].toText());
    else
        loader_Complete(isAssetId(id) ? Tools::getArmature({}, "effect/" + id) : nullptr);
}

void SkeletonSprite::skeletonBuilt(Ref<Skeleton> skeleton) { loader_Complete(skeleton); }

void SkeletonSprite::loader_Complete(const Ref<Skeleton>& skeleton)
{
    if (attrs.isNone())
        return; // It ended while its package was on the way.
    if (ModelFight::SHOW_LV == kHidesSkeletons && !isUnit()) {
        clear();
        return;
    }
    // Takes the listener off the skeleton held so far, before the field is replaced.
    removeArmatureEvent();
    armature = skeleton;
    if (!armature) {
        const String package = attrs["rid"].toText();
        EffectManager::instance().addBarrage(
            (package.empty() ? String() : package + " 内部 ") + attrs["id"].toText() + " 骨骼素材缺失！！");
        clear();
        return;
    }
    setTimeScale(attrs["rate"] ? attrs["rate"].toNumber(1) : 1);
    main = make<Container>();
    main->setTouchable(false);
    addChild(main);
    main->addChild(armature);
    isComplete = true;
    // A package may arrive when this is already on the stage; "added" has passed by then and would
    // not start it.
    if (stage())
        addedToStageHandler();
    else
        autoStart();
}

// Actions

void SkeletonSprite::setTimeScale(double rate)
{
    if (armature)
        armature->setTimeScale(rate);
}

void SkeletonSprite::setWeight(double value)
{
    // Without a running action the value is not kept either, so set it after start().
    if (!armature || armature->actionName().empty())
        return;
    armature->setWeight(value);
    m_weight = value;
}

void SkeletonSprite::start()
{
    if (!armature)
        return;
    // With no action named by the record or by playAnimation(), the first one the skeleton has is
    // played.
    if (m_animationName.empty() && armature->actionCount())
        m_animationName = armature->actionNames().front();
    armature->start(m_animationName);
    giveBlendBack();
    m_clock->add(*armature);
}

void SkeletonSprite::playAnimation(const String& name, bool isForce)
{
    if (name.empty())
        return;
    m_animationName = name;
    if (!isForce && armature && armature->actionName() == name)
        play();
    else
        action(name);
}

void SkeletonSprite::action(const String& name)
{
    // A new action gets the kept weight again; an unset weight or one of 0 is left out.
    if (armature && armature->start(name) && m_weight && *m_weight != 0)
        armature->setWeight(*m_weight);
}

void SkeletonSprite::play()
{
    if (armature && !armature->isPlaying())
        armature->resume();
    giveBlendBack();
}

void SkeletonSprite::stop()
{
    if (!armature)
        return;
    armature->stop();
    // Kept from the first stop only, as a second would find the dark blend set below.
    if (!m_lastBlendMode)
        m_lastBlendMode = blend();
    const double dark = ModelFight::BLACK_RATE;
    armature->setBlend(Tools::getBlendMode("normal", dark, dark, dark));
}

void SkeletonSprite::giveBlendBack()
{
    if (const auto blend = std::exchange(m_lastBlendMode, std::nullopt); blend && armature)
        armature->setBlend(*blend);
}

void SkeletonSprite::armMovementHandler(Event& event)
{
    // clear() may drop the last reference, and attrs is still read after it.
    const Ref<Node> self(this);
    const String name = event.data.toText();
    // An action in two parts: "hit0" goes on with "hit1" if the skeleton has it. The return skips
    // the loop rule and the event until the second part ends.
    if (attrs["next"] == 1 && name.ends_with('0')) {
        const String next = name.substr(0, name.size() - 1) + "1";
        if (armature->hasAction(next)) {
            action(next);
            return;
        }
    }
    // No "loop" ends the effect, -2 freezes the last pose, and any other value that counts as true
    // repeats the action.
    if (const Value loop = attrs["loop"]; !loop)
        clear();
    else if (loop == kHold)
        armature->stop();
    else
        action(armature->actionName());
    if (attrs["ce"] == 1)
        raise(kActionComplete);
}

void SkeletonSprite::removeArmatureEvent()
{
    if (armature)
        armature->off(Skeleton::kComplete, this, &SkeletonSprite::armatureEvent);
}

void SkeletonSprite::armatureEvent(Event& event) { armMovementHandler(event); }

// On the stage and off it

void SkeletonSprite::autoStart() { on("added", this, &SkeletonSprite::addedEvent); }

void SkeletonSprite::addedEvent(Event&) { addedToStageHandler(); }

void SkeletonSprite::addedToStageHandler()
{
    if (!isComplete || !stage())
        return;
    // Without this, coming back to the stage would add the completion listener and start the
    // action again.
    off("added", this, &SkeletonSprite::addedEvent);
    m_leave.watch();
    armature->on(Skeleton::kComplete, this, &SkeletonSprite::armatureEvent);
    start();
}

void SkeletonSprite::remove() { m_leave.begin(); }

void SkeletonSprite::clearTween(double fadeTime)
{
    offAll();
    m_leave.cancel();
    // Keeps the pace of a full fade: at alpha 0.5, 0.3 s becomes 0.15 s. When already invisible it
    // clears at once.
    fadeTime *= alpha();
    if (fadeTime > 0)
        Tween::to(*this, fadeTime, { { "alpha", 0 } }, { .onComplete = { this, &SkeletonSprite::clear } });
    else
        clear();
}

void SkeletonSprite::clear()
{
    if (attrs.isNone())
        return;
    const Ref<Node> self(this);
    // Set before the rest, so that a call coming back in here returns at the check above.
    attrs = {};
    m_leave.cancel();
    offAll();
    // Needs armature, which the next step empties.
    removeArmatureEvent();
    if (const Ref<Skeleton> skeleton = std::exchange(armature, nullptr)) {
        skeleton->leaveClock();
        skeleton->dispose();
    }
    removeFromParent(Disposal::Dispose);
    dispose();
    main = nullptr;
}

bool SkeletonSprite::perform(NodeAction action)
{
    switch (action) {
    case NodeAction::Clear:
        clear();
        break;
    case NodeAction::Stop:
        stop();
        break;
    case NodeAction::Play:
        play();
        break;
    }
    return true;
}
