#pragma once

#include "game/pf/SdkChannel.h"

// The game waits for the login of this channel. It has a floating button, and asks before quitting.
class EX_QUENBY final : public SdkChannel {
public:
    static constexpr std::string_view kCallback = "callback"; // The service's event: {type, code, data}.

    EX_QUENBY();

    void init() override;
    void start() override;
    void stop() override;
    void exitFun(const Value& texts) override;
    void setData(const Value& role) override;

private:
    void askLogin() override;
    void showButton();
    void calledBack(Event& event);
    void loginReported(const Value& code);
    void takeToken(const Value& token);

    String sid; // The token of the login. Nothing here reads it.
};
