/*
 * Fills a chat message from a server record and answers questions about it. updateData copies each
 * member through take, which bounds the length of texts; getTimeDate and isOwn then work on the
 * stored fields.
 */
#include "game/view/panel/chat/vo/ChatVo.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/utils/Tools.h"
#include "platform/app/Clock.h"
#include "platform/value/TextUnits.h"

namespace {

constexpr int kLongestMessage = 200, kLongestName = 12, kLongestId = 64;

void take(String& field, const Value& member, int longest = kLongestId)
{
    // A missing member leaves the field as it was.
    if (!member)
        return;
    field = cutUnits(member.toText(), 0, longest);
    // Control characters become spaces, line breaks among them, so the only breaks in a bubble are
    // those getRealText puts in and counts.
    std::ranges::replace_if(
        field, [](unsigned char letter) { return letter < ' '; }, ' ');
}

void take(int& field, const Value& member)
{
    if (member)
        field = member.toInt();
}

}

void ChatVo::updateData(const Value& record)
{
    take(type, record["method"]);
    // The limit never falls below 200: a max_word of 100 still gives 200, one of 300 gives 300.
    take(message, record["s"], std::max(kLongestMessage, systemConstant("chat")["max_word"].toInt()));
    take(time, record["t"]);
    take(uid, record["uid"]);
    take(name, record["name"], kLongestName);
    take(serverID, record["zone"]);
    take(headRes, record["portrait"]);
    take(headBorder, record["border"]);
    take(userLevel, record["lv"]);
    take(vipLevel, record["vip_lv"]);
    take(tUid, record["tuid"]);
    take(tName, record["tname"], kLongestName);
    take(tServerID, record["tzone"]);
    take(tUserLevel, record["tlv"]);
    take(tVipLevel, record["tvip_lv"]);
}

String ChatVo::getTimeDate() const
{
    const CalendarTime at = Clock::calendar(time * 1000.0);
    const auto two = [](int number) { return Tools::fillString(number, 2); };
    return two(at.month) + "." + two(at.day) + "  " + two(at.hour) + ":" + two(at.minute);
}

// Both must match: the same uid in another zone is not the player.
bool ChatVo::isOwn() const { return uid == userModel().uid && serverID == userModel().zone; }
