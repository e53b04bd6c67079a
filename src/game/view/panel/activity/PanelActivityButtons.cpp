/*
 * Builds the buttons and plates under an activity's page, keeps their texts current and turns
 * presses into requests or refusals. buildButtons creates the row for the kind on show and stores
 * the parts that later updates need. showAmount, updateNum and updateGetBtn change those parts in
 * place and return early where one is null. A claim passes a fixed chain of refusals before a
 * request is sent; openTiers and openRanking leave their choice in a shared model before showing a
 * panel.
 */
#include "game/view/panel/activity/PanelActivity.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/control/Popups.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/activity/ModelActivity.h"
#include "game/view/panel/rank/ModelRank.h"

namespace {

// Labels
constexpr int kBoardText = 20128, kRechargeText = 20023, kTiersText = 21538, kRankingText = 21628;
constexpr int kClaimText = 21521, kClaimableText = 20125, kAllClaimedText = 21623;
// Plates
constexpr int kGiftRechargedText = 35117, kGiftCountText = 35135, kDaysText = 35134, kSpentText = 35137;
constexpr int kRechargedText = 35138, kScoreText = 35147;
// Headings of the rewards
constexpr int kDueText = 20956, kNoneLeftText = 21625, kRechargeGoalText = 21626, kSpendingGoalText = 21627;
constexpr int kDayGoalText = 35142;
// Refusals
constexpr int kOverText = 21520, kClosedText = 21541, kOldPeriodText = 21543, kRechargeFirstText = 21523;
constexpr int kTooFewDaysText = 35143, kAllTakenText = 35132, kTakenTodayText = 21624, kNotMetText = 21539;

// Offsets count from the middle at 310: a pair of buttons is centred at 160 and 460, three at 115,
// 310 and 505, which leaves 25 between buttons 170 wide.
constexpr double kMiddle = PanelActivity::kWidth / 2, kPairOffset = 150, kTrioOffset = 195;
constexpr double kButtonY = 802, kPlateY = 779, kIconScale = 0.75;
constexpr Point kButton { 170, 64 }, kPlate { 230, 36 };
constexpr LabelStyle kPlateStyle { .size = 21 },
    kHeadingStyle { .size = 22, .color = 0xFFCC5E, .isMarkup = true };

ModelActivity& rules() { return model<ModelActivity>(); }

// Gives the place of its middle.
Ref<Container> addPlate(Container& parent, double x)
{
    Place::stretched(
        parent, "ui_bg_line_normal_0000", { x - kPlate.x / 2, kPlateY - kPlate.y / 2, kPlate.x, kPlate.y });
    return Place::group(parent, { x, kPlateY });
}

String amountText(const String& kind)
{
    const Value record = userModel().attrs[kind];
    if (kind == ModelActivity::kLogin)
        return msg(kDaysText, { record[0].toInt() });
    if (kind == ModelActivity::kRanking)
        return msg(kScoreText, { model<ModelRank>().currentScore });
    // The amount counts only while the record passes the test that claim also makes; otherwise the
    // plate shows 0.
    const double amount = rules().checkAmassBuyCostIsCanGetReward(kind) ? record["n"].toNumber(0) : 0;
    if (kind == ModelActivity::kSpending)
        return msg(kSpentText, { numberToInt(amount) });
    return msg(kind == ModelActivity::kRecharge ? kRechargedText : kGiftRechargedText,
        { gameModel().getMoney(amount) });
}

}

void PanelActivity::buildButtons()
{
    m_buttons->removeChildren(Disposal::Dispose);
    const auto add = [this](const char* name, int text, double offset, std::function<void()> press) {
        const Rect box { kMiddle + offset - kButton.x / 2, kButtonY, kButton.x, kButton.y };
        const auto button
            = Place::button(*m_buttons, msg(text), C_Button::NORMAL1, box, { this, std::move(press) });
        button->name = name;
        return button;
    };
    if (m_kind == ModelActivity::kChess) {
        add("board", kBoardText, 0, [this] { openBoard(); });
        return;
    }
    const bool isClosed = rules().checkIsColse(m_kind); // While the hub was open.
    const bool hasAmountTiers = m_kind == ModelActivity::kRecharge || m_kind == ModelActivity::kSpending;
    const bool isSpendGift = m_kind == ModelActivity::kSpendGift;
    // Open kinds with amount tiers have three buttons: tiers at -195, recharge at 0, claim at 195.
    // Once closed, recharge drops out and the other two move in to -150 and 150.
    const double side = hasAmountTiers && !isClosed ? kTrioOffset : kPairOffset;
    // The amount plate sits over the middle button for amount tiers and the ranking. At -150 it
    // lies over tiers for login, and over recharge for the spend gift.
    const double amountOffset = hasAmountTiers || m_kind == ModelActivity::kRanking ? 0 : -side;

    if (m_kind == ModelActivity::kRanking)
        add("ranking", kRankingText, isClosed ? side : 0, [this] { openRanking(); });
    else if (hasAmountTiers || isSpendGift || m_kind == ModelActivity::kLogin)
        m_parts.claim = add("claim", kClaimText, side, [this] { claim(); });
    else
        return;
    if (hasAmountTiers || m_kind == ModelActivity::kLogin)
        add("tiers", kTiersText, -side, [this] { openTiers(); });
    if (isSpendGift) {
        // The group's origin is the plate's middle, so the label's box starts half a plate to the
        // left and above, at -115, -18.
        m_parts.giftCount = Place::label(*addPlate(*m_buttons, kMiddle + side), "",
            { -kPlate.x / 2, -kPlate.y / 2, kPlate.x, kPlate.y },
            { .size = kPlateStyle.size, .align = "center" });
        updateNum();
    }
    if (isClosed)
        return;
    if (hasAmountTiers || isSpendGift)
        add("recharge", kRechargeText, amountOffset, [this] { send("pay"); });
    m_parts.amount = addPlate(*m_buttons, kMiddle + amountOffset);
    showAmount();
}

void PanelActivity::showAmount()
{
    if (!m_parts.amount)
        return;
    m_parts.amount->removeChildren(Disposal::Dispose);
    PlacedLine line(*m_parts.amount, {});
    if (m_kind != ModelActivity::kLogin)
        line.iconOf("coin", kIconScale);
    line.text(amountText(m_kind), kPlateStyle).centre();
}

void PanelActivity::updateNum()
{
    if (m_parts.giftCount)
        m_parts.giftCount->setText(msg(kGiftCountText, { rules().GetSpendGiftNum() }));
}

// Puts the claim button and the heading of the rewards in one of three states, tested in this
// order: a gift due, with a glow; nothing left; a goal still ahead. It needs the button from
// buildButtons, so it has to run after that.
void PanelActivity::updateGetBtn(const String& id)
{
    if (id != m_kind || !m_parts.claim)
        return;
    C_Button& button = *m_parts.claim;
    if (!rules().checkIsTag(id)) {
        button.setText(msg(kClaimableText));
        button.showGlow();
        showRewardsHeading(kDueText, /*withGoal*/ false);
        return;
    }
    button.clearGlow();
    // Having claimed everything counts only if the record also passes the period test; otherwise
    // the goal texts below are shown. Login is exempt from that test.
    if (rules().checkIsGetAll(id)
        && (id == ModelActivity::kLogin || rules().checkAmassBuyCostIsCanGetReward(id))) {
        button.setText(msg(kAllClaimedText));
        showRewardsHeading(kNoneLeftText, /*withGoal*/ false);
        return;
    }
    button.setText(msg(kClaimText));
    if (id == ModelActivity::kLogin)
        showRewardsHeading(kDayGoalText, /*withGoal*/ true);
    else
        showRewardsHeading(
            id == ModelActivity::kSpending ? kSpendingGoalText : kRechargeGoalText, /*withGoal*/ true);
}

void PanelActivity::showRewardsHeading(int text, bool withGoal)
{
    if (!m_parts.rewardsHeading)
        return;
    m_parts.rewardsHeading->removeChildren(Disposal::Dispose);
    PlacedLine line(*m_parts.rewardsHeading, {});
    const int goal = rules().getNextNum(m_kind);
    const Value colors = Value::list({ kHeadingStyle.color, 0xFFFFFF });
    line.text(Tools::formatColor(msg(text, { goal }), colors, kHeadingStyle.size), kHeadingStyle);
    // The login goal, a day, goes only into the message as its argument. An amount also follows
    // the text as a coin, the number and a closing word.
    if (withGoal && m_kind != ModelActivity::kLogin) {
        line.iconOf("coin", kIconScale).text(std::to_string(goal), { .size = kHeadingStyle.size });
        line.text(msg(kClaimableText), kHeadingStyle);
    }
}

void PanelActivity::openBoard()
{
    if (rules().getOverTime(ModelActivity::kChess) < 0)
        toast(kOverText);
    else
        send("chess");
}

void PanelActivity::openTiers()
{
    // Must be set before the panel opens, since PanelAmassLogin reads it in its init.
    rules()._showGiftId = m_kind;
    showPanel("PanelAmassLogin");
}

void PanelActivity::openRanking()
{
    _gameModel->current_rank = ModelRank::RANK_CONSUME_COST;
    showPanel("PanelRank");
}

// The order decides which refusal the player sees. Closing comes before the rest, and login
// branches off ahead of the period test, which the other kinds must pass.
void PanelActivity::claim()
{
    if (rules().checkIsColse(m_kind))
        toast(kClosedText);
    else if (m_kind == ModelActivity::kLogin)
        claimLoginGift();
    else if (!rules().checkAmassBuyCostIsCanGetReward(m_kind))
        offerRecharge(msg(kOldPeriodText));
    else if (m_kind == ModelActivity::kSpendGift)
        claimSpendGift();
    else
        claimTier();
}

void PanelActivity::claimSpendGift()
{
    if (rules().checkSpendGiftIsGet())
        offerRecharge(msg(kRechargeFirstText));
    else
        send("spend_gift");
}

void PanelActivity::claimLoginGift()
{
    const int day = rules().getNextNum(ModelActivity::kLogin);
    // Too few days is reported only when both tests fail. The day that getNextNum gave is also the
    // gift_id sent at the end.
    if (!rules().checkLoginGift(rules().getLoginIndex()) && !rules().checkLoginIsCanGet(day))
        toast(msg(kTooFewDaysText, { day }));
    else if (rules().checkIsGetAll(ModelActivity::kLogin))
        toast(kAllTakenText);
    else if (rules().checkLoginGiftIsGet())
        toast(kTakenTodayText);
    else
        send("amass_login_gift", Value::record({ { "gift_id", day } }));
}

void PanelActivity::claimTier()
{
    // Compares the tiers claimed with the tiers set: 5 of 5 stops here, 4 of 5 goes on. With no
    // tiers at all, 0 >= 0 holds too, so the toast is the same.
    if (userModel().attrs[m_kind]["r"].size() >= ModelActivity::settingsOf(m_kind)["cost"].size()) {
        toast(kAllTakenText);
    } else if (rules().checkAmassBuyGiftCanGet(m_kind)) {
        const int threshold = rules().getAmassBuyNextIndex(m_kind, /*isSelectId*/ true);
        send("amass_buy_gift", Value::record({ { "gift_id", threshold }, { "type", m_kind } }));
    } else if (m_kind == ModelActivity::kRecharge) {
        offerRecharge(msg(kRechargeFirstText));
    } else {
        toast(kNotMetText);
    }
}
