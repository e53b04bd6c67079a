/*
 * Runs the chat screen: tabs, the list of messages, the tip for news and the flow of messages that
 * come in. init asks for the history, and initView then builds the parts and starts listening. A
 * message from Server goes into ModelChat, and if its channel is the open tab it also waits in
 * m_arrivals until addArrivals makes rows of the whole batch. A change of tab builds a new list
 * from the history, which stays hidden until it is filled and scrolled to its end.
 */
#include "game/view/panel/chat/PanelChat.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/control/TalkField.h"
#include "game/view/panel/chat/CommandChat.h"
#include "game/view/panel/chat/ItemChat.h"
#include "game/view/panel/chat/ServerChat.h"
#include "game/view/panel/chat/socket/Server.h"
#include "platform/display/Tween.h"
#include "platform/ui/List.h"
#include "platform/ui/TabBar.h"

namespace {

const bool isRegistered = registerPanel<PanelChat>("PanelChat", { .hasInputs = true });

constexpr int kTabTexts[] { 20933, 20934, 20935, 20936 };
constexpr int kNoGuildText = 21602, kNewsText = 21621;

constexpr int kFrame = 201;
constexpr Rect kTabs { 26, 20, 132, 60 };
constexpr Point kDot { 118, 12 }; // On its tab.
constexpr Rect kPaper { 16, 80, 588, 564 }, kList { 20, 88, 580, 548 };
constexpr Rect kTip { 190, 590, 240, 42 };
constexpr double kTipMarkScale = 0.7, kTipGap = 8;
constexpr double kNearEnd = 150, kShowSeconds = 0.2;

}

PanelChat::PanelChat() { setType(PANEL_THREE); }

PanelChat::~PanelChat() = default;

void PanelChat::init()
{
    CommandManager::instance().regsiter<CommandChat, ServerChat>(*this)->viewDispatch(
        CommandChat::GET_INIT_CHAT, Value::record());
}

void PanelChat::clear()
{
    // Server is a single object that outlives the panel, so its listener has to be taken off here.
    Server::getInstance().off(ServerEvent::RECEIVE_DATA, this, &PanelChat::received);
    m_listeners.clear();
    // checkCostShow tests this pointer, so a call after clear does nothing.
    m_input = nullptr;
    PanelBase::clear();
}

void PanelChat::initView()
{
    initPop({ .bgType = kFrame });
    Place::plate(*this, "ui_bg_0016", kPaper);
    const Value labels = Value::list();
    for (const int text : kTabTexts)
        labels.push(msg(text));
    setTabBar(kTabs.x, kTabs.y, labels, { this, &PanelChat::tabTapped }, {}, kTabs.width, kTabs.height);
    setTabBarEnableByIndex(ModelChat::TYPE_GANG, false);
    // The dot sits on the private tab: x is 26 + 3 * 132 + 118 = 540 and y is 20 + 12 = 32.
    m_privateDot = Tools::setTag(this, /*isRemove*/ false,
        kTabs.x + ModelChat::TYPE_PRIVATE * kTabs.width + kDot.x, kTabs.y + kDot.y, "whispers");
    m_privateDot->setVisible(false);
    addSendLine();
    addTip();

    Server::getInstance().on(ServerEvent::RECEIVE_DATA, this, &PanelChat::received);
    m_listeners.add(MainEvent::CHAT_SEND_PRIVATE, { this, &PanelChat::whisperTo });
    // Comes last, as it uses the input, the dot and the tip made above.
    updateTabData();
}

void PanelChat::addTip()
{
    m_tip = Place::group(*this);
    Place::stretched(*m_tip, Config::UI_BG_TEXT, kTip);
    PlacedLine(*m_tip, { kTip.x + kTip.width / 2, kTip.y + kTip.height / 2 })
        .icon("ui_bg_arrow_0001", kTipMarkScale)
        .gap(kTipGap)
        .text(msg(kNewsText))
        .centre();
    Place::tapArea(*m_tip, kTip, { this, &PanelChat::scrollToEnd })->name = "news";
    m_tip->setVisible(false);
}

// Tabs

void PanelChat::tabTapped(Event&)
{
    // Typed text does not go along to another tab. The hint is left alone, as it is not the
    // player's text.
    if (!m_input->showsHint())
        m_input->field().setText("");
    if (_tabBar->selectedIndex() == ModelChat::TYPE_GANG) {
        toast(kNoGuildText);
        // The open tab has not changed, so the bar goes back to it.
        _tabBar->setSelectedIndex(tabIndex);
        return;
    }
    tabIndex = _tabBar->selectedIndex();
    updateTabData();
}

void PanelChat::updateTabData()
{
    setNewsNum(0);
    m_input->showHint();
    m_input->field().setVisible(false);
    showSendLine();
    if (tabIndex == ModelChat::TYPE_PRIVATE)
        m_privateDot->setVisible(false);

    const Value rows = Value::list();
    for (const Ref<ChatVo>& message : model<ModelChat>().history(tabIndex))
        rows.push(Value::owning(message));
    // What waits here is in the history already, because received stores each message first; left
    // in place it would be shown twice.
    m_arrivals.clear();
    m_isFilled = false;
    // The delayed call shows whatever _list is when it runs, so one left from the former tab would
    // show the new list before it is filled.
    if (m_showing)
        m_showing->cancel();
    setList(kList.x, kList.y, kList.width, kList.height);
    _list->setVisible(false);
    _list->on(List::kScrolled, { this, [this](Event&) { checkNews(); } });
    const auto filled = [this, list = Weak<List>(_list)] {
        if (list.get() == _list.get()) // Not that of a tab that was left at once.
            listFilled();
    };
    setTimeList<ItemChat>(rows, { .autoMove = false, .complete = { this, filled }, .noDataText = false });
    // Added again so that it lies over the list just set up.
    addChild(m_tip);
    resetClose();
}

void PanelChat::listFilled()
{
    // Must be set before addArrivals, which returns at once without it. Messages that came during
    // the filling become rows there.
    m_isFilled = true;
    scrollToEnd();
    addArrivals();
    showInput();
    m_showing = delayedCall(kShowSeconds, [this] { _list->setVisible(true); }, { .owner = this });
}

// The native field would shine through whatever covers the screen.
void PanelChat::showInput()
{
    const ViewManager& views = ViewManager::instance();
    m_input->field().setVisible(views.alerts().empty() && views.getLastPanel() == className());
}

void PanelChat::whisperTo(const Value& message)
{
    // Set before the send line is drawn again, since showSendLine reads the addressee's name from
    // it.
    _privatePeopleVo = Ref<ChatVo>(message.as<ChatVo>());
    _tabBar->setSelectedIndex(ModelChat::TYPE_PRIVATE);
    showSendLine();
}

// Messages that come

void PanelChat::received(Event& event)
{
    const int channel = ModelChat::channelOf(event.data["method"].textView());
    if (channel < 0)
        return;
    const auto message = make<ChatVo>();
    message->updateData(event.data);
    // The dot marks whispers from others that come while another tab is open; opening the private
    // tab hides it.
    if (channel == ModelChat::TYPE_PRIVATE && tabIndex != channel && message->uid != userModel().uid)
        m_privateDot->setVisible(true);
    // Stored for any known channel, so a tab that is not open finds the message when it is next
    // filled.
    model<ModelChat>().addData(channel, message);
    if (channel != tabIndex)
        return;
    m_arrivals.push_back(message);
    // No more rows wait than the history itself keeps; the oldest are dropped.
    if (m_arrivals.size() > ModelChat::kKept)
        m_arrivals.pop_front();
    // Before the list is filled nothing is scheduled, as listFilled adds the arrivals itself. A
    // call still pending will take this message along with the others.
    if (m_isFilled && (!m_adding || !m_adding->isLive()))
        m_adding = delayedCall(0, { this, &PanelChat::addArrivals }, { .owner = this });
}

void PanelChat::addArrivals()
{
    if (!m_isFilled || m_arrivals.empty())
        return;
    // After sending, the player is brought to the end of the list even when reading further up.
    if (std::ranges::any_of(m_arrivals, [](const Ref<ChatVo>& message) { return message->isOwn(); }))
        scrollToEnd();
    // Built before the rows are added: maxPosition is the end of the list as it was without them.
    const Value update
        = Value::record({ { "addNum", m_arrivals.size() }, { "maxPosition", _list->maxScrollY() } });
    // The queue is emptied before the first row is added, so these messages cannot be taken twice.
    for (const Ref<ChatVo>& message : std::exchange(m_arrivals, {}))
        addItem(Value::owning(message));
    announce(MainEvent::LIST_HAS_UPDATE, update); // Once for all, where the list would tell of each row.
}

void PanelChat::scrollToEnd()
{
    _list->setScrollY(_list->maxScrollY() + 0.5);
    checkNews();
}

void PanelChat::checkNews()
{
    // With the end at 1000, the count is cleared once the list is scrolled beyond 850.
    if (m_newsNum > 0 && _list->scrollY() > _list->maxScrollY() - kNearEnd)
        setNewsNum(0);
}

void PanelChat::setNewsNum(int count)
{
    // The tip shows exactly while the count is above 0, so the count should change only through
    // here.
    m_newsNum = count;
    m_tip->setVisible(count > 0);
}
