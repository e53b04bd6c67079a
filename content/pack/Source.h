#pragma once

#include "platform/value/Value.h"

#include <filesystem>
#include <stdexcept>

// What is wrong with a source, as "file:line: message".
class SourceFault : public std::runtime_error {
public:
    SourceFault(const std::filesystem::path& file, int line, std::string_view message);
    explicit SourceFault(const String& message)
        : std::runtime_error(message)
    {
    }
};

// A readable file under content/.
struct Source {
    std::filesystem::path path;
    String text;

    Value json() const;
    int lineOf(std::string_view word) const; // The first that holds it; 1 for none.
    // Blames the line that names the word.
    [[noreturn]] void fail(std::string_view word, std::string_view message) const;
};
