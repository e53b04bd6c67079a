/*
 * Puts a chapter's marker on the world map and answers taps on it. init compares the chapter with
 * the player's frontier in this mode, which decides the gate picture, the hit area and the
 * bobbing, and stores in ModelPVE the x of the chapter the player has reached. A tap on an enabled
 * marker fills the model and opens PanelPVECombat; on a disabled one it tells why. Between init
 * and clear the marker also listens for the event that shows or hides the tutorial's hand.
 */
#include "game/view/panel/pve/ItemBattle.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_TextField.h"
#include "game/view/control/Place.h"
#include "game/view/control/Sway.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/pve/StageParts.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"

using namespace StageParts;

namespace {

constexpr int kLevelTooLowText = 30285, kFinishNormalText = 30297;

constexpr Rect kHitArea { -10, -10, 120, 160 }, kFrontierHitArea { -10, -10, 180, 160 };
constexpr double kGateInside = 6, kOpenGateY = 3, kShutGateY = 20;
constexpr double kLabelWidth = 30;
constexpr int kLabelSize = 23;
constexpr double kBobLift = 20;
constexpr Point kHand { 92, 74 };

}

void ItemBattle::init()
{
    ModelPVE& pve = model<ModelPVE>();
    const String frontier = pve.getUserBattleId(data()["type"].toInt())["battle_ID"].toText();
    name = battleId();
    setPosition(data()["pos"][0].toNumber(0), data()["pos"][1].toNumber(0));
    addLook(frontier == battleId());
    if (frontier == battleId()) {
        pve.m_current_x = numberToInt(x());
        sway(*this, "y", y() - kBobLift);
    } else if (pve.checkBattleIdIsMaxAtAll(frontier)) {
        // Here the position comes from the chapter before the frontier. It depends on the frontier
        // alone, so it does not matter which marker writes it.
        pve.m_current_x = numberToInt(pve.getBattleCfgPosByBattleId(ModelPVE::getPreBattleId(frontier)).x);
    }
    on(TouchEvent::kType, this, &ItemBattle::onTouch);
    DispatchManager::instance().registerListener(MainEvent::UPDATE_INIT_MENU, this, &ItemBattle::updateHand);
}

void ItemBattle::clear()
{
    DispatchManager::instance().unregisterListener(
        MainEvent::UPDATE_INIT_MENU, this, &ItemBattle::updateHand);
    // Ends the bobbing that init may have started, before the item is taken apart.
    removeTweensOf(*this);
    ItemBase::clear();
}

String ItemBattle::numberWord() const
{
    const String title = data()["name"].toText();
    // "12 Harbour" gives "12". A title without a space is kept whole, since substr then runs to
    // the end.
    return title.substr(0, title.find(' '));
}

void ItemBattle::addLook(bool isFrontier)
{
    m_hitArea = isFrontier ? kFrontierHitArea : kHitArea;
    // Gives the marker a touchable body as large as the hit area, which reaches 10 beyond its
    // origin to the left and above.
    const auto area = make<Quad>(m_hitArea.width, m_hitArea.height, 0, 0);
    area->setPosition(m_hitArea.x, m_hitArea.y);
    addChild(area);

    const auto plate = Tools::getImage(Config::UI_BG_PVE_BLACK);
    const auto gate = Tools::getImage(
        numbered(isFrontier ? Config::UI_BG_PVE_OPEN_ : Config::UI_BG_PVE_SHUT_, data()["type"].toInt()),
        plate->width() - kGateInside, isFrontier ? kOpenGateY : kShutGateY);
    addChild(plate);
    addChild(gate);
    const bool isEnabled = data()["enable"].toBool();
    // Centres the label on the plate: a plate 90 wide puts the box of 30 at x 30.
    const Rect box { (plate->width() - kLabelWidth) / 2, 0, kLabelWidth, plate->height() };
    Place::label(*this, numberWord(), box,
        { .size = kLabelSize,
            .color = isEnabled ? Config::COLOR_WHITE : Config::COLOR_GRAY,
            .align = "center" })
        ->setFontName(Config::FONT_BITMAP);
    if (!isEnabled) {
        Tools::setGrayFilter(*plate);
        Tools::setGrayFilter(*gate);
    }
}

void ItemBattle::onTouch(Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*this, TouchPhase::Ended);
    if (!touch)
        return;
    // Reads and resets the drag mark in one step and before the other checks, so a drag swallows
    // only the touch that ends it and the next tap counts again.
    const bool wasDragged = std::exchange(model<ModelPVE>().m_scrollIsScrolling, false);
    // The position is taken in the marker's own coordinates; a finger that slid off before lifting
    // opens nothing.
    if (wasDragged || touch->isBrokenOff || !m_hitArea.contains(touch->position(*this)))
        return;
    if (data()["enable"])
        open();
    else
        explainLock();
}

void ItemBattle::open() const
{
    ModelPVE& pve = model<ModelPVE>();
    pve.sex = ModelPVE::kAnySex;
    pve.m_combat_selectIndex = 0;
    pve.isCombatFirst = true;
    // Keeps the stage icons from playing their star animation when the panel is opened from the
    // map.
    pve.m_playStarMc = false;
    pve.battleId = battleId();
    // Needs the battleId set just above, and all of the model is filled before the panel is shown.
    pve.m_selectBattle = pve.getBattleInfoByID(pve.battleId, pve.type);
    showPanel("PanelPVECombat", pve.getDefaultSelectCombatData(pve.battleId));
}

void ItemBattle::explainLock() const
{
    const ModelPVE& pve = model<ModelPVE>();
    // The two reasons are checked independently, so a tap can raise both messages, the level
    // first.
    if (!pve.checkBattleIdIsOpenByLv(battleId()))
        toast(msg(kLevelTooLowText, { data()["unlock_lv"] }));
    if (pve.type == ModelPVE::ADVANCED && !pve.checkBattleIdIsFinished(battleId(), ModelPVE::NORMAL))
        toast(msg(kFinishNormalText, { numberWord() }));
}

void ItemBattle::updateHand(const Value&)
{
    ModelGuide& tutorial = model<ModelGuide>();
    if (tutorial.isHandGuide())
        tutorial.showHandGuide(this, kHand.x, kHand.y);
    else
        tutorial.hideHandGuide();
}
