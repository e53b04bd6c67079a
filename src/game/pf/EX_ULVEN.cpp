#include "game/pf/EX_ULVEN.h"

#include "game/pf/PlatformFactory.h"
#include "platform/value/ClassRegistry.h"

namespace {

const bool kIsRegistered = registerClass<EX_ULVEN>("EX_ULVEN");

}

EX_ULVEN::EX_ULVEN()
    : SdkChannel(PlatformFactory::PF_QZULVEN)
{
}

void EX_ULVEN::init()
{
    if (!connect())
        return;
    isLogin = false;
    sdk("init", { setting("app_key"), setting("app_secret"), "false", "false", "true" });
    sdk("onresume");
}

void EX_ULVEN::start() { sdk("onresume"); }

void EX_ULVEN::stop() { sdk("onpause"); }

void EX_ULVEN::pay(const Value& list) { instance->call("payQuota", list); }

void EX_ULVEN::heard(const String& code, const String& level)
{
    if (code == "ulven_init") {
        mID.clear();
        isInit = true;
        askLogin();
        callBack();
    } else if (code == "LOGIN_ULVEN_SUCESS") {
        loginReported(level);
    } else if (code == "LOGIN_ULVEN_TOKEN") {
        storeLogin(level, level);
    } else if (code == "paySuccess" || code == "payFail") {
        answerPaid(code == "paySuccess");
    } else if (code == "onResumeSuccess") {
        sdk("getUserInfo");
    } else if (code == "GetUserInfoSuccess") {
        isLogin = false;
        exitGame();
    }
}

void EX_ULVEN::loginReported(const String& text)
{
    const size_t divider = text.find(';');
    if (divider == String::npos)
        return;
    mID = text.substr(0, divider);
    mToken = text.substr(divider + 1);
    acceptLogin(mID, mToken);
}
