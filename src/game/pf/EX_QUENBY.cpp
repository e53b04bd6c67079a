/*
 * Drives a service that reports through one event of type and code, and keeps its floating button
 * in step with the login. The start leads to askLogin, a successful login to takeToken, and that
 * one stores the token and calls the game back. A logout undoes this and begins again with
 * askLogin. Quitting takes two steps: exitFun asks the service, and the program ends when it
 * confirms.
 */
#include "game/pf/EX_QUENBY.h"

#include "game/pf/PlatformFactory.h"
#include "platform/value/ClassRegistry.h"
#include "platform/value/Json.h"

namespace {

const bool kIsRegistered = registerClass<EX_QUENBY>("EX_QUENBY");

constexpr double kButtonY = 70.5; // In the service's own units.

}

EX_QUENBY::EX_QUENBY()
    : SdkChannel(PlatformFactory::PF_QUENBY)
{
}

void EX_QUENBY::init()
{
    if (!connect())
        return;
    isLogin = false;
    // Listening begins before initSDK, so that its report cannot be missed.
    instance->on(kCallback, this, &EX_QUENBY::calledBack);
    const Value logLevel = instance->constant("LOGLEVEL_DEBUG");
    sdk("setLogLevel", { logLevel });
    sdk("setOrientation", { instance->constant("ORIENTATION_PORTRAIT") });
    sdk("setLoginFace", { instance->constant("LOGINFACE_WIDGET") });
    sdk("initSDK", { false, logLevel, setting("game_id"), setting("cp_id"), 0, "", true, true });
}

void EX_QUENBY::start() { showButton(); }

void EX_QUENBY::stop() { sdk("hideFloatButton"); }

void EX_QUENBY::exitFun(const Value& texts)
{
    exitData = texts;
    sdk("exitSDK");
}

void EX_QUENBY::setData(const Value& role)
{
    const bool isEntered = role[kRoleKind] == kRoleEntered;
    // Role data of other kinds is not reported; past this line, not entered means created.
    if (!isEntered && role[kRoleKind] != kRoleCreated)
        return;
    const Value report = Value::record({ { "roleId", role[kRoleUid].toText() },
        { "roleName", role[kRoleName].toText() }, { "serverId", 0 }, { "serverName", "" } });
    sdk("submitExtendData", { isEntered ? "loginGameRole" : "createGameRole", writeJson(report) });
}

void EX_QUENBY::askLogin() { sdk("login", { false, "", Value() }); }

void EX_QUENBY::showButton() { sdk("showFloatButton", { 0, kButtonY, true }); }

void EX_QUENBY::calledBack(Event& event)
{
    const Value type = event.data["type"], code = event.data["code"];
    const bool isFine = isConstant(code, "SUCCESS");
    if (isConstant(type, "CALLBACKTYE_InitSDK") && isFine) {
        isInit = true;
        askLogin();
    } else if (isConstant(type, "CALLBACKTYE_Login")) {
        loginReported(code);
    } else if (isConstant(type, "CALLBACKTYE_Pay")) {
        // Success, leaving and failure settle the purchase. Other codes leave it open for a later
        // report.
        if (isFine || isConstant(code, "PAY_USER_EXIT") || isConstant(code, "FAIL"))
            answerPaid(isFine);
    } else if (isConstant(type, "CALLBACKTYE_Logout")) {
        // Cleared before the new login is asked for, so that a failure of it is retried and its
        // success shows the button again.
        isLogin = false;
        sid.clear();
        exitGame();
        askLogin();
    } else if (isConstant(type, "CALLBACKTYE_ExitSDK") && isConstant(code, "SDK_EXIT")) {
        // The service is released first, since enterExit ends the program.
        sdk("dealloc");
        enterExit();
    }
}

void EX_QUENBY::loginReported(const Value& code)
{
    if (isConstant(code, "SUCCESS"))
        takeToken(sdk("getSid"));
    else if (isConstant(code, "LOGIN_EXITE"))
        exitGame();
    else if (isPlain(code) && !isLogin)
        askLogin();
}

void EX_QUENBY::takeToken(const Value& token)
{
    // A token that cannot be stored leaves the login state as it was, and the game is not called
    // back.
    if (!storeLogin(token, token))
        return;
    sid = token.toText();
    // The exchange shows the button on the change to logged in, not when a login is renewed during
    // a session.
    if (!std::exchange(isLogin, true))
        showButton();
    sdk("createFloatButton");
    callBack();
}
