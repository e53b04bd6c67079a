/*
 * Answers two server methods from fixed data, for play without a connection. getReData looks the
 * method up in a table and calls the function listed beside it. That function builds the params
 * and data and has them wrapped in the envelope that ServerBase reads from a real reply. The data
 * is built afresh for each call, so changes to one answer don't carry over to the next.
 */
#include "game/base/TestServer.h"

#include "game/base/ServerBase.h"
#include "game/base/TestConfig.h"

#include <chrono>

namespace {

constexpr const char* kSessionKey = "local"; // No account of any server.
constexpr const char* kSessionId = "0123456789abcdef0123456789abcdef";
// Serves as portrait, as leader and as the key of the one entry in "avatars". These have to agree,
// or the leader would not be found among the player's avatars.
constexpr const char* kHero = "A900";

// In UTC.
Value date(int month, int day, int hour, int minute, int second, int millisecond = 0)
{
    const std::chrono::sys_days days = std::chrono::year(2014) / month / day;
    // Calculated as a double, since the milliseconds would not fit into 32 bits. 28 August 2014 is
    // day 16310 since 1970; with 19:28:45 that makes 1409254125 seconds, and with 690 milliseconds
    // the value is 1409254125690.
    const double seconds
        = static_cast<double>(days.time_since_epoch().count()) * 86400 + hour * 3600 + minute * 60 + second;
    return Value::date(seconds * 1000 + millisecond);
}

// These two let the nested data below be written without the class name in front of every brace.
Value record(std::initializer_list<Value::Field> fields) { return Value::record(fields); }
Value list(std::initializer_list<Value> items) { return Value::list(items); }

// The two fields belong together: a count, and the time it refers to.
Value counter(int count, const Value& since) { return record({ { "n", count }, { "t", since } }); }

// The state of a single avatar; player files it under kHero.
Value hero()
{
    return record({
        { "skills", list({ 1, 0, 0, 0, 0 }) },
        { "s_rank", list({ 0, 0, 0, 0, 0, 0, 0, 0 }) },
        { "turns", list({ 1, 0 }) },
        { "turn", 0 },
        { "lv", 1 },
        { "exp", 0 },
        { "god", 0 },
        { "star", 1 },
        { "rank", 0 },
    });
}

Value attributes()
{
    // An empty pair of braces is a value of no type, which differs from the 0 and the empty list
    // used beside it. Keep the kind when changing a field.
    return record({
        { "portrait", kHero },
        { "ios_token", {} },
        { "reward_ids", list({}) },
        { "reward_gids", list({}) },
        { "pay_times", list({}) },
        { "pay_first", {} },
        { "pay_first_gift", 0 },
        { "mon_card", {} },
        { "consume", 0 },
        { "energy_extra", 0 },
        { "combat", list({ "B01", 0 }) },
        { "combat_advanced_count", counter(0, date(8, 28, 19, 28, 45, 690)) },
        { "skill_point_buy", counter(0, date(8, 25, 14, 34, 41, 794)) },
        { "skill_point_add", counter(0, date(8, 25, 14, 34, 41, 794)) },
        { "wager_rp", record({ { "w3", 125 }, { "w2", 100 }, { "w1", -360 } }) },
        { "wager_free_ts",
            record({ { "w3", date(8, 22, 15, 9, 30, 504) }, { "w2", date(8, 21, 17, 32, 36, 382) },
                { "w1", date(8, 22, 16, 44, 54, 301) } }) },
        { "check_in",
            record({ { "n", 2 }, { "m", 8 }, { "t", date(8, 27, 17, 6, 12, 492) }, { "had_vip", false },
                { "had_normal", false } }) },
        { "combat_info",
            record({ { "B01",
                record({ { "0", record({ { "score", list({ {}, {}, {}, {} }) } }) },
                    { "1",
                        record({ { "count", list({ 0, 0, 0, 0 }) },
                            { "score", list({ {}, {}, {}, {} }) } }) } }) } }) },
    });
}

// The data of the login answer. The session values are the same constants that ACTION_0002 draws
// on, and the attributes are nested under "attrs".
Value player()
{
    return record({
        { "name", "单机测试" },
        { "uid", "10001087" },
        { "pf", "local" },
        { "zone", "1-02" },
        { "leader", kHero },
        { "session_key", kSessionKey },
        { "sessionid", kSessionId },
        { "lv", 1 },
        { "exp", 0 },
        { "coin", 100 },
        { "gold", 80280 },
        { "total_coin", 0 },
        { "vip_lv", 0 },
        { "vip_exp", 0 },
        { "msg_num", 0 },
        { "catena", 5 },
        { "reward", list({}) },
        { "task", record({}) },
        { "pf_info", record({}) },
        { "avatars", record({ { kHero, hero() } }) },
        { "bag", record({ { "I0001", 3 }, { "I4001", 3 }, { "I2001", 90 } }) },
        { "energy", date(8, 21, 7, 32, 36) },
        { "add_time", date(8, 21, 17, 32, 36) },
        { "login_time", date(8, 28, 10, 21, 29) },
        { "records",
            record(
                { { "wager_free_count", record({ { "w1", list({ 0, date(8, 27, 17, 6, 35, 278) }) } }) } }) },
        { "attrs", attributes() },
    });
}

// Pairs the name sent to the client with a pointer to the member that holds the table. A table
// added to TestConfig needs a line here too, or ACTION_0001 leaves it out.
constexpr std::pair<std::string_view, Value TestConfig::*> kTables[] {
    { "wager_festival", &TestConfig::wager_festival },
    { "warrior", &TestConfig::warrior },
    { "system_simple", &TestConfig::system_simple },
    { "wager_cycle", &TestConfig::wager_cycle },
    { "task", &TestConfig::task },
    { "zone_config", &TestConfig::zone_config },
    { "pay_config", &TestConfig::pay_config },
    { "client_config", &TestConfig::client_config },
    { "avatar_fragment", &TestConfig::avatar_fragment },
    { "return_msg_config", &TestConfig::return_msg_config },
    { "skill", &TestConfig::skill },
    { "avatar", &TestConfig::avatar },
    { "advanced_combat", &TestConfig::advanced_combat },
    { "turn_fragment", &TestConfig::turn_fragment },
    { "wager_normal", &TestConfig::wager_normal },
    { "equip", &TestConfig::equip },
    { "check_in", &TestConfig::check_in },
    { "vip", &TestConfig::vip },
    { "consumables", &TestConfig::consumables },
    { "ploy_system_simple", &TestConfig::ploy_system_simple },
    { "shop", &TestConfig::shop },
};

Value answer(std::string_view method, const Value& now, const Value& params, const Value& data)
{
    // Writes into the record passed in, so callers hand over a fresh one. The method then stands
    // both in the params and at the top, where receiveMessage reads it.
    params.set("method", method);
    return record({ { "method", method }, { "return_code", 0 }, { "server_now", now }, { "params", params },
        { "data", data } });
}

}

// The size is part of the type: a further answer needs a higher number here and in the class,
// besides its line.
const std::array<TestServer::Answer, 2> TestServer::ACTION_LIST { {
    { "ACTION_0001", ServerBase::ACTION_0001, &TestServer::ACTION_0001 },
    { "ACTION_0002", ServerBase::ACTION_0002, &TestServer::ACTION_0002 },
} };

Value TestServer::getReData(const String& method)
{
    // Compares the method string, not the constant's name that stands first in the entry.
    const auto place = std::ranges::find(ACTION_LIST, std::string_view(method), &Answer::method);
    // An unknown method gives an empty value, which the caller has to tell apart from an answer.
    return place == ACTION_LIST.end() ? Value() : place->data();
}

Value TestServer::ACTION_0001()
{
    // Default-built: "wager_festival" has content from the start, while the other tables are empty
    // values.
    const TestConfig config;
    const Value tables = record({});
    for (const auto& [name, table] : kTables)
        tables.set(name, config.*table);
    // The action in the params is the tag by which a command would recognise this reply; here it
    // is fixed to "getconfig", whatever the request carried.
    return answer(ServerBase::ACTION_0001, date(8, 28, 19, 25, 59, 251),
        record({ { "language", "cn" }, { "action", "getconfig" } }),
        record({ { "ana_url", "" }, { "cfg_version", "2014828184051" }, { "cfg", tables } }));
}

Value TestServer::ACTION_0002()
{
    // The server time is fixed as well, so repeated logins report the same moment, 2 milliseconds
    // before the time in "combat_advanced_count".
    return answer(ServerBase::ACTION_0002, date(8, 28, 19, 28, 45, 688),
        record({ { "session_key", kSessionKey }, { "action", "login" }, { "pf", "local" }, { "zone", "1-02" },
            { "sessionid", "123" } }),
        player());
}
