#pragma once

#include "game/pf/EX_LOCAL.h"

// What the adapters share whose channel brings a service for accounts and purchases. Whatever the service
// reports is outside input: a notice that cannot be read is passed over. In a build without the service no
// call is made and a purchase gets no answer.
class SdkChannel : public EX_LOCAL {
public:
    static constexpr std::string_view kStatus = "status"; // The service's event: {code, level}.

    // Starts the service, or asks it for another login once it is ready.
    void login(Callback<void()> fun = {}) override;
    void buy(const Value& list, PayCall fun, Callback<void()> com) override;

protected:
    explicit SdkChannel(std::string_view channel)
        : EX_LOCAL(channel)
    {
    }

    virtual void askLogin() { sdk("login"); }
    virtual void pay(const Value& list) { instance->call("pay", list); }
    virtual void heard(const String& /*code*/, const String& /*level*/) { }

    [[nodiscard]] bool connect(); // Finds the service and listens to it; false without one.
    Value sdk(std::string_view operation, std::initializer_list<Value> arguments = {},
        HostService::Result result = {}) const;
    bool isConstant(const Value& code, std::string_view name) const; // One that the service publishes.

    // Stores neither, and answers false, unless both are there.
    bool storeLogin(const Value& account, const Value& proof);
    void acceptLogin(const Value& account, const Value& proof); // And goes on as logged in.
    void callBack(); // The pending login callback, once.
    void answer(std::string_view result) const;
    void answerPaid(bool isPaid) const { answer(isPaid ? SUCCESS : CANCEL); }

    static bool isPlain(const Value& value) { return value.isText() || value.isNumeric(); }
    static Value recordIn(const Value& json); // None for a text that holds no record.
    // Of a text such as "User{a, b}": what stands between prefix and last character, without blanks.
    static Value itemsIn(const Value& text, int prefixLength);
    static Value variablesIn(const Value& text); // Of "{name=value, name=value}", percent-decoded.

    // Places in the role data.
    static constexpr int kRoleKind = 0, kRoleZone = 3, kRoleName = 4, kRoleLevel = 5, kRoleUid = 6;
    static constexpr int kRoleEntered = 1, kRoleCreated = 2;

private:
    void statusReported(Event& event);
};
