#pragma once

#include "platform/value/Callback.h"
#include "platform/value/Event.h"
#include "platform/value/Scope.h"

#include <map>

struct HttpReply;

// Calls a service of a server. Several connections and calls run side by side; answers come in order of
// arrival. Raises kStatus with {code, request}: kCallFailed once for a call whose transport failed, with the
// record that was sent (neither of its handlers is called), kConnectionFailed for an address that is not
// http(s).
class RemotingConnection final : public EventTarget {
public:
    static constexpr const char* kStatus = "status";
    static constexpr const char* kCallFailed = "call failed";
    static constexpr const char* kConnectionFailed = "connection failed";

    using Handler = Callback<void(const Value&)>;

    ~RemotingConnection() override;

    void connect(const String& address); // Sends nothing. Closes an earlier connection first.
    void close(); // Drops what is pending; none of its handlers is called.
    bool isConnected() const { return !m_address.empty(); }
    const String& address() const { return m_address; }

    // The record is written at once. Nothing happens while unconnected.
    void call(const String& service, const Value& record, Handler onResult, Handler onFault = {});

private:
    struct Call {
        Value request;
        Handler onResult;
        Handler onFault;
        Ref<Cancelable> transfer;
    };
    void finish(int number, const HttpReply& reply);
    void postStatus(const char* code, const Value& request);

    String m_address;
    int m_lastNumber = 0;
    std::map<int, Call> m_calls;
};
