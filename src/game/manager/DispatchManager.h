#pragma once

#include "platform/value/Callback.h"
#include "platform/value/Value.h"

#include <map>
#include <vector>

using BusListener = Callback<void(const Value&)>;

// The event bus: named events, synchronous listeners, one shared data value. See MainEvent for the names.
// A list is walked by position: a listener added meanwhile is called in the same dispatch, and one that
// removes itself makes the next be skipped. Screens rely on this order.
class DispatchManager {
public:
    static DispatchManager& instance();

    // Twice is once.
    void registerListener(std::string_view name, BusListener listener);
    template <class T, class U>
    void registerListener(std::string_view name, T* object, void (U::*method)(const Value&))
    {
        registerListener(name, BusListener(object, method));
    }
    void unregisterListener(std::string_view name, const BusListener& listener);
    template <class T, class U>
    void unregisterListener(std::string_view name, T* object, void (U::*method)(const Value&))
    {
        unregisterListener(name, BusListener(object, method));
    }
    void dispatch(std::string_view name, const Value& data = {});

private:
    std::map<String, std::vector<BusListener>, std::less<>> m_listeners;
    int m_dispatches = 0; // Under way; they nest.
};
