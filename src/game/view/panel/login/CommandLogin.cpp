/*
 * Carries the login panel's requests to the server and stores the account that comes of them.
 * viewMessage takes the panel's actions and either fills the fields from the store or sends a
 * request; serverMessage handles the reply under the same action name. remember has to run before
 * finish, because finish flushes the store and then closes the panel.
 */
#include "game/view/panel/login/CommandLogin.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/manager/ViewManager.h"
#include "game/utils/LocalStore.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/login/PanelLogin.h"
#include "game/view/panel/login/ServerLogin.h"
#include "platform/store/Store.h"

namespace {

constexpr int kMissingText = 10001, kRegisteredText = 20012, kLoggedInText = 20013, kNotKeptText = 20014;

Value channel() { return gameModel().pf; }

}

void CommandLogin::viewMessage(const String& action, const Value&)
{
    if (action == "check_Id")
        fillIn();
    else if (action == "llogin")
        login();
    else if (action == "register")
        server<ServerLogin>()->send_Register(action, account());
    else if (action == "noname")
        server<ServerLogin>()->send_NoName(action, Value::record({ { "pf", channel() } }));
}

void CommandLogin::fillIn()
{
    const String id = LocalStore::getString(LocalStore::LOGIN_ID, false);
    const String password = LocalStore::getString(LocalStore::LOGIN_PWD, false);
    const auto panel = view<PanelLogin>();
    // Id and password are filled in together or not at all.
    if (!panel || id.empty() || password.empty())
        return;
    panel->set_Id(id);
    panel->set_Pwd(password);
}

void CommandLogin::login()
{
    const Value wanted = account();
    // Empty fields are answered here without asking the server.
    if (wanted["session_key"].isEmpty() || wanted["sessionid"].isEmpty())
        showNotice(msg(kMissingText));
    else
        server<ServerLogin>()->send_LLogin("llogin", wanted);
}

Value CommandLogin::account() const
{
    // Reads the fields of the open panel, so it must be called while that panel exists. The id
    // travels as session_key and the password as sessionid.
    const auto panel = view<PanelLogin>();
    return Value::record(
        { { "session_key", panel->get_Id() }, { "sessionid", panel->get_Pwd() }, { "pf", channel() } });
}

void CommandLogin::serverMessage(const String& action, const Value& reply)
{
    // What was sent, not what the fields hold by now.
    const Value& sent = reply["params"];
    if (action == "llogin") {
        remember(sent);
        userModel().uid = reply["data"].toText();
        finish(kLoggedInText);
    } else if (action == "register") {
        remember(sent);
        if (reply["data"] == true)
            finish(kRegisteredText);
    } else if (action == "noname") {
        // A quick start sends no id or password, so the account to remember is taken from the
        // reply.
        remember(reply["data"]);
        finish(kRegisteredText);
    }
}

void CommandLogin::remember(const Value& account)
{
    const String id = account["session_key"].toText(), password = account["sessionid"].toText();
    LocalStore::setString(LocalStore::LOGIN_ID, id, false);
    LocalStore::setString(LocalStore::LOGIN_PWD, password, false);
    // Besides the account used last, a list is kept with a password for each id; the login panel's
    // account picker reads it.
    LocalStore::setListUID(id);
    LocalStore::setListPWD(id, password);
}

void CommandLogin::finish(int text)
{
    // Nobody has seen the password of a quick start, so without the store the account is lost.
    const bool isKept = Store::instance().flush();
    // The notice is put together now and carried into the callback by value. When the flush
    // failed, the warning replaces the text of success.
    ViewManager::instance().closePanel(
        "PanelLogin", [notice = msg(isKept ? text : kNotKeptText)] { showNotice(notice); });
}
