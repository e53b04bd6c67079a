#pragma once

#include "game/base/CommandBase.h"

// Asks for the stock of the open shop, refreshes it, and counts a merchant's stay down.
class CommandShop final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void clear() override;
    void viewMessage(const String& action, const Value& data) override;
    void serverMessage(const String& action, const Value& reply) override;

private:
    Value params() const { return Value::record({ { "type", m_type } }); }
    void askRefresh();
    bool renewIfDue(); // New goods that come for nothing go before those that cost.
    void refresh();
    void refreshed(const Value& data);
    void bought(const Value& reply);
    void paid(const Value&);
    void startStay();
    void countStay(int seconds);

    String m_type; // Its own; a reply may come when another shop is open.
};
