#pragma once

#include "platform/value/Event.h"

// Works on the caller's own array. Each change is told inside the call, so lists follow at once.
class Collection final : public EventTarget {
public:
    enum class Change : uint8_t { Added, Removed, Replaced, Reset };
    struct ChangeEvent;
    static constexpr std::string_view kChanged = "changed"; // ChangeEvent.

    explicit Collection(Value array = Value::list());

    const Value& array() const { return m_array; }
    int length() const { return m_array.size(); }
    Value at(int index) const { return m_array.at(index); }
    int indexOf(const Value& item) const; // By identity; -1 when missing.

    void add(const Value& item) { insert(length(), item); }
    void insert(int index, const Value& item); // The index is held to 0..length.
    void remove(const Value& item);
    void removeAt(int index);
    void removeAll();
    // Both rebuild the row, even when the object is the same one.
    void replace(int index, const Value& item);
    void itemChanged(int index);

private:
    void tell(Change change, int index);

    Value m_array;
};

struct Collection::ChangeEvent final : Event {
    ChangeEvent(Change change, int index)
        : Event(kChanged)
        , change(change)
        , index(index)
    {
    }
    const Change change;
    const int index; // -1 for a reset.
};
