#pragma once

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"

// The pop-ups that many features raise.

// A question whose yes leads to the recharge screen.
inline void offerRecharge(const String& question)
{
    showQuestion(question, { .onYes = [] { announce(MainEvent::BREAK_PAY); } });
}

// The reward window, for a list of {id, count}. It gives nothing to the player.
inline void showRewardWindow(const Value& rewards)
{
    announce(MainEvent::SHOW_REWARD, Value::record({ { "data", rewards } }));
}
