/*
 * Starts the service and asks for the login in one go, without waiting for a report in between. A
 * payment report answers the purchase by its code alone, while a login report is first read as a
 * record and then judged by its error number.
 */
#include "game/pf/EX_PELLAN.h"

#include "game/pf/PlatformFactory.h"
#include "platform/value/ClassRegistry.h"

namespace {

const bool kIsRegistered = registerClass<EX_PELLAN>("EX_PELLAN");

constexpr int kFailed = -1;

}

EX_PELLAN::EX_PELLAN()
    : SdkChannel(PlatformFactory::PF_PELLAN)
{
}

void EX_PELLAN::init()
{
    isInit = true;
    if (!connect())
        return;
    sdk("callInit");
    askLogin();
}

void EX_PELLAN::askLogin() { sdk("callLogin", { false, true, true, true, true, "", false, false, true }); }

void EX_PELLAN::pay(const Value& list) { instance->call("callPay", list); }

void EX_PELLAN::heard(const String& code, const String& level)
{
    if (code == "pellan7_function_pay")
        answer(SUCCESS);
    else if (const Value notice = recordIn(level); notice && code == "pellan7_function_login")
        loginReported(notice);
}

void EX_PELLAN::loginReported(const Value& notice)
{
    // A missing number counts as 0, so the data decides: with data the token is accepted, without
    // it the login is asked for again, as for -1. Other errors, such as 5, do nothing.
    const double error = notice["errno"].toNumber(0);
    const Value data = notice["data"];
    if (error == kFailed || (error == 0 && data.isNone()))
        askLogin();
    else if (error == 0)
        acceptLogin(data["access_token"], data["access_token"]);
}
