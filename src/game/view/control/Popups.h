#pragma once

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "platform/display/Tween.h"

// The pop-ups that many features raise.

// A question whose yes leads to the recharge screen.
inline void offerRecharge(const String& question)
{
    showQuestion(question, { .onYes = [] { announce(MainEvent::BREAK_PAY); } });
}

// Deaf to touches that were meant for what was there before.
inline void ignoreTouches(Node& node, double seconds)
{
    node.setTouchable(false);
    delayedCall(seconds, [&node] { node.setTouchable(true); }, { .owner = &node });
}

// For a notice that opens by itself: a finger that is still tapping at what was there before closes it
// unread.
inline void ignoreFirstTouches(Node& notice)
{
    ignoreTouches(notice, 0.6);
}

// For a button that comes up where the player may just have tapped: a double tap would press it unseen.
inline void ignoreSecondTap(Node& button)
{
    ignoreTouches(button, 0.4);
}

// The reward window, for a list of {id, count}. It gives nothing to the player.
inline void showRewardWindow(const Value& rewards)
{
    announce(MainEvent::SHOW_REWARD, Value::record({ { "data", rewards } }));
}
