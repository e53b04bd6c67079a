#include "game/pf/EX_TBN.h"

#include "game/pf/PlatformFactory.h"
#include "platform/value/ClassRegistry.h"

namespace {

const bool kIsRegistered = registerClass<EX_TBN>("EX_TBN");

}

EX_TBN::EX_TBN()
    : SdkChannel(PlatformFactory::PF_TBN)
{
}

void EX_TBN::init()
{
    if (!connect())
        return;
    isLogin = false;
    sdk("init", { "0", "1" });
}

void EX_TBN::exit()
{
    sdk("loginout");
    sdk("onDestroy");
    isLogin = false;
}

void EX_TBN::heard(const String& code, const String& level)
{
    if (isConstant(code, "FUN_INIT")) {
        isInit = true;
        askLogin();
        callBack();
    } else if (isConstant(code, "FUN_PAY")) {
        answer(SUCCESS);
    } else if (const Value notice = recordIn(level); notice && isConstant(code, "FUN_LOGIN")) {
        if (notice["msg"].isNone())
            askLogin();
        else
            acceptLogin(notice["msg"], notice["msg"]);
    }
}
