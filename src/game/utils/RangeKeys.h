#pragma once

#include "platform/value/Value.h"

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
