#pragma once

#include "platform/value/ByteView.h"
#include "platform/value/Object.h"

#include <optional>

// Cuts a stream of bytes into UTF-8 lines ended by CR LF. Empty lines are skipped.
class LineReader {
public:
    void add(ByteView bytes);
    // The next whole line; empty when none is there yet.
    [[nodiscard]] std::optional<String> next();
    bool isOverlong() const { return m_isOverlong; } // A line above 1 MB: the stream is of no use any more.
    void clear();

private:
    String m_rest;
    size_t m_start = 0; // Where the next line begins.
    size_t m_searched = 0; // No line end before this.
    bool m_isOverlong = false;
};
