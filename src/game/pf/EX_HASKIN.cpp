/*
 * Passes logins, purchases and the wish to quit to the channel's service, and turns the reports
 * that reach heard into answers. A start reported with "1" asks for the login and lets the game go
 * on at once; the token comes later and serves as both parts of the login.
 */
#include "game/pf/EX_HASKIN.h"

#include "game/pf/PlatformFactory.h"
#include "platform/value/ClassRegistry.h"

namespace {

const bool kIsRegistered = registerClass<EX_HASKIN>("EX_HASKIN");

constexpr int kPaid = 1001, kGivenUp = 1003;
constexpr int kProductNumber = 2; // In the list of a purchase.

}

EX_HASKIN::EX_HASKIN()
    : SdkChannel(PlatformFactory::PF_HASKIN)
{
}

void EX_HASKIN::init()
{
    isInit = true;
    if (!connect())
        return;
    isLogin = false;
    sdk("init", { setting("app_id") });
}

void EX_HASKIN::exitFun(const Value& texts)
{
    exitData = texts;
    sdk("doQueit");
}

void EX_HASKIN::askLogin() { sdk("login", { setting("app_id") }); }

void EX_HASKIN::pay(const Value& list)
{
    // The number is converted on a copy and before the two inserts, which move it from place 2 to
    // 4: [a, b, "7"] goes out as [app_id, pay_key, a, b, 7].
    const Value arguments = list.copyValues();
    arguments.set(kProductNumber, list[kProductNumber].toInt());
    arguments.insert(0, setting("app_id"));
    arguments.insert(1, setting("pay_key"));
    instance->call("pay", arguments);
}

void EX_HASKIN::heard(const String& code, const String& level)
{
    if (code == "Haskin_init" && level == "1") {
        sdk("login");
        callBack();
    } else if (code == "Haskin_init") {
        init();
    } else if (code == "Haskin_login") {
        acceptLogin(level, level);
    } else if (code == "Haskin_pay") {
        // Other result codes leave the purchase unanswered.
        if (const double result = recordIn(level)["resultCode"].toNumber();
            result == kPaid || result == kGivenUp)
            answerPaid(result == kPaid);
    } else if (code == "exit_app") {
        enterExit();
    }
}
