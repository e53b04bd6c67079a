#include "game/utils/LocalStore.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "platform/store/Store.h"
#include "platform/value/Amf3.h"

String LocalStore::serverPrefix;

namespace {

String fullKey(std::string_view key, bool isAddUidAndZone, bool isGlobal)
{
    String result = isGlobal ? String() : LocalStore::serverPrefix;
    if (!isAddUidAndZone)
        return result.append(key);
    const auto user = findModel<ModelUser>();
    result += user ? user->uid : String();
    result.append("|").append(key).append("|");
    return result += user ? user->zone : String();
}

// The accounts of all copies of the game that run: each adds to the same list.
Value accounts(std::string_view key)
{
    Store::instance().refresh(fullKey(key, false, false));
    return LocalStore::getObject(key, false);
}

}

void LocalStore::setString(std::string_view key, std::string_view value, bool isAddUidAndZone, bool isGlobal)
{
    Store::instance().set(fullKey(key, isAddUidAndZone, isGlobal), bytesOf(value));
}

void LocalStore::setObject(std::string_view key, const Value& value, bool isAddUidAndZone, bool isGlobal)
{
    if (const auto bytes = writeAmf3(value))
        Store::instance().set(fullKey(key, isAddUidAndZone, isGlobal), *bytes);
}

String LocalStore::getString(std::string_view key, bool isAddUidAndZone, bool isGlobal)
{
    const auto bytes = Store::instance().get(fullKey(key, isAddUidAndZone, isGlobal));
    return bytes ? String(textOf(*bytes)) : String();
}

Value LocalStore::getObject(std::string_view key, bool isAddUidAndZone, bool isGlobal)
{
    const auto bytes = Store::instance().get(fullKey(key, isAddUidAndZone, isGlobal));
    return bytes ? readAmf3(*bytes).value_or(Value()) : Value();
}

void LocalStore::setListUID(const String& id)
{
    const Value list = getListUID();
    while (list.holds(id))
        list.erase(list.indexOf(id));
    list.insert(0, id);
    setObject(LIST_LOGIN_UID, list, false);
}

Value LocalStore::getListUID()
{
    Value list = accounts(LIST_LOGIN_UID);
    if (!list.isList()) {
        list = Value::list({ getString(LOGIN_ID, false) });
        setObject(LIST_LOGIN_UID, list, false);
    }
    return list;
}

void LocalStore::setListPWD(const String& id, const String& password)
{
    const Value passwords = getListPWD();
    passwords.set(id, password);
    setObject(LIST_LOGIN_PWD, passwords, false);
}

Value LocalStore::getListPWD()
{
    Value passwords = accounts(LIST_LOGIN_PWD);
    if (!passwords.isRecord()) {
        passwords = Value::record();
        passwords.set(getString(LOGIN_ID, false), getString(LOGIN_PWD, false));
        setObject(LIST_LOGIN_PWD, passwords, false);
    }
    return passwords;
}

Value LocalStore::getListPWDvalue(const String& id) { return getListPWD()[id]; }

void LocalStore::clear() { Store::instance().eraseAll(); }
