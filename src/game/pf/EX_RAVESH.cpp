#include "game/pf/EX_RAVESH.h"

#include "game/pf/PlatformFactory.h"
#include "platform/value/ClassRegistry.h"

namespace {

const bool kIsRegistered = registerClass<EX_RAVESH>("EX_RAVESH");

}

EX_RAVESH::EX_RAVESH()
    : SdkChannel(PlatformFactory::PF_RAVESH)
{
}

void EX_RAVESH::init()
{
    if (connect())
        sdk("init");
}

void EX_RAVESH::exitFun(const Value& texts)
{
    exitData = texts;
    sdk("closeFloat");
}

void EX_RAVESH::heard(const String& code, const String& level)
{
    if (code == "ANEInit") {
        isInit = true;
        askLogin();
    } else if (code == "ANELogin") {
        const Value notice = recordIn(level);
        acceptLogin(notice["userName"], notice["session"]);
    } else if (code == "ANEPay") {
        answer(SUCCESS);
    } else if (code == "loginout") {
        exitGame();
        askLogin();
    } else if (code == "exit_app") {
        enterExit();
    }
}
