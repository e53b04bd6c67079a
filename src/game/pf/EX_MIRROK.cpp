/*
 * Links the game to a service whose login runs beside the game. Once the start is reported,
 * askLogin requests the login and calls the game back in the same step. A complete login report
 * sets m_code, which setData and pay then put at the head of what they send, so both depend on a
 * login having been stored.
 */
#include "game/pf/EX_MIRROK.h"

#include "game/pf/PlatformFactory.h"
#include "platform/value/ClassRegistry.h"

namespace {

const bool kIsRegistered = registerClass<EX_MIRROK>("EX_MIRROK");

constexpr int kKeysPlace = 3; // In the list of a purchase.

}

EX_MIRROK::EX_MIRROK()
    : SdkChannel(PlatformFactory::PF_MIRROK)
{
}

void EX_MIRROK::init()
{
    if (!connect())
        return;
    isLogin = false;
    sdk("init", { setting("app_id") });
}

void EX_MIRROK::start() { sdk("pfOnResume"); }

void EX_MIRROK::stop() { sdk("pfOnPause"); }

void EX_MIRROK::exit() { sdk("pfOndestroy"); }

void EX_MIRROK::setData(const Value& role)
{
    if (role[kRoleKind] == kRoleEntered)
        sdk("loginGame", { m_code, role[kRoleZone] });
    else if (role[kRoleKind] == kRoleCreated)
        sdk("roleInfo", { m_code, role[kRoleZone], role[kRoleName], role[kRoleLevel] });
}

void EX_MIRROK::askLogin()
{
    sdk("login");
    callBack();
}

void EX_MIRROK::pay(const Value& list)
{
    // The keys go in before the code, because their places count from the start of the game's own
    // list: [a, b, c, d] becomes [a, b, c, private, public, d] and then [code, a, b, c, private,
    // public, d].
    const Value arguments = list.copyValues();
    arguments.insert(kKeysPlace, setting("private_key"));
    arguments.insert(kKeysPlace + 1, setting("public_key"));
    arguments.insert(0, m_code);
    instance->call("pay", arguments);
}

void EX_MIRROK::heard(const String& code, const String& level)
{
    if (code == "ANEInit" && level == "1") {
        isInit = true;
        askLogin();
    } else if (code == "ANEInit") {
        sdk("init", { setting("app_id") });
    } else if (code == "ANELogin") {
        loginReported(recordIn(level)); // "loginClose" is no record.
    } else if (code == "ANEPay") {
        answer(SUCCESS);
    }
}

void EX_MIRROK::loginReported(const Value& notice)
{
    const Value token = notice["token"], channelId = notice["channelId"], password = notice["password"];
    // The parts are checked before they are joined, so storeLogin never sees a token with a gap. A
    // refused report leaves the code of the previous login in use.
    if (!isPlain(token) || !isPlain(channelId) || !isPlain(password)
        || !storeLogin(notice["code"], token.toText() + "|" + channelId.toText() + "|" + password.toText()))
        return;
    m_code = notice["code"].toText();
    isLogin = true;
}
