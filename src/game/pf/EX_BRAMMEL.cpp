/*
 * Drives the channel's SDK with named commands and reacts to the notices that it sends back. After
 * init, heard takes each notice: a finished initialization asks for the login, and logins and
 * account switches meet in loginReported. Payment notices are passed on as paid or not.
 */
#include "game/pf/EX_BRAMMEL.h"

#include "game/base/Shorthand.h"
#include "game/pf/PlatformFactory.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/value/ClassRegistry.h"

namespace {

const bool kIsRegistered = registerClass<EX_BRAMMEL>("EX_BRAMMEL");

constexpr int kUserPrefix = 10, kFailed = -1;

// Of "name=value", up to a further "="; none without one.
Value valueOf(const Value& item)
{
    // "uid=42=x" gives "42" and "uid=42" gives "42" as well; "uid" alone gives none.
    const std::string_view text = item.textView();
    const size_t sign = text.find('=');
    if (sign == String::npos)
        return {};
    const std::string_view rest = text.substr(sign + 1);
    return rest.substr(0, rest.find('='));
}

}

EX_BRAMMEL::EX_BRAMMEL()
    : SdkChannel(PlatformFactory::PF_BRAMMEL)
{
}

void EX_BRAMMEL::init()
{
    if (!connect())
        return;
    isLogin = false;
    sdk("init", { "false", setting("game_id"), setting("app_key"), gameModel().name });
}

void EX_BRAMMEL::start() { sdk("onResumefloat"); }

void EX_BRAMMEL::stop() { sdk("onPausefloat"); }

void EX_BRAMMEL::exit()
{
    sdk("ondestroy");
    sdk("callBack");
}

void EX_BRAMMEL::heard(const String& code, const String& level)
{
    const Value notice = recordIn(level);
    if (isConstant(code, "FUN_INIT")) {
        isInit = true;
        askLogin();
        sdk("float");
        // Called before the login has been answered; loginReported calls it again after a stored
        // login.
        callBack();
    } else if (isConstant(code, "FUN_LOGIN")) {
        loginReported(notice);
    } else if (isConstant(code, "FUN_PAY") && notice) {
        // An order number is what marks the purchase as paid.
        answerPaid(!notice["orderId"].toText().empty());
    } else if (code == "FloatMenus witchSuccess" && isReadable(notice)) {
        // isReadable is tested first, so a success without an account does not end the running
        // game.
        exitGame();
        loginReported(notice);
    } else if (isConstant(code, "FUN_FLOAT")) {
        sdk("float");
        sdk("onResumefloat");
    } else if (isConstant(code, "FUN_LOGINOUT")) {
        enterExit();
    }
}

// A success has to name the account.
bool EX_BRAMMEL::isReadable(const Value& notice)
{
    const Value user = itemsIn(notice["userInfo"], kUserPrefix);
    // Any code but 0 passes without user data, as loginReported does not store an account for it.
    return notice && (notice["code"].toNumber() != 0 || (valueOf(user[0]) && valueOf(user[1])));
}

void EX_BRAMMEL::loginReported(const Value& notice)
{
    const double result = notice["code"].toNumber();
    const Value user = itemsIn(notice["userInfo"], kUserPrefix);
    if (result == kFailed) {
        askLogin();
    } else if (result == 0 && storeLogin(valueOf(user[0]), valueOf(user[1]))) {
        // The command is sent only if isLogin was still false, so a repeated login does not send
        // it again.
        if (!std::exchange(isLogin, true))
            sdk("onResumefloat");
        callBack();
    }
}
