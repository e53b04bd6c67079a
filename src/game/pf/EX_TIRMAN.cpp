#include "game/pf/EX_TIRMAN.h"

#include "game/pf/PlatformFactory.h"
#include "platform/value/ClassRegistry.h"

namespace {

const bool kIsRegistered = registerClass<EX_TIRMAN>("EX_TIRMAN");

}

EX_TIRMAN::EX_TIRMAN()
    : SdkChannel(PlatformFactory::PF_TIRMAN)
{
}

void EX_TIRMAN::init()
{
    if (connect())
        sdk("init", { setting("merchant_id"), setting("app_id"), setting("app_key"), "1", "true" });
}

void EX_TIRMAN::start() { sdk("pfOnResume"); }

void EX_TIRMAN::stop() { sdk("pfOnPause"); }

void EX_TIRMAN::exit() { sdk("pfOndestroy"); }

void EX_TIRMAN::askLogin()
{
    sdk("pfOnPause");
    sdk("pfOnResume");
    sdk("login");
}

void EX_TIRMAN::pay(const Value& list)
{
    sdk("pfOnResume");
    instance->call("pay", list);
}

void EX_TIRMAN::heard(const String& code, const String& level)
{
    if (code == "ANEInit") {
        isInit = true;
        askLogin();
    } else if (code == "ANELogin") {
        if (level.find('{') == String::npos)
            askLogin();
        else if (const Value notice = recordIn(level); !notice["token"].toText().empty())
            acceptLogin(notice["memberId"], notice["token"]);
    } else if (code == "ANEPay") {
        answer(SUCCESS);
    } else if (code == "ANELoginOut") {
        exitGame();
        askLogin();
    }
}
