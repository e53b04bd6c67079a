/*
 * Starts the service and answers the game from what it reports. The login is asked for once the
 * start is reported, and the game is called back right after, without waiting for the uid. exitFun
 * merely requests a logout; the program ends when the service reports one.
 */
#include "game/pf/EX_KVD.h"

#include "game/pf/PlatformFactory.h"
#include "platform/value/ClassRegistry.h"

namespace {

const bool kIsRegistered = registerClass<EX_KVD>("EX_KVD");

}

EX_KVD::EX_KVD()
    : SdkChannel(PlatformFactory::PF_KVD)
{
}

void EX_KVD::init()
{
    if (!connect())
        return;
    isLogin = false;
    sdk("init", { setting("game_id") });
}

void EX_KVD::exitFun(const Value& texts)
{
    exitData = texts;
    sdk("logout");
}

void EX_KVD::setData(const Value& role)
{
    // Just these two kinds of role data reach the service; others are dropped.
    if (role[kRoleKind] == kRoleEntered)
        sdk("enterGame", { kServer });
    else if (role[kRoleKind] == kRoleCreated)
        sdk("createRole", { kServer });
}

void EX_KVD::heard(const String& code, const String& level)
{
    if (isConstant(code, "FUN_KVD_INIT")) {
        isInit = true;
        askLogin();
        callBack();
    } else if (isConstant(code, "FUN_KVD_LOGIN")) {
        const Value uid = recordIn(level)["uid"];
        acceptLogin(uid, uid); // The game server wants it twice.
    } else if (isConstant(code, "FUN_KVD_PAY")) {
        answer(SUCCESS);
    } else if (code == "pay_leavePlatform") {
        answer(CANCEL);
    } else if (isConstant(code, "FUN_KVD_LOGINOUT")) {
        enterExit();
    }
}
