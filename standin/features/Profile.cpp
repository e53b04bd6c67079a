/*
 * Lets a player change name, portrait and border, and redeem gift codes. Each call checks its
 * request and throws a Refusal before it changes anything, then writes the record or the
 * attributes and answers with the new state. The notes remember which codes are used, and begin
 * sets the rename count and the border that a player starts with.
 */
#include "platform/value/TextUnits.h"
#include "standin/Feature.h"
#include "standin/Names.h"

// The player's name, portrait and border, and gift codes.
namespace {

constexpr int kBadLength = 20318, kLockedBorder = 20308;
constexpr int kVipBorder = 1, kArenaBorder = 2;

Value changeName(Player& player, const Value& params)
{
    const String name = params["name"].toText();
    if (textUnits(name) < 2 || textUnits(name) > 8)
        throw Refusal { kBadLength };
    checkName(name);
    // A count of 0 makes the first rename free. Paying comes before the write, so if it throws,
    // the old name stays.
    const int count = player.attrs()["change_name_count"].toInt();
    if (count > 0)
        player.pay("coin", player.constant("rename").toInt());
    player.record().set("name", name);
    player.attrs().set("change_name_count", count + 1);
    return Value::record({ { "change_name_count", count + 1 }, { "syn_data", player.syn() } });
}

Value changePortrait(Player& player, const Value& params)
{
    const String id = params["aid"].toText();
    const Value hero = player.hero(id);
    // Any one of three is enough: a hero of sufficient rank, being the current leader, or a place
    // in the base list.
    const bool isEarned = hero && hero["rank"].toInt() >= player.constant("portrait_rank").toInt();
    if (!isEarned && player.record()["leader"] != id && !player.constant("portrait_base").holds(id))
        throw Refusal { kOwnText, "这个头像还不能用。" };
    player.attrs().set("portrait", id);
    return Value::record({ { "portrait", id } });
}

Value changeBorder(Player& player, const Value& params)
{
    // The position in the list decides the condition: 1 needs a VIP level other than 0, 2 needs
    // arena rank 1, the others are open. An unknown bid gives a negative index and is refused.
    const int kind = player.constant("border_base").indexOf(params["bid"]);
    if (kind < 0 || (kind == kVipBorder && player.record()["vip_lv"].toInt() == 0)
        || (kind == kArenaBorder && player.attrs()["pvp_rank"] != 1))
        throw Refusal { kLockedBorder };
    player.attrs().set("border", params["bid"]);
    return Value::record({ { "border", params["bid"] } });
}

// Each once for a player.
Value giftCodes()
{
    return Value::record({
        { "LANTERN", Value::record({ { "coin", 200 }, { "I4002", 5 } }) },
        { "TEAHOUSE", Value::record({ { "gold", 20000 }, { "I4200", 10 } }) },
    });
}

Value redeem(Player& player, const Value& params)
{
    const String code = params["code"].toText();
    const Value rewards = giftCodes()[code];
    if (!rewards)
        throw Refusal { kOwnText, "没有这个兑换码。" };
    // Each code has a note of its own, such as "redeemed LANTERN".
    if (player.notes["redeemed " + code])
        throw Refusal { kOwnText, "这个兑换码已经用过了。" };
    player.notes.set("redeemed " + code, true);
    player.gain(rewards);
    return Value::record({ { "rewards", rewards }, { "syn_data", player.syn() } });
}

void begin(Player& player)
{
    player.attrs().set("change_name_count", 0);
    player.attrs().set("border", player.constant("border_base")[0]);
}

const Feature kProfile {
    {
        { "user.change_name", changeName },
        { "user.change_portrait", changePortrait },
        { "user.change_border", changeBorder },
        { "user.get_reward_by_code", redeem },
    },
    { .begin = begin },
};

}
