/*
 * Shows the arena's three tabs: rivals, ranking and past battles. Choosing a tab only sends a
 * request; the content is built by bind when CommandPVP comes back with a list for the tab still
 * selected. The footer, with the challenges left, the cool-down and the action button, exists on
 * the first tab alone and is built anew with each list. The cool-down is reckoned from the user's
 * attributes and the server's time, and is left in ModelPVE::pvpTime, where the rivals' cards read
 * it.
 */
#include "game/view/panel/pvp/PanelPVP.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Buttons.h"
#include "game/view/control/Place.h"
#include "game/view/control/Rewards.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/pvp/ArenaParts.h"
#include "game/view/panel/pvp/CommandPVP.h"
#include "game/view/panel/pvp/ItemPVPFight.h"
#include "game/view/panel/pvp/ItemPVPRank.h"
#include "game/view/panel/pvp/ItemPVPRecord.h"
#include "game/view/panel/pvp/ServerPVP.h"
#include "platform/ui/TabBar.h"

namespace {

const bool isRegistered = registerPanel<PanelPVP>("PanelPVP", { .outlivesBattle = true });

constexpr std::string_view kTick = "panelpvp_resettime";
// Kept as the action button's name, which act reads to decide what a tap does.
constexpr const char *kBuyMode = "0", *kRefreshMode = "2";

constexpr int kChallengeText = 20564, kRankingText = 20566, kRecordsText = 20568;
constexpr int kDefenceText = 20698, kHelpText = 20699, kShopText = 20700, kBuyText = 20701,
              kRefreshText = 20570;
constexpr int kRankText = 30207, kNoRankText = 20122, kBestText = 30260, kNoBestText = 20740;
constexpr int kPowerText = 30208, kCountText = 30120, kTimeText = 30210, kRewardText = 20873;

constexpr int kFrame = 201, kFontSize = 23;
constexpr Rect kTabs { 28, 20, 150, 60 };
constexpr Rect kHeader { 20, 82, 580, 134 };
constexpr Point kRank { 44, 102 }, kPower { 44, 130 };
constexpr Rect kDefenceButton { 38, 149, 172, 58 }, kHelpButton { 224, 149, 172, 58 },
    kShopButton { 410, 149, 172, 58 };
constexpr Point kRewards { 310, 241 };
constexpr double kRewardGap = 20, kIconGap = 4;
constexpr Rect kRivals { 20, 266, 580, 360 };
constexpr Rect kFooter { 20, 634, 580, 88 };
constexpr Rect kTime { 44, 644, 260, 34 }, kCount { 44, 678, 260, 34 };
// Halfway between the two lines at 644 and 678, for when the time is hidden.
constexpr double kCountAloneY = 661;
constexpr Rect kAction { 410, 648, 172, 60 };
constexpr Point kPrice { 398, 678 };

constexpr Rect kOwnRank { 36, 94, 210, 110 };
constexpr Point kOwnRankTitle { 141, 124 }, kOwnRankValue { 141, 171 };
constexpr Point kBest { 276, 126 }, kRankingPower { 276, 172 };
// The records have no header, so their list starts at 82, where the header would. Both lists end
// at 722, as the footer does.
constexpr Rect kRanking { 20, 220, 580, 502 }, kRecords { 20, 82, 580, 640 };
constexpr double kFirstRowSpace = 20;

const LabelStyle kDark { .size = kFontSize, .color = Config::COLOR_BLACK };
const LabelStyle kColoured { .size = kFontSize, .isMarkup = true };

// In seconds. The model keeps them for the rows.
double refreshCoolDown()
{
    ModelPVE& pve = model<ModelPVE>();
    // pvp_cd_time is in milliseconds and cd_time in minutes. Started at 1000000 with 10 minutes,
    // the cool-down ends at 1600000.
    const double end
        = userModel().attrs["pvp_cd_time"].toNumber(0) + pve.pvpConfig["cd_time"].toNumber(0) * 60'000;
    // Rounded up, so a last part of a second still counts as waiting: 99.5 seconds left give 100.
    // A time already past gives 0.
    pve.pvpTime = std::max(0.0, std::ceil((end - gameModel().serverTime) / 1000));
    return pve.pvpTime;
}

String coloured(const String& text)
{
    return Tools::formatColor(text, ColorSet { Config::COLOR_BLACK, Config::COLOR_WHITE }, kFontSize);
}

int rewardOrder(const String& id)
{
    // Marks, coins and gold come first in this order; other ids take their place from the cost
    // table.
    return id == "mark" ? 0 : id == "coin" ? 1 : id == "gold" ? 2 : Tools::getCostIndex(id);
}

}

PanelPVP::PanelPVP()
    : m_coolDown(kTick)
{
    setType(PANEL_ONE);
}

PanelPVP::~PanelPVP() = default;

void PanelPVP::init()
{
    // Comes first, because send drops its message while there is no command.
    CommandManager::instance().regsiter<CommandPVP, ServerPVP>(*this);
    // The guide is held until listFilled sees the rivals in place.
    _guideModel->wait(/*isClearLast*/ false);
    // Must be set before "init" is sent, as the command counts the challenges from it.
    model<ModelPVE>().pvpConfig = systemConstant("pvp_config");
    initPop({ .bgType = kFrame });
    // The order of the labels must match the enum Tab, since the selected index is compared with
    // its values.
    setTabBar(kTabs.x, kTabs.y, Value::list({ msg(kChallengeText), msg(kRankingText), msg(kRecordsText) }),
        { this,
            [this](Event&) {
                send("change", Value::record({ { "index", selectedTab() } }));
            } },
        {}, kTabs.width, kTabs.height);
    // Needed before the first list comes, because initTitle fills this group without checking it.
    m_header = Place::group(*this);
    send("init");
}

void PanelPVP::clear()
{
    // Stops the countdown and lets go of the footer's parts before the base class clears the
    // panel.
    removeFooter();
    PanelBase::clear();
}

int PanelPVP::selectedTab() const { return _tabBar->selectedIndex(); }

void PanelPVP::send(const char* action, const Value& data)
{
    if (command())
        command()->viewDispatch(action, data);
}

void PanelPVP::bind(const Value& list)
{
    // Done for each tab, since the footer of the rivals must not stay under another list.
    removeFooter();
    initTitle();
    if (selectedTab() == Challenge) {
        addFooter();
        setList(kRivals.x, kRivals.y, kRivals.width, kRivals.height, horizontalLayout());
        // Only the rivals' list reports when it is filled, as the guide waits for that one.
        setTimeList<ItemPVPFight>(list, { .complete = { this, &PanelPVP::listFilled } });
    } else {
        const Rect& box = selectedTab() == Ranking ? kRanking : kRecords;
        ListLayout layout = verticalLayout();
        layout.paddingTop = kFirstRowSpace;
        setList(box.x, box.y, box.width, box.height, layout);
        if (selectedTab() == Ranking)
            setTimeList<ItemPVPRank>(list);
        else
            setTimeList<ItemPVPRecord>(list);
    }
    resetClose();
}

void PanelPVP::listFilled()
{
    if (!_guideModel->isGuide())
        return;
    _guideModel->noWait();
    _guideModel->nextGuide();
}

// Header

void PanelPVP::initTitle()
{
    // The group itself stays and only its content is replaced, so changing tabs does not pile up
    // headers.
    m_header->removeChildren(Disposal::Dispose);
    if (selectedTab() == Records)
        return;
    Place::plate(*m_header, "ui_bg_0016", kHeader);
    if (selectedTab() == Challenge)
        addChallengeHeader();
    else
        addRankingHeader();
}

void PanelPVP::addChallengeHeader()
{
    addRank(kRankText, userModel().current_rank, kNoRankText, kRank);
    addPower(kPower);
    Place::button(*m_header, msg(kDefenceText), C_Button::NORMAL1, kDefenceButton,
        { this, [this] { send("embattle"); } });
    Place::button(
        *m_header, msg(kHelpText), C_Button::NORMAL1, kHelpButton, { this, [this] { send("help"); } });

    placeIconButton(*m_header, { .icon = Tools::getCostTypeRes("mark"), .text = msg(kShopText) }, kShopButton,
        { this, [this] { send("shop"); } });
    getGift();
}

void PanelPVP::addRankingHeader()
{
    const ModelUser& user = userModel();
    Place::plate(*m_header, Config::UI_BG_ROLELIST, kOwnRank);
    Place::picture(*m_header, Config::UI_BG_CURRENTRANK, kOwnRankTitle);
    PlacedLine line(*m_header, kOwnRankValue);
    if (user.current_rank != 0)
        ArenaParts::addNumber(line, user.current_rank);
    else
        line.text(msg(kNoRankText));
    line.centre();
    addRank(kBestText, user.pvp_rank, kNoBestText, kBest);
    addPower(kRankingPower);
}

void PanelPVP::addRank(int label, int rank, int noRank, Point start)
{
    PlacedLine line(*m_header, start);
    // Without a rank, words fill the gap in the label. With one, the gap is left empty and the
    // number follows in its own font.
    line.text(coloured(msg(label, { rank != 0 ? String() : msg(noRank) })), kColoured);
    if (rank != 0)
        ArenaParts::addNumber(line, rank);
}

void PanelPVP::addPower(Point start)
{
    const int power = userModel().getPowerAll(ModelPVE::PVP, /*pvpType*/ 1);
    PlacedLine(*m_header, start).text(coloured(msg(kPowerText, { power })), kColoured);
}

void PanelPVP::getGift()
{
    // Only shows the reward for the present rank; nothing is claimed here.
    const Value gift = model<ModelPVE>().getRankGift(userModel().current_rank);
    // A rank without a reward leaves the line out altogether.
    if (!gift.isRecord())
        return;
    PlacedLine line(*m_header, kRewards);
    line.text(msg(kRewardText), { .size = kFontSize, .color = Config::COLOR_GOLD });
    for (const auto& [id, count] : Rewards::sorted(gift, rewardOrder))
        line.iconOf(id).gap(kIconGap).text(numberToText(count), { .size = kFontSize }).gap(kRewardGap);
    line.centre();
}

// Challenges left, and the cool-down

void PanelPVP::addFooter()
{
    m_footer = Place::group(*this);
    Place::plate(*m_footer, "ui_bg_0016", kFooter);
    m_count = Place::label(*m_footer, "", kCount, kDark);
    m_time = Place::label(*m_footer, "", kTime, { .size = kFontSize, .color = Config::COLOR_B31806 });
    m_action = Place::button(*m_footer, msg(kBuyText), C_Button::NORMAL3, kAction, { this, &PanelPVP::act });
    // The finished line is kept as a node, so that updateState can hide the price when the button
    // does not buy.
    m_price = PlacedLine(*m_footer, kPrice)
                  .icon(Tools::getCostTypeRes("coin"))
                  .gap(kIconGap)
                  .text(model<ModelPVE>().pvpConfig["buy_coin"].toText(), { .isOutlined = true })
                  .alignRight()
                  .node();
    // Comes after the parts are made, since showTime and updateState use them without checking.
    checkTime();
    updateCount(/*flag*/ true);
}

void PanelPVP::removeFooter()
{
    // Stopped before the parts go, because its callbacks write to them. With no footer the rest
    // does nothing, so calling this twice does no harm.
    m_coolDown.stop();
    if (m_footer)
        m_footer->removeFromParent(Disposal::Dispose);
    m_footer = nullptr;
    m_count = m_time = nullptr;
    m_action = nullptr;
    m_price = nullptr;
}

void PanelPVP::updateCount(bool flag)
{
    // Replies and payments may come while another tab is open and there is no label to write to.
    if (!m_footer)
        return;
    const int most = model<ModelPVE>().pvpMax;
    // The attribute counts the challenges used: 7 at most with 2 used shows 5 of 7.
    m_count->setText(msg(kCountText, { most - userModel().attrs["pvp_count"].toNumber(0), most }));
    if (flag)
        updateState();
}

void PanelPVP::updateTime()
{
    if (!m_footer)
        return;
    checkTime();
    // If the cool-down is already over, the button and the lines are changed at once, without
    // waiting for a tick.
    if (model<ModelPVE>().pvpTime <= 0)
        updateState();
}

void PanelPVP::checkTime()
{
    // The function itself is handed over, not a number, so asking it again reckons from the
    // server's time and renews pvpTime for the cards.
    m_coolDown.start({ .secondsLeft = refreshCoolDown,
        .show = { this, &PanelPVP::showTime },
        .onEnd = { this, &PanelPVP::updateState } });
    if (model<ModelPVE>().pvpTime <= 0)
        m_coolDown.stop();
}

void PanelPVP::showTime(const String& time) { m_time->setText(msg(kTimeText, { time })); }

void PanelPVP::updateState()
{
    const ModelPVE& pve = model<ModelPVE>();
    // Buying is offered only after the cool-down. While it runs, the button refreshes the rivals
    // even if no challenge is left.
    const bool isRested = pve.pvpTime <= 0, buys = isRested && pve.isPvpBuy();
    m_action->setText(msg(buys ? kBuyText : kRefreshText));
    m_action->name = buys ? kBuyMode : kRefreshMode;
    m_price->setVisible(buys);
    // Nothing here brings the time back or moves the count down again; a new footer starts with
    // both in their first places.
    if (isRested) {
        m_time->setVisible(false);
        m_count->setY(kCountAloneY);
    }
}

void PanelPVP::act()
{
    // The price is checked only for buying. The command still asks the player before it sends the
    // purchase.
    if (m_action->name != kBuyMode)
        send("refresh");
    else if (userModel().checkCurrency(model<ModelPVE>().pvpConfig["buy_coin"].toInt(), "coin"))
        send("pvp_buy");
}
