#pragma once

#include "game/base/CommandBase.h"

#include <set>

// Sends the draws of the summon screen, and starts their reveal once the figures of the drawn heroes are
// there.
class CommandOpenAward final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void clear() override;
    void viewMessage(const String& action, const Value& data) override;
    void serverMessage(const String& action, const Value& reply) override;

private:
    void drawOne(const Value& data) { viewMessage("open_one", data); }
    void drawTen(const Value& data) { viewMessage("open_ten", data); }
    void drawAgain(const Value& data) { viewMessage("again", data); }
    void confirm(const Value& data) { viewMessage("sure", data); }

    void checkLoad();
    void loaded(const String& package);
    void goon();

    std::set<String> m_loading; // Packages of figures.
};
