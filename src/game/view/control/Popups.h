#pragma once

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/view/control/C_Button.h"
#include "platform/display/Tween.h"

// The pop-ups that many features raise.

// A question whose yes leads to the recharge screen.
inline void offerRecharge(const String& question)
{
    showQuestion(question, [] { announce(MainEvent::BREAK_PAY); });
}

// For a notice that opens by itself: a finger that is still tapping at what was there before closes it
// unread.
inline void ignoreFirstTouches(Node& notice)
{
    constexpr double kDeafSeconds = 0.6;
    notice.setTouchable(false);
    delayedCall(kDeafSeconds, [&notice] { notice.setTouchable(true); }, { .owner = &notice });
}

// For a button that comes up where the player may just have tapped: a double tap would press it unseen.
inline void ignoreSecondTap(C_Button& button)
{
    constexpr double kDeafMs = 400;
    button.rest(kDeafMs);
}

// The reward window, for a list of {id, count}. It gives nothing to the player.
inline void showRewardWindow(const Value& rewards)
{
    announce(MainEvent::SHOW_REWARD, Value::record({ { "data", rewards } }));
}
