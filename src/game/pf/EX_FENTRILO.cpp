/*
 * Initializes the channel's SDK and turns its notices into login requests, accepted logins and
 * purchase answers.
 */
#include "game/pf/EX_FENTRILO.h"

#include "game/pf/PlatformFactory.h"
#include "platform/value/ClassRegistry.h"

namespace {

const bool kIsRegistered = registerClass<EX_FENTRILO>("EX_FENTRILO");

}

EX_FENTRILO::EX_FENTRILO()
    : SdkChannel(PlatformFactory::PF_FENTRILO)
{
}

void EX_FENTRILO::init()
{
    if (connect())
        sdk("init", { setting("app_id"), setting("app_key") });
}

void EX_FENTRILO::heard(const String& code, const String& level)
{
    if (code == "FtrANEInit") {
        isInit = true;
        askLogin();
    } else if (code == "FtrANEPay") {
        // Neither this notice nor the one for initialization has its contents read.
        answer(SUCCESS);
    } else if (const Value notice = recordIn(level); notice && code == "FtrANELogin") {
        // The user is a record inside the record, so it is read separately.
        const Value user = recordIn(notice["user"]);
        if (notice["type"].toNumber() == 0)
            acceptLogin(user["uid"], user["token"]);
        else
            askLogin();
    }
}
