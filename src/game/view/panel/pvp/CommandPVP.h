#pragma once

#include "game/base/CommandBase.h"
#include "game/view/panel/pvp/PanelPVP.h"

// Fetches the arena's lists, buys challenges and ends the cool-down. The battles are the central command's.
class CommandPVP final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void viewMessage(const String& action, const Value& data) override;
    void serverMessage(const String& action, const Value& reply) override;
    void serverFailed(const String& action, const Value& params) override;

private:
    void begin();
    void countChallenges(); // A day brings more of them with a higher VIP level.
    void paid(const Value&);
    void fetch(int tab);
    void askToBuy();
    void buy(const Value& = {});
    void resetTime(const Value&);
    void showRivals(const Value& = {});
    void show(PanelPVP::Tab tab, const Value& list);

    void rivalsCame(const Value& data);
    void othersCame(const Value& data);
    void rankingCame(const Value& data);
    void recordsCame(const Value& data);
    void bought(const Value& data);
    void rested(const Value& data);
};
