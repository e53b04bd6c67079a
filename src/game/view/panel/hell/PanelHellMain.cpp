/*
 * Shows the entrance and the state of the run. init builds only the frame and sends INIT; the
 * door, labels and buttons are added by initDataView when CommandHell has stored the reply. From
 * then on updateReset rewrites the texts from the model after each reply or payment. A tap on the
 * door goes through enter, which picks between a notice, the jump pop-up and the scene, and a
 * reset is sent only after the player confirms it.
 */
#include "game/view/panel/hell/PanelHellMain.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/CommandManager.h"
#include "game/manager/EffectManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Buttons.h"
#include "game/view/control/C_EffButton.h"
#include "game/view/control/Place.h"
#include "game/view/layer/guide/Tutorial.h"
#include "game/view/panel/hell/CommandHell.h"
#include "game/view/panel/hell/ModelHellScene.h"
#include "game/view/panel/hell/ServerHell.h"
#include "game/view/panel/hell/scene/HellBoard.h"

namespace {

const bool isRegistered = registerPanel<PanelHellMain>("PanelHellMain");

constexpr int kTitleText = 21012, kRunText = 21001, kRulesText = 21002, kShopText = 21003, kResetText = 21004;
constexpr int kNotBegunText = 21005, kFloorText = 21006, kResetsText = 21007, kClearedText = 21010;
constexpr int kNoWayOnText = 21011, kAskResetText = 21017;

constexpr Rect kFrame { 0, 0, 634, 740 };
constexpr Point kDoor { 317, 340 }, kDoorSize { 200, 400 };
constexpr Rect kPlate { 40, 560, 554, 92 };
constexpr Rect kRun { 66, 570, 200, 32 }, kProgress { 66, 602, 290, 40 }, kResets { 330, 602, 240, 40 };
constexpr Rect kRules { 44, 660, 130, 54 }, kShop { 217, 660, 200, 54 }, kReset { 440, 660, 150, 54 };
constexpr uint32_t kGold = 0xF8C611;

}

PanelHellMain::PanelHellMain() = default;
PanelHellMain::~PanelHellMain() = default;

void PanelHellMain::init()
{
    // Must come before the dispatch below, which goes through the command registered here.
    CommandManager::instance().regsiter<CommandHell, ServerHell>(*this);
    m_listeners.add(MainEvent::PAY_UPDATE, { this, &PanelHellMain::paid });
    Tutorial::advanceAny();
    initPop({ .title = msg(kTitleText), .source = Config::UI_BM_HELL_ENTER_BG });
    _bg->setBlend("none");
    const auto border = Tools::getNineSliceImage("ui_bg_mask_0001");
    border->setWidth(kFrame.width);
    border->setHeight(kFrame.height);
    // Index 1 puts the border just above the lowest child and below what is added later.
    addChildAt(border, 1);
    resetClose();
    _close->name = "close";
    command()->viewDispatch(CommandHell::INIT, {});
    HellBoard::readyPictures();
}

void PanelHellMain::clear()
{
    // Stops payment events from reaching updateReset once the panel is being taken down.
    m_listeners.clear();
    PanelBase::clear();
}

void PanelHellMain::paid(const Value&) { updateReset(); }

void PanelHellMain::initDataView()
{
    // The progress label doubles as the sign that the view has been built. A second INIT reply
    // therefore only refreshes the texts and does not add another door or set of buttons.
    if (!m_progress) {
        addDoor();
        Place::plate(*this, "ui_bg_0002", kPlate);
        Place::label(*this, msg(kRunText), kRun, { .size = 20, .color = kGold });
        m_progress = Place::label(*this, "", kProgress, { .size = 28, .isBold = true });
        m_resets = Place::label(*this, "", kResets, { .size = 22, .align = "right" });
        addButtons();
    }
    updateReset();
}

void PanelHellMain::addDoor()
{
    const auto door = make<C_EffButton>(
        EffectManager::instance().getAttrs(Config::EFFECT_HELL_DOOR), kDoorSize.x, kDoorSize.y);
    door->name = "hell_door";
    door->setPosition(kDoor.x, kDoor.y);
    addChild(door);
    door->on("triggered", { this, [this](Event&) { enter(); } });
    const auto above = Place::group(*this, kDoor);
    // The lettering lies over the door, so it must let taps through to the button beneath.
    above->setTouchable(false);
    Place::effectFrom(*above, Config::EFFECT_HELL_ENTER_FONT);
}

void PanelHellMain::addButtons()
{
    Place::button(*this, msg(kRulesText), C_Button::NORMAL1, kRules, [] {
        announce(MainEvent::SHOW_WEB, Value::record({ { "address", Config::ADDRESS_HELL } }));
    });
    // Held in a member because updateReset shows and hides it; the other two buttons never change.
    m_reset = Place::button(
        *this, msg(kResetText), C_Button::NORMAL1, kReset, { this, &PanelHellMain::askReset });

    placeIconButton(
        *this, { .icon = Tools::getCostTypeRes("hell_token"), .text = msg(kShopText) }, kShop, [] {
            announce(MainEvent::SHOW_SHOP, Value::record({ { "type", "shop_hell" } }));
        });
}

void PanelHellMain::updateReset()
{
    // A payment can be announced before the first reply, when the labels and the reset button do
    // not exist yet.
    if (!m_progress)
        return;
    const ModelHellScene& run = model<ModelHellScene>();
    const int resets = userModel().getHellResetCount();
    // Floor 0 is asked first, as it has its own text; after that a cleared tower takes precedence
    // over the floor number.
    if (run.currentFloor == 0)
        m_progress->setText(msg(kNotBegunText));
    else
        m_progress->setText(run.isPass() ? msg(kClearedText) : msg(kFloorText, { run.currentFloor }));
    m_resets->setText(msg(kResetsText, { resets }));
    // There must be both a run to give up and a reset left: on floor 5 with 0 resets the button is
    // hidden, and so it is on floor 0 with 2.
    m_reset->setVisible(run.currentFloor != 0 && resets > 0);
}

void PanelHellMain::askReset()
{
    const auto reset = [this] {
        // The answer comes later, when the command may no longer be there.
        if (command())
            command()->viewDispatch(CommandHell::RESET, {});
    };
    showQuestion(msg(kAskResetText), { this, reset });
}

void PanelHellMain::enter()
{
    const ModelHellScene& run = model<ModelHellScene>();
    // A cleared run has nowhere to go until it is reset. A run under way skips the jump offer and
    // goes straight back to its room.
    if (run.isPass())
        toast(kNoWayOnText);
    else if (run.currentFloor == 0 && run.jumpFloor() > 1) // The first floor is where everybody walks in.
        showPanel("PanelHellClean");
    else
        command()->viewDispatch(CommandHell::SHOW_HELLSCENE, {});
}
