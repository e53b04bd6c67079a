#pragma once

#include "game/base/CommandBase.h"

// Gives the recharge screen its products, and again after each purchase.
class CommandPay final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void clear() override;
    void viewMessage(const String& action, const Value& data) override;

private:
    void askProducts();
    void showProducts();
    void purchased(const Value&);
};
