/*
 * Keeps the player's mails and answers the requests to list, claim and read them. Other features
 * send through sendMail, which files a letter in the notes under a fresh id; claim pays out its
 * gifts and removes it, and list drops what has expired. The count of new mails is worked out
 * afresh by newMails for each answer.
 */
#include "platform/app/Clock.h"
#include "standin/Feature.h"
#include "standin/Mailbox.h"

// Mails stand by id in the notes, until they are claimed or their time is over.
namespace {

constexpr int kGone = 20151;

// The lifetime is configured in minutes and counted from begin_time in milliseconds: 1440 gives
// one day. A letter sent with an age has that much less time left.
bool isOver(const Player& player, const Value& mail)
{
    return Clock::now()
        > mail["begin_time"].toNumber(0) + player.constant("msg_config")[2].toNumber(0) * 60'000;
}

Value list(Player& player, const Value&)
{
    const Value mails = player.notes["mail"];
    for (const String& id : mails.keys())
        if (isOver(player, mails[id]))
            mails.erase(id);
    return Value::record({ { "new_num", newMails(player) }, { "gift_msg", mails } });
}

Value claim(Player& player, const Value& params)
{
    const Value mail = player.notes["mail"][params["gk"].toText()];
    // A letter without gifts cannot be claimed and stays in the list.
    if (mail["gift_dict"].isEmpty() || isOver(player, mail))
        throw Refusal { kGone };
    player.gain(mail["gift_dict"]);
    // Removed before newMails counts, and so that the gifts cannot be claimed twice.
    player.notes["mail"].erase(params["gk"].toText());
    return Value::record({ { "new_num", newMails(player) }, { "syn_data", player.syn() } });
}

Value read(Player& player, const Value& params)
{
    const Value mail = player.notes["mail"][params["msg_id"].toText()];
    // A mail with gifts is not marked by reading; it stays new until it is claimed or expires.
    if (mail["gift_dict"].isEmpty())
        mail.set("had_read", 1);
    return Value::record({ { "new_num", newMails(player) } });
}

void begin(Player& player)
{
    sendMail(player,
        { .title = "写给新来的提灯人",
            .sender = "城门口的老更夫",
            .text = "进了城就是街坊。天黑以后别往芦苇荡里走，真要去，记得多带几个朋友。\n灯油不够了就回来歇歇"
                    "，城里的灯总给你留着。",
            .ageHours = 1 });
    sendMail(player,
        { .title = "一点见面礼",
            .text = "街坊们凑了些(盘缠)，不多，路上买碗热馄饨。",
            .gifts = Value::record({ { "gold", 2000 }, { "coin", 20 } }) });
}

void grow(Player& player)
{
    // Dated 26 hours back, so it can be claimed only if the configured lifetime is longer than
    // that.
    sendMail(player,
        { .title = "灯会的谢礼",
            .sender = "灯会管事",
            .text = "多亏有你，今年的[灯会]一盏灯也没灭。",
            .gifts = Value::record({ { "mark", 100 }, { "A015", 1 }, { "I2001", 5 }, { "EQ1100", 1 },
                { "EQ1201", 1 }, { "I4001", 3 } }),
            .ageHours = 26 });
}

const Feature kMail {
    {
        { "user.get_msg_info", list },
        { "user.get_gift_msg", claim },
        { "user.read_msg", read },
    },
    { .begin = begin, .grow = grow },
};

}

void sendMail(Player& player, const Letter& letter)
{
    // Made on demand, so no begin hook has to run before the first letter.
    if (!player.notes.has("mail"))
        player.notes.set("mail", Value::record());
    // Counts letters sent, not letters kept, so an id is not used again: once m1 of two mails is
    // claimed, the next is still m3.
    const int number = player.notes["mails sent"].toInt() + 1;
    player.notes.set("mails sent", number);
    player.notes["mail"].set("m" + std::to_string(number),
        Value::record({ { "title", letter.title }, { "sender", letter.sender }, { "info_data", letter.text },
            { "info_type", "gmsg_admin" }, { "gift_dict", letter.gifts.copyValues() }, { "status", 0 },
            { "had_read", 0 }, { "begin_time", Value::date(Clock::now() - letter.ageHours * 3'600'000) } }));
}

int newMails(const Player& player)
{
    int count = 0;
    // Expired mails stay in the notes until list erases them, so they are left out here as well.
    for (const auto& [id, mail] : player.notes["mail"].entries())
        count += !mail["had_read"] && !isOver(player, mail);
    return count;
}
