#include "game/pf/EX_LOCAL.h"

#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/manager/ModelManager.h"
#include "game/pf/PlatformFactory.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/app/Application.h"
#include "platform/native/Alert.h"
#include "platform/net/Http.h"

namespace {

const bool isRegistered = registerChannel<EX_LOCAL>("local");

}

void EX_LOCAL::init() { isChangeId = true; }

void EX_LOCAL::buy(const Value& id, const PayCall& fun, const Callback<void()>& com)
{
    payCall = fun;
    comCall = com;
    fun(SUCCESS, id);
}

void EX_LOCAL::finish(const String&) { comCall(); }

void EX_LOCAL::login(const Callback<void()>& fun)
{
    init();
    fun();
}

Value EX_LOCAL::getConfig(const String&)
{
    const auto game = ModelManager::instance().getModel<ModelGame>();
    return Value::record({ { "pf", "local" }, { "language", game->language } });
}

void EX_LOCAL::exitFun(const Value& texts)
{
    exitData = texts;
    enterExitDialog(texts);
}

void EX_LOCAL::enterExit()
{
    exit();
    Application::instance().quit();
}

void EX_LOCAL::enterExitDialog(const Value& texts)
{
    Alert::show(texts["title"].toText(), texts["content"].toText(),
        { { texts["noStr"].toText(), {} }, { texts["okStr"].toText(), { this, &EX_LOCAL::enterExit } } });
}

void EX_LOCAL::exitGame() { DispatchManager::instance().dispatch(MainEvent::EXIT_GAME); }

void EX_LOCAL::callChangeId(const Callback<void()>& fun) { fun(); }

void EX_LOCAL::request(const String& url, const Value& params, const Callback<void(const String&)>& fun)
{
    httpCall = fun;
    httpPostForm(url, params, [self = Ref<EX_LOCAL>(this)](HttpReply& reply) {
        if (reply.isOk)
            self->httpCall(String(reply.text()));
    });
}
