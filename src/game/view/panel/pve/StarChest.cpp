/*
 * Shows the star chest of the current chapter in one of three states and answers a tap according
 * to that state. init() picks the state from ModelPVE, and show() rebuilds the children for it. A
 * claim goes out as an event, and changeGiftStatus() later turns the chest to claimed.
 */
#include "game/view/panel/pve/StarChest.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/Place.h"
#include "game/view/control/Popups.h"
#include "game/view/control/Sway.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/pve/ModelPVE.h"

namespace {

constexpr int kClaimedText = 20908, kPreviewText = 20909;
constexpr double kBobLift = 20, kGlowScale = 1.5;

Value contents()
{
    // The contents depend on chapter and mode, so they are looked up afresh for each preview and
    // reward window.
    const ModelPVE& pve = model<ModelPVE>();
    const Value chapter = gameModel().cfg_Battle[pve.battleId];
    return userModel().getRewards(
        chapter[pve.type == ModelPVE::ADVANCED ? "perfect_hard" : "perfect_general"], false);
}

}

void StarChest::init()
{
    const ModelPVE& pve = model<ModelPVE>();
    // Claimed is asked first, because a claimed chest may well have all its stars too.
    if (pve.checkHadGetGift(pve.battleId, pve.type))
        show(State::Claimed);
    else
        show(pve.checkFullStarPass(pve.battleId, pve.type) ? State::Claimable : State::NotFull);
}

void StarChest::show(State state)
{
    m_state = state;
    // show() runs again after a claim, so the old button and glow have to go first.
    removeChildren(Disposal::Dispose);
    const auto button
        = Tools::getButton("", state == State::Claimed ? Config::UI_BG_BOX_OPEN : Config::UI_BG_BOX);
    button->name = "chest";
    button->on("triggered", this, &StarChest::getGift);
    // Added before the button, so the glow lies behind it.
    if (state == State::Claimable)
        Place::effect(*this, Config::EFFECT_ITEM11, { button->width() / 2, button->height() / 2 },
            Value::record({ { "sc", kGlowScale } }));
    addChild(button);
    if (state == State::NotFull)
        button->setEnabled(false, true);
    if (state != State::Claimed)
        sway(*button, "y", -kBobLift);
}

void StarChest::getGift(Event&)
{
    const ModelPVE& pve = model<ModelPVE>();
    switch (m_state) {
    case State::Claimable:
        // The state does not change yet; the chest stays claimable until changeGiftStatus() is
        // called.
        return announce(
            MainEvent::PVE_GET_GIFT, Value::record({ { "type", pve.type }, { "bid", pve.battleId } }));
    case State::Claimed:
        return toast(kClaimedText);
    case State::NotFull:
        return announce(
            MainEvent::SHOW_GIFTS, Value::record({ { "title", msg(kPreviewText) }, { "data", contents() } }));
    }
}

void StarChest::changeGiftStatus()
{
    show(State::Claimed);
    // Without contents the chest still turns to claimed, but no window opens.
    if (const Value rewards = contents(); !rewards.isEmpty())
        showRewardWindow(rewards);
}
