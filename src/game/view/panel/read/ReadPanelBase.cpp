/*
 * Places the reader's panels, alerts and tips on the native layer. show() centres a panel and puts
 * a dark sheet behind it, and may be called again when the skin has changed. An alert shows itself
 * on creation and closes once it is answered. Tips share one clip, which exists between
 * ReadPanelTips::init() and clear().
 */
#include "game/view/panel/read/ReadPanelBase.h"

#include "game/base/NetConnect.h"
#include "game/base/Shorthand.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/read/kit/KitUtils.h"
#include "platform/display/Quad.h"
#include "platform/native/NativeClip.h"
#include "platform/native/NativeLayer.h"

namespace {

constexpr double kDimming = 0.7;

Ref<NativeClip> tipClip;

void hideTip()
{
    // The clip only leaves the screen and is kept for the next tip.
    tipClip->stop();
    tipClip->removeFromParent();
}

}

void ReadPanelBase::show()
{
    const ModelGame& game = gameModel();
    NativeLayer& layer = NativeLayer::instance();
    if (Node* const skin = getSkin())
        skin->setPosition((game.stageWidth - skin->width()) / 2, (game.stageHeight - skin->height()) / 2);
    Util::placeOnStage(*this, {});
    layer.root().addChild(this);

    // The bands beside the game's screen are covered too.
    if (m_dimmer)
        m_dimmer->removeFromParent();
    const Point corner = toLocal({});
    // The size is divided by the panel's scale, which the sheet inherits: at scale 2, a layer 1000
    // wide needs 500 units.
    m_dimmer = make<Quad>(layer.width() / scaleX(), layer.height() / scaleY(), 0x000000, kDimming);
    m_dimmer->setPosition(corner.x, corner.y);
    // At index 0 the sheet lies behind the skin.
    addChildAt(m_dimmer, 0);
}

PanelReadAlert::PanelReadAlert(Ref<Node> skin)
{
    declare("yes_btn", yes_btn);
    declare("cancel_btn", cancel_btn);
    setSkin(std::move(skin));
    for (const Ref<ButtonBase>& button : { yes_btn, cancel_btn })
        if (button)
            button->addEventListener(
                ComponentEvent::TRIGGERED, { this, [this](Event&) { m_isAnswered = true; } });
    // The release comes up here after all who listen to the button have heard of the tap.
    addEventListener(PointerEvent::kRelease, { this, &PanelReadAlert::closeIfAnswered });
    m_scope.listen(NativeLayer::instance().root(), NetConnect::RETURN_CODE_FAILD,
        { this, [this](Event&) { destroy(); } });
    show();
}

void PanelReadAlert::closeIfAnswered(Event&)
{
    if (m_isAnswered)
        destroy();
}

void PanelReadAlert::destroy()
{
    m_scope.cancelAll();
    ReadPanelBase::destroy();
}

void ReadPanelTips::init(Ref<NativeClip> clip)
{
    clear();
    tipClip = std::move(clip);
    tipClip->setTouchable(false);
    // The tip plays through once, and its last frame takes it off the screen.
    tipClip->setFrameCallback(tipClip->lastFrame(), hideTip);
}

void ReadPanelTips::showTips(Tip index)
{
    if (!tipClip)
        return;
    tipClip->playFrom(1);
    // The outer clip plays the movement while this inner one stands still on the frame of the
    // wanted text.
    tipClip->part<NativeClip>("tips_mc")->stopAt(index);
    Util::centerStage(*tipClip);
}

void ReadPanelTips::clear()
{
    // The shared pointer is emptied before the clip is disposed of, so a later showTips() finds
    // none and does nothing. A second clear() has no effect.
    if (const auto clip = std::exchange(tipClip, nullptr))
        clip->removeFromParent(Disposal::Dispose);
}
