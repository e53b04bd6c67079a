/*
 * Plays a strip of textures and disposes of itself when done. Either start() puts the clip on the
 * scheduler at once, or autoStart() waits until it is added to the stage and from then on also
 * ends it on removal. A clip that doesn't loop ends after its last frame, and both endings lead to
 * clear().
 */
#include "game/view/layer/effect/FrameClipSprite.h"

#include "game/manager/EffectManager.h"
#include "game/utils/Tools.h"

FrameClipSprite::FrameClipSprite(const Value& attrs)
    : FrameClip(Tools::getTextures(attrs["id"].toText()),
        numberToInt(EffectManager::EFFECT_FPS * (attrs["rate"] ? attrs["rate"].toNumber(1) : 1)))
    , m_scheduler(Tools::getScheduler(attrs["isg"].toInt()))
{
    setTouchable(false);
    // The middle of what the first frame shows.
    if (const Ref<Texture>& first = texture())
        setPivot(first->storedOffset().x + first->storedWidth() / 2,
            first->storedOffset().y + first->storedHeight() / 2);
    setLoops(attrs["loop"].toBool());
    if (frameCount() < 2)
        pause();
    else if (!loops())
        on(kComplete, this, &FrameClipSprite::ended);
}

void FrameClipSprite::start()
{
    m_scheduler.add(animation());
    play();
}

void FrameClipSprite::autoStart() { on("added", this, &FrameClipSprite::added); }

void FrameClipSprite::added(Event&)
{
    off("added", this, &FrameClipSprite::added);
    on("removed", this, &FrameClipSprite::ended);
    m_scheduler.add(animation());
}

void FrameClipSprite::ended(Event&) { clear(); }

void FrameClipSprite::clear()
{
    const Ref<Node> self(this);
    // Goes before removeFromParent(), whose "removed" event would otherwise reach ended() and run
    // clear() a second time.
    offAll();
    animation()->leaveScheduler();
    removeFromParent();
    dispose();
}

bool FrameClipSprite::perform(NodeAction action)
{
    if (action != NodeAction::Clear)
        return FrameClip::perform(action);
    clear();
    return true;
}
