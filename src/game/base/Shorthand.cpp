/*
 * Short free functions that pass on to the managers and models, so that screens need not name
 * them. Alerts are put together from button records, which asFunction and alertButton build for
 * ViewManager.
 */
#include "game/base/Shorthand.h"

#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/manager/EffectManager.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"

ModelGame& gameModel() { return model<ModelGame>(); }

ModelUser& userModel() { return model<ModelUser>(); }

// Reads the table anew on each call, so a configuration loaded later takes effect.
Value systemConstant(std::string_view key) { return gameModel().cfg_SystemSimple[key]; }

String msg(const Value& id, std::initializer_list<Value> arguments)
{
    return Tools::getLanguageStr(id, arguments);
}

void announce(std::string_view event, const Value& data)
{
    DispatchManager::instance().dispatch(event, data);
}

void announceTag(const Value& id, bool isShown)
{
    announce(MainEvent::UPDATE_TAG, Value::record({ { "id", id }, { "tag", isShown } }));
}

void showPanel(std::string_view className, const Value& args)
{
    ViewManager::instance().showPanel(className, { .args = args });
}

void closePanel(std::string_view className) { ViewManager::instance().closePanel(className); }

void toast(const String& text) { EffectManager::instance().showText(text); }

void toast(int message) { toast(msg(message)); }

// The callback moves into the value and lives as long as it does. Arguments are ignored, and the
// result is an empty value.
Value asFunction(Callback<void()> callback)
{
    return Value::function([callback = std::move(callback)](std::span<const Value>) {
        callback();
        return Value();
    });
}

Value alertButton(Callback<void()> onPress, const String& text)
{
    const Value button = Value::record();
    // A key is left out rather than set empty, so a plain button is an empty record.
    if (onPress)
        button.set("fun", asFunction(std::move(onPress)));
    if (!text.empty())
        button.set("text", text);
    return button;
}

void showNotice(const String& text, Callback<void()> onConfirm)
{
    ViewManager::instance().showAlert("", text, Value::list({ alertButton(std::move(onConfirm)) }));
}

void showQuestion(const String& text, Callback<void()> onYes)
{
    // Order matters: the button with the callback has to come first.
    ViewManager::instance().showAlert(
        "", text, Value::list({ alertButton(std::move(onYes)), alertButton() }));
}
