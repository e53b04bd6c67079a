#include "game/pf/EX_TESSIN.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/pf/PlatformFactory.h"
#include "platform/value/ClassRegistry.h"

namespace {

const bool kIsRegistered = registerClass<EX_TESSIN>("EX_TESSIN");

constexpr int kLoggedIn = 1, kPaid = 6; // Event codes

}

EX_TESSIN::EX_TESSIN()
    : SdkChannel(PlatformFactory::PF_TESSIN)
{
}

void EX_TESSIN::init()
{
    if (!connect())
        return;
    isLogin = false;
    sdk("init",
        { setting("merchant_id"), setting("app_id"), setting("app_key"), setting("game_id"),
            setting("public_key"), "1" });
}

void EX_TESSIN::start() { sdk("float"); }

void EX_TESSIN::stop() { sdk("pfOnPause"); }

void EX_TESSIN::exit()
{
    const ModelUser* const user = findModel<ModelUser>(); // There is none before the game stands.
    sdk("callBack", { user ? user->name : String(), user ? user->lv : 0 });
}

void EX_TESSIN::pay(const Value& list)
{
    const Value yuan = list[1], orderId = list[2];
    sdk("setParam", { list[0], userModel().name, orderId, "", "" });
    sdk("pay", { list[0], yuan });
}

void EX_TESSIN::heard(const String& code, const String& level)
{
    const Value notice = recordIn(level);
    if (isConstant(code, "FUN_INIT")) {
        isInit = true;
        askLogin();
        callBack();
    } else if (isConstant(code, "FUN_LOGIN") && notice) {
        loginReported(notice);
    } else if (isConstant(code, "FUN_PAY") && notice) {
        answerPaid(notice["eventCode"].toNumber() == kPaid);
    } else if (code == "sdkcallback") {
        answer(CANCEL);
    } else if (isConstant(code, "FUN_LOGINOUT")) {
        enterExit();
    } else if (isConstant(code, "FUN_GAMECENTER")) {
        sdk("gameCenter");
    }
}

void EX_TESSIN::loginReported(const Value& notice)
{
    if (notice["eventCode"].toNumber() != kLoggedIn) {
        askLogin();
    } else if (storeLogin(notice["username"], notice["UnixTime"])) {
        if (!std::exchange(isLogin, true))
            sdk("float");
        callBack();
    }
}
