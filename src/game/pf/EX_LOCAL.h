#pragma once

#include "platform/native/HostService.h"

// The road to a store channel's account, purchases and role data. This base is the whole adapter of the
// channel "local", whose login and purchases succeed at once. Adapters derive from it and register their
// class under its name (registerClass).
class EX_LOCAL : public Object {
public:
    static constexpr std::string_view SUCCESS = "LOCAL_SUCCESS";
    static constexpr std::string_view CANCEL = "LOCAL_CANCEL";

    using PayCall = Callback<void(const String& result, const Value& data)>;

    EX_LOCAL();

    Ref<HostService> instance; // The channel's service, where there is one.
    Callback<void()> call; // Of a login that has not answered yet.
    PayCall payCall;
    Callback<void()> comCall; // Called by the payment relay once a purchase is credited.
    Callback<void(const String&)> httpCall;
    bool isInit = false;
    bool isLogin = true; // Off: a login of the channel has to come first.
    bool isChangeId = false; // The login screen offers another account.
    bool isUserCenter = false; // The settings offer the channel's user centre.
    bool isEnterGame = false;
    Value exitData;

    virtual void init();
    // What is bought: a product id, or the list of values that the channel asks for.
    virtual void buy(const Value& id, PayCall fun, Callback<void()> com);
    virtual void finish(const Value& id);
    // Once a player is in: answers again for purchases that were paid and never credited.
    virtual void offerUnfinished(PayCall, Callback<void()>) { }
    virtual void login(Callback<void()> fun = {});
    virtual Value getConfig(const String& pf = {}); // The parameters of the configuration request.
    virtual void start() { } // The application comes to the front,
    virtual void stop() { } // and leaves it.
    virtual void exit() { }
    virtual void exitFun(const Value& texts); // {error, title, content, okStr, noStr}
    virtual void enterExit();
    virtual void enterExitDialog(const Value& texts);
    virtual void exitGame();
    virtual void setData(const Value&) { } // [kind, "1", zone name, zone, player, level, uid]
    virtual void callChangeId(Callback<void()> fun);
    virtual void callUserCenter() { }
    virtual void request(const String& url, const Value& params, Callback<void(const String&)> fun);

protected:
    explicit EX_LOCAL(std::string_view channel);

    String setting(
        std::string_view name) const; // Of the build, see README.md. A secret: never log or show it.
    // By the name that the setting gives, else by the channel's id. Null in a build without it.
    Ref<HostService> findService(std::string_view nameSetting) const;

private:
    const String m_channel;
    const Value m_settings;
};
