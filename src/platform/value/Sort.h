#pragma once

#include "platform/value/Value.h"

#include <vector>

// All sorts are stable. Number and order of the comparisons follow from the length and the answers alone, so
// replays of battles agree in every build. A comparator may be random or contradict itself: no element is
// lost.

// Above 0: the first argument belongs behind the second. Works on a copy until it is done, so the comparator
// may look at or even change the elements.
template <class Element, class Compare> void sortWith(std::vector<Element>& elements, Compare compare)
{
    std::vector<Element> from = elements;
    std::vector<Element> to = elements;
    for (size_t width = 1; width < from.size(); width *= 2) {
        for (size_t start = 0; start < from.size(); start += 2 * width) {
            const size_t middle = std::min(start + width, from.size());
            const size_t end = std::min(start + 2 * width, from.size());
            size_t left = start;
            size_t right = middle;
            for (size_t place = start; place < end; ++place) {
                const bool takesRight
                    = left == middle || (right < end && compare(from[left], from[right]) > 0);
                to[place] = from[takesRight ? right++ : left++];
            }
        }
        std::swap(from, to);
    }
    elements = std::move(from);
}

using ValueComparator = std::function<double(const Value& a, const Value& b)>;
void sortWith(const Value& list, const ValueComparator& compare);

enum class SortAs { Text, TextWithoutCase, Number };
enum class SortOrder { Ascending, Descending };

struct SortKey {
    std::string_view field; // Empty: the elements themselves.
    SortAs as = SortAs::Text;
    SortOrder order = SortOrder::Ascending;
};

// By the first key, equal ones by the second, and on. As numbers, what is none stands last, whatever the
// order.
void sortBy(const Value& list, const std::vector<SortKey>& keys);
