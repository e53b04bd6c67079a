#include "game/pf/EX_ZOLVE.h"

#include "game/base/Shorthand.h"
#include "game/pf/PlatformFactory.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/app/Clock.h"
#include "platform/app/Loop.h"
#include "platform/value/ClassRegistry.h"
#include "platform/value/Digest.h"
#include "platform/value/Encoding.h"

namespace {

const bool kIsRegistered = registerClass<EX_ZOLVE>("EX_ZOLVE");

constexpr int kOrderId = 0, kCoinName = 1, kCoinText = 2, kFen = 3; // Of the list of a purchase.
constexpr int kAccepted = 200;
constexpr std::string_view kPaid = "9000";
constexpr double kRetryMs = 2000;

}

EX_ZOLVE::EX_ZOLVE()
    : SdkChannel(PlatformFactory::PF_ZOLVE)
{
}

void EX_ZOLVE::init()
{
    if (!connect())
        return;
    isInit = true;
    isLogin = false;
    sdk("initLogin");
    m_payment = findService("pay_service");
    if (!m_payment)
        return;
    m_payment->on(kStatus, this, &EX_ZOLVE::paymentReported);
    m_payment->call("init", Value::list());
}

void EX_ZOLVE::exit() { sdk("pfOndestroy"); }

void EX_ZOLVE::askLogin() { sdk("login", { false }); }

void EX_ZOLVE::heard(const String& code, const String& level)
{
    if (code == "ANELogin") {
        const Value notice = recordIn(level);
        acceptLogin(notice["openid"], notice["authtoken"]);
    } else if (code == "ANEInit" && level == "1") {
        m_retry.cancelAll();
        askLogin();
        callBack();
    } else if (code == "ANEInit") {
        m_retry.cancelAll();
        m_retry.own(Timer::once(kRetryMs, { this, [this] { sdk("initLogin"); } }));
    }
}

void EX_ZOLVE::pay(const Value& list)
{
    if (!m_payment)
        return;
    m_order = list;
    request(setting("order_address"), signedOrder(), { this, &EX_ZOLVE::orderPlaced });
}

Value EX_ZOLVE::signedOrder() const
{
    // The signature takes the fields in the order of their names.
    const Value form = Value::record({
        { "appId", setting("app_id") },
        { "cpId", setting("merchant_id") },
        { "cpOrderNumber", m_order[kOrderId] },
        { "extInfo", "0" },
        { "notifyUrl", gameModel().serverAddress + NOTIFY_URL },
        { "orderAmount", m_order[kFen] },
        { "orderDesc", encodeUri(m_order[kCoinText].toText()) },
        { "orderTime", numberToText(std::floor(Clock::now())) },
        { "orderTitle", encodeUri(m_order[kCoinName].toText()) },
        { "version", "1.0.0" },
    });
    String text;
    for (const auto& [name, value] : form.entries())
        text += name.toText() + "=" + value.toText() + "&";
    form.set("signMethod", "MD5");
    form.set("signature", md5(text + md5(setting("merchant_key"))));
    return form;
}

void EX_ZOLVE::orderPlaced(const String& text)
{
    const Value reply = recordIn(text);
    if (reply["respCode"].toNumber() != kAccepted) {
        answer(CANCEL);
        return;
    }
    const Value arguments = Value::list({ reply["orderNumber"], reply["accessKey"], m_order[kCoinName],
        m_order[kCoinText], m_order[kFen], setting("app_id") });
    for (int place = kFen + 1; place < m_order.size(); ++place) // About the player.
        arguments.push(m_order[place]);
    arguments.push("0");
    arguments.push(false);
    m_payment->call("pay", arguments);
}

void EX_ZOLVE::paymentReported(Event& event)
{
    if (const Value notice = recordIn(event.data["level"]); notice && event.data["code"] == "ANEPay")
        answerPaid(notice["res_code"].toText() == kPaid);
}
