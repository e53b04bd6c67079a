/*
 * Logs in through the service and keeps the user id and token for later purchases. The first login
 * also connects and calls the game back at once; later ones just send the request, and their
 * result arrives through heard.
 */
#include "game/pf/EX_NIMBRA.h"

#include "game/pf/PlatformFactory.h"
#include "platform/value/ClassRegistry.h"

namespace {

const bool kIsRegistered = registerClass<EX_NIMBRA>("EX_NIMBRA");

}

EX_NIMBRA::EX_NIMBRA()
    : SdkChannel(PlatformFactory::PF_QZNIMBRA)
{
}

void EX_NIMBRA::init()
{
    if (connect())
        isLogin = false;
}

void EX_NIMBRA::login(Callback<void()> fun)
{
    call = std::move(fun);
    // The exchange marks the adapter as started and tells whether it was already, so init runs
    // once.
    const bool isFirst = !std::exchange(isInit, true);
    if (isFirst)
        init();
    sdk("login", { setting("app_id"), setting("app_key") });
    if (isFirst)
        callBack();
}

void EX_NIMBRA::exit() { sdk("pfOndestroy"); }

void EX_NIMBRA::pay(const Value& list)
{
    // The service reads arguments by place: a list [a, b] goes out as [token, user id, a, b, logo
    // address].
    const Value arguments = Value::list({ m_token, m_userId });
    for (const Value& item : list.items())
        arguments.push(item);
    arguments.push(setting("logo_address"));
    instance->call("pay", arguments);
}

void EX_NIMBRA::heard(const String& code, const String& level)
{
    const Value notice = recordIn(level);
    if (code == "ANELogin")
        loginReported(variablesIn(notice["userInfo"]));
    else if (code == "ANEPay" && notice)
        answerPaid(notice["status"] == "success");
}

void EX_NIMBRA::loginReported(const Value& user)
{
    // An incomplete report leaves the id and token of the earlier login untouched.
    if (!user.has("nimbra_uid") || !user.has("access_token"))
        return;
    m_userId = user["nimbra_uid"].toText();
    m_token = user["access_token"].toText();
    acceptLogin(m_userId, m_token);
}
