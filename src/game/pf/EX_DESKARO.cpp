/*
 * Connects the game to an SDK that reports through heard. Initialization leads to a login request,
 * and a failed login to another one. When the session ends or the account changes, the game is
 * left and a new login follows, with m_isChanging carrying that fact to its answer.
 */
#include "game/pf/EX_DESKARO.h"

#include "game/pf/PlatformFactory.h"
#include "platform/app/Loop.h"
#include "platform/value/ClassRegistry.h"

namespace {

const bool kIsRegistered = registerClass<EX_DESKARO>("EX_DESKARO");

constexpr std::string_view kLoginInvalid = "huihuaxiaoxi";
constexpr double kPauseDelayMs = 1000;

}

EX_DESKARO::EX_DESKARO()
    : SdkChannel(PlatformFactory::PF_DESKARO)
{
}

void EX_DESKARO::init()
{
    if (!connect())
        return;
    sdk("init", { setting("app_id"), setting("app_key"), "0" });
    sdk("mActivity");
}

void EX_DESKARO::start() { sdk("pfOnResume"); }

// Returns at once; the two pause commands go out 1000 ms later, from a timer that m_pauses owns.
void EX_DESKARO::stop() { m_pauses.own(Timer::once(kPauseDelayMs, { this, &EX_DESKARO::pause })); }

void EX_DESKARO::pause()
{
    sdk("pfOnPause");
    sdk("pfonStop");
}

void EX_DESKARO::pay(const Value& list) { instance->call("pay_quota", list); }

void EX_DESKARO::heard(const String& code, const String& level)
{
    const Value notice = recordIn(level);
    if (!notice)
        return;
    const bool isFine = notice["resultCode"].toNumber() == 0;
    if (code == "fun_id_init" && isFine) {
        isInit = true;
        askLogin();
    } else if (code == "fun_id_init") {
        sdk("mActivity");
    } else if (code == "fun_id_login") {
        // The flag is cleared only by a login that was stored, and that login skips callBack.
        if (!isFine)
            askLogin();
        else if (storeLogin(notice["UID"], notice["AccessToken"]) && !std::exchange(m_isChanging, false))
            callBack();
    } else if (code == "fun_id_pay") {
        answer(SUCCESS);
    } else if (code == kLoginInvalid || (code == "fun_id_changeAccount" && isFine)) {
        // Set before the login is requested, so that its answer is already taken as a change.
        m_isChanging = true;
        exitGame();
        sdk("SessionInvalidListener");
        askLogin();
    }
}
