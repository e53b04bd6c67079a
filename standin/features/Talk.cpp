#include "standin/Feature.h"

// Player comments and the paid side of the chat.
namespace {

constexpr int kMostComments = 50;

Value comments(Player& player, const Value& params)
{
    const Value written = player.notes["barrage " + params["channel"].toText()];
    return Value::record({ { "sys_msg", Value::list({ Value::list({ "灯亮着，城就在。" }) }) },
        { "user_msg", written.isList() ? written : Value::list({ "新来的，往里走，不收门票。" }) } });
}

Value comment(Player& player, const Value& params)
{
    const String channel = "barrage " + params["channel"].toText();
    if (!player.notes.has(channel))
        player.notes.set(channel, Value::list());
    const Value written = player.notes[channel];
    written.push(Value::record({ { "s", params["s"] }, { "c_index", params["c_index"] } }));
    if (written.size() > kMostComments)
        written.erase(0);
    return {};
}

Value records(Player&, const Value&)
{
    return Value::record({ { "record",
        Value::record({ { "chat_all_zone", Value::list() }, { "chat_zone", Value::list() },
            { "chat_private", Value::list() } }) } });
}

// Some are free each day.
Value say(Player& player, int counter, const char* free, const char* price)
{
    const Value config = player.constant("chat"), used = player.attrs()["chat_free_count"];
    if (used[counter].toInt() >= config[free].toInt())
        player.pay(config[price][0].toText(), config[price][1].toInt());
    else
        used.set(counter, used[counter].toInt() + 1);
    return Value::record({ { "syn_data", player.syn() }, { "chat_free_count", used } });
}

const Feature kTalk {
    {
        { "user.barrage_get_msg", comments },
        { "sys.barrage_login_msg", comments },
        { "user.barrage_set_msg", comment },
        { "sys.barrage_login_msg_save", comment },
        { "user.chat_record", records },
        { "user.chat_all_zone",
            [](Player& player, const Value&) { return say(player, 0, "free_count", "all_price"); } },
        { "user.chat_zone",
            [](Player& player, const Value&) { return say(player, 1, "zone_free_count", "zone_price"); } },
        { "user.chat_private", [](Player&, const Value&) { return Value::record(); } },
    },
    [](Player& player) {
        player.attrs().set("chat_free_count", Value::list({ 0, 0 }));
    }
};

}
