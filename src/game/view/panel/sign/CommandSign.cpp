/*
 * Runs the sign-in calendar: it fills the day list, sends the normal and VIP check-ins and takes
 * in their replies. The wish to check in arrives as an event, and the had_normal and had_vip flags
 * decide whether a request, a message or an offer to recharge follows. ModelSign holds the
 * check-in record, which is reloaded from the player's data before the days are drawn.
 */
#include "game/view/panel/sign/CommandSign.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/view/control/Popups.h"
#include "game/view/panel/sign/ModelSign.h"
#include "game/view/panel/sign/PanelSign.h"
#include "game/view/panel/sign/ServerSign.h"

namespace {

constexpr int kDoneText = 10023, kLowVipText = 10085, kNoRecordText = 20123;
constexpr int kCalendar = 30; // Its icon in the top bar.
constexpr int kColumns = 5, kFullLinesDays = 30;

}

void CommandSign::init()
{
    m_listeners.add(MainEvent::SIGN_CHECK_IN, { this, &CommandSign::checkIn });
    m_listeners.add(MainEvent::SIGN_CURRENT_GIFTDATA, { this, &CommandSign::describe });
}

void CommandSign::viewMessage(const String& action, const Value& data)
{
    if (action == "show_sign_list") {
        model<ModelSign>().new_info_check = userModel().attrs["check_in"];
        showDays(Blanks::Added);
    } else if (action == "normal_and_vip") {
        server<ServerSign>()->send_check_in(action, data);
    } else if (action == "vip_check_in") {
        server<ServerSign>()->send_check_in_vip(action, data);
    } else if (action == "show_info") {
        showPanel("PanelSignState");
    }
}

void CommandSign::serverMessage(const String& action, const Value& reply)
{
    ModelSign& sign = model<ModelSign>();
    const Value data = reply["data"];
    // A reply without a record keeps the player's old one, which is then drawn again.
    if (data["check_in"].isRecord())
        userModel().attrs.set("check_in", data["check_in"]);
    sign.new_info_check = userModel().attrs["check_in"];
    const bool isSecond = action == "vip_check_in";
    if (sign.new_info_check[isSecond ? "had_vip" : "had_normal"])
        announceTag(kCalendar, false);
    // Before the reward is the player's: the pop-up tells whether a hero was owned already.
    if (showDays(Blanks::None)) {
        sign.isVipAward = isSecond;
        showPanel("PanelSignInfo");
    }
    if (const Value all = data["syn_all_data"])
        userModel().setData(all, /*isGift*/ false, /*isAllSet*/ true);
    else
        userModel().setData(data["syn_data"]);
    announce(MainEvent::UPDATE_HEAD);
}

bool CommandSign::showDays(Blanks blanks)
{
    const auto panel = view<PanelSign>();
    if (!panel)
        return false;
    const ModelSign& sign = model<ModelSign>();
    panel->update_sign_day(ModelSign::countOf(sign.new_info_check));
    // Taken as a copy, so that the blanks pushed below stay out of the table.
    const Value days = sign.cfg_check_in[sign.new_info_check["m"]].copyValues();
    if (!days.isList())
        return false;
    for (const auto& [index, day] : days.entries())
        day.set("index", index);
    if (blanks == Blanks::Added && days.size() > kFullLinesDays) {
        // 31 days leave 31 % 5 = 1 in the last line, so 5 - 1 = 4 blanks fill it up to 35. Blanks
        // are pushed after the loop above and so carry no index.
        for (int left = kColumns - days.size() % kColumns; left > 0; --left)
            days.push(Value::record());
    }
    panel->bind(days);
    return true;
}

void CommandSign::checkIn(const Value& day)
{
    const ModelSign& sign = model<ModelSign>();
    const Value normal = sign.new_info_check["had_normal"], vip = sign.new_info_check["had_vip"];
    // Missing flags are sorted out first, as a missing one must not pass for one that is off. The
    // VIP flag matters only after the normal check-in, so before that it may be missing.
    if (normal.isNone() || (normal && vip.isNone()))
        toast(kNoRecordText);
    else if (!normal)
        viewMessage("normal_and_vip", Value::record());
    else if (vip)
        toast(kDoneText);
    else if (userModel().vip_Lv >= day["vip_double"].toInt())
        viewMessage("vip_check_in", Value::record());
    else
        offerRecharge(msg(kLowVipText, { sign.current_vip }));
}

void CommandSign::describe(const Value&) { showPanel("PanelSignData"); }
