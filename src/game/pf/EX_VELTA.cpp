#include "game/pf/EX_VELTA.h"

#include "game/pf/PlatformFactory.h"
#include "platform/value/ClassRegistry.h"

namespace {

const bool kIsRegistered = registerClass<EX_VELTA>("EX_VELTA");

constexpr int kUserPrefix = 7;
constexpr int kAccount = 0, kProof = 3; // Items of the login text.

}

EX_VELTA::EX_VELTA()
    : SdkChannel(PlatformFactory::PF_VELTA)
{
}

void EX_VELTA::init()
{
    if (!connect())
        return;
    isLogin = false;
    sdk("init", { setting("game_key"), "false", "1", "false" });
}

void EX_VELTA::exit() { sdk("ondestroy"); }

void EX_VELTA::heard(const String& code, const String& level)
{
    const Value notice = recordIn(level);
    const Value user = itemsIn(notice["userInfo"], kUserPrefix);
    if (isConstant(code, "FUN_INIT")) {
        isInit = true;
        askLogin();
        callBack();
    } else if (isConstant(code, "FUN_LOGIN")) {
        if (notice["success"].toText() == "true")
            acceptLogin(user[kAccount], user[kProof]);
        else if (notice["success"].toText() == "false")
            askLogin();
    } else if (isConstant(code, "FUN_PAY") && notice) {
        answerPaid(notice["success"].toText() == "true");
    } else if (code == "ANESwitch" && user.size() > kProof) {
        exitGame();
        isLogin = storeLogin(user[kAccount], user[kProof]);
    } else if (isConstant(code, "FUN_LOGINOUT") && notice["fromUserCenter"].toText() == "true") {
        exitGame();
        askLogin();
    }
}
