/*
 * Reads the JSON tables of a folder into one record and hands out copies, either plain or packed
 * as the configuration reply. The two shared worlds are built on first use, and unguided() derives
 * its own from sample(). configReply() fits a copy to the current day and the chat port, so the
 * stored tables stay as they were read.
 */
#include "standin/World.h"

#include "platform/app/Clock.h"
#include "platform/value/Amf3.h"
#include "platform/value/Compression.h"
#include "platform/value/Json.h"

#include <chrono>
#include <fstream>
#include <stdexcept>

namespace {

constexpr std::string_view kNoTable = "looks"; // Only the drawings are made from it.

// "2025-03-01T10:00:00Z"
double instant(const String& text)
{
    int year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0;
    if (std::sscanf(text.c_str(), "%d-%d-%dT%d:%d:%dZ", &year, &month, &day, &hour, &minute, &second) != 6)
        throw std::runtime_error("no date: " + text);
    const std::chrono::sys_days date = std::chrono::year(year)
        / std::chrono::month(static_cast<unsigned>(month)) / std::chrono::day(static_cast<unsigned>(day));
    // Whole days since 1970 in milliseconds, plus the time of day: "1970-01-02T01:00:00Z" gives
    // 86,400,000 + 3,600,000 = 90,000,000.
    return static_cast<double>(date.time_since_epoch().count()) * 86'400'000.0
        + ((hour * 60.0 + minute) * 60 + second) * 1000;
}

// JSON lacks dates; a record of one field stands for each.
Value withDates(const Value& value)
{
    // Only a record whose single field is a text "date" counts; one with further fields stays a
    // record.
    if (value.isRecord() && value.size() == 1 && value["date"].isText())
        return Value::date(instant(value["date"].toText()));
    for (const auto& [key, entry] : value.entries()) {
        if (entry.isRecord() || entry.isList())
            value.set(key, withDates(entry));
    }
    return value;
}

Value readTable(const std::filesystem::path& file)
{
    std::ifstream stream(file, std::ios::binary);
    const auto table = readJson(String(std::istreambuf_iterator<char>(stream), {}));
    if (!table)
        throw std::runtime_error("no table: " + file.string());
    return withDates(*table);
}

}

const World& World::sample()
{
    static const World world(LANTERNWARD_CONTENT);
    return world;
}

World::World(const std::filesystem::path& content)
{
    for (const auto& entry : std::filesystem::directory_iterator(content / "tables")) {
        // The file name without its extension becomes the key: "guide.json" is found under
        // "guide".
        const String name = entry.path().stem().string();
        if (entry.path().extension() == ".json" && name != kNoTable)
            m_tables.set(name, readTable(entry.path()));
    }
    m_tables.set("return_msg_config", readTable(content / "texts" / "zh.json"));
}

Value World::tables() const { return cloneValue(m_tables); }

const World& World::unguided()
{
    static const World world = [] {
        World copy = sample();
        // Copying a World does not by itself separate the tables. Without this clone, the changes
        // below could reach the records of sample().
        copy.m_tables = copy.tables();
        copy.m_tables.set("guide", Value::record({ { "data", copy.m_tables["guide"]["data"] } }));
        copy.m_tables["system_simple"].set("open_guide", 1);
        copy.m_tables["system_simple"].set("begin_fight_guide", 0);
        return copy;
    }();
    return world;
}

CalendarTime World::dayOf(const Value& tables, double ms)
{
    // Shifting the clock back makes the early hours count as the day before: with a delay of 300
    // minutes, 04:59 still belongs to yesterday and 05:00 starts the new day.
    return Clock::calendar(ms - tables["system_simple"]["delay_time"].toNumber(0) * 60'000);
}

Value World::configReply(int chatPort) const
{
    const Value sent = tables();
    // A day that this February lacks, or after it the next one, could never be claimed.
    const CalendarTime today = dayOf(sent, Clock::now());
    // From March on, the next February is that of the following year: March 2027 looks at 2028, a
    // leap year, and keeps the entry, while January 2027 looks at 2027 and drops it.
    if (!std::chrono::year(today.month > 2 ? today.year + 1 : today.year).is_leap())
        sent["check_in"]["2"].erase(28); // The 29th.
    if (chatPort != 0)
        sent["client_config"]["chat_server"].set(1, chatPort);
    return Value::record(
        { { "cfg", Value::bytes(deflateBytes(writeAmf3(sent).value())) }, { "cfg_version", kVersion } });
}
