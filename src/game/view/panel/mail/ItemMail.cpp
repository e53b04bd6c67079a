/*
 * Draws a mail as a row with picture, title, sender and date, and decides what a tap on it does.
 * The plate and the fallback picture follow the status that ModelMail has written into the record.
 * A tap stores the mail in ModelMail and then announces events, which CommandMail turns into
 * requests or the detail panel.
 */
#include "game/view/panel/mail/ItemMail.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/panel/mail/ModelMail.h"
#include "platform/app/Clock.h"

namespace {

constexpr int kSenderText = 20721, kDateText = 30046, kExpiredText = 20151;

constexpr Rect kRow { 0, 0, 566, 128 };
constexpr Point kPicture { 20, 18 };
constexpr Rect kTitle { 130, 14, 420, 38 }, kSender { 130, 54, 420, 30 }, kDate { 130, 84, 420, 30 };
constexpr int kTitleSize = 25, kLineSize = 20;
constexpr double kLatestMs = 1e14; // The calendar is good for much more.

String dateText(const Value& date)
{
    // The clamp keeps the date between 0 and kLatestMs, so a negative or huge number from the
    // server still gives a calendar date.
    const CalendarTime time = Clock::calendar(std::clamp(date.toNumber(0), 0.0, kLatestMs));
    // The time of day is handed over in seconds: 13:05:09 gives (13 * 60 + 5) * 60 + 9 = 47109.
    return msg(kDateText,
        { time.year, time.month, time.day,
            Tools::formatTime((time.hour * 60 + time.minute) * 60 + time.second) });
}

}

void ItemMail::init()
{
    Place::plate(*this, data()["status"] == ModelMail::kNew ? "ui_bg_0018" : "ui_bg_0001", kRow);
    addPicture();
    Place::shortLabel(*this, ModelMail::titleOf(data()), kTitle,
        { .size = kTitleSize, .color = Config::COLOR_BLACK, .isBold = true });
    const LabelStyle line { .size = kLineSize, .color = Config::COLOR_5D2800 };
    Place::shortLabel(*this, msg(kSenderText) + ModelMail::senderOf(data()), kSender, line);
    Place::label(*this, dateText(data()["begin_time"]), kDate, line);
    Place::tapArea(*this, kRow, { this, [this] { open(); } })->name = "mail_" + data()["index"].toText();
}

void ItemMail::addPicture()
{
    const String id = data()["showicon"].toText();
    Ref<Node> picture = id.empty()
        ? nullptr
        : Tools::getIcon(*this, id, 1, /*isSmall*/ false, /*isTouch*/ false, /*isStar*/ true);
    // setMails writes a showicon only for mails with attachments; the others, and icons that could
    // not be made, get an image by status.
    if (!picture) {
        picture
            = Tools::getImage(data()["status"] == ModelMail::kNew ? "ui_bg_item_0002" : "ui_bg_item_0003");
        addChild(picture);
    }
    picture->setTouchable(false);
    picture->setPosition(kPicture.x, kPicture.y);
}

void ItemMail::open() const
{
    const Value mail = data();
    ModelMail& mails = model<ModelMail>();
    // Stored before any event goes out, as PanelMailInfo takes its mail from here.
    mails.current_gift = Value::record({ { "data", mail } });
    if (ModelMail::isExpired(mail)) {
        toast(kExpiredText);
        return;
    }
    mails.selectindex = mail["selectindex"].toInt();
    if (ModelMail::hasGifts(mail["gift_dict"])) {
        // The claim button later sends this id as gk.
        mails.index = mail["index"].toText();
        announce(MainEvent::MAIL_SHOW_AWARD, Value::record({ { "gift", mail["gift_dict"] } }));
        return;
    }
    // Only a new mail is reported as read; its status changes when the reply reaches
    // CommandMail::wasRead.
    if (mail["status"] == ModelMail::kNew)
        announce(MainEvent::MAIL_READ_MSG, Value::record({ { "msg_id", mail["index"] } }));
    announce(MainEvent::MAIL_SHOW_MSG, Value::record());
}
