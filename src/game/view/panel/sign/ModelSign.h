#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

// The monthly check-in.
class ModelSign final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelSign";

    Value cfg_check_in; // The calendar's own copy of the table.
    Value new_info_check; // The player's record as the calendar last saw it.
    int current_vip = 0; // Level from which today's reward is paid twice.
    bool isVipAward = false; // The reward on show is the second one.
    // What the item description pop-up shows: {id, count, issign}, or a day of the calendar, into which the
    // pop-up writes the first two.
    Value current_giftData = Value::record();

    // Whether today's check-in is still open: the one for all, or its second reward for higher VIP levels.
    bool checkNormalTag() const;
    bool checkVipTag() const;
    bool checkAllTag() const { return checkVipTag() || checkNormalTag(); }

    // Of a record {m, n, had_normal, had_vip}, whose n counts a day once both parts are done
    static int todayOf(const Value& record); // Position in the month.
    static int countOf(const Value& record); // As the player counts.
};
