/*
 * Measures reading large nested values from AMF3 and JSON, writing them as AMF3 and cloning a
 * single row. makeTables() builds the same content for all of them before the timed loop starts,
 * so the times of the two formats can be compared directly.
 */
#include "platform/value/Amf3.h"
#include "platform/value/Json.h"

#include <benchmark/benchmark.h>

namespace {

// Some 5 MB of JSON like the game's design tables: rows by id, with texts, numbers, lists and inner records.
Value makeTables()
{
    const Value tables = Value::record();
    for (int table = 0; table < 40; ++table) {
        const Value rows = Value::record();
        for (int row = 0; row < 500; ++row) {
            // Row 7 of table 3 is "H3_7", the key that cloneTableRow looks up.
            const String id = "H" + std::to_string(table) + "_" + std::to_string(row);
            const Value steps = Value::list();
            for (int step = 0; step < 4; ++step)
                steps.push(Value::list({ step, row * 10 + step, 0.25 * row }));
            rows.set(id,
                Value::record(
                    { { "id", id }, { "name", "灯笼守卫" + std::to_string(row) }, { "icon", "icon_" + id },
                        { "lv", row }, { "rate", row * 0.125 }, { "type", row % 5 ? "warrior" : "mage" },
                        { "attrs",
                            Value::record({ { "hp", row * 100 }, { "atk", row * 3 }, { "def", row * 2 } }) },
                        { "steps", steps }, { "open", row % 2 == 0 }, { "next", nullptr } }));
        }
        tables.set("cfg_" + std::to_string(table), rows);
    }
    return tables;
}

void readTablesFromAmf3(benchmark::State& state)
{
    const Bytes bytes = *writeAmf3(makeTables());
    // The value that was read is also destroyed in each round, so freeing it is part of the time.
    for (auto _ : state)
        benchmark::DoNotOptimize(readAmf3(bytes));
    // The rate refers to the encoded size, which differs between the formats. For the same tables
    // compare the times, not the bytes per second.
    state.SetBytesProcessed(state.iterations() * static_cast<int64_t>(bytes.size()));
}
BENCHMARK(readTablesFromAmf3)->Unit(benchmark::kMillisecond);

void readTablesFromJson(benchmark::State& state)
{
    const String text = writeJson(makeTables());
    for (auto _ : state)
        benchmark::DoNotOptimize(readJson(text));
    state.SetBytesProcessed(state.iterations() * static_cast<int64_t>(text.size()));
}
BENCHMARK(readTablesFromJson)->Unit(benchmark::kMillisecond);

void writeTablesAsAmf3(benchmark::State& state)
{
    const Value tables = makeTables();
    for (auto _ : state)
        benchmark::DoNotOptimize(writeAmf3(tables));
}
BENCHMARK(writeTablesAsAmf3)->Unit(benchmark::kMillisecond);

void cloneTableRow(benchmark::State& state)
{
    // Taken out once, before the loop: ten fields, among them a record of three numbers and a list
    // of four lists.
    const Value row = makeTables()["cfg_3"]["H3_7"];
    for (auto _ : state)
        benchmark::DoNotOptimize(cloneValue(row));
}
BENCHMARK(cloneTableRow)->Unit(benchmark::kMicrosecond);

}
