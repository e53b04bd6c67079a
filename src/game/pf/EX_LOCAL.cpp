/*
 * Answers the game without a channel: a login calls back as soon as init has run, a purchase
 * succeeds with the id it was given, and finish runs the callback that the purchase left in
 * comCall. Derived adapters replace such steps but share the callback fields, the settings read at
 * construction and the way out, which leads from exitFun through the dialog to enterExit.
 */
#include "game/pf/EX_LOCAL.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/pf/PlatformFactory.h"
#include "game/utils/ConfigFile.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/app/Application.h"
#include "platform/app/Log.h"
#include "platform/file/Files.h"
#include "platform/native/Alert.h"
#include "platform/net/Http.h"
#include "platform/value/ClassRegistry.h"

namespace {

const bool kIsRegistered = registerClass<EX_LOCAL>("EX_LOCAL");

Value readSettings()
{
    // A build without the file gets an empty value, not a failure.
    const auto file = Files::readText("app:/channel.xml");
    return file ? readConfigFile(*file) : Value();
}

}

EX_LOCAL::EX_LOCAL()
    : EX_LOCAL(PlatformFactory::PF_LOCAL)
{
}

EX_LOCAL::EX_LOCAL(std::string_view channel)
    : m_channel(channel)
    , m_settings(readSettings())
{
}

String EX_LOCAL::setting(std::string_view name) const { return m_settings[name].toText(); }

Ref<HostService> EX_LOCAL::findService(std::string_view nameSetting) const
{
    const auto service = HostService::find(m_settings[nameSetting].toText(m_channel));
    if (!service)
        logLine("channel", "this build lacks a service of " + m_channel);
    return service;
}

void EX_LOCAL::init() { isChangeId = true; }

void EX_LOCAL::buy(const Value& id, PayCall fun, Callback<void()> com)
{
    // Both callbacks are stored before the answer, since its receiver may call finish at once, and
    // that runs comCall.
    payCall = fun;
    comCall = std::move(com);
    fun(String(SUCCESS), id);
}

void EX_LOCAL::finish(const Value&) { comCall(); }

void EX_LOCAL::login(Callback<void()> fun)
{
    init();
    fun();
}

Value EX_LOCAL::getConfig(const String&)
{
    const ModelGame* const game = findModel<ModelGame>();
    return Value::record({ { "pf", m_channel }, { "language", game ? game->language : String() } });
}

void EX_LOCAL::exitFun(const Value& texts)
{
    exitData = texts;
    enterExitDialog(texts);
}

void EX_LOCAL::enterExit()
{
    // The hook comes before quitting, so that a derived adapter can still send its service a last
    // call.
    exit();
    Application::instance().quit();
}

void EX_LOCAL::enterExitDialog(const Value& texts)
{
    // The refusing button has an empty callback: it leaves the game running.
    Alert::show(texts["title"].toText(), texts["content"].toText(),
        { { texts["noStr"].toText(), {} }, { texts["okStr"].toText(), { this, &EX_LOCAL::enterExit } } });
}

void EX_LOCAL::exitGame() { announce(MainEvent::EXIT_GAME); }

void EX_LOCAL::callChangeId(Callback<void()> fun) { fun(); }

void EX_LOCAL::request(const String& url, const Value& params, Callback<void(const String&)> fun)
{
    httpCall = std::move(fun);
    // The captured reference keeps the adapter alive until the reply comes. A failed request calls
    // nothing back.
    httpPostForm(url, params, [adapter = Ref(this)](HttpReply& reply) {
        if (reply.isOk)
            adapter->httpCall(String(reply.text()));
    });
}
