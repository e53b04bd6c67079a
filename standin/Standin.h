#pragma once

#include "platform/net/server/HttpServer.h"
#include "standin/Player.h"
#include "standin/World.h"

#include <filesystem>
#include <optional>

class ChatHall;

// A small game server on the loopback address, for development and tests: gateway, update query, content
// files and web pages, from the sample world. One player plays at a time.
class Standin {
public:
    // Port 0 takes a free one. Throws std::system_error when the port is taken.
    explicit Standin(int port = 0, const World& world = World::sample());
    ~Standin();

    // What the client takes as server address, and the path.
    String address(std::string_view path = "") const { return m_http.address(path); }

    // Delays, drops, HTTP errors, cut lines: http().expect({ .fault = Fault::HoldBack, .at = "user.shop_buy"
    // }).
    HttpServer& http() { return m_http; }
    // The chat server, on a port of its own that the configuration tells: chat().line().send(0, bytes).
    ChatHall& chat() { return *m_chat; }

    // Answers the next calls of a method with a return code.
    void refuse(const String& method, Refusal refusal, int times = 1);
    // Gives the "data" of each reply in place of the true one, or throws a Refusal. It runs on the server's
    // thread.
    using ReplyChange = std::function<Value(const String& method, const Value& data)>;
    void changeReplies(ReplyChange change);

    // Offers the files below a folder as an update; each keeps its path. Empty: nothing changed.
    void publish(const std::filesystem::path& folder);
    // Fields that replace those of the update reply's data, such as {full: 1}.
    void changeUpdateReply(const Value& fields);

    // Reads or changes the player between two requests.
    void withPlayer(const std::function<void(Player& player)>& change);
    // The envelopes of all calls so far, or of one method's.
    std::vector<Value> received(const String& method = {}) const;
    std::set<String> unknownMethods() const; // That were asked for.

private:
    struct Refused {
        String method;
        Refusal refusal;
        int times;
    };
    Value answer(const Value& request);
    Value result(const String& method, const Value& request);
    bool mustLogInAgain(const String& method) const;
    ServerReply followLink(const ServerRequest& request);
    Value updateReply(const Value& request) const;
    std::optional<Refusal> expectedRefusal(const String& method);

    // All of it belongs to whoever holds the lock of the server.
    Player m_player;
    const std::unique_ptr<ChatHall> m_chat;
    const Bytes m_config; // The reply to "sys.get_config", encoded.
    std::vector<Refused> m_refusals;
    ReplyChange m_change;
    std::set<String> m_unknownMethods;
    std::filesystem::path m_update;
    Value m_updateFields = Value::record();
    std::vector<Value> m_received;
    std::map<String, Value> m_answers; // By method and action id: what is sent again is not done again.
    HttpServer m_http; // Last, so that its thread ends first.
};
