/*
 * Edits a list value and raises a change event once an edit has been made, so a listener that
 * reads back through at() or length() finds the new contents. For a removal the index tells where
 * the item stood.
 */
#include "platform/ui/Collection.h"

Collection::Collection(Value array)
    : m_array(array.isList() ? std::move(array) : Value::list())
{
}

int Collection::indexOf(const Value& item) const
{
    for (int index = 0, count = length(); index < count; ++index)
        if (at(index).isSame(item))
            return index;
    return -1;
}

void Collection::insert(int index, const Value& item)
{
    index = std::clamp(index, 0, length());
    m_array.insert(index, item);
    tell(Change::Added, index);
}

// A missing item gives -1, which removeAt() passes over without an event.
void Collection::remove(const Value& item) { removeAt(indexOf(item)); }

void Collection::removeAt(int index)
{
    if (index < 0 || index >= length())
        return;
    m_array.erase(index);
    tell(Change::Removed, index);
}

void Collection::removeAll()
{
    m_array.clear();
    tell(Change::Reset, -1);
}

void Collection::replace(int index, const Value& item)
{
    if (index < 0 || index >= length())
        return;
    m_array.set(index, item);
    tell(Change::Replaced, index);
}

void Collection::itemChanged(int index)
{
    if (index >= 0 && index < length())
        tell(Change::Replaced, index);
}

void Collection::tell(Change change, int index)
{
    ChangeEvent event(change, index);
    raise(event);
}
