/*
 * Declares the hub's go-between: view actions enter through viewMessage, replies and failures
 * through serverMessage and serverFailed, and private handlers take a chosen tab, changed amounts,
 * ranking data and gifts.
 */
#pragma once

#include "game/base/CommandBase.h"

// Carries the hub's claims to the server, and applies the replies.
class CommandActivity final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void clear() override;
    void viewMessage(const String& action, const Value& data) override;
    void serverMessage(const String& action, const Value& reply) override;
    void serverFailed(const String& action, const Value& params) override;

private:
    void tabChosen(const Value& tab);
    void amountsChanged(const Value& = {});
    void rankingCame(const Value& data);
    void giftCame(const String& kind, const Value& data);
};
