/*
 * Handles accounts, login, the list of zones and the making of a role, as methods that the table
 * at the end ties to their names. In the account calls "session_key" carries the account name and
 * "sessionid" the password. Accounts are kept in the player's ledger; login() makes one of them
 * the current player, whose role createRole() then fills. A Refusal stops a method with a text for
 * the client.
 */
#include "platform/app/Clock.h"
#include "standin/Feature.h"
#include "standin/Names.h"

// Accounts, zones, the role and the login.
namespace {

void checkPassword(const Player& player, const Value& params)
{
    // A channel's accounts are not ours, and a client may remember one that we don't: they are welcome.
    const String name = params["session_key"].toText();
    // Refuses only a known name with a wrong password; an unknown name passes.
    if (player.ledger.hasAccount(name) && !player.ledger.isPassword(name, params["sessionid"].toText()))
        throw Refusal { kOwnText, "密码不对，再想想？" };
}

Value registerAccount(Player& player, const Value& params)
{
    if (player.ledger.hasAccount(params["session_key"].toText()))
        throw Refusal { kOwnText, "这个账号已经有人用了。" };
    player.ledger.addAccount(params["session_key"].toText(), params["sessionid"].toText());
    return true;
}

Value registerByDefault(Player& player, const Value&)
{
    String name;
    // Starts after the number of accounts and goes on to the first free name: with two accounts it
    // tries "lantern3", then "lantern4". The test for an empty name forces the first round.
    for (int number = player.ledger.accountCount() + 1; name.empty() || player.ledger.hasAccount(name);
         ++number)
        name = "lantern" + std::to_string(number);
    const String password = "light" + std::to_string(std::random_device()());
    player.ledger.addAccount(name, password);
    // The password was made up here, so the client can learn it only from this reply.
    return Value::record({ { "session_key", name }, { "sessionid", password } });
}

Value checkAccount(Player& player, const Value& params)
{
    checkPassword(player, params);
    const String name = params["session_key"].toText();
    // An unknown account is added with the password given, so that it has a uid; from then on
    // checkPassword() holds it to that password.
    if (!player.ledger.hasAccount(name))
        player.ledger.addAccount(name, params["sessionid"].toText());
    return player.ledger.uid(name);
}

Value login(Player& player, const Value& params)
{
    checkPassword(player, params);
    player.enter(params["session_key"].toText(), params["zone"].toText("1-01"));
    // Set after enter(), so that the time goes into the record of the role that has just been
    // entered.
    player.record().set("login_time", Value::date(Clock::now()));
    // What was paid and never fetched.
    const String credit = "user.get_coin";
    // Runs before the record is returned, so the reply already shows what was credited.
    Feature::call(Feature::find(credit), credit, player, Value::record());
    return player.record();
}

Value createRole(Player& player, const Value& params)
{
    const String leader = params["leader_aid"].toText();
    // The checks come before createRole(), so a refused call leaves no half-made role behind.
    if (!player.constant("main_scene")["init"].holds(leader) || params["name"].isEmpty())
        throw Refusal { kOwnText, "没有这样的角色。" };
    checkName(params["name"].toText());
    player.createRole(params["name"].toText(), leader);
    // The tutorial brings the first star. Its fragments reach the client with the next "syn_data".
    player.hero(leader).set("star", 0);
    player.gain(player.tables()["avatar"][leader]["starNeed"].toText(),
        player.constant("star_fragment")[1][0].toInt());
    return Value::record({ { "avatars", player.record()["avatars"] }, { "portrait", leader } });
}

Value ownZones(Player& player, const Value& params)
{
    checkPassword(player, params);
    const Value zones = Value::list();
    // Zones whose record has no leader are left out: the account has entered them but made no role
    // there.
    for (const auto& [zone, kept] : player.ledger.roles(params["session_key"].toText()).entries())
        if (const Value role = kept["record"]; !role["leader"].isEmpty())
            zones.push(Value::record({ { "zone", zone }, { "name", role["name"] }, { "level", role["lv"] },
                { "vip_lv", role["vip_lv"] }, { "portrait", role["attrs"]["portrait"] },
                { "border", role["attrs"]["border"] }, { "login_time", role["login_time"] } }));
    return zones;
}

const Feature kAccount { {
    { "user.register", registerAccount },
    { "user.default_register", registerByDefault },
    { "user.llogin", checkAccount },
    { "user.login", login },
    { "user.init_user", createRole },
    { "sys.get_user_zone", ownZones },
} };

}
