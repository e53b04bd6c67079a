/*
 * Makes up the other players by arithmetic on their number, so none of them has to be stored. The
 * player passed in supplies the tables and the zone. townsmanOf() turns a uid back into the
 * number, and asOthersSee() puts the real player into the same form.
 */
#include "standin/Townsfolk.h"

#include "standin/Stats.h"

namespace {

constexpr int kFirstUid = 900'000;
constexpr const char* kPlaces[] { "南巷", "桥头", "东市", "渡口", "钟楼下", "西坊", "槐树院", "灯河", "北门",
    "茶棚", "后街" };
constexpr const char* kPeople[] { "听雨", "小满", "卖花人", "老更夫", "阿枣", "说书的", "三娘", "糖画张",
    "夜猫", "白露" };
constexpr int kHeroes = 22, kLeastLevel = 4, kLevelsAbove = 56;

}

Value townsman(const Player& player, int number)
{
    const int below = kTownsfolk - number; // How many are weaker.
    // Grows with the square, so high levels are rare: number 100 has level 4, number 50 has 18 and
    // number 1 has 58. Multiplying before dividing keeps the integer result from falling to 0.
    const int lv = kLeastLevel + below * below * kLevelsAbove / (kTownsfolk * kTownsfolk);
    const Value front = Value::list();
    // Two seats for the weakest, five once 45 or more are weaker.
    for (int seat = 0; seat < std::min(5, 2 + below / 15); ++seat) {
        // Adding 1001 and cutting the first digit keeps leading zeros: number 1, seat 0 gives 1006
        // and so "A006". Steps of 7 modulo 22 never repeat a hero within five seats.
        const String id = "A" + std::to_string(1001 + (number * 5 + seat * 7) % kHeroes).substr(1);
        front.push(Value::record({ { "id", id }, { "lv", lv }, { "rank", usualRank(lv) },
            { "star", player.tables()["avatar"][id]["starMin"] } }));
    }
    const Value team = Value::list({ front, Value::list() });
    const int vip = number % 3 == 0 ? 0 : 1 + below / 12;
    return Value::record({ { "uid", std::to_string(kFirstUid + number) }, { "zone", player.record()["zone"] },
        { "name", String(kPlaces[number % std::size(kPlaces)]) + kPeople[number * 3 % std::size(kPeople)] },
        { "portrait", front[0]["id"] }, { "border", player.constant("border_base")[vip > 4 ? 1 : 0] },
        { "lv", lv + 6 }, { "vip_lv", vip }, { "power", powerOfRivals(player, team) }, { "team", team } });
}

int townsmanOf(const Value& uid)
{
    const int number = uid.toInt();
    return number > kFirstUid && number <= kFirstUid + kTownsfolk ? number - kFirstUid : 0;
}

Value asOthersSee(const Player& player)
{
    const Value& own = player.record();
    const Value portrait = player.attrs()["portrait"];
    return Value::record({ { "uid", own["uid"] }, { "zone", own["zone"] }, { "name", own["name"] },
        { "portrait", portrait ? portrait : own["leader"] }, { "border", player.attrs()["border"] },
        { "lv", own["lv"] }, { "vip_lv", own["vip_lv"] } });
}
