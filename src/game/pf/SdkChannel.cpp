#include "game/pf/SdkChannel.h"

#include "game/utils/LocalStore.h"
#include "platform/value/Encoding.h"
#include "platform/value/Json.h"
#include "platform/value/TextUnits.h"

#include <ranges>

namespace {

String inside(const Value& text, int prefixLength)
{
    const int length = textUnits(text.textView()) - prefixLength - 1;
    return length > 0 ? cutUnits(text.textView(), prefixLength, length) : String();
}

}

void SdkChannel::login(Callback<void()> fun)
{
    call = std::move(fun);
    if (isInit)
        askLogin();
    else
        init();
}

void SdkChannel::buy(const Value& list, PayCall fun, Callback<void()> com)
{
    if (!instance)
        return;
    payCall = std::move(fun);
    comCall = std::move(com);
    pay(list);
}

bool SdkChannel::connect()
{
    instance = findService("service");
    if (instance)
        instance->on(kStatus, this, &SdkChannel::statusReported);
    return static_cast<bool>(instance);
}

void SdkChannel::statusReported(Event& event)
{
    const Value code = event.data["code"], level = event.data["level"];
    if (isPlain(code))
        heard(code.toText(), isPlain(level) ? level.toText() : String());
}

Value SdkChannel::sdk(
    std::string_view operation, std::initializer_list<Value> arguments, HostService::Result result) const
{
    return instance ? instance->call(operation, Value::list(arguments), std::move(result)) : Value();
}

bool SdkChannel::isConstant(const Value& code, std::string_view name) const
{
    const Value constant = instance->constant(name);
    return isPlain(code) && isPlain(constant) && code.toText() == constant.toText();
}

bool SdkChannel::storeLogin(const Value& account, const Value& proof)
{
    if (!isPlain(account) || !isPlain(proof))
        return false;
    constexpr bool kPerPlayer = false;
    LocalStore::setString(LocalStore::LOGIN_ID, account.toText(), kPerPlayer);
    LocalStore::setString(LocalStore::LOGIN_PWD, proof.toText(), kPerPlayer);
    return true;
}

void SdkChannel::acceptLogin(const Value& account, const Value& proof)
{
    if (!storeLogin(account, proof))
        return;
    isLogin = true;
    callBack();
}

void SdkChannel::callBack() { std::exchange(call, nullptr)(); }

void SdkChannel::answer(std::string_view result) const { payCall(String(result), {}); }

Value SdkChannel::recordIn(const Value& json)
{
    const Value read = readJson(json.textView()).value_or(Value());
    return read.isRecord() ? read : Value();
}

Value SdkChannel::itemsIn(const Value& text, int prefixLength)
{
    String items = inside(text, prefixLength);
    std::erase(items, ' ');
    const Value list = Value::list();
    for (const auto item : std::views::split(items, ','))
        list.push(String(item.begin(), item.end()));
    return list;
}

Value SdkChannel::variablesIn(const Value& text)
{
    String pairs = inside(text, 1);
    for (size_t at = pairs.find(", "); at != String::npos; at = pairs.find(", ", at))
        pairs.replace(at, 2, "&");
    const Value variables = Value::record();
    for (const auto part : std::views::split(pairs, '&')) {
        const String pair(part.begin(), part.end());
        if (const size_t sign = pair.find('='); sign != String::npos)
            variables.set(decodeComponent(pair.substr(0, sign)), decodeComponent(pair.substr(sign + 1)));
    }
    return variables;
}
