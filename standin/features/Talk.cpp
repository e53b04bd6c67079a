/*
 * Answers the client's requests for flying comments and for chat, and fills both with lines from
 * invented townsfolk. What the player writes goes through keep() into capped lists in
 * player.notes, under "barrage " plus the channel for comments and under the bare channel name for
 * chat. Chat records are built by chatRecord() and go out through publish(), which stores them
 * before handing them to ChatHall. begin() sets up the daily counters and the old gossip that
 * history() returns, and newDay() resets those counters.
 */
#include "platform/app/Clock.h"
#include "standin/ChatHall.h"
#include "standin/Feature.h"
#include "standin/Townsfolk.h"

// Player comments and the chat. The townsfolk have always said something, and answer when spoken to.
namespace {

constexpr int kKept = 50, kNobodyThere = 21604;
constexpr const char *kAllZones = "chat_all_zone", *kZone = "chat_zone", *kPrivate = "chat_private";

constexpr const char* kLoginComments[] { "新来的，往里走，不收门票。", "今晚的灯比昨晚亮", "桥头的馄饨还热着",
    "又是守灯的一天", "我家猫又跑进芦苇荡了" };
constexpr const char* kBattleComments[] { "前排顶住！", "大招留到最后一波", "这关我打了三回",
    "灯别灭，灯别灭", "漂亮！" };
constexpr const char* kLuckComments[] { "借我一点好运气", "先洗手，再翻牌", "十回里总有一回", "沾沾喜气" };

constexpr struct {
    const char* channel;
    int speaker;
    const char* text;
} kGossip[] {
    { kAllZones, 12, "芦苇荡深处那盏蓝灯是谁点的？我在岸边看了一整夜，它一动也没动。" },
    { kAllZones, 47, "别去，上回我的鞋还留在那儿。" },
    { kAllZones, 1, "擂台第一有点冷清，来个人陪我过两招。" },
    { kAllZones, 83, "路过" },
    { kZone, 64, "东市今天的糖画买一送一。" },
    { kZone, 29, "每天记得看看信箱，擂台的彩头都寄在那儿。" },
    { kPrivate, 91, "你也是新来的吧？有不懂的就问我。" },
};
constexpr const char* kAnswers[] { "说得在理。", "哈哈，我也这么想。", "回头茶棚里细聊。",
    "灯亮着呢，放心吧。" };

// Appends to the list stored under the key, creating it on first use. The pushes go through a
// local Value, so this relies on it sharing the list in notes.
void keep(Player& player, const String& key, const Value& entry)
{
    if (!player.notes.has(key))
        player.notes.set(key, Value::list());
    const Value kept = player.notes[key];
    kept.push(entry);
    // One entry goes in per call, so dropping one is enough to hold the limit: the 51st entry
    // pushes out the oldest, at index 0.
    if (kept.size() > kKept)
        kept.erase(0);
}

// Comments

std::span<const char* const> usualComments(const String& channel)
{
    if (channel == "login")
        return kLoginComments;
    if (channel.starts_with("pve_") || channel.starts_with("cycle_"))
        return kBattleComments;
    // A channel that matches none of the tests above gets the lines about luck, so the result is
    // never empty.
    return kLuckComments;
}

Value comments(Player& player, const Value& params)
{
    const String channel = params["channel"].toText();
    const Value lines = Value::list();
    // In the battles of the opening somebody explains them where the comments fly.
    if (channel != "login" && player.attrs()["guide"].has("A"))
        return Value::record({ { "sys_msg", Value::list() }, { "user_msg", lines } });
    for (const char* text : usualComments(channel))
        lines.push(text);
    // The stored list runs from oldest to newest and each entry is put at the front, so the
    // player's newest comment comes first and the fixed lines come last.
    for (const Value& written : player.notes["barrage " + channel].items())
        lines.insert(0, written);
    const Value notice
        = Value::list({ "<0>：灯亮着，城就在。", Value::list({ townsman(player, 1)["name"] }) });
    return Value::record({ { "sys_msg", Value::list({ notice }) }, { "user_msg", lines } });
}

Value comment(Player& player, const Value& params)
{
    keep(player, "barrage " + params["channel"].toText(),
        Value::record({ { "s", params["s"] }, { "c_index", params["c_index"] } }));
    return {};
}

// Chat

Value chatRecord(const char* channel, const Value& from, const Value& text, const Value& to = {})
{
    // The time is in whole seconds; begin() relies on that when it dates the gossip back.
    const Value record
        = Value::record({ { "method", channel }, { "s", text }, { "t", std::floor(Clock::now() / 1000) } });
    for (const String key : { "uid", "zone", "name", "lv", "vip_lv" }) {
        record.set(key, from[key]);
        // A receiver is given for whispers only. Its fields take the same names with a "t" in
        // front, such as "tuid" and "tname".
        if (to)
            record.set("t" + key, to[key]);
    }
    record.set("portrait", from["portrait"]);
    record.set("border", from["border"]);
    return record;
}

void publish(Player& player, const Value& record)
{
    keep(player, record["method"].toText(), record);
    ChatHall::say(player, record);
}

Value anyAnswer(Player& player) { return kAnswers[player.chance(std::size(kAnswers))]; }

Value history(Player& player, const Value&)
{
    const Value record = Value::record();
    for (const char* channel : { kAllZones, kZone, kPrivate })
        record.set(channel, player.notes[channel]);
    return Value::record({ { "record", record } });
}

// Some are free each day.
Value say(Player& player, const Value& params, const char* channel, const char* free, const char* price)
{
    // This compares pointers, not text. It works because sayToAll() passes the very constant
    // kAllZones.
    const int counter = channel == kAllZones ? 0 : 1;
    const Value config = player.constant("chat"), used = player.attrs()["chat_free_count"];
    const Value vip = player.vip();
    // The free messages of the settings and of the VIP level add up: with 3 and 2, the sixth
    // message of the day is the first to cost something. Paid messages leave the counter as it is.
    if (used[counter].toInt() >= config[free].toInt() + vip[free].toInt())
        player.pay(config[price][0].toText(), config[price][1].toInt());
    else
        used.set(counter, used[counter].toInt() + 1);
    publish(player, chatRecord(channel, asOthersSee(player), params["chat_string"]));
    return Value::record({ { "syn_data", player.syn() }, { "chat_free_count", used } });
}

Value sayToAll(Player& player, const Value& params)
{
    return say(player, params, kAllZones, "free_count", "all_price");
}

Value sayToZone(Player& player, const Value& params)
{
    return say(player, params, kZone, "zone_free_count", "zone_price");
}

Value whisper(Player& player, const Value& params)
{
    // Only townsfolk can be whispered to; 0 means that the number belongs to none of them.
    const int number = townsmanOf(params["tuid"]);
    if (number == 0)
        throw Refusal { kNobodyThere };
    const Value own = asOthersSee(player), other = townsman(player, number);
    publish(player, chatRecord(kPrivate, own, params["chat_string"], other));
    // The answer swaps sender and receiver, and lands in the same private list right after the
    // question.
    publish(player, chatRecord(kPrivate, other, anyAnswer(player), own));
    return Value::record();
}

void newDay(Player& player) { player.attrs().set("chat_free_count", Value::list({ 0, 0 })); }

void begin(Player& player)
{
    newDay(player);
    // The gossip is spaced seven minutes apart. With seven lines the first is 49 minutes old and
    // the last 7, so each channel's list is in order of time, as if it had been written live.
    int minutesAgo = 7 * std::size(kGossip);
    for (const auto& [channel, speaker, text] : kGossip) {
        const Value record = chatRecord(channel, townsman(player, speaker), text);
        record.set("t", record["t"].toNumber() - 60 * minutesAgo);
        keep(player, channel, record);
        minutesAgo -= 7;
    }
}

const Feature kTalk {
    {
        { "user.barrage_get_msg", comments },
        { "sys.barrage_login_msg", comments },
        { "user.barrage_set_msg", comment },
        { "sys.barrage_login_msg_save", comment },
        { "user.chat_record", history },
        { "user.chat_all_zone", sayToAll },
        { "user.chat_zone", sayToZone },
        { "user.chat_private", whisper },
    },
    { .begin = begin, .newDay = newDay },
};

}
