/*
 * Talks to an SDK made of native objects: fill sets their fields through setters, and each request
 * names the method that takes its answer. A successful initialization reads which features exist
 * and asks for the login. Login answers also carry account switches. Leaving goes through the
 * SDK's logout, whose answer decides whether the game shows its own dialog.
 */
#include "game/pf/EX_GOLVAR.h"

#include "game/pf/PlatformFactory.h"
#include "platform/value/ClassRegistry.h"

namespace {

const bool kIsRegistered = registerClass<EX_GOLVAR>("EX_GOLVAR");

constexpr int kReady = 100, kLoggedIn = 116, kLoginFailed = 115, kLoginLeft = 105, kPaid = 108,
              kStillPaying = 112;

void fill(const Value& object, std::initializer_list<Value::Field> setters)
{
    // A value that is no native object is passed over, and none of the setters is called.
    if (const auto target = object.as<HostService>())
        for (const auto& [setter, value] : setters)
            target->call(setter, Value::list({ value }));
}

}

EX_GOLVAR::EX_GOLVAR()
    : SdkChannel(PlatformFactory::PF_GOLVAR)
{
}

void EX_GOLVAR::init()
{
    if (!connect())
        return;
    isLogin = false;
    sdk("onCreate");
    // Made once per initialization and filled anew for each purchase, so pay relies on init having
    // run.
    m_payInfo = sdk("createPayInfo");
    const Value info = sdk("createInitInfo");
    fill(info,
        { { "setAppId", setting("app_id") }, { "setSignKey", setting("sign_key") }, { "setDebugMode", 1 },
            { "setPacketid", setting("packet_id") } });
    sdk("initSdk", { info }, { this, &EX_GOLVAR::initAnswered });
}

void EX_GOLVAR::initAnswered(Value result)
{
    if (!isPlain(result["code"]))
        return;
    if (result["code"] != kReady) {
        // Starts over from connect, with new native objects; isInit stays untouched until the
        // ready code comes.
        init();
        return;
    }
    isUserCenter = sdk("isHasPlatform").toBool();
    isChangeId = sdk("isHasSwitchAccount").toBool();
    isInit = true;
    askLogin();
}

void EX_GOLVAR::askLogin() { sdk("login", {}, { this, &EX_GOLVAR::loginAnswered }); }

void EX_GOLVAR::loginAnswered(Value result)
{
    const double code = result["code"].toNumber();
    if (code == kLoggedIn) {
        // A success without a native login object is ignored and does not ask again.
        if (const auto info = result["loginInfo"].as<HostService>())
            acceptLogin(info->call("getOpenid"), info->call("getToken"));
    } else if (code == kLoginFailed || code == kLoginLeft) {
        askLogin();
    } else if (isConstant(result["code"], "SWITCH_ACCOUNT")) {
        exitGame();
        askLogin();
    }
}

void EX_GOLVAR::pay(const Value& list)
{
    fill(m_payInfo,
        { { "setPrice", list[0] }, { "setServerId", list[1] }, { "setProductName", list[2] },
            { "setProductDesc", list[3] }, { "setGoods", list[4] }, { "setCutsomInfo", list[5] } });
    // Every field set above is overwritten by each purchase, since the object is shared between
    // them.
    sdk("pay", { false, m_payInfo }, { this, &EX_GOLVAR::payAnswered });
}

void EX_GOLVAR::payAnswered(Value result)
{
    // Code 112 leaves the purchase open for a later answer. Of the other plain codes, 108 reports
    // it as paid and the rest as not paid.
    if (const Value code = result["code"]; isPlain(code) && code != kStillPaying)
        answerPaid(code == kPaid);
}

void EX_GOLVAR::setData(const Value& role)
{
    const Value report = sdk("createCollectInfo");
    fill(report,
        { { "setDataType", role[0] }, { "setServerid", role[1] }, { "setServername", role[2] },
            { "setRoleid", role[kRoleZone] }, { "setRolename", role[kRoleName] },
            { "setRolelevel", role[kRoleLevel] }, { "setExtend", "" } });
    sdk("collectGameData", { report });
}

void EX_GOLVAR::callUserCenter() { sdk("entryPlatform", { Value() }); }

// The switch comes back as an answer to the login.
void EX_GOLVAR::callChangeId(Callback<void()>) { sdk("switchAccount"); }

void EX_GOLVAR::exitFun(const Value& texts)
{
    // Kept in a member, because the answer to the logout comes in a separate call that needs the
    // texts.
    exitData = texts;
    sdk("logout", {}, { this, &EX_GOLVAR::logoutAnswered });
}

void EX_GOLVAR::logoutAnswered(Value result)
{
    // With LOGOUT_OK the game asks in its own dialog; the other constant leaves without it.
    if (isConstant(result["code"], "LOGOUT_OK"))
        enterExitDialog(exitData);
    else if (isConstant(result["code"], "LOGOUT_BY_THIRD_EXIT_DIALOG"))
        enterExit();
}

void EX_GOLVAR::enterExit()
{
    // The SDK is shut down before the base class takes over the exit.
    sdk("exit");
    sdk("onDestory");
    SdkChannel::enterExit();
}
