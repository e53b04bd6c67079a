#pragma once

#include "game/base/ServerBase.h"

#include <map>

class ModelGuide;
class RemotingConnection;

// The one request channel to the game server: at most one pending call for each method, the busy indicator, time-outs
// with resend, return codes, the server clock, and the offline answers.
class NetConnect final : public Object {
public:
    NetConnect();
    ~NetConnect() override;

    void connect(const String& address, const String& service);
    // The sender gets the reply, or is told that the call ended without success.
    void call(const Value& envelope, Ref<ServerBase> sender);
    void serverCall(const Value& reply);
    void clear(); // Closes the connection; pending calls end without success.

    double serverTime() const { return m_serverTime; } // Milliseconds since 1970.
    void setServerTime(double ms);

private:
    struct Pending {
        Value envelope;
        Ref<ServerBase> sender;
        int waitedTicks = 0;
    };

    void tick(int seconds);
    void resend(const Pending& record);
    void endWithoutSuccess(const Pending& record);
    void callFailed();
    void handleCode(const Pending& record, int code, const Value& reply);
    bool takePending(const String& method, Pending& record);

    ModelGame* m_modelGame;
    String m_address;
    String m_service;
    String m_currentMethod;
    double m_serverTime = 0;
    std::map<String, Pending, std::less<>> m_pending;
    Ref<RemotingConnection> m_connection;
};
