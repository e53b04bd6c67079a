#pragma once

#include "platform/value/Event.h"

// An event that carries one value.
class EventUtils final : public Event {
public:
    explicit EventUtils(std::string_view type, bool bubbles = false, bool cancelable = false, Value data = {})
        : Event(type)
        , mData(std::move(data))
    {
        this->bubbles = bubbles;
        this->cancelable = cancelable;
    }

    Value mData;
};
