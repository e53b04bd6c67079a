/*
 * Forwards the program's comings and goings to the service and logs in once it reports ready. That
 * report also calls the game back, before the token is known.
 */
#include "game/pf/EX_PRAXEL.h"

#include "game/pf/PlatformFactory.h"
#include "platform/value/ClassRegistry.h"

namespace {

const bool kIsRegistered = registerClass<EX_PRAXEL>("EX_PRAXEL");

constexpr std::string_view kReady = "code", kNoLogin = "-10005";

}

EX_PRAXEL::EX_PRAXEL()
    : SdkChannel(PlatformFactory::PF_QZPX)
{
}

void EX_PRAXEL::init()
{
    if (!connect())
        return;
    isLogin = false;
    sdk("init");
}

void EX_PRAXEL::start() { sdk("pfOnResume"); }

void EX_PRAXEL::stop() { sdk("pfOnPause"); }

void EX_PRAXEL::exitFun(const Value&) { sdk("pfLoginout"); }

void EX_PRAXEL::askLogin() { sdk("login", { setting("client_id") }); }

void EX_PRAXEL::heard(const String& code, const String& level)
{
    if (code == kReady) {
        isInit = true;
        askLogin();
        callBack();
    } else if (code == "ANELogin" && level != kNoLogin) {
        // The report is the token itself, so it fills both parts of the login. The code for no
        // login must not get here, or it would be stored as one.
        acceptLogin(level, level);
    } else if (code == "ANEPay") {
        answer(SUCCESS);
    }
}
