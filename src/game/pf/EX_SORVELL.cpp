#include "game/pf/EX_SORVELL.h"

#include "game/pf/PlatformFactory.h"
#include "platform/value/ClassRegistry.h"

namespace {

const bool kIsRegistered = registerClass<EX_SORVELL>("EX_SORVELL");

}

EX_SORVELL::EX_SORVELL()
    : SdkChannel(PlatformFactory::PF_SORVELX)
{
}

void EX_SORVELL::init()
{
    if (connect())
        sdk("init", { setting("app_id"), setting("merchant_id"), setting("init_key") });
}

void EX_SORVELL::exit() { sdk("ondestroy"); }

void EX_SORVELL::askLogin() { sdk("login", { setting("app_id") }); }

// The list leaves three places empty for the settings.
void EX_SORVELL::pay(const Value& list)
{
    sdk("pay",
        { list[0], setting("merchant_id"), setting("app_id"), list[3], list[4], list[5], list[6],
            setting("pay_key") });
}

void EX_SORVELL::heard(const String& code, const String& level)
{
    if (code == "fun_id_init") {
        isInit = true;
        askLogin();
    } else if (const Value notice = recordIn(level); notice && code == "fun_id_login") {
        loginReported(notice["user"]);
    } else if (code == "fun_id_pay") {
        answer(SUCCESS);
    } else if (code == "Loginout" && level == "changeUserLogin") {
        exitGame();
        askLogin();
    }
}

void EX_SORVELL::loginReported(const Value& text)
{
    const Value user = variablesIn(text);
    if (user["loginStatus"].toInt() != 1) {
        askLogin();
    } else if (storeLogin(user["userID"], text)) {
        callBack();
        sdk("showSmallWindow");
    }
}
