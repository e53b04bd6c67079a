#pragma once

#include "platform/value/Value.h"

// How tables name a stage: "B03#5" is the one with the index 5 in the chapter "B03".
struct StageKey {
    String chapter;
    int index = -1; // Without one the key names the chapter alone.

    static StageKey parse(const String& text)
    {
        const size_t mark = text.find('#');
        return { text.substr(0, mark), mark == String::npos ? -1 : Value(text.substr(mark + 1)).toInt() };
    }
    bool operator==(const StageKey&) const = default;
};
