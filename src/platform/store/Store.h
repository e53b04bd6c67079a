#pragma once

#include "platform/value/ByteView.h"
#include "platform/value/Scope.h"

#include <filesystem>
#include <map>
#include <optional>

// The encrypted store: text keys to bytes. Held in memory; a change is on disk right after the handler that
// made it. Copies of the game that run side by side share the file: each keeps seeing its own entries, and
// writes only what it changed.
class Store {
public:
    static Store& instance(); // The application's own, in the private folder.

    explicit Store(std::filesystem::path folder);
    ~Store(); // Writes what is still unwritten.
    Store(const Store&) = delete;
    Store& operator=(const Store&) = delete;

    std::optional<Bytes> get(std::string_view key) const; // Nothing stored is not the same as no bytes.
    void refresh(std::string_view key); // Takes over what another copy has stored under it since.
    void set(std::string_view key, ByteView content);
    void erase(std::string_view key);
    void eraseAll();

    bool flush(); // Writes now what is still unwritten; false when the disk refuses.

private:
    struct State;
    std::shared_ptr<State> m_state;
};
