#pragma once

#include "platform/value/Value.h"

#include <limits>

// Of a table with keys like "10-19", both ends included: the first entry whose range holds the number, or
// none.
inline Value entryInRange(const Value& table, double number)
{
    for (const auto& [key, entry] : table.entries()) {
        const std::string_view range = key.textView();
        const size_t dash = range.find('-');
        if (dash != range.npos && textToNumber(range.substr(0, dash)) <= number
            && number <= textToNumber(range.substr(dash + 1)))
            return entry;
    }
    return {};
}

// The row of a place in a ranking: by its own key, else by the range that begins first, else the rest's.
inline Value entryForRank(const Value& table, int rank, std::string_view rest = "-1")
{
    if (table.has(rank))
        return table[rank];
    Value found = table[rest];
    double lowest = std::numeric_limits<double>::infinity();
    for (const auto& [key, entry] : table.entries()) {
        const std::string_view range = key.textView();
        const size_t dash = range.find('-');
        if (dash == range.npos)
            continue;
        const double from = textToNumber(range.substr(0, dash)), to = textToNumber(range.substr(dash + 1));
        if (from <= rank && rank <= to && from < lowest) {
            lowest = from;
            found = entry;
        }
    }
    return found;
}
