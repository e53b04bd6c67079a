#pragma once

#include "platform/value/Value.h"

#include <filesystem>

struct CalendarTime;

// The sample world that content/ describes, in the forms in which a game server sends it.
class World {
public:
    static constexpr std::string_view kVersion = "1"; // Of the configuration.

    static const World& sample(); // Read once, from the source tree.
    // The same, but no tutorial has a step: for tests that want the screens to themselves.
    static const World& unguided();
    explicit World(const std::filesystem::path& content);

    // All tables by their payload key, the texts as "return_msg_config". The game writes into its tables, so
    // each call gives a copy.
    Value tables() const;
    // The data of a "sys.get_config" reply: the tables as deflated AMF3, and the version.
    Value configReply(int chatPort = 0) const; // 0 leaves the address of the chat as it is.
    // Tables have their dates 8 hours ahead.
    static double instantOf(const Value& tableDate) { return tableDate.toNumber() - 8 * 3'600'000; }
    // A day lasts until "delay_time" minutes after midnight.
    static CalendarTime dayOf(const Value& tables, double ms);

private:
    Value m_tables = Value::record();
};
