#pragma once

#include "game/base/ServerBase.h"

#include <map>

class Event;
class RemotingConnection;

// The one request channel to the game server: at most one pending call for each method, the busy indicator,
// time-outs with resend, return codes, the server clock, and the offline answers.
class NetConnect final : public Object {
public:
    // Raised on the native stage. The last two can be cancelled by who shows a prompt of its own; their data
    // is {fun, args}, and calling fun with args sends the call again.
    static constexpr std::string_view RETURN_CODE_FAILD = "event_return_code_faild";
    static constexpr std::string_view NET_RECALL = "event_net_recall";
    static constexpr std::string_view NET_CALL_FAILED = "event_net_call_failed";

    NetConnect();
    ~NetConnect() override;

    void connect(const String& address, const String& service);
    // The sender gets the reply, or is told that the call ended without success. A call whose method is
    // pending already is dropped, and nobody is told: the earlier one goes on.
    void call(const Value& envelope, Ref<ServerBase> sender);
    bool isPending(std::string_view method) const { return m_pending.contains(method); }
    void serverCall(const Value& reply);
    void dropCalls(); // Pending calls end without success, as at a logout.
    void clear(); // The same, and closes the connection.
    void restartGame(); // Takes the whole game down, and has the shell look for an update.

    double serverTime() const { return m_serverTime; } // Milliseconds since 1970.
    void setServerTime(double ms);

private:
    struct Pending {
        Value envelope; // A copy of its own: what is sent again is what was sent.
        Ref<ServerBase> sender;
        int waitedTicks = 0;
        bool isAnswered = false;
    };
    // A call that the player may send again. It lives as long as somebody holds the function that does so.
    struct Offer {
        Weak<Object> holder;
        Pending record;
    };
    using Change = std::function<void(const Value& envelope)>;

    using Calls = std::map<String, Pending, std::less<>>;

    void start(const Pending& record);
    void answered(const Value& envelope, const Value& reply);
    void tick(int seconds);
    void advanceClock();
    void expire(const String& method);
    void endLostOffers();
    void statusChanged(Event& event);
    void callFailed(const Value& request);
    void raiseNetError();

    void succeed(const String& method, const Value& reply);
    void refuse(const String& method, const Value& reply);
    void explainCode(const Pending& record, int code, const Value& reply);

    Value offerResend(const Pending& record, Change change = {});
    void promptResend(const Pending& record, std::string_view event, int text);
    void resend(const Object* holder, const Change& change);
    void endWithoutSuccess(const Pending& record);
    Calls::iterator find(const Value& envelope); // The end once that very sending was given up.
    void forget(const Pending& record);

    ModelGame* m_modelGame;
    String m_service;
    String m_currentMethod; // The last ordinary call.
    double m_serverTime;
    double m_countedMs = 0; // Up to here the server's clock has gone on, by Clock::withSleep().
    Calls m_pending;
    std::vector<Offer> m_offers;
    Ref<RemotingConnection> m_connection;
};
