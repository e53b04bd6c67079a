#pragma once

#include "platform/value/Callback.h"
#include "platform/value/Value.h"

// The store channel that this build is published through: login, purchases, and what the channel wants to
// know of the player. This is the channel without a store, and the base of all others. Spellings are given.
class EX_LOCAL : public Object {
public:
    static constexpr const char* SUCCESS = "LOCAL_SUCCESS";
    static constexpr const char* CANCEL = "LOCAL_CANCEL";

    using PayCall = Callback<void(const String& kind, const Value& data)>;

    Ref<Object> instance; // What the channel's own service consists of.
    Callback<void()> call; // Waits for a login.
    PayCall payCall; // Waits for a purchase, as comCall does until it is credited.
    Callback<void()> comCall;
    Callback<void(const String&)> httpCall;
    bool isInit = false;
    bool isLogin = true; // The channel's login has answered.
    bool isChangeId = false; // The login screen offers another account.
    bool isUserCenter = false; // The settings offer the channel's own page.
    bool isEnterGame = false;
    Value exitData; // Texts of the last exit dialog.

    virtual void init();
    virtual void buy(const Value& id, const PayCall& fun, const Callback<void()>& com);
    virtual void finish(const String& id);
    virtual void login(const Callback<void()>& fun = {});
    virtual Value getConfig(const String& pf = {}); // What the server wants to know of the channel.
    virtual void start() { } // The application comes to the front,
    virtual void stop() { } // and leaves it.
    virtual void exit() { }
    virtual void exitFun(const Value& texts); // {title, content, okStr, noStr}
    virtual void enterExit();
    virtual void enterExitDialog(const Value& texts);
    virtual void exitGame();
    virtual void setData(const Value& role)
    {
        (void)role;
    } // [kind, "1", zone's name, zone, name, level, uid]
    virtual void callChangeId(const Callback<void()>& fun);
    virtual void callUserCenter() { }
    void request(const String& url, const Value& params, const Callback<void(const String&)>& fun);
};
