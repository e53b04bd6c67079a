/*
 * Starts the service with the game's name, asks for the login once the start is reported, and
 * translates later reports into login, payment and logout. A logout, or leaving the login screen,
 * takes the player out of the game and asks for the login again.
 */
#include "game/pf/EX_OSKEL.h"

#include "game/base/Shorthand.h"
#include "game/pf/PlatformFactory.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/value/ClassRegistry.h"

namespace {

const bool kIsRegistered = registerClass<EX_OSKEL>("EX_OSKEL");

}

EX_OSKEL::EX_OSKEL()
    : SdkChannel(PlatformFactory::PF_OSKEL)
{
}

void EX_OSKEL::init()
{
    if (connect())
        sdk("init", { setting("app_id"), setting("app_key"), "Oskel", gameModel().name, "false", "1" });
}

void EX_OSKEL::askLogin() { sdk("login", { true }); }

void EX_OSKEL::heard(const String& code, const String& level)
{
    const Value notice = recordIn(level);
    // The result and the screen name are each read under their own code alone, so a like-named
    // field in another report matches no branch.
    const Value result = code == "onCallback" ? recordIn(notice["result"]) : Value();
    const String key = result["callback_key"].toText();
    const String screenLeft = code == "KeybackCall" ? notice["KeybackCall"].toText() : String();
    if (code == "init") {
        isInit = true;
        askLogin();
    } else if (key == "key_login") {
        acceptLogin(result["uid"], result["sid"]);
    } else if (key == "key_pay") {
        answer(SUCCESS);
    } else if (screenLeft == "gamePay") {
        answer(CANCEL);
    } else if (key == "key_logout" || screenLeft == "Login") {
        exitGame();
        askLogin();
    }
}
