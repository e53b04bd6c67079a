/*
 * Keeps a table of named entries, each with a thing to carry and two effect ids. add() just files
 * an entry; effect() puts the thing into a new container, sends that off with a tween and places
 * one effect below and one above it. On each frame the effects follow the container.
 * removeEffect() takes container and effects down and forgets the name; with isRemove it is called
 * when the flight ends.
 */
#include "game/view/control/C_DisplayAndParticle.h"

#include "game/manager/EffectManager.h"
#include "game/utils/Tools.h"
#include "platform/display/Tween.h"
#include "platform/particle/Particles.h"

namespace {

Ref<Node> effectOf(const String& id)
{
    EffectManager& effects = EffectManager::instance();
    const Value attrs = effects.getAttrs(id);
    return attrs.isRecord() && !attrs.isEmpty() ? effects.addEffectOne(attrs) : nullptr;
}

// Particles stay where they were emitted; only their source moves. Pictures stay where they are.
void follow(const Ref<Node>& effect, const Node& carried)
{
    if (const auto particles = dynamic_cast<Particles*>(effect.get())) {
        particles->setEmitterX(carried.x());
        particles->setEmitterY(carried.y());
    } else if (effect && effect->asContainer()) {
        effect->setPosition(carried.x(), carried.y());
    }
}

}

void C_DisplayAndParticle::init() { on("frame", this, &C_DisplayAndParticle::framePassed); }

void C_DisplayAndParticle::clear() { off("frame", this, &C_DisplayAndParticle::framePassed); }

void C_DisplayAndParticle::framePassed(Event&)
{
    for (const auto& [name, entry] : m_pool) {
        // An entry that was added but not yet sent off has no container to follow.
        if (!entry.sb)
            continue;
        follow(entry.eff, *entry.sb);
        follow(entry.eff2, *entry.sb);
    }
}

void C_DisplayAndParticle::add(
    const String& name, const String& effectId, const Ref<Node>& display, const String& effectId2)
{
    m_pool[name] = { effectId, display, effectId2, nullptr, nullptr, nullptr };
}

void C_DisplayAndParticle::effect(const String& name, double scale, double alpha, double time,
    Point startPoint, Point endPoint, bool isRemove, bool isGray)
{
    const auto found = m_pool.find(name);
    if (found == m_pool.end() || !found->second.obj)
        return;
    Entry& entry = found->second;
    entry.sb = make<Container>();
    addChild(entry.sb);
    entry.eff = effectOf(entry.id);
    // Index 0 puts this effect behind the container; the second one is added after it and so lies
    // in front.
    if (entry.eff)
        addChildAt(entry.eff, 0);
    entry.eff2 = effectOf(entry.id2);
    if (entry.eff2)
        addChild(entry.eff2);

    if (isGray)
        Tools::setGrayFilter(*entry.obj);
    entry.sb->addChild(entry.obj);
    // Measured once the thing is inside. The pivot makes startPoint and endPoint stand for its
    // middle: a thing 80 by 60 gets the pivot 40, 30.
    entry.sb->setPivot(entry.sb->width() / 2, entry.sb->height() / 2);
    entry.sb->setScale(scale);
    entry.sb->setAlpha(alpha);
    entry.sb->setPosition(startPoint.x, startPoint.y);
    Callback<void()> end;
    if (isRemove)
        end = { this, [this, name] { removeEffect(name); } };
    Tween::to(*entry.sb, time, { { "x", endPoint.x }, { "y", endPoint.y } }, { .onComplete = end });
}

void C_DisplayAndParticle::removeEffect(const String& name)
{
    const auto found = m_pool.find(name);
    if (found == m_pool.end())
        return;
    // The entry leaves the table before its nodes are cleared, so the name is already free by
    // then.
    const Entry entry = std::move(found->second);
    m_pool.erase(found);
    Tools::clearDisplayObject(entry.eff, entry.eff2, entry.sb);
}
