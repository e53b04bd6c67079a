#include "platform/app/Clock.h"
#include "standin/Feature.h"

// Accounts, zones, the role and the login.
namespace {

constexpr int kOwnText = 10000;

void checkPassword(const Player& player, const Value& params)
{
    // The stand-in forgets all accounts when it ends, the client does not; so an unknown one is welcome.
    const auto known = player.accounts.find(params["session_key"].toText());
    if (known != player.accounts.end() && known->second != params["sessionid"].toText())
        throw Refusal { kOwnText, "密码不对，再想想？" };
}

Value registerAccount(Player& player, const Value& params)
{
    if (!player.accounts.emplace(params["session_key"].toText(), params["sessionid"].toText()).second)
        throw Refusal { kOwnText, "这个账号已经有人用了。" };
    return true;
}

Value registerByDefault(Player& player, const Value&)
{
    const String name = "lantern" + std::to_string(player.accounts.size() + 1);
    const String password = "light" + numberToText(Clock::now());
    player.accounts.emplace(name, password);
    return Value::record({ { "session_key", name }, { "sessionid", password } });
}

Value checkAccount(Player& player, const Value& params)
{
    checkPassword(player, params);
    return player.record()["uid"];
}

Value login(Player& player, const Value& params)
{
    checkPassword(player, params);
    const String account = params["session_key"].toText();
    const String zone = params["zone"].toText("1-01");
    if (player.record()["session_key"] != account || player.record()["zone"] != zone)
        player.begin(account, zone);
    player.record().set("login_time", Value::date(Clock::now()));
    return player.record();
}

Value createRole(Player& player, const Value& params)
{
    const String leader = params["leader_aid"].toText();
    if (!player.constant("main_scene")["init"].holds(leader) || params["name"].isEmpty())
        throw Refusal { kOwnText, "没有这样的角色。" };
    player.createRole(params["name"].toText(), leader);
    return Value::record({ { "avatars", player.record()["avatars"] }, { "portrait", leader } });
}

Value ownZones(Player& player, const Value&)
{
    const Value& role = player.record();
    if (role["leader"].isEmpty())
        return Value::list();
    return Value::list({ Value::record({ { "zone", role["zone"] }, { "name", role["name"] },
        { "level", role["lv"] }, { "vip_lv", role["vip_lv"] }, { "portrait", role["attrs"]["portrait"] },
        { "border", role["attrs"]["border"] }, { "login_time", role["login_time"] } }) });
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
