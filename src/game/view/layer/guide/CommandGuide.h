#pragma once

#include "game/base/CommandBase.h"

// Keeps the tutorials' progress: that of the first-time tutorial on the server, the rest on this device.
class CommandGuide final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void serverMessage(const String&, const Value&) override { callEnded(); }
    void serverFailed(const String&, const Value&) override { callEnded(); }

private:
    void save(const Value& data);
    void saveOpening(const Value& data);
    void send(const Value& data);
    void callEnded();
    void sendUnsent();

    bool m_isCalling = false;
    Value m_unsent; // The latest save that came during a call; the channel takes one at a time.
};
