#pragma once

#include "game/manager/DispatchManager.h"
#include "game/manager/EffectManager.h"
#include "game/utils/Tools.h"
#include "platform/value/Json.h"
#include "tests/game/GameTest.h"
#include "tests/game/JsonText.h"

// A player whose state each test writes as JSON.
class PlayerTest : public GameTest {
protected:
    void setConstant(std::string_view key, std::string_view text)
    {
        game.cfg_SystemSimple.set(key, json(text));
    }

    // Counts as long as somebody holds it.
    static std::shared_ptr<int> countEvents(std::string_view name)
    {
        const auto count = std::make_shared<int>(0);
        DispatchManager::instance().registerListener(
            name, BusListener([weak = std::weak_ptr(count)](const Value&) {
                if (const auto counter = weak.lock())
                    ++*counter;
            }));
        return count;
    }

    // What the action tells the player first, or "".
    template <class Action> static String toastOf(Action action)
    {
        EffectManager::instance().showText("-", 0.5, 0.5, 0, false, nullptr, "", true);
        action();
        Scheduler::global().advance(0.01); // Gains come a moment later.
        const String& last = EffectManager::instance().lastText();
        return last == "-" ? "" : last;
    }
};
