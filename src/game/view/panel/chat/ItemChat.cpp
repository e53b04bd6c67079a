/*
 * Lays out one chat row from the ChatVo in its data: head, name plate, bubble, text and time.
 * ModelChat breaks the text before the bubble is placed, since the number of lines and the widest
 * of them fix the bubble's size and so the row's height. A tap on the head leads to offerWhisper,
 * whose alert announces CHAT_SEND_PRIVATE with the row's message; PanelChat listens for that and
 * takes the sender as addressee.
 */
#include "game/view/panel/chat/ItemChat.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Cells.h"
#include "game/view/control/ItemHead.h"
#include "game/view/control/Place.h"
#include "game/view/panel/chat/ModelChat.h"
#include "platform/text/Markup.h"
#include "platform/value/TextUnits.h"

namespace {

constexpr int kToText = 21605, kWhisperQuestion = 21606, kWhisperText = 21607, kCancelText = 21608,
              kOwnHeadText = 21611;

constexpr double kWidth = 570, kLeastHeight = 150;
constexpr Rect kHead { 10, 8, 101, 101 };
constexpr double kHeadScale = 0.9;
constexpr Point kName { 120, 6 }, kBubble { 120, 48 }; // From the head's side.
constexpr Rect kBubbleGrid { 20, 20, 166, 40 };
constexpr double kLeastBubbleHeight = 80, kLineHeight = 32, kTextInset = 17;
constexpr double kTextWidth = 375, kTimeHeight = 30;
constexpr int kFontSize = 22, kSmallSize = 20, kLongestZone = 8;
constexpr double kOwnWhisperOffset = -80;
constexpr uint32_t kTimeColor = 0x393939;

// Bubbles come in three widths only: text 100 wide gets 160, text from 120 gets 260, and text from
// 210 gets 430.
double bubbleWidth(double textWidth) { return textWidth < 120 ? 160 : textWidth < 210 ? 260 : 430; }

// The player's own rows are mirrored.
double leftOf(const ChatVo& message, double inset, double width)
{
    // An own bubble 260 wide with inset 120 begins at 570 - 120 - 260 = 190, so its right edge
    // keeps the same distance from the row's right side.
    return message.isOwn() ? kWidth - inset - width : inset;
}

}

double ItemChat::width() const { return kWidth; }

void ItemChat::init()
{
    const ChatVo& message = *data().as<ChatVo>();
    addHead(message);
    addName(message);

    const ModelChat::Wrapped text = ModelChat::getRealText(message.message, kFontSize, kTextWidth);
    const double width = bubbleWidth(text.maxWidth);
    // Two lines need 64 and still get the least height of 80; three lines get 96.
    const Rect box { leftOf(message, kBubble.x, width), kBubble.y, width,
        std::max(kLeastBubbleHeight, text.lineNum * kLineHeight) };
    const auto bubble = Tools::getNineSliceImage(
        message.isOwn() ? "ui_bg_chat_0000" : "ui_bg_chat_0001", kBubbleGrid, box.x, box.y);
    bubble->setWidth(box.width);
    bubble->setHeight(box.height);
    addChild(bubble);
    // Wider than the bubble, as the text has its breaks already.
    Place::label(*this, text.msg, { box.x + kTextInset, box.y, kWidth, box.height },
        { .size = kFontSize, .color = Config::COLOR_BLACK });
    Place::label(*this, message.getTimeDate(), { box.x, box.bottom(), box.width, kTimeHeight },
        { .size = kSmallSize, .color = kTimeColor, .align = message.isOwn() ? "right" : "left" });
    // The list reads this through height(), so it must include the time below the bubble: three
    // lines make 48 + 96 + 30 = 174.
    m_height = std::max(kLeastHeight, box.bottom() + kTimeHeight);
}

void ItemChat::addHead(const ChatVo& message)
{
    const Rect box { leftOf(message, kHead.x, kHead.width), kHead.y, kHead.width, kHead.height };
    const auto head = placeCell<ItemHead>(
        *this, Value::record({ { "res", message.headRes }, { "border", message.headBorder } }));
    head->setScale(kHeadScale);
    head->setPosition(box.x, box.y);
    Place::tapArea(*this, box, { this, [this] { offerWhisper(); } })->name = "head_" + message.uid;
}

void ItemChat::addName(const ChatVo& message)
{
    const int channel = ModelChat::channelOf(message.type);
    // A whisper the player sent shows whom it went to, so the name and VIP level are taken from
    // the addressee's fields.
    const bool isOwnWhisper = channel == ModelChat::TYPE_PRIVATE && message.isOwn();
    String name = escapeMarkup(isOwnWhisper ? message.tName : message.name);
    if (isOwnWhisper)
        name = "<FONT COLOR='#ff0000'>" + msg(kToText) + "</FONT>    " + name;
    else if (channel == ModelChat::TYPE_ALL_ZONE)
        name = escapeMarkup(cutUnits(message.serverID, 0, kLongestZone)) + "." + name;
    const auto plate
        = ModelChat::getUserNameAndVip(name, *this, isOwnWhisper ? message.tVipLevel : message.vipLevel,
            Config::COLOR_WHITE, kSmallSize, isOwnWhisper ? kOwnWhisperOffset : 0);
    // Child 0 is the plate image that getUserNameAndVip adds first. Mirroring goes by its width
    // and not the group's, because the text may reach out beyond the plate.
    plate->setPosition(leftOf(message, kName.x, plate->childAt(0)->width()), kName.y);
}

void ItemChat::offerWhisper() const
{
    const Value row = data();
    const ChatVo& message = *row.as<ChatVo>();
    if (message.uid == userModel().uid) {
        toast(kOwnHeadText);
        return;
    }
    // The name goes in last, so that nothing in it is taken for a bracket or a tag.
    const String question
        = Tools::replaceString(Tools::formatColor(msg(kWhisperQuestion), Config::COLOR_W_Y_W_W),
            Value::list({ escapeMarkup(message.name) }));
    // The action captures the row's value and not this cell, so it does not depend on the cell
    // still being there when the button is tapped.
    const Value whisper
        = alertButton([row] { announce(MainEvent::CHAT_SEND_PRIVATE, row); }, msg(kWhisperText));
    ViewManager::instance().showAlert("", question,
        Value::list({ whisper, alertButton({}, msg(kCancelText)) }), {}, /*isSys*/ true, /*lineMax*/ 0);
}
