/*
 * Shows a shop and keeps its stock up to date. Setup puts the type and its table row into
 * ModelShop, builds the foot, the list and the keeper, and then sends "init" to the command, which
 * answers through bind once the stock is there. A tick counts down to the renewal and then asks
 * for the new stock. Each bind also gathers what the player could sell; the offer itself is made
 * once, behind a block that covers the stage for a moment.
 */
#include "game/view/panel/shop/PanelShop.h"

#include "game/base/Shorthand.h"
#include "game/data/EquipData.h"
#include "game/data/ModelUser.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/TimeManager.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_HeadSayPop.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/shop/CommandShop.h"
#include "game/view/panel/shop/ItemShop.h"
#include "game/view/panel/shop/ModelShop.h"
#include "game/view/panel/shop/ServerShop.h"
#include "platform/app/Clock.h"
#include "platform/display/Quad.h"
#include "platform/display/Stage.h"
#include "platform/display/Tween.h"

namespace {

const bool isRegistered = registerPanel<PanelShop>("PanelShop", { .keepsStage = true });

constexpr std::string_view kTick = "panelshop_time_tick";
constexpr int kRefreshText = 20082, kHourText = 30118, kTodayText = 20746, kTomorrowText = 20747;
constexpr int kPurseText = 20920, kStayText = 30200;

constexpr Point kSize { 635, 762 };
constexpr double kRise = 15;
constexpr Point kKeeper { 34, 76 }, kBubble { 146, 16 };
constexpr Rect kList { 12, 212, 612, 450 };
constexpr Rect kRefresh { 450, 675, 150, 60 }, kTimeLine { 40, 670, 405, 32 };
constexpr double kLoneLineY = 689;
constexpr Point kPurse { 40, 720 };
constexpr LabelStyle kLine { .size = 22, .color = 0xFFFF00 };
constexpr double kOfferSeconds = 0.5, kLongestBlockSeconds = 1.5;

}

PanelShop::PanelShop(const Value& args)
    : m_type(args["type"].toText())
{
}

PanelShop::~PanelShop() = default;

void PanelShop::init()
{
    ModelShop& shop = model<ModelShop>();
    // The type goes in before the command is registered, as CommandShop::init copies it from the
    // model.
    shop.type = m_type;
    shop.config = _gameModel->cfg_Shop[m_type];
    CommandManager::instance().regsiter<CommandShop, ServerShop>(*this);
    initPop(
        { .title = msg(shop.config["title"]), .w = kSize.x, .h = kSize.y, .bgType = 201, .closeType = 1 });
    setY(y() - kRise);
    addFoot();
    setList(kList.x, kList.y, kList.width, kList.height, tiledRowsLayout());

    constexpr bool kHasTouchArea = true;
    m_keeper = make<C_HeadSayPop>(shop.type, shop.config["res"].toInt(), shop.config["said"], kHasTouchArea);
    m_keeper->setPosition(kKeeper.x, kKeeper.y);
    m_keeper->offsetText(static_cast<int>(kBubble.x), static_cast<int>(kBubble.y));
    addChild(m_keeper);

    shop.time = userModel().getShopRefreshTimeNext(shop.type);
    // Sent only now because the command may write to the time line at once, through startStay, so
    // the foot must already exist.
    command()->viewDispatch("init", {});
    if (shop.time > 0)
        TimeManager::instance().registerTick(kTick, { this, &PanelShop::tick });
}

void PanelShop::clear()
{
    TimeManager::instance().unregister(kTick);
    // The block hangs on the stage and not on this panel, so it has to be taken off separately.
    unblock();
    PanelBase::clear();
}

void PanelShop::addFoot()
{
    const Value config = model<ModelShop>().config;
    m_refresh = Place::button(*this, msg(kRefreshText), C_Button::NORMAL1, kRefresh,
        { this, [this] { command()->viewDispatch("refresh", {}); } });

    m_timeLine = Place::label(*this, "", kTimeLine, kLine);
    showRefreshHour();

    const Value currency = config["refresh_price"][0];
    // With no purse below it the time line moves down from 670 to 689. m_purse then stays null,
    // and updateCost returns early.
    if (currency == "gold" || currency == "coin")
        m_timeLine->setY(kLoneLineY);
    else
        m_purse = Place::group(*this, kPurse);
    updateCost();
}

void PanelShop::showRefreshHour()
{
    const int hour = Tools::getTimeByHours(model<ModelShop>().config["refresh_time"]);
    // At 15 o'clock a refresh hour of 18 is today; at 22 a refresh hour of 9 is tomorrow, as 22 <
    // 9 fails.
    const String day = msg(Clock::calendar(_gameModel->serverTime).hour < hour ? kTodayText : kTomorrowText);
    m_timeLine->setText(msg(kHourText, { day + std::to_string(hour) }));
}

void PanelShop::updateCost()
{
    if (!m_purse)
        return;
    const String currency = model<ModelShop>().config["refresh_price"][0].toText();
    Tools::clearChildren(m_purse.get());
    PlacedLine(*m_purse, {})
        .text(msg(kPurseText, { Tools::getCostTypeStr(currency) }), kLine)
        .icon(Tools::getCostTypeRes(currency), 0.8)
        .gap(4)
        .text(std::to_string(userModel().getMoneyByType(currency)), { .size = kLine.size });
}

void PanelShop::bind(const Value& goods)
{
    // Only the first fill sets autoMove. The scroll position is read before the list is filled and
    // put back after, so a purchase or refresh leaves the player at the same place.
    const bool isFirst = _list->collection()->length() == 0;
    const double position = _list->scrollY();
    setTimeList<ItemShop>(goods.copyValues(), { .autoMove = isFirst });
    _list->setScrollY(position);
    offerSale();
}

void PanelShop::offerSale()
{
    _gameModel->sells = Value::list();
    for (const auto& item : userModel().getItemsBySell())
        _gameModel->sells.push(Value::owning(item));
    // The test for an empty list comes first, so m_hasOffered is set only when there is something
    // to sell; until then a later bind may still make the offer.
    if (_gameModel->sells.isEmpty() || std::exchange(m_hasOffered, true))
        return;
    m_block = make<Quad>(_gameModel->stageWidth, _gameModel->stageHeight, 0, 0);
    stage()->addChild(m_block);
    delayedCall(kOfferSeconds, { this, &PanelShop::openSale }, { .owner = m_block.get() });
    // Also when the offer is closed before it has opened.
    delayedCall(kLongestBlockSeconds, { this, &PanelShop::unblock }, { .owner = m_block.get() });
}

void PanelShop::openSale()
{
    ViewManager::instance().showPanel("PanelSell", { .fun = { this, &PanelShop::unblock } });
}

// m_block is emptied as the node is handed over, so of the calls from the sell panel, the timer
// and clear, only the first finds the block.
void PanelShop::unblock() { Tools::clearDisplayObject(std::exchange(m_block, nullptr)); }

void PanelShop::tick(int)
{
    if (double& left = model<ModelShop>().time; left > 0) {
        --left;
        return;
    }
    renew();
}

void PanelShop::renew()
{
    // The time stays at 0 after the count, so a tick left running would ask again each time.
    TimeManager::instance().unregister(kTick);
    command()->viewDispatch("auto_refresh", {});
}

void PanelShop::updateRandomShopState() { m_timeLine->setFontColor(kLine.color); }

void PanelShop::updateRandomShopTimer(const String& time)
{
    m_timeLine->setText(msg(kStayText, { msg(model<ModelShop>().config["title"]), time }));
}

void PanelShop::randomShopTimeEnd() { m_refresh->setVisible(false); }
