#pragma once

#include "game/base/CommandBase.h"

// Fills the bag's tabs and follows the selection. Experience items are previewed on the hero list's own
// records as they are fed, and sent together when that list closes.
class CommandBag final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void viewMessage(const String& action, const Value& data) override;
    void serverMessage(const String& action, const Value& reply) override;

private:
    struct Use {
        String cid, aid;
    };

    void fill();
    void refresh(std::string_view completion);
    void cellTapped(const Value& data);
    void closeInfo(const Value& = {});
    void itemFed(const Value& data);
    void sendUses(const Value&);
    void sold(const Value&);

    int m_tab = 0;
    std::vector<Use> m_uses; // Not sent yet; one for each item.
};
