/*
 * Handles the line at the bottom of the chat: what the next message costs, whether it may go, and
 * its dispatch. addSendLine works out the free sends for the day and makes the field and button
 * once, while showSendLine redraws the frame and the cost or addressee whenever the tab, the
 * addressee or the cost changes. A press of the button runs send, which asks maySend first and
 * then dispatches the action of the open tab. Both the display and the check take the cost from
 * price, so they agree.
 */
#include "game/view/panel/chat/PanelChat.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/utils/Config.h"
#include "game/utils/FilterManager.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/control/TalkField.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/chat/CommandChat.h"
#include "platform/app/Clock.h"
#include "platform/display/Touch.h"

namespace {

constexpr int kNobodyText = 21601, kBlankText = 21603, kNoAddresseeText = 21604, kHintText = 21609,
              kHintSentText = 21610, kTooSoonText = 21612, kFreeText = 21613, kSendText = 21615;

// By channel, for those that cost something.
constexpr struct {
    // The position in this table is the channel number, so its order must follow TYPE_ALL_ZONE and
    // TYPE_ZONE. The first two names are keys in the chat settings, and the free count is also
    // looked up in the VIP row.
    const char *free, *price, *action;
} kPaid[] {
    { "free_count", "all_price", CommandChat::SEND_ALLZONE_CHAT_EVENT },
    { "zone_free_count", "zone_price", CommandChat::SEND_ZONE_CHAT_EVENT },
};

constexpr Rect kPaidFrame { 20, 658, 356, 60 }, kPrivateFrame { 166, 658, 320, 60 };
constexpr Point kFieldInset { 24, 12 };
constexpr Point kCost { 432, 688 }, kAddressee { 92, 688 };
constexpr double kAddresseeWidth = 136, kIconGap = 4;
constexpr Rect kSendButton { 490, 658, 112, 60 };
constexpr int kFontSize = 22;

// True for channels 0 and 1 only. It guards each use of kPaid and m_freeSends by tabIndex, as the
// private channel, 3, lies beyond both.
bool isPaid(int channel) { return channel < static_cast<int>(std::size(kPaid)); }

}

void PanelChat::addSendLine()
{
    const Value settings = systemConstant("chat");
    const int vip = userModel().vip_Lv;
    // Without a VIP level the extra stays none and adds 0. A setting of 3 and a VIP extra of 2
    // give 5 free sends.
    const Value extra = vip > 0 ? _gameModel->cfg_Vip[vip] : Value();
    for (size_t channel = 0; channel < m_freeSends.size(); ++channel)
        m_freeSends[channel]
            = numberToInt(settings[kPaid[channel].free].toNumber(0) + extra[kPaid[channel].free].toNumber(0));

    m_sendLine = Place::group(*this);
    // Only the size matters here, with a height of 60 - 2 * 12 = 36; showSendLine moves the field
    // to its place.
    m_input = make<TalkField>(Rect { 0, 0, kPaidFrame.width, kPaidFrame.height - 2 * kFieldInset.y },
        settings["max_word"].toInt(), msg(kHintText));
    Place::button(*this, msg(kSendText), C_Button::NORMAL1, kSendButton, { this, &PanelChat::send })
        ->on(TouchEvent::kType, this, &PanelChat::sendTouched);
}

// The press takes the focus from the field, also while the button rests, and who types on means the field.
void PanelChat::sendTouched(Event& event)
{
    if (static_cast<TouchEvent&>(event).touch(*this, TouchPhase::Began) && !m_input->showsHint())
        m_input->takeFocusBack();
}

void PanelChat::showSendLine()
{
    // Everything in this group is made anew each time. The input is not part of it, so typed text
    // outlives a redraw.
    m_sendLine->removeChildren(Disposal::Dispose);
    const Rect& frame = isPaid(tabIndex) ? kPaidFrame : kPrivateFrame;
    Place::plate(*m_sendLine, "ui_bg_0002", frame);
    const Point origin = getOriginPoint();
    // The field is placed from the panel's origin and not within the group. On a paid tab it is
    // 356 - 48 = 308 wide, on the private tab 320 - 48 = 272.
    m_input->moveTo({ origin.x + frame.x + kFieldInset.x, origin.y + frame.y + kFieldInset.y,
        frame.width - 2 * kFieldInset.x, 0 });

    PlacedLine line(*m_sendLine, isPaid(tabIndex) ? kCost : kAddressee);
    if (!isPaid(tabIndex))
        line.text(_privatePeopleVo ? _privatePeopleVo->name : msg(kNobodyText),
            { .size = kFontSize, .color = Config::COLOR_GOLD });
    else if (const Value cost = price())
        line.icon(Tools::getCostTypeRes(cost[0].toText())).gap(kIconGap).text(cost[1].toText());
    else
        line.text(msg(kFreeText, { freeSendsLeft() }), { .size = kFontSize, .color = Config::COLOR_A4EC28 });
    // Long names or costs are shrunk to fit, before centring: 170 wide is scaled by 136 / 170 =
    // 0.8.
    if (line.width() > kAddresseeWidth)
        line.node()->setScale(kAddresseeWidth / line.width());
    line.centre();
}

void PanelChat::checkCostShow()
{
    // There is no input before initView and after clear, and then nothing to redraw.
    if (m_input)
        showSendLine();
}

int PanelChat::freeSendsLeft() const
{
    // The day's allowance less what the user's record counts as sent. Call it on paid tabs only,
    // since m_freeSends has just two entries.
    return numberToInt(m_freeSends[tabIndex] - userModel().attrs["chat_free_count"][tabIndex].toNumber(0));
}

Value PanelChat::price() const
{
    // isPaid has to be tested first, as freeSendsLeft and kPaid are indexed by the tab.
    return isPaid(tabIndex) && freeSendsLeft() <= 0 ? systemConstant("chat")[kPaid[tabIndex].price] : Value();
}

bool PanelChat::maySend()
{
    const double intervalMs = systemConstant("chat")["interval"].toNumber(0) * 1000;
    // The first objection that applies is the one shown. With an interval of 5 s, a send at 10000
    // ms holds back the next until 15000 ms; before the first send there is no time to compare, so
    // no wait.
    const int objection = m_input->isBlank()                         ? kBlankText
        : _chatTime && Clock::sinceStart() - *_chatTime < intervalMs ? kTooSoonText
        : m_input->showsHint()                                       ? kHintSentText
                                                                     : 0;
    if (objection != 0) {
        toast(objection);
        return false;
    }
    const Value cost = price();
    // A free send has no cost and passes without a look at the player's currency.
    return cost[1].toInt() <= 0 || userModel().checkCurrency(cost[1].toInt(), cost[0].toText());
}

void PanelChat::send()
{
    if (!maySend())
        return;
    _chatTime = Clock::sinceStart();
    // The text is read and filtered before the field is emptied below.
    const Value message
        = Value::record({ { "chat_string", FilterManager::instance().check(m_input->field().text()) } });
    m_input->field().setText("");
    if (isPaid(tabIndex)) {
        command()->viewDispatch(kPaid[tabIndex].action, message);
    } else if (_privatePeopleVo) {
        // A whisper also names its addressee by id and zone, both taken from the message whose
        // head was tapped.
        message.set("tuid", _privatePeopleVo->uid);
        message.set("tzone", _privatePeopleVo->serverID);
        command()->viewDispatch(CommandChat::SEND_PRIVATE_CHAT_EVENT, message);
    } else {
        toast(kNoAddresseeText);
    }
}
