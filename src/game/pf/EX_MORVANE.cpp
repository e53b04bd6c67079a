/*
 * Asks for the login as soon as the service is connected and sorts its reports by code. Zero in
 * the notice means success: a login is then accepted, while any other number asks for it again.
 */
#include "game/pf/EX_MORVANE.h"

#include "game/pf/PlatformFactory.h"
#include "platform/value/ClassRegistry.h"

namespace {

const bool kIsRegistered = registerClass<EX_MORVANE>("EX_MORVANE");

}

EX_MORVANE::EX_MORVANE()
    : SdkChannel(PlatformFactory::PF_MORVANE)
{
}

void EX_MORVANE::init()
{
    isInit = true;
    if (connect())
        askLogin();
}

void EX_MORVANE::askLogin() { sdk("login", { setting("app_id"), setting("app_key") }); }

void EX_MORVANE::pay(const Value& list) { instance->call("payOne", list); }

void EX_MORVANE::heard(const String& code, const String& level)
{
    const Value notice = recordIn(level);
    // A report without a usable code stops here, so it neither answers a purchase nor starts
    // another login.
    if (!isPlain(notice["code"]))
        return;
    const bool isFine = notice["code"].toNumber() == 0;
    if (code == "pay")
        answerPaid(isFine);
    else if (isFine)
        acceptLogin(notice["uid"], notice["session"]);
    else
        askLogin();
}
