/*
 * Sorts the items of a list in place, either by a comparator or by a series of keys. Both ways
 * order a copy and write it back at the end through Value::set(). For keys, each element's fields
 * are read and converted once beforehand, not again at every comparison. What is not a list is
 * left alone.
 */
#include "platform/value/Sort.h"

#include "platform/value/ValueBodies.h"

namespace {

// What is compared, worked out once for each element.
struct Sorted {
    Value element;
    std::vector<Value> keys;
};

int compareKey(const Value& a, const Value& b, const SortKey& key)
{
    const int direction = key.order == SortOrder::Ascending ? 1 : -1;
    // Texts go by their bytes, so "10" stands before "9".
    if (key.as != SortAs::Number)
        return a.textView().compare(b.textView()) * direction;
    const double left = a.toNumber();
    const double right = b.toNumber();
    // Leaves the direction out, so that NaN goes last in descending order too: NaN on the left
    // alone gives 1, on both sides 0.
    if (std::isnan(left) || std::isnan(right))
        return std::isnan(left) - std::isnan(right);
    return left < right ? -direction : left > right ? direction : 0;
}

Value keyOf(const Value& element, const SortKey& key)
{
    const Value value = key.field.empty() ? element : element[key.field];
    if (key.as == SortAs::Number)
        return value.toNumber();
    String text = value.toText();
    // Folds A to Z alone; the bytes of other characters pass unchanged.
    if (key.as == SortAs::TextWithoutCase)
        std::transform(text.begin(), text.end(), text.begin(), [](char character) {
            return character >= 'A' && character <= 'Z' ? char(character + 32) : character;
        });
    return text;
}

void replaceItems(const Value& list, std::vector<Value> items)
{
    for (size_t index = 0; index < items.size(); ++index)
        list.set(index, std::move(items[index]));
}

}

void sortWith(const Value& list, const ValueComparator& compare)
{
    if (!list.isList())
        return;
    std::vector<Value> items = list.listBody()->items;
    sortWith(items, compare);
    replaceItems(list, std::move(items));
}

void sortBy(const Value& list, const std::vector<SortKey>& keys)
{
    if (!list.isList())
        return;
    std::vector<Sorted> rows;
    for (const Value& item : list.items()) {
        Sorted& row = rows.emplace_back(Sorted { item, {} });
        for (const SortKey& key : keys)
            row.keys.push_back(keyOf(item, key));
    }
    std::stable_sort(rows.begin(), rows.end(), [&](const Sorted& a, const Sorted& b) {
        // The first key that differs decides.
        for (size_t index = 0; index < keys.size(); ++index)
            if (const int order = compareKey(a.keys[index], b.keys[index], keys[index]))
                return order < 0;
        return false;
    });
    std::vector<Value> items;
    for (Sorted& row : rows)
        items.push_back(std::move(row.element));
    replaceItems(list, std::move(items));
}
