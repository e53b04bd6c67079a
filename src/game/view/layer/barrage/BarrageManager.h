#pragma once

#include "platform/display/Container.h"

#include <deque>

// Moves the players' comments over the screens.
class BarrageManager final {
public:
    static BarrageManager& instance();

    void init(Ref<Container> container) { _stage = std::move(container); }

    // A notice about the player's own luck: a drawn hero {id, count}, or the reply to a collected hand,
    // before it is applied.
    static constexpr int TYPE_WAGER = 2, TYPE_UNIVERSE = 3;
    void checkNoticeBarrage(int type = 1, const Value& data = {});
    void showNoticeBarrage(const String& info, const Value& replaceArr);

    std::deque<String> _noticeList; // Markup; the front one shows next.
    Ref<Container> _stage; // The comments move on it; null before the first login screen.
};
