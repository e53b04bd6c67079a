/*
 * Runs the recharge window: a header with the VIP standing, and below it a body that holds either
 * the product list or the privilege pages. init builds the frame and then opens the privileges or
 * dispatches "init" through the command; the product face appears when bind is called with the
 * records. Both faces start with turnTo, which redraws the header and removes what the other face
 * left. update touches nothing but the header, so it can run at any time while a face is open.
 */
#include "game/view/panel/pay/PanelPay.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/CommandManager.h"
#include "game/manager/DispatchManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/Buttons.h"
#include "game/view/control/C_Bar.h"
#include "game/view/control/C_HeadSayPop.h"
#include "game/view/control/C_ScrollText.h"
#include "game/view/control/ItemCell.h"
#include "game/view/control/Place.h"
#include "game/view/control/Rewards.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/pay/CommandPay.h"
#include "game/view/panel/pay/ItemPay.h"
#include "game/view/panel/pay/ModelPay.h"
#include "game/view/panel/pay/ServerPay.h"

namespace {

// The bool exists only so that its initialiser runs during static initialisation and makes the
// panel known by its name.
const bool isRegistered = registerPanel<PanelPay>("PanelPay", { .coversInputs = true });

constexpr int kRechargeText = 20023, kPrivilegesText = 20324, kVipText = 20326, kBecomeText = 20327;
constexpr int kProgressText = 30004, kMissingText = 30159, kHighestText = 21505, kFirstStepText = 65038;
constexpr int kFirstGiftText = 21502, kPageText = 20647;
constexpr int kRecharge = 31; // The function's id.
constexpr int kKeeperPicture = 2, kFirstPaidLevel = 3;

constexpr Point kSize { 600, 715 };
constexpr double kSink = 44; // Room for the keeper.
constexpr Point kKeeper { 24, -124 }, kBubble { 140, 14 };
constexpr double kBelowHeader = 140, kBelowTitle = 82, kBottom = 697;

constexpr Rect kHeaderPlate { 15, 16, 570, 116 };
constexpr Point kBadge { 82, 58 }, kBar { 140, 38 }, kNextStep { 142, 98 };
constexpr double kBadgeScale = 1.25, kBarWidth = 280;
constexpr Rect kBadgeLabel { 32, 83, 100, 30 }, kBarLabel { kBar.x, kBar.y, kBarWidth, 30 };
constexpr Rect kToggle { 432, 26, 128, 54 };
constexpr LabelStyle kHeaderStyle { .size = 21 };

constexpr Rect kStrip { 15, 0, 570, 156 }, kStripCaption { 15, 6, 570, 40 };
constexpr double kGiftsY = 50, kGiftGap = 30, kBelowStrip = 164;
constexpr int kMostGifts = 4; // That fit.
constexpr double kListX = 15, kListWidth = 570, kRowGap = 6;

constexpr Point kRibbon { 300, 46 };
constexpr double kArrowInset = 40, kArrowY = 10;
constexpr Point kPage { 56, 92 };
constexpr int kPageWidth = 500, kPageFontSize = 25, kPageLetters = 25, kPageLine = 30, kPageMargin = 20;

String badgeOf(int level) { return numbered(Config::UI_BG_VIPLV, level); }

std::vector<String> inGiftOrder(std::vector<String> ids)
{
    // The second sort is stable, so ids with an equal cost index keep the descending order of the
    // first. Ids a, b, c with indexes 2, 1, 2 become c, b, a and then b, c, a.
    std::ranges::sort(ids, std::greater());
    std::ranges::stable_sort(ids, {}, &Tools::getCostIndex);
    return ids;
}

}

PanelPay::PanelPay() = default;
PanelPay::~PanelPay() = default;

void PanelPay::init()
{
    CommandManager::instance().regsiter<CommandPay, ServerPay>(*this);
    m_keeper = make<C_HeadSayPop>("", kKeeperPicture, systemConstant("pay_said"));
    m_keeper->name = "keeper";
    m_keeper->setPosition(kKeeper.x, kKeeper.y);
    m_keeper->offsetText(static_cast<int>(kBubble.x), static_cast<int>(kBubble.y));
    addChild(m_keeper);
    initPop({ .title = _gameModel->getIsVip() ? "" : msg(kRechargeText), .w = kSize.x, .h = kSize.y });
    // Relative to the place that initPop leaves, so it has to follow that call.
    setY(y() + kSink);
    m_keeper->comein();

    m_header = Place::group(*this);
    // Children of m_body count their y from below the header. The product list is not one of them,
    // which is why bind adds faceTop itself.
    m_body = Place::group(*this, { 0, faceTop() });
    const bool sells = userModel().getUnlock(kRecharge);
    m_toggle
        = Place::button(*this, msg(kPrivilegesText), C_Button::NORMAL1, kToggle, { this, &PanelPay::toggle });
    // Offered only if both faces can be reached; without the unlock the products stay closed.
    m_toggle->setVisible(sells && _gameModel->getIsVip());
    resetClose();

    DispatchManager::instance().registerListener(MainEvent::PAY_SHOW_INFO, this, &PanelPay::infoAsked);
    // Opens on the privileges and returns, so that no products are requested over them.
    if (!sells || _gameModel->isPayIndex != 0) {
        info();
        return;
    }
    // Shows the header at once, without waiting for bind.
    update();
    command()->viewDispatch("init", {});
}

void PanelPay::clear()
{
    DispatchManager::instance().unregisterListener(MainEvent::PAY_SHOW_INFO, this, &PanelPay::infoAsked);
    // The model may not exist. Where it does, 0 makes the next opening start with no product
    // highlighted.
    if (const auto pay = findModel<ModelPay>())
        pay->_order = 0;
    PanelBase::clear();
}

void PanelPay::showPop() { m_keeper->buy(); }

double PanelPay::faceTop() const { return _gameModel->getIsVip() ? kBelowHeader : kBelowTitle; }

void PanelPay::turnTo(Face face)
{
    m_face = face;
    // The button names the face it leads to, not the one on show.
    m_toggle->setText(msg(face == Face::Products ? kPrivilegesText : kRechargeText));
    update();
    // The products fill the list and perhaps a strip in the body, the privileges only the body, so
    // both are emptied whichever face comes next.
    clearList();
    Tools::clearChildren(m_body.get());
}

void PanelPay::toggle()
{
    // The way back to the products goes through the command instead of a kept copy; the face
    // itself turns in bind.
    if (m_face == Face::Products)
        info();
    else
        command()->viewDispatch("init", {});
}

// The VIP standing

void PanelPay::update()
{
    Tools::clearChildren(m_header.get());
    if (!_gameModel->getIsVip())
        return;
    Place::plate(*m_header, "ui_bg_0002", kHeaderPlate);
    Place::picture(*m_header, badgeOf(userModel().vip_Lv), kBadge, kBadgeScale);
    Place::label(*m_header, msg(kVipText), kBadgeLabel,
        { .size = 21, .color = Config::COLOR_GOLD, .align = "center" });
    addProgress();
    addNextStep();
}

void PanelPay::addProgress()
{
    const ModelUser& user = userModel();
    const bool isHighest = user.vip_Lv >= user.getVipMax();
    // The highest level has no row after it, so its own requirement is shown beside a full bar.
    const Value need = _gameModel->cfg_Vip[isHighest ? user.getVipMax() : user.vip_Lv + 1]["need_exp"];
    constexpr Rect kParts { 15, 270, kBarWidth, 0 };
    const auto bar = make<C_Bar>("ui_bg_bar_4_0000", "ui_bg_bar_4_0001", kParts, kParts);
    bar->setPosition(kBar.x, kBar.y);
    m_header->addChild(bar);
    // 150 points of 600 fill a quarter. The lower bound of 1 prevents a division by zero, and the
    // clamp holds the bar at full when the points exceed the requirement.
    bar->percent(isHighest ? 1 : std::clamp(user.vip_Exp / std::max(need.toNumber(1), 1.0), 0.0, 1.0));
    Place::label(*m_header,
        msg(kProgressText, { _gameModel->getMoney(user.vip_Exp), _gameModel->getMoney(need) }), kBarLabel,
        { .size = 19, .align = "center", .isOutlined = true });
}

void PanelPay::addNextStep()
{
    const ModelUser& user = userModel();
    PlacedLine line(*m_header, kNextStep);
    if (user.vip_Lv >= user.getVipMax()) {
        line.text(msg(kHighestText), kHeaderStyle);
        return;
    }
    // Without any points the line shows the badge of level 3 in place of a missing amount.
    if (user.vip_Exp <= 0) {
        line.text(msg(kFirstStepText), kHeaderStyle).gap(6).icon(badgeOf(kFirstPaidLevel)).gap(6);
        line.text(msg(kPrivilegesText), kHeaderStyle);
        return;
    }
    const int next = user.vip_Lv + 1;
    // With 600 needed and 150 owned, 450 are missing. The floor of 0 covers points that already
    // exceed the requirement while the level has not risen yet.
    const double missing = std::max(_gameModel->cfg_Vip[next]["need_exp"].toNumber(0) - user.vip_Exp, 0.0);
    line.text(msg(kMissingText, { _gameModel->getMoney(missing) }), kHeaderStyle);
    line.icon(Tools::getCostTypeRes("coin"), 0.8).text(msg(kBecomeText), kHeaderStyle);
    line.gap(6).icon(badgeOf(next)).gap(6).text(msg(kVipText), kHeaderStyle);
}

// Products

void PanelPay::bind(const Value& products)
{
    // Must come first, because it empties the list and the body that are filled below.
    turnTo(Face::Products);
    double top = faceTop();
    if (userModel().isFirstPayOffered()) {
        addFirstGift();
        top += kBelowStrip;
    }
    // The strip takes its height from the list: under a VIP header the top moves from 140 to 304
    // and the height shrinks from 557 to 393.
    setList(kListX, top, kListWidth, kBottom - top, ListLayout::vertical(kRowGap));
    setTimeList<ItemPay>(products);
}

void PanelPay::addFirstGift()
{
    Place::stretched(*m_body, Config::UI_BM_FIRSTPAY_GIFT, kStrip);
    Place::label(*m_body, msg(kFirstGiftText), kStripCaption,
        { .size = 26, .color = Config::COLOR_GOLD, .align = "center", .isBold = true, .isOutlined = true });

    const Value gifts = systemConstant("pay_first_gift")[userModel().firstPayIsReset() ? 1 : 0];
    const auto row = Place::group(*m_body, { kSize.x / 2, kGiftsY });
    for (const String& id : inGiftOrder(gifts.keys())) {
        // Read before the new cell joins the row, so the first cell stands at 0 and each later one
        // a cell and a gap further.
        const double x = row->childCount() * (ItemCell::kSize + kGiftGap);
        const auto cell = Rewards::cell(*row, id, gifts[id].toInt());
        cell->name = "gift_" + id;
        cell->setX(x);
    }
    // The last cell has no gap after it, so one gap is taken off before halving. The pivot then
    // lies in the row's middle and keeps it centred in the window, also when it is scaled.
    row->setPivotX((row->childCount() * (ItemCell::kSize + kGiftGap) - kGiftGap) / 2);
    // Five gifts are scaled to 4/5 and so take the width of four.
    if (row->childCount() > kMostGifts)
        row->setScale(static_cast<double>(kMostGifts) / row->childCount());
}

// Privileges

void PanelPay::info()
{
    turnTo(Face::Privileges);
    Place::plate(*m_body, "ui_bg_0002", { kListX, 0, kListWidth, kBottom - faceTop() });
    // A group of its own lets showPage replace the page without removing the plate and the arrows.
    m_page = Place::group(*m_body);
    const auto [previous, next]
        = placePagingArrows(*m_body, { .left = kArrowInset, .right = kSize.x - kArrowInset, .y = kArrowY },
            { this, [this](int step) { showPage(m_pageLevel + step); } });
    // Both must be stored before showPage, which sets their visibility.
    m_previous = previous;
    m_next = next;
    showPage(userModel().vip_Lv);
}

void PanelPay::showPage(int level)
{
    const int highest = userModel().getVipMax();
    // Level 0 shows page 1, and a step past the top stays on the top page. The lower bound is
    // applied last, so the page is at least 1 even if the highest level were 0.
    m_pageLevel = std::max(std::min(level, highest), 1);
    m_previous->setVisible(m_pageLevel > 1);
    m_next->setVisible(m_pageLevel < highest);

    Tools::clearChildren(m_page.get());
    Place::picture(*m_page, "ui_bg_title_5", kRibbon);
    PlacedLine(*m_page, kRibbon)
        .icon(badgeOf(m_pageLevel))
        .gap(10)
        .text(msg(kPageText), { .isBold = true, .isOutlined = true })
        .centre();

    const String text = _gameModel->getVipInfo(m_pageLevel);
    // Under a VIP header the height is 697 - 140 - 92 - 20 = 445, without one 503.
    const auto page
        = make<C_ScrollText>(kPageWidth, static_cast<int>(kBottom - faceTop() - kPage.y) - kPageMargin);
    page->setPosition(kPage.x, kPage.y);
    m_page->addChild(page);
    const Value colors = Value::list({ Config::COLOR_WHITE, Config::COLOR_GOLD });
    // The height passed along grows by 30 for each line break: 12 breaks give 360.
    page->text(Tools::formatColor(text, colors, kPageFontSize, kPageLetters),
        static_cast<double>(kPageLine * std::ranges::count(text, '\n')));
}
