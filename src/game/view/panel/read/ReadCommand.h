#pragma once

#include "game/base/Component.h"
#include "platform/value/Scope.h"

#include <map>
#include <set>

class NativeClip;
class PanelRead;

// Sends the reader's requests and blocks it meanwhile. The game's own alerts stand still while the reader is
// open, so this one asks about every call that fails, whoever made it.
class ReadCommand final : public CommandBase {
public:
    using Reply = Callback<void(const Value& reply)>;

    ReadCommand(Component& view, Ref<ServerBase> server);
    ~ReadCommand() override;

    void init() override;
    void clear() override;
    void send(const String& method, const String& action, const Value& data, Reply callBack);
    void serverMessage(const String& action, const Value& data) override;
    void serverFailed(const String& action, const Value& params) override;

    PanelRead* readPanel = nullptr; // Null once it has closed.

private:
    void offerResend(Event& event);
    void giveUp(const Value& envelope);
    void block();
    void unblock();

    std::map<String, Reply> m_callBacks; // By action.
    std::multiset<String> m_givenUp; // Actions whose end the channel has yet to tell.
    Ref<NativeClip> m_busy;
    Scope m_listening;
};
