/*
 * Turns taps and swipes on a stage's card into moves, fights, sweeps and extra elite tries. Each
 * request starts in a method that checks it, passes a question where the player must agree, and
 * ends by announcing a MainEvent; nothing is charged or counted down here. checkStart has to store
 * _teamIds before start sends them. ModelPVE carries what PanelCombatSelect needs after a fight.
 */
#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_CheckBox.h"
#include "game/view/control/Popups.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/pve/PanelCombatInfo.h"
#include "game/view/panel/pve/StageRules.h"
#include "game/view/panel/shop/ModelRandomShop.h"

using StageRules::Elite;

namespace {

constexpr int kFormationLockedText = 20489, kNoHeroText = 20213, kFrontFirstText = 20945,
              kFreeSeatsText = 30160;
constexpr int kNeedsVipText = 30204, kTicketsText = 30219, kCoinText = 20103, kGoldText = 20102;
constexpr int kNoEnergyText = 20616, kResetText = 30216, kTriesLeftText = 20572, kNoResetsText = 21526;

constexpr double kShortestSwipe = 100, kLongestSwipe = 600; // Both excluded.
constexpr double kGlowSeconds = 2.5;
constexpr int kManySweeps = 10;

int resetsBought()
{
    const Value bought = userModel().attrs["combat_advanced_count"];
    // The count comes either as a record with n or as a plain number.
    return (bought.isRecord() ? bought["n"] : bought).toInt();
}

}

void PanelCombatInfo::onSwipe(Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*this);
    if (!touch)
        return;
    const bool isFree = !_guideModel->isGuide() && !m_pve.isAnimating();
    if (touch->phase == TouchPhase::Began) {
        // A swipe begun during the tutorial or an animation gets no start, so its way comes out as
        // 0 and moves nothing.
        m_swipeX = isFree ? std::optional(touch->global.x) : std::nullopt;
        m_pve.m_equipSpr_isMoved = touch->isOn(*m_drops); // Even if they all have room.
    }
    if (touch->phase != TouchPhase::Ended)
        return;
    const double way = touch->global.x - std::exchange(m_swipeX, {}).value_or(touch->global.x);
    // The exchange stands first, so the flag is reset even when another test refuses the swipe.
    if (std::exchange(m_pve.m_equipSpr_isMoved, false) || !isFree || touch->isBrokenOff)
        return;
    // From x 400 to 250 the way is -150 and sends -1. PanelCombatSelect subtracts that from its
    // slot, so a swipe to the left goes one stage on.
    if (std::abs(way) > kShortestSwipe && std::abs(way) < kLongestSwipe)
        announce(MainEvent::PVE_SCROLL_CHANGE_COMBAT, Value::record({ { "add", way < 0 ? -1 : 1 } }));
}

// Fighting

void PanelCombatInfo::openFormation()
{
    if (m_pve.isAnimating())
        return;
    if (!m_formation->getEnabled())
        return toast(kFormationLockedText);
    // PanelCombatSelect::frontierSlot reads this later to decide whether the selection moves on.
    if (!m_isGrave)
        m_pve.isCombatFirst = !m_pve.checkCombatIdIsPass(stageId(), m_pve.type);
    if (StageRules::checkTries(m_combat_info))
        showPanel("PanelEmbattle");
}

void PanelCombatInfo::checkStart()
{
    if (m_pve.isAnimating() || !StageRules::checkEnergy(m_combat_info)
        || !StageRules::checkTries(m_combat_info))
        return;
    _teamIds = m_pve.getCurrentTeamIds();
    const int placed = StageRules::countHeroes(_teamIds);
    const double frontSeats = m_pve.teamDisn[0].toNumber(0),
                 seats = frontSeats + m_pve.teamDisn[1].toNumber(0);
    // Row 0 must be full before row 1 is used: with 3 and 2 seats, two heroes in front and one
    // behind are refused. Three and one pass, and the question comes only if getAvatarsEmbattle
    // returns more than those four.
    if (placed == 0)
        hintAtFormation();
    else if (!_teamIds[1].isEmpty() && _teamIds[0].size() != frontSeats)
        toast(kFrontFirstText);
    else if (placed < seats && std::ssize(userModel().getAvatarsEmbattle(m_pve.sex)) > placed)
        showQuestion(msg(kFreeSeatsText, { seats }), { this, &PanelCombatInfo::start });
    else
        start();
}

void PanelCombatInfo::hintAtFormation()
{
    // Further taps end here until endGlow runs, so glows and toasts don't pile up.
    if (!std::exchange(m_btn_mc, false))
        return;
    m_formation->showGlow();
    toast(kNoHeroText);
    const auto endGlow = [this] {
        m_formation->clearGlow();
        m_btn_mc = true;
    };
    delayedCall(kGlowSeconds, endGlow, { .owner = this });
}

void PanelCombatInfo::start()
{
    // PanelCombatSelect::init chooses by m_preSelect what to show after the battle.
    if (!m_isGrave)
        m_pve.m_preSelect = m_pve.select;
    announce(MainEvent::START_FIGHT,
        Value::record({ { m_isGrave ? "pid" : "bid", m_combat_info[m_isGrave ? "bigid" : "battleId"] },
            { "index", m_combat_info["index"] }, { "myteam", _teamIds } }));
}

// Sweeping

void PanelCombatInfo::checkSweep()
{
    if (m_pve.isAnimating())
        return;
    model<ModelRandomShop>().randomShopBattleBefore();
    m_pve.m_sweep_one = !m_tenFold->isSelect();
    const int vipLevel = m_pve.m_sweep_one ? m_combat_sweep_time_unlock : m_vip_unlock;
    // A ten-fold sweep of an elite stage is limited to the tries that are left.
    const int count = m_pve.m_sweep_one ? 1 : isElite() ? triesLeft() : kManySweeps;
    const int tickets = std::max(0, userModel().getItemCountById(StageRules::kSweepTicket));
    // Tickets come last, so they are offered only to a player with the VIP level and the energy
    // for the sweep.
    if (userModel().vip_Lv < vipLevel)
        offerRecharge(msg(kNeedsVipText, { vipLevel }));
    else if (!hasEnergyFor(count))
        announce(MainEvent::BREAK_ENERGY);
    else if (tickets < count)
        offerTickets(count, count - tickets);
    else
        sweep(count);
}

bool PanelCombatInfo::hasEnergyFor(int count) const
{
    // Multiplied as double, so a large count cannot overflow int.
    return static_cast<double>(m_spend_energy) * count <= userModel().getEnergy();
}

void PanelCombatInfo::offerTickets(int count, int missing)
{
    const Value terms = systemConstant("combat_sweep");
    // terms holds the currency and the price of one ticket: ten sweeps with 4 tickets miss 6,
    // which at 5 each cost 30.
    const int price = numberToInt(terms[1].toNumber(0) * missing);
    showQuestion(
        msg(kTicketsText, { std::to_string(price) + msg(terms[0] == "coin" ? kCoinText : kGoldText) }),
        { this, [this, count, price] { payForTickets(count, price); } });
}

void PanelCombatInfo::payForTickets(int count, int price)
{
    if (!userModel().checkCurrency(price, systemConstant("combat_sweep")[0].toText()))
        return;
    // Energy is tested again, because it may have changed while the question was open.
    if (!hasEnergyFor(count)) {
        showQuestion(msg(kNoEnergyText), [] { announce(MainEvent::BREAK_ENERGY); });
        announce(MainEvent::BREAK_ENERGY); // Its offer, if it has one, takes the question's place.
        return;
    }
    m_isCoin = true;
    sweep(count);
}

void PanelCombatInfo::sweep(int count)
{
    announce(MainEvent::PVE_COMBAT_SWEEP,
        Value::record({ { "bid", m_combat_info["battleId"] }, { "index", m_combat_info["index"] },
            { "type", m_pve.type }, { "myteam", userModel().getEmbattleId() }, { "num", count },
            { "is_coin", m_isCoin } }));
}

// More elite tries

void PanelCombatInfo::offerReset()
{
    if (m_pve.isAnimating())
        return;
    // The price grows evenly: base 50 and step 20 make 90 after two purchases.
    const int price = numberToInt(
        StageRules::elite(Elite::ResetStep) * resetsBought() + StageRules::elite(Elite::ResetBase));
    showQuestion(msg(kResetText, { price, resetsBought() }), { this, [this, price] { buyReset(price); } });
}

void PanelCombatInfo::buyReset(int price)
{
    // Tries and purchases are read anew after the answer, while the price stays the one agreed to.
    if (triesLeft() > 0)
        toast(kTriesLeftText);
    else if (resetsBought() >= _gameModel->getVip(userModel().vip_Lv)["combat_advanced_buy"].toInt())
        toast(kNoResetsText);
    else if (userModel().checkCurrency(price, "coin"))
        announce(MainEvent::PVE_COMBAT_ADVANCED_BUY,
            Value::record({ { "bid", m_combat_info["battleId"] }, { "index", m_combat_info["index"] } }));
}
