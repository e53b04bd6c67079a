/*
 * Shows a relic's stats beside their washed bonuses, and lets the player roll new bonuses for
 * stones or coins. What the server has stored decides the state: while wash_save holds a roll for
 * one of the stats, the save and reject buttons take the place of the wash buttons.
 * showWashAttribute redraws the bonuses and makes that switch, and it also works out m_isAtLimit,
 * which the wash buttons consult before they send anything. showBtnGroup rebuilds only the wash
 * buttons, whose number and state depend on the VIP level. Each request goes out through send with
 * the relic's row.
 */
#include "game/view/panel/horcrux/PanelHorcruxWash.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/view/control/Place.h"
#include "game/view/control/Popups.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/horcrux/CommandHorcruxWash.h"
#include "game/view/panel/horcrux/ModelHorcrux.h"
#include "game/view/panel/horcrux/RelicParts.h"
#include "game/view/panel/horcrux/ServerHorcruxWash.h"

namespace {

const bool isRegistered = registerPanel<PanelHorcruxWash>("PanelHorcruxWash");

constexpr int kTitleText = 22518, kStockText = 22519, kOwnHeading = 22520, kWashHeading = 22521,
              kWashText = 22522, kVipWashText = 22523, kTipText = 22525, kCostText = 22533,
              kVipCostText = 22534, kSaveText = 22535, kRejectText = 22536, kVipNeededText = 22539,
              kNoStonesText = 22541, kNoOtherText = 22551, kAtCapText = 22555, kPerfectText = 22556,
              kRaiseFirstText = 22557, kNoVipWashText = 61746;
constexpr const char *kStone = "I4609", *kStoneIcon = "hor_wash";
constexpr uint32_t kRed = 0xFF0000;

constexpr double kHeight = 655;
constexpr double kOwnX = 44, kWashX = 212, kRollX = 418;

// Of "horcrux_wash" in the VIP table; below these there is no such button.
constexpr int kVipLocked = 1, kVipOpen = 2;
// The search for the level that opens the VIP wash starts here, so a higher level in the table
// would not be found.
constexpr int kHighestVip = 15;

int vipWashAt(int vipLevel)
{
    // Level 0 is not looked up and counts as 0, which is below kVipLocked, so such a player gets
    // no VIP button.
    return vipLevel > 0 ? gameModel().cfg_Vip[vipLevel]["horcrux_wash"].toInt() : 0;
}

int stoneCost() { return systemConstant("hor")["wash_cost"][kStone].toInt(); }

int vipCost() { return systemConstant("hor")["wash_vip_cost"].toInt(); }

// Rounding up leaves a minus on zero.
String wholeText(double number) { return numberToText(std::ceil(number) + 0.0); }

}

void PanelHorcruxWash::init()
{
    CommandManager::instance().regsiter<CommandHorcruxWash, ServerHorcruxWash>(*this);
    initFrame(kHeight, { kTitleText, kTipText, kNoOtherText },
        [](const Value& relic) { return ModelHorcrux::isOpen(relic, ModelHorcrux::Gate::Wash); });
    if (ModelGuide* const tutorial = relic::runningGuide())
        tutorial->nextGuide();
}

void PanelHorcruxWash::updateView()
{
    beginView();
    const LabelStyle heading { .size = kTextSize, .color = relic::kLevelColor, .isBold = true };
    PlacedLine(*m_view, { kOwnX, kHeadingY }).text(msg(kOwnHeading), heading);
    PlacedLine(*m_view, { kWashX, kHeadingY }).text(msg(kWashHeading), heading);
    for (const auto& [index, stat] : row()["attrs_sort"].entries())
        PlacedLine(*m_view, { kOwnX, kFirstRowY + index.toInt() * kRowStep })
            .text(statLine(stat), { .size = 20 });
    // Three groups, so that the bonuses can be redrawn, the wash buttons rebuilt and the two sets
    // of buttons swapped independently of each other.
    m_column = Place::group(*m_view);
    m_washButtons = Place::group(*m_view);
    m_answerButtons = Place::group(*m_view);
    // Hidden to begin with, so that showWashAttribute sees the answers as newly coming when the
    // panel opens on a roll that still waits.
    m_answerButtons->setVisible(false);
    addButton(*m_answerButtons, Side::Left, kRejectText, C_Button::NORMAL1, "reject",
        { this, [this] { send(CommandHorcruxWash::HORCRUX_WASH_DISAGREE); } });
    addButton(*m_answerButtons, Side::Right, kSaveText, C_Button::NORMAL2, "save",
        { this, [this] { send(CommandHorcruxWash::HORCRUX_WASH_AGREE); } });
    showBtnGroup();
    showWashAttribute();
}

void PanelHorcruxWash::showBtnGroup()
{
    const int vipWash = vipWashAt(userModel().vip_Lv);
    // Without a VIP button the plain wash stands alone in the middle; otherwise it makes room on
    // the right.
    const Side side = vipWash >= kVipLocked ? Side::Left : Side::Middle;
    m_washButtons->removeChildren(Disposal::Dispose);
    addCost(*m_washButtons, side, msg(kCostText, { stoneCost() }), kStoneIcon);
    addButton(*m_washButtons, side, kWashText, C_Button::NORMAL1, "roll", { this, &PanelHorcruxWash::wash });
    if (vipWash < kVipLocked)
        return;
    addCost(*m_washButtons, Side::Right, msg(kVipCostText, { vipCost() }), "coin");
    // At 1 the button is shown but disabled, at 2 it can be pressed.
    addButton(*m_washButtons, Side::Right, kVipWashText, C_Button::NORMAL, "vip_roll",
        { this, &PanelHorcruxWash::washVip })
        ->setEnabled(vipWash >= kVipOpen);
    // Counts downwards and keeps overwriting, so the lowest level that opens the wash remains. For
    // a player at 3 with the wash open from 6 to 15, it ends at 6. If no level opens it,
    // openVipWashLevel keeps the value it had.
    for (int level = kHighestVip; vipWash == kVipLocked && level > userModel().vip_Lv; --level)
        if (vipWashAt(level) == kVipOpen)
            openVipWashLevel = level;
}

void PanelHorcruxWash::showWashAttribute()
{
    m_column->removeChildren(Disposal::Dispose);
    // One stat below its cap is enough to clear this. With no stats at all it stays true, and no
    // wash is sent.
    m_isAtLimit = true;
    bool isPending = false;
    for (const auto& [index, stat] : row()["attrs_sort"].entries()) {
        // The row is drawn by this call, so it must run for each stat; &= does not skip it once
        // the result is false, as && would.
        m_isAtLimit &= addWashRow(stat, kFirstRowY + index.toInt() * kRowStep);
        isPending |= ModelHorcrux::stateOf(relicId())["wash_save"].has(stat);
    }
    // Must come before the visibility changes below, since it tests which group is about to
    // appear. Reject takes the place of the left wash button and save that of the VIP one, so a
    // quick second tap on a wash could otherwise answer the roll it has just brought.
    if (const auto& coming = isPending ? m_answerButtons : m_washButtons; !coming->visible())
        for (const Ref<Node>& part : coming->children())
            if (const auto button = refCast<C_Button>(part))
                ignoreSecondTap(*button);
    m_answerButtons->setVisible(isPending);
    m_washButtons->setVisible(!isPending);
    // The stock is in m_column too, because a wash changes it along with the bonuses.
    addStock(*m_column, msg(kStockText, { userModel().getItemCountById(kStone) }), kStoneIcon);
}

bool PanelHorcruxWash::addWashRow(const Value& stat, double y)
{
    const Value state = ModelHorcrux::stateOf(relicId());
    const double cap
        = ModelHorcrux::scaled(row()["attrs"][stat].toNumber(0), ModelHorcrux::levelOf(relicId()));
    const double saved = state["wash_add"][stat].toNumber(0);
    // The stat must have a stored bonus as well: with a cap of 0, a missing one would read as 0
    // and pass for full.
    const bool isAtCap = state["wash_add"].has(stat) && saved >= cap;
    // A stored bonus above the cap counts as the cap, both for the text and for the sum with the
    // roll.
    const double current = isAtCap ? cap : saved;
    PlacedLine(*m_column, { kWashX, y })
        .text(relic::statLabel(stat) + "： " + wholeText(current) + (isAtCap ? msg(kAtCapText) : String()),
            { .size = 20, .color = isAtCap ? relic::kYellow : 0xFFFFFF });
    if (!state["wash_save"].has(stat))
        return isAtCap;

    // Both sums are rounded up before they are subtracted, so the change agrees with the whole
    // numbers on screen: 10.2 with a roll of 3.1 goes from 11 to 14 and reads "14(+3)".
    const double result = std::ceil(current + state["wash_save"][stat].toNumber(0));
    const double change = result - std::ceil(current);
    // The total is held between 0 and the cap, but the change is shown in full. From 2 a roll of
    // -5 reads "0(-5)"; the minus comes with the number, so only the plus is added here.
    const String text = wholeText(std::max(0.0, std::min(result, cap))) + (change >= 0 ? "(+" : "(")
        + wholeText(change) + ")";
    const uint32_t color = change > 0 ? relic::kGreen : change < 0 ? kRed : 0xFFFFFF;
    PlacedLine(*m_column, { kRollX, y })
        .icon(Config::UI_BG_UP0, 0.5)
        .gap(4)
        .text(text, { .size = 20, .color = color });
    return isAtCap;
}

void PanelHorcruxWash::showSaveEffect()
{
    // The effect lies over the panel, so it must let touches through to the buttons beneath.
    if (const auto effect = Place::effectFrom(*this, Config::EFFECT_HORCRUX_WASHUP))
        effect->setTouchable(false);
}

// Buttons

void PanelHorcruxWash::send(const char* action) { command()->viewDispatch(action, row()); }

bool PanelHorcruxWash::refuseAtLimit() const
{
    // The cap is scaled by the relic's level, so below the level limit the player is told to raise
    // the relic first, and at the limit that nothing is left to gain.
    if (m_isAtLimit)
        toast(
            ModelHorcrux::levelOf(relicId()) >= ModelHorcrux::levelLimit() ? kPerfectText : kRaiseFirstText);
    return m_isAtLimit;
}

void PanelHorcruxWash::wash()
{
    // The cap is tested before the stones, so a full relic gives that reason even to a player who
    // has none.
    if (refuseAtLimit())
        return;
    if (userModel().getItemCountById(kStone) < stoneCost())
        toast(msg(kNoStonesText, { stoneCost() }));
    else
        send(CommandHorcruxWash::HORCRUX_WASH);
}

void PanelHorcruxWash::washVip()
{
    // openVipWashLevel is 0 until a locked button has been built, and then this test passes. It
    // also passes once the player has reached the level noted earlier.
    if (userModel().vip_Lv < openVipWashLevel)
        toast(msg(kVipNeededText, { openVipWashLevel }));
    else if (vipWashAt(userModel().vip_Lv) < kVipOpen)
        toast(kNoVipWashText); // No level opens it.
    else if (!refuseAtLimit() && userModel().checkCurrency(vipCost(), "coin"))
        send(CommandHorcruxWash::HORCRUX_WASH_VIP);
}
