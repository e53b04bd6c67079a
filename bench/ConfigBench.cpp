/*
 * Times the two stages that a config passes through, decoding from AMF3 and applying to ModelGame,
 * and apart from them the colouring of a skill text. The tables are generated, with four large
 * ones of 2000 rows and a few small ones beside them.
 */
#include "game/manager/ModelManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/value/Amf3.h"

#include <benchmark/benchmark.h>

namespace {

Value makeRows(const char* prefix, int count)
{
    const Value rows = Value::record();
    // The prefix keeps the ids of the four tables apart. Levels run from 0 to 59 and start over,
    // so row 125 has level 5.
    for (int i = 0; i < count; ++i)
        rows.set(prefix + Tools::fillString(i, 4),
            Value::record({ { "name", "守灯人" + std::to_string(i) }, { "info", "一盏不肯灭的灯。" },
                { "lv", i % 60 }, { "rate", i * 0.125 }, { "list", Value::list({ i, i + 1, i + 2 }) },
                { "attrs", Value::record({ { "hp0", i * 10 }, { "ap0", i } }) } }));
    return rows;
}

Value makeTables()
{
    const Value zones = Value::record();
    for (int i = 1; i <= 99; ++i)
        zones.set("1-" + Tools::fillString(i, 2), Value::list({ "灯", Value::date(i * 1e9), i % 2, "2025" }));
    return Value::record({ { "avatar", makeRows("A", 2000) }, { "consumables", makeRows("I", 2000) },
        { "skill", makeRows("S", 2000) }, { "combat", makeRows("C", 2000) }, { "zone_config", zones },
        { "return_msg_config", Value::record({ { "30002", "新 @0" }, { "30003", "@0" } }) } });
}

void readConfigFromAmf3(benchmark::State& state)
{
    const Bytes bytes = *writeAmf3(makeTables());
    for (auto _ : state)
        benchmark::DoNotOptimize(readAmf3(bytes));
}
BENCHMARK(readConfigFromAmf3)->Unit(benchmark::kMillisecond);

void applyConfig(benchmark::State& state)
{
    const auto game = ModelManager::instance().registerModel<ModelGame>();
    // Set before the config is applied. The zones' dates reach 99e9 at most, so all of them lie
    // before this time.
    game->serverTime = 1.7e12;
    const Value reply = Value::record({ { "cfg", makeTables() }, { "cfg_version", "1" } });
    // The same reply is applied again and again, so applyConfig() must leave it usable. From the
    // second round on it replaces a config that is already in place.
    for (auto _ : state)
        benchmark::DoNotOptimize(game->applyConfig(reply));
}
BENCHMARK(applyConfig)->Unit(benchmark::kMillisecond);

void wrapAndColorText(benchmark::State& state)
{
    // The placeholder is filled before the loop, so just the formatting is timed.
    const String text = Tools::replaceString(
        "(@0)冲入敌群挥出三刀，前两刀各造成[攻击90%]的刃伤，最后一刀击退敌人。", Value::list({ 3 }));
    for (auto _ : state)
        benchmark::DoNotOptimize(Tools::formatColor(text));
}
BENCHMARK(wrapAndColorText)->Unit(benchmark::kMicrosecond);

}
